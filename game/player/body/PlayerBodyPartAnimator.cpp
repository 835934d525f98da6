// What ties the man's animations to how he walks. Their controllers have these parameters.
#include "engine/animation/Animator.h"
#include "framework/values/SmoothValues.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/Player.h"

namespace game {

namespace {
// Both classes below share these names: the first writes the forward and turn strengths into the
// animator, and the second reads them from the one beside it.
const AnimationName forwardStrength("ForwardStrength"), turnStrength("TurnStrength"),
    sidewardStrength("SidewardStrength"), isCharging("IsCharging"), chargeDirection("ChargeDirection"),
    chargeProgress("ChargeProgress");
}

/// Toolbox: Tells the animation beside it how the man moves and charges.
class PlayerBodyPartAnimator : public Component
{
public:
    using Requires = Classes<Animator>;

    bool remapChargeProgress = false;
    Curve remapChargeProgressCurve{{0, 0}, {1, 1}};
    SmoothFloat smoothChargeProgress{0, 0, 0, 9999, 0}; ///< Rises with the first time, falls with the second.

    void OnStart() override
    {
        animator = Get<Animator>();
        player = GetAbove<Player>();
    }
    void OnFrame() override;

private:
    Ref<Animator> animator;
    Ref<Player> player;

    DESCRIBE(PlayerBodyPartAnimator, Component,
        (remapChargeProgress, remapChargeProgressCurve, smoothChargeProgress))
};

// Copies the walker's and player's state into the animator's parameters each frame; without a
// player or walker they keep their last values.
void PlayerBodyPartAnimator::OnFrame()
{
    const StickyWalker* walker = player ? player->Walker() : nullptr;
    if (!walker)
        return;
    animator->Float(forwardStrength, walker->ForwardStrength());
    // A dash counts as going straight, while chargeDirection below still gets the real turn.
    animator->Float(turnStrength, player->IsDashing() ? 0 : walker->TurnStrength());
    animator->Float(sidewardStrength, walker->SidewardStrength());
    animator->Bool(isCharging, player->IsCharging());
    animator->Float(chargeDirection, walker->TurnStrength());

    float progress = player->ChargeProgress();
    if (remapChargeProgress)
        progress = remapChargeProgressCurve.Evaluate(progress);
    // Rising and falling progress go through different smoothing, so a charge can build up at one
    // pace and fade at another. An unchanged value takes the falling way.
    if (progress > smoothChargeProgress.Value())
        smoothChargeProgress.FollowToTargetValue(progress);
    else
        smoothChargeProgress.InertiaToValue(progress);
    animator->Float(chargeProgress, smoothChargeProgress.Value());
}

/// Toolbox: Lets the walker advance only while the limbs of the animation beside it pull.
class PlayerAnimationWalkSpeed : public Component
{
public:
    using Requires = Classes<Animator>;

    Ref<StickyWalker> walker;
    bool ignoreSpeedScaleByClip = false;
    Curve speedScaleByClipTime{{0, 0}, {0.58f, 0.7f}, {1, 1}}; ///< Over one run of the clip.
    float turningSpeedScale = 0.3f;

    void OnStart() override
    {
        animator = Get<Animator>();
        // The walker gets a number of this component's own, starting at 1. Without a walker it
        // stays empty, and OnFrame stops at once.
        if (walker)
            forwardSpeedScale = walker->forwardSpeedScaler.AddNumber(1);
    }
    void OnFrame() override;

private:
    Ref<Animator> animator;
    NumberStack::Number forwardSpeedScale;

    DESCRIBE(PlayerAnimationWalkSpeed, Component,
        (walker, ignoreSpeedScaleByClip, speedScaleByClipTime, turningSpeedScale))
};

// Turns the animator's forward strength into the walker's speed number, less in a turn and, unless
// switched off, shaped by the moment of the clip. At forward strength 1, half a turn and 0.58 of
// the clip, the defaults give 1 * 0.65 * 0.7 = 0.455.
void PlayerAnimationWalkSpeed::OnFrame()
{
    if (!forwardSpeedScale)
        return;
    // Left and right slow him alike, and a strength beyond 1 slows him no further.
    const float turn = Clamp01(std::abs(animator->Float(turnStrength)));
    float speed = animator->Float(forwardStrength) * LerpUnclamped(1, turningSpeedScale, turn);
    // The time is wrapped into one run, so 2.58 reads the curve at 0.58, just as in the first run.
    if (!ignoreSpeedScaleByClip)
        speed *= speedScaleByClipTime.Evaluate(Repeat(animator->NormalizedTime(), 1));
    forwardSpeedScale->value = speed;
}

}
