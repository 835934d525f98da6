/*
 * Keeps pairs of a collider and its entity for what is inside the trigger, and derives from them
 * the list of entities that callers see. Entering and leaving change the pairs and then rebuild
 * the list; OnFrame rebuilds it too when told to. Disabling empties both.
 */
#include "game/entities/sensing/GameEntityTrigger.h"

namespace game {

void GameEntityTrigger::OnTriggerEnter(Collider* other)
{
    if (!EnabledAndActive() || !other || other->IsTrigger())
        return;
    GameEntity* entity = GameEntity::GetFrom(other->Body());
    // Duplicates are judged by collider, so an entity with two colliders inside has two pairs and
    // stays listed until both are gone.
    if (!entity || (onlyPlaceables && !entity->IsPlaceable()) ||
        std::ranges::any_of(
            inTriggerEntityColliderDict, [&](const Entry& entry) { return entry.collider == other; }))
        return;
    inTriggerEntityColliderDict.push_back({other, entity});
    if (logInfo)
        Log::Info(this, "<{0}, {1}> added to {2}", *other, *entity, "inTriggerEntityColliderDict");
    UpdateEntities();
}

void GameEntityTrigger::OnTriggerExit(Collider* other)
{
    // Pairs whose collider was destroyed go along with whichever collider leaves.
    const auto isGone = [&](const Entry& entry) { return !entry.collider || entry.collider == other; };
    if (std::erase_if(inTriggerEntityColliderDict, isGone) == 0)
        return;
    if (logInfo)
        Log::Info(this, "{0} removed from {1}", Ref(other), "inTriggerEntityColliderDict");
    UpdateEntities();
}

void GameEntityTrigger::OnFrame()
{
    if (checkCollidersEnabledPerFrame)
        UpdateEntities();
}

void GameEntityTrigger::OnDisable()
{
    inTriggerEntityColliderDict.clear();
    inTriggerEntities.clear();
}

void GameEntityTrigger::UpdateEntities()
{
    inTriggerEntities.clear();
    // A collider that is switched off keeps its pair, so its entity can come back at a later
    // rebuild.
    for (const auto& [collider, entity] : inTriggerEntityColliderDict)
        if (collider && collider->EnabledAndActive() && entity &&
            std::find(inTriggerEntities.begin(), inTriggerEntities.end(), entity) == inTriggerEntities.end())
            inTriggerEntities.push_back(entity);
}

void GameEntityTrigger::LogDict() const
{
    for (const auto& [collider, entity] : inTriggerEntityColliderDict)
        if (collider && entity)
            Log::Info(this, "<{0}, {1}>", collider, entity);
}

}
