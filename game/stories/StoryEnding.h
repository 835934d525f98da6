// The cards that a story offers at special times.
#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/missions/MissionFloatComparer.h"

namespace engine {
class Texture2D;
}

namespace game {

class EndingShow;
class Story;
class StoryMissionDesign;

/// A card with a rule for when it is offered.
class StoryEventBase
{
public:
    Ref<StoryMissionDesign> missionDesign;

    virtual ~StoryEventBase() = default;
    virtual bool IsUnlockedForCurrentStory() const = 0;
    bool MissionIsUnlockedAndPlayable() const;

    DESCRIBE(StoryEventBase, void, (missionDesign), (IsUnlockedForCurrentStory, MissionIsUnlockedAndPlayable))
};

/// One way for a story to end, reached by its goal points.
class StoryEnding : public StoryEventBase
{
public:
    int targetGoalPoints = 10;
    /// With `LessOrEqual` it is reached only once the time is used up.
    SimpleNumberCompareMethod goalPointsCompareMethod = SimpleNumberCompareMethod::GreaterOrEqual;
    int maxGoalPoints = 999; ///< For `GreaterOrEqual`.
    Ref<Texture2D> image;
    LocalizedText conclusion;
    std::shared_ptr<EndingShow> endingShow;

    StoryEnding();

    std::string Title() const;
    float GetUnlockProgressForStory(Story* story) const;
    float UnlockProgressForCurrentStory() const;
    bool IsUnlockedForCurrentStory() const override { return UnlockProgressForCurrentStory() >= 1; }

    DESCRIBE(StoryEnding, StoryEventBase,
        (targetGoalPoints, goalPointsCompareMethod, maxGoalPoints, image, conclusion, endingShow),
        (Title, UnlockProgressForCurrentStory))
};

/// A card that is offered for three time points, until it has been played.
class StoryEvent : public StoryEventBase
{
public:
    int triggerTimePoints = 3;

    bool IsUnlockedForCurrentStory() const override;
    /// Also before its time has come.
    bool IsVisibleInTimeline() const;

    DESCRIBE(StoryEvent, StoryEventBase, (triggerTimePoints), (IsVisibleInTimeline))

private:
    bool IsStillToBePlayed() const;
};

using StoryEndingEvent = BoundEvent<std::shared_ptr<StoryEnding>>;

}
