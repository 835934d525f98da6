#pragma once
#include "framework/values/NumberStack.h"
#include "game/Game.h"

namespace game {

/// Makes everything in the house lighter or heavier.
class HouseGravity : public Component
{
public:
    NumberScaler weightScaler;  ///< How much of the change counts, 0 to 1.
    NumberScaler gravityScaler; ///< Times the usual gravity.

    static HouseGravity* Instance();
    /// The world's, as it was when this was first asked.
    static Vec3 DefaultGravity();

    float GravityScale() const { return Lerp(1.0f, gravityScaler.Value(), weightScaler.Value()); }
    NumberScaler& WeightScaler() { return weightScaler; }

    void OnFrame() override;
    void OnDisable() override;

    DESCRIBE(HouseGravity, Component, (weightScaler, gravityScaler), (GravityScale))
};

}
