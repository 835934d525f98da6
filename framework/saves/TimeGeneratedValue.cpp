/*
 * Keeps one stored start time and works out the grown amount, the progress and the waiting time
 * from the clock at each call; harvesting moves that start later.
 */
#include "framework/saves/TimeGeneratedValue.h"
#include "framework/saves/BasicDataTypeStorage.h"

namespace framework {

using Storage = BasicDataTypeStorage;

bool TimeGeneratedValue::IsGenerating() const { return Storage::HasKey(key); }

void TimeGeneratedValue::StartGenerating()
{
    if (!IsGenerating())
        Storage::SetDateTimeWithFloatPrecision(key, DateTime::Now());
}

void TimeGeneratedValue::StopGenerating() { Storage::DeleteDateTimeWithFlotPrecision(key); }

float TimeGeneratedValue::GeneratedValue() const
{
    // A clock that was set back before the start counts as nothing grown.
    return IsGenerating() ? static_cast<float>(std::max(0.0, SecondsSinceStart() / generationInterval)) : 0;
}

TimeSpan TimeGeneratedValue::TimeSpanToNextIntegerValue() const
{
    // With an interval of 10 and 25 seconds gone, 2.5 has grown, next is 3 and 5 seconds remain.
    const float next = std::max(1.0f, Ceil(GeneratedValue()));
    return TimeSpan::FromSeconds(static_cast<double>(next) * generationInterval - SecondsSinceStart());
}

float TimeGeneratedValue::ProgressToNextIntegerValue() const
{
    return 1 - Clamp01(static_cast<float>(TimeSpanToNextIntegerValue().Seconds() / generationInterval));
}

void TimeGeneratedValue::HarvestGeneratedValue(float amount)
{
    if (!IsGenerating())
        return;
    // Harvesting 2 of those 2.5 moves the start 20 seconds later, which leaves 0.5.
    const double seconds = static_cast<double>(generationInterval) * Clamp(amount, 0, GeneratedValue());
    Storage::SetDateTimeWithFloatPrecision(
        key, Storage::GetDateTimeWithFloatPrecision(key) + TimeSpan::FromSeconds(seconds));
}

double TimeGeneratedValue::SecondsSinceStart() const
{
    return (DateTime::Now() - Storage::GetDateTimeWithFloatPrecision(key)).Seconds();
}

}
