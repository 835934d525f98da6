// When a card begins, the player sees at a glance what it has brought, and on a phone he sees the man.
#include "game/camera/GameCameraMovement.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/Scenery.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/ui/ScreenRects.h"
#include "game/decoration/placer/KeptClear.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/hashtags/walk/WalkHashtagFunc.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/missions/actions/GameEntityActionDesign.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/player/PlayerTeleporter.h"
#include "game/player/Players.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "tests/pilots/Foreigner.h"
#include "tests/pilots/PhotoAlbum.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

/// How much of a thing the player sees: nothing lies before it, in the room or on the screen.
float ShareInView(GameEntity& thing)
{
    const Camera& camera = *Camera::Main();
    const std::optional<Rect> place = ScreenRects::Of(thing.GetBoundsSafely());
    // Without a place on the screen there is no area to divide by, and nothing to see.
    if (!place)
        return 0;
    float covered = 0;
    for (const ScreenSpace::Control& control : ScreenSpace::Controls())
        covered += ScreenRects::SharedArea(*place, control.place) / ScreenRects::Area(*place);
    // Controls that overlap each other are counted twice, so covered may exceed 1 and the rest is
    // kept at 0 or more. A thing half shown in the room, with a control over a fifth of its
    // rectangle, comes to 0.5 * 0.8 = 0.4.
    return PhotoAlbum::ShareShown(camera, camera.Aspect(), thing) * std::max(0.0f, 1 - covered);
}

/// What a card has brought into the room.
std::vector<GameEntity*> Gifts(const StoryMissionDesign& card)
{
    std::vector<GameEntity*> gifts;
    const auto& named = GameMissionController::MissionInScene()->KeyObjectives();
    // Passes over as many key objectives as the card lists itself: with two indexes and five key
    // objectives, only those at 2, 3 and 4 are looked at. Of these, inactive things and the
    // player's own entities are left out.
    for (size_t i = card.keyMissionObjectiveIndexes.size(); i < named.size(); ++i)
        if (GameEntity* gift = named[i]->AchieverEntity();
            gift && gift->object->ActiveInHierarchy() && !Players::IsPlayerEntity(gift))
            gifts.push_back(gift);
    return gifts;
}

bool IsBeforeFace(GameEntity& thing)
{
    // The line runs from the middle of a face to the camera. A thing isn't held to be before its
    // own face.
    return std::ranges::any_of(MustSee::Of(MustSee::Face), [&thing](const MustSee& face) {
        return face.whose != &thing &&
            Scenery::SurfaceOf(thing, face.box.center, Camera::Main()->transform->Position());
    });
}

bool HasLineDoneWith(GameEntity* gift)
{
    return std::ranges::any_of(
        GameMissionController::MissionInScene()->Missions(), [gift](const Mission* line) {
            // Only completed lines in which the thing itself is the achiever of an objective
            // count.
            return line->HasCompleted() &&
                std::ranges::any_of(line->Objectives(),
                    [gift](const auto& objective) { return objective->AchieverEntity() == gift; });
        });
}

/// Casts a card, and judges what it has brought.
int Judge(Foreigner& he, StoryMissionDesign* card)
{
    EXPECT_TRUE(he.Cast(card)) << card->Name();
    const std::vector<GameEntity*> gifts = Gifts(*card);
    // Noted right after the cast and by the same index as gifts, since things may fall or walk
    // away during the wait.
    std::vector<float> heights, shares;
    for (GameEntity* gift : gifts) {
        heights.push_back(gift->GetBoundsSafely().Min().y);
        shares.push_back(ShareInView(*gift));
    }
    he.Wait(1.5f);
    he.TakePicture(card->Name());
    for (size_t i = 0; i < gifts.size(); ++i) {
        SCOPED_TRACE(gifts[i]->Name() + " in " + card->Name());
        // The crab and the slug set off at once: they may be behind something by now, or on their way down.
        const bool walks = gifts[i]->GetBelow<WalkHashtagFunc>(true) != nullptr;
        // What walks is judged by what was seen at once, the rest by what is seen after the wait.
        const float share = walks ? shares[i] : ShareInView(*gifts[i]);
        EXPECT_GT(share, 0.4f);
        EXPECT_FALSE(IsBeforeFace(*gifts[i])); // Not sooner: the view comes from whoever was cast.
        // Settling by less than 0.5 is allowed: a thing brought at 1.0 may end at 0.6, but not at
        // 0.4.
        EXPECT_GT(gifts[i]->GetBoundsSafely().Min().y, heights[i] - 0.5f) << "it has fallen down";
        // Forward is a unit vector, so -0.5 means that the front points 30 degrees below the
        // level. Anything steeper counts as lying on its face.
        EXPECT_TRUE(walks || !gifts[i]->Get<KnownByFront>() || gifts[i]->transform->Forward().y > -0.5f)
            << "it lies on its face";
        // The ghost has the bed from the beginning.
        EXPECT_TRUE(card->Name() == "bad" || !HasLineDoneWith(gifts[i])) << "nobody has done anything yet";
        if (std::getenv("SCREEN_PICTURES"))
            std::printf("%s: %.0f %% of %s\n", card->Name().c_str(), share * 100, gifts[i]->Name().c_str());
    }
    // Lets the caller make sure that anything was judged at all, as a card without gifts would
    // pass every check above.
    return static_cast<int>(gifts.size());
}

class Beginnings : public testing::TestWithParam<std::tuple<const char*, Gear>>
{
};

}

TEST_P(Beginnings, ShowWhatTheCardHasBrought)
{
    const auto& [story, gear] = GetParam();
    std::vector<std::string> endings;
    {
        // Lives only in this block, so his game is gone before the endings below start games of
        // their own.
        Foreigner he({LocalizationLanguageTypes::English, gear}, story);
        ASSERT_TRUE(he.GoToTheCards());
        int gifts = 0;
        for (StoryMissionDesign* card : he.Deck().AllStoryMissionDesigns()) {
            if (card->StartActingDesigns().empty())
                continue;
            // Put off until later, since an ending leaves no cards to go back to.
            if (card->Name() == "good" || card->Name() == "bad") {
                endings.push_back(card->Name());
                continue;
            }
            ASSERT_TRUE(he.GoToTheCards());
            gifts += Judge(he, card);
            // Ends the card without playing it.
            for (Mission* child : GameMissionController::MissionInScene()->Missions())
                child->ForceComplete();
            // First on to the phase of completion, then on until it has passed; only then can the
            // next turn go to the cards.
            ASSERT_TRUE(he.GoOn(he.In(StoryPilot::Phase::MissionComplete)) &&
                he.GoOn(std::not_fn(he.In(StoryPilot::Phase::MissionComplete))));
            he.Points().Time(0);
        }
        EXPECT_GT(gifts, 0);
    }
    for (const std::string& ending : endings) { // After each the story is over.
        Foreigner he({LocalizationLanguageTypes::English, gear}, story);
        ASSERT_TRUE(he.GoToTheCards());
        EXPECT_GT(Judge(he, he.Deck().FindStoryMissionDesignByDesignName(ending)), 0);
    }
}

// Four stories with two gears make eight runs, named like AuntPad.
INSTANTIATE_TEST_SUITE_P(Of, Beginnings,
    testing::Combine(
        testing::Values("Morning", "Aunt", "Marrow", "Attic"), testing::Values(Gear::Pad, Gear::Fingers)),
    [](const auto& run) { return std::get<0>(run.param) + ToText(std::get<1>(run.param)); });

TEST(Beginning, ShowsWhatWalksBehindHimWhileNobodySteersHim)
{
    Foreigner he({LocalizationLanguageTypes::English, Gear::Pad}, "Aunt");
    StoryMissionDesign* card = he.Deck().FindStoryMissionDesignByDesignName("dog");
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(card));
    he.Wait(1);
    GameEntity& dog = *Gifts(*card).front();
    const auto lens = [] { return Camera::Main()->transform->Position(); };
    const auto isBehindHim = [&] {
        const Vec3 way = dog.GetBoundsSafely().center - lens();
        // The ray ends at the middle of the dog, so he counts only if he is between the lens and
        // her, not somewhere beyond.
        return Scenery::IsBehindHim({lens(), way.Normalized()}, way.Length());
    };
    const Vec3 head = Player::Instance()->Body()->headRigidbody->Position();
    // Carries the line from the lens past his head on by 1.2, with the height taken out so that it
    // runs level. With the lens at (0, 2, -4) and his head at (0, 1, 0), the dog lands at (0, 0.2,
    // 1.2).
    Vec3 behind = head + Scale(head - lens(), {1, 0, 1}).Normalized() * 1.2f;
    behind.y = 0.2f;
    GameEntityTeleporter::Instance()->TeleportGameEntity(&dog, behind, TeleportReason::Placement);
    he.Wait(0.1f);
    // Makes sure that she is hidden to begin with; otherwise the check after the wait would prove
    // nothing.
    ASSERT_TRUE(isBehindHim());
    // Nothing is steered meanwhile, so the view has to change by itself.
    he.Wait(1.5f);
    he.TakePicture("dog-behind-him");
    EXPECT_FALSE(isBehindHim());
    EXPECT_GT(ShareInView(dog), 0.4f);
}

TEST(Beginning, LeavesHimAWayUpTheWallThatIsNotBehindHisAunt)
{
    Foreigner he({LocalizationLanguageTypes::English, Gear::Pad}, "Aunt");
    StoryMissionDesign* card = he.Deck().FindStoryMissionDesignByDesignName("bad");
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(card));
    const Bounds aunt = Gifts(*card).front()->GetBoundsSafely();
    // Measured from her middle, by her full width and 1.5 more: if she is 0.8 wide he has to be
    // more than 2.3 away, which leaves 1.9 beside her.
    EXPECT_GT(std::abs(aunt.center.x - he.Head().x), aunt.Size().x + 1.5f);
}

TEST(Beginning, ShowsWhatTheCardAsksForBesideTheButtons)
{
    Foreigner he({LocalizationLanguageTypes::English, Gear::Pad}, "Morning");
    ASSERT_TRUE(he.GoToTheCards());
    he.PutMan({0, 3, 2.65f}, Vec3::Right, Vec3::Down); // He hangs from the shelf.
    he.Wait(0.5f);
    // Cast only once he hangs there, so the view has to start from this awkward place.
    ASSERT_TRUE(he.Cast(he.Deck().FindStoryMissionDesignByDesignName("breakfast")));
    he.Wait(3);
    he.TakePicture("breakfast");
    // This is what the card asks for, not a gift, and it has to be seen better than the 0.4 that
    // Judge is content with.
    EXPECT_GT(ShareInView(*GameMissionController::MissionInScene()->KeyAchieverAt(0)), 0.8f);
}

TEST(Beginning, ComesToRestThoughTwoViewsSeemBetterThanEachOther)
{
    Foreigner he({LocalizationLanguageTypes::English, Gear::Pad}, "Aunt");
    ASSERT_TRUE(he.GoToTheCards());
    he.PutMan({3, 0.05f, 0.5f}, Vec3::Right, Vec3::Back);
    he.Wait(0.5f);
    ASSERT_TRUE(he.Cast(he.Deck().FindStoryMissionDesignByDesignName("tidy")));
    he.Wait(4);
    // Noted after 4 seconds, when the view should have found its place.
    const float angle = GameCameraMovement::Instance()->Yaw();
    // Here running out of time is the good result: true would mean that the view has turned by
    // more than 3 again.
    EXPECT_FALSE(he.Until([&] { return std::abs(GameCameraMovement::Instance()->Yaw() - angle) > 3; }, 3));
}

TEST(Beginning, HasNothingOverTheHatch)
{
    Foreigner he({LocalizationLanguageTypes::English, Gear::Pad}, "Marrow");
    ASSERT_TRUE(he.GoToTheCards());
    RoomStorage::Instance()->StartRoom("Attic");
    he.Wait(2);
    GameEntityActionDesign bring;
    bring.actionType = GameEntityActionDesign::ActionType::GiveMerchandise;
    bring.merchandise = PropGame::Load<Merchandise>("props/large/deckchair/2_deckchair");
    // One good place would prove little if the choice differs from time to time, so it is tried
    // thirty times.
    for (int day = 0; day < 30; ++day) {
        GameEntity* deckchair = bring.Action()->DoTo(nullptr, {}).newGameEntities.at(0);
        // Each place that is kept clear in the room is compared with the deckchair's whole box,
        // not just with its middle.
        for (const KeptClear* place : RoomStorage::CurrentRoomInScene()->GetAllBelow<KeptClear>())
            EXPECT_FALSE(place->Box().Overlaps(deckchair->GetBoundsSafely())) << place->Name();
        // Gone at once, so that the next one doesn't have to make room for it.
        DestroyNow(deckchair->object);
    }
}

TEST(Beginning, PutsGiftsTwinsAndWhatIsSentIntoTheRoomOfTheirPlace)
{
    Foreigner he({LocalizationLanguageTypes::English, Gear::Pad}, "Marrow");
    ASSERT_TRUE(he.GoToTheCards());
    RoomStorage::Instance()->StartRoom("Attic");
    he.Wait(2);
    GameEntity* sink = GameEntityStorage::FindByMerchandiseName("fixture_sink", true);
    GameEntityActionDesign bring, copy;
    bring.actionType = GameEntityActionDesign::ActionType::GiveMerchandise;
    bring.merchandise = PropGame::Load<Merchandise>("props/small/plate/0_plate");
    GameEntity* plate = bring.Action()->DoTo(sink, {}).newGameEntities.at(0);
    // The plate was given at the sink, so it has to belong to the sink's room, whichever room is
    // on view.
    EXPECT_EQ(plate->OwnerRoom(), sink->OwnerRoom());
    copy.actionType = GameEntityActionDesign::ActionType::Duplicate;
    // Counted before the copy, so that exactly one more shows that the twin is known, and known
    // only once.
    const size_t known = GameEntityStorage::All().size();
    GameEntity* twin = copy.Action()->DoTo(plate, {plate}).newGameEntities.at(0);
    EXPECT_EQ(twin->OwnerRoom(), sink->OwnerRoom());
    EXPECT_EQ(GameEntityStorage::All().size(), known + 1) << "it wouldn't be saved";
    GameEntity* sent = PropGame::Prop("duck", {0, 1, 0});
    // Given an owner room first, so that the one found at the end comes from the Teleport.
    sent->MoveToRoom(RoomStorage::Instance()->CurrentRoom());
    GameEntityActionDesign send;
    send.actionType = GameEntityActionDesign::ActionType::Teleport;
    send.Action()->DoTo(sent, {sink});
    EXPECT_EQ(sent->OwnerRoom(), sink->OwnerRoom());
}

TEST(Beginning, HasTheStoolBesideWhoIsToSitOnItNotBeforeHim)
{
    Foreigner he({LocalizationLanguageTypes::English, Gear::Pad}, "Aunt");
    StoryMissionDesign* card = he.Deck().FindStoryMissionDesignByDesignName("talk");
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(card));
    // Whoever is to fulfil the first objective of the first line.
    const GameEntity* guest =
        GameMissionController::MissionInScene()->Missions().front()->Objectives().front()->AchieverEntity();
    const Vec3 way = Gifts(*card).front()->transform->Position() - guest->transform->Position();
    // Beside him means further off along x than along z: a way of (0.8, 0, 0.3) passes, (0.3, 0,
    // 0.8) doesn't.
    EXPECT_LT(std::abs(way.z), std::abs(way.x));
}

TEST(Beginning, ShowsHisFaceHoweverTheLastCardHasLeftHim)
{
    const auto angleToLens = [] {
        const PlayerHeadYawToCamera& gaze = *Player::Instance()->GetBelow<PlayerHeadYawToCamera>();
        // 0 when he looks straight into the lens, more than 90 when his face is turned away from
        // it.
        return Angle(
            gaze.headBone->Forward(), Camera::Main()->transform->Position() - gaze.headBone->Position());
    };
    // Once turned about 17 degrees aside, as the arctangent of 0.3 is, and once straight along z.
    for (const float aside : {-0.3f, 0.0f}) {
        SCOPED_TRACE(aside);
        Foreigner he({LocalizationLanguageTypes::English, Gear::Pad}, "Aunt");
        ASSERT_TRUE(he.GoToTheCards());
        Player::Instance()->Get<PlayerTeleporter>()->TeleportTo({1, 0, 0}, Quat::Look({aside, 0, 1}));
        he.Wait(0.1f);
        // He has to start with his face turned away, or the check at the end would hold without
        // any change.
        ASSERT_GT(angleToLens(), 90);
        he.Wait(2);
        ASSERT_TRUE(he.Cast(he.Deck().FindStoryMissionDesignByDesignName("change")));
        he.Wait(1);
        he.TakePicture(Strings::Format("begins-{0:f1}", aside));
        // Below 90 by a margin, so a face seen exactly from the side isn't enough.
        EXPECT_LT(angleToLens(), 80);
    }
}

TEST(Phone, HasNoButtonBeforeHimAtTheRightEndOfARoom)
{
    Foreigner he({LocalizationLanguageTypes::English, Gear::Fingers}, "Aunt");
    Screen::SetResolution(960, 540, false); // There the buttons take more of the width than on a longer one.
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("low")));
    // Three rooms with two places each, both at the same x but at different depths.
    for (const char* room : {"Bedroom", "Kitchen", "Lounge"})
        for (const Vec3 point : {Vec3{3.2f, 0, 0.5f}, {3.2f, 0, -1.5f}}) {
            SCOPED_TRACE(Strings::Format("{0} {1}", room, point));
            RoomStorage::Instance()->StartRoom(room);
            he.Wait(1);
            Player::Instance()->Get<PlayerTeleporter>()->TeleportTo(point, Quat::Identity);
            // Gives the view time to follow him, as the places on the screen are only read
            // afterwards.
            he.Wait(3);
            he.TakePicture(Strings::Format("{0}-{1}", room, point.z));
            const PlayerBody& body = *Player::Instance()->Body();
            // Head, chest and both hands must be free of controls; the feet aren't asked for.
            for (const Rigidbody* part : {body.headRigidbody.Get(), body.chestRigidbody.Get(),
                     body.handRightRigidbody.Get(), body.handLeftRigidbody.Get()})
            {
                // Just the point where the part is, not its whole outline, so a control may still
                // touch the edge of a hand.
                const Vec2 seen = Camera::Main()->WorldToScreen(part->Position()).XY();
                EXPECT_FALSE(std::ranges::any_of(ScreenSpace::Controls(),
                    [seen](const ScreenSpace::Control& control) { return control.place.Contains(seen); }))
                    << part->Name();
            }
        }
}

TEST(Phone, ATagOnTheSideOfTheStickLeadsHimThereAsWell)
{
    Foreigner he({LocalizationLanguageTypes::English, Gear::Fingers}, "Aunt");
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("low")));
    RoomStorage::Instance()->StartRoom("Kitchen");
    he.Wait(3);
    // If several tags show a way, the last one is taken. If none does, the assertion below stops
    // the test before the pointer is used.
    const GameEntityHintDisplayer* tag = nullptr;
    for (const GameEntityHintDisplayer* one : GameEntityHintDisplayer::AllHintDisplayers())
        if (one->WayThere())
            tag = one;
    ASSERT_TRUE(tag);
    const Vec2 at = ScreenRectOf(*tag->coreUiRectTransform).Center();
    // Makes sure that the tag really lies in the left 35 % of the screen, which is below 819 on
    // one that is 2340 wide. Elsewhere the touch wouldn't try what is meant here.
    ASSERT_LT(at.x, Screen::Width() * 0.35f);
    he.Touch(at);
    // The touch alone has to bring him into the next room, as nothing else steers him.
    EXPECT_TRUE(he.Until([] { return RoomStorage::CurrentRoomInScene()->Name() == "Lounge"; }, 12));
}
