#pragma once
#include "engine/types/Describe.h"

namespace engine {

/// Anything the engine keeps track of: scene objects, components, assets. It has a number that no other thing
/// of the run ever gets, a name, and handles to it read as none once it is destroyed.
class EngineObject
{
public:
    EngineObject();
    EngineObject(const EngineObject&) = delete;
    EngineObject& operator=(const EngineObject&) = delete;
    virtual ~EngineObject();

    /// In order of creation, above 0.
    uint32_t Id() const { return key - firstOfRun; }
    /// What handles remember: a place among the living, and a number that no later run in the same process
    /// gives again.
    uint32_t Place() const { return place; }
    uint32_t Key() const { return key; }
    /// False once it has been destroyed, though its memory may live on to the end of the frame.
    bool IsAlive() const { return Living::Is(place, key); }
    const TypeInfo& Type() const { return *type; }

    virtual const std::string& Name() const = 0;
    virtual void Name(std::string value) = 0;
    /// "name (Type)", as log lines show it.
    virtual std::string ToString() const;

    /// This thing as another class or interface, or none.
    template<class T>
    T* As();
    template<class T>
    const T* As() const
    {
        return const_cast<EngineObject*>(this)->As<T>();
    }

protected:
    /// From now on handles to it read as none.
    void EndLife();

private:
    friend class ObjectMaker;
    const TypeInfo* type;
    uint32_t key;
    uint32_t place;
    static inline uint32_t firstOfRun = 0;

    DESCRIBE(EngineObject, void, (), ((void(std::string))Name))
};

/// Makes engine things with their class known from the first line of their constructor on.
class ObjectMaker
{
public:
    static EngineObject* Make(const TypeInfo& type);
    template<class T, class... Arguments>
    static T* Make(Arguments&&... arguments)
    {
        making = &TypeOf<T>();
        return new T(std::forward<Arguments>(arguments)...);
    }
    template<class T>
    static T* MakeAs(const TypeInfo& type)
    {
        making = &type;
        return new T();
    }
    static void ChangeType(EngineObject& object, const TypeInfo& type) { object.type = &type; }
    static void EndLife(EngineObject& object) { object.EndLife(); }
    static void BeginRun(uint32_t lastKey) { EngineObject::firstOfRun = lastKey; }

private:
    friend class EngineObject;
    static inline const TypeInfo* making = nullptr;
};

template<class T>
T* CastTo(EngineObject* object)
{
    if constexpr (std::is_base_of_v<EngineObject, T>)
        return object->Type().Is(TypeOf<T>()) ? static_cast<T*>(object) : nullptr;
    else
        return dynamic_cast<T*>(object);
}

template<class T>
EngineObject* ObjectBehind(T* thing)
{
    if constexpr (std::is_base_of_v<EngineObject, T>)
        return thing;
    else
        return dynamic_cast<EngineObject*>(thing);
}

template<class T>
T* EngineObject::As()
{
    return CastTo<T>(this);
}

}
