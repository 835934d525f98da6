/*
 * Decodes PNG, JPG, BMP, GIF and TGA files into raw pixels, and encodes such pixels as PNG, JPG or
 * TGA. `Images::Decode` chooses a reader by the first bytes. Each reader compares the announced
 * size with the length of the file before `Resize` allocates anything, so a tiny file can't demand
 * a huge picture. Readers return a text that is empty on success, while encoders return an empty
 * file on failure. Rows lie from the bottom up in an `Image`, so they are turned over wherever a
 * library counts from the top.
 */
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
    // Both sides are bounded before they are multiplied, which keeps the product small. An image
    // that is refused stays as it was.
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

constexpr const char* PixelsProblem = "the file is too short for the picture that it announces";

/// The PNG library too is led out of an error by a jump.
struct PngReader
{
    // The part of the file that `Take` hasn't handed out yet.
    std::span<const std::uint8_t> rest;
    std::string problem;
    // Made before `info`, which needs it: members are initialised in the order of their
    // declaration. `this` is the pointer that `Fail` gets back.
    png_structp png =
        png_create_read_struct(PNG_LIBPNG_VER_STRING, this, Fail, [](png_structp, const char*) {});
    png_infop info = png_create_info_struct(png);

    explicit PngReader(std::span<const std::uint8_t> file) : rest(file) { png_set_read_fn(png, this, Take); }
    ~PngReader() { png_destroy_read_struct(&png, &info, nullptr); }

    static void Fail(png_structp png, const char* message)
    {
        // Stored before the jump, as the message is how `DecodePng` learns that reading failed.
        static_cast<PngReader*>(png_get_error_ptr(png))->problem = message;
        png_longjmp(png, 1);
    }
    static void Take(png_structp png, png_bytep bytes, std::size_t count)
    {
        auto& rest = static_cast<PngReader*>(png_get_io_ptr(png))->rest;
        // `png_error` ends in `Fail` and doesn't return, so the copy below never reads past the
        // file.
        if (count > rest.size())
            png_error(png, PixelsProblem);
        std::memcpy(bytes, rest.data(), count);
        rest = rest.subspan(count);
    }
};

// Holds the target of the jump, and no object here has a destructor that the jump would skip. The
// reader belongs to the caller and is still destroyed there.
void ReadPng(PngReader& reader, Image& image)
{
    constexpr std::uint64_t bestDeflateRatio = 1032;
    const png_structp png = reader.png;
    if (setjmp(png_jmpbuf(png)))
        return;
    // Nothing but pixels and transparency: texts and profiles may unpack to any size.
    png_set_keep_unknown_chunks(png, PNG_HANDLE_CHUNK_NEVER, nullptr, -1);
    png_read_info(png, reader.info);
    const std::uint64_t width = png_get_image_width(png, reader.info),
                        height = png_get_image_height(png, reader.info);
    // Deflate shrinks data to 1/1032 at best. A picture of 1000 x 1000 pixels with 3 bytes each
    // unpacks to 3,000,000 bytes, so fewer than 2907 remaining bytes can't hold it.
    if (png_get_rowbytes(png, reader.info) * height > reader.rest.size() * bestDeflateRatio)
        png_error(png, PixelsProblem);
    // These three bring palettes, low bit depths, 16 bits and greys to 8 bits with 3 or 4
    // channels. They have to come before `png_read_update_info`, which works out the channel count
    // that `Resize` gets.
    png_set_expand(png);
    png_set_scale_16(png);
    png_set_gray_to_rgb(png);
    const int passes = png_set_interlace_handling(png);
    png_read_update_info(png, reader.info);
    if (!Resize(image, width, height, png_get_channels(png, reader.info)))
        png_error(png, SizeProblem);
    // An interlaced file comes in several passes over the same rows, each adding pixels to what
    // the earlier ones left, so the whole image has to stay in memory between them.
    for (int pass = 0; pass < passes; pass++) {
        for (int y = image.height - 1; y >= 0; y--)
            png_read_row(png, image.Pixel(0, y), nullptr);
    }
}

std::string DecodePng(std::span<const std::uint8_t> file, Image& image)
{
    PngReader reader(file);
    ReadPng(reader, image);
    return reader.problem;
}

/// The JPG library ends the program on an error unless it is led out by a jump.
struct JpgErrors : jpeg_error_mgr
{
    std::jmp_buf wayOut;
    char text[JMSG_LENGTH_MAX] = "";

    JpgErrors()
    {
        // Fills in the library's standard handlers, so it has to run before the three below
        // replace some of them.
        jpeg_std_error(this);
        error_exit = [](j_common_ptr jpg) {
            auto& errors = static_cast<JpgErrors&>(*jpg->err);
            errors.format_message(jpg, errors.text);
            std::longjmp(errors.wayOut, 1);
        };
        // Negative levels are warnings. Those about an early end become errors; the others are
        // dropped, and decoding goes on.
        emit_message = [](j_common_ptr jpg, int level) {
            // A file that ends early would give a half grey picture.
            if (level < 0 && (jpg->err->msg_code == JWRN_JPEG_EOF || jpg->err->msg_code == JWRN_HIT_MARKER))
                jpg->err->error_exit(jpg);
        };
        // Keeps the library from printing to the error stream.
        output_message = [](j_common_ptr) {};
    }
};

/// Ink to light; files with this colour model store it inverted.
void ConvertInk(const std::uint8_t* ink, std::uint8_t* pixels, int count)
{
    // Stored inverted, 255 means no ink. A colour of 200 with a black of 128 gives 200 * 128 / 255
    // = 100.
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
    // Errors of the library come back here with a value other than 0. The way out must be set
    // before the first call that can fail.
    if (setjmp(errors.wayOut)) {
        jpeg_destroy_decompress(&jpg);
        return errors.text;
    }
    jpeg_create_decompress(&jpg);
    jpeg_mem_src(&jpg, file.data(), file.size());
    jpeg_read_header(&jpg, TRUE);
    // Four components are ink colours, which the library doesn't turn into RGB itself; it delivers
    // CMYK, and `ConvertInk` does the rest.
    bool isInk = jpg.num_components == 4;
    jpg.out_color_space = isInk ? JCS_CMYK : JCS_RGB;
    constexpr std::uint64_t mostPixelsPerByte = 512; // A block of 64 takes a bit at least.
    // At 64 pixels per bit a byte holds 512 at most, so 1024 x 1024 pixels need a file of at least
    // 2048 bytes.
    const bool hasPixels =
        std::uint64_t(jpg.image_width) * jpg.image_height <= file.size() * mostPixelsPerByte;
    if (!hasPixels || !Resize(image, jpg.image_width, jpg.image_height, 3)) {
        jpeg_destroy_decompress(&jpg);
        return hasPixels ? SizeProblem : PixelsProblem;
    }
    ink.resize(isInk ? std::size_t(image.width) * 4 : 0);

    jpeg_start_decompress(&jpg);
    while (jpg.output_scanline < jpg.output_height) {
        // Worked out before the read, which advances `output_scanline`. RGB goes straight into the
        // image; ink takes 4 bytes per pixel where the image has 3, so it needs a row of its own.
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

/// Reads numbers of a file with the lowest byte first, and zeros beyond its end.
struct FileBytes
{
    std::span<const std::uint8_t> file;

    std::uint64_t At(std::uint64_t place, int length = 1) const
    {
        std::uint64_t number = 0;
        // Goes from the last byte to the first: 0x2C 0x01 gives 0x01 and then 0x012C, which is
        // 300.
        while (length-- > 0)
            number = number << 8 | (place + length < file.size() ? file[place + length] : 0);
        return number;
    }
};

// The decoder of the next three makes up the pixels that a file lacks, so these find where the pixels end.

std::uint64_t EndOfBmp(FileBytes bytes, std::uint64_t width, std::uint64_t height)
{
    // The old header of 12 bytes keeps the bits per pixel at 24, the later ones at 28.
    const std::uint64_t bits = bytes.At(bytes.At(14, 4) == 12 ? 24 : 28, 2);
    // Rows are padded to 4 bytes, but the last may lack its padding. With 3 x 2 pixels of 24 bits
    // and pixels from byte 54 on, that is 54 + 12 + 9 = 75.
    return bytes.At(10, 4) + (width * bits + 31) / 32 * 4 * (height - 1) + (width * bits + 7) / 8;
}

std::uint64_t EndOfTga(FileBytes bytes, std::uint64_t pixels)
{
    // Entries times whole bytes per entry, so that 15 bits count as 2 bytes.
    const std::uint64_t palette = bytes.At(1) ? bytes.At(5, 2) * ((bytes.At(7) + 7) / 8) : 0;
    const std::uint64_t pixelSize = (bytes.At(16) + 7) / 8;
    std::uint64_t end = 18 + bytes.At(0) + palette;
    if (const bool hasRuns = bytes.At(2) & 8; !hasRuns)
        return end + pixels * pixelSize;
    // The low 7 bits of a packet's first byte are its pixel count less one; the high bit says that
    // one pixel is repeated. At 3 bytes per pixel, 131 takes 4 bytes for 4 pixels, and 3 takes 13.
    // The loop also ends once it has left the file.
    for (std::uint64_t done = 0; done < pixels && end <= bytes.file.size();) {
        const std::uint64_t packet = bytes.At(end), count = (packet & 127) + 1;
        end += 1 + pixelSize * (packet & 128 ? 1 : count);
        done += count;
    }
    return end;
}

std::uint64_t EndOfGif(FileBytes bytes, std::uint64_t pixels)
{
    constexpr std::uint64_t bestLzwRatio = 2731;
    // The low 3 bits give the size of the palette: 7 means 6 << 7 = 768 bytes, which is 256
    // colours of 3 bytes.
    const auto palette = [](std::uint64_t flags) { return flags & 128 ? 6u << (flags & 7) : 0; };
    // Each block starts with its length, and a length of 0 ends the row. Beyond the file `At`
    // gives 0, so this ends there too.
    const auto behindBlocks = [&](std::uint64_t place) {
        while (bytes.At(place) != 0)
            place += 1 + bytes.At(place);
        return place + 1;
    };
    // The header takes 13 bytes, then comes the shared palette. Extensions are skipped from behind
    // their mark and label.
    std::uint64_t place = 13 + palette(bytes.At(10));
    while (bytes.At(place) == '!')
        place = behindBlocks(place + 2);
    // The picture's own header has its flags at byte 9; its palette and a byte for the code size
    // come before the blocks. The second bound catches complete but tiny data for a huge picture:
    // a code of 12 bits stands for about 4096 pixels at most, or 2731 per byte.
    return std::max(behindBlocks(place + 11 + palette(bytes.At(place + 9))), pixels / bestLzwRatio);
}

bool HoldsItsPixels(std::span<const std::uint8_t> file, std::uint64_t width, std::uint64_t height)
{
    // Reads the first two bytes unchecked, so the caller has to make sure that they exist. TGA has
    // no mark at its start and takes whatever is left.
    const FileBytes bytes{file};
    return file.size() >= (file[0] == 'B' && file[1] == 'M'          ? EndOfBmp(bytes, width, height)
                                  : file[0] == 'G' && file[1] == 'I' ? EndOfGif(bytes, width * height)
                                                                     : EndOfTga(bytes, width * height));
}

std::string DecodeOther(std::span<const std::uint8_t> file, Image& image)
{
    int width = 0, height = 0, channels = 0;
    if (file.size() < 2 || !stbi_info_from_memory(file.data(), int(file.size()), &width, &height, &channels))
        return "not a picture of a known kind";
    // Grey with alpha becomes RGBA and plain grey RGB, so that images have 3 or 4 channels only.
    int wanted = channels == 2 || channels == 4 ? 4 : 3;
    // A BMP that goes from the top down has a negative one.
    height = int(std::min<std::int64_t>(std::abs(std::int64_t(height)), Images::LargestSide + 1));
    if (!HoldsItsPixels(file, std::uint64_t(width), std::uint64_t(height)))
        return PixelsProblem;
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
    // The encoders read whole rows by these numbers, so the pixels must match them exactly.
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
    // Comes first, so that no reader meets a file of a size it can't handle.
    if (file.size() > LargestFile)
        problem = "the file is too large";
    else if (startsWith("\x89PNG"))
        problem = DecodePng(file, image);
    else if (startsWith("\xFF\xD8"))
        problem = DecodeJpg(file, image);
    else
        problem = DecodeOther(file, image);
    // A reader that failed midway may have left a partly filled image, which is dropped here.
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
    // An upper bound for the finished file. `size` goes in as the room in the buffer and comes
    // back as the length that was written.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::vector<std::uint8_t> file(size);
    // Handed over as a negative step, which tells the library that the bottom row comes first in
    // memory.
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
    // The fourth channel is skipped, as JPG has no transparency. The colour space must be set
    // before `jpeg_set_defaults`, which bases its choices on it.
    jpg.in_color_space = image.channels == 4 ? JCS_EXT_RGBX : JCS_RGB;
    jpeg_set_defaults(&jpg);
    jpeg_set_quality(&jpg, quality, TRUE);
    jpeg_start_compress(&jpg, TRUE);
    while (jpg.next_scanline < jpg.image_height) {
        // The library only reads the row, but its interface asks for a pointer that isn't const.
        auto* row = const_cast<std::uint8_t*>(image.Pixel(0, image.height - 1 - int(jpg.next_scanline)));
        jpeg_write_scanlines(&jpg, &row, 1);
    }
    // Flushes the last bytes and sets `data` and `size` to their final values, so the copy has to
    // wait for it. The library allocated the buffer with `malloc`, so `free` belongs to it.
    jpeg_finish_compress(&jpg);
    jpeg_destroy_compress(&jpg);
    std::vector<std::uint8_t> file(data, data + size);
    std::free(data);
    return file;
}

std::vector<std::uint8_t> Images::EncodeTga(const Image& image)
{
    // The header has two bytes for each side, low byte first: 300 is stored as 0x2C 0x01.
    if (!IsWhole(image) || image.width > 0xFFFF || image.height > 0xFFFF)
        return {};
    // Plain colours, rows from the bottom up; the last byte tells how many bits are alpha.
    std::vector<std::uint8_t> file = {0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, std::uint8_t(image.width),
        std::uint8_t(image.width >> 8), std::uint8_t(image.height), std::uint8_t(image.height >> 8),
        std::uint8_t(image.channels * 8), std::uint8_t(image.channels == 4 ? 8 : 0)};
    std::size_t start = file.size();
    file.insert(file.end(), image.pixels.begin(), image.pixels.end());
    // TGA stores blue first, so red and blue change places; green and alpha stay.
    for (std::size_t i = start; i < file.size(); i += image.channels)
        std::swap(file[i], file[i + 2]);
    return file;
}

} // namespace engine
