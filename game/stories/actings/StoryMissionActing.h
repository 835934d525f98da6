#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/stories/actings/StoryMissionAction.h"

namespace game {

class StoryMissionActingDesign;

/// One step of the story around a mission: a text, and what happens to props while it is shown.
class StoryMissionActing
{
public:
    LocalizedText storyFormat; ///< Its places are the mission's key objectives.
    std::vector<std::shared_ptr<StoryMissionAction>> keyObjectiveActions;
    bool IgnoreStoryText = false;

    /// The branch of a card that it belongs to, or none.
    const StoryMissionActingDesign* Design() const { return design; }
    void Design(const StoryMissionActingDesign* value) { design = value; }

    std::string FormatStory(StoryMission* storyMission) const;
    /// What its actions say of themselves, each put into the format if there is one.
    std::string GetAllActionsText(const GameEntityObjectiveDesignRecords& objectiveDesignRecords,
        const std::string& actionTextFormat, std::string_view separator, bool formatTextParams) const;
    std::string ToString() const { return ToText(keyObjectiveActions); }

    DESCRIBE(StoryMissionActing, void, (storyFormat, keyObjectiveActions))

private:
    const StoryMissionActingDesign* design = nullptr; ///< It owns this acting, and lives as long as its card.
};

}
