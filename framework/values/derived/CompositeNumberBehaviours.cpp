/*
 * Folds a list of numbers into one by a chosen method. A read goes over the list afresh and stores
 * nothing, so value, minimum and maximum are the same fold over different readings of the members.
 * While enabled it listens to its members and passes their changes on. Reads and reports share one
 * loop guard, since a composite can be among its own members through others.
 */
#include "framework/values/derived/DerivedNumber.h"
#include "framework/values/derived/LoopGuard.h"

namespace framework {

/// Many numbers as one: their sum, their product, the largest, or whether any or all of them say
/// yes.
class CompositeNumberBehaviours : public DerivedNumber
{
public:
    enum class CompositeMethods
    {
        Add,
        Multiply,
        Max,
        Min,
        Or,
        And
    };
    std::vector<Ref<NumberBehaviour>> numberBehaviours;
    CompositeMethods compositeMethod = CompositeMethods::Add;

    float MaxValueAsFloat() const override
    {
        return Combine([](const NumberBehaviour& number) { return number.MaxValueAsFloat(); });
    }
    // The bounds are folded like the value: adding numbers with ranges 1 to 2 and 3 to 5 gives 4
    // to 7.
    float MinValueAsFloat() const override
    {
        return Combine([](const NumberBehaviour& number) { return number.MinValueAsFloat(); });
    }
    float ValueAsFloat() const override
    {
        return Combine([](const NumberBehaviour& number) { return number.ValueAsFloat(); });
    }
    void MaxValueAsFloat(float) override { Refuse(); }
    void MinValueAsFloat(float) override { Refuse(); }
    void ValueAsFloat(float) override { Refuse(); }

    /// Takes all on its object and below it.
    void GetNumbersInChildren()
    {
        // The old members must be let go before the list is cleared, as Follow finds them only
        // through the list.
        if (EnableDone())
            Follow(false);
        numberBehaviours.clear();
        object->EachBelow<NumberBehaviour>([this](NumberBehaviour& number) {
            if (&number != this)
                numberBehaviours.push_back(&number);
        });
        // Follows the new members and reports an amount of 0, which gives listeners the occasion
        // to read the new value.
        if (EnableDone())
            OnEnable();
    }

    void OnAuthored() override { GetNumbersInChildren(); }

protected:
    void Follow(bool on) override
    {
        for (const Ref<NumberBehaviour>& number : numberBehaviours)
            Listen(number, on);
    }
    void OnSourceChanged(NumberBehaviour*, float amount) override
    {
        loopGuard.Run(*this, [&] { OnValueAsFloatChanged(amount); });
    }

private:
    template<class Read>
    float Combine(const Read& read) const
    {
        float all = Seed();
        // An empty slot is skipped instead of counting as 0, which would turn a product into 0. A
        // read that the guard cuts short does count as 0.
        for (const Ref<NumberBehaviour>& number : numberBehaviours)
            if (number)
                all = Combine(all, loopGuard.Run(*this, [&] { return read(*number); }));
        return all;
    }
    // The start that doesn't sway the result, and also what an empty list gives: 1 for And, 0 for
    // Or, -Unlimited for Max.
    float Seed() const
    {
        switch (compositeMethod) {
        case CompositeMethods::Multiply:
        case CompositeMethods::And:
            return 1;
        case CompositeMethods::Max:
            return -Unlimited;
        case CompositeMethods::Min:
            return Unlimited;
        default:
            return 0;
        }
    }
    float Combine(float a, float b) const
    {
        switch (compositeMethod) {
        case CompositeMethods::Add:
            return a + b;
        case CompositeMethods::Multiply:
            return a * b;
        case CompositeMethods::Max:
            return std::max(a, b);
        case CompositeMethods::Min:
            return std::min(a, b);
        case CompositeMethods::Or:
            // The outcome is 1 or 0 and passes the same test in the next round: 0.5, 2 and 0 give
            // 0, then 1, then 1.
            return a >= 1 || b >= 1;
        case CompositeMethods::And:
            return a >= 1 && b >= 1;
        }
        return 0;
    }
    void Refuse() const { Log::Warning(this, "Cannot set {0} ({1})", *this, "CompositeNumberBehaviours"); }

    LoopGuard loopGuard;

    DESCRIBE(
        CompositeNumberBehaviours, DerivedNumber, (numberBehaviours, compositeMethod), (GetNumbersInChildren))
};
DESCRIBE_ENUM(CompositeNumberBehaviours::CompositeMethods, Add, Multiply, Max, Min, Or, And)

}
