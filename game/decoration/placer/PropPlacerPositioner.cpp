/*
 * Casts a ray from the main camera through the placer's viewport point, then lets the subclass
 * pull the hit toward the camera until the held thing has room. One strategy tests and casts a
 * bounding box, the other sweeps copies of the thing's colliders on this object's rigidbody. Those
 * copies are state shared between calls: they are rebuilt at start and on each change of target,
 * and a sweep relies on them being current.
 */
#include "game/decoration/placer/PropPlacerPositioner.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/DebugLines.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/entities/copies/GameEntityDummy.h"

namespace game {

Vec3 PropPlacerPositioner::GetPosition()
{
    if (!propPlacer)
        return {};
    if (const Camera* camera = Camera::Main()) {
        const Ray ray = camera->ViewportRay(propPlacer->ViewportPoint());
        if (const Hit hit = Physics::Raycast(ray.origin, ray.direction, raycastDistance, {raycastMask})) {
            if (logInfo) {
                Log::Info(this, "Raycast hit {0}", hit.collider);
                DebugLines::Line(camera->transform->Position(), hit.point, Color::Green);
            }
            return GetSafePosition(hit.point, *camera);
        }
        return GetPositionInTheOpen(*camera);
    }
    return propPlacer->transform->Position();
}

Vec3 PropPlacerPositioner::Steer(Vec2 step, const Camera& camera)
{
    // With z at 0 the step stays in the camera's own plane, so {1, 0} goes to its right and never
    // nearer or farther.
    return propPlacer->transform->Position() + camera.transform->DirectionToWorld({step.x, step.y, 0});
}

Vec3 PropPlacerPositioner::GetPositionInTheOpen(const Camera&) { return propPlacer->transform->Position(); }

/// Toolbox: Draws the box around the thing back toward the camera until it is in nothing.
class PropPlacerObjectBoundsPositioner : public PropPlacerPositioner
{
public:
    float boxCheckOffset = -0.01f; ///< So that what only rests on something isn't in it.

private:
    Vec3 GetSafePosition(Vec3 raycastPoint, const Camera& camera) override
    {
        const Bounds bounds = propPlacer->ActivePropPlacerObject()->Bounds();
        const Vec3 offset = bounds.center - transform->Position();
        // A side of 0.5 is tested as 0.49, and one thinner than 0.01 as 0 instead of a negative
        // size.
        const Vec3 checkedSize = Max(bounds.Size() + Vec3{1, 1, 1} * boxCheckOffset, Vec3());
        if (!Physics::AnyInBox(raycastPoint + offset, checkedSize, {}, {raycastMask})) {
            if (logInfo)
                Log::Info(this, "Pass object bounds box check.");
            return raycastPoint;
        }
        const Ray ray = camera.ViewportRay(propPlacer->ViewportPoint());
        // The whole cast is shifted by the offset, so its distance also holds on the unshifted
        // ray, which gives the thing's position and not its box centre.
        const Hit hit = Physics::BoxCast(
            ray.origin + offset, bounds.Size(), {}, ray.direction, raycastDistance, {raycastMask});
        return hit ? ray.Point(hit.distance) : raycastPoint;
    }

    DESCRIBE(PropPlacerObjectBoundsPositioner, PropPlacerPositioner, (boxCheckOffset))
};

void PropPlacerSweepTestPositioner::OnStart()
{
    UpdateColliders();
    // The handler is virtual, so a subclass's override is what gets called. Changes alone are
    // reported, hence the first update above.
    if (propPlacer)
        propPlacer->Target().Changed.Add(this, &PropPlacerSweepTestPositioner::HandleTargetChanged);
}

void PropPlacerSweepTestPositioner::UpdateColliders()
{
    TakeShapeOf(propPlacer ? propPlacer->Target() : MerchandiseOrGameEntity());
}

// Replaces all earlier copies. Whoever passes something other than the target has to call
// UpdateColliders afterwards to get the target's shape back.
void PropPlacerSweepTestPositioner::TakeShapeOf(const MerchandiseOrGameEntity& thing)
{
    for (const Collider* copy : std::exchange(copies, {}))
        Discard(copy->object);
    bool hasEntity = false;
    if (gameEntityDummy) {
        gameEntityDummy->Target().CopyFrom(thing);
        if (const GameEntity* entity = gameEntityDummy->DummyGameEntity()) {
            hasEntity = true;
            for (const Collider* collider : entity->GetAllBelow<Collider>())
                if (!collider->IsTrigger())
                    AddCopyOf(*collider);
        }
        // Only now, as the loop above reads colliders that belong to the dummy's entity.
        gameEntityDummy->Target().SetToNull();
    }
    if (fallbackCollider)
        fallbackCollider->Enabled(hasEntity && copies.empty());
}

void PropPlacerSweepTestPositioner::AddCopyOf(const Collider& collider)
{
    SceneObject* copy = SceneObject::Make(collider.Name(), object);
    // Stays inactive until its shape is complete.
    copy->Active(false);
    copy->Layer(object->Layer());
    // As the dummy sees it, which stands for the placer.
    const Transform &origin = *gameEntityDummy->transform, &part = *collider.transform;
    copy->transform->LocalPositionAndRotation(
        origin.PointToLocal(part.Position()), origin.Rotation().Inverse() * part.Rotation());
    // The copy hangs directly below this object, so the scales of all the part's parents have to
    // be folded into one.
    copy->transform->LocalScale(part.WorldScale());

    auto* shape = static_cast<Collider*>(copy->Add(collider.Type()));
    CopyFields(collider.Type(), shape, &collider);
    if (auto* mesh = shape->As<MeshCollider>()) {
        mesh->SharedMesh(collider.As<MeshCollider>()->SharedMesh());
        mesh->Convex(true);
    }
    // After CopyFields, which brings over the source's own settings: the source is solid, and may
    // be disabled.
    shape->IsTrigger(true);
    shape->Enabled(true);
    copy->Active(true);
    copies.push_back(shape);
}

Vec3 PropPlacerSweepTestPositioner::GetSafePosition(Vec3 raycastPoint, const Camera& camera)
{
    const Ray ray = camera.ViewportRay(propPlacer->ViewportPoint());
    // Starting behind the ray's origin lets a large thing approach what is close to the camera.
    // The sweep is longer by the same amount: 10 + 30 = 40 still ends 30 past the origin.
    const Vec3 start = ray.Point(-mainCameraBackDistance);
    transform->PositionAndRotation(start, propPlacer->ActivePropPlacerObject()->transform->Rotation());
    const Hit hit = Get<Rigidbody>()->Sweep(ray.direction, mainCameraBackDistance + raycastDistance);
    if (!hit) {
        if (logInfo)
            Log::Info(this, "Sweep test hit nothing.");
        return raycastPoint;
    }
    if (logInfo) {
        Log::Info(this, "Sweep test hit {0}, distance = {1}", hit.collider, hit.distance);
        DebugLines::Ray(hit.point, ray.direction * -hit.distance);
    }
    // Counted from the start, not from the ray's origin: a hit at 12 with a back distance of 10
    // lies 2 past the origin.
    return start + ray.direction * hit.distance;
}

}
