/*
 * Plays scripted keys and sticks in the playground and measures, frame by frame, how the crawling
 * looks and sounds. Positions of camera and chest are turned into speeds and distances, which must
 * stay within limits, and the two sounds must follow the movement. Each test starts a game of its
 * own, and where the way must be free, it clears the room before moving him. The times in a script
 * count from the start of that game, so the waits in the test have to match them.
 */
#include "engine/audio/AudioSource.h"
#include "engine/rendering/Camera.h"
#include "tests/pilots/PlayGame.h"

using namespace engine;

TEST(CrawlFeel, TheCameraGlidesWhateverHisBodyDoes)
{
    PlayGame game("playground");
    game.Play(
        "- {at: 0.5, key: A, state: down}\n- {at: 12, key: A, state: up}\n- {at: 12.1, key: D, state: down}");
    game.Seconds(0.4f);
    Vec3 eye = Camera::Main()->transform->Position(), last;
    float greatestJump = 0, greatestSpeed = 0;
    // At 60 frames a second this covers 24 s, and so includes the turn from left to right at 12 s.
    for (int i = 0; i < 24 * 60; ++i) {
        game.Frames();
        const Vec3 now = Camera::Main()->transform->Position();
        // The exchange returns the previous position and stores the new one. Times 60, a step of
        // 0.01 in one frame is a speed of 0.6.
        const Vec3 velocity = (now - std::exchange(eye, now)) * 60;
        // The first velocity has none before it to be compared with.
        if (i > 0)
            greatestJump = std::max(greatestJump, Distance(velocity, last));
        greatestSpeed = std::max(greatestSpeed, velocity.Length());
        last = velocity;
    }
    // The lower limit makes sure that the camera moved at all; a still one would pass the other
    // two.
    EXPECT_GT(greatestSpeed, 0.4f);
    EXPECT_LT(greatestSpeed, 2);
    EXPECT_LT(greatestJump, 0.06f);
}

TEST(CrawlFeel, ReversingHeDragsHimselfRoundAtOnce)
{
    const char* const keys = "- {at: 0.5, key: D, state: down}\n"
                             "- {at: 4, key: D, state: up}\n"
                             "- {at: 4.05, key: A, state: down}";
    // The thumb goes from 0.3 to -0.3 within about one frame, so the stick is never seen at rest
    // in the middle.
    const char* const quickThumb = "- {at: 0.4, connect: 0}\n"
                                   "- {at: 0.5, pad: 0, axis: LeftX, value: 1}\n"
                                   "- {at: 4, pad: 0, axis: LeftX, value: 0.3}\n"
                                   "- {at: 4.017, pad: 0, axis: LeftX, value: -0.3}\n"
                                   "- {at: 4.034, pad: 0, axis: LeftX, value: -1}";
    for (const char* script : {keys, quickThumb}) {
        SCOPED_TRACE(script);
        PlayGame game("playground");
        game.ClearAway();
        game.Play(script);
        game.Seconds(4);
        const Transform* chest = game.Find("Chest")->transform;
        // Measured at 4 s, when the scripts begin to turn him. He may slide on by less than 0.8,
        // and 2.5 s later must be more than 0.5 behind this point.
        const float turningPoint = chest->Position().x;
        for (int i = 0; i < 150; ++i) {
            game.Frames();
            EXPECT_LT(chest->Position().x, turningPoint + 0.8f);
        }
        EXPECT_LT(chest->Position().x, turningPoint - 0.5f);
    }
}

TEST(CrawlFeel, HeThrowsHimselfForwardAndThenCrawlsOnTheSameWayEachTime)
{
    struct Surface
    {
        const char* name;
        Vec3 point, up;
    };
    // Each up points away from its surface into the room, and each point lies 0.01 off it.
    for (const Surface& surface :
        {Surface{"floor", {-2, 0.01f, -1.2f}, Vec3::Up}, Surface{"back wall", {-2, 2, 2.99f}, Vec3::Back},
            Surface{"ceiling", {-2, 3.99f, 0}, Vec3::Down}})
    {
        SCOPED_TRACE(surface.name);
        std::vector<float> ways;
        for (int time = 0; time < 2; ++time) {
            PlayGame game("playground");
            game.ClearAway();
            game.PutMan(surface.point, Vec3::Right, surface.up);
            game.Seconds(2);
            const Rigidbody* chest = game.Get<Rigidbody>("Chest");
            const float start = chest->WorldCentreOfMass().x;
            game.Play("- {frame: 1, key: D, state: down}");
            // The first 0.75 s must bring more than 0.4, and the 2.75 s together more than 1.
            game.Seconds(0.75f);
            EXPECT_GT(chest->WorldCentreOfMass().x, start + 0.4f);
            game.Seconds(2);
            ways.push_back(chest->WorldCentreOfMass().x - start);
        }
        EXPECT_GT(ways[0], 1);
        // Exactly equal, with no tolerance: the same start and the same keys must give the same
        // movement.
        EXPECT_EQ(ways[0], ways[1]);
    }
}

TEST(CrawlFeel, HisPyjamasRubAndHisHandsPatOnlyWhileHeCrawls)
{
    PlayGame game("playground");
    game.ClearAway();
    const AudioSource* sliding = game.Get<AudioSource>("Sliding");
    const AudioSource* patting = game.Get<AudioSource>("Patting");
    // Counts the frames in which the sound begins: silent, playing, playing, silent, playing makes
    // two. The last state is kept between calls, so a pat that runs on into the next call is not
    // counted twice.
    auto pats = [&, wasPlaying = false](float seconds) mutable {
        int count = 0;
        for (int i = 0; i < seconds * 60; ++i) {
            game.Frames();
            const bool isPlaying = patting->IsPlaying();
            count += isPlaying && !wasPlaying;
            wasPlaying = isPlaying;
        }
        return count;
    };
    game.Seconds(2);
    EXPECT_EQ(pats(2), 0);
    EXPECT_FALSE(sliding->IsPlaying());
    game.Stick({1, 0});
    EXPECT_GT(pats(4), 5);
    EXPECT_TRUE(sliding->IsPlaying());
    EXPECT_GT(sliding->Volume(), 0);
    game.Stick({0, 0});
    // Gives him time to come to rest, and a last pat time to fade, before silence is demanded.
    game.Seconds(1.5f);
    EXPECT_EQ(pats(2), 0);
    EXPECT_FALSE(sliding->IsPlaying());
}
