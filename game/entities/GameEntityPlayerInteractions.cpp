/*
 * Finds out whether players hold or kick a prop by asking all of them, and counts no hands itself.
 * A hand's report first raises the event for that hand and then has the held state worked out
 * afresh, so nothing changes while another hand still holds the prop. Kicks are looked up once a
 * frame at most.
 */
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/player/Players.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/limbs/PlayerFeetController.h"

namespace game {

void GameEntityPlayerInteractions::HasPicked(bool value)
{
    // The new state is stored before listeners hear of it, and setting the same state again raises
    // nothing.
    if (std::exchange(hasPicked, value) != value)
        PickStateChanged.Raise(myEntity);
}

bool GameEntityPlayerInteractions::IsBeingKicked()
{
    if (std::exchange(lastUpdateFrame, Time::FrameCount()) == Time::FrameCount())
        return isKicking;
    isKicking = myEntity && std::ranges::any_of(Players::Instances(), [&](const Ref<Player>& player) {
        PlayerFeetController* feet = player ? player->FeetController() : nullptr;
        return feet && feet->IsKicking(myEntity);
    });
    return isKicking;
}

void GameEntityPlayerInteractions::OnPicked(PlayerObjectPicker* picker)
{
    Picked.Raise(myEntity, picker);
    UpdateHasPicked();
}

void GameEntityPlayerInteractions::OnDropped(PlayerObjectPicker* picker)
{
    Dropped.Raise(myEntity, picker);
    UpdateHasPicked();
}

void GameEntityPlayerInteractions::UpdateHasPicked()
{
    HasPicked(std::ranges::any_of(Players::Instances(), [&](const Ref<Player>& player) {
        PlayerObjectsPicker* picker = player ? player->ObjectsPicker() : nullptr;
        return picker && picker->HasPicked(myEntity);
    }));
}

}
