/*
 * Works out what a past play changed and tells it in words, from the story, the card and the saved
 * play record. End values are computed from the saved start values on each call, and the texts
 * about changes are built on their differences. What depends on the story's state at that time is
 * asked of a shadow copy set back to the start of the play. Any of the three sources may be null,
 * and the methods then fall back to neutral values or empty results.
 */
#include "game/stories/records/StoryPlayRecord.h"
#include "game/entities/GameEntity.h"
#include "game/flow/TempGameData.h"
#include "game/missions/Wording.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/missions/objectives/GameEntityObjectiveDesignRecord.h"
#include "game/missions/objectives/GameEntityObjectiveTextFormater.h"
#include "game/shop/merchandise/MerchandiseOrGameEntity.h"
#include "game/stories/Story.h"
#include "game/stories/StoryEnding.h"
#include "game/stories/StoryTextFormatter.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignPlayRecord.h"
#include "game/stories/designs/StoryMissionDesignSettings.h"
#include "game/stories/play/StoryMission.h"

namespace game {

StoryPlayObjectiveRecord::StoryPlayObjectiveRecord(GameEntity* achieverEntity, LocalizedText note)
    : note(std::move(note)), achieverEntity(achieverEntity)
{}

// Without a note the bare title is the text. For a prop that is gone the title is empty.
std::string StoryPlayObjectiveRecord::Note() const
{
    const std::string title = achieverEntity ? achieverEntity->Title() : "";
    return note.ToString().empty() ? title : Filled(note, title);
}

StoryPlayRecord::StoryPlayRecord(Story* story, StoryMissionDesign* storyMissionDesign,
    std::shared_ptr<StoryMissionDesignPlayRecord> missionPlayRecord)
    : story(story), storyMissionDesign(storyMissionDesign), missionPlayRecord(std::move(missionPlayRecord))
{}

// Needs the story as well as the play record, unlike the two getters below.
int StoryPlayRecord::StartTimePoints() const
{
    return missionPlayRecord && story ? missionPlayRecord->startTimePoints : 0;
}
int StoryPlayRecord::StartEnergyPoints() const
{
    return missionPlayRecord ? missionPlayRecord->startEnergyPoints : 0;
}
int StoryPlayRecord::StartGoalPoints() const
{
    return missionPlayRecord ? missionPlayRecord->startGoalPoints : 0;
}

// The card's difficulty is the time it takes, and a missing card counts as 1. With a start of 4, a
// difficulty of 2 and a maximum of 5, the sum 6 is cut to 5. Without a story there is no maximum
// to apply, so the sum stays 6.
int StoryPlayRecord::EndTimePoints() const
{
    const int time =
        TruncateToInt(double(StartTimePoints()) + (storyMissionDesign ? storyMissionDesign->difficulty : 1));
    return story ? Clamp(time, 0, story->Settings().MaxTimePoints()) : time;
}

// The upper limit depends on the time at which the play ends, so EndTimePoints goes into it.
// Without a story there is no clock to ask, and the sum is returned without limits.
int StoryPlayRecord::EndEnergyPoints() const
{
    const int energy = TruncateToInt(
        double(StartEnergyPoints()) + (storyMissionDesign ? storyMissionDesign->energyPoints : 0));
    if (!story)
        return energy;
    const StoryGlobalSettings& limits = *StoryGlobalSettings::Instance();
    return Clamp(energy, limits.MinEnergyPoints(),
        limits.GetMaxEnergyPoints(story->Clock().TimePointsToProgress(EndTimePoints())));
}

// The gain depends on the energy before the play, not on what is left after it. Unlike time and
// energy, the result is not clamped here.
int StoryPlayRecord::EndGoalPoints() const
{
    const int base = storyMissionDesign ? storyMissionDesign->baseGoalPoints : 0;
    return TruncateToInt(double(StartGoalPoints()) +
        StoryMissionDesignSettings::Instance().GetGoalPointsModifiedByEnergyPoints(
            base, StartEnergyPoints()));
}

// The start state is written to the shadow, so the real story keeps its present one. Without a
// story of its own the record uses the current one.
Story* StoryPlayRecord::ShadowStoryOnStart() const
{
    Story* shadow = (story ? story.Get() : TempGameData::CurrentStory())->ShadowCopy();
    if (missionPlayRecord)
        missionPlayRecord->SetupStoryAsStartState(shadow);
    return shadow;
}

std::string StoryPlayRecord::StartTimeString() const
{
    return story ? story->Clock().TimePointsToTimeString(StartTimePoints()) : "";
}

std::string StoryPlayRecord::EndTimeString() const
{
    return story ? story->Clock().TimePointsToTimeString(EndTimePoints()) : "";
}

std::string StoryPlayRecord::FormatGoalChangeText(bool tintPoints) const
{
    return StoryTextFormatter::FomratGoalChangeText(EndGoalPoints() - StartGoalPoints(), tintPoints);
}

// The difference is taken after clamping. From 3 energy with a card of -5 and a minimum of 0, the
// text tells of -3.
std::string StoryPlayRecord::FormatEnergyChangeText() const
{
    return StoryTextFormatter::FomratEnergyChangeText(EndEnergyPoints() - StartEnergyPoints(), true);
}

std::string StoryPlayRecord::Tale() const
{
    return storyMissionDesign && missionPlayRecord ? Told(storyMissionDesign->StoryFormat()) : "";
}

// Lines of the card's end actings come first. The story's ending is a fallback for when none of
// them has anything to say.
std::string StoryPlayRecord::PunchLine() const
{
    if (!storyMissionDesign || !missionPlayRecord)
        return {};
    std::vector<std::string> lines;
    // The actings are made for the state before the play, as the present story may have moved on
    // since. Null actings and empty lines are left out, so that no stray spaces get into the
    // joined text.
    for (const auto& acting : storyMissionDesign->CreateEndActingsFor(ShadowStoryOnStart()))
        if (std::string line = acting ? Told(acting->storyFormat) : ""; !line.empty())
            lines.push_back(std::move(line));
    // The conclusion belongs only to the card that brought the ending about. Other records of the
    // same story must not tell it.
    if (const auto ending = lines.empty() && story ? story->EndingAchieved() : nullptr;
        ending && ending->missionDesign == storyMissionDesign)
        lines.push_back(Told(ending->conclusion));
    return Strings::Join(lines, " ");
}

// Reads missionPlayRecord without a check, so callers must make sure that it is there. Titles are
// collected by index, which ties each place in the text to the achiever of the same number.
std::string StoryPlayRecord::Told(const LocalizedText& text) const
{
    std::vector<std::string> titles;
    for (int i = 0; i < std::ssize(missionPlayRecord->achievers.Entities()); ++i) {
        const GameEntityObjectiveDesignRecord role(
            std::make_shared<MerchandiseOrGameEntity>(
                missionPlayRecord->achievers.GetEntityOrMerchandiseAt(i)),
            nullptr);
        titles.push_back(
            GameEntityObjectiveTextFormater::Instance()->FormatMerchandiseTitleForMissionStory(role.Title()));
    }
    return StoryMission::FormatStory(text.ToString(), "", titles, false);
}

std::string StoryPlayRecord::MissionStory() const
{
    std::string text;
    if (storyMissionDesign && missionPlayRecord)
        text = storyMissionDesign->FormatStory(*missionPlayRecord, true, true);
    // Each change gets a line of its own, and an empty one adds no line.
    for (const std::string& change : {FormatGoalChangeText(true), FormatEnergyChangeText()})
        if (!change.empty())
            text += "\n" + change;
    return text;
}

std::vector<std::shared_ptr<StoryPhotoRecord>> StoryPlayRecord::GetPhotoRecordsByCategory(
    PhotoCategory category) const
{
    if (missionPlayRecord && category == PhotoCategory::Free)
        return missionPlayRecord->FreePhotos();
    if (missionPlayRecord && category == PhotoCategory::Treasure)
        return missionPlayRecord->TreasurePhotos();
    return {};
}

bool StoryPlayRecord::ContainsAchieverEntity(GameEntity* gameEntity) const
{
    return missionPlayRecord && missionPlayRecord->ContainsAchieverEntity(gameEntity);
}

// Achievers are matched to roles by position: first the card's static roles, then its dynamic
// ones, and whatever is left belongs to the tail. With two static roles, one dynamic role and five
// achievers, indexes 3 and 4 are of the tail.
std::vector<std::shared_ptr<StoryPlayObjectiveRecord>> StoryPlayRecord::FindKeyObjectiveRecords(
    bool ignoreDefaultKeyObjectiveWithoutNote, bool onlyPlaceables, bool ignoreTailMission) const
{
    if (!storyMissionDesign || !missionPlayRecord)
        return {};
    GameEntityObjectiveDesigns designs = storyMissionDesign->StaticKeyObjectiveDesigns();
    // Dynamic roles are asked for the state at the start. Another state could give another number
    // of them and so shift where the tail begins.
    for (auto& design : storyMissionDesign->GetDynamicKeyObjectiveDesigns(ShadowStoryOnStart()))
        designs.push_back(design);

    std::vector<std::shared_ptr<StoryPlayObjectiveRecord>> found;
    const std::vector<Ref<GameEntity>> achievers = missionPlayRecord->achievers.Entities();
    for (size_t i = 0; i < achievers.size(); ++i) {
        const bool isOfTail = i >= designs.size();
        // Skipped achievers still use up their index, which keeps the later ones paired with their
        // own roles.
        if (!achievers[i] || (onlyPlaceables && !achievers[i]->IsPlaceable()))
            continue;
        const LocalizedText note = !isOfTail && designs[i] ? designs[i]->Hint() : LocalizedText();
        // Tail achievers have no note, so their records show just the title. For the others, a
        // missing design counts as a role without a note.
        if (isOfTail ? !ignoreTailMission : note.IsValid() || !ignoreDefaultKeyObjectiveWithoutNote)
            found.push_back(std::make_shared<StoryPlayObjectiveRecord>(achievers[i], note));
    }
    return found;
}

// Null without a card or a play record; otherwise the card's tail decides what comes of this play.
Mission* StoryPlayRecord::CreateTailMission() const
{
    if (!storyMissionDesign || !missionPlayRecord)
        return nullptr;
    return storyMissionDesign->tail.CreateMission(storyMissionDesign, missionPlayRecord.get());
}

std::string StoryPlayRecord::FormatTailStory() const
{
    if (!storyMissionDesign || !missionPlayRecord)
        return {};
    return storyMissionDesign->tail.FormatStory(storyMissionDesign, missionPlayRecord.get(), true);
}

std::string StoryPlayRecord::ToString() const
{
    return Strings::Format("Mission: {0}, Record: {1}", storyMissionDesign, missionPlayRecord);
}

}
