/*
 * Loads small scenes from text, lets a TemplateSpawner copy an inactive star, and checks where the
 * copies end up and what acts on them. The tests go through parents, numbers of copies, companions
 * that push a copy or send it a message, placers that spread copies out, and spawning by message.
 * Star counts its messages, so a test can tell which object of a copy was reached. Parents and
 * messages are checked right after Spawn returns, while speeds are read only after some frames
 * have run.
 */
#include "engine/physics/Rigidbody.h"
#include "framework/motion/bodies/Speedometer.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/values/StoredNumbers.h"

using namespace framework;

namespace {

class Star : public Component
{
public:
    int twinkles = 0;
    void Twinkle(int count) { twinkles += count; }

    // Twinkle has to be listed here for the message sender's methodName to reach it.
    DESCRIBE(Star, Component, (), (Twinkle))
};

// A star that no spawner has copied yet lies inactive in the scene.
const std::string star = R"(
- name: Star
  id: star
  active: false
  components: [Star, Rigidbody: {useGravity: false}]
  children: [{name: Tip, components: [Star]}]
)";

}

TEST(TemplateSpawner, PutsCopiesWhereTheyBelong)
{
    TestGame game(star + R"(
- name: Top
  position: [1, 2, 3]
  rotation: [0, 90, 0]
  children:
  - name: Middle
    children:
    - name: Spawner
      components: [TemplateSpawner: {template: $star, activateInstance: true}, FloatBehaviour: {maxValue: 9, currentValue: 3.5}]
)");
    auto* spawner = game.Get<TemplateSpawner>("Spawner");
    // Grows by 1 for a copy that is already active when the event is raised and by 0 for one that
    // isn't, so it counts active copies, not calls.
    int told = 0;
    EventToken token =
        spawner->Spawned.Add([&](TemplateSpawner*, SceneObject* copy) { told += copy->Active(); });

    SceneObject* copy = spawner->Spawn();
    EXPECT_EQ(copy->Parent(), spawner->object);
    EXPECT_TRUE(copy->ActiveInHierarchy());
    // Middle and Spawner have no offset of their own, so the copy stands where Top does.
    EXPECT_EQ(copy->transform->Position(), (Vec3{1, 2, 3}));
    EXPECT_EQ(copy->transform->Rotation(), Quat::Euler({0, 90, 0}));
    // The parent is still turned by 90 degrees, yet the copy comes out unturned in the world.
    spawner->worldRotationStays = true;
    EXPECT_EQ(spawner->Spawn()->transform->Rotation(), Quat());

    spawner->detachDepthFromBaseParent = 1;
    EXPECT_EQ(spawner->Spawn()->Parent(), game.Find("Middle"));
    spawner->detachDepthFromBaseParent = 2;
    EXPECT_EQ(spawner->Spawn()->Parent(), game.Find("Top"));
    // Seven steps up lead past the root, which leaves the copy without a parent.
    spawner->detachDepthFromBaseParent = 7;
    EXPECT_EQ(spawner->Spawn()->Parent(), nullptr);
    spawner->SetInstanceBaseParent(game.Find("Top"));
    spawner->detachDepthFromBaseParent = 0;
    EXPECT_EQ(spawner->Spawn()->Parent(), game.Find("Top"));
    EXPECT_EQ(told, 6);

    // Halves go to the even number.
    spawner->Spawn(2.5f);
    EXPECT_EQ(told, 8);
    // The FloatBehaviour holds 3.5, which becomes 4 copies, so 8 grows to 12.
    spawner->Spawn(game.Get<NumberBehaviour>("Spawner"));
    EXPECT_EQ(told, 12);
    // The list begins with an entry, since only then does an empty list prove that Spawn clears it
    // for a negative count too.
    std::vector<SceneObject*> copies{nullptr};
    spawner->Spawn(-1, copies);
    EXPECT_TRUE(copies.empty());

    // The copy now stays as inactive as its template and adds 0 to told, which is why 12 still
    // holds at the end.
    spawner->activateInstance = false;
    EXPECT_FALSE(spawner->Spawn<Star>()->object->Active());
    spawner->TemplateAsObject(nullptr);
    EXPECT_EQ(spawner->Spawn(), nullptr);
    EXPECT_EQ(told, 12);
}

TEST(TemplateSpawner, CompanionsActOnEachCopy)
{
    TestGame game(star + R"(
- name: Thrower
  rotation: [0, 90, 0]
  components:
  - TemplateSpawner: {template: $star, activateInstance: true}
  - TemplateSpawnerForce
  - TemplateSpawnerMessageSender: {childPath: [Tip], methodName: Twinkle, valueInt: 3}
- name: Mover
  components:
  - Speedometer
  - TemplateSpawner: {template: $star, activateInstance: true, detachDepthFromBaseParent: 1}
  - TemplateSpawnerInheritSpeed: {multiplier: 2}
)");
    auto* thrower = game.Get<TemplateSpawner>("Thrower");
    SceneObject* thrown = thrower->Spawn();
    // The path leads to Tip, so the child's star gets the 3 and the star on the copy itself gets
    // nothing.
    EXPECT_EQ(thrown->Child(0)->Get<Star>()->twinkles, 3);
    EXPECT_EQ(thrown->Get<Star>()->twinkles, 0);

    SceneObject* mover = game.Find("Mover");
    // A step of Delta in each frame is a speed of 1 per second. It has to be reached before the
    // copy is spawned, as the copy takes it over.
    for (int i = 0; i < 3; ++i) {
        mover->transform->Position(mover->transform->Position() + Vec3{0, Time::Delta(), 0});
        game.Frames();
    }
    EXPECT_NEAR(mover->Get<Speedometer>()->Velocity().y, 1, 1e-4);
    SceneObject* carried = mover->Get<TemplateSpawner>()->Spawn();
    game.Frames(2);
    // Thrower is turned by 90 degrees, so its forward is +x and the push goes that way. Mover's
    // speed of 1 times the multiplier 2 gives 2 upwards.
    EXPECT_NEAR((thrown->Get<Rigidbody>()->Velocity() - Vec3{5, 0, 0}).Length(), 0, 0.02);
    EXPECT_NEAR((carried->Get<Rigidbody>()->Velocity() - Vec3{0, 2, 0}).Length(), 0, 0.02);
}

TEST(TemplateSpawner, PlacersSpreadCopies)
{
    TestGame game(star + R"(
- name: Ring
  position: [0, 1, 0]
  components:
  - TemplateSpawner: {template: $star}
  - TemplateSpawnerPlacerCircle: {arcMode: BurstSpread, radius: 2, radiusThickness: 0}
- name: Box
  position: [5, 0, 0]
  components:
  - TemplateSpawner: {template: $star}
  - TemplateSpawnerPlacerCube: {size: [2, 0, 0]}
)");
    std::vector<SceneObject*> copies;
    // The second burst must land on the same four places, so the spread begins anew with each
    // Spawn.
    for (int frame = 0; frame < 2; ++frame) {
        game.Get<TemplateSpawner>("Ring")->Spawn(4, copies);
        game.Frames();
        // Four copies lie 90 degrees apart on a radius of 2 around (0, 1, 0), beginning at +z and
        // going on to +x.
        const Vec3 places[] = {{0, 1, 2}, {2, 1, 0}, {0, 1, -2}, {-2, 1, 0}};
        for (int i = 0; i < 4; ++i)
            EXPECT_NEAR((copies[i]->transform->Position() - places[i]).Length(), 0, 1e-4) << i;
        EXPECT_NEAR((copies[1]->transform->Forward() - Vec3::Right).Length(), 0, 1e-4);
    }
    game.Get<TemplateSpawner>("Box")->Spawn(20, copies);
    // Both begin outside the range of 4 to 6 that a size of 2 around x = 5 allows, so the first
    // copy replaces them.
    float least = 9, most = 0;
    for (SceneObject* copy : copies) {
        const Vec3 place = copy->transform->Position();
        EXPECT_EQ(place.y, 0);
        least = std::min(least, place.x);
        most = std::max(most, place.x);
    }
    EXPECT_GE(least, 4);
    EXPECT_LE(most, 6);
    // Twenty copies on a single spot would pass the two checks above.
    EXPECT_GT(most - least, 0.5f);
}

TEST(TemplateSpawner, AnswersToItsFormerNames)
{
    TestGame game(R"(
- {name: star, id: star, active: false, components: [Star]}
- {name: sky, components: [TemplateSpawner: {template: $star, spawnOnAwake: false, activateInstance: true}]}
)");
    // One copy without a number and three with it make four; the inactive template isn't among
    // those found.
    Send(game.Find("sky"), "Instantiate");
    Send(game.Find("sky"), "Instantiate", 3);
    EXPECT_EQ(Scenes::FindAll<Star>().size(), 4u);
}
