#pragma once
#include "framework/values/NumberBehaviour.h"

namespace framework {

/// A number that many have a say in without knowing of each other: each adds a number of its own and takes it
/// away again.
class NumberStack
{
public:
    /// What one of them says.
    struct NamedNumber
    {
        std::string name;
        float value = 1;

        std::string ToString() const { return Strings::Format("{0}= {1}", name, value); }

        DESCRIBE(NamedNumber, void, (name, value))
    };
    using Number = std::shared_ptr<NamedNumber>;

    std::vector<Number> numbers;
    std::vector<Ref<NumberBehaviour>> numberBehaviours;

    virtual ~NumberStack() = default;

    /// All of them together.
    float Value() const;

    /// For whoever adds it to the stacks of others, and takes it away again.
    static Number MakeNumber(std::string_view name, float number)
    {
        return std::make_shared<NamedNumber>(NamedNumber{std::string(name), number});
    }

    /// Writes the first number of that name, or adds one.
    void SetNumber(std::string_view name, float number);
    /// Keep what this gives to change its value and to remove it.
    Number AddNumber(std::string_view name, float number);
    Number AddNumber(float number) { return AddNumber("", number); }
    void AddNumber(const Number& number);
    void RemoveNumber(const Number& number);
    void RemoveNumberByName(std::string_view name);
    bool HasNumberWithName(std::string_view name) const { return Find(name); }

    void AddNumberBehaviour(NumberBehaviour* number);
    void RemoveNumberBehaviour(NumberBehaviour* number);
    bool HasNumberBehaviour(const NumberBehaviour* number) const;

    void Clear();
    /// Leaves all where they are, without a say.
    void ResetNumbersToDefault();

    DESCRIBE(NumberStack, void, (numbers, numberBehaviours), (Value))

protected:
    virtual float CombineDefaultNumber() const = 0;
    virtual float CombineStackNumbers(float x, float y) const = 0;

private:
    NamedNumber* Find(std::string_view name) const;
};

/// The sum of its numbers.
class NumberOffsetter : public NumberStack
{
public:
    DESCRIBE(NumberOffsetter, NumberStack, ())

protected:
    float CombineDefaultNumber() const override { return 0; }
    float CombineStackNumbers(float x, float y) const override { return x + y; }
};

/// The product of its numbers.
class NumberScaler : public NumberStack
{
public:
    DESCRIBE(NumberScaler, NumberStack, ())

protected:
    float CombineDefaultNumber() const override { return 1; }
    float CombineStackNumbers(float x, float y) const override { return x * y; }
};

}
