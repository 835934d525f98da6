/*
 * Reads and writes a sprite through the image and the sprite renderer that the target carries: a
 * read prefers the image, while a write reaches both. The behaviour builds its displayer on first
 * use and then keeps it, so a target or override flag set after that has no effect.
 */
#include "framework/values/SpriteDisplayer.h"

namespace framework {

SpriteDisplayer::SpriteDisplayer(SceneObject* target, bool setImageOverrideSprite)
    : setImageOverrideSprite(setImageOverrideSprite)
{
    if (!target)
        return;
    targetImage = target->Get<UiImage>();
    targetSpriteRenderer = target->Get<SpriteRenderer>();
}

Sprite* SpriteDisplayer::Sprite() const
{
    if (targetImage)
        return setImageOverrideSprite ? targetImage->ShownSprite() : targetImage->Sprite();
    return targetSpriteRenderer ? targetSpriteRenderer->Sprite() : nullptr;
}

void SpriteDisplayer::Sprite(engine::Sprite* value)
{
    if (targetImage && setImageOverrideSprite)
        targetImage->OverrideSprite(value);
    else if (targetImage)
        targetImage->Sprite(value);
    if (targetSpriteRenderer)
        targetSpriteRenderer->Sprite(value);
}

SpriteDisplayer& SpriteDisplayerBehaviour::Displayer() const
{
    if (!displayer)
        displayer.emplace(target ? target.Get() : object, setImageOverrideSprite);
    return *displayer;
}

}
