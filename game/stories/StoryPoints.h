#pragma once
#include "game/Game.h"

namespace game {

class Story;

enum class StoryPointsType
{
    Time = 0,
    Goal = 1,
    Energy = 2,
    Prop = 3,
    Creativity = 4,
    DreamCoin = 5
};
DESCRIBE_ENUM(StoryPointsType, Time, Goal, Energy, Prop, Creativity, DreamCoin)

/// The six saved numbers of a story, each within its limits.
class StoryPoints
{
public:
    static constexpr std::string_view creativityKey = "creativity";

    /// Time, goal or energy.
    Event<StoryPoints*> CriticalPointsChanged;
    /// With the value before.
    Event<StoryPoints*, int> PropChanged, CreativityChanged, DreamCoinChanged;

    explicit StoryPoints(Story* ownerStory);
    /// The current story where it has none.
    Story* OwnerStory() const;

    /// Like the goal, it stands still once the story is completed.
    int Time() const;
    void Time(int value);
    int Goal() const;
    void Goal(int value);
    /// Read and written below a ceiling that falls with the clock.
    int Energy() const;
    void Energy(int value);
    int Prop() const;
    void Prop(int value);
    int Creativity() const;
    void Creativity(int value);
    int DreamCoin() const;
    void DreamCoin(int value);
    int GetByType(StoryPointsType type) const;

    float TimeProgress() const;
    float GoalProgress() const;
    int MinEnergy() const;
    int MaxEnergy() const;
    int MaxEnergyPenalty() const;

private:
    void SetCritical(std::string_view name, int value, int missing = 0);
    void SetCurrency(std::string_view name, int value, const Event<StoryPoints*, int>& changed);

    Ref<Story> ownerStory;
};

}
