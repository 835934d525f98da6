#include "engine/physics/Joint.h"
#include "tests/play/PlayGame.h"

using namespace engine;

TEST(Man, LiesHeavyAndStillOnAnySurface)
{
    for (Vec3 down : {Vec3::Down, Vec3::Up, Vec3::Left, Vec3::Forward}) {
        SCOPED_TRACE(testing::Message() << down.x << " " << down.y << " " << down.z);
        TestGame game("- {template: templates/man, name: Man}\n"
                      "- {name: Surface, components: [BoxCollider: {size: [10, 1, 10]}]}\n");
        const Quat onSurface = Quat::FromTo(Vec3::Down, down);
        game.Find("Man")->transform->PositionAndRotation(down * -0.02f, onSurface);
        game.Find("Surface")->transform->PositionAndRotation(down * 0.5f, onSurface);

        const auto bodies = game.Find("Man")->GetAllBelow<Rigidbody>();
        const auto joints = game.Find("Man")->GetAllBelow<Joint>();
        ASSERT_EQ(bodies.size(), joints.size() + 1);
        float gap = 0, speed = 0;
        for (int frame = 0; frame < 300; ++frame) {
            game.Frames();
            for (const Joint* joint : joints)
                gap = std::max(gap, Distance(joint->AnchorWorld(), joint->ConnectedAnchorWorld()));
        }
        for (const Rigidbody* body : bodies) {
            speed = std::max(speed, body->Velocity().Length());
            EXPECT_LT(Dot(body->WorldCentreOfMass(), down), 0) << body->object->Name();
        }
        EXPECT_LT(gap, 0.02f);
        EXPECT_LT(speed, 0.05f);
    }
}

TEST(Man, CrawlsUpTheWallOverTheCeilingAndDownAgain)
{
    PlayGame game("playground");
    game.ClearAway();
    game.Play("- {at: 0.5, key: A, state: down}");
    const Transform* chest = game.Find("Chest")->transform;
    std::vector<std::string> way;
    for (int i = 0; i < 36 * 60; ++i) {
        game.Frames();
        const Vec3 at = chest->Position();
        const std::string place = at.y > 3.5f ? "ceiling" : at.x < -3.5f ? "left wall" : at.x > 3.5f ? "right wall" : at.y < 0.5f ? "floor" : "between";
        if (place != "between" && (way.empty() || way.back() != place))
            way.push_back(place);
    }
    EXPECT_EQ(way, (std::vector<std::string>{"floor", "left wall", "ceiling", "right wall", "floor"}));
}
