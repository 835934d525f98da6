/*
 * Plays a short looping film in a headless game and judges it by one sampled point of each new
 * picture. The intact film must repeat itself from round to round and from game to game. Copies
 * that are cut short or have changed bytes must leave the player playing and the log nearly empty.
 */
#include "engine/video/VideoPlayer.h"
#include "engine/maths/Random.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

std::string TheFilm() { return Files::Join(Assets::ContentFolder(), "pictures/sheep.ivf"); }

/// Plays a file, and gives the middle of each picture that was another one than before.
std::vector<Color32> Play(const std::string& file, int frames)
{
    TestGame game("- {name: Film, components: [VideoPlayer: {loop: true}]}");
    auto& player = *game.Get<VideoPlayer>("Film");
    player.Clip(Create<VideoClip>("film", [&](VideoClip& clip) {
        clip.file = file;
        // Three seconds at 12 pictures each make a round of 36 pictures.
        clip.length = 3;
    }));
    player.Play();
    std::vector<Color32> middles;
    uint32_t version = 0;
    for (int i = 0; i < frames; ++i) {
        game.Frames();
        // Several frames show the same picture, so only a changed version counts as a new one.
        if (const Texture2D* picture = player.Picture(); picture && picture->Version() != version) {
            version = picture->Version();
            middles.push_back(Color32(picture->Sample(0.5f, 0.66f)));
        }
    }
    EXPECT_TRUE(player.IsPlaying());
    return middles;
}

}

TEST(VideoPlayer, ShowsTheSheepEachTimeItJumps)
{
    const std::vector<Color32> middles = Play(TheFilm(), 360);
    // 360 frames are six seconds, or two rounds. The test must stop here if the count is wrong,
    // because the checks below index up to picture 71.
    ASSERT_EQ(middles.size(), 72u) << "12 pictures a second";
    const auto isWool = [&](size_t i) { return middles[i].r > 200; };
    EXPECT_FALSE(isWool(0));
    EXPECT_TRUE(isWool(14));
    for (size_t i = 0; i < 36; ++i)
        EXPECT_EQ(isWool(i), isWool(i + 36)) << i;
    EXPECT_EQ(Play(TheFilm(), 360), middles);
}

TEST(VideoPlayer, ADamagedFilmCostsOnlyItsPictures)
{
    const std::vector<uint8_t> whole = Files::ReadBytes(TheFilm()).content;
    const std::string path = "damaged.ivf";
    // The header of an IVF file is 32 bytes long, so 31 ends just inside it and 50 shortly after
    // it.
    for (const size_t size : {size_t(0), size_t(31), size_t(50), whole.size() / 2}) {
        // A new recorder for each file makes the limit of two lines hold for each one separately.
        LogRecorder log;
        Files::WriteBytes(path, std::span(whole).first(size));
        Play(path, 200);
        EXPECT_LE(log.Lines().size(), 2u);
    }
    RandomGenerator chance;
    for (int i = 0; i < 60; ++i) {
        std::vector<uint8_t> bytes = whole;
        // Odd rounds damage only the start of the file, even rounds any part after the first 12
        // bytes. Each round begins with a fresh copy, so damage does not add up.
        for (int k = 0; k < 20; ++k)
            bytes[chance.Range(12, int(i % 2 ? 200 : bytes.size()))] = uint8_t(chance.Next());
        LogRecorder log;
        Files::WriteBytes(path, bytes);
        Play(path, 200);
        EXPECT_LE(log.Lines().size(), 2u);
    }
}
