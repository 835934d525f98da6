/*
 * Orders a still picture of the target from the shared previewer, again each time the target
 * changes while enabled. The request goes into the previewer's queue, and the finished picture
 * comes back through RenderImageCompleted, which is matched by requestor.
 */
#include "game/shop/previews/MerchandiseOrGameEntityPreviewImageRenderer.h"

#include "engine/rendering/Texture.h"
#include "game/entities/GameEntity.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

using ImageRenderer = MerchandiseOrGameEntityPreviewImageRenderer;

void ImageRenderer::PreviewImage(Texture* value)
{
    if (value == previewImage)
        return;
    // Listeners hear of the new picture before the old one is destroyed, so they can let go of it
    // in time.
    const Ref<Texture> before = std::exchange(previewImage, value);
    previewImageChanged.Raise(value);
    DestroyNow(before);
}

void ImageRenderer::RenderPreviewImage()
{
    // Withdraws the earlier request first, so this never has two waiting in the queue.
    StopRenderingPreviewImage();
    MerchandisePreviewer* previewer = MerchandisePreviewer::Instance();
    if (!previewer || target.IsEmpty())
        return;
    if (logInfo)
        Log::Info(this, "Render preview image for {0}", target);
    deliveries = previewer->RenderImageCompleted.Add(
        [this](MerchandisePreviewer*, const auto& request) { HandlePreviewerRenderImageCompleted(request); });
    previewer->RenderImageFor(target, this, resolution);
}

void ImageRenderer::StopRenderingPreviewImage()
{
    deliveries.reset();
    if (MerchandisePreviewer* previewer = MerchandisePreviewer::Instance())
        previewer->RemoveRenderRequestsBy(this);
}

void ImageRenderer::HandlePreviewerRenderImageCompleted(const MerchandisePreviewer::RenderRequest& request)
{
    // The event reaches all renderers that are waiting, not just the one that asked.
    if (request.requestor != this)
        return;
    deliveries.reset();
    PreviewImage(request.renderedImage);
    if (logInfo)
        Log::Info(this, "Recieved render image {0} for {1}", request.renderedImage, target);
}

void ImageRenderer::OnEnable()
{
    targetChanges = target.Changed.Add([this](MerchandiseOrGameEntity*) { RenderPreviewImage(); });
    RenderPreviewImage();
}

void ImageRenderer::OnDisable()
{
    // Stops listening and withdraws the request before clearing the picture, so no late delivery
    // can fill it again.
    targetChanges.reset();
    StopRenderingPreviewImage();
    PreviewImage(nullptr);
}

}
