#pragma once
#include "engine/text/DateTime.h"
#include "framework/saves/SaveFile.h"

namespace framework {

/// Single values of the save in use, for those who need no more than a key.
class BasicDataTypeStorage
{
public:
    /// A text, or a value of an enumeration.
    class Identifier
    {
    public:
        template<std::convertible_to<std::string_view> Text>
        Identifier(const Text& text) : text(text)
        {}
        template<class T>
        requires std::is_enum_v<T> Identifier(T value)
            : made(ConvertEnumToStringIdentifier(value)), text(made)
        {}
        Identifier(const Identifier&) = delete;
        operator std::string_view() const { return text; }

    private:
        std::string made;
        std::string_view text;
    };
    template<class T>
    static std::string ConvertEnumToStringIdentifier(T value)
    {
        const EnumInfo& type = DescribeEnum(static_cast<T*>(nullptr));
        return type.FullName() + "_" + std::string(type.NameOf(static_cast<int>(value)));
    }

    // What is missing reads as 0 or empty.
    static int GetInt(const Identifier& key) { return Data()->GetInt(key); }
    static void SetInt(const Identifier& key, int value) { Data()->SetInt(key, value); }
    static void DeleteInt(const Identifier& key) { Data()->DeleteInt(key); }
    static float GetFloat(const Identifier& key) { return Data()->GetFloat(key); }
    static void SetFloat(const Identifier& key, float value) { Data()->SetFloat(key, value); }
    static void DeleteFloat(const Identifier& key) { Data()->DeleteFloat(key); }
    static std::string GetString(const Identifier& key) { return Data()->GetString(key); }
    static void SetString(const Identifier& key, std::string value)
    {
        Data()->SetString(key, std::move(value));
    }
    static void DeleteString(const Identifier& key) { Data()->DeleteString(key); }
    static bool HasKey(const Identifier& key);
    /// Whether it was a new record.
    static bool UpdateIntMax(const Identifier& key, int newValue);

    // As a short number of hours, which comes back about half a minute off. A missing date is now.
    static void SetDateTimeWithFloatPrecision(const Identifier& key, const DateTime& date);
    static DateTime GetDateTimeWithFloatPrecision(const Identifier& key);
    static void DeleteDateTimeWithFlotPrecision(const Identifier& key) { DeleteFloat(key); }
    static DateTime FloatHoursToDateTime(float hoursToRefDate);
    static float DateTimeToFloatHours(const DateTime& date)
    {
        return static_cast<float>(DateTimeToDoubleHours(date));
    }
    static double DateTimeToDoubleHours(const DateTime& date) { return (date - DateTimeReference).Hours(); }

    // As a number of days. A missing day is today.
    static void SetDateTimeDay(const Identifier& key, const DateTime& date) { SetInt(key, DaysOf(date)); }
    static DateTime GetDateTimeDay(const Identifier& key);
    static int GetDateTimeDaysToRef(const Identifier& key);

private:
    static const DateTime DateTimeReference;

    static std::shared_ptr<SaveData> Data() { return SaveFileStorage::Active().Data(); }
    static int DaysOf(const DateTime& date);
};

}
