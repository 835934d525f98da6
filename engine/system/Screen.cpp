/*
 * Keeps the screen's state in static members and passes requests to a driver if there is one. A
 * new size or full-screen mode waits in `change` until ApplyChanges hands it to the driver, or
 * writes it into the facts without one; sleep goes to the driver at once.
 */
#include "engine/system/Screen.h"

#include "engine/system/Log.h"
#include "engine/system/Reset.h"

namespace engine {

void Screen::Reset()
{
    change.reset();
    orientation = ScreenOrientation::AutoRotation;
    sleep = ScreenSleep::System;
    // With a driver the facts describe its window, so they outlast the reset.
    if (!driver)
        facts = {};
}

static ResetAtStart reset{Screen::Reset};

void Screen::IsFullScreen(bool value)
{
    // A waiting change keeps its size; otherwise the present size goes along.
    if (change)
        change->isFullScreen = value;
    else
        change = {Width(), Height(), value};
}

void Screen::SetResolution(int width, int height, bool isFullScreen)
{
    constexpr int largestSide = 16384;
    if (width > 0 && height > 0 && width <= largestSide && height <= largestSide)
        change = {width, height, isFullScreen};
    else
        Log::Warning(
            LogContext("Screen"), "A resolution needs a width and a height from 1 to {0}", largestSide);
}

void Screen::ApplyChanges()
{
    if (!change)
        return;
    if (driver) {
        driver->SetResolution(*change);
    } else {
        facts.width = change->width;
        facts.height = change->height;
        facts.isFullScreen = change->isFullScreen;
    }
    change.reset();
}

void Screen::Sleep(ScreenSleep value)
{
    sleep = value;
    if (driver)
        driver->SetSleep(value);
}

bool Screen::Capture(const std::string& path, int factor)
{
    return capture && capture(path, std::max(factor, 1));
}

} // namespace engine
