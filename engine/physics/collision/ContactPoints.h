#pragma once
#include "engine/physics/shapes/Shape.h"

namespace engine {

/// The contact points of two shapes, speculative ones included: enough of them that a thing lies still on its
/// sides.
class ContactPoints
{
public:
    struct Point
    {
        Vec3 normal; ///< Toward the first shape.
        Vec3 onSecond;
        float distance; ///< Negative: how deep.
    };

    static constexpr int most = 64;

    /// Nearer than this they count.
    explicit ContactPoints(float near) : near(near) {}

    /// One of the two may be a mesh.
    void Find(const Shape& a, const Shape& b);
    std::span<const Point> Points() const { return {points.data(), size_t(count)}; }

private:
    void Add(const Point& point);
    void AddGap(const ShapeGap& gap);
    void FindForCapsule(const Shape& rod, const Shape& other);
    void FindForFlat(const Shape& a, const Shape& b);
    void FindOnMesh(const Shape& shape, const Shape& mesh);
    void FindOnTriangle(const Shape& shape, const Vec3 (&corners)[3], Vec3 normal);
    void TurnRound(int first);

    float near;
    int count = 0;
    std::array<Point, most> points;
};

}
