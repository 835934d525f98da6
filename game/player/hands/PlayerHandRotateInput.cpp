#include "engine/physics/Collider.h"
#include "engine/rendering/Camera.h"
#include "framework/input/Vinput.h"
#include "framework/wiring/Vector3Axis.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/common/physics/RigidbodyPropertyStacker.h"
#include "game/entities/GameEntity.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/limbs/PlayerRigidbodyAttractToDirInput.h"
#include "game/stories/play/CardNeeds.h"

namespace game {

/// Keeps what a hand holds from swinging round, lets the player turn it, and else shows him what it is.
class PlayerHandRotateInput : public Component
{
public:
    /// When it may swing again.
    enum class UnfreezeConditoin
    {
        None = 0,
        ZeroStrength = 1,
        Walk = 2
    };

    ClampRangeFloat rotateSpeedRange{{3, 30}}; ///< Degrees per second, from the heaviest to the lightest.
    ClampRangeFloat massRange{{10, 500}};
    std::string rotateHorizontalInputName, rotateVerticalInputName;
    Vector3Axis rotateHorizontalAxis{Vector3Axis::AxisTypes::Z},
        rotateVerticalAxis{Vector3Axis::AxisTypes::X};
    bool rotateByCameraView = true;       ///< The axes are the camera's, not the prop's.
    bool snapCameraViewRotateAxis = true; ///< The prop's that are nearest to them.
    UnfreezeConditoin unfreezeCondition = UnfreezeConditoin::Walk;
    PlayerObjectPickerType objectPickerType = PlayerObjectPickerType::HandRight;
    Ref<RigidbodyAttractToDir> attractToDir;
    Ref<PlayerRigidbodyAttractToDirInput> attractToDirInput;
    Ref<PlayerObjectPicker> objectPikcer; ///< None: the player's of that type.

    bool IsRotating() const { return isRotating; }

    void OnCreate() override
    {
        myPlayer = GetAbove<Player>();
        if (!objectPikcer && myPlayer && myPlayer->ObjectsPicker())
            objectPikcer = myPlayer->ObjectsPicker()->FindPickerByType(objectPickerType);
    }
    void OnFrame() override
    {
        if (myPlayer && objectPikcer && attractToDir)
            FreezeRotationRigidbody(MaySwing() ? nullptr : objectPikcer->PickedRigidbody());
    }
    void OnPhysicsStep() override
    {
        Vec2 input;
        if (freezeRotationRigidbody && attractToDirInput && attractToDirInput->HasInput())
            input = Vinput::GetAxis2D(rotateHorizontalInputName, rotateVerticalInputName, false);
        const bool isNew = !std::exchange(isRotating, input != Vec2::Zero);
        if (isRotating && !IsTurnedForCard(isNew))
            Rotate(*freezeRotationRigidbody, input);
        Rigidbody* held = objectPikcer ? objectPikcer->PickedRigidbody() : nullptr;
        isAsTurned = isRotating || (isAsTurned && held == lastHeld);
        lastHeld = held;
        if (held && myPlayer)
            Show(*held);
    }
    void OnDisable() override
    {
        FreezeRotationRigidbody(nullptr);
        isRotating = false;
    }

private:
    bool MaySwing() const
    {
        if (unfreezeCondition == UnfreezeConditoin::None || attractToDir->AttractStrength() > 0)
            return false;
        return unfreezeCondition == UnfreezeConditoin::ZeroStrength || myPlayer->IsDashing();
    }
    /// Once it is as the card wants it, it stays so until he is told anew to turn it.
    bool IsTurnedForCard(bool isNew)
    {
        const float now = HowWellTurned(GameEntity::GetFrom(freezeRotationRigidbody.Get())).value_or(0);
        turnsAway = now >= 1 && (isNew || turnsAway);
        const float before = isNew || turnsAway ? 0 : howWellTurned;
        howWellTurned = std::max(before, turnsAway ? 0 : now);
        return before >= 1 && now <= before;
    }
    void FreezeRotationRigidbody(Rigidbody* value)
    {
        if (freezeRotationRigidbody == value)
            return;
        if (freezeRotationRigidbody)
            RigidbodyPropertyStacker::SetFreezeRotationFor(freezeRotationRigidbody, false, this);
        freezeRotationRigidbody = value;
        if (value)
            RigidbodyPropertyStacker::SetFreezeRotationFor(value, true, this);
    }
    /// Of the six; one that lies along the taken one doesn't count.
    static Vec3 GetNearestLocalAxisInTransform(
        Vec3 targetWorldAxis, const Transform& targetTransform, Vec3 taken = {})
    {
        return std::ranges::min(
            {Vec3::Forward, Vec3::Back, Vec3::Right, Vec3::Left, Vec3::Up, Vec3::Down}, {}, [&](Vec3 axis) {
                return Dot(axis, taken) != 0 ? Unlimited
                                             : Angle(targetTransform.VectorToWorld(axis), targetWorldAxis);
            });
    }
    void Rotate(Rigidbody& body, Vec2 input) const
    {
        Vec3 horizontal = rotateHorizontalAxis.AxisVector(), vertical = rotateVerticalAxis.AxisVector();
        if (const Camera* camera = rotateByCameraView ? Camera::Main() : nullptr) {
            horizontal = camera->transform->DirectionToWorld(horizontal);
            vertical = camera->transform->DirectionToWorld(vertical);
            const Transform& prop = *body.transform;
            horizontal = snapCameraViewRotateAxis ? GetNearestLocalAxisInTransform(horizontal, prop)
                                                  : prop.DirectionToLocal(horizontal);
            vertical = snapCameraViewRotateAxis ? GetNearestLocalAxisInTransform(vertical, prop, horizontal)
                                                : prop.DirectionToLocal(vertical);
        }
        GameEntity* entity = GameEntity::GetFrom(&body);
        const float mass = entity ? entity->PhysicsInfo().TotalMass() : body.Mass();
        const float degrees = rotateSpeedRange.Lerp(1 - massRange.InverseLerp(mass)) * Time::PhysicsStep();
        body.MoveRotation(body.Rotation() * Quat::Euler(horizontal * degrees * input.x) *
            Quat::Euler(vertical * degrees * input.y));
    }

    /// So that he makes out what it is.
    void Show(Rigidbody& held) const
    {
        GameEntity* thing = GameEntity::GetFrom(&held);
        if (!thing || !objectPikcer->attacher->AttachJoint() || !attractToDir->maxDistanceTarget ||
            !Camera::Main() || HandCarry::IsHeavy(*thing))
            return;
        const Vec3 arm = attractToDir->maxDistanceTarget->Position() - held.WorldCentreOfMass();
        const bool mayTurn = !isAsTurned && !held.FreezeRotation() && !HowWellTurned(thing);
        if (const Ref<KnownByFront> front = thing->Get<KnownByFront>()) {
            SlideOffFace(held, arm);
            if (mayTurn)
                Turn(held, front->TurnInHandFor(Camera::Main()->transform->Position()));
        } else if (mayTurn && myPlayer->IsDashing()) {
            ShowLength(held, arm);
        }
    }
    /// Toward its back, on the side that the arm comes from. On a wall or ceiling the thing would be in the
    /// man's way so, and hangs by the back of its head: from right above, his fingers would lie on its eyes.
    /// While the player steers it, it stays as it is, or he would miss what he aims at.
    void SlideOffFace(Rigidbody& held, Vec3 arm) const
    {
        constexpr float level = 0.5f;
        const bool hangs = myPlayer->Walker() && myPlayer->Walker()->Crawler()->GroundNormal().y < level;
        const Vec3 ahead = held.transform->Forward();
        if (!held.FreezeRotation() && (hangs || myPlayer->IsDashing()))
            SlideTo(held, ProjectOnPlane(hangs ? Vec3::Up : arm, ahead).Normalized() - ahead);
    }
    /// What is slender nobody makes out from its end: he holds it by its middle, up and down in the picture.
    void ShowLength(Rigidbody& held, Vec3 arm) const
    {
        constexpr float slender = 2;
        const auto size = [&](Vec3 way) { return Dot(EndOf(held, way) - EndOf(held, -way), way); };
        std::array ways{held.transform->Right(), held.transform->Up(), held.transform->Forward()};
        std::ranges::sort(ways, std::greater(), size);
        const Vec3 length = ways[0], up = Camera::Main()->transform->Up();
        if (size(length) > slender * size(ways[1])) {
            SlideTo(held, ProjectOnPlane(arm, length));
            Turn(held, Quat::FromTo(length * Sign(Dot(length, up)), up));
        }
    }
    /// Gently, as is the turning.
    void SlideTo(Rigidbody& held, Vec3 side) const
    {
        constexpr float sliding = 0.8f;
        Joint* grip = objectPikcer->attacher->AttachJoint();
        grip->Anchor(MoveToward(grip->Anchor(), held.transform->PointToLocal(EndOf(held, side.Normalized())),
            sliding * Time::PhysicsStep()));
    }
    static void Turn(Rigidbody& held, Quat turn)
    {
        constexpr float fastest = 180, eagerness = 6;
        const auto [angle, axis] = turn.ToAngleAxis();
        held.AngularVelocity(axis * (std::min(angle * eagerness, fastest) * Radians));
    }
    /// Where a palm lies on it, to that side of its middle.
    static Vec3 EndOf(const Rigidbody& held, Vec3 way)
    {
        constexpr float far = 3, halfPalm = 0.045f;
        const Vec3 beyond = held.WorldCentreOfMass() + way * far;
        return GameEntity::GetFrom(&held)->PhysicsInfo().ClosestPoint(beyond) + way * halfPalm;
    }

    Ref<Player> myPlayer;
    Ref<Rigidbody> freezeRotationRigidbody, lastHeld;
    bool isAsTurned = false; ///< By the player, since the hand took it.
    bool isRotating = false;
    bool turnsAway = false;  ///< It was as the card wants it when he began.
    float howWellTurned = 0; ///< At best, since then.

    DESCRIBE(PlayerHandRotateInput, Component,
        (rotateSpeedRange, massRange, rotateHorizontalInputName, rotateVerticalInputName,
            rotateHorizontalAxis, rotateVerticalAxis, rotateByCameraView, snapCameraViewRotateAxis,
            unfreezeCondition, objectPickerType, attractToDir, attractToDirInput, objectPikcer),
        (IsRotating))
};
DESCRIBE_ENUM(PlayerHandRotateInput::UnfreezeConditoin, None, ZeroStrength, Walk)

}
