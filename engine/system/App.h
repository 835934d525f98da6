#pragma once
#include "engine/system/MainThread.h"
#include <string>
#include <string_view>

namespace engine {

/// What the window does for `App`; without a window nothing happens.
struct AppDriver
{
    virtual ~AppDriver() = default;
    virtual std::string ClipboardText() = 0;
    virtual void ClipboardText(const std::string& text) = 0;
    virtual bool OpenUrl(const std::string& url) = 0;
};

struct AppFacts
{
    std::string company;
    std::string product = "Quillmoor";
    std::string version = "0.1";
    bool isDevelopmentBuild = false;
    bool isPlaying = true;
    bool isEditor = false;
    int targetFrameRate = -1;
    int verticalSyncCount = 1;
};

/// Facts and wishes of the running program.
class App
{
public:
    /// Asks the frame loop to end after this frame. Safe from any thread.
    static void Quit();
    static bool IsQuitting();
    /// Makes the signals that end a program ask for the same, also those of a terminal that closes.
    static void QuitOnSignals();

    static const std::string& Company() { return facts.company; }
    static const std::string& Product() { return facts.product; }
    static const std::string& Version() { return facts.version; }
    static void Identify(std::string company, std::string product, std::string version);

    static bool IsDevelopmentBuild() { return facts.isDevelopmentBuild; }
    static void IsDevelopmentBuild(bool value) { facts.isDevelopmentBuild = value; }

    /// False only on the main thread, while it reads authored files.
    static bool IsPlaying() { return !MainThread::IsCurrent() || facts.isPlaying; }
    static void IsPlaying(bool value) { facts.isPlaying = value; }
    static bool IsEditor() { return facts.isEditor; }
    static void IsEditor(bool value) { facts.isEditor = value; }

    /// Frames per second that we aim at; -1 is none of our own.
    static int TargetFrameRate() { return facts.targetFrameRate; }
    static void TargetFrameRate(int value) { facts.targetFrameRate = value; }
    /// Screen refreshes per frame; above 0 it rules over the target frame rate.
    static int VerticalSyncCount() { return facts.verticalSyncCount; }
    static void VerticalSyncCount(int value) { facts.verticalSyncCount = value; }

    /// Without a window the text is kept for this program alone.
    static std::string ClipboardText();
    static void ClipboardText(std::string text);
    /// Opens an address outside the game; false when that can't be done.
    static bool OpenUrl(const std::string& url);

    static inline AppDriver* driver = nullptr;
    static void Reset();

private:
    static inline AppFacts facts;
    static inline std::string clipboard;
};

} // namespace engine
