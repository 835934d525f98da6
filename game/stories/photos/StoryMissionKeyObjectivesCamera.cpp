#include "framework/wiring/agents/Agent.h"
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/shop/merchandise/EnumIdMerchDict.h"
#include "game/stories/play/StoryMission.h"

namespace game {

/// Has the rig beside it frame some key objectives of its mission.
class StoryMissionKeyObjectivesCamera : public AgentBehaviour<StoryMission>
{
public:
    using Requires = Classes<GameEntitiesFocusCameraRig>;
    using FocusSettings = KeyObjectivesFocusSettings;

    FocusSettings focusSettings;
    bool focusPlayerHeadIfNoActiveEntity = true;
    /// Also what else the mission's lines name, nearest to him first, as far as one picture can hold it.
    bool includeNamedThings = false;
    float widest = 6;

    GameEntitiesFocusCameraRig* EntitiesFocusCameraRig() const { return Get<GameEntitiesFocusCameraRig>(); }

    void OnEnable() override { OnAfterFrame(); }
    void OnAfterFrame() override
    {
        const StoryMission* mission = Actor();
        if (!mission)
            return;
        std::vector<Ref<GameEntity>>& framed = EntitiesFocusCameraRig()->gameEntities;
        framed.clear();
        for (const int index : focusSettings.entityIndexes)
            if (GameEntity* prop = mission->KeyAchieverAt(index); prop && prop->object->ActiveInHierarchy())
                framed.push_back(prop);
        const Ref<GameEntity> head = Player::Instance() ? Player::Instance()->Entities().Head() : nullptr;
        if (focusSettings.forceIncludePlayerHead || (focusPlayerHeadIfNoActiveEntity && framed.empty()))
            if (head && std::ranges::count(framed, head) == 0)
                framed.push_back(head);
        if (includeNamedThings && head)
            AddNamedThings(*mission, *head, framed);
    }

private:
    void AddNamedThings(
        const StoryMission& mission, GameEntity& head, std::vector<Ref<GameEntity>>& framed) const
    {
        std::vector<Ref<GameEntity>> named;
        for (const Mission* line : mission.Missions())
            for (const auto& objective : line->Objectives())
                if (const Ref<GameEntity> thing = objective ? objective->AchieverEntity() : nullptr; thing &&
                    thing->object->ActiveInHierarchy() && !thing->GetAbove<Player>() &&
                    std::ranges::count(framed, thing) + std::ranges::count(named, thing) == 0)
                    named.push_back(thing);
        // What plays matters more than the house.
        const Vec3 middle = head.GetCachedBoundsSafely().center;
        std::ranges::stable_sort(named, {}, [middle](const Ref<GameEntity>& thing) {
            return std::pair(!thing->IsPlaceable(), Distance(thing->GetCachedBoundsSafely().center, middle));
        });
        Bounds all = head.GetCachedBoundsSafely();
        if (GameEntity* hips = Hips())
            framed.push_back(hips); // So that there is more of him in the picture than his head.
        for (GameEntity* thing : framed)
            all.Unite(thing->GetCachedBoundsSafely());
        for (GameEntity* thing : named) {
            Bounds together = all;
            together.Unite(thing->GetCachedBoundsSafely());
            const Vec3 size = together.Size();
            if (std::max(size.x, size.y * 1.33f) > widest)
                continue;
            all = together;
            framed.push_back(thing);
        }
    }

    static GameEntity* Hips()
    {
        const EnumIdMerchDict* byId = EnumIdMerchDict::Instance();
        for (GameEntity* part : Player::Instance()->Entities().All())
            if (part && byId && part->Merchandise() == byId->Find(MerchId::PlayerHip))
                return part;
        return nullptr;
    }

    DESCRIBE(StoryMissionKeyObjectivesCamera, AgentBehaviour<StoryMission>,
        (focusSettings, focusPlayerHeadIfNoActiveEntity, includeNamedThings, widest))
};

/// Has the camera of the last photo frame what its mission asks for.
class StoryMissionPhotoCamerasController : public AgentBehaviour<StoryMission>
{
public:
    Ref<StoryMissionKeyObjectivesCamera> endingObjectivesCamera;

    void OnAfterFrame() override
    {
        if (!Actor() || !endingObjectivesCamera)
            return;
        endingObjectivesCamera->Actor(Actor());
        endingObjectivesCamera->focusSettings = Actor()->keyObjectivesFocusSettings;
    }

    DESCRIBE(StoryMissionPhotoCamerasController, AgentBehaviour<StoryMission>, (endingObjectivesCamera))
};

}
