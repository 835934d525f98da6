/*
 * Starts with an empty scene, writes the assets as YAML files below the data folder and makes that
 * folder the content folder, then loads the objects as a second scene, which can thus name them.
 */
#pragma once
#include "engine/data/Asset.h"
#include "tests/support/TestGame.h"

/// A game whose assets the test writes itself: by path, what their files say.
class AssetGame : public TestGame
{
public:
    AssetGame(std::initializer_list<std::pair<const char*, const char*>> assets, const std::string& objects,
        const engine::StartUp& startUp = engine::StartUp::Headless())
        : TestGame("", startUp)
    {
        using engine::Files;
        const std::string folder = Files::Join(Files::DataFolder(), "content");
        for (const auto& [path, text] : assets)
            Files::WriteText(Files::Join(folder, std::string(path) + ".yaml"), text);
        engine::Assets::ContentFolder(folder);
        engine::Scenes::Load(Write("second", objects));
        Frames();
    }
    // Runs before the base class quits the frame loop.
    ~AssetGame() { engine::Assets::ContentFolder(""); }
};
