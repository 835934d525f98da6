/*
 * Answers what kind of machine the game runs on and which language its player reads. One cached
 * record holds the answers: `Facts()` measures it when it is empty, and the setter replaces it
 * whole. The platform questions go through `Facts()`, so a pretended machine changes their answers
 * too. Measuring takes the language from the environment's locale settings, which `LanguageOf`
 * maps to a known language.
 */
#include "engine/system/Device.h"

#include "engine/system/Reset.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <fstream>
#include <optional>
#include <thread>
#include <unistd.h>
#include <utility>

namespace engine {

static std::optional<DeviceFacts> facts;
static ResetAtStart reset{[] { facts.reset(); }};

// Norwegian has three codes, and plain Chinese is only a first answer that `LanguageOf` refines
// with the rest of the locale.
static constexpr std::pair<std::string_view, SystemLanguage> languages[] = {
    {"ar", SystemLanguage::Arabic},
    {"da", SystemLanguage::Danish},
    {"de", SystemLanguage::German},
    {"es", SystemLanguage::Spanish},
    {"fi", SystemLanguage::Finnish},
    {"fr", SystemLanguage::French},
    {"it", SystemLanguage::Italian},
    {"ja", SystemLanguage::Japanese},
    {"ko", SystemLanguage::Korean},
    {"nb", SystemLanguage::Norwegian},
    {"nl", SystemLanguage::Dutch},
    {"nn", SystemLanguage::Norwegian},
    {"no", SystemLanguage::Norwegian},
    {"pl", SystemLanguage::Polish},
    {"pt", SystemLanguage::Portuguese},
    {"ru", SystemLanguage::Russian},
    {"tr", SystemLanguage::Turkish},
    {"zh", SystemLanguage::Chinese},
};

static SystemLanguage KindOfChinese(std::string_view locale)
{
    // Traditional is asked first, so a script beats a region: "zh_Hant_SG" is traditional although
    // it holds "SG" too.
    auto has = [&](auto... parts) { return ((locale.find(parts) != std::string_view::npos) || ...); };
    if (has("Hant", "TW", "HK", "MO"))
        return SystemLanguage::ChineseTraditional;
    if (has("Hans", "CN", "SG"))
        return SystemLanguage::ChineseSimplified;
    return SystemLanguage::Chinese;
}

SystemLanguage Device::LanguageOf(std::string_view locales)
{
    // From "zh_TW.UTF-8:en" this takes "zh_TW.UTF-8", then "zh", and "TW" makes it traditional
    // Chinese. Without a separator `find` gives `npos`, and `substr` keeps the whole text.
    std::string_view first = locales.substr(0, locales.find(':'));
    std::string_view language = first.substr(0, first.find_first_of("_-.@"));
    auto found = std::ranges::find(languages, language, [](const auto& entry) { return entry.first; });
    // An empty list, "C" and languages missing from the table end here.
    if (found == std::end(languages))
        return SystemLanguage::English;
    return found->second == SystemLanguage::Chinese ? KindOfChinese(first) : found->second;
}

static std::string Locales()
{
    auto read = [](const char* name) { return std::string(std::getenv(name) ? std::getenv(name) : ""); };
    std::string locale;
    // The first variable that isn't empty wins, in the order in which the system ranks them.
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        if (locale.empty())
            locale = read(name);
    }
    // The list of preferred languages counts only where a language is set at all.
    bool isPlain = locale.empty() || locale == "POSIX" || locale == "C" || locale.starts_with("C.");
    std::string preferred = read("LANGUAGE");
    return isPlain || preferred.empty() ? locale : preferred;
}

DeviceFacts DeviceFacts::Measure()
{
    DeviceFacts measured;
    std::ifstream model("/sys/class/dmi/id/product_name");
    std::getline(model, measured.model);
    // The standard library may answer 0 when it can't tell.
    measured.processors = std::max(1, int(std::thread::hardware_concurrency()));
    // Multiplied in 64 bits, because the bytes of a few gigabytes don't fit into an `int`.
    measured.systemMemory = int(std::int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) / (1 << 20));
    measured.language = Device::LanguageOf(Locales());
    return measured;
}

const DeviceFacts& Device::Facts()
{
    if (!facts)
        facts = DeviceFacts::Measure();
    return *facts;
}

void Device::Facts(DeviceFacts value) { facts = std::move(value); }

bool Device::IsMobile()
{
    return RunningPlatform() == Platform::Android || RunningPlatform() == Platform::IOS;
}

bool Device::IsConsole()
{
    static constexpr std::array consoles = {Platform::PS4, Platform::PS5, Platform::Switch, Platform::Xbox};
    return std::ranges::find(consoles, RunningPlatform()) != consoles.end();
}

} // namespace engine
