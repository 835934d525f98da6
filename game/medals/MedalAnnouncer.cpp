/*
 * Queues medals as they are won and shows them singly. While enabled, it listens to the Unlocked
 * event of the agent's medals; OnUnlocked puts a medal in the queue and starts the routine, which
 * works through the queue from the front.
 */
#include "framework/wiring/agents/Agent.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/medals/MedalsAgent.h"

namespace game {

/// Shows each medal that is won, one after the other: it hands it to the agents below, and runs a command.
class MedalAnnouncer : public Component
{
public:
    Ref<MedalsAgent> medalsAgent;
    Ref<RoutineCommandBehavior> showCommand;

    void OnEnable() override
    {
        if (medalsAgent)
            ForEachMedal(medalsAgent->medals,
                [this](Medal& medal) { medal.Unlocked.Add(this, &MedalAnnouncer::OnUnlocked); });
    }
    void OnDisable() override
    {
        if (medalsAgent)
            ForEachMedal(medalsAgent->medals,
                [this](Medal& medal) { medal.Unlocked.Remove(this, &MedalAnnouncer::OnUnlocked); });
    }

private:
    void OnUnlocked(Medal* medal)
    {
        waiting.push_back(medal);
        // One routine serves the whole queue: a medal won during a show only joins it, and the
        // loop gets to it later.
        if (!IsRunning("Announce"))
            StartRoutine("Announce", Announce());
    }
    Routine Announce()
    {
        while (!waiting.empty() && showCommand) {
            // The children must have the medal before the command runs, or it would show the one
            // before.
            IAgent<Medal>::SetActorToChildren(object, waiting.front(), true);
            waiting.erase(waiting.begin());
            showCommand->Execute();
            co_await While([this] { return showCommand && showCommand->IsExecuting(); });
        }
    }

    std::vector<Ref<Medal>> waiting;

    DESCRIBE(MedalAnnouncer, Component, (medalsAgent, showCommand))
};

}
