#pragma once
#include "engine/types/EngineObject.h"
#include <typeindex>

namespace engine {

/// Any engine thing or any shared record, for code that doesn't care which. A record never counts as
/// destroyed.
class AnyRef
{
public:
    AnyRef() = default;
    AnyRef(std::nullptr_t) {}
    template<class T>
    requires std::is_convertible_v<T*, EngineObject*> AnyRef(T* thing) : object(thing) {}
    template<class T>
    AnyRef(const Ref<T>& thing) : object(static_cast<EngineObject*>(thing.Get()))
    {}
    template<class T>
    AnyRef(std::shared_ptr<T> thing) : type(thing ? &TypeOf<T>() : nullptr), record(std::move(thing))
    {
        if constexpr (std::is_polymorphic_v<T>)
            if (record)
                if (const TypeInfo* exact = Types::Exact(typeid(*static_cast<T*>(record.get()))))
                    type = exact;
    }

    explicit operator bool() const { return object.Get() || record; }
    EngineObject* Object() const { return object; }

    /// The thing as that class, or none.
    template<class T>
    auto As() const
    {
        if constexpr (std::is_base_of_v<EngineObject, T> || !requires { typename T::Described; }) {
            EngineObject* thing = object;
            return thing ? thing->As<T>() : nullptr;
        } else {
            return record && type->Is(TypeOf<T>()) ? std::static_pointer_cast<T>(record) : nullptr;
        }
    }

    /// The very same thing, or both none.
    friend bool operator==(const AnyRef& a, const AnyRef& b)
    {
        return a.object.Get() == b.object.Get() && a.record == b.record;
    }
    std::string ToString() const;

private:
    Ref<EngineObject> object;
    const TypeInfo* type = nullptr;
    std::shared_ptr<void> record;
};

/// A value of whatever kind: what messages carry. A receiver asks for the kind it wants; an int is no float
/// here.
class AnyValue
{
public:
    AnyValue() = default;
    AnyValue(bool value) : value(value) {}
    AnyValue(int value) : value(value) {}
    AnyValue(float value) : value(value) {}
    AnyValue(const char* value) : value(std::string(value)) {}
    AnyValue(std::string value) : value(std::move(value)) {}
    AnyValue(Vec3 value) : value(value) {}
    AnyValue(Color value) : value(value) {}
    AnyValue(AnyRef value) : value(std::move(value)) {}
    template<class T>
    requires std::is_convertible_v<T*, EngineObject*> AnyValue(T* value) : value(AnyRef(value)) {}
    template<class T>
    AnyValue(const Ref<T>& value) : value(AnyRef(value))
    {}
    template<class T>
    AnyValue(std::shared_ptr<T> value) : value(AnyRef(std::move(value)))
    {}

    bool IsNone() const { return std::holds_alternative<std::monostate>(value); }
    /// The value if it is of exactly that kind, else none.
    template<class T>
    const T* If() const
    {
        return std::get_if<T>(&value);
    }
    /// The engine thing or record as that class, or none.
    template<class T>
    auto As() const
    {
        const AnyRef* thing = std::get_if<AnyRef>(&value);
        return thing ? thing->As<T>() : decltype(thing->As<T>())();
    }
    friend bool operator==(const AnyValue& a, const AnyValue& b) { return a.value == b.value; }
    std::string ToString() const;

private:
    std::variant<std::monostate, bool, int, float, std::string, Vec3, Color, AnyRef> value;
};

}
