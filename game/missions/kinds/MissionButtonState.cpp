/*
 * Measures how far the button of a prop is on or off, and keeps a finished prop from being
 * switched again. The design class picks the prop and the wanted state at setup; from then on the
 * mission looks up the prop through its objective and reads the button's progress anew. Other
 * missions matter twice: an earlier one that wants the opposite state of the same prop is a
 * conflict, and an unfinished one of the same card keeps the button usable.
 */
#include "game/missions/kinds/MissionButtonState.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/HashtagStates.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/missions/MissionComposite.h"
#include "game/missions/Wording.h"

namespace game {

// False for a null entity and also while no hashtag is set, so callers may pass what they found
// without a check.
bool MissionButtonState::CheckHasButton(GameEntity* entity) const
{
    return entity && buttonHashtag &&
        entity->HashtagContainer()->Contains(buttonHashtag, HashtagCompareMethod::Instance);
}

void MissionButtonState::OnFrame()
{
    Mission::OnFrame();
    GameEntity* target = overrideCompleteCountDown.HasCompleted() ? AchieverOf(objective) : nullptr;
    auto* button = target ? target->TryGetHashtagFunction<ButtonHashtagFunc>() : nullptr;
    // Done each frame while the countdown stands completed, so the cool-down never runs out and
    // the button stays blocked. It must not happen while another line of the card still needs that
    // button, or that line could not be finished.
    if (button && !IsToBeSwitchedBack())
        button->RestartCoolDown();
}

bool MissionButtonState::IsToBeSwitchedBack() const
{
    const MissionComposite* card = GetAbove<MissionComposite>();
    return card && FindMission<MissionButtonState>(card->Missions(), [&](const MissionButtonState& other) {
        return !other.HasCompleted() && NameOneProp(objective, other.objective);
    });
}

float MissionButtonState::CalculateMissionCompleteProgress()
{
    GameEntity* target = AchieverOf(objective);
    // Without a button there is nothing to measure. A prop that lacks one gives 1 whatever the
    // flag says; if there is no prop at all, missingTargetCompletes decides between 1 and 0.
    if (!CheckHasButton(target))
        return target || missingTargetCompletes;
    const float on = target->HashtagStates().ButtonProgress();
    // With the button at 0.25, a mission for On stands at 0.25 and one for Off at 0.75.
    return buttonState == ButtonState::On ? on : 1 - on;
}

std::string MissionButtonState::Description() const
{
    if (DescriptionFormat().ToString().empty())
        return Strings::Format("{0} button state: {1}", TitleOf(objective), buttonState);
    return Filled(DescriptionFormat(), TitleOf(objective));
}

bool MissionButtonState::CheckConfliction(const List& prevMissions)
{
    const auto* rival = FindMission<MissionButtonState>(prevMissions, [&](const MissionButtonState& prev) {
        return prev.buttonState != buttonState && NameOneProp(objective, prev.objective);
    });
    if (logInfo && rival)
        Log::Info(this, "{0} ({1}) conflict with prev button state mission {2} ({3}).", *this, buttonState,
            rival, rival->buttonState);
    return rival;
}

class MissionButtonStateDesign : public MissionKindDesign<MissionButtonState>
{
public:
    using ButtonState = MissionButtonState::ButtonState;

    std::shared_ptr<GameEntityObjectiveDesign> objectiveDesign = NewObjectiveDesign();
    bool autoChooseButtonState = false; ///< The one that the prop is not in.
    ButtonState buttonState = ButtonState::On;
    LocalizedText autoChooseButtonStateDescriptionFormat;
    LocalizedText overrideDescriptionFormat;

    MissionButtonStateDesign() : MissionKindDesign(&overrideDescriptionFormat, {&objectiveDesign}) {}

    // Drops a text that has no use while the state is fixed, so that it isn't saved along.
    void OnBeforeSerialize()
    {
        if (!autoChooseButtonState)
            autoChooseButtonStateDescriptionFormat = {};
    }

protected:
    const LocalizedText& DefaultFormat(const MissionButtonState& kind) const override
    {
        // The text for an automatic choice goes first, as the state isn't known yet here.
        // Otherwise the text of the fixed state is taken, and the override if the mission has none
        // for it.
        if (autoChooseButtonState && autoChooseButtonStateDescriptionFormat.IsValid())
            return autoChooseButtonStateDescriptionFormat;
        const LocalizedText* text = kind.descriptionFormatByButtonStateDict.Find(buttonState);
        return text ? *text : overrideDescriptionFormat;
    }
    void SetupMissionByDesignChoice(
        MissionButtonState& mission, const MissionDesignChoice& choice, bool forDesignTest) override
    {
        const auto objective = ChosenObjective(mission, choice);
        if (!objective)
            return;
        // Written for both states, so it holds whichever one is chosen below.
        if (overrideDescriptionFormat.IsValid())
            mission.OverrideDescriptionFormat(overrideDescriptionFormat);
        objective->InitializeByMission(&mission);
        GameEntity* target = forDesignTest ? nullptr : objective->AchieverEntity();
        // A design test, or a prop without a button, passes null, and an automatic choice then
        // falls back on chance.
        mission.buttonState = ChooseState(mission.CheckHasButton(target) ? target : nullptr);
        mission.objective = objective;
    }

private:
    ButtonState ChooseState(GameEntity* target) const
    {
        if (!autoChooseButtonState)
            return buttonState;
        if (!target)
            return Random::Value() > 0.5f ? ButtonState::On : ButtonState::Off;
        const float on = target->HashtagStates().ButtonProgress();
        // A button that is even partly on counts as on: 0.1 gives Off, and just 0 gives On. So the
        // mission doesn't begin completed.
        const ButtonState state = on > 0 ? ButtonState::Off : ButtonState::On;
        if (logInfo)
            Log::Info(
                this, "Auto choose button state = {0}. Ref = {1} (ButtonProgress = {2})", state, target, on);
        return state;
    }

    DESCRIBE(MissionButtonStateDesign, MissionKindDesign,
        (objectiveDesign, autoChooseButtonState, buttonState, autoChooseButtonStateDescriptionFormat,
            overrideDescriptionFormat))
};

}
