/*
 * Turns a change of its source into three events: a float, a vector scaled by it, and that
 * vector's first two parts. Enabling subscribes and evaluates at once, so bound targets needn't
 * wait for a change. Changes pass through the loop guard, since a bound target may write the
 * source back.
 */
#include "framework/values/NumberBehaviour.h"
#include "framework/values/derived/LoopGuard.h"
#include "framework/wiring/Events.h"

namespace framework {

/// Hands a number on to whatever scenes bind, scaled or bent by a curve: also as a vector, for places and
/// sizes.
class NumberBehaviourEvaluator : public Component
{
public:
    enum class EvaluationMethods
    {
        Calcuation,
        Curve
    };
    Ref<NumberBehaviour> source;
    EvaluationMethods method = EvaluationMethods::Calcuation;
    bool abs = false;
    float multiplier = 1;
    float offset = 0;
    engine::Curve curve{{0, 0}, {1, 1}};
    FloatEvent onEvaluate;
    Vec3 toVector3 = Vec3::One;
    Vec3 offsetVector3;
    Vector3Event onEvaluateVector3;
    Vector2Event onEvaluateVector2;

    void Evaluate()
    {
        // Without a source the value is 0, with neither curve nor `offset` applied.
        const float value = source ? Result(source->ValueAsFloat()) : 0;
        onEvaluate.Raise(value);
        // With toVector3 (1, 2, 0), value 3 and offsetVector3 (0, 1, 0) this gives (3, 7, 0).
        const Vec3 vector = toVector3 * value + offsetVector3;
        onEvaluateVector3.Raise(vector);
        onEvaluateVector2.Raise(vector.XY());
    }

    void OnEnable() override
    {
        if (!source)
            return;
        source->ValueAsFloatChanged.Add(this, &NumberBehaviourEvaluator::OnSourceChanged);
        Evaluate();
    }
    void OnDisable() override
    {
        if (source)
            source->ValueAsFloatChanged.Remove(this, &NumberBehaviourEvaluator::OnSourceChanged);
    }
    void OnAuthored() override { source = GetAbove<NumberBehaviour>(); }

private:
    float Result(float value) const
    {
        // The curve takes the raw value: abs, multiplier and offset play no part.
        if (method == EvaluationMethods::Curve)
            return curve.Evaluate(value);
        // With abs, multiplier 2 and offset 1, a value of -3 gives 7.
        return offset + multiplier * (abs ? std::abs(value) : value);
    }
    void OnSourceChanged(NumberBehaviour*, float)
    {
        loopGuard.Run(*this, [this] { Evaluate(); });
    }

    LoopGuard loopGuard;

    DESCRIBE(NumberBehaviourEvaluator, Component,
        (source, method, abs, multiplier, offset, curve, onEvaluate, toVector3, offsetVector3,
            onEvaluateVector3, onEvaluateVector2),
        (Evaluate))
};
DESCRIBE_ENUM(NumberBehaviourEvaluator::EvaluationMethods, Calcuation, Curve)

}
