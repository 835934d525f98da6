#pragma once
#include "engine/text/DateTime.h"
#include "framework/saves/SaveFile.h"

namespace framework {

/// Single values of the save in use, for those who need no more than a key.
class BasicDataTypeStorage
{
public:
    static bool HasKey(std::string_view key);

    /// Kept as a short number of hours, so it comes back about half a minute off.
    static void SetDateTimeWithFloatPrecision(std::string_view key, const DateTime& date);
    /// Now, if there is none.
    static DateTime GetDateTimeWithFloatPrecision(std::string_view key);
    static void DeleteDateTimeWithFlotPrecision(std::string_view key);
};

}
