/*
 * Connects a listener to the six events of a mission's actings controller and moves it along when
 * the mission changes.
 */
#include "game/stories/actings/ActingsListener.h"

namespace game {

// Adding and removing share this one list, so an event entered here is also disconnected again. A
// null mission is passed over.
template<class Visit>
void ActingsListener::EachEvent(StoryMission* mission, const Visit& visit)
{
    if (!mission)
        return;
    Controller& controller = *mission->ActingsController();
    visit(controller.Started, &ActingsListener::OnStarted);
    visit(controller.ActingStarted, &ActingsListener::OnActingStarted);
    visit(controller.ActionStarted, &ActingsListener::OnActionStarted);
    visit(controller.ActionCompleted, &ActingsListener::OnActionCompleted);
    visit(controller.ActingCompleted, &ActingsListener::OnActingCompleted);
    visit(controller.Completed, &ActingsListener::OnCompleted);
}

void ActingsListener::AddActionEventListenersFor(StoryMission* mission)
{
    // Removing first keeps a repeated call from connecting the handlers twice.
    RemoveActionEventListenersFor(mission);
    EachEvent(mission, [this](auto& event, auto handler) { event.Add(this, handler); });
}

void ActingsListener::RemoveActionEventListenersFor(StoryMission* mission)
{
    EachEvent(mission, [this](auto& event, auto handler) { event.Remove(this, handler); });
}

void ActingsListener::OnActorChanged(Ref<StoryMission> previous)
{
    AgentBehaviour::OnActorChanged(previous);
    // While disabled nothing is connected; OnEnable will connect the mission that is current by
    // then.
    if (!EnabledAndActive())
        return;
    RemoveActionEventListenersFor(previous);
    AddActionEventListenersFor(Actor());
}

}
