#include "engine/rendering/DebugLines.h"
#include "framework/values/Ranges.h"
#include "framework/wiring/switches/Switch.h"
#include "game/Game.h"

namespace game {

/// Met while a target is to one side of something, seen from above. It works the switch beside it itself.
class SwitchConditionAngleInSamePlane : public SwitchCondition
{
public:
    Ref<Transform> baseTransfrom; ///< None: its own.
    Ref<Transform> target;
    ClampRangeFloat AngleRange{{60, 120}}; ///< Degrees from ahead, without its ends.
    bool isUpdateTargetTransform = true;   ///< In each frame.

    Transform* Target() const { return target; }
    void Target(Transform* value) { target = value; }

    bool HasMetCondition() const override
    {
        return target && AngleRange.min < currentAngleWithFront && currentAngleWithFront < AngleRange.max;
    }
    std::string ConditionDescription() const override
    {
        if (!target)
            return "未指定目标物体，永远为false！";
        return Strings::Format(
            "目标物体处于相对同一平面内的正前方角度大于{0}度，小于{1}度以内", AngleRange.min, AngleRange.max);
    }

    void UpdateTargetTransfrom()
    {
        if (!target || !baseTransfrom)
            return;
        const Vec3 way = ProjectOnPlane(target->Position() - baseTransfrom->Position(), baseTransfrom->Up());
        currentAngleWithFront = std::acos(Dot(baseTransfrom->Forward(), way.Normalized())) * Degrees;
        if (mySwitch)
            mySwitch->SwitchTargetsOnCondition();
        else if (!std::exchange(hasWarned, true))
            Log::Warning(this, "There is no Switch beside the angle condition.");
    }

    void OnCreate() override
    {
        if (!baseTransfrom)
            baseTransfrom = transform;
    }
    void OnEnable() override
    {
        mySwitch = Get<Switch>();
        UpdateTargetTransfrom();
    }
    void OnFrame() override
    {
        if (isUpdateTargetTransform)
            UpdateTargetTransfrom();
    }
    /// The sides on which it is met; ahead is blue, the way to the target black, and red as seen from above.
    void OnDrawGuides(bool isPicked) override
    {
        if (!isPicked || !baseTransfrom)
            return;
        const Vec3 from = baseTransfrom->Position(), up = baseTransfrom->Up(),
                   ahead = baseTransfrom->Forward();
        for (const float angle : {AngleRange.min, AngleRange.max, -AngleRange.min, -AngleRange.max})
            DebugLines::Ray(from, Quat::AngleAxis(angle, up) * ahead);
        DebugLines::Ray(from, ahead, Color::Blue);
        if (!target)
            return;
        DebugLines::Line(from, target->Position(), Color::Black);
        DebugLines::Ray(from, ProjectOnPlane(target->Position() - from, up), Color::Red);
    }

private:
    float currentAngleWithFront = 0;
    Ref<Switch> mySwitch;
    bool hasWarned = false;

    DESCRIBE(SwitchConditionAngleInSamePlane, SwitchCondition,
        (baseTransfrom, target, AngleRange, isUpdateTargetTransform),
        ((void(Transform*))Target, UpdateTargetTransfrom))
};

}
