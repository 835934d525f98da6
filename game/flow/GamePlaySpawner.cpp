/*
 * Fills the active scene at its start. It picks the entry for the chosen play type, loads that
 * entry's scenes one after another, makes the templates and then raises onCompleted. All this runs
 * as a routine over several frames, so the order of the steps matters: templates may count on the
 * scenes, and listeners on both. A spawner in a scene that was only added to another stays idle.
 */
#include "engine/system/App.h"
#include "framework/wiring/SerializableDictionary.h"
#include "game/camera/GameCamera.h"
#include "game/camera/GameCameraMovement.h"
#include "game/camera/eda/EdaCanvas.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/flow/DecoUI.h"
#include "game/flow/GameDirector.h"
#include "game/flow/GameSceneController.h"
#include "game/flow/StoryGameUiLocator.h"
#include "game/player/Player.h"
#include "game/props/BoundaryManager.h"
#include "game/shop/previews/MerchandisePreviewer.h"
#include "game/stories/play/GameMissionController.h"

namespace game {

// The key by which a scene chooses its entry in gamePlayByTypes.
enum class GamePlayType
{
    Simple = 0,
    Story = 1
};
DESCRIBE_ENUM(GamePlayType, Simple, Story)

/// Completes a scene of rooms at its start with all that is the same in every one: the player, the camera,
/// the director, the screens.
class GamePlaySpawner : public Component
{
public:
    struct GamePlay
    {
        float loadSceneDelayInEditor = 0;   ///< Seconds before each scene, so that one can watch them come.
        std::string editorScenesFolderPath; ///< Where tools look for the scenes.
        std::vector<std::string> additiveSceneNames;
        std::vector<Ref<SceneObject>> templates; ///< Made after the scenes have come.

        DESCRIBE(
            GamePlay, void, (loadSceneDelayInEditor, editorScenesFolderPath, additiveSceneNames, templates))
    };
    struct GamePlayByTypes : SerializableDictionary<GamePlayType, GamePlay>
    {
        DESCRIBE(GamePlayByTypes, SerializableDictionary, ())
    };

    GamePlayType gamePlayType = GamePlayType::Simple;
    GamePlayByTypes gamePlayByTypes;
    BoundEvent<> onCompleted;
    bool logInfo = false;

    /// Not in a scene that was only added to another.
    bool IsWorking() const { return object->Scene() == Scenes::Active(); }

    void LogInstances()
    {
        if (!logInfo)
            return;
        Log::Info(this, "### Check Singleton Instances ###");
        // Each is held as a Ref to the common base, so that one loop can print them all. A missing
        // one is null and shows in red.
        const std::pair<const char*, Ref<Component>> singletons[] = {{"Player.Instance", Player::Instance()},
            {"GameSceneController.Instance", GameSceneController::Instance()},
            {"GameMissionController.Instance", GameMissionController::Instance()},
            {"GameDirector.Instance", GameDirector::Instance()},
            {"StoryGameUiRoot.Instance", StoryGameUiLocator::Instance()},
            {"StoryGameUiRoot.DecoUI", StoryGameUiLocator::DecoUI()},
            {"PropPlacer.Instance", PropPlacer::Instance()},
            {"MerchandisePreviewer.Instance", MerchandisePreviewer::Instance()},
            {"GameCamera.Instance", GameCamera::Instance()},
            {"GameCameraMovement.Instance", GameCameraMovement::Instance()},
            {"BoundaryManager.Instance", BoundaryManager::Instance()},
            {"EdaCanvas.Instance", EdaCanvas::Instance()}};
        for (const auto& [label, found] : singletons)
            Log::Info(this, "<color={0}>{1} = {2}</color>", found ? "green" : "red", label, found);
    }

    void OnStart() override
    {
        if (IsWorking())
            StartRoutine("Spawn", Spawn(gamePlayByTypes.Get(gamePlayType)));
    }

private:
    // Taken by value: the routine owns its copy of the lists, which therefore stay valid across
    // the waits whatever happens to the dictionary.
    Routine Spawn(GamePlay gamePlay)
    {
        // Blank names and scenes already loaded are skipped without using up a frame, so a scene
        // that was open beforehand doesn't come twice.
        for (const std::string& name : gamePlay.additiveSceneNames)
            if (!name.empty() && !Scenes::IsLoaded(name)) {
                if (App::IsEditor() && gamePlay.loadSceneDelayInEditor > 0)
                    co_await Seconds(gamePlay.loadSceneDelayInEditor);
                Scenes::Load(name, LoadMode::Additive);
                // Gives the scene a frame to come in before the next name is tested or the
                // templates are made. Three new scenes thus take at least three frames.
                co_await NextFrame();
            }
        for (const Ref<SceneObject>& each : gamePlay.templates)
            Instantiate(each);
        // Raised even if there was nothing to load or make, so listeners can rely on it.
        onCompleted.Raise();
        // The method is named by a string, which the compiler can't check, so a renaming must be
        // repeated here. Whether to log is decided when the call comes, not now.
        CallLater("LogInstances", 0.2f);
    }

    DESCRIBE(GamePlaySpawner, Component, (gamePlayType, gamePlayByTypes, onCompleted, logInfo),
        (IsWorking, LogInstances))
};

}
