// What stands behind a Scene handle, and the lists that searches use. Inside the engine only.
#pragma once
#include "engine/core/Census.h"
#include "engine/core/SceneObject.h"

namespace engine {

class SceneData
{
public:
    SceneData(std::string name, int index);

    std::string name;
    int index;
    uint32_t number;
    std::vector<SceneObject*> roots;
    Scene Handle() const { return Scene(number); }
};

class Tags
{
public:
    static int NumberOf(std::string_view name);
    static int Find(std::string_view name); ///< -1 if nobody ever used it.
    static const std::string& NameOf(int number);
};

}
