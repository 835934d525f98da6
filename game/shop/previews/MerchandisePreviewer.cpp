/*
 * Shows one prop in front of a camera, and uses the same stage for still pictures. Requests wait
 * in a queue that a single routine works through: it remembers the live target, shows each
 * requested one for a frame, takes its picture and announces it, then puts the live target back.
 * Setting the live target during such a run just replaces the remembered one. What is on stage is
 * held by the dummy's target, and each update of the stage ends with PreviewChanged.
 */
#include "game/shop/previews/MerchandisePreviewer.h"

#include "engine/rendering/Camera.h"
#include "engine/rendering/Quality.h"
#include "engine/system/Reset.h"
#include "engine/system/Screen.h"
#include "framework/wiring/Singletons.h"
#include "framework/wiring/agents/Agent.h"
#include "game/entities/copies/GameEntityDummy.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

static ObjectInstanceFinder<MerchandisePreviewer> finder;
static const ResetAtStart forget{[] { finder.Refresh(); }};

std::string MerchandisePreviewer::RenderRequest::ToString() const
{
    return Strings::Format("{0}:(target = {1}, requestor = {2}, image = {3})", "RenderRequest", imageTarget,
        requestor, renderedImage);
}

MerchandisePreviewer* MerchandisePreviewer::Instance() { return finder.Instance(); }

Merchandise* MerchandisePreviewer::PreviewMerchandise() const
{
    return gameEntityDummy ? gameEntityDummy->Target().Merchandise() : nullptr;
}

GameEntity* MerchandisePreviewer::PreviewGameEntity() const
{
    return gameEntityDummy ? gameEntityDummy->Target().GameEntity() : nullptr;
}

// A remembered target marks a run of stills. Outside of one, both parts are compared, so setting
// what is already shown has no effect.
void MerchandisePreviewer::PreviewMerchandiseOrGameEntity(const MerchandiseOrGameEntity& value)
{
    // While still pictures are taken, the live one has to wait for its turn.
    if (targetBeforeRequests)
        targetBeforeRequests = value;
    else if (value.Merchandise() != PreviewMerchandise() || value.GameEntity() != PreviewGameEntity())
        Show(value);
}

// Copying into the dummy's target keeps its listeners. The update follows even if the target is
// the same, because the length of the queue also decides on children and camera.
void MerchandisePreviewer::Show(const MerchandiseOrGameEntity& target)
{
    if (!gameEntityDummy)
        return;
    gameEntityDummy->Target().CopyFrom(target);
    UpdatePreview();
}

bool MerchandisePreviewer::HasPreviewEntity() const
{
    return gameEntityDummy && !gameEntityDummy->Target().IsEmpty();
}

// Goes by the merchandise alone, so an entity set as live target doesn't count.
bool MerchandisePreviewer::NeedToRenderPreviewImage() const
{
    return PreviewMerchandise() && PreviewMerchandise()->previewInfo.NeedToRenderPreviewImage();
}

RenderTexture* MerchandisePreviewer::PreviewTexture() const
{
    return previewCamera ? previewCamera->Target() : nullptr;
}

void MerchandisePreviewer::UpdatePreview()
{
    // Waiting requests keep the stage active even when the live target needs no rendering.
    const bool isInUse = NeedToRenderPreviewImage() || !renderRequests.empty();
    for (SceneObject* child : object->Children())
        child->Active(isInUse);
    // Comes after the children were activated and before the camera, which measures the dummy's
    // entity.
    if (gameEntityDummy && isInUse)
        gameEntityDummy->Initialize();
    UpdateCamera();
    PreviewChanged.Raise(this);
}

void MerchandisePreviewer::UpdateCamera()
{
    if (!previewCamera || !gameEntityDummy)
        return;
    GameEntity* copy = gameEntityDummy->DummyGameEntity();
    // During stills the camera is off and TakePicture renders by hand, so it draws no frames of
    // its own.
    previewCamera->Enabled(copy && renderRequests.empty());
    // The distance is read from a curve by the diagonal of the bounds: a size of 3 by 4 by 0 is
    // looked up at 5.
    if (copy)
        previewCamera->transform->LocalPosition(
            {0, 0, cameraDistanceByBounds.Evaluate(copy->GetBoundsSafely().Size().Length())});
}

void MerchandisePreviewer::RenderImageFor(
    const MerchandiseOrGameEntity& target, EngineObject* requestor, int resolution)
{
    // Each request is an object of its own, so the queue tells two requests for the same target
    // apart.
    renderRequests.push_back(
        std::make_shared<RenderRequest>(RenderRequest{target, requestor, resolution, {}}));
    StartRendering();
}

void MerchandisePreviewer::RemoveRenderRequestsBy(const EngineObject* requestor)
{
    // Null would otherwise match the requests whose requestor is gone.
    if (!requestor)
        return;
    // This may take away the very request that is being rendered; RenderImage looks for it in the
    // queue again after its wait.
    const size_t removed =
        std::erase_if(renderRequests, [&](const Request& each) { return each->requestor == requestor; });
    if (removed && logInfo)
        Log::Info(this, "Removed {0} requests from requestor {1}", removed, requestor);
}

void MerchandisePreviewer::StartRendering()
{
    // One routine at a time, as all requests share the stage; a running one picks up new requests
    // by itself. A leftover remembered target is also a reason to start, so the live picture
    // returns after a run that was cut short.
    if ((!renderRequests.empty() || targetBeforeRequests) && object->ActiveInHierarchy() &&
        !IsRunning("RenderImages"))
        StartRoutine("RenderImages", RenderImages());
}

Routine MerchandisePreviewer::RenderImages()
{
    do {
        // A target remembered by an earlier, unfinished run is kept, since the dummy may still
        // show one of the requested targets.
        if (!targetBeforeRequests)
            targetBeforeRequests = gameEntityDummy ? gameEntityDummy->Target() : MerchandiseOrGameEntity();
        while (!renderRequests.empty()) {
            // A copy of the shared pointer, which keeps the request alive if it is removed from
            // the queue during the wait.
            const Request request = renderRequests.front();
            if (request->IsValid())
                co_await RenderImage(request);
            else if (logInfo)
                Log::Info(this, "Skip invalid render request: {0}", request);
            // Erased by value, not from the front, because the queue may have changed meanwhile.
            // It stays queued until now so that the stage stays active and the camera off.
            std::erase(renderRequests, request);
            if (logInfo)
                Log::Info(this, "Requests Count = {0}", renderRequests.size());
        }
        // Cleared before showing, so a listener of PreviewChanged that sets a new live target gets
        // it shown and not merely remembered.
        Show(*std::exchange(targetBeforeRequests, {}));
        // Whoever hears that the live picture is back may ask for another still.
        if (!renderRequests.empty())
            co_await NextFrame();
    } while (!renderRequests.empty());
}

Routine MerchandisePreviewer::RenderImage(Request request)
{
    Show(request->imageTarget);
    co_await NextFrame();
    if (RenderTexture* texture = PreviewTexture()) {
        // The bounds may have changed during the frame that passed, so the distance is measured
        // again.
        UpdateCamera();
        // The texture is square and reused between requests, so comparing the width is enough.
        if (const int edge = EdgeFor(*request); texture->Width() != edge) {
            texture->Release();
            texture->Width(edge);
            texture->Height(edge);
            texture->Create();
            if (logInfo)
                Log::Info(this, "Resize preview texture to {0}", edge);
        }
    }
    // Checked before the picture is taken, so no texture is made that nobody would own.
    if (!request->requestor || std::ranges::count(renderRequests, request) == 0) {
        if (logInfo)
            Log::Info(this,
                "{0} completed but the request no longer in queue or the requestor is null. Destroy the "
                "image "
                "to avoid memory leak.",
                request);
        co_return;
    }
    request->renderedImage = TakePicture();
    // Whoever takes the picture from the request owns it from here on; it is null when the camera
    // has no texture.
    RenderImageCompleted.Raise(this, *request);
    if (logInfo)
        Log::Info(this, "{0} completed for {1}.", request, request->requestor);
}

// With a reference height of 1080, a screen of 2160 gives a scale of 2 and turns 256 into 512. If
// the render scale of 0.5 is counted in, the scale is 4 and the edge 1024, before the limits
// apply.
int MerchandisePreviewer::EdgeFor(const RenderRequest& request) const
{
    float scale =
        static_cast<float>(Screen::Height()) / static_cast<float>(std::max(resolutionRefScreenHeight, 1));
    // Screens above and below the reference height have a switch each; a scale that isn't allowed
    // becomes 1.
    if (scale > 1 ? !allowScaleUpByScreenResolution : !allowScaleDownByScreenResolution)
        scale = 1;
    // Applied after those switches, so they don't hold it back.
    if (const RenderSettings* settings = RenderSettings::Current();
        resolutionScaleByRenderScale && settings && settings->renderScale > 0)
        scale /= settings->renderScale;
    const int edge = static_cast<int>(std::ceil(scale * static_cast<float>(request.Resolution())));
    // The minimum is applied last and wins if the two limits contradict each other.
    return std::max(std::min(edge, previewTextureMaxResolution), minResolution);
}

Texture* MerchandisePreviewer::TakePicture()
{
    RenderTexture* texture = PreviewTexture();
    if (!texture)
        return nullptr;
    // Pixels are read from the active render texture, so the preview texture takes that place for
    // the moment and the former one is put back afterwards.
    const Ref<RenderTexture> activeBefore = RenderTexture::Active();
    RenderTexture::Active(texture);
    previewCamera->Render();
    Texture2D* picture = Texture2D::Make(texture->Width(), texture->Height(), alphaEnabled, true);
    picture->wrap = TextureWrap::Clamp;
    picture->ReadPixels({0, 0, texture->Size().x, texture->Size().y});
    picture->Apply();
    RenderTexture::Active(activeBefore);
    return picture;
}

/// Toolbox: Lets scenes choose what the previewer shows.
class MerchandisePreviewerAgent : public AgentBehaviour<MerchandisePreviewer>
{
public:
    // Does nothing while there is no previewer; null clears the preview.
    void SetPreviewMerchandise(Merchandise* merchandise)
    {
        if (MerchandisePreviewer* previewer = Actor())
            previewer->PreviewMerchandise(merchandise);
    }

    void ClearPreviewMerchandise() { SetPreviewMerchandise(nullptr); }

private:
    Ref<MerchandisePreviewer> DefaultActor() const override { return MerchandisePreviewer::Instance(); }

    DESCRIBE(MerchandisePreviewerAgent, AgentBehaviour<MerchandisePreviewer>, (),
        (SetPreviewMerchandise, ClearPreviewMerchandise))
};

/// Toolbox: Tells scenes of the copy that the previewer shows.
class MerchandisePreviewerInfoSync : public Component
{
public:
    GameEntityEvent onPreviewEntityChanged;

    void OnEnable() override
    {
        MerchandisePreviewer* previewer = MerchandisePreviewer::Instance();
        // Raises the present state first, null if there is no previewer, as the subscription tells
        // of later changes only.
        Sync(previewer);
        if (previewer)
            previewer->PreviewChanged.Add(this, &MerchandisePreviewerInfoSync::Sync);
    }

    void OnDisable() override
    {
        if (MerchandisePreviewer* previewer = MerchandisePreviewer::Instance())
            previewer->PreviewChanged.Remove(this, &MerchandisePreviewerInfoSync::Sync);
    }

private:
    void Sync(MerchandisePreviewer* previewer)
    {
        const GameEntityDummy* dummy = previewer ? previewer->gameEntityDummy : nullptr;
        onPreviewEntityChanged.Raise(dummy ? dummy->DummyGameEntity() : nullptr);
    }

    DESCRIBE(MerchandisePreviewerInfoSync, Component, (onPreviewEntityChanged))
};

}
