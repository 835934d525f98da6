/*
 * Checks the sensors that find props near a hand, and the components that choose, push or report
 * what was found. Each scene is built of small cubes in a row or column, so that gaps can be
 * worked out by hand. Frames must pass after each change, as the sensors take note of it while the
 * game runs.
 */
#include "engine/physics/Collider.h"
#include "game/props/sensing/AddForceToSenseGameEntity.h"
#include "game/props/sensing/Sense.h"
#include "game/props/sensing/SenseAim.h"
#include "game/props/sensing/SenseGameEntityScreenDirSelector.h"
#include "tests/support/PropGame.h"
#include "tests/support/Wired.h"

using namespace game;

namespace {

/// A weightless cube of 0.2 m, two metres above the floor.
std::string Cube(const std::string& name, float x, float y, const std::string& components = "GameEntity")
{
    // The tag follows from the text: a cube whose components begin with GameEntity is a Prop,
    // while one that begins with a sensor is Untagged. Doubled braces come out as single ones.
    return Strings::Format(
        "- {{name: {0}, id: {0}, tag: {4}, position: [{1}, {2}, 0], components: [BoxCollider: "
        "{{size: [0.2, 0.2, 0.2]}}, Rigidbody: {{useGravity: false}}, {3}]}}\n",
        name, x, y + 2, components, components.starts_with("GameEntity") ? "Prop" : "Untagged");
}

// One letter and one decimal for each entity, in the order of the list, with a space after each:
// "b 0.3 a 0.7 ".
std::string Sensed(const SenseGameEntity& sensor)
{
    std::string names;
    for (const SenseGameEntity::DistanceInfo& info : sensor.NearbyDistanceInfos())
        names += Strings::Format("{0} {1:f1} ", info.gameEntity->Name().substr(0, 1), info.Distance());
    return names;
}

}

TEST(SenseGameEntity, MeasuresGapsAndListsThePreferredFirst)
{
    PropGame game(Cube("hand", 0, 0, "SenseGameEntity") + Cube("a", 0.9f, 0) + Cube("b", 0, 0.5f) +
        Cube("c", -1.25f, 0) + Cube("d", 0, -0.3f, "GameEntity: {isPlaceable: false}"));
    SenseGameEntity& hand = *game.Get<SenseGameEntity>("hand");
    game.Frames(2);
    // Gaps run from face to face, so b at 0.5 is 0.5 - 0.1 - 0.1 = 0.3 away. The cube c, with a
    // gap of 1.05, is out of reach, and d is left out although it is nearest, as it cannot be
    // placed.
    EXPECT_EQ(Sensed(hand), "b 0.3 a 0.7 ");
    hand.PreferedGameEntity(game.Get<GameEntity>("a"));
    hand.maxSenseDistanceScaler.AddNumber(2);
    DestroyNow(game.Find("b"));
    game.Find("c")->transform->Position({-1.4f, 2, 0});
    game.Frames(2);
    // The larger reach now takes in c, whose gap is 1.4 - 0.2 = 1.2.
    EXPECT_EQ(Sensed(hand), "a 0.7 c 1.2 ");
}

TEST(SenseGameEntity, LeavesToAFriendWhatIsNearestToHim)
{
    PropGame game(Cube("left", 0, 0, "SenseGameEntity: {friendSensors: [$right/SenseGameEntity]}") +
        Cube("right", 1, 0, "SenseGameEntity: {friendSensors: [$left/SenseGameEntity]}") +
        Cube("a", 0.6f, 0) + Cube("b", 0, 0.9f));
    game.Frames(3);
    // The gap from a to the left hand is 0.4 and to the right one 0.2, so the left hand leaves it
    // out although it is in reach.
    EXPECT_EQ(Sensed(*game.Get<SenseGameEntity>("left")), "b 0.7 ");
    EXPECT_EQ(Sensed(*game.Get<SenseGameEntity>("right")), "a 0.2 ");
}

TEST(SenseGameEntityScreenDirSelector, WeighsDirectionAgainstDistance)
{
    PropGame game("- {name: Camera, tag: Main Camera, position: [0, 2, -9], components: [Camera]}\n" +
        Cube("hand", 0, 0,
            "SenseGameEntity, SenseGameEntityScreenDirSelector: {senseGameEntity: $hand/SenseGameEntity, "
            "centerWaypoint: $hand/Transform}") +
        Cube("far", 1, 0) + Cube("near", 0, 0.4f));
    SenseGameEntityScreenDirSelector& selector = *game.Get<SenseGameEntityScreenDirSelector>("hand");
    // Half a push chooses nothing, even straight towards near. On the diagonal both directions fit
    // equally well and the smaller distance decides; no object is called nothing, which stands for
    // no choice.
    for (const auto& [stick, chosen] :
        {std::pair{Vec2{1, 0}, "far"}, {{0, 0.5f}, "nothing"}, {{0.71f, 0.71f}, "near"}, {{1, 0.1f}, "far"}})
    {
        selector.DirInput(stick);
        game.Frames(2);
        EXPECT_EQ(selector.SelectedGameEntity(), game.Get<GameEntity>(chosen)) << ToText(stick);
    }
}

TEST(AddForceToSenseGameEntity, PushesTheNearerHarderWhateverItWeighs)
{
    PropGame game(Cube("fan", 0, 0,
                      "SenseGameEntity, AddForceToSenseGameEntity: {senseGameEntity: $fan/SenseGameEntity}") +
        Cube("near", 0.25f, 0) + Cube("far", -0.9f, 0) + Cube("fixed", 0, 0.3f));
    Rigidbody *near = game.Get<Rigidbody>("near"), *far = game.Get<Rigidbody>("far");
    // A heavy cube must gain speed as a light one does, so that the ratio below comes from
    // distance alone.
    near->Mass(50);
    game.Get<Rigidbody>("fixed")->Kinematic(true);
    game.Frames(5);
    EXPECT_GT(near->Velocity().x, 0.1f);
    // The gaps are 0.05 and 0.7; the minus says that both are pushed away from the fan, to
    // opposite sides.
    EXPECT_NEAR(near->Velocity().x / far->Velocity().x, -5, 0.01f);
    // The kinematic cube counts as a target although it cannot be moved.
    EXPECT_EQ(game.Get<AddForceToSenseGameEntity>("fan")->ForceTargetEntities().size(), 3u);
}

TEST(Sense, LosesLaterThanItFindsAndSurvivesListenersThatDestroy)
{
    PropGame game("- {name: Nose, position: [0, 2, 0], components: [SenseTag: {tagToSense: Prop, radius: 2, "
                  "exitBonusRadius: 1}]}\n" +
        Cube("a", 2.5f, 0) + Cube("b", 0, 1));
    Sense& nose = *game.Get<Sense>("Nose");
    // The nose finds within 2 and loses beyond 2 + 1 = 3. So at 2.5 the cube is not found at
    // first, but is kept once it has been found.
    for (const auto& [x, count] : {std::pair{2.5f, 1u}, {1.5f, 2u}, {2.5f, 2u}}) {
        game.Find("a")->transform->Position({x, 2, 0});
        game.Frames();
        EXPECT_EQ(nose.SensedSceneObjects().size(), count) << x;
    }
    const Ref<SceneObject> b = game.Find("b");
    // Destroys another sensed object while the nose is still busy with the exit of a. The check
    // lets the listener be called again after b is gone.
    const EventToken token = nose.Exited.Add([&](Sense*, SceneObject*) {
        if (b)
            DestroyNow(b);
    });
    game.Find("a")->transform->Position({3.5f, 2, 0});
    game.Frames(2);
    EXPECT_TRUE(nose.SensedSceneObjects().empty());
}

TEST(SenseAim, OneKeepsItsTargetAndTheOtherChangesForAClearlyNearerOne)
{
    PropGame game(R"(
- {name: old, tag: Pickup, position: [2, 0, 0]}
- {name: new, tag: Pickup, position: [9, 0, 0]}
- {name: eye, components: [SenseTag: {tagToSense: Pickup}, SenseAimLockUntilExit, SenseAimNearest]}
)");
    // Moves one pickup and names the targets in the order of the components, first the one that
    // locks, then the nearest. Places carry over from call to call.
    const auto aimsWith = [&](const char* name, float x) {
        game.Find(name)->transform->Position({x, 0, 0});
        game.Seconds(0.3f);
        std::string targets;
        for (const SenseAim* aim : game.Find("eye")->GetAll<SenseAim>())
            targets += aim->AimTarget() ? aim->AimTarget()->Name() + " " : "none ";
        return targets;
    };
    EXPECT_EQ(aimsWith("new", 9), "old old ");
    // Being nearer by 0.1 is not enough to change the target, but 0.3 is.
    EXPECT_EQ(aimsWith("new", 1.9f), "old old ");
    EXPECT_EQ(aimsWith("new", 1.7f), "old new ");
    EXPECT_EQ(aimsWith("old", 9), "new new ");
    EXPECT_EQ(aimsWith("new", 9), "none none ");
}

TEST(SenseGameEntityEventTrigger, TellsWhenAnotherPropIsNearestAndWhenThatIsGone)
{
    PropGame game(Wired(Cube("hand", 0, 0,
                            "SenseGameEntity, SenseGameEntityEventTrigger: {senseGameEntity: "
                            "$hand/SenseGameEntity, onNearestEntityChanged: @other}") +
        Cube("a", 0.5f, 0)));
    game.Frames(5);
    EXPECT_EQ(Overheard(), "other");
    // Losing the nearest prop is a change too, even with none to follow it.
    DestroyNow(game.Find("a"));
    game.Frames(5);
    EXPECT_EQ(Overheard(), "other");
}

TEST(AddForceToSenseGameEntityEventTrigger, TellsOnlyThePropThatIsPushed)
{
    const std::string told = "GameEntity, AddForceToSenseGameEntityEventTrigger: {onForceAdded: ";
    PropGame game(
        Wired(Cube("fan", 0, 0,
                  "SenseGameEntity, AddForceToSenseGameEntity: {senseGameEntity: $fan/SenseGameEntity}") +
            Cube("near", 0.5f, 0, told + "@near}") + Cube("far", 9, 0, told + "@far}")));
    game.Frames(5);
    const std::string heard = Overheard();
    // The push may go on for several frames and be told again, so just the beginning is compared.
    EXPECT_TRUE(heard.starts_with("near"));
    EXPECT_EQ(heard.find("far"), std::string::npos);
}
