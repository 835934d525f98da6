/*
 * Turns levels in decibels into factors of loudness, multiplied up through the parent groups, and
 * finds groups by a parameter's name.
 */
#include "engine/audio/AudioMixer.h"
#include "engine/system/Log.h"

namespace engine {

namespace {

constexpr float silence = -80;
constexpr float loudest = 20;
constexpr int deepest = 16; // Groups may be written to be each other's parents.

}

void AudioGroup::Level(float value)
{
    if (std::isfinite(value))
        level = Clamp(value, silence, loudest);
    else
        Log::Warning(this, "a level that is not finite was refused");
}

float AudioGroup::Gain() const
{
    float gain = 1;
    int depth = 0;
    // Levels of -20 in a group and its only parent give 0.1 * 0.1 = 0.01. At -80 the factor is
    // exactly 0, not 0.0001. The depth limit ends the walk where parents form a circle.
    for (const AudioGroup* group = this; group && depth < deepest; group = group->parent, ++depth)
        gain *= group->level > silence ? std::pow(10.0f, group->level / 20) : 0;
    return gain;
}

AudioGroup* AudioMixer::Find(std::string_view name) const
{
    // The first of equal names wins; one without a group counts as not found.
    for (const Parameter& parameter : parameters)
        if (parameter.name == name)
            return parameter.group;
    return nullptr;
}

bool AudioMixer::SetFloat(std::string_view name, float value)
{
    AudioGroup* group = Find(name);
    if (group)
        group->Level(value);
    return group;
}

bool AudioMixer::GetFloat(std::string_view name, float& value) const
{
    const AudioGroup* group = Find(name);
    if (group)
        value = group->level;
    return group;
}

}
