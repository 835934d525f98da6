#include "framework/wiring/agents/Agent.h"
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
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
        if (!focusSettings.forceIncludePlayerHead && !(focusPlayerHeadIfNoActiveEntity && framed.empty()))
            return;
        const Ref<GameEntity> head = Player::Instance() ? Player::Instance()->Entities().Head() : nullptr;
        if (head && std::ranges::count(framed, head) == 0)
            framed.push_back(head);
    }

    DESCRIBE(StoryMissionKeyObjectivesCamera, AgentBehaviour<StoryMission>,
        (focusSettings, focusPlayerHeadIfNoActiveEntity))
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
