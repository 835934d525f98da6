/*
 * Gives a story mission its point numbers, its key objectives by index, its boss and acting
 * helpers, and its story as text. The numbers are kept in separate IntBehaviour objects, and the
 * two helpers are added to the mission's object when first asked for. Completing normally goes to
 * the base class, but a repeated call during an unfinished boss play ends that play instead. The
 * story passes through three FormatStory overloads: the first gathers the formats, the second
 * turns objectives into titles, the third fills them in.
 */
#include "game/stories/play/StoryMission.h"
#include "framework/motion/sounds/AudioClipSetting.h"
#include "framework/values/StoredNumbers.h"
#include "game/missions/objectives/GameEntityObjectiveTextFormater.h"
#include "game/stories/actings/StoryMissionActing.h"
#include "game/stories/actings/StoryMissionActingsController.h"
#include "game/stories/play/BossPlay.h"
#include "game/stories/play/BossPlayer.h"

namespace game {

namespace {

// A FormatError ends here as a warning, so one bad format doesn't keep the caller from adding the
// next part. Other exceptions pass through.
void AppendFormatted(std::string& text, const std::string& format, std::span<const FormatArgument> arguments)
{
    try {
        Strings::FormatTo(text, format, arguments);
    } catch (const FormatError& error) {
        Log::Warning({}, "Text format error: {0}\nError: {1}", format, error.what());
    }
}

}

int StoryMission::Difficulty() const { return IntBehaviour::Get(difficulty, 0); }
void StoryMission::Difficulty(int value) { IntBehaviour::Set(difficulty.Get(), value); }
int StoryMission::BaseGoalPoints() const { return IntBehaviour::Get(baseGoalPoints, 0); }
void StoryMission::BaseGoalPoints(int value) { IntBehaviour::Set(baseGoalPoints.Get(), value); }
int StoryMission::GoalPoints() const { return IntBehaviour::Get(goalPoints, 0); }
void StoryMission::GoalPoints(int value) { IntBehaviour::Set(goalPoints.Get(), value); }
int StoryMission::EnergyPoints() const { return IntBehaviour::Get(energyPoints, 0); }
void StoryMission::EnergyPoints(int value) { IntBehaviour::Set(energyPoints.Get(), value); }
int StoryMission::PropPoints() const { return IntBehaviour::Get(propPoints, 0); }
void StoryMission::PropPoints(int value) { IntBehaviour::Set(propPoints.Get(), value); }

std::shared_ptr<GameEntityObjective> StoryMission::KeyObjectiveAt(int index) const
{
    // With three key objectives, 0 to 2 give one, while -1 and 3 give null. The signed std::ssize
    // keeps the comparison with int sound for negative numbers.
    return index >= 0 && index < std::ssize(KeyObjectives()) ? KeyObjectives()[index] : nullptr;
}

GameEntity* StoryMission::KeyAchieverAt(int index) const
{
    const auto objective = KeyObjectiveAt(index);
    // Null for a wrong index and also for an empty place in the list.
    return objective ? objective->AchieverEntity() : nullptr;
}

// Not const, as the first call may add the component. Inside the class this method's name hides
// the type, hence game:: below.
BossPlayer* StoryMission::BossPlayer()
{
    if (!bossPlayer)
        bossPlayer = object->GetOrAdd<game::BossPlayer>();
    return bossPlayer;
}

StoryMissionActingsController* StoryMission::ActingsController()
{
    if (!actingsController)
        actingsController = object->GetOrAdd<StoryMissionActingsController>();
    return actingsController;
}

// Merely asking adds a BossPlayer if the object has none.
bool StoryMission::IsPlayingBoss() { return BossPlayer()->IsPlayingBoss(); }

void StoryMission::Complete()
{
    // The first call finds HasCompleted false and goes to the base. A second one during an
    // unfinished boss play falls through to giving up; a third finds HasGivenUp true and goes to
    // the base again. The order also avoids adding a BossPlayer before the mission has completed.
    if (!HasCompleted() || HasGivenUp() || !IsPlayingBoss() || BossPlayer()->HasFinished())
        return MissionComposite::Complete();
    // Set before the stop, so whatever reacts to the stop already sees that he gave up.
    HasGivenUp(true);
    BossPlayer()->Stop();
    Log::Info(this, "Complete while playing boss. Stop playing boss and mark HasGivenUp");
}

std::string StoryMission::FormatStory(bool includeEnding) const
{
    std::vector<std::string> endings;
    // An empty place still takes a line: "A", none, "B" joins to "A", a blank line and "B".
    for (const auto& acting : endActings)
        endings.push_back(acting ? acting->storyFormat.ToString() : "");
    return FormatStory(storyFormat.ToString(), Strings::Join(endings, "\n"), KeyObjectives(), includeEnding);
}

std::string StoryMission::FormatStory(const std::string& storyFormat, const std::string& storyEndingFormat,
    const GameEntityObjectives& keyObjectives, bool includeEnding)
{
    std::vector<std::string> titles;
    // One title for each objective, in the same order, so place {0} in a format is key objective
    // 0. Null objectives are passed on too, which keeps the later numbers from shifting.
    for (const auto& objective : keyObjectives)
        titles.push_back(
            GameEntityObjectiveTextFormater::Instance()->ToStringForMissionStory(objective.get()));
    return FormatStory(storyFormat, storyEndingFormat, titles, includeEnding);
}

std::string StoryMission::FormatStory(const std::string& storyFormat, const std::string& storyEndingFormat,
    const std::vector<std::string>& stringParams, bool includeEnding)
{
    const std::vector<FormatArgument> arguments(stringParams.begin(), stringParams.end());
    std::string text;
    AppendFormatted(text, storyFormat, arguments);
    if (!includeEnding || storyEndingFormat.empty())
        return text;
    // The line break is added only after some story text. If the story comes out empty, the ending
    // starts on the first line.
    if (!text.empty())
        text += "\n";
    AppendFormatted(text, storyEndingFormat, arguments);
    return text;
}

}
