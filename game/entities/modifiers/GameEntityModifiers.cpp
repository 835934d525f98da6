/*
 * Applies the settings held in each modifier's fields to one prop or to many. Calls with a
 * transform find the first prop or all of them through two shared helpers and then go on to the
 * version for a single prop. The body methods share a list without nulls, which is empty for a
 * missing prop, so they then do nothing. No former values are kept, so relative changes such as
 * multipliers, gains and scale ratios build on the result of the call before.
 */
#include "game/entities/modifiers/GameEntityModifiers.h"
#include "engine/rendering/DebugLines.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/common/physics/RigidbodyPropertyStacker.h"
#include "game/entities/GameEntityScaler.h"
#include "game/hashtags/HashtagContainer.h"

namespace game {

namespace {

GameEntity* FirstEntityOf(const Transform* root)
{
    return root ? root->GetBelow<GameEntity>().Get() : nullptr;
}

std::vector<GameEntity*> EntitiesOf(const Transform* root)
{
    return root ? root->GetAllBelow<GameEntity>() : std::vector<GameEntity*>();
}

std::vector<Ref<Rigidbody>> BodiesOf(GameEntity* entity)
{
    if (!entity)
        return {};
    // A copy, so callers can destroy bodies or refresh the physics info while they go through it.
    std::vector<Ref<Rigidbody>> bodies = entity->PhysicsInfo().Rigidbodies();
    std::erase(bodies, nullptr);
    return bodies;
}

// Turns a switch into a lock or into none, so that several can be joined with a bitwise or.
Freeze When(bool isWanted, Freeze lock) { return isWanted ? lock : Freeze::None; }

void AddLocks(GameEntity* entity, Freeze locks)
{
    // Locks are only added: a body held along X that is now given Y is held along both, and a
    // switch that is off frees nothing.
    for (Rigidbody* body : BodiesOf(entity))
        body->Freeze(body->Freeze() | locks);
}

}

void GameEntityRigidbodyModifier::ModifyRigidBasicParameter(GameEntity* target)
{
    for (Rigidbody* body : BodiesOf(target)) {
        // The multiplier works on the present mass, so two calls with 2 take 5 to 10 and then to
        // 20. A specific mass gives the same result however often it is set. Both kinds of damping
        // follow the same rule.
        body->Mass(isSpecficMass ? specficMass : body->Mass() * massMultiplier);
        if (isModifyKinematic)
            body->Kinematic(isKinematic);
        // Gravity goes through the stacker with this modifier as the one who asks, while the other
        // values are written straight to the body.
        if (isModifyGravity)
            RigidbodyPropertyStacker::SetUseGravityFor(body, useGravity, this);
        body->LinearDamping(isSpecficDrag ? specficDrag : body->LinearDamping() * dragMultiplier);
        body->AngularDamping(
            isSpecficAngularDrag ? specficAngularDrag : body->AngularDamping() * angularDragMultiplier);
    }
}

void GameEntityRigidbodyModifier::ModifyRigidBasicParameter(Transform* root)
{
    for (GameEntity* entity : EntitiesOf(root))
        ModifyRigidBasicParameter(entity);
}

void GameEntityRigidbodyModifier::ModifyAsSingleRigidBody(GameEntity* target)
{
    if (!target)
        return;
    const std::vector<Ref<Rigidbody>> bodies = BodiesOf(target);
    for (Rigidbody* body : bodies)
        if (body->object != target->object)
            Destroy(body);
    // A body already on the root stays and keeps its own values. Otherwise a new one takes those
    // of the first body in the list; masses are not summed, so parts of 2 and 3 give 2.
    if (!target->Get<Rigidbody>()) {
        const Rigidbody* first = bodies.empty() ? nullptr : bodies.front().Get();
        auto* merged = target->object->Add<Rigidbody>();
        merged->Mass(first ? first->Mass() : specficMass);
        merged->LinearDamping(first ? first->LinearDamping() : specficDrag);
        merged->AngularDamping(first ? first->AngularDamping() : specficAngularDrag);
        // With no body to copy, gravity is on and the new body is not kinematic. Its mass and
        // damping then come from the specific fields, whether or not their switches are on.
        RigidbodyPropertyStacker::SetUseGravityFor(merged, !first || first->UseGravity(), this);
        merged->Kinematic(first && first->Kinematic());
    }
    // The bodies have changed, so the prop's list of them has to be read anew.
    target->PhysicsInfo().Refresh();
}

void GameEntityRigidbodyModifier::ModifyAsSingleRigidBody(Transform* target)
{
    ModifyAsSingleRigidBody(FirstEntityOf(target));
}

// This and the next two take their value from the caller and leave the modifier's own fields and
// switches aside.
void GameEntityRigidbodyModifier::ModifyTargetGravityByParam(GameEntity* target, bool value)
{
    for (Rigidbody* body : BodiesOf(target))
        RigidbodyPropertyStacker::SetUseGravityFor(body, value, this);
}

void GameEntityRigidbodyModifier::ModifyTargetKinematicByParam(GameEntity* target, bool value)
{
    for (Rigidbody* body : BodiesOf(target))
        body->Kinematic(value);
}

void GameEntityRigidbodyModifier::ModifyTargetDragByParam(GameEntity* target, float value)
{
    for (Rigidbody* body : BodiesOf(target))
        body->LinearDamping(value);
}

void GameEntityRigidbodyConstraintModifier::FreezeTargetConstraintPosition(GameEntity* target)
{
    AddLocks(target,
        When(isFreezePositionX, Freeze::PositionX) | When(isFreezePositionY, Freeze::PositionY) |
            When(isFreezePositionZ, Freeze::PositionZ));
}

void GameEntityRigidbodyConstraintModifier::FreezeTargetConstraintRotaiton(GameEntity* target)
{
    AddLocks(target,
        When(isFreezeRotationX, Freeze::RotationX) | When(isFreezeRotationY, Freeze::RotationY) |
            When(isFreezeRotationZ, Freeze::RotationZ));
}

void GameEntityColliderModifer::ModifyPhysicMaterial(GameEntity* target)
{
    if (!target)
        return;
    // Reaches the colliders that the prop's physics info lists; without a material set, they are
    // given null.
    for (const Ref<Collider>& collider : target->PhysicsInfo().Colliders())
        if (collider)
            collider->Material(material);
}

// For bounds of 2 by 4 by 1, a wanted ratio of 3 and limits of 3 on each axis, X allows 1.5 and Y
// 0.75, while Z just fits, so the ratio is 0.75. The unit size is 2, so a largest unit size of 1
// then lowers the ratio to 0.5.
float GameEntityScaleModifier::CheckScaleRatio(const Bounds& bounds)
{
    // These measures must be stored before WantedRatio is called, as it reads them from there.
    last.currentBoundsVolume = BoundsUtility::GetVolume(bounds);
    last.currentBoundsUnitSize = BoundsUtility::GetUnitSize(bounds);
    last.currentBoundsExtents = bounds.extents.Length();
    last.boundSize = bounds.Size();
    last.ratioBeforeLimit = WantedRatio();

    constexpr float mostWithAxisLimits = 999;
    float ratio = isLimitScaleByBoundSizeInAxis ? std::min(last.ratioBeforeLimit, mostWithAxisLimits)
                                                : last.ratioBeforeLimit;
    const std::array limitRatios{&last.LimitRatioX, &last.LimitRatioY, &last.LimitRatioZ};
    // Each axis is tested against the ratio before any limit, so each read-out shows its own
    // limit, and the smallest wins. A flat side of size 0 does not exceed a limit of 0 or more, so
    // it is never divided by.
    for (int axis = 0; axis < 3 && isLimitScaleByBoundSizeInAxis; ++axis)
        if (boundSizeLimitByAxis[axis] < last.ratioBeforeLimit * last.boundSize[axis]) {
            *limitRatios[axis] = boundSizeLimitByAxis[axis] / last.boundSize[axis];
            ratio = std::min(ratio, *limitRatios[axis]);
        }
    // Comes last and works on the ratio that the axis limits left, so it can only lower it
    // further.
    if (isLimitScaleByMaxUnitSize && maxUnitSize < last.currentBoundsUnitSize * ratio)
        ratio = maxUnitSize / last.currentBoundsUnitSize;
    return last.resultRatio = ratio;
}

float GameEntityScaleModifier::WantedRatio() const
{
    switch (meshScaleRatioMethodType) {
    case MeshScaleRatioMethodTypes::ByBoundsVolume:
        return scaleRatioByBoundsVolume.Evaluate(last.currentBoundsVolume);
    case MeshScaleRatioMethodTypes::ByBoundsExtents:
        return scaleRatioByBoundsExtent.Evaluate(last.currentBoundsExtents);
    case MeshScaleRatioMethodTypes::ByUnitSize:
        return scaleRatioByUnitSize.Evaluate(last.currentBoundsUnitSize);
    default:
        return scaleMultiplier;
    }
}

void GameEntityScaleModifier::OnDrawGuides(bool isPicked)
{
    // The box is raised by half its height, so that it stands on the modifier's position and shows
    // the largest size allowed.
    if (isPicked && isLimitScaleByBoundSizeInAxis)
        DebugLines::Box(Bounds::FromSize(
            transform->Position() + Vec3::Up * (boundSizeLimitByAxis.y / 2), boundSizeLimitByAxis));
}

void GameEntityScaleModifier::ModifyTarget(GameEntity* target)
{
    const float ratio = target ? CheckScaleRatio(target->RendererBoundsInfo().GetBounds()) : 1;
    // A missing prop ends here too. A ratio of exactly 1 leaves the prop untouched, though the
    // read-outs have been renewed.
    if (ratio == 1)
        return;
    // With a local scale of 2 and a ratio of 0.5, stretching gives 1, while the scaler is handed
    // 0.5 as the scale itself.
    if (setByEntityFunction)
        target->Scaler().SetUniformScale(ratio);
    else
        target->transform->LocalScale(target->transform->LocalScale() * ratio);
}

void GameEntityScaleModifier::ModifyTarget(Transform* target) { ModifyTarget(FirstEntityOf(target)); }

void GameEntitySetAddonModifier::OnStart()
{
    // Adds to the targets set beforehand and hangs nothing yet; that takes a call of
    // SetAddonsToTargets.
    if (autoGetTargetsFromChildOnStart)
        for (GameEntity* entity : EntitiesOf(transform))
            targets.push_back(entity);
}

void GameEntitySetAddonModifier::SetAddonsToTargets()
{
    // Goes through a copy, so the list may change meanwhile.
    for (GameEntity* entity : std::vector(targets))
        SetAddonsToEntity(entity);
}

void GameEntitySetAddonModifier::SetAddonsToChilds()
{
    for (GameEntity* entity : EntitiesOf(transform))
        SetAddonsToEntity(entity);
}

void GameEntitySetAddonModifier::SetAddonsToEntity(GameEntity* target)
{
    SetAddonsToTransform(target ? target->transform : nullptr);
}

void GameEntitySetAddonModifier::SetAddonsToTransform(Transform* target)
{
    if (target)
        StartRoutine("AddLater", AddLater(target));
}

// Takes a ref by value, because the routine outlives the call and the target may be destroyed
// during the delay.
Routine GameEntitySetAddonModifier::AddLater(Ref<Transform> target)
{
    co_await Seconds(delay);
    for (const Ref<SceneObject>& addon : addons) {
        if (!addon || !target)
            continue;
        // Place and parent are chosen separately, so an addon can sit at the middle of the bounds
        // and still hang on a body further down. Without a prop on this very transform the place
        // is the transform's own, and without a body the parent is the target.
        GameEntity* entity = isSetToBoundsCenter ? target->Get<GameEntity>().Get() : nullptr;
        const Rigidbody* body = isSetAsChildOfFirstRigidbody ? target->GetBelow<Rigidbody>().Get() : nullptr;
        Instantiate(addon, entity ? entity->RendererBoundsInfo().GetBounds().center : target->Position(),
            target->Rotation(), body ? body->object : target->object);
    }
}

void GameEntityHashtagModifier::ModifyTargetHashtag(GameEntity* target)
{
    const Ref<HashtagContainer> container = target ? target->HashtagContainer() : nullptr;
    for (const Ref<Hashtag>& hashtag : hashtags) {
        // The first place of the hashtag in the list picks its amount, so a repeated hashtag uses
        // the same amount again. A hashtag with no matching amount is skipped.
        const size_t index = std::find(hashtags.begin(), hashtags.end(), hashtag) - hashtags.begin();
        if (!container || !hashtag || index >= amounts.size())
            continue;
        const int current = container->GetTagAmount(hashtag);
        // Never goes below 0: a prop that carries 2 and gains -5 ends with 0. In target mode an
        // amount of 3 gives 3, whatever it carried.
        const int wanted = std::max(amounts[index] + (targetAmountMode ? 0 : current), 0);
        // A target amount is written even if it equals the present one, whereas a gain that
        // changes nothing is not.
        if (targetAmountMode || wanted != current)
            container->SetSelfTagAmount(hashtag, wanted);
    }
}

void GameEntityHashtagModifier::ModifyTargetHashtag(Transform* target)
{
    ModifyTargetHashtag(FirstEntityOf(target));
}

void GameEntityHashtagModifier::ModifyTargetsHashtagInChildren(Transform* root)
{
    for (GameEntity* entity : EntitiesOf(root))
        ModifyTargetHashtag(entity);
}

void GameEntityHashtagModifier::ModifyTargetFromTargetRoot()
{
    // A missing root is logged here, while the methods that are handed a null transform do nothing
    // without a word.
    if (targetRoot)
        ModifyTargetsHashtagInChildren(targetRoot);
    else
        Log::Warning(this, "Target Root = null, function invalid");
}

}
