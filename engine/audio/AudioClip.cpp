/*
 * Makes clips from samples in memory or from sound files, and hands out their samples. Opening a
 * file keeps only its form and length, and a non-empty file name marks such a clip. The readers
 * share one function for their file types. When a clip is disabled, the voices and device buffers
 * that use it go too.
 */
#include "engine/audio/AudioClip.h"
#include "engine/audio/Voices.h"
#include "engine/data/StandIn.h"
#include "engine/system/Log.h"
#include <sndfile.h>

namespace engine {

namespace {

// A file that can't be opened still yields a part: 4410 frames at 44100 per second, a tenth of a
// second of silence.
const AssetReader::Read read = [](const std::string& file, Assets::Parts& parts) {
    std::string problem;
    if (AudioClip* clip = AudioClip::Open(file, problem))
        parts.push_back({"", clip});
    else
        parts.push_back(
            {std::string(standInPart), AudioClip::Make("silence", std::vector<float>(4410), 1, 44100)});
    return problem;
};
const AssetReader wav{".wav", read};
const AssetReader ogg{".ogg", read};
const AssetReader mp3{".mp3", read};

constexpr int mostChannels = 8;
// This limit also lets the frame count fit in an int, to which `Open` narrows it.
constexpr sf_count_t mostFrames = sf_count_t(1) << 28; // Anything longer is damaged.

}

AudioClip* AudioClip::Make(std::string name, std::vector<float> samples, int channels, int rate)
{
    channels = Clamp(channels, 1, mostChannels);
    return Create<AudioClip>(std::move(name), [&](AudioClip& clip) {
        clip.channels = channels;
        clip.rate = std::max(rate, 1);
        // Only whole frames count: 5 samples of 2 channels make 2 frames.
        clip.frames = int(samples.size()) / channels;
        clip.samples = std::move(samples);
        for (float& sample : clip.samples)
            if (!std::isfinite(sample))
                sample = 0;
    });
}

AudioClip* AudioClip::Open(const std::string& file, std::string& problem)
{
    SF_INFO info{};
    SNDFILE* opened = sf_open(file.c_str(), SFM_READ, &info);
    if (!opened) {
        problem = std::string("the sound can't be read: ") + sf_strerror(nullptr);
        return nullptr;
    }
    sf_close(opened);
    if (info.channels < 1 || info.channels > mostChannels || info.samplerate < 1 || info.frames < 0 ||
        info.frames > mostFrames)
    {
        problem = "the sound has an impossible length or form";
        return nullptr;
    }
    // Without a slash, npos + 1 wraps to 0 and the whole string is kept. "sounds/door.big.wav"
    // becomes "door.big".
    const std::string name = file.substr(file.rfind('/') + 1);
    return Create<AudioClip>(name.substr(0, name.rfind('.')), [&](AudioClip& clip) {
        clip.file = file;
        clip.channels = info.channels;
        clip.rate = info.samplerate;
        clip.frames = int(info.frames);
    });
}

std::vector<float> AudioClip::Samples() const
{
    if (file.empty())
        return samples;
    // Starts as zeros, so a file that has gone or become shorter gives silence for what is
    // lacking.
    std::vector<float> decoded(size_t(frames) * channels);
    SF_INFO info{};
    SNDFILE* opened = sf_open(file.c_str(), SFM_READ, &info);
    if (!opened || info.channels != channels) {
        Log::Warning(this, "the sound's file has changed or gone");
        sf_close(opened);
        return decoded;
    }
    sf_readf_float(opened, decoded.data(), frames);
    sf_close(opened);
    return decoded;
}

void AudioClip::OnDisable() { Voices::Release(*this); }

}
