#pragma once
#include "framework/RunOrder.h"
#include "framework/input/VinputAction.h"

namespace framework {

/// Moves an axis of the virtual input as long as it is enabled.
class VinputAxisOverride : public Component, public IVinputActionAssetSource
{
public:
    static constexpr int runOrder = RunOrder::inputOverrides;

    int playerId = 0;
    Ref<VinputActionAsset> axisAction;
    std::string axisName = "Horizontal";
    float axisValue = 0;
    bool overrideValue = false; ///< Against all who wrote before; else it adds to them.

    float AxisValue() const { return axisValue; }
    void AxisValue(float value) { axisValue = value; }
    VinputActionAsset* ActionAsset() const override { return axisAction; }

    void OnFrame() override;

    DESCRIBE(VinputAxisOverride, Component, (playerId, axisAction, axisName, axisValue, overrideValue),
        ((void(float))AxisValue, ActionAsset))
};

/// Holds a button of the virtual input, or lets go of it, as long as it is enabled.
class VinputButtonOverride : public Component, public IVinputActionAssetSource
{
public:
    static constexpr int runOrder = RunOrder::inputOverrides;

    int playerId = 0;
    Ref<VinputActionAsset> buttonAction;
    std::string buttonName = "Jump";
    bool button = false;
    bool overrideValue = false;

    bool Button() const { return button; }
    void Button(bool value) { button = value; }
    VinputActionAsset* ActionAsset() const override { return buttonAction; }

    void OnFrame() override;

    DESCRIBE(VinputButtonOverride, Component, (playerId, buttonAction, buttonName, button, overrideValue),
        ((void(bool))Button, ActionAsset))
};

}
