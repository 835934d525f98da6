#include "engine/rendering/Rendering.h"
#include "engine/rendering/draw/Context.h"
#include "engine/rendering/draw/Drawing.h"
#include "engine/rendering/draw/Picture.h"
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
int drawnFrame = 0;
std::vector<std::string> asked; ///< Files that wait for this frame's picture.

void Save(const std::string& path)
{
    Image picture = Rendering::Read(nullptr, 0, 0, Screen::Width(), Screen::Height());
    for (size_t i = 3; i < picture.pixels.size(); i += 4)
        picture.pixels[i] = 255;
    if (const FileResult result = Files::WriteBytes(path, Images::EncodePng(picture)); !result)
        Log::Error("The picture wasn't saved: " + result.message, path);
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

bool Capture(const std::string& path, int)
{
    if (drawnFrame == Time::FrameCount())
        Save(path);
    else
        asked.push_back(path);
    return true;
}

ResetAtStart reset{[] {
    drawnFrame = 0;
    asked.clear();
    Screen::capture = Capture;
}};

}

bool Rendering::Begin(Mode wanted)
{
    End();
    Screen::capture = Capture;
    if (wanted == Mode::Null)
        return true;
    if (const std::string problem = Context::Begin(wanted == Mode::Window); !problem.empty()) {
        Log::Error("Nothing will be drawn: " + problem, "Rendering");
        return false;
    }
    mode = wanted;
    if (mode == Mode::Window)
        TellDevice();
    return true;
}

void Rendering::End()
{
    if (Context::IsThere()) {
        Drawing::Forget();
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

void Rendering::Drawn()
{
    drawnFrame = Time::FrameCount();
    for (const std::string& path : std::exchange(asked, {}))
        Save(path);
}

void Rendering::Show()
{
    if (mode != Mode::Window)
        return;
    Picture& picture = Drawing::Screen();
    const Vec2Int size = Window::PixelSize();
    if (picture.IsThere()) {
        picture.UseForReading();
        gl::BindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
        gl::Disable(GL_SCISSOR_TEST);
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
    Picture& picture = from ? Picture::Of(*const_cast<RenderTexture*>(from)) : Drawing::Screen();
    if (!picture.IsThere())
        return image;

    const int bottom = picture.Height() - y - image.height;
    const int left = std::max(x, 0), right = std::min(x + image.width, picture.Width());
    const int low = std::max(bottom, 0), high = std::min(bottom + image.height, picture.Height());
    if (right <= left || high <= low)
        return image;
    picture.UseForReading();
    gl::PixelStorei(GL_PACK_ALIGNMENT, 1);
    gl::PixelStorei(GL_PACK_ROW_LENGTH, image.width);
    gl::ReadPixels(
        left, low, right - left, high - low, GL_RGBA, GL_UNSIGNED_BYTE, image.Pixel(left - x, low - bottom));
    gl::PixelStorei(GL_PACK_ROW_LENGTH, 0);
    return image;
}

}
