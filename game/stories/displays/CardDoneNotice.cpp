#include "framework/wiring/Events.h"
#include "framework/wiring/TransitionManager.h"
#include "framework/wiring/agents/Agent.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/stories/play/StoryMission.h"

namespace game {

/// Says that a card is won, and by which of its lines, before everything else makes way for the result.
class CardDoneNotice : public AgentBehaviour<StoryMission>
{
public:
    Ref<TransitionManager> notice;
    Ref<RoutineCommandBehavior> winning; ///< At work while the card is about to be won, whatever opens again.
    StringEvent onLastLine;              ///< What came true last; nothing after a boss.

    /// Until the next card.
    void Dismiss()
    {
        isDismissed = true;
        Show(false);
    }

    void OnFrame() override
    {
        StoryMission* card = Actor();
        if (!card || isDismissed)
            return;
        NoteLines(*card);
        const Room* room = RoomStorage::CurrentRoomInScene();
        const bool isInDream = room && room->IsAdditive();
        hasPlayedBoss |= isInDream;
        const bool isWon = card->HasCompleted() || (winning && winning->IsExecuting());
        Show(isWon && !card->HasGivenUp() && !isInDream);
    }

protected:
    void OnActorChanged(Ref<StoryMission> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        doneLines.clear();
        lastLine = nullptr;
        isDismissed = hasPlayedBoss = false;
        Show(false);
    }

private:
    void NoteLines(const StoryMission& card)
    {
        std::erase_if(doneLines, [](const Mission* line) { return !line || !line->HasCompleted(); });
        for (const Mission* line : card.Missions())
            if (line && line->HasCompleted() && std::ranges::count(doneLines, Ref(line)) == 0)
                doneLines.push_back(lastLine = line);
    }
    void Show(bool isShown)
    {
        if (!notice || std::exchange(this->isShown, isShown) == isShown)
            return;
        if (isShown)
            onLastLine.Raise(hasPlayedBoss || !lastLine ? "" : lastLine->Description());
        notice->IsStateIn(isShown);
    }

    std::vector<Ref<const Mission>> doneLines;
    Ref<const Mission> lastLine; ///< That came true, be it that it has just opened again.
    bool isShown = false, isDismissed = false, hasPlayedBoss = false;

    DESCRIBE(CardDoneNotice, AgentBehaviour<StoryMission>, (notice, winning, onLastLine), (Dismiss))
};

}
