// The noises that the man makes when he reaches and pulls.
#include "engine/audio/AudioClip.h"
#include "framework/motion/sounds/AudioClipSettingPlayer.h"
#include "framework/motion/sounds/IntervalAudioPlayer.h"
#include "game/player/hands/PlayerObjectPicker.h"
#include "game/player/limbs/RigidbodyAttractToDir.h"

namespace game {

/// Plays a sound when a limb begins to reach hard, or swings round far.
class PlayerSoundFetchMove : public Component
{
public:
    // A group of limbs that share one sound. The order of the groups matters to GetActiveSound().
    struct FetchSource
    {
        AudioClipSetting sound;
        std::vector<Ref<RigidbodyAttractToDir>> attractToDirs;

        DESCRIBE(FetchSource, void, (sound, attractToDirs))
    };

    std::vector<FetchSource> fetchSources;
    Ref<AudioClipSettingPlayer> soundPlayer;
    // Sets how old the reach that the current one is compared with may grow, so a swing spread
    // over several frames can still add up to the needed angle.
    float updateSnapshotInterval = 0.1f;
    float playInterval = 0.5f; ///< From the end of one sound to the next.
    float minAttractStrength = 0.8f;
    float minScreenDirInputStrength = 0.8f;
    float minScreenDirInputDeltaAngle = 45;
    bool logInfo = false;

    // Play() hands the setting over each time, so a new asset is picked up at the next sound. An
    // index past the end is ignored.
    void SetAudioAssetToFetchSource(AudioClipSettingAsset* asset, size_t index)
    {
        if (index < fetchSources.size())
            fetchSources[index].sound.Asset(asset);
    }
    void SetAudioAssetToFetchSource0(AudioClipSettingAsset* asset) { SetAudioAssetToFetchSource(asset, 0); }
    void SetAudioAssetToFetchSource1(AudioClipSettingAsset* asset) { SetAudioAssetToFetchSource(asset, 1); }

    void OnFrame() override
    {
        const MoveInputSnapshot now = Snapshot();
        if (soundPlayer && Time::Now() - lastPlaySoundTime >= playInterval && IsWorthASound(now))
            Play();
        // Must follow the check above; otherwise the reach would be compared with itself and no
        // start or swing would show. It also runs while sounds are held back, so a reach begun
        // during the pause is soon no longer new.
        if (Time::Now() - lastUpdateSnapshotTime >= updateSnapshotInterval) {
            lastMoveInputSnapshot = now;
            lastUpdateSnapshotTime = Time::Now();
        }
    }

private:
    /// Of the limb that pulls hardest.
    struct MoveInputSnapshot
    {
        Vec2 screenDirInput;
        float attractStrength = 0;
    };

    MoveInputSnapshot Snapshot() const
    {
        MoveInputSnapshot snapshot;
        // On equal strength the longer input wins in either order: two limbs at strength 1 with
        // inputs of 0.4 and 0.9 give 0.9. A direction already held stays unless the new one is
        // longer.
        for (const FetchSource& source : fetchSources)
            for (const RigidbodyAttractToDir* limb : source.attractToDirs)
                if (limb && limb->AttractStrength() >= snapshot.attractStrength) {
                    snapshot.attractStrength = limb->AttractStrength();
                    if (limb->ScreenDirInputStrength() > snapshot.screenDirInput.Length())
                        snapshot.screenDirInput = limb->ScreenDirInput();
                }
        return snapshot;
    }
    // Pulling hard without a clear direction isn't enough, nor is the reverse.
    bool IsHard(const MoveInputSnapshot& reach) const
    {
        return reach.attractStrength >= minAttractStrength &&
            reach.screenDirInput.Length() >= minScreenDirInputStrength;
    }
    bool IsWorthASound(const MoveInputSnapshot& now) const
    {
        if (logInfo)
            Log::Info(this, "Current move snapshot: (screen dir input = {0:f3}, attract strength = {1:f3})",
                now.screenDirInput, now.attractStrength);
        const Vec2 a = now.screenDirInput, b = lastMoveInputSnapshot.screenDirInput;
        // A reach that has just become hard is worth a sound whatever its angle. One that was hard
        // already must swing: from (1, 0) to (0, 1) is 90 degrees, which passes the default 45.
        const bool begins = !IsHard(lastMoveInputSnapshot);
        if (!IsHard(now) ||
            (!begins && Angle(Vec3{a.x, a.y, 0}, Vec3{b.x, b.y, 0}) < minScreenDirInputDeltaAngle))
            return false;
        if (logInfo)
            Log::Info(this,
                begins ? "Can play sound for strength or dir input increasing."
                       : "Can play sound for dir input angle change alot.");
        return true;
    }
    // The first group with a pulling limb wins, even if a later one pulls harder. The last group
    // is the fallback, so the list mustn't be empty; Play() checks that.
    const AudioClipSetting& GetActiveSound() const
    {
        for (const FetchSource& source : fetchSources)
            if (std::ranges::any_of(source.attractToDirs,
                    [](const auto& limb) { return limb && limb->AttractStrength() > 0; }))
                return source.sound;
        return fetchSources.back().sound;
    }
    void Play()
    {
        if (fetchSources.empty())
            return;
        soundPlayer->ClipSetting(GetActiveSound());
        soundPlayer->Play();
        const AudioClip* clip = soundPlayer->MyAudio() ? soundPlayer->MyAudio()->Clip() : nullptr;
        // Holds the expected end of the sound, which may lie ahead. A clip of 0.8 s played at 10
        // gives 10.8, and with a playInterval of 0.5 the next may start at 11.3.
        lastPlaySoundTime = Time::Now() + (clip ? clip->Length() : 0);
        if (logInfo)
            Log::Info(this, "Play sound. Will end at time: {0}", lastPlaySoundTime);
    }

    // Far enough in the past that neither interval holds back the first frame.
    float lastPlaySoundTime = -1000, lastUpdateSnapshotTime = -1000;
    MoveInputSnapshot lastMoveInputSnapshot;

    DESCRIBE(PlayerSoundFetchMove, Component,
        (fetchSources, soundPlayer, updateSnapshotInterval, playInterval, minAttractStrength,
            minScreenDirInputStrength, minScreenDirInputDeltaAngle, logInfo),
        (SetAudioAssetToFetchSource0, SetAudioAssetToFetchSource1))
};

/// Keeps him groaning while any limb pulls, with a grunt for each that joins in.
class PlayerSoundFetchStrength : public Component
{
public:
    struct SoundSetting
    {
        float pitch = 1, volume = 0;

        DESCRIBE(SoundSetting, void, (pitch, volume))
    };
    // Update() has to run each frame before ShoudPlaySound(), which relies on the state it stores.
    struct FetchSource
    {
        Ref<NumberBehaviour> fetchMoveStrength;
        Ref<BoolBehaviour> hasFetchInput;

        virtual ~FetchSource() = default;
        bool IsMoving() const { return NumberBehaviour::Get(fetchMoveStrength, 0) > 0; }
        virtual bool ShoudPlaySound() const { return hasStrength; }
        void Update()
        {
            // While there is no input the start time keeps moving up to now. It is set a last time
            // in the frame the input begins, then stands still, so its distance from now is how
            // long the input has been held.
            if (!std::exchange(hasStrength, BoolBehaviour::Get(hasFetchInput, false)))
                lastHasStrengthStartTime = Time::Now();
        }

        DESCRIBE(FetchSource, void, (fetchMoveStrength, hasFetchInput))

    protected:
        bool hasStrength = false;
        float lastHasStrengthStartTime = 0;
    };
    struct HandFetchSource : FetchSource
    {
        Ref<PlayerObjectPicker> objectPicker;
        float pickedSoundDelay = 0.2f; ///< The tap that drops something is silent.

        bool ShoudPlaySound() const override
        {
            // With a full hand, input that begins at 10 is heard from 10.2 by default, and a tap
            // let go at 10.1 stays silent. An empty hand is heard at once.
            const bool isFull = objectPicker && objectPicker->PickedRigidbody();
            return hasStrength && (!isFull || Time::Now() - lastHasStrengthStartTime >= pickedSoundDelay);
        }

        DESCRIBE(HandFetchSource, FetchSource, (objectPicker, pickedSoundDelay))
    };

    Ref<AudioClipSettingPlayer> startSoundPlayer;
    Ref<IntervalAudioPlayer> loopSoundPlayer;
    Ref<NumberBehaviour> pitch, volume; ///< Scenes pass these on to the sound.
    SoundSetting notMovingSoundSetting, movingSoundSetting;
    std::vector<Ref<AudioSource>> highPriorityAudios; ///< He is quiet while one of them plays.
    float volumeOnHighPriorityAudiosPlaying = 0.1f;
    // Hands and feet have separate lists because the elements are held by value: a HandFetchSource
    // stored as a FetchSource would lose its picker and its override.
    std::vector<HandFetchSource> handFetchSources;
    std::vector<FetchSource> footFetchSources;

    void OnFrame() override
    {
        int pulling = 0;
        bool isMoving = false;
        // Taking the base by reference keeps the call virtual, so hands apply their delay.
        const auto count = [&](FetchSource& source) {
            source.Update();
            pulling += source.ShoudPlaySound();
            isMoving |= source.IsMoving();
        };
        std::ranges::for_each(handFetchSources, count);
        std::ranges::for_each(footFetchSources, count);

        // When nothing pulls, the default setting gives volume 0 and pitch 1, even if a limb is
        // moving.
        const SoundSetting setting = !pulling ? SoundSetting()
            : isMoving                        ? movingSoundSetting
                                              : notMovingSoundSetting;
        const bool givesWay = pulling && std::ranges::any_of(highPriorityAudios, [](const auto& audio) {
            return audio && audio->IsPlaying();
        });
        NumberBehaviour::Set(pitch, setting.pitch);
        // The lower volume replaces the setting's own rather than scaling it; the pitch is left as
        // it was chosen.
        NumberBehaviour::Set(volume, givesWay ? volumeOnHighPriorityAudiosPlaying : setting.volume);
        // Acts only when the player's state differs from what is wanted, so a running loop isn't
        // restarted every frame.
        if (loopSoundPlayer && loopSoundPlayer->IsPlaying() != (pulling > 0))
            pulling ? loopSoundPlayer->Play() : loopSoundPlayer->Stop();
        // Grunts when the count rises: from 1 to 2 once, from 0 to 2 in one frame also once, and
        // not when one limb takes over from another. The exchange stands first so that the count
        // is stored even without a player.
        if (pulling > std::exchange(playingSourcesCount, pulling) && startSoundPlayer)
            startSoundPlayer->Play();
    }

private:
    int playingSourcesCount = 0;

    DESCRIBE(PlayerSoundFetchStrength, Component,
        (startSoundPlayer, loopSoundPlayer, pitch, volume, notMovingSoundSetting, movingSoundSetting,
            highPriorityAudios, volumeOnHighPriorityAudiosPlaying, handFetchSources, footFetchSources))
};

}
