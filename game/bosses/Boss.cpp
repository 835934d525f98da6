/*
 * Takes a boss through its stages. Enabling starts Opening, which hands down the skin, lets the
 * kind build its game and plays the opening command. Being ready starts the play command and lets
 * progress count. OnAfterFrame watches the progress and, once it reaches 1, marks completion and
 * starts Ending.
 */
#include "game/bosses/Boss.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/Singletons.h"
#include "framework/wiring/agents/Agent.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/entities/skins/UgcSkin.h"
#include "game/stories/play/BossPlayer.h"

namespace game {

Routine Boss::Perform(Ref<RoutineCommandBehavior> command)
{
    if (command)
        command->StopAndExecute();
    co_await While([&] { return command && command->IsExecuting(); });
}

Boss* Boss::Instance()
{
    static ObjectInstanceFinder<Boss> finder{"Boss", FindFrequency::Always};
    return finder.Instance();
}

void Boss::Customize(std::optional<std::vector<MerchandiseOrGameEntity>> props,
    std::optional<std::vector<LocalizedText>> hints)
{
    if (props)
        customizeProps = std::move(*props);
    if (hints)
        customizeHints = std::move(*hints);
}

MerchandiseOrGameEntity Boss::GetCustomizeProp(int index, Merchandise* defaultMerchandise) const
{
    // With two props, index 2 or -1 yields the default.
    if (index >= 0 && index < CustomizePropsCount() && !customizeProps[index].IsEmpty())
        return customizeProps[index];
    return defaultMerchandise;
}

LocalizedText Boss::GetHint(int index) const
{
    return index >= 0 && index < std::ssize(customizeHints) ? customizeHints[index] : LocalizedText();
}

void Boss::Skin(UgcSkin* value)
{
    if (value == skin)
        return;
    skin = value;
    HandSkinDown();
}

void Boss::HandSkinDown() const
{
    if (skin)
        IAgent<UgcSkin>::SetActorToChildren(object, skin, true);
}

bool Boss::ReadyToPlay() const { return BoolBehaviour::Get(readyToPlay, false); }

void Boss::ReadyToPlay(bool value)
{
    // Read before the new value is stored, or the play command would never start.
    const bool begins = value && !ReadyToPlay();
    NumberBehaviour::Set(readyToPlay, value, object);
    if (begins && playCommand)
        playCommand->Execute();
}

float Boss::Progress() const
{
    if (!ReadyToPlay())
        return 0;
    // A forced completion also waits until the boss is ready.
    return overrideProgress > 0 ? overrideProgress : GetProgress();
}

bool Boss::HasCompleted() const { return BoolBehaviour::Get(hasCompleted, false); }

void Boss::HasCompleted(bool value)
{
    if (value == HasCompleted())
        return;
    NumberBehaviour::Set(hasCompleted, value, object);
    if (value)
        OnHasCompleted();
}

void Boss::OnAfterFrame()
{
    // Written as a negation so that a progress of NaN doesn't complete either.
    if (HasCompleted() || !(Progress() >= 1))
        return;
    // Set before the ending starts, so that the next frames return early and don't restart it.
    HasCompleted(true);
    RestartRoutine("Ending", Ending());
}

Routine Boss::Opening()
{
    // Whoever loaded the room hands it its props meanwhile.
    co_await NextFrame();
    // A skin set in the scene never went through Skin(), so it reaches the children here.
    HandSkinDown();
    OnSetupCompleted();
    co_await Perform(openingCommand);
    hasFinishedOpening = true;
    // With no player found, the boss makes itself ready; otherwise that is left to others.
    if (!BossPlayer::FindFromCurrentGameMission()) {
        Log::Info(this, "Opening finished but failed to find BossPlayer. Set ReadyToPlay = true.");
        ReadyToPlay(true);
    }
}

Routine Boss::Ending()
{
    co_await Perform(endingCommand);
    hasFinishedEnding = true;
}

}
