#include "framework/input/Vinput.h"
#include "game/player/Player.h"
#include "game/player/input/MouseInputStates.h"
#include "game/player/input/PlayerInputDriveCar.h"

namespace game {

/// Sends him to the thing whose label a finger has tapped, through doors if need be, until the stick says
/// otherwise.
class PlayerGoesToTappedLabel : public Component
{
public:
    MoveInput moveInput;

    void GoTo(Vec2 screenPoint) { moveInput.GoToLabelAt(screenPoint); }

    void OnFrame() override
    {
        if (InputMethodDetector::CurrentInput() != InputMethod::Touch)
            return;
        const int id = moveInput.playerInput ? moveInput.playerInput->player->Id() : 0;
        if (Vinput::GetAxis2D(id, "Horizontal", "Vertical", true) != Vec2())
            moveInput.Forget();
        moveInput.GoOn();
    }
    void OnDisable() override { moveInput.Forget(); }

private:
    DESCRIBE(PlayerGoesToTappedLabel, Component, (moveInput), (GoTo))
};

}
