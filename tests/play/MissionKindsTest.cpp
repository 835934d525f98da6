// Each kind of mission in the real bedroom, done by the man where he can do it.
#include "framework/languages/TextDisplayer.h"
#include "framework/motion/spawning/AgentsSpawner.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/house/HouseTreasureSpawner.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/missions/designs/MissionDesign.h"
#include "game/missions/kinds/MissionPlaceObject.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/player/hands/PlayerObjectPicker.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "tests/pilots/Insister.h"
#include "tests/pilots/MedalHunter.h"
#include "tests/pilots/Stagehand.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

/// A house in which a mission is always being played.
class Errand : public Pilot, public Stagehand
{
public:
    // The house text and the stage are joined into one YAML list, so the entries of a house have
    // to begin in the first column, like those of the stage. The man is put in his place only
    // after half a second of the scene, and then has 2.5 seconds to settle before a test begins.
    explicit Errand(const std::string& house = bedroom) : Pilot("playground", Seeded())
    {
        Scenes::Load(Write("errand", house + stage));
        Wait(0.5f);
        PutMan({0, 0.05f, -0.5f}, Vec3::Forward);
        Wait(2.5f);
    }

    // Looks through the entities on the man himself and returns the first whose merchandise bears
    // the name. It throws instead of returning null, so a test with a misspelt part stops here and
    // not in some later dereference.
    static GameEntity* Part(const std::string& name)
    {
        for (GameEntity* part : Man().GetAllBelow<GameEntity>())
            if (part->Merchandise() && part->Merchandise()->Name() == name)
                return part;
        throw std::runtime_error("he has no " + name);
    }
    // The prop joins whatever room is current at the time of the call, so a test that changes
    // rooms has to bring its props first. The second that passes here also runs for the missions
    // already asked for.
    GameEntity* Bring(std::string_view name, Vec3 bottom)
    {
        GameEntity* prop = PropGame::Prop(name, bottom);
        prop->MoveToRoom(RoomStorage::Instance()->CurrentRoom());
        Wait(1);
        return prop;
    }
    /// As an unseen hand would, at a metre a second.
    void Slide(GameEntity* prop, Vec3 to)
    {
        // MoveToward ends exactly on the goal instead of overshooting it, and the exact comparison
        // relies on that to end the loop. If the prop is there already, no frame passes.
        Vec3 at = At(prop)();
        for (; at != to; Step())
            Move(prop, at = MoveToward(at, to, StartUp::Current().frameDelta));
    }

    /// Starts it as the preparer does: on, off and on again.
    Mission& Ask(const std::string& child, const std::vector<GameEntity*>& props = {})
    {
        // The order of the props is the order of the mission's objectives: for "near" the block
        // comes first and the crate it has to approach second. Swapped props would ask for a
        // different deed.
        GameEntityObjectiveDesigns objectives;
        for (GameEntity* prop : props)
            objectives.push_back(
                std::make_shared<GameEntityObjectiveDesign>(std::make_shared<GameEntityObjective>(prop)));
        const auto* source = PropGame::Load<MissionDesign>("missions/children/" + child);
        // Without props the mission keeps the objectives of its own design, as "look", "still",
        // "thrash" and "dream" do.
        if (props.empty())
            objectives = source->ObjectiveDesigns();
        // The member then points at the newest mission only. Earlier ones aren't ended by this, so
        // a test can keep the returned references and watch several missions side by side.
        mission = MissionDesignOverride::Create(source, objectives, {}, false, child)->CreateMission(nullptr);
        if (!mission)
            throw std::runtime_error(child + " can't be played");
        // Each state lasts a tenth of a second, so about 0.3 seconds of play are over when the
        // caller gets the mission. What it sees may already be completed, which some tests use to
        // see how a prop stands at the outset.
        for (const bool isOn : {true, false, true}) {
            mission->Enabled(isOn);
            Wait(0.1f);
        }
        return *mission;
    }
    // The condition reads the member each time it is called, so after another Ask it speaks of the
    // new mission. It holds a pointer to this Errand and mustn't outlive it.
    Condition Done() const
    {
        return [this] { return mission->HasCompleted(); };
    }
    /// How far the progress swings in two seconds.
    float Flicker()
    {
        // The two start at opposite ends of the range, so the first sample sets both. The
        // condition is false each time, which makes Until run its full two seconds. Progress
        // between 0.40 and 0.43 gives 0.03, and progress that doesn't change gives exactly 0, so
        // tests can compare with 0.
        float least = 1, most = 0;
        Until(
            [&] {
                least = std::min(least, mission->Progress());
                most = std::max(most, mission->Progress());
                return false;
            },
            2);
        return most - least;
    }

    /// How the progress went while something was done, from one frame to the next.
    struct Course
    {
        // The fall is kept as a positive size, so for both of them 0 means that it never happened.
        float first = 0, steepestRise = 0, steepestFall = 0;
    };

    /// The deed gets the share of the time that has passed.
    Course Follow(float seconds, const std::function<void(float)>& deed)
    {
        Course course{mission->Progress()};
        // The share starts at exactly 0 and stays below 1: after 1.5 of 6 seconds it is 0.25. The
        // loop ends early once the mission is completed. As the very end of the deed may not be
        // reached, callers still give the mission a moment afterwards.
        for (const float start = Now(); Now() < start + seconds && !mission->HasCompleted();) {
            // Read before the deed, so that a change which the deed causes at once is counted
            // along with what the frame brings.
            const float before = mission->Progress();
            deed((Now() - start) / seconds);
            Step();
            course.steepestRise = std::max(course.steepestRise, mission->Progress() - before);
            course.steepestFall = std::max(course.steepestFall, before - mission->Progress());
        }
        return course;
    }

    static constexpr const char* bedroom =
        "- {template: house/rooms, children: [{id: rooms, children: [template: house/bedroom]}]}\n";
    // The mission of the latest Ask, which Done, Flicker and Follow look at. A test with several
    // missions must mind which one it asked for last.
    Ref<Mission> mission;

private:
    // The references depend on order: $treasures/IntBehaviour is the first of the two counters and
    // $treasures/IntBehaviour/1 the second. The treasures start inactive, so nothing is hidden
    // until a test wakes them, and the director starts in the playing state.
    static constexpr const char* stage = R"(
- {template: flow/resources, components: [GameResources: {currentStory: stories/morning/story}]}
- template: player/man
- template: camera/camera
- template: camera/eda_canvas
- name: Director
  components:
  - GoFsmController: {defaultState: $playing}
  - GameDirector: {states: [$playing], types: [DoMission], treasureSpawner: $treasures/HouseTreasureSpawner}
  children: [{name: Playing, id: playing, components: [GoFsmState]}]
- name: Treasures
  id: treasures
  active: false
  components:
  - IntBehaviour
  - IntBehaviour
  - HouseTreasureSpawner:
      treasureHashtag: hashtags/twinkle
      syncFoundCount: $treasures/IntBehaviour
      syncCollectedCount: $treasures/IntBehaviour/1
)";
};

}

TEST(MissionKinds, OffsetsRiseWithoutAJumpAndRestWithoutAFlicker)
{
    // Each path begins where the relation to the crate doesn't hold and ends where it does. The
    // crate stands at x 1.5, so "near" is approached from 4 metres away to 0.75, while "far" goes
    // the other way.
    const struct
    {
        const char* child;
        Vec3 from, to;
    } errands[] = {{"near", {-2.5f, 0.25f, -2.2f}, {0.75f, 0.25f, -2.2f}},
        {"touch", {-2.5f, 0.25f, -2.2f}, {1.1f, 0.25f, -2.2f}},
        {"far", {0.7f, 0.25f, -2.2f}, {-2.7f, 0.25f, -2.2f}},
        {"high", {0.7f, 0.25f, -2.2f}, {0.7f, 2.2f, -2.2f}},
        {"over", {1.5f, 3.6f, -2.2f}, {1.5f, 1.6f, -2.2f}}, {"on", {1.5f, 3, -2.2f}, {1.5f, 0.75f, -2.2f}}};
    for (const auto& errand : errands) {
        SCOPED_TRACE(errand.child);
        Errand he;
        he.PutMan({0, 0.05f, 1.5f}, Vec3::Forward);
        GameEntity* crate = he.Bring("crate", {1.5f, 0, -2.2f});
        GameEntity* block = he.Bring("block_red", errand.from);
        he.Body(crate).Kinematic(true);
        he.Body(block).Kinematic(true);
        // Bring lets a second pass before the block is made kinematic, and one that starts in the
        // air, such as that for "over" at 3.6 metres, can have fallen by then. So it is put back
        // to its start before the mission begins.
        he.Move(block, errand.from);
        const Mission& mission = he.Ask(errand.child, {block, crate});
        EXPECT_LT(mission.Progress(), 0.8f);
        EXPECT_LT(he.Flicker(), 0.005f);

        float last = mission.Progress(), rise = 0, fall = 0;
        for (Vec3 at = errand.from; at != errand.to && !mission.HasCompleted();) {
            // Small steps show whether the progress follows the way: the 3.25 metres of "near"
            // take 163 steps, an even rise of about 0.006 each. A jump in the formula would break
            // the limit of 0.05.
            he.Move(block, at = MoveToward(at, errand.to, 0.02f));
            he.Wait(0.03f);
            rise = std::max(rise, mission.Progress() - last);
            // The exchange hands back the previous progress and stores the new one, so this has to
            // come after the rise, which still needs the previous value.
            fall = std::max(fall, std::exchange(last, mission.Progress()) - mission.Progress());
        }
        EXPECT_LT(rise, 0.05f);
        EXPECT_LT(fall, 0.005f);
        // For "on" the block is let go, so that it comes to rest on the crate by itself; the
        // others stay where they were moved. The std::string makes this a comparison of the text
        // and not of two pointers.
        he.Body(block).Kinematic(errand.child != std::string("on"));
        EXPECT_TRUE(he.Until(he.Done(), 2)) << mission.Progress();
        EXPECT_EQ(he.Flicker(), 0);
    }
}

TEST(MissionKinds, WhatIsDoneByDegreesRisesByDegreesAndThenRests)
{
    using Deed = std::function<void(Errand&, GameEntity*, float)>;
    // The ends are captured by value, because the returned deed is called long after these
    // parameters are gone.
    const auto along = [](Vec3 from, Vec3 to) -> Deed {
        return [=](Errand& he, GameEntity* block, float share) { he.Move(block, Lerp(from, to, share)); };
    };
    // The ring is asked for anew in each frame, as it belongs to the mission of the moment and its
    // place isn't known beforehand. Halfway through, the block is 1.625 metres above it.
    const Deed intoTheRing = [](Errand& he, GameEntity* block, float share) {
        const Vec3 ring = he.mission->As<MissionPlaceObject>()->Destination()->transform->Position();
        he.Move(block, ring + Vec3::Up * Lerp(3, 0.25f, share));
    };
    const Deed over = [](Errand& he, GameEntity* block, float share) {
        he.Body(block).Rotation(Quat::AngleAxis(180 * share, Vec3::Right));
    };
    // The share is 0 in the first frame, so the button is still up then, and the man begins to
    // look only after the first progress has been noted.
    const Deed closer = [](Errand& he, GameEntity*, float share) { he.Hold(PadButton::Up, share > 0); };
    const Deed nothing = [](Errand&, GameEntity*, float) {};
    const Vec3 underTheLamp{-1.1f, 2.1f, 1.7f}, inTheOpen{1, 1.5f, -2}, inTheCorner{3.74f, 0.24f, -2.74f};
    const struct
    {
        const char* child;
        Deed deed;
        float greatestStep; ///< Of the progress in a frame.
    } errands[] = {{"put", intoTheRing, 0.03f}, {"flip", over, 0.03f}, {"look", closer, 0.05f},
        {"still", nothing, 0.05f}, {"lit", along({1, 0.24f, -2}, underTheLamp), 0.05f},
        {"dark", along(underTheLamp, {1, 0.24f, -2}), 0.05f}, {"hide", along(inTheOpen, inTheCorner), 0.05f},
        {"show", along(inTheCorner, inTheOpen), 0.05f},
        {"roam",
            [](Errand& he, GameEntity* block, float share) {
                // Back and forth between x 0 and 3, four passes and 12 metres in all. That leaves
                // some to spare, since 4 metres make half of this mission in
                // EachMetreCountsOnceAndATeleportNever.
                he.Move(block, {PingPong(share * 12, 3), 1, -2});
            },
            0.05f}};
    for (const auto& [child, deed, greatestStep] : errands) {
        SCOPED_TRACE(child);
        Errand he;
        GameEntity* block = he.Bring("block_red", {0, 0, -2});
        he.Body(block).Kinematic(true);
        // These two are about the man and get no props, so Ask keeps the objectives of their
        // designs. The block is still brought and handed to the deed, which ignores it.
        const bool isAboutHim = std::set<std::string>{"look", "still"}.contains(child);
        he.Ask(child, isAboutHim ? std::vector<GameEntity*>() : std::vector{block});
        if (!isAboutHim) {
            // The prop goes to the start of its path and the progress gets time to settle there,
            // or the move from where it was brought would count as a jump. For the man this is
            // left out: "still" would progress while the test waits.
            deed(he, block, 0);
            he.Wait(0.5f);
            EXPECT_LT(he.Flicker(), 0.005f);
        }
        const Errand::Course course = he.Follow(6, [&](float share) { deed(he, block, share); });
        // The progress has to start well below 1, or a mission that was nearly done from the
        // outset would pass without having risen.
        EXPECT_LT(course.first, 0.6f);
        EXPECT_LT(course.steepestRise, greatestStep);
        EXPECT_LT(course.steepestFall, 0.01f);
        EXPECT_TRUE(he.Until(he.Done(), 1)) << he.mission->Progress();
        EXPECT_EQ(he.Flicker(), 0);
    }
}

TEST(MissionKinds, NoneIsDoneByAPropThatJumpsPastItsGoalLiesInAnotherRoomOrIsGone)
{
    Errand he;
    he.PutMan({0, 0.05f, 1.5f}, Vec3::Forward);
    GameEntity* crate = he.Bring("crate", {0, 0, -2.2f});
    const Ref<GameEntity> alarm = he.Bring("alarm", {-2.5f, 0, -2.2f});
    he.Body(alarm).Kinematic(true);
    // The crate stands at x 0, so each hop from one side to the other leads across it without a
    // single frame spent near it.
    const auto hover = [&](float x) { he.Move(alarm, {x, 1.2f, -1.5f}); };
    hover(-2.5f);

    std::vector<Ref<Mission>> missions;
    for (const char* child : {"near", "touch", "on", "over", "high", "flee", "bonk"})
        missions.push_back(&he.Ask(child, {alarm, crate}));
    // The alarm is either lit or dark where it hangs, so one of the two is rightly done at once.
    // Only the other can join a list in which nothing may be completed.
    const std::string otherLight = he.Ask("lit", {alarm}).HasCompleted() ? "dark" : "lit";
    for (const std::string child :
        {"hold", "pat", "put", "flip", "hide", "off", "roam", "swing", otherLight.c_str()})
        missions.push_back(&he.Ask(child, {alarm}));
    std::set<std::string> done;
    std::vector<EventToken> listeners;
    for (Mission* mission : missions) {
        EXPECT_FALSE(mission->HasCompleted()) << mission->Name();
        // Listening catches a completion even if it lasts for a single frame and is taken back
        // before the next check. The tokens are kept until the end of the test, and the set is
        // declared before them so that it outlives them.
        listeners.push_back(mission->Completed.Add([&](Mission* it) { done.insert(it->Name()); }));
    }

    for (const float x : {2.5f, -2.5f, 2.5f, -2.5f}) {
        hover(x);
        he.Wait(0.5f);
    }
    EXPECT_EQ(done, std::set<std::string>()) << "by a jump";
    // The set is never emptied between the three stages, so the first message that fails tells
    // which of them completed a mission: the jumps, the inactive prop or the destroyed one.
    alarm->object->Active(false);
    he.Wait(1);
    EXPECT_EQ(done, std::set<std::string>()) << "from another room";
    Destroy(alarm->object);
    he.Wait(1);
    EXPECT_EQ(done, std::set<std::string>()) << "without the prop";
}

TEST(MissionKinds, BesideIsNotOnButHeCanLieOnHisBed)
{
    Errand he;
    GameEntity* bed = he.Prop("fixture_bed");
    const Bounds box = bed->GetBoundsSafely();
    // On the floor, with its middle 22 centimetres in front of the edge of the bed: close to it,
    // yet not on it.
    GameEntity* block = he.Bring("block_red", {box.center.x, 0, box.Min().z - 0.22f});
    EXPECT_FALSE(he.Ask("on", {block, bed}).HasCompleted());

    he.Ask("on", {he.Part("hip"), bed});
    EXPECT_FALSE(he.mission->HasCompleted());
    EXPECT_TRUE(he.Crawl(he.At(box.center + Vec3(0, 0.5f, 0.5f)), he.Done(), 30));
}

TEST(MissionKinds, HisOwnChairIsAsGoodAsTheOneThatTheCardBrings)
{
    Insister he("Marrow");
    ASSERT_TRUE(he.MoveIn(Insister::House::LivedIn));
    ASSERT_TRUE(he.Choose("beach"));
    const Mission& lie = *GameMissionController::MissionInScene()->Missions()[0];
    // The chair that came with the card. The twin that is added below is another instance of such
    // a chair, and in the end the objective has to name that one as its achiever.
    const Ref<GameEntity> brought = lie.Objectives()[1]->AchieverEntity();
    ASSERT_TRUE(brought);
    GameEntity* twin = PropGame::Prop("deckchair", {0, 0, -1.5f});
    twin->MoveToRoom(RoomStorage::CurrentRoomInScene());
    he.Wait(1);
    EXPECT_FALSE(lie.HasCompleted());
    // The man is put just above the twin, so he comes to lie on it and not on the chair that was
    // brought.
    he.PutMan(twin->GetBoundsSafely().center + Vec3::Up * 0.3f, Vec3::Forward);
    EXPECT_TRUE(he.Until([&] { return lie.HasCompleted(); }, 6)) << lie.Progress();
    EXPECT_EQ(lie.Objectives()[1]->AchieverEntity(), twin);
}

TEST(MissionKinds, HeHoldsPatsAndCarries)
{
    Errand he;
    GameEntity* duck = he.Bring("duck", {0.8f, 0, 0});
    // All four watch the same duck at once. "drag" is asked for last, so the Flicker further down
    // measures that one.
    const Mission &hold = he.Ask("hold", {duck}), &pat = he.Ask("pat", {duck});
    const Mission &carry = he.Ask("carry", {duck}), &drag = he.Ask("drag", {duck});
    // The duck moves a good way here without any hand on it, which mustn't count as carrying.
    he.Slide(duck, {0.8f, 0.3f, -1});
    EXPECT_EQ(carry.Progress(), 0) << "nobody carried it";

    EXPECT_TRUE(pat.Description().ends_with(" 3 times")) << pat.Description();
    for (int times = 1; times <= 3; ++times) {
        // From the second round on this shows that letting go undoes "hold", while "pat" keeps its
        // count: one third after the first grab, two thirds after the second.
        EXPECT_FALSE(hold.HasCompleted() || pat.HasCompleted());
        he.Move(duck, he.Head() + Vec3(0.7f, 0, -0.3f));
        he.Wait(0.5f);
        ASSERT_TRUE(he.Grab(duck, 20)) << times;
        EXPECT_TRUE(hold.HasCompleted());
        EXPECT_NEAR(pat.Progress(), times / 3.0f, 0.01f);
        // Both hands are tapped to make him let go, whichever has the duck. After the third grab
        // he keeps it, because carrying and dragging are tested with it next.
        if (times < 3)
            for (const PadButton hand : {PadButton::RightShoulder, PadButton::LeftShoulder})
                he.Tap(hand);
    }
    EXPECT_TRUE(pat.HasCompleted());
    he.Wait(2);
    EXPECT_LT(he.Flicker(), 0.01f);
    const auto isDone = [&] { return carry.HasCompleted() && drag.HasCompleted(); };
    // The goals lie at x -2 and 2 in turn, so he keeps crawling with the duck, for at most four
    // laps of four seconds.
    for (int lap = 0; lap < 4 && !isDone(); ++lap)
        he.Crawl(he.At({lap % 2 ? 2.0f : -2.0f, 0, -2}), isDone, 4);
    EXPECT_TRUE(carry.HasCompleted());
    EXPECT_TRUE(drag.HasCompleted()) << "he crawls about with it";
}

TEST(MissionKinds, HeWavesEitherHand)
{
    for (const PadButton hand : {PadButton::RightShoulder, PadButton::LeftShoulder}) {
        Errand he;
        // The mission names the right hand in both rounds, so the round with the left one shows
        // that either will do.
        he.Ask("wave", {he.Part("hand_right")});
        he.Hold(hand);
        for (int moves = 0; moves < 80 && !he.mission->HasCompleted(); ++moves) {
            he.Push(he.Direction(he.Now() * 5));
            he.Wait(0.1f);
        }
        EXPECT_TRUE(he.mission->HasCompleted()) << he.mission->Progress();
    }
}

TEST(MissionKinds, OfAShortWaveThatHandsOwnWayCounts)
{
    for (const auto& [button, name] :
        {std::pair(PadButton::RightShoulder, "hand_right"), {PadButton::LeftShoulder, "hand_left"}})
    {
        Errand he;
        he.Ask("wave", {he.Part("hand_right")});
        const Rigidbody& hand = Stagehand::Body(he.Part(name));
        Vec3 last = hand.Position();
        float way = 0;
        he.Hold(button);
        he.Push({0, 0.4f});
        // The button is held for 12 frames only, and the hand is followed for 48 more, so that
        // what it travels after the release is part of the measured way.
        for (int frame = 0; frame < 60; ++frame) {
            if (frame == 12) {
                he.Push({});
                he.Hold(button, false);
            }
            he.Step();
            way += Distance(std::exchange(last, hand.Position()), hand.Position());
        }
        // The progress is turned into metres at four to the whole and compared with what the hand
        // really travelled. For a way of 1 metre it has to lie between 0.0625 and 0.25: enough to
        // show that the hand counts, but never more than it moved.
        EXPECT_GT(he.mission->Progress() * 4, way / 4) << name;
        EXPECT_LT(he.mission->Progress() * 4, way) << name;
    }
}

TEST(MissionKinds, WhatHeWavesAboutOverATableIsDragged)
{
    Errand he;
    GameEntity* table = he.Bring("table", {0, 0, -1});
    const Vec3 top = table->GetBoundsSafely().center + Vec3::Up * table->GetBoundsSafely().extents.y;
    GameEntity* duck = he.Bring("duck", top + Vec3(0.2f, 0, 0));
    he.PutMan(top + Vec3(-0.3f, 0.05f, 0), Vec3::Right);
    he.Wait(1);
    he.Hold(PadButton::RightShoulder);
    ASSERT_TRUE(he.Until([&] { return Errand::Holds(duck); }, 5));
    // Asked for only once he holds the duck, so that nothing from reaching for it counts.
    const Mission& drag = he.Ask("drag", {duck});
    for (int side = 0; side < 16; ++side) {
        he.Push({0, side % 2 ? 1.0f : -1.0f});
        he.Wait(0.5f);
    }
    EXPECT_TRUE(drag.HasCompleted()) << drag.Progress();
}

TEST(MissionKinds, EachMetreCountsOnceAndATeleportNever)
{
    Errand he;
    GameEntity* block = he.Bring("block_red", {-2, 0, -2.3f});
    const Mission& roam = he.Ask("roam", {block});
    // 4 metres in small steps make half of the mission. The way back is the same distance in one
    // jump and must add nothing.
    he.Slide(block, he.At(block)() + Vec3(4, 0, 0));
    EXPECT_NEAR(roam.Progress(), 0.5f, 0.04f);
    he.Move(block, he.At(block)() - Vec3(4, 0, 0));
    he.Wait(0.5f);
    EXPECT_NEAR(roam.Progress(), 0.5f, 0.04f);
}

TEST(MissionKinds, TheRingLiesLowAndTakesWhatIsInsideIt)
{
    // The radius of each ring decides where the apple goes. For "put" it is first laid 0.75 metres
    // from the middle, just outside, and then slid to 0.3 metres, inside.
    for (const auto& [child, radius] : {std::pair("put", 0.4f), {"heap", 0.9f}}) {
        SCOPED_TRACE(child);
        Errand he;
        GameEntity* apple = he.Prop("0_apple");
        auto& put = *he.Ask(child, {apple}).As<MissionPlaceObject>();
        he.Wait(1);
        const Ref<MissionPlaceObjectDestination> ring = put.Destination();
        ASSERT_TRUE(ring);
        const Vec3 middle = ring->transform->Position();
        EXPECT_TRUE(he.IsInTheRoom(middle + Vec3::Up * 0.05f)) << ToText(middle);
        EXPECT_LT(middle.y, 0.5f) << "at most on a teddy";
        EXPECT_FALSE(put.HasCompleted());

        // Towards the origin of the room, so that the apple beside the ring isn't pushed into a
        // wall.
        const Vec3 inward = Vec3(-middle.x, 0, -middle.z).Normalized();
        he.Body(apple).Kinematic(true);
        he.Move(apple, middle + inward * (radius + 0.35f) + Vec3::Up * 0.12f);
        he.Wait(0.2f);
        EXPECT_FALSE(put.HasCompleted());
        EXPECT_GT(put.Progress(), 0.8f);
        he.Slide(apple, middle + inward * (radius - 0.1f) + Vec3::Up * 0.12f);
        EXPECT_TRUE(he.Until(he.Done(), 0.2f)) << put.Progress();

        // The ring has to go along with its mission. It is held in a Ref, which turns false when
        // the object is destroyed, so it can still be asked afterwards.
        Destroy(put.object);
        he.Wait(2);
        EXPECT_FALSE(ring);
    }
}

TEST(MissionKinds, TheRingLiesInTheOpenThoughTheRoomIsFull)
{
    Errand he;
    for (const auto& [name, place] : {std::pair("table", Vec3(-2.4f, 0, 0)), {"deckchair", {1.6f, 0, -1.8f}},
             {"steps", {2.8f, 0, -0.4f}}, {"deckchair", {-0.7f, 0, 1.2f}}, {"armchair", {0.9f, 0, 1}}})
        he.Bring(name, place);
    GameEntity* apple = he.Prop("0_apple");
    int hemmedIn = 0;
    for (int i = 0; i < 20; ++i) {
        const auto& put = *he.Ask("put", {apple}).As<MissionPlaceObject>();
        const Vec3 middle = put.Destination()->transform->Position() + Vec3::Up * 0.35f;
        int walls = 0;
        // Eight rays, 45 degrees apart, go out 0.9 metres from 35 centimetres above the ring. One
        // straight wall close by stops three of them at most, which is allowed. A corner stops
        // five and counts as hemmed in, as does anything less than 1.5 metres overhead.
        for (int way = 0; way < 8; ++way)
            walls += static_cast<bool>(Physics::Raycast(middle,
                Quat::Euler(0, 45.0f * static_cast<float>(way), 0) * Vec3::Forward, 0.9f, {LayerMask{1}}));
        hemmedIn += walls > 3 || Physics::Raycast(middle, Vec3::Up, 1.5f, {LayerMask{1}});
        Destroy(put.object);
        he.Wait(0.1f);
    }
    std::printf("hemmed in: %d of 20\n", hemmedIn);
    EXPECT_EQ(hemmedIn, 0);
}

TEST(MissionKinds, TheRingLiesInThePictureThoughTheRoomReachesBehindTheLensOrAWallHidesWhatIsSeen)
{
    constexpr std::string_view hall = R"(
- template: house/rooms
  children:
  - id: rooms
    children:
    - name: Hall
      components: [Room]
      children:
      - {template: camera/focus_box, scale: [{0}]}
      - {name: Floor, position: [0, -1, 0], components: [BoxCollider: {size: [40, 2, 40]}]}
      - {name: Wall, position: [0, 1.5, -3], components: [BoxCollider: {size: [30, 3, 0.1]}]}
)";
    for (const auto& [size, him] : {std::pair("14, 5, 20", Vec3(0, 0.05f, 8)), {"30, 5, 8", {-10, 0.05f, 0}}})
    {
        std::string house(hall);
        // The placeholder is replaced by hand, since std::format would take the other braces of
        // the YAML for fields as well. If {0} were missing from the text, replace would throw.
        Errand he(house.replace(house.find("{0}"), 3, size));
        GameEntity* apple = he.Bring("apple", him + Vec3::Right);
        he.PutMan(him, Vec3::Right);
        he.Wait(3);
        int outside = 0;
        for (int i = 0; i < 20; ++i) {
            const auto& put = *he.Ask("put", {apple}).As<MissionPlaceObject>();
            ASSERT_TRUE(put.Destination()) << size;
            const Vec3 seen = Camera::Main()->WorldToViewport(put.Destination()->transform->Position());
            // In the viewport x runs from 0 to 1 across the picture, and a negative z lies behind
            // the camera. The height isn't looked at. Up to three of the twenty rings may lie
            // outside.
            outside += seen.z < 0 || seen.x < 0 || seen.x > 1;
            Destroy(put.object);
            he.Wait(0.1f);
        }
        EXPECT_LT(outside, 4) << size;
    }
}

TEST(MissionKinds, TheRingLiesOnTheRugWhereItReachesOverOne)
{
    Errand he;
    GameEntity* apple = he.Prop("0_apple");
    int over = 0;
    for (int i = 0; i < 20; ++i) {
        const auto& heap = *he.Ask("heap", {apple}).As<MissionPlaceObject>();
        const Bounds ring = heap.Destination()->MyEntity()->GetBoundsSafely();
        for (const Vec3 way : {Vec3::Left, Vec3::Right, Vec3::Forward, Vec3::Back}) {
            // Four points just inside the edge of the ring, at 95 percent of its half width. The
            // ground under them may be at most 2 millimetres above its underside, or the rug would
            // cover part of it.
            const Vec3 rim = ring.center + way * (ring.extents.x * 0.95f);
            const Hit ground = Physics::Raycast(rim + Vec3::Up * 0.1f, Vec3::Down, 1, {LayerMask{1}});
            EXPECT_LE(ground ? ground.point.y : 0, ring.Min().y + 0.002f) << i;
            over += ground && ground.point.y > 0.02f;
        }
        Destroy(heap.object);
        he.Wait(0.1f);
    }
    // If no ring had reached over ground higher than 2 centimetres, the checks above would have
    // held on the bare floor and said nothing about the rug.
    EXPECT_GT(over, 0) << "none reached over the rug";
}

TEST(MissionKinds, TheRingLiesWhereHeBeginsThoughTheShopShowedAnotherRoom)
{
    MedalHunter he("Marrow");
    ASSERT_TRUE(he.Wins("sheep"));
    he.GoTo(3);
    ASSERT_TRUE(he.Start("coffee"));
    const Room* room = RoomStorage::CurrentRoomInScene();
    ASSERT_EQ(room->Name(), "Kitchen") << "there the cup is brought";
    const auto* put = GameMissionController::MissionInScene()->GetBelow<MissionPlaceObject>().Get();
    ASSERT_TRUE(put) << "the sheep has strayed";
    ASSERT_TRUE(put->Destination());
    // The ring has to hang below the very room that is current when the mission begins, not merely
    // one with the same name.
    EXPECT_EQ(put->Destination()->GetAbove<Room>(), room);
    EXPECT_TRUE(he.IsInTheRoom(put->Destination()->transform->Position() + Vec3::Up * 0.05f));
}

TEST(MissionKinds, WhatTheCardHasYetToBringIsNotGoneAlready)
{
    MedalHunter he("Marrow");
    ASSERT_TRUE(he.Choose("slug"));
    const auto plays = he.In(MedalHunter::Phase::DoMission);
    // South is pressed for thirty frames and released for thirty: down at frame 0, up at 30, down
    // again at 60. The loop stops in the first frame in which the mission is played, because the
    // frames right after that are the ones to be examined.
    for (int frame = 0; frame < 2400 && !plays(); ++frame, he.Step())
        if (frame % 30 == 0)
            he.Hold(PadButton::South, frame % 60 == 0);
    ASSERT_TRUE(plays());
    for (int frame = 0; frame < 5; ++frame, he.Step()) {
        EXPECT_EQ(GameMissionController::MissionInScene()->Progress(), 0) << frame;
        for (const Mission* child : GameMissionController::MissionInScene()->Missions())
            EXPECT_FALSE(child->HasCompleted()) << frame << child->Name();
    }
}

TEST(MissionKinds, HeSwitchesTheAlarmOff)
{
    Errand he;
    GameEntity* alarm = he.Bring("alarm", {1, 0, -2});
    EXPECT_FALSE(he.Ask("off", {alarm}).HasCompleted());
    EXPECT_TRUE(he.Crawl(he.At(alarm), he.Done(), 20));
    he.CrawlTo(he.At({-1, 0, 0}), 0.7f, 10);
    he.Wait(3);
    EXPECT_EQ(he.Flicker(), 0);
    // The alarm is off by now, and being off already isn't enough for "flick".
    EXPECT_FALSE(he.Ask("flick", {alarm}).HasCompleted());
}

TEST(MissionKinds, HeLooksCloserLiesStillThrashesKicksAndDrops)
{
    Errand he;
    EXPECT_FALSE(he.Ask("look").HasCompleted());
    he.Hold(PadButton::Up);
    EXPECT_TRUE(he.Until(he.Done(), 4));
    he.Hold(PadButton::Up, false);

    const Mission& thrash = he.Ask("thrash");
    // From here on he.mission is "still", while "thrash" is watched through its own reference. One
    // has to rest while the other rises.
    he.Ask("still");
    EXPECT_TRUE(he.Until(he.Done(), 8)) << he.mission->Progress();
    EXPECT_EQ(he.Flicker(), 0);
    EXPECT_LT(thrash.Progress(), 0.1f);
    EXPECT_TRUE(he.Crawl(
        he.At({-3, 0, -2}), [&] { return thrash.HasCompleted(); }, 10))
        << thrash.Progress();
    int lost = 0;
    // The comma counts the frames in which "thrash" isn't completed and then returns false, so he
    // crawls for the full four seconds and even one lost frame is noticed.
    he.Crawl(
        he.At({3, 0, -2}), [&] { return lost += !thrash.HasCompleted(), false; }, 4);
    EXPECT_EQ(lost, 0) << "frames, though he never stops";
    EXPECT_FALSE(he.mission->HasCompleted());

    he.PutMan({-1, 0.05f, -1}, Vec3::Left);
    he.Wait(2);
    GameEntity* ball = he.Bring("ball", he.At(he.Part("foot_right"))() + Vec3(0.5f, 0, 0));
    he.Ask("kick", {ball});
    // A kick can miss, so there are up to eight tries, each with the ball laid afresh beside the
    // foot.
    for (int kicks = 0; kicks < 8 && !he.mission->HasCompleted(); ++kicks) {
        he.Move(ball, he.At(he.Part("foot_right"))() + Vec3(0.5f, 0.2f, 0));
        he.Wait(0.4f);
        const float before = he.mission->Progress();
        he.Play("- {frame: 1, key: F, state: down}\n- {frame: 20, key: F, state: up}");
        const bool flew = he.Until([&] { return he.Body(ball).Velocity().Length() > 6; }, 0.4f);
        he.Wait(2.5f);
        // Only a try in which the ball went faster than 6 has to raise the progress; one that
        // missed proves nothing either way. The progress before it is read after the ball was
        // moved, so that the move itself doesn't count.
        EXPECT_TRUE(!flew || he.mission->Progress() > before) << "however short the blow was";
    }
    EXPECT_TRUE(he.mission->HasCompleted()) << he.mission->Progress();

    he.Ask("drop", {he.Part("head")});
    // He clings to the left wall, 3.2 metres up, with his head upwards. Two seconds there bring no
    // progress; the drop counts only after North is held.
    he.PutMan({-3.99f, 3.2f, -2.2f}, Vec3::Up, Vec3::Right);
    he.Wait(2);
    EXPECT_EQ(he.mission->Progress(), 0);
    he.Hold(PadButton::North);
    EXPECT_TRUE(he.Until(he.Done(), 6)) << he.mission->Progress();
}

TEST(MissionKinds, HeHangsFromTheCeilingNeitherOnAWallBelowItNorOnHisBack)
{
    Errand he;
    const struct
    {
        Vec3 at, forward, up;
        // Height alone isn't enough: at 3.5 metres on the back wall he doesn't hang yet. Only the
        // last place, where his up points down, is the ceiling.
        bool hangs;
    } places[] = {{{2, 0.3f, -2}, Vec3::Right, Vec3::Up, false},
        {{1.2f, 3.2f, 2.9f}, Vec3::Up, Vec3::Back, false},
        {{0.5f, 3.5f, 2.9f}, Vec3::Right, Vec3::Back, false},
        {{0.5f, 3.8f, 0}, Vec3::Right, Vec3::Down, true}};
    for (const auto& [at, forward, up, hangs] : places) {
        he.PutMan(at, forward, up);
        he.Ask("hang", {he.Part("hip")});
        he.Wait(2);
        EXPECT_EQ(he.mission->HasCompleted(), hangs) << at.y << " m up: " << he.mission->Progress();
    }
}

TEST(MissionKinds, UpendingBumpingAndSwatting)
{
    Errand he;
    GameEntity* crate = he.Bring("crate", {2, 0, -2});
    EXPECT_EQ(he.Ask("flip", {crate}).Progress(), 0);
    he.Body(crate).Rotation(Quat::AngleAxis(90, Vec3::Right));
    he.Wait(1.5f);
    // A quarter turn shows as progress but mustn't complete the mission, which takes the half turn
    // below.
    EXPECT_GT(he.mission->Progress(), 0.2f);
    EXPECT_FALSE(he.mission->HasCompleted());
    he.Body(crate).Rotation(Quat::AngleAxis(180, Vec3::Right));
    EXPECT_TRUE(he.Until(he.Done(), 1));

    GameEntity* duck = he.Bring("duck", {-2, 0, -2.4f});
    GameEntity* block = he.Bring("block_red", {-1, 0, -2.4f});
    // Drops a prop from 1.2 metres above the target and takes it away again, so that it doesn't
    // stay lying there and the next drop is a blow of its own. The parking places tell only the
    // duck and the block apart, so only those two may be dropped.
    const auto dropOn = [&](GameEntity* dropped, GameEntity* target) {
        he.Move(dropped, he.At(target)() + Vec3::Up * 1.2f);
        he.Wait(0.55f);
        he.Move(dropped, {dropped == duck ? -2.0f : -1.0f, 0.3f, -2.4f});
        he.Wait(0.5f);
    };
    he.Ask("bonk", {duck, crate});
    // The block hits the crate just as the duck would, but the mission names the duck, so this
    // mustn't count.
    dropOn(block, crate);
    EXPECT_EQ(he.mission->Progress(), 0);
    for (int hits = 1; hits <= 3; ++hits) {
        dropOn(duck, crate);
        EXPECT_NEAR(he.mission->Progress(), hits / 3.0f, 0.01f);
        EXPECT_EQ(he.Flicker(), 0);
    }
    he.Ask("bonk", {he.Part("hand_right"), block});
    dropOn(block, he.Part("hand_left"));
    EXPECT_GT(he.mission->Progress(), 0) << "either hand counts";

    const Ref<GameEntity> slug = he.Bring("slug", {0.5f, 0, -2.2f});
    slug->HashtagContainer()->RemoveHashtag(PropGame::Load<Hashtag>("hashtags/walk"));
    he.Ask("swat", {duck, slug});
    EXPECT_FALSE(he.mission->HasCompleted());
    EXPECT_EQ(he.Flicker(), 0);
    bool showsBlows = false;
    // The slug is held in a Ref and tested before each blow, because it may be gone after one, and
    // dropOn needs its position.
    for (int hits = 0; hits < 12 && slug && !he.mission->HasCompleted(); ++hits) {
        dropOn(duck, slug);
        showsBlows |= he.mission->Progress() > 0.1f && he.mission->Progress() < 0.9f;
    }
    EXPECT_TRUE(showsBlows);
    EXPECT_TRUE(he.Until(he.Done(), 2));
}

TEST(MissionKinds, LightAndDarkHiddenAndShown)
{
    Errand he;
    GameEntity* block = he.Bring("block_red", {0, 0, -2});
    he.Body(block).Kinematic(true);
    const Mission &lit = he.Ask("lit", {block}), &dark = he.Ask("dark", {block});
    const Mission &hide = he.Ask("hide", {block}), &show = he.Ask("show", {block});
    const auto verdictsAt = [&](Vec3 place) {
        he.Move(block, place);
        he.Wait(2);
        std::string done;
        // Adds the first word of each completed mission, always in this order, so the verdicts can
        // be compared as one text. Each name has to contain a space: otherwise find gives npos,
        // npos + 1 is 0, and the mission would add nothing.
        for (const Mission* mission : {&lit, &dark, &hide, &show})
            done += mission->HasCompleted() ? mission->Name().substr(0, mission->Name().find(' ') + 1) : "";
        return done;
    };
    EXPECT_EQ(verdictsAt({-1.1f, 2.1f, 1.7f}), "lit show ");
    EXPECT_EQ(verdictsAt({3.74f, 0.24f, -2.74f}), "dark hide ");
    EXPECT_EQ(verdictsAt({3.74f, 0.24f, 1.85f}), "dark hide ");
    // Here the block is neither hidden nor shown, so the two leave a range between them where
    // neither is completed.
    EXPECT_EQ(verdictsAt({1, 0.24f, -2}), "dark ");
    EXPECT_EQ(he.Flicker(), 0);
}

TEST(MissionKinds, AnyNookIsACornerAsIsTheRingAndABareWallIsNotAlmostOne)
{
    Errand he;
    he.PutMan({0, 0.05f, 1.5f}, Vec3::Forward);
    Destroy(he.Prop("1_teddy")->object);
    he.Bring("armchair", {1.2f, 0, 2.35f});
    he.Wait(2);
    const auto edge = [&](const char* thing) { return he.Prop(thing)->GetBoundsSafely(); };
    const Bounds bed = edge("fixture_bed"), armchair = edge("2_armchair"), wardrobe = edge("2_wardrobe");
    // The walls are at x -4 and 4 and at z 3 and -3. The gap is the space left between a toy and
    // whatever it is put beside.
    constexpr float left = -4, right = 4, back = 3, gap = 0.15f;
    for (const char* toy : {"teddy", "duck", "ball", "block_red"}) {
        GameEntity* prop = he.Bring(toy, {0, 0, -2});
        he.Body(prop).Kinematic(true);
        // Half the size plus the gap, so a toy centred at left + half.x has its nearest side 15
        // centimetres from the wall, whatever its size.
        const Vec3 half = prop->GetBoundsSafely().extents + Vec3::One * gap;
        // Move sets the origin of a prop, which needn't be the middle of its bounds. The places
        // are meant for the middle, so the difference is added to each.
        const Vec3 offset = prop->transform->Position() - prop->GetBoundsSafely().center;
        const Mission& hide = he.Ask("hide", {prop});
        const struct
        {
            const char* name;
            float x, z;
            bool isCorner;
        } places[] = {{"the middle", 0.2f, -1, false}, {"the wall", left + half.x, -0.6f, false},
            {"wall and bed", left + half.x, bed.Min().z - half.z, true},
            {"wall and armchair", armchair.Min().x - half.x, back - half.z, true},
            {"armchair and wall", armchair.Max().x + half.x, back - half.z, true},
            {"wall and wardrobe", right - half.x, wardrobe.Min().z - half.z, true},
            {"half a metre from both walls", right - half.x - 0.5f, half.z + 0.5f - back, true},
            {"the ring", hide.Destination()->transform->Position().x,
                hide.Destination()->transform->Position().z, true}};
        for (const auto& [name, x, z, isCorner] : places) {
            he.Move(prop, Vec3{x, half.y, z} + offset);
            he.Wait(1.5f);
            EXPECT_EQ(hide.Progress() == 1, isCorner) << toy << " at " << name << ": " << hide.Progress();
            // A place that isn't a corner must also stay clearly below the whole, or the player
            // would think that he is nearly there.
            EXPECT_TRUE(isCorner || hide.Progress() < 0.8f) << toy << " at " << name << ": almost";
        }
        // Both go before the next toy comes, so that neither the last prop nor its ring is left
        // over in the nooks.
        Destroy(hide.object);
        Destroy(prop->object);
        he.Wait(0.1f);
    }
}

// A look takes eight steps, and the prop may go in any of them.
TEST(MissionKinds, HidingGoesOnLookingWhenItsPropIsGone)
{
    Errand he;
    for (int steps = 0; steps < 8; ++steps) {
        GameEntity* duck = he.Bring("duck", {0, 0, -2});
        const Mission& hide = he.Ask("hide", {duck});
        // Ask takes the same time in each round, so these extra frames, from none to seven, are
        // what moves the loss of the duck to another step of the look.
        he.Frames(steps);
        Destroy(duck->object);
        he.Frames(3);
        EXPECT_TRUE(hide.IsRunning("DetectVisibility")) << steps;
        Destroy(hide.object);
    }
}

TEST(MissionKinds, HeNodsOffOnTwinklingThings)
{
    Errand he;
    // Destroyed before the treasures wake, so that none of these can be picked to have something
    // hidden in it.
    for (const char* unwieldy : {"Window", "Wardrobe", "Lamp", "Rug"})
        Destroy(he.Find(unwieldy));
    const Mission& dream = he.Ask("dream");
    EXPECT_EQ(dream.Progress(), 0) << "nothing is hidden yet";
    he.Find("Treasures")->Active(true);
    he.Wait(1);
    EXPECT_EQ(dream.Description(), "Nap with his head on twinkling things and catch the coins");
    const std::vector<Ref<GameEntity>> props = HouseTreasureSpawner::Instance()->GetAllTargetEntities();
    for (GameEntity* prop : props) {
        // The targets are all the places that could be used; only those that got the hashtag hide
        // something.
        if (!prop->HashtagContainer()->GetTagAmount(PropGame::Load<Hashtag>("hashtags/twinkle")))
            continue;
        const float before = dream.Progress();
        const auto isCollected = [&] { return dream.Progress() > before; };
        for (int tries = 0; tries < 4 && !isCollected(); ++tries) {
            // A coin left over from an earlier try is fetched first. Only if there is none does he
            // nap again: North is held, the prop is put above his head, and North is released.
            if (!he.Find("Dream coin (copy)")) {
                he.PutMan({0, 0.05f, -0.5f}, Vec3::Forward);
                he.Wait(1);
                he.Hold(PadButton::North);
                he.Wait(1.5f);
                he.Move(prop, he.Head() + Vec3::Up * 0.5f);
                he.Wait(1);
                he.Hold(PadButton::North, false);
                he.Wait(2);
            }
            if (const SceneObject* coin = he.Find("Dream coin (copy)")) {
                if (tries > 0) // It may hang over a prop that has fallen over since.
                    coin->transform->Position({-0.5f, 0.4f, -1.5f});
                he.Crawl(he.At(coin->transform->Position()), isCollected, 8);
            }
            he.Wait(2);
        }
        // Each twinkling prop is worth exactly half: the first takes the progress from 0 to 0.5,
        // the second from 0.5 to 1.
        EXPECT_EQ(dream.Progress(), std::min(before + 0.5f, 1.0f)) << prop->Name();
    }
    EXPECT_TRUE(dream.HasCompleted()) << dream.Progress();
    EXPECT_EQ(he.Flicker(), 0);
}

TEST(MissionKinds, HeAndAPropGetToAnotherRoom)
{
    Errand he("- template: house/whole\n");
    RoomStorage& house = *RoomStorage::Instance();
    // The next of the four rooms, beginning again after the last: from 3 it leads to 0. The same
    // number names the child mission.
    const int other = (house.CurrentRoomIndex() + 1) % 4;
    GameEntity* duck = he.Bring("duck", {1, 0, -1});
    const Mission& bring = he.Ask("room_" + ToText(other), {duck});
    const Mission& flee = he.Ask("flee", {he.Part("head"), he.Bring("teddy", {-1, 0, -1})});
    he.Ask("room_" + ToText(other), {he.Part("head")});
    EXPECT_EQ(bring.Progress() + he.mission->Progress(), 0);
    // He has to hold the duck before the room changes, as that is how it comes along. The teddy
    // stays behind, which completes "flee".
    ASSERT_TRUE(he.Grab(duck, 20));
    EXPECT_FALSE(flee.HasCompleted());
    house.StartRoom(other);
    EXPECT_TRUE(he.Until(he.Done(), 5));
    EXPECT_TRUE(he.Until([&] { return flee.HasCompleted(); }, 3));
    EXPECT_TRUE(he.Until([&] { return bring.HasCompleted(); }, 3));
    EXPECT_EQ(he.Flicker(), 0);
}

TEST(MissionLabels, OneFloatsOverWhatHeHoldsAndItsLineMarksIt)
{
    Errand he(Errand::bedroom + std::string(R"(
- {name: Labels, components: [TemplateSpawner: {template: missions/career}, AgentsSpawner, GameEntityInfoDisplayersForPlay]}
- {name: Line, id: line, components: [UiText, GenericTextDisplayer, MissionDisplayer: {descriptionDisplayer: $line/GenericTextDisplayer}]}
)"));
    GameEntity* duck = he.Bring("duck", {0.8f, 0, 0});
    Mission& pat = he.Ask("pat", {duck});
    // The line on the screen isn't connected to a mission by Ask, so it gets this one by hand.
    IAgent<Mission>::SetActorToChildren(he.Find("Line"), &pat, true);
    const auto expectShown = [&](size_t labels) {
        he.Wait(0.2f);
        EXPECT_EQ(he.Get<TextDisplayer>("Line")->Text(), pat.Description());
        EXPECT_EQ(he.Get<AgentsSpawner>("Labels")->AgentSceneObjects().size(), labels);
    };
    expectShown(0);
    ASSERT_TRUE(he.Grab(duck, 20));
    // One label for each thing he holds, so the number is taken from his hands and not fixed at
    // one.
    expectShown(he.Man().ObjectsPicker()->PickedGameEntities().size());
    he.Man().ObjectsPicker()->DropAll();
    expectShown(0);
    Localization::CurrentLanguage(LocalizationLanguageTypes::German);
    // The description is asked for anew here, so the line has to have followed the change of
    // language by itself.
    expectShown(0);
}
