/*
 * Sets the gravity of the physics world from the house's own scale on each frame, and puts the
 * usual gravity back when disabled. The first reading of the world's gravity is kept as the base
 * for both. A number sync shows the resulting scale to others, and a transition widget fades the
 * change in or out through the weight scaler.
 */
#include "game/house/HouseGravity.h"

#include "engine/physics/Physics.h"
#include "engine/system/Reset.h"
#include "framework/motion/transitions/TransitionWidget.h"
#include "framework/values/NumberSync.h"
#include "game/flow/GameSceneController.h"

namespace game {

static std::optional<Vec3> defaultGravity;
// Drops the kept value at a new start, so that the world's gravity is read afresh.
static const ResetAtStart forget{[] { defaultGravity.reset(); }};

HouseGravity* HouseGravity::Instance()
{
    const GameSceneController* controller = GameSceneController::Instance();
    return controller ? controller->HouseGravity() : nullptr;
}

Vec3 HouseGravity::DefaultGravity()
{
    // Must first be read before OnFrame writes to the world, which holds because OnFrame itself
    // asks here first.
    if (!defaultGravity)
        defaultGravity = Physics::Gravity();
    return *defaultGravity;
}

// Multiplying the kept default, not the current gravity, stops the scale from piling up frame by
// frame. A gravity scale of 0.5 at weight 0.5 gives 0.75 of the default.
void HouseGravity::OnFrame() { Physics::Gravity(DefaultGravity() * GravityScale()); }

void HouseGravity::OnDisable() { Physics::Gravity(DefaultGravity()); }

/// Toolbox: How heavy things are in the house; usually 1.
class HouseGravityNumberSync : public NumberBehaviourSyncBase
{
public:
    enum class NumberType
    {
        GravityScale = 0
    };

    NumberType numberType = NumberType::GravityScale;

private:
    float SyncValue() const override
    {
        const HouseGravity* gravity = HouseGravity::Instance();
        // Without a house the scale reads as 1, the unchanged gravity.
        return gravity ? gravity->GravityScale() : 1;
    }

    DESCRIBE(HouseGravityNumberSync, NumberBehaviourSyncBase, (numberType))
};
DESCRIBE_ENUM(HouseGravityNumberSync::NumberType, GravityScale)

/// Toolbox: Fades the change of gravity away as it comes in.
class HouseGravityWeightTransitionWidget : public TransitionWidget
{
public:
    float weightIn = 0;

    void SaveStateProperties(bool) override
    {
        Log::Warning(this, "HouseGravityWeightTransitionWidget 不支持保存In Out状态，需手动设置 weightIn");
    }

    void OnEnable() override
    {
        if (HouseGravity* gravity = HouseGravity::Instance())
            gravity->WeightScaler().AddNumber(myWeightScale);
    }

    void OnDisable() override
    {
        if (HouseGravity* gravity = HouseGravity::Instance())
            gravity->WeightScaler().RemoveNumber(myWeightScale);
    }

private:
    void UpdateTransitionProgress(float progress) override
    {
        // With weightIn at 0, a progress of 0.25 gives 0.75. Progress beyond 1 goes past weightIn,
        // as nothing clamps it.
        myWeightScale->value = LerpUnclamped(1.0f, weightIn, progress);
    }

    // One number for the widget's whole life, so OnDisable removes exactly what OnEnable added.
    const NumberStack::Number myWeightScale =
        NumberStack::MakeNumber(Strings::Format("name {0}", object->Id()), 1);

    DESCRIBE(HouseGravityWeightTransitionWidget, TransitionWidget, (weightIn))
};

}
