/*
 * Checks the picture encoders and Decode, which returns an image or else a message in its second
 * argument. Slope draws pictures in which each place has a predictable colour, and these go
 * through an encoder and back. The other tests feed Decode small files written out by hand, as
 * well as encoded ones that are cut short, given false sizes or damaged at random.
 */
#include "engine/system/Images.h"

#include <algorithm>
#include <cstdlib>
#include <gtest/gtest.h>
#include <random>

using namespace engine;

using Bytes = std::vector<std::uint8_t>;

/// Red grows to the right, green upward.
static Image Slope(int width, int height, int channels)
{
    Image image{width, height, channels, Bytes(std::size_t(width) * height * channels)};
    for (int y = 0; y < height; y++) {
        for (int x = 0; x < width; x++) {
            std::uint8_t* pixel = image.Pixel(x, y);
            // The division keeps the value below 255: with a width of 37 the last column has 36 *
            // 255 / 37 = 248.
            pixel[0] = std::uint8_t(x * 255 / width);
            pixel[1] = std::uint8_t(y * 255 / height);
            pixel[2] = 40;
            // Alpha wraps around in wide pictures: at x = 63 it is 315 - 256 = 59.
            if (channels == 4)
                pixel[3] = std::uint8_t(x * 5);
        }
    }
    return image;
}

/// The smallest BMP and GIF: red below (or beside) blue.
static const Bytes bmp = {'B', 'M', 62, 0, 0, 0, 0, 0, 0, 0, 54, 0, 0, 0, 40, 0, 0, 0, 1, 0, 0, 0, 2, 0, 0, 0,
    1, 0, 24, 0, 0, 0, 0, 0, 8, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 255, 0, 255, 0,
    0, 0};
static const Bytes gif = {'G', 'I', 'F', '8', '9', 'a', 1, 0, 2, 0, 0x80, 0, 0, 255, 0, 0, 0, 0, 255, ',', 0,
    0, 0, 0, 1, 0, 2, 0, 0, 2, 2, 0x44, 0x0A, 0, ';'};

TEST(ImagesTest, RoundTrips)
{
    std::string problem;
    for (int channels : {3, 4}) {
        Image image = Slope(37, 21, channels);
        // PNG and TGA lose nothing, so the pixels must match byte for byte.
        for (const Bytes& file : {Images::EncodePng(image), Images::EncodeTga(image)}) {
            std::optional<Image> read = Images::Decode(file, problem);
            ASSERT_TRUE(read) << problem;
            EXPECT_EQ(read->width, 37);
            EXPECT_EQ(read->height, 21);
            EXPECT_EQ(read->channels, channels);
            EXPECT_EQ(read->pixels, image.pixels);
        }

        std::optional<Image> jpg = Images::Decode(Images::EncodeJpg(image), problem);
        ASSERT_TRUE(jpg) << problem;
        // JPG has no alpha, so even a picture with four channels comes back with three. Its
        // colours are only close, hence the tolerance below.
        ASSERT_EQ(jpg->pixels.size(), 37u * 21 * 3);
        for (int y = 0; y < 21; y++) {
            for (int x = 0; x < 37; x++) {
                for (int channel = 0; channel < 3; channel++)
                    EXPECT_NEAR(jpg->Pixel(x, y)[channel], image.Pixel(x, y)[channel], 24);
            }
        }
    }
    EXPECT_LT(
        Images::EncodeJpg(Slope(200, 200, 3), 20).size(), Images::EncodeJpg(Slope(200, 200, 3), 95).size());
    // The size asks for 4 * 4 * 4 = 64 bytes but there are none, so encoding gives an empty
    // result.
    EXPECT_TRUE(Images::EncodePng(Image{4, 4, 4, {}}).empty());
}

TEST(ImagesTest, ReadsBmpAndGif)
{
    std::string problem;
    std::optional<Image> image = Images::Decode(bmp, problem);
    ASSERT_TRUE(image) << problem;
    EXPECT_EQ(image->pixels, (Bytes{255, 0, 0, 0, 0, 255}));

    image = Images::Decode(gif, problem);
    ASSERT_TRUE(image) << problem;
    ASSERT_EQ(image->height, 2);
    // Row 0 is the bottom of the picture, while a GIF is stored from the top. Only three bytes of
    // each pixel are compared, so an alpha channel may follow them.
    EXPECT_EQ(Bytes(image->Pixel(0, 0), image->Pixel(0, 0) + 3), (Bytes{0, 0, 255}));
    EXPECT_EQ(Bytes(image->Pixel(0, 1), image->Pixel(0, 1) + 3), (Bytes{255, 0, 0}));
}

TEST(ImagesTest, DamagedFilesGiveAMessage)
{
    Image image = Slope(64, 64, 4);
    Bytes png = Images::EncodePng(image);
    Bytes jpg = Images::EncodeJpg(image);
    Bytes hugePng = png;
    // Byte 16 of a PNG is the highest byte of its width, so 64 becomes 0x7F000040, over two
    // billion.
    hugePng[16] = 0x7F;
    Bytes hugeTga = Images::EncodeTga(image);
    // These are the high bytes of a TGA's width and height. Both sides grow from 64 to 65344,
    // which would take about 17 billion bytes of pixels.
    hugeTga[13] = hugeTga[15] = 0xFF;

    const Bytes files[] = {{}, {1, 2, 3}, {png.begin(), png.begin() + 8}, {png.begin(), png.end() - 40},
        {jpg.begin(), jpg.begin() + 2}, {jpg.begin(), jpg.end() - 40}, hugePng, hugeTga};
    for (const Bytes& file : files) {
        std::string problem;
        EXPECT_FALSE(Images::Decode(file, problem)) << file.size();
        EXPECT_NE(problem, "");
    }
}

TEST(ImagesTest, FilesWithoutTheirPixelsAreRefusedBeforeMemoryIsTaken)
{
    const auto cut = [](Bytes file, std::size_t bytes) {
        file.resize(file.size() - bytes);
        return file;
    };
    Bytes wideGif = gif;
    // High bytes of the GIF's overall width and height: 1 by 2 becomes 3841 by 3842, with no more
    // pixel data than before.
    wideGif[7] = wideGif[9] = 15;
    Bytes wideJpg = Images::EncodeJpg(Slope(8, 8, 3));
    const Bytes frameMark = {0xFF, 0xC0};
    // FF C0 opens the baseline frame header, so EncodeJpg has to write one for this to be found.
    // Height starts five bytes after the mark and width seven, high byte first, so each 8 becomes
    // 3848.
    const auto frame = std::search(wideJpg.begin(), wideJpg.end(), frameMark.begin(), frameMark.end());
    frame[5] = frame[7] = 15;
    const Bytes emptyPng = {137, 80, 78, 71, 13, 10, 26, 10, 0, 0, 0, 13, 73, 72, 68, 82, 0, 0, 15, 160, 0, 0,
        15, 160, 8, 0, 0, 0, 0, 203, 20, 188, 222, 0, 0, 0, 9, 73, 68, 65, 84, 120, 156, 99, 0, 0, 0, 1, 0, 1,
        94, 255, 125, 249, 0, 0, 0, 0, 73, 69, 78, 68, 174, 66, 96, 130};

    const Bytes files[] = {{0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 15, 0, 15, 32, 8},
        {0, 0, 10, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 15, 0, 15, 24, 0, 255, 1, 2, 3},
        cut(Images::EncodeTga(Slope(4, 4, 3)), 1), {'G', 'I', 'F', '8', '9', 'a', 0, 15, 0, 15, 0, 0, 0, ';'},
        cut(gif, 3), wideGif, cut(bmp, 2), wideJpg, emptyPng};
    for (const Bytes& file : files) {
        std::string problem;
        EXPECT_FALSE(Images::Decode(file, problem)) << file.size();
        // The exact message shows that the size check refused the file, and not the decoder at
        // some later point.
        EXPECT_EQ(problem, "the file is too short for the picture that it announces") << file.size();
    }
}

TEST(ImagesTest, ReadsInterlacedPngsOfSixteenBitsAndTgasWithRuns)
{
    const Bytes png = {137, 80, 78, 71, 13, 10, 26, 10, 0, 0, 0, 13, 73, 72, 68, 82, 0, 0, 0, 3, 0, 0, 0, 1,
        16, 0, 0, 0, 1, 25, 28, 167, 189, 0, 0, 0, 17, 73, 68, 65, 84, 120, 156, 99, 208, 208, 96, 168, 168,
        96, 8, 8, 0, 0, 7, 137, 1, 225, 104, 28, 20, 80, 0, 0, 0, 0, 73, 69, 78, 68, 174, 66, 96, 130};
    const Bytes tga = {0, 0, 11, 0, 0, 0, 0, 0, 0, 0, 0, 0, 3, 0, 1, 0, 8, 0, 128, 40, 1, 80, 120};
    for (const Bytes& file : {png, tga}) {
        std::string problem;
        const std::optional<Image> image = Images::Decode(file, problem);
        ASSERT_TRUE(image) << problem;
        // Grey comes back as three equal channels, and samples of sixteen bits are brought down to
        // eight.
        EXPECT_EQ(image->pixels, (Bytes{40, 40, 40, 80, 80, 80, 120, 120, 120}));
    }
}

TEST(ImagesTest, SurvivesRandomDamage)
{
    Image image = Slope(24, 24, 4);
    const Bytes files[] = {
        Images::EncodePng(image), Images::EncodeJpg(image), Images::EncodeTga(image), bmp, gif};
    // The fixed seed gives the same damage in every run, so a failure can be repeated.
    std::mt19937 random(7);
    const char* rounds = std::getenv("FUZZ_ROUNDS");
    // FUZZ_ROUNDS allows longer runs than the usual 400. Text that isn't a number counts as 0 and
    // runs no round.
    for (int round = rounds ? std::atoi(rounds) : 400; round > 0; round--) {
        // Each file is taken by value, so that damage doesn't pile up from round to round.
        for (Bytes file : files) {
            // Changes one to four bytes. An odd i may hit any place, an even one only the first 64
            // bytes, where the headers are: starting at 3, the bytes alternate between the two.
            for (int i = int(random() % 4); i >= 0; i--)
                file[random() % (i % 2 ? file.size() : std::min<std::size_t>(file.size(), 64))] =
                    std::uint8_t(random());
            if (random() % 4 == 0)
                file.resize(random() % file.size());
            std::string problem;
            std::optional<Image> read = Images::Decode(file, problem);
            // Some damage leaves a readable picture, so success is fine as long as the size fits
            // the pixels.
            if (read)
                EXPECT_EQ(read->pixels.size(), std::size_t(read->width) * read->height * read->channels);
            else
                EXPECT_NE(problem, "");
        }
    }
}
