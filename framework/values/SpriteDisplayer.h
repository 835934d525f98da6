#pragma once
#include "engine/rendering/SpriteRenderer.h"
#include "engine/ui/graphics/UiImage.h"
#include "framework/Framework.h"

namespace framework {

/// Puts a sprite on an object's image, and on its sprite renderer.
class SpriteDisplayer
{
public:
    SpriteDisplayer() = default;
    /// Overriding leaves the image's own sprite as it was.
    SpriteDisplayer(SceneObject* target, bool setImageOverrideSprite);

    engine::Sprite* Sprite() const;
    void Sprite(engine::Sprite* value);

private:
    Ref<UiImage> targetImage;
    Ref<SpriteRenderer> targetSpriteRenderer;
    bool setImageOverrideSprite = false;
};

/// Toolbox: Shows a sprite on its object or another one.
class SpriteDisplayerBehaviour : public Component
{
public:
    Ref<SceneObject> target; ///< None: its own object.
    bool setImageOverrideSprite = false;

    SpriteDisplayer& Displayer() const;
    engine::Sprite* Sprite() const { return Displayer().Sprite(); }
    void Sprite(engine::Sprite* value) { Displayer().Sprite(value); }
    /// Shows the object if it is a sprite, else none.
    void SetSpriteByObject(EngineObject* thing) { Sprite(thing ? thing->As<engine::Sprite>() : nullptr); }

private:
    mutable std::optional<SpriteDisplayer> displayer;

    DESCRIBE(SpriteDisplayerBehaviour, Component, (target, setImageOverrideSprite),
        ((void(engine::Sprite*))Sprite, SetSpriteByObject))
};

}
