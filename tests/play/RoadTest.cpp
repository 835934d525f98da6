// The road of one mission in the first story's own scene. Nobody steers him here: the test declares the
// chores done.
#include "engine/animation/Animator.h"
#include "engine/rendering/Camera.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/graphics/UiText.h"
#include "engine/ui/widgets/Button.h"
#include "framework/motion/spawning/AgentsSpawner.h"
#include "framework/saves/SaveFile.h"
#include "framework/scene/WaitCommands.h"
#include "framework/values/NumberBehaviour.h"
#include "framework/wiring/SimpleTransitionManager.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/decoration/tools/DecoToolAddHashtag.h"
#include "game/entities/GameEntity.h"
#include "game/flow/GameDirector.h"
#include "game/flow/TempGameData.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/house/HouseTreasureSpawner.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/face/PlayerFaceController.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"
#include "game/stories/StoryEnding.h"
#include "game/stories/cards/MissionElement.h"
#include "game/stories/cards/MissionWishList.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignPlayRecord.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"
#include "game/stories/preparer/GameMissionPreparer.h"
#include "game/stories/records/StoryPlayRecord.h"
#include "game/stories/records/StoryPlayRecordStorage.h"
#include "tests/pilots/CardPilot.h"
#include "tests/pilots/Stagehand.h"
#include "tests/pilots/Visitor.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

using Phase = GameDirectorStateType;

// What he is played with. It decides which events Press and Point write and which way Choose and
// Cast take through the screens.
enum class Hands
{
    Keys,
    Pad,
    Mouse,
    Finger
};

// Only a finger needs another machine, an Android handheld. The pad is plugged in later, by Road's
// constructor.
StartUp MachineFor(Hands hands)
{
    StartUp start = PlayGame::Seeded();
    if (hands == Hands::Finger) {
        start.device->kind = DeviceKind::Handheld;
        start.device->platform = Platform::Android;
    }
    return start;
}

// Takes the game round its phases: SkipShopping leads from Deco to MissionSelect, Choose to
// PrepareMission, Cast to DoMission and Win through MissionComplete to the next phase. Most steps
// use fatal assertions, which leave just the function they stand in, so callers wrap them in
// ASSERT_NO_FATAL_FAILURE to stop as well.
class Road : public PlayGame
{
public:
    // The base is built before the member, so MachineFor has to be given the parameter hands and
    // not the field.
    explicit Road(Hands hands = Hands::Keys, const char* story = "Morning")
        : PlayGame(story, MachineFor(hands)), hands(hands)
    {
        Frames(2);
        Tale().MarkHasPlayedDeco();
        if (hands == Hands::Pad)
            Play("- {frame: 1, connect: 0}");
    }

    // Dereferenced unchecked, so a story has to be current. After QuitAndLoad it must be asked for
    // again, as the story may be another object by then.
    static Story& Tale() { return *TempGameData::CurrentStory(); }
    // Asks for the instance first, so that it answers false while there is no director.
    static bool In(Phase phase)
    {
        return GameDirector::Instance() && GameDirector::InstanceCurrentStateType() == phase;
    }
    // Of use from Cast on, when a mission is in the scene; it isn't checked for null.
    static StoryMission& Mission() { return *GameMissionController::MissionInScene(); }

    /// Does the step again and again, a fifth of a second apart.
    bool Until(
        Phase phase, const std::function<void()>& step = [] {})
    {
        // Gives up after 150 rounds of 12 frames, which is 1800 frames or 30 s at 60 a second. The
        // phase is looked at after each frame, so it returns on the very frame the phase comes,
        // and the step isn't done at all if the phase is already there.
        for (int i = 0; i < 150 && !In(phase); ++i) {
            step();
            for (int frame = 0; frame < 12 && !In(phase); ++frame)
                Frames();
        }
        return In(phase);
    }

    void SkipShopping()
    {
        // The waiting command is stopped again in each round spent in Deco, so it doesn't matter
        // on which frame it starts to wait. If the cards are already out, nothing is stopped and
        // just the second below passes.
        ASSERT_TRUE(Until(Phase::MissionSelect, [] {
            if (In(Phase::Deco))
                Find("Until he is done")->Get<HangOnCommand>()->StopHangOn();
        }));
        Seconds(1);
    }

    // Needs the phase MissionSelect and a hand that holds the card; a card that isn't dealt fails
    // by its name.
    void Choose(const std::string& name)
    {
        const auto& cards = MissionWishList::Instance()->MissionElements();
        const auto card =
            std::ranges::find(cards, name, [](auto& card) { return card->StoryMissionDesign()->Name(); });
        ASSERT_NE(card, cards.end()) << name << " isn't dealt";
        const Ref<MissionElement> wanted = *card;
        // A click chooses at once. A finger's first tap just makes the card the one pointed at,
        // and it takes a second tap, on the table's button, to choose it.
        if (hands == Hands::Mouse || hands == Hands::Finger) {
            Point(wanted->button->object);
            if (hands == Hands::Finger) {
                ASSERT_FALSE(MissionWishList::Instance()->SelectedMissionElement()) << "a finger only points";
                Point(MissionWishList::Instance()->object->Child("Table")->Child("Choose"));
            }
        } else {
            // Goes Left once and then Right until the wanted card is active, six times at most.
            // Should it not be reached, Return takes another card and the comparison of names at
            // the end fails.
            Press("Left", "Left");
            for (int i = 0; i < 6 && !wanted->IsActiveElement(); ++i)
                Press("Right", "Right");
            Press("Return", "South");
        }
        ASSERT_TRUE(Until(Phase::PrepareMission));
        ASSERT_EQ(GameMissionController::DesignInScene()->Name(), name);
    }

    // Casts one role in each round of Until, as a card may have several, and stops when the
    // mission begins.
    void Cast()
    {
        ASSERT_TRUE(Until(Phase::DoMission, [this] {
            // Null while no role is being cast; the next round asks again.
            const auto role = GameMissionPreparer::InScene()->PreparingInfo();
            if (!role)
                return;
            Seconds(1);
            // Read after the second has passed, for what is on the screen by then decides between
            // the answer "Keep" and the pins.
            const bool isAsked = PropPlacer::Instance()->IsConfirming();
            if (hands == Hands::Keys || hands == Hands::Pad) {
                Press("Right", "Right");
                Press("Return", "South");
            } else if (isAsked) {
                Point(Find("Placing screen")->Child("Asking")->Child("Keep"));
            } else {
                // The last pin is taken, and it must stand for the last candidate. With more than
                // one pin this can't be mistaken for the candidate that was offered first.
                const auto& pins = Find("Pins")->Get<AgentsSpawner>()->AgentSceneObjects();
                ASSERT_GT(pins.size(), 1u);
                Point(pins.back()->Child("Bubble"));
                // For a finger the bubble just picks the prop, and "Place" has to be tapped as
                // well.
                if (hands == Hands::Finger)
                    Point(Find("Placing screen")->Child("Holding")->Child("Place"));
                EXPECT_EQ(role->ChosenEntity, role->CandidateEntities().back())
                    << "the bubble means its prop";
            }
        }));
    }

    // Declares all chores done instead of playing them. The next phase is Deco after a common card
    // and Ending after the last one.
    void Win(Phase next = Phase::Deco)
    {
        Seconds(0.5f);
        // The type is written with its namespace because Road's own Mission() hides it here.
        for (game::Mission* child : Mission().Missions())
            child->ForceComplete();
        ASSERT_TRUE(Until(Phase::MissionComplete));
        // Pressed again in each round, since a press that comes too early may go unheard. With
        // mouse or finger the button is pointed at just while it is active.
        ASSERT_TRUE(Until(next, [this] {
            if (hands == Hands::Keys || hands == Hands::Pad)
                Press("Return", "South");
            else if (SceneObject* button = Find("Go on"); button->ActiveInHierarchy())
                Point(button);
        }));
    }

    // May start in Deco or in MissionSelect, because SkipShopping copes with both. Win needs no
    // wrapper: nothing follows it here, and its failures reach the caller's.
    void PlayCard(const std::string& name, Phase next = Phase::Deco)
    {
        ASSERT_NO_FATAL_FAILURE(SkipShopping());
        ASSERT_NO_FATAL_FAILURE(Choose(name));
        ASSERT_NO_FATAL_FAILURE(Cast());
        Win(next);
    }

    /// Nothing is left but what was written to the disk.
    void QuitAndLoad()
    {
        Seconds(0.5f);
        // An empty scene takes the place of the played one before the saves are touched, so that
        // no object of the old game is there to lend its state to the new one.
        Scenes::Load(Write("nothing", ""));
        Frames(2);
        // Forgets what is in memory and then reads the disk. Without the clearing, a value that
        // wasn't written could still be found and pass for a saved one.
        SaveFileStorage::Active().Clear();
        SaveFileStorage::Active().Load();
        Frames(2);
        // Loaded after the saves are read, so that the scene starts from them. The name is fixed,
        // so this serves the Morning story alone.
        Scenes::Load("Morning");
        Frames(2);
    }

    // Everything but the pad presses the key, and the other name isn't used then: a Road played
    // with keys may pass "" for the button.
    void Press(const std::string& key, const std::string& button)
    {
        Play(hands == Hands::Pad ? "- {frame: 1, pad: 0, button: " + button + "}"
                                 : "- {frame: 1, key: " + key + "}");
        Frames(6);
    }

    /// Points at it, or presses what works it.
    void Use(const SceneObject* button, const std::string& key, const std::string& padButton)
    {
        hands == Hands::Mouse || hands == Hands::Finger ? Point(button) : Press(key, padButton);
    }

private:
    // Aims at the middle of the object's rectangle on the screen, so the object needs a
    // RectTransform.
    void Point(const SceneObject* object) { Point(ScreenRectOf(*object->Get<RectTransform>()).Center()); }
    void Point(Vec2 at)
    {
        // Both ways take four frames: the mouse moves on the first and clicks on the fourth, the
        // finger comes down on the first and lifts on the fourth. The eight frames that follow let
        // this play out and the game answer. Doubled braces come out of Format as single ones.
        Play(Strings::Format(hands == Hands::Mouse
                ? "- {{frame: 1, move: [{0}, {1}]}}\n- {{frame: 4, mouse: 0}}"
                : "- {{frame: 1, touch: 0, phase: Began, pos: [{0}, {1}]}}\n- {{frame: 4, touch: 0, phase: "
                  "Ended}}",
            at.x, at.y));
        Frames(8);
    }

    Hands hands;
};

// Goal and energy are the totals after the card, not what it adds: {"breakfast", 5, -1} after
// {"alarm", 3, 0} means 2 more goal and 1 less energy.
struct Day
{
    const char* card;
    int goal, energy;
};

// Plays the days in order and checks the points and the record after each, then plays the ending
// as one more card. With reloads, each check is made on what came back from the disk.
void PlayThrough(Road& road, const std::vector<Day>& days, const std::string& ending, bool reloads)
{
    int time = 0;
    for (const Day& day : days) {
        SCOPED_TRACE(day.card);
        // Taken before the card is played, for props are compared by what the card adds and the
        // other points by their totals.
        const int props = road.Tale().Points().Prop();
        ASSERT_NO_FATAL_FAILURE(road.PlayCard(day.card));
        if (reloads)
            road.QuitAndLoad();
        // Fetched after the reload; a reference from before it would belong to the story that was
        // left.
        const StoryPoints& points = road.Tale().Points();
        // Each card takes one step of time, so after the third the expected time is 3.
        const auto expected = std::tuple(++time, day.goal, day.energy);
        EXPECT_EQ(std::tuple(points.Time(), points.Goal(), points.Energy()), expected);
        EXPECT_EQ(points.Prop(), props + (std::string_view(day.card) == "eyes" ? 0 : 1))
            << "a rest wins none";

        // The record keeps the totals at the end of the card, so the same tuple has to fit both.
        const auto play = road.Tale().PlayRecordStorage().LastRecord();
        EXPECT_EQ(std::tuple(play->EndTimePoints(), play->EndGoalPoints(), play->EndEnergyPoints()), expected)
            << "the book";
        EXPECT_TRUE(play->MissionPlayRecord()->PhotoTexture());
    }
    // The ending is dealt as a card too, but leads to Ending instead of Deco, and no reload
    // follows it.
    ASSERT_NO_FATAL_FAILURE(road.PlayCard(ending, Phase::Ending));
    EXPECT_TRUE(road.Tale().IsCompleted());
    EXPECT_EQ(road.Tale().EndingAchieved()->missionDesign->Name(), ending);
}

}

// Resting before he dresses brings energy from -1 to 1, and dressing then wins 3, from 5 to 8. In
// the bad morning the same card, played at -1, wins 1.
TEST(Road, ARestInTimeEndsTheMorningWellHoweverOftenHeQuits)
{
    Road road(Hands::Pad);
    ASSERT_NO_FATAL_FAILURE(PlayThrough(
        road, {{"alarm", 3, 0}, {"breakfast", 5, -1}, {"eyes", 5, 1}, {"dress", 8, 0}}, "good", true));
    // The records stand in the order of play, so 1 is breakfast, the second card. It has been
    // through several reloads by now, and its cast must still be known by title and named in the
    // story that was told.
    const auto breakfast = road.Tale().PlayRecordStorage().Records().at(1);
    const auto cast = breakfast->FindKeyObjectiveRecords(true, true, true);
    ASSERT_EQ(cast.size(), 1u);
    EXPECT_TRUE(cast[0]->achieverEntity->HasStory());
    EXPECT_NE(
        breakfast->MissionStory().find("breakfast " + cast[0]->achieverEntity->Title()), std::string::npos)
        << breakfast->MissionStory();
}

// The same four cards as in the good morning, with the rest put last: the goal stays at 6 instead
// of reaching 8, and the other ending is dealt.
TEST(Road, ChoreAfterChoreEndsTheMorningBadly)
{
    Road road(Hands::Keys);
    PlayThrough(
        road, {{"alarm", 3, 0}, {"breakfast", 5, -1}, {"dress", 6, -2}, {"eyes", 6, 0}}, "bad", false);
}

// Two cards, because the second also has to get through the shop from where the first one ended.
// The time is 2 just if both were won.
TEST(Road, IsWalkedWithTheMouseOrAFingerAlone)
{
    for (const Hands hands : {Hands::Mouse, Hands::Finger}) {
        Road road(hands);
        ASSERT_NO_FATAL_FAILURE(road.PlayCard("alarm"));
        ASSERT_NO_FATAL_FAILURE(road.PlayCard("dress"));
        EXPECT_EQ(road.Tale().Points().Time(), 2);
    }
}

TEST(Road, GivingUpWinsNothingButWhatTheCardBroughtStays)
{
    Road road;
    ASSERT_NO_FATAL_FAILURE(road.SkipShopping());
    ASSERT_NO_FATAL_FAILURE(road.Choose("alarm"));
    ASSERT_NO_FATAL_FAILURE(road.Cast());
    // Held from here to the end of the test, to see that the prop outlives the mission that
    // brought it.
    const Ref<GameEntity> alarm = road.Mission().KeyAchieverAt(0);
    // Return would go on if the mission were won. Three seconds later he must still be at it.
    road.Press("Return", "South");
    road.Seconds(3);
    ASSERT_TRUE(road.In(Phase::DoMission)) << "it rings, so there is nothing to win yet";

    // The first answer offered is to keep going, so Return alone mustn't end anything.
    road.Press("G", "Back");
    road.Press("Return", "South");
    road.Seconds(1);
    ASSERT_FALSE(road.Mission().HasCompleted()) << "he is asked first, and offered to keep going";
    // Right moves from that answer to the other one, and Return then gives up. Road plays with
    // keys here, so the empty button name isn't used.
    for (const char* key : {"G", "Right", "Return"})
        road.Press(key, "");
    ASSERT_TRUE(road.Until(Phase::MissionComplete));
    road.Seconds(1);
    const Animator& face = *Player::Instance()->Face()->anim;
    EXPECT_TRUE(face.IsInState("Boring", 0) && face.IsInState("Wry", 1));
    ASSERT_NO_FATAL_FAILURE(road.SkipShopping());
    EXPECT_FALSE(face.IsInState("Boring", 0)) << "he is asleep again";

    // The points are as at the start: no time has passed, the energy is still 1, nothing was won
    // and the book has no entry.
    const StoryPoints& points = road.Tale().Points();
    EXPECT_EQ(
        std::tuple(points.Time(), points.Goal(), points.Energy(), points.Prop()), std::tuple(0, 0, 1, 0));
    EXPECT_TRUE(road.Tale().PlayRecordStorage().Records().empty());
    EXPECT_TRUE(alarm);
    // A card that was given up has to be dealt again.
    EXPECT_NO_FATAL_FAILURE(road.Choose("alarm"));
}

TEST(Road, OnlyAChoresCubesFlyToThePurseAndLandAsTheShopOpens)
{
    Road road;
    // Looked up anew at each call, since the flyer comes and goes.
    const auto cube = [&] { return road.Find("Road")->Child("Screens")->Child("Flyer"); };
    ASSERT_NO_FATAL_FAILURE(road.PlayCard("alarm"));
    ASSERT_TRUE(cube());
    Vec3 place;
    // Follows the cube for half a second at most and keeps the last place it was seen at. Once it
    // is gone, that place must lie within 40 units of the counter it flew to.
    for (int frame = 0; frame < 30 && cube(); ++frame, road.Frames())
        place = cube()->transform->Position();
    EXPECT_FALSE(cube());
    EXPECT_LT((place - road.Find("Prop points")->transform->Position()).Length(), 40);
    road.Tale().Points().DreamCoin(3);
    // The card "eyes" is a rest and wins no prop, so no cube may fly.
    ASSERT_NO_FATAL_FAILURE(road.PlayCard("eyes"));
    EXPECT_FALSE(cube());
    road.Frames(5);
    EXPECT_EQ(road.Find("Spend")->GetBelow<UiText>()->Text(), "Spend 2 more") << "one is still made of coins";
}

// Switching the spawner off and on again stands for one card. Each time the three things that hold
// a treasure are compared with the three before.
TEST(Road, WhatTwinkledForOneCardSeldomDoesForTheNext)
{
    Road road;
    ASSERT_NO_FATAL_FAILURE(road.SkipShopping());
    const HouseTreasureSpawner& coins = *HouseTreasureSpawner::Instance();
    std::set<const GameEntity*> before;
    int repeated = 0;
    for (int card = 0; card < 30; ++card) {
        coins.object->Active(true);
        road.Frames(2);
        std::set<const GameEntity*> now;
        for (const GameEntity* thing : coins.GetAllTargetEntities())
            if (coins.TreasureIn(thing))
                now.insert(thing);
        EXPECT_EQ(now.size(), 3u);
        // The first round has nothing to compare with, which leaves 29 rounds of 3 things, 87 in
        // all. Up to 16 repeats pass, less than one in five.
        repeated += std::ranges::count_if(now, [&](auto* thing) { return before.contains(thing); });
        before = std::move(now);
        coins.object->Active(false);
        road.Frames(2);
    }
    EXPECT_LE(repeated, 16);
}

TEST(Road, ACardTellsThatAnotherComesOfItButNeitherTheVeryFirstNorTheLast)
{
    // The same card is tried at time 0 and at time 10, so that the time alone makes the difference
    // between the first two.
    for (const auto& [story, design, time, tells] :
        {std::tuple{"Marrow", "marrow/cards/water", 0, true}, {"Marrow", "marrow/cards/water", 10, false},
            {"Marrow", "marrow/cards/sing", 0, false}, {"Morning", "morning/cards/alarm", 0, false}})
    {
        SCOPED_TRACE(Strings::Format("{0} at {1}", design, time));
        Road road(Hands::Keys, story);
        ASSERT_NO_FATAL_FAILURE(road.SkipShopping());
        road.Tale().Points().Time(time);
        MissionElement& card = *MissionWishList::Instance()->MissionElements().front();
        // Puts the design on the front card, whatever was dealt there, so the test doesn't hang on
        // the luck of the deal. The frames after it let the card show it.
        card.StoryMissionDesign(PropGame::Load<StoryMissionDesign>(std::string("stories/") + design));
        road.Frames(2);
        // A card without such a spawner tells nothing either, so a missing one counts like an
        // empty one.
        const Ref<AgentsSpawner> others = card.GetBelow<AgentsSpawner>();
        EXPECT_EQ(others && !others->AgentSceneObjects().empty(), tells);
    }
}

// Each spot gets a game of its own, as an alarm that is already off would count for the next click
// too.
TEST(Road, AClickOnTheAlarmClockOrBesideItTakesHimThereFromHisBed)
{
    for (const Vec3 goal : {Vec3{0.52f, 2.8f, 2.55f}, {0.3f, 2.8f, 2.55f}, {0.7f, 2.8f, 2.6f}}) {
        SCOPED_TRACE(ToText(goal));
        Road road(Hands::Mouse);
        ASSERT_NO_FATAL_FAILURE(road.SkipShopping());
        ASSERT_NO_FATAL_FAILURE(road.Choose("alarm"));
        ASSERT_NO_FATAL_FAILURE(road.Cast());
        road.PutMan({-2.75f, 0.69f, 1.81f}, Vec3::Left);
        road.Seconds(2);
        // Worked out after the two seconds, so that it fits the camera as it stands when he
        // clicks.
        const Vec2 at = Camera::Main()->WorldToScreen(goal).XY();
        // The pointer rests on the spot for some frames before the click on frame 12. Twelve
        // seconds are then left for the way and the chore.
        road.Play(Strings::Format("- {{frame: 1, move: [{0}, {1}]}}\n- {{frame: 12, mouse: 0}}", at.x, at.y));
        road.Seconds(12);
        EXPECT_EQ(road.Mission().Progress(), 1);
    }
}

// The prop appears along with the mission, and that alone mustn't count as progress. Each of 30
// frames is looked at, so a short flicker fails too, with its number.
TEST(Road, NothingIsDoneInTheFirstFramesThoughTheCardBringsItsProp)
{
    Road road;
    ASSERT_NO_FATAL_FAILURE(road.SkipShopping());
    ASSERT_NO_FATAL_FAILURE(road.Choose("alarm"));
    ASSERT_NO_FATAL_FAILURE(road.Cast());
    for (int frame = 0; frame < 30; ++frame, road.Frames())
        ASSERT_EQ(road.Mission().Progress(), 0) << frame;
}

TEST(Road, HisHandTakesWhatTheCardNamesBeforeWhatLiesNearer)
{
    Road road(Hands::Pad);
    ASSERT_NO_FATAL_FAILURE(road.SkipShopping());
    ASSERT_NO_FATAL_FAILURE(road.Choose("alarm"));
    ASSERT_NO_FATAL_FAILURE(road.Cast());
    GameEntity* alarm = road.Mission().Objectives().at(0)->AchieverEntity();
    // He is put down first and given time to settle, because the duck's place is measured from
    // where his hand really is.
    road.PutMan({0, 0.05f, -0.5f}, Vec3::Forward);
    road.Seconds(1.5f);
    Stagehand::Move(alarm, {-0.2f, 0.3f, 1.1f});
    const Vec3 hand = Player::Instance()->Body()->handRightRigidbody->Position();
    // The duck stands 0.45 to the side of the hand, on the floor, as the rival for his grip.
    PropGame::Prop("duck", Vec3{hand.x + 0.45f, 0, hand.z});
    road.Seconds(0.5f);
    // The button is held for 150 frames, 2.5 s, and three seconds are played. He has let go of the
    // button by the time of the check and must still hold the clock.
    road.Play("- {frame: 1, pad: 0, button: RightShoulder, state: down}\n"
              "- {frame: 150, pad: 0, button: RightShoulder, state: up}");
    road.Seconds(3);
    EXPECT_TRUE(Player::Instance()->ObjectsPicker()->HasPicked(alarm));
}

TEST(Road, ClickTapAndKeyShowWhatIsComingUp)
{
    for (const Hands hands : {Hands::Keys, Hands::Pad, Hands::Mouse, Hands::Finger}) {
        SCOPED_TRACE(static_cast<int>(hands));
        Road road(hands, "Aunt");
        ASSERT_NO_FATAL_FAILURE(road.SkipShopping());
        const SceneObject* button = road.Find("Coming up");
        ASSERT_TRUE(button->ActiveInHierarchy());
        // The note counts as shown when it is nearly full size, while the bubble below counts as
        // speaking from a tenth of its size. Between them they leave no room for both.
        const auto isShown = [&] { return road.Find("Note")->transform->LocalScale().x > 0.9f; };
        MissionElement* card = MissionWishList::Instance()->MissionElements().at(0);
        const auto speaks = [&] { return card->object->Child("Bubble")->transform->LocalScale().x > 0.1f; };
        card->SetAsActive();
        road.Seconds(0.5f);
        EXPECT_TRUE(speaks());
        // Opened, closed and opened again. It is left open on purpose, so that going to the next
        // card has something to close.
        for (const bool shown : {true, false, true}) {
            road.Use(button, "C", "North");
            road.Seconds(1.5f);
            EXPECT_EQ(isShown(), shown);
            EXPECT_FALSE(shown && speaks()) << "One lies on the other.";
        }
        MissionWishList::Instance()->MissionElements().at(1)->SetAsActive();
        road.Seconds(0.5f);
        EXPECT_FALSE(isShown()) << "It covers what the next card says.";
    }
}

TEST(Road, CardsComeOneByOneAndTheirBubblesStayOnTheScreen)
{
    Road road(Hands::Pad);
    ASSERT_NO_FATAL_FAILURE(road.PlayCard("alarm"));
    ASSERT_NO_FATAL_FAILURE(road.SkipShopping());
    MissionWishList& hand = *MissionWishList::Instance();
    StoryMissionDesignStorage& deck = *StoryMissionDesignStorage::OfCurrentStory();
    // Fills the deck up to 12 with copies from its own front, so there are enough for a full hand.
    // With 5 designs, i runs from 0 to 6 and the last two are copies of copies. The deck mustn't
    // be empty to begin with.
    for (size_t i = 0; deck.missionDesigns.size() < 12; ++i)
        deck.missionDesigns.push_back(deck.missionDesigns[i]);
    hand.GenerateElements();
    const std::vector<Ref<MissionElement>> cards = hand.MissionElements();
    ASSERT_EQ(cards.size(), 6u);
    const auto placeOf = [](const SceneObject* object) {
        return ScreenRectOf(*object->Get<RectTransform>());
    };
    // Early enough to catch them on their way: the first is already higher than the second, and
    // the sixth is still wholly below the lower edge, where y is 0.
    road.Seconds(0.15f);
    EXPECT_GT(placeOf(cards[0]->button->object).y, placeOf(cards[1]->button->object).y);
    EXPECT_LT(placeOf(cards[5]->button->object).Max().y, 0);

    road.Seconds(1);
    // By now all cards are in place. Each is made active in turn and its bubble given time to
    // open, since those at either end are the likeliest to stick out at the sides.
    for (MissionElement* card : cards) {
        card->SetAsActive();
        road.Seconds(0.6f);
        const Rect bubble = placeOf(card->object->Child("Bubble")->Child(0));
        EXPECT_GT(bubble.width, 300);
        EXPECT_TRUE(bubble.x >= 0 && bubble.Max().x <= Screen::Width()) << ToText(bubble);
    }
}

// Plays the same card at 640 by 360 and at 1920 by 1080. The time it took and the place of his
// head are compared exactly, without tolerance, so anything reckoned in pixels that steers the
// play would show.
TEST(Road, ACardPlaysTheSameInASmallAndALargeWindow)
{
    std::vector<std::pair<float, Vec3>> ends;
    for (const int height : {360, 1080}) {
        StartUp start = StartUp::Headless();
        start.screen->width = height * 16 / 9;
        start.screen->height = height;
        CardPilot he("Morning", start);
        ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn));
        ASSERT_TRUE(he.Plays("alarm"));
        ends.emplace_back(he.Now(), CardPilot::Head());
    }
    EXPECT_EQ(ends[0], ends[1]);
}

TEST(Road, AHintFindsItsCardAndSwitchesKnowWhatIsBeingCast)
{
    Road road(Hands::Pad);
    // Loaded beside the running scene and not in its place, so the hint and the switches meet a
    // list and a preparer that are already at work.
    Scenes::Load(road.Write("extras", R"(
- name: Hint
  id: hint
  components:
  - SimpleTransitionManager: {autoActivate: false}
  - MissionWishListCardHint: {targetMissionDesign: stories/morning/cards/dress, hintTransition: $hint/SimpleTransitionManager}
- name: Of casting
  components:
  - GameMissionPreparerNumberSync: {numberType: CurrentRoomHasCandidates}
  - GameMissionPreparerRoomCandidatesNumberSync
  - GameMissionPreparerInfoNumberSync
)"),
        LoadMode::Additive);
    ASSERT_NO_FATAL_FAILURE(road.PlayCard("alarm"));
    ASSERT_NO_FATAL_FAILURE(road.SkipShopping());
    // In the extras the hint stands at the root, yet it is looked for below the list: it has to
    // have moved there by itself.
    const Ref<TransitionManager> hint = MissionWishList::Instance()->GetBelow<SimpleTransitionManager>();
    ASSERT_TRUE(hint && hint->Name() == "Hint");
    for (MissionElement* card : MissionWishList::Instance()->MissionElements()) {
        card->SetAsActive();
        road.Frames(2);
        EXPECT_EQ(hint->IsStateIn(), card->StoryMissionDesign()->Name() == "dress");
    }

    // Strings the values of the three switches together, so that one comparison covers them all:
    // "110" means that the first two found read 1 and the third 0.
    const auto numbers = [] {
        std::string digits;
        for (const NumberBehaviour* number : Scenes::FindAll<NumberBehaviour>())
            if (number->Name() == "Of casting")
                digits += ToText(number->ValueAsFloat());
        return digits;
    };
    EXPECT_EQ(numbers(), "000");
    // The loop above left the last card active, and Choose goes mostly to the right, so it is led
    // back to the front.
    MissionWishList::Instance()->MissionElements().front()->SetAsActive();
    ASSERT_NO_FATAL_FAILURE(road.Choose("dress"));
    road.Seconds(1);
    EXPECT_EQ(numbers(), "110");
}

TEST(Road, WhoeverWasJustCastHasTheRoleThoughAnotherHadItBefore)
{
    CardPilot pilot("Attic");
    ASSERT_TRUE(pilot.MoveIn(CardPilot::House::LivedIn));
    // In() gives back a question to be asked, hence the second pair of brackets. He shops just if
    // the cards aren't out yet.
    ASSERT_TRUE(CardPilot::In(Phase::MissionSelect)() || pilot.Shop());
    auto* card = PropGame::Load<StoryMissionDesign>("stories/attic/cards/up");
    // Does by hand what choosing a card would do, as this one needn't be among those dealt. The
    // design has to be set before the director goes on to PrepareMission.
    GameMissionController::Instance()->SetupStoryMissionDesign(card);
    MissionWishList::Instance()->OnSelect.Raise();
    GameDirector::Instance()->GotoState(Phase::PrepareMission);
    ASSERT_TRUE(pilot.TapUntil(PadButton::South, CardPilot::In(Phase::DoMission), 40));

    GameEntity* cast = GameMissionPreparer::InScene()->ChosenEntities().front();
    cast->MoveToRoom(RoomStorage::Instance()->Rooms().back()); // Where he is to be brought.
    // Now the apple bears the role's hashtag too, so there are two that could be given the role.
    Pilot::Prop("0_apple")->HashtagContainer()->AddHashtag(PropGame::Load<Hashtag>("hashtags/roles/brave"));
    // One try could be right by luck. If it were drawn by lot between two, twelve right ones in a
    // row would come once in 4096 times.
    for (int tries = 0; tries < 12; ++tries) {
        const Ref<game::Mission> mission = card->CreateMission(nullptr);
        EXPECT_EQ(mission->Objectives()[0]->AchieverEntity(), cast);
        // Taken away at once, so that no mission of an earlier try is about when the next is made.
        DestroyNow(mission->object);
    }
}

TEST(Road, WhateverTheStickerIsStuckOnGetsTheRoleHoweverEarlyHePresses)
{
    CardPilot he("Aunt", MachineFor(Hands::Finger));
    ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn));
    ASSERT_TRUE(CardPilot::In(Phase::MissionSelect)() || he.Shop());
    RoomStorage& house = *RoomStorage::Instance();
    // Sends the room's placeable props to the last room, so that few are left here to stick the
    // hashtag on.
    for (GameEntity* prop : house.CurrentRoom()->GetAllBelow<GameEntity>())
        if (prop->IsPlaceable())
            prop->MoveToRoom(house.Rooms().back());
    GameMissionController::Instance()->SetupStoryMissionDesign(
        PropGame::Load<StoryMissionDesign>("stories/attic/cards/up"));
    MissionWishList::Instance()->OnSelect.Raise();
    GameDirector::Instance()->GotoState(Phase::PrepareMission);

    const PropPlacer& placer = *PropPlacer::Instance();
    const auto isAsked = [&] { return placer.IsConfirming(); };
    // Taps until he is asked and the question has stayed for 0.3 s. If it goes away within that
    // time, the tapping goes on.
    for (int presses = 0; !isAsked() || he.Until(std::not_fn(isAsked), 0.3f); ++presses) {
        ASSERT_LT(presses, 100);
        // The button isn't there at every moment; a round without it just waits, but still counts
        // towards the hundred.
        if (const SceneObject* button = Visitor::Widget("Place")) {
            const Vec2 at = Visitor::Middle(*button);
            he.Play(Strings::Format("- {{frame: 1, touch: 0, phase: Began, pos: [{0}, {1}]}}\n- {{frame: 2, "
                                    "touch: 0, phase: Ended}}",
                at.x, at.y));
        }
        // About four frames, so that taps fall into the moments when the game is still busy with
        // the one before.
        he.Wait(0.07f);
    }
    // What the role believes and what the sticker really sits on are two separate notes, and they
    // have to name the same entity.
    const auto role = GameMissionPreparer::InScene()->PreparingInfo();
    const auto sticker = placer.LastPlacedEntity()->Get<DecoToolAddHashtag>();
    EXPECT_EQ(role->ChosenEntity, sticker->ToolTargetEntity());
}

// Changes the room through the house, without walking him to a door. The short wait lets the
// change begin; otherwise the question whether it is over could be answered too soon. After 10 s
// it goes on regardless, so callers check the room themselves where it matters.
static void GoToRoom(CardPilot& he, int room)
{
    RoomStorage& house = *RoomStorage::Instance();
    house.StartRoom(room);
    he.Wait(0.1f);
    he.Until([&] { return !house.IsChangingRoom(); }, 10);
}

TEST(Road, WhoeverComesBackToARoomIsntFlungOutAgainByOnePressTooMany)
{
    CardPilot he("Aunt");
    ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn));
    ASSERT_TRUE(he.Choose("low"));
    RoomStorage& house = *RoomStorage::Instance();
    GoToRoom(he, CardPilot::Kitchen);
    const Vec3 atDoor{-2.6f, 0.01f, 0};
    // Put right at the door and facing it, so that a push to the left takes him through to the
    // lounge.
    Player::Instance()->Walker()->Crawler()->TeleportTo(atDoor, Quat::Look(Vec3::Left), true);
    he.Push({-1, 0});
    ASSERT_TRUE(he.Until([&] { return house.CurrentRoomIndex() == CardPilot::Lounge; }, 10));
    // Lets go of the stick, or he would walk on in the next room and spoil what follows.
    he.Push({});
    he.Until([&] { return !house.IsChangingRoom(); }, 10);
    GoToRoom(he, CardPilot::Kitchen);
    // The one press too many. Three seconds are enough for a change of room to show, and he must
    // still be in the kitchen.
    he.Tap(PadButton::South);
    he.Wait(3);
    EXPECT_EQ(house.CurrentRoomIndex(), CardPilot::Kitchen);
}

TEST(Road, BackInARoomOnWhoseWallHeWasHeLiesOnItsFloorInThePicture)
{
    CardPilot he("Aunt");
    ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn));
    ASSERT_TRUE(he.Choose("low"));
    RoomStorage& house = *RoomStorage::Instance();
    for (const int room : {CardPilot::Bedroom, CardPilot::Lounge, CardPilot::Kitchen, CardPilot::Attic}) {
        SCOPED_TRACE(room);
        if (house.CurrentRoomIndex() != room)
            GoToRoom(he, room);
        he.Wait(1);
        // Sets him against the back wall, with his head upwards and his up direction pointing out
        // of the wall into the room.
        he.PutMan({0.3f, 2, 2.95f}, Vec3::Up, Vec3::Back);
        he.Wait(1);
        // Makes sure that he really clings to the wall, where the normal is nearly level. Without
        // this the check after his return would prove nothing.
        EXPECT_LT(he.Ground().GroundNormal().y, 0.3f);
        // Any other room will do. The remainder leads from the last of the four back to the first:
        // (3 + 1) % 4 is 0.
        GoToRoom(he, (room + 1) % 4);
        he.Wait(1);
        GoToRoom(he, room);
        he.Wait(1);
        // A normal with y above 0.7 leans less than about 46 degrees from upright, so it is a
        // floor and no wall.
        EXPECT_GT(he.Ground().GroundNormal().y, 0.7f);
        // The viewport runs from 0 to 1, so his head has to be within the middle 80 percent of the
        // picture each way, from 0.1 to 0.9.
        const Vec3 seen = Camera::Main()->WorldToViewport(he.Head());
        EXPECT_TRUE(Rect(0.1f, 0.1f, 0.8f, 0.8f).Contains(seen.XY())) << seen.x << " " << seen.y;
    }
}
