/*
 * Watches which boss play is running and, whenever that changes, restarts a routine that removes
 * the previous mission, shows the title card, waits for it to end and creates the new mission.
 * Only then is the player told that the display is ready. The frame check and the routine share
 * displayingSetting: the first writes it, the second reads it. The panel of the mission is in only
 * while a mission is displayed and its progress is below 1.
 */
#include "framework/languages/LocalizedTextDisplayer.h"
#include "framework/wiring/TransitionManager.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/missions/MissionComposite.h"
#include "game/stories/displays/MissionDisplayer.h"
#include "game/stories/play/BossPlay.h"
#include "game/stories/play/BossPlayer.h"

namespace game {

/// Announces each boss with a card, shows what there is to do in it, and only then lets it begin.
class BossPlayerUiController : public Component
{
public:
    Ref<LocalizedTextDisplayer> cardBackTitleDisplayer;
    Ref<RoutineCommandBehavior> displayCardCommand;
    Ref<MissionCompositeDisplayer> missionDisplayer;
    Ref<TransitionManager> missionDisplayerTransition;

    Mission* DisplayingMission() const { return missionDisplayer ? missionDisplayer->Mission() : nullptr; }

    void OnFrame() override
    {
        const BossPlayer* player = BossPlayer::FindFromCurrentGameMission();
        if (const auto playing = player ? player->PlayingBossPlay() : nullptr; playing != displayingSetting) {
            // Stored before the routine starts: the routine reads it, and the next frame must find
            // no difference, or the card would start anew in every frame.
            displayingSetting = playing;
            RestartRoutine("DisplayBossMissionUi", DisplayBossMissionUi());
        }
        if (missionDisplayerTransition)
            missionDisplayerTransition->IsStateIn(DisplayingMission() && DisplayingMission()->Progress() < 1);
    }

private:
    Routine DisplayBossMissionUi()
    {
        // The displayed mission was created further down by this routine, so it is also destroyed
        // here. A mission can only be found through missionDisplayer, which is therefore set
        // inside this block.
        if (const Mission* old = DisplayingMission()) {
            Destroy(old->object);
            missionDisplayer->Mission(nullptr);
        }
        // When a play ends without another, the routine only clears up.
        if (!displayingSetting)
            co_return;

        if (cardBackTitleDisplayer)
            cardBackTitleDisplayer->Text(displayingSetting->title);
        if (displayCardCommand)
            displayCardCommand->StopAndExecute();
        // Ends at once if there is no card command.
        co_await While([this] { return displayCardCommand && displayCardCommand->IsExecuting(); });
        if (missionDisplayer)
            missionDisplayer->Mission(displayingSetting->CreateMission());
        // Looked up anew, as the wait may have lasted many frames and the player may have changed
        // or gone.
        if (BossPlayer* player = BossPlayer::FindFromCurrentGameMission())
            player->SetUiIsReadyForPlayingSetting();
    }

    std::shared_ptr<BossPlay> displayingSetting;

    DESCRIBE(BossPlayerUiController, Component,
        (cardBackTitleDisplayer, displayCardCommand, missionDisplayer, missionDisplayerTransition),
        (DisplayingMission))
};

}
