/*
 * Runs one combo at a time against a moving deadline. The first hit opens the window, later hits
 * lengthen it and interruptions shorten it. The outcome is decided in OnFrame, not in the hit
 * itself, unless somebody calls for it directly.
 */
#include "framework/wiring/Events.h"
#include "game/Game.h"

namespace game {

/// Counts hits that come within a time from the first; each adds to that time.
class ComboAccumulator : public Component
{
public:
    BoolEvent ComboAccumulated; ///< Before the change is stored.
    BoundEvent<> OnComboStart, OnComboAdd, OnComboFull, OnInterupted, OnComboCancled;
    float comboTimeWindowDefault = 15;
    int targetComboNum = 2;
    int timeWindowReduceEachInterupted = 3;
    int timeWindowExpandEachComboAdd = 5;

    bool IsComboAccumulating() const { return isComboAccumulating; }
    void IsComboAccumulating(bool value)
    {
        if (value == isComboAccumulating)
            return;
        ComboAccumulated.Raise(value);
        isComboAccumulating = value;
    }

    void Accumulate() { ComboAdd(); }
    void ComboAdd()
    {
        if (!isComboAccumulating)
            return ComboStart();
        ++currentComboNum;
        OnComboAdd.Raise();
        // By the defaults a combo begun at 0 s ends at 15 s; a second hit moves that to 20 s, and
        // an interruption back to 17 s.
        comboTimeWindowCurrent += static_cast<float>(timeWindowExpandEachComboAdd);
    }
    void ComboStart()
    {
        // The opening hit counts, so a target of 2 needs just one more.
        currentComboNum = 1;
        comboTimeWindowCurrent = comboTimeWindowDefault;
        comboStartTimePoint = Time::Now();
        IsComboAccumulating(true);
        OnComboStart.Raise();
    }
    void Interupted()
    {
        OnInterupted.Raise();
        // Between combos this has no lasting effect, since ComboStart sets the window afresh.
        comboTimeWindowCurrent -= static_cast<float>(timeWindowReduceEachInterupted);
    }
    void ComboCancel() { End(OnComboCancled); }
    void ComboFull() { End(OnComboFull); }

    void OnFrame() override
    {
        if (!isComboAccumulating)
            return;
        if (Time::Now() > comboStartTimePoint + comboTimeWindowCurrent)
            ComboCancel();
        // After a cancel the count is 0, so a positive target isn't also reported as full.
        if (currentComboNum >= targetComboNum)
            ComboFull();
    }

private:
    void End(const BoundEvent<>& outcome)
    {
        // The state is cleared before the outcome is told, so a listener may start the next combo
        // at once without having it wiped.
        IsComboAccumulating(false);
        currentComboNum = 0;
        outcome.Raise();
    }

    bool isComboAccumulating = false;
    int currentComboNum = 0;
    float comboTimeWindowCurrent = 0, comboStartTimePoint = -999;

    DESCRIBE(ComboAccumulator, Component,
        (ComboAccumulated, OnComboStart, OnComboAdd, OnComboFull, OnInterupted, OnComboCancled,
            comboTimeWindowDefault, targetComboNum, timeWindowReduceEachInterupted,
            timeWindowExpandEachComboAdd),
        ((void(bool))IsComboAccumulating, Accumulate, ComboAdd, ComboStart, Interupted, ComboCancel,
            ComboFull))
};

}
