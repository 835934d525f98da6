/*
 * Runs the burst of the action and the life of its bullets. DoAction waits out the duration,
 * spawns the bullets, deals the damage below and then reports its end. Each bullet takes its
 * strength from the player above it, moves out from under him and lets its crawler carry it until
 * it has been off the ground too long.
 */
#include "game/player/actions/PlayerActionShock.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/wiring/Transforms.h"
#include "game/entities/life/LifeDamageTrigger.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/locomotion/crawlers/Crawler.h"
#include "game/player/Player.h"

namespace game {

Routine PlayerActionShock::DoAction()
{
    timeElapsed = 0;
    // A duration of 0 bursts at once, without waiting for a frame.
    while (timeElapsed < duration) {
        co_await NextFrame();
        timeElapsed += Time::Delta();
    }
    SpawnBullets();
    if (downDamageTrigger)
        downDamageTrigger->Damage(downDamageByStrength.Evaluate(Strength()));
    OnActionEnded();
}

void PlayerActionShock::SpawnBullets()
{
    if (!bulletSpawner)
        return;
    std::vector<SceneObject*> bullets;
    bulletSpawner->Spawn(RoundToInt(bulletsByStrength.Evaluate(Strength())), bullets);
    std::vector<LifeDamager*> damagers;
    for (const SceneObject* bullet : bullets)
        if (LifeDamager* damager = bullet->GetBelow<LifeDamager>(true))
            damagers.push_back(damager);
    // Ungrouped, each bullet would count its hits by itself.
    if (!bulletsDamageLifeMutiTimes && !damagers.empty())
        LifeDamager::GroupLifeDamagers(damagers);
}

/// One bullet of a sneeze: it leaves the player and crawls on, until it loses the ground.
class PlayerActionShockBullet : public Component
{
public:
    Ref<NumberBehaviour> shockStrength;
    float airDestructDelay = 0.3f;

    void OnStart() override
    {
        // Has to come before the change of parent below, since the player is found by looking up
        // the hierarchy.
        if (const Player* player = GetAbove<Player>(); player && player->ShockAction())
            NumberBehaviour::Set(shockStrength, player->ShockAction()->Strength());
        else
            Log::Warning(this, "Cannot find Player in bullet's parent: {0}", HierarchyName(transform));
        const Room* room = RoomStorage::CurrentRoomInScene();
        object->SetParent(room ? room->object : nullptr);
        if ((crawler = Get<Crawler>()))
            StartRoutine("SetOut", SetOut());
    }
    void OnFrame() override
    {
        // A single grounded frame resets the time, so short hops don't add up. Without a crawler
        // it just runs on, and the bullet goes after 0.3 seconds.
        airTimeElapsed = crawler && crawler->IsGrounded() ? 0 : airTimeElapsed + Time::Delta();
        if (airTimeElapsed >= airDestructDelay)
            Destroy(object);
    }

private:
    /// Placers may turn it as late as after the frame in which it was made.
    Routine SetOut()
    {
        TakePose();
        co_await FrameEnd();
        TakePose();
    }
    void TakePose()
    {
        // Read before the ground update, so the crawler gets the heading the placer gave.
        const Vec3 forward = transform->Forward();
        crawler->UpdateGroundInfo(nullptr, transform->Position(), transform->Up());
        crawler->DirForward(forward);
    }

    Ref<Crawler> crawler;
    float airTimeElapsed = 0;

    DESCRIBE(PlayerActionShockBullet, Component, (shockStrength, airDestructDelay))
};

}
