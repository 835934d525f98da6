// The toys that are built into the rooms, played with by pad.
#include "engine/audio/Audio.h"
#include "engine/audio/AudioClip.h"
#include "engine/core/Census.h"
#include "engine/core/SceneData.h"
#include "engine/core/Send.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Peepholes.h"
#include "engine/rendering/TextMesh.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/languages/Localization.h"
#include "framework/saves/SaveFile.h"
#include "framework/wiring/TransitionManager.h"
#include "game/bosses/stage/GroupedButtonObject.h"
#include "game/camera/sight/Scenery.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/life/Life.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/PlayerEntities.h"
#include "game/player/vitals/PlayerScore.h"
#include "game/props/Collectable.h"
#include "game/props/puzzles/PuzzleLock.h"
#include "tests/pilots/StoryPilot.h"

using namespace game;

namespace {

/// The whole house without a story. Nothing in it may log a warning.
class Toys : public Pilot
{
public:
    explicit Toys(const std::string& room) : Pilot("toys", Seeded())
    {
        // The room is entered only if the game hasn't begun there, so a test in the first room
        // sees it at its first visit.
        Wait(1.5f);
        if (!IsIn(room))
            Enter(room);
    }
    ~Toys()
    {
        // Runs as each test ends, also when an ASSERT has cut it short, and covers all that was
        // logged while the pilot lived.
        for (LogKind kind : {LogKind::Warning, LogKind::Error, LogKind::Exception})
            EXPECT_EQ(log.Count(kind), 0);
    }

    // False while the rooms are changing, so waiting for it also waits for the change to be over.
    static bool IsIn(std::string_view room)
    {
        return !RoomStorage::Instance()->IsChangingRoom() &&
            RoomStorage::CurrentRoomInScene()->Name() == room;
    }
    void Enter(const std::string& room)
    {
        // A failed ASSERT leaves only this method: the test that called it goes on in whichever
        // room he is.
        RoomStorage::Instance()->StartRoom(room);
        ASSERT_TRUE(Until([&] { return IsIn(room); }, 5));
    }
    // Shows what a toy remembers when it is left in the middle of something. The other room is the
    // Lounge, or the Kitchen if he is in the Lounge. The name is kept as a copy, because the
    // current room is another one by the time it is needed.
    void LeaveAndComeBack()
    {
        const std::string room = RoomStorage::CurrentRoomInScene()->Name();
        Enter(room == "Lounge" ? "Kitchen" : "Lounge");
        Enter(room);
    }

    static Vec3 PlaceOf(std::string_view name) { return Find(name)->transform->Position(); }
    // Follows a thing that moves. Once it is gone its place is his own head, so he has nowhere
    // left to go. The overloads of the base have to be named again below, since this one would
    // hide them.
    static Place At(Ref<SceneObject> thing)
    {
        return [thing] { return thing ? thing->transform->Position() : Head(); };
    }
    using Pilot::At;
    // Things in the current room whose name begins so and doesn't go on with a letter: "Star"
    // finds "Star" and "Star 2" but not "Starling". The list holds references that can go empty,
    // as things may vanish while a test walks through it.
    static std::vector<Ref<SceneObject>> All(std::string_view name)
    {
        std::vector<Ref<SceneObject>> all;
        for (const Transform* thing : RoomStorage::CurrentRoomInScene()->GetAllBelow<Transform>())
            if (thing->Name().starts_with(name) && !std::isalpha(thing->Name()[name.size()]))
                all.push_back(thing->object);
        return all;
    }
    /// Those that he has, and those that lie about in this room.
    static int Stars()
    {
        // Picking up a star moves it from one part of the sum to the other, so the total changes
        // only when a toy pays.
        int stars = Man().Score()->Happy();
        for (const Collectable* star : RoomStorage::CurrentRoomInScene()->GetAllBelow<Collectable>())
            stars += !IsTaken(*star);
        return stars;
    }
    static Condition HasStars(int count)
    {
        return [count] { return Stars() >= count; };
    }
    // Counts over the whole history, so a test that waits for a new sound has to compare with the
    // count from before.
    static int Heard(std::string_view sound)
    {
        return std::ranges::count_if(Audio::History(),
            [&](const Audio::Play& play) { return play.clip && play.clip->Name() == sound; });
    }

    // The half second lets him settle before the test goes on.
    void Put(Vec3 place, Vec3 ahead)
    {
        PutMan(place, ahead);
        Wait(0.5f);
    }
    // Held for 0.7 seconds and then released, with a second for what comes of it.
    void Charge(PadButton button)
    {
        Hold(button);
        Wait(0.7f);
        Hold(button, false);
        Wait(1);
    }
    /// By way of the sink, and then to and fro.
    bool LieOnTheHob(const Condition& isDone)
    {
        // How these two climbs end is not looked at: whether he got there shows in isDone. The
        // second is over when his head is above 1.05 and beyond 2.1, that is, over the worktop.
        CrawlTo(At(Vec3{0.2f, 0.3f, 1.2f}), 0.5f, 20);
        Crawl(
            At(Vec3{0, 1.2f, 2.3f}), [] { return Head().y > 1.05f && Head().z > 2.1f; }, 15);
        // Even laps go to x = -2 and odd ones to -0.3, so he sweeps across the knobs up to six
        // times. If it is done already he doesn't move.
        for (int lap = 0; lap < 6 && !isDone(); ++lap)
            Crawl(At(Vec3{lap % 2 ? -0.3f : -2, 1.2f, 2.25f}), isDone, 4);
        return isDone();
    }
    void GatherStars()
    {
        // The list is made anew in each round, so a star that he didn't reach in 12 seconds, or
        // that has come since, gets another try.
        for (int round = 0; round < 3; ++round)
            for (const Ref<SceneObject>& star : All("Star"))
                Crawl(
                    At(star), [&] { return !star; }, 12);
    }

private:
    // A star on its way out has been credited to him already and would be counted twice by Stars.
    static bool IsTaken(const Collectable& star)
    {
        return !star.GetBelow<TransitionManager>() ||
            star.GetBelow<TransitionManager>()->State() == TransitionManager::StateTypes::TransitionOut;
    }

    // A member is built after the base and before the constructor's body, so the first entering of
    // the room is recorded too.
    LogRecorder log{LogRecorder::Loud};
};

// In the ceiling of the bedroom. From the attic the same hole is in the floor, at a height of 0.
constexpr Vec3 hatchPlace{2.2f, 4, 1};

/// In the bedroom of the attic's furnished house, during its first card.
class Lodger : public StoryPilot
{
public:
    explicit Lodger(StartUp start = Seeded()) : StoryPilot("Attic", std::move(start)) {}

    void PointAt(Vec3 point)
    {
        // The pointer is moved by a line of script, whose outer braces are doubled because single
        // ones mark the places of the numbers. The short wait lets the move arrive before a press.
        const Vec3 at = Camera::Main()->WorldToScreen(point);
        Play(Strings::Format("- {{frame: 1, move: [{0}, {1}]}}", at.x, at.y));
        Wait(0.05f);
    }
    void Press(bool isDown)
    {
        Devices::Add({.kind = isDown ? DeviceEvent::Press : DeviceEvent::Release, .code = KeyCode::Mouse0});
        Wait(0.1f);
    }
    bool Arrive()
    {
        Wait(2.5f);
        // Taps his way through the story until the card begins, and gives up after 120 seconds.
        if (!TapUntil(PadButton::South, In(Phase::DoMission), 120))
            return false;
        Wait(2);
        if (!Toys::IsIn("Bedroom"))
            RoomStorage::Instance()->StartRoom("Bedroom");
        Wait(2);
        return true;
    }
    bool GoUp()
    {
        const auto isUp = [] { return Toys::IsIn("Attic"); };
        // Up to three tries, as he may drop the key or fall on the way. The key is gone once it
        // has opened the hatch, and then there is nothing to grab.
        for (int tries = 0; tries < 3 && !isUp(); ++tries) {
            if (GameEntity* key = Prop("fitting_key"); key && !Grab(key, 60))
                return false;
            // First up the wall, then onto the ceiling with a target one above the hatch until he
            // is away from the wall, and only then to the hatch itself.
            CrawlTo(At(Vec3{1.2f, 3.2f, 2.8f}), 0.7f, 40);
            Crawl(
                At(hatchPlace + Vec3::Up), [] { return Head().z < 2.3f; }, 20);
            Crawl(At(hatchPlace), isUp, 30);
        }
        return isUp();
    }
};

/// Has his thumbs on the screen of a phone, once he is in the room.
class Thumbs : public Lodger
{
public:
    Thumbs() : Lodger(Phone()) {}

    // Plays the stick with finger 0. On a screen of 1000 by 500 the thumb rests at (200, 200), and
    // a full push up takes it to (200, 275).
    void Push(Vec2 to) override
    {
        const Vec2 rest(Screen::Width() * 0.2f, Screen::Height() * 0.4f);
        // The exchange hands back the old state and stores the new one, so this is true only when
        // the stick leaves its rest. The step gives the touch a frame of its own at the resting
        // point, from which the move is then measured.
        if (!std::exchange(isSteering, to != Vec2::Zero) && isSteering) {
            Touch(DeviceEvent::TouchBegin, 0, rest);
            Step();
        }
        Touch(isSteering ? DeviceEvent::TouchMove : DeviceEvent::TouchEnd, 0,
            rest + to * (Screen::Height() * 0.15f));
    }
    void Hold(PadButton button, bool isDown) override
    {
        // South still goes to the pad, as the tapping through the story needs it before there are
        // touch controls. Each other button presses the one named "Grab" with finger 1, so he can
        // steer with finger 0 meanwhile.
        if (button == PadButton::South)
            return Lodger::Hold(button, isDown);
        Find("Touch controls")->EachBelow<RectTransform>([&](RectTransform& rect) {
            if (rect.Name() == "Grab")
                Touch(
                    isDown ? DeviceEvent::TouchBegin : DeviceEvent::TouchEnd, 1, ScreenRectOf(rect).Center());
        });
    }

private:
    // Static, because it is called for the base's argument, when this object isn't built yet.
    static StartUp Phone()
    {
        StartUp start = Seeded();
        start.device->kind = DeviceKind::Handheld;
        start.device->platform = Platform::Android;
        return start;
    }
    static void Touch(DeviceEvent::Kind kind, int finger, Vec2 place)
    {
        Devices::Add({.kind = kind, .device = finger, .place = place});
    }

    // Whether finger 0 is down.
    bool isSteering = false;
};

}

TEST(Fittings, TheKeyOpensTheWayToTheAttic)
{
    Toys game("Bedroom");
    game.PutMan({0.5f, 3.95f, 1}, Vec3::Right, Vec3::Down);
    // Without the key he gets to the hatch along the ceiling and must still be in the bedroom a
    // second later.
    EXPECT_TRUE(game.CrawlTo(game.At(hatchPlace), 0.6f, 10));
    game.Wait(1);
    ASSERT_TRUE(game.IsIn("Bedroom"));

    game.Put({-1, 0.05f, 0}, Vec3::Left);
    const Ref<GameEntity> key = game.Prop("fitting_key");
    ASSERT_TRUE(game.Grab(key, 20));
    ASSERT_TRUE(game.CrawlTo(game.At(Vec3{1.2f, 3.2f, 2.8f}), 0.7f, 30));
    ASSERT_TRUE(game.Crawl(
        game.At(hatchPlace + Vec3::Up), [] { return Toys::Head().z < 2.3f; }, 20));
    ASSERT_TRUE(game.Crawl(
        game.At(hatchPlace), [] { return Toys::IsIn("Attic"); }, 30));
    // The key is used up by the opening.
    EXPECT_FALSE(key);
    ASSERT_TRUE(game.Crawl(
        game.At(Vec3{2.2f, 0, 1}), [] { return Toys::IsIn("Bedroom"); }, 30));
    // Having come down through the hatch he must not be taken up again by it.
    game.Wait(2);
    EXPECT_TRUE(game.IsIn("Bedroom"));
}

TEST(Fittings, TheHatchAndTheLeverWorkDuringACardInAFurnishedHouse)
{
    Lodger he;
    ASSERT_TRUE(he.Arrive());
    ASSERT_TRUE(he.GoUp());
    // Gravity is negative, so greater means weaker: with -10 as usual, a fifth of it is -2, which
    // is above the limit of -5.
    const float usual = Physics::Gravity().y;
    EXPECT_TRUE(he.Crawl(
        he.At(Toys::PlaceOf("Lever")), [&] { return Physics::Gravity().y > usual / 2; }, 30));
}

TEST(Fittings, TheHatchStaysOpenInTheStoryThatIsContinued)
{
    Lodger he;
    ASSERT_TRUE(he.Arrive());
    ASSERT_TRUE(he.GoUp());
    // Leaves the card by way of the menu. The taps have to come in this order.
    for (const PadButton button : {PadButton::Back, PadButton::Right, PadButton::South})
        he.Tap(button);
    ASSERT_TRUE(he.TapUntil(PadButton::South, he.In(Lodger::Phase::Deco), 60));
    he.Wait(2);
    SaveFileStorage::Active().Load();
    Scenes::Load("Attic");
    he.Wait(3);
    // All looks only into the current room, so the bedroom has to be entered before the hole can
    // be counted.
    RoomStorage::Instance()->StartRoom("Bedroom");
    he.Wait(2);
    EXPECT_FALSE(he.Prop("fitting_key"));
    EXPECT_EQ(Toys::All("Hole").size(), 1u);
}

TEST(Fittings, WhatHeHasOpenedStaysOpenThoughHeLeavesHisCardButNotInANewStory)
{
    Lodger he;
    ASSERT_TRUE(he.Arrive());
    // Walks through the three rooms and strings together the signs of what is open, from an empty
    // text to "HolePeaStar". It ends in the Lounge, and the search for the "Secret" below relies
    // on that.
    const auto open = [&he] {
        std::string signs;
        for (const auto& [room, sign] :
            {std::pair{"Bedroom", "Hole"}, {"Kitchen", "Pea"}, {"Lounge", "Star"}}) {
            RoomStorage::Instance()->StartRoom(room);
            he.Wait(2);
            signs += Toys::All(sign).empty() ? "" : sign;
        }
        return signs;
    };
    // Takes up the game from what is saved, as after a fresh start.
    const auto comeBack = [&he] {
        SaveFileStorage::Active().Reload();
        Scenes::Load("Attic");
        he.Wait(3);
    };
    ASSERT_EQ(open(), "");
    // Each of the three is opened directly and not by play: the secret by a message, the hatch by
    // its lock and the larder by ten stars.
    Send(Toys::All("Secret").front(), "Reveal");
    he.Find("Lock")->Get<PuzzleLock>()->IsUnlocked(true);
    he.Man().Score()->Happy(10);
    ASSERT_EQ(open(), "HolePeaStar");
    comeBack();
    EXPECT_EQ(open(), "HolePeaStar");
    // He has his ten stars when the story is deleted, and still nothing may be open afterwards.
    // The save has to follow the deletion, or coming back would read the old story again.
    he.Man().Score()->Happy(10);
    TempGameData::CurrentStory()->DeleteSaveData();
    SaveFileStorage::Active().Save();
    comeBack();
    EXPECT_EQ(open(), "");
}

TEST(Fittings, TheKeyIsTakenUpByFingers)
{
    Thumbs he;
    ASSERT_TRUE(he.Arrive());
    he.Push({0, 1}); // The controls come with the first touch.
    he.Push({});
    he.Wait(0.5f);
    EXPECT_TRUE(he.GoUp()) << ToText(he.Head());
}

TEST(Fittings, TheLockedHatchAsksForItsKeyWhichAClickTakes)
{
    Lodger he;
    ASSERT_TRUE(he.Arrive());
    const auto click = [&](Vec3 place) {
        he.PointAt(place);
        he.Press(true);
        he.Press(false);
    };
    // Ends when he is near the place or has gone through the hatch, whichever comes first, and at
    // the latest after 8 seconds.
    const auto goTo = [&](Vec3 place) {
        click(place);
        he.Until([&] { return Toys::IsIn("Attic") || Distance(he.Head(), place) < 0.5f; }, 8);
        he.Wait(1);
    };
    const SceneObject* locked = he.Find("Locked");
    const auto asks = [&] { return locked->GetBelow<TransitionManager>()->IsStateIn(); };
    EXPECT_FALSE(asks());
    // On the ceiling, 0.8 from the hatch and without the key, he is told what is needed. Back on
    // the floor the words must go.
    he.PutMan({1.4f, 3.95f, 1}, Vec3::Right, Vec3::Down);
    he.Wait(1.5f);
    EXPECT_TRUE(asks());

    he.PutMan({0.5f, 0.06f, 1}, Vec3::Left);
    he.Wait(1.5f);
    EXPECT_FALSE(asks());
    const Ref<GameEntity> key = he.Prop("fitting_key");
    // The first call gives a function and the second asks it where the key is now.
    click(he.At(key)());
    ASSERT_TRUE(he.Until([&] { return he.Holds(key); }, 12));
    // Clicks lead him over the floor, up the wall and along the ceiling. The inner check stops the
    // clicking as soon as he is in the attic, where the same places would lie elsewhere.
    for (int tries = 0; tries < 4 && !Toys::IsIn("Attic"); ++tries)
        for (const Vec3 place : {Vec3{1.3f, 0, 1.5f}, {1.3f, 2.2f, 3}, {2.2f, 3.8f, 3}, hatchPlace})
            if (!Toys::IsIn("Attic"))
                goTo(place);
    EXPECT_TRUE(Toys::IsIn("Attic"));
    EXPECT_FALSE(locked->Active());
}

TEST(Fittings, AClickOnTheJambOfADoorwayLeadsThroughIt)
{
    Lodger he;
    ASSERT_TRUE(he.Arrive());
    // On the side of the opening and not in it: the click has to be understood as meant for the
    // doorway.
    he.PointAt({4.01f, 1.6f, 0.9f});
    he.Press(true);
    he.Press(false);
    EXPECT_TRUE(he.Until([] { return Toys::IsIn("Lounge"); }, 20));
}

TEST(Fittings, TheKeyIsNotLostInTheDoorway)
{
    Toys game("Bedroom");
    const Ref<GameEntity> key = game.Prop("fitting_key");
    ASSERT_TRUE(game.Grab(key, 60));
    // The doorway is crossed with the key, and then back again: each target lies beyond the
    // opening, so he goes right through.
    ASSERT_TRUE(game.Crawl(
        game.At(Vec3{5, 0.3f, 0}), [] { return Toys::IsIn("Lounge"); }, 40));
    ASSERT_TRUE(game.Crawl(
        game.At(Vec3{-5, 0.3f, 0}), [] { return Toys::IsIn("Bedroom"); }, 40));
    // The key must still be there and within reach, and it must still be in his hand after a walk.
    EXPECT_TRUE(game.Grab(key, 60));
    EXPECT_TRUE(game.CrawlTo(game.At(Vec3{1, 0.3f, 0}), 0.6f, 20) && game.Holds(key));
}

TEST(Fittings, TheHatchIsAlwaysOpenFromAbove)
{
    Toys game("Attic");
    // Goes down without having had the key. After that the way up from the ceiling is free too,
    // where in a game begun in the bedroom the key is needed.
    ASSERT_TRUE(game.Crawl(
        game.At(Vec3{2.2f, 0, 1}), [] { return Toys::IsIn("Bedroom"); }, 30));
    game.PutMan({0.5f, 3.95f, 1}, Vec3::Right, Vec3::Down);
    EXPECT_TRUE(game.Crawl(
        game.At(Vec3{2.2f, 4, 1}), [] { return Toys::IsIn("Attic"); }, 15));
}

TEST(Fittings, APillowTossesHimALittleAlsoAfterHeLeftItSpringingBack)
{
    Toys game("Bedroom");
    for (int visit = 0; visit < 2; ++visit) {
        // Fetched again at each visit, as the room has been left in between.
        const Ref<SceneObject> stuffing = game.All("Stuffing")[1];
        game.Wait(2);
        game.Put({-0.6f, 0.05f, -1.2f}, Vec3::Back);
        ASSERT_TRUE(game.Crawl(
            game.At(stuffing), [&] { return stuffing->transform->LocalScale().y < 0.5f; }, 10));
        float highest = 0;
        const Vec3 place = game.Head();
        // The condition also records the greatest height on the way, so the wait is meant to run
        // out its 3 seconds. He has to rise above 1.2, but not above 2.
        const auto isTooHigh = [&] { return (highest = std::max(highest, game.Head().y)) > 2; };
        EXPECT_FALSE(game.Until(isTooHigh, 3)) << "it looks like a fault";
        EXPECT_GT(highest, 1.2f);
        EXPECT_LT(Distance(game.Head(), place), 2);
        game.LeaveAndComeBack();
    }
}

TEST(Fittings, APillowGivesWayToTheBlowOfAManWhoRolls)
{
    Toys game("Bedroom");
    const Ref<SceneObject> stuffing = game.All("Stuffing")[1];
    for (const float roll : {0.5f, -1.0f}) {
        // The roll is set only for the moment of the blow. At 0.5 the pillow must stay as it is
        // for the whole 0.8 seconds; at -1 it must be pressed below half its height in that time.
        game.Man().Walker()->SidewardStrength(roll);
        stuffing->Get<Life>()->ApplyDamage(5, {}, nullptr, game.Man().object);
        game.Man().Walker()->SidewardStrength(0);
        EXPECT_EQ(game.Until([&] { return stuffing->transform->LocalScale().y < 0.5f; }, 0.8f), roll < 0);
    }
}

TEST(Fittings, FiveQuickSneezesBurstAPillow)
{
    Toys game("Bedroom");
    game.Put({-0.6f, 0.05f, -1.5f}, Vec3::Back);
    // The count is taken before each sneeze, so it also shows that four are not enough.
    for (int i = 0; i < 5; ++i) {
        EXPECT_EQ(game.All("Stuffing").size(), 2u);
        game.Charge(PadButton::West);
    }
    EXPECT_EQ(game.All("Stuffing").size(), 1u);
    EXPECT_EQ(game.Stars(), 3);
}

TEST(Fittings, TheMirrorAndTheBuntingHaveTheirSay)
{
    Toys game("Bedroom");
    // Strings together what stands on a toy, be it lettering in the room or a bubble on the
    // screen.
    const auto written = [](std::string_view name) {
        std::string text;
        for (const TextMesh* mesh : Toys::Find(name)->GetAllBelow<TextMesh>())
            text += mesh->Text();
        for (const UiText* bubble : Toys::Find(name)->GetAllBelow<UiText>())
            text += bubble->Text();
        return text;
    };
    EXPECT_EQ(written("Bunting"), "HOME·");
    EXPECT_EQ(written("Mirror"), "");
    // The language is changed before he comes near, so the mirror has to choose its words when it
    // speaks and not when the room is made.
    Localization::CurrentLanguage(LocalizationLanguageTypes::German);
    game.Put({-2, 0.05f, -0.7f}, Vec3::Left);
    EXPECT_TRUE(game.Crawl(
        game.At(game.PlaceOf("Mirror") + Vec3::Down), [&] { return written("Mirror") != ""; }, 10));
    game.Wait(1.5f);
    EXPECT_EQ(written("Mirror"), "Oje.");
    Localization::CurrentLanguage(LocalizationLanguageTypes::English);
    game.LeaveAndComeBack();
    game.Wait(1.5f);
    EXPECT_EQ(written("Mirror"), "Oh dear.");
    const Rect words = ScreenRectOf(*Toys::Find("Mirror")->GetBelow<UiText>()->Get<RectTransform>());
    // Empty if the glass isn't on the screen, and then there would be nothing to compare. At most
    // a tenth of the words may lie over the glass, or they would hide his reflection.
    const std::optional<Rect> glass = ScreenRects::Of(Toys::Find("Glass")->Get<MeshRenderer>()->Bounds());
    ASSERT_TRUE(glass);
    EXPECT_LT(ScreenRects::SharedArea(*glass, words), 0.1f * ScreenRects::Area(words));
    EXPECT_EQ(written("Bunting"), "SWEET");
    // He leaves once in the middle of the writing and once when it is complete. Either way the
    // words must have gone within 8 seconds of his return.
    for (float watched : {0.5f, 3.0f}) { // While it writes, and after.
        game.LeaveAndComeBack();
        game.Wait(watched);
        game.LeaveAndComeBack();
        EXPECT_TRUE(game.Until([&] { return written("Mirror") == ""; }, 8))
            << "left after " << watched << " s";
    }
}

TEST(Fittings, TheShyLampLeansAwayAndReelsAfterThreeBumps)
{
    Toys game("Lounge");
    const Vec3 foot = game.PlaceOf("Shy lamp");
    // How far the shade is off to the side of the foot, with the height taken out. He stands on
    // the positive side of x, so leaning away gives a negative x.
    const auto lean = [&] { return ProjectOnPlane(Toys::PlaceOf("Shade") - foot, Vec3::Up); };
    game.Put(foot + Vec3{1.2f, 0.05f, 0}, Vec3::Left);
    game.Wait(2);
    EXPECT_LT(lean().x, -0.4f);
    game.LeaveAndComeBack();
    game.CrawlTo(game.At(Vec3{1, 0.2f, -1}), 0.6f, 20);
    game.Wait(3);
    EXPECT_LT(lean().Length(), 0.1f);
    int bumps = 0;
    // Each round backs off to one side before the next bump, and a bump is known by a click more
    // than before. The loop ends with the payment.
    for (; bumps < 5 && game.Stars() == 0; ++bumps) {
        game.CrawlTo(game.At(foot + Vec3{2, 0.2f, -0.6f}), 0.4f, 20);
        const int clicks = game.Heard("click");
        EXPECT_TRUE(game.Crawl(
            game.At(foot), [&] { return Toys::Heard("click") > clicks; }, 20));
        game.Wait(0.3f);
    }
    EXPECT_GE(bumps, 2); // Backing off, he may brush it once more.
    EXPECT_EQ(game.Stars(), 3);

    game.LeaveAndComeBack();
    game.CrawlTo(game.At(Vec3{1, 0.2f, -1}), 0.6f, 20);
    game.Wait(5);
    EXPECT_LT(Angle(game.Find("Shade")->transform->Up(), Vec3::Up), 5) << "it reels for ever";
}

TEST(Fittings, TheWallpaperPeelsOnWhenHeComesBack)
{
    Toys game("Lounge");
    ASSERT_TRUE(game.Crawl(game.At(Vec3{-1.2f, 2, 3}), game.HasStars(1), 30));
    // He leaves as soon as the first star shows, so the other four have to come by themselves
    // after his return.
    game.LeaveAndComeBack();
    EXPECT_TRUE(game.Until(game.HasStars(5), 3));
    game.GatherStars();
    // Exactly five: having left in between must not make the wallpaper pay twice.
    EXPECT_EQ(game.Man().Score()->Happy(), 5);
}

TEST(Fittings, TheCuckooComesOutAndWatchesHim)
{
    Toys game("Lounge");
    for (int visit = 0; visit < 2; ++visit) {
        // The neck exists only while the bird is out, and it may take up to 40 seconds to come.
        ASSERT_TRUE(game.Until([] { return !Toys::All("Neck").empty(); }, 40));
        game.Wait(1.5f);
        EXPECT_LT(Angle(game.Find("Neck")->transform->Forward(), game.Head() - game.PlaceOf("Neck")), 15);
        game.LeaveAndComeBack();
        // It was out when he left, and has to withdraw after his return so that it can come again.
        EXPECT_TRUE(game.Until([] { return Toys::All("Neck").empty(); }, 5.5f));
    }
}

TEST(Fittings, EachScreenOfThePhonePaysFiveStars)
{
    Toys game("Lounge");
    int stars = 0;
    // The screens follow one another, and each is left and entered again before it is played, so
    // the place in the row must be kept. The stars add up to 5, 10, 15 and 20.
    for (const char* screen : {"Numbers", "Messages", "Photographs", "Breeding numbers"}) {
        ASSERT_TRUE(game.Find(screen)->Active()) << screen;
        game.Wait(2);
        game.LeaveAndComeBack();
        game.Put({3.1f, 0.05f, 1.8f}, Vec3::Forward);
        // The four corners in turn: (2.85, 0.7), (2.85, 1.8), (3.35, 1.8) and (3.35, 0.7), until
        // the screen is switched off or two minutes are over.
        const float start = game.Now();
        // Round and round the screen.
        for (int i = 0; game.Find(screen)->Active() && game.Now() < start + 120; ++i)
            game.CrawlTo(
                game.At(Vec3{i % 4 < 2 ? 2.85f : 3.35f, (i + 1) % 4 < 2 ? 0.7f : 1.8f, 2.55f}), 0.3f, 4);
        EXPECT_EQ(game.Stars(), stars += 5) << screen;
    }
}

TEST(Fittings, CrustsMakeASandwichWhichThePedalBinEats)
{
    Toys game("Kitchen");
    ASSERT_TRUE(game.Crawl(
        game.At(game.Find("Bread bin")), [] { return !Toys::All("Crust").empty(); }, 20));
    game.Wait(2);
    ASSERT_EQ(game.All("Crust").size(), 5u);
    const auto hasMerged = [] { return !Toys::All("Sandwich").empty(); };
    // As long as nothing has merged the five crusts are all there, one for each try. He carries
    // one about and then pushes against the others until two meet.
    for (int tries = 0; tries < 5 && !hasMerged(); ++tries) {
        game.CrawlTo(game.At(game.All("Crust")[tries]), 0.7f, 10);
        game.Hold(PadButton::RightShoulder);
        game.Until(hasMerged, 2);
        game.Hold(PadButton::RightShoulder, false);
        for (const Ref<SceneObject>& crust : game.All("Crust"))
            game.Crawl(game.At(crust), hasMerged, 4);
    }
    ASSERT_TRUE(hasMerged());
    // A sandwich is made of two crusts, so three crusts and one sandwich make five, and so do one
    // crust and two sandwiches.
    const auto isAllThere = [&] { return game.All("Crust").size() + 2 * game.All("Sandwich").size() == 5; };
    EXPECT_TRUE(game.Until(isAllThere, 2)) << "two may still be at it";

    const Ref<GameEntity> sandwich = game.Prop("fitting_sandwich");
    ASSERT_TRUE(game.Grab(sandwich, 90));
    const int stars = game.Stars();
    // Over when the bin has taken the sandwich from his hand. He leaves at once, so the meal and
    // its two stars must come even though he is away for a while.
    ASSERT_TRUE(game.Crawl(
        game.At(game.Find("Pedal bin")), [&] { return !sandwich || !game.Holds(sandwich); }, 30));
    game.LeaveAndComeBack();
    EXPECT_FALSE(sandwich);
    EXPECT_GT(game.Heard("burp"), 0);
    EXPECT_GE(game.Stars(), stars + 2);
}

TEST(Fittings, TheKettleSingsWhenHeLiesOnAllKnobsAtOnce)
{
    Toys game("Kitchen");
    const auto pressed = [] { return Toys::Find("Knob")->Get<GroupedButtonObject>()->PressProgress(); };
    ASSERT_TRUE(game.LieOnTheHob([&] { return pressed() > 0; }));
    // He leaves with a knob pressed. After his return none may be stuck: the progress is back at
    // nothing and each cap has its full height.
    game.LeaveAndComeBack();
    game.CrawlTo(game.At(Vec3{0.5f, 0.3f, 0}), 0.6f, 30);
    game.Wait(1);
    EXPECT_EQ(pressed(), 0);
    for (const SceneObject* knob : game.All("Knob"))
        EXPECT_EQ(knob->Child(0)->transform->LocalScale().y, 1);
    // The second attempt is made only if the first one failed.
    ASSERT_TRUE(game.LieOnTheHob(game.HasStars(5)) || game.LieOnTheHob(game.HasStars(5)));
    EXPECT_GT(game.Heard("whistle"), 0);
}

TEST(Fittings, TheFlourPuffsAndTheLarderOpensAtTenStars)
{
    Toys game("Kitchen");
    const ParticleSystem& flour = *game.Find("Flour sack")->GetBelow<ParticleSystem>();
    game.Wait(2);
    EXPECT_TRUE(game.Crawl(
        game.At(game.Find("Flour sack")), [&] { return !flour.Particles().empty(); }, 15));
    // Nine stars must not open it. At ten he leaves after 0.2 seconds, with the flap hardly
    // moving, and must find it fully open when he returns.
    game.Man().Score()->Happy(9);
    game.Wait(0.2f);
    EXPECT_TRUE(game.All("Pea").empty());
    game.Man().Score()->Happy(10);
    game.Wait(0.2f);
    game.LeaveAndComeBack();
    game.Wait(1.5f);
    EXPECT_EQ(game.All("Pea").size(), 1u);
    EXPECT_NEAR(game.Find("Larder")->Child("Flap")->transform->LocalEulers().y, 64, 1);
}

TEST(Fittings, HeEarnsThePeaHimself)
{
    Toys game("Lounge");
    // Here no score is set by hand: five stars come from the wallpaper and five from the hob. In
    // between, with five, the larder has to be shut.
    ASSERT_TRUE(game.Crawl(game.At(Vec3{-1.2f, 2, 3}), game.HasStars(5), 40));
    game.GatherStars();
    game.CrawlTo(game.At(Vec3{2, 0.3f, 0}), 0.6f, 30);
    ASSERT_TRUE(game.Crawl(
        game.At(Vec3{5, 0.3f, 0}), [] { return Toys::IsIn("Kitchen"); }, 40));
    EXPECT_TRUE(game.All("Pea").empty());
    ASSERT_TRUE(game.LieOnTheHob(game.HasStars(10)) || game.LieOnTheHob(game.HasStars(10)));
    game.GatherStars();
    EXPECT_EQ(game.All("Pea").size(), 1u) << game.Man().Score()->Happy() << " stars";
}

TEST(Fittings, WhatHasToStayInSightIsDrawn)
{
    Toys game("Kitchen");
    for (const char* tag : {"Sight", "Face"}) {
        // Counted because the loop alone would also pass if nothing bore the tag.
        int tagged = 0;
        for (const SceneObject* toy : Census::WithTag(Tags::NumberOf(tag))) {
            ++tagged;
            EXPECT_TRUE(toy->GetBelow<Renderer>(true)) << tag << " of " << toy->Parent()->Name();
        }
        EXPECT_GT(tagged, 1);
    }
}

TEST(Fittings, StayWholeWhereTheyHideHim)
{
    Toys he("Kitchen");
    Camera* camera = Camera::Main();
    const SceneObject* bin = he.Find("Pedal bin");
    const Vec3 place = bin->transform->Position(), way = place - camera->transform->Position();
    // Behind the bin as the camera sees it, 0.7 farther along the line of sight on the floor. The
    // next line makes sure that he is really hidden, or the test would show nothing.
    he.Put(place + Vec3{way.x, 0, way.z}.Normalized() * 0.7f, Vec3::Right);
    EXPECT_FALSE(Scenery::IsSeen(he.Head(), PlayerEntities::HisHead(), camera->transform->Position()));
    // What is done to the scene for a picture is done in this event, without drawing one. The
    // event after drawing has to follow, so that it can be undone.
    Camera::BeforeDrawing.Raise(camera);
    EXPECT_FALSE(Peepholes::IsCut(bin));
    Camera::AfterDrawing.Raise(camera);
}

TEST(Fittings, TheMouseFleesSqueaksAndSkids)
{
    Toys game("Kitchen");
    const Ref<SceneObject> mouse = game.Find("Clockwork");
    const Vec3 start{1, 0.02f, -2.2f}; // Far from toys that have stars too.
    mouse->Get<Crawler>()->TeleportTo(start, Quat::Euler(0, 250, 0), true);
    // He starts 1.1 from the mouse, so a distance above 1.8 means that it has run.
    game.Put(start + Vec3{0, 0.03f, 1.1f}, Vec3::Back);
    game.Wait(4);
    EXPECT_GT(game.Heard("squeak"), 0);
    EXPECT_GT(Distance(mouse->transform->Position(), game.Head()), 1.8f);
    // Follows it and charges South and West by turns, until it pays or twelve rounds are over.
    for (int i = 0; i < 12 && game.Stars() == 0; ++i) {
        game.CrawlTo(game.At(mouse), 1.6f, 10);
        game.Charge(i % 2 ? PadButton::West : PadButton::South);
    }
    EXPECT_EQ(game.Stars(), 3);

    game.CrawlTo(game.At(mouse), 1.2f, 10);
    game.LeaveAndComeBack();
    // He may have driven it into a corner, where it can't get away from him.
    mouse->Get<Crawler>()->TeleportTo(start, Quat::Identity, true);
    const auto isAlone = [&] { return Distance(mouse->transform->Position(), game.Head()) > 2.3f; };
    game.Until(isAlone, 10);
    game.Wait(1);
    // Once it is alone it must stand still, and it must run again when he comes near.
    EXPECT_EQ(mouse->Get<StickyWalker>()->ForwardStrength(), 0) << "it runs from nobody";
    // It may have fled high up a wall, where he is long in coming.
    mouse->Get<Crawler>()->TeleportTo(start, Quat::Identity, true);
    EXPECT_TRUE(game.Crawl(
        game.At(mouse), [&] { return mouse->Get<StickyWalker>()->ForwardStrength() > 0; }, 40));
    // Drawn in a little before the check, because a mouse on a wall or on the floor is right at
    // the edge: a place of x = 4 and y = 0 becomes 3.2 and 0.1.
    EXPECT_TRUE(game.IsInTheRoom(Scale(mouse->transform->Position(), {0.8f, 0.9f, 0.9f}) + Vec3::Up * 0.1f))
        << ToText(mouse->transform->Position());
}

TEST(Fittings, TheLeverLightensTheAtticOnly)
{
    Toys game("Attic");
    const float usual = Physics::Gravity().y;
    ASSERT_TRUE(game.Crawl(
        game.At(game.Find("Lever")), [&] { return Physics::Gravity().y != usual; }, 20));
    EXPECT_FLOAT_EQ(Physics::Gravity().y, usual / 5);
    // Takes him away from the lever before he leaves, so that he doesn't move it again.
    game.Put({0, 0.05f, -1}, Vec3::Left);
    game.Enter("Lounge");
    EXPECT_FLOAT_EQ(Physics::Gravity().y, usual);
    game.Enter("Attic");
    // The lever keeps its position while he is elsewhere, and moving it again brings back the
    // usual gravity exactly.
    EXPECT_FLOAT_EQ(Physics::Gravity().y, usual / 5);
    EXPECT_TRUE(game.Crawl(
        game.At(game.Find("Lever")), [&] { return Physics::Gravity().y == usual; }, 20));
}

TEST(Fittings, TheDraughtStirsTheJunk)
{
    Toys game("Attic");
    game.Wait(2.5f);
    // The draught blows towards negative x. The sum counts the junk as a whole: one piece moved by
    // 0.2 does as much as four moved by 0.05.
    const auto sum = [] {
        float x = 0;
        for (const SceneObject* junk : Toys::All("Junk"))
            x += junk->transform->Position().x;
        return x;
    };
    const float before = sum();
    EXPECT_TRUE(game.Until([&] { return sum() < before - 0.2f; }, 40));
}

TEST(Fittings, TheLastMothThatIsSneezedAwayPays)
{
    Toys game("Attic");
    game.Wait(1);
    ASSERT_EQ(game.All("Moth").size(), 5u);
    // Each round leaves and returns first, so the moths already sneezed away have to stay away. No
    // star may come before the last one is gone.
    for (int i = 0; i < 12 && !game.All("Moth").empty(); ++i) {
        const size_t left = game.All("Moth").size();
        game.LeaveAndComeBack();
        game.Wait(1);
        ASSERT_EQ(game.All("Moth").size(), left);
        ASSERT_EQ(game.Stars(), 0);
        game.CrawlTo(game.At(game.All("Moth")[0]), 0.8f, 10);
        game.Charge(PadButton::West);
    }
    EXPECT_TRUE(game.Until(game.HasStars(5), 2));
}

TEST(Fittings, HisCopyTopplesOntoTheGong)
{
    Toys game("Attic");
    // The copy must not topple by itself: there is no gong before he goes to the trunk.
    game.Wait(4);
    EXPECT_EQ(game.Heard("gong"), 0);
    game.Put({-3.4f, 0.05f, 0.3f}, Vec3::Back);
    game.CrawlTo(game.At(game.Find("Trunk")), 1.15f, 5);
    EXPECT_TRUE(game.Until([] { return Toys::Heard("gong") == 1; }, 4));
    // With a copy of him in the room, the search by name must still find the real one.
    EXPECT_EQ(&game.Man(), game.Get<Player>("Man"));
}

TEST(Fittings, HisCopyTopplesOnWhenHeComesBack)
{
    Toys game("Attic");
    game.Wait(2);
    ASSERT_TRUE(game.Crawl(
        game.At(game.Find("Trunk")), [] { return !Toys::All("Shove").empty(); }, 30));
    // He leaves as soon as the shove begins, and the fall has to be completed and paid within 4
    // seconds of his return.
    game.LeaveAndComeBack();
    EXPECT_TRUE(game.Until(game.HasStars(5), 4));
}
