/*
 * Gives scenes a handle on a story, by default the current one. The setters come in versions for
 * whole numbers, fractions and bound objects, which all end in the whole number version, and that
 * one writes to the story's points. Relative changes read the present value first and then go the
 * same way, so there is one place for each kind of points where it is written.
 */
#pragma once
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"

namespace engine {
// Named only, as pointers are all that is needed here; the source file includes the full types.
class InputField;
class Texture;
}
namespace framework {
class NumberBehaviour;
}

namespace game {

/// An agent that stands for the current story until it is given another.
template<class Base = AgentBehaviour<Story>>
class AgentOfStory : public Base
{
protected:
    // Asked for at the call rather than stored here, so it is whichever story is current then. The
    // base is a parameter so that the list spawners and info syncs can have the same default.
    Ref<Story> DefaultActor() const override { return TempGameData::CurrentStory(); }

    DESCRIBE(AgentOfStory, Base, ())
};

/// Lets scenes change a story.
class StoryAgent : public AgentOfStory<GameLevelInfoBaseAgent<Story>>
{
public:
    // Broken numbers lose what lies behind the point, and a number that is missing changes nothing.
    void SetEnergyPoints(int energyPoints) { Points().Energy(energyPoints); }
    // The truncated value is an int, so this picks the int overload and doesn't call itself.
    void SetEnergyPoints(float energyPoints) { SetEnergyPoints(TruncateToInt(energyPoints)); }
    // Adds to what the story holds now; a negative amount takes away. With 5 points and an amount
    // of -2, the setter gets 3.
    void ChangeEnergyPointsBy(int amount) { SetEnergyPoints(Points().Energy() + amount); }
    void ChangeEnergyPointsBy(NumberBehaviour* amount);
    void SetGoalPoints(int goalPoints) { Points().Goal(goalPoints); }
    void SetGoalPoints(float goalPoints) { SetGoalPoints(TruncateToInt(goalPoints)); }
    void ChangeGoalPointsBy(int amount) { SetGoalPoints(Points().Goal() + amount); }
    void ChangeGoalPointsBy(NumberBehaviour* amount);
    void SetTimePoints(int timePoints) { Points().Time(timePoints); }
    void SetTimePoints(float timePoints) { SetTimePoints(TruncateToInt(timePoints)); }
    void ChangeTimePointsBy(int amount) { SetTimePoints(Points().Time() + amount); }
    void ChangeTimePointsBy(NumberBehaviour* amount);

    void MarkHasPlayedDeco() { Actor()->MarkHasPlayedDeco(); }
    // The story keeps the opposite flag, hence false.
    void MarkEndingTold() { Actor()->EndingIsUntold(false); }
    void SetScreenshot(Texture* screenshot);
    void DeleteScreenshot() { Actor()->Screenshot(nullptr); }
    void SetLooksUnlocked(bool looksUnlocked) { Actor()->LooksUnlocked(looksUnlocked); }
    void SetLooksCompleted(bool looksCompleted) { Actor()->LooksCompleted(looksCompleted); }
    void SetCharacterName(const std::string& characterName) { Actor()->Character().Name(characterName); }
    void SetCharacterName(InputField* inputField);

private:
    // Goes through Actor(), so a newly given story is the one that changes from then on.
    StoryPoints& Points() const { return Actor()->Points(); }

    // The casts pick one overload each, as the bare name would be ambiguous.
    DESCRIBE(StoryAgent, AgentOfStory, (),
        ((void(int))SetEnergyPoints, (void(float))SetEnergyPoints, (void(int))ChangeEnergyPointsBy,
            (void(NumberBehaviour*))ChangeEnergyPointsBy, (void(int))SetGoalPoints,
            (void(float))SetGoalPoints, (void(int))ChangeGoalPointsBy,
            (void(NumberBehaviour*))ChangeGoalPointsBy, (void(int))SetTimePoints, (void(float))SetTimePoints,
            (void(int))ChangeTimePointsBy, (void(NumberBehaviour*))ChangeTimePointsBy, MarkHasPlayedDeco,
            MarkEndingTold, SetScreenshot, DeleteScreenshot, SetLooksUnlocked, SetLooksCompleted,
            (void(const std::string&))SetCharacterName, (void(InputField*))SetCharacterName))
};

}
