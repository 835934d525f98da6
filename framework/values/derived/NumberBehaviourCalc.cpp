/*
 * Runs a chain of operations over a first number and keeps the outcome in `result`, which readers
 * get without a new calculation. Enabling, or a change of an operand that is followed, leads
 * through OnSourceChanged to Calculate, which stores the outcome before reporting it. The loop
 * guard wraps that path, since a report can come back to an operand.
 */
#include "framework/values/derived/DerivedNumber.h"
#include "framework/values/derived/LoopGuard.h"

namespace framework {

/// Reckons from left to right with numbers and constants.
class NumberBehaviourCalc : public DerivedNumber
{
public:
    /// A constant, or the number behaviour that is given.
    struct NumberSource
    {
        Ref<NumberBehaviour> numberBehaviour;
        float number = 0;

        float Number() const { return NumberBehaviour::Get(numberBehaviour, number); }
        std::string ToString() const { return numberBehaviour ? numberBehaviour->Name() : ToText(number); }

        DESCRIBE(NumberSource, void, (numberBehaviour, number))
    };
    struct Expression
    {
        // The order must match the signs in Expression::ToString, which are looked up by these
        // values.
        enum class OperationType
        {
            Add,
            Substract,
            Multiply,
            Divide,
            Modulus,
            Max,
            Min
        };
        OperationType operation = OperationType::Add;
        NumberSource number;

        float ResultFrom(float left) const;
        std::string ToString() const;

        DESCRIBE(Expression, void, (operation, number))
    };

    NumberSource number;
    std::vector<Expression> expressions;

    // No operation binds tighter than another: 2, then + 3, then × 4 gives 20, not 14. Without
    // expressions the result is the first number.
    void Calculate()
    {
        float all = number.Number();
        for (const Expression& expression : expressions)
            all = expression.ResultFrom(all);
        // The exchange stores the new result and hands back the old one, so the amount is new
        // minus old.
        const float amount = all - std::exchange(result, all);
        OnValueAsFloatChanged(amount);
    }

    /// The formula, for designers.
    std::string ToString() const override
    {
        if (expressions.empty())
            return "= " + number.ToString();
        std::string text = number.ToString() + expressions.front().ToString();
        // Brackets around all that came before show the order of reckoning, as in "(2 + 3) × 4".
        for (size_t i = 1; i < expressions.size(); ++i)
            text = "(" + text + ")" + expressions[i].ToString();
        return text;
    }

protected:
    void Follow(bool on) override
    {
        // Goes by the operands as they are now, so one that is replaced while followed has to be
        // let go before the swap.
        Listen(number.numberBehaviour, on);
        for (const Expression& expression : expressions)
            Listen(expression.number.numberBehaviour, on);
    }
    void OnSourceChanged(NumberBehaviour*, float) override
    {
        loopGuard.Run(*this, [this] { Calculate(); });
    }

private:
    LoopGuard loopGuard;

    DESCRIBE(NumberBehaviourCalc, DerivedNumber, (number, expressions), (Calculate, ToString))
};
DESCRIBE_ENUM(
    NumberBehaviourCalc::Expression::OperationType, Add, Substract, Multiply, Divide, Modulus, Max, Min)

float NumberBehaviourCalc::Expression::ResultFrom(float left) const
{
    const float right = number.Number();
    switch (operation) {
    case OperationType::Add:
        return left + right;
    case OperationType::Substract:
        return left - right;
    case OperationType::Multiply:
        return left * right;
    case OperationType::Divide:
        return left / right;
    case OperationType::Modulus:
        // The remainder takes the sign of the left side: -5 and 3 give -2.
        return std::fmod(left, right);
    case OperationType::Max:
        return std::max(left, right);
    case OperationType::Min:
        return std::min(left, right);
    }
    return 0;
}

std::string NumberBehaviourCalc::Expression::ToString() const
{
    static constexpr const char* signs[] = {" + ", " - ", " × ", " ÷ ", " % ", " MAX ", " MIN "};
    return signs[static_cast<int>(operation)] + number.ToString();
}

}
