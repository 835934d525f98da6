/*
 * Plays one mission design once the scene is ready for it, then destroys its own object. The
 * design is either set beforehand or, in an editor, taken from the current story's deck.
 */
#include "game/flow/developer/StoryMissionDesignEditorTest.h"
#include "engine/system/App.h"
#include "game/flow/GameDirector.h"
#include "game/flow/GameSceneController.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "game/stories/play/GameMissionController.h"

namespace game {

Routine StoryMissionDesignEditorTest::Test()
{
    if (StoryMissionDesignStorage* deck =
            testDesign || !App::IsEditor() ? nullptr : StoryMissionDesignStorage::OfCurrentStory();
        deck && deck->EditorTestDesignAutoPlay())
        testDesign = deck->EditorTestDesign();
    if (testDesign) {
        // Waits for a director, for the end of the opening state and of a room change; the state
        // change below uses the director without a check.
        co_await While([] {
            return !GameDirector::Instance() ||
                GameSceneController::InstanceCurrentStateType() == GameSceneController::StateTypes::Opening ||
                (RoomStorage::Instance() && RoomStorage::Instance()->IsChangingRoom());
        });
        // Handed over first, so that the design is set before the director goes to PrepareMission.
        if (GameMissionController* controller = GameMissionController::Instance())
            controller->SetupStoryMissionDesign(testDesign);
        GameDirector::Instance()->GotoState(GameDirectorStateType::PrepareMission);
    }
    Destroy(object);
}

}
