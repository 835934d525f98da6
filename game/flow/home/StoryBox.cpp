/*
 * Hands a box's story to its children, moves the box between its states and tells the camera each
 * frame where to look.
 */
#include "game/flow/home/StoryBox.h"
#include "framework/wiring/Events.h"

namespace game {

void StoryBox::OnActorChanged(Ref<Story> previous)
{
    AgentBehaviour::OnActorChanged(previous);
    SetActorToChildren(true);
}

void StoryBox::Goto(StoryBoxStateType state)
{
    // Without a controller nothing happens, and both HasFinished checks are true at once, so
    // waiting on them ends.
    if (fsmController)
        fsmController->GotoState(state);
}

/// Toolbox: Tells the menu's camera where to look at a box.
class StoryBoxInfoSync : public Component
{
public:
    TransformEvent focusWayPoint;
    Ref<StoryBox> target;

    StoryBox* Target() const { return target; }
    void Target(StoryBox* value) { target = value; }

    void OnFrame() override
    {
        if (target && target->cameraFocusWaypoint)
            focusWayPoint.Raise(target->cameraFocusWaypoint);
    }

    DESCRIBE(StoryBoxInfoSync, Component, (focusWayPoint, target), ((void(StoryBox*))Target))
};

}
