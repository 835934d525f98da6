// What keeps the man from standing on himself.
#include "engine/physics/Collider.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/locomotion/ground/GroundDetector.h"
#include "game/player/Players.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/hands/PlayerObjectPicker.h"

namespace game {

/// Keeps the parts that cling to the ground from bumping into the rest of the body.
class PlayerColliderSelfIgnoreSetting : public Component
{
public:
    // Each of them is paired with each collider below bodyPhysicsRoot. Empty entries are skipped.
    std::vector<Ref<Collider>> stickyColliders;
    Ref<SceneObject> bodyPhysicsRoot;
    bool logInfo = false;

    void OnEnable() override
    {
        if (!bodyPhysicsRoot)
            return;
        // With 2 sticky colliders among 10 parts this makes 2 * 10 - 2 = 18 calls: neither is
        // paired with itself, and the pair of the two is set twice. Parts that are added below the
        // root later aren't paired before the next OnEnable.
        for (Collider* part : bodyPhysicsRoot->GetAllBelow<Collider>(true))
            for (const Ref<Collider>& sticky : stickyColliders)
                if (sticky && sticky != part) {
                    Physics::IgnorePair(sticky, part);
                    if (logInfo)
                        Log::Info(this, "Ignore collision between {0} and {1}.", *sticky, *part);
                }
    }

private:
    DESCRIBE(PlayerColliderSelfIgnoreSetting, Component, (stickyColliders, bodyPhysicsRoot, logInfo))
};

/// Makes the ground detector beside it look through what some hands hold.
class GroundDetectorIgnorePlayerPickedObjects : public Component
{
public:
    std::vector<Ref<PlayerObjectPicker>> playerObjectPickers;

    void OnEnable() override
    {
        for (const Ref<PlayerObjectPicker>& picker : playerObjectPickers)
            if (picker && picker->attacher) {
                // The handlers capture this, so their tokens are kept in subscriptions for
                // OnDisable to drop.
                subscriptions.push_back(picker->RigidbodyAttached().Add(
                    [this](RigidbodyAttacher*, Rigidbody* body) { Ignore(body, true); }));
                subscriptions.push_back(picker->RigidbodyDetached().Add(
                    [this](RigidbodyAttacher*, Rigidbody* body) { HandleDetached(body); }));
            }
    }
    void OnDisable() override { subscriptions.clear(); }

private:
    // Runs for whichever hand let go, and settles afresh what the detector ignores by asking all
    // pickers.
    void HandleDetached(Rigidbody* body)
    {
        // This has to come before the loop. If two hands hold one box and one lets go, the box is
        // seen again here and ignored again below. The other way round, it would end up as ground
        // while still in a hand.
        Ignore(body, false);
        // The other hand may still hold it.
        for (const Ref<PlayerObjectPicker>& picker : playerObjectPickers)
            if (picker)
                Ignore(picker->PickedRigidbody(), true);
    }
    // Covers the body itself and then all rigidbodies of the entity that it belongs to, so that a
    // thing of several parts is ignored as a whole. An empty hand passes null, which does nothing.
    void Ignore(Rigidbody* body, bool value)
    {
        GroundDetector* detector = Get<GroundDetector>();
        if (!detector || !body)
            return;
        detector->IgnoreRigidbody(body, value);
        if (GameEntity* entity = GameEntity::GetFrom(body))
            for (const Ref<Rigidbody>& part : entity->PhysicsInfo().Rigidbodies())
                detector->IgnoreRigidbody(part, value);
    }

    std::vector<EventToken> subscriptions;

    DESCRIBE(GroundDetectorIgnorePlayerPickedObjects, Component, (playerObjectPickers))
};

/// Toolbox: Makes the ground detector beside it look through its own player, or through all players.
class GroundDetectorIgnorePlayerRigidbodies : public Component
{
public:
    enum class PlayerSource
    {
        Parent = 0,
        All = 1
    };

    // Parent does its work once, in OnStart, and then removes the component. All keeps it alive to
    // look for new players.
    PlayerSource playerSource = PlayerSource::Parent;

    void OnStart() override;
    void OnFrame() override
    {
        // Asked every frame, since players may come after OnStart. IgnoreAllPlayers returns at
        // once while their number is the same.
        if (playerSource == PlayerSource::All)
            IgnoreAllPlayers();
    }

private:
    void IgnorePlayerRigidbodies(const Player* player);
    void IgnoreAllPlayers();

    // Starts at 0, so the first call that finds a player goes through the list.
    size_t lastPlayerCount = 0;

    DESCRIBE(GroundDetectorIgnorePlayerRigidbodies, Component, (playerSource))
};
DESCRIBE_ENUM(GroundDetectorIgnorePlayerRigidbodies::PlayerSource, Parent, All)

void GroundDetectorIgnorePlayerRigidbodies::OnStart()
{
    // Returns before the Destroy below, as OnFrame is still needed in this mode.
    if (playerSource == PlayerSource::All)
        return IgnoreAllPlayers();
    const Ref<Player> player = GetAbove<Player>();
    if (player)
        IgnorePlayerRigidbodies(player);
    else
        Log::Warning(this, "Cannot find player in parent.");
    Destroy(this);
}

// A player without a body is passed over without a warning.
void GroundDetectorIgnorePlayerRigidbodies::IgnorePlayerRigidbodies(const Player* player)
{
    if (!player || !player->Body())
        return;
    const Ref<GroundDetector> detector = Get<GroundDetector>();
    for (const Ref<Rigidbody>& bone : player->Body()->ChildRigidbodies())
        detector->IgnoreRigidbody(bone, true);
}

void GroundDetectorIgnorePlayerRigidbodies::IgnoreAllPlayers()
{
    const std::vector<Ref<Player>>& players = Players::Instances();
    // When the number goes from 2 to 3, all three players are gone through again, not just the new
    // one.
    if (players.size() == lastPlayerCount)
        return;
    lastPlayerCount = players.size();
    for (const Ref<Player>& player : players)
        IgnorePlayerRigidbodies(player);
}

}
