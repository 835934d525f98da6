/*
 * Links event thumbnails on a timeline with a controller above them. There are two ways to close a
 * detail: a thumbnail can ask its controller to raise the hide event of the other visible ones,
 * while the loop button sets a forced visibility on each thumbnail. The controller keeps no list
 * of its own but collects the thumbnails from the spawner at each call, so its index counts within
 * those visible at that moment.
 */
#include "framework/motion/spawning/AgentsSpawner.h"
#include "framework/values/StoredNumbers.h"
#include "game/stories/StoryEnding.h"

namespace game {

class StoryEventThumbnailsController;

/// A timed event on the story's timeline, which can open a detail of its card.
class StoryEventThumbnail : public AgentBehaviour<std::shared_ptr<StoryEvent>>
{
public:
    Ref<BoolBehaviour> missionDetailForceVisible;
    BoundEvent<> onHideMissionDetail;

    // Without an event it counts as invisible, so the loop passes over it.
    bool IsVisibleInTimeline() const { return actor && actor->IsVisibleInTimeline(); }
    bool MissionDetailForceVisible() const
    {
        return missionDetailForceVisible && missionDetailForceVisible->Value();
    }
    void MissionDetailForceVisible(bool value) { BoolBehaviour::Set(missionDetailForceVisible.Get(), value); }
    // Defined at the end of the file, where the controller's type is complete.
    StoryEventThumbnailsController* Controller() const;
    void HideOthersMissionDetail();
    void HideMissionDetail() { onHideMissionDetail.Raise(); }

    DESCRIBE(StoryEventThumbnail, AgentBehaviour, (missionDetailForceVisible, onHideMissionDetail),
        ((void(bool))MissionDetailForceVisible, HideOthersMissionDetail, HideMissionDetail, Controller))
};

/// Sees to it that one event's detail is open at a time, and lets a button step through them.
class StoryEventThumbnailsController : public Component
{
public:
    Ref<AgentsSpawner> thumbnailsSpawner;
    Ref<SceneObject> loopDisplayHint; ///< Shown while there is something to step through.

    // Raises the hide event only; the forced visibility set by the loop isn't touched. Null as the
    // exclusion hides all visible ones.
    void HideAllMissionDetailsExclude(StoryEventThumbnail* excludedThumbnail)
    {
        for (StoryEventThumbnail* thumbnail : Thumbnails(true))
            if (thumbnail && thumbnail != excludedThumbnail)
                thumbnail->HideMissionDetail();
    }
    void UpdateLoopDisplayHintVisibility()
    {
        if (loopDisplayHint)
            loopDisplayHint->Active(!Thumbnails(true).empty());
    }
    // Resets the position but not whether a detail is open.
    void ResetLoopDisplayMissionDetail() { loopDisplayMissionDetailIndex = 0; }
    bool LoopDisplayMissionDetail() const { return loopDisplayMissionDetail; }
    /// On opens one detail; off closes it, and moves on to the next.
    void LoopDisplayMissionDetail(bool value)
    {
        // Setting the same value again must not move on, or a repeated off would skip an event.
        if (std::exchange(loopDisplayMissionDetail, value) == value)
            return;
        const auto visible = Thumbnails(true);
        // Adds 1 when turned off and 0 when turned on. With 3 visible, on opens 0, off moves to 1,
        // the next on opens 1, and off at 2 wraps to 0. The remainder also brings an old index
        // back into range when fewer are visible now, and an empty list must avoid it.
        loopDisplayMissionDetailIndex =
            visible.empty() ? 0 : (loopDisplayMissionDetailIndex + !value) % visible.size();
        // Stays null when turned off or when nothing is visible, so that the loop below closes
        // every detail.
        const StoryEventThumbnail* open =
            value && !visible.empty() ? visible[loopDisplayMissionDetailIndex].Get() : nullptr;
        // Goes over the invisible ones too, so that an event which left the timeline while open is
        // closed as well.
        for (StoryEventThumbnail* thumbnail : Thumbnails(false))
            if (thumbnail)
                thumbnail->MissionDetailForceVisible(thumbnail == open);
    }

    void OnEnable() override
    {
        ResetLoopDisplayMissionDetail();
        // Before the start the thumbnails may not be spawned yet, so the first update is left to
        // OnStart.
        if (hasStarted)
            UpdateLoopDisplayHintVisibility();
    }
    void OnStart() override
    {
        UpdateLoopDisplayHintVisibility();
        hasStarted = true;
    }
    /// The thumbnails are spawned at the start too.
    static constexpr int runOrder = 1;

private:
    std::vector<Ref<StoryEventThumbnail>> Thumbnails(bool onlyVisible) const
    {
        std::vector<Ref<StoryEventThumbnail>> thumbnails;
        // Without a spawner the list stays empty, which hides the hint and makes the loop do
        // nothing. Spawned objects without a thumbnail component are left out.
        if (thumbnailsSpawner)
            for (const SceneObject* agent : thumbnailsSpawner->AgentSceneObjects())
                if (const auto found = agent ? agent->Get<StoryEventThumbnail>() : nullptr;
                    found && (!onlyVisible || found->IsVisibleInTimeline()))
                    thumbnails.push_back(found);
        return thumbnails;
    }

    bool hasStarted = false;
    bool loopDisplayMissionDetail = false;
    size_t loopDisplayMissionDetailIndex = 0;

    DESCRIBE(StoryEventThumbnailsController, Component, (thumbnailsSpawner, loopDisplayHint),
        (HideAllMissionDetailsExclude, UpdateLoopDisplayHintVisibility, ResetLoopDisplayMissionDetail,
            (void(bool))LoopDisplayMissionDetail))
};

StoryEventThumbnailsController* StoryEventThumbnail::Controller() const
{
    // Looked up at each call, so a thumbnail moved below another controller follows that one.
    // Callers must expect null.
    return GetAbove<StoryEventThumbnailsController>();
}

void StoryEventThumbnail::HideOthersMissionDetail()
{
    if (StoryEventThumbnailsController* controller = Controller())
        controller->HideAllMissionDetailsExclude(this);
}

}
