/*
 * Renders the source camera into a texture, lays that texture over the screen and lowers its alpha
 * from 1 to 0 while the target camera draws the scene. Being enabled is the run itself: OnEnable
 * starts the routine Fade, whose last step disables the component again. OnDisable then frees the
 * texture and the overlay, so a fade that is cut short cleans up in the same way as a finished
 * one.
 */
#include "engine/rendering/Camera.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/graphics/UiImage.h"
#include "framework/wiring/time/Tweener.h"

namespace framework {

/// Toolbox: Lets the picture of one camera pass into that of another, whenever it is enabled.
class CameraCrossFade : public Component
{
public:
    struct UiSettings
    {
        Ref<Material> rawImageMaterial;
        int overlayImagesCount = 1; ///< More of them cover better where the picture is see-through.
        CanvasMode canvasRenderMode = CanvasMode::Overlay;
        std::string uiCameraTag = "UI Camera"; ///< Of the camera that shows a canvas of mode Camera.

        DESCRIBE(UiSettings, void, (rawImageMaterial, overlayImagesCount, canvasRenderMode, uiCameraTag))
    };

    Ref<Camera> sourceCamera; ///< That beside it, if none is named.
    Ref<Camera> targetCamera;
    float time = 3;
    EaseType easeType = EaseType::easeInOutCubic;
    UiSettings uiSettings;
    BoundEvent<> onCompleted;

    void OnAuthored() override
    {
        if (!sourceCamera)
            sourceCamera = Get<Camera>();
    }
    void OnEnable() override { RestartRoutine("Fade", Fade()); }
    void OnDisable() override
    {
        StopRoutine("Fade");
        // The camera lets go of the texture before it is destroyed, so that it does not draw into
        // a target that is gone.
        if (const Ref<RenderTexture> picture = sourceCamera ? sourceCamera->Target() : nullptr) {
            sourceCamera->Target(nullptr);
            DestroyNow(picture);
        }
        if (overlay)
            Destroy(overlay);
        overlay = nullptr;
    }

private:
    Routine Fade()
    {
        // Has to come before MakeOverlay, which hands this texture to the images.
        sourceCamera->Target(RenderTexture::Make(Screen::Width(), Screen::Height()));
        MakeOverlay();
        targetCamera->object->Active(true);
        targetCamera->Enabled(true);
        Tweener opacity(1, 0, time, easeType);
        while (!opacity.IsCompleted()) {
            // The frame comes first, so the overlay is shown once before its alpha begins to fall.
            // With a time of 3 and easeInOutCubic, alpha is 0.5 after 1.5 seconds.
            co_await NextFrame();
            opacity.TimeElapsed(opacity.TimeElapsed() + Time::Delta());
            for (const Ref<RawImage>& image : images)
                image->Color(Color::White.WithAlpha(opacity.Value()));
        }
        // It stays off after the fade; OnDisable just takes its texture away.
        sourceCamera->Enabled(false);
        if (onCompleted) {
            onCompleted.Raise();
            // The overlay lives one frame longer if somebody listens, since disabling removes it.
            co_await NextFrame();
        }
        Enabled(false);
    }

    void MakeOverlay()
    {
        constexpr int uiLayer = 5, belowAllOthers = -9999;
        overlay = SceneObject::Make(object->Name() + "-CameraCrossFade Canvas");
        overlay->Layer(uiLayer);
        auto* canvas = overlay->Add<Canvas>();
        canvas->Mode(uiSettings.canvasRenderMode);
        // Keeps the fading picture beneath other canvases, so the rest of the interface stays
        // visible.
        canvas->SortingOrder(belowAllOthers);
        if (uiSettings.canvasRenderMode == CanvasMode::Camera)
            FindCamera(*canvas);
        images.clear();
        // With ordinary blending, two images at alpha 0.5 cover 0.75 of what is behind them, one
        // covers 0.5.
        for (int i = 0; i < uiSettings.overlayImagesCount; ++i) {
            SceneObject* part = SceneObject::Make("CameraCrossFade Image", overlay);
            part->Layer(uiLayer);
            auto* image = part->Add<RawImage>();
            image->Material(uiSettings.rawImageMaterial);
            image->Texture(sourceCamera->Target());
            image->RaycastTarget(false);
            auto* rect = static_cast<RectTransform*>(part->transform);
            rect->LocalRotation({});
            rect->LocalScale({1, 1, 1});
            // Anchors in opposite corners and no extra size make the image fill the canvas at
            // whatever size it has.
            rect->AnchorMin({0, 0});
            rect->AnchorMax({1, 1});
            rect->AnchoredPosition({});
            rect->SizeDelta({});
            images.push_back(image);
        }
    }
    void FindCamera(Canvas& canvas) const
    {
        const SceneObject* tagged = Scenes::FirstWithTag(uiSettings.uiCameraTag);
        if (!tagged)
            return;
        canvas.Camera(tagged->Get<Camera>());
        if (!canvas.Camera())
            Log::Warning(this, "Cannot find Canvas camera with tag {0}", uiSettings.uiCameraTag);
    }

    Ref<SceneObject> overlay;
    std::vector<Ref<RawImage>> images;

    DESCRIBE(
        CameraCrossFade, Component, (sourceCamera, targetCamera, time, easeType, uiSettings, onCompleted))
};

}
