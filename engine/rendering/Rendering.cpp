/*
 * Starts and ends the drawing context, shows the finished picture in the window, reads pixels back
 * and saves pictures to files. Begin chooses the mode; after that each frame calls Drawn once its
 * picture is complete, and Show puts it into the window. Capture either saves at once, when this
 * frame's picture is already there, or queues the file for Drawn. Every saved picture passes
 * through Read, which gives an opaque black image when there is nothing to read.
 */
#include "engine/rendering/Rendering.h"
#include "engine/rendering/DebugLines.h"
#include "engine/rendering/draw/Context.h"
#include "engine/rendering/draw/Drawing.h"
#include "engine/rendering/draw/RenderTarget.h"
#include "engine/system/App.h"
#include "engine/system/Clock.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"
#include "engine/system/Reset.h"
#include "engine/system/Screen.h"
#include "engine/window/Window.h"

namespace engine {

namespace {

Rendering::Mode mode = Rendering::Mode::Null;
int drawnFrame = 0; ///< The last one of which there is a picture that may be saved.

/// Files that wait for this frame's picture.
struct Wanted
{
    std::string path;
    int factor;
};
std::vector<Wanted> wanted;

bool Save(const Wanted& one)
{
    Image picture =
        Rendering::Read(nullptr, 0, 0, Screen::Width() * one.factor, Screen::Height() * one.factor);
    // Every fourth byte is alpha. It is made opaque so that transparency left over from drawing
    // doesn't show in the file.
    for (size_t i = 3; i < picture.pixels.size(); i += 4)
        picture.pixels[i] = 255;
    const FileResult result = Files::WriteBytes(one.path, Images::EncodePng(picture));
    if (!result)
        Log::Error(LogContext(one.path), "The picture wasn't saved: {0}", result.message);
    return bool(result);
}

// Pictures without a window may take their time, and look as they do with a card.
void TellDevice()
{
    DeviceFacts facts = Device::Facts();
    const std::string driver = Rendering::Driver();
    for (const char* software : {"llvmpipe", "softpipe", "SwiftShader", "Software", "Basic Render"})
        if (driver.find(software) != std::string::npos)
            facts.hasGraphicsCard = false;
    Device::Facts(std::move(facts));
}

bool Capture(const std::string& path, int factor)
{
    constexpr int longestSide = 8192;
    // Limits the longer side to 8192 pixels: at 1920 by 1080 the factor can be 4 at most, as 8192
    // / 1920 gives 4. The inner 1 prevents a division by zero, the outer one keeps the range valid
    // for larger screens.
    factor = Clamp(factor, 1, std::max(longestSide / std::max({Screen::Width(), Screen::Height(), 1}), 1));
    if (factor == 1 && drawnFrame == Time::FrameCount())
        return Save({path, 1});
    // True means only that the file is queued; a failure to write it later appears in the log
    // alone.
    wanted.push_back({path, factor});
    return true;
}

ResetAtStart reset{[] {
    drawnFrame = 0;
    wanted.clear();
    Screen::capture = Capture;
}};

}

bool Rendering::Begin(Mode wanted)
{
    // Whatever ran before is ended first, which also sets the mode to Null. It is changed again
    // only after success, so a failed start leaves Null. The parameter hides the list of waiting
    // files here.
    End();
    Screen::capture = Capture;
    if (wanted == Mode::Null)
        return true;
    if (const std::string problem = Context::Begin(wanted == Mode::Window); !problem.empty()) {
        Log::Error(LogContext("Rendering"), "Nothing will be drawn: {0}", problem);
        return false;
    }
    mode = wanted;
    warmsUpShaders = mode == Mode::Window;
    if (mode == Mode::Window)
        TellDevice();
    return true;
}

void Rendering::End()
{
    if (Context::IsThere()) {
        // What drawing holds on the card has to go while the context still exists.
        Drawing::Release();
        Context::End();
    }
    mode = Mode::Null;
}

Rendering::Mode Rendering::Current() { return mode; }

std::string Rendering::Driver()
{
    return Context::IsThere() ? reinterpret_cast<const char*>(gl::GetString(GL_RENDERER)) : "none";
}

const Rendering::Facts& Rendering::LastFrame() { return Drawing::facts; }

bool Rendering::IsCaptureWaiting() { return !wanted.empty(); }

void Rendering::Drawn()
{
    // Marks the frame as one that Capture may save at once. A watched screen whose debug lines are
    // shown but not to be saved doesn't count, unless a file was already waiting.
    if (mode == Mode::Null || IsCaptureWaiting() ||
        (isScreenWatched && (!DebugLines::areShown || DebugLines::areSaved)))
        drawnFrame = Time::FrameCount();
    bool isLarger = false;
    for (const Wanted& one : wanted) {
        // Draws again only when the size has to change. Factors 1, 2, 1 save the first picture as
        // it is, draw at 2 for the second and at 1 again for the third.
        if (one.factor > 1 || isLarger)
            Drawing::DrawScreenAgain(one.factor);
        isLarger = one.factor > 1;
        Save(one);
    }
    // Brings the screen picture back to its usual size for Show and later reads.
    if (isLarger)
        Drawing::DrawScreenAgain(1);
    wanted.clear();
}

void Rendering::Show()
{
    if (mode != Mode::Window)
        return;
    RenderTarget& picture = Drawing::Screen();
    const Vec2Int size = Window::PixelSize();
    if (picture.IsThere()) {
        picture.UseForReading();
        gl::BindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
        gl::Disable(GL_SCISSOR_TEST);
        // Equal sizes are copied pixel by pixel; otherwise the picture is stretched smoothly to
        // the window.
        gl::BlitFramebuffer(0, 0, picture.Width(), picture.Height(), 0, 0, size.x, size.y,
            GL_COLOR_BUFFER_BIT,
            picture.Width() == size.x && picture.Height() == size.y ? GL_NEAREST : GL_LINEAR);
    }
    Window::Swap(App::VerticalSyncCount());
}

Image Rendering::Read(const RenderTexture* from, int x, int y, int width, int height)
{
    Image image{Clamp(width, 0, Images::LargestSide), Clamp(height, 0, Images::LargestSide), 4, {}};
    image.pixels.assign(size_t(image.width) * image.height * 4, 0);
    for (size_t i = 3; i < image.pixels.size(); i += 4)
        image.pixels[i] = 255;
    if (!Context::IsThere())
        return image;
    RenderTarget& picture = from ? RenderTarget::Of(*const_cast<RenderTexture*>(from)) : Drawing::Screen();
    if (!picture.IsThere())
        return image;

    // OpenGL counts rows from the bottom, the caller from the top. With a picture 100 high, y = 10
    // and height = 20 give bottom = 70, so rows 70 to 89 are read.
    const int bottom = picture.Height() - y - image.height;
    // Cuts the rectangle to the picture; what lies outside keeps the black filled in above.
    const int left = std::max(x, 0), right = std::min(x + image.width, picture.Width());
    const int low = std::max(bottom, 0), high = std::min(bottom + image.height, picture.Height());
    if (right <= left || high <= low)
        return image;
    picture.UseForReading();
    gl::PixelStorei(GL_PACK_ALIGNMENT, 1);
    // The cut part may be narrower than the image, so rows must advance by the image's full width.
    // With x = -5 reading starts at left = 0 and writes from column 5 on.
    gl::PixelStorei(GL_PACK_ROW_LENGTH, image.width);
    gl::ReadPixels(
        left, low, right - left, high - low, GL_RGBA, GL_UNSIGNED_BYTE, image.Pixel(left - x, low - bottom));
    // The row length is state of the context and would upset later reads if it stayed.
    gl::PixelStorei(GL_PACK_ROW_LENGTH, 0);
    return image;
}

}
