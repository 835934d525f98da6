// Every card in a furnished house, won with the gamepad alone; and those that want a thing turned over or
// hidden, with the mouse or two thumbs alone.
#include "engine/audio/AudioSource.h"
#include "game/house/rooms/RoomStorage.h"
#include "tests/pilots/Insister.h"
#include "tests/pilots/PhotoAlbum.h"
#include "tests/pilots/Visitor.h"
#include <filesystem>

using namespace game;

namespace {

/// Reaches for the pad only in menus. What he does with it in play, he does with the mouse or on the glass.
class Pointing : public InsisterAs<CardPilot>
{
public:
    // Seed and gear both go into the start-up, and the gear is also kept here because the
    // overrides below choose between mouse and fingers by it.
    Pointing(Gear gear, const std::string& scene, int seed)
        : InsisterAs(scene, StartWith(gear, seed)), gear(gear)
    {}
    static StartUp StartWith(Gear gear, int seed)
    {
        StartUp start = Visitor::StartWith(gear);
        start.seed = seed;
        return start;
    }

    // In play a shoulder becomes a grab and Left or Right a turn. With fingers both go to Thumb;
    // with the mouse a grab is button 0 and a turn button 1. Other buttons, and whatever is
    // pressed outside DoMission, stay with the pad.
    void Hold(PadButton button, bool isDown = true) override
    {
        const bool isHand = button == PadButton::RightShoulder || button == PadButton::LeftShoulder;
        const bool isTurn = button == PadButton::Right || button == PadButton::Left;
        if (!In(Phase::DoMission)() || !(isHand || isTurn))
            return InsisterAs::Hold(button, isDown);
        if (gear == Gear::Fingers)
            return Thumb(isTurn ? "Turn" : "Grab", isDown);
        if (isHand) {
            const PlayerBody& body = *Man().Body();
            // A release of either shoulder clears the hand, so that the next Push aims from his
            // head again.
            hand = !isDown                           ? nullptr
                : button == PadButton::RightShoulder ? body.handRightRigidbody
                                                     : body.handLeftRigidbody;
            // The pointer must be on the hand before the button goes down below. On a release
            // there is no hand, and the pointer stays where it is.
            if (hand)
                PointAt(Seen(hand->Position()));
        }
        // The bool serves as the button number: false is 0 and true is 1.
        Click(isTurn, isDown);
    }
    // Steers by a direction. With fingers, touch 0 goes down at the centre, drags and lifts on a
    // zero push; with the mouse, the pointer is set 300 pixels from the held hand or, without one,
    // from his head.
    void Push(Vec2 to) override
    {
        if (!In(Phase::DoMission)())
            return InsisterAs::Push(to);
        const bool isPushed = to != Vec2();
        if (gear == Gear::Fingers) {
            const Vec2 centre{300, 300};
            if (isPushed && !isSteering)
                Finger(0, true, centre);
            // A full push to the right, {1, 0}, drags the finger from (300, 300) to (420, 300).
            if (isPushed)
                Play(Strings::Format("- {{frame: 1, touch: 0, phase: Moved, pos: [{0}, {1}]}}",
                    centre.x + to.x * 120, centre.y + to.y * 120));
            else if (isSteering)
                Finger(0, false, {});
        } else if (isPushed || isSteering) {
            PointAt(Seen(hand ? hand->Position() : Head()) + to * 300);
            // The button changes only when steering begins or ends. With a hand held it is down
            // already, through Hold, and must not be pressed or let go here.
            if (!hand && isPushed != isSteering)
                Click(false, isPushed);
        }
        // Set last, since the branches above compare it with the new push to find the first and
        // the last one.
        isSteering = isPushed;
        Step();
    }

protected:
    /// A finger taps the thing, for his right hand: the glass has a button for no other.
    bool Take(Thing prop) override
    {
        // A prop that has ceased to exist counts as done, so that nothing below asks for its
        // place.
        const auto isDone = [&] { return IsOver() || !prop || Holds(prop); };
        // Up to four tries, for fingers alone: with the mouse the loop is skipped and the
        // inherited Take does the whole work.
        for (int taps = 0; gear == Gear::Fingers && taps < 4 && !isDone(); ++taps) {
            LetGo();
            if (GoTo(RoomOf(prop)) &&
                Travel(
                    At(prop), [&] { return isDone() || Distance(Head(), At(prop)()) < 2; }, 15) &&
                !isDone())
            {
                // Touch 2 leaves touch 0 to the steering. The spot is worked out after the walk,
                // because the view may have moved with him.
                Finger(2, true, Seen(At(prop)()));
                Finger(2, false, {});
                Until(isDone, 6);
            }
        }
        // Called after a successful tap too, so that the answer comes from one place.
        return InsisterAs::Take(prop);
    }
    /// By mouse he is sent there, by clicks on it.
    bool Travel(const Place& place, const Condition& isThere, float seconds) override
    {
        // Fingers steer through Push, which the inherited Travel can use as it is.
        if (gear == Gear::Fingers)
            return InsisterAs::Travel(place, isThere, seconds);
        const int room = RoomNow();
        const RoomStorage& house = *RoomStorage::Instance();
        // Once the room changes, the place he was sent to no longer fits what is on the screen,
        // and further clicks would send him astray.
        const auto hasLeft = [&] { return IsOver() || RoomNow() != room || house.IsChangingRoom(); };
        Vec3 last;
        // After a click he has up to 2.5 s to arrive or leave the room before the next one.
        for (const float end = Now() + seconds; !isThere() && !hasLeft() && Now() < end;
             Until([&] { return isThere() || hasLeft(); }, 2.5f))
        {
            // The exchange gives back where his head was at the click before and stores where it
            // is now. Less than 0.1 between the two ends the clicking.
            if (Distance(std::exchange(last, Head()), Head()) < 0.1f)
                break; // He comes no nearer; his hand may.
            // What is off the screen lies beyond its edge.
            const Vec2 size(Screen::Width(), Screen::Height()), at = SpotFor(place());
            // Keeps the click 5% inside the screen: at a width of 1280, x stays between 64 and
            // 1216.
            PointAt(Max(Min(at, size * 0.95f), size * 0.05f));
            Click(false, true);
            Wait(0.08f);
            Click(false, false);
        }
        // Lets a change of room finish, for at most 5 s, so that isThere is judged in the room he
        // ends up in.
        Until([&] { return IsOver() || !house.IsChangingRoom(); }, 5);
        return isThere();
    }

private:
    /// Of a way out, a part of the doorway that no furniture hides.
    static Vec2 SpotFor(Vec3 place)
    {
        // Half the width of the room: places with x between -4 and 4 are inside it, those beyond
        // are ways out.
        const float wall = 4;
        if (std::abs(place.x) < wall)
            return Seen(place);
        Vec2 spot;
        // Tries three heights in the plane of the wall. A ray that hits beyond it, say at x =
        // -4.6, has passed through the doorway; one stopped at -3.5 has met something in the room.
        // If none gets through, the highest spot is used.
        for (const float height : {0.8f, 1.3f, 1.7f}) {
            spot = Seen({std::copysign(wall, place.x), height, place.z});
            const Ray ray = Camera::Main()->ScreenRay(spot);
            const Hit hit = Physics::Raycast(ray.origin, ray.direction, Unlimited, {LayerMask{1}});
            if (std::abs(hit.point.x) > wall + 0.01f)
                break;
        }
        return spot;
    }
    static Vec2 Seen(Vec3 point) { return Camera::Main()->WorldToScreen(point).XY(); }
    void Thumb(const char* name, bool isDown)
    {
        if (isDown && !Visitor::Widget(name)) { // The glass shows its buttons at the first touch.
            Finger(2, true, {1200, 500});
            Finger(2, false, {});
            Wait(0.3f);
        }
        // Looked up again, as the touch above may just have brought it up.
        const SceneObject* button = Visitor::Widget(name);
        // Turn uses touch 2 and Grab touch 1, so both can be held while touch 0 steers. A release
        // needs no button, and so still works when the button has gone.
        if (button || !isDown)
            Finger(1 + (*name == 'T'), isDown, isDown ? Visitor::Middle(*button) : Vec2());
    }
    void Finger(int finger, bool isDown, Vec2 at)
    {
        Play(isDown ? Strings::Format(
                          "- {{frame: 1, touch: {0}, phase: Began, pos: [{1}, {2}]}}", finger, at.x, at.y)
                    : Strings::Format("- {{frame: 1, touch: {0}, phase: Ended}}", finger));
        Step();
    }
    void PointAt(Vec2 at)
    {
        Play(Strings::Format("- {{frame: 1, move: [{0}, {1}]}}", at.x, at.y));
        Step();
    }
    void Click(int button, bool isDown)
    {
        Play(Strings::Format("- {{frame: 1, mouse: {0}, state: {1}}}", button, isDown ? "down" : "up"));
        Step();
    }

    const Gear gear;
    // The hand held with the mouse, or null. Push steers this hand instead of the whole man while
    // it is set.
    Ref<Rigidbody> hand;
    bool isSteering = false;
};

using SceneAndCard = std::pair<std::string, std::string>;

/// Added content has no scene of its own, and is played in the aunt's.
std::set<SceneAndCard> ScenesAndCards()
{
    namespace fs = std::filesystem;
    const fs::path content = Assets::ContentFolder();
    // A set gives sorted pairs without duplicates, whatever order the folders are read in; the
    // names of the runs must be unique.
    std::set<SceneAndCard> all;
    for (const fs::path& file : fs::recursive_directory_iterator(content / "stories"))
        if (file.parent_path().filename() == "cards" && file.stem() != "all") {
            // The story is the folder above "cards": stories/marrow/cards/water gives Marrow and
            // water, provided that scenes/Marrow.yaml exists.
            std::string scene = file.parent_path().parent_path().filename();
            scene[0] = static_cast<char>(std::toupper(scene[0]));
            all.emplace(fs::exists(content / "scenes" / (scene + ".yaml")) ? scene : "Aunt", file.stem());
        }
    return all;
}

class CardByPad : public testing::TestWithParam<SceneAndCard>
{
};

}

TEST_P(CardByPad, IsWon)
{
    const auto& [scene, card] = GetParam();
    // Made before the pilot, so that it also hears what is logged while the scene starts.
    const LogRecorder log;
    Insister he(scene);
    ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn));
    EXPECT_TRUE(he.Plays(card));
    EXPECT_EQ(he.Complaints(log), "");
    const PhotoAlbum::Tally& pages = PhotoAlbum::Instance().Pages();
    EXPECT_EQ(pages.seen, pages.all) << "it is read beside an empty room";
}

INSTANTIATE_TEST_SUITE_P(, CardByPad, testing::ValuesIn(ScenesAndCards()),
    [](const auto& run) { return run.param.first + "_" + run.param.second; });

class CardByPointing : public testing::TestWithParam<std::tuple<Gear, std::string>>
{
};

// With bad luck the mug rolls into a corner, from where it takes longer: he has three tries.
TEST_P(CardByPointing, IsWonWithinTwoMinutes)
{
    const auto& [gear, card] = GetParam();
    const std::vector<std::string> names = Strings::Split(card, "_");
    // Stays unlimited until a try is solved, so three failures also fail the final check.
    float seconds = Unlimited;
    // A new game with the next seed is started only while no try has come in at 120 s or less.
    for (int seed = 1; seed <= 3 && seconds > 120; ++seed) {
        Pointing he(gear, names[0], seed);
        ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn));
        ASSERT_TRUE(he.Choose(names[1]));
        const float start = he.Now();
        if (he.Solve(120))
            seconds = he.Now() - start;
        he.Say(Strings::Format("has played {0} with {1} for {2:f0} s", card, gear, he.Now() - start));
    }
    EXPECT_LE(seconds, 120);
}

INSTANTIATE_TEST_SUITE_P(, CardByPointing,
    testing::Combine(testing::Values(Gear::Mouse, Gear::Fingers),
        testing::Values(
            "Marrow_water", "Marrow_rival", "Attic_trap", "Aunt_tidy", "Attic_covers", "Attic_arm")),
    [](const auto& run) { return ToText(std::get<0>(run.param)) + "_" + std::get<1>(run.param); });

TEST(AtticStory, SomethingGroansOnlyOnceHeDropsOff)
{
    const LogRecorder log;
    Insister he("Attic");
    ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn) && he.Choose("hush"));
    const auto groans = [] { return TestGame::Get<AudioSource>("Groaning")->IsPlaying(); };
    // Until gives false when its time runs out, so this demands five seconds without a groan.
    EXPECT_FALSE(he.Until(groans, 5));
    he.Hold(PadButton::North);
    EXPECT_TRUE(he.Until(groans, 6));
    he.Hold(PadButton::North, false);
    he.Wait(1);
    // Seven seconds after North is let go, most of them with him crawling, the groaning must have
    // stopped for good.
    he.Push({1, 0});
    he.Wait(6);
    EXPECT_FALSE(he.Until(groans, 3));
    EXPECT_EQ(he.Complaints(log), "");
}

TEST(AtticStory, TheGhostHasTheBedToItselfAndKeepsIt)
{
    Insister he("Attic");
    ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn) && he.Choose("bad"));
    // The ghost is found through the card itself, as the achiever of the first objective of its
    // first mission.
    const GameEntity& ghost = *CardPilot::Card().Missions().front()->Objectives().front()->AchieverEntity();
    const Vec3 place = ghost.transform->Position();
    EXPECT_GT(Distance(place, he.Head()), 1.5f);
    he.Push({1, 0});
    he.Wait(4);
    EXPECT_LT(Distance(ghost.transform->Position(), place), 0.05f);
    // An upward part above 0.99 allows a tilt of about 8 degrees.
    EXPECT_GT(ghost.transform->Up().y, 0.99f);
}

TEST(Windows, ShowTheSkyOfTheHour)
{
    for (const auto& [scene, sky] : {std::pair{"Aunt", ""}, {"Marrow", "Dusk"}, {"Attic", "Night"}}) {
        SCOPED_TRACE(scene);
        Insister he(scene);
        ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn));
        const SceneObject* window = TestGame::Find("After dark");
        ASSERT_TRUE(window && window->ActiveInHierarchy());
        // Both skies are checked, so Marrow must show Dusk and also hide Night, and the Attic the
        // reverse.
        for (const char* each : {"Dusk", "Night"})
            EXPECT_EQ(window->Child("Sky")->Child(each)->ActiveInHierarchy(), std::string(each) == sky)
                << each;
    }
}
