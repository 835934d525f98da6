/*
 * Lets derived classes react to the course of a mission's actings by overriding handlers. Enabling
 * connects them to the current mission, disabling disconnects them, and a change of mission in
 * between moves them over.
 */
#pragma once
#include "framework/wiring/agents/Agent.h"
#include "game/stories/actings/StoryMissionActing.h"
#include "game/stories/actings/StoryMissionActingsController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

/// Base of what follows the actings of the mission that it is given, while it is enabled.
class ActingsListener : public AgentBehaviour<StoryMission>
{
public:
    void AddActionEventListenersFor(StoryMission* mission);
    void RemoveActionEventListenersFor(StoryMission* mission);

    // A derived class that overrides OnEnable or OnDisable must call these, or its handlers are
    // not connected or stay connected.
    void OnEnable() override { AddActionEventListenersFor(Actor()); }
    void OnDisable() override { RemoveActionEventListenersFor(Actor()); }

protected:
    using Controller = StoryMissionActingsController;

    void OnActorChanged(Ref<StoryMission> previous) override;

    // The handlers do nothing by default, so a derived class overrides just those it needs.
    virtual void OnStarted(Controller*, const Controller::PlayList&) {}
    virtual void OnActingStarted(Controller*, const Controller::Acting&) {}
    virtual void OnActionStarted(Controller*, const Controller::Action&) {}
    virtual void OnActionCompleted(Controller*, const Controller::Action&, const GameEntityAction::Result&) {}
    virtual void OnActingCompleted(Controller*, const Controller::Acting&) {}
    virtual void OnCompleted(Controller*, const Controller::PlayList&) {}

private:
    // Defined in the source file, so it can be used just there.
    template<class Visit>
    void EachEvent(StoryMission* mission, const Visit& visit);

    DESCRIBE(ActingsListener, AgentBehaviour<StoryMission>, ())
};

}
