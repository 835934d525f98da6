#pragma once
#include "game/Game.h"

namespace game {

/// Says which objects count for the component beside it.
class SceneObjectFilter : public Component
{
public:
    bool inverseResult = false;

    bool IsValid(const SceneObject* target) const { return IsValidInNormal(target) != inverseResult; }

protected:
    virtual bool IsValidInNormal(const SceneObject* target) const = 0;

    DESCRIBE(SceneObjectFilter, Component, (inverseResult))
};

}
