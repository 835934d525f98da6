/*
 * Answers for both hands at once what the player holds, and passes the hands' Picked and Dropped
 * on as its own. The list of held entities is rebuilt from the hands on enabling and at each such
 * event, before it is passed on. HasPicked reads that list for an entity, but asks the hands
 * themselves for a body. The anti-gravity component goes through the same list at each physics
 * step and pushes the held bodies against gravity.
 */
#include "game/player/hands/PlayerObjectsPicker.h"
#include "framework/RunOrder.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/house/HouseGravity.h"
#include "game/missions/objectives/GameEntityObjective.h"
#include "game/player/body/PlayerBodyStickyGravity.h"
#include "game/player/limbs/RigidbodyAttractToDir.h"

namespace game {

PlayerObjectPicker* PlayerObjectsPicker::FindPickerByType(PlayerObjectPickerType pickerType) const
{
    // Whatever isn't HandRight gives the left hand.
    return pickerType == PlayerObjectPickerType::HandRight ? handRightPicker : handLeftPicker;
}

PlayerObjectPicker* PlayerObjectsPicker::FindPickerByHandGameEntity(const GameEntity* handGameEntity) const
{
    // The test of handGameEntity matters: a hand without an entity would otherwise match null.
    for (PlayerObjectPicker* picker : ObjectPickers())
        if (picker && handGameEntity && picker->HandGameEntity() == handGameEntity)
            return picker;
    return nullptr;
}

bool PlayerObjectsPicker::HasAction() const
{
    return std::ranges::any_of(
        ObjectPickers(), [](const auto* picker) { return picker && picker->HasAction(); });
}

bool PlayerObjectsPicker::HasPicked(const GameEntity* gameEntity) const
{
    return gameEntity &&
        std::ranges::any_of(pickedGameEntities, [&](const auto& held) { return held.Get() == gameEntity; });
}

// Finds bodies without an entity too, which the list of entities can't hold.
bool PlayerObjectsPicker::HasPicked(const Rigidbody* rigidbody) const
{
    return rigidbody && std::ranges::any_of(ObjectPickers(), [&](const auto* picker) {
        return picker && picker->PickedRigidbody() == rigidbody;
    });
}

bool PlayerObjectsPicker::HasPicked(const GameEntityObjective* objective) const
{
    return GetPickedEntityByObjective(objective);
}

GameEntity* PlayerObjectsPicker::GetPickedEntityByObjective(const GameEntityObjective* objective) const
{
    GameEntity* achiever = objective ? objective->AchieverEntity() : nullptr;
    return HasPicked(achiever) ? achiever : nullptr;
}

bool PlayerObjectsPicker::IsDragging(const GameEntity* gameEntity) const
{
    return gameEntity && std::ranges::any_of(ObjectPickers(), [&](const auto* picker) {
        return picker && picker->PickedGameEntity() == gameEntity && picker->AttractToDir() &&
            picker->AttractToDir()->IsLed();
    });
}

// Counts hands, not things: a prop held with both gives 2. A hand's OnRoomIn goes by this to tell
// whether its arm may be laid aside.
int PlayerObjectsPicker::GetPickedPickersAmountFor(const GameEntity* gameEntity) const
{
    return static_cast<int>(std::ranges::count_if(ObjectPickers(), [&](const auto* picker) {
        return picker && gameEntity && picker->PickedGameEntity() == gameEntity;
    }));
}

void PlayerObjectsPicker::Drop(GameEntity* gameEntity)
{
    // What both hands hold is let go by both.
    for (PlayerObjectPicker* picker : ObjectPickers())
        if (picker && gameEntity && picker->PickedGameEntity() == gameEntity)
            picker->Drop();
}

void PlayerObjectsPicker::DropAll()
{
    for (PlayerObjectPicker* picker : ObjectPickers())
        if (picker)
            picker->Drop();
}

void PlayerObjectsPicker::OnEnable()
{
    // The hands may hold something already, for which no Picked will come any more.
    ListPickedGameEntities();
    for (PlayerObjectPicker* picker : ObjectPickers())
        if (picker) {
            picker->Picked.Add(this, &PlayerObjectsPicker::OnPicked);
            picker->Dropped.Add(this, &PlayerObjectsPicker::OnDropped);
        }
}

void PlayerObjectsPicker::OnDisable()
{
    for (PlayerObjectPicker* picker : ObjectPickers())
        if (picker) {
            picker->Picked.Remove(this, &PlayerObjectsPicker::OnPicked);
            picker->Dropped.Remove(this, &PlayerObjectsPicker::OnDropped);
        }
}

void PlayerObjectsPicker::ListPickedGameEntities()
{
    pickedGameEntities.clear();
    // HasPicked looks into the list as it grows, so what both hands hold is listed once; twice
    // would mean double lift. When one of the two lets go, the rebuild still finds it in the
    // other.
    for (const PlayerObjectPicker* picker : ObjectPickers())
        if (GameEntity* held = picker ? picker->PickedGameEntity() : nullptr; held && !HasPicked(held))
            pickedGameEntities.push_back(held);
}

void PlayerObjectsPicker::OnPicked(PlayerObjectPicker* picker, GameEntity* gameEntity)
{
    // Listed before raising, so that a listener that calls HasPicked gets the new state.
    ListPickedGameEntities();
    Picked.Raise(picker, gameEntity);
}

void PlayerObjectsPicker::OnDropped(PlayerObjectPicker* picker, GameEntity* gameEntity)
{
    ListPickedGameEntities();
    Dropped.Raise(picker, gameEntity);
}

/// Takes most of the weight off what the man holds, for as long as he has strength.
class PlayerObjectsPickerAntiGravity : public Component
{
public:
    static constexpr int runOrder = RunOrder::bodyForces;

    NumberScaler strengthScaler;
    bool scaleStrengthBySticky = true;
    Ref<PlayerBodyStickyGravity> playerBodyStickyGravity; ///< Things get as light as he is himself.
    float antiGravity = 0.7f;                             ///< The share of gravity that is taken away.
    bool clampByHouseGravityScale = true; ///< None in a house where things are lighter anyway.
    bool logInfo = false;

    float AntiGravity() const
    {
        // A world gravity scale of 0.3 gives 0.7.
        return playerBodyStickyGravity ? 1 - playerBodyStickyGravity->worldGravityScale.Value() : antiGravity;
    }

    void OnPhysicsStep() override
    {
        const Player* player = playerGetter.GetComponentInParent(this);
        if (!player || !player->ObjectsPicker() || player->ObjectsPicker()->PickedGameEntities().empty())
            return;
        float strength = strengthScaler.Value();
        if (scaleStrengthBySticky && player->Body())
            strength *= player->Body()->stickyStrengthScaler.Value();
        // With gravity of 10 downward and a share of 0.7 the lift is 7 upward, and 3 remain.
        const Vec3 lift = -Physics::Gravity() * Share(strength);
        if (lift != Vec3::Zero)
            for (const Ref<GameEntity>& held : player->ObjectsPicker()->PickedGameEntities())
                if (held)
                    Lift(*held, lift, strength);
    }

private:
    float Share(float strength) const
    {
        if (strength <= 0) {
            if (logInfo)
                Log::Info(this, "No anti gravity, strength = {0:p0}", strength);
            return 0;
        }
        const float share = Clamp01(strength) * AntiGravity();
        const HouseGravity* house = clampByHouseGravityScale ? HouseGravity::Instance() : nullptr;
        // Compares how much gravity would be left. A share of 0.7 leaves 0.3: a house scale of 1
        // lets it act, one of 0.2 is lighter already and gives 0. At half strength the share is
        // 0.35 and leaves 0.65, so a house at 0.5 rules it out too.
        if (!house || house->GravityScale() >= 1 - share)
            return share;
        // The message says that the effect falls short of the room's own weightlessness and none
        // is applied; both figures are the gravity that remains.
        if (logInfo)
            Log::Info(this, "反重力效果（{0:p1}）不及房间失重效果（{1:p1}），不施加任何反重力", 1 - share,
                house->GravityScale());
        return 0;
    }
    void Lift(GameEntity& held, Vec3 lift, float strength) const
    {
        // As an acceleration the lift is the same for light and heavy bodies. One without gravity
        // is left out, or it would rise.
        for (const Ref<Rigidbody>& body : held.PhysicsInfo().Rigidbodies())
            if (body && body->UseGravity())
                body->AddForce(lift, PushMode::Acceleration);
        if (logInfo)
            Log::Info(this, "{0} anti gravity = {1:f2}, strength = {2:p0}", held, lift, strength);
    }

    ComponentGetter<Player> playerGetter;

    DESCRIBE(PlayerObjectsPickerAntiGravity, Component,
        (strengthScaler, scaleStrengthBySticky, playerBodyStickyGravity, antiGravity,
            clampByHouseGravityScale, logInfo))
};

}
