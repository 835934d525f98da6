/*
 * Turns one acting into text: its story with the mission's key objectives put in, and the
 * descriptions of its actions joined together.
 */
#include "game/stories/actings/StoryMissionActing.h"
#include "game/stories/play/StoryMission.h"

namespace game {

std::string StoryMissionActing::FormatStory(StoryMission* storyMission) const
{
    if (IgnoreStoryText)
        return {};
    return StoryMission::FormatStory(storyFormat.ToString(), {},
        storyMission ? storyMission->KeyObjectives() : GameEntityObjectives(), false);
}

std::string StoryMissionActing::GetAllActionsText(
    const GameEntityObjectiveDesignRecords& objectiveDesignRecords, const std::string& actionTextFormat,
    std::string_view separator, bool formatTextParams) const
{
    std::vector<std::string> texts;
    for (const auto& action : keyObjectiveActions) {
        const std::string text =
            action ? action->GetDescriptionFor(objectiveDesignRecords, formatTextParams) : "";
        // Null actions and empty descriptions drop out before the join, so "A", null, "B" with the
        // separator ", " gives "A, B".
        if (!text.empty())
            texts.push_back(actionTextFormat.empty() ? text : Strings::Format(actionTextFormat, text));
    }
    return Strings::Join(texts, separator);
}

}
