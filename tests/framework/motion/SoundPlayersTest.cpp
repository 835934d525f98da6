/*
 * Checks components that play sounds through AudioSource: cross-fading, fading out before the next
 * sound, repeating at intervals, and turning a progress into decibels. Clip makes the test sounds,
 * and the games run at sixty frames a second, so fades are timed by counting frames. Results are
 * read from the sources themselves, from the audio history or from the number's value.
 */
#include "engine/audio/Audio.h"
#include "framework/motion/sounds/AudioCrossFader.h"
#include "framework/motion/sounds/AudioFadePlayer.h"
#include "framework/motion/sounds/IntervalAudioPlayer.h"
#include "framework/values/NumberBehaviour.h"

using namespace framework;

namespace {

// The sound is one channel of constant samples at 8000 a second, so its length is exact: 9 seconds
// are 72000 samples.
AudioClip* Clip(const char* name, float seconds)
{
    return AudioClip::Make(name, std::vector<float>(size_t(seconds * 8000), 0.5f), 1, 8000);
}

}

TEST(AudioCrossFader, PassesFromOneSoundToTheNext)
{
    TestGame game("- {name: Radio, components: [AudioCrossFader]}\n");
    auto* radio = game.Get<AudioCrossFader>("Radio");
    // The scene names no source, so the fader has to bring its own two, one for each side of a
    // fade.
    const std::vector<AudioSource*> sources = radio->GetAll<AudioSource>();
    ASSERT_EQ(sources.size(), 2u);
    // Answers -1 if a source holds the clip but is not playing and -2 if none holds it. The f in
    // -2.0f is needed, since all returns of the lambda must have the same type.
    const auto volumeOf = [&](const AudioClip* clip) {
        for (const AudioSource* source : sources)
            if (source->Clip() == clip)
                return source->IsPlaying() ? source->Volume() : -1;
        return -2.0f;
    };
    AudioClip *waltz = Clip("waltz", 9), *march = Clip("march", 9);
    radio->Volume(0.8f);
    radio->CrossFadeTo(waltz, 0);
    EXPECT_FLOAT_EQ(volumeOf(waltz), 0.8f) << "at once";
    radio->CrossFadeTo(march, 0.5f);
    // Fifteen frames are a quarter of a second, half of the fade, so each sound stands at half of
    // 0.8.
    game.Frames(15);
    EXPECT_NEAR(volumeOf(march), 0.4f, 0.05f);
    EXPECT_NEAR(volumeOf(waltz), 0.4f, 0.05f);
    game.Frames(20);
    EXPECT_FLOAT_EQ(volumeOf(march), 0.8f);
    // The faded source must let go of its clip as well, not merely fall silent.
    EXPECT_EQ(volumeOf(waltz), -2);
    radio->CrossFadeTo(nullptr, 0.1f);
    game.Frames(10);
    EXPECT_EQ(volumeOf(march), -2) << "silence";
}

TEST(AudioFadePlayer, LetsOneSoundGoBeforeTheNextComes)
{
    TestGame game(
        "- {name: Wind, components: [AudioSource, AudioFadePlayer: {fadeInSpeed: 9, fadeOutSpeed: 9}]}\n");
    auto* wind = game.Get<AudioFadePlayer>("Wind");
    const AudioSource* source = game.Get<AudioSource>("Wind");
    AudioClip *breeze = Clip("breeze", 1), *storm = Clip("storm", 1);
    wind->Clip(breeze);
    game.Frames(60);
    EXPECT_FALSE(source->IsPlaying()) << "nobody asked for it";
    wind->IsPlaying(true);
    game.Frames(90);
    // The clip lasts one second and 90 frames are one and a half, so it has to repeat.
    EXPECT_TRUE(source->IsPlaying());
    EXPECT_EQ(source->Clip(), breeze);
    EXPECT_EQ(source->Volume(), 1);
    wind->FadeTo({storm, 0.5f, 1});
    // The old sound is still fading out here; the new clip is taken over only after that, at its
    // own volume of 0.5.
    game.Frames(5);
    EXPECT_EQ(source->Clip(), breeze);
    EXPECT_LT(source->Volume(), 1);
    game.Frames(90);
    EXPECT_EQ(source->Clip(), storm);
    EXPECT_TRUE(source->IsPlaying());
    EXPECT_EQ(source->Volume(), 0.5f);
    wind->IsPlaying(false);
    game.Frames(60);
    EXPECT_FALSE(source->IsPlaying());
}

TEST(IntervalAudioPlayer, RepeatsItsSoundsAsOftenAsItShould)
{
    for (const char* mode : {"PlayAfterPreviousPlayAndInterval", "PlayOneShotAfterInterval"}) {
        // The recorder comes before the game because the warning is given while the scene is read.
        LogRecorder log;
        TestGame game(std::string(R"(
- name: Dog
  components:
  - AudioSource: {loop: true}
  - IntervalAudioPlayer: {intervalRange: {min: 0.1, max: 0.1}, countRange: {min: 3, max: 3}, playMode: )") +
            mode + "}\n");
        auto* dog = game.Get<IntervalAudioPlayer>("Dog");
        EXPECT_FALSE(game.Get<AudioSource>("Dog")->Loop());
        EXPECT_TRUE(log.Contains("can't use a looping AudioSource"));
        dog->clipSettings = {AudioClipSetting(Clip("bark", 0.4f), 1, 1)};
        // The history outlives a game and goes on growing, so only the difference counts.
        const size_t before = Audio::History().size();
        dog->Play();
        game.Frames(25);
        const bool isOneShot = dog->playMode == IntervalAudioPlayer::PlayMode::PlayOneShotAfterInterval;
        // 25 frames are about 0.42 seconds. One-shots come every 0.1 seconds and overlap, so all
        // three are out; the other mode waits for the bark of 0.4 to end and then for the
        // interval, and has played only once.
        EXPECT_EQ(Audio::History().size() - before, isOneShot ? 3u : 1u);
        game.Frames(90);
        EXPECT_EQ(Audio::History().size() - before, 3u);
        EXPECT_FALSE(dog->IsPlaying());
    }
}

TEST(LogarithmicVolumeNumber, SpeaksToTheMixerInDecibels)
{
    TestGame game("- {name: Volume, components: [LogarithmicVolumeNumber]}\n");
    auto* volume = game.Get<NumberBehaviour>("Volume");
    // The value is 20 times the decimal logarithm of the progress: 0.5 gives -6.02. Zero has no
    // logarithm, so the scale ends at -80, and progress below the range is held there.
    for (const auto& [progress, decibels] :
        {std::pair{-1.0f, -80.0f}, {0.1f, -19.99f}, {0.5f, -6.02f}, {1.0f, 0.0f}})
    {
        Send(volume->object, "SetVolumeProgress", progress);
        EXPECT_NEAR(volume->ValueAsFloat(), decibels, 0.01f) << progress;
    }
}
