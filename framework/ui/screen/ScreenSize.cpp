// How many pixels are drawn, and whether they fill the whole screen.
#include "engine/maths/Curve.h"
#include "engine/system/Device.h"
#include "engine/system/Preferences.h"
#include "framework/ui/screen/QualityLevels.h"
#include "framework/values/ScreenNumberSync.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/Events.h"

namespace framework {

/// Toolbox: Draws fewer pixels where they are too small to be told apart, or too many for the machine.
class ScaleScreenResolution : public QualityLevelChangeAwared
{
public:
    // By dots per inch.
    Curve iphoneDownScaleByDpi{{264, 0.8f}, {326, 0.7f}, {401, 0.6f}};
    Curve ipadDownScaleByDpi{{264, 0.8f}, {326, 0.6f}};
    Curve otherDownScaleByDpi{{264, 0.8f}, {326, 0.7f}, {401, 0.6f}};
    std::vector<float> bonusDownScaleByQualityLevel{-0.2f, -0.1f};
    float defaultDownScale = 0.7f;   ///< Where the screen doesn't tell how fine it is.
    bool setScreenResolution = true; ///< Off: whoever hears `onScaleChanged` does it in another way.
    FloatEvent onScaleChanged;

    void ScaleResolutionBySettings()
    {
        const int level = Quality::Level();
        float scale = defaultDownScale;
        if (const float dpi = Screen::DotsPerInch(); dpi > 0)
            scale = CurveOfDevice().Evaluate(dpi);
        if (level >= 0 && level < static_cast<int>(bonusDownScaleByQualityLevel.size()))
            scale += bonusDownScaleByQualityLevel[level];
        ScaleTo(scale);
    }

    void UpdateByQualityLevel(int) override { ScaleResolutionBySettings(); }
    void OnDisable() override
    {
        QualityLevelChangeAwared::OnDisable();
        ScaleTo(1);
    }

private:
    const Curve& CurveOfDevice() const
    {
        const std::string& model = Device::Facts().model;
        return Strings::ContainsIgnoringCase(model, "ipad")  ? ipadDownScaleByDpi
            : Strings::ContainsIgnoringCase(model, "iphone") ? iphoneDownScaleByDpi
                                                             : otherDownScaleByDpi;
    }
    void ScaleTo(float scale)
    {
        if (setScreenResolution)
            Screen::SetResolution(RoundToInt(float(ScreenNumberSync::ScreenWidthOnLaunch()) * scale),
                RoundToInt(float(ScreenNumberSync::ScreenHeightOnLaunch()) * scale), Screen::IsFullScreen());
        onScaleChanged.Raise(scale);
    }

    DESCRIBE(ScaleScreenResolution, QualityLevelChangeAwared,
        (iphoneDownScaleByDpi, ipadDownScaleByDpi, otherDownScaleByDpi, bonusDownScaleByQualityLevel,
            defaultDownScale, setScreenResolution, onScaleChanged),
        (ScaleResolutionBySettings))
};

/// Lets scenes change between the full screen and a window.
class FullScreenModeSwitcher : public Component
{
public:
    Ref<BoolBehaviour> syncIsFullScreen;

    bool FullScreen() const { return Screen::IsFullScreen(); }
    /// The full screen gets all its pixels, and a window the next smaller resolution.
    void FullScreen(bool value)
    {
        std::vector<Resolution> all = Screen::Resolutions();
        if (all.empty()) {
            Screen::IsFullScreen(value);
            return;
        }
        std::stable_sort(all.begin(), all.end(),
            [](const auto& a, const auto& b) { return a.width * a.height > b.width * b.height; });
        const Resolution largest = all.front();
        const auto smaller = std::find_if(all.begin(), all.end(), [&largest](const Resolution& each) {
            return each.width < largest.width && each.height < largest.height;
        });
        const Resolution chosen = value || smaller == all.end() ? largest : *smaller;
        Screen::SetResolution(chosen.width, chosen.height, value);
    }
    void SwitchFullScreen() { FullScreen(!FullScreen()); }

    void OnEnable() override { OnFrame(); }
    void OnFrame() override { BoolBehaviour::Set(syncIsFullScreen, FullScreen()); }

    DESCRIBE(
        FullScreenModeSwitcher, Component, (syncIsFullScreen), ((void(bool))FullScreen, SwitchFullScreen))
};

/// Begins with the screen as the player left it last time, but no larger than the display that is there now.
class RememberScreenSize : public Component
{
public:
    void OnCreate() override
    {
        const Resolution saved{Preferences::GetInt("screen_width"), Preferences::GetInt("screen_height")};
        if (saved.width > 0 && saved.height > 0)
            Screen::SetResolution(std::min(saved.width, Screen::Display().width),
                std::min(saved.height, Screen::Display().height), Preferences::GetInt("full_screen") > 0);
        seen = {Screen::Width(), Screen::Height(), Screen::IsFullScreen()};
    }
    void OnFrame() override
    {
        const Seen now{Screen::Width(), Screen::Height(), Screen::IsFullScreen()};
        if (now == seen)
            return;
        seen = now;
        Preferences::SetInt("screen_width", now.width);
        Preferences::SetInt("screen_height", now.height);
        Preferences::SetInt("full_screen", now.isFullScreen);
    }

private:
    struct Seen
    {
        int width = 0, height = 0;
        bool isFullScreen = false;

        bool operator==(const Seen&) const = default;
    };
    Seen seen;

    DESCRIBE(RememberScreenSize, Component, ())
};

}
