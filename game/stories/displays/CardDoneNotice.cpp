#include "framework/wiring/Events.h"
#include "framework/wiring/TransitionManager.h"
#include "framework/wiring/agents/Agent.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/stories/play/StoryMission.h"

namespace game {

/// Says that a card is won, and by which of its lines, before everything else makes way for the result.
class CardDoneNotice : public AgentBehaviour<StoryMission>
{
public:
    Ref<TransitionManager> notice;
    StringEvent onLastLine; ///< What came true last; nothing after a boss.
    float delay = 0.25f;    ///< He may only tremble, or brush past.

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
        const bool mayBeWon = (card->Enabled() || card->HasCompleted()) && !card->HasGivenUp() && !isInDream;
        if (!mayBeWon || card->Progress() < 1)
            doneSince = Time::Now();
        // Once said it stays, as the card is won a moment later.
        Show(mayBeWon && (isShown || card->HasCompleted() || Time::Now() - doneSince >= delay));
    }

protected:
    void OnActorChanged(Ref<StoryMission> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        doneLines.clear();
        isDismissed = hasPlayedBoss = false;
        Show(false);
    }

private:
    void NoteLines(const StoryMission& card)
    {
        std::erase_if(doneLines, [](const Mission* line) { return !line || !line->HasCompleted(); });
        for (const Mission* line : card.Missions())
            if (line && line->HasCompleted() && std::ranges::count(doneLines, Ref(line)) == 0)
                doneLines.push_back(line);
    }
    void Show(bool isShown)
    {
        if (!notice || std::exchange(this->isShown, isShown) == isShown)
            return;
        if (isShown)
            onLastLine.Raise(hasPlayedBoss || doneLines.empty() ? "" : doneLines.back()->Description());
        notice->IsStateIn(isShown);
    }

    std::vector<Ref<const Mission>> doneLines; ///< In the order in which they came true.
    bool isShown = false, isDismissed = false, hasPlayedBoss = false;
    float doneSince = 0;

    DESCRIBE(CardDoneNotice, AgentBehaviour<StoryMission>, (notice, onLastLine, delay), (Dismiss))
};

}
