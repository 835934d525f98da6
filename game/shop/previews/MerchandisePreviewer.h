/*
 * Renders a piece of merchandise or a game entity through a camera, live or as still images on
 * request. The typed setters lead to PreviewMerchandiseOrGameEntity, and PreviewChanged lets
 * others, such as the stages, set themselves up for the new target. Requests for stills wait in
 * renderRequests; until that list is empty IsLive() stays false, so the texture must not be taken
 * for the chosen target. A request names its requestor, by which it can be withdrawn and its
 * finished image recognised.
 */
#pragma once
#include "game/shop/merchandise/MerchandiseOrGameEntity.h"

namespace engine {
class Camera;
class RenderTexture;
class Texture;
}

namespace game {

class GameEntityDummy;

/// The shop's photo studio: it shows one thing live, and takes still pictures of others, one after the other.
class MerchandisePreviewer : public Component
{
public:
    struct RenderRequest
    {
        MerchandiseOrGameEntity imageTarget;
        Ref<EngineObject> requestor;
        int resolution = 256;
        Ref<Texture> renderedImage; ///< Belongs to the requestor once it is delivered.

        /// Pixels along an edge.
        int Resolution() const { return std::max(resolution, minResolution); }
        bool IsValid() const { return requestor && !imageTarget.IsEmpty(); }
        std::string ToString() const;
    };

    // Resolution() lifts smaller wishes to this: 5, 0 or -1 all give 16 pixels, while 300 stays
    // 300.
    static constexpr int minResolution = 16;

    Ref<Camera> previewCamera;
    Ref<GameEntityDummy> gameEntityDummy;
    // A diagonal of 0 puts the camera at z = -2 and one of 3 at z = -12, so bigger things are seen
    // from further back.
    Curve cameraDistanceByBounds{{0, -2}, {3, -12}}; ///< From the diagonal of the thing to the camera's z.
    bool allowScaleUpByScreenResolution = true;
    bool allowScaleDownByScreenResolution = true;
    int resolutionRefScreenHeight = 1080;
    bool resolutionScaleByRenderScale = true;
    int previewTextureMaxResolution = 1024;
    bool alphaEnabled = false;
    bool logInfo = false;

    Event<MerchandisePreviewer*> PreviewChanged;
    // One event serves all requestors, so a listener has to compare the request's requestor or
    // target with its own.
    Event<MerchandisePreviewer*, const RenderRequest&> RenderImageCompleted;

    static MerchandisePreviewer* Instance();

    Merchandise* PreviewMerchandise() const;
    void PreviewMerchandise(Merchandise* value) { PreviewMerchandiseOrGameEntity(value); }
    GameEntity* PreviewGameEntity() const;
    void PreviewGameEntity(GameEntity* value) { PreviewMerchandiseOrGameEntity(value); }
    void PreviewMerchandiseOrGameEntity(const MerchandiseOrGameEntity& value);
    bool HasPreviewEntity() const;
    bool NeedToRenderPreviewImage() const;
    /// Whether its texture shows the merchandise now. While still pictures are taken it shows others.
    bool IsLive() const { return NeedToRenderPreviewImage() && renderRequests.empty(); }
    RenderTexture* PreviewTexture() const;

    bool AllowScaleUpByScreenResolution() const { return allowScaleUpByScreenResolution; }
    void AllowScaleUpByScreenResolution(bool value) { allowScaleUpByScreenResolution = value; }
    bool AllowScaleDownByScreenResolution() const { return allowScaleDownByScreenResolution; }
    void AllowScaleDownByScreenResolution(bool value) { allowScaleDownByScreenResolution = value; }
    void SetPreviewTextureMaxResolution(int resolution) { previewTextureMaxResolution = resolution; }

    /// The picture comes with `RenderImageCompleted`.
    void RenderImageFor(const MerchandiseOrGameEntity& target, EngineObject* requestor, int resolution = 256);
    void RemoveRenderRequestsBy(const EngineObject* requestor);

    void OnEnable() override { StartRendering(); }
    void OnStart() override { UpdatePreview(); }

private:
    using Request = std::shared_ptr<RenderRequest>;

    void Show(const MerchandiseOrGameEntity& target);
    void UpdatePreview();
    void UpdateCamera();
    void StartRendering();
    Routine RenderImages();
    Routine RenderImage(Request request);
    int EdgeFor(const RenderRequest& request) const;
    Texture* TakePicture();

    // Shared, since RenderImage holds its request as well: one removed from this list lives on
    // until the routine lets go of it.
    std::vector<Request> renderRequests;
    // Without a value nothing is set aside, which differs from holding an empty target, as when
    // nothing was shown before.
    std::optional<MerchandiseOrGameEntity> targetBeforeRequests;

    DESCRIBE(MerchandisePreviewer, Component,
        (previewCamera, gameEntityDummy, cameraDistanceByBounds, allowScaleUpByScreenResolution,
            allowScaleDownByScreenResolution, resolutionRefScreenHeight, resolutionScaleByRenderScale,
            previewTextureMaxResolution, alphaEnabled, logInfo),
        ((void(Merchandise*))PreviewMerchandise, (void(GameEntity*))PreviewGameEntity,
            (void(bool))AllowScaleUpByScreenResolution, (void(bool))AllowScaleDownByScreenResolution,
            SetPreviewTextureMaxResolution, HasPreviewEntity, NeedToRenderPreviewImage))
};

}
