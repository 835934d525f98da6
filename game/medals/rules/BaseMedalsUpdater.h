#pragma once
#include "framework/values/Ranges.h"
#include "game/medals/Medal.h"

namespace game {

/// What all rules are made of: their medals, the three ways to give those points, and the checks. An empty
/// list filters nothing, and a range includes both its ends.
class BaseMedalsUpdater
{
public:
    enum class NumberUsage
    {
        Disabled = 0,
        RangeCheck = 1,
        AsPoints = 2 ///< The medals keep the highest number that was reached.
    };
    enum class FlagRequirement
    {
        NotRequired = 0,
        True = 1,
        False = 2
    };

    bool logInfo = false;
    std::vector<Ref<Medal>> medals;

    /// Described records must begin with their base, so where any kind is polymorphic the base has to be.
    virtual ~BaseMedalsUpdater() = default;

    /// A rule whose medals are all won does no work.
    bool HasLockedMedal() const;

    DESCRIBE(BaseMedalsUpdater, void, (logInfo, medals), (HasLockedMedal))

protected:
    void MedalsChangeProgressPointsBy(int amount) const;
    void MedalsSetProgressPointsKeepMax(int value) const;
    void MedalsAddProgressPointByUniqueId(const std::string& id) const;
    void MedalsClearProgressPointsByUniqueIds() const;

    bool HasNumberUsedAsPoints() const { return hasNumberUsedAsPoints; }
    int NumberUsedAsPoints() const { return numberUsedAsPoints; }
    void NumberUsedAsPoints(int value);
    void ResetNumberUsedAsPoints(int resetValue = 0);

    template<class T>
    bool CheckValueInList(const std::vector<T>& validValues, const T& value, const char* propertyName) const
    {
        if (validValues.empty() || std::ranges::count(validValues, value))
            return true;
        if (logInfo)
            Log::Info({}, "Check {0} failed: value ({1}) not in List: {2}", propertyName, value, validValues);
        return false;
    }
    template<class T>
    bool CheckValueInRange(
        bool checkEnabled, const ClampRange<T>& range, T value, const char* propertyName) const
    {
        if (!checkEnabled || range.Contains(value))
            return true;
        if (logInfo)
            Log::Info({}, "Check {0} failed: value ({1}) out of range ({2} ~ {3})", propertyName, value,
                range.min, range.max);
        return false;
    }
    bool CheckCurrentStory(const std::vector<std::string>& storyNames) const;
    bool CheckFlagRequirement(FlagRequirement flagRequirement, bool value, const char* propertyName) const;
    bool CheckAndUseNumber(
        NumberUsage numberUsage, const ClampRangeInt& range, int value, const char* propertyName);

private:
    bool hasNumberUsedAsPoints = false;
    int numberUsedAsPoints = 0;
};
DESCRIBE_ENUM(BaseMedalsUpdater::NumberUsage, Disabled, RangeCheck, AsPoints)
DESCRIBE_ENUM(BaseMedalsUpdater::FlagRequirement, NotRequired, True, False)

}
