/*
 * Holds two helpers for cameras. One reports a camera's field of view as a number on a scale from
 * 0 to 180, with the main camera as its default. The other sets the viewport whenever the screen's
 * shape changes, so that the picture stays between its smallest and largest aspect ratio.
 */
#include "engine/rendering/Camera.h"
#include "engine/system/Screen.h"
#include "framework/values/NumberSync.h"

namespace framework {

/// How wide a camera sees; the main one, if none is given.
class CameraNumberSync : public AgentNumberSyncBase<Camera>
{
public:
    enum class NumberType
    {
        FieldOfView = 0
    };
    NumberType numberType = NumberType::FieldOfView;

    using NumberBehaviour::MaxValueAsFloat, NumberBehaviour::MinValueAsFloat;
    float MaxValueAsFloat() const override { return 180; }
    float MinValueAsFloat() const override { return 0; }

protected:
    Held<Camera> DefaultActor() const override { return Camera::Main(); }
    float SyncValue() const override
    {
        const Ref<Camera> camera = Actor();
        return camera ? camera->FieldOfView() : 0;
    }

    DESCRIBE(CameraNumberSync, AgentNumberSyncBase<Camera>, (numberType))
};
DESCRIBE_ENUM(CameraNumberSync::NumberType, FieldOfView)

/// Leaves bars free on screens that are wider or narrower than its picture may be.
class ConstraintCameraAspectRatio : public Component
{
public:
    using Requires = Classes<Camera>;
    struct AspectRatioSetting
    {
        int width = 16, height = 9;

        float AspectRatio() const { return static_cast<float>(width) / static_cast<float>(height); }

        DESCRIBE(AspectRatioSetting, void, (width, height))
    };
    AspectRatioSetting minAspectRatio{16, 10};
    AspectRatioSetting maxAspectRatio{2, 1};

    void OnFrame() override
    {
        const float aspect = static_cast<float>(Screen::Width()) / static_cast<float>(Screen::Height());
        // The stored ratio starts at 0, which no screen has, so the first frame sets the viewport.
        if (std::exchange(lastScreenAspectRatio, aspect) == aspect)
            return;
        // A 4:3 screen is narrower than 16:10 and uses 1.333 / 1.6 = 0.833 of its height, with
        // equal bars above and below. One of 2.5 is wider than 2:1 and uses 2 / 2.5 = 0.8 of its
        // width.
        const float height = std::min(aspect / minAspectRatio.AspectRatio(), 1.0f);
        const float width = std::min(maxAspectRatio.AspectRatio() / aspect, 1.0f);
        Get<Camera>()->Viewport({(1 - width) / 2, (1 - height) / 2, width, height});
    }

private:
    float lastScreenAspectRatio = 0;

    DESCRIBE(ConstraintCameraAspectRatio, Component, (minAspectRatio, maxAspectRatio))
};

}
