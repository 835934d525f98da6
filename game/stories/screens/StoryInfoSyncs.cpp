// What hands the texts, pictures and colours of a story and its parts to displays.
#include "framework/languages/TranslatedInfoSync.h"
#include "framework/wiring/Events.h"
#include "game/entities/GameEntity.h"
#include "game/stories/StoryEnding.h"
#include "game/stories/StoryPlot.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignPlayRecord.h"
#include "game/stories/records/StoryPlayRecordStorage.h"
#include "game/stories/screens/StoryAgent.h"

namespace game {

/// An info sync that follows the changes of its story.
template<class Base>
class FollowingStoryInfoSync : public AgentOfStory<Base>
{
public:
    // The base is enabled first, and only then does the listening to the story begin.
    void OnEnable() override
    {
        Base::OnEnable();
        Follow();
    }
    void OnDisable() override
    {
        Base::OnDisable();
        changes.reset();
    }

protected:
    // Override this to listen to another part of the story. The token returned decides how long
    // the listener lives.
    virtual EventToken Subscribe(Story& story)
    {
        return story.Changed.Add([this](Story*) { this->SyncInfo(); });
    }
    void OnActorChanged(Ref<Story> previous) override
    {
        Base::OnActorChanged(previous);
        // While disabled nothing is followed; OnEnable takes up whichever story is the actor by
        // then.
        if (this->EnabledAndActive())
            Follow();
    }

private:
    // Replacing the token ends the listening to the previous story, so that its changes no longer
    // lead to a sync here. The actor must not be null, which the default of the current story
    // provides for.
    void Follow() { changes = Subscribe(*this->Actor()); }

    EventToken changes;

    DESCRIBE(FollowingStoryInfoSync, AgentOfStory<Base>, ())
};

// Raises the story's main colour and the ending it has achieved, again at each change of the
// story.
class StoryInfoSync : public FollowingStoryInfoSync<AgentInfoSyncBase<Story>>
{
public:
    ColorEvent mainColor;
    StoryEndingEvent endingAchieved;

    void SyncInfo() override
    {
        mainColor.Raise(Actor()->Skin().visual.mainColor);
        // Checked first, so that the story isn't asked for its ending when the event doesn't want
        // it.
        if (endingAchieved)
            endingAchieved.Raise(Actor()->EndingAchieved());
    }

    DESCRIBE(StoryInfoSync, FollowingStoryInfoSync, (mainColor, endingAchieved))
};

// Raises the name that the character goes by and the default one of the story's skin.
class StoryCharacterInfoSync : public FollowingStoryInfoSync<TranslatedInfoSync<Story>>
{
public:
    StringEvent characterName, defaultCharacterName;

    void SyncInfo() override
    {
        characterName.Raise(Actor()->Character().Name());
        defaultCharacterName.Raise(Actor()->Skin().character.DefaultName());
    }

protected:
    EventToken Subscribe(Story& story) override
    {
        // Follows the character instead of the story, since a new name is announced there.
        return story.Character().Changed.Add([this](StoryCharacter*) { SyncInfo(); });
    }

    DESCRIBE(StoryCharacterInfoSync, FollowingStoryInfoSync, (characterName, defaultCharacterName))
};

// Raises the texts and opening plots from the story's skin; the plots go out as a reference to the
// skin's own list.
class StoryPlotSkinInfoSync : public FollowingStoryInfoSync<TranslatedInfoSync<Story>>
{
public:
    using PlotsEvent = BoundEvent<const StoryPlots&>;

    StringEvent oneLiner;
    PlotsEvent openingPlots;
    StringEvent callForAction;

    void SyncInfo() override
    {
        const StoryPlotSkin& plot = Actor()->Skin().plot;
        oneLiner.Raise(plot.oneLiner.ToString());
        openingPlots.Raise(plot.openingPlots);
        callForAction.Raise(plot.callForAction.ToString());
    }

    DESCRIBE(StoryPlotSkinInfoSync, FollowingStoryInfoSync, (oneLiner, openingPlots, callForAction))
};

// Raises an ending's card, picture and texts. Without an ending it raises null and empty texts, so
// that displays are cleared and don't keep the previous one.
class StoryEndingInfoSync : public TranslatedInfoSync<std::shared_ptr<StoryEnding>>
{
public:
    StoryMissionDesignEvent missionDesign;
    TextureEvent image;
    StringEvent title, conclusion;

    void SyncInfo() override
    {
        missionDesign.Raise(actor ? actor->missionDesign.Get() : nullptr);
        image.Raise(actor ? actor->image.Get() : nullptr);
        // The texts are kept apart so that they can be raised again without the card and the
        // picture.
        SyncTexts();
    }

protected:
    void SyncTexts() override
    {
        title.Raise(actor ? actor->Title() : "");
        conclusion.Raise(actor ? actor->conclusion.ToString() : "");
    }

    DESCRIBE(StoryEndingInfoSync, TranslatedInfoSync, (missionDesign, image, title, conclusion))
};

// Raises just the card of an event, or null without one. It has no texts of its own and so needs
// no translated base.
class StoryEventInfoSync : public AgentInfoSyncBase<std::shared_ptr<StoryEvent>>
{
public:
    StoryMissionDesignEvent missionDesign;

    void SyncInfo() override { missionDesign.Raise(actor ? actor->missionDesign.Get() : nullptr); }

    DESCRIBE(StoryEventInfoSync, AgentInfoSyncBase, (missionDesign))
};

// Raises the text and picture of a plot, or an empty text and null without one.
class StoryPlotInfoSync : public TranslatedInfoSync<std::shared_ptr<StoryPlot>>
{
public:
    StringEvent text;
    TextureEvent image;

    void SyncInfo() override
    {
        text.Raise(actor ? actor->text.ToString() : "");
        image.Raise(actor ? actor->Image() : nullptr);
    }

    DESCRIBE(StoryPlotInfoSync, TranslatedInfoSync, (text, image))
};

// Raises what a page shows of one play. Without a play the numbers are 0, the texts empty and the
// flags false, but the shadow story is the current one.
class StoryPlayRecordInfoSync : public TranslatedInfoSync<std::shared_ptr<StoryPlayRecord>>
{
public:
    StoryMissionDesignEvent missionDesign;
    TextureEvent photoTexture;
    IntEvent startEnergyPoints;
    // End minus start, so a loss is negative: from 5 to 3 gives -2.
    IntEvent goalChange, energyChange; ///< What the play did to them.
    StringEvent startTimeString, endTimeString;
    BoolEvent startEndTimeIsDifferent, isFreeModeRecord;
    StoryAssetEvent shadowStoryOnStart;
    StringEvent tale, missionStory, punchLine;

    void SyncInfo() override
    {
        // Needed also without a play; the free mode check below asks this story's storage, not one
        // that belongs to the play.
        Story* current = TempGameData::CurrentStory();
        missionDesign.Raise(actor ? actor->MissionDesign() : nullptr);
        // A play may lack the record that holds the photo, which then counts as no photo.
        // Listeners get a plain pointer and no share in the texture's ownership.
        if (photoTexture)
            photoTexture.Raise(actor && actor->MissionPlayRecord()
                    ? actor->MissionPlayRecord()->PhotoTexture().get()
                    : nullptr);
        startEnergyPoints.Raise(actor ? actor->StartEnergyPoints() : 0);
        goalChange.Raise(actor ? actor->EndGoalPoints() - actor->StartGoalPoints() : 0);
        energyChange.Raise(actor ? actor->EndEnergyPoints() - actor->StartEnergyPoints() : 0);
        // Kept in variables because both are raised and then compared.
        const std::string start = actor ? actor->StartTimeString() : "",
                          end = actor ? actor->EndTimeString() : "";
        startTimeString.Raise(start);
        endTimeString.Raise(end);
        // Compares the displayed texts and not the times behind them, so a display can leave out
        // an end time that reads the same as the start. Without a play both are empty and this is
        // false.
        startEndTimeIsDifferent.Raise(start != end);
        // The check for a play comes first, so the storage isn't asked about a null one.
        isFreeModeRecord.Raise(actor && current->PlayRecordStorage().CheckIsFreeModeRecord(actor.get()));
        if (shadowStoryOnStart)
            shadowStoryOnStart.Raise(actor ? actor->ShadowStoryOnStart() : current);
        SyncTexts();
    }

protected:
    void SyncTexts() override
    {
        // These three are asked for only if their event tests true, which spares putting together
        // texts that nobody takes.
        if (tale)
            tale.Raise(actor ? actor->Tale() : "");
        if (missionStory)
            missionStory.Raise(actor ? actor->MissionStory() : "");
        if (punchLine)
            punchLine.Raise(actor ? actor->PunchLine() : "");
    }

    DESCRIBE(StoryPlayRecordInfoSync, TranslatedInfoSync,
        (missionDesign, photoTexture, startEnergyPoints, goalChange, energyChange, startTimeString,
            endTimeString, startEndTimeIsDifferent, isFreeModeRecord, shadowStoryOnStart, tale, missionStory,
            punchLine))
};

// Raises who filled a role in a play, and the note on it; without a role, null and an empty text.
class StoryPlayObjectiveRecordInfoSync : public TranslatedInfoSync<std::shared_ptr<StoryPlayObjectiveRecord>>
{
public:
    GameEntityEvent achieverEntity;
    StringEvent note;

    void SyncInfo() override
    {
        achieverEntity.Raise(actor ? actor->achieverEntity.Get() : nullptr);
        SyncTexts();
    }

protected:
    void SyncTexts() override { note.Raise(actor ? actor->Note() : ""); }

    DESCRIBE(StoryPlayObjectiveRecordInfoSync, TranslatedInfoSync, (achieverEntity, note))
};

}
