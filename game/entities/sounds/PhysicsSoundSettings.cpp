/*
 * Finds the sound data for an impact in two steps: the mass and material of the active thing
 * choose a setting, and the mass of the passive one chooses a set within it. Both searches take
 * the first match in list order and give null if there is none.
 */
#include "game/entities/sounds/PhysicsSoundSettings.h"
#include "framework/wiring/Loaders.h"

namespace game {

using AudioSetting = PhysicsSoundSettings::AudioSetting;

const AudioSetting::InteractionSet* AudioSetting::GetInteractionSetBySize(float size) const
{
    for (const InteractionSet& set : interactionSets)
        if (set.interactionSizeType && set.interactionSizeType->CheckByMass(size))
            return &set;
    return nullptr;
}

PhysicsSoundSettings* PhysicsSoundSettings::Instance()
{
    // Made at the first call and shared by all later ones.
    static ObjectResourcesLoader<PhysicsSoundSettings> loader{"physics_sound_settings"};
    return loader.Object();
}

const AudioSetting* PhysicsSoundSettings::GetAudioSettingByMass(
    float mass, const PhysicsMaterial* material) const
{
    for (const AudioSetting& setting : InteractiveAudioSettings) {
        const auto& materials = setting.myMaterials;
        if (setting.mySizeType && setting.mySizeType->CheckByMass(mass) &&
            (materials.empty() || std::find(materials.begin(), materials.end(), material) != materials.end()))
            return &setting;
    }
    return nullptr;
}

const AudioSetting::InteractionSet* PhysicsSoundSettings::GetAudioInteractionByTwoMasses(
    float activeObjMass, float passiveObjMass, const PhysicsMaterial* activeMaterial) const
{
    // Only the first fitting setting is asked. If it has no set for the passive mass, later
    // settings aren't tried.
    const AudioSetting* setting = GetAudioSettingByMass(activeObjMass, activeMaterial);
    return setting ? setting->GetInteractionSetBySize(passiveObjMass) : nullptr;
}

}
