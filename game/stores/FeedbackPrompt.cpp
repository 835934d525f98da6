/*
 * Decides from saved counters whether to ask the player for feedback, and starts the count anew
 * when the game's version changes. Keys begin with the prompt's Name(), so a renamed prompt loses
 * sight of its old values. Dates are kept as day numbers.
 */
#include "game/stores/FeedbackPrompt.h"

namespace game {

static DateTime FirstDay() { return DateTime(2013, 1, 1); }
// Floors, so 2 January 2013 at 18:00 is day 1, and noon on 31 December 2012 is day -1.
static int DayNumberOf(const DateTime& date) { return FloorToInt((date - FirstDay()).Days()); }

void FeedbackPrompt::HasAccepted(bool value)
{
    SavableBool(Name() + "_acpt").Value(value);
    if (value)
        Log::Info(this, "Feedback prompt {0} accepted, won't promote in this version anymore.", Name());
}

DateTime FeedbackPrompt::LastPromptDateTime() const
{
    constexpr int farthestDay = 700'000; // A save may say anything, and a date holds only so much.
    const int day = SavableInt(LastPromptDateTimeSaveKey(), DayNumberOf(DateTime::Now())).Value();
    // The limit is about 1916 years either way, so the result stays roughly between the years 96
    // and 3930.
    return FirstDay() + TimeSpan::FromDays(Clamp(day, -farthestDay, farthestDay));
}

void FeedbackPrompt::LastPromptDateTime(const DateTime& value)
{
    SaveFileStorage::Active().Data()->SetInt(LastPromptDateTimeSaveKey(), DayNumberOf(value));
}

bool FeedbackPrompt::IsReadyToPrompt() const
{
    return !HasAccepted() && Days() >= daysUntilPrompt && Uses() >= usesUntilPrompt &&
        SignificantEvents() >= significantEventsUntilPrompt;
}

void FeedbackPrompt::Reset()
{
    Uses(0);
    SignificantEvents(0);
    LastPromptDateTime(DateTime::Now());
    HasAccepted(false);
    Log::Info(this, "Feedback prompt {0} reset", Name());
}

void FeedbackPromptResetByVersionBase::OnStart()
{
    SavableString saved(LastVersionSaveKey);
    const std::string last = saved.Value(), current = CurrentVersion();
    if (last == current)
        return;
    for (const Ref<FeedbackPrompt>& prompt : prompts)
        if (prompt)
            prompt->Reset();
    Log::Info(
        this, "FeedbackPrompt reset because current version [{0}] != last version [{1}]", current, last);
    // Saved last, so a start broken off among the resets does them again.
    saved.Value(current);
}

}
