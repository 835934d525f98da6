#pragma once
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/agents/Agent.h"
#include "framework/wiring/states/EnumGoFsmController.h"
#include "game/stories/Story.h"

namespace game {

enum class StoryBoxStateType
{
    Invalid = -1,
    Locked = 0,
    Unlock = 1, ///< A cut-scene.
    NewGame = 10,
    Open = 11,
    ContinueGame = 20,
    CompleteGame = 21, ///< A cut-scene.
    Completed = 30
};
DESCRIBE_ENUM(
    StoryBoxStateType, Invalid, Locked, Unlock, NewGame, Open, ContinueGame, CompleteGame, Completed)

/// How a story's box looks. Each cut-scene must leave itself, and note in the story that it has been seen.
class StoryBoxFsmController : public EnumGoFsmController<StoryBoxStateType>
{
    DESCRIBE(StoryBoxFsmController, EnumGoFsmController<StoryBoxStateType>, ())
};

/// The toy box on the shelf that stands for a story. It hands that story to all below it.
class StoryBox : public AgentBehaviour<Story>
{
public:
    Ref<BoolBehaviour> isSelected, isPressing, hasChosen;
    Ref<Transform> cameraFocusWaypoint;
    Ref<StoryBoxFsmController> fsmController;

    void UnlockBox() { Goto(StoryBoxStateType::Unlock); }
    void CompleteBox() { Goto(StoryBoxStateType::CompleteGame); }
    bool HasFinishedUnlockBox() const { return !IsIn(StoryBoxStateType::Unlock); }
    bool HasFinishedCompleteBox() const { return !IsIn(StoryBoxStateType::CompleteGame); }

    void OnStart() override { SetActorToChildren(true); }

private:
    void OnActorChanged(Ref<Story> previous) override;
    void Goto(StoryBoxStateType state);
    bool IsIn(StoryBoxStateType state) const
    {
        return fsmController && fsmController->CurrentStateType() == state;
    }

    DESCRIBE(StoryBox, AgentBehaviour<Story>,
        (isSelected, isPressing, hasChosen, cameraFocusWaypoint, fsmController),
        (UnlockBox, CompleteBox, HasFinishedUnlockBox, HasFinishedCompleteBox))
};

using StoryBoxEvent = BoundEvent<StoryBox*>;

}
