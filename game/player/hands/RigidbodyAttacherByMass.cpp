// What makes an attacher hold heavy things otherwise than light ones.
#include "framework/saves/SavableAssets.h"
#include "framework/values/NumberStack.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/player/hands/RigidbodyAttacher.h"

namespace game {

// The held body may be only one part of an entity, so the entity's total mass goes before the
// body's own. No body weighs 0.
static float WholeMassOf(const Rigidbody* body)
{
    if (GameEntity* entity = GameEntity::GetFrom(body))
        return entity->PhysicsInfo().TotalMass();
    return body ? body->Mass() : 0;
}

/// Toolbox: Has the attacher beside it hold light things stiffly and let heavy ones swing.
class RigidbodyAttacherJointTypeByGameEntity : public Component
{
public:
    using Requires = Classes<RigidbodyAttacher>;

    Ref<SavableIntAsset> maxMassToUseFixedJoint;

    void OnEnable() override
    {
        // Attach reads jointType right after BeforeAttached, so a choice made at Attached would
        // come too late for this body.
        Get<RigidbodyAttacher>()->BeforeAttached.Add(this, &RigidbodyAttacherJointTypeByGameEntity::Choose);
    }
    void OnDisable() override
    {
        if (RigidbodyAttacher* attacher = Get<RigidbodyAttacher>())
            attacher->BeforeAttached.Remove(this, &RigidbodyAttacherJointTypeByGameEntity::Choose);
    }

private:
    void Choose(RigidbodyAttacher* attacher, Rigidbody* body)
    {
        using enum RigidbodyAttacher::JointType;
        // A mass equal to the limit still counts as light: with a limit of 10, 10 gets the fixed
        // joint and 10.5 the loose one. Without the asset, jointType stays as it was set.
        if (maxMassToUseFixedJoint)
            attacher->jointType =
                WholeMassOf(body) <= maxMassToUseFixedJoint->ValueAsFloat() ? FixedJoint : CharacterJoint;
    }

    DESCRIBE(RigidbodyAttacherJointTypeByGameEntity, Component, (maxMassToUseFixedJoint))
};

/// Makes what the attacher beside it holds feel lighter than it is, by a table.
class RigidbodyAttacherJointMassScaleByGameEntity : public Component
{
public:
    using Requires = Classes<RigidbodyAttacher>;

    struct MassAndScaledMass
    {
        Ref<SavableIntAsset> massAsset; ///< Goes before the number.
        float mass = 0;
        float scaledMass = 0; ///< What it is to feel like.

        float Mass() const { return massAsset ? massAsset->ValueAsFloat() : mass; }
        // A mass of 10 that is to feel like 4 gives 0.4. Mass() must not be 0.
        float MassScale() const { return scaledMass / Mass(); }

        DESCRIBE(MassAndScaledMass, void, (massAsset, mass, scaledMass), (MassScale))
    };

    std::vector<MassAndScaledMass> massAndScaledMasses; ///< The lightest first.
    NumberScaler lesserMassScaleScaler;                 ///< Of scales below 1.
    bool logInfo = false;

    void OnEnable() override
    {
        // Kept so that OnDisable unsubscribes from the same attacher, if it still exists.
        attacher = Get<RigidbodyAttacher>();
        attacher->Attached.Add(this, &RigidbodyAttacherJointMassScaleByGameEntity::OnAttached);
    }
    void OnDisable() override
    {
        if (attacher)
            attacher->Attached.Remove(this, &RigidbodyAttacherJointMassScaleByGameEntity::OnAttached);
    }
    void OnFrame() override
    {
        const float value = lesserMassScaleScaler.Value();
        // The scaler can change while something is held, so the joint is scaled again then.
        // Comparing and storing happen in one step.
        if (std::exchange(lastLesserMassScaleScalerValue, value) != value)
            Scale();
    }

private:
    void OnAttached(RigidbodyAttacher*, Rigidbody*) { Scale(); }
    void Scale()
    {
        // With nothing held there is nothing to do, as the next Attached scales with the value of
        // that time.
        if (!attacher || !attacher->AttachedRigidbody() || !attacher->AttachJoint())
            return;
        const float scale = ScaleFor(WholeMassOf(attacher->AttachedRigidbody()));
        // The joint sits on the held body, so the connected body is the holder. The scaler touches
        // only scales below 1: 0.5 with a scaler of 0.8 becomes 0.4, while 1.2 stays.
        attacher->AttachJoint()->ConnectedMassScale(
            scale < 1 ? scale * lesserMassScaleScaler.Value() : scale);
    }
    // Looks for the first row heavier than the mass and blends it with the row before, so the rows
    // must be sorted by mass. With rows 10 to 5 and 20 to 8, a mass of 15 feels like 6.5, a scale
    // of about 0.43.
    float ScaleFor(float mass) const
    {
        const auto& rows = massAndScaledMasses;
        const auto heavier =
            std::ranges::find_if(rows, [mass](const auto& row) { return row.Mass() > mass; });
        // Covers an empty table as well as a mass below the first row, so the row before always
        // exists further down.
        if (heavier == rows.begin())
            return 1;
        const MassAndScaledMass& lighter = heavier[-1];
        if (heavier == rows.end()) {
            if (logInfo)
                Log::Info(this, "Only greater. targetMass = {0:f1}, scale = {1:f3}", lighter.scaledMass,
                    lighter.scaledMass / mass);
            // Beyond the last row the felt mass stops growing: with a last row of 20 to 8, a mass
            // of 40 gives 0.2.
            return lighter.scaledMass / mass;
        }
        // In sorted rows the lighter one is at most the mass and the heavier one above it, so the
        // two differ and the division is sound.
        const float progress = InverseLerp(lighter.Mass(), heavier->Mass(), mass);
        const float felt = Lerp(lighter.scaledMass, heavier->scaledMass, progress);
        if (logInfo)
            Log::Info(this, "mass progress = {0:p1}, targetMass = {1:f1}, scale = {2:f3}", progress, felt,
                felt / mass);
        return felt / mass;
    }

    Ref<RigidbodyAttacher> attacher;
    float lastLesserMassScaleScalerValue = 1;

    DESCRIBE(RigidbodyAttacherJointMassScaleByGameEntity, Component,
        (massAndScaledMasses, lesserMassScaleScaler, logInfo))
};

}
