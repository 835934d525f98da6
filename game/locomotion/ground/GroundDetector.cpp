/*
 * Decides when to look for ground, and keeps and weighs what is found; the look itself comes from
 * a derived class through DetectGround. OnPhysicsStep starts a look when one is due, and Store
 * takes over its result, at once or, for an asynchronous detector, when OnAsyncDetectCompleted
 * brings it. Strength isn't stored but follows from the distance, so a failed look only moves the
 * distance past the range and leaves the old normals and point. The overrides write the same state
 * without a look.
 */
#include "game/locomotion/ground/GroundDetector.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/DebugLines.h"
#include "game/locomotion/ground/GroundDetectorGroup.h"

namespace game {

// A zero vector has no direction, so the last normal stays. That happens when equally weighted
// normals cancel out, as (0, 1, 0) and (0, -1, 0) between floor and ceiling.
void GroundDetector::GroundNormal(Vec3 value)
{
    if (value != Vec3::Zero)
        groundNormal = value.Normalized();
}

Vec3 GroundDetector::GravityAxis() const
{
    return GroundDetectorGroup::GetGravityAxis(groundNormal, GroundStrength());
}

void GroundDetector::IgnoreRigidbody(Rigidbody* targetRigidbody, bool ignore)
{
    const auto place = std::find(ignoredRigidbodies.begin(), ignoredRigidbodies.end(), targetRigidbody);
    const bool isIgnored = place != ignoredRigidbodies.end();
    if (!targetRigidbody || ignore == isIgnored)
        return;
    // Here the wish differs from the present state, so the entry to erase surely exists, and a
    // body is never added twice.
    if (ignore)
        ignoredRigidbodies.push_back(targetRigidbody);
    else
        ignoredRigidbodies.erase(place);
}

bool GroundDetector::IsColliderIgnored(const Collider* collider) const
{
    return !collider || IsIgnored(collider, collider->Body());
}

// Tags count only on the collider's own object, not on that of its body.
bool GroundDetector::IsIgnored(const Collider* collider, const Rigidbody* body) const
{
    if (!collider || collider->IsTrigger())
        return true;
    const auto isOn = [&](const std::string& tag) { return collider->object->HasTag(tag); };
    return std::any_of(ignoredTags.begin(), ignoredTags.end(), isOn) ||
        (body &&
            std::find(ignoredRigidbodies.begin(), ignoredRigidbodies.end(), body) !=
                ignoredRigidbodies.end());
}

bool GroundDetector::IsGood(const Rigidbody* body) const
{
    return !body || body->Kinematic() || body->Mass() >= goodGroundMass;
}

bool GroundDetector::IsGoodGround(const Collider* collider) const
{
    return collider && IsGood(collider->Body());
}

// At a scale of 0.05 a loose crate with weight 1 counts as 0.05. No collider at all is scaled down
// as well.
float GroundDetector::ModifyWeightIfPreferGoodGround(const Collider* collider, float weight) const
{
    return preferGoodGround && !IsGoodGround(collider) ? weightScaleForNotGoodGround * weight : weight;
}

float GroundDetector::Weigh(const Hit& hit, float weight) const
{
    return preferGoodGround && !IsGood(hit.body) ? weightScaleForNotGoodGround * weight : weight;
}

const std::vector<Vec3>& GroundDetector::CastDirections()
{
    constexpr int mostSegments = 64; // The rays grow by the square.
    // At least 4 keeps half at 2 or more, so there is a ring and no division by zero. With 8
    // segments, rings at pitch 45, 0 and -45 give 8 * 3 + 2 = 26 directions. The count grows with
    // each segment, so it alone shows whether the kept list still fits.
    const int yaws = Clamp(segments, 4, mostSegments), half = yaws / 2;
    const std::size_t count = static_cast<std::size_t>(yaws * (half - 1) + 2);
    if (castDirections.size() == count)
        return castDirections;
    castDirections = {Vec3::Up, Vec3::Down};
    for (int yaw = 0; yaw < yaws; ++yaw)
        for (int ring = 1; ring < half; ++ring) {
            const float pitch = 90 - 180 / static_cast<float>(half) * static_cast<float>(ring);
            castDirections.push_back(
                Quat::Euler(pitch, 360 / static_cast<float>(yaws) * static_cast<float>(yaw), 0) *
                Vec3::Forward);
        }
    return castDirections;
}

void GroundDetector::OnEnable()
{
    hasDetectResultSinceEnable = false;
    lastDetectTime = -1;
}

void GroundDetector::OnPhysicsStep()
{
    const bool isAlways = detectInterval <= 0 || ignoreDetectInterval;
    const bool isFirst = lastDetectTime < 0;
    if (!isAlways && !isFirst && Time::Now() - lastDetectTime < detectInterval)
        return;
    const Detection detection = DetectGround();
    // With an interval of 0.2, a first look at 3.0 and a random 0.5, the time becomes 3.1 and the
    // next look is due at 3.3.
    lastDetectTime = Time::Now();
    // Those that were enabled together look around at different times from now on.
    if (!isAlways && isFirst)
        lastDetectTime += detectInterval * Random::Range(0.0f, 1.0f);
    if (!IsAsyncDetect())
        Store(detection);
}

void GroundDetector::Store(const Detection& detection)
{
    if (detection.success) {
        GroundNormal(detection.normal);
        closestGroundCollider = detection.closestGroundCollider;
        bestGroundNormal = detection.bestGroundNormal;
        GroundDistance(detection.distance);
        closestGroundPoint = detection.closestGroundPoint;
        closestGroundNormal = detection.closestGroundNormal;
    } else
        GroundDistance(distanceRange.max + 0.1f);
    // Finding nothing is a result too; only this tells it from not having looked yet.
    hasDetectResultSinceEnable = true;
    if (!logInfo)
        return;
    const Vec3 centre = transform->Position();
    DebugLines::Ray(centre, groundNormal * GroundStrength(), Color::Green);
    DebugLines::Ray(centre, bestGroundNormal, Color::Blue);
    DebugLines::Line(centre, closestGroundPoint);
    DebugLines::Ray(closestGroundPoint, closestGroundNormal);
    Log::Info(this, "Ground Strength = {0:p1}, Distance = {1:f2}", GroundStrength(), groundDistance);
}

void GroundDetector::OnDrawGuides(bool isPicked)
{
    if (!isPicked)
        return;
    const Vec3 centre = transform->Position();
    DebugLines::Sphere(centre, distanceRange.min, Color::Green);
    DebugLines::Sphere(centre, distanceRange.max, Color::Green.WithAlpha(0.5f));
    for (const Vec3 direction : CastDirections())
        DebugLines::Ray(centre, direction * distanceRange.max, Color::Gray.WithAlpha(0.5f));
    if (NearGround())
        DebugLines::Sphere(closestGroundPoint, 0.05f, Color::Red);
}

// Reverses GroundStrength: in a range from 0.5 to 1, strength 0.25 gives distance 0.875, which
// reads back as 0.25.
void GroundDetector::OverrideDetectionResult(float groundStrength)
{
    GroundDistance(distanceRange.Lerp(1 - groundStrength));
}

void GroundDetector::OverrideDetectionResult(
    float groundStrength, Vec3 normal, Vec3 groundPoint, Collider* collider)
{
    closestGroundNormal = bestGroundNormal = normal;
    GroundNormal(normal);
    closestGroundCollider = collider;
    closestGroundPoint = groundPoint;
    OverrideDetectionResult(groundStrength);
}

void GroundDetector::Sum::Add(Vec3 normal, float weight)
{
    normals += normal * weight;
    weights += weight;
}

void GroundDetector::Sum::AddClosest(const Hit& hit, float distance)
{
    if (distance >= detection.distance)
        return;
    detection.distance = distance;
    detection.closestGroundCollider = hit.collider;
    detection.closestGroundPoint = hit.point;
    detection.closestGroundNormal = hit.normal;
}

// Without any weight the default goes out, marked as a failure, even if a closest hit was noted.
// Else the mean may be shorter than 1: (1, 0, 0) with weight 3 and (0, 1, 0) with weight 1 give
// (0.75, 0.25, 0), which Store brings to unit length.
GroundDetector::Detection GroundDetector::Sum::Result() const
{
    if (weights <= 0)
        return {};
    Detection result = detection;
    result.success = true;
    result.normal = normals / weights;
    return result;
}

}
