#pragma once
#include "engine/rendering/Light.h"
#include "game/Game.h"

namespace game {

/// A lamp that flickers from time to time, until somebody breaks it.
class FlickeringLamp : public Component
{
public:
    Ref<Light> light; // stored fields: plain public members with their defaults
    float brightness = 1;
    BoundEvent<> onBroken;

    void Break(); // operations: what scenes, events and code may call
    float Brightness() const { return brightness; }
    void Brightness(float value);

    void OnEnable() override; // hooks: only those it needs

private:
    Routine Flicker(); // state of the running game is private
    bool isBroken = false;

    DESCRIBE(FlickeringLamp, Component, (light, brightness, onBroken), (Break, (void(float))Brightness))
};

}
