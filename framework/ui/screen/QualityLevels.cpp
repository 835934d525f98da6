/*
 * Adapts how much has to be drawn to the machine and to the player's wishes. When the frame rate
 * stays low, a watcher lowers the quality level. For a given level the camera component shortens
 * the view, by the far plane or by layer distances, and the fog component reads the main camera
 * every frame and moves the fog's end to match. Beside them stand a stored option, with its own
 * default for machines without a graphics card, and an agent that passes calls from scenes on to
 * the settings.
 */
#include "framework/ui/screen/QualityLevels.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Environment.h"
#include "engine/system/App.h"
#include "engine/system/Device.h"
#include "framework/saves/SavableAssets.h"
#include "framework/wiring/Events.h"

namespace framework {

/// Toolbox: Lets the camera see less far at low quality.
class CameraFarClipByQualityLevel : public QualityLevelChangeAwared
{
public:
    std::vector<float> farClipByQualityLevels{30}; ///< Higher levels have the usual one.
    bool setLayerCullDistances = false; ///< Only for things on layers that are not excluded; the rest stays.
    std::vector<int> excludedLayers{9};
    float defaultFarClip = 100; ///< That of the camera, if there is one from the start.

    void OnCreate() override
    {
        // Read before UpdateByQualityLevel shortens it; read later, the reduced distance would
        // pass for the usual one.
        if (const Camera* camera = TargetCamera())
            defaultFarClip = camera->FarPlane();
    }
    void UpdateByQualityLevel(int level) override
    {
        Camera* camera = TargetCamera();
        if (!camera)
            return;
        // With the list {30}, level 0 gets 30, and level 1 and above get defaultFarClip.
        const float farClip = level < static_cast<int>(farClipByQualityLevels.size())
            ? farClipByQualityLevels[std::max(level, 0)]
            : defaultFarClip;
        if (!setLayerCullDistances) {
            camera->FarPlane(farClip);
            return;
        }
        // The far plane is left as it is here. An entry of 0 sets no distance for its layer, and
        // FogByCameraFarClip then falls back to the far plane too.
        camera->layerDistances.assign(32, farClip);
        for (const int layer : excludedLayers)
            if (layer >= 0 && layer < 32)
                camera->layerDistances[layer] = 0;
    }

private:
    Camera* TargetCamera()
    {
        // A camera on the same object goes before the main one. What is found is kept, and sought
        // again when the reference is empty.
        if (!targetCamera)
            targetCamera = Get<Camera>();
        if (!targetCamera)
            targetCamera = Camera::Main();
        return targetCamera;
    }

    Ref<Camera> targetCamera;

    DESCRIBE(CameraFarClipByQualityLevel, QualityLevelChangeAwared,
        (farClipByQualityLevels, setLayerCullDistances, excludedLayers, defaultFarClip))
};

/// Toolbox: Ends the fog where the main camera's sight ends.
class FogByCameraFarClip : public Component
{
public:
    bool getFarClipFromLayer = false; ///< Where the things of that layer end, instead.
    int farClipLayer = 0;

    void OnFrame() override
    {
        const Camera* camera = Camera::Main();
        Environment* environment = Environment::Find();
        if (!camera || !environment || !environment->Fog())
            return;
        const float end = environment->FogEnd();
        // The start keeps its share of the end: with 20 and 100 and a far clip of 30 it becomes
        // 0.2 * 30 = 6. The share is then the same in the next frame, so repeating this doesn't
        // drift. The test for 0 avoids a division by zero.
        const float startShare = end == 0 ? 0 : environment->FogStart() / end;
        const float farClip = FarClip(*camera);
        environment->FogEnd(farClip);
        environment->FogStart(farClip * startShare);
    }

private:
    float FarClip(const Camera& camera) const
    {
        // The list of distances may be shorter than farClipLayer, for instance while nobody has
        // filled it.
        const bool isKnown = getFarClipFromLayer && farClipLayer >= 0 &&
            farClipLayer < static_cast<int>(camera.layerDistances.size());
        const float ofLayer = isKnown ? camera.layerDistances[farClipLayer] : 0;
        return ofLayer > 0 ? ofLayer : camera.FarPlane();
    }

    DESCRIBE(FogByCameraFarClip, Component, (getFarClipFromLayer, farClipLayer))
};

/// Toolbox: Lowers the quality by a level when the game has been slow for some time.
class DecreaseQualityLevelOnLowFps : public Component
{
public:
    float lowFps = 20;
    float durationToDecreaseQuality = 5;
    float fpsUpdateInterval = 0.5f;
    IntEvent onQualityDecreased;
    bool logInfo = false;

    void OnEnable() override { lowFpsDuration = windowTime = windowFrames = 0; }
    void OnFrame() override
    {
        // At the lowest level there is nothing left to lower, and a frame without time, as in a
        // pause, can't be measured. The slow time gathered so far is dropped.
        if (Quality::Level() <= 0 || Time::Delta() <= 0) {
            OnEnable();
            return;
        }
        windowTime += Time::Delta();
        ++windowFrames;
        if (windowTime < fpsUpdateInterval)
            return;
        const float fps = windowFrames / windowTime;
        // 8 frames in 0.5 seconds are 16 FPS, which is below 20, so 0.5 is added; ten such windows
        // in a row reach 5 seconds. One window at 20 or more starts over.
        lowFpsDuration = fps < lowFps ? lowFpsDuration + windowTime : 0;
        if (lowFpsDuration >= durationToDecreaseQuality)
            DecreaseLevel();
        windowTime = windowFrames = 0;
        if (logInfo)
            Log::Info(this, "FPS: {0:00.0}", fps);
    }

private:
    void DecreaseLevel()
    {
        Quality::Lower(false);
        Log::Info(this, "Quality level decreased to {0}, because FPS lower than {1:0.0} for {2:0.0} seconds.",
            Quality::Level(), lowFps, lowFpsDuration);
        // Reset after the log, which still shows it. The new level then gets the full duration
        // before another step down.
        lowFpsDuration = 0;
        onQualityDecreased.Raise(Quality::Level());
    }

    float lowFpsDuration = 0;
    float windowTime = 0, windowFrames = 0; ///< What is measured now.

    DESCRIBE(DecreaseQualityLevelOnLowFps, Component,
        (lowFps, durationToDecreaseQuality, fpsUpdateInterval, onQualityDecreased, logInfo))
};

/// The quality that the player chose; until then one that this machine draws fast enough to play.
class QualityOption : public SavableIntAsset
{
public:
    int withoutGraphicsCard = 0;

    void OnEnable() override
    {
        // Changes the default alone and leaves a choice of the player untouched.
        if (!Device::Facts().hasGraphicsCard)
            defaultValue = withoutGraphicsCard;
    }

    DESCRIBE(QualityOption, SavableIntAsset, (withoutGraphicsCard))
};

/// Lets scenes choose the quality of the picture.
class QualitySettingsAgent : public Component
{
public:
    void IncreaseLevel(bool applyExpensiveChanges) { Quality::Raise(applyExpensiveChanges); }
    void DecreaseLevel(bool applyExpensiveChanges) { Quality::Lower(applyExpensiveChanges); }
    void SetQualityLevel(int index) { Quality::Level(index); }
    void SetQualityLevelExpensive(int index) { Quality::Level(index); }
    void SetVSyncCountToDontSync() { SetVSyncCount(0); }
    void SetVSyncCountToEveryVBlank() { SetVSyncCount(1); }
    void SetVSyncCountToEverySecondVBlank() { SetVSyncCount(2); }
    void SetVSyncCount(int vSyncCount) { App::VerticalSyncCount(vSyncCount); }
    // For callers that have a float; the int overload does the rest.
    void SetVSyncCount(float vSyncCount) { SetVSyncCount(TruncateToInt(vSyncCount)); }
    // A negative bias is raised to 0.
    void SetLodBias(float lodBias) { RenderSettings::Current()->detailBias = std::max(lodBias, 0.0f); }

    DESCRIBE(QualitySettingsAgent, Component, (),
        (IncreaseLevel, DecreaseLevel, SetQualityLevel, SetQualityLevelExpensive, SetVSyncCountToDontSync,
            SetVSyncCountToEveryVBlank, SetVSyncCountToEverySecondVBlank, (void(int))SetVSyncCount,
            (void(float))SetVSyncCount, SetLodBias))
};

}
