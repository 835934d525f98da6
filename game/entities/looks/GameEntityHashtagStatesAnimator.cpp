/*
 * Turns the states of a prop's hashtags into floats, speed and on or off for its animator. In each
 * frame the strength is refreshed if its interval has passed; then button, audio, popup and walk
 * each write their floats and ask for playback through one shared Playback. Play comes last, since
 * it needs the highest speed asked for and whether anything asked at all.
 */
#include "game/entities/looks/GameEntityHashtagStatesAnimator.h"
#include "game/entities/GameEntityScaler.h"
#include "game/entities/looks/GameEntityHashtagStatesAnimatorSettings.h"

namespace game {

namespace {

const AnimationName buttonOnStrength{"ButtonOnStrength"}, buttonOffStrength{"ButtonOffStrength"},
    audioStrength{"AudioStrength"}, popupStrength{"PopupStrength"}, walkState{"WalkState"},
    walkStrength{"WalkStrength"};

// A short wait, so that a gap of a frame or two between activities doesn't switch the animator
// off.
constexpr int idleFramesToRest = 4;

}

GameEntityHashtagStatesAnimatorSettings* GameEntityHashtagStatesAnimator::Settings()
{
    return GameEntityHashtagStatesAnimatorSettings::Instance();
}

bool GameEntityHashtagStatesAnimator::UpdateAnimationStrength(bool forceUpdate)
{
    // Stamped before the early returns, so a fruitless try also waits for the next interval.
    lastAnimationStrengthUpdateTime = Time::Now();
    if (!MyEntity())
        return false;
    const float scale = MyEntity()->Scaler().GetUniformScale();
    // The exchange stands first so that the new scale is stored even when the update is forced.
    if (std::exchange(lastEntityScale, scale) == scale && !forceUpdate)
        return false;
    const auto* settings = Settings();
    const float strength = settings ? settings->GetAnimationStrength(this) : 1;
    return std::exchange(animationStrength, strength) != strength;
}

void GameEntityHashtagStatesAnimator::OnFrame()
{
    const auto* settings = Settings();
    if (!settings) {
        Enabled(false);
        return;
    }
    // The strength is worked out only once the interval has passed. The result matters to the
    // button alone, because the others write their floats in each frame anyway.
    const bool hasStrengthChanged =
        Time::Now() - lastAnimationStrengthUpdateTime > settings->animationStrengthUpdateInterval &&
        UpdateAnimationStrength(false);
    if (!MyEntity() || !MyAnimator())
        return;

    const HashtagStates& states = MyEntity()->HashtagStates();
    Playback playback;
    ShowButton(states, hasStrengthChanged, playback);
    ShowAudio(states, playback);
    ShowPopup(states, playback);
    ShowWalk(states, playback);
    Play(playback);
}

void GameEntityHashtagStatesAnimator::ShowButton(
    const HashtagStates& states, bool hasStrengthChanged, Playback& playback)
{
    // The button is written only when its progress or the strength changes; in other frames it
    // doesn't keep the animator awake.
    if (!states.HasButton() || (states.ButtonProgress() == lastButtonProgress && !hasStrengthChanged))
        return;
    lastButtonProgress = states.ButtonProgress();
    // Strength pulls both values toward an even half: full progress at strength 0.5 gives on 0.75
    // and off 0.25, and at strength 0 both are 0.5. They add up to 1.
    const float on = 0.5f + (lastButtonProgress - 0.5f) * Clamp01(animationStrength), off = 1 - on;
    MyAnimator()->Float(buttonOnStrength, on);
    MyAnimator()->Float(buttonOffStrength, off);
    if (logInfo)
        Log::Info(this, "Has button animation. Strength On = {0:f3}, Off = {1:f3}", on, off);
    // Asks for playback without a wish for speed; if nobody else asks for more, Play takes 1.
    playback.Ask(0);
}

void GameEntityHashtagStatesAnimator::ShowAudio(const HashtagStates& states, Playback& playback)
{
    // Written before the return, so that silence sets it to 0 instead of leaving the last
    // loudness.
    MyAnimator()->Float(audioStrength, animationStrength * states.AudioOutputStrength());
    if (states.AudioOutputStrength() <= 0)
        return;
    if (logInfo)
        Log::Info(this, "Has audio animation. outputStrength = {0:f2}, beats = {1:f1}",
            states.AudioOutputStrength(), states.AudioBeatsPerSecond());
    playback.Ask(states.AudioBeatsPerSecond());
}

void GameEntityHashtagStatesAnimator::ShowPopup(const HashtagStates& states, Playback& playback)
{
    smoothPopupStrength.FollowToTargetValue(states.IsPoppingUp() ? 1 : 0);
    MyAnimator()->Float(popupStrength, smoothPopupStrength.Value() * animationStrength);
    // Tests the smoothed value and not the state, so the popup keeps playing until it has faded
    // out.
    if (smoothPopupStrength.Value() <= 0)
        return;
    if (logInfo)
        Log::Info(this, "Has popoup animation.");
    playback.Ask(Settings()->popupAnimationSpeed);
}

void GameEntityHashtagStatesAnimator::ShowWalk(const HashtagStates& states, Playback& playback)
{
    const bool walks = states.WalkStateType() != WalkHashtagStateType::Unfunctional;
    smoothWalkStrength.FollowToTargetValue(walks ? animationStrength : 0);
    MyAnimator()->Float(walkStrength, smoothWalkStrength.Value());
    if (!walks) {
        // Until the walk has faded out, or the prop would be left in mid-waddle.
        playback.hasAnimation |= smoothWalkStrength.Value() > 0;
        return;
    }
    // Follows the number of the state gradually, so the animator blends from one walk state to the
    // next. It stays where it was while the prop doesn't walk.
    smoothWalkState.FollowToTargetValue(static_cast<float>(states.WalkStateType()));
    MyAnimator()->Float(walkState, smoothWalkState.Value());
    const float speed =
        Settings()->walk.GetAnimationSpeedByState(states.WalkStateType()) * states.WalkSpeedScale();
    if (logInfo)
        Log::Info(this, "Has walk animation. {0} = {1:f2}, {2} = {3:f2}", "smoothWalkState",
            smoothWalkState.Value(), "walkAnimationSpeed", speed);
    playback.Ask(speed);
}

void GameEntityHashtagStatesAnimator::Play(const Playback& playback)
{
    // Counts idle frames up to 4 and stops there. In the first three the animator is left as it
    // is; from the fourth on it is switched off, and any activity starts the count again.
    noAnimationFrames = playback.hasAnimation ? 0 : std::min(noAnimationFrames + 1, idleFramesToRest);
    if (playback.hasAnimation || noAnimationFrames == idleFramesToRest)
        MyAnimator()->Enabled(playback.hasAnimation);
    // A speed of 0 would freeze the animator, so it stands for the normal speed.
    MyAnimator()->Speed(playback.speed == 0 ? 1 : playback.speed);
    if (playback.hasAnimation && logInfo)
        Log::Info(
            this, "{0} = {1}, {2} = {3:f2}", "hasAnimation", true, "maxAnimatorSpeed", MyAnimator()->Speed());
}

}
