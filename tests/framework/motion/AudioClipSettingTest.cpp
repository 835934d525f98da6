/*
 * Plays generated clips and reads from the audio history which object sounded which clip. Covered
 * are the limit on repeated plays, the random choice among clips, players with and without a
 * source of their own, and single shots at another pitch. The helper that reads the history
 * remembers its place between calls, so a test discards older entries by calling it once before it
 * plays anything.
 */
#include "engine/audio/Audio.h"
#include "framework/motion/sounds/AudioClipSettingPlayer.h"

using namespace framework;

namespace {

AudioClip* Clip(const char* name, float seconds = 0.5f)
{
    // One channel at 8000 samples per second: the usual half second makes 4000 samples. Lengths
    // matter below, where sources vanish once their clip has ended.
    return AudioClip::Make(name, std::vector<float>(size_t(seconds * 8000), 0.5f), 1, 8000);
}

/// Object and clip of everything that was played since the last call.
std::string Played()
{
    static size_t known = 0;
    std::string text;
    // The place is kept across tests, while the history may have become shorter since; without
    // this the reading would start beyond its end.
    known = std::min(known, Audio::History().size());
    for (; known < Audio::History().size(); ++known)
        text += Audio::History()[known].object->Name() + ":" + Audio::History()[known].clip->Name() + " ";
    return text;
}

}

TEST(AudioClipLimits, CountPlaysAndTheTimeBetween)
{
    StartUp start = StartUp::Headless();
    start.frameDelta = 0.05;
    TestGame game("", start);
    AudioClipLimiter limiter;
    limiter.maxInstanceCount = 2;
    Time::Scale(0); // Plays grow old all the same.
    std::string allowed;
    // At 0.05 seconds a frame, the play at 0.05 comes too soon after the first, while 0.2 is far
    // enough. At 0.4 two plays are still alive, which is the limit. By 1.05 the first has expired
    // and there is room again, but 1.1 is refused.
    for (int i = 0; i <= 22; ++i, game.Frames())
        if (i == 0 || i == 1 || i == 4 || i == 8 || i == 21 || i == 22)
            allowed += limiter.CheckCanPlay() ? "+" : "-";
    EXPECT_EQ(allowed, "+-+-+-");
    limiter.InstanceLifeTime(-1);
    EXPECT_TRUE(limiter.CheckCanPlay());
    EXPECT_TRUE(limiter.CheckCanPlay()) << "nothing is remembered";
}

TEST(AudioClipSettings, ChooseAmongTheirClips)
{
    TestGame game;
    AudioClipSetting setting(Clip("a"), 0.5f, 1);
    setting.bonusClips = {Clip("b"), Clip("c")};
    std::map<std::string, int> counts;
    for (int i = 0; i < 3000; ++i)
        ++counts[setting.Clip()->Name()];
    ASSERT_EQ(counts.size(), 3u);
    // A fair draw strays by about 26 from 1000, so a margin of 150 practically never fails by
    // chance.
    for (const auto& [name, count] : counts)
        EXPECT_NEAR(count, 1000, 150);
    // An asset takes over from the setting's own values: its empty list gives no clip, and the
    // volume is 1 instead of 0.5.
    setting.Asset(Create<AudioClipSettingAsset>("empty"));
    EXPECT_FALSE(setting.Clip());
    EXPECT_EQ(setting.Volume(), 1);
}

TEST(AudioClipSettings, PlayOnTheirSourceOrForTheWholeProgram)
{
    TestGame game(R"(
- {name: bell, components: [AudioSource, AudioClipSettingPlayer: {volumeScale: 0.5}]}
- {name: mute, components: [AudioClipSettingPlayer]})");
    auto* bell = game.Get<AudioClipSettingPlayer>("bell");
    AudioSource* source = bell->MyAudio();
    EXPECT_FALSE(source->playOnEnable);
    auto* ring = Create<AudioClipSettingAsset>("ring", [](auto& asset) {
        asset.audioClips = {Clip("ring")};
        asset.volume = 0.5f;
    });
    bell->Asset(ring);
    Played();
    bell->Play();
    EXPECT_EQ(Played(), "bell:ring ");
    // The asset's 0.5 times the player's scale of 0.5. A scale of 3 counts as 1, so the source
    // goes to 0.5 and not 1.5, without a new play.
    EXPECT_EQ(source->Volume(), 0.25f);
    bell->VolumeScale(3);
    EXPECT_EQ(source->Volume(), 0.5f);
    bell->Asset(Create<AudioClipSettingAsset>("hum", [](auto& asset) { asset.audioClips = {Clip("hum")}; }));
    // No call to Play was needed: the ring was still sounding, and the new asset is played in its
    // stead at once.
    EXPECT_EQ(Played(), "bell:hum ");
    bell->PlayDelayed(0.05f);
    bell->StopDelayed();
    game.Frames(5);
    EXPECT_EQ(Played(), "");
    bell->PlayDelayed(0.05f);
    game.Frames(5);
    EXPECT_EQ(Played(), "bell:hum ");

    auto* mute = game.Get<AudioClipSettingPlayer>("mute");
    mute->ClipSetting({Clip("click"), 1, 1});
    mute->Play();
    // Without a source on its object, the player uses the global one.
    EXPECT_EQ(Played(), "Global Audio Player: Sound:click ");
}

TEST(AudioClipSettings, SingleShotsWithAPitchHaveASourceOfTheirOwn)
{
    TestGame game("- {name: bell, components: [AudioSource: {spatialBlend: 1}]}");
    auto* bell = game.Get<AudioSource>("bell");
    Played();
    PlayOneShot(bell, Clip("ring"), 1, 1);
    PlayOneShot(bell, Clip("high"), 1, 1.5f);
    PlayOneShot(bell, Clip("slow"), 1, 0.5f);
    // Only the pitch of 1 can share the bell's source, since a source has one pitch for all it
    // plays.
    EXPECT_EQ(Played(), "bell:ring temp audio:high temp audio:slow ");
    EXPECT_EQ(game.Get<AudioSource>("temp audio")->spatialBlend, 1);
    // The half-second clip lasts a third of a second at pitch 1.5 and a whole one at 0.5, so one
    // child goes well before the other.
    game.Frames(35);
    EXPECT_EQ(bell->object->ChildCount(), 1);
    game.Frames(30);
    EXPECT_EQ(bell->object->ChildCount(), 0);
}
