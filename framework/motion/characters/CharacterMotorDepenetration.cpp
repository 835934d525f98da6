// What gets a character out of the way of things that move into it.
#include "engine/physics/Contact.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/DebugLines.h"
#include "framework/motion/characters/EnhancedCharacterController.h"

namespace framework {

/// Toolbox: Probes the capsule from six sides after each move, and puts it out of whatever it is in.
class CharacterMotorPushByColliders : public CharacterMotorModule
{
public:
    LayerMask pusherLayerMask{~0u};
    bool offsetAsTransformMovement = true; ///< Else the way out is a part of the next move.

    void PushByColliders()
    {
        // Probes from above each time. The other five sides follow only if something overlaps the
        // capsule, which spares most of the casts when it stands free.
        const EnhancedCharacterController& character = Character();
        const CapsuleController& capsule = *character.Controller();
        const float radius = capsule.Radius();
        const Vec3 top = character.UpSphereCenter(), bottom = character.BelowSphereCenter();
        const auto probe = [&](const Shape& shape, Vec3 direction, float length) {
            const Hit hit = FirstHit(shape, direction, length);
            // On the near side it must be in the capsule; on the far side the capsule may be past it already.
            const Vec3 nearEnd = direction.y > 0 ? bottom : top;
            // The first test takes a hit that lies past the near sphere's centre along the probe's
            // way, the second one that is within the radius of the core. Level probes may use
            // either end, as the two centres differ only in height.
            if (hit &&
                (Dot(hit.point - nearEnd, direction) >= 0 ||
                    Distance(hit.point, OnAxis(hit.point, top, bottom)) <= radius))
                GotoSafePlace(hit, direction);
        };
        // The probe starts just touching the top sphere and sweeps down the whole capsule. With
        // radius 0.5, height 2 and centres at 1.5 and 0.5, it starts at 2.5 and ends at 0.5, plus
        // the skin.
        probe(Shape::Sphere(top + Vec3::Up * (2 * radius), radius), Vec3::Down,
            capsule.Height() + capsule.SkinWidth());
        // Looks at eight colliders at most. Unused slots stay null, and IsObstacle turns them
        // down.
        std::array<Collider*, 8> inside{};
        Physics::OverlapInto(inside, Shape::Capsule(top, bottom, radius), {pusherLayerMask});
        if (std::ranges::none_of(inside, [&](const Collider* other) { return IsObstacle(other); }))
            return;
        probe(Shape::Sphere(bottom + Vec3::Down * (2 * radius), radius), Vec3::Up, capsule.Height());
        // A copy of the capsule starts beside it, just touching, and two radii bring it exactly
        // over the capsule.
        for (const Vec3 side : {Vec3::Forward, Vec3::Back, Vec3::Left, Vec3::Right})
            probe(Shape::Capsule(top + side * (2 * radius), bottom + side * (2 * radius), radius), -side,
                2 * radius);
    }

    /// Moves it until the point is on its surface, on the side from which the probe came.
    void GotoSafePlace(const Hit& hit, Vec3 checkDir)
    {
        const EnhancedCharacterController& character = Character();
        // The nearest point on the capsule's axis, from which the way to the surface is measured.
        const Vec3 core = OnAxis(hit.point, character.UpSphereCenter(), character.BelowSphereCenter());
        const Vec3 out = hit.point - core;
        const float radius = character.Controller()->Radius();
        // Almost straight below means less than 0.01 off the axis. Such a point is handled even
        // beyond the controller's radius, and is measured with character.Radius() instead.
        const bool isStraightBelow = out.y < 0 && Level(out).Length() < 0.01f;
        if (out.Length() > radius && !isStraightBelow)
            return;
        // The sign makes the character give way against the probe's direction. Probing down with
        // radius 0.5, a point 0.3 below the core gives -0.3 + 0.5 = 0.2 upwards. A point 0.3 above
        // it gives 0.3 + 0.5 = 0.8, also upwards, so that the point ends up beneath.
        const float reach = (isStraightBelow ? character.Radius() : radius) * Sign(Dot(checkDir, out));
        const Vec3 offset = out - out.Normalized() * reach;
        // Writing the transform takes effect at once and isn't stopped by collisions. The owed way
        // adds up over several hits and goes through Move later.
        if (offsetAsTransformMovement)
            transform->Position(transform->Position() + offset);
        else
            owedMotion += offset;
    }

private:
    void OnBeforeApplyMove(EnhancedCharacterController* character, Vec3) override
    {
        // Emptied as it is paid, so that the same way out isn't taken twice.
        character->Move(std::exchange(owedMotion, {}));
    }
    void OnAfterApplyMove(EnhancedCharacterController*, Vec3) override { PushByColliders(); }

    static Vec3 OnAxis(Vec3 point, Vec3 top, Vec3 bottom)
    {
        // Counts on an upright capsule: x and z come from the top centre and only the height is
        // clamped. Between 0.5 and 1.5, a point at 1.8 gives 1.5.
        return {top.x, Clamp(point.y, bottom.y, top.y), top.z};
    }

    /// Neither itself nor what it passes through, such as its proxy.
    bool IsObstacle(const Collider* other) const
    {
        const Collider* own = Character().Controller();
        return other && other != own && !Physics::IsIgnored(own, other);
    }

    /// Also nothing that the probe begins in.
    Hit FirstHit(const Shape& shape, Vec3 direction, float length) const
    {
        std::array<Hit, 8> hits;
        const int count = Physics::CastInto(hits, shape, direction, length, {pusherLayerMask});
        // A distance of zero marks a collider that the probe started in, which tells no useful
        // side. If none of the hits will do, the empty result counts as no hit.
        for (const Hit& hit : std::span(hits).first(count))
            if (hit.distance > 0 && IsObstacle(hit.collider))
                return hit;
        return {};
    }

    Vec3 owedMotion;

    DESCRIBE(CharacterMotorPushByColliders, CharacterMotorModule,
        (pusherLayerMask, offsetAsTransformMovement), (PushByColliders))
};

/// Toolbox: Notes on which sides other bodies touch the capsule beside it.
class RigidbodyHelper : public Component
{
public:
    bool debugMode = false;

    bool IsColliding() const { return isColliding; }
    int LastCollisionFlags() const { return lastCollisionFlags; }

    // Lowered in each physics step and raised again by contacts. The flags aren't cleared with it,
    // so they mean something only while IsColliding() is true.
    void OnPhysicsStep() override { isColliding = false; }
    void OnContactStay(const Contact& contact) override
    {
        // The floor, which it touches as well, says nothing about who pushes it.
        if (!contact.otherBody)
            return;
        isColliding = true;
        // Starts anew for each contact, so with several bodies the flags tell of the one reported
        // last.
        lastCollisionFlags = CapsuleController::Nothing;
        const Bounds own = contact.own->Bounds();
        for (const Contact::Point& touch : contact.points) {
            DebugLines::Ray(touch.point, touch.normal);
            // Sorted by height against the collider's bounds: if those reach from 0 to 2, a touch
            // at 2.01 is above, one at -0.01 below and one at 1 on the sides.
            lastCollisionFlags |= touch.point.y > own.Max().y ? CapsuleController::Above
                : touch.point.y < own.Min().y                 ? CapsuleController::Below
                                                              : CapsuleController::Sides;
        }
        if (debugMode)
            Log::Info(this, "Collding with {0} (rigidbody:{1}) {2}{3}{4}", contact.other->Name(), true,
                lastCollisionFlags & CapsuleController::Above ? " ABOVE |" : "",
                lastCollisionFlags & CapsuleController::Below ? " BELOW |" : "",
                lastCollisionFlags & CapsuleController::Sides ? " SIDES |" : "");
    }

private:
    bool isColliding = false;
    int lastCollisionFlags = CapsuleController::Sides;

    DESCRIBE(RigidbodyHelper, Component, (debugMode), (IsColliding))
};

/// Toolbox: Lets bodies shove a character: a light proxy body goes with it, and where that is pushed the
/// character follows.
class CharacterMotorRigidbodySafePositioner : public CharacterMotorModule
{
public:
    Collider* HelperCollider() const { return proxyCollider; }

    /// Up and down it still collides.
    void ApplyPushMovementHybrid(Vec3 pushMovement)
    {
        // Only the vertical part goes through Move; the level part is written straight to the
        // transform.
        Character().Move(Vec3::Up * pushMovement.y);
        transform->Position(transform->Position() + Level(pushMovement));
    }
    void ApplyPushMovementByControllerMove(Vec3 pushMovement) { Character().Move(pushMovement); }

    void OnEnable() override
    {
        CharacterMotorModule::OnEnable();
        // Made a sibling and not a child, as a child would be dragged along with the character and
        // could show no gap. Under the same parent, the copied local scale also gives the same
        // size.
        SceneObject* proxy = SceneObject::Make(Name() + " Rigidbody Safe Positioner", object->Parent());
        proxy->SiblingIndex(object->SiblingIndex() + 1);
        proxy->Layer(object->Layer());
        proxy->transform->PositionAndRotation(transform->Position(), transform->Rotation());
        proxy->transform->LocalScale(transform->LocalScale());
        proxyBody = proxy->Add<Rigidbody>();
        proxyBody->UseGravity(false);
        // So light that bodies running into it push it away easily.
        proxyBody->Mass(0.01f);
        proxyBody->FreezeRotation(true);
        proxyBody->Interpolate(Interpolation::Interpolate);
        proxyCollider = proxy->Add<CapsuleCollider>();
        proxyCollider->Material(Slippery());
        CopyShape();
        // The proxy sits right inside the controller, and the two would otherwise push each other
        // apart.
        Physics::IgnorePair(proxyCollider, Character().Controller());
        proxyHelper = proxy->Add<RigidbodyHelper>();
    }

    void OnPhysicsStep() override
    {
        if (!proxyBody)
            return;
        const Vec3 way = transform->Position() - proxyBody->Position();
        // A gap of more than two radii is jumped, a smaller one covered by speed so that bodies in
        // between can hold the proxy back. With radius 0.5, a gap of 0.1 in 0.02 s gives a speed
        // of 5, while one of 1.2 is jumped. The time check also avoids dividing by almost nothing.
        if (way.Length() > 2 * Character().Radius() || Time::Delta() < 0.001f)
            proxyBody->Position(transform->Position());
        else
            proxyBody->Velocity(way / Time::Delta());
        // The controller's shape may change while it runs, and the proxy has to match it.
        CopyShape();
    }

    void OnDisable() override
    {
        CharacterMotorModule::OnDisable();
        // Each enabling makes a new proxy, so the old one mustn't stay behind.
        if (proxyBody)
            Destroy(proxyBody->object);
    }

private:
    static PhysicsMaterial* Slippery()
    {
        // One material serves all characters and is made again if it has gone.
        static Ref<PhysicsMaterial> slippery;
        if (!slippery)
            slippery = Create<PhysicsMaterial>("safe_positioner", [](PhysicsMaterial& material) {
                material.bounciness = material.dynamicFriction = material.staticFriction = 0;
                // Taking the minimum lets these zeros win over the friction and bounce of whatever
                // is touched.
                material.bounceCombine = material.frictionCombine = PhysicsMaterial::Combine::Minimum;
            });
        return slippery;
    }

    void CopyShape()
    {
        const CapsuleController& capsule = *Character().Controller();
        if (proxyCollider->Centre() != capsule.Centre())
            proxyCollider->Centre(capsule.Centre());
        if (proxyCollider->Height() != capsule.Height())
            proxyCollider->Height(capsule.Height());
        if (proxyCollider->Radius() != capsule.Radius())
            proxyCollider->Radius(capsule.Radius());
    }

    void OnTeleported(EnhancedCharacterController*) override
    {
        // Otherwise the way of the teleport would look like a gap made by a push.
        if (proxyBody)
            proxyBody->Position(transform->Position());
    }

    void OnBeforeApplyMove(EnhancedCharacterController*, Vec3) override
    {
        // Without a contact, a gap only means that the proxy hasn't caught up yet, and following
        // it would pull the character back.
        if (!proxyHelper || !proxyHelper->IsColliding())
            return;
        const Vec3 gap = proxyBody->Position() - transform->Position();
        const int sides = proxyHelper->LastCollisionFlags();
        // The gap shows where bodies have driven the proxy, and the touched sides decide which
        // parts of it count. A gap of (0.2, -0.1, 0) gives (0.2, 0, 0) when touched on the sides
        // alone, and (0.2, -0.1, 0) when also touched from above. A touch from below goes first
        // and lets only a downward gap through.
        Vec3 push = sides & CapsuleController::Sides ? Level(gap) : Vec3();
        if (sides & CapsuleController::Below)
            push.y = std::min(gap.y, 0.0f);
        else if (sides & CapsuleController::Above)
            push.y = gap.y;
        ApplyPushMovementHybrid(push);
    }

    Ref<Rigidbody> proxyBody;
    Ref<CapsuleCollider> proxyCollider;
    Ref<RigidbodyHelper> proxyHelper;

    DESCRIBE(CharacterMotorRigidbodySafePositioner, CharacterMotorModule, (),
        (ApplyPushMovementHybrid, ApplyPushMovementByControllerMove, HelperCollider))
};

}
