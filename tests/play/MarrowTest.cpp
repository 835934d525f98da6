// The cards of the marrow and of the seaside, through the real screens and judged by their real missions.
#include "game/bosses/Boss.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/missions/kinds/MissionPlaceObject.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "game/stories/records/StoryPlayRecordStorage.h"
#include "tests/play/Stagehand.h"
#include "tests/play/StoryPilot.h"

using namespace game;

namespace {

// Plays whole cards of one story through the pad and the physics, then checks the points, the
// texts and the log. A test makes a pilot in one of three houses and calls Plays once for a card;
// that picks the card, runs the deed listed for it and reads the record of the play after the win.
// The deeds act on the mission that is in the scene, so they work only while a card is being
// played. Points carry over from card to card, so the totals that a test expects depend on the
// cards before.
constexpr int bedroom = 0, kitchen = 2;
// The value is the number of taps to the right that the constructor makes, so the order must match
// the screen: LivedIn needs none and MovingDay needs two.
enum House
{
    LivedIn,
    BadNight,
    MovingDay
};

class Gardener : public StoryPilot, Stagehand
{
public:
    explicit Gardener(House house) : StoryPilot("Marrow")
    {
        Wait(4);
        Tap(PadButton::South);
        Wait(2);
        for (int i = 0; i < house; ++i)
            Tap(PadButton::Right);
        TapUntil(PadButton::South, In(Phase::Deco), 30);
    }

    /// From the shop to the next phase but one, with the way of playing that the card asks for.
    void Plays(const std::string& card, Phase next = Phase::Deco)
    {
        // Cards may share a deed, as sun and good do. A new card needs an entry here, because at()
        // throws for a name that isn't in the map.
        static const std::map<std::string, void (Gardener::*)()> deeds{{"water", &Gardener::Water},
            {"sun", &Gardener::LayItOnTheMarrow}, {"sing", &Gardener::Sing},
            {"slug", &Gardener::SeeOffTheSlug}, {"compost", &Gardener::FillTheRings},
            {"tuck", &Gardener::TuckItIn}, {"coffee", &Gardener::DoLaps}, {"sheep", &Gardener::CountSheep},
            {"rival", &Gardener::ShakeTheGnome}, {"good", &Gardener::LayItOnTheMarrow},
            {"bad", &Gardener::ButtTheMarrow}, {"beach", &Gardener::FaceTheSea},
            {"crab", &Gardener::WalkTheCrab}};
        SCOPED_TRACE(card);
        Wait(1);
        // Emptied before each card, so that afterwards the prop points are only what this card
        // gave, while time, goal and energy add up.
        Points().Prop(0);
        ASSERT_TRUE(TapUntil(PadButton::South, In(Phase::MissionSelect), 20));
        // The second call is another try, made only if the first look fails.
        ASSERT_TRUE(LookAt(card) || LookAt(card));
        ASSERT_TRUE(TapUntil(PadButton::South, In(Phase::DoMission), 60));
        Wait(3);
        ASSERT_FALSE(IsDone()) << "it is won before he has moved";
        // Taken while the mission is still in the scene; the record's texts are added after the
        // win, and both are searched for gaps below.
        std::string texts = Lines();
        // The rings come first, since filling them may already win the card, and then its own deed
        // isn't needed. A card whose design has boss plays goes on into a dream, which has to be
        // finished too.
        const auto deed = [&] {
            FillTheRings(); // What the last card has left undone.
            if (!IsDone())
                (this->*deeds.at(card))();
            if (IsDone() && !GameMissionController::DesignInScene()->bossPlays.empty())
                SleepThroughTheDream();
        };
        // A fatal failure only leaves Plays, not the test that called it, which is why the callers
        // wrap it in ASSERT_NO_FATAL_FAILURE.
        ASSERT_TRUE(Win(deed, next)) << Lines();
        const auto record = TempGameData::CurrentStory()->PlayRecordStorage().LastRecord();
        texts += record->Tale() + record->MissionStory();
        EXPECT_EQ(record->MissionDesign()->Name(), card);
        for (const char* gap : {"{", "___", "???"})
            EXPECT_EQ(texts.find(gap), std::string::npos) << texts;
    }

private:
    // Dereferences the mission without a check, so this and all that is built on it need a card in
    // the scene.
    static StoryMission& Card() { return *GameMissionController::MissionInScene(); }
    static GameEntity* Key(int index = 0) { return Card().KeyAchieverAt(index); }
    static GameEntity* Marrow() { return Prop("fixture_marrow"); }
    static std::string Lines()
    {
        std::string lines;
        for (const Mission* child : Card().Missions())
            lines += child->Description() + " " + ToText(child->Progress()) + "\n";
        return lines;
    }
    // IsDone is asked first, so the child is looked up only while the card as a whole is undone. A
    // won card counts as having done each child.
    static Condition Did(int child)
    {
        return [child] { return IsDone() || Card().Missions()[child]->HasCompleted(); };
    }
    // The centre that puts the underside of the prop at the gap above the top of the ground. With
    // the top at 0.9, a prop 0.2 high and a gap of 0.5, that is 0.9 + 0.1 + 0.5 = 1.5.
    static Vec3 Above(GameEntity* ground, GameEntity* prop, float gap = 0)
    {
        const Bounds box = ground->GetBoundsSafely();
        return box.center + Vec3::Up * (box.extents.y + prop->GetBoundsSafely().extents.y + gap);
    }

    void GoTo(const Room* room, GameEntity* luggage = nullptr)
    {
        RoomStorage& house = *RoomStorage::Instance();
        if (house.CurrentRoom() != room) {
            house.StartRoom(house.GetRoomIndex(room));
            Wait(3);
        }
        // Luggage from another room is brought along and put in the open at a fixed place; what is
        // here already stays where it is.
        if (luggage && luggage->OwnerRoom() != room) {
            luggage->MoveToRoom(house.CurrentRoom());
            Move(luggage, {2, 1, -1.5f});
            Wait(1);
        }
    }
    void GoTo(int room, GameEntity* luggage = nullptr)
    {
        // The constants bedroom and kitchen are indices into this list.
        GoTo(RoomStorage::Instance()->Rooms()[room].Get(), luggage);
    }
    /// For a little longer than a child must be held.
    void HoldAt(GameEntity* prop, const Place& place, Quat rotation = Quat::Identity)
    {
        // The condition does the work: each time it is asked it puts the prop back, and it answers
        // false so that the hold runs its full time. The place is asked anew each time, so it
        // follows a target that moves.
        Until(
            [&] {
                // Once the card is over or the room is changing, the prop is left alone.
                if (!In(Phase::DoMission)() || RoomStorage::Instance()->IsChangingRoom())
                    return true;
                prop->transform->Rotation(rotation);
                Body(prop).Rotation(rotation);
                Move(prop, place());
                return false;
            },
            2.6f);
    }
    void DropOn(GameEntity* prop, GameEntity* target, const Condition& isEnough)
    {
        // At most 12 drops, and the condition is asked before each one, so nothing falls if it is
        // met already.
        for (int i = 0; i < 12 && !isEnough(); ++i) {
            Move(prop, Above(target, prop, 0.6f));
            Body(prop).Velocity(Vec3::Down * 3); // Some hang in the air.
            Wait(0.8f);
        }
    }
    /// Fetches it to the open floor first.
    void PickUp(GameEntity* prop)
    {
        // He is put at a fixed place first, because the prop is then placed relative to his head.
        PutMan({1.5f, 0.05f, -2}, Vec3::Left);
        Wait(1);
        Move(prop, Head() + Vec3(-0.5f, 0.2f, 0.5f));
        Wait(0.5f);
        Grab(prop, 20);
    }
    void LetGo()
    {
        // Both shoulder buttons are tapped, so it doesn't matter which hand has hold of it.
        Tap(PadButton::RightShoulder);
        Tap(PadButton::LeftShoulder);
    }
    static Quat UpsideDown() { return Quat::AngleAxis(180, Vec3::Right); }

    /// The bosses have their own tests.
    void SleepThroughTheDream()
    {
        // The boss may appear some time after the card is done, and it is completed only once it
        // says it is ready.
        ASSERT_TRUE(Until([] { return Boss::Instance() && Boss::Instance()->ReadyToPlay(); }, 30));
        Boss::Instance()->ForceComplete();
        Until(In(Phase::MissionComplete), 30);
    }
    void Water()
    {
        GoTo(kitchen, Key());
        HoldAt(
            Key(), [] { return Above(Marrow(), Key(), 0.5f); }, UpsideDown());
    }
    void LayItOnTheMarrow()
    {
        GoTo(kitchen, Key());
        HoldAt(Key(), [] { return Above(Marrow(), Key()); });
    }
    void Sing()
    {
        GoTo(kitchen, Key());
        DropOn(Key(), Prop("fixture_sink"), IsDone);
    }
    void SeeOffTheSlug()
    {
        GoTo(kitchen, Key());
        PickUp(Key());
        // He keeps hold of it for a while before it is dropped on the second key thing.
        Wait(2.2f);
        LetGo();
        DropOn(Key(), Key(1), IsDone);
    }
    void FillTheRings()
    {
        // Shifts each thing after the first sideways, so that it doesn't land inside the one
        // before: the first is held at 0 and the later ones at 0.55 from the middle of their ring.
        float side = 0;
        for (Mission* child : Mission::List(Card().Missions()))
            if (auto* put = child->As<MissionPlaceObject>(); put && !put->HasCompleted()) {
                GameEntity* prop = put->placeObjective->AchieverEntity();
                // Goes to the room of the ring, not of the thing, and brings the thing along.
                GoTo(Room::FindOwnerRoom(put->Destination()), prop);
                const Vec3 ring = put->Destination()->transform->Position();
                HoldAt(prop,
                    At(ring +
                        Vec3(std::exchange(side, 0.55f), prop->GetBoundsSafely().extents.y + 0.05f, 0)));
            }
    }
    void TuckItIn()
    {
        GoTo(kitchen, Key());
        HoldAt(Key(), [] { return Above(Marrow(), Key()); });
        // The cover is laid on first, then he crawls to the marrow until the second child is done;
        // the rest of the card gets a little time of its own.
        Crawl(At(Marrow()), Did(1), 30);
        Until(IsDone, 8);
    }
    void DoLaps()
    {
        GoTo(kitchen, Key());
        PickUp(Key());
        // One call is a crawl to the left and one to the right with the key thing in his hand.
        // Each ends early when the card does.
        for (const float x : {-3.0f, 3.0f})
            Crawl(
                At({x, 0, -2}), [] { return !In(Phase::DoMission)(); }, 5);
    }
    void CountSheep()
    {
        GoTo(bedroom, Key());
        PutMan({-1, 0.05f, -1}, Vec3::Left);
        Wait(2);
        // A kick can miss, so there are up to eight, each with the thing laid afresh beside his
        // right foot.
        for (int kicks = 0; kicks < 8 && !Did(0)(); ++kicks) {
            Move(Key(), Man().Body()->footRightRigidbody->Position() + Vec3(0.5f, 0.2f, 0));
            Wait(0.4f);
            // The trigger is held for the swing and then released, and the long wait lets the
            // thing come to rest before the next kick.
            Axis(PadAxis::RightTrigger, 1);
            Wait(0.35f);
            Axis(PadAxis::RightTrigger, 0);
            Wait(2.5f);
        }
        HoldAt(Key(), [] { return Above(Prop("fixture_bed"), Key(), 0.5f); });
    }
    void ShakeTheGnome()
    {
        GoTo(kitchen, Key());
        HoldAt(Key(), At({3.3f, 0.6f, -2.3f}), UpsideDown());
    }
    void ButtTheMarrow()
    {
        GoTo(kitchen);
        for (int butts = 0; butts < 5 && !IsDone(); ++butts) {
            // Measured anew for each butt, as the last one may have shifted the marrow. He starts
            // 1.3 before its near side and crawls at its middle, so with that side at z = 2 he
            // starts from 0.7.
            const Bounds box = Marrow()->GetBoundsSafely();
            PutMan({box.center.x, 0.05f, box.Min().z - 1.3f}, Vec3::Forward);
            Wait(1);
            Crawl(At(box.center), IsDone, 2.5f);
        }
    }
    void FaceTheSea()
    {
        GoTo(Key()->OwnerRoom());
        // Crawling there is for the first child only; then he stays put and waits for the card to
        // finish.
        Crawl(At(Key()), Did(0), 30);
        Until(IsDone, 8);
    }
    void WalkTheCrab()
    {
        GoTo(Key()->OwnerRoom());
        // One pat is picking it up and letting it go. Once the second child is done, the rest is
        // waiting.
        for (int pats = 0; pats < 4 && !Did(1)(); ++pats) {
            PickUp(Key());
            LetGo();
        }
        Until(IsDone, 30);
    }
};

}

TEST(Marrow, RestingWhenTiredWinsFirstPrize)
{
    // Made before the pilot, so that it also hears what is logged while he starts up.
    LogRecorder log(LogRecorder::Loud);
    Gardener he(LivedIn);
    // Time, goal and energy are running totals, and prop is what that card alone gave. Water, for
    // example, brings the goal from 0 to 5 and costs one energy, from 2 to 1.
    const struct
    {
        const char* card;
        int time, goal, energy, prop;
    } days[] = {{"coffee", 1, 0, 2, 2}, {"water", 2, 5, 1, 2}, {"slug", 4, 11, -1, 3}, {"tuck", 5, 11, 1, 2},
        {"rival", 6, 11, 0, 2}, {"sing", 7, 14, -1, 2}, {"sheep", 9, 14, 1, 3}, {"sun", 11, 20, -1, 3}};
    for (const auto& day : days) {
        ASSERT_NO_FATAL_FAILURE(he.Plays(day.card));
        const StoryPoints& points = he.Points();
        EXPECT_EQ(std::tuple(points.Time(), points.Goal(), points.Energy(), points.Prop()),
            std::tuple(day.time, day.goal, day.energy, day.prop))
            << day.card;
    }
    ASSERT_NO_FATAL_FAILURE(he.Plays("good", Gardener::Phase::Ending));
    EXPECT_GT(he.Prop("fixture_marrow")->GetBoundsSafely().Size().x, 1.5f);
    EXPECT_EQ(log.Count(LogKind::Warning) + log.Count(LogKind::Error), 0);
}

TEST(Marrow, WorkingFirstIsHighlyCommended)
{
    LogRecorder log(LogRecorder::Loud);
    Gardener he(MovingDay);
    ASSERT_FALSE(he.Prop("1_broom")) << "he has only boxes to cast";
    // These are the eight cards of the first test with compost added, in another order and another
    // house. There the goal came to 20, here it is 10.
    for (const char* card : {"sun", "water", "slug", "rival", "sing", "compost", "tuck", "coffee", "sheep"})
        ASSERT_NO_FATAL_FAILURE(he.Plays(card));
    EXPECT_EQ(he.Points().Goal(), 10);
    ASSERT_NO_FATAL_FAILURE(he.Plays("bad", Gardener::Phase::Ending));
    EXPECT_EQ(log.Count(LogKind::Warning) + log.Count(LogKind::Error), 0);
}

TEST(Marrow, TheSeasideUsesUpTime)
{
    LogRecorder log(LogRecorder::Loud);
    Gardener he(BadNight);
    for (StoryMissionDesign* card : TempGameData::CurrentStory()->MissionDesignStorage()->missionDesigns)
        EXPECT_TRUE(card->Playable()) << card->Name();
    for (const char* card : {"beach", "crab"})
        ASSERT_NO_FATAL_FAILURE(he.Plays(card));
    // Both cards together take 2 of the time and add nothing to the goal.
    EXPECT_EQ(std::pair(he.Points().Time(), he.Points().Goal()), std::pair(2, 0));
    EXPECT_EQ(log.Count(LogKind::Warning) + log.Count(LogKind::Error), 0);
}
