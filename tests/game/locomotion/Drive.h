// A walker driven through a scene step by step, without waiting for frames.
#pragma once
#include "engine/physics/Collider.h"
#include "game/locomotion/crawlers/RayCrawler.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "tests/support/TestGame.h"

namespace game {

inline std::string Box(
    const std::string& name, Vec3 centre, Vec3 size, Vec3 rotation = {}, const std::string& more = "")
{
    return Strings::Format("- {{name: {0}, position: [{1}, {2}, {3}], scale: [{4}, {5}, {6}], "
                           "rotation: [{7}, {8}, {9}], {10} components: [BoxCollider: {{}}]}}\n",
        name, centre.x, centre.y, centre.z, size.x, size.y, size.z, rotation.x, rotation.y, rotation.z, more);
}

/// 8 x 4 x 6 m, closed.
inline const std::string room = Box("floor", {0, -0.5f, 0}, {10, 1, 8}) +
    Box("ceiling", {0, 4.5f, 0}, {10, 1, 8}) + Box("right", {4.5f, 2, 0}, {1, 4, 8}) +
    Box("left", {-4.5f, 2, 0}, {1, 4, 8}) + Box("back", {0, 2, 3.5f}, {8, 4, 1}) +
    Box("front", {0, 2, -3.5f}, {8, 4, 1});

class Drive
{
public:
    TestGame game;
    StickyWalker& walker;
    RayCrawler& crawler;

    std::vector<std::string> way; ///< The things that it came over.
    int steps = 0, stops = 0, falls = 0, sinks = 0;
    float longest = 0;

    explicit Drive(const std::string& objects, const std::string& kind = "RayCrawler")
        : game("- {name: walker, id: walker, components: [StickyWalker, " + kind + "]}\n" + objects),
          walker((game.Frames(), *TestGame::Get<StickyWalker>("walker"))),
          crawler(*TestGame::Get<RayCrawler>("walker"))
    {}

    void From(Vec3 point, Vec3 forward, Vec3 up = Vec3::Up)
    {
        crawler.TeleportTo(point, Quat::Look(forward, up), false);
    }
    void Go(int count, float length = 0.04f)
    {
        for (int i = 0; i < count; ++i) {
            const Vec3 before = crawler.GroundPoint();
            walker.Move({0, 0, length});
            walker.UpdateCrawler(0.02f);
            const float moved = Distance(before, crawler.GroundPoint());
            longest = std::max(longest, moved);
            ++steps;
            stops += moved < length / 40 && !FacesWhatItCannotClimb();
            falls += !crawler.IsGrounded();
            sinks += Physics::AnyInSphere(crawler.GroundPoint() + crawler.GroundNormal() * 0.003f, 0.001f);
            if (crawler.IsGrounded() && (way.empty() || way.back() != crawler.GroundCollider()->Name()))
                way.push_back(crawler.GroundCollider()->Name());
        }
    }
    /// Straight before it, where no way leads past.
    bool FacesWhatItCannotClimb() const
    {
        const Vec3 ahead = crawler.DirForward();
        const Hit hit = Physics::Raycast(crawler.GroundPoint() + crawler.GroundNormal() * 0.01f, ahead, 0.1f);
        return hit && hit.collider->object->Tag() == "Unclimbable" && Dot(hit.normal, ahead) < -0.999f;
    }
    /// Goes on for so many turns, each into a direction of its own.
    void Wander(RandomGenerator& random, int turns)
    {
        for (int i = 0; i < turns; ++i) {
            crawler.TurnDirForward(random.Range(-90.0f, 90.0f));
            Go(50);
        }
    }
};

}
