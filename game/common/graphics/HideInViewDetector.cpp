/*
 * Each frame this sends a ray from the main camera to each waypoint, sums the weights of the
 * blocked ones and compares their share with one of two limits, chosen by the previous answer.
 * That answer is kept in a BoolBehaviour, which is both the output and the memory for the
 * hysteresis. OnStart must have gathered the ignored bodies first, else their hits count as
 * blocking.
 */
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/DebugLines.h"
#include "framework/RunOrder.h"
#include "framework/values/StoredNumbers.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Says whether a thing is hidden from the main camera, by rays to some points on it, with
/// hysteresis.
class HideInViewDetector : public Component
{
public:
    // The rays start at the camera's place in this frame, so the camera must have moved before.
    static constexpr int runOrder = RunOrder::afterCamera;

    struct SeeWaypoint
    {
        Ref<Transform> transform;
        float weight = 1;

        DESCRIBE(SeeWaypoint, void, (transform, weight))
    };
    std::vector<SeeWaypoint> seeWaypoints;
    // Shares of the weight that are blocked.
    float waypointsHitPercentToHide = 1;
    // Lower than the limit for hiding, so that an object at an edge does not flicker. With three
    // waypoints of weight 1 and the defaults it hides at 3/3 blocked, stays hidden at 1/3, as 0.33
    // is more than 0.1, and shows again at 0/3.
    float waypointsHitPercentToUnhide = 0.1f;
    LayerMask seeHitMask{~0u};
    /// The bodies that they have at the start hide nothing.
    std::vector<Ref<Transform>> ignoredRigidbodyRoots;
    Ref<BoolBehaviour> isHidden; ///< None: it adds one.
    bool forceHidden = false;
    bool logInfo = false;

    BoolBehaviour& IsHidden()
    {
        if (!isHidden)
            isHidden = object->Add<BoolBehaviour>();
        return *isHidden;
    }
    bool ForceHidden() const { return forceHidden; }
    void ForceHidden(bool value) { forceHidden = value; }

    void OnStart() override
    {
        // Gathered once: a body that comes below a root later blocks like any other.
        for (const Transform* root : ignoredRigidbodyRoots)
            if (root)
                root->object->EachBelow<Rigidbody>(
                    [this](Rigidbody& body) { ignoredRigidbodies.push_back(&body); });
    }
    void OnAfterFrame() override
    {
        const Camera* camera = Camera::Main();
        // Without a camera or waypoints there is nothing to measure, so forceHidden alone decides.
        if (forceHidden || !camera || seeWaypoints.empty()) {
            IsHidden().Value(forceHidden);
            return;
        }
        const float share = BlockedShare(camera->transform->Position());
        IsHidden().Value(
            IsHidden().Value() ? share > waypointsHitPercentToUnhide : share >= waypointsHitPercentToHide);
    }
    void OnDrawGuides(bool isPicked) override
    {
        const Camera* camera = isPicked ? Camera::Main() : nullptr;
        for (const SeeWaypoint& waypoint : seeWaypoints) {
            if (!camera || !waypoint.transform)
                continue;
            const Vec3 place = waypoint.transform->Position();
            DebugLines::Line(camera->transform->Position(), place, Color::Yellow);
            DebugLines::Sphere(place, 0.1f, Color::Yellow); // From the eye that looks, the line is a point.
        }
    }

private:
    float BlockedShare(Vec3 eye) const
    {
        float blocked = 0, total = 0;
        for (const auto& [waypoint, weight] : seeWaypoints) {
            // An empty waypoint counts in neither sum, so the others can still reach a share of 1.
            if (!waypoint)
                continue;
            total += weight;
            blocked += IsBlocked(eye, waypoint->Position() - eye) ? weight : 0;
        }
        // The floor avoids 0/0: with no waypoint left, the share is 0 / 0.001 = 0.
        const float share = blocked / std::max(total, 0.001f);
        if (logInfo)
            Log::Info(object, "Occlude see waypoints weight = {0}/{1}, hiddenPercent = {2:P1}", blocked,
                total, share);
        return share;
    }
    bool IsBlocked(Vec3 eye, Vec3 way) const
    {
        // The ray ends at the waypoint, so what lies behind it does not block.
        const Hit hit = Physics::Raycast(eye, way, way.Length(), {seeHitMask});
        const bool isIgnored =
            hit.body && std::ranges::count(ignoredRigidbodies, hit.body.Get(), &Ref<Rigidbody>::Get) > 0;
        if (hit && logInfo)
            Log::Info(object,
                isIgnored ? Strings::Format("Hit excluded rigidbody {0}, ignore the hit.", hit.body)
                          : Strings::Format("Hit hidden target {0}", hit.collider));
        return hit && !isIgnored;
    }

    std::vector<Ref<Rigidbody>> ignoredRigidbodies;

    DESCRIBE(HideInViewDetector, Component,
        (seeWaypoints, waypointsHitPercentToHide, waypointsHitPercentToUnhide, seeHitMask,
            ignoredRigidbodyRoots, isHidden, forceHidden, logInfo),
        ((void(bool))ForceHidden))
};

}
