/*
 * Moves a capsule by single steps through a small scene of floor, wall and two slopes, and checks
 * where it ends, which sides it touched and whom its listener heard of. The cases share one game:
 * each puts the man back at its own start, so none depends on where the last one left him. The
 * hits reach the test through a global string that the listener appends to.
 */
#include "engine/physics/CapsuleController.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

std::string met;

class Bumper : public Component, public ControllerListener
{
public:
    void OnControllerHit(const ControllerHit& hit) override { met += hit.collider->Name() + " "; }

    DESCRIBE(Bumper, Component, ())
};

}

TEST(CapsuleController, SlidesAlongWhatIsInItsWay)
{
    TestGame game(R"(
- name: floor
  position: [0, -0.5, 0]
  components: [BoxCollider: {size: [20, 1, 20]}]
- name: wall
  position: [2, 1, 0]
  components: [BoxCollider: {size: [1, 4, 20]}]
- name: gentle
  position: [-4, 0, 0]
  rotation: [0, 0, -30]
  components: [BoxCollider: {size: [4, 0.2, 4]}]
- name: steep
  position: [0, 0, 5]
  rotation: [-60, 0, 0]
  components: [BoxCollider: {size: [4, 0.2, 4]}]
- name: man
  position: [0, 1.5, 0]
  components: [CapsuleController, Bumper]
)");
    using C = CapsuleController;
    struct Case
    {
        const char* name;
        Vec3 from, way;
        int touches;
        Vec3 to;
        const char* met;
    };
    // The floor's top is at 0 and a standing man's centre at 1.02. The wall's near face is at 2 -
    // 0.5 = 1.5, and he stops at 0.98, so 0.52 before it.
    const Case cases[] = {
        {"freely", {0, 1.5f, 0}, {0.5f, 0, 0.5f}, C::Nothing, {0.5f, 1.5f, 0.5f}, ""},
        {"onto the floor", {0, 1.5f, 0}, {0, -3, 0}, C::Below, {0, 1.02f, 0}, "floor "},
        {"over the floor", {0, 1.02f, 0}, {0.5f, 0, 0}, C::Nothing, {0.5f, 1.02f, 0}, ""},
        {"along the wall", {0, 1.5f, 0}, {3, 0, 1}, C::Sides, {0.98f, 1.5f, 1}, "wall "},
        {"into the corner", {0, 1.5f, 0}, {3, -3, 0}, C::Sides | C::Below, {0.98f, 1.02f, 0}, "floor wall "},
        {"against a steep slope", {0, 1.02f, 2}, {0, 0, 3}, C::Below, {0, 1.02f, 4.58f}, "steep "},
    };
    auto* man = game.Get<CapsuleController>("man");
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        // Names pile up in the string, so it must be emptied before each move.
        met.clear();
        man->transform->Position(test.from);
        EXPECT_EQ(man->Move(test.way), test.touches);
        EXPECT_EQ(man->IsGrounded(), (test.touches & C::Below) != 0);
        EXPECT_LT(Distance(man->transform->Position(), test.to), 0.03f);
        EXPECT_EQ(met, test.met);
    }
    // Up a gentle slope it walks.
    man->transform->Position({0, 1.02f, 0});
    // 32 steps of 0.2 would carry him 6.4 m to the left on flat ground.
    for (int i = 0; i < 32; ++i)
        man->Move({-0.2f, 0, 0});
    EXPECT_GT(man->transform->Position().y, 1.5f);
    // The ray starts 3 m above him and must meet him first, which shows that his collider went
    // along.
    EXPECT_EQ(Physics::Raycast(man->transform->Position() + Vec3::Up * 3, Vec3::Down).collider, man);
}
