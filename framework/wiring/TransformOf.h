#pragma once
#include "framework/Framework.h"

namespace framework {

/// Where scenes may hand over an object or anything on it: its transform. None for anything else.
inline Transform* TransformOf(const EngineObject* thing)
{
    if (const auto* component = thing ? thing->As<Component>() : nullptr)
        return component->transform;
    const auto* object = thing ? thing->As<SceneObject>() : nullptr;
    return object ? object->transform : nullptr;
}

}
