// The noises that the man makes when he stops short or goes round a corner.
#include "framework/motion/sounds/AudioClipSettingPlayer.h"
#include "framework/motion/transitions/AudioTransitions.h"
#include "game/locomotion/crawlers/BallCrawler.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/actions/PlayerActionDash.h"
#include <numeric>

namespace game {

/// Plays a scrape when a dash stops, the longer the faster it was.
class PlayerSoundBrake : public Component
{
public:
    enum class SpeedType
    {
        HistoryMax = 0,
        HistoryAverage = 1
    };
    struct SoundSetting
    {
        float speed = 0, volume = 0, duration = 0;

        DESCRIBE(SoundSetting, void, (speed, volume, duration))
    };

    Ref<PlayerActionDash> dashAction;
    // In seconds; OnPhysicsStep() turns it into a number of samples.
    float historySpeedDuration = 0.5f;
    SpeedType speedType = SpeedType::HistoryAverage;
    // A speed below the minimum's makes no sound. With these defaults only the duration grows with
    // speed, since both volumes are 1.
    SoundSetting minSoundSetting{1, 1, 0.1f}, maxSoundSetting{2, 1, 0.4f};
    Ref<WidgetTransitionManager> audioTransition;
    Ref<AudioTransitionWidget> audioTransitionWidget;
    bool logInfo = false;

    // Ends a scrape still under way first, so that two Brake() routines don't drive one
    // transition. The null check here lets Brake() use audioTransition unchecked.
    void PlayBrakeSound()
    {
        StopBrakeSound();
        if (audioTransition)
            StartRoutine("Brake", Brake());
    }
    // A stopped Brake() no longer reaches its own TransitionOut(), so that call has to be made
    // here.
    void StopBrakeSound()
    {
        StopRoutine("Brake");
        if (audioTransition)
            audioTransition->TransitionOut(true);
    }

    void OnPhysicsStep() override
    {
        if (!isMoving || !dashAction)
            return;
        historySpeeds.push_back(dashAction->CurrentMoveSpeed());
        // The window is counted in samples: 0.5 s at a step of 0.02 s keeps 25. The floor of 0.01
        // s rules out a division by zero.
        const int kept =
            std::max(1, RoundToInt(historySpeedDuration / std::max(Time::UnscaledPhysicsStep(), 0.01f)));
        if (std::ssize(historySpeeds) > kept)
            historySpeeds.erase(historySpeeds.begin(), historySpeeds.end() - kept);
    }
    void OnAfterFrame() override
    {
        // Brake input ends the move even while the action still runs, so the scrape needn't wait
        // for the action to finish.
        const bool moves = dashAction && dashAction->IsDoingAction() && !dashAction->BrakeInput();
        if (std::exchange(isMoving, moves) == moves)
            return;
        moves ? StopBrakeSound() : PlayBrakeSound();
        // Must come after PlayBrakeSound(), because Brake() reads these speeds. It also keeps one
        // dash's speeds out of the next.
        historySpeeds.clear();
    }
    void OnDisable() override
    {
        isMoving = false;
        historySpeeds.clear();
    }

private:
    float DecidingSpeed() const
    {
        // Guards the maximum and the division below, neither of which is defined without samples.
        if (historySpeeds.empty())
            return 0;
        const float most = std::ranges::max(historySpeeds);
        const float average = std::accumulate(historySpeeds.begin(), historySpeeds.end(), 0.0f) /
            static_cast<float>(historySpeeds.size());
        if (logInfo)
            Log::Info(this, "Try to play brake sound: speed max = {0:f3}, avg = {1:f3}", most, average);
        return speedType == SpeedType::HistoryMax ? most : average;
    }
    Routine Brake()
    {
        const float speed = DecidingSpeed();
        if (speed < minSoundSetting.speed)
            co_return;
        // With the default settings a speed of 1.5 gives a progress of 0.5, hence volume 1 and a
        // duration of 0.25 s.
        const float progress = InverseLerp(minSoundSetting.speed, maxSoundSetting.speed, speed);
        const float volume = Lerp(minSoundSetting.volume, maxSoundSetting.volume, progress);
        const float duration = Lerp(minSoundSetting.duration, maxSoundSetting.duration, progress);
        if (logInfo)
            Log::Info(this, "Brake sound speedProgress = {0:p0}, vol = {1:f1}, duration = {2:f3}", progress,
                volume, duration);
        if (volume <= 0 || duration <= 0)
            co_return;
        if (logInfo)
            Log::Info(this, "Play brake sound successfully.");
        if (audioTransitionWidget)
            audioTransitionWidget->VolumeIn(volume);
        co_await audioTransition->TransitionInRoutine();
        // Counted from the end of the awaited transition, so the time taken to come in is added to
        // the duration.
        co_await Seconds(duration);
        audioTransition->TransitionOut();
    }

    bool isMoving = false;
    std::vector<float> historySpeeds;

    DESCRIBE(PlayerSoundBrake, Component,
        (dashAction, historySpeedDuration, speedType, minSoundSetting, maxSoundSetting, audioTransition,
            audioTransitionWidget, logInfo),
        (PlayBrakeSound, StopBrakeSound))
};
DESCRIBE_ENUM(PlayerSoundBrake::SpeedType, HistoryMax, HistoryAverage)

/// Toolbox: Plays a crack of the neck when a ball crawler rolls round a sharp corner at speed.
class PlayerSoundNeckHurt : public Component
{
public:
    Ref<StickyWalker> stickyWalker;
    float minForwardSpeed = 0.3f;
    float historyDuration = 0.2f;
    float minForwardDeltaAngle = 60;
    float minGroundNormalDeltaAngle = 60;
    bool playOnHeadUp = true, playOnHeadDown = true;
    Ref<AudioClipSettingPlayer> soundPlayer;
    float coolDownTime = 0;
    bool logInfo = false;

    void OnEnable() override
    {
        history.clear();
        // Starts with the cooldown served, so the first corner needn't wait for it.
        coolDownTimeElapsed = coolDownTime;
    }
    void OnPhysicsStep() override
    {
        const BallCrawler* ball =
            stickyWalker && stickyWalker->Crawler() ? stickyWalker->Crawler()->As<BallCrawler>() : nullptr;
        if (!ball || !soundPlayer)
            return;
        // The velocity is signed: rolling backwards turns the vector round, so angles follow the
        // real direction of travel.
        history.push_back(
            {ball->DirForward() * stickyWalker->LocalVelocity().z, ball->RawGroundNormal(), Time::Now()});
        // True when a sample has just outlived the window, which shows that the history spans all
        // of historyDuration. After a clear, no corner is judged until it has filled again.
        const bool isFull = std::erase_if(
            history, [this](const Sample& sample) { return Time::Now() - sample.time > historyDuration; });
        // Returning before the cooldown is advanced makes it count from the end of the sound.
        // Samples are still recorded meanwhile.
        if (soundPlayer->MyAudio() && soundPlayer->MyAudio()->IsPlaying())
            return;
        coolDownTimeElapsed += Time::PhysicsStep();
        if (!isFull || history.empty() || coolDownTimeElapsed < coolDownTime || !HasTakenCorner())
            return;
        // Compares the new direction with the old surface. From a floor with normal (0, 1, 0),
        // climbing a wall gives 0 degrees, head up; dropping over an edge gives 180, head down.
        const bool isHeadUp = Angle(history.back().velocity, history.front().groundNormal) < 90;
        if (logInfo)
            Log::Info(this, "Neck hurt, head up = {0}", isHeadUp);
        if (isHeadUp ? !playOnHeadUp : !playOnHeadDown)
            return;
        soundPlayer->Play();
        // Without this the same corner would still lie in the window and could set off another
        // crack.
        history.clear();
        coolDownTimeElapsed = 0;
    }

private:
    struct Sample
    {
        Vec3 velocity, groundNormal;
        float time;
    };

    // Needs a history that isn't empty. Both the direction and the ground must have turned: a
    // sharp turn on a flat floor leaves the normals 0 degrees apart and doesn't count.
    bool HasTakenCorner() const
    {
        Vec3 sum;
        for (const Sample& sample : history)
            sum += sample.velocity;
        // This is the length of the mean vector, so turning lowers it: at speed 1, half the
        // samples forward and half straight up give about 0.71.
        const float average = sum.Length() / static_cast<float>(history.size());
        if (logInfo)
            Log::Info(this, "avg fwd speed = {0:f3}", average);
        const Sample &oldest = history.front(), &newest = history.back();
        return std::min(average, newest.velocity.Length()) >= minForwardSpeed &&
            Angle(newest.velocity, oldest.velocity) >= minForwardDeltaAngle &&
            Angle(newest.groundNormal, oldest.groundNormal) >= minGroundNormalDeltaAngle;
    }

    std::vector<Sample> history;
    float coolDownTimeElapsed = Unlimited;

    DESCRIBE(PlayerSoundNeckHurt, Component,
        (stickyWalker, minForwardSpeed, historyDuration, minForwardDeltaAngle, minGroundNormalDeltaAngle,
            playOnHeadUp, playOnHeadDown, soundPlayer, coolDownTime, logInfo))
};

/// Toolbox: Lets the events of the animation beside it play one of several sounds.
class AnimatorAudioClipSettingsPlayer : public Component
{
public:
    std::vector<Ref<AudioClipSettingPlayer>> players;

    void PlayAt(int index)
    {
        // An animation event with an index outside the list, or one whose entry is empty, is
        // silently ignored.
        if (index >= 0 && index < std::ssize(players) && players[index])
            players[index]->PlayOneShot();
    }

private:
    DESCRIBE(AnimatorAudioClipSettingsPlayer, Component, (players), (PlayAt))
};

}
