#pragma once
#include "framework/values/Ranges.h"
#include "game/entities/life/Life.h"

namespace game {

/// Base of the icons on the phone's screen, whose red number is the hit points of a life.
class PhoneBadge : public Component
{
public:
    RandomRangeInt startLifeRange{{0, 10}};
    Ref<Life> life;

    float Number() const { return life ? life->HitPoints()->Value() : 0; }

protected:
    void DrawNumber();
    /// Adds 1 after each interval, for ever. A life that stays at 0 is switched off.
    Routine Grow(RandomRangeFloat interval);

    DESCRIBE(PhoneBadge, Component, (startLifeRange, life), (Number))
};

/// An icon whose number grows back to what it began with.
class PhoneAppIcon : public PhoneBadge
{
public:
    RandomRangeFloat intervalRange{{0.5f, 3}};

    void OnEnable() override { RestartRoutine("Loop", Grow(intervalRange)); }
    void OnStart() override;
    void OnDisable() override { StopRoutine("Loop"); }

    DESCRIBE(PhoneAppIcon, PhoneBadge, (intervalRange))
};

}
