/*
 * Runs turns of random length: `Work` draws an end time and starts the turn, each frame shows what
 * is left, and at the end the timer stops or, when looping, starts over. Time counts only while an
 * end has been drawn and the timer is switched on.
 */
#include "engine/ui/graphics/UiImage.h"
#include "framework/ui/displays/NumberDisplayer.h"
#include "framework/values/Ranges.h"
#include "game/Game.h"

namespace game {

/// Counts down to a moment that it draws anew for each turn.
class RandomTimer : public Component
{
public:
    BoundEvent<> onWorkStart, onResetForNextTurn, onTimesUp;
    bool workOnEnable = false;
    bool loop = false;
    float basicTimeRange = 0; ///< Seconds that every turn has.
    RandomRangeFloat timeInitialRandomRange;
    float delayTimeWhenInitial = 0;
    RandomRangeFloat timeNextTurnRandomRange;
    Ref<UiImage> targetUIImage; ///< Full at the start of a turn, empty at its end.
    Ref<TimeDisplayer> restTimeDisplayer;

    bool IsWorking() const { return isWorking; }
    void IsWorking(bool value)
    {
        // Only the change from off to on counts a turn and raises the event.
        if (std::exchange(isWorking, value) == value || !value)
            return;
        ++currentTurnNum;
        onWorkStart.Raise();
    }
    void Work()
    {
        // Comes before the start, because the start raises the turn number and the first turn is
        // recognised by its 0.
        ResetForNextTurn();
        IsWorking(true);
    }
    void Stop() { IsWorking(false); }
    void ResetForNextTurn()
    {
        lastTimePoint = Time::Now();
        // With a basic time of 5, a delay of 2 and a draw of 1 the first turn lasts 8 seconds; a
        // later one with the same draw lasts 6.
        targetTimePoint = lastTimePoint + basicTimeRange +
            (currentTurnNum == 0 ? delayTimeWhenInitial + timeInitialRandomRange.RandomValue()
                                 : timeNextTurnRandomRange.RandomValue());
        isReady = true;
        onResetForNextTurn.Raise();
    }

    void OnEnable() override
    {
        if (workOnEnable)
            Work();
    }
    void OnFrame() override
    {
        if (!isReady || !isWorking)
            return;
        // The ends are swapped so that the picture empties: in a turn from 10 to 18 the moment 12
        // gives 0.75.
        if (targetUIImage)
            targetUIImage->FillAmount(InverseLerp(targetTimePoint, lastTimePoint, Time::Now()));
        if (restTimeDisplayer)
            restTimeDisplayer->Value(targetTimePoint - Time::Now());
        if (Time::Now() < targetTimePoint)
            return;
        onTimesUp.Raise();
        // Must be off before `Work`, or the next turn would neither be counted nor raise
        // `onWorkStart`.
        isWorking = isReady = false;
        if (loop)
            Work();
    }

private:
    int currentTurnNum = 0;
    float lastTimePoint = -999, targetTimePoint = 0;
    bool isWorking = false, isReady = false;

    DESCRIBE(RandomTimer, Component,
        (onWorkStart, onResetForNextTurn, onTimesUp, workOnEnable, loop, basicTimeRange,
            timeInitialRandomRange, delayTimeWhenInitial, timeNextTurnRandomRange, targetUIImage,
            restTimeDisplayer),
        ((void(bool))IsWorking, Work, Stop, ResetForNextTurn))
};

}
