#include "engine/rendering/Environment.h"
#include "engine/core/SceneObject.h"
#include "engine/rendering/draw/Drawing.h"

namespace engine {

static std::vector<Environment*> environments;

void Environment::OnEnable() { environments.push_back(this); }
void Environment::OnDisable() { std::erase(environments, this); }

Environment* Environment::Find()
{
    for (Environment* environment : environments)
        if (environment->object->Scene() == Scenes::Active())
            return environment;
    return nullptr;
}

Environment* Environment::Current()
{
    Environment* found = Find();
    return found ? found : SceneObject::Make("Environment")->Add<Environment>();
}

void Environment::UpdateLighting() { Drawing::RedrawReflections(); }

}
