/*
 * While a body stays in the trigger sphere, each OnTriggerStay call may push it. The method drops
 * triggers, colliders without a body, kinematic bodies, optionally its own body, and whatever the
 * filters refuse. Push then adds up a world force, a local force and one away from the centre, and
 * scales the sum by distance and forceScale. OnStart makes sure that the sphere exists, because
 * without it no stay would be reported.
 */
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/DebugLines.h"
#include "framework/values/NumberStack.h"
#include "game/common/physics/SceneObjectFilter.h"

namespace game {

/// Wind, suction or a blast inside the trigger sphere beside it, weaker toward its surface. The filters
/// beside it say what it pushes.
class ForceFieldSphere : public Component
{
public:
    float fallOffEnd = 0;         ///< Within this share of the radius it has its full strength.
    float fallOffEndStrength = 0; ///< What is left at the surface.
    PushMode forceMode = PushMode::Force;
    Vec3 worldForce, localForce;
    float explosionForce = 1; ///< Away from the centre.
    NumberScaler forceScale;
    bool ignoreSelfRigidbody = true;
    SceneObjectFiltersContainer filters;
    bool logInfo = false;

    Vec3 WorldForce() const { return worldForce; }
    void WorldForce(Vec3 value) { worldForce = value; }
    Vec3 LocalForce() const { return localForce; }
    void LocalForce(Vec3 value) { localForce = value; }
    float ExplosionForce() const { return explosionForce; }
    void ExplosionForce(float value) { explosionForce = value; }
    // Adds a trigger sphere when there is none, so callers can use the reference without a test.
    SphereCollider& MySphereCollider()
    {
        if (SphereCollider* sphere = Get<SphereCollider>())
            return *sphere;
        SphereCollider* added = object->Add<SphereCollider>();
        added->IsTrigger(true);
        Log::Warning(this, "The SphereCollider of {0} was missing and has been added.", *this);
        return *added;
    }
    Rigidbody* MyRigidbody() { return MySphereCollider().Body(); }

    void OnAuthored() override
    {
        if (SphereCollider* sphere = Get<SphereCollider>())
            sphere->IsTrigger(true);
    }
    void OnStart() override { MySphereCollider(); }
    void OnTriggerStay(Collider* other) override
    {
        Rigidbody* body = other->Body();
        // The test of Enabled keeps a switched-off field from pushing if the call still arrives.
        if (!Enabled() || other->IsTrigger() || !body || body->Kinematic())
            return;
        // The container collects the filters of this object when its root changes, not on each
        // call, so a filter added later is not noticed by itself.
        if ((ignoreSelfRigidbody && body == MyRigidbody()) || !filters.IsValid(other->object, object))
            return;
        Push(*body);
    }
    /// Where its full strength ends.
    void OnDrawGuides(bool isPicked) override
    {
        const DebugLines::In own(transform->ToWorld());
        // Asks with Get and not MySphereCollider, so that drawing never adds a collider.
        if (const SphereCollider* sphere = isPicked ? Get<SphereCollider>().Get() : nullptr)
            DebugLines::Sphere(sphere->Centre(), sphere->Radius() * fallOffEnd, Color::Green.WithAlpha(0.5f));
    }

private:
    void Push(Rigidbody& body)
    {
        const SphereCollider& sphere = MySphereCollider();
        const Vec3 way = body.WorldCentreOfMass() - transform->PointToWorld(sphere.Centre());
        // With a radius of 10, a fallOffEnd of 0.4 and a fallOffEndStrength of 0.2, full strength
        // ends at 4. A body at 7 is halfway, so depth is 0.5 and the factor is 0.6.
        const float depth = InverseLerp(sphere.Radius(), sphere.Radius() * fallOffEnd, way.Length());
        const float strength = forceScale.Value() * Lerp(fallOffEndStrength, 1, depth);
        // A result of zero or below gives no push, so the strength cannot turn the force around.
        if (strength <= 0)
            return;
        const Vec3 force =
            (worldForce + transform->VectorToWorld(localForce) + way.Normalized() * explosionForce) *
            strength;
        body.AddForce(force, forceMode);
        if (logInfo)
            Log::Info(this, "{0} add force {1:f3} to {2}", *this, force, body);
    }

    DESCRIBE(ForceFieldSphere, Component,
        (fallOffEnd, fallOffEndStrength, forceMode, worldForce, localForce, explosionForce, forceScale,
            ignoreSelfRigidbody, filters, logInfo),
        ((void(Vec3))WorldForce, (void(Vec3))LocalForce, (void(float))ExplosionForce))
};

}
