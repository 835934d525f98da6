#pragma once
#include "framework/motion/tweens/TweenFloatCommand.h"
#include "framework/scene/WaitCommands.h"
#include "game/Game.h"

namespace game {

/// Holds back the points of its mission until each kind has flown to its counter.
class StoryMissionPointsGiver : public Component
{
public:
    struct PointsGiver
    {
        Ref<HangOnCommand> beforeTweenHangOn; ///< Where the sequence that gives them waits.
        Ref<TweenFloatCommand> tweenPointsCommand;

        float GivePointsDuration() const { return tweenPointsCommand ? tweenPointsCommand->TotalTime() : 0; }
        /// The mission's own sequence pays them: this lets it go on. One that hasn't got that far yet will
        /// not wait at all.
        void GivePoints() const;

        DESCRIBE(PointsGiver, void, (beforeTweenHangOn, tweenPointsCommand), (GivePointsDuration))
    };

    PointsGiver timePointsGiver, goalPointsGiver, energyPointsGiver;
    BoundEvent<> onGiveAll; ///< What has not been given yet comes at once, for who won't see it fly.

    DESCRIBE(
        StoryMissionPointsGiver, Component, (timePointsGiver, goalPointsGiver, energyPointsGiver, onGiveAll))
};

}
