// Props that walk.
#include "engine/rendering/Camera.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/PlayerEntities.h"
#include "tests/game/hashtags/HashtagGame.h"

namespace game {
namespace {

/// What a prop did in some time.
struct Stroll
{
    // The way adds up short straight hops, climbs and drops included, while farthest is the
    // greatest straight distance from the start. A prop that circles its post thus gets a long way
    // but a small farthest.
    float way = 0, highest = 0, farthest = 0;
    float secondsAskew = 0; ///< While it walks.
};

// Runs the game itself, so the prop is the given number of seconds further on afterwards. Samples
// come every quarter of a second; a step forth and back between two samples adds nothing to the
// way. The highest is a world height that starts from 0, not a rise above the start.
Stroll Watch(HashtagGame& game, GameEntity* prop, float seconds)
{
    Stroll stroll;
    const Vec3 start = game.Middle(prop);
    for (float time = 0; time < seconds; time += 0.25f) {
        const Vec3 before = game.Middle(prop);
        game.Seconds(0.25f);
        stroll.way += Distance(before, game.Middle(prop));
        stroll.highest = std::max(stroll.highest, game.Middle(prop).y);
        stroll.farthest = std::max(stroll.farthest, Distance(start, game.Middle(prop)));
        // The lean is read at the end of a step and charges all of its 0.25 seconds. States other
        // than Walk don't count, however far the prop tilts in them.
        if (prop->HashtagStates().WalkStateType() == WalkHashtagStateType::Walk &&
            Angle(game.Body(prop)->transform->Up(), Vec3::Up) > 15)
            stroll.secondsAskew += 0.25f;
    }
    return stroll;
}

TEST(WalkHashtag, PropsOfAllShapesWalkUprightAndLargeOnesKeepToTheirPost)
{
    for (const char* name : {"alarm", "apple", "plate", "bottle", "teddy", "lamp", "wardrobe", "sofa"}) {
        SCOPED_TRACE(name);
        HashtagGame game;
        GameEntity* prop = game.With(name, {}, {"walk"});
        // A fixed prop doesn't walk, as the next test shows, so the tag has to be gone before the
        // watch begins.
        game.Take(prop, "fixed");
        // Taken before the watch because the highest is an absolute height: the limit below allows
        // a rise of 0.15 over this.
        const float height = game.Middle(prop).y;
        const Stroll stroll = Watch(game, prop, 20);
        EXPECT_GT(stroll.way, 4);
        EXPECT_LT(stroll.secondsAskew, 2);
        EXPECT_LT(stroll.highest, height + 0.15f);
        // Small props may roam as far as they like; the limit holds from a size radius above 0.6.
        if (prop->GetSizeRadius() > 0.6f) {
            EXPECT_LT(stroll.farthest, 2.2f);
        }
    }
}

TEST(WalkHashtag, KeepsStillWhenFixedDroppedOrBetweenCards)
{
    HashtagGame game;
    GameEntity* block = game.With("block_red", {}, {"walk", "fixed"});
    EXPECT_LT(Watch(game, block, 4).way, 0.01f);
    // The same block goes through all the phases of this test, so each check relies on the state
    // the one before has left.
    game.Take(block, "fixed");
    EXPECT_GT(Watch(game, block, 4).way, 0.7f);

    // Being picked up and dropped is played through the flag alone. The block then has to rest for
    // the whole 5.5 seconds of the next watch and be well on its way within the 2.5 seconds after
    // it.
    block->PlayerInteractions().HasPicked(true);
    game.Seconds(0.5f);
    block->PlayerInteractions().HasPicked(false);
    EXPECT_LT(Watch(game, block, 5.5f).way, 0.03f);
    EXPECT_GT(Watch(game, block, 2.5f).way, 0.5f);

    game.Phase(GameDirectorStateType::Deco);
    // Half a second to come to a halt, since the watch that follows allows just 0.03 of way in six
    // seconds.
    game.Seconds(0.5f);
    EXPECT_LT(Watch(game, block, 6).way, 0.03f);
    game.Phase(GameDirectorStateType::DoMission);
    EXPECT_GT(Watch(game, block, 4).way, 0.7f);
}

TEST(WalkHashtag, StaysWhereItIsOnceItsWalkerIsGone)
{
    HashtagGame game;
    GameEntity* block = game.With("block_red", {}, {"walk"});
    game.Seconds(2);
    // Takes away the walker's object but leaves the block. Without any walker in the scene, at(0)
    // throws and the test fails here.
    DestroyNow(Scenes::FindAll<StickyWalker>().at(0)->object);
    // Recording starts after the removal, so what counts is what gets logged while the block has
    // to do without its walker.
    const LogRecorder log;
    EXPECT_LT(Watch(game, block, 3).way, 0.1f);
    EXPECT_TRUE(log.Lines().empty());
}

TEST(WalkHashtag, WhatIsGivenLegsOnAShelfBetweenCardsStaysOnIt)
{
    for (const char* name : {"alarm", "apple", "mug"}) {
        SCOPED_TRACE(name);
        HashtagGame game(
            "- {name: Shelf, position: [0, 1, 0], components: [BoxCollider: {size: [1.4, 0.1, 0.7]}]}\n");
        game.Phase(GameDirectorStateType::Deco);
        // The shelf is 0.1 thick around a height of 1, so its top is at 1.05 and the prop starts
        // 0.01 above it. It gets its legs after a second of settling, with the phase already Deco.
        GameEntity* prop = game.Prop(name, {0, 1.06f, 0});
        game.Seconds(1);
        game.Give(prop, {"walk"});
        EXPECT_GT(Watch(game, prop, 8).way, 0.1f);
        const Vec3 place = game.Middle(prop);
        EXPECT_GT(place.y, 1.05f);
        // Half of the shelf's 1.4 by 0.7, so the middle of the prop has to be above the board.
        EXPECT_LT(std::abs(place.x), 0.7f) << "it has ground below its middle";
        EXPECT_LT(std::abs(place.z), 0.35f);
    }
}

TEST(WalkHashtag, WhatIsCaughtInsideFurnitureGetsOut)
{
    for (const char* furniture : {"armchair", "bed", "fridge", "wardrobe"}) {
        SCOPED_TRACE(furniture);
        HashtagGame game;
        game.With(furniture, {}, {});
        // Only 0.1 beside the middle of the furniture, so the two start out overlapping.
        GameEntity* alarm = game.With("alarm", {0.1f, 0, 0}, {"walk"});
        game.Seconds(1);
        EXPECT_GT(Watch(game, alarm, 4).way, 0.5f) << "it can't walk there";
        const Vec3 middle = game.Middle(alarm);
        // Every collider within 0.05 of the alarm's middle has to be its own; one of the furniture
        // there means it is still inside.
        EXPECT_TRUE(std::ranges::all_of(Physics::OverlapSphere(middle, 0.05f),
            [&](const Collider* part) { return GameEntity::GetFrom(part) == alarm; }));
        EXPECT_GT(middle.y, 0.2f) << "it is in the floor";
        EXPECT_LT(middle.Length(), 3) << "it is far away";
    }
}

TEST(WalkHashtag, ClimbsWallsOnlyWithWallHang)
{
    for (const bool clings : {false, true}) {
        HashtagGame game;
        GameEntity* alarm = game.With("alarm", {0, 0, 2.3f}, {"walk"});
        if (clings)
            game.Give(alarm, {"wallhang"});
        const Stroll stroll = Watch(game, alarm, 60);
        // One comparison for both cases: with wallhang it must get above 1.2, without it must not.
        EXPECT_EQ(stroll.highest > 1.2f, clings) << stroll.highest;
        EXPECT_GT(stroll.way, 18) << "it gets stuck";
    }
}

TEST(WalkHashtag, IsHardlyEverUnderTheButtons)
{
    // Summed over all three starts, 60 seconds each, so the limit at the end is a tenth of 180
    // seconds: 18 in total, not for each start.
    float hidden = 0;
    for (const Vec3 start : {Vec3{0, 0, -1}, {2, 0, 0}, {-2, 0, 1}}) {
        HashtagGame game(R"(
- {name: Eye, tag: Main Camera, position: [0, 4, -11], rotation: [15, 0, 0], components: [Camera: {fieldOfView: 30}]}
- name: Screen
  layer: UI
  components: [Canvas]
  children: [{name: Buttons, tag: Control, components: [RectTransform: {anchorMin: [0, 0], anchorMax: [1, 0.3], sizeDelta: [0, 0]}]}]
)");
        GameEntity* alarm = game.With("alarm", start, {"walk"});
        // The game moves on in the loop's last clause, after each sample, so the first sample
        // shows the starting place.
        for (float time = 0; time < 60; time += 0.25f, game.Seconds(0.25f)) {
            const Vec2 seen = Camera::Main()->WorldToScreen(game.Middle(alarm)).XY();
            // An empty rectangle at the alarm's middle: the middle alone decides, not how much of
            // the alarm the lower 30% of the screen covers.
            hidden += ScreenSpace::IsFree({seen.x, seen.y, 0, 0}) ? 0 : 0.25f;
        }
    }
    EXPECT_LT(hidden, 180 / 10);
}

TEST(WalkHashtag, SmallThingsFleeHimAndMiddlingOnesFollow)
{
    for (const auto& [name, flees] : {std::pair{"alarm", true}, {"ball", false}}) {
        SCOPED_TRACE(name);
        HashtagGame game("- {template: player/man, name: Man}\n");
        GameEntity* prop = game.With(name, {flees ? 1.0f : 2.5f, 0, 0.5f}, {"walk"});
        game.Seconds(5);
        float sum = 0;
        // The mean of 20 samples a second apart, after five seconds to react. A brief approach or
        // retreat is fine as long as the mean stays above 2.2 for the one that flees or below 1.2
        // for the one that follows.
        for (int second = 0; second < 20; ++second, game.Seconds(1))
            sum += Distance(game.Middle(prop), game.Find("head")->transform->Position());
        EXPECT_TRUE(flees ? sum / 20 > 2.2f : sum / 20 < 1.2f) << sum / 20;
    }
}

TEST(WalkHashtag, WhatFollowsHimDoesNotShoveHimAbout)
{
    for (const char* name : {"dog", "ball", "wardrobe"}) {
        SCOPED_TRACE(name);
        HashtagGame game("- {template: player/man, name: Man}\n");
        game.Seconds(3);
        // Measured before the prop exists, so any later shift of the head is counted from where he
        // came to rest by himself.
        const Vec3 lay = game.Find("head")->transform->Position();
        GameEntity* prop = game.With(name, {1.8f, 0, 0.3f}, {"walk"});
        game.Take(prop, "fixed");
        float shoved = 0;
        for (int second = 0; second < 40; ++second, game.Seconds(1))
            shoved = std::max(shoved, Distance(lay, game.Find("head")->transform->Position()));
        EXPECT_LT(shoved, 0.1f);
    }
}

TEST(WalkHashtag, StandsBesideHimRatherThanBeforeOrBehindHim)
{
    for (const float depth : {-1.4f, 1.4f}) {
        SCOPED_TRACE(depth);
        HashtagGame game(R"(
- {template: player/man, name: Man}
- {name: Eye, tag: Main Camera, position: [0, 3, -11], rotation: [12, 0, 0], components: [Camera: {fieldOfView: 30}]}
)");
        game.Seconds(3);
        GameEntity* armchair = game.With("armchair", {0, 0, depth}, {"walk"});
        game.Take(armchair, "fixed");
        // Compares rectangles on the screen, not places in the room: they overlap when one is in
        // front of the other as seen by this camera.
        const auto place = [](GameEntity& thing) { return *ScreenRects::Of(thing.GetBoundsSafely()); };
        int behindEachOther = 0;
        for (int second = 0; second < 20; ++second, game.Seconds(1))
            behindEachOther += second >= 5 && place(*armchair).Overlaps(place(*PlayerEntities::HisHead()));
        EXPECT_LT(behindEachOther, 3);
    }
}

}
}
