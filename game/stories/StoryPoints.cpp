/*
 * Reads and writes a story's numbers in its save, keeping them within limits. Reads go through
 * `Saved`; writes go through `SetCritical` for time, goal and energy or `SetCurrency` for the
 * rest, and both raise an event only after a real change is stored. Energy depends on time: its
 * ceiling comes from the clock's progress, which is worked out from the time points kept here.
 */
#include "game/stories/StoryPoints.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"

namespace game {

namespace {

// Time is saved as `completed_days`; under another key, existing saves would read as if no time
// were stored.
constexpr std::string_view timeKey = "completed_days", goalKey = "goal", energyKey = "energy";
constexpr std::string_view propKey = "prop", dreamCoinKey = "dream_coin";

/// Nobody earns as many. A damaged or edited save may say so, and sums with its numbers must not overflow.
constexpr int most = 1'000'000;

int Saved(Story* story, std::string_view name, int missing = 0)
{
    return Clamp(story->Saver().GetChildInt(name, missing)->Value(), -most, most);
}

}

StoryPoints::StoryPoints(Story* ownerStory) : ownerStory(ownerStory) {}

Story* StoryPoints::OwnerStory() const
{
    // Looked up on each call, so without an owner the numbers follow the current story when it
    // changes.
    return ownerStory ? ownerStory.Get() : TempGameData::CurrentStory();
}

int StoryPoints::Time() const { return Saved(OwnerStory(), timeKey); }

void StoryPoints::Time(int value)
{
    // Writes are ignored without a warning once completed, so `Story::IsCompleted` has to write
    // before it sets the flag and after it clears it.
    if (!OwnerStory()->IsCompleted())
        SetCritical(timeKey, Clamp(value, 0, OwnerStory()->Settings().MaxTimePoints()));
}

int StoryPoints::Goal() const { return Saved(OwnerStory(), goalKey); }

void StoryPoints::Goal(int value)
{
    if (!OwnerStory()->IsCompleted())
        SetCritical(goalKey, Clamp(value, 0, OwnerStory()->Settings().maxGoalPoints));
}

int StoryPoints::Energy() const
{
    const int saved = Saved(OwnerStory(), energyKey, OwnerStory()->Settings().startEnergyPoints);
    // A saved 8 under a ceiling of 5 reads as 5, while the save keeps its 8.
    return Clamp(saved, MinEnergy(), MaxEnergy());
}

void StoryPoints::Energy(int value)
{
    // The start value must be the same as in the getter: with nothing saved and a start of 6,
    // writing 6 is then no change and raises nothing.
    SetCritical(
        energyKey, Clamp(value, MinEnergy(), MaxEnergy()), OwnerStory()->Settings().startEnergyPoints);
}

int StoryPoints::Prop() const { return Saved(OwnerStory(), propKey); }
void StoryPoints::Prop(int value) { SetCurrency(propKey, value, PropChanged); }
int StoryPoints::Creativity() const { return Saved(OwnerStory(), creativityKey); }
void StoryPoints::Creativity(int value) { SetCurrency(creativityKey, value, CreativityChanged); }
int StoryPoints::DreamCoin() const { return Saved(OwnerStory(), dreamCoinKey); }
void StoryPoints::DreamCoin(int value) { SetCurrency(dreamCoinKey, value, DreamCoinChanged); }

int StoryPoints::GetByType(StoryPointsType type) const
{
    switch (type) {
    case StoryPointsType::Time:
        return Time();
    case StoryPointsType::Goal:
        return Goal();
    case StoryPointsType::Energy:
        return Energy();
    case StoryPointsType::Prop:
        return Prop();
    case StoryPointsType::Creativity:
        return Creativity();
    case StoryPointsType::DreamCoin:
        return DreamCoin();
    }
    return 0;
}

float StoryPoints::TimeProgress() const
{
    return InverseLerp(0, OwnerStory()->Settings().MaxTimePoints(), Time());
}
float StoryPoints::GoalProgress() const
{
    return InverseLerp(0, OwnerStory()->Settings().maxGoalPoints, Goal());
}
int StoryPoints::MinEnergy() const { return StoryGlobalSettings::Instance()->MinEnergyPoints(); }

int StoryPoints::MaxEnergy() const
{
    return StoryGlobalSettings::Instance()->GetMaxEnergyPoints(OwnerStory()->Clock().Progress());
}

int StoryPoints::MaxEnergyPenalty() const
{
    return StoryGlobalSettings::Instance()->GetMaxEnergyPenalty(OwnerStory()->Clock().Progress());
}

void StoryPoints::SetCritical(std::string_view name, int value, int missing)
{
    const auto saved = OwnerStory()->Saver().GetChildInt(name, missing);
    if (saved->Value() == value)
        return;
    // Stored before the event, so that listeners read the new value.
    saved->Value(value);
    CriticalPointsChanged.Raise(this);
}

void StoryPoints::SetCurrency(std::string_view name, int value, const Event<StoryPoints*, int>& changed)
{
    const auto saved = OwnerStory()->Saver().GetChildInt(name);
    const int before = saved->Value();
    saved->Value(std::max(value, 0));
    // Compared after the limit of 0 is applied, so writing -5 over 0 raises nothing.
    if (saved->Value() != before)
        changed.Raise(this, before);
}

}
