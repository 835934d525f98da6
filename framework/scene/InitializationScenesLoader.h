#pragma once
#include "framework/Framework.h"

namespace framework {

/// Names the scenes that belong to every run of the game, whichever scene it starts with.
class InitializationScenesLoader : public DataAsset
{
public:
    static constexpr const char* ResourceName = "initialization_scenes";

    std::vector<std::string> sceneNames{"Initialization"};

    /// Adds those that are missing; done once, after the first scene.
    static void LoadInitializationScenes();

private:
    DESCRIBE(InitializationScenesLoader, DataAsset, (sceneNames))
};

}
