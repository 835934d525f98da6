#pragma once
#include <string>
#include <string_view>

namespace engine {

/// Small values that outlive the program. A key holds one value: another type replaces it, and reading it as
/// another type gives the default.
class Preferences
{
public:
    static int GetInt(std::string_view key, int missing = 0);
    static float GetFloat(std::string_view key, float missing = 0);
    static std::string GetString(std::string_view key, std::string_view missing = {});

    static void SetInt(std::string_view key, int value);
    static void SetFloat(std::string_view key, float value);
    static void SetString(std::string_view key, std::string_view value);

    static bool Has(std::string_view key);
    static void Delete(std::string_view key);
    static void DeleteAll();

    /// Writes what has changed to the data folder; false, with a warning, when that failed.
    static bool Flush();
    /// Does so in the background, once nothing has changed for a second. The frame loop calls it.
    static void FlushWhenQuiet();

    /// Drops what has not been written; the next read goes to the file of the data folder.
    static void Unload();
};

} // namespace engine
