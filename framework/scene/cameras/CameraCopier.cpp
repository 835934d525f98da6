/*
 * Makes one camera take over the place and field of view of another, at once or gliding. While
 * `sourceCamera` is set, `OnAfterFrame` copies from it. A smooth change clears it first, so that
 * `PassTo` alone moves the view, and sets it again at the end.
 */
#include "framework/scene/cameras/CameraCopier.h"
#include "framework/wiring/time/Tweener.h"

namespace framework {

void CameraCopier::SourceCamera(Camera* value)
{
    if (value == sourceCamera)
        return;
    sourceCamera = value;
    object->SetParent(value ? value->transform : nullptr);
}

void CameraCopier::OnAuthored()
{
    if (!destCamera)
        destCamera = GetBelow<Camera>();
}

void CameraCopier::OnStart()
{
    // The main camera is the last resort, after the one `OnAuthored` found.
    if (!destCamera)
        destCamera = Camera::Main();
}

void CameraCopier::OnAfterFrame()
{
    if (!sourceCamera)
        return;
    transform->PositionAndRotation(sourceCamera->transform->Position(), sourceCamera->transform->Rotation());
    if (destCamera)
        destCamera->FieldOfView(sourceCamera->FieldOfView());
}

void CameraCopier::SmoothChangeCopySource(const SmoothChangeCopySourceSetting& setting)
{
    SourceCamera(nullptr);
    // `PassTo` takes the setting by value, because the coroutine outlives this call and its
    // reference.
    RestartRoutine("PassTo", PassTo(setting));
}

// As a child of the new camera, it comes along with its moves from the start.
Routine CameraCopier::PassTo(SmoothChangeCopySourceSetting setting)
{
    if (!setting.sourceCamera)
        co_return;
    object->SetParent(setting.sourceCamera->transform);
    // The offset from the new camera shrinks to nothing: an offset of 4 is 3 at a progress of
    // 0.25.
    const Vec3 position = transform->LocalPosition();
    const Quat rotation = transform->LocalRotation();
    // The difference fades likewise: from 60 to 40 it is 20, giving 50 halfway.
    const float viewBeyond = destCamera ? destCamera->FieldOfView() - setting.sourceCamera->FieldOfView() : 0;
    Tweener tweener(0, 1, setting.time, setting.easeType);
    while (!tweener.IsCompleted()) {
        co_await NextFrame();
        tweener.TimeElapsed(tweener.TimeElapsed() + Time::Delta());
        const float progress = Clamp01(tweener.Value());
        transform->LocalPosition(position * (1 - progress));
        transform->LocalRotation(Slerp(rotation, Quat(), progress));
        // The source's own angle is read each frame, so its zooming is followed.
        if (destCamera)
            destCamera->FieldOfView(viewBeyond * (1 - progress) + setting.sourceCamera->FieldOfView());
    }
    SourceCamera(setting.sourceCamera);
}

/// Toolbox: Gives a copier another camera whenever it is enabled.
class CameraCopierSourceChanger : public Component
{
public:
    Ref<CameraCopier> cameraPropertiesCopier;
    CameraCopier::SmoothChangeCopySourceSetting sourceSetting;
    bool useSmoothChange = true;

    void OnEnable() override
    {
        // Without smoothing, the time and ease of the setting are not used.
        if (useSmoothChange)
            cameraPropertiesCopier->SmoothChangeCopySource(sourceSetting);
        else
            cameraPropertiesCopier->SourceCamera(sourceSetting.sourceCamera);
    }

    DESCRIBE(CameraCopierSourceChanger, Component, (cameraPropertiesCopier, sourceSetting, useSmoothChange))
};

}
