#pragma once
#include "engine/input/Devices.h"
#include "engine/rendering/Camera.h"
#include "engine/text/Format.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "tests/pilots/PlayGame.h"
#include "tests/pilots/StickFor.h"

/// A player with a gamepad, who looks at the world and presses what a person would. He changes nothing but by
/// his pad, and keeps what he pressed as an input script.
class Pilot : public PlayGame
{
public:
    using Vec2 = engine::Vec2;
    using Vec3 = engine::Vec3;
    using PadButton = engine::PadButton;
    using Condition = std::function<bool()>;
    using Place = std::function<Vec3()>;

    explicit Pilot(const std::string& scene, engine::StartUp startUp = engine::StartUp::Headless())
        : PlayGame(scene, std::move(startUp))
    {
        engine::Devices::IsScripted(true);
        Note("connect: 0");
        engine::Devices::Add({.kind = engine::DeviceEvent::PadConnect});
        Step();
    }

    virtual ~Pilot() = default;

    const std::string& Script() const { return script; }
    float Now() const { return static_cast<float>(frame) * engine::StartUp::Current().frameDelta; }

    virtual void Step()
    {
        Frames();
        ++frame;
    }
    /// Whether it came true in time.
    bool Until(const Condition& condition, float seconds)
    {
        for (const float end = Now() + seconds; !condition(); Step())
            if (Now() >= end)
                return false;
        return true;
    }
    void Wait(float seconds)
    {
        Until([] { return false; }, seconds);
    }

    virtual void Hold(PadButton button, bool isDown = true)
    {
        Note(engine::Strings::Format("pad: 0, button: {0}, state: {1}", button, isDown ? "down" : "up"));
        engine::Devices::Add({.kind = isDown ? engine::DeviceEvent::Press : engine::DeviceEvent::Release,
            .code = engine::CodeOf(button)});
    }
    void Tap(PadButton button)
    {
        Hold(button);
        Wait(0.08f);
        Hold(button, false);
        Wait(0.25f);
    }
    /// Presses again and again, as one does who wants to get on.
    bool TapUntil(PadButton button, const Condition& condition, float seconds)
    {
        for (const float end = Now() + seconds; !Until(condition, 0.9f); Tap(button))
            if (Now() >= end)
                return false;
        return true;
    }
    void Axis(engine::PadAxis axis, float value)
    {
        const int hundredths = engine::RoundToInt(value * 100);
        if (std::exchange(axes[static_cast<int>(axis)], hundredths) == hundredths)
            return;
        value = static_cast<float>(hundredths) / 100;
        Note(engine::Strings::Format("pad: 0, axis: {0}, value: {1}", axis, value));
        engine::Devices::Add({.kind = engine::DeviceEvent::Stick, .amount = {value, 0}, .axis = axis});
    }
    virtual void Push(Vec2 to)
    {
        Axis(engine::PadAxis::LeftX, to.x);
        Axis(engine::PadAxis::LeftY, to.y);
    }

    static game::Player& Man() { return *game::Player::Instance(); }
    static Vec3 Head() { return Man().Body()->headRigidbody->Position(); }
    static Place At(Vec3 place)
    {
        return [place] { return place; };
    }
    static Place At(engine::Ref<game::GameEntity> prop)
    {
        return [prop] { return prop->GetBoundsSafely().center; };
    }
    /// The first of its merchandise, such as "0_apple".
    static game::GameEntity* Prop(std::string_view merchandise)
    {
        game::GameEntityStorage::All();
        return game::GameEntityStorage::FindByMerchandiseName(merchandise, false);
    }
    static bool Holds(game::GameEntity* prop) { return Man().ObjectsPicker()->HasPicked(prop); }

    /// Crawls toward a place until something is so, by way of the back wall if it is out of reach.
    bool Crawl(const Place& place, const Condition& isThere, float seconds)
    {
        return Steer([&] { return StickFor(WayTo(place())); }, isThere, seconds);
    }
    /// Keeps the stick where it is asked for. Where he gets nowhere he tries another way for a moment.
    bool Steer(const std::function<Vec2()>& stick, const Condition& isThere, float seconds)
    {
        Vec3 lastPlace = Head();
        float lastProgress = Now();
        for (const float end = Now() + seconds; !isThere() && Now() < end; Until(isThere, 0.1f)) {
            if ((Head() - lastPlace).Length() > 0.3f) {
                lastPlace = Head();
                lastProgress = Now();
            } else if (Now() - lastProgress > 3) {
                Push(Direction(static_cast<float>(++detours) * 2.4f));
                Until(isThere, 1.5f);
                lastProgress = Now();
            }
            if (Man().IsExhausted() || Man().IsFainted()) { // Only a new push wakes him.
                Push({});
                Wait(0.2f);
            }
            Push(stick());
        }
        Push({});
        return isThere();
    }
    bool CrawlTo(const Place& place, float nearness, float seconds)
    {
        return Crawl(
            place, [&] { return (Head() - place()).Length() < nearness; }, seconds);
    }
    /// With one hand, then with the other. Once he has got hold of the wrong thing, the stick says which he
    /// means.
    bool Grab(game::GameEntity* prop, float seconds)
    {
        const auto isHandFull = [] { return !Man().ObjectsPicker()->PickedGameEntities().empty(); };
        bool aims = false;
        for (const float end = Now() + seconds; !Holds(prop) && Now() < end;) {
            const bool isLeft = grabs++ % 2 == 1;
            const PadButton hand = isLeft ? PadButton::LeftShoulder : PadButton::RightShoulder;
            CrawlTo(At(prop), 0.7f, end - Now());
            Hold(hand);
            if (aims) {
                const engine::Camera& eye = *engine::Camera::Main();
                const auto& palm =
                    isLeft ? Man().Body()->handLeftRigidbody : Man().Body()->handRightRigidbody;
                const Vec3 way = eye.WorldToScreen(At(prop)()) - eye.WorldToScreen(palm->Position());
                Push(Vec2(way.x, way.y).Normalized());
                Until(isHandFull, 0.4f);
                Push({});
            }
            Until(isHandFull, 2.5f);
            Wait(0.4f);
            Hold(hand, false);
            Wait(0.2f);
            aims = isHandFull();
            if (aims && !Holds(prop))
                Tap(hand);
        }
        return Holds(prop);
    }

    static const game::Crawler& Ground() { return *Man().Walker()->Crawler(); }

private:
    /// Along the ground that he is on.
    static Vec3 WayTo(Vec3 place)
    {
        const Vec3 normal = Ground().GroundNormal(), offset = place - Ground().GroundPoint();
        const bool isOutOfReach = normal.y > 0.7f && offset.y > 1.4f;
        if (isOutOfReach)
            return {offset.x, 0, 3.5f - Ground().GroundPoint().z};
        // From a shelf the way down leads back to its wall.
        const bool isOnShelf = std::abs(normal.y) > 0.7f && offset.y < -1.6f;
        if (isOnShelf)
            return {normal.y > 0 ? offset.x : 0, 0, normal.y > 0 ? 0.0f : 1.0f};
        const bool mustClimbDown =
            std::abs(normal.y) < 0.7f && engine::Dot(offset, normal) > 1.2f && place.y < 2;
        const bool mustClimbOver = std::abs(normal.y) < 0.7f && engine::Dot(offset, normal) < -0.2f;
        return mustClimbDown ? Vec3::Down : mustClimbOver ? Vec3::Up : engine::ProjectOnPlane(offset, normal);
    }
    void Note(const std::string& step)
    {
        script += "- {frame: " + std::to_string(frame + 1) + ", " + step + "}\n";
    }

    std::string script;
    std::array<int, 7> axes{};
    int frame = 0, detours = 0, grabs = 0;
};
