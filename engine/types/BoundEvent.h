#pragma once
#include "engine/types/AnyValue.h"
#include "engine/types/Event.h"

namespace engine {

/// A value of any storable kind, kept until an operation is called with it. Copies share the value.
class Argument
{
public:
    Argument() = default;
    explicit Argument(const ValueType& type);
    Argument(const ValueType& type, const void* value) : Argument(type)
    {
        type.assign(this->value.get(), value);
    }

    const ValueType* Type() const { return type; }
    void* Value() const { return value.get(); }

private:
    const ValueType* type = nullptr;
    std::shared_ptr<void> value;
};

/// The engine thing behind a handle to a class or interface.
EngineObject* ObjectOf(const RefBase& reference, const TypeInfo& type);
/// How well a value fits an operation's argument: 0 not at all, the best being the very same type.
int Fit(const ValueType& from, const void* value, const ValueType& to);
/// Turns a value into the other type; the place must hold a constructed value of it.
void Convert(const ValueType& from, const void* value, const ValueType& to, void* place);
/// Calls the operation, turning the value into what it takes.
void Call(EngineObject& target, const Operation& operation, const ValueType* type = nullptr,
    const void* value = nullptr);

/// A call that scene data binds to an event: an operation of some object, with a constant, the event's own
/// argument or nothing.
struct BoundCall
{
    Ref<EngineObject> target;
    const Operation* operation = nullptr;
    bool passesArgument = false;
    Argument constant;
};

class BoundEventBase
{
public:
    std::vector<BoundCall> calls;

    /// Removes the calls bound in data.
    void ClearCalls() { calls.clear(); }

protected:
    void RaiseCalls(const ValueType* type, const void* argument) const;
};

/// An event that designers bind in scenes and assets; code can subscribe too. It takes one argument or none.
template<class... Taken>
class BoundEvent : public BoundEventBase
{
    static_assert(sizeof...(Taken) <= 1);

public:
    void Raise(Taken... arguments) const
    {
        if (!calls.empty()) {
            if constexpr (sizeof...(Taken) == 0) {
                RaiseCalls(nullptr, nullptr);
            } else {
                const Stored stored(arguments...);
                RaiseCalls(TakenType(), &stored);
            }
        }
        handlers.Raise(arguments...);
    }

    template<class Receiver, class Function>
    void Add(const Receiver& receiver, Function function)
    {
        handlers.Add(receiver, function);
    }
    [[nodiscard]] EventToken Add(std::function<void(Taken...)> function)
    {
        return handlers.Add(std::move(function));
    }
    template<class Receiver, class Function>
    void Remove(const Receiver& receiver, Function function)
    {
        handlers.Remove(receiver, function);
    }
    void Clear()
    {
        ClearCalls();
        handlers.Clear();
    }
    /// Whether anything is bound, in data or by code.
    explicit operator bool() const { return !calls.empty() || handlers; }

    /// What kind of value the event carries, or none.
    static constexpr const ValueType* TakenType()
    {
        if constexpr (sizeof...(Taken) == 0)
            return nullptr;
        else
            return &valueType<Stored>;
    }

private:
    using Stored = Storable<std::remove_cvref_t<std::tuple_element_t<0, std::tuple<Taken..., int>>>>;
    Event<Taken...> handlers;
};

template<class T>
requires std::is_base_of_v<BoundEventBase, T>
struct ValueTraits<T>
{
    static constexpr auto kind = ValueType::Kind::Event;
    static constexpr void Complete(ValueType& value) { value.element = T::TakenType(); }
};

}
