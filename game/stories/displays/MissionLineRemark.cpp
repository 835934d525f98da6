#include "framework/languages/LocalizedText.h"
#include "game/missions/MissionComposite.h"
#include "game/missions/Wording.h"
#include "game/missions/kinds/MissionOffsetBetween.h"
#include "game/player/Players.h"
#include "game/stories/displays/MissionDisplayer.h"

namespace game {

/// Adds to a line what is still missing where neither its bar nor its tick tells.
class MissionLineRemark : public Component
{
public:
    LocalizedText holdIt; ///< It stays done once it has been held for a moment.
    /// It must still be so when the other lines are done. Not said of what was so from the start, nor of how
    /// he lies or moves: for the others he must first get up.
    LocalizedText keepIt;
    LocalizedText goOn;  ///< In place of either; {0} is what keeps the mission done.
    LocalizedText letGo; ///< What is to get away from him is in his hand.
    /// {0} is what would help. Said where the bar looks full, or gets no further; or as soon as he has the
    /// only thing that the line is about.
    LocalizedText missing;
    float nearlyFrom = 0.92f, stuckFrom = 0.4f;
    float patience = 3; ///< Seconds in which a bar must have grown, or it is stuck.
    float delay = 0.6f; ///< For which something must be so, before it is said.
    float settling = 4; ///< What comes true so soon was so from the start.

    void OnFrame() override
    {
        MissionDisplayer* line = Get<MissionDisplayer>();
        const Mission* mission = line ? line->Mission() : nullptr;
        if (!mission)
            return;
        if (!Same(std::exchange(watched, Ref(mission)), Ref(mission))) {
            hasBeenOpen = false;
            watchedSince = Time::Now();
            lastProgress = 0;
            firstProgress.reset();
            isWorkedOn = hasBeenTaken = false;
        }
        if (Time::Now() - watchedSince > 1 &&
            !firstProgress) // Until then its props are still being measured.
            firstProgress = mission->Progress();
        isWorkedOn |= firstProgress && std::abs(mission->Progress() - *firstProgress) > 0.15f;
        if (constexpr float growth = 0.03f; std::abs(mission->Progress() - lastProgress) > growth) {
            lastProgress = mission->Progress();
            movedSince = Time::Now();
        }
        hasBeenTaken |= HasTaken(*mission);
        hasBeenOpen |= !mission->HasCompleted() && Time::Now() - watchedSince > settling;
        const LocalizedText* due = Due(*mission);
        if (std::exchange(wanted, due) != due)
            wantedSince = Time::Now();
        // What trembles between done and nearly done is left alone, but what is done misses nothing.
        const bool isWrong = mission->HasCompleted() && (said == &letGo || said == &missing);
        const bool isNew = wanted != said && (isWrong || Time::Now() - wantedSince >= delay);
        const auto language = Localization::CurrentLanguage();
        if (std::exchange(saidIn, language) == language && !isNew)
            return;
        if (isNew)
            said = wanted;
        if (said)
            line->SetAppendedDescription(this,
                Filled(*said, (said == &goOn ? mission->keepsItDone : mission->stillMissing).ToString()));
        else
            line->RemoveAppendedDescription(this);
    }

private:
    const LocalizedText* Due(const Mission& mission) const
    {
        const bool mustBeHeld = MissionDisplayer::MustBeHeld(mission);
        if (mustBeHeld ||
            (mission.HasCompleted() && hasBeenOpen && IsAboutThings(mission) &&
                !mission.CanHideIfCompleted() && IsWaitingForOthers(mission)))
            return mission.keepsItDone.IsValid() ? &goOn : mustBeHeld ? &holdIt : &keepIt;
        if (mission.HasCompleted())
            return nullptr;
        if (IsFleeingFromHisHand(mission))
            return &letGo;
        const bool isStuck =
            isWorkedOn && mission.Progress() >= stuckFrom && Time::Now() - movedSince >= patience;
        const bool isDue = hasBeenTaken || isStuck || mission.Progress() >= nearlyFrom;
        return isDue && mission.stillMissing.IsValid() ? &missing : nullptr;
    }
    static bool IsAboutThings(const Mission& mission)
    {
        return std::ranges::any_of(mission.Objectives(),
            [](const auto& objective) { return objective && objective->AchieverEntity(); });
    }
    static bool HasTaken(const Mission& mission)
    {
        const GameEntityObjectives& things = mission.Objectives();
        return things.size() == 1 && !mission.IsAccumulativeProgress() && things.front()->HasPicked();
    }
    static bool IsWaitingForOthers(const Mission& mission)
    {
        const MissionComposite* card = mission.GetAbove<MissionComposite>();
        return card && std::ranges::any_of(card->Missions(), [](const Mission* other) {
            return MissionComposite::IsChildMissionValid(other) && !other->HasCompleted();
        });
    }
    static bool IsFleeingFromHisHand(const Mission& mission)
    {
        const auto* offset = mission.As<MissionOffsetBetween>();
        if (!offset || offset->compareMethod != SimpleNumberCompareMethod::GreaterOrEqual)
            return false;
        const auto &x = offset->xTarget.objective, &y = offset->yTarget.objective;
        return x && y && ((IsHis(*x) && y->HasPicked()) || (IsHis(*y) && x->HasPicked()));
    }
    static bool IsHis(const GameEntityObjective& objective)
    {
        return Players::FindPlayerEntityOwner(objective.AchieverEntity());
    }

    const LocalizedText *wanted = nullptr, *said = nullptr;
    LocalizationLanguageTypes saidIn{};
    Ref<const Mission> watched;
    bool hasBeenOpen = false, isWorkedOn = false, hasBeenTaken = false;
    std::optional<float> firstProgress;
    float wantedSince = 0, watchedSince = 0;
    float lastProgress = 0, movedSince = 0;

    DESCRIBE(MissionLineRemark, Component,
        (holdIt, keepIt, goOn, letGo, missing, nearlyFrom, stuckFrom, patience, delay, settling))
};

}
