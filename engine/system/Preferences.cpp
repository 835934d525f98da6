/*
 * Keeps the preferences in a map that is filled from a JSON file at first use and written back as
 * a whole. Setters and deletions that change something set hasChanged and put off quietAt;
 * FlushWhenQuiet then writes in the background, Flush at once. A file that could not be taken in
 * sets isFileUnread, and Flush has to merge it or move it away before writing. There is no lock,
 * so calls belong on one thread.
 */
#include "engine/system/Preferences.h"

#include "engine/system/BackgroundWork.h"
#include "engine/system/Clock.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"
#include "engine/system/Reset.h"

#include <limits>
#include <nlohmann/json.hpp>

namespace engine {

// Floats read back bit for bit only when they are the number type of the file.
using Json =
    nlohmann::basic_json<std::map, std::vector, std::string, bool, std::int64_t, std::uint64_t, float>;
using Value = std::variant<int, float, std::string>;

static constexpr const char* FileName = "preferences.json";

static std::map<std::string, Value, std::less<>> values;
static bool isLoaded = false;
static bool hasChanged = false;
static bool isFileUnread = false;
static bool isWriting = false; ///< In the background.
static constexpr double quietTime = 1, never = std::numeric_limits<double>::infinity();
// The time from which FlushWhenQuiet may write; infinity means that no write is due.
static double quietAt = never;

static ResetAtStart reset{Preferences::Unload};

static std::optional<Value> FromJson(const Json& json)
{
    if (json.is_string())
        return json.get<std::string>();
    // The form in the file decides the type: 2.0 comes back as a float, 2 as an int, for which
    // GetFloat then gives its default.
    if (json.is_number_float())
        return json.get<float>();
    if (json.is_null())
        return 0.0f; // what became of a float that was no number
    if (!json.is_number_integer())
        return {};
    std::int64_t number = json.get<std::int64_t>();
    // 3000000000, for example, doesn't fit an int and is left out rather than cut off.
    if (number < std::numeric_limits<int>::min() || number > std::numeric_limits<int>::max())
        return {};
    return int(number);
}

static std::string FreeName(const std::string& reason)
{
    for (int number = 1;; ++number)
        if (std::string name = reason + "_preferences_" + std::to_string(number) + ".json";
            !Files::Exists(name))
            return name;
}

static bool SetAside()
{
    const std::string kept = FreeName("damaged");
    if (!Files::Rename(FileName, kept))
        return false;
    Log::Warning(LogContext("Preferences"),
        "The preferences can't be read and start anew; the old file is kept as {0}", kept);
    return true;
}

static void NoteChange()
{
    hasChanged = true;
    // Each change starts the wait anew: changes at 10 and 10.6 s allow a write from 11.6 s.
    quietAt = Time::ExactRealTime() + quietTime;
}

/// Adds the values of the file to those that are set. False if a file is left that could not be read.
static bool ReadFile()
{
    FileContent<std::string> file = Files::ReadText(FileName);
    if (file.IsMissing())
        return true;
    if (!file) {
        Log::Warning(LogContext("Preferences"), "The preferences can't be read now. {0}", file.message);
        return false;
    }
    Json json = Json::parse(file.content, nullptr, false);
    // Broken text parses to a discarded value instead of throwing, so it ends here, as does valid
    // JSON that is, say, a list.
    if (!json.is_object())
        return SetAside();
    bool isOverruled = false;
    for (const auto& [key, entry] : json.items()) {
        // What is set already stays: if memory has 1 and the file 5, the 1 is kept and isOverruled
        // becomes true. Equal values don't count.
        if (std::optional<Value> value = FromJson(entry))
            isOverruled |= values.try_emplace(key, *value).first->second != *value;
        else
            Log::Warning(LogContext("Preferences"), "The preference {0} has no value that we know", key);
    }
    // What was set in ignorance of the file may be a new game in the place of a save.
    return !isOverruled || Files::WriteText(FreeName("unread"), file.content);
}

static void Load()
{
    if (isLoaded)
        return;
    // Set before reading, as a warning in ReadFile may reach a subscriber that asks for a
    // preference and would load again.
    isLoaded = true;
    isFileUnread = !ReadFile();
}

template<class T>
static const T* Find(std::string_view key)
{
    Load();
    auto found = values.find(key);
    return found == values.end() ? nullptr : std::get_if<T>(&found->second);
}

static void Set(std::string_view key, Value value)
{
    Load();
    auto found = values.find(key);
    // Setting an equal value doesn't put off the write. The type counts too, so 1.0 replaces 1; a
    // NaN equals nothing and is a change each time.
    if (found != values.end() && found->second == value)
        return;
    values.insert_or_assign(std::string(key), std::move(value));
    NoteChange();
}

int Preferences::GetInt(std::string_view key, int missing)
{
    const int* value = Find<int>(key);
    return value ? *value : missing;
}

float Preferences::GetFloat(std::string_view key, float missing)
{
    const float* value = Find<float>(key);
    return value ? *value : missing;
}

std::string Preferences::GetString(std::string_view key, std::string_view missing)
{
    const std::string* value = Find<std::string>(key);
    return value ? *value : std::string(missing);
}

void Preferences::SetInt(std::string_view key, int value) { Set(key, value); }

void Preferences::SetFloat(std::string_view key, float value) { Set(key, value); }

void Preferences::SetString(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

bool Preferences::Has(std::string_view key)
{
    Load();
    return values.contains(key);
}

void Preferences::Delete(std::string_view key)
{
    Load();
    if (auto found = values.find(key); found != values.end()) {
        values.erase(found);
        NoteChange();
    }
}

void Preferences::DeleteAll()
{
    // Without loading first, the next read would bring the values of the file back.
    Load();
    if (!values.empty())
        NoteChange();
    values.clear();
}

static std::string AsText()
{
    Json json = Json::object();
    for (const auto& [key, value] : values)
        std::visit([&, &key = key](const auto& content) { json[key] = content; }, value);
    // Text that isn't valid UTF-8 gets replacement characters, where dump would throw by default.
    return json.dump(1, '\t', false, Json::error_handler_t::replace);
}

/// What could not be written is still to be written, at the latest when the game ends.
static bool Conclude(const FileResult& written)
{
    // Or-ed, as a change made during a background write must stay noted even when that write
    // succeeds.
    hasChanged |= !written;
    if (!written)
        Log::Warning(LogContext("Preferences"), "The preferences could not be written. {0}", written.message);
    return bool(written);
}

bool Preferences::Flush()
{
    if (isWriting)
        BackgroundWork::Finish(); // Or older text would come last.
    if (!hasChanged)
        return true;
    // A file that can be read again stays where it is, also when there is no room for its copy.
    if (isFileUnread && !ReadFile() && (Files::ReadText(FileName) || !SetAside()))
        return false;
    // An unread file has by now been merged, found missing or set aside; had that failed,
    // hasChanged would still be set for another try.
    isFileUnread = false;
    hasChanged = false;
    return Conclude(Files::WriteText(FileName, AsText()));
}

void Preferences::FlushWhenQuiet()
{
    if (Time::ExactRealTime() < quietAt || isWriting)
        return;
    quietAt = never;
    if (!hasChanged)
        return;
    if (isFileUnread) {
        Flush();
        return;
    }
    hasChanged = false;
    isWriting = true;
    const auto result = std::make_shared<FileResult>();
    // Path and text are made before the work starts, so the worker doesn't touch values; result
    // brings the message of a failure to the second function.
    BackgroundWork::Start(
        [result, path = Files::Join(Files::DataFolder(), FileName), text = AsText()] {
            *result = Files::WriteText(path, text);
            return bool(*result);
        },
        [result](bool) {
            isWriting = false;
            Conclude(*result);
        });
}

void Preferences::Unload()
{
    values.clear();
    isLoaded = hasChanged = isFileUnread = isWriting = false;
    quietAt = never;
}

} // namespace engine
