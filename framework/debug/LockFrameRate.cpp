/*
 * Sets the application's frame rate and vertical sync while enabled, and on disabling puts back
 * the sync count read in OnCreate.
 */
#include "engine/system/App.h"
#include "framework/Framework.h"

namespace framework {

/// Toolbox: Holds the game at a frame rate.
class LockFrameRate : public Component
{
public:
    int frameRate = 30;
    int vSyncCount = 0;

    int FrameRate() const { return frameRate; }
    void FrameRate(int value)
    {
        // Negative rates become 0.
        frameRate = std::max(value, 0);
        App::TargetFrameRate(frameRate);
    }
    // The fraction is cut off, not rounded: 59.9 gives 59.
    void SetFrameRate(float value) { FrameRate(TruncateToInt(value)); }

    // Must be read before OnEnable overwrites it.
    void OnCreate() override { defaultVSyncCount = App::VerticalSyncCount(); }
    void OnEnable() override
    {
        App::TargetFrameRate(frameRate);
        App::VerticalSyncCount(vSyncCount);
    }
    void OnDisable() override
    {
        App::TargetFrameRate(-1);
        App::VerticalSyncCount(defaultVSyncCount);
    }

private:
    int defaultVSyncCount = 1;

    DESCRIBE(LockFrameRate, Component, (frameRate, vSyncCount), ((void(int))FrameRate, SetFrameRate))
};

}
