#pragma once
#include "framework/Framework.h"

namespace framework {

/// A curve through the world, along which a progress goes from 0 to 1.
class BezierPath : public Component
{
public:
    enum class CurveTypes
    {
        TweenPath = -1, ///< Smoothly through all points.
        Bezier = 0      ///< Through the first and the last; the others only draw it toward them.
    };

    CurveTypes curveType = CurveTypes::TweenPath;
    bool alwaysDrawGizmos = false; ///< For an editor, while nothing plays.

    virtual const std::vector<Vec3>& Points() const = 0;
    /// For who needs them as they are just now.
    virtual void UpdatePoints() {}

    Vec3 GetPositionOnPath(float progress) const;
    /// Along the curve.
    Quat GetLookRotationOnPath(float progress) const;
    /// From point to point, in straight lines.
    float EstimatedLength() const;
    Vec3 FindNearestPathPoint(Vec3 targetPosition) const;
    /// The two points nearest to the target, in the order of the path.
    std::pair<Vec3, Vec3> FindNearestPathSegment(Vec3 targetPosition) const;

    void OnDrawGuides(bool isPicked) override;

    DESCRIBE(BezierPath, Component, (curveType, alwaysDrawGizmos), ((float() const)EstimatedLength, Points))
};
DESCRIBE_ENUM(BezierPath::CurveTypes, TweenPath, Bezier)

/// A path whose points are given by code.
class BezierPathOfArrayPoints : public BezierPath
{
public:
    std::vector<Vec3> points;

    const std::vector<Vec3>& Points() const override { return points; }
    void SetPoint(int index, Vec3 position);
    void AddPoint(Vec3 point) { points.push_back(point); }
    void RemovePointAt(int index);
    void ClearPoints() { points.clear(); }

    DESCRIBE(BezierPathOfArrayPoints, BezierPath, (points), (AddPoint, RemovePointAt, ClearPoints))
};

/// A path along objects, which may move.
class BezierPathOfTransformPoints : public BezierPath
{
public:
    bool pointsByChildren = true;
    bool selfAsRootPoint = true;                 ///< Begins at its own object, before the children.
    std::vector<Ref<Transform>> transformPoints; ///< In place of the children.
    bool closed = false;

    const std::vector<Vec3>& Points() const override { return points; }
    const std::vector<Quat>& PointRotations() const { return pointRotations; }
    void UpdatePoints() override;

    void OnEnable() override { UpdatePoints(); }
    void OnFrame() override { UpdatePoints(); }

private:
    void Add(const Transform* point);

    std::vector<Vec3> points;
    std::vector<Quat> pointRotations;

    DESCRIBE(BezierPathOfTransformPoints, BezierPath,
        (pointsByChildren, selfAsRootPoint, transformPoints, closed), (PointRotations))
};

}
