#pragma once
#include "engine/rendering/Camera.h"
#include "framework/RunOrder.h"
#include "framework/wiring/time/Easing.h"

namespace framework {

/// Toolbox: Looks through the eyes of another camera, and passes softly from one to the next.
class CameraCopier : public Component
{
public:
    static constexpr int runOrder = RunOrder::cameraCopiers;

    struct SmoothChangeCopySourceSetting
    {
        Ref<Camera> sourceCamera;
        float time = 1;
        EaseType easeType = EaseType::easeInOutCubic;

        DESCRIBE(SmoothChangeCopySourceSetting, void, (sourceCamera, time, easeType))
    };

    Ref<Camera> sourceCamera;
    /// What sees as the source does; if none is named, one nearby or else the main camera.
    Ref<Camera> destCamera;

    /// None while it passes to another one.
    Camera* SourceCamera() const { return sourceCamera; }
    void SourceCamera(Camera* value);
    void SmoothChangeCopySource(const SmoothChangeCopySourceSetting& setting);

    void OnAuthored() override;
    void OnStart() override;
    void OnAfterFrame() override;

private:
    Routine PassTo(SmoothChangeCopySourceSetting setting);

    DESCRIBE(CameraCopier, Component, (sourceCamera, destCamera), ((void(Camera*))SourceCamera))
};

}
