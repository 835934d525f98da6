/*
 * Turns a hinged body about its anchor, either to whichever limit is farther away or, without
 * limits, by a fixed angle. The check, the hint and the poke share one test for what counts as a
 * hinge to turn. A poke takes the body under the pointer, works out a signed angle and starts a
 * routine that spreads the turn over physics steps, while a sound plays at the body. A new poke
 * takes the place of a turn that is still running.
 */
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "framework/motion/sounds/AudioClipSettingPlayer.h"
#include "framework/wiring/Bodies.h"
#include "framework/wiring/maths/MathAddons.h"
#include "framework/wiring/time/Tweener.h"
#include "game/common/physics/HingeJointReInitializer.h"
#include "game/decoration/tools/DecoToolForGameEntity.h"
#include "game/decoration/tools/DecoToolInteractions.h"
#include "game/entities/GameEntity.h"

namespace game {

/// Opens or shuts the door or lid that the tool points at; what has no limits it turns a little further.
class DecoToolJointInteraction : public DecoToolInteractionBase
{
public:
    // It is added in the same direction at each poke, so 16 pokes of 22.5 degrees make a full
    // turn.
    float noLimitsJointRotateAngle = 22.5f;
    float rotateSpeed = 180; ///< Degrees in a second.
    Ref<AudioClipSettingPlayer> interactSoundPlayer;
    bool logInfo = false;

    static bool HasInteractiveJointOn(const Rigidbody* body)
    {
        // Both are needed: AngleToFartherLimit reads the rest rotation from the
        // HingeJointReInitializer without a test. A null body gives false, which callers rely on.
        return body && body->Get<HingeJoint>() && body->Get<HingeJointReInitializer>();
    }

    bool TryJointInteractionFor(Rigidbody* body);
    Info GetInteractionInfoForHint(GameEntity* gameEntity) override;
    void Interact() override;

private:
    void UpdateInteractCheckResult(PropPlacerObject::CheckResult& checkResult) override
    {
        checkResult.success = HasInteractiveJointOn(BodyPointedAt());
    }

    Rigidbody* BodyPointedAt();
    Routine MoveJoint(Ref<HingeJoint> hinge, float angleToRotate);

    DESCRIBE(DecoToolJointInteraction, DecoToolInteractionBase,
        (noLimitsJointRotateAngle, rotateSpeed, interactSoundPlayer, logInfo), (TryJointInteractionFor))
};

/// Without a connected body the hinge hangs in the world.
static float AngleToFartherLimit(const HingeJoint& hinge)
{
    // The limits count from the rotation at rest and not from the present one, so both limits are
    // built on it.
    const Quat rest = Quat::Euler(hinge.Get<HingeJointReInitializer>()->defaultRotationFromConnected);
    const Rigidbody* frame = hinge.ConnectedBody();
    const Quat now = MathAddons::QuaternionFromToRotation(
        frame ? frame->transform->Rotation() : Quat(), hinge.transform->Rotation());
    // Angles are without sign here, so the sign comes from the choice of limit. With limits of 0
    // and 90, a door at 10 is 10 from the one and 80 from the other and turns by 80; at 90 it
    // turns by -90 and shuts. Halfway, at 45, it goes to the upper limit.
    const float toMin = Angle(rest * Quat::AngleAxis(hinge.Min(), hinge.Axis()), now);
    const float toMax = Angle(rest * Quat::AngleAxis(hinge.Max(), hinge.Axis()), now);
    return toMin > toMax ? -toMin : toMax;
}

Rigidbody* DecoToolJointInteraction::BodyPointedAt()
{
    // A prop has to be detected first, so a collider that belongs to none is not taken.
    const Collider* collider =
        DecoTool() && DecoTool()->DetectedEntity() ? DecoTool()->HitEntityCollider() : nullptr;
    return collider ? collider->Body() : nullptr;
}

IPropPlacerObjectInteraction::Info DecoToolJointInteraction::GetInteractionInfoForHint(GameEntity* gameEntity)
{
    if (!gameEntity || !gameEntity->isPlaceable)
        return nullptr;
    PropPlacerObjectInteractionInfo info{gameEntity, gameEntity->PhysicsInfo().Rigidbodies()};
    // This thins out a copy, and the prop's own list of bodies stays whole.
    std::erase_if(info.interactRigidbodies, std::not_fn(HasInteractiveJointOn));
    // Null and not an empty list, as that would stand for a hint at the whole prop.
    return info.interactRigidbodies.empty() ? nullptr
                                            : std::make_shared<PropPlacerObjectInteractionInfo>(info);
}

void DecoToolJointInteraction::Interact()
{
    Rigidbody* body = BodyPointedAt();
    // The turn is tried first, so the door moves even if there is no sound player. Once it has
    // worked, the body can't be null.
    if (!TryJointInteractionFor(body) || !interactSoundPlayer)
        return;
    interactSoundPlayer->transform->Position(body->WorldCentreOfMass());
    interactSoundPlayer->Play();
}

bool DecoToolJointInteraction::TryJointInteractionFor(Rigidbody* body)
{
    if (!HasInteractiveJointOn(body))
        return false;
    const Ref<HingeJoint> hinge = body->Get<HingeJoint>();
    const float angle = hinge->UseLimits() ? AngleToFartherLimit(*hinge) : noLimitsJointRotateAngle;
    // Restarted by name, so two turns never pull at the same hinge. The angle was measured just
    // before, from wherever the last turn had got to.
    RestartRoutine("MoveJoint", MoveJoint(hinge, angle));
    if (logInfo)
        Log::Info(this, "Intearct with hinge joint: {0}, rotate {1} degrees.", body->object, angle);
    return true;
}

Routine DecoToolJointInteraction::MoveJoint(Ref<HingeJoint> hinge, float angleToRotate)
{
    // What is left keeps its sign and ends at exactly 0, as the last step takes all of it. 45
    // degrees at 180 a second and a physics step of 0.02 s make 12 steps of 3.6 and one of 1.8.
    for (float left = angleToRotate; left != 0;) {
        co_await PhysicsStep();
        // The hinge may have gone during the wait.
        if (!hinge)
            co_return;
        // A speed of 0 or less would never get there, so it makes the whole turn in one step.
        const float most = rotateSpeed > 0 ? rotateSpeed * Time::PhysicsStep() : Unlimited;
        const float step = Clamp(left, -most, most);
        left -= step;

        Rigidbody& body = *hinge->Body();
        // The anchor is given in the body's own space. It is worked out again in each step, as the
        // body may have been moved in between.
        const Vec3 anchor =
            body.Position() + body.Rotation() * Scale(hinge->Anchor(), body.transform->WorldScale());
        const Quat turn = Quat::AngleAxis(step, body.Rotation() * hinge->Axis());
        // The position swings round the anchor along with the rotation. Turning the body on its
        // own origin would tear the door off its hinge.
        TeleportPositionAndRotation(
            &body, anchor + turn * (body.Position() - anchor), turn * body.Rotation());
    }
    // One more step lets physics deal with the last move. Then the speed is taken away, so that
    // the door stays where it was put.
    co_await PhysicsStep();
    if (hinge)
        ClearVelocities(hinge->Body());
}

}
