#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace engine {

/// Pixels in memory, 8 bits a channel. The first row is the bottom one, as in texture coordinates.
struct Image
{
    int width = 0;
    int height = 0;
    int channels = 4;
    std::vector<std::uint8_t> pixels;

    const std::uint8_t* Pixel(int x, int y) const { return &pixels[(std::size_t(y) * width + x) * channels]; }
    std::uint8_t* Pixel(int x, int y) { return &pixels[(std::size_t(y) * width + x) * channels]; }
};

/// Turns picture files into pixels and back.
class Images
{
public:
    // Anything larger is taken for damaged or malicious.
    static constexpr int LargestSide = 16384;
    static constexpr std::size_t MostPixels = std::size_t(1)
        << 25; ///< 8192 by 4096: a few kilobytes can unpack to as many.
    static constexpr std::size_t LargestFile = std::size_t(1) << 30;

    /// Reads PNG, JPG, TGA, BMP and the first picture of a GIF, with 3 channels or, where there is alpha, 4.
    /// Without a picture `problem` says why.
    static std::optional<Image> Decode(std::span<const std::uint8_t> file, std::string& problem);

    /// An empty result means that the image has no pixels or the codec failed.
    static std::vector<std::uint8_t> EncodePng(const Image& image);
    static std::vector<std::uint8_t> EncodeJpg(const Image& image, int quality = 75);
    static std::vector<std::uint8_t> EncodeTga(const Image& image);
};

} // namespace engine
