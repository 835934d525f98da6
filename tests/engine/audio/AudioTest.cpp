/*
 * Checks sounds on two levels. The first tests follow only the clock, the state and the computed
 * gain of sources, counting frames of 1/60 s. The later ones open an output that mixes into memory
 * and look at the samples themselves for clicks, gaps, pitch and direction. There Hear() has to
 * keep both in step: it plays a game frame and then mixes exactly the sound of that frame.
 */
#include "engine/audio/Audio.h"
#include "engine/audio/AudioStream.h"
#include "tests/support/TestGame.h"
#include <AL/al.h>
#include <thread>

using namespace engine;

namespace {

constexpr int rate = Voices::memoryRate;

/// A tone that is far from silent nearly everywhere, so that any break in it is a click.
AudioClip* Tone(float seconds, int channels = 1, float frequency = 110)
{
    // Channels lie interleaved. The division i / channels in the loop is one of whole numbers, so
    // the samples of one moment get the same value in every channel.
    std::vector<float> samples(size_t(seconds * rate) * channels);
    for (size_t i = 0; i < samples.size(); ++i)
        samples[i] = 0.5f * std::sin(float(i / channels) * frequency * 2 * Pi / rate);
    return AudioClip::Make("tone", std::move(samples), channels, rate);
}

// Doesn't start by itself, so that a test can set clip and pitch before it calls Play().
const char* const radio = R"(
- name: radio
  components: [{AudioSource: {playOnEnable: false}}]
)";

AudioSource* Radio() { return TestGame::Get<AudioSource>("radio"); }

// Counts the frames until the source stops and gives 0 if it is silent already. The limit turns a
// sound that never ends into a wrong number instead of a test that hangs.
int FramesUntilSilence(TestGame& game, const AudioSource& source)
{
    int frames = 0;
    for (; source.IsPlaying() && frames < 1000; ++frames)
        game.Frames();
    return frames;
}

}

TEST(Audio, ClipEndsByTheClockOfSounds)
{
    const struct
    {
        float pitch, timeScale;
        // One second of sound lasts 60 frames divided by the size of the pitch, so 2 and -2 both
        // give 30 and 0.5 gives 120. The time scale must make no difference, not even at 0.
        int frames;
    } cases[] = {{1, 1, 60}, {2, 1, 30}, {2, 0, 30}, {0.5f, 0, 120}, {-2, 1, 30}};
    for (const auto& [pitch, timeScale, frames] : cases) {
        TestGame game(radio);
        game.Frames();
        Time::Scale(timeScale);
        Radio()->Clip(Tone(1));
        Radio()->Pitch(pitch);
        Radio()->Play();
        EXPECT_EQ(FramesUntilSilence(game, *Radio()), frames) << "pitch " << pitch << ", scale " << timeScale;
    }
}

TEST(Audio, PitchAndPauseMoveTheEnd)
{
    TestGame game(radio);
    game.Frames();
    AudioSource& source = *Radio();
    source.Clip(Tone(1));
    source.Play();
    game.Frames(30);
    // At pitch 0 the source counts as playing but stands still, so 100 frames later it is still at
    // the 0.5 s that the first 30 frames reached.
    source.Pitch(0);
    game.Frames(100);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_NEAR(source.Seconds(), 0.5f, 1e-4f);
    source.Pitch(1);
    source.Pause();
    game.Frames(100);
    EXPECT_FALSE(source.IsPlaying());
    // Goes on after the pause instead of starting over: half of the second is left, which is 30
    // frames.
    source.Play();
    EXPECT_EQ(FramesUntilSilence(game, source), 30);

    source.Loop(true);
    source.Play();
    // 90 frames are 1.5 s, which in a loop of one second is position 0.5. Without the loop the
    // current run is played to its end.
    game.Frames(90);
    EXPECT_NEAR(source.Seconds(), 0.5f, 1e-4f);
    source.Loop(false);
    EXPECT_EQ(FramesUntilSilence(game, source), 30);
}

TEST(Audio, PauseOfTheProgramStopsTheClock)
{
    TestGame game(radio);
    game.Frames();
    Radio()->Clip(Tone(1));
    Radio()->Play();
    game.Frames(30);
    FrameLoop::Pause(true);
    FrameLoop::Pause(false);
    // The 500 s arrive with the first frame after the pause, and none of them may count. The clip
    // of one second would be long over otherwise.
    FrameLoop::Run(500); // So long the window was minimised.
    EXPECT_NEAR(Radio()->Seconds(), 0.5f, 1e-4f);
    EXPECT_EQ(FramesUntilSilence(game, *Radio()), 30);
}

TEST(Audio, WhatBeginsDuringALoadIsHeardWhole)
{
    TestGame game(radio);
    game.Frames(2);
    Radio()->Clip(Tone(1));
    Radio()->Play();
    // The sound began just before this long frame, of which only 0.1 s counts. The next frame
    // counts in full, which makes 0.6.
    FrameLoop::Run(3); // So long the last frame took.
    EXPECT_NEAR(Radio()->Seconds(), 0.1f, 1e-4f);
    FrameLoop::Run(0.5);
    EXPECT_NEAR(Radio()->Seconds(), 0.6f, 1e-4f);
}

TEST(Audio, SourceObeysItsObjectAndItsClip)
{
    TestGame game(radio);
    game.Frames();
    AudioSource& source = *Radio();
    AudioClip* tone = Tone(1);
    AudioClip* other = Tone(2);
    source.Play();
    EXPECT_FALSE(source.IsPlaying()) << "there is no clip";
    source.Clip(tone);
    source.Play();
    // Setting the clip that is already there must not interrupt it, unlike the change to another
    // clip below.
    source.Clip(tone);
    EXPECT_TRUE(source.IsPlaying());
    source.PlayOneShot(other);
    source.Clip(other);
    EXPECT_EQ(Audio::Sounding().size(), 1u) << "another clip stops the main one, not the single shot";
    source.Stop();
    EXPECT_FALSE(source.IsPlaying());

    source.object->Active(false);
    // Neither call has any effect on an inactive object, which the count of the history confirms
    // at the end.
    source.Play();
    source.PlayOneShot(tone);
    EXPECT_FALSE(source.IsPlaying());
    source.playOnEnable = true;
    source.object->Active(true);
    EXPECT_TRUE(source.IsPlaying());
    source.Enabled(false);
    EXPECT_FALSE(source.IsPlaying());
    source.Enabled(true);
    EXPECT_TRUE(source.IsPlaying());
    // The source has had this clip since the exchange above and is playing it again, so it has to
    // stop with it.
    DestroyNow(other);
    EXPECT_FALSE(source.IsPlaying()) << "its clip is gone";
    game.Frames(2);
    // The four are the Play() with a clip, the single shot, the start by activation and the one by
    // enabling. The calls without a clip or on the inactive object left no entry.
    EXPECT_EQ(Audio::History().size(), 4u);
    EXPECT_EQ(Audio::History()[0].object, source.object);
}

TEST(Audio, GetsSofterWithTheDistance)
{
    TestGame game(R"(
- name: eye
  tag: Main Camera
  position: [0, 0, 1]
  components: [Camera]
- name: near
  position: [0, 0, 3]
  components: [{AudioSource: {spatialBlend: 1, volume: 0.5}}]
- name: half
  position: [0, 0, 5]
  components: [{AudioSource: {spatialBlend: 0.5}}]
- name: linear
  position: [0, 0, -4]
  components: [{AudioSource: {spatialBlend: 1, rolloff: Linear, minDistance: 1, maxDistance: 9}}]
- name: mute
  components: [{AudioSource: {mute: true}}]
- name: flat
  position: [100, 0, 0]
  components: [{AudioSource: {}}]
)");
    // Halves every gain below. The camera at z 1 is the listener.
    Audio::ListenerVolume(0.5f);
    // Near is 2 away: 1/2 for the distance, times volume 0.5, times 0.5. Half is 4 away but only
    // half spatial: (1 + 1/4) / 2 * 0.5 = 0.3125. Linear is 5 away between 1 and 9: (9 - 5) / 8 *
    // 0.5 = 0.25. Flat isn't spatial, so its 100 don't matter.
    const std::pair<const char*, float> cases[] = {
        {"near", 0.125f}, {"half", 0.3125f}, {"linear", 0.25f}, {"mute", 0}, {"flat", 0.5f}};
    for (const auto& [name, gain] : cases) {
        auto* source = game.Get<AudioSource>(name);
        source->Clip(Tone(1));
        source->Play();
        ASSERT_FALSE(Audio::Sounding().empty());
        EXPECT_NEAR(Audio::Sounding().back().gain, gain, 1e-4f) << name;
    }
    Audio::PlayAt(Tone(1), {0, 0, 3}, 0.5f);
    EXPECT_NEAR(Audio::Sounding().back().gain, 0.125f, 1e-4f);
    // The muted source is among the six: it sounds with gain 0 and runs on.
    EXPECT_EQ(Audio::Sounding().size(), 6u);
    game.Frames(61);
    EXPECT_TRUE(Audio::Sounding().empty());
}

TEST(Audio, MixerSetsTheLevelsOfItsGroups)
{
    TestGame game(radio);
    auto* master = Create<AudioGroup>("master");
    auto* music = Create<AudioGroup>("music", [&](AudioGroup& group) { group.parent = master; });
    auto* mixer = Create<AudioMixer>("mixer", [&](AudioMixer& made) {
        made.parameters = {{"MasterVolume", master}, {"MusicVolume", music}};
    });
    EXPECT_TRUE(mixer->SetFloat("MasterVolume", -20));
    // Levels are in decibels, and those of the parent multiply: -20 is 0.1 and -6.0206 is 0.5,
    // together 0.05.
    EXPECT_TRUE(mixer->SetFloat("MusicVolume", -6.0206f));
    EXPECT_FALSE(mixer->SetFloat("NoVolume", -80));
    EXPECT_NEAR(music->Gain(), 0.05f, 1e-4f);
    float level = 1;
    EXPECT_FALSE(mixer->GetFloat("NoVolume", level));
    // An unknown name leaves the variable as it was.
    EXPECT_EQ(level, 1);
    EXPECT_TRUE(mixer->GetFloat("MasterVolume", level));
    EXPECT_EQ(level, -20);
    // Taken as full silence. By the formula it would still be 0.0001, and the gain is compared
    // with exactly 0.
    mixer->SetFloat("MasterVolume", -80);
    EXPECT_EQ(music->Gain(), 0);
}

namespace {

/// Plays frames and gives what was heard of them, in stereo.
std::vector<float> Hear(TestGame& game, int frames)
{
    std::vector<float> heard;
    for (int i = 0; i < frames; ++i) {
        game.Frames();
        // One frame lasts 1/60 s, so this is as much sound as the game clock has just moved on.
        const std::vector<float> mixed = Voices::Mix(rate / 60);
        heard.insert(heard.end(), mixed.begin(), mixed.end());
    }
    return heard;
}

float Loudest(std::span<const float> samples)
{
    float loudest = 0;
    for (float sample : samples)
        loudest = std::max(loudest, std::abs(sample));
    return loudest;
}

/// The greatest step from one sample to the next of the same channel.
float SharpestStep(std::span<const float> samples)
{
    float sharpest = 0;
    // Left and right alternate, so the neighbour of the same channel is two places back. The first
    // pair has no neighbour; whoever checks a later piece has to include the pair before it.
    for (size_t i = 2; i < samples.size(); ++i)
        sharpest = std::max(sharpest, std::abs(samples[i] - samples[i - 2]));
    return sharpest;
}

/// A file with a tone of 5.5 s whose end meets its beginning, as 16-bit samples behind a plain header.
std::string LongFile()
{
    // 5.5 s at 110 Hz are 605 whole waves, which is why the loop has no step at its seam.
    const std::vector<float> tone = Tone(5.5f)->Samples();
    const auto size = uint32_t(tone.size() * 2);
    // The four dots hold the place of the length, which is known only at the end and is written
    // over them.
    std::string bytes = "RIFF....WAVEfmt ";
    const auto write = [&](auto value) { bytes.append(reinterpret_cast<const char*>(&value), sizeof value); };
    // The format block: its length of 16 bytes, plain PCM, one channel, samples per second and
    // bytes per second. Two bytes per sample and 16 bits follow.
    write(uint32_t(16)), write(uint16_t(1)), write(uint16_t(1)), write(uint32_t(rate)),
        write(uint32_t(rate * 2));
    write(uint16_t(2)), write(uint16_t(16));
    bytes += "data";
    write(size);
    for (float sample : tone)
        write(int16_t(std::lround(sample * 32767)));
    // The length leaves out the first 8 of the 44 header bytes, so 36 are added to the samples.
    const uint32_t rest = size + 36;
    memcpy(&bytes[4], &rest, 4);
    std::string path = Files::Join(Files::DataFolder(), "long.wav");
    Files::WriteText(path, bytes);
    return path;
}

// Leaves room for fades on top of the tone, while a sound cut off at its peak would jump by 0.5.
constexpr float smoothStep = 0.012f; ///< The tone's own greatest step is 0.0072.

}

TEST(AudioOutput, NeverClicks)
{
    TestGame game(radio);
    ASSERT_TRUE(Voices::OpenMemory());
    AudioSource& source = *Radio();
    source.Clip(Tone(3, 2));
    source.Loop(true);
    source.Play();
    std::vector<float> heard = Hear(game, 10);
    EXPECT_NEAR(Loudest(heard), 0.5f, 0.02f);
    // Plays 13 frames after a change and checks them for a click. It gives the loudness of the
    // last 1000 values only, when a fade has to be over.
    const auto listen = [&](const char* what) {
        const size_t before = heard.size();
        const std::vector<float> more = Hear(game, 13);
        heard.insert(heard.end(), more.begin(), more.end());
        // Begins with the last pair from before the change, so that a jump right at the border is
        // seen too.
        EXPECT_LT(SharpestStep(std::span(heard).subspan(before - 2)), smoothStep) << what;
        return Loudest(std::span(more).last(1000));
    };
    source.Volume(0.2f);
    EXPECT_NEAR(listen("a change of volume"), 0.1f, 0.02f);
    source.Volume(1);
    listen("a change of volume");
    source.Pause();
    EXPECT_EQ(listen("a pause"), 0);
    source.Play();
    EXPECT_GT(listen("going on"), 0.4f);
    source.Mute(true);
    EXPECT_EQ(listen("muting"), 0);
    source.Mute(false);
    listen("unmuting");
    source.Pan(1);
    listen("a new direction");
    source.object->Active(false);
    EXPECT_EQ(listen("switching off"), 0);
}

TEST(AudioOutput, LongFilesPlayWithoutGaps)
{
    TestGame game(radio);
    ASSERT_TRUE(Voices::OpenMemory());
    const std::string path = LongFile();
    std::string problem;
    AudioClip* clip = AudioClip::Open(path, problem);
    ASSERT_TRUE(clip) << problem;
    EXPECT_EQ(clip->Length(), 5.5f);
    EXPECT_NEAR(clip->Samples()[1000], Tone(1)->Samples()[1000], 1e-3f);
    Radio()->Clip(clip);
    Radio()->Loop(true);
    Radio()->Play();
    // 400 frames are almost 6.7 s, so the sound passes the end of the file and begins again.
    const std::vector<float> heard = Hear(game, 400);
    EXPECT_LT(SharpestStep(heard), smoothStep);
    // Pieces of rate / 10 values are 1/20 s, as two values make one moment. That is five and a
    // half waves, so each piece should contain a peak near 0.5.
    for (size_t i = 0; i + rate / 10 < heard.size(); i += rate / 10)
        ASSERT_GT(Loudest(std::span(heard).subspan(i, rate / 10)), 0.25f)
            << "silence at " << double(i) / 2 / rate;

    Files::WriteText(path, "no sound at all");
    EXPECT_FALSE(AudioClip::Open(path, problem));
    EXPECT_FALSE(problem.empty());
}

// Another thread feeds it, which may come by at any moment of its end.
TEST(AudioStream, ItsEndIsHeardOnce)
{
    TestGame game;
    ASSERT_TRUE(Voices::OpenMemory());
    std::string problem;
    const AudioClip& clip = *AudioClip::Open(LongFile(), problem);
    ALuint source = 0;
    alGenSources(1, &source);
    for (int i = 0; i < 100; ++i) {
        // Starts at 5.4 of 5.5 s, so 0.1 s is left to be heard.
        AudioStream stream(clip, source, true, false, 5.4);
        alSourcePlay(source);
        // Declared after the stream, so it is destroyed first: its destructor asks the thread to
        // stop and waits for it before the stream goes away.
        const std::jthread feeder([&stream](const std::stop_token& stop) {
            while (!stop.stop_requested())
                stream.Fill(1);
        });
        EXPECT_GT(Loudest(Voices::Mix(rate / 20)), 0.2f);
        // With the 1/20 s before, this makes 0.1125 s, just past the end. Anything heard after it
        // would be the end played again. Many rounds are needed, as the two threads meet
        // differently each time.
        Voices::Mix(rate / 16);
        ASSERT_EQ(Loudest(Voices::Mix(64)), 0) << "after " << i << " others";
    }
}

TEST(AudioOutput, SoundsHigherAsItComesNearer)
{
    // With sound at about 343 m/s, coming nearer at 30 m/s gives 440 * 343 / 313 = 482 Hz and
    // going away 440 * 343 / 373 = 405 Hz. Level 0 turns the effect off.
    for (const auto& [speed, dopplerLevel, pitch] : {std::tuple(-30.0f, 1.0f, 482.0f), {30.0f, 1.0f, 405.0f},
             {-30.0f, 0.0f, 440.0f}, {0.0f, 1.0f, 440.0f}})
    {
        TestGame game(radio);
        ASSERT_TRUE(Voices::OpenMemory());
        AudioSource& source = *Radio();
        source.Clip(Tone(5, 1, 440));
        source.SpatialBlend(1);
        source.minDistance = 100;
        source.dopplerLevel = dopplerLevel;
        source.Play();
        int waves = 0;
        float last = 0;
        for (int i = 0; i < 120; ++i) {
            source.transform->Position({0, 0, 90 + speed * static_cast<float>(i) / 60});
            const std::vector<float> heard = Hear(game, 1);
            // Counts how often the left channel rises through zero. Only the second half is
            // counted, 60 frames or one second, so the count is the frequency in Hz.
            for (size_t k = 0; i >= 60 && k < heard.size(); k += 2)
                waves += std::exchange(last, heard[k]) < 0 && last >= 0;
        }
        EXPECT_NEAR(waves, pitch, 4) << speed;
    }
}

TEST(AudioOutput, ComesFromItsSideAndGivesWayToMoreImportantSounds)
{
    TestGame game(radio);
    ASSERT_TRUE(Voices::OpenMemory());
    AudioSource& source = *Radio();
    source.Clip(Tone(5));
    source.SpatialBlend(1);
    source.transform->Position({3, 0, 0});
    source.priority = 200;
    source.Play();
    // The loudest value of each channel, x for left and y for right. The first half is left out,
    // as the sound may still be changing there.
    const auto sides = [](const std::vector<float>& heard) {
        Vec2 loudest;
        for (size_t i = heard.size() / 2; i < heard.size(); ++i)
            loudest[i % 2] = std::max(loudest[i % 2], std::abs(heard[i]));
        return loudest;
    };
    const Vec2 right = sides(Hear(game, 6));
    EXPECT_GT(right.y, right.x * 2);
    source.spread = 300;
    const Vec2 wide = sides(Hear(game, 12));
    EXPECT_LT(wide.y, wide.x * 1.5f);
    source.spread = 0;

    // Silent samples of half a second take up voices without being heard, so whatever is measured
    // comes from the radio.
    AudioClip* quiet = AudioClip::Make("quiet", std::vector<float>(rate / 2), 1, rate);
    SceneObject* crowd = SceneObject::Make("crowd");
    auto* many = crowd->Add<AudioSource>();
    for (int i = 0; i < Voices::most; ++i)
        many->PlayOneShot(quiet);
    Hear(game, 6);
    // The radio has the less important priority and has lost its voice to the crowd, but its clock
    // runs on.
    EXPECT_EQ(Loudest(Hear(game, 2)), 0);
    EXPECT_TRUE(source.IsPlaying());
    // Together with the 8 frames above this is 0.8 s, longer than the silent clips last, so voices
    // are free again.
    EXPECT_GT(Loudest(Hear(game, 40)), 0.05f) << "it has its voice again";
}

TEST(AudioClip, ADamagedFileIsOneLineAndSilence)
{
    TestGame game;
    const std::string folder = Files::Join(Files::DataFolder(), "content");
    Files::WriteText(Files::Join(folder, "bell.ogg"), "no sound at all");
    Assets::ContentFolder(folder);
    // Set up before the scene is loaded. Two sources ask for the same bad file, and together they
    // may cause only one error.
    LogRecorder log;
    Scenes::Load(TestGame::Write(
        "tower", "- {name: bell, components: [AudioSource: {clip: bell}, AudioSource: {clip: bell}]}"));
    game.Frames(2);
    EXPECT_TRUE(game.Find("bell"));
    EXPECT_EQ(log.Count(LogKind::Error), 1);
    Assets::ContentFolder("");
}
