#pragma once
#include "engine/maths/Vector.h"

namespace engine {

class AudioClip;

/// How a voice sounds at the moment.
struct VoiceSettings
{
    float gain = 1;
    float pitch = 1;
    Vec3 direction{0, 0, 1}; ///< As the listener hears it: x right, y up, z ahead.
    Vec3 velocity;           ///< Likewise, as far as its pitch tells of it.
    float radius = 0;        ///< How large it is at a distance of 1.
    bool isLooping = false;
};

/// What a voice plays, and from where.
struct VoiceStart
{
    bool isMono = true; ///< Mixed to one channel, which then has a direction.
    bool isBackwards = false;
    double seconds = 0;
};

/// One of the few sounds that are really heard. Letting go of it fades it out within some milliseconds, as a
/// sound that breaks off clicks.
class Voice
{
public:
    Voice() = default;
    Voice(Voice&& other) noexcept : number(other.number), use(std::exchange(other.use, 0)) {}
    Voice& operator=(Voice&& other) noexcept
    {
        std::swap(number, other.number);
        std::swap(use, other.use);
        return *this;
    }
    ~Voice() { Release(); }

    /// False also after its clip or the device has gone.
    explicit operator bool() const;
    void Start(const AudioClip& clip, const VoiceStart& start, const VoiceSettings& settings);
    void Set(const VoiceSettings& settings);
    bool IsMono() const;
    void Release();
    /// Lets it play to its end, which can be some milliseconds away by the device's own clock.
    void PlayOut();

private:
    int number = 0;
    uint32_t use = 0; ///< Which use of the voice it is: another one is none of ours.
};

/// The device that makes the voices heard. Without one everything goes on the same, unheard.
class Voices
{
public:
    static constexpr int most = 64;

    static void OpenDevice();
    /// Mixes into memory, for tests and measures: `Mix` gives the next frames in stereo.
    static bool OpenMemory();
    static std::vector<float> Mix(int frames);
    static constexpr int memoryRate = 48000;
    static void Close();

    /// Everything between these two is heard at once.
    static void BeginChanges();
    static void EndChanges();
    static void Pause(bool value);
    /// The clip's samples are needed no more.
    static void Release(const AudioClip& clip);
};

}
