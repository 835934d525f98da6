// The kinds of values that a class can store, and how to reach into each of them at run time.
#pragma once
#include "engine/maths/Color.h"
#include "engine/maths/Curve.h"
#include "engine/maths/Quat.h"
#include "engine/maths/Rect.h"
#include "engine/maths/Vector.h"
#include "engine/text/ToText.h"
#include "engine/types/Ref.h"
#include <bit>

namespace engine {

struct TypeInfo;
class AnyValue;
class AnyRef;
class BoundEventBase;

/// Where the description of a class is found, also of a class that is only declared here. It is made at the
/// first question, by the file that the class is at home in.
struct TypeSlot
{
    const TypeInfo* info = nullptr;
    void (*build)() = nullptr;

    const TypeInfo& Get()
    {
        if (!info) [[unlikely]]
            Build();
        return *info;
    }
    void Build(); ///< Fails loudly when nobody described the class.
};
template<class T>
inline TypeSlot typeSlot;

struct EnumInfo
{
    struct Value
    {
        std::string_view name;
        int value;
    };
    std::string_view compilerName, spelling;
    std::vector<Value> values; ///< In the order of the unsigned numbers, so that -1 comes last.

    EnumInfo(std::string_view compilerName, std::string_view spelling, std::initializer_list<Value> values);
    std::string_view NameOf(int value) const; ///< Empty for a value that nobody declared.
    const Value* Find(std::string_view name) const;
    std::string FullName() const;
};

/// A set of layers, as a 32-bit mask.
struct LayerMask
{
    uint32_t bits = 0;
    bool Has(int layer) const { return bits >> layer & 1; }
    bool operator==(const LayerMask&) const = default;
};

struct ValueType
{
    enum class Kind : uint8_t
    {
        Bool,
        Int,
        Unsigned,
        Byte,
        Float,
        String,
        OptionalString,
        Enumeration,
        Vec2,
        Vec3,
        Vec4,
        Vec2Int,
        Rect,
        Rotation,
        Color,
        Color32,
        LayerMask,
        Curve,
        Gradient,
        Reference,
        AnyReference,
        AnyValue,
        Record,
        SharedRecord,
        List,
        Event,
    };

    Kind kind;
    uint32_t size;
    bool isPlain; ///< Copied byte by byte; references and records are looked at apart.
    void (*construct)(void*);
    void (*destruct)(void*);
    void (*assign)(void* to, const void* from);

    TypeSlot* type = nullptr; ///< Of a reference or record.
    const EnumInfo& (*enumeration)() = nullptr;
    const ValueType* element = nullptr; ///< Of a list.
    size_t (*count)(const void*) = nullptr;
    void* (*at)(void*, size_t) = nullptr; ///< A list's element, or the record that a shared pointer holds.
    void (*resize)(void*, size_t) = nullptr;
    void (*share)(void*, std::shared_ptr<void>) = nullptr;

    const TypeInfo& Type() const { return type->Get(); }
};

template<class T>
struct ValueTraits;
template<class T>
concept HasValueTraits = requires
{
    ValueTraits<T>::kind;
};

template<class T, ValueType::Kind k>
struct SimpleTraits
{
    static constexpr auto kind = k;
    static constexpr void Complete(ValueType&) {}
};

#define VALUE_KIND(T, k)                                                                                     \
    template<>                                                                                               \
    struct ValueTraits<T> : SimpleTraits<T, ValueType::Kind::k>                                              \
    {                                                                                                        \
    };
VALUE_KIND(bool, Bool)
VALUE_KIND(int, Int)
VALUE_KIND(unsigned, Unsigned)
VALUE_KIND(uint8_t, Byte)
VALUE_KIND(float, Float)
VALUE_KIND(std::string, String)
VALUE_KIND(std::optional<std::string>, OptionalString)
VALUE_KIND(Vec2, Vec2)
VALUE_KIND(Vec3, Vec3)
VALUE_KIND(Vec4, Vec4)
VALUE_KIND(Vec2Int, Vec2Int)
VALUE_KIND(Rect, Rect)
VALUE_KIND(Quat, Rotation)
VALUE_KIND(Color, Color)
VALUE_KIND(Color32, Color32)
VALUE_KIND(LayerMask, LayerMask)
VALUE_KIND(Curve, Curve)
VALUE_KIND(Gradient, Gradient)
VALUE_KIND(AnyRef, AnyReference)
VALUE_KIND(AnyValue, AnyValue)
#undef VALUE_KIND

template<class T>
requires std::is_enum_v<T>
struct ValueTraits<T>
{
    static_assert(sizeof(T) == sizeof(int), "stored enumerations are ints");
    static constexpr auto kind = ValueType::Kind::Enumeration;
    static constexpr void Complete(ValueType& value)
    {
        value.enumeration = []() -> const EnumInfo& { return DescribeEnum(static_cast<T*>(nullptr)); };
    }
};

template<class T>
struct ValueTraits<Ref<T>>
{
    static constexpr auto kind = ValueType::Kind::Reference;
    static constexpr void Complete(ValueType& value) { value.type = &typeSlot<T>; }
};

template<class T>
requires requires { typename T::Described; }
struct ValueTraits<T>
{
    static constexpr auto kind = ValueType::Kind::Record;
    static constexpr void Complete(ValueType& value) { value.type = &typeSlot<T>; }
};

template<class T>
struct ValueTraits<std::shared_ptr<T>>
{
    static constexpr auto kind = ValueType::Kind::SharedRecord;
    static constexpr void Complete(ValueType& value)
    {
        value.type = &typeSlot<T>;
        value.at = [](void* held, size_t) -> void* { return static_cast<std::shared_ptr<T>*>(held)->get(); };
        value.share = [](void* held, std::shared_ptr<void> record) {
            *static_cast<std::shared_ptr<T>*>(held) = std::static_pointer_cast<T>(std::move(record));
        };
    }
};

template<class T>
inline constexpr ValueType valueType = [] {
    using Traits = ValueTraits<T>;
    ValueType value{Traits::kind, sizeof(T),
        std::is_trivially_copyable_v<T> && Traits::kind != ValueType::Kind::Record,
        [](void* place) { new (place) T(); }, [](void* place) { static_cast<T*>(place)->~T(); },
        [](void* to, const void* from) {
            if constexpr (std::is_copy_assignable_v<T>)
                *static_cast<T*>(to) = *static_cast<const T*>(from);
        }};
    Traits::Complete(value);
    return value;
}();

template<class T>
struct ValueTraits<std::vector<T>>
{
    static_assert(
        !std::is_same_v<T, bool>, "a list of bools has no elements to point at; store bytes or a record");
    static constexpr auto kind = ValueType::Kind::List;
    static constexpr void Complete(ValueType& value)
    {
        value.element = &valueType<T>;
        value.count = [](const void* list) { return static_cast<const std::vector<T>*>(list)->size(); };
        value.at = [](void* list, size_t i) -> void* { return &(*static_cast<std::vector<T>*>(list))[i]; };
        value.resize = [](void* list, size_t count) { static_cast<std::vector<T>*>(list)->resize(count); };
    }
};

template<class T, size_t n>
struct ValueTraits<std::array<T, n>>
{
    static constexpr auto kind = ValueType::Kind::List;
    static constexpr void Complete(ValueType& value)
    {
        value.element = &valueType<T>;
        value.count = [](const void*) { return n; };
        value.at = [](void* list, size_t i) -> void* { return &(*static_cast<std::array<T, n>*>(list))[i]; };
        value.resize = [](void*, size_t) {};
    }
};

/// How an operation's argument is kept until the call: a pointer as a handle, a view as a text.
template<class T>
struct StorableOf
{
    using Type = T;
};
template<class T>
struct StorableOf<T*>
{
    using Type = Ref<std::remove_const_t<T>>;
};
template<>
struct StorableOf<std::string_view>
{
    using Type = std::string;
};
template<class T>
using Storable = typename StorableOf<T>::Type;

/// An enumeration reads as its value's name, or as the number of a value that nobody declared.
template<class T>
requires std::is_enum_v<T>
struct TextForm<T>
{
    static std::string Of(T value)
    {
        const std::string_view name = DescribeEnum(static_cast<T*>(nullptr)).NameOf(static_cast<int>(value));
        return name.empty() ? std::to_string(static_cast<int>(value)) : std::string(name);
    }
};
template<class T>
struct TextForm<Ref<T>>
{
    static std::string Of(const Ref<T>& value) { return ToText(value.Get()); }
};

/// Where a data member lies in its class: what a pointer to it holds.
template<class Value, class Owner>
uint32_t OffsetOf(Value Owner::*member)
{
    static_assert(sizeof(member) == sizeof(std::ptrdiff_t));
    return static_cast<uint32_t>(std::bit_cast<std::ptrdiff_t>(member));
}

}
