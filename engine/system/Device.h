#pragma once
#include <string>
#include <string_view>

namespace engine {

enum class DeviceKind
{
    Unknown,
    Handheld,
    Console,
    Desktop
};

enum class Platform
{
    Linux,
    Windows,
    MacOS,
    Android,
    IOS,
    PS4,
    PS5,
    Switch,
    Xbox,
    Web
};

enum class SystemLanguage
{
    English,
    Arabic,
    Chinese,
    ChineseSimplified,
    ChineseTraditional,
    Danish,
    Dutch,
    Finnish,
    French,
    German,
    Italian,
    Japanese,
    Korean,
    Norwegian,
    Polish,
    Portuguese,
    Russian,
    Spanish,
    Turkish,
};

struct DeviceFacts
{
    DeviceKind kind = DeviceKind::Desktop;
    Platform platform = Platform::Linux;
    std::string model;
    int processors = 1;
    int systemMemory = 0;        ///< in megabytes
    int graphicsMemory = 0;      ///< in megabytes, 0 until the renderer has told it
    bool hasGraphicsCard = true; ///< The window's renderer tells when the processor has to draw.
    int shaderLevel = 50;        ///< 10 times the shader model
    SystemLanguage language = SystemLanguage::English;

    /// What this machine tells about itself.
    static DeviceFacts Measure();
};

/// The machine that the game runs on. Tests and headless runs may pretend another one.
class Device
{
public:
    static const DeviceFacts& Facts();
    static void Facts(DeviceFacts value);

    static DeviceKind Kind() { return Facts().kind; }
    static Platform RunningPlatform() { return Facts().platform; }
    static SystemLanguage Language() { return Facts().language; }
    static bool IsMobile();
    static bool IsConsole();

    /// The language of a list of locales in order of preference, as in "zh_TW.UTF-8:en".
    static SystemLanguage LanguageOf(std::string_view locales);
};

} // namespace engine
