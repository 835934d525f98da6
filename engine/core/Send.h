#pragma once
#include "engine/core/SceneObject.h"

namespace engine {

enum class Reach
{
    Object,
    Below,
    Above
};

void SendValue(SceneObject* object, std::string_view operation, const ValueType* type, const void* value,
    Reach reach, bool isRequired);

/// Calls the operation of that name on every component that has one: on the object, with its active
/// descendants or with all its ancestors. Required: an error is logged when nobody answers.
inline void Send(
    SceneObject* object, std::string_view operation, Reach reach = Reach::Object, bool isRequired = false)
{
    SendValue(object, operation, nullptr, nullptr, reach, isRequired);
}
template<class T>
requires(!std::is_same_v<T, Reach>) void Send(SceneObject* object, std::string_view operation,
    const T& argument, Reach reach = Reach::Object, bool isRequired = false)
{
    using Stored = Storable<std::decay_t<T>>;
    const Stored stored(argument);
    SendValue(object, operation, &valueType<Stored>, &stored, reach, isRequired);
}
inline void Send(SceneObject* object, std::string_view operation, const char* text,
    Reach reach = Reach::Object, bool isRequired = false)
{
    Send(object, operation, std::string(text), reach, isRequired);
}

}
