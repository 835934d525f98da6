/*
 * Plays pieces through the one global music source and follows its clip and volume frame by frame,
 * first by direct calls and then through a scene component. A change of piece fades the old one
 * out on that same source before the new clip is put in.
 */
#include "framework/motion/sounds/GlobalMusicPlayer.h"

using namespace framework;

namespace {

// 80000 samples at 8000 a second last ten seconds, so no piece runs out during a test.
AudioClip* Clip(const char* name) { return AudioClip::Make(name, std::vector<float>(80000, 0.5f), 1, 8000); }

}

TEST(GlobalMusicPlayer, FadesFromOnePieceToTheNext)
{
    TestGame game;
    GlobalMusicPlayer& music = GlobalMusicPlayer::Instance();
    const Ref<AudioSource> source = music.Audio();
    EXPECT_EQ(source->object->Name(), "Global Audio Player: Music");
    AudioClip *calm = Clip("calm"), *wild = Clip("wild");

    music.TransitTo(calm, true, 0.8f, 0.5f, 0.5f);
    EXPECT_EQ(source->Clip(), calm);
    EXPECT_EQ(source->Volume(), 0);
    game.Frames(16);
    EXPECT_TRUE(source->IsPlaying());
    // Half of the fade squared is a quarter, and 0.8 / 4 = 0.2.
    EXPECT_NEAR(source->Volume(), 0.2f, 0.03f) << "half-way, softly";
    game.Frames(16);
    EXPECT_EQ(source->Volume(), 0.8f);

    music.TransitTo(wild, false, 1, 0.5f, 0.5f);
    game.Frames(15);
    EXPECT_EQ(source->Clip(), calm);
    const float left = source->Volume();
    EXPECT_GT(left, 0);
    EXPECT_LT(left, 0.4f);
    music.TransitTo(wild, false, 1, 0.5f, 0.5f);
    game.Frames();
    EXPECT_NEAR(source->Volume(), left, 0.03f) << "a new fade begins where the old one was";
    // Longer than fading out and in together, which take 60 frames.
    game.Frames(70);
    EXPECT_EQ(source->Clip(), wild);
    EXPECT_EQ(source->Volume(), 1);
    EXPECT_FALSE(source->Loop());

    music.Mute(true);
    music.TransitTo(wild, true, 0.5f, 0, 0);
    EXPECT_EQ(source->Volume(), 0.5f);
    EXPECT_FALSE(source->Loop()) << "the same piece just goes on";
    EXPECT_TRUE(source->Mute());
    music.Stop(0);
    EXPECT_FALSE(source->Clip());
}

TEST(GlobalMusicPlayer, IsAskedByScenes)
{
    TestGame game("- {name: Hall, components: [PlayGlobalMusic: {fadeInTime: 0}]}\n");
    auto* hall = game.Get<PlayGlobalMusic>("Hall");
    hall->audioClip = Clip("hall");
    // Called by hand, because the scene enabled the component before it had a clip.
    hall->OnEnable();
    game.Frames(2);
    const Ref<AudioSource> source = GlobalMusicPlayer::Instance().Audio();
    EXPECT_EQ(source->Volume(), 1);
    Scenes::Load(TestGame::Write("next", ""));
    game.Frames(2);
    EXPECT_TRUE(source && source->IsPlaying()) << "it outlives its scene";
}
