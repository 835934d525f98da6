/*
 * Decides which cards a story offers next. GetCurrentStoryMissionDesigns asks for due endings or
 * events first; when there are none, a chooser mixes normal cards by the story's energy, and test
 * and special cards are added. The search by name, the test index and the record logs work on one
 * cached list of all cards, in the order normal, events, endings. The choice depends on the
 * current story in TempGameData, which has to be set before.
 */
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "engine/system/App.h"
#include "engine/system/Preferences.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"
#include "game/stories/StoryEnding.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignPlayRecord.h"
#include "game/stories/designs/StoryMissionDesignsChooser.h"

namespace game {

namespace {

template<class T>
void AppendMissing(std::vector<T>& list, const std::vector<T>& others)
{
    // Each item is checked against the growing list, so doubles within the others are added once.
    for (const T& other : others)
        if (other && std::find(list.begin(), list.end(), other) == list.end())
            list.push_back(other);
}

// What follows the storage's name in the preferences.
constexpr const char* testDesignKey = "_editor_test_design_index";
constexpr const char* autoPlayKey = "_editor_test_design_auto_play";

}

StoryMissionDesignStorage* StoryMissionDesignStorage::OfCurrentStory()
{
    return TempGameData::CurrentStory()->MissionDesignStorage();
}

const StoryMissionDesignStorage::Designs& StoryMissionDesignStorage::AllStoryMissionDesigns()
{
    // Built at the first call and kept until MergeWith drops it; changes made to the three lists
    // in another way don't show here.
    if (!allmissionDesigns) {
        Designs& all = allmissionDesigns.emplace(missionDesigns);
        for (const auto& event : events)
            all.push_back(event ? event->missionDesign : Ref<StoryMissionDesign>());
        for (const auto& ending : endings)
            all.push_back(ending ? ending->missionDesign : Ref<StoryMissionDesign>());
        std::erase_if(all, [](const StoryMissionDesign* design) { return !design; });
    }
    return *allmissionDesigns;
}

bool StoryMissionDesignStorage::HasEndingMissionDesign() const
{
    // Before an ending is due, any entry counts, locked or not; from then on at least one must be
    // unlocked.
    if (!TempGameData::CurrentStory()->NeedToPlayEnding())
        return !endings.empty();
    return std::ranges::any_of(
        endings, [](const auto& ending) { return ending && ending->IsUnlockedForCurrentStory(); });
}

StoryMissionDesign* StoryMissionDesignStorage::FindStoryMissionDesignByDesignName(std::string_view designName)
{
    // Where cards share a name, the first in list order wins, so a bookmark can only reach that
    // one.
    for (StoryMissionDesign* design : AllStoryMissionDesigns())
        if (design && design->Name() == designName)
            return design;
    return nullptr;
}

StoryMissionDesignStorage::Designs StoryMissionDesignStorage::GetCurrentStoryMissionDesigns()
{
    Story* story = TempGameData::CurrentStory();
    Designs designs;
    // A due ending shuts out events, even if no ending is unlocked; the normal choice below then
    // follows. Once an ending has been played and none is due, neither is asked for.
    if (story->NeedToPlayEnding())
        designs = DueEndings();
    else if (!story->HasPlayedEnding())
        designs = DueEvents();

    if (designs.empty()) {
        if (logInfo)
            Log::Info(this, "Choose from {0} normal mission designs.", missionDesigns.size());
        designs = ChooseStoryMissionDesigns(missionDesigns, MaxDesignsCount);
        if (StoryMissionDesign* tested = EditorTestDesign()) {
            // Taken out first so that it isn't listed twice. It goes in front even if the chooser
            // passed it over, so there can be one card more than MaxDesignsCount.
            std::erase(designs, tested);
            designs.insert(designs.begin(), tested);
        }
        if (story->IsCompleted() && StoryGlobalSettings::Instance()->FreeModeCanPlaySpecialCards())
            AddSpecialCards(designs);
    }
    if (logInfo)
        Log::Info(this, "Current story mission designs ({0}): {1}", designs.size(), designs);
    return designs;
}

StoryMissionDesign* StoryMissionDesignStorage::EditorTestDesign()
{
    // Outside the editor, or with nothing stored, the index is -1 and no card is tested.
    const int index = App::IsEditor() ? Preferences::GetInt(Name() + testDesignKey, -1) : -1;
    const Designs& all = AllStoryMissionDesigns();
    return index >= 0 && index < std::ssize(all) ? all[index].Get() : nullptr;
}

void StoryMissionDesignStorage::EditorTestDesign(StoryMissionDesign* value)
{
    if (!App::IsEditor())
        return;
    const Designs& all = AllStoryMissionDesigns();
    // The place counts across all lists: after 10 normal cards, the first event is 10. Cards added
    // before it shift what a stored number means. Null isn't found, so passing it clears the test.
    const auto found = std::ranges::find(all, value, &Ref<StoryMissionDesign>::Get);
    if (found == all.end())
        Preferences::Delete(Name() + testDesignKey);
    else
        Preferences::SetInt(Name() + testDesignKey, static_cast<int>(found - all.begin()));
}

bool StoryMissionDesignStorage::EditorTestDesignAutoPlay() const
{
    return Preferences::GetInt(Name() + autoPlayKey) > 0;
}

void StoryMissionDesignStorage::EditorTestDesignAutoPlay(bool value)
{
    if (value)
        Preferences::SetInt(Name() + autoPlayKey, 1);
    else
        Preferences::Delete(Name() + autoPlayKey);
}

StoryMissionDesignStorage::Designs StoryMissionDesignStorage::DueEndings() const
{
    Designs designs;
    // Unlike for events, it isn't asked here whether the card is playable.
    for (const auto& ending : endings)
        if (ending && ending->missionDesign && ending->IsUnlockedForCurrentStory())
            designs.push_back(ending->missionDesign);
    if (logInfo && designs.empty())
        Log::Info(this, "No unlocked ending mission design.");
    else if (logInfo)
        Log::Info(this, "Time for ending. Unlocked ending mission designs: {0}", designs);
    return designs;
}

StoryMissionDesignStorage::Designs StoryMissionDesignStorage::DueEvents() const
{
    Designs designs;
    for (const auto& event : events)
        if (event && event->IsUnlockedForCurrentStory() && event->MissionIsUnlockedAndPlayable())
            designs.push_back(event->missionDesign);
    if (logInfo && !designs.empty())
        Log::Info(this, "Time for event. Unlocked event mission designs: {0}", designs);
    return designs;
}

// His energy leads with so many chores, or his tiredness with so many others; then the two take turns.
StoryMissionDesignStorage::Designs StoryMissionDesignStorage::ChooseStoryMissionDesigns(
    const Designs& choiceDesigns, int maxCount) const
{
    Story* story = TempGameData::CurrentStory();
    StoryMissionDesignsChooser chooser;
    chooser.excludeMissionsWithMorePlayTimes = !story->IsCompleted();
    chooser.logInfo = logInfo;
    for (StoryMissionDesign* design : choiceDesigns)
        chooser.AddDesign(design);
    chooser.Prepare();

    // With energy 2 and enough cards of both kinds the order is goal, goal, not, goal, not; with
    // -1 it is not, goal, not. At 0 goal cards begin if their share is at least 0.5.
    int lead = story->Points().Energy();
    if (logInfo)
        Log::Info(this, "Choose from {0} available designs. Bonus designs count: goal = {1}, notGoal = {2}",
            chooser.AvailableDesignsCount(), std::max(lead, 0), std::max(-lead, 0));
    bool isGoalTurn = chooser.GoalDeisignsPercentage() >= 0.5f;
    Designs chosen;
    while (chooser.AvailableDesignsCount() > 0 && std::ssize(chosen) < maxCount) {
        const bool takesGoal = lead == 0 ? isGoalTurn : lead > 0;
        // One step towards 0, also when the pop below finds nothing, so a kind that has run out
        // can't keep the lead.
        lead -= (lead > 0) - (lead < 0);
        StoryMissionDesign* design = takesGoal ? chooser.PopGoalDesign() : chooser.PopNotGoalDesign();
        // After a card, the other kind is next. After a miss the turn just flips, so that the
        // remaining kind can fill the list.
        isGoalTurn = design ? !takesGoal : !isGoalTurn;
        if (!design)
            continue;
        chosen.push_back(design);
        if (logInfo)
            Log::Info(this, "Choose design: {0}, eventType = {1}", design, design->EventType());
    }
    return chosen;
}

void StoryMissionDesignStorage::AddSpecialCards(Designs& designs) const
{
    Designs special;
    // IsUnlockedForCurrentStory isn't asked here, so an event can come back when it isn't due.
    // MaxDesignsCount doesn't limit these cards.
    for (const auto& event : events)
        if (event && event->MissionIsUnlockedAndPlayable())
            special.push_back(event->missionDesign);
    const auto ending = TempGameData::CurrentStory()->EndingAchieved();
    if (ending && ending->missionDesign && ending->missionDesign->Playable())
        special.push_back(ending->missionDesign);
    AppendMissing(designs, special);
}

void StoryMissionDesignStorage::MergeWith(const StoryMissionDesignStorage* other)
{
    if (!other)
        return;
    AppendMissing(missionDesigns, other->missionDesigns);
    AppendMissing(events, other->events);
    AppendMissing(endings, other->endings);
    // The cached list was built before the merge; if it stayed, the search by name would miss the
    // new cards.
    allmissionDesigns.reset();
}

void StoryMissionDesignStorage::LogCurrentDesigns()
{
    // Makes a choice of its own instead of reading one kept from before.
    for (const StoryMissionDesign* design : GetCurrentStoryMissionDesigns())
        Log::Info(design, design->ToString());
}

void StoryMissionDesignStorage::LogMissionDesignPlayRecords()
{
    for (const StoryMissionDesign* design : AllStoryMissionDesigns())
        if (const auto history = design->PlayHistoryOfCurrentStory(); history->Count() > 0)
            Log::Info(design, "{0} has {1} records: {2}", design->Name(), history->Count(), history->records);
}

void StoryMissionDesignStorage::RemoveMissionDesignLastPlayRecord()
{
    // Each card with records loses its newest, not just the card played last. A bookmark to that
    // place finds nothing until the card is won again.
    for (const StoryMissionDesign* design : AllStoryMissionDesigns())
        if (const auto history = design->PlayHistoryOfCurrentStory(); history->Count() > 0) {
            history->records.pop_back();
            Log::Info(design, "{0} removed last record.", design->Name());
        }
}

}
