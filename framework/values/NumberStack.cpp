/*
 * Folds two lists, named numbers and watched number components, into one value, starting from the
 * neutral number of the subclass and combining entry by entry. Nothing is cached, so a change made
 * through a kept entry shows in the next read. Entries are shared pointers: adding and removing
 * them goes by identity, while the functions that take a name compare text.
 */
#include "framework/values/NumberStack.h"

namespace framework {

float NumberStack::Value() const
{
    // An empty stack gives just this: 0 for a sum, 1 for a product. A product of 2 and 0.5 runs 1,
    // 2, 1.
    float all = CombineDefaultNumber();
    for (const Number& number : numbers)
        if (number)
            all = CombineStackNumbers(all, number->value);
    for (const Ref<NumberBehaviour>& number : numberBehaviours)
        if (number)
            all = CombineStackNumbers(all, number->ValueAsFloat());
    return all;
}

void NumberStack::SetNumber(std::string_view name, float number)
{
    // Only the first entry of that name is written; later ones of the same name keep their values
    // and still count.
    if (NamedNumber* found = Find(name))
        found->value = number;
    else
        AddNumber(name, number);
}

NumberStack::Number NumberStack::AddNumber(std::string_view name, float number)
{
    // Names aren't checked for duplicates here. The caller's pointer and the one in the list share
    // one entry.
    return numbers.emplace_back(MakeNumber(name, number));
}

void NumberStack::AddNumber(const Number& number)
{
    // Compares pointers, so two entries with equal names and values may both be listed, but the
    // same entry can't be counted twice.
    if (std::find(numbers.begin(), numbers.end(), number) == numbers.end())
        numbers.push_back(number);
}

void NumberStack::RemoveNumber(const Number& number)
{
    if (auto found = std::find(numbers.begin(), numbers.end(), number); found != numbers.end())
        numbers.erase(found);
}

void NumberStack::RemoveNumberByName(std::string_view name)
{
    // Takes out all entries of that name, not just the first.
    std::erase_if(numbers, [name](const Number& number) { return number && number->name == name; });
}

void NumberStack::AddNumberBehaviour(NumberBehaviour* number)
{
    if (number && !HasNumberBehaviour(number))
        numberBehaviours.push_back(number);
}

void NumberStack::RemoveNumberBehaviour(NumberBehaviour* number)
{
    if (number)
        std::erase_if(numberBehaviours, [number](const auto& listed) { return listed == number; });
}

bool NumberStack::HasNumberBehaviour(const NumberBehaviour* number) const
{
    return number &&
        std::any_of(numberBehaviours.begin(), numberBehaviours.end(),
            [number](const auto& listed) { return listed == number; });
}

void NumberStack::Clear()
{
    numbers.clear();
    numberBehaviours.clear();
}

void NumberStack::ResetNumbersToDefault()
{
    // Writes into the shared entries themselves, so an entry that is also listed in another stack
    // changes there too.
    for (const Number& number : numbers)
        if (number)
            number->value = CombineDefaultNumber();
    // This goes through the component's own setter, so its listeners may hear of it, and a smooth
    // number only glides there.
    for (const Ref<NumberBehaviour>& number : numberBehaviours)
        NumberBehaviour::Set(number, CombineDefaultNumber());
}

NumberStack::NamedNumber* NumberStack::Find(std::string_view name) const
{
    for (const Number& number : numbers)
        if (number && number->name == name)
            return number.get();
    return nullptr;
}

}
