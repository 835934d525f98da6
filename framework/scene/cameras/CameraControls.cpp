/*
 * Small components that read or adjust cameras, each working without the others. Those built on an
 * agent base act on a given camera and fall back on the main one, while the ones for aspect ratio
 * and depth act on the camera of their own object. Guide lines are drawn over the whole screen and
 * touch no camera. Work is done in frame, drawing and interface callbacks, or when a scene calls a
 * setter.
 */
#include "engine/rendering/Camera.h"
#include "engine/rendering/DebugLines.h"
#include "engine/system/App.h"
#include "engine/system/Screen.h"
#include "engine/ui/Gui.h"
#include "framework/values/NumberSync.h"

namespace framework {

/// Toolbox: How wide a camera sees; the main one, if none is given.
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

protected:
    Held<Camera> DefaultActor() const override { return Camera::Main(); }
    float SyncValue() const override
    {
        const Ref<Camera> camera = Actor();
        // Without any camera the number reads 0.
        return camera ? camera->FieldOfView() : 0;
    }

    DESCRIBE(CameraNumberSync, AgentNumberSyncBase<Camera>, (numberType))
};
DESCRIBE_ENUM(CameraNumberSync::NumberType, FieldOfView)

/// Toolbox: Leaves bars free on screens that are wider or narrower than its picture may be.
class ConstraintCameraAspectRatio : public Component
{
public:
    using Requires = Classes<Camera>;
    struct AspectRatioSetting
    {
        int width = 16, height = 9;

        // Both numbers are converted before dividing, since whole numbers would turn 16 / 10 into
        // 1.
        float AspectRatio() const { return static_cast<float>(width) / static_cast<float>(height); }

        DESCRIBE(AspectRatioSetting, void, (width, height), (AspectRatio))
    };
    // The narrowest and the widest picture allowed, here 1.6 and 2. The minimum must not exceed
    // the maximum, or a screen between them would get bars on all sides.
    AspectRatioSetting minAspectRatio{16, 10};
    AspectRatioSetting maxAspectRatio{2, 1};

    void OnFrame() override
    {
        const float aspect = static_cast<float>(Screen::Width()) / static_cast<float>(Screen::Height());
        // The viewport is set only when the screen's shape changes, so new limits wait for the
        // next change. The remembered ratio starts at 0, which no real screen has, so the first
        // frame sets it.
        if (std::exchange(lastScreenAspectRatio, aspect) == aspect)
            return;
        // A screen narrower than the minimum loses height, and a wider one than the maximum loses
        // width. At 4:3 the height is 1.333 / 1.6 = 0.833; at 21:9 the width is 2 / 2.333 = 0.857.
        // Between the limits both stay 1.
        const float height = std::min(aspect / minAspectRatio.AspectRatio(), 1.0f);
        const float width = std::min(maxAspectRatio.AspectRatio() / aspect, 1.0f);
        // Half of what is left over goes to each side, which centres the picture: a height of
        // 0.833 starts at 0.083.
        Get<Camera>()->Viewport({(1 - width) / 2, (1 - height) / 2, width, height});
    }

private:
    float lastScreenAspectRatio = 0;

    DESCRIBE(ConstraintCameraAspectRatio, Component, (minAspectRatio, maxAspectRatio))
};

/// Toolbox: Lets scenes say how a camera smooths edges; the main one, if none is given.
class CameraAgent : public AgentBehaviour<Camera>
{
public:
    void SetAntialiasingToNone() { SetAntialiasing(0); }
    void SetAntialiasingToFXAA() { SetAntialiasing(1); }
    void SetAntialiasingToSMAA() { SetAntialiasing(2); }
    void SetAntialiasingToTAA() { SetAntialiasing(3); }
    // The number is cast without a check, so callers must pass 0 to 3, and the order of
    // `Antialiasing` has to match the named methods above.
    void SetAntialiasing(int antialiasingModeValue)
    {
        if (const Ref<Camera> camera = CameraFor("SetAntialiasing", antialiasingModeValue))
            camera->antialiasing = static_cast<Antialiasing>(antialiasingModeValue);
    }
    void SetAntialiasingQualityToLow() { SetAntialiasingQuality(0); }
    void SetAntialiasingQualityToMedium() { SetAntialiasingQuality(1); }
    void SetAntialiasingQualityToHigh() { SetAntialiasingQuality(2); }
    // Takes 0 to 2, from low to high, again cast without a check.
    void SetAntialiasingQuality(int antialiasingQualityValue)
    {
        if (const Ref<Camera> camera = CameraFor("SetAntialiasingQuality", antialiasingQualityValue))
            camera->antialiasingQuality = static_cast<AntialiasingQuality>(antialiasingQualityValue);
    }

protected:
    Held<Camera> DefaultActor() const override { return Camera::Main(); }

private:
    // Looks up the camera for both setters and logs a warning with the failed operation and value
    // if there is none, so they need only test the result.
    Ref<Camera> CameraFor(const char* operation, int value)
    {
        const Ref<Camera> camera = Actor();
        if (!camera)
            Log::Warning(this, "Failed to {0} to {1} for failing to get {2} from camera {3}", operation,
                value, TypeOf<Camera>().name, camera);
        return camera;
    }

    DESCRIBE(CameraAgent, AgentBehaviour<Camera>, (),
        (SetAntialiasingToNone, SetAntialiasingToFXAA, SetAntialiasingToSMAA, SetAntialiasingToTAA,
            SetAntialiasing, SetAntialiasingQualityToLow, SetAntialiasingQualityToMedium,
            SetAntialiasingQualityToHigh, SetAntialiasingQuality))
};

/// Toolbox: Asks its camera for pictures of depth.
class ForceCameraDepthTextureMode : public Component
{
public:
    using Requires = Classes<Camera>;

    bool depth = true, depthNormals = true;

    // The event is shared by all cameras, so it must be left again on disabling, or `Force` would
    // go on being called.
    void OnEnable() override { Camera::BeforeDrawing.Add(this, &ForceCameraDepthTextureMode::Force); }
    void OnDisable() override { Camera::BeforeDrawing.Remove(this, &ForceCameraDepthTextureMode::Force); }

private:
    void Force(Camera* camera)
    {
        // Other cameras are passed over. The flags are added to those already there, which keeps
        // what others asked for; switching a field off later does not take its flag back.
        if (camera->object == object)
            camera->depthTextures |= (depth ? Camera::Depth : 0) | (depthNormals ? Camera::DepthNormals : 0);
    }

    DESCRIBE(ForceCameraDepthTextureMode, Component, (depth, depthNormals))
};

/// Toolbox: Lines over the picture that help authors to arrange it; players never see them.
class CameraDevGuideLines : public Component
{
public:
    enum class GuideLineTypes
    {
        Split3 = 0,
        Cross = 1,
        SafeAreaForPS4 = 9
    };
    Color color{1, 1, 1, 0.3f};
    GuideLineTypes guideLineType = GuideLineTypes::Split3;

    void OnStart() override
    {
        if (IsForAuthor())
            return;
        // Switched off as well, so that it draws nothing even if the removal takes effect later.
        Enabled(false);
        Destroy(this);
    }
    void OnGui() override
    {
        // Asked anew each time, because the debug lines can be switched off while the game runs.
        // Switching them on later does not bring back a component that `OnStart` removed.
        if (!IsForAuthor())
            return;
        Gui::Color(color);
        // The middle is its own mirror image, so it is drawn once; a second pass would make the
        // translucent lines denser.
        if (guideLineType == GuideLineTypes::Cross) {
            DrawLines(0.5f);
            return;
        }
        // The other types draw two lines each way, at this share and at its mirror image: 1/3 and
        // 2/3, or 0.05 and 0.95.
        const float edge = guideLineType == GuideLineTypes::Split3 ? 1 / 3.0f : 0.05f;
        DrawLines(edge);
        DrawLines(1 - edge);
    }

private:
    static bool IsForAuthor() { return App::IsEditor() || DebugLines::areShown; }
    static void DrawLines(float at)
    {
        const float width = static_cast<float>(Screen::Width()),
                    height = static_cast<float>(Screen::Height());
        // Lines are 2 pixels thick, and the 1 taken off centres them: at half of 1080 the line
        // covers 539 to 541.
        Gui::DrawTexture({0, height * at - 1, width, 2});
        Gui::DrawTexture({width * at - 1, 0, 2, height});
    }

    DESCRIBE(CameraDevGuideLines, Component, (color, guideLineType))
};
DESCRIBE_ENUM(CameraDevGuideLines::GuideLineTypes, Split3, Cross, SafeAreaForPS4)

}
