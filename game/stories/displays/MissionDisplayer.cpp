/*
 * Puts a mission on the screen as a text, a mark and a bar, and gives a composite mission one
 * further displayer for each valid child. A new actor resets what was remembered of the old one,
 * is announced, is handed to the child behaviours and then gets new lines. After that the mission
 * is polled: every frame refreshes mark and bar, but the text is written only when its digest
 * changes, and the lines are rebuilt only when they no longer match the children. The methods for
 * completing and winning act on the same composite.
 */
#include "game/stories/displays/MissionDisplayer.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/ui/displays/ProgressBar.h"
#include "framework/wiring/TransitionManager.h"
#include "game/missions/MissionComposite.h"
#include "game/missions/Wording.h"
#include "game/stories/play/StoryMission.h"

namespace game {

void MissionDisplayer::Mission(game::Mission* value) { Actor(value); }

// Each source has one text, found by its id. Setting it again replaces the words but keeps their
// place, so the texts stand in the order in which their sources first came. The source must not be
// null.
void MissionDisplayer::SetAppendedDescription(const EngineObject* source, const std::string& text)
{
    const auto found = std::ranges::find(appendedDescriptionDict, source->Id(), &Appended::source);
    if (found == appendedDescriptionDict.end())
        appendedDescriptionDict.push_back({source->Id(), text});
    else
        found->text = text;
}

void MissionDisplayer::RemoveAppendedDescription(const EngineObject* source)
{
    // A source without a text is no error; nothing is removed then.
    std::erase_if(
        appendedDescriptionDict, [source](const Appended& entry) { return entry.source == source->Id(); });
}

bool MissionDisplayer::ContainsAppendedDescriptionFromSource(const EngineObject* source) const
{
    return std::ranges::count(appendedDescriptionDict, source->Id(), &Appended::source) > 0;
}

void MissionDisplayer::UpdateDescription()
{
    const game::Mission* mission = Mission();
    size_t digest = mission ? mission->DescriptionDigest() : 0;
    for (const Appended& appended : appendedDescriptionDict)
        digest = Digest(digest, appended.text);
    // shownDigest is empty after a change of mission, and empty differs from every number. So even
    // a digest of 0, as with no mission and no added texts, is written once and wipes the old
    // words.
    if (std::exchange(shownDigest, digest) == digest)
        return;
    std::string description = mission ? mission->Description() : "";
    for (const Appended& appended : appendedDescriptionDict)
        description += appended.text;
    // Not checked here: OnFrame calls this only if there is a descriptionDisplayer.
    descriptionDisplayer->Text(description);
}

bool MissionDisplayer::MustBeHeld(const game::Mission& mission)
{
    return mission.overrideCompleteCountDown.IsCountingDown() && !mission.IsAccumulativeProgress();
}

void MissionDisplayer::OnFrame()
{
    const game::Mission* mission = Mission();
    if (descriptionDisplayer)
        UpdateDescription();
    // A mission that must still be held gets no mark yet, although it already counts as completed.
    if (completedMark)
        completedMark->IsStateIn(mission && mission->HasCompleted() && !MustBeHeld(*mission));
    if (progressBar)
        progressBar->CurrentProgress(mission ? mission->Progress() : 0);
}

void MissionDisplayer::OnActorChanged(Ref<game::Mission> previous)
{
    AgentBehaviour::OnActorChanged(previous);
    // Forces the next OnFrame to write the description, even if the new mission has the same
    // digest.
    shownDigest.reset();
    onMissionChanged.Raise(Mission());
    UpdateActorForChildAgentBehaviours();
}

// Null without a mission and also for one that isn't composite; both are shown without lines.
MissionComposite* MissionCompositeDisplayer::Composite() const
{
    return Mission() ? Mission()->As<MissionComposite>() : nullptr;
}

void MissionCompositeDisplayer::OnActorChanged(Ref<game::Mission> previous)
{
    // This raises onMissionChanged before the lines are rebuilt, so its listeners still find the
    // lines of the previous mission. Those who need the new ones listen to ChildDisplayersRebuilt.
    MissionDisplayer::OnActorChanged(previous);
    // So far back that WinMission can't take the previous mission's success for this one's. At 0.5
    // seconds the gap is 1000.5, far over its patience of 1; a reset to 0 would give 0.5 and win a
    // mission that was never full.
    lastFull = -1000;
    RebuildChildDisplayers();
}

void MissionCompositeDisplayer::RebuildChildDisplayers()
{
    for (const MissionDisplayer* child : std::exchange(childMissionDisplayers, {}))
        if (child)
            Discard(child->object);
    if (MissionComposite* composite = Composite(); composite && displayerSpawner) {
        for (game::Mission* child : game::Mission::List(composite->Missions())) {
            if (!MissionComposite::IsChildMissionValid(child))
                continue;
            // All children share one spawner, so the template is set anew before each spawn.
            displayerSpawner->TemplateAsObject(
                child->displayerTemplate ? child->displayerTemplate : defaultMissionDisplayerTemplate);
            if (const Ref<MissionDisplayer> displayer = displayerSpawner->Spawn<MissionDisplayer>()) {
                displayer->Mission(child);
                childMissionDisplayers.push_back(displayer);
            }
        }
        SortByPriority(*composite);
    }
    // Raised even if no line was made, so listeners must cope with an empty list.
    ChildDisplayersRebuilt.Raise(this);
}

// Changes only the order on the screen. It sorts a copy, because NeedsRebuild compares
// childMissionDisplayers with the children in their own order. Equal priorities keep that order:
// with priorities 1, 3, 3 and a first sibling index of 2, the second child gets 2, the third 3 and
// the first 4.
void MissionCompositeDisplayer::SortByPriority(MissionComposite& composite) const
{
    if (childMissionDisplayers.empty())
        return;
    int siblingIndex = childMissionDisplayers.front()->object->SiblingIndex();
    std::vector<Ref<MissionDisplayer>> sorted = childMissionDisplayers;
    std::ranges::stable_sort(sorted, std::greater(),
        [&](const MissionDisplayer* child) { return composite.GetMissionDisplayPriority(child->Mission()); });
    for (const MissionDisplayer* child : sorted)
        child->object->SiblingIndex(siblingIndex++);
}

// Walks children and displayers side by side, and shown moves on only for valid children. With
// three valid children and two displayers the third finds none, so a rebuild is due. With two
// children and three displayers the loop ends at 2, which differs from 3, so it is due as well.
// Without a composite, any line left over is one too many.
bool MissionCompositeDisplayer::NeedsRebuild() const
{
    const MissionComposite* composite = Composite();
    size_t shown = 0;
    if (composite)
        for (const game::Mission* child : composite->Missions()) {
            if (!MissionComposite::IsChildMissionValid(child))
                continue;
            const MissionDisplayer* displayer =
                shown < childMissionDisplayers.size() ? childMissionDisplayers[shown++].Get() : nullptr;
            if (!displayer || displayer->Mission() != child ||
                (composite->object->ActiveInHierarchy() && !child->object->ActiveInHierarchy()))
                return true;
        }
    return shown != childMissionDisplayers.size();
}

void MissionCompositeDisplayer::OnAfterFrame()
{
    if (Mission() && Mission()->Progress() >= 1)
        lastFull = Time::Now();
    // The loop below relies on this check: once it has passed, each displayer exists and shows a
    // living child, so neither is tested again.
    if (NeedsRebuild())
        return RebuildChildDisplayers();
    for (size_t i = 0; i < childMissionDisplayers.size(); ++i) {
        const MissionDisplayer* child = childMissionDisplayers[i];
        if (TransitionManager* fold = child->Get<TransitionManager>();
            fold && child->Mission()->CanHideIfCompleted())
            fold->IsStateOut(child->Mission()->HasCompleted());
    }
}

// A press may come in the very frame in which the card is won; only a boss can still be given up then.
void MissionCompositeDisplayer::CompleteMission()
{
    MissionComposite* composite = Composite();
    if (!composite)
        return;
    StoryMission* card = composite->As<StoryMission>();
    // Anything already completed is left alone, except a card whose boss is still being played.
    if (!composite->HasCompleted() || (card && card->IsPlayingBoss()))
        composite->Complete();
}

void MissionCompositeDisplayer::TryToWinMission()
{
    if (MissionComposite* composite = Composite();
        composite && composite->Progress() >= 1 && !composite->HasCompleted())
        composite->Complete();
}

void MissionCompositeDisplayer::WinMission()
{
    constexpr float patience = 1;
    // If all was done at 12.0 and the press comes at 12.6, the gap of 0.6 is within patience and
    // the progress is set to 1. At 13.2 the gap is 1.2, and only a mission that is full by itself
    // can still be won.
    if (MissionComposite* composite = Composite();
        composite && !composite->HasCompleted() && Time::Now() - lastFull < patience)
    {
        composite->OverrideProgress(1);
        // Has to happen before TryToWinMission, which decides by Progress().
        composite->UpdateProgress();
    }
    TryToWinMission();
}

}
