// Whoever in the house could play a role can be cast in it, whatever is in the player's hands.
#include "engine/rendering/Renderer.h"
#include "tests/pilots/Caster.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

class Casting : public testing::TestWithParam<std::tuple<std::string, Gear>>
{
};
class CastingOnMovingDay : public testing::TestWithParam<Gear>
{
};

// Tries each candidate for a role and undoes it, then keeps the last one to be asked for the next
// role. The last role is left open, and going back must restore the cards, the player and the tags
// as they were.
void CastEveryRoleByEverybody(Caster& he)
{
    int roles = 0, casts = 0;
    // The names of the cards on offer in their order, taken before and after the casting for
    // comparison.
    const auto dealt = [] {
        std::vector<std::string> names;
        for (const MissionElement* card : MissionWishList::Instance()->MissionElements())
            names.push_back(card->StoryMissionDesign()->Name());
        return names;
    };
    for (StoryMissionDesign* card : StoryMissionDesignStorage::OfCurrentStory()->AllStoryMissionDesigns()) {
        SCOPED_TRACE(card->Name());
        const size_t rolesToCast =
            GameMissionPreparer::InScene()->GetStoryHashtagPrepareInfosFrom(card).size();
        // Without roles there is nobody to ask for, and Role would have nothing to give.
        if (rolesToCast == 0)
            continue;
        he.Wait(1);
        const auto hand = dealt();
        // Pointing at a candidate can lead to another room, so the player's own room is remembered
        // first.
        const Room* his = RoomStorage::CurrentRoomInScene();
        ASSERT_TRUE(he.Choose(card));
        // Casting may put hashtags on props. The counts before it show afterwards whether any were
        // left behind.
        std::map<GameEntity*, size_t> tagsBefore;
        for (GameEntity* prop : GameEntityStorage::All())
            if (prop->IsPlaceable())
                tagsBefore[prop] = prop->HashtagContainer()->Hashtags().size();
        for (size_t i = 0; i < rolesToCast; ++i, ++roles) {
            const auto role = he.Role();
            ASSERT_TRUE(role);
            const auto candidates = role->CandidateEntities();
            for (GameEntity* candidate : candidates) {
                SCOPED_TRACE(candidate->Name());
                ASSERT_TRUE(he.PointAt(candidate))
                    << "but " << (he.PointedAt() ? he.PointedAt()->Name() : "nothing");
                EXPECT_EQ(he.Covered(), "");
                // He must be visible in his own room and hidden in the others; both cases are
                // covered by comparing the two bools.
                EXPECT_EQ(Player::Instance()->IsVisible(), RoomStorage::CurrentRoomInScene() == his)
                    << "seen in every room he is taken for several";
                he.StickOn();
                ASSERT_TRUE(he.Placer().IsConfirming());
                EXPECT_EQ(role->ChosenEntity, candidate);
                he.GoBack("Undo");
                // The question has to be open again before the next candidate is pointed at.
                ASSERT_TRUE(he.Until(he.IsAsked, 2));
                ++casts;
            }
            // With two roles, the first is kept once and leads to the second, which is merely
            // tried and undone.
            if (i + 1 < rolesToCast) {
                ASSERT_TRUE(he.PointAt(candidates.back()));
                he.StickOn();
                ASSERT_TRUE(he.Use("Keep"));
                // Being asked is not enough, since the old question may still be up; the role must
                // be a different one.
                ASSERT_TRUE(he.Until([&] { return he.IsAsked() && he.Role() != role; }, 5));
                he.Wait(0.3f);
            }
        }
        he.GoBack("Back to the cards");
        ASSERT_TRUE(he.Until(he.In(Caster::Phase::MissionSelect), 5));
        he.Wait(0.5f);
        EXPECT_EQ(dealt(), hand);
        EXPECT_TRUE(Player::Instance()->IsVisible());
        for (const auto& [prop, tags] : tagsBefore)
            EXPECT_EQ(prop->HashtagContainer()->Hashtags().size(), tags) << prop->Name();
    }
    std::printf("%d roles, %d casts in %.0f s\n", roles, casts, he.Now());
    // Empty lists of candidates would pass the loops unnoticed; then there would be fewer casts
    // than roles.
    EXPECT_GE(casts, roles);
}

}

TEST_P(Casting, EveryRoleByEverybodyInTheHouse)
{
    const auto& [story, gear] = GetParam();
    Caster he(gear, story);
    ASSERT_TRUE(he.GoToTheCards(story == "Marrow")); // Where much hangs from the ceilings.
    CastEveryRoleByEverybody(he);
}

TEST_P(CastingOnMovingDay, AnythingWillDo)
{
    Caster he(GetParam(), "Aunt");
    ASSERT_TRUE(he.GoToTheCards(2));
    // The check makes sure that the house is not furnished, so that the five things below have the
    // rooms to themselves.
    ASSERT_EQ(he.Prop("2_wardrobe"), nullptr);
    const struct
    {
        const char *room, *thing;
        // Two things in one room stand at 1 and -1, two units apart; the fridge is alone and
        // stands in the middle.
        float x;
    } belongings[] = {{"Bedroom", "armchair", 1}, {"Bedroom", "lamp", -1}, {"Lounge", "steps", 1},
        {"Lounge", "table", -1}, {"Attic", "fridge", 0}};
    for (const auto& [room, thing, x] : belongings)
        PropGame::Prop(thing, {x, 0, 0})->MoveToRoom(RoomStorage::Instance()->FindRoom(room));
    CastEveryRoleByEverybody(he);
}

// Points at a card, sweeps across to the one at the mirrored place and on to a spot at the edge.
// The first card must still be active at the end.
TEST(CardsByMouse, OnTheWayToTheButtonNoOtherCardIsChosen)
{
    Caster he(Gear::Mouse, "Marrow");
    ASSERT_TRUE(he.GoToTheCards());
    he.Wait(1);
    const MissionWishList& cards = *MissionWishList::Instance();
    const int count = static_cast<int>(cards.MissionElements().size());
    // With fewer than three cards no sweep from end to end would cross another card.
    ASSERT_GT(count, 2);
    // Worked out at each call, as cards may shift when another becomes active.
    const auto middle = [&](int card) {
        return he.Middle(*cards.MissionElements()[card]->GetBelow<Button>()->object);
    };
    for (int meant = 0; meant < count; ++meant) {
        SCOPED_TRACE(meant);
        he.PointAt(middle(meant));
        // Checked before the sweep as well, or a card that was never chosen could confuse the
        // result below.
        EXPECT_EQ(cards.ActiveMissionElement(), cards.MissionElements()[meant]);
        // Across all the others, in a third of a second.
        const Vec2 from = middle(meant), to = middle(count - 1 - meant);
        // Twenty moves of one frame each. Of five cards, 0 is swept to 4 and 1 to 3, while 2 stays
        // where it is.
        for (int step = 1; step <= 20; ++step) {
            const Vec2 at = Lerp(from, to, static_cast<float>(step) / 20);
            he.Play(Strings::Format("- {{frame: 1, move: [{0}, {1}]}}", at.x, at.y));
            he.Frames();
        }
        he.PointAt({640, 60});
        EXPECT_EQ(cards.ActiveMissionElement(), cards.MissionElements()[meant]);
    }
}

TEST(CastingByMouse, WhatIsOfferedStaysWhileThePointerGoesStraightToTheButton)
{
    Caster he(Gear::Mouse, "Marrow");
    ASSERT_TRUE(he.GoToTheCards());
    he.Play("- {frame: 1, move: [640, 360]}");
    he.Wait(0.5f);
    ASSERT_TRUE(he.Choose(he.Card("water")));
    he.Wait(2);
    // Taken before the pointer moves; the confirmed choice at the end is compared with it.
    const GameEntity* offered = he.PointedAt();
    ASSERT_TRUE(offered);
    // Both ends are fixed before the first move, so the path is straight: the third of six steps
    // is halfway.
    const Vec2 from = Input::MousePosition(), button = he.Middle(*he.Shown("Place"));
    for (int step = 1; step <= 6; ++step) {
        const Vec2 at = Lerp(from, button, static_cast<float>(step) / 6);
        he.Play(Strings::Format("- {{frame: 1, move: [{0}, {1}]}}", at.x, at.y));
        he.Frames(2);
    }
    he.StickOn();
    ASSERT_TRUE(he.Placer().IsConfirming());
    EXPECT_EQ(he.Role()->ChosenEntity, offered);
}

// The tag shows the role for a fitting candidate, but for the can it says what would be needed
// instead.
TEST(CastingByMouse, WhoeverCannotPlayTheRoleIsToldWhoCould)
{
    Caster he(Gear::Mouse, "Marrow");
    ASSERT_TRUE(he.GoToTheCards() && he.Choose(he.Card("sing")));
    const auto told = [&] { return he.Shown("Tag")->GetBelow<UiText>()->Text(); };
    ASSERT_TRUE(he.PointAt(he.Role()->CandidateEntities().front()));
    EXPECT_TRUE(told().starts_with("concert ")) << told();
    // Asks for the Bedroom again every second until it is the current room; if he is there
    // already, nothing is asked.
    for (RoomStorage* house = RoomStorage::Instance(); house->CurrentRoom()->Name() != "Bedroom"; he.Wait(1))
        house->StartRoom("Bedroom");
    ASSERT_TRUE(he.PointAtWhatIsSeenOf(he.Prop("0_can")));
    EXPECT_EQ(told(), "Only long things");
}

TEST(CastingBehindFurniture, WhoIsPointedAtThereIsMeant)
{
    for (const Gear gear : {Gear::Mouse, Gear::Fingers}) {
        SCOPED_TRACE(ToText(gear));
        Caster he(gear, "Morning");
        ASSERT_TRUE(he.GoToTheCards());
        GameEntity* apple = he.Prop("0_apple");
        const Vec3 at = apple->GetBoundsSafely().center;
        // Stands in front of the apple, 1.1 lower in z and slightly to the side, so that the
        // pointer meets the chair first.
        PropGame::Prop("armchair", {at.x - 0.1f, 0, at.z - 1.1f});
        ASSERT_TRUE(he.Choose(he.Card("breakfast")));
        he.Wait(1.5f);
        // The centre is read again, because the view can have changed since the card was chosen.
        he.PointAt(Camera::Main()->WorldToScreen(apple->GetBoundsSafely().center).XY());
        he.TakePicture("behind-furniture");
        // Three looks, 0.02 s apart, catch an answer that flickers between apple and armchair.
        for (int i = 0; i < 3; ++i, he.Wait(0.02f))
            EXPECT_EQ(he.PointedAt(), apple);
    }
}

TEST(CastingBehindTheHints, WhoeverLiesThereIsSeen)
{
    Caster he(Gear::Keys, "Morning");
    ASSERT_TRUE(he.GoToTheCards());
    GameEntity* cushion = he.Prop("1_cushion");
    cushion->transform->Position({-3.1f, 0.2f, -2.5f});
    ASSERT_TRUE(he.Choose(he.Card("dress")));
    // Panel and cushion are both measured afresh, so it holds whether the hints or the view give
    // way.
    const auto isHidden = [cushion] {
        return ScreenRectOf(*Caster::Shown("Hints")->Get<RectTransform>())
            .Contains(Camera::Main()->WorldToScreen(cushion->GetBoundsSafely().center).XY());
    };
    // The cushion must first be covered, otherwise the next check would pass without proving
    // anything.
    EXPECT_TRUE(he.Until(isHidden, 2)) << "or it lies elsewhere";
    EXPECT_TRUE(he.Until(std::not_fn(isHidden), 2));
    he.Wait(0.5f);
    he.TakePicture("behind-hints");
    // Asked once more after half a second, in case the cushion has slipped back under the hints.
    EXPECT_FALSE(isHidden());
}

// Four stories with four kinds of gear make sixteen runs, each named after its story and gear.
INSTANTIATE_TEST_SUITE_P(In, Casting,
    testing::Combine(testing::Values("Morning", "Aunt", "Marrow", "Attic"),
        testing::Values(Gear::Pad, Gear::Keys, Gear::Mouse, Gear::Fingers)),
    [](const auto& run) { return std::get<0>(run.param) + ToText(std::get<1>(run.param)); });
INSTANTIATE_TEST_SUITE_P(With, CastingOnMovingDay,
    testing::Values(Gear::Pad, Gear::Keys, Gear::Mouse, Gear::Fingers),
    [](const auto& run) { return ToText(run.param); });
