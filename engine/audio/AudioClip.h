#pragma once
#include "engine/data/Asset.h"

namespace engine {

/// A recorded sound. Its length is known from the start; its samples are read when they are first needed.
class AudioClip : public Asset
{
public:
    std::string file; ///< Empty: the samples are the clip.
    int channels = 1;
    int rate = 44100; ///< Frames per second; a frame is one sample of each channel.
    int frames = 0;
    std::vector<float> samples;

    /// A clip of samples from -1 to 1, frame by frame.
    static AudioClip* Make(std::string name, std::vector<float> samples, int channels, int rate);
    /// Reads a wav, ogg or mp3 file; none, with the reason in `problem`, if it is no such thing.
    static AudioClip* Open(const std::string& file, std::string& problem);

    int Channels() const { return channels; }
    int Rate() const { return rate; }
    int Frames() const { return frames; }
    double ExactLength() const { return rate > 0 ? double(frames) / rate : 0; }
    /// In seconds.
    float Length() const { return float(ExactLength()); }
    /// All of them; those of a file are decoded by each call.
    std::vector<float> Samples() const;

    void OnDisable() override;

private:
    DESCRIBE(AudioClip, Asset, (file, channels, rate, frames, samples), ((float() const)Length))
};

}
