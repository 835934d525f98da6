// Numbers that follow another one along a curve or a broken line.
#include "engine/maths/Sort.h"
#include "framework/values/derived/DerivedNumber.h"
#include "framework/values/derived/LoopGuard.h"

namespace framework {

/// What they share. The first result is no change.
class NumberMapping : public DerivedNumber
{
public:
    Ref<NumberBehaviour> source;

    NumberBehaviour* Source() const { return source; }
    void Source(NumberBehaviour* value)
    {
        if (value == source)
            return;
        // The old source must be let go before the field changes, as Follow acts on whatever
        // `source` holds. The new one is followed only while this is active; otherwise OnEnable
        // does it later.
        Follow(false);
        source = value;
        Evaluate();
        if (EnabledAndActive())
            Follow(true);
    }

    float ValueAsFloat() const override
    {
        // Before the first Evaluate there is no stored result, so a read maps the source directly.
        // That needs the guard, because the source may read this number in turn.
        return initialized ? result
                           : loopGuard.Run(*this, [this] { return Map(NumberBehaviour::Get(source, 0)); });
    }
    using DerivedNumber::ValueAsFloat;

    void Evaluate()
    {
        const float value = Map(NumberBehaviour::Get(source, 0));
        const float amount = value - std::exchange(result, value);
        // The exchange stands first so that the flag is set even when the amount is 0. The first
        // evaluation only sets the base for later differences.
        if (std::exchange(initialized, true) && amount != 0)
            OnValueAsFloatChanged(amount);
    }

    void OnEdited() { Evaluate(); }

protected:
    virtual float Map(float x) const = 0;

    void Follow(bool on) override { Listen(source, on); }
    void OnSourceChanged(NumberBehaviour*, float) override
    {
        // A listener told by Evaluate may write the source, which leads back here.
        loopGuard.Run(*this, [this] { Evaluate(); });
    }

private:
    LoopGuard loopGuard;
    bool initialized = false;

    DESCRIBE(NumberMapping, DerivedNumber, (source), ((void(NumberBehaviour*))Source, Evaluate, OnEdited))
};

class NumberBehaviourCurveEvaluator : public NumberMapping
{
public:
    engine::Curve curve{{0, 0}, {1, 1}};

    const engine::Curve& Curve() const { return curve; }
    void Curve(const engine::Curve& value)
    {
        curve = value;
        // No source reports a new curve, so the result is brought up to date here.
        Evaluate();
    }

protected:
    float Map(float x) const override { return curve.Evaluate(x); }

    DESCRIBE(NumberBehaviourCurveEvaluator, NumberMapping, (curve), ((void(const engine::Curve&))Curve))
};

class NumberBehaviourKeyPointsEvaluator : public NumberMapping
{
public:
    struct KeyPoint
    {
        std::string name;
        float x = 0, y = 0;

        DESCRIBE(KeyPoint, void, (name, x, y))
    };
    std::vector<KeyPoint> keyPoints{{"Start", 0, 0}, {"End", 1, 1}}; ///< In the order of x.

    const std::vector<KeyPoint>& KeyPoints() const { return keyPoints; }
    void KeyPoints(const std::vector<KeyPoint>& value)
    {
        keyPoints = value;
        Evaluate();
    }
    void SortKeyPoints()
    {
        // Points with the same x keep their order, which decides the direction of a jump between
        // them.
        StableSort(keyPoints, [](auto& a, auto& b) { return a.x < b.x; });
    }

protected:
    float Map(float x) const override
    {
        if (keyPoints.empty())
            return 0;
        // Beyond either end the line stays level at that end's y.
        if (x <= keyPoints.front().x)
            return keyPoints.front().y;
        if (x >= keyPoints.back().x)
            return keyPoints.back().y;
        // With points (0, 0), (10, 5) and (20, 25), an x of 14 lies 0.4 along the second stretch
        // and gives 5 + 0.4 × 20 = 13.
        for (size_t i = 1; i < keyPoints.size(); ++i)
            if (const KeyPoint& a = keyPoints[i - 1], &b = keyPoints[i]; a.x <= x && x <= b.x)
                return Lerp(a.y, b.y, InverseLerp(a.x, b.x, x));
        // Reached when the comparisons fail, as they do for an x of NaN.
        return keyPoints.front().y;
    }

    DESCRIBE(NumberBehaviourKeyPointsEvaluator, NumberMapping, (keyPoints),
        ((void(const std::vector<KeyPoint>&))KeyPoints, SortKeyPoints))
};

}
