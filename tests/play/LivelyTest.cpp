/*
 * Plays in the playground room and measures how its loose things answer to a push: how far they
 * go, whether they fall and how soon they lie still. A test usually clears the room but for the
 * thing it is about, sets the man down, holds the stick and reads the bodies after some seconds.
 * The limits are ranges, as they judge behaviour and not exact paths.
 */
#include "engine/maths/Random.h"
#include "engine/physics/Collider.h"
#include "tests/pilots/PlayGame.h"

using namespace engine;

namespace {

/// Puts the man on the floor there, facing to the right of the room, and lets him crawl that way.
void CrawlRightFrom(PlayGame& game, Vec3 place)
{
    game.PutMan(place, Vec3::Right);
    // He settles for a second before the stick moves him. It is still held when this returns, so
    // callers need only let time pass.
    game.Seconds(1);
    game.Stick({1, 0});
}

}

TEST(Lively, HangingBallsSwingAndCalmDown)
{
    PlayGame game("playground");
    game.ClearAway("Hanging ball");
    Rigidbody* ball = game.Find("Hanging ball")->Child("Ball")->Get<Rigidbody>();
    game.Seconds(1);
    ball->AddForce({2, 0, 0}, PushMode::VelocityChange);
    game.Seconds(0.1f);
    int swings = 0;
    float seconds = 0;
    for (float last = 1; seconds < 20 && !ball->IsSleeping(); seconds += 0.1f) {
        game.Seconds(0.1f);
        // A swing is a change of sign between two looks: 0.3 and then -0.2 give a product below 0.
        // The first value of last is positive like the push, so setting off doesn't count.
        swings += ball->Velocity().x * last < 0;
        last = ball->Velocity().x;
    }
    EXPECT_GE(swings, 4);
    // A ball that never falls asleep runs the loop to its end at 20 seconds and fails here.
    EXPECT_LT(seconds, 7);
}

TEST(Lively, TheTowerTopplesWhenHeCrawlsIntoIt)
{
    PlayGame game("playground");
    const Rigidbody* top = game.Get<Rigidbody>("Tower block 10");
    CrawlRightFrom(game, {0.2f, 0.01f, -2.2f});
    // The tower must have stood through his second of rest, or its fall would say nothing about
    // his crawling.
    EXPECT_GT(top->Position().y, 0.7f);
    game.Seconds(3);
    EXPECT_LT(top->Position().y, 0.4f);
}

TEST(Lively, HeShovesLightThingsAlongAndHeavyOnesStay)
{
    for (const float mass : {1.0f, 14.0f, 120.0f}) {
        PlayGame game("playground");
        game.ClearAway("Big box");
        Rigidbody* box = game.Get<Rigidbody>("Big box");
        box->Mass(mass);
        box->Position({1.2f, 0.36f, -1.5f});
        CrawlRightFrom(game, {-0.5f, 0.01f, -1.5f});
        game.Seconds(2);
        const float way = box->Position().x - 1.2f;
        // The boxes of 1 and 14 kg must go between 0.3 and 0.9 m, the one of 120 kg at most 2 cm
        // either way.
        EXPECT_NEAR(way, mass < 100 ? 0.6f : 0, mass < 100 ? 0.3f : 0.02f) << mass << " kg";
    }
}

TEST(Lively, PropsLieStillSoonAfterHeHasGone)
{
    PlayGame game("playground");
    // The room isn't reset between rounds, so each starts from the disorder of the last. A round
    // is 15 random directions of 3 seconds each.
    for (int round = 0; round < 5; ++round) {
        SCOPED_TRACE(round);
        for (int i = 0; i < 15; ++i) {
            game.Stick(game.Direction(Random::Range(0.0f, 2 * Pi)));
            game.Seconds(3);
        }
        // Taken out of the physics, he can't keep nudging things while they are watched.
        game::Player::Instance()->IsPhysical(false);
        game.Seconds(4); // A stool that he has nearly tipped over rocks for three.
        for (const Rigidbody* body : PlayGame::Props()) {
            const std::string& name = body->object->Name();
            // Leaving out the first letter finds both "Ball" and "Hanging ball". Such things may
            // still roll a little, so their limit is looser.
            const bool rolls = name.find("all") != std::string::npos || name.starts_with("Marble");
            EXPECT_LT(body->Velocity().Length(), rolls ? 0.5f : 0.01f)
                << name << " at " << ToText(body->Position());
        }
        game::Player::Instance()->IsPhysical(true);
    }
}

TEST(Lively, HeShovesABallButClimbsItOnceItIsHeavy)
{
    for (const bool isHeavy : {false, true}) {
        PlayGame game("playground");
        game.ClearAway("Ball");
        Rigidbody* ball = game.Get<Rigidbody>("Ball");
        if (isHeavy)
            ball->Mass(500);
        ball->Position({0.8f, 0.26f, -1.7f});
        CrawlRightFrom(game, {-0.5f, 0.01f, -1.7f});
        bool hasClimbed = false;
        for (int i = 0; i < 30; ++i) {
            game.Seconds(0.1f);
            const Collider* ground = game::Player::Instance()->Walker()->Crawler()->GroundCollider();
            // Once set it stays set, so a single look with the ball under him is enough in these
            // three seconds. There may be no ground at all, hence the test for null.
            hasClimbed |= ground && ground->Body() == ball;
        }
        EXPECT_EQ(hasClimbed, isHeavy);
        // The ball starts at 0.8, so the light one must be shoved more than 0.8 m and the heavy
        // one must not.
        EXPECT_EQ(ball->Position().x > 1.6f, !isHeavy) << ball->Position().x;
    }
}
