// Conditions on a part of a skin; without the part none is met. They don't notice edits by themselves.
#pragma once
#include "framework/wiring/switches/SwitchCondition.h"
#include "game/entities/skins/UgcPartName.h"

namespace game {

/// Toolbox.
class SwitchConditionSkinHasUgcAudioClip : public TargetsUgcPart<UgcAudioClip, SwitchCondition>
{
public:
    // Searches anew at each call, so a changed skin or id counts at once.
    UgcAudioClip* TargetUgcAudioClip() const { return Target(); }
    // The first test covers a missing skin as well as a missing part; a part without a clip is not
    // enough.
    bool HasMetCondition() const override { return TargetUgcAudioClip() && TargetUgcAudioClip()->Clip(); }
    std::string ConditionDescription() const override
    {
        return Strings::Format("{0} 包含identifier = {1}的UgcAudioClip且非空", skin, identifier);
    }

    DESCRIBE(SwitchConditionSkinHasUgcAudioClip, TargetsUgcPart, (), (TargetUgcAudioClip))
};

// Met while the part has a colour to show. HasColor judges the multiplied colour, so the
// multiplier can decide the outcome too.
class SwitchConditionSkinHasUgcColor : public TargetsUgcPart<UgcColor, SwitchCondition>
{
public:
    UgcColor* TargetUgcColor() const { return Target(); }
    bool HasMetCondition() const override { return TargetUgcColor() && TargetUgcColor()->HasColor(); }
    std::string ConditionDescription() const override
    {
        return Strings::Format("{0} 包含identifier = {1}的UgcColor且非空", skin, identifier);
    }

    DESCRIBE(SwitchConditionSkinHasUgcColor, TargetsUgcPart, (), (TargetUgcColor))
};

// Met while the part holds a picture, no matter whether it was read from a file or assigned.
class SwitchConditionSkinHasUgcTexture : public TargetsUgcPart<UgcTexture, SwitchCondition>
{
public:
    UgcTexture* TargetUgcTexture() const { return Target(); }
    bool HasMetCondition() const override { return TargetUgcTexture() && TargetUgcTexture()->Texture(); }
    std::string ConditionDescription() const override
    {
        return Strings::Format("{0} identifier = {1}的贴图非空", skin, identifier);
    }

    DESCRIBE(SwitchConditionSkinHasUgcTexture, TargetsUgcPart, (), (TargetUgcTexture))
};

class SwitchConditionSkinUgcFloat : public TargetsUgcPart<UgcFloat, SwitchCondition>
{
public:
    // A whole number, though the part holds a float; fractions can't be asked for.
    int targetValue = 1;

    UgcFloat* TargetUgcFloat() const { return Target(); }
    bool HasMetCondition() const override
    {
        // Compares exactly: with a target of 1, a value of 1 meets it, but 0.99 and 1.5 do not. A
        // target of 0 is met by a part at its default, yet not by a missing part.
        return TargetUgcFloat() && TargetUgcFloat()->Value() == static_cast<float>(targetValue);
    }
    std::string ConditionDescription() const override
    {
        return Strings::Format("{0} identifier = {1}的UgcFloat等于{2}", skin, identifier, targetValue);
    }

    DESCRIBE(SwitchConditionSkinUgcFloat, TargetsUgcPart, (targetValue), (TargetUgcFloat))
};

}
