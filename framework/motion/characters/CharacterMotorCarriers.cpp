// What moves a character without its doing.
#include "engine/physics/Rigidbody.h"
#include "framework/motion/characters/CharMotorRigidInfo.h"
#include "framework/motion/characters/EnhancedCharacterController.h"

namespace framework {

/// Toolbox: Carries and turns a character along with the moving platform that it stands on.
class CharacterMotorMovingPlatformer : public CharacterMotorModule
{
public:
    bool inheritPlatformVelocity = false; ///< Each ground that has a rigid info says it anew.

    bool IsOnMovingPlatform() const { return isOnMovingPlatform; }
    void IsOnMovingPlatform(bool value) { isOnMovingPlatform = value; }
    Vec3 PlatformVelocity() const { return platformVelocity; }
    void PlatformVelocity(Vec3 value) { platformVelocity = value; }
    // On the platform this is its present speed. In the air it is the last one, if that is to be
    // inherited. On other ground it is zero.
    Vec3 PlatformVelocityAppliedToCharacter() const
    {
        return isOnMovingPlatform || (inheritPlatformVelocity && !Character().IsGrounded()) ? platformVelocity
                                                                                            : Vec3();
    }

private:
    void OnGroundEntered(EnhancedCharacterController*, Collider* ground) override
    {
        Rigidbody* body = ground->Body();
        // The collider's own tag goes before that of its body, so one part of a body can differ
        // from the rest.
        const CharMotorRigidInfo* info = CharMotorRigidInfoStorage::FindRigidInfoByTag(ground->object->Tag());
        if (!info && body)
            info = CharMotorRigidInfoStorage::FindRigidInfoByTag(body->object->Tag());
        if (info)
            inheritPlatformVelocity = info->inheritMovingPlatformVelocity;
        isOnMovingPlatform = info && info->isMovingPlatform;
        // A change of platform starts from zero, so the speed of the former one isn't carried
        // over. Entering another collider of the same body keeps it.
        if (!isOnMovingPlatform || body != movingPlatformRigidbody)
            platformVelocity = {};
        movingPlatformRigidbody = isOnMovingPlatform ? body : nullptr;
        RememberPlace(*ground->transform);
    }

    void OnGroundExited(EnhancedCharacterController*, Collider*) override { isOnMovingPlatform = false; }

    void OnBeforeApplyMove(EnhancedCharacterController* character, Vec3) override
    {
        // The ground may have gone since it was entered. The character then drifts on with
        // whatever speed it inherits.
        isOnMovingPlatform = isOnMovingPlatform && character->Ground();
        if (!isOnMovingPlatform)
            return character->Move(PlatformVelocityAppliedToCharacter() * Time::Delta());
        const Transform& platform = *character->Ground()->transform;
        // The remembered forward direction has turned with the platform, and the difference in yaw
        // is what the character must turn. If the platform turned by 10 degrees, so does the
        // character. A direction that points straight up or down has no yaw and is skipped.
        if (const Vec3 ahead = Level(platform.DirectionToWorld(forwardOnPlatform)); ahead != Vec3::Zero)
            character->Forward(
                Quat::Euler(0, DeltaAngle(Yaw(transform->Forward()), Yaw(ahead)), 0) * character->Forward());

        // The foot point is fixed to the platform, so where it is now, less where it was, is the
        // way the platform went. If it slid by 0.1 along x, the motion is (0.1, 0, 0).
        Vec3 motion = platform.PointToWorld(footOnPlatform) - lastFoot;
        // At once, as a move that begins inside the rising platform would be stuck.
        if (motion.y > 0)
            transform->Position(transform->Position() + Vec3::Up * std::exchange(motion.y, 0.0f));
        character->Move(motion);
        // The rise was taken out above, so this speed holds only the level and downward parts.
        // Without time passing, the former speed stays.
        if (Time::Delta() > 0)
            platformVelocity = motion / Time::Delta();
    }

    void OnAfterApplyMove(EnhancedCharacterController* character, Vec3) override
    {
        // Noted again after the move, because the character has walked by itself. Otherwise its
        // own steps would count as the platform's motion next time.
        if (isOnMovingPlatform && character->Ground())
            RememberPlace(*character->Ground()->transform);
        else
            movingPlatformRigidbody = nullptr;
    }

    void RememberPlace(const Transform& platform)
    {
        // Both forms of the foot point must come from the same moment, as their difference is
        // later read as motion.
        lastFoot = Character().GroundHitPoint();
        footOnPlatform = platform.PointToLocal(lastFoot);
        forwardOnPlatform = platform.DirectionToLocal(transform->Forward());
    }

    Ref<Rigidbody> movingPlatformRigidbody;
    Vec3 lastFoot, footOnPlatform, forwardOnPlatform = Vec3::Forward;
    Vec3 platformVelocity;
    bool isOnMovingPlatform = false;

    DESCRIBE(CharacterMotorMovingPlatformer, CharacterMotorModule, (inheritPlatformVelocity),
        ((void(bool))IsOnMovingPlatform, (void(Vec3))PlatformVelocity, PlatformVelocityAppliedToCharacter))
};

/// Toolbox: A second speed of a character, for wind and knocks, which drag and the ground wear off.
class CharacterMotorAccelerator : public CharacterMotorModule
{
public:
    float drag = 0.1f;
    float groundFrictionAcceleration = 1;

    /// Counts for one move.
    void ApplyAcceleration(Vec3 value) { acceleration += value; }

private:
    void OnBeforeUpdate(EnhancedCharacterController* character) override
    {
        const bool isGrounded = character->IsGrounded();
        // Comes before the new acceleration is added, so that landing ends a fall but an upward
        // knock can still lift the character.
        if (isGrounded)
            speed.y = 0;
        // Taken and emptied at once, so each push acts in one update.
        speed += std::exchange(acceleration, {}) * Time::Delta();
        // Drag grows with speed, ground friction doesn't. At speed 10 with drag 0.1 and friction
        // 1, the loss is 2 per second, or 0.04 in 0.02 s. Moving towards zero can't overshoot into
        // the opposite direction.
        const float loss = speed.Length() * drag + (isGrounded ? groundFrictionAcceleration : 0);
        speed = MoveToward(speed, Vec3::Zero, loss * Time::Delta());
        character->Move(speed * Time::Delta());
    }

    Vec3 speed, acceleration;

    DESCRIBE(CharacterMotorAccelerator, CharacterMotorModule, (drag, groundFrictionAcceleration),
        (ApplyAcceleration))
};

/// Toolbox: Keeps a character on its own layer only while it moves, so that between moves it touches other
/// things.
class CharacterMotorApplyMoveLayerSwapper : public CharacterMotorModule
{
public:
    int notApplyMoveLayer = 14;
    int applyMoveLayer = 16; ///< Becomes the layer that the object begins on.

    void OnCreate() override { applyMoveLayer = object->Layer(); }

private:
    // The two calls belong together: without the second, the object would stay on its move layer
    // between moves.
    void OnBeforeApplyMove(EnhancedCharacterController*, Vec3) override { object->Layer(applyMoveLayer); }
    void OnAfterApplyMove(EnhancedCharacterController*, Vec3) override { object->Layer(notApplyMoveLayer); }

    DESCRIBE(CharacterMotorApplyMoveLayerSwapper, CharacterMotorModule, (notApplyMoveLayer, applyMoveLayer))
};

}
