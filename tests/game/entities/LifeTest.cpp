/*
 * Checks how hits reach a Life, who may deal them and what is told of them. Each test builds a
 * small scene from YAML text, lets damage come from a direct call, a LifeDamager, a touch, a
 * trigger or a fall, and then reads hit points, events, messages or body speeds. Where physics or
 * time plays a part, frames must run between the cause and the check. A Life that is given no
 * other maximum starts with 10 hit points, and the expected numbers count down from there.
 */
#include "game/entities/life/Life.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "framework/wiring/Messenger.h"
#include "framework/wiring/switches/SwitchCondition.h"
#include "game/entities/life/LifeDamager.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

/// Can't stand to hear of any damage.
class Complainer : public Component
{
public:
    void OnEnable() override
    {
        Messenger::AddListener(Life::MessageDamageApplied, {this, &Complainer::Complain});
    }

private:
    // Throws while the message is being sent, so the exception arises in the middle of
    // ApplyDamage.
    void Complain(const AnyValue&) { throw std::runtime_error("too loud"); }

    DESCRIBE(Complainer, Component, ())
};

float HitPointsOf(std::string_view name) { return TestGame::Get<Life>(name)->HitPoints()->Value(); }

// Starts a new fall from rest. A body that has settled may be asleep and would then hang where it
// is put, so it is woken as well.
void Put(std::string_view name, Vec3 position)
{
    Rigidbody* body = TestGame::Get<Rigidbody>(name);
    body->Position(position);
    body->Velocity({});
    body->WakeUp();
}

}

// From 10, the hit of 4 tells of -4 and then of itself. The hit of 15 finds 6 left, so the change
// is -6, yet DamageApplied reports the full 15. A hit on a dead Life brings no change and success
// false. Raising the maximum from 10 to 15 adds the difference of 5, even at 0 hit points.
TEST(Life, TellsOfTheKillBeforeTheDamageAndOfRefusedHitsToo)
{
    TestGame game("- {name: gnome, components: [Life]}");
    Life& life = *game.Get<Life>("gnome");
    std::string heard;
    const EventToken tokens[] = {
        life.HitPointsChanged.Add([&](Life*, float change) { heard += Strings::Format("{0} ", change); }),
        life.Killed.Add([&](Life*) { heard += "killed "; }),
        life.DamageApplied.Add([&](const Life::ApplyDamageInfo& info) {
            heard += Strings::Format("{0}:{1} ", info.amount, info.success);
        })};
    life.ApplyDamage(4);
    life.ApplyDamage(15);
    life.ApplyDamage(1);
    life.MaxHitPoints(15);
    EXPECT_EQ(heard, "-4 4:True -6 killed 15:True 1:False 5 ");
}

TEST(Life, AHitCountsWhateverAListenerDoes)
{
    TestGame game("- {name: gnome, components: [Life]}\n- {name: other, components: [Complainer]}");
    const LogRecorder log;
    // The exception is caught and logged on the way, so the caller still gets true and 10 - 4 = 6
    // points remain.
    EXPECT_TRUE(game.Get<Life>("gnome")->ApplyDamage(4));
    EXPECT_EQ(HitPointsOf("gnome"), 6);
    EXPECT_TRUE(log.Contains("too loud"));
}

TEST(Life, OnlyEnemiesHurtAndAGroupHurtsOnce)
{
    TestGame game("- {name: gnome, components: [Life]}\n- {name: a, components: [LifeDamager]}\n- {name: b, "
                  "components: [LifeDamager]}");
    Life* life = game.Get<Life>("gnome");
    LifeDamager* const damagers[] = {game.Get<LifeDamager>("a"), game.Get<LifeDamager>("b")};
    LifeDamager::GroupLifeDamagers(damagers);
    life->alliance = Create<LifeAlliance>();
    // Damager a shares the alliance of the Life and is refused. The alliance of b is listed as
    // harmful to that of the Life, so b may hurt.
    damagers[0]->alliance = life->alliance;
    damagers[1]->alliance = life->alliance->harmfulAlliances.emplace_back(Create<LifeAlliance>());
    EXPECT_FALSE(damagers[0]->ApplyDamageTo(life, 1, {}));
    // Even an enemy is refused while the type is Floated; the same hit lands once the type is
    // Default again.
    life->objectType = Life::ObjectTypes::Floated;
    EXPECT_FALSE(damagers[1]->ApplyDamageTo(life, 1, {}));
    life->objectType = Life::ObjectTypes::Default;
    EXPECT_TRUE(damagers[1]->ApplyDamageTo(life, 1, {}));
    // Without an alliance a is no longer a friend. What refuses it now is the group: b has just
    // hurt this Life, so 10 - 1 = 9 remain.
    damagers[0]->alliance = nullptr;
    EXPECT_FALSE(damagers[0]->ApplyDamageTo(life, 1, {}));
    EXPECT_EQ(HitPointsOf("gnome"), 9);
}

TEST(Life, ImmortalityForATimeEndsAlsoWhenItsObjectIsSwitchedOff)
{
    TestGame game("- {name: gnome, components: [Life]}");
    Life& life = *game.Get<Life>("gnome");
    life.ImmortalForTime(0.5f);
    // The half second has to outlast the first 20 frames and be over after 40.
    game.Frames(20);
    EXPECT_FALSE(life.ApplyDamage(1));
    game.Frames(20);
    EXPECT_TRUE(life.ApplyDamage(1));
    // A hundred seconds cannot run out within this test, so it is the switching off that ends the
    // immortality.
    life.ImmortalForTime(100);
    life.object->Active(false);
    life.object->Active(true);
    EXPECT_TRUE(life.ApplyDamage(1));
}

/// By touch and by trigger, on a thing of two colliders.
class LifeSource : public testing::TestWithParam<const char*>
{
protected:
    // Doubled braces come out of Format as single ones, and {0} takes the component list of the
    // case. The gnome's boxes end at -0.05 and begin at 0.05, so they do not overlap and each
    // meets the spikes by itself. Killer and killed share the parent "both", so that one call can
    // destroy them together.
    TestGame game{Strings::Format(R"(
- {{name: floor, position: [0, -0.5, 0], components: [BoxCollider: {{size: [20, 1, 20]}}]}}
- name: both
  children:
  - {{name: spikes, components: [{0}]}}
  - name: gnome
    position: [0, 1.5, 0]
    components: [Rigidbody, Life, BoxCollider: {{centre: [-0.3, 0, 0], size: [0.5, 0.5, 0.5]}}, BoxCollider: {{centre: [0.3, 0, 0], size: [0.5, 0.5, 0.5]}}]
)",
        GetParam())};
};
// The solid spikes stop the gnome at a height of 0.2; the trigger reaches up to 0.5 and lets it
// drop through to the floor at 0.
INSTANTIATE_TEST_SUITE_P(, LifeSource,
    testing::Values("BoxCollider: {size: [3, 0.4, 3]}, LifeDamageCollision",
        "BoxCollider: {size: [3, 1, 3], isTrigger: true}, LifeDamageTrigger"));

TEST_P(LifeSource, HurtsOnceForEachVisit)
{
    // Long enough to fall and then lie there: neither the second collider nor the staying costs
    // another point.
    game.Frames(120);
    EXPECT_EQ(HitPointsOf("gnome"), 9);
    Put("gnome", {0, 1.5f, 0});
    game.Frames(120);
    EXPECT_EQ(HitPointsOf("gnome"), 8);
}

TEST_P(LifeSource, TheKillMayDestroyKillerAndKilledOnTheSpot)
{
    LogRecorder log;
    Life& life = *game.Get<Life>("gnome");
    life.MaxHitPoints(1);
    life.destroyOnKill = true;
    int hits = 0;
    const EventToken count = life.DamageApplied.Add([&](const Life::ApplyDamageInfo&) { ++hits; });
    // Destroys both objects while the hit is still being dealt, on top of destroyOnKill.
    // DamageApplied must still be told, once, and nothing may be logged. The reference `life` must
    // not be used after the frames below.
    const EventToken kill = life.Killed.Add([&](Life*) { DestroyNow(game.Find("both")); });
    game.Frames(120);
    EXPECT_EQ(hits, 1);
    EXPECT_FALSE(game.Find("both"));
    EXPECT_TRUE(log.Lines().empty());
}

TEST(LifeDamageTrigger, APropOfManyCollidersIsHurtOnceOnItsWayThrough)
{
    PropGame game(
        "- {position: [0, 1.5, 0], components: [BoxCollider: {isTrigger: true}, LifeDamageTrigger]}\n");
    for (const char* name : {"duck", "stool", "teddy"}) {
        GameEntity* prop = game.Prop(name, {0, 2.5f, 0});
        // Life is added to the finished prop, above the trigger, before any frame lets it fall.
        Life* life = prop->object->Add<Life>();
        game.Seconds(2);
        EXPECT_EQ(life->HitPoints()->Value(), 9) << name;
        prop->transform->Position({0, 3, 0});
        game.Seconds(2);
        EXPECT_EQ(life->HitPoints()->Value(), 8) << name;
        // Clears the way, so that the next prop does not land on this one.
        Destroy(prop->object);
    }
}

TEST(LifeDamageByCollision, AFallHurtsByTheSpeedThatIsLostOnHardGroundOnly)
{
    TestGame game(R"(
- {name: floor, position: [0, -0.5, 0], components: [BoxCollider: {size: [20, 1, 20]}]}
- name: vase
  id: vase
  position: [0, 1.5, 0]
  components: [Rigidbody: {mass: 2}, BoxCollider, Life: {maxHitPoints: 100}, LifeDamageByCollision: {life: $vase/Life, damagePhysicMaterials: [common/surfaces#wood]}]
)");
    // The first landing is on a floor without the listed material and costs nothing. The same fall
    // is repeated once the floor is wood.
    game.Frames(90);
    EXPECT_EQ(HitPointsOf("vase"), 100);
    game.Get<Collider>("floor")->Material(
        Assets::Find("common/surfaces#wood", TypeOf<PhysicsMaterial>())->As<PhysicsMaterial>());
    Put("vase", {0, 1.5f, 0});
    game.Frames(90);
    // A fall of 1 m ends at sqrt(2g), about 4.43 m/s. With a step of 0.02 s, for example, losing
    // that in one step is about 221 m/s²; less 10 and times 0.05 this makes some 10.6 points. One
    // step of gravity more or less shifts the result by 9.81 * 0.05 = 0.49, well within the 1.5
    // allowed.
    const float speed = std::sqrt(2 * Physics::Gravity().Length());
    EXPECT_NEAR(100 - HitPointsOf("vase"), (speed / Time::PhysicsStep() - 10) * 0.05f, 1.5f);
}

TEST(PlanarDirDamageReactor, ShovesAlongTheHitAndSpinsByTheSideOnWhichItPassed)
{
    struct Case
    {
        float damagerX;
        Vec3 direction;
        float speed, spin;
    };
    // The line of the hit passes the puck at a distance of 0.5, where the curve from [0, 0] to [1,
    // 6] gives a spin of 3; its sign depends on the side. Through the centre there is no spin. The
    // last hit points steeply down, about 60 degrees below level, and neither shoves nor spins.
    for (const Case& c : {Case{-0.5f, Vec3::Forward, 6, 3}, Case{0.5f, Vec3::Forward, 6, -3},
             Case{0, Vec3::Forward, 6, 0}, Case{0.5f, {0, -0.87f, 0.5f}, 0, 0}})
    {
        TestGame game(R"(
- {name: foot}
- name: puck
  id: puck
  components:
  - Rigidbody: {useGravity: false, angularDamping: 0}
  - SphereCollider
  - Life
  - PlanarDirDamageForce: {life: $puck/Life, targetRigidbody: $puck/Rigidbody}
  - PlanarDirDamageTorque: {life: $puck/Life, targetRigidbody: $puck/Rigidbody, torqueByDistanceToDamageRay: [[0, 0], [1, 6]]}
)");
        // The foot stands 3 above the puck, which must not count: distances are taken in the
        // plane.
        game.Find("foot")->transform->Position({c.damagerX, 3, -1});
        game.Get<Life>("puck")->ApplyDamage(1.5f, c.direction, nullptr, game.Find("foot"));
        game.Frames(4);
        EXPECT_NEAR(game.Get<Rigidbody>("puck")->Velocity().z, c.speed, 0.01f);
        EXPECT_NEAR(game.Get<Rigidbody>("puck")->AngularVelocity().y, c.spin, 0.01f);
    }
}

TEST(Life, ScenesHearOfCombosStoresAndTheLastKill)
{
    TestGame game(R"(
- {name: worth, id: worth, components: [IntBehaviour: {maxValue: 9}]}
- {name: full, id: full, components: [BoolBehaviour]}
- {name: lost, id: lost, components: [FloatBehaviour: {maxValue: 99}]}
- {name: fist, components: [LifeDamager, LifeDamagerComboDamage: {onDamageChange: [{target: $worth/IntBehaviour, call: Value, pass: true}]}]}
- name: gang
  components: [SwitchConditionChildLifesKilled]
  children:
  - {name: other, components: [Life]}
  - name: gnome
    components:
    - Life
    - LifeFloatSync: {floatType: KillProgress}
    - LifeDamageStorage: {onFull: [{target: $full/BoolBehaviour, call: Negate}]}
    - LifeEventTrigger: {onDamage: [{target: $lost/FloatBehaviour, call: Add, pass: true}]}
)");
    LogRecorder quiet;
    // A hit takes 3 points. The 20 frames after it are short enough for the combo to go on, while
    // 40 without a hit let it lapse.
    const auto hit = [&](Vec3 direction) {
        game.Get<LifeDamager>("fist")->ApplyDamageTo(game.Get<Life>("gnome"), 3, direction);
        game.Frames(20);
    };
    const auto number = [&](const char* name) { return game.Get<NumberBehaviour>(name)->ValueAsFloat(); };
    hit(Vec3::Down);
    hit(Vec3::Left);
    EXPECT_EQ(number("full"), 0);
    EXPECT_EQ(number("worth"), 2);
    // Two hits of 3 out of 10 points make a kill progress of 0.6.
    EXPECT_FLOAT_EQ(number("gnome"), 0.6f);
    hit(Vec3::Down);
    // The third hit fills the storage. Negate flips the value, so 1 also shows that onFull has not
    // been called twice.
    EXPECT_EQ(number("full"), 1);
    game.Frames(20);
    EXPECT_EQ(number("worth"), 1);
    hit(Vec3::Down);
    // The last hit finds one point left, and the event passes what was really lost: 3 + 3 + 3 + 1
    // = 10, not 12.
    EXPECT_EQ(number("lost"), 10);
    EXPECT_FALSE(game.Get<SwitchCondition>("gang")->HasMetCondition());
    // The gnome is dead but its sibling lives, so the condition is not met. A child that is
    // destroyed no longer counts as one still to be killed.
    DestroyNow(game.Find("other"));
    EXPECT_TRUE(game.Get<SwitchCondition>("gang")->HasMetCondition());
}
