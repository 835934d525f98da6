/*
 * Turns scene objects into targets, gives each the current finish settings and counts them as they
 * are finished. RegistNewTarget finds or makes a unit, sets it up and subscribes HandleFinished,
 * which raises the count, reports it and then has CheckTargetsFinished see whether an open target
 * is left. Units that OnStart gathers get neither settings nor subscription here. References to
 * destroyed units may stay in the list until KeepFirst cuts it, so code that walks the list has to
 * expect empty ones.
 */
#include "game/bosses/targets/TargetUnitManager.h"
#include "engine/core/Constraint.h"
#include "engine/maths/Sort.h"
#include "engine/physics/Rigidbody.h"
#include "framework/values/StoredNumbers.h"
#include "game/entities/GameEntity.h"

namespace game {

void TargetUnitManager::OnStart()
{
    if (targets.empty())
        object->EachBelow<TargetUnit>([this](TargetUnit& unit) { targets.push_back(&unit); });
}

void TargetUnitManager::SetTargetFinishByPick(bool value)
{
    // Reaches targets registered from now on: RegistNewTarget copies the method into the unit, so
    // earlier ones keep theirs.
    targetFinishMethod = value ? TargetUnit::FinishMethods::ByPick : TargetUnit::FinishMethods::ByTouch;
}

void TargetUnitManager::RegistNewTarget(SceneObject* target)
{
    if (!target)
        return;
    TargetUnit* unit = target->GetBelow<TargetUnit>();
    if (!unit)
        unit = Mark(*target);
    if (unit) {
        unit->CurrentFinishMethod(targetFinishMethod);
        unit->entityActionsOnStart = targetEntityActionsOnStart;
        unit->entityActionsOnFinish = targetEntityActionsOnFinish;
        unit->Initialize();
        unit->onBeFinished.Add(this, &TargetUnitManager::HandleFinished);
        targets.push_back(unit);
    }
    if (setNewTargetAsChildOfRoot && targetRoot)
        target->SetParent(targetRoot.Get());
    onNewTargetRegisted.Raise(target->transform);
}

TargetUnit* TargetUnitManager::Mark(SceneObject& target) const
{
    SceneObject* marker = Instantiate(targetTemplate, &target);
    if (!marker)
        return nullptr;
    marker->transform->LocalPosition(marker->transform->LocalPosition() + posOffset);
    if (const Rigidbody* body = target.GetBelow<Rigidbody>(); body && setTargetScriptFollowFirstRigidbody)
        marker->Add<ParentConstraint>()->sources.emplace_back().transform = body->transform;
    return marker->Get<TargetUnit>();
}

void TargetUnitManager::HandleFinished(Transform* target)
{
    if (targetFinishedCount)
        targetFinishedCount->Add(1);
    onTargetFinishedCountChanged.Raise(target);
    if (targetFinishedCount && targetFinishedCount->ValueReachedMax()) {
        Log::Warning(this, "ReachedMax");
        onTargetFinishedCountMax.Raise();
    } else if (targetFinishedCount) {
        onTargetFinishedCountChangedWithoutMax.Raise(target);
    }
    CheckTargetsFinished();
}

void TargetUnitManager::CheckTargetsFinished()
{
    // An empty reference counts as finished, so a list of destroyed targets raises the event,
    // while an empty list doesn't.
    const auto isOpen = [](const TargetUnit* unit) { return unit && !unit->IsFinished(); };
    if (!targets.empty() && std::ranges::none_of(targets, isOpen))
        onCurrentTargetsFinished.Raise();
}

void TargetUnitManager::SetMaxFinishedCountByTargetCount()
{
    // With 10 entries and an offset of -3 the maximum becomes 7; entries whose unit is gone count
    // too.
    if (maxFinishedCountBasedOnTargetCount && !targets.empty() && targetFinishedCount)
        targetFinishedCount->MaxValue(static_cast<int>(targets.size()) + maxFinishedCountOffset);
}

void TargetUnitManager::DestroyTarget(TargetUnit* unit)
{
    if (!unit)
        return;
    unit->onBeFinished.Remove(this, &TargetUnitManager::HandleFinished);
    if (const GameEntity* entity = unit->MyGameEntity())
        Destroy(entity->object);
    else if (const Rigidbody* body = unit->GetAbove<Rigidbody>())
        Destroy(body->object);
}

void TargetUnitManager::KeepFirst(size_t count)
{
    for (size_t i = count; i < targets.size(); ++i)
        DestroyTarget(targets[i]);
    // The smaller number is taken so that a list shorter than count isn't padded with empty
    // references.
    targets.resize(std::min(count, targets.size()));
}

void TargetUnitManager::SortTargetsByHeight(bool highestAtFirst)
{
    // Heights 1 and 3 rank as -1 and -3 when the highest goes first, so 3 leads.
    const auto rank = [highestAtFirst](const TargetUnit* unit) {
        return unit ? unit->transform->Position().y * (highestAtFirst ? -1 : 1) : Unlimited;
    };
    StableSort(targets, [&](const TargetUnit* a, const TargetUnit* b) { return rank(a) < rank(b); });
}

}
