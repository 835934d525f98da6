// Words keep off faces: the tag on a large thing is not over its eyes, and his is seen through what a thing
// says.
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Renderer.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "framework/wiring/agents/Agent.h"
#include "game/camera/sight/Scenery.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/ui/ScreenRects.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/player/PlayerEntities.h"
#include "tests/game/hashtags/HashtagGame.h"

using namespace game;

namespace {

/// Where the words are that can be read.
std::vector<Rect> Words()
{
    // Holds one rectangle for each visible label, in the screen coordinates that WorldToScreen
    // also gives, so its size tells how many can be read.
    std::vector<Rect> places;
    for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
        if (label->IsVisible())
            places.push_back(ScreenRectOf(*label->coreUiRectTransform));
    return places;
}

/// Of the first of them.
Vec2 TipOfTail()
{
    for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
        if (label->IsVisible()) {
            // The tip is taken as the middle between corners 0 and 3 of the Tail child, and is
            // used as a screen point for rays.
            const auto corners =
                label->coreUiRectTransform->object->Child("Tail")->Get<RectTransform>()->WorldCorners();
            return ((corners[0] + corners[3]) / 2).XY();
        }
    // With no label visible this is no real place, so the number of words is asserted before the
    // tip is asked for.
    return {};
}

// A piece of scene text that ends in a line break, so that further objects can be appended to it.
constexpr const char* eye =
    "- {name: Eye, tag: Main Camera, position: [0, 1, -6], components: [Camera: {fieldOfView: 30}]}\n";

// The half turn makes him face the eye, which stands at z -6.
constexpr const char* man = "- {template: player/man, rotation: [0, 180, 0]}\n";

}

TEST(Words, OnHerAreNotOverHerEyes)
{
    HashtagGame game(std::string(eye) +
        "- {template: demos/samples/label}\n- {template: player/man, position: [0, 0, -0.8], rotation: [0, "
        "90, 0]}\n");
    GameEntity* aunt = game.Prop("aunt");
    aunt->transform->Rotation(Quat::Euler(0, 180, 0));
    game.Find("Label")->Get<IAgent<GameEntity>>()->Actor(aunt);
    // Some places bring her as near as 3 to the eye, where the view is just about 1.6 high. She
    // then fills the picture and leaves the label little room.
    for (const Vec3 place :
        {Vec3{-1, 0, 0}, {0, 0, 0}, {1, 0, 0}, {0, 0, -2}, {0, 0.5f, -3}, {0.5f, 0, -3}, {-0.3f, -0.3f, -2}})
    {
        SCOPED_TRACE(ToText(place));
        aunt->transform->Position(place);
        game.Seconds(1.5f);
        // Asserted, not expected, because front() on an empty list is undefined.
        ASSERT_EQ(Words().size(), 1u);
        // Two points on her face, given in her own frame so that they move along with her.
        for (const float side : {-0.08f, 0.08f})
            EXPECT_FALSE(Words().front().Contains(
                Camera::Main()->WorldToScreen(aunt->transform->PointToWorld({side, 1.2f, 0.17f})).XY()));
    }
}

TEST(Words, OfWhatLiesBeforeHimHideHisFaceNeitherWhollyNorForLong)
{
    HashtagGame game(std::string(eye) + man);
    game.Seconds(1);
    const Vec3 head = PlayerEntities::HisHead()->GetBoundsSafely().center;
    // The duck is put between the eye and his head, in line with the head, so that its words come
    // to lie over his face.
    GameEntity* duck = game.With("duck", {head.x, 0, head.z - 1.6f}, {"lines/hm"});
    game.Seconds(0.5f);
    game.Give(duck, {"lines/baa"});
    game.Seconds(1.2f);
    ASSERT_EQ(Words().size(), 1u);
    // Makes sure that the words do cover his face; if they lay elsewhere, the check of their
    // opacity would prove nothing.
    ASSERT_GT(ScreenSpace::HiddenBy(Words().front(), MustSee::HisFace), 1) << ToText(Words().front());
    for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
        EXPECT_TRUE(!label->IsVisible() || label->coreUiRectTransform->Get<CanvasGroup>()->Alpha() < 0.7f);
    game.Seconds(3);
    EXPECT_TRUE(Words().empty());
}

TEST(Words, HaveTheirTailAtTheOutlineOfWhatSpeaks)
{
    HashtagGame game(eye);
    GameEntity* broom = game.With("broom", {0, 0.5f, 0}, {"lines/hm"}); // Its box is mostly air.
    // Kept from falling, so that nothing but the turns below moves it.
    broom->Get<Rigidbody>()->Kinematic(true);
    game.Seconds(0.5f);
    game.Give(broom, {"lines/baa"});
    game.Seconds(0.5f);
    for (const float turn : {40, 0, -60}) {
        SCOPED_TRACE(turn);
        broom->transform->Rotation(Quat::Euler(0, 0, turn));
        game.Seconds(0.8f);
        ASSERT_EQ(Words().size(), 1u);
        const Vec2 tip = TipOfTail();
        bool isAtBroom = false;
        // Tries a grid of 5 by 5 points around the tip, one hundredth of the screen's height
        // apart: i = 0 gives (-2, -2), 12 the tip itself and 24 (2, 2). One hit is enough, since
        // the tip may lie just beside the outline.
        for (int i = 0; i < 25; ++i) {
            const Vec2 aside{static_cast<float>(i % 5 - 2), static_cast<float>(i / 5 - 2)};
            const Ray ray =
                Camera::Main()->ScreenRay(tip + aside * (static_cast<float>(Screen::Height()) / 100));
            // Asks what is drawn along the ray, not what its box covers, so a tail that points
            // into the empty part of the box fails.
            isAtBroom |= GameEntity::GetFrom(Scenery::FirstAlong(ray, 9).renderer) == broom;
        }
        EXPECT_TRUE(isAtBroom) << ToText(tip) << " " << ToText(Words().front());
    }
}

TEST(Words, ThatAThingSaysAreNotOnItsTag)
{
    HashtagGame game(std::string(eye) + "- {template: demos/samples/label}\n");
    GameEntity* duck = game.With("duck", {0, 0.5f, 0}, {"lines/hm"});
    duck->Get<Rigidbody>()->Kinematic(true);
    game.Find("Label")->Get<IAgent<GameEntity>>()->Actor(duck);
    game.Seconds(2);
    game.Give(duck, {"lines/baa"});
    game.Seconds(1.2f);
    const std::vector<Rect> words = Words();
    // One is the tag and one is what it says; both must be there before they are compared by
    // index.
    ASSERT_EQ(words.size(), 2u);
    EXPECT_FALSE(words[0].Overlaps(words[1])) << ToText(words[0]) << " " << ToText(words[1]);
}
