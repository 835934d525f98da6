/*
 * Finds out whether a thing passes through the player's body as it is drawn, and searches for a
 * small motion that frees it. The constructor reads the pose once into lines, face spots and two
 * ball middles, and the queries work from these, so an object of this class tells of the pose at
 * that moment. A Motion is tested without moving anything: the body's own points are carried back
 * through it and checked against the thing where it stands. WayOut hands its candidates to an
 * Exit, which compares them with how things are at rest, and takes the first that passes.
 */
#include "game/stories/photos/ThroughHim.h"
#include "engine/meshes/Mesh.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Renderer.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/camera/sight/Scenery.h"
#include "game/entities/GameEntity.h"
#include "game/entities/looks/AsDrawn.h"
#include "game/entities/looks/GameEntityHashtagStatesAnimator.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/body/PlayerBodyPartRig.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/player/hands/PlayerObjectsPicker.h"

namespace game {

namespace {

// The middle and four steps to the sides, with no part along forward. Turned by a Quat::Look they
// lie in the plane across that direction.
constexpr std::array around{Vec3::Zero, Vec3::Right, Vec3::Left, Vec3::Up, Vec3::Down};

}

// Without a body the lists of lines and face spots stay empty, so Is and SpotsOfFaceHidden find
// nothing.
ThroughHim::ThroughHim(const Player& man, Vec3 lens) : lens(lens)
{
    // A limb becomes five parallel lines, one along its axis and four at the given depth around
    // it, so that it has thickness: with 0.05 the outer lines run 0.05 from the bone.
    const auto add = [this](Vec3 from, Vec3 to, float depth, const GameEntity* held = nullptr) {
        const Quat along = Quat::Look(to - from);
        for (const Vec3 side : around)
            lines.push_back({from + along * side * depth, to + along * side * depth, held});
    };
    const auto addBall = [this](Vec3 middle, float radius) {
        constexpr int ways = 27; // And back.
        // The 27 ways are the cells of a 3 by 3 by 3 grid. i runs from 0, which is (-1, -1, -1),
        // to 12, which is (-1, 0, 0); 13 would be the zero vector, which has no direction. The
        // ways after it are the opposites of these, and each line already runs through the middle
        // to both sides.
        for (int i = 0; i < ways / 2; ++i) {
            const Vec3 way(i % 3 - 1, i / 3 % 3 - 1, i / 9 - 1), side = way.Normalized() * radius;
            lines.push_back({middle - side, middle + side});
        }
    };
    const PlayerBody* body = man.Body();
    if (!body)
        return;
    constexpr float sleeve = 0.05f, trunk = 0.09f, palm = 0.03f, fingers = 0.15f, head = 0.14f, tail = 0.04f,
                    pompom = 0.2f;
    const PlayerObjectsPicker* hands = man.ObjectsPicker();
    std::vector<Vec3> shoulders;
    for (const Rigidbody* tip : {body->handRightRigidbody.Get(), body->handLeftRigidbody.Get(),
             body->footRightRigidbody.Get(), body->footLeftRigidbody.Get()})
    {
        const Ref<PlayerBodyPartRig> rig = tip ? tip->Get<PlayerBodyPartRig>() : nullptr;
        const Transform* end = rig ? rig->RigBone() : nullptr;
        // A limb is read upward from its tip: the end bone, its parent as the bend, and the parent
        // of that as the root. A rig without these is passed over, so there may be fewer than two
        // shoulders afterwards.
        if (!end || !end->Parent() || !end->Parent()->Parent())
            continue;
        const Transform &bend = *end->Parent(), &root = *bend.Parent();
        add(root.Position(), bend.Position(), sleeve);
        add(bend.Position(), end->Position(), sleeve);
        const bool isHand = tip == body->handRightRigidbody || tip == body->handLeftRigidbody;
        if (!isHand)
            continue;
        shoulders.push_back(root.Position());
        const PlayerObjectPicker* picker =
            hands ? hands->FindPickerByHandGameEntity(GameEntity::GetFrom(tip)) : nullptr;
        // Just the lines of the hand itself remember what it holds. The same thing still counts
        // when it goes through the arm, the trunk or the head.
        add(end->Position(), end->PointToWorld(Vec3::Up * fingers), palm,
            picker ? picker->PickedGameEntity() : nullptr);
        // Done for one hand alone, so that the trunk is laid once. The last line ends at the hips,
        // as each runs from a bone to its parent.
        if (tip == body->handRightRigidbody) // From his chest down to his hips.
            for (const Transform* bone = root.Parent(); bone && bone->Parent() && bone->Name() != "Hips";
                 bone = bone->Parent())
                add(bone->Position(), bone->Parent()->Position(), trunk);
    }
    if (const Ref<PlayerHeadYawToCamera> gaze = man.GetBelow<PlayerHeadYawToCamera>()) {
        // The line across and the neck both need the two shoulders; the neck starts halfway
        // between them.
        if (shoulders.size() == 2) {
            add(shoulders.front(), shoulders.back(), sleeve);
            add(Lerp(shoulders.front(), shoulders.back(), 0.5f), gaze->FaceToward(lens).bulk[0], sleeve);
        }
        const PlayerHeadYawToCamera::Face drawn = gaze->FaceToward(lens);
        // Skin and jaw go into one list, skin first; WayOut later measures from its first spot.
        face.assign(drawn.skin.begin(), drawn.skin.end());
        face.insert(face.end(), drawn.jaw.begin(), drawn.jaw.end());
        skull = {drawn.bulk[0], drawn.bulk[1]};
        for (const Vec3 ball : skull)
            addBall(ball, head);
        if (gaze->capTip) {
            const Vec3 tip = gaze->capTip->Position();
            add(skull[1], tip, tail);
            add(tip, gaze->capTip->PointToWorld(Vec3::Up * pompom), tail);
        }
    }
}

bool ThroughHim::Is(const GameEntity& thing, const Motion& moved) const
{
    // A moved thing crosses a line just when the line, moved back, crosses the thing where it is.
    // So both ends go through Before, and the thing itself is never touched.
    return std::ranges::any_of(lines, [&](const Line& line) {
        return line.held != &thing && Scenery::Crosses(thing, moved.Before(line.from), moved.Before(line.to));
    });
}

std::vector<SceneObject*> ThroughHim::Fittings() const
{
    std::vector<SceneObject*> found;
    const GameEntity& head = *PlayerEntities::HisHead();
    for (const Line& line : lines)
        Scenery::FindAllBefore(line.to, head, line.from, found);
    // A grid of 7 by 7 spots across the line of sight, around the head and around the cap. i % 7 -
    // 3 runs from -3 to 3, so the spots reach 0.15 to each side of the middle, and from each the
    // search goes 0.4 further away from the lens.
    constexpr int across = 7;
    constexpr float apart = 0.05f, behind = 0.4f;
    for (const Vec3 ball : skull) {
        const Quat view = Quat::Look(ball - lens);
        for (int i = 0; i < across * across; ++i) {
            const Vec3 side = Vec3(i % across - across / 2, i / across - across / 2, 0) * apart,
                       spot = ball + view * side;
            Scenery::FindAllBefore(spot + view * Vec3::Forward * behind, head, spot, found);
        }
    }
    // What has a GameEntity of its own is no part of the house and is dropped from the result.
    std::erase_if(found, [](const SceneObject* one) { return one->Get<GameEntity>(); });
    return found;
}

int ThroughHim::SpotsOfFaceHidden(const GameEntity& thing, const Motion& moved) const
{
    // The lens is carried back along with the spot, for it stays where it is while the thing
    // moves.
    return static_cast<int>(std::ranges::count_if(
        face, [&](Vec3 spot) { return Scenery::Crosses(thing, moved.Before(lens), moved.Before(spot)); }));
}

/// Where a thing may get to that is in him.
struct ThroughHim::Exit
{
    const ThroughHim& him;
    GameEntity& thing;
    const std::function<bool(Vec3 way)>& isInPicture;
    // The fields from here on depend on their order: radius and view are made from drawn, and the
    // two counts at the end call methods that read all three.
    Bounds drawn = DrawnBounds(thing);
    float radius = std::min({drawn.extents.x, drawn.extents.y, drawn.extents.z});
    Quat view = Quat::Look(drawn.center - him.lens);
    // How it is at rest, with an empty Motion. A way out may leave as much cut off or near the
    // face as there was before, but not more.
    ptrdiff_t usuallyCut = SidesCut({}), usuallyHidden = SpotsOfFaceNear({});

    /// Of its middle and four points around that, those beyond the edge of the picture.
    ptrdiff_t SidesCut(const Motion& motion) const
    {
        const float reach = drawn.extents.Length() * 0.6f;
        return std::ranges::count_if(around, [&](Vec3 side) {
            return !isInPicture(motion.After(drawn.center) + view * side * reach - him.lens);
        });
    }
    /// Of his face, those that it hides or as good as touches.
    ptrdiff_t SpotsOfFaceNear(const Motion& motion) const
    {
        constexpr float round = 0.8f;
        const Vec3 middle = motion.After(drawn.center);
        return std::ranges::count_if(him.face, [&](Vec3 spot) {
            // Measured along the sight line to each spot: how deep the thing's middle lies, and
            // how far beside the line. With a spot at distance 2 and a radius of 0.1, a middle at
            // depth 2.05 still counts if it is close to the line, one at 2.2 doesn't.
            const Vec3 way = (spot - him.lens).Normalized();
            const float depth = Dot(middle - him.lens, way);
            return depth < Distance(spot, him.lens) + radius &&
                Distance(middle, him.lens + way * depth) < drawn.extents.Length() * round;
        });
    }
    bool IsInAnythingElse(const Motion& motion) const
    {
        // Half the radius, so that merely brushing against a neighbour doesn't rule a motion out.
        constexpr float firm = 0.5f;
        return std::ranges::any_of(Physics::OverlapSphere(motion.After(drawn.center), radius * firm),
            [&](const Collider* other) { return OutOfPicture::IsLeftBeside(&thing, *other); });
    }
    bool IsClear(const Motion& motion) const
    {
        // The edge of the picture is judged against the state at rest, but his body, his face and
        // other things without allowance.
        return SidesCut(motion) <= usuallyCut && !him.Is(thing, motion) &&
            him.SpotsOfFaceHidden(thing, motion) == 0 && !IsInAnythingElse(motion);
    }
    bool IsFree(const Motion& motion) const
    {
        return SpotsOfFaceNear(motion) <= usuallyHidden && IsClear(motion);
    }
    bool IsFreeOnGround(const Motion& motion) const
    {
        return HasGroundBelow(thing, {motion.After(drawn.center), drawn.extents}) && IsFree(motion);
    }

    std::vector<Vec3> WaysOnGround() const
    {
        std::vector<Vec3> ways;
        // Twelve level ways, 30 degrees apart. With a level view, one at 60 degrees from straight
        // away has a dot product of 0.5 and a key of 0.1, one straight across 0.4, one straight
        // away 0.6 and one toward the lens 1.4, so it goes aside and a little back first.
        for (int angle = 0; angle < 360; angle += 30)
            ways.push_back(Quat::Euler(0, static_cast<float>(angle), 0) * Vec3::Forward);
        // What is before him hides him, and what is behind him is hidden.
        std::ranges::stable_sort(
            ways, {}, [&](Vec3 way) { return std::abs(Dot(way, view * Vec3::Forward) - 0.4f); });
        return ways;
    }
    /// Across the picture first.
    std::vector<Vec3> WaysInAir() const
    {
        std::vector<Vec3> ways;
        for (int angle = 0; angle < 360; angle += 30)
            ways.push_back(view * Quat::Euler(0, 0, static_cast<float>(angle)) * Vec3::Right);
        ways.push_back(view * Vec3::Forward);
        ways.push_back(view * Vec3::Back);
        return ways;
    }
    /// Its face stays toward the lens.
    Motion TurnAbout(Vec3 hand, float angle, float nearer, Vec3 aside = Vec3::Zero) const
    {
        // The hand is the pivot, so its own point moves only by the first part: with nearer 0 and
        // nothing aside the thing just turns within the hand.
        return {view * Vec3::Back * nearer + aside, hand, Quat::AngleAxis(angle, view * Vec3::Forward)};
    }
};

// The order of the loops is the order of preference, since the first motion that passes is
// returned: along the ground, through the air, turned about the hand, and last held before him.
std::optional<ThroughHim::Motion> ThroughHim::WayOut(
    GameEntity& thing, std::optional<Vec3> hand, const std::function<bool(Vec3 way)>& isInPicture) const
{
    const Exit exit{*this, thing, isInPicture};
    const bool stands = !hand && HasGroundBelow(thing, exit.drawn);
    // Distance is the outer loop, so each direction is tried at 0.05 before any is tried at 0.08.
    constexpr std::array steps{0.05f, 0.08f, 0.12f, 0.17f, 0.22f, 0.28f, 0.35f};
    if (stands)
        for (const float far : steps)
            for (const Vec3 way : exit.WaysOnGround())
                if (const Motion motion{way * far}; exit.IsFreeOnGround(motion))
                    return motion;
    constexpr size_t unnoticed = 5; // So far it may hover, but not sink in.
    constexpr float level = 0.05f;
    // A thing that stands or is held goes at most 0.22 this way; one that does neither may use all
    // steps up to 0.35.
    for (const float far : std::span(steps).first(stands || hand ? unnoticed : steps.size()))
        for (const Vec3 way : exit.WaysInAir())
            if (const Motion motion{way * far}; !(stands && way.y < -level) && exit.IsFree(motion))
                return motion;
    if (!hand)
        return std::nullopt;
    // Small turns come first, to either side in turn, and each is tried at three distances before
    // the next angle.
    for (const float angle : {20, -20, 40, -40, 60, -60, 80, -80, 110, -110})
        for (const float nearer : {0.0f, 0.1f, 0.2f})
            if (const Motion motion = exit.TurnAbout(*hand, angle, nearer); exit.IsFree(motion))
                return motion;
    // Before him, it still seems to be in it.
    const Vec3 offFace =
        ProjectOnPlane(exit.drawn.center - face.front(), exit.view * Vec3::Forward).Normalized();
    // Here the distance is the outer loop, to keep it as near to him as possible. IsClear is
    // enough: so close before him it may come near the face in the picture, as long as it hides no
    // spot of it.
    for (const float nearer : {0.28f, 0.35f, 0.42f, 0.5f})
        for (const float angle : {0, 30, -30, 60, -60, 90, -90, 120, -120, 150, -150, 180})
            for (const float aside : {0.0f, 0.15f})
                if (const Motion motion = exit.TurnAbout(*hand, angle, nearer, offFace * aside);
                    exit.IsClear(motion))
                    return motion;
    return std::nullopt;
}

}
