// What a card shows of its design.
#include "engine/rendering/Texture.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/motion/spawning/AgentsSpawner.h"
#include "framework/values/ColorDisplayer.h"
#include "game/flow/TempGameData.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "game/stories/play/GameMissionController.h"

namespace game {

/// Base of what shows something of a design: when it appears, and at each change of design or language.
class StoryMissionDesignDisplayer : public AgentBehaviour<StoryMissionDesign>
{
public:
    void OnEnable() override
    {
        // While disabled this does not hear language changes, so it shows everything anew each
        // time it is enabled.
        Display();
        Localization::LanguageChanged.Add(this, &StoryMissionDesignDisplayer::HandleLanguageChanged);
    }
    void OnDisable() override
    {
        Localization::LanguageChanged.Remove(this, &StoryMissionDesignDisplayer::HandleLanguageChanged);
    }

protected:
    virtual void Display() = 0;
    // Does nothing by default, which suits displayers whose output holds no text, such as the
    // colour and the spawned cards below.
    virtual void OnLanguageChanged() {}

private:
    void OnActorChanged(Ref<StoryMissionDesign> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        Display();
    }
    // Drops the two language arguments of the event, as the displayers only need to know that the
    // language changed.
    void HandleLanguageChanged(LocalizationLanguageTypes, LocalizationLanguageTypes) { OnLanguageChanged(); }

    DESCRIBE(StoryMissionDesignDisplayer, AgentBehaviour<StoryMissionDesign>, ())
};

/// Tells scenes the icon, the title and the numbers of a design.
class StoryMissionDesignSync : public StoryMissionDesignDisplayer
{
public:
    SpriteEvent icon;
    StringEvent description;
    IntEvent difficulty, finalGoalPoints, baseGoalPoints, goalPointsOffset, energyPoints, propPoints;
    IntEvent triggerType, eventType;
    BoolEvent hasBoss, freedomEnabled;
    // Holds back the numbers in SyncInfo while icon and description still go out, so listeners
    // keep the numbers they were last given. A direct call of SyncNumbers ignores it.
    bool disableNumberSync = false;

    bool DisableNumberSync() const { return disableNumberSync; }
    // Switching the numbers back on raises nothing by itself; they follow with the next SyncInfo
    // or SyncNumbers.
    void DisableNumberSync(bool value) { disableNumberSync = value; }

    void SyncInfo()
    {
        SyncLocalizedInfo();
        if (!disableNumberSync)
            SyncNumbers();
    }
    void SyncLocalizedInfo()
    {
        const StoryMissionDesign* design = Actor();
        // Without a design the events are still raised, with no icon and an empty text, so that a
        // cleared card does not keep showing the old design.
        icon.Raise(design ? design->Icon() : nullptr);
        description.Raise(design ? design->Description() : "");
    }
    void SyncNumbers()
    {
        const StoryMissionDesign* design = Actor();
        // As with the icon, a missing design sends 0 or false through every event instead of
        // leaving the last values standing.
        difficulty.Raise(design ? design->difficulty : 0);
        energyPoints.Raise(design ? design->energyPoints : 0);
        finalGoalPoints.Raise(design ? design->FinalGoalPoints() : 0);
        baseGoalPoints.Raise(design ? design->baseGoalPoints : 0);
        goalPointsOffset.Raise(design ? design->GoalPointsOffset() : 0);
        propPoints.Raise(design ? design->PropPoints() : 0);
        // The two kinds travel as the numbers of their enums, so a listener that compares them
        // depends on the order or values of those enums.
        triggerType.Raise(design ? static_cast<int>(design->TriggerType()) : 0);
        eventType.Raise(design ? static_cast<int>(design->EventType()) : 0);
        hasBoss.Raise(design && !design->bossPlays.empty());
        freedomEnabled.Raise(design && design->FreedomEnabled());
    }

private:
    void Display() override { SyncInfo(); }
    // Numbers do not depend on the language, so they are not sent again.
    void OnLanguageChanged() override { SyncLocalizedInfo(); }

    DESCRIBE(StoryMissionDesignSync, StoryMissionDesignDisplayer,
        (icon, description, difficulty, finalGoalPoints, baseGoalPoints, goalPointsOffset, energyPoints,
            propPoints, triggerType, eventType, hasBoss, freedomEnabled, disableNumberSync),
        (SyncInfo, SyncLocalizedInfo, SyncNumbers, (void(bool))DisableNumberSync))
};

/// Shows what a design will ask of him, on the text displayer beside it.
class StoryMissionDesignStoryDisplayer : public StoryMissionDesignDisplayer
{
public:
    // Adds the dynamic key objectives to the static ones, and is also passed on to FormatStory.
    bool includeEnding = false;
    bool formatMerchTitles = true;

    TextDisplayer* MyTextDisplayer() const { return Get<TextDisplayer>(); }

    /// Without achievers, so that each reads as its role.
    static GameEntityObjectiveDesignRecords GetMerchTitlesFromObjectiveDesigns(
        const GameEntityObjectiveDesigns& designs)
    {
        GameEntityObjectiveDesignRecords records;
        // Makes one record for each design in the same order, with a null achiever.
        for (const auto& design : designs)
            records.push_back(std::make_shared<GameEntityObjectiveDesignRecord>(nullptr, design));
        return records;
    }

    void UpdateDisplay()
    {
        // Without a design the text is cleared.
        if (TextDisplayer* displayer = MyTextDisplayer())
            displayer->Text(Actor() ? StoryOf(*Actor()) : "");
    }

private:
    std::string StoryOf(StoryMissionDesign& design) const
    {
        Story* story = TempGameData::CurrentStory();
        // This is a local list, so the dynamic objectives appended below do not end up in the
        // design. With two static and one dynamic objective, the story gets three records when the
        // ending is included and two when it is not.
        GameEntityObjectiveDesigns objectives = design.StaticKeyObjectiveDesigns();
        if (includeEnding)
            std::ranges::copy(design.GetDynamicKeyObjectiveDesigns(story), std::back_inserter(objectives));
        return design.FormatStory(
            GetMerchTitlesFromObjectiveDesigns(objectives), includeEnding, story, formatMerchTitles);
    }
    void Display() override { UpdateDisplay(); }
    // The whole story is text, so a change of language builds it again from the design.
    void OnLanguageChanged() override { UpdateDisplay(); }

    DESCRIBE(StoryMissionDesignStoryDisplayer, StoryMissionDesignDisplayer,
        (includeEnding, formatMerchTitles), (UpdateDisplay))
};

/// Gives the colour displayer beside it the colour of a design's kind; by default that of the chosen card.
class StoryMissionDesignEventColorDisplayer : public StoryMissionDesignDisplayer
{
public:
    void DisplayColor()
    {
        // Without a design the displayer keeps the colour it has, unlike the text and numbers
        // above, which are reset.
        if (ColorDisplayer* displayer = Get<ColorDisplayer>(); displayer && Actor())
            displayer->Color(StoryMissionDesignSettings::Instance().GetColor(*Actor()));
    }

private:
    Ref<StoryMissionDesign> DefaultActor() const override { return GameMissionController::DesignInScene(); }
    void Display() override { DisplayColor(); }

    DESCRIBE(StoryMissionDesignEventColorDisplayer, StoryMissionDesignDisplayer, (), (DisplayColor))
};

/// Shows the locked cards that wait for this one.
class StoryMissionDesignUnlockedDesignAgentsSpawner : public StoryMissionDesignDisplayer
{
public:
    // Upper limit for the cards shown; a negative value counts as 0.
    int maxMissionDesignsCount = 3;
    bool logInfo = false;

    AgentsSpawner* MyAgentsSpawner() const { return Get<AgentsSpawner>(); }

    // Goes through the whole deck of the current story and keeps the designs that this one can
    // help to unlock and that are still locked in that story. The result is in deck order and is
    // not yet cut to the maximum. Without a deck it is empty.
    StoryMissionDesignStorage::Designs GetStoryMissionDesignsCanBeUnlocked() const
    {
        StoryMissionDesignStorage* deck = StoryMissionDesignStorage::OfCurrentStory();
        if (!deck)
            return {};
        StoryMissionDesignStorage::Designs waiting;
        for (StoryMissionDesign* design : deck->AllStoryMissionDesigns()) {
            if (!design->locker.CanHelpToUnlock(Actor()) ||
                design->locker.GetIsUnlockedInStory(TempGameData::CurrentStory()))
                continue;
            waiting.push_back(design);
            if (logInfo)
                Log::Info(this, "{0} can help to unlock mission design: {1}", Actor(), design);
        }
        return waiting;
    }

    void UpdateRelation()
    {
        if (!MyAgentsSpawner())
            return;
        StoryMissionDesignStorage::Designs waiting = GetStoryMissionDesignsCanBeUnlocked();
        // Keeps the first ones in deck order: of five waiting with a maximum of 3, three remain,
        // while two waiting stay two. The maximum is raised to at least 0 before it becomes a
        // size_t, since -1 would turn into a huge number and lift the limit.
        waiting.resize(std::min<size_t>(waiting.size(), std::max(maxMissionDesignsCount, 0)));
        // Also called with an empty list, so the spawner is told when no card is waiting any more.
        MyAgentsSpawner()->Spawn<StoryMissionDesign>(waiting);
    }

private:
    // Runs when enabled and at each change of design. A card unlocked in between is noticed only
    // at the next of these, or when UpdateRelation is called.
    void Display() override { UpdateRelation(); }

    DESCRIBE(StoryMissionDesignUnlockedDesignAgentsSpawner, StoryMissionDesignDisplayer,
        (maxMissionDesignsCount, logInfo), (UpdateRelation))
};

}
