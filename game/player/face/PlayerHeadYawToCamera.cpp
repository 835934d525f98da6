/*
 * Turns the head bone in two ways. After each frame it follows the main camera smoothly about the
 * up axis; for a picture, LookInto turns and moves it at once, and LookAway puts back the pose
 * that the first LookInto saved. The picture's turn comes from TurnToward, limited by WithinNeck,
 * and its place from PlaceOf, which starts at OnNeck and keeps clear of colliders. Once the head
 * is set, the neck, the worn things and the cap's tip are fitted to it, in that order. FaceToward
 * reckons the same pose without moving anything.
 */
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Camera.h"
#include "game/player/Player.h"

namespace game {

void PlayerHeadYawToCamera::OnStart()
{
    player = GetAbove<Player>();
    // The pose at this moment counts as straight, and bends are measured from it. Without a parent
    // for the neck nothing could be measured, so the neck is dropped and the methods that use it
    // do without.
    if (headBone && neck && neck->Parent()) {
        straightNeck = neck->LocalRotation();
        straightHead = neck->Rotation().Inverse() * headBone->Rotation();
    } else {
        neck = nullptr;
    }
    scaleByPlayerState = strengthScaler.AddNumber("by Player State (Dead, Fainted)", 1);
}

void PlayerHeadYawToCamera::OnAfterFrame()
{
    if (player)
        scaleByPlayerState->value = player->IsDead() || player->IsFainted() ? 0 : 1;
    const Camera* camera = Camera::Main();
    if (!headBone || !headBone->Parent() || !camera)
        return;
    const Vec3 up = upAxis.AxisVector();
    const Vec3 toCamera =
        headBone->Parent()->DirectionToLocal(camera->transform->Position() - headBone->Position());
    // Flattened onto the plane across the up axis, so the camera's height doesn't matter.
    const float yaw = SignedAngle(faceAxis.AxisVector(), ProjectOnPlane(toCamera, up).Normalized(), up);
    // Clamped first, then scaled: a camera 120 degrees aside gives 90 with the default range, and
    // 45 at a strength of 0.5. Dead or fainted, his target is 0, so the head eases back instead of
    // jumping.
    smoothYawAngle.FollowToTargetValue(strengthScaler.Value() * Clamp(yaw, -yawAngleRange, yawAngleRange));
    headBone->LocalRotation(Quat::AngleAxis(smoothYawAngle.Value(), up));
    TurnWhatHeWears();
    if (capTip)
        KeepCapOffFace(camera->transform->Position());
}

std::array<Vec3, PlayerHeadYawToCamera::features.size()> PlayerHeadYawToCamera::FeaturesNow() const
{
    std::array<Vec3, features.size()> places;
    std::ranges::transform(
        features, places.begin(), [this](Vec3 feature) { return headBone->PointToWorld(feature); });
    return places;
}

/// While he is played it swings aside like the cloth that it is.
void PlayerHeadYawToCamera::KeepCapOffFace(Vec3 lens)
{
    constexpr float sluggish = 0.25f, profile = 110;
    const Quat head = headBone->Rotation();
    // Seen from further round than this, no feature needs to be kept clear, and the cap swings
    // back to where it hangs.
    const bool isFaceSeen = Angle(head * faceAxis.AxisVector(), lens - headBone->Position()) < profile;
    const std::array places = FeaturesNow();
    const std::span<const Vec3> face(places.data(), isFaceSeen ? places.size() : 0);
    // Kept in the head's own axes, so that a swing half done goes along when the head turns.
    const Quat aside = face.empty() ? Quat::Identity : head.Inverse() * CapAside(lens, face) * head;
    // Independent of the frame rate: after 0.25 s about 63 percent of the way is done.
    capAside = Slerp(capAside, aside, 1 - std::exp(-Time::Delta() / sluggish));
    capTip->Rotation(head * capAside * head.Inverse() * capTip->Rotation());
}

Vec3 PlayerHeadYawToCamera::UsualPlace() const
{
    // During a picture the bone itself has been moved, so the saved place has to stand in for it.
    return headBone->Parent()->PointToWorld(usualTurn ? usualPlace : headBone->LocalPosition());
}

/// Half as far as his head, turned half as far too, and his collar with it.
void PlayerHeadYawToCamera::BendNeck() const
{
    if (!neck)
        return;
    Transform& skull = *headBone->Parent();
    // The head's parent moves with the neck, so its place and turn are kept here and put back at
    // the end; otherwise the bend would carry off the head it was measured from.
    const Vec3 place = skull.Position();
    const Quat turn = skull.Rotation(), straight = neck->Parent()->Rotation() * straightNeck;
    // The tilt and what is left of the turn are halved separately: a head tipped by 40 degrees and
    // turned by 60 gives the neck 20 and 30.
    const Quat bend = Quat::FromTo(straight * Vec3::Up, headBone->Up());
    const Quat twist = (bend * straight).Inverse() * headBone->Rotation() * straightHead.Inverse();
    neck->Rotation(Slerp(Quat::Identity, bend, 0.5f) * straight * Slerp(Quat::Identity, twist, 0.5f));
    skull.PositionAndRotation(place, turn);
}

void PlayerHeadYawToCamera::TurnWhatHeWears() const
{
    BendNeck();
    if (!worn || !worn->Parent())
        return;
    const Transform& head = *worn->Parent();
    // How far the head is turned against its parent. Worn things are put where they would be had
    // their parent turned along, about the head's usual place; with no turn and no shift they sit
    // exactly on that parent.
    const Quat turn = headBone->Rotation() * headBone->Parent()->Rotation().Inverse();
    worn->PositionAndRotation(
        headBone->Position() + turn * (head.Position() - UsualPlace()), turn * head.Rotation());
}

/// Aside, or back over his crown, whichever is the shortest way that crosses neither his face nor his head.
Quat PlayerHeadYawToCamera::CapAside(Vec3 lens, std::span<const Vec3> face) const
{
    constexpr float length = 0.3f, thick = 0.06f, margin = 0.035f, headSize = 0.21f;
    const Vec3 fold = capTip->Position(), hangs = capTip->Up();
    const Quat axes = headBone->Rotation() * Quat::Look(faceAxis.AxisVector(), upAxis.AxisVector());
    const Vec3 head = headBone->Position() + axes * Vec3{0, 0.17f, 0};
    const auto isFree = [&](Vec3 way) {
        // Two points stand for the cap's tip, 0.18 and 0.3 from the fold. Both must be over 0.27
        // from the middle of the head and at least 0.095 from the line through the lens and every
        // feature given.
        return std::ranges::all_of(std::array{0.6f * length, length}, [&](float along) {
            const Vec3 part = fold + way * along;
            return Distance(part, head) > headSize + thick && std::ranges::all_of(face, [&](Vec3 feature) {
                const Vec3 view = (feature - lens).Normalized();
                return ProjectOnPlane(part - lens, view).Length() >= thick + margin;
            });
        });
    };
    constexpr int steps = 24;
    Quat part;
    // The three ways are tried at growing shares of their full turn, beginning with 0, so a cap
    // that hangs free already isn't moved. At equal shares the first in the list wins. If nothing
    // is free, the full turn over the crown is returned.
    for (int i = 0; i <= steps; ++i)
        for (const Vec3 free : {Vec3{-0.72f, -0.69f, -0.05f}, {0.93f, -0.35f, -0.05f}, {0, 0.2f, -1}}) {
            const Quat turn = Quat::FromTo(hangs, axes * free.Normalized());
            part = Slerp(Quat::Identity, turn, static_cast<float>(i) / steps);
            if (isFree(part * hangs))
                return part;
        }
    return part;
}

Quat PlayerHeadYawToCamera::TurnToward(Vec3 lens) const
{
    const Vec3 ahead = faceAxis.AxisVector(), up = upAxis.AxisVector();
    // Measured from the usual place, so that the answer doesn't change as LookInto moves the head.
    const Vec3 way = headBone->Parent()->DirectionToLocal(lens - UsualPlace()).Normalized();
    const Quat turn = RotateToward(Quat::Identity, Quat::FromTo(ahead, way), lensAngleRange);
    // The shortest turn toward the lens may tilt the head sideways; rebuilding it from the
    // direction and the up axis takes that out.
    return WithinNeck(Quat::Look(turn * ahead, up) * Quat::Look(ahead, up).Inverse());
}

/// Bent further, his skin would tear off his collar.
Quat PlayerHeadYawToCamera::WithinNeck(Quat turn) const
{
    const Vec3 up = upAxis.AxisVector();
    const Quat straight = neck ? neck->Parent()->Rotation() * straightNeck : headBone->Parent()->Rotation();
    const Vec3 spine = headBone->Parent()->Rotation().Inverse() * (straight * up);
    // As long as it can he looks the same way, with his crown elsewhere.
    const Vec3 ahead = faceAxis.AxisVector(), crown = turn * up;
    // With a range of 85, a crown 100 degrees from the spine has to come back by 15.
    const float tooFar = std::max(Angle(spine, crown) - neckRange, 0.0f);
    turn =
        Quat::Look(turn * ahead, RotateToward(Quat::Identity, Quat::FromTo(crown, spine), tooFar) * crown) *
        Quat::Look(ahead, up).Inverse();
    // The crown must stay square to the gaze, so the step above may not bring it back far enough.
    // What is still too much is taken off here, at the cost of the gaze. A head that would be bent
    // 95 degrees even without a turn may keep those 95.
    const float bend = Angle(spine, turn * up);
    const float most = std::max(neckRange, Angle(spine, up));
    return RotateToward(Quat::Identity, Quat::FromTo(turn * up, spine), std::max(bend - most, 0.0f)) * turn;
}

/// His soft body lets it slide off beside his collar.
Vec3 PlayerHeadYawToCamera::OnNeck(Quat head) const
{
    constexpr float length = 0.1f, pastJaw = 0.025f; // His jaw needs room before his shoulders.
    if (!neck)
        return UsualPlace();
    const Vec3 up = head * upAxis.AxisVector();
    const Vec3 straight = neck->Parent()->Rotation() * straightNeck * upAxis.AxisVector();
    const Vec3 way = Slerp(Quat::Identity, Quat::FromTo(straight, up), 0.5f) * straight;
    // Upright the head sits 0.1 from the neck, bent by 90 degrees 0.125.
    return neck->Position() + way * (length + pastJaw * (1 - Dot(straight, up)));
}

Vec3 PlayerHeadYawToCamera::PlaceOf(Quat turn) const
{
    constexpr float height = 0.17f, lay = 0.1f;
    constexpr float radius = 0.2f, cap = 0.04f; // Between his crown and what he lies on.
    const Transform& skull = *headBone->Parent();
    const Vec3 up = upAxis.AxisVector(), crown = skull.Rotation() * turn * up;
    const Vec3 place = OnNeck(skull.Rotation() * turn);
    const Shape before = Shape::Sphere(UsualPlace() + skull.Rotation() * up * height, radius);
    Shape head = Shape::Sphere(place + crown * height, radius);
    const Vec3 upright = head.position;
    std::array<Collider*, 16> found;
    const int count = Physics::OverlapInto(found, Shape::Sphere(upright, radius + cap));
    for (const Collider* other : std::span(found).first(count))
        if (!other->GetAbove<Player>() && !before.IsWithin(other->WorldShape(), -lay)) {
            // It stays on the side where it lies.
            const ShapeGap gap = before.Gap(other->WorldShape());
            // The cap needs its full 0.04 when the crown points straight at the surface, a quarter
            // of that at 60 degrees off, and nothing when it points away.
            const float room = radius + cap * std::pow(std::max(-Dot(crown, gap.normal), 0.0f), 2.0f);
            head.position += gap.normal * std::max(room - Dot(head.position - gap.point, gap.normal), 0.0f);
        }
    return place + head.position - upright;
}

void PlayerHeadYawToCamera::LookInto(Vec3 lens, float share)
{
    if (!headBone || !headBone->Parent())
        return;
    // Saved by the first call alone, so that calls with a growing share all start from the same
    // pose and not from one half turned.
    if (!usualTurn) {
        usualPlace = headBone->LocalPosition();
        usualTurn = headBone->LocalRotation();
        if (capTip)
            usualCap = capTip->LocalRotation();
    }
    const Quat turn = Slerp(*usualTurn, TurnToward(lens), share);
    headBone->LocalRotation(turn);
    headBone->Position(Lerp(UsualPlace(), PlaceOf(turn), share));
    drawnPlace = headBone->Position(), drawnTurn = headBone->Rotation(), lastDrawnSo = Time::FrameCount();
    TurnWhatHeWears();
    if (capTip) {
        // Undoes the swing of the last call, which would otherwise add up and spoil the direction
        // that CapAside measures from. The swing clears the face as it will be at the full turn,
        // even while share is less than 1.
        capTip->LocalRotation(usualCap);
        capTip->Rotation(
            Slerp(Quat::Identity, CapAside(lens, FaceToward(lens).features), share) * capTip->Rotation());
    }
}

Vec3 PlayerHeadYawToCamera::AsDrawn(Vec3 point) const
{
    // The recorded pose holds for the frame of LookInto and the next. As lastDrawnSo begins at -2,
    // even frame 0 is 2 away and takes the bone as it is.
    return Time::FrameCount() - lastDrawnSo > 1 ? headBone->PointToWorld(point)
                                                : drawnPlace + drawnTurn * point;
}

void PlayerHeadYawToCamera::LookAway()
{
    // Without a LookInto before it nothing is moved.
    if (usualTurn && headBone) {
        headBone->LocalPositionAndRotation(usualPlace, *usualTurn);
        TurnWhatHeWears();
        if (capTip)
            capTip->LocalRotation(usualCap);
    }
    usualTurn.reset();
}

PlayerHeadYawToCamera::Face PlayerHeadYawToCamera::FaceToward(Vec3 lens) const
{
    if (!headBone || !headBone->Parent())
        return {};
    const Quat turn = TurnToward(lens);
    const Quat axes =
        headBone->Parent()->Rotation() * turn * Quat::Look(faceAxis.AxisVector(), upAxis.AxisVector());
    const Vec3 place = PlaceOf(turn);
    const auto at = [&](Vec3 feature) { return place + axes * feature; };
    Face face{
        {}, axes * Vec3::Forward, {at({0, 0.16f, 0.02f}), at({0, 0.3f, 0.02f}), at({0, 0.44f, 0.02f})}, {}};
    std::ranges::transform(features, face.features.begin(), at);
    // The 5 features and 4 spots on either side fill the 13 places exactly; another spot needs a
    // larger array.
    auto spot = std::ranges::copy(face.features, face.skin.begin()).out;
    for (const float side : {-1.0f, 1.0f})
        for (const Vec3 beside :
            {Vec3{0.11f, 0.23f, 0.14f}, {0.05f, 0.12f, 0.21f}, {0.11f, 0.11f, 0.14f}, {0.07f, 0.06f, 0.18f}})
            *spot++ = at({side * beside.x, beside.y, beside.z});
    return face;
}

bool PlayerHeadYawToCamera::Face::Hides(Vec3 point, Vec3 lens) const
{
    constexpr float radius = 0.18f;
    const Vec3 way = (point - lens).Normalized();
    const float distance = Distance(point, lens);
    return std::ranges::any_of(bulk, [&](Vec3 middle) {
        // Balls behind the lens or beyond the point don't count: with the point 5 away, one at 2
        // that is 0.1 off the line hides it, one at 6 doesn't.
        const float along = Dot(middle - lens, way);
        return along > 0 && along < distance && Distance(middle, lens + way * along) < radius;
    });
}

}
