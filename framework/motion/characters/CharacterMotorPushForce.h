#pragma once
#include "engine/physics/Rigidbody.h"
#include "framework/motion/characters/CharacterMotorForwardWalker.h"

namespace framework {

/// Toolbox: Lets a character push the bodies that it walks into and weigh on those that it stands on, if
/// there is a `CharMotorRigidInfo` for their tag.
class CharacterMotorPushForce : public CharacterMotorModule, public ControllerListener
{
public:
    static constexpr const char* ApplyForceMessageName = "OnCharacerMotorForce";

    enum class ForceTypes
    {
        Weight = 0,
        Push = 1
    };
    /// One force, which is also what the body is told.
    struct ApplyForceData
    {
        Ref<Rigidbody> rigidbody;
        Vec3 force, point;
        ForceTypes forceType = ForceTypes::Weight;

        void Apply() const;

        DESCRIBE(ApplyForceData, void, (rigidbody, force, point, forceType))
    };

    float walkStrengthToForce = 12;
    float weightForce = 2;
    Curve weightForceScaleBySlopeAngle{{0, 1}, {45, 1}, {55, 0}};
    Curve pushForceScaleByTopHitProgress{{0.7f, 1}, {1, 0}}; ///< From its shoulders to its crown.
    Curve pushForceScaleBySideHitAngle{{0, 1}, {90, 0}};

    /// What the last move ran into; it acts in all physics steps until the next move.
    const std::vector<ApplyForceData>& ApplyForceDatas() const { return applyForceDatas; }
    static bool IsPushable(const Rigidbody* body);
    bool HasForceDataForRigidbody(const Rigidbody* body) const;
    Vec3 CalculateWeightForceFor(const Rigidbody* body) const;
    Vec3 CalculatePushForceFor(const Rigidbody* body) const;

    void OnPhysicsStep() override;
    void OnControllerHit(const ControllerHit& hit) override;

private:
    void OnBeforeUpdate(EnhancedCharacterController*) override { applyForceDatas.clear(); }
    void Queue(const ApplyForceData& data);

    std::vector<ApplyForceData> applyForceDatas;

    DESCRIBE(CharacterMotorPushForce, CharacterMotorModule,
        (walkStrengthToForce, weightForce, weightForceScaleBySlopeAngle, pushForceScaleByTopHitProgress,
            pushForceScaleBySideHitAngle))
};
DESCRIBE_ENUM(CharacterMotorPushForce::ForceTypes, Weight, Push)

/// Toolbox: Only tells the bodies with some tags that a character pushes them, by "OnPushByCharacterMotor".
class CharacterMotorPushMessageBroadcaster : public CharacterMotorModule, public ControllerListener
{
public:
    struct PushInfo
    {
        Vec3 force, point;
        Ref<SceneObject> sceneObject; ///< Who pushes.

        DESCRIBE(PushInfo, void, (force, point, sceneObject))
    };

    std::vector<std::string> pushableTags{"Pushable"};
    float walkStrengthToForce = 1;
    float weightForce = 2;

    void OnControllerHit(const ControllerHit& hit) override;

    DESCRIBE(CharacterMotorPushMessageBroadcaster, CharacterMotorModule,
        (pushableTags, walkStrengthToForce, weightForce))
};

}
