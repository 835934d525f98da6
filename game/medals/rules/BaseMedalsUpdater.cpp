/*
 * Gives points to the medals of a rule and makes the checks that come before. The Medals methods
 * apply one operation to the list and log it on request; the checks answer whether a value passes
 * and can log why it did not. CheckAndUseNumber may also store its value as the number to award.
 * That number outlives the call, so a derived rule has to reset it before it judges anew.
 */
#include "game/medals/rules/BaseMedalsUpdater.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"

namespace game {

bool BaseMedalsUpdater::HasLockedMedal() const
{
    // Null entries are passed over, so a list that is empty or holds only nulls counts as having
    // nothing left to win.
    return std::ranges::any_of(medals, [](const Ref<Medal>& medal) { return medal && !medal->IsUnlocked(); });
}

void BaseMedalsUpdater::MedalsChangeProgressPointsBy(int amount) const
{
    ForEachMedal(medals, &Medal::ChangeProgressPointsBy, amount);
    if (logInfo)
        Log::Info({}, "+ {0} to medals: {1}", amount, medals);
}

void BaseMedalsUpdater::MedalsSetProgressPointsKeepMax(int value) const
{
    ForEachMedal(medals, &Medal::SetProgressPointsKeepMax, value);
    if (logInfo)
        Log::Info({}, "SetProgressPointsKeepMax ({0}) to medals: {1}", value, medals);
}

void BaseMedalsUpdater::MedalsAddProgressPointByUniqueId(const std::string& id) const
{
    ForEachMedal(medals, &Medal::AddProgressPointByUniqueId, id);
    if (logInfo)
        Log::Info({}, "AddProgressPointByUniqueId ({0}) to medals: {1}", id, medals);
}

void BaseMedalsUpdater::MedalsClearProgressPointsByUniqueIds() const
{
    ForEachMedal(medals, &Medal::ClearProgressPointsByUniqueIds);
    if (logInfo)
        Log::Info({}, "ClearProgressPointsByUniqueIds to medals: {0}", medals);
}

void BaseMedalsUpdater::NumberUsedAsPoints(int value)
{
    // The flag is separate because 0 can itself be a number to award.
    numberUsedAsPoints = value;
    hasNumberUsedAsPoints = true;
}

void BaseMedalsUpdater::ResetNumberUsedAsPoints(int resetValue)
{
    numberUsedAsPoints = resetValue;
    hasNumberUsedAsPoints = false;
}

bool BaseMedalsUpdater::CheckCurrentStory(const std::vector<std::string>& storyNames) const
{
    // Needs a current story even when storyNames is empty, since the name is read before the list
    // is looked at.
    return CheckValueInList(storyNames, TempGameData::CurrentStory()->Name(), "storyNames");
}

bool BaseMedalsUpdater::CheckFlagRequirement(
    FlagRequirement flagRequirement, bool value, const char* propertyName) const
{
    // With the requirement False, a value of false compares false == false and passes, while true
    // fails.
    if (flagRequirement == FlagRequirement::NotRequired ||
        value == (flagRequirement == FlagRequirement::True))
        return true;
    if (logInfo)
        Log::Info({}, "Flag {0} check failed: value = {1}, requirement = {2}", propertyName, value,
            flagRequirement);
    return false;
}

bool BaseMedalsUpdater::CheckAndUseNumber(
    NumberUsage numberUsage, const ClampRangeInt& range, int value, const char* propertyName)
{
    // Only RangeCheck can fail here. AsPoints ignores the range: with a range of 0 to 1, a value
    // of 7 passes and is stored as 7.
    const bool passes = CheckValueInRange(numberUsage == NumberUsage::RangeCheck, range, value, propertyName);
    if (numberUsage == NumberUsage::AsPoints)
        NumberUsedAsPoints(value);
    if (logInfo)
        Log::Info({}, "{0} {1}, pass = {2}, NumberUsedAsPoints = {3}", "CheckAndUseNumber", propertyName,
            passes, numberUsedAsPoints);
    return passes;
}

}
