/*
 * Copies the ladder's target entities, or its target merchandise if there are no entities, in
 * several turns within one frame, and reports the end a frame later. Each copy loses the unwanted
 * hashtags and gets a shared one that clamps its size, then it is recorded and announced to
 * listeners. Copies of entities are also scattered over a ring around this object. The target
 * lists and spawnTimes must be set before the routine starts.
 */
#include "game/bosses/ladder/BossLadderEntitiesSpawner.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/values/StoredNumbers.h"
#include "game/bosses/ladder/BossLadder.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/looks/ResizeHashtag.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

Routine BossLadderEntitiesSpawner::CopySpawn()
{
    // The turns aren't spread over frames: with spawnTimes at 2, three valid entities are each
    // duplicated twice before the wait below.
    for (int turn = 0; turn < spawnTimes; ++turn)
        targetEntities.empty() ? CopyMerchandises() : CopyEntities();
    co_await NextFrame();
    BoolBehaviour::Set(hasFinished.Get(), true);
}

void BossLadderEntitiesSpawner::CopyEntities()
{
    GameEntityActionDesign design;
    design.actionType = GameEntityActionDesign::ActionType::Duplicate;
    GameEntityAction* duplicate = design.Action();
    // Walks a copy of the list, because a listener to onEntitySpawned may call
    // AddPlaceableCopyTarget, and growing the vector during the loop would invalidate its
    // iterators.
    for (GameEntity* original : std::vector(targetEntities)) {
        if (!original || !duplicate)
            continue;
        for (GameEntity* copy : duplicate->DoTo(original).newGameEntities) {
            if (!copy)
                continue;
            Prepare(*copy);
            if (entityParent)
                copy->object->SetParent(entityParent.Get());
            // Listeners get the copy with its hashtags and parent settled, but before it is moved
            // to its place on the ring.
            AddSpawnedEntity(copy);
            PlaceOnRing(*copy);
        }
    }
}

void BossLadderEntitiesSpawner::CopyMerchandises()
{
    for (Merchandise* merchandise : std::vector(targetMerchandises)) {
        if (!merchandise)
            continue;
        GameEntity* copy = merchandise->InstantiateTemplate(templateSpawner);
        if (!copy) {
            Log::Warning(merchandise, "spawn failed");
            continue;
        }
        Prepare(*copy);
        AddSpawnedEntity(copy);
        copy->transform->Rotate(Vec3::Up, 180);
    }
}

void BossLadderEntitiesSpawner::Prepare(GameEntity& copy)
{
    RemoveHashtagByTypes(&copy);
    copy.HashtagContainer()->AddHashtag(ClampPropSizeHashtag());
}

void BossLadderEntitiesSpawner::PlaceOnRing(GameEntity& copy) const
{
    // With a radius of 2.5 and a thickness of 0.4 this gives 1.5 to 2.5, so the thickness reaches
    // inwards. Below 1 it keeps the point off the centre, and the outward direction used for the
    // facing has a length.
    const float distance = (1 - Random::Range(0.0f, radiusThickness)) * radius;
    const Quat turn = Quat::AngleAxis(static_cast<float>(Random::Range(0, 360)), Vec3::Up);
    const Vec3 point = transform->PointToWorld(turn * Vec3::Forward * distance);
    GameEntityTeleporter::Instance()->TeleportGameEntity(
        &copy, point, Quat::Look((point - transform->Position()).Normalized()), TeleportReason::Placement);
}

// Each list is checked for duplicates by itself: two entities with the same merchandise add two
// entities but one merchandise.
void BossLadderEntitiesSpawner::AddPlaceableCopyTarget(GameEntity* entity)
{
    if (!entity)
        return;
    if (!std::ranges::count(targetMerchandises, entity->Merchandise(), &Ref<Merchandise>::Get))
        targetMerchandises.push_back(entity->Merchandise());
    if (!std::ranges::count(targetEntities, entity, &Ref<GameEntity>::Get))
        targetEntities.push_back(entity);
}

void BossLadderEntitiesSpawner::AddSpawnedEntity(GameEntity* entity)
{
    if (!entity)
        return;
    entitiesSpawned.push_back(entity);
    onEntitySpawned.Raise(entity);
    onEntityTransformSpawned.Raise(entity->transform);
}

void BossLadderEntitiesSpawner::RemoveHashtagByTypes(GameEntity* entity) const
{
    for (const Hashtag* kind : hashtagTypesToRemove) {
        if (!kind || !entity)
            continue;
        HashtagList unwanted = entity->HashtagContainer()->Hashtags();
        // Takes out of the local list what is to stay, so that just the hashtags of this kind's
        // own class are left to remove. Types are compared for identity, so a derived class
        // doesn't match.
        std::erase_if(unwanted, [kind](const Hashtag* own) { return !own || &own->Type() != &kind->Type(); });
        entity->HashtagContainer()->RemoveHashtags(std::move(unwanted));
    }
}

// Created on first use and then shared by all copies. The radius range is read at creation, so a
// later change to the boss's range doesn't reach it.
ResizeHashtag* BossLadderEntitiesSpawner::ClampPropSizeHashtag()
{
    if (!clampPropSizeHashtag)
        clampPropSizeHashtag = Create<ResizeHashtag>("boss_ladder_clamp_size", [this](ResizeHashtag& clamp) {
            clamp.resizeMethod = ResizeHashtag::ResizeMethod::ToTargetSize;
            clamp.targetRadiusRange =
                bossLadder ? bossLadder->propRadiusRange : BossLadder::defaultPropRadiusRange;
        });
    return clampPropSizeHashtag;
}

}
