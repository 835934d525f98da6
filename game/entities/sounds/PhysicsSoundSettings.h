#pragma once
#include "engine/physics/PhysicsMaterial.h"
#include "framework/motion/sounds/AudioClipSetting.h"
#include "framework/values/Ranges.h"
#include "game/Game.h"

namespace game {

/// Things of such masses sound alike.
class PhysicsSoundSizeType : public DataAsset
{
public:
    ClampRangeFloat massRange;

    bool CheckByMass(float mass) const { return massRange.Contains(mass); }

    DESCRIBE(PhysicsSoundSizeType, DataAsset, (massRange))
};

/// The sound of one kind of impact.
class PhysicsSoundInteraction : public DataAsset
{
public:
    AudioClipSetting ImpactAudioClipSetting; ///< Silent without a shared asset.
    Vec2 volumeRange{0.1f, 0.8f};
    bool randomPitch = false;
    Vec2 pitchRange{0.9f, 1.1f};

    AudioClip* GetAudioClip() const { return ImpactAudioClipSetting.Clip(); }
    float GetPitch() const { return randomPitch ? Random::Range(pitchRange.x, pitchRange.y) : 1; }

    DESCRIBE(
        PhysicsSoundInteraction, DataAsset, (ImpactAudioClipSetting, volumeRange, randomPitch, pitchRange))
};

/// Says what is heard when one thing hits another, and how loudly.
class PhysicsSoundSettings : public DataAsset
{
public:
    /// What a thing of one size sounds like on others.
    struct AudioSetting
    {
        struct InteractionSet
        {
            Ref<PhysicsSoundSizeType> interactionSizeType; ///< Of what is hit.
            Ref<PhysicsSoundInteraction> audioInteraction;
            Vec2 velocityRange{0.1f, 5}; ///< From the softest that is heard to the loudest.

            DESCRIBE(InteractionSet, void, (interactionSizeType, audioInteraction, velocityRange))
        };

        Ref<PhysicsSoundSizeType> mySizeType;
        std::vector<Ref<PhysicsMaterial>> myMaterials; ///< Only for things made of these; none: for all.
        float triggerCooldownTime = 0.1f;
        std::vector<InteractionSet> interactionSets;

        /// By the mass of what is hit.
        const InteractionSet* GetInteractionSetBySize(float size) const;

        DESCRIBE(AudioSetting, void, (mySizeType, myMaterials, triggerCooldownTime, interactionSets))
    };

    std::vector<AudioSetting> InteractiveAudioSettings; ///< The first that fits counts.
    Ref<SceneObject> audioSourceTemplate;
    Ref<PhysicsSoundInteraction> defaultAudioInteraction; ///< Stored only: what has no set is silent.
    std::vector<Ref<PhysicsMaterial>> specialMaterials;   ///< Silent.
    float minPlayableCollisionMass = 0.5f;
    Vec2 massRange{5, 500};
    Vec2 massWeightRange{0.5f, 2};
    Curve weightProgressByMassProgress{{0, 0}, {1, 1}};
    Curve velocityFactorByRange{{0, 0.1f}, {1, 1}};
    Curve volumeByRange{{0, 0}, {1, 1}};
    float defaultTriggerCooldownTime = 0.1f;
    float maxAudibleCollisionAngle = 60; ///< Degrees off the normal; what glances off more is silent.

    /// None if the resources have none.
    static PhysicsSoundSettings* Instance();

    const AudioSetting* GetAudioSettingByMass(float mass, const PhysicsMaterial* material = nullptr) const;
    const AudioSetting::InteractionSet* GetAudioInteractionByTwoMasses(
        float activeObjMass, float passiveObjMass, const PhysicsMaterial* activeMaterial = nullptr) const;

    DESCRIBE(PhysicsSoundSettings, DataAsset,
        (InteractiveAudioSettings, audioSourceTemplate, defaultAudioInteraction, specialMaterials,
            minPlayableCollisionMass, massRange, massWeightRange, weightProgressByMassProgress,
            velocityFactorByRange, volumeByRange, defaultTriggerCooldownTime, maxAudibleCollisionAngle))
};

}
