/*
 * Makes a prop twinkle until its treasure is given up. LoopUpdate times the twinkles by the
 * distance to the nearest head, or by a fixed interval while the prop is touched, which
 * OnAfterFrame reads from missionTouch. SpawnTreasure works once: it spawns the copies, broadcasts
 * the news, stops the effects and may have the hashtag removed a little later.
 */
#include "game/hashtags/gifts/TreasureHashtagFunc.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/wiring/Messenger.h"
#include "game/common/effects/BonusMaterialFxController.h"
#include "game/entities/GameEntity.h"
#include "game/entities/TemplateSpawnerPlacerAroundGameEntity.h"
#include "game/entities/sensing/GameEntityWaypoint.h"
#include "game/missions/kinds/MissionOffsetBetween.h"
#include "game/missions/objectives/GameEntityObjective.h"
#include "game/player/PlayerEntities.h"
#include "game/player/Players.h"
#include "game/player/body/PlayerWaypointStorage.h"

namespace game {

BonusMaterialFxController* TreasureHashtagFunc::MaterialFxController() const
{
    return Get<BonusMaterialFxController>();
}
TemplateSpawner* TreasureHashtagFunc::Spawner() const { return Get<TemplateSpawner>(); }
TemplateSpawnerPlacerAroundGameEntity* TreasureHashtagFunc::SpawnerPlacerAroundEntity() const
{
    return Get<TemplateSpawnerPlacerAroundGameEntity>();
}

void TreasureHashtagFunc::IsTouched(bool value)
{
    // Only a change is passed on, so that the counter doesn't hear of the same touch in every
    // frame. Without a player the flag still changes, but nothing is counted.
    if (std::exchange(isTouched, value) == value || !Player::Instance())
        return;
    PlayerTouchedTreasuresCounter& counter = Player::Instance()->TouchedTreasureCounter();
    isTouched ? counter.AddTouchedTreasure(this) : counter.RemoveTouchedTreasure(this);
}

float TreasureHashtagFunc::GetCurrentFlashInterval() const
{
    return isTouched ? flashIntervalOnTouched : flashIntervalByDistance.Evaluate(GetDistanceToPlayer());
}

// Measures from the nearest head to a sphere around the bounds, and gives 0 inside it. With
// extents of (0.3, 0.4, 0) the radius is 0.5, so a head 2 away from the centre counts as 1.5 away.
float TreasureHashtagFunc::GetDistanceToPlayer() const
{
    const Bounds bounds =
        MyEntity() ? MyEntity()->GetCachedBoundsSafely() : Bounds{transform->Position(), {}};
    constexpr float withoutPlayer = 100;
    float nearest = Unlimited;
    for (const Player* player : Players::Instances())
        if (player && player->WaypointStorage()) {
            const Vec3 head = player->WaypointStorage()->GetWaypoint(PlayerWaypointType::Head)->Position();
            nearest =
                std::min(nearest, std::max(Distance(head, bounds.center) - bounds.extents.Length(), 0.0f));
        }
    return nearest == Unlimited ? withoutPlayer : nearest;
}

void TreasureHashtagFunc::SpawnTreasure()
{
    // The flag is set first, so a listener to the broadcast that calls this again gets no second
    // treasure.
    if (std::exchange(hasSpawned, true))
        return;
    if (TemplateSpawner* spawner = Spawner()) {
        // The placer needs its actor before Spawn, as it decides what the copies are placed
        // around.
        if (TemplateSpawnerPlacerAroundGameEntity* placer = SpawnerPlacerAroundEntity())
            placer->Actor(spawnAroundEntity ? MyEntity() : PlayerEntities::HisHead());
        std::vector<SceneObject*> treasures;
        spawner->Spawn(std::max(TagAmount(), 1), treasures);
        spawnedTreasures.assign(treasures.begin(), treasures.end());
    }
    Messenger::Broadcast(MessageTreasureSpawned, this, MessengerMode::DONT_REQUIRE_LISTENER);
    if (BonusMaterialFxController* flash = MaterialFxController())
        flash->StopFxs();
    // The call is made by name, so the name must match RemoveMyHashtag.
    if (autoRemoveHashtag)
        CallLater("RemoveMyHashtag", autoRemoveDelay);
}

void TreasureHashtagFunc::OnEnable()
{
    HashtagFuncForSingle::OnEnable();
    RestartRoutine("LoopUpdate", LoopUpdate());
    // Sets the two ends of the measurement at each enabling: the head as x, this prop as y.
    if (missionTouch) {
        missionTouch->xTarget.objective = std::make_shared<GameEntityObjective>(PlayerEntities::HisHead());
        missionTouch->yTarget.objective = std::make_shared<GameEntityObjective>(MyEntity());
    }
    if (headEntityWaypoint)
        headEntityWaypoint->Actor(PlayerEntities::HisHead());
}

void TreasureHashtagFunc::OnAfterFrame() { IsTouched(missionTouch && missionTouch->Progress() >= 1); }

void TreasureHashtagFunc::OnDisable()
{
    HashtagFuncForSingle::OnDisable();
    StopRoutine("LoopUpdate");
    if (BonusMaterialFxController* flash = MaterialFxController())
        flash->StopFxs();
    // Takes the treasure out of the counter, which would otherwise go on counting a touch on a
    // disabled one.
    IsTouched(false);
}

Routine TreasureHashtagFunc::LoopUpdate()
{
    // A random start keeps several treasures from twinkling in step.
    float elapsed = Random::Value() * GetCurrentFlashInterval();
    while (true) {
        // The interval is read again at each check, so coming nearer shortens a wait that has
        // already begun: after 4 seconds of waiting, a fall from 10 to 3 lets it twinkle at once.
        if (!hasSpawned && GetCurrentFlashInterval() <= elapsed) {
            if (const Ref<BonusMaterialFxController> flash = MaterialFxController()) {
                flash->AddFxTo(MyEntity());
                onFxAdded.Raise();
                // The controller may vanish during the wait, hence the test in each frame. The
                // next interval counts from the end of the effect.
                while (flash && flash->IsPlaying())
                    co_await NextFrame();
            }
            elapsed = 0;
        }
        co_await Seconds(updateInterval);
        elapsed += updateInterval;
    }
}

void TreasureHashtagFunc::RemoveMyHashtag()
{
    if (HashtagContainer* container = ServedContainer())
        container->RemoveHashtag(hashtag);
}

}
