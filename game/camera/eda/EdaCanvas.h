#pragma once
#include "engine/physics/Physics.h"
#include "framework/values/Ranges.h"
#include "game/Game.h"

namespace game {

class EdaGenerator;

/// How the rays that look for spots are laid out.
enum class EdaRaycastMethod
{
    BirdView = 0,    ///< Side by side, the way the canvas looks.
    TopSpherical = 1 ///< From above and all around, toward a point below the floor.
};
DESCRIBE_ENUM(EdaRaycastMethod, BirdView, TopSpherical)

/// A spot on some surface where there is room for a cube of the canvas's unit size.
struct EdaPoint
{
    Vec3 position;
    Vec3 up = Vec3::Up;
    bool isGrounded = false;  ///< What is put there stays.
    bool onPlaceable = false; ///< It lies on a prop.

    Bounds GetUnitBounds(float canvasUnitSize) const
    {
        return Bounds::FromSize(position + up * (canvasUnitSize / 2), Vec3::One * canvasUnitSize);
    }
    bool IntersectWith(const EdaPoint& other, float canvasUnitSize, float shrink) const
    {
        const Vec3 way = position - other.position + (up - other.up) * (canvasUnitSize / 2);
        return std::max({std::abs(way.x), std::abs(way.y), std::abs(way.z)}) <= canvasUnitSize - shrink;
    }
};

/// A box in which no spot may lie, on an object with the tag "EDA Mask" or on what was generated.
class EdaMask : public Component
{
public:
    Vec3 center;
    Vec3 size{1, 1, 1};

    bool Intersects(const Bounds& bounds) const;

    void OnDrawGuides(bool isPicked) override;

    DESCRIBE(EdaMask, Component, (center, size))
};

/// Finds the free, visible spots of a room by a grid of rays through the camera's focus boxes, and puts
/// things there. Its object has the tag "EDA Canvas".
class EdaCanvas : public Component
{
public:
    float unitSize = 0.5f; ///< The step of the grid.
    Vec3 cameraFocusBoundsCenterOffset;
    Vec3 cameraFocusBoundsExtentsOffset;
    EdaRaycastMethod cameraFocusBoundsRaycastMethod = EdaRaycastMethod::BirdView;
    LayerMask obstacleMask{~0u};
    float obstacleCheckBoxSizeScale = 0.9f;
    bool logInfo = false;
    std::vector<Ref<EdaMask>> edaMasks;

    /// The scene's, or none.
    static EdaCanvas* Instance();

    float UnitSize() const { return std::max(unitSize, 0.1f); }
    void UnitSize(float value) { unitSize = std::max(value, 0.1f); }
    Vec3 CameraFocusBoundsCenterOffset() const { return cameraFocusBoundsCenterOffset; }
    void CameraFocusBoundsCenterOffset(Vec3 value) { cameraFocusBoundsCenterOffset = value; }
    Vec3 CameraFocusBoundsExtentsOffset() const { return cameraFocusBoundsExtentsOffset; }
    void CameraFocusBoundsExtentsOffset(Vec3 value) { cameraFocusBoundsExtentsOffset = value; }
    /// None before the first rebuild.
    const std::vector<EdaPoint>& EdaPoints() const { return edaPoints; }

    void Rebuild();
    void LogInfo() const;
    /// Each on another spot, so there may be fewer than were asked for. What couldn't be made is none in the
    /// list.
    std::vector<SceneObject*> GenerateFor(const EdaGenerator& generator);
    SceneObject* InstantiateAtEdaPoint(
        const EdaGenerator& generator, const EdaPoint& point, Transform* instanceParent);

    void OnDrawGuides(bool isPicked) override;

private:
    void RefreshEdaMasks();
    void AddEdaPointsByAllCameraBounds();
    /// These two give the number of rays.
    int AddEdaPointsForBounds(const Bounds& camBounds);
    int AddEdaPointsForBoundsPlane(const Bounds& camBounds, float hitDistance, int aAxis, int bAxis,
        int constAxis, float constAxisValue);
    ClampRangeFloat GetAxisValueRangeForBounds(const Bounds& bounds, int axis) const;
    void TryToAddCameraBoundsPoint(Vec3 pointInBound, Vec3 raycastDir, float hitDistance);
    static bool IsHitOnPlaceable(const Hit& hit);
    void TryToAddPoint(EdaPoint point);
    void TestGround(EdaPoint& point) const;

    std::vector<EdaPoint> edaPoints;

    DESCRIBE(EdaCanvas, Component,
        (unitSize, cameraFocusBoundsCenterOffset, cameraFocusBoundsExtentsOffset,
            cameraFocusBoundsRaycastMethod, obstacleMask, obstacleCheckBoxSizeScale, logInfo, edaMasks),
        ((void(float))UnitSize, (void(Vec3))CameraFocusBoundsCenterOffset,
            (void(Vec3))CameraFocusBoundsExtentsOffset, Rebuild, LogInfo))
};

}
