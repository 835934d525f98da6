// What the engine knows of a class at run time: its name, bases, stored fields and operations.
#pragma once
#include "engine/types/Value.h"

namespace engine {

class Component;
class EngineObject;
struct TypeInfo;

/// A stored field, at a fixed place in its object.
struct Field
{
    std::string_view name;
    const ValueType* value;
    uint32_t offset;

    void* In(void* object) const { return static_cast<char*>(object) + offset; }
    const void* In(const void* object) const { return static_cast<const char*>(object) + offset; }
};

/// Something that scenes, events and messages may call by name, with one argument or none.
struct Operation
{
    std::string_view name;
    const ValueType* argument; ///< None: called without one.
    void (*call)(void* object, void* argument);
};

/// A value that can be read by name though nothing stores it.
struct Property
{
    std::string_view name;
    const ValueType* value;
    void (*read)(const void* object, void* result);
};

/// The hooks that a class really has; the others cost it nothing.
enum class Hook : uint32_t
{
    Start = 1,
    PhysicsStep = 2,
    Frame = 4,
    AfterFrame = 8,
    Gui = 16,
    Contact = 32,
    Trigger = 64,
    Create = 128,
    Enable = 256,
    Disable = 512,
    Destroy = 1024,
    App = 2048,
    Authored = 4096,
    Deactivated = 8192,
};

struct FormerName
{
    std::string_view old, now;
};

/// Classes that are added to an object before the class that asks for them.
template<class... T>
struct Classes
{
};

/// How the stored fields of a class are copied: in runs of plain bytes, and one by one where there is more to
/// it.
struct CopyPlan
{
    struct Run
    {
        uint32_t offset, size;
    };
    std::vector<Run> runs;
    std::vector<Field> others;
};

struct TypeInfo
{
    std::string name;     ///< "FlickeringLamp", as files and log lines say it.
    std::string fullName; ///< "game.FlickeringLamp", "game.Door+State"
    const TypeInfo* base = nullptr;
    std::vector<const TypeInfo*> ancestors; ///< The class itself comes last.
    std::vector<Field> fields;              ///< Those of the bases first, then in the order of the class.
    std::vector<Operation> operations;      ///< Its own first, then those of the bases.
    std::vector<Property> properties;
    std::vector<FormerName> formerNames;
    std::vector<const TypeInfo& (*)()> required; ///< Classes that are added along with it.
    uint32_t size = 0;
    uint32_t hooks = 0;
    int runOrder = 0;
    bool isBehaviour = true;
    bool isLayoutElement = false;
    bool isAbstract = false;
    bool isObject = false; ///< An EngineObject, not a plain record.
    mutable std::unique_ptr<CopyPlan> copyPlan;
    mutable uint32_t group = 0; ///< Its place among the classes that have components, from 1.

    void* (*create)() = nullptr;
    void (*destroy)(void*) = nullptr;
    std::shared_ptr<void> (*createShared)() = nullptr;
    void* (*cast)(EngineObject*) = nullptr; ///< The object as this class or interface, or none.
    EngineObject* (*back)(void*) = nullptr; ///< From an interface to the object that has it.
    void (*beforeSerialize)(void*) = nullptr;
    void (*afterDeserialize)(void*) = nullptr;
    std::string (*text)(const void*) = nullptr;
    const std::type_info& (*exact)(const void*) = nullptr; ///< What a polymorphic record really is.

    bool Is(const TypeInfo& other) const
    {
        size_t depth = other.ancestors.size() - 1;
        return depth < ancestors.size() && ancestors[depth] == &other;
    }
    bool Has(Hook hook) const { return hooks & static_cast<uint32_t>(hook); }
    /// The description of what a record of this class or a derived one really is.
    const TypeInfo& Exact(const void* record) const;
    const Field* FindField(std::string_view name) const;
    const Property* FindProperty(std::string_view name) const;
    /// The operation of that name that takes the value, by the rules for overloads; the argument may be none.
    const Operation* FindOperation(
        std::string_view name, const ValueType* argument, const void* value = nullptr) const;
};

template<class T>
T* CastTo(EngineObject* object);
template<class T>
EngineObject* ObjectBehind(T* thing);

/// The description of a class.
template<class T>
const TypeInfo& TypeOf()
{
    return typeSlot<T>.Get();
}

/// All described classes of the program.
class Types
{
public:
    /// By short name, or with outer classes or namespaces when the short one isn't unique; none if unknown.
    static const TypeInfo* Find(std::string_view name);
    static const std::vector<const TypeInfo*>& All();
    /// The most derived description of a polymorphic record.
    static const TypeInfo* Exact(const std::type_info& type);

    /// Notes a class whose description is still to be made.
    static void Add(void (*build)());
    static void BuildAll();
};

template<class Class, class Signature>
struct MemberPointer;
template<class Class, class Result, class... Arguments>
struct MemberPointer<Class, Result(Arguments...)>
{
    using Type = Result (Class::*)(Arguments...);
};
template<class Class, class Result, class... Arguments>
struct MemberPointer<Class, Result(Arguments...) const>
{
    using Type = Result (Class::*)(Arguments...) const;
};
template<class Class, class Signature>
using MemberOf = typename MemberPointer<Class, Signature>::Type;

/// The friend through which descriptions reach private members.
struct TypeAccess
{
    template<class T, class Builder>
    static void Describe(Builder& builder)
    {
        T::DescribeTo(builder);
    }
    template<class T>
    static constexpr bool isDescribed = requires
    {
        typename T::Described;
    }
    &&std::is_same_v<typename T::Described, T>;
    template<class T>
    static void* Create()
    {
        return new T();
    }
    template<class T>
    static uint32_t Hooks();
};

void BeginType(
    TypeInfo& info, std::string_view compilerName, std::string_view name, const TypeInfo* base, size_t size);
void AddField(TypeInfo& info, const Field& field);
void AddOperation(TypeInfo& info, const Operation& operation);
void AddProperty(TypeInfo& info, const Property& property);
void ExactType(TypeInfo& info, const std::type_info& type);

template<class T>
void BuildType();
/// Classes made of a template have no home: they are described along with the first class that derives from
/// them.
template<class T>
inline constexpr bool isMadeOfTemplate = CompilerName<T>().ends_with('>');

/// Fills the description of a class while its DescribeTo runs.
template<class Self>
class TypeBuilder
{
public:
    explicit TypeBuilder(TypeInfo& info) : info(info) {}

    template<class Base>
    void Begin(std::string_view name)
    {
        const TypeInfo* base = nullptr;
        if constexpr (!std::is_void_v<Base>) {
            static_assert(std::is_base_of_v<Base, Self>);
            if constexpr (isMadeOfTemplate<Base>)
                BuildType<Base>();
            base = &TypeOf<Base>();
        }
        BeginType(info, CompilerName<Self>(), name, base, sizeof(Self));
        info.isAbstract = std::is_abstract_v<Self>;
        if constexpr (std::is_base_of_v<EngineObject, Self>)
            info.isObject = true;
        else if constexpr (std::is_polymorphic_v<Self>) {
            ExactType(info, typeid(Self));
            info.exact = [](const void* self) -> const std::type_info& {
                return typeid(*static_cast<const Self*>(self));
            };
        }
        if constexpr (!std::is_abstract_v<Self> && std::is_default_constructible_v<Self>) {
            info.create = &TypeAccess::Create<Self>;
            info.destroy = [](void* object) { delete static_cast<Self*>(object); };
            if constexpr (!std::is_base_of_v<EngineObject, Self>)
                info.createShared = []() -> std::shared_ptr<void> { return std::make_shared<Self>(); };
        }
        if constexpr (std::is_polymorphic_v<Self>) {
            info.cast = [](EngineObject* object) -> void* { return CastTo<Self>(object); };
            info.back = [](void* self) -> EngineObject* { return ObjectBehind(static_cast<Self*>(self)); };
        }
        if constexpr (std::is_base_of_v<Component, Self>)
            info.hooks = TypeAccess::Hooks<Self>();
        if constexpr (requires { Self::runOrder; })
            info.runOrder = Self::runOrder;
        if constexpr (requires { Self::isBehaviour; })
            info.isBehaviour = Self::isBehaviour;
        if constexpr (requires { Self::isLayoutElement; })
            info.isLayoutElement = Self::isLayoutElement;
        if constexpr (requires { Self::formerNames; })
            info.formerNames.assign(std::begin(Self::formerNames), std::end(Self::formerNames));
        if constexpr (requires { typename Self::Requires; })
            Require(typename Self::Requires());
        if constexpr (requires(Self & self) { self.OnBeforeSerialize(); })
            info.beforeSerialize = [](void* self) { static_cast<Self*>(self)->OnBeforeSerialize(); };
        if constexpr (requires(Self & self) { self.OnAfterDeserialize(); })
            info.afterDeserialize = [](void* self) { static_cast<Self*>(self)->OnAfterDeserialize(); };
        if constexpr (requires(const Self& self) { self.ToString(); } &&
            !std::is_base_of_v<EngineObject, Self>)
            info.text = [](const void* self) -> std::string {
                return static_cast<const Self*>(self)->ToString();
            };
    }

    template<class Value, class Owner>
    void Field(std::string_view name, Value Owner::*member)
    {
        AddField(info, {name, &valueType<Value>, OffsetOf(static_cast<Value Self::*>(member))});
    }

    template<auto member>
    void Operation(std::string_view name)
    {
        AddOperation<member>(name, member);
    }

    template<class Reader>
    void Property(std::string_view name, Reader)
    {
        using Value = std::remove_cvref_t<decltype(Reader()(std::declval<const Self&>()))>;
        if constexpr (std::is_pointer_v<Value>)
            ThingProperty<std::remove_cv_t<std::remove_pointer_t<Value>>>(name, Reader());
        else if constexpr (HasValueTraits<Storable<Value>>)
            AddProperty(info, {name, &valueType<Storable<Value>>, [](const void* self, void* result) {
                                   *static_cast<Storable<Value>*>(result) =
                                       Reader()(*static_cast<const Self*>(self));
                               }});
    }

private:
    // A class that is only declared where this is compiled can't be told of.
    template<class Thing, class Reader>
    void ThingProperty(std::string_view name, Reader)
    {
        if constexpr (requires { sizeof(Thing); })
            if constexpr (std::is_base_of_v<EngineObject, Thing>)
                AddProperty(info, {name, &valueType<Ref<Thing>>, [](const void* self, void* result) {
                                       *static_cast<Ref<Thing>*>(result) =
                                           const_cast<Thing*>(Reader()(*static_cast<const Self*>(self)));
                                   }});
    }
    template<auto member, class Owner, class Result>
    void AddOperation(std::string_view name, Result (Owner::*)())
    {
        engine::AddOperation(
            info, {name, nullptr, [](void* self, void*) { (static_cast<Self*>(self)->*member)(); }});
    }
    template<auto member, class Owner, class Result>
    void AddOperation(std::string_view name, Result (Owner::*)() const)
    {
        if constexpr (std::is_void_v<Result>)
            engine::AddOperation(
                info, {name, nullptr, [](void* self, void*) { (static_cast<Self*>(self)->*member)(); }});
        else
            Property(name, [](const Self& self) { return (self.*member)(); });
    }
    template<auto member, class Owner, class Result, class Argument>
    void AddOperation(std::string_view name, Result (Owner::*)(Argument))
    {
        AddWithArgument<member, Argument>(name);
    }
    template<auto member, class Owner, class Result, class Argument>
    void AddOperation(std::string_view name, Result (Owner::*)(Argument) const)
    {
        AddWithArgument<member, Argument>(name);
    }
    template<auto member, class Argument>
    void AddWithArgument(std::string_view name)
    {
        using Stored = Storable<std::remove_cvref_t<Argument>>;
        engine::AddOperation(info, {name, &valueType<Stored>, [](void* self, void* argument) {
                                        (static_cast<Self*>(self)->*member)(*static_cast<Stored*>(argument));
                                    }});
    }
    template<class... T>
    void Require(Classes<T...>)
    {
        (info.required.push_back(&TypeOf<T>), ...);
    }

    TypeInfo& info;
};

template<class T>
void BuildType()
{
    static_assert(TypeAccess::isDescribed<T>, "the class has no DESCRIBE of its own");
    if (typeSlot<T>.info)
        return;
    auto* info = new TypeInfo();
    typeSlot<T>.info = info;
    TypeBuilder<T> builder(*info);
    TypeAccess::Describe<T>(builder);
}

/// Describing a class takes the compiler some time, so it is done only where the class is at home: in the
/// .cpp of the same name, or for a header without one in the file that gathers those. `file` is where the
/// class stands, `compiled` what is being compiled, `depth` how many includes lie between, and `gathered` a
/// line for each gathered header.
constexpr bool IsHome(std::string_view file, std::string_view compiled, int depth, std::string_view gathered)
{
    auto stem = [](std::string_view path) {
        path.remove_prefix(path.rfind('/') + 1);
        return path.substr(0, path.find('.'));
    };
    if (depth == 0 || stem(file) == stem(compiled))
        return true;
    while (!gathered.empty()) {
        const size_t end = gathered.find('\n');
        if (file.ends_with(gathered.substr(0, end)))
            return true;
        gathered.remove_prefix(end + 1);
    }
    return false;
}

template<class T, bool isHome>
constexpr bool Register()
{
    if constexpr (isHome) {
        typeSlot<T>.build = &BuildType<T>;
        Types::Add(&BuildType<T>);
    }
    return isHome;
}

/// A record without a text of its own reads as its type's name.
template<class T>
requires requires { typename T::Described; }
struct TextForm<T>
{
    static std::string Of(const T&) { return TypeOf<T>().name; }
};

}
