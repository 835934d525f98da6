// Sprites that change with what has been saved.
#include "framework/values/SpriteDisplayer.h"
#include "game/common/data/ObjectBySavableDictionary.h"

namespace game {

/// Toolbox.
struct SpriteBySavableDictionary : ObjectBySavableDictionary<Sprite>
{
    DESCRIBE(SpriteBySavableDictionary, ObjectBySavableDictionary, ())
};

/// Toolbox: The sprite of the first saved value that is set, or else its default one.
class SpriteBySavableDictionaryAsset : public DataAsset
{
public:
    Ref<engine::Sprite> defaultSprite;
    SpriteBySavableDictionary spriteBySavableDict;

    engine::Sprite* Sprite() const
    {
        engine::Sprite* active = spriteBySavableDict.ActiveObject();
        return active ? active : defaultSprite.Get();
    }

    DESCRIBE(SpriteBySavableDictionaryAsset, DataAsset, (defaultSprite, spriteBySavableDict), (Sprite))
};

/// Toolbox: Shows such a sprite, and another as soon as the saved values say so.
class SpriteBySavableDisplayer : public Component
{
public:
    Ref<SpriteBySavableDictionaryAsset> spriteAsset;

    void UpdateDisplay()
    {
        if (spriteAsset)
            SpriteDisplayer(object, false).Sprite(spriteAsset->Sprite());
    }

    void OnEnable() override
    {
        UpdateDisplay();
        if (spriteAsset)
            spriteAsset->spriteBySavableDict.AddSavableValueChanged(
                this, &SpriteBySavableDisplayer::OnValueChanged);
    }
    void OnDisable() override
    {
        if (spriteAsset)
            spriteAsset->spriteBySavableDict.RemoveSavableValueChanged(
                this, &SpriteBySavableDisplayer::OnValueChanged);
    }

private:
    void OnValueChanged(Savable<int>*, int) { UpdateDisplay(); }

    DESCRIBE(SpriteBySavableDisplayer, Component, (spriteAsset), (UpdateDisplay))
};

}
