// What scenes may ask of a card or its mission, as numbers.
#include "framework/values/NumberSync.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/displays/AgentOfAnyMission.h"
#include "game/stories/play/StoryMission.h"

namespace game {

/// How often a card was won in a story.
class StoryMissionDesignPlayNumberSync : public AgentNumberSyncBase<StoryMissionDesign>
{
public:
    enum class NumberType
    {
        PlayRecordsCount = 0
    };

    NumberType numberType = NumberType::PlayRecordsCount;
    Ref<Story> sourceStory; ///< None: the current one.

    // The current story is looked up when this is called, so the cached history belongs to the
    // story that was current at the last CachePlayHistory().
    Story* SourceStory() const { return sourceStory ? sourceStory.Get() : TempGameData::CurrentStory(); }
    void SourceStory(Story* value)
    {
        // The history is fetched again only if the value differs from the one before.
        if (std::exchange(sourceStory, value) != value)
            CachePlayHistory();
    }
    // Has to run whenever the card or the story changes, since SyncValue() reads nothing but what
    // is kept here. Without a card there is no history, and the number is 0.
    void CachePlayHistory()
    {
        playHistory = Actor() ? Actor()->GetPlayHistoryOfStory(SourceStory()) : nullptr;
    }

    float MaxValueAsFloat() const override { return 999; }

    void OnEnable() override
    {
        // Before the base class, so that whatever it does on enabling finds the history of the
        // present card.
        CachePlayHistory();
        AgentBehaviour::OnEnable();
    }

private:
    void OnActorChanged(Ref<StoryMissionDesign> previous) override
    {
        CachePlayHistory();
        AgentBehaviour::OnActorChanged(previous);
    }
    // The history is kept but its count is read anew each time, so the number follows the history
    // object as it grows.
    float SyncValue() const override { return playHistory ? static_cast<float>(playHistory->Count()) : 0; }

    std::shared_ptr<StoryMissionDesignPlayHistory> playHistory;

    DESCRIBE(StoryMissionDesignPlayNumberSync, AgentNumberSyncBase<StoryMissionDesign>,
        (numberType, sourceStory), ((void(Story*))SourceStory, CachePlayHistory))
};
DESCRIBE_ENUM(StoryMissionDesignPlayNumberSync::NumberType, PlayRecordsCount)

/// Whether a story mission has paid, has a boss, or is in it.
class StoryMissionNumberSync : public AgentOfAnyMission<StoryMission, NumberBehaviourSyncBase>
{
public:
    enum class NumberType
    {
        HasGivenReward = 1, ///< Also without a mission: then nothing is owed.
        HasBoss = 2,
        IsPlayingBoss = 3
    };

    NumberType numberType = NumberType::HasGivenReward;

private:
    // Answers with 1 for yes and 0 for no. Without a mission HasGivenReward is 1, the other two
    // are 0.
    float SyncValue() const override
    {
        StoryMission* mission = Actor();
        switch (numberType) {
        case NumberType::HasGivenReward:
            return !mission || mission->HasGivenReward();
        case NumberType::HasBoss:
            return mission && mission->HasBoss();
        case NumberType::IsPlayingBoss:
            return mission && mission->IsPlayingBoss();
        }
        // Reached by a stored number that is none of the three, such as 0.
        return 0;
    }

    DESCRIBE(StoryMissionNumberSync, AgentOfAnyMission, (numberType))
};
DESCRIBE_ENUM(StoryMissionNumberSync::NumberType, HasGivenReward, HasBoss, IsPlayingBoss)

}
