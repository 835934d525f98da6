// How a card tells what is to happen, and what did.
#include "game/flow/TempGameData.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/missions/objectives/GameEntityObjectiveTextFormater.h"
#include "game/shop/merchandise/MerchandiseOrGameEntity.h"
#include "game/stories/Story.h"
#include "game/stories/StoryTextFormatter.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignPlayRecord.h"
#include "game/stories/play/StoryMission.h"
#include "game/stories/records/StoryPlayRecord.h"
#include "game/stories/records/StoryPlayRecordStorage.h"

namespace game {

namespace {

using ObjectiveDesign = std::shared_ptr<GameEntityObjectiveDesign>;

// Stands in for a missing title, so that the titles after it keep their places.
constexpr const char* unknownTitle = "___";

void AddLine(std::string& text, const std::string& line)
{
    // Puts breaks only between lines that have text: "a", "" and "b" give "a\nb", with no blank
    // line.
    if (!line.empty())
        text += (text.empty() ? "" : "\n") + line;
}

/// The lines have their titles by now, and a brace in one of those is no place to fill.
std::string EscapeBraces(const std::string& text)
{
    // The two passes touch different characters, so neither doubles the other's work: "{1}"
    // becomes "{{1}}".
    return Strings::Replace(Strings::Replace(text, "{", "{{"), "}", "}}");
}

std::string ActingsText(const StoryMissionDesign::ActingDesigns& designs, Story* story,
    const StoryMissionDesign::Records& records)
{
    std::string text;
    // The story passed in decides which actings are unlocked, so the same card can read
    // differently for a shadow copy than for the current story.
    for (const StoryMissionActingDesign& design : designs)
        if (design.acting && design.storyNumberLocker.GetIsUnlockedInStory(story))
            AddLine(text,
                design.Acting()->GetAllActionsText(records,
                    StoryTextFormatter::GetActingBranchTextFormat(&design.storyNumberLocker), "\n", true));
    return text;
}

std::string TitleOf(const ObjectiveDesign& design, const StoryMissionDesign::Records& records)
{
    if (!design)
        return unknownTitle;
    // Matches by identity, not by content: the record must point to this very design. With no
    // records, the design's own wording is used.
    for (const auto& record : records)
        if (record && record->ObjectiveDesign() == design)
            return record->TitleAutoAppendCharacterName();
    return design->ToStringForStory();
}

}

std::string StoryMissionDesign::FormatStory(
    const StoryMissionDesignPlayRecord& record, bool includeEnding, bool formatMerchTitles)
{
    Records records;
    // One record for each achiever, in order, so that position i here is key objective i of the
    // card, whether static or dynamic.
    for (int i = 0; i < std::ssize(record.achievers.Entities()); ++i)
        records.push_back(std::make_shared<GameEntityObjectiveDesignRecord>(
            std::make_shared<MerchandiseOrGameEntity>(record.achievers.GetEntityOrMerchandiseAt(i)),
            GetStaticAndDynamicKeyObjectiveDesignAt(i, &record)));

    Story* story = TempGameData::CurrentStory();
    record.SetupStoryAsStartState(story->ShadowCopy());
    const std::string text =
        FormatStoryWithoutTail(records, includeEnding, story->ShadowCopy(), formatMerchTitles);

    const StoryPlayRecordStorage::List plays = story->PlayRecordStorage().Records();
    // Looks backwards for the latest play of this card and prepends the tail of the play before
    // it. The loop ends at index 1 because play 0 has none before it: three plays are checked as
    // 2, then 1, and an empty list isn't entered.
    for (size_t i = plays.size(); i-- > 1;)
        if (plays[i]->MissionDesign() == this)
            return plays[i - 1]->FormatTailStory() + text;
    return text;
}

// Takes the last recorded play as the one before this card, so it suits a card whose own play
// isn't recorded yet. Afterwards the tail in front would be that of the last play itself.
std::string StoryMissionDesign::FormatStory(
    const Records& objectiveDesignRecords, bool includeEnding, Story* story, bool formatMerchTitles)
{
    const std::string text =
        FormatStoryWithoutTail(objectiveDesignRecords, includeEnding, story, formatMerchTitles);
    const auto lastPlay = TempGameData::CurrentStory()->PlayRecordStorage().LastRecord();
    return lastPlay ? lastPlay->FormatTailStory() + text : text;
}

std::string StoryMissionDesign::FormatStoryWithoutTail(
    const Records& objectiveDesignRecords, bool includeEnding, Story* story, bool formatMerchTitles)
{
    std::vector<std::string> titles;
    for (const auto& record : objectiveDesignRecords) {
        const std::string title = record ? record->Title() : unknownTitle;
        titles.push_back(formatMerchTitles
                ? GameEntityObjectiveTextFormater::Instance()->FormatMerchandiseTitleForMissionStory(title)
                : title);
    }
    std::string body = ActingsText(startActingDesigns, story, objectiveDesignRecords);
    AddLine(body, MissionsText(objectiveDesignRecords));
    const std::string ending =
        includeEnding ? ActingsText(endActingDesigns, story, objectiveDesignRecords) : "";
    // Both parts already have their titles filled in, hence the escaping. The ending stays empty
    // unless it was asked for.
    return StoryMission::FormatStory(EscapeBraces(body), EscapeBraces(ending), titles, includeEnding);
}

std::string StoryMissionDesign::MissionsText(const Records& objectiveDesignRecords)
{
    std::string text;
    // The index counts hidden and empty groups too, because FollowSource needs the group's real
    // position in the card.
    for (int i = 0; i < std::ssize(designsGroups); ++i) {
        const DesignsGroup& group = designsGroups[i];
        if (!group.visibleInStory || !group.Design())
            continue;
        std::vector<std::string> titles;
        for (const ObjectiveDesign& design : group.overrideObjectiveDesigns)
            titles.push_back(TitleOf(FollowSource(design, i), objectiveDesignRecords));
        AddLine(text,
            StoryTextFormatter::ChildMissionStoryAppendEnding(
                group.Design()->ToStringForStory(titles, true)));
    }
    return text;
}

// Resolves an objective that merely refers to one of another mission in this card; others come
// back unchanged. The result can be null, so MissionsText shows "___" for it and
// DesignGroupToStoryText returns to the unresolved design.
ObjectiveDesign StoryMissionDesign::FollowSource(const ObjectiveDesign& objectiveDesign, int groupIndex)
{
    return objectiveDesign && objectiveDesign->IsSourceMissionDesign()
        ? objectiveDesign->FindSourceMissionObjectiveDesignIn(this, groupIndex)
        : objectiveDesign;
}

std::vector<std::string> StoryMissionDesign::GetRelatedDesignsGroupTextsForObjectiveDesign(
    const ObjectiveDesign& objectiveDesign, bool formatObjectiveTitles)
{
    std::vector<std::string> texts;
    // Without this, a null objective would match an empty entry in a group.
    if (!objectiveDesign)
        return texts;
    // A key objective collects the text of each group that names it, directly or through a source.
    // Another objective is matched only directly and stops at the first hit: if groups 0 and 2
    // name it, only group 0 is told.
    const bool isKey = std::ranges::count(StaticKeyObjectiveDesigns(), objectiveDesign) > 0;
    for (int i = 0; i < std::ssize(designsGroups) && (isKey || texts.empty()); ++i) {
        const auto namesIt = [&](const ObjectiveDesign& design) {
            return design == objectiveDesign || (isKey && FollowSource(design, i) == objectiveDesign);
        };
        if (std::ranges::any_of(designsGroups[i].overrideObjectiveDesigns, namesIt))
            texts.push_back(DesignGroupToStoryText(i, formatObjectiveTitles));
    }
    return texts;
}

// The index must be within the groups; it isn't checked here. Titles come from the child's own
// objectives, not from the group's overrides, and no records are used, so this tells the plan and
// not what was played.
std::string StoryMissionDesign::DesignGroupToStoryText(int groupIndex, bool formatObjectiveTitles)
{
    const MissionDesign* child = designsGroups[groupIndex].Design();
    if (!child)
        return {};
    std::vector<std::string> titles;
    for (const ObjectiveDesign& design : child->ObjectiveDesigns()) {
        const ObjectiveDesign source = FollowSource(design, groupIndex);
        titles.push_back(TitleOf(source ? source : design, {}));
    }
    return child->ToStringForStory(titles, formatObjectiveTitles);
}

std::string StoryMissionDesign::ExportDesignGroupsToText(const std::string& seperator)
{
    std::vector<std::string> texts;
    // Hidden groups are exported too. A group without a child still takes up an entry, with just
    // its name or nothing, so the entries stay in step with the groups.
    for (int i = 0; i < std::ssize(designsGroups); ++i) {
        const std::string& name = designsGroups[i].name;
        texts.push_back((name.empty() ? "" : "（" + name + "）") + DesignGroupToStoryText(i, false));
    }
    return Strings::Join(texts, seperator);
}

}
