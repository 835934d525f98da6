#include "engine/input/Input.h"
#include "framework/input/Vinput.h"
#include "game/bosses/Boss.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/flow/GameSceneController.h"
#include "game/player/Player.h"
#include "game/player/input/MouseInputStates.h"
#include "game/player/input/PlayerInputDriveCar.h"

namespace game {

/// Sends him to the thing whose label a finger has tapped, through doors if need be, to a labelled thing
/// itself, through the door there or into the ring, or has him take what is loose under the finger, until the
/// stick says otherwise. In a daydream, which is about all that lies there, he goes wherever a finger taps,
/// as by a click.
class PlayerGoesToTappedLabel : public Component
{
public:
    MoveInput moveInput;

    void GoTo(Vec2 place)
    {
        isTapOver = !moveInput.EndClick() &&
            (isOnControl || (!moveInput.GoToLabelled(place) && !moveInput.GoInto(place)));
        if (isTapOver && !isOnControl && Boss::Instance()) {
            moveInput.GoTo(place);
            isTapOver = false;
        }
    }

    void OnFrame() override
    {
        for (const Touch& touch : Input::Touches())
            if (touch.phase == TouchPhase::Began) {
                moveInput.BeginClick(touch.position);
                isOnControl = !ScreenSpace::IsFree({touch.position.x, touch.position.y, 1, 1});
            }
        if (InputMethodDetector::CurrentInput() != InputMethod::Touch)
            return;
        const int id = moveInput.playerInput ? moveInput.playerInput->player->Id() : 0;
        const bool isPushed = Vinput::GetAxis2D(id, "Horizontal", "Vertical", true) != Vec2();
        if (isPushed && isTapOver)
            moveInput.Forget();
        isTapOver |= !isPushed;
        moveInput.GoOn();
    }
    void OnDisable() override
    {
        if (!GameSceneController::IsPaused())
            moveInput.Forget();
    }

private:
    bool isOnControl = false; ///< Where the finger came down, and not where the stick has gone since.
    bool isTapOver = true;    ///< Near an edge of the screen it has pushed the stick as well.

    DESCRIBE(PlayerGoesToTappedLabel, Component, (moveInput), (GoTo))
};

}
