#include "engine/input/Input.h"
#include "engine/system/Screen.h"
#include "framework/input/Vinput.h"
#include "game/player/input/PlayerInputActionByMouse.h"

namespace game {

/// Lets the mouse beside it lunge: the second press of a double click on the ground holds the button of the
/// dash for as long as it lasts.
class PlayerDashByDoubleClick : public Component
{
public:
    static constexpr int runOrder = RunOrder::inputOverrides;
    using Requires = Classes<PlayerInputActionByMouse>;

    std::string buttonName = "Dash";
    float maxDelay = 0.3f; ///< From press to press.
    float maxDistance =
        0.02f; ///< In heights of the screen: who steers by quick clicks moves the pointer more.

    void OnCreate() override { mouse = Get<PlayerInputActionByMouse>(); }
    void OnFrame() override
    {
        const bool isOnGround = mouse->IsGroundPressed();
        if (isOnGround && Input::MouseDown(0))
            Click();
        isHeld &= isOnGround;
        if (isHeld)
            Vinput::SetButton(buttonName, true);
    }
    void OnDisable() override { isHeld = false; }

private:
    void Click()
    {
        const float way = Distance(Input::MousePosition(), lastPlace) / static_cast<float>(Screen::Height());
        isHeld = Time::UnscaledNow() - lastTime <= maxDelay && way <= maxDistance;
        lastTime = Time::UnscaledNow();
        lastPlace = Input::MousePosition();
        if (isHeld)
            mouse->MeanGround();
    }

    Ref<PlayerInputActionByMouse> mouse;
    float lastTime = -Unlimited;
    Vec2 lastPlace;
    bool isHeld = false;

    DESCRIBE(PlayerDashByDoubleClick, Component, (buttonName, maxDelay, maxDistance))
};

}
