#pragma once
#include "engine/maths/Rect.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace engine {

struct Resolution
{
    int width = 1920;
    int height = 1080;
    /// Hertz as a fraction: 60000 / 1001 is not 60.
    int refreshNumerator = 60;
    int refreshDenominator = 1;

    float RefreshRate() const { return float(refreshNumerator) / float(refreshDenominator); }
    bool operator==(const Resolution&) const = default;
};

enum class ScreenSleep
{
    Never,
    System
};
enum class ScreenOrientation
{
    AutoRotation,
    Portrait,
    LandscapeLeft,
    LandscapeRight
};

/// What the screen is like now. The window keeps it true; a headless run sets it.
struct ScreenFacts
{
    int width = 1920;
    int height = 1080;
    float dotsPerInch = 0; ///< 0 is unknown
    bool isFullScreen = false;
    Resolution display;
    std::vector<Resolution> resolutions = {{}};
};

struct ScreenChange
{
    int width;
    int height;
    bool isFullScreen;
};

/// What the window does for `Screen`.
struct ScreenDriver
{
    virtual ~ScreenDriver() = default;
    virtual void SetResolution(const ScreenChange& change) = 0;
    virtual void SetSleep(ScreenSleep sleep) = 0;
};

/// The picture's size in pixels, counted from the bottom left. Read it every frame: it changes between
/// frames.
class Screen
{
public:
    static int Width() { return facts.width; }
    static int Height() { return facts.height; }
    static Rect SafeArea() { return {0, 0, float(facts.width), float(facts.height)}; }
    static float DotsPerInch() { return facts.dotsPerInch; }
    static const Resolution& Display() { return facts.display; }
    static const std::vector<Resolution>& Resolutions() { return facts.resolutions; }

    static bool IsFullScreen() { return facts.isFullScreen; }
    static void IsFullScreen(bool value);
    /// Counts from the next frame.
    static void SetResolution(int width, int height, bool isFullScreen);

    static ScreenSleep Sleep() { return sleep; }
    static void Sleep(ScreenSleep value);
    static ScreenOrientation Orientation() { return orientation; }
    static void Orientation(ScreenOrientation value) { orientation = value; }

    /// Saves the next drawn frame as a PNG with `factor` times the pixels. False where nothing is drawn, and
    /// when a frame that is drawn already can't be saved.
    static bool Capture(const std::string& path, int factor = 1);

    // For the window and the renderer.

    static inline ScreenDriver* driver = nullptr;
    static inline std::function<bool(const std::string& path, int factor)> capture;
    static const ScreenFacts& Facts() { return facts; }
    static void Facts(ScreenFacts value) { facts = std::move(value); }
    /// Carries out a change of resolution that was asked for; the frame loop calls it between frames.
    static void ApplyChanges();
    static void Reset();

private:
    static inline ScreenFacts facts;
    static inline std::optional<ScreenChange> change;
    static inline ScreenSleep sleep = ScreenSleep::System;
    static inline ScreenOrientation orientation = ScreenOrientation::AutoRotation;
};

} // namespace engine
