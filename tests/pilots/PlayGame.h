#pragma once
#include "engine/input/InputScript.h"
#include "engine/physics/Rigidbody.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/Player.h"
#include "tests/support/TestGame.h"

/// A scene of the game itself, played without a window.
class PlayGame : public TestGame
{
public:
    explicit PlayGame(const std::string& scene, engine::StartUp startUp = engine::StartUp::Headless())
        : TestGame("", std::move(startUp))
    {
        engine::Scenes::End();
        hasBegun = engine::Scenes::Begin(scene);
    }

    /// RANDOM_SEED=7 gives another game.
    static engine::StartUp Seeded()
    {
        engine::StartUp start = engine::StartUp::Headless();
        if (const char* seed = std::getenv("RANDOM_SEED"))
            start.seed = std::atoi(seed);
        return start;
    }

    void Seconds(float seconds)
    {
        Frames(static_cast<int>(seconds / engine::StartUp::Current().frameDelta + 0.5));
    }

    /// Written as in a script file.
    static void Play(std::string_view script)
    {
        engine::FileErrors errors("script");
        engine::InputScript steps = engine::InputScript::Read(script, errors);
        ASSERT_TRUE(errors.IsEmpty()) << errors.Messages().front();
        engine::InputScript::Play(std::move(steps));
    }

    /// As the hand of a clock points, in radians.
    static engine::Vec2 Direction(float angle) { return {std::sin(angle), std::cos(angle)}; }

    /// Pushes the gamepad's left stick there and holds it; up is (0, 1).
    static void Stick(engine::Vec2 to)
    {
        Play("- {frame: 1, connect: 0}\n"
             "- {frame: 2, pad: 0, axis: LeftX, value: " +
            std::to_string(to.x) +
            "}\n"
            "- {frame: 2, pad: 0, axis: LeftY, value: " +
            std::to_string(to.y) + "}");
    }

    static void PutMan(engine::Vec3 point, engine::Vec3 forward, engine::Vec3 up = engine::Vec3::Up)
    {
        game::Player::Instance()->Walker()->Crawler()->TeleportTo(
            point, engine::Quat::Look(forward, up), true);
    }

    /// Leaves the room with its rug, window and shelf to the man, and to one other thing if he needs it.
    void ClearAway(std::string_view butFor = "")
    {
        for (engine::SceneObject* root : engine::Scenes::Active().Roots())
            if (const std::string& name = root->Name(); root->HasTag("Prop") && name != butFor &&
                name != "Rug" && name != "Window" && name != "Shelf")
                engine::Destroy(root);
        Frames();
    }

    static std::vector<engine::Rigidbody*> Bodies()
    {
        std::vector<engine::Rigidbody*> bodies;
        for (engine::SceneObject* root : engine::Scenes::Active().Roots())
            for (engine::Rigidbody* body : root->GetAllBelow<engine::Rigidbody>())
                bodies.push_back(body);
        return bodies;
    }
    /// All bodies but the man's own.
    static std::vector<engine::Rigidbody*> Props()
    {
        std::vector<engine::Rigidbody*> bodies = Bodies();
        std::erase_if(bodies, [](const engine::Rigidbody* body) { return body->GetAbove<game::Player>(); });
        return bodies;
    }
    static bool IsInTheRoom(engine::Vec3 at)
    {
        return std::abs(at.x) < 4 && at.y > 0 && at.y < 4 && std::abs(at.z) < 3;
    }
};
