#pragma once
#include "game/entities/GameEntity.h"
#include "game/entities/sounds/PhysicsSoundSettings.h"

namespace game {

/// Has the body beside it thud when it hits something.
class PhysicsSoundTrigger : public Component
{
public:
    using InteractionSet = PhysicsSoundSettings::AudioSetting::InteractionSet;

    Ref<AudioSource> audioSource; ///< None: one is made for the first sound.
    bool logInfo = false;

    GameEntity* MyEntity() const { return Get<GameEntity>(); }
    Collider* MyCollider() { return colliderGetter.GetComponentInChildren(this); }
    Rigidbody* MyRigidbody() const { return Get<Rigidbody>(); }
    PhysicsSoundSettings* Settings() const { return settings; }
    float CoolDownTime() const { return coolDownTime; }
    bool IsCoolingDown() const { return Time::Now() - lastPlayTime < coolDownTime; }

    /// Of the whole prop; very much for the house, and -1 for what is silent.
    static float GetCollisionObjectMass(const Collider* collider);
    bool PlayableCheck(const Contact& collision, float speed, float minMass, const InteractionSet* set) const;
    float GetVolume(float mass, float speed, const InteractionSet& set) const;
    void PlayAudio(Vec3 position, AudioClip* clip, float volume, float pitch);

    void OnCreate() override;
    void OnContactEnter(const Contact& collision) override;

private:
    bool IsSlowerThan(const Rigidbody* other) const;
    const InteractionSet* InteractionWith(const Contact& collision);
    AudioSource* MakeAudioSource() const;

    Ref<PhysicsSoundSettings> settings;
    ComponentGetter<Collider> colliderGetter;
    float coolDownTime = 0; ///< By the size that it had at first.
    float lastPlayTime = 0;

    DESCRIBE(PhysicsSoundTrigger, Component, (audioSource, logInfo), (Settings, CoolDownTime, IsCoolingDown))
};

}
