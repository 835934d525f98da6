#pragma once
#include "engine/animation/Animator.h"
#include "framework/values/SmoothValues.h"
#include "game/entities/GameEntity.h"

namespace game {

class GameEntityHashtagStatesAnimatorSettings;

/// Has the animator beside it show what a prop's hashtags are doing: a pressed button, a sound, a remark, a
/// walk. The animator is switched off while there is nothing to show.
class GameEntityHashtagStatesAnimator : public Component
{
public:
    using Requires = Classes<Animator>;

    bool logInfo = false;

    GameEntity* MyEntity() { return gameEntityGetter.GetComponentInParent(this); }
    Animator* MyAnimator() { return animatorGetter.GetComponent(this); }
    static GameEntityHashtagStatesAnimatorSettings* Settings();
    /// Whether it changed.
    bool UpdateAnimationStrength(bool forceUpdate);

    void OnEnable() override { UpdateAnimationStrength(true); }
    void OnFrame() override;

private:
    /// What the frame's activities ask of the animator.
    struct Playback
    {
        bool hasAnimation = false;
        float speed = 0;

        void Ask(float atLeast) { *this = {true, std::max(speed, atLeast)}; }
    };

    void ShowButton(const HashtagStates& states, bool hasStrengthChanged, Playback& playback);
    void ShowAudio(const HashtagStates& states, Playback& playback);
    void ShowPopup(const HashtagStates& states, Playback& playback);
    void ShowWalk(const HashtagStates& states, Playback& playback);
    void Play(const Playback& playback);

    ComponentGetter<GameEntity> gameEntityGetter;
    ComponentGetter<Animator> animatorGetter;
    float animationStrength = 1;
    float lastAnimationStrengthUpdateTime = 0;
    float lastEntityScale = 1;
    float lastButtonProgress = 1;
    int noAnimationFrames = 0;
    SmoothFloat smoothPopupStrength{0.01f, 0.01f, 0, 10, 0.01f};
    SmoothFloat smoothWalkStrength = smoothPopupStrength, smoothWalkState = smoothPopupStrength;

    DESCRIBE(GameEntityHashtagStatesAnimator, Component, (logInfo))
};

}
