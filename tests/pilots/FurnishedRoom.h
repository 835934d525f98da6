// Rooms as a careless player might furnish them, and the trials by which we know that the man gets about
// there.
#pragma once
#include "engine/frame/Frame.h"
#include "engine/input/Devices.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/Camera.h"
#include "engine/system/Files.h"
#include "engine/system/StartUp.h"
#include "engine/text/Format.h"
#include "framework/scene/InitializationScenesLoader.h"
#include "game/locomotion/walker/StickyWalkerScreenDirTurner.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"
#include "tests/pilots/StickFor.h"

/// An empty room, 4 m high, with the man in it and a pad to steer him.
class TrialRoom
{
public:
    using Vec2 = engine::Vec2;
    using Vec3 = engine::Vec3;

    explicit TrialRoom(Vec2 size = {8, 6}) : half(size / 2) {}
    ~TrialRoom() { engine::FrameLoop::Quit(); }

    void Put(std::string_view prop, Vec3 at, float yaw = 0)
    {
        objects +=
            engine::Strings::Format("- template: {0}\n  position: [{1}, {2}, {3}]\n  rotation: [0, {4}, 0]\n",
                prop, at.x, at.y, at.z, yaw);
    }
    /// Once all has been put there.
    void Enter(Vec3 at, float yaw)
    {
        Put("flow/resources", {});
        Put("camera/camera", {0, 1.3f, -1});
        Put("camera/focus_box", {});
        objects += engine::Strings::Format("  scale: [{0}, 4, {1}]\n", 2 * half.x, 2 * half.y);
        Put("house/walls/floor", {}, 180);
        Put("house/walls/wall_back", {0, 0, half.y}, 180);
        Put("house/walls/wall_side", {-half.x, 0, 0}, 90);
        Put("house/walls/wall_side", {half.x, 0, 0}, 270);
        Put("house/walls/ceiling", {0, 4, 0});
        Put("house/walls/open_side", {0, 2, -half.y});
        Put("player/man", at + Vec3::Up * 0.05f, yaw);
        objects += "- {name: Key, rotation: [46, -22, 0], components: [Light: {kind: Directional, shadows: "
                   "Soft}]}\n";

        engine::Scenes::End();
        engine::StartUp::Headless().Begin();
        const std::string path = engine::Files::Join(engine::Files::DataFolder(), "trial.yaml");
        engine::Files::WriteText(path, "$type: Scene\nobjects:\n" + objects);
        if (!engine::Scenes::Begin(path))
            throw std::runtime_error("the room can't be played");
        framework::InitializationScenesLoader::LoadInitializationScenes();
        engine::Devices::IsScripted(true);
        engine::Devices::Add({.kind = engine::DeviceEvent::PadConnect});
        Seconds(1.5f);
    }

    void Seconds(float seconds)
    {
        for (int i = engine::RoundToInt(seconds * 60); i > 0; --i)
            engine::FrameLoop::Run(1.0 / 60);
    }
    static void Push(Vec2 to)
    {
        for (const auto& [axis, value] :
            {std::pair{engine::PadAxis::LeftX, to.x}, {engine::PadAxis::LeftY, to.y}})
            engine::Devices::Add({.kind = engine::DeviceEvent::Stick, .amount = {value, 0}, .axis = axis});
    }
    /// Pushes the stick as one does who wants him to go that way through the room.
    static void Steer(Vec3 way) { Push(StickFor(way)); }
    /// The seconds until it is so, or more than were allowed.
    float SecondsUntil(
        const std::function<bool()>& isSo, float allowed, const std::function<void()>& meanwhile = {})
    {
        float seconds = 0;
        for (; seconds <= allowed && !isSo(); seconds += 0.05f) {
            if (meanwhile)
                meanwhile();
            Seconds(0.05f);
        }
        return seconds;
    }

    static const game::Crawler& Ground() { return *game::Player::Instance()->Walker()->Crawler(); }
    static Vec3 Chest() { return game::Player::Instance()->Body()->chestRigidbody->WorldCentreOfMass(); }

    const Vec2 half; ///< Of its width and depth.

private:
    std::string objects;
};

/// A table, a shelf, more furniture at any distance from the walls and from each other, and things lying
/// about.
class FurnishedRoom : public TrialRoom
{
public:
    enum class Spot
    {
        Floor,
        Wall,
        Shelf,
        Ceiling,
        TableTop
    };
    /// Of random pushes on the stick.
    struct Stops
    {
        float seconds = 0; ///< In stops of more than two seconds.
        float longest = 0;
        float floating = 0; ///< Seconds up in the air before the open side.
    };

    explicit FurnishedRoom(int seed)
        : TrialRoom(std::array<Vec2, 3>{{{8, 6}, {8, 4}, {4.6f, 6}}}[seed % 3]), chance(seed)
    {
        start = *FindPlace({0.8f, 0.8f});
        for (std::optional<Vec3> place; !place; table = place.value_or(Vec3()))
            place = FindPlace({1, 0.55f});
        Put("props/large/table", table);
        shelf = {chance.Range(1 - half.x, half.x - 1), 2.7f, half.y};
        Put("props/middling/shelf", shelf, 180);

        struct Piece
        {
            const char* name;
            Vec2 half;
            float lift = 0;
        };
        static constexpr Piece furniture[] = {{"large/sofa", {1.26f, 0.7f}},
            {"large/armchair", {0.74f, 0.7f}}, {"large/bed", {0.83f, 1.2f}},
            {"large/wardrobe", {0.82f, 0.42f}}, {"large/fridge", {0.48f, 0.4f}},
            {"large/television", {0.54f, 0.31f}}, {"large/lamp", {0.35f, 0.35f}},
            {"large/steps", {0.65f, 0.68f}}, {"large/ramp", {0.65f, 1.1f}},
            {"large/deckchair", {0.4f, 0.65f}}, {"middling/crate", {0.34f, 0.34f}, 0.34f},
            {"middling/plant", {0.34f, 0.34f}}, {"middling/stool", {0.25f, 0.25f}}};
        for (int i = 0; i < half.x * half.y * 0.6f; ++i) {
            const Piece& piece = furniture[chance.Range(0, static_cast<int>(std::size(furniture)))];
            const float yaw =
                90.0f * chance.Range(0, 4) + (chance.Value() < 0.3f ? chance.Range(-45.0f, 45.0f) : 0);
            const float c = std::abs(std::cos(yaw * engine::Radians)),
                        s = std::abs(std::sin(yaw * engine::Radians));
            if (const auto place =
                    FindPlace({c * piece.half.x + s * piece.half.y, s * piece.half.x + c * piece.half.y}))
                Put(std::string("props/") + piece.name, *place + Vec3::Up * piece.lift, yaw);
        }
        for (const char* thing : {"large/box", "middling/ball", "middling/books", "middling/cushion",
                 "middling/teddy", "middling/radio", "middling/globe", "small/apple", "small/block_red",
                 "small/bottle", "small/bucket", "small/can", "small/mug", "small/slipper"})
            if (const auto place = FindPlace({0.3f, 0.3f}))
                Put(std::string("props/") + thing, *place + Vec3::Up * 0.4f, chance.Range(0.0f, 360.0f));
        Enter(start, chance.Range(0.0f, 360.0f));
    }

    Stops PushAtRandom(float seconds)
    {
        Stops stops;
        while (seconds > 0) {
            const float angle = chance.Range(0.0f, 2 * engine::Pi),
                        strength = std::min(chance.Range(0.0f, 1.6f), 1.0f);
            Push(Vec2(std::sin(angle), std::cos(angle)) * strength);
            Vec3 stand = Chest();
            float stop = 0;
            const auto endStop = [&] {
                stops.longest = std::max(stops.longest, stop);
                stops.seconds += stop > 2 ? stop : 0;
                stop = 0;
                stand = Chest();
            };
            for (float left = chance.Range(0.1f, 10.0f); left > 0; left -= 0.1f, seconds -= 0.1f) {
                Seconds(0.1f);
                const bool isAtOpenSide = Chest().z < 0.9f - half.y;
                stop += 0.1f;
                if (strength < 0.5f || (isAtOpenSide && Ground().DirForward().z < -0.7f))
                    stop = 0; // Toward the camera he is meant to stop.
                if (engine::Distance(Chest(), stand) > 0.25f)
                    endStop();
                stops.floating += isAtOpenSide && Ground().GroundNormal().z > 0.9f && IsOnRoom() ? 0.1f : 0;
            }
            endStop();
        }
        return stops;
    }

    /// A player who knows no way round anything steers him there; tells whether he got there in time.
    bool Reach(Spot spot, float allowed)
    {
        const Vec3 goal = Choose(spot);
        const auto isThere = [&] {
            const Vec3 off = Chest() - goal;
            return spot == Spot::TableTop ? IsOnTable(table) : off.Length() < 0.7f;
        };
        return SecondsUntil(isThere, allowed, [&] { Steer(WayTo(spot, goal)); }) <= allowed;
    }

    static bool IsOnTable(Vec3 table)
    {
        const Vec3 off = Chest() - table;
        return std::abs(off.x) < 1 && std::abs(off.z) < 0.55f && off.y > 0.95f && off.y < 1.5f;
    }

private:
    /// On the floor, where nothing is yet. It often is near a wall, by any distance.
    std::optional<Vec3> FindPlace(Vec2 size)
    {
        for (int tries = 0; tries < 30; ++tries) {
            Vec2 at{chance.Range(size.x - half.x, half.x - size.x),
                chance.Range(size.y - half.y, half.y - size.y)};
            if (!taken.empty() && chance.Value() < 0.4f)
                at.y = half.y - size.y - std::max(chance.Range(-0.3f, 0.7f), 0.0f);
            const auto overlaps = [&](const std::pair<Vec2, Vec2>& other) {
                return std::abs(other.first.x - at.x) < other.second.x + size.x &&
                    std::abs(other.first.y - at.y) < other.second.y + size.y;
            };
            if (std::ranges::none_of(taken, overlaps)) {
                taken.push_back({at, size});
                return Vec3{at.x, 0, at.y};
            }
        }
        return {};
    }

    /// Where his chest would be, with room for the rest of him.
    Vec3 Choose(Spot spot)
    {
        if (spot == Spot::TableTop || spot == Spot::Shelf)
            return spot == Spot::Shelf ? shelf + Vec3{0, 0.3f, -0.25f} : table + Vec3::Up * 1.2f;
        for (;;) {
            Vec3 at{chance.Range(0.7f - half.x, half.x - 0.7f), spot == Spot::Floor ? 0.3f : 3.7f,
                chance.Range(0.7f - half.y, half.y - 0.7f)};
            if (spot == Spot::Wall) {
                at.y = chance.Range(1.5f, 3.2f);
                const int wall = chance.Range(-1, 2);
                (wall ? at.x : at.z) = wall ? wall * (half.x - 0.3f) : half.y - 0.3f;
            }
            const Vec3 middle = spot == Spot::Floor ? at + Vec3::Up * 0.3f : at;
            const auto things = engine::Physics::OverlapSphere(middle, 0.55f, {Ground().groundHitMask});
            if (std::ranges::none_of(things, [](const engine::Collider* thing) { return thing->Body(); }))
                return at;
        }
    }

    static bool IsOnRoom() { return Ground().GroundCollider() && !Ground().GroundCollider()->Body(); }
    /// Straight to the wall that is nearest to a point.
    Vec3 OnNearestWall(Vec3 point) const
    {
        return half.y - point.z < half.x - std::abs(point.x)
            ? Vec3{point.x, point.y, half.y + 0.5f}
            : Vec3{engine::Sign(point.x) * (half.x + 0.5f), point.y, point.z};
    }
    Vec3 WayTo(Spot spot, Vec3 goal) const
    {
        const Vec3 here = Ground().GroundPoint(), up = Ground().GroundNormal(), fromTable = here - table;
        const bool isAtTable = std::abs(fromTable.x) < 1.3f && std::abs(fromTable.z) < 0.85f && here.y < 1.3f;
        const bool isLow = goal.y < 1.4f;
        if (up.y > 0.6f) {
            if (spot == Spot::TableTop && here.y < 0.8f) // To the nearest leg.
                return table + Vec3{engine::Sign(fromTable.x) * 0.84f, 0, engine::Sign(fromTable.z) * 0.4f} -
                    here;
            return (isLow ? goal : OnNearestWall(spot == Spot::Ceiling ? here : goal)) - here;
        }
        if (up.y < -0.6f) {
            if (!IsOnRoom()) // Out from under it.
                return isAtTable ? fromTable : Vec3::Back;
            return (spot == Spot::Ceiling ? goal : OnNearestWall(isLow ? here : goal)) - here;
        }
        if (IsOnRoom()) {
            if (isLow || spot == Spot::Ceiling)
                return isLow ? Vec3::Down : Vec3::Up;
            const bool liesAcross = std::abs(up.x) > 0.7f && engine::Dot(goal - here, up) > half.x * 1.7f;
            return liesAcross ? Vec3::Forward : goal - here;
        }
        // Over what is in the way.
        const Vec3 aim = spot == Spot::Ceiling ? OnNearestWall(here) : goal;
        return engine::Dot(aim - here, up) < 0 || (spot == Spot::TableTop && isAtTable) ? Vec3::Up
                                                                                        : Vec3::Down;
    }

    engine::RandomGenerator chance;
    std::vector<std::pair<Vec2, Vec2>> taken; ///< Middles and half sizes.
    Vec3 start, table, shelf;
};

/// Of twenty ways up to a free table, each aimed within 10 cm of a leg, how many end on its top.
inline int TablesClimbed()
{
    using namespace engine;
    int climbed = 0;
    for (int i = 0; i < 20; ++i) {
        const float yaw = -20 + 32.5f * static_cast<float>(i / 4) - 45; // From outside of its corner.
        const Vec3 table{0.5f, 0, 1}, ahead = Quat::Euler(0, 45 + yaw, 0) * Vec3::Forward;
        const Vec3 aim = table + Vec3{-0.84f, 0, -0.4f} +
            Cross(Vec3::Up, ahead) * (-0.1f + 0.2f / 3 * static_cast<float>(i % 4));
        TrialRoom room;
        room.Put("props/large/table", table);
        room.Enter(aim - ahead * 1.8f, 45 + yaw);
        room.Steer(ahead);
        climbed += room.SecondsUntil([&] { return FurnishedRoom::IsOnTable(table); }, 15) <= 15;
    }
    return climbed;
}

/// With the stick held up, from before a wardrobe to high on the wall behind it.
inline float SecondsPastWardrobe(float gap)
{
    TrialRoom room;
    room.Put("props/large/wardrobe", {0, 0, 3 - 0.37f - gap}, 180);
    room.Enter({0, 0, 1.2f - gap}, 0);
    room.Push({0, 1});
    return room.SecondsUntil([&] { return room.Chest().y > 2.8f && room.Chest().z > 2.5f; }, 40);
}

/// Until he has made half a metre in a new direction, after crawling to the right.
inline float SecondsToTurn(engine::Vec2 stick)
{
    TrialRoom room;
    room.Enter({-2.5f, 0, 0}, 90);
    room.Push({1, 0});
    room.Seconds(3);
    room.Push({});
    room.Seconds(0.05f);
    room.Push(stick);
    const engine::Vec3 start = room.Chest();
    return room.SecondsUntil(
        [&] {
            return engine::Dot(room.Chest() - start, {stick.x, 0, stick.y}) > 0.5f;
        },
        10);
}

inline float SpeedAtStick(float strength)
{
    TrialRoom room;
    room.Enter({-3, 0, 0}, 90);
    room.Push({strength, 0});
    room.Seconds(2);
    const engine::Vec3 start = room.Chest();
    room.Seconds(4);
    return engine::Distance(room.Chest(), start) / 4;
}
