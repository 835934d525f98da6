#pragma once
#include "engine/audio/AudioClip.h"

struct sf_private_tag;

namespace engine {

/// Samples as the device takes them, of one channel if asked for.
std::vector<int16_t> ToDevice(std::span<const float> samples, int channels, bool isMono);

/// Feeds a voice with a long clip piece by piece, as reading it at once would hold up the game.
class AudioStream
{
public:
    AudioStream(const AudioClip& clip, uint32_t source, bool isMono, bool isLooping, double seconds);
    AudioStream(const AudioStream&) = delete;
    AudioStream& operator=(const AudioStream&) = delete;
    ~AudioStream();

    void IsLooping(bool value) { isLooping = value; }
    /// Gives the voice up to so many pieces where it has used up earlier ones.
    void Fill(int most);
    bool HasEnded() const { return isAtEnd; }

private:
    static constexpr int pieces = 8;
    static constexpr double secondsPerPiece = 0.2;

    bool ReadPiece();
    void TakeBack(int count);

    sf_private_tag* file;
    const uint32_t source;
    const int channels, rate;
    const bool isMono;
    bool isLooping;
    bool isAtEnd = false;
    std::vector<float> piece;
    std::vector<uint32_t> unused; ///< Buffers of the device.
};

}
