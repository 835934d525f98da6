/*
 * Works out in three steps who is inside a trigger volume. Colliders that come and go are kept
 * with their player, from them follows a list of players without repeats, and the ones not ignored
 * make up the list that others see. Only a change in that last list is announced, so a second limb
 * raises nothing, while a player who stops being ignored inside counts as entering. The last step
 * runs every frame too, since being ignored can change without any collider moving.
 */
#include "game/player/PlayerTrigger.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/DebugLines.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/player/vitals/PlayerBuffs.h"

namespace game {

static bool Lists(const std::vector<Ref<Player>>& players, const Player* player)
{
    return std::ranges::count(players, player, &Ref<Player>::Get) > 0;
}

bool PlayerTrigger::IsValidColliderOfPlayer(const Collider* collider, Player*& player)
{
    // Cleared first, so the caller gets null whenever the answer is false.
    player = nullptr;
    const Rigidbody* body = collider && !collider->IsTrigger() ? collider->Body() : nullptr;
    if (!body)
        return false;
    GameEntity* part = body->Get<GameEntity>();
    // The requirement is put to the entity on the rigidbody itself, so a body without one passes
    // only if nothing is required.
    if (bodyPartRequirement.IsEmpty() || (part && bodyPartRequirement.HasMetForProp(part)))
        player = body->GetAbove<Player>();
    return player;
}

bool PlayerTrigger::IsPlayerIgnored(const Player* player) const
{
    return !player || (ignoreInvincible && player->IsInvincible()) ||
        (ignoreFainted && player->IsFainted()) || (ignoreExhausted && player->IsExhausted()) ||
        (ignoreBoosted && player->Buffs() && player->Buffs()->speedBoostLevel.Value() > 0);
}

void PlayerTrigger::LogDict() const
{
    for (const Inside& inside : inTriggerPlayerColliders)
        Log::Info(this, "<{0}, {1}>", inside.collider, inside.player);
}

void PlayerTrigger::OnTriggerEnter(Collider* other)
{
    Player* player;
    // A disabled trigger takes nobody in, or the lists that OnDisable emptied would fill up again.
    if (!EnabledAndActive() || !IsValidColliderOfPlayer(other, player))
        return;
    if (std::ranges::none_of(
            inTriggerPlayerColliders, [other](const Inside& inside) { return inside.collider == other; }))
    {
        inTriggerPlayerColliders.push_back({other, player});
        if (logInfo)
            Log::Info(this, "<{0}, {1}> added to {2}", *other, *player, "inTriggerPlayerColliderDict");
    }
    UpdateInTriggerPlayers();
    UpdateValidPlayers();
}

void PlayerTrigger::OnTriggerExit(Collider* other)
{
    // Pairs whose collider no longer exists are cleared out along with the one that left.
    if (!std::erase_if(inTriggerPlayerColliders,
            [other](const Inside& inside) { return !inside.collider || inside.collider == other; }))
        return;
    if (logInfo)
        Log::Info(this, "{0} removed from {1}", Ref<Collider>(other), "inTriggerPlayerColliderDict");
    UpdateInTriggerPlayers();
    UpdateValidPlayers();
}

void PlayerTrigger::OnFrame()
{
    // Without this flag, a collider switched off inside is noticed only at the next entry or exit.
    if (checkCollidersEnabledPerFrame)
        UpdateInTriggerPlayers();
    UpdateValidPlayers();
}

void PlayerTrigger::OnDisable()
{
    inTriggerPlayerColliders.clear();
    inTriggerPlayers.clear();
    // With the other lists empty, everyone still counted as inside is told to have left.
    UpdateValidPlayers();
}

void PlayerTrigger::OnDrawGuides(bool)
{
    const BoxCollider* box = drawGizmos ? Get<BoxCollider>().Get() : nullptr;
    if (!box)
        return;
    const DebugLines::In own(transform->ToWorld());
    const Vec3 size = box->Size();
    DebugLines::Box(Bounds::FromSize(box->Centre(), size), gizmosColor);
    // Marks the middle of the top with a small cube: a box of 2 by 1 by 3 gets an edge of 0.3, one
    // only 0.1 high gets 0.1.
    DebugLines::FillBox(Bounds::FromSize(box->Centre() + Vec3::Up * (size.y / 2),
                            Vec3::One * std::min({size.x, size.y, size.z, 0.3f})),
        gizmosColor);
}

void PlayerTrigger::UpdateInTriggerPlayers()
{
    inTriggerPlayers.clear();
    for (const auto& [collider, player] : inTriggerPlayerColliders)
        if (collider && collider->EnabledAndActive() && player && !Lists(inTriggerPlayers, player))
            inTriggerPlayers.push_back(player);
}

// Listeners may switch it off, which empties the lists: so by place, and never by iterator.
void PlayerTrigger::UpdateValidPlayers()
{
    for (size_t i = 0; i < validPlayers.size();) {
        Player* player = validPlayers[i];
        if (Lists(inTriggerPlayers, player) && !IsPlayerIgnored(player)) {
            ++i;
            continue;
        }
        // Taken out before the telling, so listeners find the list already up to date. The next
        // player slides into this place, which is why i stays: of A, B and C, when B leaves, C is
        // looked at next.
        validPlayers.erase(validPlayers.begin() + static_cast<int>(i));
        if (player)
            TellExit(player);
    }
    for (size_t i = 0; i < inTriggerPlayers.size(); ++i)
        if (Player* player = inTriggerPlayers[i]; !IsPlayerIgnored(player) && !Lists(validPlayers, player)) {
            // Listed before the telling, so that an update set off by a listener does not announce
            // him twice.
            validPlayers.push_back(player);
            TellEntry(player);
        }
}

void PlayerTrigger::TellEntry(Player* player)
{
    PlayerEntered.Raise(this, player);
    onPlayerEnter.Raise(player);
    OnPlayerEntered(player);
    if (logInfo)
        Log::Info(this, "{0} entered.", *player);
}

void PlayerTrigger::TellExit(Player* player)
{
    PlayerExited.Raise(this, player);
    onPlayerExit.Raise(player);
    OnPlayerExited(player);
    if (logInfo)
        Log::Info(this, "{0} exited.", *player);
}

}
