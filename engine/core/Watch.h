#pragma once
#include "engine/core/SceneObject.h"

namespace engine {

/// The text of any described value.
std::string TextOf(const ValueType& type, const void* value);

/// The object at a path such as "Player/Walker": the first of that name anywhere in the scene, sleeping ones
/// too, then the nearest below it. None if there is none.
SceneObject* FindObject(std::string_view path);

/// The value at a path such as "Player/Walker/Transform.Position": objects by name, the first
/// of them anywhere in the scene, then a component's class, a field or property, and further into records. A
/// text in brackets says what is missing.
std::string ReadPath(std::string_view path);

}
