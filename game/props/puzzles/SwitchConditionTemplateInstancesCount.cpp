/*
 * Recounts matching objects in the current room when it is enabled, when it is told to, and
 * shortly after a player's sneeze ends. The count goes to the base class as the value to compare,
 * and to two events for other listeners.
 */
#include "framework/wiring/Events.h"
#include "framework/wiring/switches/SwitchConditionBases.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/Player.h"
#include "game/player/Players.h"
#include "game/player/actions/PlayerActionShock.h"

namespace game {

/// Compares how many copies of some templates are in the room, known by their names; anew after each sneeze.
class SwitchConditionTemplateInstancesCount : public SwitchConditionFloatBase
{
public:
    using Objects = std::vector<Ref<SceneObject>>;

    Objects templates;
    IntEvent onCount;
    BoundEvent<const Objects&> onCountObjects;

    void SwitchTargetsOnCondition() { OnConditionChanged(); }

    void OnEnable() override
    {
        // Counts at once, so that the condition doesn't wait for the first sneeze.
        OnConditionChanged();
        for (const Player* player : Players::Instances())
            if (player && player->ShockAction())
                sneezes.push_back(player->ShockAction()->Ended.Add(
                    [this](PlayerAction*) { CallLater("SwitchTargetsOnCondition", delayAfterSneeze); }));
    }
    // Enabling fills the list anew, so it must be emptied here or the tokens would pile up.
    void OnDisable() override { sneezes.clear(); }

protected:
    float Value() const override
    {
        // Looks two levels deep: at the room's children and at theirs. Without a current room the
        // count is 0.
        Objects instances;
        if (const Room* room = RoomStorage::CurrentRoomInScene()) {
            AddInstancesBelow(*room->object, instances);
            for (const SceneObject* child : room->object->Children())
                AddInstancesBelow(*child, instances);
        }
        // Asking for the value raises both events, even if the count is the same as before.
        onCount.Raise(static_cast<int>(instances.size()));
        onCountObjects.Raise(instances);
        return static_cast<float>(instances.size());
    }
    std::string ValueName() const override
    {
        std::string names;
        for (const SceneObject* kind : templates)
            if (kind)
                names += kind->Name() + " ";
        return names + "在当前房间的数量";
    }

private:
    static constexpr float delayAfterSneeze = 0.1f;

    void AddInstancesBelow(const SceneObject& parent, Objects& instances) const
    {
        for (SceneObject* child : parent.Children())
            if (std::ranges::any_of(templates, [child](const SceneObject* kind) {
                    // Part of a name is enough: a template "Ball" also finds "Ball (2)" and
                    // "RedBall". An object that fits several templates still counts once.
                    return kind && child->Name().find(kind->Name()) != std::string::npos;
                }))
                instances.push_back(child);
    }

    std::vector<EventToken> sneezes;

    DESCRIBE(SwitchConditionTemplateInstancesCount, SwitchConditionFloatBase,
        (templates, onCount, onCountObjects), (SwitchTargetsOnCondition))
};

}
