/*
 * Keeps the enabled environments and finds the one in force for the active scene.
 */
#include "engine/rendering/Environment.h"
#include "engine/core/SceneObject.h"
#include "engine/rendering/draw/Drawing.h"
#include "engine/system/App.h"

namespace engine {

static std::vector<Environment*> environments;
static Ref<Environment> authored; ///< Read from a file, but not in force yet.

void Environment::OnAuthored() { authored = this; }

void Environment::OnEnable()
{
    if (authored == this)
        authored = nullptr;
    environments.push_back(this);
}

void Environment::OnDisable() { std::erase(environments, this); }

Environment* Environment::Find()
{
    // Outside play, one that was read but not yet enabled goes before the enabled ones; OnEnable
    // ends that by clearing it.
    if (!App::IsPlaying() && authored)
        return authored;
    for (Environment* environment : environments)
        if (environment->object->Scene() == Scenes::Active())
            return environment;
    return nullptr;
}

Environment* Environment::Current()
{
    Environment* found = Find();
    // Asking can therefore add an object to the scene; Find never does.
    return found ? found : SceneObject::Make("Environment")->Add<Environment>();
}

void Environment::UpdateLighting() { Drawing::RedrawReflections(); }

}
