#pragma once
#include "engine/core/Component.h"
#include "game/Game.h"

namespace game {

class Boss;
class GameEntity;

/// Dresses a part of its entity in the pattern of one of the boss's props.
class BossCustomizePropTextureDisplayer : public Component
{
public:
    int propIndex = 0;
    int renderPartIndex = 0;
    bool logInfo = false;

    GameEntity* MyEntity() const;
    int PropIndex() const { return propIndex; }
    void PropIndex(int value);

    void OnEnable() override { RestartRoutine("Display", Display()); }
    void OnDisable() override { StopRoutine("Display"); }

private:
    Routine Display();
    void DressLike(const Boss& boss);

    DESCRIBE(BossCustomizePropTextureDisplayer, Component, (propIndex, renderPartIndex, logInfo),
        ((void(int))PropIndex))
};

}
