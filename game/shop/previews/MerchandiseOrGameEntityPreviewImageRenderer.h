/*
 * Declares a component that is an agent for two kinds of actor at once and keeps both in a single
 * target. Setting an actor of either kind goes through the target's setters, whose Changed event
 * triggers a new picture while the component is enabled.
 */
#pragma once
#include "framework/wiring/Events.h"
#include "framework/wiring/agents/Agent.h"
#include "game/shop/previews/MerchandisePreviewer.h"

namespace game {

/// Has the previewer take a picture of its merchandise or prop, and owns that while it is enabled.
class MerchandiseOrGameEntityPreviewImageRenderer : public Component,
                                                    public IAgent<Merchandise>,
                                                    public IAgent<GameEntity>
{
public:
    MerchandiseOrGameEntity target;
    // Handed over with each request, so a change takes effect with the next one.
    int resolution = 256;
    TextureEvent previewImageChanged;
    bool logInfo = false;

    // The unnamed tag parameter tells the two getters apart, since overloads can't differ by
    // return type alone.
    Ref<Merchandise> Actor(Of<Merchandise>) const override { return target.merchandise; }
    void Actor(Ref<Merchandise> value) override { SetActor(value.Get()); }
    Ref<GameEntity> Actor(Of<GameEntity>) const override { return target.gameEntity; }
    void Actor(Ref<GameEntity> value) override { SetActor(value.Get()); }
    void SetActor(Merchandise* merchandise) { target.Merchandise(merchandise); }
    void SetActor(GameEntity* gameEntity) { target.GameEntity(gameEntity); }

    Texture* PreviewImage() const { return previewImage; }
    /// Destroys the one before.
    void PreviewImage(Texture* value);
    void RenderPreviewImage();
    void StopRenderingPreviewImage();

    void OnEnable() override;
    void OnDisable() override;

private:
    void HandlePreviewerRenderImageCompleted(const MerchandisePreviewer::RenderRequest& request);

    // Replace it through the setter, which destroys the former picture and raises the event.
    Ref<Texture> previewImage;
    // The first lasts while enabled, the second from a request until its delivery or withdrawal.
    EventToken targetChanges, deliveries;

    DESCRIBE(MerchandiseOrGameEntityPreviewImageRenderer, Component,
        (target, resolution, previewImageChanged, logInfo),
        ((void(Merchandise*))SetActor, (void(GameEntity*))SetActor, RenderPreviewImage,
            StopRenderingPreviewImage, (void(Texture*))PreviewImage))
};

}
