/*
 * Switches off, hides or strips whatever its fields select, so that a scene can be filmed.
 * CleanWhenReady waits for the scene and the wanted director state, then calls Clean and listens
 * for room changes; each later one cleans again if the state still fits. Clean works through
 * hashtags, spawners, triggers, players, volumes, canvases and camera focus. Nothing is remembered
 * of the earlier state, so this class can't undo it. Clean itself doesn't check for readiness, so
 * a direct caller should ask SceneIsReady first.
 */
#include "engine/rendering/PostVolume.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "framework/wiring/Messenger.h"
#include "framework/wiring/Transforms.h"
#include "game/camera/GameCameraDofFocusWaypoint.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/GameDirector.h"
#include "game/flow/GameSceneController.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/house/HouseTreasureSpawner.h"
#include "game/house/SpawnerForRoom.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/Players.h"
#include "game/props/BoundaryTrigger.h"
#include "game/props/ChangeRoomTrigger.h"
#include "game/stories/displays/StoryMissionKeyObjectiveHintsDisplayer.h"

namespace game {

/// Clears a scene of hints, boundaries and the interface, for whoever films the game.
class RecordGamePlayHelper : public Component
{
public:
    struct ChildPath
    {
        std::string name; ///< Only a label.
        // Names from the parent down, one per level. With the name "Hat" and the path Body, Head
        // it prints as "(Hat): Body/Head".
        std::vector<std::string> path;

        std::string ToString() const { return "(" + name + "): " + Strings::Join(path, "/"); }

        DESCRIBE(ChildPath, void, (name, path))
    };
    // Whether a found component takes its whole scene object down with it or is only disabled
    // itself.
    enum class DisableMethod
    {
        DeactivateSceneObject = 0,
        DisableObject = 1
    };

    // Cleaning starts, and is repeated on a room change, only while the director is in this state.
    GameDirectorStateType initialCleanState = GameDirectorStateType::DoMission;
    std::vector<Ref<Hashtag>> removeCategoryHashtags;
    bool disableTreasureSpawner = true, disableBoundaries = true, disableChangeRoomTrigger = true,
         disableRoomYawnBubbles = true;
    bool disablePlayerSeeThrough = true, disableObjectiveHints = true;
    std::vector<ChildPath> disablePlayerChildPaths;
    std::vector<std::string> disablePostProcessingVolumeByNames;
    // A canvas in one of these modes is disabled whole; hideUiChildPaths applies to canvases of
    // every mode.
    std::vector<CanvasMode> disableCanvasByRenderModes{CanvasMode::Overlay};
    std::vector<ChildPath> hideUiChildPaths;
    float dofFocusPlayerStrength = 1;

    bool SceneIsReady() const
    {
        return GameSceneController::Instance() &&
            GameDirector::InstanceCurrentStateType() == initialCleanState;
    }

    void Clean()
    {
        RemoveHashtags();
        if (HouseTreasureSpawner* treasures = HouseTreasureSpawner::Instance();
            treasures && disableTreasureSpawner)
            treasures->Enabled(false);
        if (disableBoundaries) {
            // Boundaries are found in two ways, by tag and by component, since an object may have
            // only one of them.
            for (SceneObject* boundary : Scenes::WithTag("Boundary"))
                boundary->Active(false);
            DisableObjectsByType<BoundaryTrigger>(DisableMethod::DeactivateSceneObject);
        }
        // Only the trigger component is disabled here, so its object and whatever else is on it
        // stay active.
        if (disableChangeRoomTrigger)
            DisableObjectsByType<ChangeRoomTrigger>(DisableMethod::DisableObject);
        // The flag for yawn bubbles acts on every SpawnerForRoom found, whole object included.
        if (disableRoomYawnBubbles)
            DisableObjectsByType<SpawnerForRoom>(DisableMethod::DeactivateSceneObject);
        if (disableObjectiveHints)
            DisableObjectsByType<StoryMissionKeyObjectiveHintsDisplayer>(
                DisableMethod::DeactivateSceneObject);
        for (Player* player : Players::Instances())
            if (player)
                CleanPlayer(*player);
        DisableVolumes();
        for (Canvas* canvas : Scenes::FindAll<Canvas>())
            CleanCanvas(*canvas);
        for (GameCameraDofFocusWaypoint* focus : Scenes::FindAll<GameCameraDofFocusWaypoint>())
            focus->TargetWeightOnBlendedRigs(dofFocusPlayerStrength);
    }

    void OnStart() override { StartRoutine("CleanWhenReady", CleanWhenReady()); }

private:
    // Disables the components on this child that are behaviours; others, such as its transform,
    // are left alone.
    static void DisableBehaviours(const Transform& child)
    {
        for (Component* component : child.GetAll<Component>())
            if (component->Type().isBehaviour)
                component->Enabled(false);
    }
    template<class T>
    void DisableObjectsByType(DisableMethod method) const
    {
        for (T* found : Scenes::FindAll<T>()) {
            // Both branches return nothing; the operator only picks the call.
            method == DisableMethod::DisableObject ? found->Enabled(false) : found->object->Active(false);
            Log::Info(this, "Disable {0} by type ({1})", *found, TypeOf<T>().name);
        }
    }

    Routine CleanWhenReady()
    {
        // Lets one frame pass before the first check, so that the other objects of the scene can
        // start.
        co_await NextFrame();
        co_await While([this] { return !SceneIsReady(); });
        // Registered only after the wait, so a room entered earlier doesn't trigger a cleaning of
        // its own.
        Messenger::AddListener(RoomStorage::MessageRoomIn, {this, &RecordGamePlayHelper::OnRoomIn});
        Clean();
    }
    void OnRoomIn()
    {
        // A room may be entered in another state, in which the scene is left as it is.
        if (SceneIsReady())
            Clean();
    }
    void RemoveHashtags() const
    {
        // Loops over a copy, so the registry may change while hashtags are removed.
        for (GameEntity* entity : std::vector(GameEntityStorage::All()))
            for (Hashtag* category : removeCategoryHashtags) {
                if (!entity || !category)
                    continue;
                HashtagContainer& tags = *entity->HashtagContainer();
                const auto before = std::ssize(tags.Hashtags());
                tags.RemoveHashtagsByCategory(category);
                // The difference in size tells how many went: 5 before and 3 after log 2. With 0
                // nothing is logged.
                if (const int removed = static_cast<int>(before - std::ssize(tags.Hashtags())))
                    Log::Info(
                        this, "{0} hashtags (category: {1}) removed from {2}", removed, *category, *entity);
            }
    }
    void CleanPlayer(Player& player) const
    {
        if (disablePlayerSeeThrough)
            for (SeeThroughEffect* effect : player.GetAllBelow<SeeThroughEffect>(true))
                effect->Enabled(false);
        for (const ChildPath& entry : disablePlayerChildPaths) {
            // An empty path is treated as not found, so a blank entry can't switch off something
            // by mistake.
            const Transform* child =
                entry.path.empty() ? nullptr : FindChildByPath(player.transform, entry.path);
            if (!child) {
                Log::Warning(this, "Cannot find child with name {0} in player {1}", entry.ToString(), player);
                continue;
            }
            // The behaviours are disabled as well as the object, so they stay off even if
            // something activates the object again.
            DisableBehaviours(*child);
            child->object->Active(false);
            Log::Info(this, "Disable player child and behaviours on it by name: {0}", *child);
        }
    }
    void DisableVolumes() const
    {
        const std::vector<PostVolume*> volumes = Scenes::FindAll<PostVolume>();
        for (const std::string& name : disablePostProcessingVolumeByNames) {
            // Takes the first volume of that name; a second one with the same name stays on.
            const auto found = std::ranges::find_if(
                volumes, [&name](const PostVolume* volume) { return volume->Name() == name; });
            if (found == volumes.end()) {
                Log::Warning(this, "Cannot find post processing volume with name {0}", name);
                continue;
            }
            (*found)->object->Active(false);
            Log::Info(this, "Disable post processing volume {0}", **found);
        }
    }
    void CleanCanvas(Canvas& canvas) const
    {
        if (std::ranges::count(disableCanvasByRenderModes, canvas.Mode()) > 0) {
            canvas.Enabled(false);
            Log::Info(this, "Disable canvas {0}", canvas);
        }
        // Runs for disabled canvases too, so the child stays hidden if the canvas is enabled
        // later. A canvas without the child is passed over silently, because every path is tried
        // on every canvas.
        for (const ChildPath& entry : hideUiChildPaths)
            if (const Transform* child = FindChildByPath(canvas.transform, entry.path)) {
                DisableBehaviours(*child);
                CanvasGroup* group = child->object->GetOrAdd<CanvasGroup>();
                // DisableBehaviours may just have switched off a group that was already there, and
                // the alpha needs an enabled one. The object itself stays active and is only made
                // invisible.
                group->Enabled(true);
                group->Alpha(0);
                Log::Info(this, "Hide UI by name: {0}", entry.ToString());
            }
    }

    DESCRIBE(RecordGamePlayHelper, Component,
        (initialCleanState, removeCategoryHashtags, disableTreasureSpawner, disableBoundaries,
            disableChangeRoomTrigger, disableRoomYawnBubbles, disablePlayerSeeThrough, disableObjectiveHints,
            disablePlayerChildPaths, disablePostProcessingVolumeByNames, disableCanvasByRenderModes,
            hideUiChildPaths, dofFocusPlayerStrength),
        (SceneIsReady, Clean))
};

}
