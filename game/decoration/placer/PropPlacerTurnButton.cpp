#include "framework/input/Vinput.h"
#include "game/decoration/placer/PropPlacer.h"

namespace game {

/// Turns what the placer holds for fingers: at each tap so far that one sees it, and on by small steps while
/// the button is held.
class PropPlacerTurnButton : public Component
{
public:
    std::string buttonName = "PropTurnFar";
    float tapAngle = 45;
    float speed = 180;                       ///< Degrees in a second.
    float holdTime = 0.6f, stepTime = 0.15f; ///< Before the first small step, and before each other one.

    void OnFrame() override
    {
        PropPlacer* placer = PropPlacer::Instance();
        if (!placer)
            return;
        const float now = Time::UnscaledNow();
        if (Vinput::GetButtonDown(buttonName)) {
            if (angleLeft == 0)
                placer->YawAngle(placer->YawAngleSnapped());
            angleLeft += tapAngle;
            nextStepTime = now + holdTime;
        } else if (Vinput::GetButton(buttonName) && now > nextStepTime) {
            angleLeft += placer->snapAngle;
            nextStepTime = now + stepTime;
        }
        const float turn = std::min(angleLeft, speed * Time::Delta());
        placer->YawAngle(placer->YawAngle() + turn);
        angleLeft -= turn;
    }
    void OnDisable() override { angleLeft = 0; }

private:
    float angleLeft = 0, nextStepTime = 0;

    DESCRIBE(PropPlacerTurnButton, Component, (buttonName, tapAngle, speed, holdTime, stepTime))
};

}
