/*
 * Steers a man through a small played scene by scripted key presses and checks what tags on props,
 * and on his own head, do while the game runs. A test builds a fresh TaggedRoom, adds or finds
 * props, and then steps frames until a condition holds or a time limit passes. Conditions are
 * callables that read live state, so the same one can be awaited, negated or checked again later.
 * Grabbing, waiting and letting go have to come in that order, since later measurements rest on
 * where the prop ended up.
 */
#include "engine/rendering/Light.h"
#include "engine/rendering/Renderers.h"
#include "framework/scene/InitializationScenesLoader.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/vitals/PlayerScore.h"
#include "tests/game/hashtags/HashtagGame.h"
#include "tests/pilots/PlayGame.h"

namespace game {
namespace {

/// The man in a bare room, lying with his head to the back wall, and the keys that steer him.
struct TaggedRoom : HashtagGame
{
    // The extra objects are appended to the scene's list, so the text must consist of whole
    // entries in the same notation.
    explicit TaggedRoom(const std::string& objects = "")
        : HashtagGame("- {name: Camera, tag: Main Camera, position: [0, 3, -8], rotation: [15, 0, 0], "
                      "components: [Camera]}\n"
                      "- {template: player/man, position: [0, 0.01, 0]}\n" +
              objects)
    {
        InitializationScenesLoader::LoadInitializationScenes();
        Seconds(1);
    }

    static Player& Man() { return *Player::Instance(); }
    static Vec3 Head() { return Find("head")->transform->Position(); }
    static bool Holds(GameEntity* prop) { return Man().ObjectsPicker()->GetPickedPickersAmountFor(prop) > 0; }

    void Key(const std::string& key, const char* state)
    {
        // Two frames follow the script, so that its first frame has passed before the caller goes
        // on.
        PlayGame::Play("- {frame: 1, key: " + key + ", state: " + state + "}");
        Frames(2);
    }
    bool Until(float mostSeconds, const std::function<bool()>& isDone)
    {
        // The condition is asked before the first frame, so one that already holds costs no time.
        for (const float start = Time::Now(); !isDone() && Time::Now() - start < mostSeconds;)
            Frames();
        // Asked once more, as the loop may have ended by the clock; a callable with side effects
        // must bear that.
        return isDone();
    }
    bool HoldUntil(const std::string& key, float mostSeconds, const std::function<bool()>& isDone)
    {
        Key(key, "down");
        // Kept before the key goes up, so that what the release changes cannot alter the answer.
        const bool hasHappened = Until(mostSeconds, isDone);
        Key(key, "up");
        return hasHappened;
    }
    void Hold(const std::string& key, float seconds)
    {
        // A condition that stays false makes this last the full time.
        HoldUntil(key, seconds, [] { return false; });
    }
    bool Grab(GameEntity* prop)
    {
        return HoldUntil("E", 3, [&] { return Holds(prop); });
    }
};

TEST(PlayedHashtags, TheWallSwitchWorksThePendantEachTimeHeCrawlsOverIt)
{
    TaggedRoom room("- {template: house/fixtures/switch, position: [0, 1.6, 3], rotation: [0, 180, 0]}\n"
                    "- {template: house/fixtures/pendant, position: [-2, 4, 0]}\n");
    const auto shines = [&] {
        // Looked up anew at each call; a missing or nearly dark light counts as off.
        const Ref<Light> light = room.Find("Pendant")->GetBelow<Light>();
        return light && light->EnabledAndActive() && light->Intensity() > 0.05f;
    };
    ASSERT_TRUE(shines());
    EXPECT_TRUE(room.HoldUntil("W", 10, [&] { return !shines(); })) << ToText(room.Head());
    // The switch hangs at 1.6, so with his head above 3.6 his feet have it to pass too.
    EXPECT_TRUE(room.HoldUntil("W", 4, [&] { return room.Head().y > 3.6f; }));
    room.Seconds(3);
    EXPECT_FALSE(shines()) << "his feet have switched it on again";

    PlayGame::PutMan({0, 0.01f, 1}, Vec3::Forward);
    EXPECT_TRUE(room.HoldUntil("W", 10, shines));
}

TEST(PlayedHashtags, HeBumpsTheAlarmOffAndItStaysOff)
{
    TaggedRoom room;
    GameEntity* alarm = room.Prop("alarm", {0, 0, 1.5f});
    const auto rings = [&] { return alarm->HashtagStates().AudioOutputStrength() > 0; };
    ASSERT_TRUE(room.Until(1, rings));
    EXPECT_TRUE(room.HoldUntil("W", 4, [&] { return !rings(); }));
    // True at a single frame would fail this, so the whole ten seconds must be silent.
    EXPECT_FALSE(room.Until(10, rings)) << "though he only lies beside it";
}

TEST(PlayedHashtags, AWalkerLiesStillWhenHeDropsItAndThenRunsOff)
{
    TaggedRoom room;
    GameEntity* alarm = room.Prop("alarm", {0.7f, 0, 0.6f});
    room.Seconds(0.5f);
    ASSERT_TRUE(room.Grab(alarm));
    room.Give(alarm, {"walk"});
    room.Seconds(3);
    ASSERT_TRUE(room.Holds(alarm));
    room.Hold("E", 0.1f);
    room.Seconds(1.5f);
    // Measured 1.5 seconds after the release, so that the fall isn't taken for walking.
    const Vec3 dropped = room.Middle(alarm);
    const auto hasLeft = [&] { return Distance(room.Middle(alarm), dropped) > 0.4f; };
    EXPECT_FALSE(room.Until(4, hasLeft));
    // This wait follows the four still seconds, so he must set off between four and ten seconds
    // after the measurement.
    EXPECT_TRUE(room.Until(6, hasLeft));
}

TEST(PlayedHashtags, WhatIsFixedComesAlongInHisHandAndStaysWhereHeLetsGo)
{
    TaggedRoom room;
    GameEntity* apple = room.With("apple", {0.7f, 0.2f, 0.6f}, {"fixed"});
    room.Seconds(0.5f);
    ASSERT_TRUE(room.Grab(apple));
    room.Hold("W", 6);
    // It began at 0.2; only well off the floor does staying put prove anything.
    ASSERT_GT(room.Middle(apple).y, 1);
    room.Hold("E", 0.1f);
    ASSERT_FALSE(room.Holds(apple));
    const Vec3 left = room.Middle(apple);
    room.Seconds(2);
    EXPECT_LT(Distance(room.Middle(apple), left), 0.01f);
}

TEST(PlayedHashtags, ZoomSpeedsHimUpWhileHeHoldsIt)
{
    float ways[2];
    // The flag is also the index: the plain run fills ways[0], the tagged one ways[1].
    for (const bool zooms : {false, true}) {
        TaggedRoom room;
        PlayGame::PutMan({-3, 0.01f, 0}, Vec3::Right);
        GameEntity* apple = room.Prop("apple", {-2.4f, 0, -0.7f});
        if (zooms)
            room.Give(apple, {"zoom"});
        room.Seconds(1);
        ASSERT_TRUE(room.Grab(apple));
        room.Hold("D", 2.5f);
        // He starts at x = -3, so a head at x = 1 gives a way of 4, and the other run must then
        // exceed 4.6.
        ways[zooms] = room.Head().x + 3;
    }
    EXPECT_GT(ways[true], ways[false] * 1.15f);
}

TEST(PlayedHashtags, HeEatsWhatHisHeadTouchesAndHearsWhatHeComesNear)
{
    TaggedRoom room;
    // A Ref and no bare pointer, since the apple is gone once eaten and the test below asks for
    // just that.
    const Ref<GameEntity> apple = room.With("apple", {0, 0, 1.6f}, {"edible"});
    GameEntity* duck = room.With("duck", {0.8f, 0, 2.4f}, {"fixed", "lines/hm"});
    const auto speaks = [&] { return duck->HashtagStates().IsPoppingUp(); };
    room.Seconds(5);
    ASSERT_EQ(apple->HashtagStates().LifeProgress(), 1);
    ASSERT_FALSE(speaks());
    EXPECT_TRUE(room.HoldUntil("W", 4, [&] { return apple->HashtagStates().LifeProgress() == 0; }));
    EXPECT_TRUE(room.Until(4, [&] { return !apple; }));
    // The result is dropped: he need only have fallen silent, so that what follows is a new
    // utterance.
    room.Until(5, [&] { return !speaks(); });
    EXPECT_TRUE(room.HoldUntil("W", 1, speaks) || room.Until(9, speaks));
}

TEST(PlayedHashtags, HeIsNotSeenThroughHisOwnCapNorThroughTheBowOnHisHead)
{
    TaggedRoom room;
    GameEntity* head = room.Find("head")->Get<GameEntity>();
    head->HashtagContainer()->AddHashtag(room.Tag("bow"));
    room.Seconds(1);
    // Put on and taken off at once: the layers checked below are those left after the effect has
    // gone.
    head->SeeThroughEffect()->SetEffectToTransparent("mouse_hover");
    head->SeeThroughEffect()->RemoveEffect("mouse_hover");

    const int himself = room.Find("Body")->Layer();
    EXPECT_EQ(room.Find("Crown")->Layer(), himself);
    const auto bow = head->GetAllBelow<MeshRenderer>();
    // Without this an empty list would let the loop pass unnoticed.
    ASSERT_FALSE(bow.empty());
    for (const MeshRenderer* renderer : bow)
        EXPECT_EQ(renderer->object->Layer(), himself) << renderer->object->Name();
}

TEST(PlayedHashtags, NoddingOffOnATwinkleYieldsOneDreamCoin)
{
    TaggedRoom room;
    GameEntity* cushion = room.With("cushion", {0, 0, 1.5f}, {"fixed", "twinkle"});
    const auto coins = [&] { return room.Man().Score()->GetScoreByType(PlayerScore::ScoreType::DreamCoin); };
    room.HoldUntil("W", 3, [&] { return Distance(room.Head(), room.Middle(cushion)) < 0.35f; });
    room.Seconds(1);
    ASSERT_FALSE(room.Find("Dream coin (copy)")) << "he is wide awake";
    room.Hold("Z", 1);
    ASSERT_TRUE(room.Until(3, [&] { return bool(room.Find("Dream coin (copy)")); })) << ToText(room.Head());
    const Vec3 coin = room.Find("Dream coin (copy)")->transform->Position();
    EXPECT_LT(Distance(coin, room.Middle(cushion)), 1) << ToText(coin);
    EXPECT_GT(coin.y, 0.1f);

    room.Seconds(3);
    PlayGame::PutMan({coin.x, 0.01f, coin.z - 1.2f}, Vec3::Forward);
    room.HoldUntil("W", 6, [&] { return coins() > 0; });
    // Three more seconds give a second coin time to be counted.
    room.Seconds(3);
    EXPECT_EQ(coins(), 1) << ToText(coin);
    EXPECT_EQ(room.Amount(cushion, "twinkle"), 0);
    EXPECT_FALSE(room.Find("Dream coin (copy)"));
}

TEST(PlayedHashtags, ADreamCoinIsCaughtByWhomItSeemsToTouchThoughHeLiesBehindIt)
{
    // Seen from the camera at height 3 and z = -8, the line past the coin sinks by 0.32 per unit.
    // At 1.3 behind the coin it is about 0.18 above the floor, where he lies.
    for (const float behind : {0.0f, 0.9f, 1.3f}) {
        TaggedRoom room("- {template: hashtags/gifts/coin, position: [-2, 0.6, -0.5]}\n");
        PlayGame::PutMan({-2, 0.01f, behind - 0.5f}, Vec3::Right);
        room.Seconds(0.5f);
        EXPECT_EQ(room.Man().Score()->GetScoreByType(PlayerScore::ScoreType::DreamCoin), 1) << behind;
    }
}

}
}
