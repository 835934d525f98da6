#include "framework/scene/InitializationScenesLoader.h"

namespace framework {

static const StartUpWork load{
    StartUpWork::AfterFirstScene, InitializationScenesLoader::LoadInitializationScenes};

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
