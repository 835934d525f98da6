/*
 * Picks the template of a boss spawner by the merchandise of a delivered prop. On enabling, it
 * goes from the scene's mission controller to the current mission, to its first place-object
 * child, and to the entity that achieved that objective. The merchandise of this entity is then
 * looked up in bossSettings. Where a link of this chain is missing, the spawner keeps the template
 * it had. The switcher itself spawns nothing; it merely remembers a boss handed to it, so that the
 * boss can be cleared later.
 */
#include "framework/motion/spawning/TemplateSpawner.h"
#include "game/entities/GameEntity.h"
#include "game/flow/GameSceneController.h"
#include "game/missions/kinds/MissionPlaceObject.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

/// Toolbox: Lets the prop that the player has brought to the ring decide which boss a spawner makes.
class BossSpawnerSwitcher : public Component
{
public:
    struct BossSetting
    {
        Ref<Merchandise> activeByMerchandise;
        Ref<SceneObject> bossTemplate;

        DESCRIBE(BossSetting, void, (activeByMerchandise, bossTemplate))
    };
    Ref<TemplateSpawner> spawner;          ///< None: the first one on its object or below.
    std::vector<BossSetting> bossSettings; ///< The first that fits counts.
    bool logInfo = false;

    Transform* BossLastSpawned() const { return bossLastSpawned; }
    // Only remembers the boss; one that was remembered before is not destroyed.
    void BossLastSpawned(Transform* value) { bossLastSpawned = value; }
    void ClearBossLastSpawned()
    {
        // The reference is emptied before the boss is destroyed, so a second call finds nothing to
        // do.
        if (const Transform* boss = std::exchange(bossLastSpawned, nullptr))
            Destroy(boss->object);
    }
    void SetBossByMerchandise(Merchandise* merchandise)
    {
        const auto fits = [merchandise](const BossSetting& setting) {
            return setting.activeByMerchandise == merchandise;
        };
        const auto setting = std::ranges::find_if(bossSettings, fits);
        // The check for a merchandise matters, since null would fit a setting whose
        // activeByMerchandise is empty. A first fit without a template changes nothing, and later
        // fits are not tried.
        if (merchandise && spawner && setting != bossSettings.end() && setting->bossTemplate)
            spawner->Template(setting->bossTemplate);
    }

    void OnCreate() override
    {
        // SetBossByMerchandise does nothing without a spawner, so it is looked for ahead of the
        // switch.
        if (!spawner)
            spawner = GetBelow<TemplateSpawner>();
    }
    void OnEnable() override
    {
        const GameSceneController* scene = GameSceneController::Instance();
        if (!scene || !scene->MissionController())
            Log::Warning(object, "Auto set boss failed: cannot find MissionController in scene.");
        else if (const StoryMission* mission = scene->MissionController()->CurrentMission())
            SetBossByMission(*mission);
        else
            Log::Warning(
                object, "Auto set boss failed: current mission () is not a valid composite mission.");
    }

private:
    static MissionPlaceObject* FirstPlaceMission(const StoryMission& mission)
    {
        // Looks at direct children only, in the mission's order; with two place-object missions
        // the first decides.
        for (Mission* child : mission.Missions())
            if (MissionPlaceObject* place = child ? child->As<MissionPlaceObject>() : nullptr)
                return place;
        return nullptr;
    }
    void SetBossByMission(const StoryMission& mission)
    {
        const Ref<MissionPlaceObject> place = FirstPlaceMission(mission);
        // Stays null without such a mission, without an objective, or while nothing has achieved
        // it.
        const GameEntity* achiever =
            place && place->placeObjective ? place->placeObjective->AchieverEntity() : nullptr;
        if (!achiever) {
            Log::Warning({}, "Auto set boss failed: placeItemMission ({0}).CompleteObject is null",
                place ? place->ToString() : "");
            return;
        }
        SetBossByMerchandise(achiever->Merchandise());
        // An achiever can only have come through place, so place may be dereferenced here.
        if (logInfo)
            Log::Info(object, "Auto set boss by CurrentMission({0}).MissionPlaceItem({1}): {2}",
                mission.Name(), place->Name(), *achiever);
    }

    Ref<Transform> bossLastSpawned;

    DESCRIBE(BossSpawnerSwitcher, Component, (spawner, bossSettings, logInfo),
        ((void(Transform*))BossLastSpawned, ClearBossLastSpawned, SetBossByMerchandise))
};

}
