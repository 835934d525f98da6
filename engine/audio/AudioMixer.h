#pragma once
#include "engine/data/Asset.h"

namespace engine {

/// Sounds that are made louder and softer together, such as the music. It follows its parent group.
class AudioGroup : public DataAsset
{
public:
    Ref<AudioGroup> parent;
    float level = 0; ///< In decibels; -80 is silence.

    float Level() const { return level; }
    void Level(float value);
    /// What the sounds' volume is multiplied by, parents included.
    float Gain() const;

    DESCRIBE(AudioGroup, DataAsset, (parent, level), ((void(float))Level))
};

/// Names the levels that the game's settings may change. A changed level lasts for the run.
class AudioMixer : public DataAsset
{
public:
    struct Parameter
    {
        std::string name;
        Ref<AudioGroup> group;
        DESCRIBE(Parameter, void, (name, group))
    };
    std::vector<Parameter> parameters;

    /// In decibels. Both return false, and change nothing, if there is no parameter of that name.
    bool SetFloat(std::string_view name, float value);
    bool GetFloat(std::string_view name, float& value) const;

private:
    AudioGroup* Find(std::string_view name) const;

    DESCRIBE(AudioMixer, DataAsset, (parameters))
};

}
