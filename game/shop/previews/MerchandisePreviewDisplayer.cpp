// How a merchandise is pictured in the interface.
#include "engine/rendering/Material.h"
#include "engine/rendering/Texture.h"
#include "engine/ui/graphics/UiImage.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/values/ColorDisplayer.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/Materials.h"
#include "framework/wiring/agents/Agent.h"
#include "game/hashtags/looks/MaterialHashtag.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/shop/previews/MerchandiseOrGameEntityPreviewImageRenderer.h"

namespace game {

/// Shows its merchandise by its picture, else by its piece of interface, else by a photo.
class MerchandisePreviewDisplayer : public AgentBehaviour<Merchandise>
{
public:
    // The object of this transform is switched on just while there is a sprite.
    Ref<Transform> spriteRoot;
    Ref<UiImage> spriteImage;
    Ref<TemplateSpawner> uiTemplateSpawner;
    // Switched on when neither a sprite nor a piece of interface is at hand.
    Ref<SceneObject> imageRenderer;

    // Picks one of the three ways in a fixed order and switches the others off. With no actor all
    // of them are off.
    void UpdateDisplay()
    {
        Sprite* sprite = actor ? actor->previewInfo.sprite : nullptr;
        // The template is asked for only when there is no sprite, so a merchandise that has both
        // shows its sprite.
        SceneObject* uiTemplate = actor && !sprite ? actor->previewInfo.UiTemplate() : nullptr;
        if (spriteRoot)
            spriteRoot->object->Active(sprite);
        if (spriteImage)
            spriteImage->Sprite(sprite);
        // The former piece goes in every case, even if the same template is spawned again. The
        // exchange clears the reference, so a later update can't destroy it twice.
        Destroy(std::exchange(uiInstance, nullptr));
        if (uiTemplate && uiTemplateSpawner) {
            uiInstance = uiTemplateSpawner->SpawnTemplate(uiTemplate);
            // Hands the merchandise on to the agents inside the new piece, which would otherwise
            // have no actor to show.
            SetActorToChildren(uiInstance, actor);
        }
        if (imageRenderer)
            imageRenderer->Active(actor && !sprite && !uiTemplate);
    }

    void OnStart() override { UpdateDisplay(); }

private:
    void OnActorChanged(Ref<Merchandise> previous) override
    {
        // The display is refreshed after the base class has dealt with the change.
        AgentBehaviour::OnActorChanged(previous);
        UpdateDisplay();
    }

    Ref<SceneObject> uiInstance;

    DESCRIBE(MerchandisePreviewDisplayer, AgentBehaviour<Merchandise>,
        (spriteRoot, spriteImage, uiTemplateSpawner, imageRenderer), (UpdateDisplay))
};

/// Lets the live picture take the place of the photo beside it while the previewer shows the same thing.
class LivePhoto : public Component
{
public:
    using Requires = Classes<RawImage, MerchandiseOrGameEntityPreviewImageRenderer>;
    // Has to be set, as each change of the preview switches it on or off.
    Ref<RawImage> live;

    void OnStart() override
    {
        if (MerchandisePreviewer* previewer = MerchandisePreviewer::Instance())
            previewer->PreviewChanged.Add(this, &LivePhoto::OnPreviewChanged);
    }

private:
    // Switches exactly one way: the live image is on while the previewer is live with this photo's
    // merchandise, and the photo may be on only when the live image is off.
    void OnPreviewChanged(MerchandisePreviewer* previewer)
    {
        const auto& photo = *Get<MerchandiseOrGameEntityPreviewImageRenderer>();
        const bool isLive =
            previewer->IsLive() && previewer->PreviewMerchandise() == photo.target.Merchandise();
        live->Enabled(isLive);
        // The photo also stays off until its renderer has a picture, so there is no image without
        // a texture in the meantime.
        Get<RawImage>()->Enabled(!isLive && photo.PreviewImage());
    }

    DESCRIBE(LivePhoto, Component, (live))
};

/// Shows the colour and pattern of the paint that its merchandise is.
class MerchandiseUiPreview : public AgentBehaviour<Merchandise>
{
public:
    std::vector<Ref<ColorDisplayer>> mainColorDisplayers;
    std::vector<Ref<RawImage>> mainTextureImages, emissionTextureImages;
    std::vector<Ref<ColorDisplayer>> emissionColorDisplayers; ///< Off for what doesn't glow.
    // On when there is a pattern or a glow pattern, off for plain colours.
    Ref<BoolBehaviour> syncHasTexture;

    // Reads everything from the first paint found and pushes it to the displayers. It runs without
    // a paint as well, so the look of a former actor is overwritten.
    void UpdatePreview()
    {
        const Material* paint = Paint();
        Texture *pattern = GetTextureFallbackToMain(paint, {}), *glowPattern = GetEmissionTexture(paint);
        const Vec2 offset = GetTextureOffsetFallbackToMain(paint, {});
        // Without a paint the scale is 1 by 1, which keeps the part at the full size of the
        // texture.
        const Vec2 scale = paint ? GetTextureScaleFallbackToMain(paint, {}) : Vec2{1, 1};
        // Offset and scale of the material become a UV rectangle: an offset of {0.5, 0} with a
        // scale of {2, 2} starts halfway across and spans two texture widths and heights. The glow
        // pattern shares it.
        const Rect part{offset.x, offset.y, scale.x, scale.y};
        const Color glow = GetEmissionColor(paint);

        for (ColorDisplayer* displayer : mainColorDisplayers)
            if (displayer)
                displayer->Display(GetColorFallbackToMain(paint, {}));
        Show(mainTextureImages, pattern, part);
        Show(emissionTextureImages, glowPattern, part);
        for (ColorDisplayer* displayer : emissionColorDisplayers)
            if (displayer) {
                // Shown opaque, whatever alpha the emission colour has.
                displayer->Display({glow.r, glow.g, glow.b, 1});
                // Compares the squared length, so the limit is a length of 0.00001. Black is
                // switched off, while a red of 0.001 gives 0.000001 and stays on.
                displayer->object->Active(Vec3{glow.r, glow.g, glow.b}.LengthSquared() >= 1e-10f);
            }
        BoolBehaviour::Set(syncHasTexture, pattern || glowPattern);
    }

    void OnStart() override { UpdatePreview(); }

private:
    void OnActorChanged(Ref<Merchandise> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        UpdatePreview();
    }

    // The first material hashtag in the list wins; later ones are not looked at.
    const Material* Paint() const
    {
        if (actor)
            for (Hashtag* hashtag : actor->Hashtags())
                if (auto* paint = hashtag ? hashtag->As<MaterialHashtag>() : nullptr)
                    return paint->Material();
        return nullptr;
    }

    static void Show(const std::vector<Ref<RawImage>>& images, Texture* texture, Rect part)
    {
        // Null entries are skipped, so the lists may have gaps.
        for (RawImage* image : images)
            if (image) {
                image->Texture(texture);
                image->UvRect(part);
            }
    }

    DESCRIBE(MerchandiseUiPreview, AgentBehaviour<Merchandise>,
        (mainColorDisplayers, mainTextureImages, emissionTextureImages, emissionColorDisplayers,
            syncHasTexture),
        (UpdatePreview))
};

}
