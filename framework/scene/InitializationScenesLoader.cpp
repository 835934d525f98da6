#include "framework/scene/InitializationScenesLoader.h"
#include "engine/system/Files.h"

namespace framework {

// Tests and benchmarks begin with a scene in the folder of their run, and have nothing but what stands there.
static const StartUpWork load{StartUpWork::AfterFirstScene, [] {
                                  if (!Scenes::Active().Name().starts_with(Files::DataFolder()))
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
