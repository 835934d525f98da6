#include "engine/system/App.h"
#include "game/flow/GameDirector.h"
#include "game/flow/GameSceneController.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "game/stories/play/GameMissionController.h"

namespace game {

/// For whoever writes a card: plays it as soon as the scene has opened, whatever would be dealt.
class StoryMissionDesignEditorTest : public Component
{
public:
    /// None: in an editor the one that the story's deck has for tests; else it only goes away.
    Ref<StoryMissionDesign> testDesign;

    void OnStart() override { StartRoutine("Test", Test()); }

private:
    Routine Test()
    {
        if (StoryMissionDesignStorage* deck =
                testDesign || !App::IsEditor() ? nullptr : StoryMissionDesignStorage::OfCurrentStory();
            deck && deck->EditorTestDesignAutoPlay())
            testDesign = deck->EditorTestDesign();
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
