#pragma once
#include "engine/core/Component.h"
#include "game/Game.h"

namespace game {

class BossReadCharGroup;

/// Base of what puts the letters of the group beside it in their places, whenever it has a new text.
class BossReadCharLayout : public Component
{
public:
    float charSize = 0.5f; ///< Of a letter's cell, along X and Z.

    BossReadCharGroup* CharGroup() const;
    bool IsUpdatingLayout() const { return isUpdatingLayout; }

    void OnEnable() override;
    void OnDisable() override;

protected:
    virtual Routine DoUpdateLayout() = 0;

private:
    void HandleTextUpdated(BossReadCharGroup*) { RestartRoutine("UpdateLayout", UpdateLayout()); }
    Routine UpdateLayout();

    bool isUpdatingLayout = false;

    DESCRIBE(BossReadCharLayout, Component, (charSize), (CharGroup, IsUpdatingLayout))
};

}
