// Each boss, entered from its card and won with the gamepad alone.
#include "engine/audio/Audio.h"
#include "engine/audio/AudioClip.h"
#include "engine/core/Send.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Peepholes.h"
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/scene/WaitCommands.h"
#include "framework/wiring/TransitionManager.h"
#include "game/camera/GameCameraMovement.h"
#include "game/camera/eda/EdaGeneratorBehaviour.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/camera/sight/Scenery.h"
#include "game/entities/looks/GameEntityHashtagStatesAnimator.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/life/LifeHashtagFunc.h"
#include "game/house/layout/HousePreset.h"
#include "game/house/layout/HouseSaver.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/player/PlayerTeleporter.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "game/stories/records/StoryPlayRecordStorage.h"
#include "tests/pilots/Dreamer.h"
#include "tests/pilots/PhotoAlbum.h"
#include "tests/pilots/Stagehand.h"
#include "tests/pilots/StoryPilot.h"
#include "tests/pilots/Visitor.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

// Plays a mission from its card to the waking. Deal comes first in a story's scene and is left out
// in a "dream_" scene; then follow BeginChore and FallAsleep. FallAsleep notes the room, the stock
// and the places that ExpectTheHouseAsItWas compares later, so the latter can't be called without
// the former.
class DreamPilot : public StoryPilot
{
public:
    explicit DreamPilot(const std::string& scene) : StoryPilot(scene, Seeded()) {}

    static StoryMission& Task() { return *GameMissionController::MissionInScene(); }

    /// In the house that is lived in, whether the card is dealt or not.
    bool Deal(std::string_view name)
    {
        // The result tells only whether Deco was reached. If no card bears the name, none is set
        // up and the result is true all the same.
        Frames(2);
        Story& story = *TempGameData::CurrentStory();
        story.MarkHasPlayedDeco();
        if (!TapUntil(PadButton::East, In(Phase::Deco), 20))
            return false;
        // The story's first preset takes the place of whatever house there was, so the tests begin
        // with the same furniture.
        HouseSaver::Instance()->LoadHouseFromData(
            &story.newHousePresets[0]->Layout(), {.excludeNotPlaceable = true});
        Wait(2);
        // Ends the waiting command by hand, after which MissionSelect should come. Whether it came
        // within the limit isn't looked at here.
        Find("Until he is done")->Get<HangOnCommand>()->StopHangOn();
        Until(In(Phase::MissionSelect), 5);
        for (StoryMissionDesign* card : story.MissionDesignStorage()->AllStoryMissionDesigns())
            if (card->Name() == name)
                GameMissionController::Instance()->SetupStoryMissionDesign(card);
        // Does by hand what choosing from the list would: tells of the choice, then goes on to
        // PrepareMission. The card must have been set up before.
        MissionWishList::Instance()->OnSelect.Raise();
        GameDirector::Instance()->GotoState(Phase::PrepareMission);
        return true;
    }

    bool BeginChore()
    {
        // The two seconds pass whether or not DoMission was reached; the result tells which.
        const bool hasBegun = TapUntil(PadButton::South, In(Phase::DoMission), 40);
        Wait(2);
        return hasBegun;
    }

    /// Has the chore done, and goes on until the room is gone.
    bool FallAsleep()
    {
        home = RoomStorage::CurrentRoomInScene();
        // In a "dream_" scene the chore is done by holding Up, elsewhere by completing the child
        // missions outright.
        if (Scenes::Active().Name().starts_with("dream_"))
            Hold(PadButton::Up);
        else
            for (Mission* child : Task().Missions())
                child->ForceComplete();
        // Up stays down until the room begins to change, and is let go whether that happened or
        // not, so that it doesn't steer him in the dream.
        const bool fades = Until([] { return RoomStorage::Instance()->IsChangingRoom(); }, 10);
        Hold(PadButton::Up, false);
        Until([&] { return !home->object->Active(); }, 5);
        // Taken only when his own room is switched off and he is on his way. What he did in the
        // house up to then belongs to the state that must come back.
        before = Stock();
        placesBefore = Places();
        return fades;
    }

    void GiveUp()
    {
        // The order matters: Back brings up the question, Right goes to the answer and South
        // confirms it.
        for (const PadButton button : {PadButton::Back, PadButton::Right, PadButton::South})
            Tap(button);
    }

    /// Of something in the room, with the button down from now on. None where nothing can be held.
    Ref<GameEntity> TakeHold()
    {
        // Held as Ref, since a prop may go while the steps below run; the loop asks for that
        // before it moves one.
        std::vector<Ref<GameEntity>> props;
        for (GameEntity* prop : RoomStorage::CurrentRoomInScene()->GetAllBelow<GameEntity>())
            if (prop->IsPlaceable() && prop->GetBelow<Rigidbody>())
                props.push_back(prop);
        // His hand goes for what the card names, whatever else lies in it.
        std::ranges::stable_partition(props, [](const Ref<GameEntity>& prop) {
            // True for what a key objective of the mission names. Those props come to the front,
            // and within both groups the order stays as it was.
            return std::ranges::any_of(Task().KeyObjectives(),
                [&](const auto& line) { return line && line->AchieverEntity() == prop; });
        });
        // The button has to be down before the props come to the palm, since the hand closes on
        // them only while it is held.
        Hold(PadButton::RightShoulder);
        // A reference to the picker's own list, so it shows what the hand has taken as soon as a
        // step has passed.
        const auto& held = Man().ObjectsPicker()->PickedGameEntities();
        // Each prop is carried to the right hand for up to 30 steps, again before every step,
        // since both may move in between. Once something is held, the inner loop no longer runs
        // for the props that are left.
        for (const Ref<GameEntity> prop : props)
            for (int i = 0; held.empty() && prop && i < 30; ++i) {
                Stagehand::Move(prop, Man().Body()->handRightRigidbody->Position());
                Step();
            }
        // What the hand really has, which may be another thing than the one just brought.
        return held.empty() ? nullptr : held.front();
    }

    static std::string Note()
    {
        // Gathers the texts beside and below "Announce", one to a line, so that a search finds a
        // hint in whichever of them it stands.
        std::string note;
        for (const UiText* text : Find("Announce")->Parent()->GetAllBelow<UiText>())
            note += text->Text() + "\n";
        return note;
    }

    void ExpectTheHouseAsItWas()
    {
        // A failed ASSERT leaves only this method. The test that called it runs on, though it is
        // marked as failed.
        ASSERT_TRUE(Until([&] { return home->object->Active(); }, 15));
        // A prop that is gone counts as unmoved here, and its name isn't asked for, as the message
        // is built only on failure. Its loss shows in the comparison of the stock below.
        for (const auto& [prop, place] : placesBefore)
            EXPECT_LT(prop ? Distance(prop->transform->Position(), place) : 0, 0.1f) << prop->Name();
        ASSERT_TRUE(Until(In(Phase::MissionComplete), 15));
        Wait(0.5f);
        EXPECT_EQ(RoomStorage::CurrentRoomInScene(), home);
        EXPECT_FALSE(Boss::Instance());
        EXPECT_EQ(Stock(), before);
        EXPECT_TRUE(IsInTheRoom(Head()));
    }

private:
    static std::vector<GameEntity*> HouseProps()
    {
        std::vector<GameEntity*> props;
        for (SceneObject* root : Scenes::Active().Roots())
            std::ranges::copy(root->GetAllBelow<GameEntity>(true), std::back_inserter(props));
        // Leaves out what can't be placed and what belongs to the dream's own room. A prop with no
        // room above it counts as part of the house.
        std::erase_if(props, [](const GameEntity* prop) {
            const Room* room = prop->GetAbove<Room>(true);
            return !prop->IsPlaceable() || (room && room->Name() == "Dream");
        });
        return props;
    }
    /// Each prop with its room, and what a dream might forget to put back.
    static std::multiset<std::string> Stock()
    {
        // A multiset, so that of two equal cups under one parent the loss of one is noticed: "cup
        // in Shelf" is then there once instead of twice. Gravity goes in as text, as one more
        // entry.
        std::multiset<std::string> stock{ToText(Physics::Gravity())};
        for (GameEntity* prop : HouseProps())
            stock.insert(prop->Name() + " in " +
                (prop->object->Parent() ? prop->object->Parent()->Name() : "nothing"));
        // While a change is under way, as when FallAsleep takes stock, the dream's room isn't
        // counted. Once no change is going on it is, so a Dream room left over after waking makes
        // the two stocks differ.
        for (const Room* room : RoomStorage::Instance()->Rooms())
            if (room && (room->Name() != "Dream" || !RoomStorage::Instance()->IsChangingRoom()))
                stock.insert(room->Name());
        return stock;
    }
    // Held as Ref, so that a prop destroyed during the dream can be told from one that was moved.
    static std::vector<std::pair<Ref<GameEntity>, Vec3>> Places()
    {
        std::vector<std::pair<Ref<GameEntity>, Vec3>> places;
        for (GameEntity* prop : HouseProps())
            places.emplace_back(prop, prop->transform->Position());
        return places;
    }

    Ref<Room> home;
    std::multiset<std::string> before;
    std::vector<std::pair<Ref<GameEntity>, Vec3>> placesBefore;
};

/// But for that of a full count, and that no story knows a rehearsal.
void ExpectNoComplaints(const LogRecorder& log)
{
    // "ReachedMax" must be the whole message, while "(rehearse_" may stand anywhere in it. Each
    // other line that isn't mere information is a failure of its own.
    for (const LogLine& line : log.Lines())
        EXPECT_TRUE(line.kind == LogKind::Info || line.message == "ReachedMax" ||
            line.message.find("(rehearse_") != std::string::npos)
            << line.message;
}

/// Taps or clicks on what he sees, and does nothing else but let go.
class Pointing : public Visitor
{
public:
    using Visitor::Visitor;

    // The place is turned into a point on the screen by where the camera is now, so it must be in
    // the picture at the moment of the tap.
    void TapAt(Vec3 place) { Touch(Camera::Main()->WorldToScreen(place).XY()); }
    bool Take(GameEntity* thing)
    {
        // At gives back a function, hence the second pair of brackets: the place is worked out at
        // the moment of tapping.
        TapAt(At(thing)());
        return Until([=] { return Holds(thing); }, 8);
    }
    bool GetsOnBy(Component* thing)
    {
        // Aims a little above the thing's origin. It waits for any progress over 0, not for more
        // than before, so it tells something only while the boss still stands at 0.
        TapAt(thing->transform->Position() + Vec3::Up * 0.2f);
        return Until([] { return Boss::Instance()->Progress() > 0; }, 12);
    }
    /// A piece onto the pile, and up to the sun.
    bool Pile()
    {
        // A piece counts as lying when its lower edge is below 0.3. That keeps him from pulling
        // out one that is already up on the pile.
        const auto& boss = *Boss::Instance()->As<BossLadder>();
        const auto lies = [](GameEntity& piece) {
            return piece.IsPlaceable() && piece.GetBoundsSafely().Min().y < 0.3f;
        };
        // Without a piece in his hand there is no use in going on. The caller may try again, and
        // the next try looks for the nearest piece anew.
        if (!Take(Dreamer::Nearest<GameEntity>(lies)->As<GameEntity>()))
            return false;
        TapAt({0, 1.05f, 0.7f}); // On the word at the side of the topmost block.
        // Time to get there and climb; only then is the piece let go. Dropped sooner, it wouldn't
        // lie on top.
        Wait(7);
        Man().ObjectsPicker()->DropAll();
        TapAt(At(boss.TargetEntity())());
        return Until([] { return Boss::Instance()->HasCompleted(); }, 15);
    }
};

// The kind gives both the scene "dream_" + kind and the name of the test. Scene and card are for
// Deal, the hint must be found in the Note, and the sound is the name of a clip that must have
// been played by the time he has won.
struct DreamCard
{
    std::string kind, scene, card, hint, sound;
};

// The test library finds this by the type of its argument, so it must stay in the namespace of
// DreamCard. The names of the tests are made from it too, so a kind must be unique and hold only
// letters, digits and underscores.
void PrintTo(const DreamCard& dream, std::ostream* out) { *out << dream.kind; }

class Dreams : public testing::TestWithParam<DreamCard>
{
};

}

TEST_P(Dreams, AreWonWithThePadAndGiveTheHouseBack)
{
    // Stands before the pilot, so that it also hears what is logged while the game starts.
    const LogRecorder log;
    // Being set is enough, whatever the value. He then starts in the dream's own scene and Deal is
    // skipped.
    const bool rehearses = std::getenv("WRITE_INPUT_SCRIPT"); // A script can't deal a card.
    DreamPilot he(rehearses ? "dream_" + GetParam().kind : GetParam().scene);
    ASSERT_TRUE(rehearses || he.Deal(GetParam().card));
    ASSERT_TRUE(he.BeginChore() && he.FallAsleep());
    ASSERT_TRUE(he.Until(Dreamer::IsDreaming, 30));
    he.Wait(0.5f);
    EXPECT_LT(Boss::Instance()->Progress(), 0.1f);
    EXPECT_NE(he.Note().find(GetParam().hint), std::string::npos) << he.Note();
    // Looks for any one of the three characters, not for the three in a row: a "{0}" that nobody
    // filled in is found by its brace. A hint with a question mark would fail here as well.
    EXPECT_EQ(he.Note().find_first_of("{?_"), std::string::npos) << he.Note();

    he.Say("dreams");
    ASSERT_TRUE(Dreamer(he).Win()) << "only " << Boss::Instance()->Progress();
    he.Say("wakes");
    // Plays without a clip are passed over. One play of the right clip is enough, whenever it was.
    EXPECT_TRUE(std::ranges::any_of(Audio::History(),
        [](const Audio::Play& play) { return play.clip && play.clip->Name() == GetParam().sound; }));
    // Has to be asked before the house is back, for he is only drawn upwards while he is still in
    // the dream.
    if (GetParam().kind == "ladder") {
        EXPECT_TRUE(he.Until([] { return Pilot::Head().y > 4.4f; }, 4.5f)) << "the sun doesn't draw him off";
    }
    he.ExpectTheHouseAsItWas();
    EXPECT_FALSE(he.Task().HasGivenUp());
    ASSERT_TRUE(he.TapUntil(PadButton::South, he.In(DreamPilot::Phase::Deco), 60));
    ExpectNoComplaints(log);
}

TEST_P(Dreams, CanBePlayedTwiceInARowPausedAndGivenUp)
{
    const LogRecorder log;
    DreamPilot he("dream_" + GetParam().kind);
    ASSERT_TRUE(he.BeginChore());
    // The same boss a second time. It has to be added before he falls asleep, so that a second
    // dream follows on the first.
    he.Task().bossPlays.push_back(he.Task().bossPlays.front());
    ASSERT_TRUE(he.FallAsleep());
    // Pressed while he is still on the way into the dream. Had the question come up, the time
    // scale would be 0.
    he.Tap(PadButton::Back);
    EXPECT_GT(Time::Scale(), 0) << "he is asked to give up what hasn't begun";
    ASSERT_TRUE(he.Until(Dreamer::IsDreaming, 30));
    const Ref<Boss> first = Boss::Instance();
    first->ForceComplete();
    // Without asking whether the first boss is gone, this would be true at once, as he is still
    // dreaming of that one.
    ASSERT_TRUE(he.Until([&] { return !first && Dreamer::IsDreaming(); }, 40));
    he.Wait(2);

    he.Tap(PadButton::Start);
    // Compared without any tolerance, as the game's time must stand quite still during the pause.
    const float pausedAt = Time::Now();
    he.Wait(2);
    EXPECT_EQ(Time::Now(), pausedAt);
    he.Tap(PadButton::Start);
    he.Wait(1);
    // The second dream has to begin afresh, though the first was completed.
    EXPECT_LT(Boss::Instance()->Progress(), 0.2f);

    // Given up in the second dream, yet the house is compared with what was noted before the
    // first.
    he.GiveUp();
    he.ExpectTheHouseAsItWas();
    EXPECT_TRUE(he.Task().HasGivenUp());
    ExpectNoComplaints(log);
}

TEST_P(Dreams, NothingThatHeHoldsComesInOrOut)
{
    DreamPilot he(GetParam().scene);
    ASSERT_TRUE(he.Deal(GetParam().card) && he.BeginChore());
    Ref<GameEntity> prop;
    // TakeHold leaves the button down, so he still has the prop in his hand when he falls asleep.
    ASSERT_TRUE(he.Until([&] { return prop = he.TakeHold(); }, 10));
    const Ref<Room> home = RoomStorage::CurrentRoomInScene();
    ASSERT_TRUE(he.FallAsleep());
    ASSERT_TRUE(he.Until(Dreamer::IsDreaming, 30));
    ASSERT_TRUE(prop);
    // The prop still belongs to the room at home, although he held it when the dream began.
    EXPECT_EQ(prop->GetAbove<Room>(true), home);

    // Lets go first, so that the hand is free for something of the dream. Whether there is
    // anything to hold isn't demanded.
    he.Hold(PadButton::RightShoulder, false);
    he.Wait(0.5f);
    he.TakeHold();
    // The dream ends with the button still down. Anything of the dream that came along would show
    // up in the stock as one entry too many.
    Boss::Instance()->ForceComplete();
    he.ExpectTheHouseAsItWas();
    EXPECT_TRUE(prop);
}

TEST_P(Dreams, AClickOrATapTakesWhatLiesThereAndLeadsHimToTheRest)
{
    const auto any = [](const auto&) { return true; };
    const auto isProp = [](const GameEntity& thing) { return thing.IsPlaceable(); };
    const std::string& kind = GetParam().kind;
    for (const Gear gear : {Gear::Mouse, Gear::Fingers}) {
        SCOPED_TRACE(gear == Gear::Mouse ? "mouse" : "fingers");
        // The game starts anew for each gear. The chore isn't begun with the pad here; the dream
        // has to come by itself within the limit.
        Pointing he(gear, "dream_" + kind);
        ASSERT_TRUE(he.Until(Dreamer::IsDreaming, 40));
        he.Wait(1);
        if (kind == "collect") {
            // Only fingers have a stick on the screen. A tap on its middle must not pass through
            // to the ground behind it, where it would send him walking.
            if (gear == Gear::Fingers) {
                const Vec3 before = Pilot::Head();
                he.Touch(Visitor::Middle(*he.Find("Stick")));
                he.Wait(1.5f);
                EXPECT_LT(Distance(Pilot::Head(), before), 0.3f)
                    << "A tap on the stick means nothing below it.";
            }
            EXPECT_TRUE(he.GetsOnBy(Dreamer::Nearest<TargetUnit>(any)));
        } else if (kind == "drink") {
            EXPECT_TRUE(he.Take(Dreamer::Nearest<GameEntity>(isProp)->As<GameEntity>()));
            EXPECT_TRUE(he.GetsOnBy(Dreamer::Nearest<WaterBall>(any)));
        } else if (kind == "eat") {
            const auto& boss = *Boss::Instance()->As<BossEat>();
            EXPECT_TRUE(he.Take(boss.EaterEntity()));
            EXPECT_TRUE(he.GetsOnBy(boss.ElementEntities().front()));
        } else if (kind == "ladder") {
            // Up to three tries, for a piece can slip. The first that works ends the line, and the
            // others aren't begun.
            EXPECT_TRUE(he.Pile() || he.Pile() || he.Pile());
        } else if (kind == "read") {
            // Held as Ref, which turns empty when the letter is gone, and that is how its being
            // read is noticed.
            const Ref<Component> letter = Dreamer::Nearest<BossReadChar>(any);
            he.TapAt(letter->transform->Position());
            EXPECT_TRUE(he.Until([&] { return !letter; }, 10));
        } else {
            // What is left is "social". A new kind without a branch of its own would land here as
            // well and be asked for a Collectable.
            EXPECT_TRUE(he.GetsOnBy(Dreamer::Nearest<Collectable>(any)));
        }
    }
}

// With no prefix the tests are called by kind alone, as in
// "Dreams.NothingThatHeHoldsComesInOrOut/eat". A new card needs a scene named "dream_" + kind,
// since three of the four tests start there, or can.
INSTANTIATE_TEST_SUITE_P(, Dreams,
    testing::Values(DreamCard{"collect", "Aunt", "dust", "0 of 15 bunnies", "sneeze"},
        DreamCard{"drink", "Aunt", "tea", "Stir with the ", "slurp"},
        DreamCard{"eat", "Marrow", "slug", "Feed the cabbage to the slug", "munch"},
        DreamCard{"ladder", "Marrow", "sun", "Pile things up.", "whistle"},
        DreamCard{"read", "Attic", "up", "He reads with his stomach.", "knock"},
        DreamCard{"social", "Attic", "neighbours", "0 of 12 nods", "star"}),
    testing::PrintToStringParamName());

TEST(Dream, OfDustCountsABunnyThatHeSeemsToTouchFromBehindOrBefore)
{
    DreamPilot he("dream_collect");
    ASSERT_TRUE(he.BeginChore() && he.FallAsleep() && he.Until(Dreamer::IsDreaming, 30));
    // Distances in depth: 1.2 to the one side of the bunny, then 1.1 to the other. Both must
    // count, as the two seem to touch in the picture.
    for (const float behind : {1.2f, -1.1f}) {
        SCOPED_TRACE(behind);
        // Unfinished ones only, or the second round might take the bunny that the first has just
        // counted.
        const Ref<TargetUnit> bunny =
            Dreamer::Nearest<TargetUnit>([](auto& each) { return !each.IsFinished(); })->As<TargetUnit>();
        const Vec3 place = bunny->transform->Position();
        he.Man().Get<PlayerTeleporter>()->TeleportTo(place + Vec3::Forward * behind, Quat::Euler(0, 90, 0));
        // A bunny that is already gone counts as much as one that is finished but still there.
        EXPECT_TRUE(he.Until([&] { return !bunny || bunny->IsFinished(); }, 0.5f));
    }
}

TEST(Dream, OfDustHasEachYawnAndBunnyInAPlaceOfItsOwn)
{
    DreamPilot he("dream_collect");
    ASSERT_TRUE(he.BeginChore() && he.FallAsleep() && he.Until(Dreamer::IsDreaming, 30));
    he.Wait(1);
    // Each pair is looked at once: nine places make 36 pairs. A failed ASSERT in here leaves only
    // this function, not the test.
    const auto expectApart = [](size_t atLeast, float distance, float distanceSeen) {
        std::vector<Vec3> places;
        for (const Collectable* each : RoomStorage::CurrentRoomInScene()->GetAllBelow<Collectable>())
            places.push_back(each->transform->Position());
        ASSERT_GE(places.size(), atLeast);
        const Vec3 eye = Camera::Main()->transform->Position();
        for (size_t i = 0; i < places.size(); ++i)
            for (size_t j = 0; j < i; ++j) {
                EXPECT_GT(Distance(places[i], places[j]), distance);
                // Measures how far one lies beside the line of sight to the other. With the eye at
                // 0, places {0, 0, 5} and {0.5, 0, 8} are 3.04 apart but only 0.5 beside each
                // other as seen, which is too little for 0.75.
                const Vec3 way = (places[i] - eye).Normalized();
                EXPECT_GT(ProjectOnPlane(places[j] - eye, way).Length(), distanceSeen);
            }
    };
    EdaGeneratorBehaviour& yawns = *he.Find("Yawns")->Get<EdaGeneratorBehaviour>();
    {
        SCOPED_TRACE("one would hide the face of another");
        expectApart(7, 1, 0.75f);
        // Two more than the first count asked for, hence the 9. They must keep the same distances
        // as those that were there before.
        yawns.Generate(2);
        expectApart(9, 1, 0.75f);
    }
    // Asks for 15 more, which is far more than there may be room for. So the count demanded below
    // doesn't rise, a distance of 0.7 will do, and one may now stand nearly behind another.
    for (int i = 0; i < 3; ++i)
        yawns.Generate(5);
    expectApart(9, 0.7f, 0);
}

TEST(Dream, OfTeaIsWonWhateverWasCastAsTheTeaBag)
{
    const struct
    {
        const char* prop;
        std::vector<std::string> hashtags;
    } casts[] = {
        {"fixture_peg", {}}, {"1_cushion", {"fixed", "walk", "attract"}}, {"2_wardrobe", {"handy", "glue"}}};
    for (const auto& cast : casts) {
        SCOPED_TRACE(cast.prop);
        const LogRecorder log;
        DreamPilot he("Aunt");
        ASSERT_TRUE(he.Deal("tea") && he.BeginChore());
        GameEntity* prop = he.Prop(cast.prop);
        for (const std::string& hashtag : cast.hashtags)
            prop->HashtagContainer()->AddHashtag(
                Assets::Find("hashtags/" + hashtag, TypeOf<Hashtag>())->As<Hashtag>());
        // Puts the prop in the place of the second key objective. It has to happen before he falls
        // asleep, and the next line makes sure that the mission really names it now.
        he.Task().KeyObjectives()[1]->instance = prop;
        ASSERT_EQ(he.Task().KeyAchieverAt(1), prop);
        ASSERT_TRUE(he.FallAsleep());
        he.Say("dreams");
        // After a minute and a half all brews by itself.
        const bool isWon = Dreamer(he).Win(60);
        // The 60 seconds end well before it would brew by itself, so progress above a quarter by
        // then is his own doing. A prop that can't be placed is let off.
        EXPECT_TRUE(isWon || !prop->IsPlaceable() || Boss::Instance()->Progress() > 0.25f)
            << "it doesn't brew";
        // If the first minute wasn't enough he plays on in the same dream, and now it has to be
        // won.
        ASSERT_TRUE(isWon || Dreamer(he).Win()) << "only " << Boss::Instance()->Progress();
        he.Say("wakes");
        he.ExpectTheHouseAsItWas();
        ExpectNoComplaints(log);
    }
}

TEST(Dream, ThatIsWonCountsAlsoForWhoLeavesBeforeHeHasWoken)
{
    // One moment soon after the win and one later. At both the mission must still be going on,
    // which is asserted before he opens the menu.
    for (const float seconds : {0.5f, 2.5f}) {
        const LogRecorder log;
        DreamPilot he("Marrow");
        ASSERT_TRUE(he.Deal("slug") && he.BeginChore() && he.FallAsleep());
        ASSERT_TRUE(he.Until(Dreamer::IsDreaming, 30));
        // Held here, since the story is looked at again below when he has left for "Home".
        const Ref<Story> marrow = TempGameData::CurrentStory();
        const size_t props = HouseSaver::Instance()->Data()->propDatas.size();
        Boss::Instance()->ForceComplete();
        he.Wait(seconds);
        ASSERT_TRUE(he.In(DreamPilot::Phase::DoMission)());
        he.Tap(PadButton::Start), he.Wait(0.4f);
        // Goes down the menu until "Home" is chosen, but gives up after eight taps rather than
        // going round forever.
        for (int i = 0; i < 8 && EventSystem::Current()->Selected()->Name() != "Home"; ++i)
            he.Tap(PadButton::Down);
        ASSERT_TRUE(he.TapUntil(PadButton::South, he.InScene("Home"), 10));
        EXPECT_EQ(marrow->PlayRecordStorage().Records().size(), 1);
        EXPECT_EQ(marrow->Points().Goal(), 5);
        // Read from what was saved, not from the running house: the win must already have been
        // written, with one prop more than before.
        EXPECT_EQ(
            marrow->Saver().GetChildJsonObject<HouseSaver::HouseData>("Marrow")->Value()->propDatas.size(),
            props + 1);
        ExpectNoComplaints(log);
    }
}

TEST(Dream, HasATapOfTheHandTakeWhatItIsAboutAndTheTagNamesThat)
{
    for (const std::string kind : {"drink", "eat", "ladder"}) {
        SCOPED_TRACE(kind);
        DreamPilot he("dream_" + kind);
        ASSERT_TRUE(he.BeginChore() && he.FallAsleep() && he.Until(Dreamer::IsDreaming, 30));
        he.Wait(1);
        // What the visible tag points at, noted before the hand takes anything. Should several be
        // visible, the last one counts.
        Ref<GameEntity> named;
        for (const GameEntityHintDisplayer* tag : GameEntityHintDisplayer::AllHintDisplayers())
            if (tag && tag->IsVisible())
                named = tag->TargetGameEntity();
        // A tap, not a hold: the hand has to find its thing and keep it though the button is up
        // again.
        he.Tap(PadButton::RightShoulder);
        const auto& held = he.Man().ObjectsPicker()->PickedGameEntities();
        ASSERT_TRUE(he.Until([&] { return !held.empty(); }, 6));
        EXPECT_TRUE(kind == "ladder" || held.front() == named); // There any piece will do.
    }
}

TEST(Dream, ShowsHimThroughWhatItPilesUp)
{
    const struct
    {
        const char* kind;
        Vec3 behind;
    } piles[] = {{"ladder", {0.4f, 0.1f, 2.9f}}, {"eat", {0.5f, 0.1f, 4.5f}}};
    for (const auto& pile : piles) {
        SCOPED_TRACE(pile.kind);
        DreamPilot he(std::string("dream_") + pile.kind);
        ASSERT_TRUE(he.BeginChore() && he.FallAsleep() && he.Until(Dreamer::IsDreaming, 30));
        he.Man().Get<PlayerTeleporter>()->TeleportTo(pile.behind, Quat::Euler(0, 90, 0));
        he.Wait(1);
        Camera* camera = Camera::Main();
        const Vec3 lens = camera->transform->Position();
        int hidden = 0;
        // Raised by hand, as if a picture were about to be drawn. Whether something is cut can
        // only be asked between this and AfterDrawing.
        Camera::BeforeDrawing.Raise(camera);
        // Everything between the lens and his head. His own colliders are left out, as the line
        // ends in them.
        for (const Hit& hit : Physics::RaycastAll(lens, he.Head() - lens, Distance(lens, he.Head())))
            if (!hit.collider->GetAbove<Player>()) {
                ++hidden;
                EXPECT_TRUE(Peepholes::IsCut(hit.collider->object)) << hit.collider->Name();
            }
        Camera::AfterDrawing.Raise(camera);
        // Had nothing stood before him, the loop would have checked nothing, and the test would
        // pass for no reason.
        EXPECT_GT(hidden, 0);
    }
}

TEST(Dream, OfTheSunLetsHimClimbTheBlocksWithACrateInHisHand)
{
    int piled = 0;
    for (int i = 0; i < 8; ++i) {
        StartUp start = PlayGame::Seeded();
        // Eight different runs that can be repeated: with no seed given they are 1 to 8. The even
        // turns use the mouse, the odd ones fingers.
        start.seed = start.seed.value_or(1) + i;
        Pointing he(i % 2 ? Gear::Fingers : Gear::Mouse, "dream_ladder", start);
        ASSERT_TRUE(he.Until(Dreamer::IsDreaming, 40));
        he.Wait(1);
        piled += he.Pile();
    }
    // Only the first try counts here, unlike in the test of all dreams, so two misses are allowed
    // for.
    EXPECT_GE(piled, 6) << "of 8 at the first try";
}

TEST(Dream, OfTheStreetIsNotWonByOneHeldKey)
{
    for (const int degrees : {45, 90, 135, 270}) {
        SCOPED_TRACE(degrees);
        DreamPilot he("dream_social");
        ASSERT_TRUE(he.BeginChore() && he.FallAsleep());
        ASSERT_TRUE(he.Until(Dreamer::IsDreaming, 30));
        // The direction is pushed once and never let go. After 50 seconds he must be stuck
        // somewhere, so the last 10 may move him less than 1 along z.
        he.Push(Pilot::Direction(static_cast<float>(degrees) * Radians));
        he.Wait(50);
        const float before = Pilot::Head().z;
        he.Wait(10);
        EXPECT_LT(std::abs(Pilot::Head().z - before), 1) << "he still gets on";
        EXPECT_LT(Boss::Instance()->Progress(), 0.5f);
    }
}

TEST(Dream, OfLettersLeavesNothingOfAPageThatIsRead)
{
    DreamPilot he("dream_read");
    ASSERT_TRUE(he.BeginChore() && he.FallAsleep() && he.Until(Dreamer::IsDreaming, 30));
    he.Wait(3);
    const Ref<BossReadCharGroup> page = RoomStorage::CurrentRoomInScene()->GetBelow<BossReadCharGroup>();
    // A copy of the list, so it can still be counted when the page itself is gone.
    const auto letters = page->BossReadChars();
    ASSERT_GT(letters.size(), 5u);
    for (BossReadChar* letter : letters)
        letter->MyEntity()->TryGetHashtagFunction<LifeHashtagFunc>()->ApplyDamage();
    he.Wait(0.6f);
    EXPECT_EQ(std::ranges::count_if(letters, [](const auto& letter) { return bool(letter); }), 0);
    // Either the page is gone altogether, or its background is at least on the way out.
    EXPECT_TRUE(!page || page->GetBelow<BossReadCharGroupBg>()->transition->IsStateOut()) << "an empty slab";
}

TEST(Dream, OfLettersIsWonInAnotherLanguageThanItBeganIn)
{
    DreamPilot he("dream_read");
    ASSERT_TRUE(he.BeginChore() && he.FallAsleep() && he.Until(Dreamer::IsDreaming, 30));
    const auto lies = [](const std::string& words) {
        // The words are copied into the function that is given back. It is called long after this
        // one has returned, when a reference to them would point at nothing.
        return [words] {
            std::string letters;
            for (const BossReadChar* letter : RoomStorage::CurrentRoomInScene()->GetAllBelow<BossReadChar>())
                letters += letter->characterDisplayer->Text();
            return letters == words;
        };
    };
    ASSERT_TRUE(he.Until(lies("WHOISTHERE"), 10));
    he.Tap(PadButton::Start);
    // Changed while the game is paused, as a player would do it in the menu. The letters already
    // lying there must then be replaced by those of the other sentence.
    Localization::CurrentLanguage(LocalizationLanguageTypes::German);
    he.Wait(1);
    he.Tap(PadButton::Start);
    EXPECT_TRUE(he.Until(lies("WERISTDA"), 5));
    EXPECT_TRUE(Dreamer(he).Win(60)) << "only " << Boss::Instance()->Progress();
}

TEST(Dream, BeginsAlsoWhenTheCardIsWonInADoorway)
{
    DreamPilot he("Attic");
    ASSERT_TRUE(he.Deal("neighbours") && he.BeginChore());
    // No step is made between this and the completion, so the mission is won while the room is
    // still changing.
    RoomStorage::Instance()->StartRoom("Kitchen");
    he.Task().ForceComplete();
    ASSERT_TRUE(he.Until(Dreamer::IsDreaming, 30));
    he.GiveUp();
    ASSERT_TRUE(he.Until(he.In(DreamPilot::Phase::MissionComplete), 10));
    he.Wait(2);
    // He wakes in the room that he was going to, not in the one he was leaving.
    EXPECT_EQ(RoomStorage::CurrentRoomInScene()->Name(), "Kitchen");
}

TEST(Dream, OfTheSlugShowsItBesideHimAndCanBeWonThoughACrumbFellThroughTheFloor)
{
    DreamPilot he("dream_eat");
    ASSERT_TRUE(he.BeginChore() && he.FallAsleep() && he.Until(Dreamer::IsDreaming, 30));
    const auto* boss = Boss::Instance()->As<BossEat>();
    const Vec3 eye = Camera::Main()->transform->Position(),
               way = boss->EaterEntity()->GetBoundsSafely().center - eye;
    // Looks from the camera towards the middle of the slug, and only as far as that; he must not
    // stand in that line.
    EXPECT_FALSE(Scenery::IsBehindHim({eye, way.Normalized()}, way.Length()));
    const Ref<GameEntity> crumb = boss->ElementEntities().front();
    // Without its "fixed" tag the crumb is free to move, and half a second later it is put far
    // below the floor. It has to be brought back above it.
    crumb->HashtagContainer()->RemoveHashtag(
        Assets::Find("hashtags/fixed", TypeOf<Hashtag>())->As<Hashtag>());
    he.Wait(0.5f);
    crumb->transform->Position({0, -4, 0});
    EXPECT_TRUE(he.Until([&] { return crumb->transform->Position().y > 0; }, 3));

    const BossEat::Entities& hanging = boss->ElementEntities(); // But for one, all out of his reach.
    // The crumb from above and the second one stay where they are, the rest go up by 1. That
    // leaves fewer than three in reach, and the boss must then bring some down.
    for (size_t i = 2; i < hanging.size(); ++i)
        hanging[i]->transform->Position(hanging[i]->transform->Position() + Vec3::Up);
    // Goes by the boss's own list, not a copy, so it sees whatever the boss does to it while he
    // waits.
    const auto inReach = [&hanging] {
        return std::ranges::count_if(
            hanging, [](const auto& each) { return each->GetBoundsSafely().Min().y < 0.2f; });
    };
    he.Wait(0.1f);
    EXPECT_LT(inReach(), 3);
    EXPECT_TRUE(he.Until([&] { return inReach() >= 3; }, 4));
}

TEST(Dream, OfTheSlugBeginsThoughALeafIsGoneBeforeAllHang)
{
    DreamPilot he("dream_eat");
    ASSERT_TRUE(he.BeginChore() && he.FallAsleep());
    Ref<GameEntity> leaf;
    // Waits for the short time in which a leaf is already there but the boss isn't ready. Before
    // there is a boss no leaf is looked for, as it is the boss's settings that tell what a leaf
    // is.
    ASSERT_TRUE(he.Until(
        [&] {
            const auto* boss = Boss::Instance() ? Boss::Instance()->As<BossEat>() : nullptr;
            for (GameEntity* each : Scenes::FindAll<GameEntity>())
                if (boss && each->Merchandise() == boss->EatSettings()->elementMerchandise)
                    leaf = each;
            return leaf && !boss->HasInitialized();
        },
        30));
    Destroy(leaf->object);
    EXPECT_TRUE(he.Until(Dreamer::IsDreaming, 30));
}

TEST(Dream, OfTheSlugNamesWhatItIsAboutInTheLanguageOfNow)
{
    DreamPilot he("dream_eat");
    ASSERT_TRUE(he.BeginChore() && he.FallAsleep() && he.Until(Dreamer::IsDreaming, 30));
    Localization::CurrentLanguage(LocalizationLanguageTypes::German);
    he.Wait(0.5f);
    EXPECT_NE(he.Note().find("Kohlkopf an Schnecke verfüttern"), std::string::npos) << he.Note();
}

TEST(Dream, OfTheSlugLetsHimOutOfTheCabbage)
{
    DreamPilot he("dream_eat");
    ASSERT_TRUE(he.BeginChore() && he.FallAsleep() && he.Until(Dreamer::IsDreaming, 30));
    // Starts from the box of the first leaf rather than from an empty one, which might draw in a
    // point that isn't part of the cabbage.
    Bounds cabbage = Boss::Instance()->As<BossEat>()->ElementEntities().front()->GetBoundsSafely();
    for (const auto& leaf : Boss::Instance()->As<BossEat>()->ElementEntities())
        cabbage.Unite(leaf->GetBoundsSafely());
    // Flattened, so that the leaves move sideways only. Their heights stay the same, and the box
    // measured before the move can still be used to judge them.
    const Vec3 way = ProjectOnPlane(he.Man().Position() - cabbage.center, Vec3::Up);
    for (const auto& leaf : Boss::Instance()->As<BossEat>()->ElementEntities())
        leaf->transform->Position(leaf->transform->Position() + way);
    const auto top = [] {
        float height = 0;
        for (const auto& leaf : Boss::Instance()->As<BossEat>()->ElementEntities())
            height = std::max(height, leaf ? leaf->GetBoundsSafely().Max().y : 0);
        return height;
    };
    he.Wait(3);
    // The cabbage mustn't give way at once: after 3 seconds it still has nine tenths of its
    // height. Only then has it to sink below its former middle.
    EXPECT_GT(top(), 0.9f * cabbage.Max().y);
    EXPECT_TRUE(he.Until([&] { return top() < cabbage.center.y; }, 12)) << top();
}

TEST(Dream, OfTheSlugLetsWhatNothingBearsComeDown)
{
    DreamPilot he("dream_eat");
    ASSERT_TRUE(he.BeginChore() && he.FallAsleep() && he.Until(Dreamer::IsDreaming, 30));
    const BossEat::Entities leaves = Boss::Instance()->As<BossEat>()->ElementEntities();
    const float middle = he.Find("Model")->transform->Position().z;
    // In front means more than 0.5 before the middle; the rest counts as the back. Leaves that are
    // gone are passed over, and a half with none left has a height of 0.
    const auto topOf = [&](bool front) {
        float top = 0;
        for (const auto& leaf : leaves)
            if (leaf && front == (leaf->transform->Position().z < middle - 0.5f))
                top = std::max(top, leaf->GetBoundsSafely().Max().y);
        return top;
    };
    const float height = topOf(false);
    EXPECT_GT(topOf(true), 0.7f * height);
    // Takes away only the low leaves of the front, so that those above them have nothing left to
    // stand on. The back must keep its height.
    for (const auto& leaf : leaves)
        if (leaf->transform->Position().z < middle && leaf->GetBoundsSafely().Min().y < 0.4f)
            leaf->TryGetHashtagFunction<LifeHashtagFunc>()->ApplyDamage();
    EXPECT_TRUE(he.Until([&] { return topOf(true) < 0.4f * height; }, 6)) << topOf(true);
    EXPECT_GT(topOf(false), 0.8f * height);
}

TEST(Dream, OfTheSlugLeavesNoPillarOfLeavesStanding)
{
    DreamPilot he("dream_eat");
    ASSERT_TRUE(he.BeginChore() && he.FallAsleep() && he.Until(Dreamer::IsDreaming, 30));
    const BossEat::Entities leaves = Boss::Instance()->As<BossEat>()->ElementEntities();
    const auto top = [&] {
        float height = 0;
        for (const auto& leaf : leaves)
            height = std::max(height, leaf ? leaf->GetBoundsSafely().Max().y : 0);
        return height;
    };
    const float whole = top();
    // What stays is the low leaves and a pillar on the side where x is 0.5 or more.
    for (const auto& leaf : leaves)
        if (leaf->transform->Position().x < 0.5f && leaf->GetBoundsSafely().Min().y > 0.3f)
            leaf->TryGetHashtagFunction<LifeHashtagFunc>()->ApplyDamage();
    he.Wait(0.5f);
    // So much was taken, yet the dream mustn't be nearly won by that, and the pillar must at first
    // still stand. Otherwise its fall below would show nothing.
    EXPECT_LT(Boss::Instance()->Progress(), 0.75f);
    EXPECT_GT(top(), 0.7f * whole);
    EXPECT_TRUE(he.Until([&] { return top() < 0.6f * whole; }, 6)) << top() / whole;
}

TEST(Dream, OfTheSlugDoesntAskForTheLastLeaves)
{
    DreamPilot he("dream_eat");
    ASSERT_TRUE(he.BeginChore() && he.FallAsleep() && he.Until(Dreamer::IsDreaming, 30));
    const BossEat::Entities leaves = Boss::Instance()->As<BossEat>()->ElementEntities();
    // Multiplied before it is divided, so that little is lost in rounding: of 20 leaves 120 / 7 =
    // 17 go and 3 stay.
    for (size_t i = 0; i < leaves.size() * 6 / 7; ++i)
        leaves[i]->TryGetHashtagFunction<LifeHashtagFunc>()->ApplyDamage();
    he.Wait(0.1f);
    EXPECT_LT(Boss::Instance()->Progress(), 1);
    // He does nothing more. A boss that is already gone counts as completed too, since it may
    // vanish between two looks.
    EXPECT_TRUE(he.Until([] { return !Boss::Instance() || Boss::Instance()->HasCompleted(); }, 12));
}

TEST(Dream, BeginsAwakeAndTellsWhyHeIsOutAndForHowLong)
{
    DreamPilot he("Aunt");
    ASSERT_TRUE(he.Deal("dust") && he.BeginChore());
    const auto hurt = [&he](PlayerSleeper::SleepnessChangeReasons reason) {
        he.Man().Sleeper()->ChangeSleepness(1, reason, nullptr);
    };
    hurt(PlayerSleeper::SleepnessChangeReasons::Physical); // He has fallen off the chandelier.
    ASSERT_TRUE(he.Man().IsFainted() && he.FallAsleep() && he.Until(Dreamer::IsDreaming, 30));
    he.Wait(0.1f);
    EXPECT_FALSE(he.Man().IsFainted());
    EXPECT_TRUE(he.Man().Controllable());
    // Right at the beginning the same hurt does nothing; after the 9 seconds below it knocks him
    // out.
    hurt(PlayerSleeper::SleepnessChangeReasons::Chemical);
    EXPECT_FALSE(he.Man().IsFainted()) << "while he still reads";

    he.Wait(9);
    hurt(PlayerSleeper::SleepnessChangeReasons::Chemical);
    ASSERT_TRUE(he.Man().IsFainted());
    he.Wait(2);
    const SceneObject* words = he.Find("Wake")->Child("Prompt");
    // At full size, so the words are really shown and not still growing or hidden.
    EXPECT_EQ(words->transform->LocalScale(), Vec3::One);
    EXPECT_NE(words->GetBelow<UiText>()->Text().find("Yawns are catching."), std::string::npos);
    EXPECT_TRUE(he.Until([&he] { return !he.Man().IsFainted(); }, 6)) << "though nobody nudges him";
}

TEST(Dream, HoldsHimHoweverFarHeIsFlung)
{
    DreamPilot he("Marrow");
    ASSERT_TRUE(he.Deal("slug") && he.BeginChore() && he.FallAsleep());
    ASSERT_TRUE(he.Until(Dreamer::IsDreaming, 30));
    he.PutMan({3.5f, 3, -3.5f}, Vec3::Left);
    he.Step();
    // All his parts get the same velocity, so he flies as one. From the corner, 4.95 out, at 9.9
    // along the floor, he would be past 7 in about 0.2 seconds if nothing held him.
    for (Rigidbody* part : he.Man().object->GetAllBelow<Rigidbody>())
        part->Velocity({7, 2, -7});
    const auto isOut = [] { return std::hypot(Pilot::Head().x, Pilot::Head().z) > 7; };
    EXPECT_FALSE(he.Until(isOut, 2)) << "On the corners of the floor nobody would see him.";
}

TEST(DreamLens, ShowsHisFaceAndAllOfWhatHeDreamsOf)
{
    struct Dream
    {
        const char* figure;
        Vec3 place, size;
    };
    for (const Dream& dream :
        {Dream{"a giant behind him", {0, 2.5f, 4.2f}, {4, 5, 3}}, {"somebody aside", {4, 1.5f, 2}, {1, 3, 1}},
            {"a slug behind a cabbage", {0, 0.2f, 2.2f}, {0.2f, 0.2f, 0.6f}}})
    {
        SCOPED_TRACE(dream.figure);
        PropGame game(
            "- {template: player/man}\n"
            "- {name: Eye, tag: Main Camera, position: [0, 6, -12], rotation: [25, 0, 0], components: "
            "[Camera]}\n"
            "- {name: Lens, components: [Camera: {enabled: false}, DreamLens]}\n"
            "- {name: Cabbage, position: [0, 0.8, 1.2], components: [SphereCollider: {radius: 0.6}]}\n"
            "- {name: Leaves, position: [1.6, 0.85, 0.5], components: [MeshRenderer: {materials: "
            "[common/materials/enamel]}, MeshHolder: {mesh: common/shapes/sphere}]}\n"
            "- {name: Figure, components: [DreamFigure, MeshHolder: {mesh: common/shapes/cube}, "
            "MeshRenderer]}");
        Transform& figure = *game.Find("Figure")->transform;
        figure.Position(dream.place);
        figure.LocalScale(dream.size);
        game.Seconds(0.5f);
        // The lens's own camera is off, so it is placed only by this message and only its numbers
        // are looked at.
        Send(game.Find("Lens"), "Place", Reach::Object, true);

        const auto& lens = *game.Get<Camera>("Lens");
        constexpr float width = 1.33f;
        // His head is turned to where the lens now is, as the face can only be judged when it
        // looks there.
        Player::Instance()->GetBelow<PlayerHeadYawToCamera>()->LookInto(lens.transform->Position());
        EXPECT_TRUE(PhotoAlbum::ShowsFace(lens, width));
        for (const Vec3 side :
            {Vec3::Zero, Vec3::Right, Vec3::Left, Vec3::Up, Vec3::Down, Vec3::Forward, Vec3::Back}) {
            // The middle of the figure and the middles of its six sides. The halves are in the
            // cube's own measure, so for a width of 4 the right side lies 2 from the middle.
            const Vec3 at = lens.WorldToViewport(figure.PointToWorld(side / 2));
            // Times the aspect, the distance from the middle is measured in heights of the
            // picture. At an aspect of 1.78 an x of 0.85 gives 0.62 and lies within 0.665, while
            // 0.9 gives 0.71 and doesn't.
            EXPECT_TRUE(
                at.z > 0 && std::abs(at.x - 0.5f) * lens.Aspect() < width / 2 && std::abs(at.y - 0.5f) < 0.5f)
                << ToText(at);
        }
    }
}

TEST(DreamLens, HasWhatHeDreamsOfLookIntoItAndCutsOffNoneOfHim)
{
    for (const Vec3 place : {Vec3{1.2f, 0.4f, 1}, {-1.4f, 0.6f, 0.5f}, {3, 1, 3}}) {
        SCOPED_TRACE(ToText(place));
        PropGame game(R"(
- {template: player/man, rotation: [0, 250, 0]}
- {name: Eye, tag: Main Camera, position: [0, 6, -12], rotation: [25, 0, 0], components: [Camera]}
- {name: Lens, id: lens, components: [Camera: {enabled: false}, DreamLens, PhotoPose: {lenses: [$lens/Camera], dreamLens: $lens/Camera}]}
)");
        const GameEntity* sun = game.Prop("sun", place);
        game.Seconds(0.3f);
        Send(game.Find("Lens"), "Place", Reach::Object, true);
        auto* lens = game.Get<Camera>("Lens");
        const Transform& look = *sun->GetBelow<GameEntityHashtagStatesAnimator>()->transform;
        // The angle between where the sun looks and where the lens is, worked out anew at each
        // call.
        const auto aside = [&] {
            return Angle(look.Forward(), lens->transform->Position() - look.Position());
        };
        ASSERT_GT(aside(), 60);
        // The sun is turned only for the drawing: it looks aside before, into the lens between the
        // two signals, and aside again after them.
        Camera::BeforeDrawing.Raise(lens);
        EXPECT_LT(aside(), 30);
        Camera::AfterDrawing.Raise(lens);
        EXPECT_GT(aside(), 60);
        for (GameEntity* limb : Player::Instance()->Entities().All()) {
            const Vec3 at = lens->WorldToViewport(limb->GetBoundsSafely().center);
            EXPECT_TRUE(std::abs(at.x - 0.5f) * lens->Aspect() < 1.33f / 2 && std::abs(at.y - 0.5f) < 0.5f)
                << limb->Name() << ToText(at);
        }
    }
}

TEST(DreamLens, NeitherTurnsHimUpsideDownNorLeavesOutWhatHeDreamsOfBeforeHisFace)
{
    for (const char* lying : {"[-85, 180, 0]", "[0, 45, 100]", "[30, 90, -120]"}) {
        SCOPED_TRACE(lying);
        // Braces are doubled because the text goes through Format; only {0} is filled in, with the
        // way he lies.
        PropGame game(Strings::Format(R"(
- {{template: player/man, position: [0, 0.4, 0], rotation: {0}}}
- {{name: Eye, tag: Main Camera, position: [0, 6, -12], rotation: [25, 0, 0], components: [Camera]}}
- {{name: Lens, id: lens, components: [Camera: {{enabled: false}}, DreamLens, PhotoPose: {{lenses: [$lens/Camera], dreamLens: $lens/Camera}}]}}
- {{name: Figure, components: [DreamFigure]}}
)",
            lying));
        game.Seconds(0.5f);
        Send(game.Find("Lens"), "Place", Reach::Object, true);
        auto* lens = game.Get<Camera>("Lens");
        const Vec3 eye = lens->transform->Position();
        const auto gaze = Player::Instance()->GetBelow<PlayerHeadYawToCamera>();
        EXPECT_GT(Scenery::Uprightness(*gaze, eye, lens->transform->Up()), 0.4f);

        // Three tenths of the way from his face to the lens, so it stands right before him. Under
        // "Figure" it becomes part of what he dreams of, and then it must stay in the picture.
        GameEntity* mug = game.Prop("mug", Lerp(gaze->FaceToward(eye).features[3], eye, 0.3f));
        mug->object->SetParent(game.Find("Figure"));
        game.Frames();
        Camera::BeforeDrawing.Raise(lens);
        EXPECT_FALSE(OutOfPicture::Holds(*mug));
        Camera::AfterDrawing.Raise(lens);
    }
}

TEST(DreamLens, LooksPastACrumbThatFellBeforeIt)
{
    PropGame game(
        "- {template: player/man}\n"
        "- {name: Eye, tag: Main Camera, position: [0, 6, -12], rotation: [25, 0, 0], components: [Camera]}\n"
        "- {name: Lens, components: [Camera: {enabled: false}, DreamLens]}\n"
        "- {name: Crumb, position: [0, -9, 0], components: [MeshRenderer: {materials: "
        "[common/materials/enamel]}, MeshHolder: {mesh: common/shapes/sphere}]}\n");
    game.Seconds(0.5f);
    const auto place = [&] {
        Send(game.Find("Lens"), "Place", Reach::Object, true);
        game.Frames();
    };
    place();
    const auto& lens = *game.Get<Camera>("Lens");
    Transform& crumb = *game.Find("Crumb")->transform;
    // Put 1.6 before the lens and a little below its middle, after the lens has found its first
    // place. Placed a second time, the lens has to take the crumb into account.
    crumb.Position(lens.transform->PointToWorld({0, -0.45f, 1.6f}));
    game.Frames();
    place();
    const Vec3 at = lens.WorldToViewport(crumb.Position());
    // Fails only if the crumb is in front, nearer than 2.5 and well within the picture all at
    // once. Farther off or at the edge it may be seen.
    EXPECT_FALSE(at.z > 0 && at.z < 2.5f && std::abs(at.x - 0.5f) < 0.4f && std::abs(at.y - 0.5f) < 0.5f)
        << ToText(at);
}

TEST(Dream, EndsWithTheZoomThatThePlayerChoseThere)
{
    DreamPilot he("Marrow");
    ASSERT_TRUE(he.Deal("slug") && he.BeginChore());
    GameCameraMovement& view = *GameCameraMovement::Instance();
    view.TargetDistance(9);
    he.Wait(1);
    he.Task().ForceComplete();
    ASSERT_TRUE(he.Until(Dreamer::IsDreaming, 30));
    view.TargetDistance(5);
    he.Wait(1);
    // Makes sure that the dream's own zoom had really changed; else finding 9 again at home would
    // prove nothing.
    ASSERT_LT(view.TargetDistance(), 6);
    GameMissionController::Instance()->CompleteCurrentMission();
    ASSERT_TRUE(he.TapUntil(PadButton::South, he.In(StoryPilot::Phase::Deco), 60));
    EXPECT_NEAR(view.TargetDistance(), 9, 0.1f);
}
