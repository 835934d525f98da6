#include "engine/system/Images.h"

#include <csetjmp>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <jerror.h>
#include <jpeglib.h>
#include <png.h>

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wall"
#pragma GCC diagnostic ignored "-Wextra"
#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_BMP
#define STBI_ONLY_GIF
#define STBI_ONLY_TGA
#define STBI_NO_STDIO
#define STBI_MAX_DIMENSIONS 16384
#include <stb/stb_image.h>
#pragma GCC diagnostic pop

namespace engine {

namespace {

/// Gives the image its size, unless no honest picture has it: a small file may claim gigabytes.
bool Resize(Image& image, std::uint64_t width, std::uint64_t height, int channels)
{
    constexpr std::uint64_t side = Images::LargestSide;
    if (width == 0 || height == 0 || width > side || height > side || width * height > Images::MostPixels)
        return false;
    image.width = int(width);
    image.height = int(height);
    image.channels = channels;
    image.pixels.resize(width * height * channels);
    return true;
}

constexpr const char* SizeProblem = "the picture has an impossible size";

std::string DecodePng(std::span<const std::uint8_t> file, Image& image)
{
    png_image png = {};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&png, file.data(), file.size()))
        return png.message;
    png.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
    png.format = png.format & PNG_FORMAT_FLAG_ALPHA ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
    if (!Resize(image, png.width, png.height, PNG_IMAGE_SAMPLE_CHANNELS(png.format))) {
        png_image_free(&png);
        return SizeProblem;
    }
    // A negative row length fills the picture from its bottom row up.
    int row = image.width * image.channels;
    if (!png_image_finish_read(&png, nullptr, image.pixels.data(), -row, nullptr))
        return png.message;
    return {};
}

/// The JPG library ends the program on an error unless it is led out by a jump.
struct JpgErrors : jpeg_error_mgr
{
    std::jmp_buf wayOut;
    char text[JMSG_LENGTH_MAX] = "";

    JpgErrors()
    {
        jpeg_std_error(this);
        error_exit = [](j_common_ptr jpg) {
            auto& errors = static_cast<JpgErrors&>(*jpg->err);
            errors.format_message(jpg, errors.text);
            std::longjmp(errors.wayOut, 1);
        };
        emit_message = [](j_common_ptr jpg, int level) {
            // A file that ends early would give a half grey picture.
            if (level < 0 && jpg->err->msg_code == JWRN_JPEG_EOF)
                jpg->err->error_exit(jpg);
        };
        output_message = [](j_common_ptr) {};
    }
};

/// Ink to light; files with this colour model store it inverted.
void ConvertInk(const std::uint8_t* ink, std::uint8_t* pixels, int count)
{
    for (int i = 0; i < count; i++) {
        for (int channel = 0; channel < 3; channel++)
            pixels[i * 3 + channel] = std::uint8_t(ink[i * 4 + channel] * ink[i * 4 + 3] / 255);
    }
}

std::string DecodeJpg(std::span<const std::uint8_t> file, Image& image)
{
    JpgErrors errors;
    jpeg_decompress_struct jpg = {};
    std::vector<std::uint8_t> ink;
    jpg.err = &errors;
    if (setjmp(errors.wayOut)) {
        jpeg_destroy_decompress(&jpg);
        return errors.text;
    }
    jpeg_create_decompress(&jpg);
    jpeg_mem_src(&jpg, file.data(), file.size());
    jpeg_read_header(&jpg, TRUE);
    bool isInk = jpg.num_components == 4;
    jpg.out_color_space = isInk ? JCS_CMYK : JCS_RGB;
    if (!Resize(image, jpg.image_width, jpg.image_height, 3)) {
        jpeg_destroy_decompress(&jpg);
        return SizeProblem;
    }
    ink.resize(isInk ? std::size_t(image.width) * 4 : 0);

    jpeg_start_decompress(&jpg);
    while (jpg.output_scanline < jpg.output_height) {
        std::uint8_t* pixels = image.Pixel(0, image.height - 1 - int(jpg.output_scanline));
        std::uint8_t* row = isInk ? ink.data() : pixels;
        jpeg_read_scanlines(&jpg, &row, 1);
        if (isInk)
            ConvertInk(row, pixels, image.width);
    }
    jpeg_finish_decompress(&jpg);
    jpeg_destroy_decompress(&jpg);
    return {};
}

std::string DecodeOther(std::span<const std::uint8_t> file, Image& image)
{
    int width = 0, height = 0, channels = 0;
    if (!stbi_info_from_memory(file.data(), int(file.size()), &width, &height, &channels))
        return "not a picture of a known kind";
    int wanted = channels == 2 || channels == 4 ? 4 : 3;
    if (!Resize(image, std::uint64_t(width), std::uint64_t(height), wanted))
        return SizeProblem;
    stbi_uc* pixels =
        stbi_load_from_memory(file.data(), int(file.size()), &width, &height, &channels, wanted);
    if (!pixels)
        return stbi_failure_reason();
    std::size_t row = std::size_t(image.width) * wanted;
    for (int y = 0; y < image.height; y++)
        std::memcpy(image.Pixel(0, image.height - 1 - y), pixels + std::size_t(y) * row, row);
    stbi_image_free(pixels);
    return {};
}

bool IsWhole(const Image& image)
{
    return image.width > 0 && image.height > 0 && (image.channels == 3 || image.channels == 4) &&
        image.pixels.size() == std::size_t(image.width) * image.height * image.channels;
}

} // namespace

std::optional<Image> Images::Decode(std::span<const std::uint8_t> file, std::string& problem)
{
    auto startsWith = [&](std::string_view mark) {
        return file.size() >= mark.size() && std::memcmp(file.data(), mark.data(), mark.size()) == 0;
    };
    Image image;
    if (file.size() > LargestFile)
        problem = "the file is too large";
    else if (startsWith("\x89PNG"))
        problem = DecodePng(file, image);
    else if (startsWith("\xFF\xD8"))
        problem = DecodeJpg(file, image);
    else
        problem = DecodeOther(file, image);
    if (!problem.empty())
        return {};
    return image;
}

std::vector<std::uint8_t> Images::EncodePng(const Image& image)
{
    if (!IsWhole(image))
        return {};
    png_image png = {};
    png.version = PNG_IMAGE_VERSION;
    png.width = png_uint_32(image.width);
    png.height = png_uint_32(image.height);
    png.format = image.channels == 4 ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::vector<std::uint8_t> file(size);
    int row = image.width * image.channels;
    if (!png_image_write_to_memory(&png, file.data(), &size, 0, image.pixels.data(), -row, nullptr))
        return {};
    file.resize(size);
    file.shrink_to_fit();
    return file;
}

std::vector<std::uint8_t> Images::EncodeJpg(const Image& image, int quality)
{
    if (!IsWhole(image))
        return {};
    JpgErrors errors;
    jpeg_compress_struct jpg = {};
    unsigned char* data = nullptr;
    unsigned long size = 0;
    jpg.err = &errors;
    if (setjmp(errors.wayOut)) {
        jpeg_destroy_compress(&jpg);
        std::free(data);
        return {};
    }
    jpeg_create_compress(&jpg);
    jpeg_mem_dest(&jpg, &data, &size);
    jpg.image_width = JDIMENSION(image.width);
    jpg.image_height = JDIMENSION(image.height);
    jpg.input_components = image.channels;
    jpg.in_color_space = image.channels == 4 ? JCS_EXT_RGBX : JCS_RGB;
    jpeg_set_defaults(&jpg);
    jpeg_set_quality(&jpg, quality, TRUE);
    jpeg_start_compress(&jpg, TRUE);
    while (jpg.next_scanline < jpg.image_height) {
        auto* row = const_cast<std::uint8_t*>(image.Pixel(0, image.height - 1 - int(jpg.next_scanline)));
        jpeg_write_scanlines(&jpg, &row, 1);
    }
    jpeg_finish_compress(&jpg);
    jpeg_destroy_compress(&jpg);
    std::vector<std::uint8_t> file(data, data + size);
    std::free(data);
    return file;
}

std::vector<std::uint8_t> Images::EncodeTga(const Image& image)
{
    if (!IsWhole(image) || image.width > 0xFFFF || image.height > 0xFFFF)
        return {};
    // Plain colours, rows from the bottom up; the last byte tells how many bits are alpha.
    std::vector<std::uint8_t> file = {0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, std::uint8_t(image.width),
        std::uint8_t(image.width >> 8), std::uint8_t(image.height), std::uint8_t(image.height >> 8),
        std::uint8_t(image.channels * 8), std::uint8_t(image.channels == 4 ? 8 : 0)};
    std::size_t start = file.size();
    file.insert(file.end(), image.pixels.begin(), image.pixels.end());
    for (std::size_t i = start; i < file.size(); i += image.channels)
        std::swap(file[i], file[i + 2]);
    return file;
}

} // namespace engine
