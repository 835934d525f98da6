// What pushes the focus a little away from the man: ahead of him, and toward what matters.
#include "engine/core/Census.h"
#include "engine/core/SceneData.h"
#include "engine/rendering/DebugLines.h"
#include "framework/values/Ranges.h"
#include "game/camera/GameCamera.h"
#include "game/camera/GameCameraFocus.h"
#include "game/camera/focus/CameraPointOfInterest.h"
#include "game/common/physics/TransformMotionVector.h"

namespace game {

/// Proposes a push of the focus, in the world.
class GameCameraFocusOffsetSource : public Component
{
public:
    static constexpr int runOrder = RunOrder::cameraFocus;

    // Has to bear more than one call a frame, as the manager asks again when it logs; the sources
    // here return what their `OnFrame` has stored.
    virtual Vec3 Offset() const = 0;

    DESCRIBE(GameCameraFocusOffsetSource, Component, (), (Offset))
};

/// Adds the pushes of its sources to the focus, up to a length.
class GameCameraFocusOffsetManager : public GameCameraFocusLink
{
public:
    // One step after the sources, whose offsets for this frame are to be ready by then.
    static constexpr int runOrder = RunOrder::cameraFocus + 1;

    // Null entries are passed over, and a source listed twice pushes twice.
    std::vector<Ref<GameCameraFocusOffsetSource>> offsetSources;
    float maxOffsetLength = 1;
    bool logInfo = false;

    float MaxOffsetLength() const { return maxOffsetLength; }
    // A negative length becomes 0, which holds the focus at the raw point.
    void MaxOffsetLength(float value) { maxOffsetLength = std::max(value, 0.0f); }

    void OnFrame() override
    {
        if (!rawFocus)
            return;
        // Each frame starts again from the raw position, so offsets don't pile up.
        const Vec3 raw = rawFocus->Position();
        Vec3 total;
        for (const GameCameraFocusOffsetSource* source : offsetSources) {
            if (!source)
                continue;
            total += source->Offset();
            if (logInfo)
                DebugLines::Ray(raw, source->Offset(), Color::White.WithAlpha(0.2f));
        }
        // Clamped after summing, so that opposite pushes cancel out first. A total of (3, 0, 4)
        // has length 5, and with a limit of 1 becomes (0.6, 0, 0.8).
        const Vec3 offset = ClampLength(total, maxOffsetLength);
        transform->Position(raw + offset);
        if (!logInfo)
            return;
        DebugLines::Ray(raw, total);
        DebugLines::Ray(raw, offset, Color::Yellow);
        Log::Info(
            this, "Offset length = {0}, Unclamped offsetLength = {1:f2}", offset.Length(), total.Length());
    }

    DESCRIBE(GameCameraFocusOffsetManager, GameCameraFocusLink, (offsetSources, maxOffsetLength, logInfo),
        ((void(float))MaxOffsetLength))
};

/// Looks ahead, the way that something has been going.
class GameCameraFocusOffsetByMotionVector : public GameCameraFocusOffsetSource
{
public:
    Ref<TransformMotionVector> transformMotionVector;
    float motionStrengthToOffset = 1; ///< Metres at full speed.

    float MotionStrengthToOffset() const { return motionStrengthToOffset; }
    // Not clamped: a negative value pushes the focus backward.
    void MotionStrengthToOffset(float value) { motionStrengthToOffset = value; }
    Vec3 Offset() const override { return offset; }

    void OnFrame() override
    {
        // Falls back to zero without a motion vector, lest the last push linger.
        offset =
            transformMotionVector ? transformMotionVector->StrengthVector() * motionStrengthToOffset : Vec3();
        // Only marks where the push ends; the manager reads `Offset()`, not this position.
        if (transformMotionVector)
            transform->Position(transformMotionVector->transform->Position() + offset);
    }

private:
    Vec3 offset;

    DESCRIBE(GameCameraFocusOffsetByMotionVector, GameCameraFocusOffsetSource,
        (transformMotionVector, motionStrengthToOffset), ((void(float))MotionStrengthToOffset))
};

/// Leans toward the points of interest that are near.
class GameCameraFocusPointsOfInterest : public GameCameraFocusOffsetSource
{
public:
    Ref<Transform> rawFocus;
    std::string pointTag = "CameraPointOfInterest";
    // Measured from the edge of a point's radius, not from its centre.
    ClampRangeFloat distanceRange{{3, 6}}; ///< In which a point fades out.
    // A fraction despite its name: 0.5 goes half the way.
    float offsetToInterestPercent = 0.5f;  ///< The share of the way to their centre.
    // From the camera's distance to the longest offset: 0.5 at distance 4, 2 at 12.
    Curve maxOffsetByCameraDistances{{4, 0.5f}, {12, 2}};
    bool logInfo = false;

    Vec3 Offset() const override { return offset; }

    void OnFrame() override
    {
        // Cleared first, so that neither a missing focus nor a lack of points leaves last frame's
        // offset standing.
        offset = {};
        if (!rawFocus)
            return;
        const Vec3 focus = rawFocus->Position();
        if (const Pull pull = PullOfPoints(focus); pull.fadedWeight > 0 && pull.weight > 0) {
            const float weightScale = pull.fadedWeight / pull.weight;
            // Divides by the full weight, not the faded one, so that a lone point's pull fades
            // with distance. With weight 2, no radius and 4.5 away it has a faded weight of 1: 4.5
            // * 1 / 2 * 0.5 = 1.125, before the clamp. Divided by the faded weight it would give
            // 2.25, as if it didn't fade.
            offset = ClampLength(pull.way / pull.weight * offsetToInterestPercent, MaxOffset());
            if (logInfo) {
                Log::Info(this, "OffsetLength = {0} (weight scale = {1}), maxOffsetLength = {2}",
                    offset.Length(), weightScale, MaxOffset());
                DebugLines::Ray(focus, offset, Color::Yellow);
            }
        }
        transform->Position(focus + offset);
    }

private:
    /// Sums over the points in range.
    struct Pull
    {
        float weight = 0, fadedWeight = 0;
        Vec3 way; ///< To each, times its faded weight.
    };

    Pull PullOfPoints(Vec3 focus) const
    {
        Pull pull;
        if (logInfo)
            LogPoints();
        // An unknown tag leaves the sums at zero, and so the focus unmoved.
        if (const int tag = Tags::Find(pointTag); tag >= 0)
            for (const SceneObject* tagged : Census::WithTag(tag))
                if (tagged->ActiveInHierarchy())
                    AddPoint(*tagged, focus, pull);
        return pull;
    }
    void AddPoint(const SceneObject& tagged, Vec3 focus, Pull& pull) const
    {
        const CameraPointOfInterest* point = tagged.Get<CameraPointOfInterest>();
        if (!point) {
            Log::Warning(
                &tagged, "{0} has no {1} but tagged with {2}.", tagged, "CameraPointOfInterest", pointTag);
            return;
        }
        const Vec3 way = tagged.transform->Position() - focus;
        // Inside the radius the distance is 0. A centre 5 away with a radius of 2 counts as 3,
        // where fading only begins by default.
        const float distance = std::max(way.Length() - point->radius, 0.0f);
        if (logInfo)
            DebugLines::Ray(focus, way, distance < distanceRange.max ? Color::Green : Color::Red);
        // Must return before the sums: a point out of range would add its full weight to the
        // divisor and weaken the pull of the others.
        if (distance >= distanceRange.max)
            return;
        // By the default range, a distance of 4.5 gives a scale of 0.5.
        const float scale = 1 - distanceRange.InverseLerp(distance), faded = scale * point->weight;
        pull.weight += point->weight;
        pull.fadedWeight += faded;
        pull.way += way * faded;
        if (logInfo)
            Log::Info(this, "{0} distance = {1}, finalWeight = {2}, weightScaleByDistance = {3}", *point,
                distance, faded, scale);
    }
    float MaxOffset() const
    {
        // Without a camera or its blender there is no distance to look up, and the limit is 0.5,
        // the same as the default curve has at distance 4.
        const GameCamera* camera = GameCamera::Instance();
        return camera && camera->RigsBlender()
            ? maxOffsetByCameraDistances.Evaluate(camera->RigsBlender()->Distance())
            : 0.5f;
    }
    // Lists by tag alone, before the tests for component and range, so it may name points that add
    // nothing to the pull.
    void LogPoints() const
    {
        std::vector<std::string> names;
        for (const SceneObject* tagged : Scenes::WithTag(pointTag))
            names.push_back(tagged->Name());
        Log::Info(this, "{0} points of interest in scene: {1}", names.size(), Strings::Join(names, ", "));
    }

    Vec3 offset;

    DESCRIBE(GameCameraFocusPointsOfInterest, GameCameraFocusOffsetSource,
        (rawFocus, pointTag, distanceRange, offsetToInterestPercent, maxOffsetByCameraDistances, logInfo))
};

}
