/*
 * Takes in a skin, as content or as an agent's actor, and leads both ways through UpdateDisplay to
 * the base class. UpdateDisplay also clears a flag, by which OnStart knows whether it still has to
 * show the current content or the default.
 */
#pragma once
#include "framework/ui/displays/ContentDisplayer.h"
#include "framework/wiring/agents/Agent.h"
#include "game/entities/skins/UgcSkin.h"

namespace game {

/// Hands a skin to all the displayers of its parts below it.
class UgcSkinDisplayer : public ContentDisplayerRootBehavior<UgcSkin>, public IAgent<UgcSkin>
{
public:
    Ref<UgcSkin> defaultSkin;

    Ref<UgcSkin> Actor() const { return Content() ? Content() : defaultSkin; }
    Ref<UgcSkin> Actor(Of<UgcSkin>) const override { return Actor(); }
    void Actor(Ref<UgcSkin> value) override { UpdateDisplay(value); }
    void UpdateDisplay(Ref<UgcSkin> skin) override
    {
        ContentDisplayerRootBehavior::UpdateDisplay(skin);
        neverUpdatedDisplayYet = false;
    }

    void OnStart() override
    {
        // A skin handed over before the start is not shown again.
        if (neverUpdatedDisplayYet)
            UpdateDisplayOfCurrentContent();
    }

private:
    bool neverUpdatedDisplayYet = true;

    DESCRIBE(UgcSkinDisplayer, ContentDisplayerRootBehavior<UgcSkin>, (defaultSkin),
        ((void(Ref<UgcSkin>))Actor, UpdateDisplay))
};

}
