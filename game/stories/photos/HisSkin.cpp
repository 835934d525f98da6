/*
 * Tells what the player's own skin covers when seen from a lens. The constructor bends his meshes
 * once, sorts their triangles into upright columns of the view and their vertices by bone. Hides
 * tests a line of sight against the triangles of a single column, and the questions about faces
 * and hands are built on it. All of it is a snapshot: once he or the lens moves, a new object is
 * needed.
 */
#include "game/stories/photos/HisSkin.h"
#include "engine/meshes/Mesh.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/draw/Skin.h"
#include "game/entities/GameEntity.h"
#include "game/entities/looks/GameEntityHashtagStatesAnimator.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/stories/photos/ArmsAside.h"
#include "game/stories/photos/ThroughHim.h"

namespace game {

HisSkin::HisSkin(const Player& man, Vec3 lens)
    : man(man),
      lens(lens),
      ahead(Quat::Look(PlayerEntities::HisHead()->GetCachedBoundsSafely().center - lens))
{
    std::vector<SkinVertex> bent;
    man.object->EachBelow<SkinnedMeshRenderer>([&](const SkinnedMeshRenderer& skin) {
        const Mesh& mesh = *skin.mesh;
        Skin::Bend(skin, bent);
        for (int part = 0; part < mesh.SubMeshCount(); ++part) {
            const std::vector<int>& corners = mesh.Triangles(part);
            for (size_t i = 0; i + 2 < corners.size(); i += 3) {
                const Vec3 a = bent[corners[i]].position, b = bent[corners[i + 1]].position,
                           c = bent[corners[i + 2]].position;
                // A triangle goes into each column from its leftmost to its rightmost corner, as a
                // line of sight in any of them may meet it: corners in columns 3, 5 and 4 put it
                // into all three.
                const auto [first, last] = std::minmax({ColumnOf(a), ColumnOf(b), ColumnOf(c)});
                for (int column = first; column <= last; ++column)
                    columns[column].push_back({a, b - a, c - a});
            }
        }
        for (size_t i = 0; i < bent.size(); ++i) {
            const BoneWeights& weights = mesh.Weights()[i];
            // A vertex counts for one bone only, that with the greatest weight, or the first of
            // equals.
            const auto most = std::ranges::max_element(weights.weights) - weights.weights.begin();
            skinOf[skin.bones[weights.bones[most]]].push_back(bent[i].position);
        }
    });
}

int HisSkin::ColumnOf(Vec3 point) const
{
    constexpr float widest = 0.6f; // At a distance of 1.
    const Vec3 way = ahead.Inverse() * (point - lens);
    // At a depth of 1, a point 0.3 to the right gives 0.5, which is three quarters of the way
    // through the columns. The least depth avoids a division by zero, and whatever lies outside
    // falls into the outermost columns.
    const float across = way.x / std::max(way.z, 0.01f) / widest;
    const auto count = static_cast<float>(columns.size());
    return static_cast<int>(Clamp((across + 1) / 2 * count, 0, count - 1));
}

bool HisSkin::Hides(Vec3 point) const
{
    // The line ends this much short of the point, or the skin that the point lies on would hide
    // it.
    constexpr float itself = 0.01f;
    const Vec3 way = (point - lens).Normalized();
    const float length = Distance(point, lens) - itself;
    return std::ranges::any_of(columns[ColumnOf(point)], [&](const Triangle& triangle) {
        const Vec3 across = Cross(way, triangle.b), from = lens - triangle.corner;
        // With a size of zero the line runs parallel to the triangle, and u is thrown away by the
        // next check. The sign of size isn't tested, so both sides of a triangle hide.
        const float size = Dot(triangle.a, across), u = Dot(from, across) / size;
        if (size == 0 || u < 0 || u > 1)
            return false;
        const Vec3 along = Cross(from, triangle.a);
        const float v = Dot(way, along) / size, depth = Dot(triangle.b, along) / size;
        return v >= 0 && u + v <= 1 && depth > 0 && depth < length;
    });
}

long HisSkin::SpotsOfFaceHidden(const GameEntity& thing, float reach) const
{
    const std::optional<Bounds> face = DrawnFace(thing);
    if (!face)
        return 0;
    const Quat view = Quat::Look(face->center - lens);
    // The middle and four spots around it, in a cross turned to the lens; half the face's width
    // sets the distance upwards too.
    return std::ranges::count_if(std::array{Vec3::Zero, Vec3::Right, Vec3::Left, Vec3::Up, Vec3::Down},
        [&](Vec3 side) { return Hides(face->center + view * side * (face->extents.x * reach)); });
}

bool HisSkin::HidesFaceOf(const GameEntity& thing) const
{
    constexpr float cheek = 0.8f;
    // A single covered spot of the five is let pass.
    constexpr int many = 2;
    return SpotsOfFaceHidden(thing, cheek) >= many;
}

bool HisSkin::HidesAnyOfHeadOf(const GameEntity& thing) const
{
    // Beyond the edge of the face's box, where one covered spot is enough.
    constexpr float ear = 1.4f;
    return SpotsOfFaceHidden(thing, ear) > 0;
}

/// It may have been drawn nearer to the lens than his hand is.
bool HisSkin::IsBefore(const GameEntity& thing, Vec3 palm, float reach) const
{
    constexpr int most = 5;
    const auto look = thing.GetBelow<GameEntityHashtagStatesAnimator>();
    const Vec3 step = (lens - palm).Normalized() * reach;
    for (int i = 0; look && i <= most; ++i) {
        // Takes a point from where the thing is drawn to where its colliders are. Six points, a
        // reach apart, lead from the palm towards the lens.
        const Vec3 point =
            thing.transform->PointToWorld(look->transform->PointToLocal(palm + step * static_cast<float>(i)));
        if (std::ranges::any_of(Physics::OverlapSphere(point, reach),
                [&](const Collider* part) { return GameEntity::GetFrom(part) == &thing; }))
            return true;
    }
    return false;
}

bool HisSkin::ShowsHandAt(const GameEntity& thing, const Scenery::InPicture& isInPicture) const
{
    constexpr float reach = 0.1f, least = 0.12f;
    constexpr size_t every = 5;
    const Transform* hand = ArmsAside::HandOn(man, thing);
    const auto skin = skinOf.find(hand);
    // The hand is used only after skin has been found for it.
    if (skin == skinOf.end() || !IsBefore(thing, hand->PointToWorld(Vec3::Up * reach), reach))
        return false;
    size_t all = 0, seen = 0;
    for (size_t i = 0; i < skin->second.size(); i += every) {
        const Vec3 point = skin->second[i];
        ++all;
        seen += isInPicture(point - lens) && Scenery::IsSeen(point, man.GetBelow<GameEntity>(), lens) &&
            !Hides(point);
    }
    // Of 200 vertices 40 are tested, and 5 must be seen, as 4 stay below 4.8.
    return static_cast<float>(seen) > static_cast<float>(all) * least;
}

}
