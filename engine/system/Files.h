#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// How a file operation ended. "Not there" is no failure of the disk: only it means that nothing was ever
/// saved.
struct FileResult
{
    enum State
    {
        Done,
        NotThere,
        Failed
    };

    State state = Done;
    std::string message;

    explicit operator bool() const { return state == Done; }
    bool IsMissing() const { return state == NotThere; }
};

template<class T>
struct FileContent : FileResult
{
    T content;
};

enum class SpecialFolder
{
    Documents,
    Desktop,
    Pictures,
    Music,
    Videos,
    ApplicationData,
    Home
};

/// Files on the player's disk. Relative paths lie below the data folder, never in the working folder.
class Files
{
public:
    static bool Exists(std::string_view path);
    static bool IsFolder(std::string_view path);

    static FileContent<std::string> ReadText(std::string_view path);
    static FileContent<std::vector<std::uint8_t>> ReadBytes(std::string_view path);

    /// Writing makes missing folders. A crash or a full disk leaves the old file whole.
    static FileResult WriteText(std::string_view path, std::string_view text);
    static FileResult WriteBytes(std::string_view path, std::span<const std::uint8_t> bytes);

    static FileResult CreateFolder(std::string_view path);
    static FileResult Rename(std::string_view from, std::string_view to);
    /// Deletes a file or an empty folder.
    static FileResult Delete(std::string_view path);
    /// Deletes a folder with all that is in it.
    static FileResult DeleteFolder(std::string_view path);

    /// All files in a folder and below it, sorted by path, relative to the folder. Filtered by ending
    /// (".yaml").
    static std::vector<std::string> List(std::string_view folder, std::string_view ending = {});

    /// An absolute later part replaces what came before.
    static std::string Join(std::string_view first, std::string_view second);
    template<class... More>
    static std::string Join(std::string_view first, std::string_view second, const More&... more)
    {
        return Join(Join(first, second), more...);
    }

    /// Whether a name from a save or from a player may become the name of one file.
    static bool IsPlainName(std::string_view name);

    /// Where this player's saves, preferences and pictures lie. Follows `App`'s company and product until it
    /// is set.
    static std::string DataFolder();
    static void DataFolder(std::string path);
    /// Sets a new empty data folder that vanishes at the end of the run.
    static void UseTemporaryDataFolder();

    /// The full path of a file that lies where the program was started, as content does.
    static std::string InWorkingFolder(std::string_view path);
    static std::string Special(SpecialFolder folder);
};

} // namespace engine
