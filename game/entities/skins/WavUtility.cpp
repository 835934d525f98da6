/*
 * Writes sounds as WAV files with 16-bit samples and reads such files back into floats. Writing
 * appends 44 bytes of header and then the samples. Reading takes the header fields from fixed
 * offsets, checks them, and only then makes room for the samples. All reading goes through Read,
 * which throws where the file ends too early.
 */
#include "game/entities/skins/WavUtility.h"

namespace game {

namespace {

constexpr int mostChannels = 8;
constexpr int highestRate = 384000;
// Both the size of the format chunk that is written and the least that is accepted.
constexpr int plainFormatSize = 16;

using Bytes = std::span<const uint8_t>;

/// Little-endian.
void Append(std::vector<uint8_t>& file, int64_t value, int size)
{
    // The lowest byte goes first: 300 in two bytes becomes 44, 1. Negative values come out in
    // two's complement, as 16-bit samples need.
    for (int i = 0; i < size; ++i)
        file.push_back(static_cast<uint8_t>(value >> 8 * i));
}

void Append(std::vector<uint8_t>& file, std::string_view id)
{
    file.insert(file.end(), id.begin(), id.end());
}

uint32_t Read(Bytes file, size_t offset, int size)
{
    if (offset + size > file.size())
        throw std::runtime_error("The WAV file is shorter than its header.");
    uint32_t value = 0;
    for (int i = 0; i < size; ++i)
        value |= uint32_t(file[offset + i]) << 8 * i;
    return value;
}

float ReadSample(Bytes file, size_t offset, int size)
{
    const uint32_t bits = Read(file, offset, size);
    // One byte is unsigned with silence at 128, so 255 gives 1. The wider sizes are signed.
    if (size == 1)
        return (float(bits) - 128) / 127;
    if (size == 2)
        return float(int16_t(bits)) / 32767;
    // Shifting moves the sample's sign bit to the top of the 32 bits. With 24 bits, 0x400000
    // becomes 0x40000000, which gives 0.5.
    return float(int32_t(bits << 8 * (4 - size))) / 2147483648.0f;
}

}

std::vector<uint8_t> WavUtility::FromAudioClip(const AudioClip& clip)
{
    const std::vector<float> samples = clip.Samples();
    const int64_t dataSize = std::ssize(samples) * 2;
    std::vector<uint8_t> file;
    file.reserve(44 + dataSize);
    Append(file, "RIFF");
    // The size of the file without its first 8 bytes.
    Append(file, 36 + dataSize, 4);
    Append(file, "WAVEfmt ");
    Append(file, plainFormatSize, 4);
    Append(file, 1, 2);
    Append(file, clip.Channels(), 2);
    Append(file, clip.Rate(), 4);
    Append(file, int64_t(clip.Rate()) * clip.Channels() * 2, 4);
    Append(file, clip.Channels() * 2, 2);
    Append(file, 16, 2);
    Append(file, "data");
    Append(file, dataSize, 4);
    // Without the clamp a loud sample would wrap around: 2 would become 65534, which reads back as
    // -2.
    for (const float sample : samples)
        Append(file, RoundToInt(Clamp(sample, -1, 1) * 32767.0), 2);
    return file;
}

AudioClip* WavUtility::ToAudioClip(Bytes file, std::string name)
{
    const size_t formatSize = Read(file, 16, 4);
    const uint32_t channels = Read(file, 22, 2), rate = Read(file, 24, 4), depth = Read(file, 34, 2);
    if (depth != 8 && depth != 16 && depth != 24 && depth != 32)
        throw std::runtime_error(Strings::Format("{0} bit depth is not supported.", depth));
    if (formatSize < plainFormatSize || channels < 1 || channels > mostChannels || rate < 1 ||
        rate > highestRate)
        throw std::runtime_error("The WAV file has an impossible format.");
    // The data follows the format chunk, whatever its length: 16 puts the size at 40 and the
    // samples at 44. This Read reaches exactly up to start, so the subtraction below can't go
    // under zero.
    const size_t dataSize = Read(file, 24 + formatSize, 4), start = 28 + formatSize;
    if (dataSize > file.size() - start)
        throw std::runtime_error("The WAV file is shorter than its data.");
    FormatCode(static_cast<uint16_t>(Read(file, 20, 2)));

    const int sampleSize = int(depth / 8);
    // The divisions drop an incomplete last frame: 10 bytes of 16-bit stereo give 4 samples, not
    // 5.
    std::vector<float> samples(dataSize / sampleSize / channels * channels);
    for (size_t i = 0; i < samples.size(); ++i)
        samples[i] = ReadSample(file, start + i * sampleSize, sampleSize);
    return AudioClip::Make(std::move(name), std::move(samples), int(channels), int(rate));
}

std::string_view WavUtility::FormatCode(uint16_t code)
{
    static constexpr std::pair<int, std::string_view> names[] = {
        {1, "PCM"}, {2, "ADPCM"}, {3, "IEEE"}, {7, "μ-law"}, {65534, "WaveFormatExtensable"}};
    for (const auto& [known, name] : names)
        if (known == code)
            return name;
    Log::Warning({}, "Unknown wav code format:{0}", int(code));
    return {};
}

}
