/*
 * Lets an audio source follow a dash. In each frame it picks the clip by the material of the
 * ground, starts or stops the source with the dash, and sets volume and pitch from the current
 * speed. The volume found at the start is the base for the later ones.
 */
#include "engine/audio/AudioSource.h"
#include "engine/physics/Collider.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/Player.h"
#include "game/player/actions/PlayerActionDash.h"

namespace game {

/// The man's belly on the floor: it rubs as fast as he goes, and sounds like what he lies on.
class PlayerActionDashFrictionSound : public Component
{
public:
    struct SoundByGroundMaterial
    {
        std::vector<Ref<PhysicsMaterial>> groundMaterials;
        Ref<AudioClip> clip;

        DESCRIBE(SoundByGroundMaterial, void, (groundMaterials, clip))
    };

    Ref<PlayerActionDash> dash;
    NumberScaler volumeScale;
    Curve volumeScaleByDashSpeed{{0.5f, 0.3f}, {3, 1}};
    Curve pitchByDashSpeed{{1, 1}, {3, 1.2f}};
    std::vector<SoundByGroundMaterial> soundByGroundMaterials; ///< The first one is for all other grounds.
    bool logInfo = false;

    void OnStart() override
    {
        source = Get<AudioSource>();
        // Read once, before OnFrame overwrites it; reading it anew each frame would multiply the
        // scales again and again.
        if (source)
            defaultVolume = source->Volume();
    }
    void OnFrame() override
    {
        if (!source || !dash)
            return;
        // Chosen before Play, so the sound starts with the clip of the present ground.
        ChooseClip();
        // The soft slide after StopAtion is silent, because the action no longer counts as running
        // by then.
        if (!dash->IsDoingAction()) {
            if (source->IsPlaying())
                source->Stop();
            return;
        }
        if (!source->IsPlaying())
            source->Play();
        const float speed = dash->CurrentMoveSpeed();
        // With a scale of 1 and a base volume of 0.5, the default curve gives 0.15 at speed 0.5
        // and 0.5 at speed 3.
        source->Volume(volumeScaleByDashSpeed.Evaluate(speed) * volumeScale.Value() * defaultVolume);
        source->Pitch(pitchByDashSpeed.Evaluate(speed));
        if (logInfo)
            Log::Info(this, "Move speed = {0}", speed);
    }

private:
    void ChooseClip()
    {
        const Player* player = dash->MyPlayer();
        const Crawler* crawler = player && player->Walker() ? player->Walker()->Crawler() : nullptr;
        const Collider* ground = crawler ? crawler->GroundCollider() : nullptr;
        // Without ground under him the last clip stays.
        if (!ground || soundByGroundMaterials.empty())
            return;
        const auto fits = [material = ground->Material()](const SoundByGroundMaterial& sound) {
            const auto& materials = sound.groundMaterials;
            return std::find(materials.begin(), materials.end(), material) != materials.end();
        };
        // If a material is listed in several entries, the earliest one wins.
        const auto found = std::find_if(soundByGroundMaterials.begin(), soundByGroundMaterials.end(), fits);
        source->Clip((found == soundByGroundMaterials.end() ? soundByGroundMaterials.front() : *found).clip);
    }

    Ref<AudioSource> source;
    float defaultVolume = 1;

    DESCRIBE(PlayerActionDashFrictionSound, Component,
        (dash, volumeScale, volumeScaleByDashSpeed, pitchByDashSpeed, soundByGroundMaterials, logInfo))
};

}
