/*
 * Turns a prop's resize hashtags into one uniform scale and moves the prop to it. The settings
 * work on radii: GetScaleAfterResize runs the default radius through the hashtags in turn and
 * divides the outcome by the default. UpdateSize passes that scale to a SizeTweener, a component
 * on the entity itself, which tweens or jumps there and finishes in Arrive. Because the tweener is
 * separate, it can still bring the prop back to scale 1 after the function has been destroyed.
 */
#include "game/hashtags/looks/ResizeHashtagFunc.h"
#include "engine/physics/Collider.h"
#include "engine/physics/shapes/Shape.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "framework/wiring/time/Tweener.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityScaler.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

/// What grew between a wall and the furniture is pressed into the floor, and nothing gives way.
static bool IsJammed(GameEntity& entity)
{
    // Colliders are shrunk by this much before the test, so touching or slight overlap doesn't
    // count. A sphere of radius 0.5 is tested with 0.4, and one of 0.08 with the least radius,
    // 0.001. Shapes other than box, sphere and capsule never count as jammed.
    constexpr float depth = 0.1f;
    const auto& own = entity.PhysicsInfo().CollidersExcludingTriggers();
    return std::ranges::any_of(own, [&](const Collider* part) {
        Shape core = part->WorldShape();
        core.radius = std::max(core.radius - depth, 0.001f);
        if (core.kind == Shape::Kind::Box)
            core.size = Max(core.size - Vec3::One * depth, Vec3::One * 0.001f);
        else if (core.kind != Shape::Kind::Sphere && core.kind != Shape::Kind::Capsule)
            return false;
        std::array<Collider*, 16> found;
        const int count = Physics::OverlapInto(found, core, {.mask = LayerMask{1}});
        return std::any_of(found.begin(), found.begin() + count, [&](const Collider* other) {
            // Only what can't be pushed away jams the prop: something without a body or with a
            // kinematic one, and not the prop's own.
            return GameEntity::GetFrom(other) != &entity && (!other->Body() || other->Body()->Kinematic());
        });
    });
}

float ResizeHashtagFuncSettings::Resize(const ResizeHashtag* resizeHashtag, float entityRadius) const
{
    // Without a hashtag the radius comes back as it is, not even clamped to the allowed range.
    if (!resizeHashtag)
        return entityRadius;
    switch (resizeHashtag->resizeMethod) {
    case ResizeHashtag::ResizeMethod::StackPoints:
        return entityRadiusRange.Clamp(ResizeByPoints(resizeHashtag->resizePoints, entityRadius));
    case ResizeHashtag::ResizeMethod::ToTargetSize:
        return entityRadiusRange.Clamp(ResizeByTargetSize(resizeHashtag->targetRadiusRange, entityRadius));
    case ResizeHashtag::ResizeMethod::Percentage:
        return entityRadiusRange.Clamp(ResizeByPercentage(resizeHashtag->percentage, entityRadius));
    }
    return entityRadiusRange.Clamp(entityRadius);
}

float ResizeHashtagFuncSettings::ResizeByPoints(int resizePoints, float entityRadius) const
{
    // The sign picks the curve and the amount gives the steps. Offsets are added in both cases, so
    // the curve for smaller has to yield negative values to shrink anything.
    return ResizeByPointsAndCurve(std::abs(resizePoints), entityRadius,
        resizePoints > 0 ? biggerOffsetByEntityRadius : smallerOffsetByEntityRadius);
}

float ResizeHashtagFuncSettings::ResizeByPointsAndCurve(
    int resizeTimes, float entityRadius, const Curve& offsetByEntityRadius)
{
    // Each step reads the curve at the radius reached so far. If it gives 0.1 at 0.5 and 0.12 at
    // 0.6, two steps lead from 0.5 to 0.72.
    if (entityRadius > 0)
        for (int i = 0; i < resizeTimes; ++i)
            entityRadius += offsetByEntityRadius.Evaluate(entityRadius);
    return entityRadius;
}

bool ResizeHashtagFuncSettings::WouldChange(const ResizeHashtag* resizeHashtag, GameEntity& entity) const
{
    constexpr float least = 0.01f;
    // The present radius: a template radius of 0.4 at scale 1.5 gives 0.6. A prop already at the
    // limit of the range is clamped back to it, so the answer is then no.
    const float radius = !entity.merchandise
        ? entity.RendererBoundsInfo().GetBounds().extents.Length()
        : entity.merchandise->TemplateMeshRendererBounds().extents.Length() *
            entity.Scaler().GetUniformScale();
    return std::abs(Resize(resizeHashtag, radius) - radius) > least;
}

GameEntity* ResizeHashtagFunc::SizeTweener::MyEntity() const { return Get<GameEntity>(); }

float ResizeHashtagFunc::SizeTweener::MyEntityUniformScale() const
{
    return MyEntity() ? MyEntity()->Scaler().GetUniformScale() : 1;
}

void ResizeHashtagFunc::SizeTweener::ResizeTo(float uniformScale)
{
    StopRoutine("TweenSizeTo");
    // Kept until Arrive takes it, so that OnEnable can finish a resize whose routine was cut
    // short.
    destination = uniformScale;
    if (logInfo && uniformScale == MyEntityUniformScale())
        Log::Info(this, "Uniform scale ({0:f2}) is same as entiy's scale. Skip tweening.", uniformScale);
    else if (logInfo)
        Log::Info(this, "Tween size from {0:f2} to {1:f2}", MyEntityUniformScale(), uniformScale);
    // A prop that is inactive or newly spawned gets its size at once, without a tween.
    const bool isSeen = object->ActiveInHierarchy() && MyEntity() && !MyEntity()->IsNewlySpawned();
    if (isSeen && uniformScale != MyEntityUniformScale())
        StartRoutine("TweenSizeTo", TweenSizeTo(uniformScale));
    else
        Arrive();
}

void ResizeHashtagFunc::SizeTweener::OnEnable()
{
    // Its room was left while it was on its way.
    if (destination && !IsRunning("TweenSizeTo"))
        Arrive();
}

Routine ResizeHashtagFunc::SizeTweener::TweenSizeTo(float targetScale)
{
    constexpr float tolerance = 0.0001f;
    // The scale this routine set last. Any other value found in the next frame was set from
    // elsewhere.
    float last = MyEntityUniformScale();
    Tweener tweener(last, targetScale, tweenTime, tweenEaseType);
    while (!tweener.IsCompleted() && MyEntity()) {
        co_await NextFrame();
        const float current = MyEntityUniformScale();
        if (std::abs(current - last) > tolerance) {
            // Somebody else has scaled it meanwhile.
            const bool hasArrived = std::abs(current - targetScale) < tolerance;
            if (logInfo)
                Log::Info(this,
                    hasArrived ? "Entity currentScale == currentScale. Set scale and break tween."
                               : "Entity currentScale != lastScale. Reset tweener.");
            if (hasArrived)
                break;
            // Goes on from the foreign scale in the time that is left: 0.4 seconds into a tween of
            // 1 second, the new one takes 0.6.
            tweener = Tweener(
                current, targetScale, std::max(tweener.time - tweener.TimeElapsed(), 0.0f), tweenEaseType);
            last = current;
            continue;
        }
        // The value below is held to at least half the smaller end: from 1 to 0.4 it never drops
        // under 0.2, and on the way to 0 it never turns negative.
        tweener.TimeElapsed(tweener.TimeElapsed() + Time::Delta());
        // An ease that overshoots must not turn what shrinks inside out.
        last = std::max(tweener.Value(), std::min(tweener.from, targetScale) / 2);
        MyEntity()->Scaler().SetUniformScale(last);
        // If the routine was stopped during the scaling, it must not go on to Arrive, which would
        // use up the destination.
        if (RoutineStopped())
            co_return;
    }
    Arrive();
}

void ResizeHashtagFunc::SizeTweener::Arrive()
{
    // Taking the destination empties it, so a later OnEnable does nothing. The exact value is set
    // here, whatever the tween ended on, and a scale of 0 or less removes the whole prop.
    const float scale = std::exchange(destination, std::nullopt).value_or(MyEntityUniformScale());
    if (MyEntity() && scale <= 0)
        Destroy(object);
    else if (MyEntity() && scale != MyEntityUniformScale())
        MyEntity()->Scaler().SetUniformScale(scale);
    // Checked only once the final scale is set, as the colliders have to be at their full size.
    if (MyEntity() && MyEntity()->isPlaceable && object->ActiveInHierarchy() && IsJammed(*MyEntity()))
        GameEntityTeleporter::Instance()->TeleportGameEntity(MyEntity(),
            BoundsUtility::GetBottomCenter(MyEntity()->GetBoundsSafely()), TeleportReason::Placement);
    if (destroyAfterResize)
        Destroy(this);
}

float ResizeHashtagFunc::GetEntityDefaultRadius() const
{
    GameEntity* entity = MyEntity();
    if (!entity)
        return 1;
    // The template's radius doesn't depend on the present scale, so it stays the same between
    // calls. The way round below divides the scale out: 0.6 at scale 1.5 gives 0.4.
    if (entity->merchandise)
        return entity->merchandise->TemplateMeshRendererBounds().extents.Length();
    Log::Warning(entity,
        "{0} has no Merchandise. Default radius will be calculated by current radius and "
        "uniform scale (which is not stable).",
        *entity);
    const float radius = entity->RendererBoundsInfo().GetBounds().extents.Length();
    const float scale = entity->Scaler().GetUniformScale();
    if (scale != 0)
        return radius / scale;
    Log::Warning(entity,
        "{0}.UniformScale is 0, cannot calculate default radius. Use current radius instead.", *entity);
    return radius;
}

float ResizeHashtagFunc::GetScaleAfterResize() const
{
    if (!settings || !MyEntity())
        return 1;
    // Starts from the default radius rather than the present one, so repeated calls don't pile up.
    // If the hashtags take 0.4 to 0.6, the scale is 1.5; without hashtags it is 1.
    const float defaultRadius = GetEntityDefaultRadius();
    float radius = defaultRadius;
    for (const ResizeHashtag* resize : GetApplicableHashtags())
        radius = settings->Resize(resize, radius);
    return defaultRadius > 0 ? radius / defaultRadius : 1;
}

void ResizeHashtagFunc::UpdateSize()
{
    if (sizeTweener && !sizeTweener->IsDying())
        sizeTweener->ResizeTo(GetScaleAfterResize());
}

void ResizeHashtagFunc::OnEnable()
{
    HashtagFunction::OnEnable();
    // A newly spawned prop appears at its final size, without waiting for the tweener that OnStart
    // adds.
    if (MyEntity() && MyEntity()->IsNewlySpawned())
        MyEntity()->Scaler().SetUniformScale(GetScaleAfterResize());
}

void ResizeHashtagFunc::OnStart()
{
    if (GameEntity* entity = MyEntity(); entity && !IsDestroying()) {
        // A tweener left by an earlier function may still be on its way back to scale 1 and would
        // pull against the new one. Its routines are stopped at once, ahead of its destruction.
        for (SizeTweener* leftOver : entity->GetAll<SizeTweener>()) {
            leftOver->StopRoutines();
            Destroy(leftOver);
        }
        sizeTweener = entity->object->Add<SizeTweener>();
        sizeTweener->tweenTime = tweenTime;
        sizeTweener->tweenEaseType = tweenEaseType;
    }
    // Comes last, so that a size update set off from here finds the tweener ready.
    HashtagFunction::OnStart();
}

void ResizeHashtagFunc::OnDestroy()
{
    // Not when the whole prop goes.
    if (!IsDestroying() || !MyEntity() || IsReplaced())
        return;
    // The tweener outlives this function, takes the prop back to scale 1 and then destroys itself,
    // at once if the scale is 1 already. Without a tweener the scale is simply set.
    if (sizeTweener) {
        sizeTweener->destroyAfterResize = true;
        sizeTweener->ResizeTo(1);
    } else if (MyEntity()->Scaler().GetUniformScale() != 1) {
        MyEntity()->Scaler().SetUniformScale(1);
    }
}

}
