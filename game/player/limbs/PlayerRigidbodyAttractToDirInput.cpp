#include "game/player/limbs/PlayerRigidbodyAttractToDirInput.h"
#include "framework/input/Vinput.h"

namespace game {

void PlayerRigidbodyAttractToDirInput::HasInput(bool value)
{
    BoolBehaviour::Set(hasInput, value);
    if (value)
        lastInputTime = Time::Now();
}

bool PlayerRigidbodyAttractToDirInput::AttractButton() const
{
    return player && Vinput::GetButton(player->Id(), AttractButtonName());
}

void PlayerRigidbodyAttractToDirInput::OnFrame()
{
    player = playerFinder.Find(transform);
    if (player && player->InState(PlayerStateTypes::Dashing))
        lastWalkTime = Time::Now();
    if (!attractToDir || !player || player->IsExhausted() || !player->Controllable()) {
        Rest();
        focusStrengthUpdater.Update(false, 0);
        return;
    }
    const Vec2 stick = Vinput::GetAxis2D(player->Id(), horizontalAxisName, verticalAxisName, true);
    if (logInfo)
        Log::Info(Strings::Format("Raw {0} = {1:f2}", "dirInput", stick.Length()), this);
    const bool mayPoint = AttractButton() || !holdAttractButtonToInputDir;
    const Vec2 direction = mayPoint ? stick : Vec2::Zero;
    HasInput(AttractButton() || direction != Vec2::Zero);
    attractToDir->ScreenDirInput(direction);
    attractToDir->AttractStrength(attractOnHasInput && HasInput());
    focusStrengthUpdater.Update(attractToDir->AttractStrength() > 0, stick.Length());
}

void PlayerRigidbodyAttractToDirInput::OnDisable() { Rest(); }

void PlayerRigidbodyAttractToDirInput::Rest()
{
    HasInput(false);
    if (!attractToDir)
        return;
    attractToDir->ScreenDirInput({});
    attractToDir->WorldDirInput({});
    attractToDir->AttractStrength(0);
}

}
