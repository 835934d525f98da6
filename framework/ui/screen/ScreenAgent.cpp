/*
 * Puts the sleep and orientation settings of the screen behind methods without parameters, which
 * the description at the end lists for scenes. The component keeps no state of its own: a call
 * goes straight to Screen, so the last one wins, and nothing here restores the former setting on
 * disabling.
 */
#include "engine/system/Screen.h"
#include "framework/Framework.h"

namespace framework {

/// Toolbox: Lets scenes say whether the screen may go dark, and which way up it is.
class ScreenAgent : public Component
{
public:
    void SetSleepTimeoutToNeverSleep() { Screen::Sleep(ScreenSleep::Never); }
    void SetSleepTimeoutToSystemSetting() { Screen::Sleep(ScreenSleep::System); }
    void SetOrientationToAutoRotation() { Screen::Orientation(ScreenOrientation::AutoRotation); }
    void SetOrientationToPortrait() { Screen::Orientation(ScreenOrientation::Portrait); }
    void SetOrientationToLandscapeLeft() { Screen::Orientation(ScreenOrientation::LandscapeLeft); }
    void SetOrientationToLandscapeRight() { Screen::Orientation(ScreenOrientation::LandscapeRight); }

    DESCRIBE(ScreenAgent, Component, (),
        (SetSleepTimeoutToNeverSleep, SetSleepTimeoutToSystemSetting, SetOrientationToAutoRotation,
            SetOrientationToPortrait, SetOrientationToLandscapeLeft, SetOrientationToLandscapeRight))
};

}
