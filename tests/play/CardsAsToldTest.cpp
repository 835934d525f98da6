// What a card shows is what it asks for, and what came of it is told as it was.
#include "engine/core/Census.h"
#include "engine/core/SceneData.h"
#include "engine/rendering/Peepholes.h"
#include "framework/wiring/TransitionManager.h"
#include "game/camera/rigs/ClearView.h"
#include "game/camera/sight/Scenery.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/sensing/GameEntityWaypoint.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/hashtags/looks/PartHashtagPart.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/missions/kinds/MissionPlaceObject.h"
#include "game/player/PlayerEntities.h"
#include "game/player/PlayerTeleporter.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/stories/actings/StoryMissionActingDisplayer.h"
#include "tests/pilots/Foreigner.h"
#include "tests/pilots/Stagehand.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

class Reader : public Foreigner
{
public:
    explicit Reader(const std::string& scene, Gear gear = Gear::Pad)
        : Foreigner({LocalizationLanguageTypes::English, gear}, scene)
    {
        EXPECT_TRUE(GoToTheCards());
    }

    bool Cast(std::string_view card)
    {
        return Foreigner::Cast(Deck().FindStoryMissionDesignByDesignName(card));
    }
    void Win()
    {
        for (Mission* line : GameMissionController::MissionInScene()->Missions())
            line->ForceComplete();
        EXPECT_TRUE(GoOn(In(Phase::MissionComplete)) && GoOn(std::not_fn(In(Phase::MissionComplete))));
        Points().Time(0);
    }
    static long LinesTold()
    {
        return std::ranges::count_if(Scenes::FindAll<StoryMissionActionDisplayer>(),
            [](const auto* line) { return line->Transition()->IsInOrTransitionIn(); });
    }
    /// Seconds until its page goes, if he presses as the last line comes, and if he is hasty also before.
    float GoesOnAfter(std::string_view card, long lines, bool isHasty)
    {
        EXPECT_TRUE(Cast(card));
        for (Mission* line : GameMissionController::MissionInScene()->Missions())
            line->ForceComplete();
        EXPECT_TRUE(GoOn(In(Phase::MissionComplete)));
        Wait(5);
        Touch(Middle(*Widget("Continue")));
        Wait(0.1f);
        const auto paper = [] {
            return ScreenRectOf(*Scenes::FindAll<StoryMissionActingDisplayer>().at(0)->Get<RectTransform>());
        };
        const float height = paper().height;
        EXPECT_LT(LinesTold(), lines);
        if (isHasty)
            Touch(Middle(*Widget("Continue")));
        EXPECT_TRUE(Until([lines] { return LinesTold() == lines; }, isHasty ? 0.5f : 10));
        Wait(0.1f);
        EXPECT_NEAR(paper().height, height, 1) << "the words leap";
        Touch(Middle(*Widget("Continue")));
        const float start = Time::Now();
        EXPECT_TRUE(Until([this] { return !In(Phase::MissionComplete)() || !Widget("Continue"); }, 8));
        return Time::Now() - start;
    }
    static Mission& Line(size_t index) { return *GameMissionController::MissionInScene()->Missions()[index]; }
    static int Arrows()
    {
        int arrows = 0;
        for (const UiImage* image : Scenes::FindAll<UiImage>())
            arrows += image->Name() == "Way" && image->Enabled();
        return arrows;
    }
};

}

TEST(CardsAsTold, AnArrowLeadsToATagsThingWhileThatIsOffTheScreen)
{
    Reader he("Morning");
    ASSERT_TRUE(he.Cast("good"));
    for (const auto& [zoom, arrows] : {std::pair{PadButton::Up, 1}, {PadButton::Down, 0}}) {
        he.Hold(zoom);
        he.Wait(4);
        he.Hold(zoom, false);
        EXPECT_EQ(he.Arrows(), arrows);
    }
}

TEST(CardsAsTold, AnArrowLeadsFromATagToItsThingBehindAButton)
{
    Reader he("Morning", Gear::Fingers);
    ASSERT_TRUE(he.Cast("dress"));
    he.Wait(1);
    GameEntity* clothes = GameMissionController::MissionInScene()->KeyAchieverAt(0);
    for (const auto& [spot, arrows] :
        {std::pair{he.Middle(*he.Widget("Grab")), 1}, {Vec2(Screen::Width(), Screen::Height()) / 2, 0}})
    {
        const Ray ray = Camera::Main()->ScreenRay(spot);
        Stagehand::Move(clothes, ray.origin + ray.direction * 5);
        he.Wait(0.1f);
        EXPECT_EQ(he.Arrows(), arrows);
    }
}

TEST(CardsAsTold, ATagStaysClearOfTheListAndTheButtonsWhereverItsThingIs)
{
    for (const Gear gear : {Gear::Pad, Gear::Fingers}) {
        SCOPED_TRACE(static_cast<int>(gear));
        Reader he("Morning", gear);
        ASSERT_TRUE(he.Cast("dress"));
        he.Wait(1);
        GameEntity* clothes = GameMissionController::MissionInScene()->KeyAchieverAt(0);
        for (const Vec3 place : {Vec3{-4, 2.6f, 1}, {4, 2.6f, 1}, {-4, 0.3f, -3}, {4, 0.3f, -3}}) {
            Stagehand::Move(clothes, place);
            he.Wait(0.1f);
            const auto& labels = GameEntityHintDisplayer::AllHintDisplayers();
            const auto label = std::ranges::find_if(labels, [clothes](const GameEntityHintDisplayer* each) {
                return each->IsVisible() && each->TargetGameEntity() == clothes;
            });
            ASSERT_NE(label, labels.end());
            const Rect tag = ScreenRectOf(*(*label)->coreUiRectTransform);
            EXPECT_GT(tag.width, 50);
            for (const SceneObject* control : Census::WithTag(Tags::NumberOf("Control"))) {
                const Rect taken = ScreenRectOf(*control->Get<RectTransform>());
                EXPECT_FALSE(control->ActiveInHierarchy() && taken.Overlaps(tag))
                    << control->Name() << ToText(taken) << " at " << ToText(place) << ToText(tag);
            }
        }
    }
}

TEST(CardsAsTold, ATagAtTheDoorLeadsToWhatIsStillAskedForInAnotherRoom)
{
    Reader he("Aunt");
    ASSERT_TRUE(he.Cast("low"));
    GameEntity* light = he.Line(0).Objectives().at(0)->AchieverEntity();
    const auto tag = [light]() -> std::optional<Vec3> {
        for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
            if (label->IsVisible() && label->TargetGameEntity() == light)
                return label->gameEntityWaypoint->transform->Position();
        return std::nullopt;
    };
    RoomStorage::Instance()->StartRoom("Kitchen");
    he.Wait(2.5f);
    ASSERT_TRUE(tag());
    EXPECT_GT(std::abs(tag()->x), 3.9f) << ToText(*tag());
    RoomStorage::Instance()->StartRoom("Lounge");
    he.Wait(2.5f);
    ASSERT_TRUE(tag());
    EXPECT_LT(Distance(*tag(), light->GetBoundsSafely().center), 0.3f);
    he.Line(0).ForceComplete();
    RoomStorage::Instance()->StartRoom("Kitchen");
    he.Wait(2.5f);
    EXPECT_FALSE(tag());
}

TEST(CardsAsTold, TheSlugEndsOnTheMarrowWhicheverRoomItWasIn)
{
    Reader he("Marrow");
    ASSERT_TRUE(he.Cast("slug"));
    const Ref<GameEntity> slug = he.Prop("card_slug"), marrow = he.Prop("fixture_marrow");
    slug->MoveToRoom(RoomStorage::Instance()->FindRoom("Bedroom"));
    for (Mission* line : GameMissionController::MissionInScene()->Missions())
        line->ForceComplete();
    ASSERT_TRUE(he.GoOn(he.In(Reader::Phase::MissionComplete)));
    ASSERT_TRUE(he.GoOn(std::not_fn(he.In(Reader::Phase::MissionComplete))));
    ASSERT_TRUE(slug && marrow);
    EXPECT_EQ(slug->OwnerRoom(), marrow->OwnerRoom());
    const Vec3 offset = slug->GetBoundsSafely().center - marrow->GetBoundsSafely().center;
    EXPECT_GT(offset.y, 0.1f);
    EXPECT_LT(offset.Length(), 0.8f);
}

TEST(CardsAsTold, WhatLiesOnTheMarrowDoesNotHoverAboveItsCorners)
{
    Reader he("Marrow");
    ASSERT_TRUE(he.Cast("sing"));
    RoomStorage::Instance()->StartRoom("Kitchen");
    he.Wait(1);
    const Bounds solid = he.Prop("fixture_marrow")->GetBoundsSafely();
    constexpr float outward = 0.7f, gap = 0.3f;
    for (const float x : {-outward, 0.0f, outward})
        for (const float z : {-outward, 0.0f, outward}) {
            const Vec3 spot = solid.center + Scale(solid.extents, {x, 1, z});
            EXPECT_LT(Scenery::FirstAlong({spot + Vec3::Up * 0.01f, Vec3::Down}, 1).distance,
                0.01f + gap * solid.Size().y)
                << x << " " << z;
        }
}

TEST(CardsAsTold, NothingIsDoneBeforeHeHasMovedInAnEmptyRoomOrALitOne)
{
    Reader he("Aunt");
    const std::vector<Ref<GameEntity>> props = GameEntityStorage::ActiveAll();
    for (GameEntity* prop : props)
        if (prop->IsPlaceable())
            Destroy(prop->object);
    ASSERT_TRUE(he.Cast("change"));
    he.Wait(2);
    EXPECT_EQ(he.Line(0).Progress(), 0) << he.Line(0).Description();

    he.Line(0).ForceComplete(), he.Line(1).ForceComplete();
    ASSERT_TRUE(he.GoOn(he.In(Reader::Phase::MissionComplete)) && he.GoToTheCards() && he.Cast("low"));
    he.Wait(2);
    EXPECT_LT(he.Line(0).Progress(), 1) << he.Line(0).Description();
}

TEST(CardsAsTold, TheLightsThatHeHasPutOutStayOutWhenHeCrawlsOverTheSwitchAgain)
{
    Reader he("Aunt");
    ASSERT_TRUE(he.Cast("low"));
    RoomStorage::Instance()->StartRoom("Lounge");
    he.Wait(2);
    GameEntity& wallSwitch = *he.Line(0).Objectives().front()->AchieverEntity();
    auto* button = wallSwitch.TryGetHashtagFunction<ButtonHashtagFunc>();
    button->TurnOff();
    ASSERT_TRUE(he.Until([&] { return he.Line(0).OverrideProgress() >= 1; }, 5));
    he.Wait(2);
    const Vec3 place = wallSwitch.transform->Position();
    he.PutMan(place + Vec3{0, -0.8f, -0.1f}, Vec3::Up, Vec3::Back);
    he.Push({0, 1});
    EXPECT_FALSE(he.Until([&] { return button->CurrentButtonStep() > 0; }, 6));
}

TEST(CardsAsTold, TheLampThatHisHeadHasBrushedPastIsTouched)
{
    Reader he("Morning");
    ASSERT_TRUE(he.Cast("good"));
    const Vec3 lamp = he.Prop("fixture_pendant")->GetBoundsSafely().center;
    he.PutMan({lamp.x - 1.6f, 3.99f, lamp.z - 0.35f}, Vec3::Right, Vec3::Down);
    he.Push({1, 0});
    EXPECT_TRUE(he.Until([&] { return he.Line(0).HasCompleted(); }, 8));
    he.Until([&] { return he.Head().x > lamp.x + 1.2f; }, 6);
    EXPECT_TRUE(he.Line(0).HasCompleted());
    he.Push({});
    EXPECT_TRUE(he.Until(he.In(Reader::Phase::MissionComplete), 4));
}

TEST(CardsAsTold, TheAuntWhoseStoryItIsAndTheBearInHisArmsAreShownWithHimHeadsAndAll)
{
    const struct
    {
        const char *scene, *card;
        int other;  ///< Among what the card is about.
        Vec3 aside; ///< Of the other.
    } cases[] = {{"Aunt", "good", 1, {0.3f, 0, -1.2f}}, {"Attic", "covers", 0, {-0.1f, 0, 0.5f}}};
    for (const auto& [scene, card, which, aside] : cases) {
        SCOPED_TRACE(card);
        Reader he(scene);
        ASSERT_TRUE(he.Cast(card));
        GameEntity* other = GameMissionController::MissionInScene()->KeyAchieverAt(which);
        ASSERT_TRUE(other);
        Player::Instance()->Get<PlayerTeleporter>()->TeleportTo(
            other->transform->Position() + aside, Quat::Identity);
        he.Wait(1);
        for (Mission* line : GameMissionController::MissionInScene()->Missions())
            line->ForceComplete();
        ASSERT_TRUE(he.GoOn(he.In(Reader::Phase::MissionComplete)));
        he.Wait(3);
        he.TakePicture(card);
        int seen = 0;
        for (const MustSee::Kind kind : {MustSee::HisFace, MustSee::Face})
            for (const MustSee& face : MustSee::Of(kind))
                if (const std::optional<Rect> place = ScreenRects::Of(face.box);
                    place && (kind == MustSee::HisFace || face.whose == other))
                    seen += Screen::SafeArea().Contains(place->Center()) && ScreenSpace::IsFree(*place);
        EXPECT_EQ(seen, 2);
        EXPECT_TRUE(
            std::ranges::any_of(Scenes::FindAll<GameEntitiesFocusCameraRig>(), [&](const auto* closeUp) {
                return closeUp->Weight() > 0.5f &&
                    std::ranges::count(closeUp->GameEntities(), Ref(other)) > 0;
            }));
    }
}

TEST(CardsAsTold, TheNoticeThatAllIsDonePopsUpBesideHisFace)
{
    for (const float aside : {-1.2f, 0.0f, 1.2f}) {
        SCOPED_TRACE(aside);
        Reader he("Aunt", Gear::Fingers);
        ASSERT_TRUE(he.Cast("dust"));
        he.PutMan({aside, 3.99f, 0.5f}, Vec3::Right, Vec3::Down);
        he.Wait(2);
        GameEntity* teddy = GameMissionController::MissionInScene()->KeyAchieverAt(0);
        PlayerObjectPicker& hand = *Player::Instance()->ObjectsPicker()->ObjectPickers().front();
        Stagehand::Move(teddy, hand.transform->Position());
        hand.attacher->Attach(&Stagehand::Body(teddy)); // More can be done now, for which there are buttons.
        he.Wait(0.5f);
        EXPECT_TRUE(he.Widget("Turn"));
        for (Mission* line : GameMissionController::MissionInScene()->Missions())
            line->ForceComplete();
        const std::vector<RectTransform*> all = Scenes::FindAll<RectTransform>();
        const RectTransform& banner = **std::ranges::find_if(all, [](const RectTransform* one) {
            return one->Name() == "Banner" && one->object->Parent()->Name() == "Done";
        });
        float hidden = 0;
        for (int i = 0; i < 60; ++i) {
            he.Step();
            const Rect place = ScreenRectOf(banner);
            if (place.height > 0.9f * banner.Size().y)
                hidden = std::max(hidden, ScreenSpace::HiddenBy(place, MustSee::HisFace | MustSee::Limb));
        }
        he.TakePicture("done");
        EXPECT_LT(hidden, 0.1f);
    }
}

TEST(CardsAsTold, TheCoffeeThatHasRolledAwayFromHimIsShownBesideHisFace)
{
    Reader he("Marrow");
    ASSERT_TRUE(he.Cast("coffee"));
    GameEntity* coffee = GameMissionController::MissionInScene()->KeyAchieverAt(0);
    ASSERT_TRUE(coffee);
    he.PutMan({0.4f, 0.05f, 1.03f}, Quat::Euler(0, 350, 0) * Vec3::Forward);
    he.Wait(0.7f);
    Stagehand::Move(coffee, he.Head() + Quat::Euler(0, 160, 0) * Vec3{0, 0.1f, 0.6f});
    he.Wait(1.2f);
    for (Mission* line : GameMissionController::MissionInScene()->Missions())
        line->ForceComplete();
    ASSERT_TRUE(he.GoOn(he.In(Reader::Phase::MissionComplete)));
    he.Wait(3.5f);
    const Camera& camera = *Camera::Main();
    const Vec3 lens = camera.transform->Position();
    const auto isFree = [&](Vec3 way) {
        constexpr Rect besidePapers{0.02f, 0.26f, 0.6f, 0.6f};
        const Vec3 at = camera.WorldToViewport(lens + way);
        return at.z > 0 && besidePapers.Contains(at.XY());
    };
    const auto gaze = Player::Instance()->GetBelow<PlayerHeadYawToCamera>();
    EXPECT_GT(Scenery::ShareOfHisFace(*PlayerEntities::HisHead(), *gaze, lens, isFree), 0.3f);
    EXPECT_GT(Scenery::ShareSeen(*coffee, lens, isFree), 0.3f);
    EXPECT_TRUE(std::ranges::any_of(Scenes::FindAll<GameEntitiesFocusCameraRig>(), [&](const auto* closeUp) {
        return closeUp->Weight() > 0.5f && std::ranges::count(closeUp->GameEntities(), Ref(coffee)) > 0;
    })) << "it is there by chance";
}

TEST(CardsAsTold, AMarrowThatIsGivenEyesIsSeenFromTheirSideAndStaysAsItStood)
{
    Reader he("Marrow");
    ASSERT_TRUE(he.Cast("tuck"));
    RoomStorage::Instance()->StartRoom("Kitchen");
    he.Wait(3);
    const GameEntity* marrow = he.Prop("fixture_marrow");
    marrow->transform->Rotation(Quat::Euler(0, 120, 0));
    he.Wait(0.5f);
    const Quat stood = marrow->transform->Rotation();
    for (Mission* line : GameMissionController::MissionInScene()->Missions())
        line->ForceComplete();
    ASSERT_TRUE(he.GoOn(he.In(Reader::Phase::MissionComplete)));
    float aside = 180, turned = 0;
    ASSERT_TRUE(he.GoOn([&] {
        const Vec3 way = Camera::Main()->transform->Position() - marrow->transform->Position();
        aside = std::min(aside, Angle(marrow->transform->Forward(), way));
        turned = std::max(turned, Angle(marrow->transform->Rotation(), stood));
        return !he.In(Reader::Phase::MissionComplete)();
    }));
    EXPECT_LT(aside, 75);
    EXPECT_LT(turned, 1);
}

TEST(CardsAsTold, TheMarrowIsGivenItsPrizeFromBeforeItAndLooksAtThePlayer)
{
    for (const int growth : {10, 22}) {
        SCOPED_TRACE(growth);
        Reader he("Marrow");
        RoomStorage::Instance()->StartRoom("Kitchen");
        he.Wait(3);
        GameEntity* marrow = he.Prop("fixture_marrow");
        marrow->HashtagContainer()->AddHashtag(PropGame::Load<Hashtag>("hashtags/eyes"));
        for (int i = 0; i < growth; ++i)
            marrow->HashtagContainer()->AddHashtag(PropGame::Load<Hashtag>("hashtags/bigger"));
        he.Wait(2);
        RoomStorage::Instance()->StartRoom("Bedroom");
        he.Wait(3);
        ASSERT_TRUE(he.Cast("good"));
        ASSERT_EQ(RoomStorage::CurrentRoomInScene()->Name(), "Kitchen") << "the show is held there";
        GameEntity* rosette = he.Prop("card_rosette");
        EXPECT_LT(rosette->GetBoundsSafely().center.z, marrow->GetBoundsSafely().center.z);
        const float front = marrow->GetBoundsSafely().Min().z;
        Player::Instance()->Teleporter()->TeleportTo({0.9f, 0, front - 0.4f}, Quat::Look(Vec3::Left));
        Stagehand::Move(rosette, {0.2f, 0.3f, front - 0.4f});
        he.Wait(1);
        for (Mission* line : GameMissionController::MissionInScene()->Missions())
            line->ForceComplete();
        ASSERT_TRUE(he.GoOn(he.In(Reader::Phase::MissionComplete)));
        he.Read("prize", 5);
        constexpr Rect free{0, 0.27f, 0.62f, 0.6f}; // Paper, photograph and numbers lie over the rest.
        const auto eyes = marrow->GetAllBelow<PartHashtagPiece>();
        EXPECT_EQ(eyes.size(), 2);
        for (const PartHashtagPiece* eye : eyes)
            EXPECT_TRUE(free.Contains(
                Camera::Main()->WorldToViewport(eye->GetBelow<MeshRenderer>()->Bounds().center).XY()));
    }
}

TEST(CardsAsTold, TheFaceOfTheSunIsSeenOnceTheWordsComeToItThoughTheMarrowHasGrownBeforeIt)
{
    Reader he("Marrow");
    ASSERT_TRUE(he.Cast("sun"));
    const auto& asked = he.Line(0).Objectives();
    const Ref<GameEntity> sun = asked[0]->AchieverEntity(), marrow = asked[1]->AchieverEntity();
    ASSERT_TRUE(sun && marrow);
    RoomStorage::Instance()->StartRoom("Kitchen");
    he.Wait(1);
    sun->MoveToRoom(marrow->OwnerRoom());
    const Vec3 middle = marrow->GetBoundsSafely().center;
    Stagehand::Move(sun, middle + Vec3{-0.4f, 0, 1});
    he.PutMan({middle.x - 1.2f, 0.05f, middle.z + 0.8f}, Vec3::Back);
    he.Wait(1);
    for (Mission* line : GameMissionController::MissionInScene()->Missions())
        line->ForceComplete();
    ASSERT_TRUE(he.GoOn(he.In(Reader::Phase::MissionComplete)));
    const auto showsSun = [&] {
        return std::ranges::any_of(Scenes::FindAll<GameEntitiesFocusCameraRig>(), [&](const auto* closeUp) {
            return closeUp->Weight() > 0.5f && !closeUp->GameEntities().empty() &&
                closeUp->GameEntities().front() == sun;
        });
    };
    ASSERT_TRUE(he.GoOn(showsSun));
    const auto isSeen = [&] {
        return Scenery::ShareOfFaceCovered(*sun, Camera::Main()->transform->Position()) < 0.5f;
    };
    EXPECT_TRUE(he.Until(isSeen, 3));
}

TEST(CardsAsTold, TheBedOnWhichTheNamedBreakfastLiesIsShownWhole)
{
    Reader he("Morning");
    ASSERT_TRUE(he.Cast("breakfast"));
    GameEntity *food = GameMissionController::MissionInScene()->KeyAchieverAt(0),
               *bed = he.Prop("fixture_bed");
    ASSERT_TRUE(food && bed);
    const Vec3 middle = bed->GetBoundsSafely().center;
    he.PutMan({middle.x, 0.75f, middle.z}, Vec3::Right);
    Stagehand::Body(food).Kinematic(true);
    const Hit blanket = Physics::Raycast({middle.x + 0.5f, 1.5f, middle.z + 0.6f}, Vec3::Down, 1.5f);
    Stagehand::Move(food, blanket.point + Vec3::Up * food->GetBoundsSafely().extents.y);
    for (Mission* line : GameMissionController::MissionInScene()->Missions())
        line->ForceComplete();
    ASSERT_TRUE(he.GoOn(he.In(Reader::Phase::MissionComplete)));
    he.Wait(2);
    for (int i = 0; i < 20; ++i) {
        he.Wait(0.05f);
        Camera::BeforeDrawing.Raise(Camera::Main());
        const bool isCut = Peepholes::IsCut(bed->object);
        Camera::AfterDrawing.Raise(Camera::Main());
        ASSERT_FALSE(isCut) << "his feet would be seen through its end";
    }
}

TEST(CardsAsTold, WhatAResultHasMadeStaysInSightWhileItTellsOnAndTheNextThingLandsBesideIt)
{
    Reader he("Marrow");
    ASSERT_TRUE(he.Cast("compost"));
    const Ref<GameEntity> apple = GameMissionController::MissionInScene()->KeyAchieverAt(0),
                          cushion = GameMissionController::MissionInScene()->KeyAchieverAt(1);
    Stagehand::Move(apple, {2.4f, 0.3f, -0.5f}); // Far from where the marrow lies in its room.
    Stagehand::Move(cushion, {0.9f, 0.3f, -0.5f});
    he.Wait(1);
    for (Mission* line : GameMissionController::MissionInScene()->Missions())
        line->ForceComplete();
    ASSERT_TRUE(he.GoOn(he.In(Reader::Phase::MissionComplete)));
    // The apple is gone, the cushion has moved, and then the marrow is about to grow in another room.
    for (const long lines : {2, 3, 4}) {
        ASSERT_TRUE(he.Until(
            [lines] {
                return lines == 4 ? RoomStorage::Instance()->IsChangingRoom() : Reader::LinesTold() == lines;
            },
            20));
        if (lines < 4)
            he.Wait(0.6f);
        const GameEntity* mushroom = he.Prop("0_mushroom");
        const Vec3 lens = Camera::Main()->transform->Position();
        const auto isFree = [&](Vec3 way) {
            constexpr Rect besidePapers{0.02f, 0.26f, 0.6f, 0.6f};
            return besidePapers.Contains(Camera::Main()->WorldToViewport(lens + way).XY());
        };
        EXPECT_GT(Scenery::ShareSeen(const_cast<GameEntity&>(*mushroom), lens, isFree), 0.6f) << lines;
        EXPECT_TRUE(lines < 3 || Scenery::ShareSeen(*cushion, lens, isFree) > 0.6f);
        EXPECT_TRUE(std::ranges::any_of(Scenes::FindAll<GameEntitiesFocusCameraRig>(),
            [&](const auto* closeUp) {
                return closeUp->Weight() > 0.5f &&
                    std::ranges::count(closeUp->GameEntities(), mushroom, &Ref<GameEntity>::Get) > 0;
            }))
            << "it is there by chance";
    }
}

TEST(CardsAsTold, WhatACardBringsLeavesTheRingOfTheOneBeforeInView)
{
    Reader he("Marrow");
    for (int day = 0; day < 5; ++day) {
        ASSERT_TRUE(he.GoToTheCards() && he.Cast("sheep"));
        Player::Instance()->Get<PlayerTeleporter>()->TeleportTo(
            {0.5f, 0, static_cast<float>(day % 4) * 0.6f - 1}, Quat::Identity);
        he.Wait(1);
        he.Win();
        ASSERT_TRUE(he.GoToTheCards() && he.Cast("beach"));
        he.Wait(1);
        GameEntity* ring = nullptr;
        for (const Mission* line : GameMissionController::MissionInScene()->Missions())
            if (const auto* put = line->As<MissionPlaceObject>())
                ring = put->Destination()->MyEntity();
        GameEntity* deckchair = he.Prop("2_deckchair");
        ASSERT_TRUE(ring && deckchair);
        const std::optional<Rect> asked = ScreenRects::Of(ring->GetBoundsSafely()),
                                  brought = ScreenRects::Of(deckchair->GetBoundsSafely());
        ASSERT_TRUE(asked && brought);
        EXPECT_LT(ScreenRects::SharedArea(*asked, *brought), 0.3f * ScreenRects::Area(*asked)) << day;
        Destroy(deckchair->object);
        he.Win();
    }
}

TEST(CardsAsTold, NoButtonLiesOnHimAtTheRightEndOfARoom)
{
    for (const auto& [story, card] : {std::pair{"Morning", "alarm"}, {"Attic", "covers"}}) {
        SCOPED_TRACE(card);
        Reader he(story);
        ASSERT_TRUE(he.Cast(card));
        Player::Instance()->Get<PlayerTeleporter>()->TeleportTo({2, 0, -0.5f}, Quat::Identity);
        he.Wait(2);
        for (GameEntity* part : Player::Instance()->Entities().All()) {
            const Vec2 at = Camera::Main()->WorldToScreen(part->GetBoundsSafely().center).XY();
            EXPECT_TRUE(ScreenSpace::IsFree({at.x, at.y, 1, 1})) << part->Name();
        }
    }
}

TEST(CardsAsTold, BreakfastInBedIsNoPicnicOnTheFloor)
{
    Reader he("Morning");
    ASSERT_TRUE(he.Cast("breakfast"));
    he.PutMan({1, 0.05f, 0}, Vec3::Right);
    Stagehand::Move(GameMissionController::MissionInScene()->KeyAchieverAt(0), {1.9f, 0.15f, 0.2f});
    he.Wait(2);
    for (const int line : {0, 1})
        EXPECT_FALSE(he.Line(line).HasCompleted()) << he.Line(line).Description();
}

TEST(CardsAsTold, ALabelKeepsTheMoodOfItsPlayBesideTheToolsAndAnEndingHasNone)
{
    Reader he("Morning");
    he.Points().Energy(-1);
    ASSERT_TRUE(he.Cast("breakfast"));
    const Ref<GameEntity> food = GameMissionController::MissionInScene()->KeyAchieverAt(0);
    for (Mission* line : GameMissionController::MissionInScene()->Missions())
        line->ForceComplete();
    ASSERT_TRUE(he.GoOn(he.In(Reader::Phase::Deco)));
    he.Wait(0.5f); // Who has nothing to spend goes past the shop.
    he.Points().Energy(3);
    he.Points().Prop(0);
    he.Open("Move");
    Stagehand::Move(food, {-3.6f, 0.6f, 0});
    he.Wait(3);
    const UiText* label = nullptr;
    for (const UiText* text : Scenes::FindAll<UiText>())
        if (text->Text().find("Breakfast in Bed, ") != std::string::npos)
            label = text;
    ASSERT_TRUE(label);
    EXPECT_NE(label->Text().find("if he must"), std::string::npos) << label->Text();
    const auto placeOf = [](const SceneObject* object) {
        return ScreenRectOf(*object->Get<RectTransform>());
    };
    const auto place = [&] { return placeOf(label->object->Parent()); };
    EXPECT_GT(place().width, 100);
    EXPECT_FALSE(place().Overlaps(placeOf(he.Widget("Stickers")->Parent())));
    he.Open("Shop");
    EXPECT_LT(place().width, 1) << "nobody asks for that while he buys something";
    EXPECT_EQ(he.Deck().FindStoryMissionDesignByDesignName("good")->Description(), "Up");
}

TEST(CardsAsTold, InFreePlayTheGaugesPromiseOnlyWhatIsPaid)
{
    Reader he("Morning");
    const auto previews = [&] {
        he.LookAtFace(he.Deck().FindStoryMissionDesignByDesignName("alarm"));
        std::string names;
        for (const char* gauge : {"Time", "Energy", "Goal"})
            for (const RectTransform* rect : Scenes::FindAll<RectTransform>())
                if (rect->Name() == "Preview" && rect->object->ActiveInHierarchy() &&
                    rect->object->Parent()->Parent()->Name() == gauge)
                    names += std::string(gauge) + " ";
        return names;
    };
    EXPECT_EQ(previews(), "Time Energy Goal ");
    TempGameData::CurrentStory()->IsCompleted(true);
    EXPECT_EQ(previews(), "Energy ");
}

TEST(CardsAsTold, WhatFliesToTheGaugesIsWhatHeGets)
{
    Reader he("Aunt");
    he.Points().Energy(0);
    he.LookAtFace(he.Deck().FindStoryMissionDesignByDesignName("biscuits"));
    MissionWishList::Instance()->MissionElements().front()->SetAsSelected();
    ASSERT_TRUE(he.GoOn(he.In(Reader::Phase::DoMission)));
    for (Mission* line : GameMissionController::MissionInScene()->Missions())
        line->ForceComplete();
    ASSERT_TRUE(he.GoOn(he.In(Reader::Phase::MissionComplete)));
    std::set<std::string> flying;
    ASSERT_TRUE(he.GoOn([&] {
        for (const UiText* text : Scenes::FindAll<UiText>())
            if (text->object->Parent() && text->object->Parent()->Name() == "Cargo")
                flying.insert(text->Text());
        return !he.In(Reader::Phase::MissionComplete)();
    }));
    EXPECT_EQ(flying, (std::set<std::string>{"+1", "+2"})) << "an hour, and as much energy";
}

TEST(CardsAsTold, TheWordsOfAResultStandStillAndNoPressIsInVain)
{
    for (const bool isHasty : {false, true})
        EXPECT_LT(Reader("Marrow", Gear::Fingers).GoesOnAfter("water", 2, isHasty), 2) << isHasty;
}

TEST(CardsAsTold, WhatIsToBeSwungIsNotToBeHeldStill)
{
    Reader he("Attic");
    ASSERT_TRUE(he.Cast("arm"));
    Mission& swing = Reader::Line(0);
    swing.OverrideProgress(1);
    swing.overrideCompleteCountDown.IsCountingDown(true);
    EXPECT_TRUE(he.Until([&] { return he.HasRead("don’t stop"); }, 3));
}
