/*
 * Reads IVF films of VP8 pictures: an asset reader turns the file's header into a clip with a
 * length, and VideoPictures loads the whole file, indexes its pictures and decodes them with
 * libvpx as time goes on. Show decodes in order up to the wanted time and paints just the last
 * result into a texture. Because VP8 pictures build on those before them, none may be skipped, and
 * going back means starting at the first. A damaged picture empties the list, so nothing more is
 * painted.
 */
#include "engine/video/VideoPictures.h"
#include "engine/data/StandIn.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"
#include "engine/video/VideoClip.h"
#include <fstream>
#include <vpx/vp8dx.h>
#include <vpx/vpx_decoder.h>

namespace engine {

namespace {

constexpr int largestSide = 4096;

// Little-endian: the last byte is taken first and shifted up, so 0x40 0x01 gives 0x0140, which is
// 320. The caller sees to it that at + count lies within the bytes.
uint32_t Number(std::span<const uint8_t> bytes, size_t at, int count)
{
    uint32_t number = 0;
    for (int i = count - 1; i >= 0; --i)
        number = number << 8 | bytes[at + i];
    return number;
}

const AssetReader films{
    ".ivf", [](const std::string& path, Assets::Parts& parts) -> std::string {
        std::array<uint8_t, VideoPictures::headerSize> start{};
        std::ifstream(path, std::ios::binary).read(reinterpret_cast<char*>(start.data()), start.size());
        const auto header = VideoPictures::ReadHeader(start);
        const std::string name = path.substr(path.rfind('/') + 1);
        parts.push_back({header ? "" : std::string(standInPart),
            Create<VideoClip>(name.substr(0, name.rfind('.')), [&](VideoClip& clip) {
                clip.file = header ? path : "";
                // With 300 pictures of 1/30 s this is 10 s; an unreadable film gets 1 s, as
                // VideoPlayer plays only lengths above 0.
                clip.length = header ? static_cast<float>(header->pictures * header->secondsPerTick) : 1;
            })});
        return header ? "" : "this is no film of VP8 pictures";
    }};

}

std::optional<VideoPictures::Header> VideoPictures::ReadHeader(std::span<const uint8_t> file)
{
    const std::string_view text(reinterpret_cast<const char*>(file.data()), file.size());
    if (text.size() < headerSize || !text.starts_with("DKIF") || text.substr(8, 4) != "VP80")
        return {};
    const uint32_t ticks = Number(file, 16, 4), seconds = Number(file, 20, 4);
    // A rate of 30 and a scale of 1 give 1/30 s per tick; a rate of 0 isn't divided by but gives
    // 0, which is refused below.
    const Header header{static_cast<int>(Number(file, 12, 2)), static_cast<int>(Number(file, 14, 2)),
        ticks > 0 ? static_cast<double>(seconds) / ticks : 0, Number(file, 24, 4)};
    const bool isPossible = header.width > 0 && header.width <= largestSide && header.height > 0 &&
        header.height <= largestSide && header.secondsPerTick > 0 && header.pictures > 0;
    return isPossible ? std::optional(header) : std::nullopt;
}

VideoPictures::VideoPictures(const std::string& path)
    : path(path), file(Files::ReadBytes(path).content), decoder(std::make_unique<vpx_codec_ctx>())
{
    const vpx_codec_dec_cfg_t settings{.threads = 1, .w = 0, .h = 0};
    const auto found = ReadHeader(file);
    if (!found || vpx_codec_dec_init(decoder.get(), vpx_codec_vp8_dx(), &settings, 0) != VPX_CODEC_OK) {
        Log::Warning({}, "The film {0} can't be read and shows nothing", path);
        return;
    }
    header = *found;
    constexpr size_t pictureHeaderSize = 12;
    for (size_t at = headerSize; at + pictureHeaderSize <= file.size();) {
        const size_t start = at + pictureHeaderSize;
        // A file cut short gives its last picture only the bytes that are left; the loop's
        // condition keeps the subtraction from going below zero.
        const size_t size = std::min<size_t>(Number(file, at, 4), file.size() - start);
        // The spans point into file, which must therefore stay unchanged as long as the pictures
        // are used.
        pictures.push_back(
            {Number(file, at + 4, 4) * header.secondsPerTick, std::span(file).subspan(start, size)});
        at = start + size;
    }
}

VideoPictures::~VideoPictures() { vpx_codec_destroy(decoder.get()); }

void VideoPictures::Show(float seconds, std::shared_ptr<Texture2D>& on)
{
    if (next > 0 && seconds < pictures[next - 1].time)
        next = 0;
    const size_t before = next;
    while (next < pictures.size() && pictures[next].time <= seconds)
        Decode(pictures[next++]);
    if (next != before && decoded)
        Paint(*decoded, on);
}

void VideoPictures::Decode(const Picture& picture)
{
    // A damaged size could ask for any amount of memory.
    const auto data = picture.data;
    const bool isWhole = data.size() >= 10 && !(data[0] & 1);
    // A key picture has bit 0 of its first byte clear and carries its width and height in the low
    // 14 bits of two numbers; the others take their size from it.
    const bool hasItsSize = !isWhole ||
        (int(Number(data, 6, 2) & 0x3fff) == header.width &&
            int(Number(data, 8, 2) & 0x3fff) == header.height);
    if (hasItsSize &&
        vpx_codec_decode(decoder.get(), data.data(), unsigned(data.size()), nullptr, 0) == VPX_CODEC_OK)
    {
        vpx_codec_iter_t place = nullptr;
        if (const vpx_image* image = vpx_codec_get_frame(decoder.get(), &place))
            decoded = image;
        return;
    }
    // The time is logged first, because picture lies in the vector that is cleared below.
    Log::Warning({}, "The film {0} is damaged after {1:0.0} s", path, picture.time);
    decoded = nullptr;
    pictures.clear();
    next = 0;
}

// From brightness and two colour differences, of which there is one pair for each square of four pixels.
void VideoPictures::Paint(const vpx_image& image, std::shared_ptr<Texture2D>& on)
{
    const int width = int(image.d_w), height = int(image.d_h);
    if (!on || on->Width() != width || on->Height() != height)
        on = ShareTexture(Texture2D::Make(width, height, false));
    colors.resize(size_t(width) * height);
    const auto channel = [](int value) { return uint8_t(Clamp(value >> 8, 0, 255)); };
    for (int y = 0; y < height; ++y) {
        const uint8_t* light = image.planes[VPX_PLANE_Y] + ptrdiff_t(y) * image.stride[VPX_PLANE_Y];
        const uint8_t* blue = image.planes[VPX_PLANE_U] + ptrdiff_t(y / 2) * image.stride[VPX_PLANE_U];
        const uint8_t* red = image.planes[VPX_PLANE_V] + ptrdiff_t(y / 2) * image.stride[VPX_PLANE_V];
        // Rows are stored bottom first: the image's top row goes to the last row of colors.
        Color32* row = &colors[size_t(height - 1 - y) * width];
        for (int x = 0; x < width; ++x) {
            // Fixed point in 256ths, with 128 added for rounding: brightness 235 without colour
            // gives (298 * 219 + 128) >> 8 = 255, and 16 gives 0.
            const int l = 298 * (light[x] - 16) + 128, b = blue[x / 2] - 128, r = red[x / 2] - 128;
            row[x] = {channel(l + 409 * r), channel(l - 100 * b - 208 * r), channel(l + 516 * b), 255};
        }
    }
    on->Pixels(colors);
}

}
