#include "framework/saves/BasicDataTypeStorage.h"

namespace framework {

namespace {

const DateTime reference(2013, 1, 1);

SaveData& Data() { return *SaveFileStorage::Active().Data(); }

}

bool BasicDataTypeStorage::HasKey(std::string_view key)
{
    return Data().ints.Has(key) || Data().floats.Has(key) || Data().strings.Has(key);
}

void BasicDataTypeStorage::SetDateTimeWithFloatPrecision(std::string_view key, const DateTime& date)
{
    Data().floats.Set(key, static_cast<float>((date - reference).Hours()));
}

DateTime BasicDataTypeStorage::GetDateTimeWithFloatPrecision(std::string_view key)
{
    const float hours = Data().floats.Get(key);
    return hours == 0 ? DateTime::Now() : reference + TimeSpan::FromHours(hours);
}

void BasicDataTypeStorage::DeleteDateTimeWithFlotPrecision(std::string_view key)
{
    Data().floats.Remove(key);
}

}
