/*
 * Shares a fixed set of OpenAL sources among the sounds. A `Voice` holds a slot's number and the
 * use it was started for; emptying the slot raises its count, so older voices no longer match.
 * Released voices fade before their slot is free, and those left to play out are freed once they
 * stop. Long files that run forwards are streamed by a second thread, guarded by the `streaming`
 * mutex; other clips play from cached buffers. Without a device, slots are still handed out but
 * nothing sounds.
 */
#include "engine/audio/Voices.h"
#include "engine/audio/AudioStream.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <condition_variable>
#include <mutex>
#include <thread>

namespace engine {

namespace {

constexpr int spareVoices = 32;      // They fade out while others already play.
constexpr double fadeSeconds = 0.06; // The device changes a loudness within two pieces of what it mixes.
constexpr double longestWhole = 2;   // Seconds; longer clips are read piece by piece.
constexpr auto streamInterval = std::chrono::milliseconds(50);

struct Slot
{
    enum State
    {
        Free,
        Playing,
        Fading,
        PlayingOut
    };
    State state = Free;
    // Starts at 1 because 0 in a `Voice` means that it has none.
    uint32_t use = 1;
    ALuint source = 0;
    uint32_t clip = 0;
    bool isMono = true;
    double fadingSince = 0;
    VoiceSettings settings;
    // The streaming thread never changes this pointer, so the game may test it without the lock,
    // but must hold the lock to replace or use the stream.
    std::unique_ptr<AudioStream> stream;
};

struct BufferKey
{
    uint32_t clip;
    bool isMono, isBackwards;
    auto operator<=>(const BufferKey&) const = default;
};

struct Output
{
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    bool isMemory = false;
    std::array<Slot, Voices::most + spareVoices> slots;
    std::map<BufferKey, ALuint> buffers;

    // Long clips are read by a thread of their own, so they go on while the game loads a scene.
    std::mutex streaming;
    // This kind can wait with a stop token, so `Close` needn't sit out the interval.
    std::condition_variable_any wake;
    std::jthread streamer;

    bool Open(ALCdevice* opened, const ALCint* attributes);
    void Close();
    void Feed(std::stop_token stop);
    void FillStreams();
    ALuint BufferOf(const AudioClip& clip, bool isMono, bool isBackwards);
    int Reserve();
    void Apply(Slot& slot, const VoiceSettings& settings, bool isNew);
    void Empty(Slot& slot);
    void EndFades();
};

// Sounds may outlive everything else at the end of the program, so this is never destroyed, only closed.
Output& Current()
{
    static Output* const output = new Output;
    // A shared_ptr made this way calls its deleter even for null, so this closes the output at the
    // end of the program.
    static const std::shared_ptr<void> closing(nullptr, [](void*) { output->Close(); });
    return *output;
}

bool Output::Open(ALCdevice* opened, const ALCint* attributes)
{
    device = opened;
    context = device ? alcCreateContext(device, attributes) : nullptr;
    if (!context || !alcMakeContextCurrent(context)) {
        Close();
        return false;
    }
    // Loudness comes from each voice's gain alone; OpenAL must not add a falloff of its own.
    alDistanceModel(AL_NONE);
    for (Slot& slot : slots) {
        alGenSources(1, &slot.source);
        alSourcei(slot.source, AL_SOURCE_RELATIVE, AL_TRUE);
    }
    if (!isMemory)
        streamer = std::jthread([this](std::stop_token stop) { Feed(stop); });
    return true;
}

void Output::Close()
{
    // The thread ends first, since it uses the streams and sources. Sources go before the buffers
    // attached to them, and the context before the device. The checks let this run twice, or after
    // a failed `Open`.
    if (streamer.joinable()) {
        streamer.request_stop();
        streamer.join();
    }
    for (Slot& slot : slots) {
        Empty(slot);
        if (slot.source)
            alDeleteSources(1, &slot.source);
        slot.source = 0;
    }
    for (const auto& [key, buffer] : buffers)
        alDeleteBuffers(1, &buffer);
    buffers.clear();
    if (context) {
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(std::exchange(context, nullptr));
    }
    if (device)
        alcCloseDevice(std::exchange(device, nullptr));
    isMemory = false;
}

void Output::Feed(std::stop_token stop)
{
    while (!stop.stop_requested()) {
        FillStreams();
        std::unique_lock lock(streaming);
        wake.wait_for(lock, stop, streamInterval, [] { return false; });
    }
}

void Output::FillStreams()
{
    for (Slot& slot : slots) {
        std::lock_guard lock(streaming); // For one piece at a time, as the game may be waiting.
        if (slot.stream)
            slot.stream->Fill(1);
    }
}

ALuint Output::BufferOf(const AudioClip& clip, bool isMono, bool isBackwards)
{
    auto [known, isNew] = buffers.try_emplace({clip.Id(), isMono, isBackwards});
    if (!isNew)
        return known->second;
    std::vector<int16_t> samples = ToDevice(clip.Samples(), clip.channels, isMono);
    const int channels = isMono ? 1 : 2;
    if (isBackwards) {
        // Reversing single samples also swaps the sides: L1 R1 L2 R2 becomes R2 L2 R1 L1, and the
        // loop below makes it L2 R2 L1 R1.
        std::reverse(samples.begin(), samples.end());
        for (size_t i = 0; channels == 2 && i + 1 < samples.size(); i += 2)
            std::swap(samples[i], samples[i + 1]);
    }
    alGenBuffers(1, &known->second);
    alBufferData(known->second, isMono ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
        ALsizei(samples.size() * sizeof(int16_t)), clip.rate);
    return known->second;
}

/// A free voice, or the one that has faded out the longest.
int Output::Reserve()
{
    int best = 0;
    for (int i = 0; i < int(slots.size()); ++i) {
        if (slots[i].state == Slot::Free)
            return i;
        // The smallest value is taken: of fades begun at 4.0 and 4.1 s the first, then voices that
        // play out, then playing ones. If all are playing, it is slot 0.
        const auto age = [](const Slot& slot) {
            return slot.state == Slot::Playing ? INFINITY
                : slot.state == Slot::Fading   ? slot.fadingSince
                                               : 1e30;
        };
        if (age(slots[i]) < age(slots[best]))
            best = i;
    }
    Empty(slots[best]);
    return best;
}

void Output::Apply(Slot& slot, const VoiceSettings& settings, bool isNew)
{
    VoiceSettings& old = slot.settings;
    if (device) {
        if (isNew || settings.gain != old.gain)
            alSourcef(slot.source, AL_GAIN, settings.gain);
        if (isNew || settings.pitch != old.pitch)
            alSourcef(slot.source, AL_PITCH, settings.pitch);
        // OpenAL's listener looks along negative z by default, so 2 ahead here is -2 there.
        if (isNew || !(settings.direction == old.direction))
            alSource3f(
                slot.source, AL_POSITION, settings.direction.x, settings.direction.y, -settings.direction.z);
        if (isNew || !(settings.velocity == old.velocity))
            alSource3f(
                slot.source, AL_VELOCITY, settings.velocity.x, settings.velocity.y, -settings.velocity.z);
        if (isNew || settings.radius != old.radius)
            alSourcef(slot.source, AL_SOURCE_RADIUS, settings.radius);
        if (isNew || settings.isLooping != old.isLooping) {
            if (slot.stream) {
                std::lock_guard lock(streaming);
                slot.stream->IsLooping(settings.isLooping);
            }
            // OpenAL would repeat the queued pieces instead of the clip, so a stream rewinds its
            // file itself.
            alSourcei(slot.source, AL_LOOPING, settings.isLooping && !slot.stream);
        }
    }
    old = settings;
}

void Output::Empty(Slot& slot)
{
    // Goes first, as the stream's destructor still takes its buffers back from the source. The
    // lock waits for a piece that is being read.
    if (slot.stream) {
        std::lock_guard lock(streaming);
        slot.stream.reset();
    }
    if (slot.source) {
        alSourceStop(slot.source);
        alSourcei(slot.source, AL_BUFFER, 0);
    }
    slot.state = Slot::Free;
    ++slot.use;
}

void Output::EndFades()
{
    for (Slot& slot : slots) {
        if (slot.state == Slot::Fading && Time::ExactRealTime() - slot.fadingSince >= fadeSeconds)
            Empty(slot);
        if (slot.state != Slot::PlayingOut)
            continue;
        // Stays so without a device, which frees the slot at once.
        ALint state = AL_STOPPED;
        if (device)
            alGetSourcei(slot.source, AL_SOURCE_STATE, &state);
        if (state != AL_PLAYING)
            Empty(slot);
    }
}

template<class Function>
Function Extension(ALCdevice* device, const char* name)
{
    return reinterpret_cast<Function>(alcGetProcAddress(device, name));
}

}

Voice::operator bool() const { return use != 0 && Current().slots[number].use == use; }

void Voice::Start(const AudioClip& clip, const VoiceStart& start, const VoiceSettings& settings)
{
    Release();
    Output& output = Current();
    number = output.Reserve();
    Slot& slot = output.slots[number];
    // Read after `Reserve`, which may raise the count by emptying the slot.
    use = slot.use;
    slot.state = Slot::Playing;
    slot.clip = clip.Id();
    slot.isMono = start.isMono;
    // A file of 3 s is streamed forwards but decoded whole backwards, as a stream only reads
    // onwards.
    if (output.device && !clip.file.empty() && clip.ExactLength() > longestWhole && !start.isBackwards) {
        // Made outside the lock, so opening the file and reading two pieces doesn't hold up other
        // streams. It must be in the slot before `Apply` decides who does the looping.
        auto stream =
            std::make_unique<AudioStream>(clip, slot.source, start.isMono, settings.isLooping, start.seconds);
        std::lock_guard lock(output.streaming);
        slot.stream = std::move(stream);
    } else if (output.device) {
        alSourcei(slot.source, AL_BUFFER, ALint(output.BufferOf(clip, start.isMono, start.isBackwards)));
        // Counts in the direction of play: at 44100 per second, 0.5 s is frame 22050 of the
        // buffer, which for a backward clip is already reversed.
        alSourcei(slot.source, AL_SAMPLE_OFFSET, ALint(start.seconds * clip.rate));
    }
    // What begins in the middle would click: it starts in silence and gets its loudness with the next change.
    VoiceSettings first = settings;
    // `Apply` stores this 0 as the slot's gain, so the next `Set` sees a difference and sends the
    // real one.
    first.gain = start.seconds > 0 ? 0 : settings.gain;
    output.Apply(slot, first, true);
    if (output.device)
        alSourcePlay(slot.source);
}

void Voice::Set(const VoiceSettings& settings)
{
    if (*this)
        Current().Apply(Current().slots[number], settings, false);
}

// Ask only while the voice is on; otherwise this tells of whatever the slot held last.
bool Voice::IsMono() const { return Current().slots[number].isMono; }

void Voice::Release()
{
    if (*this) {
        Slot& slot = Current().slots[number];
        slot.state = Slot::Fading;
        slot.fadingSince = Time::ExactRealTime();
        VoiceSettings silent = slot.settings;
        silent.gain = 0;
        Current().Apply(slot, silent, false);
    }
    use = 0;
}

// The last settings stay in force. The slot is freed when the source stops, which a looping one
// doesn't do by itself.
void Voice::PlayOut()
{
    if (*this)
        Current().slots[number].state = Slot::PlayingOut;
    use = 0;
}

void Voices::OpenDevice()
{
    Close();
    if (!Current().Open(alcOpenDevice(nullptr), nullptr))
        Log::Info("There is no sound device, so nothing will be heard");
}

bool Voices::OpenMemory()
{
    Close();
    const auto open = Extension<LPALCLOOPBACKOPENDEVICESOFT>(nullptr, "alcLoopbackOpenDeviceSOFT");
    const ALCint attributes[] = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
        ALC_FLOAT_SOFT, ALC_FREQUENCY, memoryRate, 0};
    // Set after `Close`, which clears it, and before `Open`, which starts no streaming thread for
    // memory.
    Current().isMemory = true;
    return open && Current().Open(open(nullptr), attributes);
}

std::vector<float> Voices::Mix(int frames)
{
    std::vector<float> samples(size_t(frames) * 2);
    Output& output = Current();
    if (!output.isMemory)
        return samples;
    // Adds at most one piece of 0.2 s to each stream, so long stretches asked for in one call can
    // run a stream dry.
    output.FillStreams();
    static const auto render = Extension<LPALCRENDERSAMPLESSOFT>(output.device, "alcRenderSamplesSOFT");
    render(output.device, samples.data(), frames);
    return samples;
}

void Voices::Close() { Current().Close(); }

void Voices::BeginChanges()
{
    // Done first, so that slots whose fade is over are free for the voices about to start.
    Current().EndFades();
    if (Current().context)
        alcSuspendContext(Current().context);
}

void Voices::EndChanges()
{
    if (Current().context)
        alcProcessContext(Current().context);
}

void Voices::Pause(bool value)
{
    ALCdevice* device = Current().device;
    // Memory needs no pause, as it moves on only when `Mix` is called.
    if (!device || Current().isMemory || !alcIsExtensionPresent(device, "ALC_SOFT_pause_device"))
        return;
    const char* name = value ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT";
    Extension<LPALCDEVICEPAUSESOFT>(device, name)(device);
}

void Voices::Release(const AudioClip& clip)
{
    // There is no fade here: a buffer can't be deleted while a source holds it, so the slots are
    // emptied at once.
    Output& output = Current();
    for (Slot& slot : output.slots)
        if (slot.state != Slot::Free && slot.clip == clip.Id())
            output.Empty(slot);
    for (bool isMono : {false, true})
        for (bool isBackwards : {false, true})
            if (auto known = output.buffers.find({clip.Id(), isMono, isBackwards});
                known != output.buffers.end()) {
                alDeleteBuffers(1, &known->second);
                output.buffers.erase(known);
            }
}

}
