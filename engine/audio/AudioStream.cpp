/*
 * Converts samples to 16 bits and plays a file through a short queue of device buffers. `Fill`
 * takes back the buffers that the voice has finished, has `ReadPiece` decode into one of them, and
 * queues it again. There is no locking here, so callers on different threads must keep their calls
 * apart.
 */
#include "engine/audio/AudioStream.h"
#include <AL/al.h>
#include <sndfile.h>

namespace engine {

std::vector<int16_t> ToDevice(std::span<const float> samples, int channels, bool isMono)
{
    const int mixed = isMono ? channels : 1;
    std::vector<int16_t> result(samples.size() / mixed);
    for (size_t i = 0; i < result.size(); ++i) {
        float sum = 0;
        for (int channel = 0; channel < mixed; ++channel)
            sum += samples[i * mixed + channel];
        // Mono is the mean of a frame: 0.5 and -0.1 give 0.2, stored as 6553. Without the clamp,
        // 1.5 * 32767 would not fit in 16 bits.
        result[i] = int16_t(std::lround(Clamp(sum / float(mixed), -1, 1) * INT16_MAX));
    }
    return result;
}

AudioStream::AudioStream(const AudioClip& clip, uint32_t source, bool isMono, bool isLooping, double seconds)
    : source(source), channels(clip.channels), rate(clip.rate), isMono(isMono), isLooping(isLooping)
{
    SF_INFO info{};
    file = sf_open(clip.file.c_str(), SFM_READ, &info);
    isAtEnd = !file || info.channels != channels;
    if (!isAtEnd && seconds > 0)
        sf_seek(file, sf_count_t(seconds * rate), SEEK_SET);
    // At 44100 frames per second and 2 channels, a piece is 8820 frames or 17640 samples. The
    // first two pieces last 0.4 s, all eight 1.6 s.
    piece.resize(size_t(secondsPerPiece * rate) * channels);
    unused.resize(pieces);
    alGenBuffers(pieces, unused.data());
    Fill(2);
}

AudioStream::~AudioStream()
{
    // Stopping makes every queued buffer count as processed, so all can be taken back. One that is
    // still queued can't be deleted.
    alSourceStop(source);
    ALint queued = 0;
    alGetSourcei(source, AL_BUFFERS_QUEUED, &queued);
    TakeBack(queued);
    alSourcei(source, AL_BUFFER, 0);
    alDeleteBuffers(ALsizei(unused.size()), unused.data());
    sf_close(file);
}

bool AudioStream::ReadPiece()
{
    const sf_count_t wanted = sf_count_t(piece.size()) / channels;
    sf_count_t done = 0;
    bool wasRewound = false;
    // A piece may run across the loop point: with 3000 of 8820 frames left, 5820 more come from
    // the start. Two empty reads in a row end the stream, so an empty file can't loop forever.
    while (done < wanted) {
        const sf_count_t read = sf_readf_float(file, piece.data() + done * channels, wanted - done);
        done += std::max<sf_count_t>(read, 0);
        if (read > 0) {
            wasRewound = false;
        } else if (isLooping && !wasRewound) {
            sf_seek(file, 0, SEEK_SET);
            wasRewound = true;
        } else {
            isAtEnd = true;
            break;
        }
    }
    if (done == 0)
        return false;
    const auto samples = ToDevice(std::span(piece).first(size_t(done * channels)), channels, isMono);
    alBufferData(unused.back(), isMono ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
        ALsizei(samples.size() * sizeof(int16_t)), rate);
    return true;
}

void AudioStream::TakeBack(int count)
{
    const size_t known = unused.size();
    unused.resize(known + count);
    alSourceUnqueueBuffers(source, count, unused.data() + known);
}

void AudioStream::Fill(int most)
{
    ALint used = 0;
    alGetSourcei(source, AL_BUFFERS_PROCESSED, &used);
    TakeBack(used);
    int added = 0;
    for (; added < most && !isAtEnd && !unused.empty() && ReadPiece(); ++added) {
        alSourceQueueBuffers(source, 1, &unused.back());
        unused.pop_back();
    }
    ALint state = 0;
    ALint queued = 0;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    alGetSourcei(source, AL_BUFFERS_QUEUED, &queued);
    // A stopped voice counts its whole queue as processed, new pieces too. With one old and one
    // new piece, 2 - 1 = 1 is taken back and playing starts at the new one.
    if (state == AL_STOPPED && added > 0) { // The machine was too busy to come by in time.
        TakeBack(queued - added);           // What has ended meanwhile would be heard again.
        alSourcePlay(source);
    }
}

}
