#include "framework/scene/InitializationScenesLoader.h"

namespace framework {

// A game that begins with a scene's file, as tests and benchmarks do, has nothing but what stands there.
static const StartUpWork load{StartUpWork::AfterFirstScene, [] {
    if (!Scenes::Active().Name().ends_with(".yaml"))
        InitializationScenesLoader::LoadInitializationScenes();
}};

void InitializationScenesLoader::LoadInitializationScenes()
{
    const auto asset = Resources::Load<InitializationScenesLoader>(ResourceName);
    if (!asset)
        return;
    for (const std::string& name : asset->sceneNames)
        if (!Scenes::IsLoaded(name))
            Scenes::Load(name, LoadMode::Additive);
}

}
