// The one line with which a class tells the engine its stored fields and its operations:
//
//     DESCRIBE(FlickeringLamp, Component, (light, brightness, onBroken), (Break, (void (float)) Brightness))
//     DESCRIBE(Range, void, (min, max))                  a plain record
//     DESCRIBE_ENUM(Door::State, Open, Closed)           beside an enumeration, outside of its class
//
// Scenes, assets, saved games, copying, bound events and calls by name all read this description.
// Facts about a class are static members that the description looks for:
//     static constexpr int runOrder = -100;                    when its hooks run, see docs/frame.md
//     using Requires = Classes<Rigidbody>;                     what is added along with it
//     static constexpr bool isBehaviour = false;               an engine part rather than behaviour
//     static constexpr FormerName formerNames[] = {{"key", "defaultText"}};
#pragma once
#include "engine/types/Type.h"

// The file that gathers headers without a .cpp lists them here.
#ifndef HEADERS_WITHOUT_SOURCE
#define HEADERS_WITHOUT_SOURCE ""
#endif

#define DESCRIBE_PARENTHESES ()
#define DESCRIBE_EXPAND(...)                                                                                 \
    DESCRIBE_EXPAND_3(DESCRIBE_EXPAND_3(DESCRIBE_EXPAND_3(DESCRIBE_EXPAND_3(__VA_ARGS__))))
#define DESCRIBE_EXPAND_3(...)                                                                               \
    DESCRIBE_EXPAND_2(DESCRIBE_EXPAND_2(DESCRIBE_EXPAND_2(DESCRIBE_EXPAND_2(__VA_ARGS__))))
#define DESCRIBE_EXPAND_2(...)                                                                               \
    DESCRIBE_EXPAND_1(DESCRIBE_EXPAND_1(DESCRIBE_EXPAND_1(DESCRIBE_EXPAND_1(__VA_ARGS__))))
#define DESCRIBE_EXPAND_1(...) __VA_ARGS__
#define DESCRIBE_EACH(macro, ...) __VA_OPT__(DESCRIBE_EXPAND(DESCRIBE_NEXT(macro, __VA_ARGS__)))
#define DESCRIBE_NEXT(macro, first, ...)                                                                     \
    macro(first) __VA_OPT__(DESCRIBE_AGAIN DESCRIBE_PARENTHESES(macro, __VA_ARGS__))
#define DESCRIBE_AGAIN() DESCRIBE_NEXT
#define DESCRIBE_UNPACK(...) __VA_ARGS__

// An operation is a name, or `(void (float)) Name` for one of several that share it.
#define DESCRIBE_SECOND(first, second, ...) second
#define DESCRIBE_PROBE(...) ~, DESCRIBE_OVERLOAD,
#define DESCRIBE_CHOOSE(...) DESCRIBE_SECOND(__VA_ARGS__)
#define DESCRIBE_OPERATION(operation) DESCRIBE_CHOOSE(DESCRIBE_PROBE operation, DESCRIBE_PLAIN)(operation)
#define DESCRIBE_PLAIN(name) type.template Operation<&Self::name>(#name);
#define DESCRIBE_SPLIT(...) (__VA_ARGS__),
#define DESCRIBE_OVERLOAD(operation) DESCRIBE_OVERLOAD_2(DESCRIBE_SPLIT operation)
#define DESCRIBE_OVERLOAD_2(...) DESCRIBE_OVERLOAD_3(__VA_ARGS__)
#define DESCRIBE_OVERLOAD_3(signature, name)                                                                 \
    type.template Operation<static_cast<::engine::MemberOf<Self, DESCRIBE_UNPACK signature>>(&Self::name)>(  \
        #name);                                                                                              \
    if constexpr (requires(const Self& self) { self.name(); })                                               \
        type.Property(#name, [](const Self& self) { return self.name(); });

#define DESCRIBE_FIELD(name) type.Field(#name, &Self::name);

#define DESCRIBE(Class, Base, fields, ...)                                                                   \
    friend struct ::engine::TypeAccess;                                                                      \
    using Described = Class;                                                                                 \
    template<class Self>                                                                                     \
    static void DescribeTo(::engine::TypeBuilder<Self>& type)                                                \
    {                                                                                                        \
        type.template Begin<Base>(#Class);                                                                   \
        DESCRIBE_EACH(DESCRIBE_FIELD, DESCRIBE_UNPACK fields)                                                \
        __VA_OPT__(DESCRIBE_EACH(DESCRIBE_OPERATION, DESCRIBE_UNPACK __VA_ARGS__))                           \
    }                                                                                                        \
    static inline bool isRegistered = ::engine::Register<Class,                                              \
        ::engine::IsHome(__FILE__, __BASE_FILE__, __INCLUDE_LEVEL__, HEADERS_WITHOUT_SOURCE)>();

#define DESCRIBE_ENUM_VALUE(name) {#name, static_cast<int>(Self::name)},
#define DESCRIBE_ENUM(Enum, ...)                                                                             \
    [[maybe_unused]] inline const ::engine::EnumInfo& DescribeEnum(Enum*)                                    \
    {                                                                                                        \
        using Self = Enum;                                                                                   \
        static const ::engine::EnumInfo info{::engine::CompilerName<Enum>(), #Enum,                          \
            {DESCRIBE_EXPAND(DESCRIBE_EACH(DESCRIBE_ENUM_VALUE, __VA_ARGS__))}};                             \
        return info;                                                                                         \
    }
