/*
 * Tests for keys, keeps records and converts dates for the single values of the save in use, dates
 * being numbers of hours or days from one fixed reference.
 */
#include "framework/saves/BasicDataTypeStorage.h"

namespace framework {

// Saved hours and days count from here, so another date would shift each one already stored.
const DateTime BasicDataTypeStorage::DateTimeReference(2013, 1, 1);

bool BasicDataTypeStorage::HasKey(const Identifier& key)
{
    const std::shared_ptr<SaveData> data = Data();
    return data->HasInt(key) || data->HasFloat(key) || data->HasString(key);
}

bool BasicDataTypeStorage::UpdateIntMax(const Identifier& key, int newValue)
{
    // A missing key reads as 0, so without the test for presence a first record of -5 would be
    // refused.
    if (HasKey(key) && GetInt(key) >= newValue)
        return false;
    SetInt(key, newValue);
    return true;
}

void BasicDataTypeStorage::SetDateTimeWithFloatPrecision(const Identifier& key, const DateTime& date)
{
    SetFloat(key, DateTimeToFloatHours(date));
}

DateTime BasicDataTypeStorage::GetDateTimeWithFloatPrecision(const Identifier& key)
{
    return FloatHoursToDateTime(GetFloat(key));
}

DateTime BasicDataTypeStorage::FloatHoursToDateTime(float hoursToRefDate)
{
    // A missing float reads as 0, so 0 has to mean now and cannot stand for the reference date.
    return hoursToRefDate == 0 ? DateTime::Now() : DateTimeReference + TimeSpan::FromHours(hoursToRefDate);
}

int BasicDataTypeStorage::DaysOf(const DateTime& date)
{
    return FloorToInt(static_cast<float>((date - DateTimeReference).Days()));
}

int BasicDataTypeStorage::GetDateTimeDaysToRef(const Identifier& key)
{
    const int days = GetInt(key);
    return days != 0 ? days : DaysOf(DateTime::Now());
}

DateTime BasicDataTypeStorage::GetDateTimeDay(const Identifier& key)
{
    return DateTimeReference + TimeSpan::FromDays(GetDateTimeDaysToRef(key));
}

}
