// Weak handles to engine things.
#pragma once
#include <compare>
#include <cstdint>
#include <stdexcept>
#include <string>

namespace engine {

class EngineObject;

/// The living things of the program by place; a place holds the id of who lives there, or 0.
class Living
{
public:
    static constexpr uint32_t most = 1u << 22;
    static bool Is(uint32_t place, uint32_t id) { return ids[place] == id; }

private:
    friend class EngineObject;
    // Never touched pages cost no memory, and a fixed address makes the test of a handle one load.
    static inline uint32_t ids[most];
};

/// What reaching for a thing that is none throws; it ends the hook that did it, not the game.
class NoneError : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};
[[noreturn]] void ThrowNone(std::string_view compilerName);

template<class T>
constexpr std::string_view CompilerName()
{
    std::string_view name = __PRETTY_FUNCTION__;
    name.remove_prefix(name.find("T = ") + 4);
    return name.substr(0, name.find_first_of(";]"));
}

/// The part of a handle that doesn't depend on the class.
struct RefBase
{
    void* thing = nullptr;
    uint32_t place = 0;
    uint32_t id = 0;

    bool IsAlive() const { return id != 0 && Living::Is(place, id); }
};

/// A weak handle to an object, component or asset: reads as none once that has been destroyed.
/// Comparing two handles counts a dead one as none; `Same`, hashing and `Order` use the identity, which
/// outlives the thing.
template<class T>
class Ref : public RefBase
{
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* thing)
    {
        if (thing)
            Set(thing, ObjectOf(thing));
    }
    template<class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Ref(const Ref<U>& other)
        : Ref(static_cast<T*>(other.Get()))
    {}
    /// For an interface, whose object is already known.
    Ref(T* thing, const EngineObject* object) { Set(thing, object); }

    T* Get() const { return IsAlive() ? static_cast<T*>(thing) : nullptr; }
    operator T*() const { return Get(); }
    T* operator->() const
    {
        if (!IsAlive()) [[unlikely]]
            ThrowNone(CompilerName<T>());
        return static_cast<T*>(thing);
    }
    T& operator*() const { return *operator->(); }

    /// The identity: above 0 also when the thing has gone, 0 if there never was one.
    uint32_t Identity() const { return id; }
    friend bool Same(const Ref& a, const Ref& b) { return a.id == b.id; }
    /// Order of creation, for sorted lists and maps.
    struct Order
    {
        bool operator()(const Ref& a, const Ref& b) const { return a.id < b.id; }
    };
    struct SameIdentity
    {
        bool operator()(const Ref& a, const Ref& b) const { return a.id == b.id; }
    };

private:
    template<class Object>
    void Set(T* newThing, const Object* object)
    {
        thing = const_cast<std::remove_const_t<T>*>(newThing);
        place = object->Place();
        id = object->Key();
    }
    template<class U>
    static const auto* ObjectOf(U* thing)
    {
        if constexpr (std::is_convertible_v<U*, const EngineObject*>)
            return static_cast<const EngineObject*>(thing);
        else
            return dynamic_cast<const EngineObject*>(thing);
    }
};

/// Makes a handle usable as a key of unordered maps, by identity.
template<class T>
using RefHash = decltype([](const Ref<T>& ref) { return std::hash<uint32_t>()(ref.Identity()); });

}
