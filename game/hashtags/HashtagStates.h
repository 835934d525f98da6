/*
 * Keeps the present state of one prop as plain values, without events, so readers have to poll it.
 * The button function writes the button's progress, which continuous sounds read back as their
 * volume, and the audio function writes strength and beat. Progresses and strength are clamped to
 * the range from 0 to 1 on writing, while beat and walk speed are stored as given.
 */
#pragma once
#include "game/Game.h"

namespace game {

enum class WalkHashtagStateType
{
    Stand = 0,
    Walk = 1,
    Faint = 2,
    Unfunctional = 10
};
DESCRIBE_ENUM(WalkHashtagStateType, Stand, Walk, Faint, Unfunctional)

/// The board on which a prop's functions write what they are doing, for whoever shows or judges it.
class HashtagStates
{
public:
    bool HasButton() const { return hasButton; }
    void HasButton(bool value) { hasButton = value; }
    /// What has no button is on.
    float ButtonProgress() const { return buttonProgress; }
    // A value of 1.2 is stored as 1, and one of -0.5 as 0.
    void ButtonProgress(float value) { buttonProgress = Clamp01(value); }

    float AudioOutputStrength() const { return audioOutputStrength; }
    void AudioOutputStrength(float value) { audioOutputStrength = Clamp01(value); }
    float AudioBeatsPerSecond() const { return audioBeatsPerSecond; }
    void AudioBeatsPerSecond(float value) { audioBeatsPerSecond = value; }

    bool IsPoppingUp() const { return isPoppingUp; }
    void IsPoppingUp(bool value) { isPoppingUp = value; }

    WalkHashtagStateType WalkStateType() const { return walkStateType; }
    void WalkStateType(WalkHashtagStateType value) { walkStateType = value; }
    float WalkSpeedScale() const { return walkSpeedScale; }
    void WalkSpeedScale(float value) { walkSpeedScale = value; }

    bool HasLife() const { return hasLife; }
    void HasLife(bool value) { hasLife = value; }
    float LifeProgress() const { return lifeProgress; }
    void LifeProgress(float value) { lifeProgress = Clamp01(value); }

private:
    // At this default a continuous sound plays at full volume on a prop without a button.
    float buttonProgress = 1;
    float audioOutputStrength = 0;
    float audioBeatsPerSecond = 1;
    float walkSpeedScale = 1;
    float lifeProgress = 0;
    // Not Stand, so that Stand is read only once something has written it.
    WalkHashtagStateType walkStateType = WalkHashtagStateType::Unfunctional;
    bool hasButton = false;
    bool isPoppingUp = false;
    bool hasLife = false;
};

}
