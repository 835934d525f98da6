#pragma once
#include "framework/Framework.h"

namespace framework {

/// Holds the game still while it is enabled: time stands, and the user interface hears no device.
class HangOnGame : public Component
{
public:
    bool zeroTimeScale = true;
    bool disableUiInput = true;
    BoundEvent<> onEnable, onDisable;

    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<SceneObject> selectedGoBefore;

    DESCRIBE(HangOnGame, Component, (zeroTimeScale, disableUiInput, onEnable, onDisable))
};

}
