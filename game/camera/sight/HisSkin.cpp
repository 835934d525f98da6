/*
 * Bends the player's skin into its present pose and tells by rays from one lens what it hides, of
 * himself and of other things. The constructor sorts the vertices by bone and the triangles into
 * upright columns of the view; FirstBefore searches a single column, and the tests for faces,
 * things and hands build on such rays. Pose and lens are fixed from then on, so a change of either
 * needs a new object.
 */
#include "game/camera/sight/HisSkin.h"
#include "engine/meshes/Mesh.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/draw/Skin.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/entities/GameEntity.h"
#include "game/entities/looks/AsDrawn.h"
#include "game/entities/looks/GameEntityHashtagStatesAnimator.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/player/hands/PlayerObjectsPicker.h"

namespace game {

// His head must exist, as its centre gives the direction around which the columns are spread.
HisSkin::HisSkin(const Player& man, Vec3 lens)
    : man(man),
      lens(lens),
      ahead(Quat::Look(PlayerEntities::HisHead()->GetCachedBoundsSafely().center - lens))
{
    const Ref<PlayerHeadYawToCamera> gaze = man.GetBelow<PlayerHeadYawToCamera>();
    // Climbs from a bone to its parents until it meets the head bone. Without a gaze no bone
    // belongs to the head.
    const auto isOfHead = [&](const Transform* bone) {
        while (bone && gaze && bone != gaze->headBone)
            bone = bone->Parent();
        return gaze && bone;
    };
    std::vector<SkinVertex> bent;
    std::vector<bool> ofHead; // Each vertex.
    man.object->EachBelow<SkinnedMeshRenderer>([&](const SkinnedMeshRenderer& skin) {
        const Mesh& mesh = *skin.mesh;
        Skin::Bend(skin, bent);
        std::vector<bool> bonesOfHead;
        // Asked once for each bone, which spares the climb for each vertex.
        std::ranges::transform(skin.bones, std::back_inserter(bonesOfHead), isOfHead);
        ofHead.clear();
        for (size_t i = 0; i < bent.size(); ++i) {
            const BoneWeights& weights = mesh.Weights()[i];
            // A vertex belongs to the bone with the largest weight, the first of them if several
            // are equal: 0.3, 0.5, 0.2 gives the second.
            const auto most = std::ranges::max_element(weights.weights) - weights.weights.begin();
            skinOf[skin.bones[weights.bones[most]]].push_back(bent[i].position);
            ofHead.push_back(bonesOfHead[weights.bones[most]]);
        }
        for (int part = 0; part < mesh.SubMeshCount(); ++part) {
            const std::vector<int>& corners = mesh.Triangles(part);
            for (size_t i = 0; i + 2 < corners.size(); i += 3) {
                const Vec3 a = bent[corners[i]].position, b = bent[corners[i + 1]].position,
                           c = bent[corners[i + 2]].position;
                // A triangle across the edge of the head counts as body.
                const bool isHead = ofHead[corners[i]] && ofHead[corners[i + 1]] && ofHead[corners[i + 2]];
                // A triangle that reaches from column 3 to 5 is entered in 3, 4 and 5, so a ray
                // has to look only into its own.
                const auto [first, last] = std::minmax({ColumnOf(a), ColumnOf(b), ColumnOf(c)});
                // The present size is the index that the triangle is about to get, so it must be
                // added after this loop.
                for (int column = first; column <= last; ++column)
                    columns[column].push_back(static_cast<int>(triangles.size()));
                // One corner and the two edges from it, as the ray test in FirstBefore wants them.
                triangles.push_back({a, b - a, c - a, isHead});
            }
        }
    });
}

// All points along a ray from the lens share a column, as only the ratio of sideways to forward
// counts.
int HisSkin::ColumnOf(Vec3 point) const
{
    constexpr float widest = 0.6f; // At a distance of 1.
    const Vec3 way = ahead.Inverse() * (point - lens);
    // The lower limit keeps points beside or behind the lens from dividing by zero or changing
    // sides.
    const float across = way.x / std::max(way.z, 0.01f) / widest;
    const auto count = static_cast<float>(columns.size());
    // With 10 columns, the middle falls into column 5, and the right edge would give 10 but is
    // held at 9. What lies farther out gathers in the outermost columns.
    return static_cast<int>(Clamp((across + 1) / 2 * count, 0, count - 1));
}

// The distance from the lens to the nearest triangle before the point, or Unlimited if there is
// none. It can be asked of the head alone, of the rest alone, or of both.
float HisSkin::FirstBefore(Vec3 point, std::optional<bool> isOfHead) const
{
    constexpr float itself = 0.01f;
    const Vec3 way = (point - lens).Normalized();
    // Ends a little before the point, or skin would be hidden by the very triangles it belongs to.
    const float length = Distance(point, lens) - itself;
    float first = Unlimited;
    for (const int i : columns[ColumnOf(point)]) {
        const Triangle& triangle = triangles[i];
        if (isOfHead && triangle.isOfHead != *isOfHead)
            continue;
        const Vec3 across = Cross(way, triangle.b), from = lens - triangle.corner;
        // The usual test of a ray against a triangle, with u and v as the shares of the two edges.
        // A size of 0 means that the ray runs along the triangle's plane, and the next line drops
        // it whatever u became.
        const float size = Dot(triangle.a, across), u = Dot(from, across) / size;
        if (size == 0 || u < 0 || u > 1)
            continue;
        const Vec3 along = Cross(from, triangle.a);
        const float v = Dot(way, along) / size, depth = Dot(triangle.b, along) / size;
        if (v >= 0 && u + v <= 1 && depth > 0 && depth < length)
            first = std::min(first, depth);
    }
    return first;
}

// Tests every ninth vertex of the bones right below the head bone: the share that the rest of his
// body hides, and how far behind it the deepest lies.
HisSkin::Covered HisSkin::HisFaceBehindHimself() const
{
    constexpr size_t every = 9;
    const Ref<PlayerHeadYawToCamera> gaze = man.GetBelow<PlayerHeadYawToCamera>();
    Covered face;
    float all = 0;
    for (const auto& [bone, skin] : skinOf)
        for (size_t i = 0; i < skin.size() && gaze && bone->Parent() == gaze->headBone; i += every) {
            if (FirstBefore(skin[i], true) < Unlimited)
                continue; // Such as the back of an eye.
            const float first = FirstBefore(skin[i], false);
            ++all;
            face.share += first < Unlimited;
            // Where nothing is in front, Unlimited makes the difference hugely negative, so the
            // depth stays.
            face.depth = std::max(face.depth, Distance(skin[i], lens) - first);
        }
    // Without a sample this divides by 1 and the share stays 0.
    face.share /= std::max(all, 1.0f);
    return face;
}

// How far he has to crane to clear his face, or 0 if too little is hidden or it lies too deep. A
// share of 0.1 at a depth of 0.2 gives 0.22; a depth of 0.35 gives 0.
float HisSkin::FarToCrane() const
{
    constexpr float farthest = 0.35f, margin = 0.02f, least = 0.03f;
    const Covered face = HisFaceBehindHimself();
    return face.share > least && face.depth < farthest ? face.depth + margin : 0;
}

bool HisSkin::HidesAnyOfFaceOf(const GameEntity& thing, float reach) const
{
    const std::optional<Bounds> face = DrawnFace(thing);
    return face && std::ranges::any_of(SpotsOfDrawnFace(thing, lens, reach), [&](Vec3 spot) {
        // The face of a flat thing may be right behind his hand.
        const Vec3 behind = spot + (spot - lens).Normalized() * (face->extents.x * 4);
        // Tests the real surface on the way to the point behind; if none is met, the spot itself
        // has to do.
        return Hides(Scenery::SurfaceOf(thing, lens, behind).value_or(spot));
    });
}

// Sends 5 by 5 rays through the box of the thing and counts only those that meet its surface, so
// gaps in its shape don't matter.
bool HisSkin::HidesMuchOf(GameEntity& thing) const
{
    constexpr int across = 5;
    constexpr float much = 0.4f;
    const Bounds box = DrawnBounds(thing);
    const Quat view = Quat::Look(box.center - lens);
    const float reach = box.extents.Length();
    int all = 0, hidden = 0;
    for (int i = 0; i < across * across; ++i) {
        // Turns 0 to 4 into -0.8, -0.4, 0, 0.4 and 0.8.
        const auto at = [](int n) { return static_cast<float>(n - across / 2) * 2 / across; };
        // The grid faces the lens and lies behind the middle by half the diagonal, so that the
        // rays pass through the whole box.
        const Vec3 spot = box.center + view * Vec3{at(i % across), at(i / across), 1} * reach;
        if (const std::optional<Vec3> met = Scenery::SurfaceOf(thing, lens, spot)) {
            ++all;
            hidden += Hides(*met);
        }
    }
    // Must be more than the share: of 20 that met, 8 hidden are too few and 9 are enough. If no
    // ray met anything, the answer is no.
    return static_cast<float>(hidden) > static_cast<float>(all) * much;
}

/// It may have been drawn nearer to the lens than his hand is.
bool HisSkin::IsBefore(const GameEntity& thing, Vec3 palm, float reach) const
{
    constexpr int most = 5;
    const auto look = thing.GetBelow<GameEntityHashtagStatesAnimator>();
    const Vec3 step = (lens - palm).Normalized() * reach;
    // Six spheres from the palm toward the lens; with a reach of 0.1 their centres lie 0 to 0.5
    // away. Without the animator there is no drawn place to compare, and the answer is no.
    for (int i = 0; look && i <= most; ++i) {
        // Goes from where the thing is drawn to where its colliders are, by way of the local space
        // that both share.
        const Vec3 point =
            thing.transform->PointToWorld(look->transform->PointToLocal(palm + step * static_cast<float>(i)));
        if (std::ranges::any_of(Physics::OverlapSphere(point, reach),
                [&](const Collider* part) { return GameEntity::GetFrom(part) == &thing; }))
            return true;
    }
    return false;
}

// Whether enough of a hand that is before the thing stays visible. First come the points that
// nothing else hides, then those among them that the thing itself leaves open.
bool HisSkin::ShowsHandAt(
    const GameEntity& thing, const Transform* hand, const Scenery::InPicture& isInPicture) const
{
    constexpr float reach = 0.1f, least = 0.12f;
    constexpr size_t every = 5;
    const auto skin = skinOf.find(hand);
    if (skin == skinOf.end() || !IsBefore(thing, hand->PointToWorld(Vec3::Up * reach), reach))
        return false;
    // Things that are already kept out of the picture hide nothing.
    const auto isBehindThings = [&](Vec3 point) {
        std::vector<SceneObject*> before;
        Scenery::FindAllBefore(point, thing, lens, before);
        return !std::ranges::all_of(
            before, [](const SceneObject* other) { return OutOfPicture::Holds(*other->transform); });
    };
    // The open points are gathered at the first question about a hand and serve all later ones, so
    // one object should be asked about one picture only.
    const auto [open, isNew] = openHands.try_emplace(hand);
    for (size_t i = 0; isNew && i < skin->second.size(); i += every)
        if (const Vec3 point = skin->second[i];
            isInPicture(point - lens) && !Hides(point) && !isBehindThings(point))
            open->second.push_back(point);
    const auto seen = std::ranges::count_if(
        open->second, [&](Vec3 point) { return !Scenery::Crosses(thing, lens, point); });
    // Measured against all samples, hidden ones too: 100 vertices make 20 samples, of which more
    // than 2.4, so 3, must be seen.
    return static_cast<float>(seen) > static_cast<float>(skin->second.size() / every) * least;
}

// Whether he would seem to float: too few samples of his skin touch something that can bear him.
// Without a gaze or a body the answer is no.
bool HisSkin::Hovers() const
{
    constexpr float radius = 0.2f, lying = 0.12f, low = 0.3f, behindHead = 0.3f, touch = 0.04f, steep = 0.6f;
    constexpr size_t every = 5;
    const Ref<PlayerHeadYawToCamera> gaze = man.GetBelow<PlayerHeadYawToCamera>();
    const PlayerObjectsPicker* hands = man.ObjectsPicker();
    if (!gaze || !man.Body())
        return false;
    // What he holds in his hands can't bear him.
    const auto bears = [&](const Collider* other) {
        return OutOfPicture::IsLeftBeside(nullptr, *other) &&
            !(hands &&
                std::ranges::count(
                    hands->PickedGameEntities(), GameEntity::GetFrom(other), &Ref<GameEntity>::Get));
    };
    const Vec3 head = gaze->FaceToward(lens).bulk.front();
    const auto isOver = [&](float height) {
        // The ray starts inside the head, so its radius is added: lying reaches 0.32 down and low
        // 0.5.
        return std::ranges::any_of(Physics::RaycastAll(head, Vec3::Down, radius + height),
            [&](const Hit& hit) { return bears(hit.collider); });
    };
    // With his head this close above something he counts as lying on it.
    if (isOver(lying))
        return false;
    const Vec3 hips = man.Body()->ChildRigidbodies().front()->Position(),
               ahead = ProjectOnPlane(head - hips, Vec3::Up).Normalized();
    // A gap shows if there is ground not far below the head and the lens is less than about 37
    // degrees above it, where the height of the direction is 0.6.
    const bool showsGap = isOver(low) && (lens - head).Normalized().y < steep; // Not from above.
    // Touching is enough where no gap shows. Otherwise the contact must also be visible and not
    // too far behind the head; the point is moved toward the lens so that the skin around it
    // doesn't hide it.
    const auto isBorneAt = [&](Vec3 point) {
        return std::ranges::any_of(Physics::OverlapSphere(point, touch), bears) &&
            (!showsGap ||
                (Dot(head - point, ahead) < behindHead &&
                    !Hides(point + (lens - point).Normalized() * touch) &&
                    Scenery::IsSeen(point, man.GetBelow<GameEntity>(), lens)));
    };
    int missing = showsGap ? 8 : 1; // Elsewhere he hangs or clings, if only by a hand.
    // Each contact takes one off, and the search ends as soon as none is missing.
    for (const auto& [bone, skin] : skinOf)
        for (size_t i = 0; i < skin.size() && missing > 0; i += every)
            missing -= isBorneAt(skin[i]);
    return missing > 0;
}

}
