// How sleepy he is, and the clock that runs through his night.
#include "engine/ui/graphics/UiImage.h"
#include "framework/motion/transitions/TransformTransitions.h"
#include "framework/ui/displays/ProgressBar.h"
#include "game/player/Player.h"
#include "game/player/vitals/PlayerScore.h"
#include "game/player/vitals/PlayerSleeper.h"

namespace game {

// A clock face has 12 hours in 360 degrees. Later hours lie at smaller z angles, so adding degrees
// turns a hand back.
static constexpr float degreesPerHour = 30;

/// Shows the player's sleepiness on a bar.
class PlayerSleeperProgressDisplayer : public Component
{
public:
    Ref<ProgressBar> progressBar;
    bool invert = false;

    void OnFrame() override
    {
        const Player* player = Player::Instance();
        // Read anew on each frame, so a player or sleeper that appears late is picked up.
        // Inverted, a progress of 0.2 fills the bar to 0.8.
        if (const PlayerSleeper* sleeper = player ? player->Sleeper() : nullptr; sleeper && progressBar)
            progressBar->CurrentProgress(
                invert ? 1 - sleeper->SleepnessProgress() : sleeper->SleepnessProgress());
    }

    DESCRIBE(PlayerSleeperProgressDisplayer, Component, (progressBar, invert))
};

/// Toolbox: Sets a clock's hand so many hours before the place to which it will turn.
class ClockPointerStartAngleSetter : public Component
{
public:
    Ref<RotateTransitionWidget> rotateTransitionWidget;
    Ref<NumberBehaviour> leftHour;

    // Counts back from the end angle: with an end at -240 and 3 hours left, the start is -240 + 3
    // * 30 = -150.
    void SetStartAngleByLeftHour()
    {
        if (!rotateTransitionWidget || !leftHour)
            return;
        const Vec3 angles{
            0, 0, rotateTransitionWidget->OutEulerAngles().z + leftHour->ValueAsFloat() * degreesPerHour};
        rotateTransitionWidget->InEulerAngles(angles);
        // Setting the transition's start alone would leave the hand where it was until the
        // transition runs.
        transform->Eulers(angles);
    }

    DESCRIBE(ClockPointerStartAngleSetter, Component, (rotateTransitionWidget, leftHour),
        (SetStartAngleByLeftHour))
};

/// Toolbox: Sets up the show in which a clock's hand runs to the hour of waking, with the rewards beside it.
/// The scene begins it.
class RewardPerformanceController : public Component
{
public:
    Ref<RectTransform> timeRewardContainer, missionRewardContainer, clockPointer;
    Ref<UiImage> SleepInterval; ///< The part of the dial that he sleeps through.
    Ref<TransitionManager> missionRewardDisplay, missionConfirmDisplay;
    Ref<NumberBehaviour> leftHour, performanceTimer, missionRewardCount;
    // Hours on the dial. Their difference is the length of the night, 5 with these defaults, so
    // wakeUpTime is expected to be the greater.
    int latestSleepTime = 3, wakeUpTime = 8;

    RotateTransitionWidget* ClockPointerRotateTransitionWidget() const
    {
        return Beside<RotateTransitionWidget>(clockPointer);
    }
    WidgetTransitionManager* ClockPointerTramsition() const
    {
        return Beside<WidgetTransitionManager>(clockPointer);
    }
    WidgetTransitionManager* PerformanceTimerTransition() const
    {
        return Beside<WidgetTransitionManager>(performanceTimer);
    }

    // Brings the show back to its beginning: hides the displays, reloads the counts, sets the
    // clock and empties the reward containers. It also runs at each enabling.
    void ResetPerformance()
    {
        // The cast gives the three pointers one type, which the list in the loop needs.
        for (TransitionManager* hidden : {missionRewardDisplay.Get(), missionConfirmDisplay.Get(),
                 static_cast<TransitionManager*>(ClockPointerTramsition())})
            if (hidden)
                hidden->TransitionOut(true);
        if (TransitionManager* timer = PerformanceTimerTransition())
            timer->TransitionIn(true);
        if (const Player* player = Player::Instance(); player && player->Score())
            NumberBehaviour::Set(missionRewardCount, static_cast<float>(player->Score()->Prop()));
        // Must come before the clock is set, because the timer's value is used there as a
        // duration.
        if (performanceTimer && leftHour) {
            performanceTimer->MaxValueAsFloat(leftHour->ValueAsFloat());
            performanceTimer->SetValueToMax();
        }
        SetClockPerformanceByLeftHour();
        for (const RectTransform* container : {timeRewardContainer.Get(), missionRewardContainer.Get()})
            if (container)
                for (SceneObject* reward : container->object->Children())
                    Destroy(reward);
    }

    // Lays out the hand's run from hoursLeft before latestSleepTime up to wakeUpTime. With 4 hours
    // left and the defaults it starts at (4 - 3) * 30 = 30 degrees, which is 11 o'clock, and ends
    // at -240, which is 8 o'clock: 270 degrees for 9 hours.
    void SetClockPerformanceByLeftHour()
    {
        RotateTransitionWidget* hand = ClockPointerRotateTransitionWidget();
        if (!hand || !leftHour)
            return;
        const float hoursLeft = leftHour->ValueAsFloat(),
                    night = static_cast<float>(wakeUpTime - latestSleepTime);
        const Vec3 angles{0, 0, (hoursLeft - static_cast<float>(latestSleepTime)) * degreesPerHour};
        clockPointer->Eulers(angles);
        hand->InEulerAngles(angles);
        hand->OutEulerAngles({0, 0, -degreesPerHour * static_cast<float>(wakeUpTime)});
        // The hand already has its angles by now, so a missing dial or transition costs only the
        // fill and the timing. The exchange keeps the warning to one for this component.
        if (!SleepInterval || !PerformanceTimerTransition() || !ClockPointerTramsition()) {
            if (!std::exchange(hasWarned, true))
                Log::Warning(this, "The reward clock lacks its dial or one of its transitions.");
            return;
        }
        // The share of the dial covered by the remaining hours and the night: (4 + 5) / 12 = 0.75.
        SleepInterval->FillAmount((hoursLeft + night) / 12);
        // The timer needs no test of its own, since its transition is found beside it and would be
        // null without it.
        PerformanceTimerTransition()->DurationOut(performanceTimer->ValueAsFloat());
        // One unit of time for each hour: after a reset with 4 hours left the timer runs for 4 and
        // the hand for 4 + 5 = 9, so an evenly turning hand reaches latestSleepTime just as the
        // timer ends.
        ClockPointerTramsition()->DurationOut(performanceTimer->ValueAsFloat() + night);
        ClockPointerTramsition()->TransitionIn(true);
    }

    void OnEnable() override { ResetPerformance(); }

private:
    // Finds a component on the same object as another one, and passes a null on, so that the
    // getters above can be called with unset fields.
    template<class T>
    static T* Beside(const Component* other)
    {
        return other ? other->Get<T>().Get() : nullptr;
    }

    bool hasWarned = false;

    DESCRIBE(RewardPerformanceController, Component,
        (timeRewardContainer, missionRewardContainer, clockPointer, SleepInterval, missionRewardDisplay,
            missionConfirmDisplay, leftHour, performanceTimer, missionRewardCount, latestSleepTime,
            wakeUpTime),
        (ResetPerformance, SetClockPerformanceByLeftHour, ClockPointerTramsition, PerformanceTimerTransition))
};

}
