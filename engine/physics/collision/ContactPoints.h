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

    /// Those nearer than `near`, good until the next call. One of the two shapes may be a mesh.
    std::span<Point> Between(const Shape& a, const Shape& b, float near);

private:
    static constexpr int most = 64;

    void Find(const Shape& a, const Shape& b);
    void Add(const Point& point);
    void AddGap(const ShapeGap& gap);
    void FindForCapsule(const Shape& rod, const Shape& other);
    void FindForFlat(const Shape& a, const Shape& b);
    void FindOnMesh(const Shape& shape, const Shape& mesh);
    void FindOnTriangle(const Shape& shape, const Vec3 (&corners)[3], Vec3 normal);
    void TurnRound(int first);

    float near = 0;
    int count = 0;
    std::array<Point, most> points;
};

}
