#pragma once
#include "engine/audio/AudioSource.h"

namespace engine {

/// All that sounds, as the main camera hears it.
class Audio
{
public:
    /// From 0 to 1, for everything. It outlives scene loads.
    static float ListenerVolume() { return listenerVolume; }
    static void ListenerVolume(float value);

    /// Once, at that place in the world.
    static void PlayAt(AudioClip* clip, Vec3 position, float volume = 1);

    /// The seconds by which sounds run. Only a pause of the whole program stops them.
    static double Clock();

    struct Running
    {
        Ref<AudioClip> clip;
        Ref<SceneObject> object; ///< None for what `PlayAt` plays.
        float gain;
        float pitch;
        float position; ///< In the clip, in seconds.
    };
    /// Every sound that runs now, heard or not.
    static std::vector<Running> Sounding();

    struct Play
    {
        Ref<AudioClip> clip;
        Ref<SceneObject> object;
        int frame;
    };
    /// Everything that was played since the start, oldest first.
    static const std::vector<Play>& History() { return history; }

    // For the engine itself.
    /// Hands the sounds to the voices; done at the end of each frame.
    static void Update();
    static void BeginFrame();
    static void Pause(bool value);
    static void Reset();

private:
    friend class AudioSource;

    /// How the listener hears a place in the world.
    struct Heard
    {
        float gain;
        Vec3 direction;
        bool isMono; ///< It comes from a side, so it needs one channel.
        Vec3 velocity{};
        float radius = 0;
    };
    struct Listener;
    struct Loose
    {
        Sound sound;
        Vec3 position;
    };
    struct Wish
    {
        Sound* sound;
        VoiceSettings settings;
        bool isMono;
        int priority;
    };
    static Heard Hear(const AudioSource& source, const Listener& listener);
    static Heard HearLoose(Vec3 position, const Listener& listener);
    static void Want(Sound& sound, const Heard& heard, int priority);
    static void GiveVoices();
    static void DelayNew(double seconds);
    static void Note(AudioClip& clip, SceneObject* object);

    static inline float listenerVolume = 1;
    static inline std::vector<AudioSource*> sources; ///< Those that have sounds.
    static inline std::vector<Loose> loose;
    static inline std::vector<Wish> wishes;
    static inline std::vector<Play> history;
    static inline double lastFrame = 0; ///< When it began, in real time.
    static inline double timeAway = 0;
    static inline double frozenAt = 0;
    static inline bool isFrozen = false;
    static inline bool isThawing = false;
};

}
