/*
 * Ends whatever scenes ran before and begins the named one, then lets a test step it by seconds
 * and collect its rigid bodies.
 */
#pragma once
#include "engine/physics/Rigidbody.h"
#include "tests/support/TestGame.h"

/// A scene of the game itself, played without a window.
class PlayGame : public TestGame
{
public:
    explicit PlayGame(const std::string& scene)
    {
        engine::Scenes::End();
        hasBegun = engine::Scenes::Begin(scene);
    }

    // Rounds to the nearest whole frame: 0.1 s at 60 frames a second is 6.
    void Seconds(float seconds) { Frames(static_cast<int>(seconds / engine::StartUp::Current().frameDelta + 0.5)); }

    static std::vector<engine::Rigidbody*> Bodies()
    {
        std::vector<engine::Rigidbody*> bodies;
        for (engine::SceneObject* root : engine::Scenes::Active().Roots())
            for (engine::Rigidbody* body : root->GetAllBelow<engine::Rigidbody>())
                bodies.push_back(body);
        return bodies;
    }
};
