#pragma once
#include "engine/input/Input.h"
#include "engine/rendering/Camera.h"
#include "engine/text/Format.h"
#include "game/entities/GameEntity.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/limbs/PlayerFeetController.h"
#include "tests/pilots/PlayGame.h"

/// What the player plays with, and nothing else.
enum class Controls
{
    Pad,
    Keys,
    Mouse
};
inline void PrintTo(Controls controls, std::ostream* out)
{
    *out << std::array{"Pad", "Keys", "Mouse"}[static_cast<int>(controls)];
}
inline const auto everyControls = testing::Values(Controls::Pad, Controls::Keys, Controls::Mouse);

/// Has the man do things in whatever scene he is, as one does with those controls.
class HisPlayer
{
public:
    using Vec2 = engine::Vec2;
    using Vec3 = engine::Vec3;
    using Rigidbody = engine::Rigidbody;
    using Condition = std::function<bool()>;
    enum Button
    {
        Right,
        Left,
        Foot,
        Dash,
        Sleep
    };

    explicit HisPlayer(Controls controls) : controls(controls) {}

    static void Frames(int count = 1)
    {
        for (int i = 0; i < count; ++i)
            engine::FrameLoop::Run(engine::StartUp::Current().frameDelta);
    }
    static void Seconds(float seconds)
    {
        Frames(static_cast<int>(seconds / engine::StartUp::Current().frameDelta + 0.5));
    }

    static game::Player& Man() { return *game::Player::Instance(); }
    static game::PlayerBody& Body() { return *Man().Body(); }
    static game::PlayerObjectsPicker& Hands() { return *Man().ObjectsPicker(); }
    static Vec3 At(const Rigidbody* body) { return body->WorldCentreOfMass(); }
    static Vec3 Chest() { return At(Body().chestRigidbody); }
    static Vec3 Hand(Button hand = Right)
    {
        return At(hand == Right ? Body().handRightRigidbody : Body().handLeftRigidbody);
    }

    /// Whether it came true in time.
    bool Until(const Condition& isDone, float seconds)
    {
        for (const float end = engine::Time::Now() + seconds; !isDone(); Frames())
            if (engine::Time::Now() >= end)
                return false;
        return true;
    }

    /// The input is written as in a script: "key: E", "mouse: 0", "pad: 0, button: South".
    void Press(const std::string& input, bool isDown = true)
    {
        PlayGame::Play("- {frame: 1, " + input + (isDown ? ", state: down}" : ", state: up}"));
        Frames(2);
    }
    void Hold(const std::string& input, float seconds)
    {
        Press(input);
        Seconds(seconds);
        Press(input, false);
    }
    /// The pointer goes there in a tenth of a second.
    void PointAt(Vec3 point) { PointAt(Seen(point)); }
    void PointAt(Vec2 to)
    {
        const Vec2 from = engine::Input::MousePosition();
        for (int step = 1; step <= 6; ++step) {
            const Vec2 at = from + (to - from) * (static_cast<float>(step) / 6);
            PlayGame::Play(engine::Strings::Format("- {{frame: 1, move: [{0}, {1}]}}", at.x, at.y));
            Frames();
        }
    }

    /// The mouse takes hold of that part of him; of the feet, of the one nearer to the thing that is meant.
    void Press(Button button, Vec3 meant = {})
    {
        if (controls != Controls::Mouse)
            return Press(InputOf(button));
        const Vec3 right = At(Body().footRightRigidbody), left = At(Body().footLeftRigidbody);
        PointAt(button == Foot    ? (Distance(right, meant) < Distance(left, meant) ? right : left)
                : button == Dash  ? meant
                : button == Sleep ? At(Body().headRigidbody)
                                  : Hand(button));
        if (button == Dash)
            Hold("mouse: 0", 0.05f);
        Press("mouse: 0");
    }
    void Release(Button button) { Press(InputOf(button), false); }
    void Hold(Button button, float seconds, Vec3 meant = {})
    {
        Press(button, meant);
        Seconds(seconds);
        Release(button);
    }

    /// Pushes the stick or the keys that way on the screen; the pointer goes a metre that way from the place.
    void Steer(Vec2 way, Vec3 from = {})
    {
        if (controls == Controls::Pad) {
            PlayGame::Stick(way);
            Frames(2);
        } else if (controls == Controls::Keys) {
            for (const auto& [key, push] :
                {std::pair{"D", way.x}, {"A", -way.x}, {"W", way.y}, {"S", -way.y}})
                Press(std::string("key: ") + key, push > 0.38f);
        } else if (way != Vec2()) {
            PointAt(from + engine::Camera::Main()->transform->DirectionToWorld({way.x, way.y, 0}));
        }
    }
    /// Stick and keys are pushed one way on the screen, and the mouse is held on a place that lies there.
    bool Crawl(Vec2 way, Vec3 place, const Condition& isThere, float seconds)
    {
        if (controls == Controls::Mouse) {
            PointAt(place);
            Hold("mouse: 0", 0.1f);
            return Until(isThere, seconds);
        }
        Steer(way);
        const bool hasArrived = Until(isThere, seconds);
        Steer({});
        return hasArrived;
    }
    bool Grab(Button hand, const Rigidbody* prop)
    {
        Press(hand);
        if (controls == Controls::Mouse)
            PointAt(At(prop));
        Until([&] { return Hands().HasPicked(prop); }, 4);
        Seconds(0.3f);
        Release(hand);
        return Hands().HasPicked(prop);
    }
    static Button HandFor(Vec3 place)
    {
        return Distance(Hand(Right), place) < Distance(Hand(Left), place) ? Right : Left;
    }
    static game::PlayerObjectPicker& PickerOf(Button hand)
    {
        return hand == Right ? *Hands().handRightPicker : *Hands().handLeftPicker;
    }
    /// The player aims at what he means until the hand has something, or only for a moment; the mouse holds
    /// the hand over the thing, or drops it there. Gives what he has got.
    Rigidbody* Reach(Button hand, const Rigidbody* meant, bool isBrief = false)
    {
        const auto isFull = [&] { return PickerOf(hand).PickedRigidbody(); };
        const float end = engine::Time::Now() + 4;
        Press(hand);
        if (controls == Controls::Mouse) {
            PointAt(At(meant));
            if (isBrief)
                Release(hand);
        }
        while (controls != Controls::Mouse && !isFull() && engine::Time::Now() < end) {
            Steer((Seen(At(meant)) - Seen(Hand(hand))).Normalized());
            Until(isFull, 0.3f);
            if (isBrief)
                break;
        }
        Steer({});
        Until(isFull, end - engine::Time::Now());
        if (controls != Controls::Mouse || !isBrief)
            Release(hand);
        return PickerOf(hand).PickedRigidbody();
    }
    /// Whether a foot hit it; he goes on for some seconds after that.
    bool Kick(const Rigidbody* prop, float seconds)
    {
        bool hasHit = false;
        const engine::EventToken token =
            Man().FeetController()->KickHitFxSpawned.Add([&](auto*, const auto&) {
                hasHit |= Man().FeetController()->IsKicking(game::GameEntity::GetFrom(prop));
            });
        Press(Foot, At(prop));
        if (controls == Controls::Mouse)
            PointAt(At(prop));
        Until([&] { return hasHit; }, 3);
        Seconds(seconds);
        Release(Foot);
        return hasHit;
    }

    const Controls controls;

private:
    static Vec2 Seen(Vec3 point) { return engine::Camera::Main()->WorldToScreen(point).XY(); }
    std::string InputOf(Button button) const
    {
        const std::string pad[] = {"RightShoulder", "LeftShoulder", "RightTrigger", "South", "North"};
        const std::string keys[] = {"E", "Q", "F", "Space", "Z"};
        return controls == Controls::Pad ? "pad: 0, button: " + pad[button]
            : controls == Controls::Keys ? "key: " + keys[button]
                                         : "mouse: 0";
    }
};
