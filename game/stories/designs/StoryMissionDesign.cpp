/*
 * Turns a card's design into a playable mission and answers what the card asks for, gives and
 * shows in a given story. SetupMissionByDesignChoice fills the mission with points, the actings
 * unlocked for the current story and the tail of the last play. Locks and play history are read
 * per story: a design stays locked until each design it depends on is unlocked and has been played
 * there. Questions about a past record run the same code on a shadow story instead of the live
 * one.
 */
#include "game/stories/designs/StoryMissionDesign.h"
#include "engine/rendering/Texture.h"
#include "framework/motion/sounds/AudioClipSetting.h"
#include "game/flow/TempGameData.h"
#include "game/hashtags/NoteHashtag.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"
#include "game/stories/StoryEnding.h"
#include "game/stories/StoryTextFormatter.h"
#include "game/stories/designs/StoryMissionDesignPlayRecord.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "game/stories/play/BossPlay.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"
#include "game/stories/records/StoryPlayRecord.h"
#include "game/stories/records/StoryPlayRecordStorage.h"

namespace game {

namespace {

StoryMissionDesign::Actings UnlockedActings(const StoryMissionDesign::ActingDesigns& designs, Story* story)
{
    StoryMissionDesign::Actings actings;
    // Acting() is used for the result instead of the field, because it also gives the acting its
    // design.
    for (const StoryMissionActingDesign& design : designs)
        if (design.acting && design.storyNumberLocker.GetIsUnlockedInStory(story))
            actings.push_back(design.Acting());
    return actings;
}

// The locker isn't asked here: GetDynamicKeyObjectiveDesigns checks it before calling, while the
// lists of hashtags and merchandise deliberately cover locked actings too.
template<class Visit>
void EachAction(const StoryMissionActingDesign& design, const Visit& visit)
{
    if (design.acting)
        for (const auto& action : design.acting->keyObjectiveActions)
            if (action)
                visit(*action);
}

template<class T>
void AddOnce(std::vector<Ref<T>>& list, T* thing)
{
    // Null is ignored and the first occurrence keeps its place, so the order of the list is
    // stable.
    if (thing && std::ranges::count(list, thing, &Ref<T>::Get) == 0)
        list.push_back(thing);
}

void AttachTail(StoryMission& mission, Story& story)
{
    const auto lastPlay = story.PlayRecordStorage().LastRecord();
    Mission* tail = lastPlay ? lastPlay->CreateTailMission() : nullptr;
    if (!tail)
        return;
    // The tail must be a child of the mission before ReloadMissions, which gathers the missions
    // anew.
    tail->object->SetParent(mission.object);
    mission.ReloadMissions();
    // Only objectives with a hint text are added as key objectives; the others remain in the tail
    // alone.
    for (const auto& objective : tail->Objectives())
        if (objective && !objective->HintText().empty())
            mission.AddOtherKeyObjective(objective);
    mission.SetMissionDisplayPriority(tail, 1);
    mission.SetMissionToLowPriority(tail, true);
    // The card's children point at what it will be given by index, so the tail's objectives must come last.
    mission.RefreshObjectives();
}

// A single item gets no number; three get _0, _1 and _2.
std::string IndexSuffix(size_t index, size_t count) { return count > 1 ? "_" + ToText(index) : ""; }

void NameActingTexts(MissionDesign::TextAssetNames& names, const StoryMissionDesign::ActingDesigns& designs,
    const std::string& stem)
{
    // The test comes before the decrement, so the unsigned index runs from the last item down to 0
    // and an empty list is skipped.
    for (size_t i = designs.size(); i-- > 0;) {
        if (!designs[i].acting)
            continue;
        const std::string name = stem + IndexSuffix(i, designs.size());
        names.Set(&designs[i].acting->storyFormat, name);
        const auto& actions = designs[i].acting->keyObjectiveActions;
        // The first action of the second of two actings gets the stem followed by _1_a0_hint.
        for (size_t j = actions.size(); j-- > 0;)
            if (actions[j] && actions[j]->HintOfActionDesign().IsValid())
                names.Set(&actions[j]->HintOfActionDesign(), Strings::Format("{0}_a{1}_hint", name, j));
    }
}

}

bool StoryMissionDesignLocker::GetIsLockedInStory(Story* story) const
{
    // The flag is still up only if the question has come back to this locker. If A needs B and B
    // needs A, asking A asks B, which asks A again; that inner call answers locked, and so both
    // are.
    if (isBeingAsked) {
        Log::Warning({}, "Mission designs lock each other in a circle: {0}", lockDesigns);
        return true;
    }
    isBeingAsked = true;
    // Being unlocked isn't enough for a dependency: it must also have at least one play in this
    // story. Null entries don't lock.
    const bool isLocked = std::ranges::any_of(lockDesigns, [story](const StoryMissionDesign* design) {
        return design &&
            (design->locker.GetIsLockedInStory(story) || design->GetPlayHistoryOfStory(story)->Count() == 0);
    });
    isBeingAsked = false;
    return isLocked;
}

bool StoryMissionDesignLocker::CanHelpToUnlock(const StoryMissionDesign* design) const
{
    // Looks at direct dependencies only, not at what those depend on in turn.
    return design && std::ranges::count(lockDesigns, design, &Ref<StoryMissionDesign>::Get) > 0;
}

const std::shared_ptr<StoryMissionActing>& StoryMissionActingDesign::Acting() const
{
    if (acting)
        acting->Design(this);
    return acting;
}

int StoryMissionDesign::FinalGoalPoints() const
{
    // Computed from the current story's energy at each call, so the same card can be worth a
    // different amount later. It needs a current story.
    return StoryMissionDesignSettings::Instance().GetGoalPointsModifiedByEnergyPoints(
        baseGoalPoints, TempGameData::CurrentStory()->Points().Energy());
}

int StoryMissionDesign::PropPoints() const
{
    return StoryMissionDesignSettings::Instance().DifficultyToPropPoints(difficulty);
}

StoryMissionDesignEventType StoryMissionDesign::EventType() const
{
    // Goal points win over energy: 2 and 1 give Goal, 0 and 1 give Energy, and only 0 and 0 give
    // Others.
    if (baseGoalPoints == 0 && energyPoints == 0)
        return StoryMissionDesignEventType::Others;
    return baseGoalPoints >= 1 ? StoryMissionDesignEventType::Goal : StoryMissionDesignEventType::Energy;
}

StoryMissionDesignTriggerType StoryMissionDesign::TriggerType() const
{
    // The search through endings and events runs once per story. Without a story and with nothing
    // cached the two pointers are equal, so the field is returned as it is.
    if (Story* story = TempGameData::CurrentStory(); story != lastGetTriggerTypeStory) {
        triggerType = FindTriggerType();
        lastGetTriggerTypeStory = story;
    }
    return triggerType;
}

StoryMissionDesignTriggerType StoryMissionDesign::FindTriggerType() const
{
    const StoryMissionDesignStorage* storage = StoryMissionDesignStorage::OfCurrentStory();
    const auto offersThis = [this](const auto& event) { return event && event->missionDesign.Get() == this; };
    // Endings are asked first, so a design listed in both counts as an ending. Without a storage
    // every design is Normal.
    if (storage && std::ranges::any_of(storage->Endings(), offersThis))
        return StoryMissionDesignTriggerType::Ending;
    if (storage && std::ranges::any_of(storage->Events(), offersThis))
        return StoryMissionDesignTriggerType::Event;
    return StoryMissionDesignTriggerType::Normal;
}

Sprite* StoryMissionDesign::Icon() const
{
    const EnumIdEmojiDict* emoji = EnumIdEmojiDict::Instance();
    // The card's own icon comes first, then the shared one for iconId. The choice by language is
    // applied to whichever was found.
    return iconByLanguageDict.GetForCurrentLanguage(icon || !emoji ? icon : emoji->Find(iconId));
}

std::string StoryMissionDesign::Description() const
{
    const std::string title = MissionCompositeDesign::Description();
    const bool hasMood = TriggerType() == StoryMissionDesignTriggerType::Normal;
    return hasMood && StoryMissionDesignSettings::Instance().descAutoAddEnergyDecoKeyword
        ? StoryTextFormatter::AutoAddEnergyDecoKeywords(title)
        : title;
}

std::shared_ptr<StoryMissionDesignPlayHistory> StoryMissionDesign::GetPlayHistoryOfStory(Story* story) const
{
    // An empty history lets callers count plays without a null check; it belongs to no story's
    // saver.
    if (!story)
        return std::make_shared<StoryMissionDesignPlayHistory>();
    // The design's name is the key within the story's save, so renaming a design cuts it off from
    // the plays already saved.
    const std::string key = Name() + "_hs";
    auto history = story->Saver().GetChildJsonObject<StoryMissionDesignPlayHistory>(key)->ValueNotNull();
    history->Identifier(story->Name() + "_" + key);
    return history;
}

std::shared_ptr<StoryMissionDesignPlayHistory> StoryMissionDesign::PlayHistoryOfCurrentStory() const
{
    return GetPlayHistoryOfStory(TempGameData::CurrentStory());
}

std::vector<const StoryMissionActingDesign*> StoryMissionDesign::GetAllActingDesigns() const
{
    std::vector<const ActingDesign*> all;
    // Start actings come before end actings, an order that the index of a dynamic objective
    // depends on. The pointers lead into these two lists and last only as long as the lists stay
    // unchanged.
    for (const ActingDesigns* designs : {&startActingDesigns, &endActingDesigns})
        for (const ActingDesign& design : *designs)
            all.push_back(&design);
    return all;
}

StoryMissionDesign::Actings StoryMissionDesign::CreateStartActingsFor(Story* story) const
{
    return UnlockedActings(startActingDesigns, story);
}

StoryMissionDesign::Actings StoryMissionDesign::CreateEndActingsFor(Story* story) const
{
    return UnlockedActings(endActingDesigns, story);
}

GameEntityObjectiveDesigns StoryMissionDesign::GetDynamicKeyObjectiveDesigns(Story* story) const
{
    GameEntityObjectiveDesigns designs;
    for (const ActingDesign* acting : GetAllActingDesigns())
        if (acting->storyNumberLocker.GetIsUnlockedInStory(story))
            EachAction(*acting, [&](StoryMissionAction& action) {
                if (auto design = action.GetDynamicKeyObjectiveDesign())
                    designs.push_back(std::move(design));
            });
    return designs;
}

GameEntityObjectiveDesigns StoryMissionDesign::GetDynamicKeyObjectiveDesigns(
    const StoryMissionDesignPlayRecord* record) const
{
    Story* story = TempGameData::CurrentStory();
    // The record is applied to a copy, so looking at an old play doesn't alter the running story.
    if (record)
        record->SetupStoryAsStartState(story = story->ShadowCopy());
    return GetDynamicKeyObjectiveDesigns(story);
}

GameEntityObjectiveDesigns StoryMissionDesign::GetDynamicKeyObjectiveDesigns(
    const StoryPlayRecord* storyPlayRecord) const
{
    // Same question, but the record supplies its own shadow story as it was at the start.
    return GetDynamicKeyObjectiveDesigns(
        storyPlayRecord ? storyPlayRecord->ShadowStoryOnStart() : TempGameData::CurrentStory());
}

std::shared_ptr<GameEntityObjectiveDesign> StoryMissionDesign::GetStaticAndDynamicKeyObjectiveDesignAt(
    int index, const StoryMissionDesignPlayRecord* record) const
{
    const int staticCount = static_cast<int>(StaticKeyObjectiveDesigns().size());
    // Static objectives take the first indices. With two static and three dynamic ones, index 3 is
    // the second dynamic one and index 5 gives null. The dynamic list is built only when it is
    // needed.
    if (index < staticCount)
        return GetStaticKeyObjectiveDesignAt(index);
    const GameEntityObjectiveDesigns dynamic = GetDynamicKeyObjectiveDesigns(record);
    return index - staticCount < std::ssize(dynamic) ? dynamic[index - staticCount] : nullptr;
}

std::vector<Ref<Hashtag>> StoryMissionDesign::GetAllHashtagsToAdd() const
{
    std::vector<Ref<Hashtag>> hashtags;
    for (const auto& design : StaticKeyObjectiveDesigns())
        if (NoteHashtag* role = design ? design->SoleRequiredStoryHashtag() : nullptr) {
            // Roles aren't filtered for duplicates: two objectives that require the same role add
            // it and its bonus hashtags twice. Only those from actions are added once.
            hashtags.push_back(role);
            std::ranges::copy(role->bonusHashtagsOnPrepareMission, std::back_inserter(hashtags));
        }
    for (const ActingDesign* acting : GetAllActingDesigns())
        EachAction(*acting, [&](StoryMissionAction& action) { AddOnce(hashtags, action.HashtagToAdd()); });
    return hashtags;
}

std::vector<Ref<Merchandise>> StoryMissionDesign::GetAllMerchandisesToGive() const
{
    std::vector<Ref<Merchandise>> merchandises;
    // Locked actings count as well, so this is what the card may give, not what it will give in
    // the current story.
    for (const ActingDesign* acting : GetAllActingDesigns())
        EachAction(*acting, [&](StoryMissionAction& action) {
            for (Merchandise* merchandise : action.AllMerchandisesMayGive())
                AddOnce(merchandises, merchandise);
        });
    return merchandises;
}

void StoryMissionDesign::PlayAsCurrent()
{
    if (GameMissionController* controller = GameMissionController::Instance()) {
        // Setup has to come first, since the play call takes no design and uses the current one.
        controller->SetupStoryMissionDesign(this);
        controller->PlayCurrentStoryMissionDesign();
    }
}

const TypeInfo& StoryMissionDesign::GetMissionType() const { return TypeOf<StoryMission>(); }

void StoryMissionDesign::SetupMissionByDesignChoice(
    MissionComposite& composite, const MissionDesignChoice& designChoice, bool forDesignTest)
{
    // The base builds the mission's own objectives first; the tail is attached at the end of this
    // method so that its objectives follow them.
    MissionCompositeDesign::SetupMissionByDesignChoice(composite, designChoice, forDesignTest);
    StoryMission* mission = composite.As<StoryMission>();
    // A design test stops here, so it needs no current story and leaves out points, actings and
    // tail.
    if (!mission || forDesignTest)
        return;

    Story* story = TempGameData::CurrentStory();
    mission->Difficulty(difficulty);
    mission->EnergyPoints(energyPoints);
    mission->GoalPoints(FinalGoalPoints());
    mission->PropPoints(PropPoints());
    mission->storyFormat = storyFormat;
    mission->BossPlays(bossPlays);
    // The choice is made at setup: an acting that unlocks later doesn't join this mission.
    mission->startActings = CreateStartActingsFor(story);
    mission->endActings = CreateEndActingsFor(story);
    // The first unlocked show wins, so the order of the list is its priority. If none is unlocked,
    // the mission's own value stays.
    const auto show = std::ranges::find_if(winEndingShowDesigns, [story](const EndingShowDesign& design) {
        return design.storyNumberLocker.GetIsUnlockedInStory(story);
    });
    if (show != winEndingShowDesigns.end())
        mission->winEndingShow = show->endingShow;
    AttachTail(*mission, *story);
}

std::vector<Ref<MissionDesign>> StoryMissionDesign::GetTemplateDesigns() const
{
    std::vector<Ref<MissionDesign>> designs = MissionCompositeDesign::GetTemplateDesigns();
    designs.push_back(tail.TemplateDesign());
    return designs;
}

MissionDesign::TextAssetNames StoryMissionDesign::GetAutoTextAssetNameDict() const
{
    TextAssetNames names = MissionCompositeDesign::GetAutoTextAssetNameDict();
    const std::string stem = AutoNameTextAssetPrefix() + "_" + Name();
    names.Set(&storyFormat, stem + "_story");
    NameActingTexts(names, startActingDesigns, stem + "_start");
    NameActingTexts(names, endActingDesigns, stem + "_end");
    // With two bosses the second gets _boss_1_ before the text's name; a single one gets just
    // _boss_.
    for (size_t i = 0; i < bossPlays.size(); ++i)
        if (bossPlays[i])
            for (const auto& [text, name] : bossPlays[i]->GetAutoTextAssetNameDict())
                if (text->IsValid())
                    names.Set(text, stem + "_boss" + IndexSuffix(i, bossPlays.size()) + "_" + name);
    // Unlike the main story text, the tail's texts get a name only when they are in use.
    if (tail.storyFormat.IsValid())
        names.Set(&tail.storyFormat, stem + "_tail");
    if (tail.overrideDescription.IsValid())
        names.Set(&tail.overrideDescription, stem + "_tail_desc");
    return names;
}

void StoryMissionDesign::Refresh()
{
    MissionCompositeDesign::Refresh();
    // Forgets the cached trigger type, so that changed lists of endings or events are searched
    // again for the current story.
    lastGetTriggerTypeStory = nullptr;
}

void StoryMissionDesign::LogInfo()
{
    MissionCompositeDesign::LogInfo();
    const auto history = PlayHistoryOfCurrentStory();
    Log::Info(this, "{0} (in story {1}): Records Count = {2}, Recent History = [{3}]", Name(),
        TempGameData::CurrentStory(), history->Count(), history->records);
}

}
