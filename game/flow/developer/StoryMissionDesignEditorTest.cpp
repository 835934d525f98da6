#include "game/flow/GameDirector.h"
#include "game/flow/GameSceneController.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/play/GameMissionController.h"

namespace game {

/// For whoever writes a card: plays it as soon as the scene has opened, whatever would be dealt.
class StoryMissionDesignEditorTest : public Component
{
public:
    Ref<StoryMissionDesign> testDesign; ///< None: it only goes away.

    void OnStart() override { StartRoutine("Test", Test()); }

private:
    Routine Test()
    {
        if (testDesign) {
            co_await While([] {
                return !GameDirector::Instance() ||
                    GameSceneController::InstanceCurrentStateType() ==
                    GameSceneController::StateTypes::Opening;
            });
            if (GameMissionController* controller = GameMissionController::Instance())
                controller->SetupStoryMissionDesign(testDesign);
            GameDirector::Instance()->GotoState(GameDirectorStateType::PrepareMission);
        }
        Destroy(object);
    }

    DESCRIBE(StoryMissionDesignEditorTest, Component, (testDesign))
};

}
