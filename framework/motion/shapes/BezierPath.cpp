/*
 * Reads a chain of points as a curve and tells where a progress lies on it, which way it heads
 * there, how long the chain is and which points are nearest to a target. The questions go through
 * the virtual Points(), so the same code serves points set by code and points copied from
 * transforms. The copied ones are only as fresh as the last UpdatePoints(), which rebuilds
 * positions and rotations side by side. From three points on, GetPositionOnPath hands over to
 * Bezier or Smooth, which find the section and the fraction within it; look rotations and guides
 * sample that same method.
 */
#include "framework/motion/shapes/BezierPath.h"
#include "engine/rendering/DebugLines.h"
#include "framework/wiring/maths/MathAddons.h"

namespace framework {

namespace {

/// From b to c, with the neighbours a and d.
Vec3 CatmullRom(Vec3 a, Vec3 b, Vec3 c, Vec3 d, float t)
{
    // At t = 0 this comes to b and at t = 1 to c, so neighbouring sections meet exactly at their
    // shared point.
    return (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) +
               (b * 3 - a - c * 3 + d) * (t * t * t)) /
        2;
}

Vec3 Smooth(const std::vector<Vec3>& points, float progress)
{
    const int last = static_cast<int>(points.size()) - 1;
    const float place = progress * static_cast<float>(last);
    // The limit keeps progress 1 inside the last section: with five points place is 4, section 3
    // and the fraction 1.
    const int section = std::min(TruncateToInt(place), last - 1);
    const bool isLoop = points[0] == points[last];
    // The end sections lack an outer neighbour. A loop borrows it from the other end, which keeps
    // the join smooth; an open chain mirrors the second point about the first, so x = 0 and 2 give
    // -2.
    const Vec3 before = isLoop ? points[last - 1] : points[0] * 2 - points[1];
    const Vec3 behind = isLoop ? points[1] : points[last] * 2 - points[last - 1];
    return CatmullRom(section == 0 ? before : points[section - 1], points[section], points[section + 1],
        section == last - 1 ? behind : points[section + 2], place - static_cast<float>(section));
}

/// A chain of curves from one midpoint to the next.
Vec3 Bezier(const std::vector<Vec3>& points, float progress)
{
    const int last = static_cast<int>(points.size()) - 1;
    if (last == 2)
        return MathAddons::BezierQuadratic(points[0], points[2], points[1], progress);
    // Besides pinning the ends, this keeps a progress below 0 from giving a negative index further
    // down.
    if (progress <= 0 || progress >= 1)
        return progress <= 0 ? points[0] : points[last];
    const float place = progress * static_cast<float>(last - 1);
    // Four points make two pieces. Progress 0.75 gives place 1.5 and piece 1, which runs from the
    // midpoint of points 1 and 2 to point 3, drawn toward point 2, at its half.
    const int i = std::min(TruncateToInt(place), last - 2);
    const Vec3 from = i == 0 ? points[0] : (points[i] + points[i + 1]) / 2;
    const Vec3 to = i == last - 2 ? points[last] : (points[i + 1] + points[i + 2]) / 2;
    return MathAddons::BezierQuadratic(from, to, points[i + 1], place - static_cast<float>(i));
}

}

Vec3 BezierPath::GetPositionOnPath(float progress) const
{
    const std::vector<Vec3>& points = Points();
    if (points.empty())
        return transform->Position();
    if (points.size() <= 2)
        return Lerp(points.front(), points.back(), progress);
    // Smooth indexes straight from the progress and needs it clamped; Bezier sees to values beyond
    // the ends itself.
    return curveType == CurveTypes::Bezier ? Bezier(points, progress) : Smooth(points, Clamp01(progress));
}

Quat BezierPath::GetLookRotationOnPath(float progress) const
{
    constexpr float step = 0.01f;
    // Held back to 0.99 so that a point ahead remains: at progress 1 the direction is taken from
    // 0.99 to 1.
    const float from = std::min(Clamp01(progress), 1 - step);
    const Vec3 way = GetPositionOnPath(from + step) - GetPositionOnPath(from);
    // Points lying on one spot give no direction to look in.
    return way == Vec3::Zero ? Quat() : Quat::Look(way);
}

float BezierPath::EstimatedLength() const
{
    // A curve through all points is at least this long, a Bezier one at most.
    const std::vector<Vec3>& points = Points();
    float length = 0;
    for (size_t i = 1; i < points.size(); ++i)
        length += Distance(points[i - 1], points[i]);
    return length;
}

Vec3 BezierPath::FindNearestPathPoint(Vec3 targetPosition) const
{
    const std::vector<Vec3>& points = Points();
    const auto nearest = std::min_element(points.begin(), points.end(), [targetPosition](Vec3 a, Vec3 b) {
        // Squared lengths order the same way without a root. Among equals the earlier point wins.
        return (a - targetPosition).LengthSquared() < (b - targetPosition).LengthSquared();
    });
    return nearest == points.end() ? transform->Position() : *nearest;
}

std::pair<Vec3, Vec3> BezierPath::FindNearestPathSegment(Vec3 targetPosition) const
{
    const std::vector<Vec3>& points = Points();
    if (points.size() < 2) {
        Log::Warning(this, "Path points must be greater than 2");
        return {transform->Position(), transform->Position()};
    }
    const auto distance = [&](size_t i) { return (points[i] - targetPosition).LengthSquared(); };
    size_t nearest = 0, second = 1;
    if (distance(1) < distance(0))
        std::swap(nearest, second);
    for (size_t i = 2; i < points.size(); ++i) {
        // nearest and second hold the two best indices so far, and a new best pushes the old one
        // down to second. Squared distances 9, 4, 1 start as nearest 1, second 0 and end as
        // nearest 2, second 1.
        if (distance(i) < distance(nearest))
            second = std::exchange(nearest, i);
        else if (distance(i) < distance(second))
            second = i;
    }
    return {points[std::min(nearest, second)], points[std::max(nearest, second)]};
}

void BezierPath::OnDrawGuides(bool isPicked)
{
    // Unpicked paths get zero pieces, so the loop doesn't run and at() never divides by zero.
    const int pieces = isPicked ? 5 * static_cast<int>(Points().size()) : 0;
    const auto at = [&](int i) {
        return GetPositionOnPath(static_cast<float>(i) / static_cast<float>(pieces));
    };
    for (int i = 0; i < pieces; ++i)
        DebugLines::Line(at(i), at(i + 1), Color::Cyan);
}

void BezierPathOfArrayPoints::SetPoint(int index, Vec3 position)
{
    if (index >= 0 && index < static_cast<int>(points.size()))
        points[index] = position;
}

void BezierPathOfArrayPoints::RemovePointAt(int index)
{
    if (index >= 0 && index < static_cast<int>(points.size()))
        points.erase(points.begin() + index);
}

void BezierPathOfTransformPoints::UpdatePoints()
{
    points.clear();
    pointRotations.clear();
    if (!pointsByChildren) {
        for (const Ref<Transform>& point : transformPoints)
            Add(point);
    } else {
        if (selfAsRootPoint)
            Add(transform);
        for (int i = 0; i < object->ChildCount(); ++i)
            Add(object->Child(i)->transform);
    }
    // The repeated first point is what Smooth recognises as a loop; its rotation is repeated too,
    // to keep both lists equally long.
    if (closed && !points.empty()) {
        points.push_back(points.front());
        pointRotations.push_back(pointRotations.front());
    }
}

// A missing one repeats the one before it.
void BezierPathOfTransformPoints::Add(const Transform* point)
{
    const bool isFirst = points.empty();
    const Vec3 place = point ? point->Position() : isFirst ? transform->Position() : points.back();
    const Quat rotation = point ? point->Rotation() : isFirst ? transform->Rotation() : pointRotations.back();
    points.push_back(place);
    pointRotations.push_back(rotation);
}

}
