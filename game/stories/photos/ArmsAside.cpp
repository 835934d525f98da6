/*
 * Bends a player's limbs for a picture so that they don't cover faces or go through his body.
 * Limbs, trunk and head are taken as balls, LeastBend() tries turns of single joints against a
 * score, and Apply() carries out the best. Whatever is moved goes through MoveTo(), which first
 * notes the old place in usual. Ease() reads those notes to blend the change in over time, and
 * PutBack() undoes them and empties the list, so Ease() has to come between the moving and
 * PutBack().
 */
#include "game/stories/photos/ArmsAside.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Camera.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/camera/sight/Scenery.h"
#include "game/entities/GameEntity.h"
#include "game/entities/looks/AsDrawn.h"
#include "game/entities/looks/GameEntityHashtagStatesAnimator.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/body/PlayerBodyPartRig.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/player/hands/PlayerObjectsPicker.h"

namespace game {

namespace {

/// What an arm fills: a few of these, one after the other.
struct Ball
{
    Vec3 middle;
    float radius;

    bool IsBefore(Vec3 spot, Vec3 lens) const
    {
        // The ball's middle is measured against the line from the lens to the spot. With a spot 2
        // away and a ball of radius 0.09 at depth 1, it is before the spot if it lies 0.05 beside
        // the line, but not at 0.1.
        const Vec3 way = (spot - lens).Normalized();
        const float depth = Dot(middle - lens, way);
        return depth < Distance(spot, lens) && Distance(middle, lens + way * depth) < radius;
    }
    /// Also what is in it.
    bool Hides(Vec3 spot, Vec3 lens) const { return IsBefore(spot, lens) || Distance(spot, middle) < radius; }
};

/// All over the face of a thing, or all over a small one that has none.
std::vector<Vec3> SpotsOf(GameEntity& thing, Vec3 lens)
{
    std::vector<Vec3> spots = Scenery::SpotsOfFace(thing, lens);
    constexpr float small = 0.6f, around = 1.8f;
    const Bounds box = thing.GetCachedBoundsSafely();
    if (const Ref<KnownByFront> front = thing.Get<KnownByFront>()) { // A finger beside it is too near.
        const Vec3 middle = front->Face(front->TurnFor(lens)).center;
        // Spreads the spots outward from the middle of the face: one that was 0.1 from it is then
        // 0.18 away, so an arm close beside the face counts as well.
        for (Vec3& spot : spots)
            spot = middle + (spot - middle) * around;
    }
    // Nine spots on a square turned to the lens, for small things without a face. With extents of
    // length 0.4 they lie up to 0.14 to each side. A larger thing without a face gets no spots, so
    // nothing can be before it.
    if (spots.empty() && box.extents.Length() < small)
        for (const float side : {-0.35f, 0.0f, 0.35f})
            for (const float height : {-0.35f, 0.0f, 0.35f})
                spots.push_back(box.center +
                    Quat::Look(box.center - lens) * Vec3{side, height, 0} * box.extents.Length());
    return spots;
}

}

/// About a joint of his arm.
struct ArmsAside::Bend
{
    // Null means no bend: After() then gives points back unchanged, and Apply() does nothing.
    Transform* joint = nullptr;
    Quat turn;

    Vec3 After(Vec3 point) const
    {
        return joint ? joint->Position() + turn * (point - joint->Position()) : point;
    }
};

struct ArmsAside::Arm
{
    // Bones, not copies of their places, so Balls() and Palm() follow each bend that has been
    // applied. For a leg these are hip, knee and foot.
    Transform *shoulder, *elbow, *hand;
    const SceneObject* limb; ///< What he wears on his hand sits there.
    GameEntity* held;
    bool isLeg;
    Vec3 heldMiddle{}; ///< As it is drawn.
    Vec3 heldAhead{};  ///< It has come nearer by so much, to be before his hand.

    /// What he holds goes along with that.
    Vec3 Palm() const { return hand->PointToWorld(Vec3::Up * 0.12f); }
    /// From his elbow on, and up to it last, with what he holds.
    std::vector<Ball> Balls(const Bend& bend = {}) const
    {
        constexpr float sleeve = 0.095f, palm = 0.09f, length = 0.2f;
        // The elbow is further up than the hand, so turning the hand must not move it. For the
        // other two joints After() does the right thing by itself, as a joint's own place is left
        // alone.
        const Vec3 bentElbow = bend.joint == hand ? elbow->Position() : bend.After(elbow->Position()),
                   wrist = bend.After(hand->Position()),
                   tip = bend.After(hand->PointToWorld(Vec3::Up * length));
        // The order is relied on elsewhere by number: 0 and 1 forearm, 2 wrist, 3 palm, 4 tip, 5
        // elbow, 6 and 7 upper arm. What he holds follows as 8, so balls.back() is the held thing
        // only if there is one.
        std::vector<Ball> balls{{Lerp(bentElbow, wrist, 0.33f), sleeve},
            {Lerp(bentElbow, wrist, 0.67f), sleeve}, {wrist, sleeve}, {Lerp(wrist, tip, 0.5f), palm},
            {tip, palm}, {bentElbow, sleeve}, {Lerp(shoulder->Position(), bentElbow, 0.5f), sleeve},
            {Lerp(shoulder->Position(), bentElbow, 0.2f), sleeve}};
        if (held) {
            const Bounds box = held->GetCachedBoundsSafely();
            constexpr float round = 0.65f;
            // It is shifted by as much as the palm is, without being turned, just as Apply() will
            // move it.
            balls.push_back({heldMiddle + bend.After(Palm()) - Palm(), box.extents.Length() * round});
        }
        return balls;
    }
    std::span<const Ball> Fist(std::span<const Ball> balls) const { return balls.subspan(2, 3); }
};

// Right hand, left hand, then with legs right foot, left foot. Untangle() counts on that order
// when it takes the trunk from the first and the hips from the last. The body is used untested, so
// callers have to make sure that there is one.
std::vector<ArmsAside::Arm> ArmsAside::ArmsOf(const Player& man, bool andLegs)
{
    std::vector<Arm> arms;
    const PlayerObjectsPicker* hands = man.ObjectsPicker();
    const PlayerBody& body = *man.Body();
    std::vector<const Rigidbody*> ends{body.handRightRigidbody.Get(), body.handLeftRigidbody.Get()};
    if (andLegs)
        ends.insert(ends.end(), {body.footRightRigidbody.Get(), body.footLeftRigidbody.Get()});
    for (const Rigidbody* limb : ends) {
        const Ref<PlayerBodyPartRig> rig = limb ? limb->Get<PlayerBodyPartRig>() : nullptr;
        Transform* hand = rig ? rig->RigBone() : nullptr;
        // A limb needs two bones above its end; one that lacks them is left out, so there may be
        // fewer entries than limbs.
        if (!hand || !hand->Parent() || !hand->Parent()->Parent())
            continue;
        const PlayerObjectPicker* picker =
            hands ? hands->FindPickerByHandGameEntity(GameEntity::GetFrom(limb)) : nullptr;
        arms.push_back({hand->Parent()->Parent(), hand->Parent(), hand, limb->object,
            picker ? picker->PickedGameEntity() : nullptr,
            limb == body.footRightRigidbody || limb == body.footLeftRigidbody});
        // Taken from what is drawn, since that may have been moved away from the solid body, and
        // noted here once. It doesn't follow a bend, so after Apply() the arms have to be fetched
        // afresh for it to be right.
        if (GameEntity* held = arms.back().held)
            arms.back().heldMiddle = DrawnBounds(*held).center;
    }
    return arms;
}

namespace {

/// What is drawn of a thing, apart from its solid body.
Transform* LookOf(GameEntity& thing)
{
    // Null if the thing has no such animator; then it isn't moved along with the hand.
    const auto animator = thing.GetBelow<GameEntityHashtagStatesAnimator>();
    return animator ? animator->transform : nullptr;
}

bool IsInPicture(const Camera& camera, Vec3 point)
{
    constexpr float halfWidth = 0.66f, margin = 0.2f; // Of its height. The lens sees more to the sides.
    const Vec3 at = camera.WorldToViewport(point);
    // Upright, 0.2 to 0.8 of the picture counts. To the sides 0.46 of the height is allowed from
    // the middle: at an aspect of 1.78, x = 0.7 gives 0.36 and is in, x = 0.8 gives 0.53 and is
    // out.
    return at.z > 0 && std::abs(at.x - 0.5f) * camera.Aspect() < halfWidth - margin &&
        std::abs(at.y - 0.5f) < 0.5f - margin;
}

bool IsInHead(const Ball& ball, const PlayerHeadYawToCamera::Face& face)
{
    constexpr float head = 0.2f, cap = 0.17f, firm = 0.75f;
    // Only three quarters of the ball count, so a light touch is let pass: a palm of radius 0.09
    // is in his head below 0.2675 from its middle.
    return Distance(ball.middle, face.bulk[0]) < head + ball.radius * firm ||
        Distance(ball.middle, face.bulk[1]) < cap + ball.radius * firm;
}

/// But for his shoulder, which stays where it is. With something in his hand, which would go along out of
/// sight, his upper arm may touch his jaw.
bool IsInHead(std::span<const Ball> arm, const PlayerHeadYawToCamera::Face& face, const GameEntity* held)
{
    // The ball nearest the shoulder is left out in either case; with something in his hand also
    // the one halfway up his upper arm.
    return std::ranges::any_of(
        arm.first(held ? 6 : 7), [&](const Ball& ball) { return IsInHead(ball, face); });
}

/// How many spots it is before.
float SpotsHiddenBy(std::span<const Ball> arm, std::span<const Vec3> spots, Vec3 lens)
{
    // A spot counts once, however many balls are before it.
    return static_cast<float>(std::ranges::count_if(spots, [&](Vec3 spot) {
        return std::ranges::any_of(arm, [&](const Ball& ball) { return ball.IsBefore(spot, lens); });
    }));
}

/// What stays where it is may be in something, such as an elbow at the wall that he hangs on.
bool HasRoom(std::span<const Ball> bent, std::span<const Ball> usual, const GameEntity* held)
{
    // Both lists have to come from the same limb, as they are compared ball by ball. Half the
    // radius is tested, so that merely brushing something doesn't rule a bend out.
    for (size_t i = 0; i < bent.size(); ++i)
        if (bent[i].middle != usual[i].middle &&
            std::ranges::any_of(Physics::OverlapSphere(bent[i].middle, bent[i].radius / 2),
                [held](const Collider* other) { return OutOfPicture::IsLeftBeside(held, *other); }))
            return false;
    return true;
}

/// His chest, belly and hips.
std::vector<Ball> TrunkAbove(const Transform* shoulder, float radius = 0.16f)
{
    std::vector<Ball> trunk;
    const Transform* bone = shoulder->Parent();
    // Up to three bones, fewer if the chain ends before. IsCreased() takes the first without
    // asking, so the shoulder bone needs a parent.
    for (int i = 0; i < 3 && bone; ++i, bone = bone->Parent())
        trunk.push_back({bone->PointToWorld(Vec3::Up * 0.1f), radius});
    return trunk;
}

constexpr float headRoom = 0.24f, capRoom = 0.2f;
constexpr size_t bareArm = 8; ///< So many balls of an arm, without what it holds.

/// All that a limb is to be drawn beside; a full hand only beside his head.
std::vector<Ball> RestOfHim(const ArmsAside::Arm& limb, std::span<const ArmsAside::Arm> limbs,
    const PlayerHeadYawToCamera::Face& face, const Transform& capTip)
{
    constexpr float trunk = 0.21f, crown = 0.15f, tail = 0.08f;
    std::vector<Ball> rest{{face.bulk[0], headRoom}, {face.bulk[1], capRoom}};
    if (limb.held) // It would go along, into what lies there.
        return rest;
    std::ranges::copy(TrunkAbove(limbs.front().shoulder, trunk), std::back_inserter(rest));
    // The parent of the last limb's upper bone, which is his hips if the legs were fetched too.
    rest.push_back({limbs.back().shoulder->Parent()->Position(), trunk});
    rest.push_back({Lerp(face.bulk[1], capTip.Position(), 0.5f), crown});
    for (const float part : {0.0f, 0.1f, 0.2f, 0.3f})
        rest.push_back({capTip.PointToWorld(Vec3::Up * part), tail});
    for (const ArmsAside::Arm& other : limbs)
        if (other.hand != limb.hand) {
            const std::vector<Ball> balls = other.Balls();
            // Cut off after the bare arm, so what the other hand holds doesn't count as part of
            // him.
            rest.insert(rest.end(), balls.begin(), balls.begin() + bareArm);
        }
    return rest;
}

float DepthIn(const Ball& part, std::span<const Ball> rest)
{
    constexpr float firm = 0.8f;
    float deepest = 0;
    // The deepest ball decides, not the sum. Radii of 0.09 and 0.21 give 0.3 * 0.8 = 0.24; at a
    // distance of 0.2 that is 0.04 deep, and from 0.24 on it is 0.
    for (const Ball& other : rest)
        deepest =
            std::max(deepest, (part.radius + other.radius) * firm - Distance(part.middle, other.middle));
    return deepest;
}

constexpr float perMetre = 40; ///< Speaks against a limb that is in something.

/// How deep it goes into that, all added up; but for its shoulder, which stays where it is.
float Tangle(std::span<const Ball> limb, std::span<const Ball> rest)
{
    constexpr size_t moving = 6;
    constexpr float unnoticed = 0.03f;
    float sum = 0;
    for (const Ball& part : limb.first(moving))
        sum += DepthIn(part, rest);
    // The first 0.03 are forgiven: 0.04 in all comes to 0.4, 0.08 to 2. The result can be exactly
    // 0, which is how Untangle() knows that a limb is free.
    return std::max(sum - unnoticed, 0.0f) * perMetre;
}

/// How many of its parts go through how many of these.
float PartsIn(std::span<GameEntity* const> things, const ArmsAside::Arm& limb, std::span<const Ball> balls)
{
    // Shoulder, elbow, wrist and tip make three stretches, so one thing adds 3 at most. The
    // shoulder is read from the bone because no bend moves it.
    const std::array joints{
        limb.shoulder->Position(), balls[5].middle, balls[2].middle, balls[4].middle}; // Down to its tip.
    float sum = 0;
    for (const GameEntity* thing : things)
        for (size_t i = 1; i < joints.size(); ++i)
            sum += thing != limb.held && Scenery::Crosses(*thing, joints[i - 1], joints[i]);
    return sum;
}

/// So sharply bent that his sleeve would break; on his knees he may sit.
bool IsCreased(const ArmsAside::Arm& limb, std::span<const Ball> balls)
{
    constexpr float sharp = 70;
    const Vec3 wrist = balls[2].middle, elbow = balls[5].middle, shoulder = limb.shoulder->Position(),
               chest = TrunkAbove(limb.shoulder).front().middle;
    // A straight arm has 180 degrees at the elbow. Below 70 there, or between upper arm and chest,
    // it counts as creased.
    return !limb.isLeg &&
        (Angle(wrist - elbow, shoulder - elbow) < sharp || Angle(elbow - shoulder, chest - shoulder) < sharp);
}

/// Of one joint, after which the least speaks against a limb; into nothing else. A bend has to be worth it.
template<class Against>
ArmsAside::Bend LeastBend(const ArmsAside::Arm& limb, const Against& against)
{
    // A turn of 40 degrees costs 0.4 at the hand or elbow and 0.6 at the shoulder, so it has to
    // take away more than that. Creases aren't forbidden, they just cost 2 more.
    constexpr float perDegree = 0.01f, wholeLimb = 0.2f, creased = 2;
    const std::vector<Ball> now = limb.Balls();
    // Begins with the limb as it is. If nothing speaks against it this is 0, no effort is below
    // that, and the empty bend is returned.
    float least = against(now);
    ArmsAside::Bend best;
    // Three joints, eight angles and eight directions make 192 bends to try at most.
    for (Transform* joint : {limb.hand, limb.elbow, limb.shoulder})
        for (int angle = 20; angle <= 160; angle += 20)
            for (int side = 0; side < 360; side += 45) {
                const float effort =
                    static_cast<float>(angle) * perDegree + (joint == limb.shoulder ? wholeLimb : 0);
                // A bend that costs this much by itself can't win, as against() adds nothing below
                // 0 in any of its uses. That spares working out the balls.
                if (effort >= least)
                    continue;
                const Vec3 end = joint == limb.hand ? limb.Palm()
                    : joint == limb.elbow           ? limb.hand->Position()
                                                    : limb.elbow->Position();
                // The axis is square to the bone, and side rolls it around the bone. Sides 0 and
                // 180 are opposite axes, so each plane is tried both ways.
                const Vec3 axis = Quat::Look(end - joint->Position()) *
                    Quat::Euler(0, 0, static_cast<float>(side)) * Vec3::Right;
                const ArmsAside::Bend bend{joint, Quat::AngleAxis(static_cast<float>(angle), axis)};
                const std::vector<Ball> balls = limb.Balls(bend);
                const float all = effort + against(balls) + (IsCreased(limb, balls) ? creased : 0);
                // The physics are asked last, and only for a bend that would otherwise be the best
                // so far.
                if (all < least && HasRoom(balls, now, limb.held)) {
                    least = all;
                    best = bend;
                }
            }
    return best;
}

/// What speaks against an arm where it is, or would be.
class Objections
{
    using Arm = ArmsAside::Arm;
    using Bend = ArmsAside::Bend;

public:
    // The player needs a PlayerHeadYawToCamera, which isn't tested here; Move() turns back before
    // this if there is none.
    Objections(const Player& man, const Camera& camera, const std::vector<Ref<GameEntity>>& subjects)
        : camera(camera),
          lens(camera.transform->Position()),
          face(man.GetBelow<PlayerHeadYawToCamera>()->FaceToward(lens))
    {
        shown.push_back(man.Entities().Head());
        std::ranges::copy_if(subjects, std::back_inserter(shown), [](const GameEntity* one) { return one; });
    }

    /// The least bend that takes it off all faces, or off most of them, and out of his other sleeve.
    Bend BestBend(const Arm& arm, std::span<const Arm> both)
    {
        // Set anew for each arm, together with isStump. Against() and IsHeldAway() read them, so
        // BestBend() has to be called for an arm before IsHeldAway() is asked about it.
        body = TrunkAbove(arm.shoulder);
        for (const Arm& other : both)
            if (other.hand != arm.hand) {
                const std::vector<Ball> balls = other.Balls();
                body.insert(body.end(), balls.begin(), balls.begin() + bare);
            }
        std::vector<Vec3> spots;
        for (GameEntity* whose : shown)
            if (whose != arm.held) // That goes along.
                std::ranges::copy(SpotsOf(*whose, lens), std::back_inserter(spots));
        constexpr float half = 2.5f;
        // Three or more of the five forearm balls are hidden. Only then does Against() count
        // folding, so an arm that looks right isn't bent for its sake.
        isStump = Folded(arm.Balls()) > half;
        return LeastBend(arm, [&](std::span<const Ball> balls) { return Against(arm, balls, spots); });
    }
    /// How far what he holds has to come nearer for his hand to be behind its face.
    float WayBeforeHand(const Arm& arm) const
    {
        // With a spot of the thing 2 from the lens and a part of his fist with radius 0.09 before
        // it at 1.9, it has to come 0.1 + 0.09 = 0.19 nearer. The greatest need of all spots
        // counts, and 0 means that nothing is before it. Something has to be held.
        const std::vector<Ball> balls = arm.Balls();
        float way = 0;
        for (const Vec3 spot : SpotsOf(*arm.held, lens))
            for (const Ball& part : arm.Fist(balls))
                if (part.IsBefore(spot, lens))
                    way = std::max(way, Distance(spot, lens) - Distance(part.middle, lens) + part.radius);
        return way;
    }
    /// Out of the picture, before his cap, or behind him or his arm: and without his hand it would hang
    /// in mid-air.
    bool IsHeldAway(const Arm& arm, std::span<const Ball> balls) const
    {
        if (!arm.held)
            return false;
        // The last ball is the held thing only because an empty hand has already been ruled out.
        const Vec3 held = balls.back().middle, palm = balls[3].middle;
        return !IsInPicture(camera, held) || balls.back().IsBefore(face.bulk[1], lens) ||
            face.Hides(held, lens) || face.Hides(palm, lens) || IsBehind(held, balls.first(bare)) ||
            IsBehind(held, body) || IsBehind(palm, body);
    }

private:
    static constexpr size_t bare = 7; ///< So many balls of an arm.

    /// As many spots of faces as are behind it, or worse.
    float Against(const Arm& arm, std::span<const Ball> balls, std::span<const Vec3> spots) const
    {
        // Measured in hidden spots: an arm before two spots and also in his head comes to 2 + 4 =
        // 6. Covering any of his own features weighs most, as much as six spots.
        constexpr float worse = 4, gone = 5, faceless = 6, touching = 1.5f;
        return SpotsHiddenBy(balls, spots, lens) +
            (SpotsHiddenBy(balls, face.features, lens) > 0 ? faceless : 0) +
            (IsInHead(balls, face, arm.held) ? worse : 0) + (IsHeldAway(arm, balls) ? gone : 0) +
            (IsInHimself(balls) ? worse : 0) + (isStump ? Folded(balls) : 0) +
            (arm.held && IsInHead(balls.back(), face) ? touching : 0);
    }
    /// How much of his forearm is hidden behind himself, though his elbow isn't.
    float Folded(std::span<const Ball> balls) const
    {
        const std::span<const Ball> forearm = balls.first(5), upperArm = balls.subspan(5, 3);
        const auto hidden = std::ranges::count_if(forearm,
            [&](const Ball& part) { return IsBehind(part.middle, upperArm) || IsBehind(part.middle, body); });
        // If the elbow is hidden too, the whole arm is out of sight and doesn't look cut off, so
        // nothing is counted.
        return IsBehind(upperArm.front().middle, body) ? 0 : static_cast<float>(hidden);
    }
    bool IsBehind(Vec3 spot, std::span<const Ball> parts) const
    {
        return std::ranges::any_of(parts, [&](const Ball& part) { return part.IsBefore(spot, lens); });
    }

    /// His thumb would come out of his other sleeve, or his hand be sunk into his belly.
    bool IsInHimself(std::span<const Ball> balls) const
    {
        constexpr float deep = 0.6f;
        // Wrist, palm and tip only. A wrist of 0.095 and a trunk ball of 0.16 may come as near as
        // 0.153 before it counts.
        return std::ranges::any_of(balls.subspan(2, 3), [&](const Ball& part) {
            return std::ranges::any_of(body, [&](const Ball& other) {
                return Distance(part.middle, other.middle) < (part.radius + other.radius) * deep;
            });
        });
    }

    const Camera& camera;
    // Has to stand before face: members are initialised in the order they are declared, and face
    // is worked out from lens.
    Vec3 lens;
    PlayerHeadYawToCamera::Face face;
    std::vector<GameEntity*> shown; ///< What his arms are to leave free.
    std::vector<Ball> body;         ///< His trunk and his other arm.
    bool isStump = false;           ///< The arm seems to end at its elbow.
};

}

// Gives back those held subjects that even the best bend leaves without a hand to be seen at. They
// are only reported, and nothing is done about them here.
std::vector<GameEntity*> ArmsAside::Move(const Player& man, const Camera& camera,
    const std::vector<Ref<GameEntity>>& subjects, const std::vector<Ref<GameEntity>>& laidDown)
{
    std::vector<GameEntity*> hanging;
    if (!man.Body() || !man.Entities().Head() || !man.GetBelow<PlayerHeadYawToCamera>())
        return hanging;
    Objections objections(man, camera, subjects);
    std::vector<Arm> both = ArmsOf(man);
    // What has been laid down counts as let go, so the arm is bent as an empty one and the thing
    // stays where it is.
    for (Arm& arm : both)
        if (std::ranges::count(laidDown, arm.held, &Ref<GameEntity>::Get))
            arm.held = nullptr;
    // One after the other: the second arm is weighed against the first as it has just been bent.
    for (Arm& arm : both) {
        Transform* look = arm.held ? LookOf(*arm.held) : nullptr;
        if (look) {
            constexpr float farthest = 0.5f;
            const Vec3 way = (camera.transform->Position() - look->Position()).Normalized();
            // Toward the lens, by half a metre at most. heldMiddle has to go along, as it was
            // noted before and Balls() builds on it.
            arm.heldAhead = way * std::min(objections.WayBeforeHand(arm), farthest);
            if (arm.heldAhead != Vec3::Zero)
                MoveTo(*look, look->Position() + arm.heldAhead, look->Rotation());
            arm.heldMiddle += arm.heldAhead;
        }
        const Bend bend = objections.BestBend(arm, both);
        // Asked before Apply(), which turns the bones themselves; afterwards Balls(bend) would
        // bend the arm a second time.
        if (objections.IsHeldAway(arm, arm.Balls(bend)) &&
            std::ranges::count(subjects, arm.held, &Ref<GameEntity>::Get) > 0)
            hanging.push_back(arm.held);
        Apply(bend, arm);
    }
    // These three fetch the limbs anew and so see the arms as bent above. Loose hands come last,
    // because whether a sleeve is seen depends on the final pose.
    Untangle(man, camera.transform->Position());
    ShowSoles(man, camera.transform->Position());
    HideLooseHands(man, camera.transform->Position());
    return hanging;
}

std::optional<Vec3> ArmsAside::PalmOn(const Player& man, const GameEntity& thing)
{
    constexpr float length = 0.1f;
    const Transform* hand = HandOn(man, thing);
    // A little way up from the hand's bone; nothing if neither hand holds the thing.
    return hand ? std::optional(hand->PointToWorld(Vec3::Up * length)) : std::nullopt;
}

Transform* ArmsAside::HandOn(const Player& man, const GameEntity& thing)
{
    if (man.Body())
        for (const Arm& arm : ArmsOf(man))
            if (arm.held == &thing)
                return arm.hand;
    return nullptr;
}

void ArmsAside::Untangle(const Player& man, Vec3 lens, std::span<GameEntity* const> things)
{
    const Ref<PlayerHeadYawToCamera> gaze = man.GetBelow<PlayerHeadYawToCamera>();
    if (!gaze || !man.Body())
        return;
    constexpr int most = 3; // Of its joints.
    constexpr float touching = 1.5f, worse = 3, stuck = 4;
    const PlayerHeadYawToCamera::Face face = gaze->FaceToward(lens);
    const size_t count = ArmsOf(man, true).size();
    for (size_t i = 0; i < count; ++i)
        for (int bends = 0; bends < most; ++bends) {
            // Fetched again for each bend, because the one before has moved the bones and what is
            // held. The index stays good, since a bend doesn't change which limbs are found.
            const std::vector<Arm> limbs = ArmsOf(man, true);
            const Arm& limb = limbs[i];
            const std::vector<Ball> rest = RestOfHim(limb, limbs, face, *gaze->capTip);
            const auto against = [&](std::span<const Ball> balls) {
                return Tangle(balls, rest) + SpotsHiddenBy(balls, face.skin, lens) +
                    PartsIn(things, limb, balls) * stuck;
            };
            // Free already, so on to the next limb. Otherwise up to three bends are made one upon
            // the other, each starting from the last.
            if (against(limb.Balls()) == 0)
                break;
            const std::vector<Ball> trunk = TrunkAbove(limbs.front().shoulder);
            const auto inWay = [&](const Ball& held) {
                return DepthIn(held, trunk) * perMetre + SpotsHiddenBy({&held, 1}, face.skin, lens) * worse;
            };
            // What the held thing was already in or before isn't held against a bend; only what
            // the bend makes worse is.
            const float usual = limb.held ? inWay(limb.Balls().back()) : 0;
            const Bend bend = LeastBend(limb, [&](std::span<const Ball> balls) {
                return against(balls) +
                    (limb.held ? (IsInHead(balls.back(), face) ? touching : 0) +
                                std::max(inWay(balls.back()) - usual, 0.0f)
                               : 0);
            });
            // No bend was worth its effort, and trying again from the same pose would find none
            // either.
            if (!bend.joint)
                break;
            Apply(bend, limb);
        }
}

void ArmsAside::ShowSoles(const Player& man, Vec3 lens)
{
    constexpr float near = 0.4f, edge = 60, clear = 40; // From how the sole would be seen best.
    if (!man.Body())
        return;
    for (const Arm& leg : ArmsOf(man, true)) {
        const Vec3 hips = leg.shoulder->Parent()->Position(), foot = leg.Palm(),
                   ahead = (foot - lens).Normalized(), sole = leg.hand->Forward();
        // Turned to whichever side of the sole is nearer, so that aslant lies between 0 and 90
        // degrees: 0 is seen flat, 90 from its edge.
        const Vec3 facing = Dot(sole, ahead) < 0 ? -ahead : ahead;
        const float aslant = Angle(sole, facing);
        // Left alone are arms, soles that can be made out, feet further from the lens than the
        // hips, and feet well to the side of them. What remains are legs that are stretched toward
        // the lens.
        if (!leg.isLeg || aslant < edge || Distance(foot, lens) > Distance(hips, lens) ||
            ProjectOnPlane(foot - hips, ahead).Length() > near)
            continue;
        const std::vector<Ball> usual = leg.Balls();
        // At 75 degrees aslant it tries 35, which leaves 40, or else -65, which brings the other
        // side to 40. The first that doesn't lift the foot and has room is taken; if neither fits,
        // the foot stays.
        for (const float angle : {aslant - clear, aslant + clear - 180}) // Or its other side.
            if (const Bend bend{leg.hand, Quat::AngleAxis(angle, Cross(sole, facing).Normalized())};
                bend.After(foot).y <= foot.y && HasRoom(leg.Balls(bend), usual, nullptr))
            {
                Apply(bend, leg);
                break;
            }
    }
}

float ArmsAside::AgainstHead(const Player& man, const PlayerHeadYawToCamera::Face& face, Vec3 lens)
{
    const std::array head{Ball{face.bulk[0], headRoom}, Ball{face.bulk[1], capRoom}};
    // Stays 0 if no limb is in his head or before his skin, so poses of the head can be compared
    // by it. Legs count as much as arms.
    float sum = 0;
    for (const Arm& limb : ArmsOf(man, true)) {
        const std::vector<Ball> balls = limb.Balls();
        sum += Tangle(balls, head) + SpotsHiddenBy(balls, face.skin, lens);
    }
    return sum;
}

void ArmsAside::Apply(const Bend& bend, const Arm& arm)
{
    if (!bend.joint)
        return;
    // The palm is read before the joint is turned. Afterwards it would already be at its new
    // place, and After() would turn it once more.
    const Vec3 palm = arm.Palm();
    if (Transform* look = arm.held ? LookOf(*arm.held) : nullptr)
        MoveTo(*look, look->Position() + bend.After(palm) - palm, look->Rotation());
    // These hang on the limb's own object and not on the bone, so each is turned about the joint
    // by hand.
    for (int i = 0; i < arm.limb->ChildCount(); ++i) {
        Transform& worn = *arm.limb->Child(i)->transform;
        MoveTo(worn, bend.After(worn.Position()), bend.turn * worn.Rotation());
    }
    // Last, with its place kept; the bones below it come along as its children.
    MoveTo(*bend.joint, bend.joint->Position(), bend.turn * bend.joint->Rotation());
}

/// Of what is drawn of it.
static Vec3 NearestOn(GameEntity& thing, const Transform& look, Vec3 point)
{
    constexpr float reach = 0.4f;
    // What is drawn may have been moved off the solid body. So the point is carried over to the
    // body, the nearest one is found there, and the result is carried back.
    const Vec3 solid = thing.transform->PointToWorld(look.PointToLocal(point));
    const Vec3 onBody =
        look.PointToWorld(thing.transform->PointToLocal(thing.PhysicsInfo().ClosestPoint(solid)));
    std::vector<Vec3> ways{onBody - point, DrawnBounds(thing).center - point};
    // Directions made of -1, 0 and 1 on each axis, in case the first two ways miss: i = 5 gives
    // (1, 0, -1).
    for (int i = 0; i < 27; ++i)
        ways.emplace_back(i % 3 - 1, i / 3 % 3 - 1, i / 9 - 1);
    std::optional<Vec3> nearest;
    for (const Vec3 way : ways)
        if (const auto met = Scenery::SurfaceOf(thing, point, point + way.Normalized() * reach);
            met && !(nearest && Distance(*nearest, point) <= Distance(*met, point)))
            nearest = met;
    // If no ray meets the drawn surface within 0.4, the nearest point of the body has to do.
    return nearest.value_or(onBody);
}

Vec3 ArmsAside::TurnPalmTo(const Player& man, GameEntity& held)
{
    constexpr float palm = 0.11f, thickness = 0.045f, least = 0.015f;
    Transform *hand = HandOn(man, held), *look = LookOf(held);
    if (!hand || !look)
        return {};
    // The hand needs a child: the direction in which that one points is taken for the side that is
    // to face the thing.
    const Vec3 middle = hand->PointToWorld(Vec3::Up * palm), way = NearestOn(held, *look, middle) - middle,
               fingers = hand->object->Child(0)->transform->Up(), axis = hand->Up();
    // The hand turns about its own length only. If the nearest point lies almost along that axis,
    // hardly any of the way is left across it, and its angle would mean nothing.
    if (const Vec3 side = ProjectOnPlane(way, axis); side.Length() > least) // At their tips, any will do.
        MoveTo(*hand, hand->Position(),
            Quat::AngleAxis(SignedAngle(ProjectOnPlane(fingers, axis), side, axis), axis) * hand->Rotation());
    // How far the thing itself should move to touch the palm, left to the caller to do. At 0.1
    // away this is 0.055 back toward the palm; nearer than 0.045 it is zero.
    return way.Normalized() * std::min(thickness - way.Length(), 0.0f);
}

void ArmsAside::HideLooseHands(const Player& man, Vec3 lens)
{
    const Ref<PlayerHeadYawToCamera> gaze = man.GetBelow<PlayerHeadYawToCamera>();
    if (!gaze || !man.Body())
        return;
    constexpr int upperArm = 5; // Of the balls of an arm.
    constexpr float head = 0.18f, shoulder = 0.12f, cuff = 0.08f, aboveWrist = 0.04f;
    const PlayerHeadYawToCamera::Face face = gaze->FaceToward(lens);
    for (const Arm& arm : ArmsOf(man)) {
        if (arm.held)
            continue;
        std::vector<Ball> himself = TrunkAbove(arm.shoulder);
        for (const Vec3 middle : {face.bulk[0], face.bulk[1]}) // Above that his cap may lie flat.
            himself.push_back({middle, head});
        const Vec3 middle = arm.Palm();
        for (const Arm& limb : ArmsOf(man, true)) {
            // Only those balls of a limb are kept in which the palm itself lies. Of the hand's own
            // arm just the upper part is asked, or the hand would always be found in itself.
            std::vector<Ball> balls = limb.Balls();
            balls.resize(bareArm);
            balls.push_back({limb.shoulder->Position(), shoulder});
            // His hand may be behind a limb, but not go through it.
            std::ranges::copy_if(std::span(balls).subspan(limb.hand == arm.hand ? upperArm : 0),
                std::back_inserter(himself),
                [&](const Ball& ball) { return Distance(ball.middle, middle) < ball.radius; });
        }
        // Where the sleeve ends, a little below the hand's bone.
        const Vec3 end = arm.hand->PointToWorld(Vec3::Down * aboveWrist);
        const Quat view = Quat::Look(end - lens);
        // Five points around the cuff, as seen from the lens. One that nothing of him hides is
        // enough to keep the hand; only if all five are covered would it seem to come out of
        // nowhere.
        const bool isSleeveSeen = std::ranges::any_of(
            std::array{Vec3::Back, Vec3::Left, Vec3::Right, Vec3::Up, Vec3::Down}, [&](Vec3 side) {
                return std::ranges::none_of(
                    himself, [&](const Ball& ball) { return ball.Hides(end + view * side * cuff, lens); });
            });
        if (isSleeveSeen)
            continue;
        Shrink(*arm.hand);
        for (int i = 0; i < arm.limb->ChildCount(); ++i)
            Shrink(*arm.limb->Child(i)->transform);
    }
}

void ArmsAside::Shrink(Transform& part)
{
    constexpr float least = 0.01f;
    // Moves nothing: it is there to note the scale in usual before it changes, so that PutBack()
    // can bring it back.
    MoveTo(part, part.Position(), part.Rotation());
    part.LocalScale(part.LocalScale() * least);
}

void ArmsAside::MoveTo(Transform& part, Vec3 position, Quat rotation)
{
    // Noted before the change, in local terms. A part moved twice is noted twice, and its first
    // entry is the one with its true place.
    usual.push_back({&part, part.LocalPosition(), part.LocalRotation(), part.LocalScale()});
    part.PositionAndRotation(position, rotation);
}

void ArmsAside::Ease(float share)
{
    constexpr float sluggish = 0.12f; // In seconds.
    // The share of the way made in this frame, whatever its length: 0.12 seconds make 63 percent,
    // a frame of a sixtieth about 13.
    const float step = 1 - std::exp(-Time::Delta() / sluggish);
    // Parts moved last time are noted again where they are now. If nothing else has moved them,
    // their aim is no change at all, and they drift back instead of jumping.
    for (const Place& last : drawn) // What has been moved goes back as softly.
        if (last.part)
            MoveTo(*last.part, last.part->Position(), last.part->Rotation());
    std::vector<Place> next;
    for (const Place& from : usual) {
        // The first entry of a part has its place from before all moves; later ones would hold one
        // in between.
        if (!from.part || std::ranges::count(next, from.part, &Place::part))
            continue;
        Transform& part = *from.part;
        const auto last = std::ranges::find(drawn, from.part, &Place::part);
        // In drawn these are differences from the usual place, not places. A part that is new
        // begins at no difference.
        const Place was = last == drawn.end() ? Place{} : *last;
        const Place& now =
            next.emplace_back(from.part, Lerp(was.position, part.LocalPosition() - from.position, step),
                Slerp(was.rotation, from.rotation.Inverse() * part.LocalRotation(), step),
                Lerp(was.scale, part.LocalScale() - from.scale, step));
        // Only what is shown is scaled by share, and what is remembered is not: at 0 the part is
        // at its usual place, at 1 it shows the whole eased change.
        part.LocalPositionAndRotation(
            from.position + now.position * share, from.rotation * Slerp(Quat::Identity, now.rotation, share));
        part.LocalScale(from.scale + now.scale * share);
    }
    drawn = std::move(next);
}

void ArmsAside::PutBack()
{
    // From the last to the first, so that a part moved more than once ends at its earliest place.
    // A part that is gone by now is skipped, and the list is empty afterwards.
    for (; !usual.empty(); usual.pop_back())
        if (const Place& place = usual.back(); place.part) {
            place.part->LocalPositionAndRotation(place.position, place.rotation);
            place.part->LocalScale(place.scale);
        }
}

}
