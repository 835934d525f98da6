#pragma once
#include "engine/rendering/Texture.h"

struct vpx_codec_ctx;
struct vpx_image;

namespace engine {

/// Gives the pictures of a film one after the other.
class VideoPictures
{
public:
    /// What the beginning of a film's file says.
    struct Header
    {
        int width, height;
        double secondsPerTick;
        uint32_t pictures;
    };
    /// None if it isn't the beginning of a film.
    static std::optional<Header> ReadHeader(std::span<const uint8_t> file);
    static constexpr size_t headerSize = 32;

    /// Without pictures if the file is damaged or has gone.
    explicit VideoPictures(const std::string& path);
    VideoPictures(const VideoPictures&) = delete;
    VideoPictures& operator=(const VideoPictures&) = delete;
    ~VideoPictures();

    /// Paints the picture of that time. What is damaged from somewhere on stays at the picture before.
    void Show(float seconds, std::shared_ptr<Texture2D>& on);

private:
    struct Picture
    {
        double time;
        std::span<const uint8_t> data;
    };

    void Decode(const Picture& picture);
    void Paint(const vpx_image& image, std::shared_ptr<Texture2D>& on);

    std::string path;
    std::vector<uint8_t> file;
    Header header{};
    std::vector<Picture> pictures;
    size_t next = 0;
    std::unique_ptr<vpx_codec_ctx> decoder;
    const vpx_image* decoded = nullptr; ///< Until the next one is.
    std::vector<Color32> colors;
};

}
