#pragma once
#include "engine/data/Asset.h"
#include "engine/data/TreeReader.h"
#include "tests/pilots/HisPlayer.h"

/// The man alone in the room, lying in its middle with his head to the back wall, and his player.
class EmptyRoom : public PlayGame, public HisPlayer
{
public:
    using PlayGame::Frames;
    using PlayGame::Seconds;

    explicit EmptyRoom(Controls controls = Controls::Pad, double framesPerSecond = 60)
        : PlayGame("playground", Paced(framesPerSecond)), HisPlayer(controls)
    {
        ClearAway();
        Lay({0, 0.01f, 0}, Vec3::Forward);
    }

    /// Waits until he has settled, and the camera too.
    void Lay(Vec3 point, Vec3 forward, Vec3 up = Vec3::Up)
    {
        PutMan(point, forward, up);
        if (controls == Controls::Pad)
            Stick({});
        Seconds(1.5f);
    }
    Rigidbody* Put(const std::string& prop, Vec3 place, float yaw = 0)
    {
        using namespace engine;
        auto* source = static_cast<Template*>(Assets::Find("props/" + prop, TypeOf<Template>()));
        SceneObject* made = Instantiate(source->Root(), place, Quat::Euler(0, yaw, 0));
        Seconds(0.7f);
        return made->GetBelow<Rigidbody>();
    }

private:
    static engine::StartUp Paced(double framesPerSecond)
    {
        engine::StartUp start = Seeded();
        start.frameDelta = 1 / framesPerSecond;
        return start;
    }
};
