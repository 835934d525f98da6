/*
 * Reads, writes, moves, deletes and lists files, and works out where the player's folders lie.
 * `Full` puts relative paths below the data folder; `Real` also follows links, so that writing
 * replaces the file behind a link and not the link. File operations report errors as a
 * `FileResult`, which keeps a missing file apart from a failing disk. `dataFolder` and `temporary`
 * are shared by all calls: while the first is empty, the data folder is derived from the
 * environment and `App`, and while the second exists, `Special` stays inside it too.
 */
#include "engine/system/Files.h"

#include "engine/system/App.h"
#include "engine/system/Reset.h"

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <pwd.h>
#include <random>
#include <sys/stat.h>
#include <unistd.h>

namespace engine {

namespace fs = std::filesystem;

namespace {

/// A folder that vanishes with its owner.
struct TemporaryFolder
{
    std::string path;

    TemporaryFolder()
    {
        std::error_code ignored;
        // A place is empty when its lookup failed, and is then skipped. `mkdtemp` writes the final
        // name over the six X's in `path` itself, which is what the destructor later deletes.
        for (const fs::path& place :
            {fs::temp_directory_path(ignored), fs::path("/tmp"), fs::current_path(ignored)}) {
            path = (place / "quillmoor-XXXXXX").string();
            if (!place.empty() && mkdtemp(path.data()))
                return;
        }
        throw std::runtime_error("Cannot make a temporary folder: " + path);
    }
    ~TemporaryFolder()
    {
        std::error_code ignored;
        fs::remove_all(path, ignored);
    }
};

/// A file descriptor that closes itself.
struct Descriptor
{
    // Negative when `open` failed; the destructor then has nothing to close.
    int number;

    ~Descriptor()
    {
        if (number >= 0)
            close(number);
    }
};

std::string dataFolder;
std::unique_ptr<TemporaryFolder> temporary;

// With the name cleared, `DataFolder()` derives the folder anew; dropping `temporary` deletes its
// folder from the disk.
ResetAtStart reset{[] {
    dataFolder.clear();
    temporary.reset();
}};

FileResult Failure(int error, std::string_view path)
{
    // `ENOTDIR` means that a part of the path is a file, so nothing can lie below it either.
    bool isMissing = error == ENOENT || error == ENOTDIR;
    return {isMissing ? FileResult::NotThere : FileResult::Failed,
        std::string(path) + ": " + std::strerror(error)};
}

FileResult Result(const std::error_code& error, std::string_view path)
{
    return error ? Failure(error.value(), path) : FileResult();
}

std::string Full(std::string_view path)
{
    return path.starts_with('/') ? std::string(path) : Files::Join(Files::DataFolder(), path);
}

/// Where the file itself lies if the path is a link to it, whether it is there or not.
std::string Real(std::string_view path)
{
    constexpr int mostLinks = 40; // As many as the system follows.
    fs::path real = Full(path);
    std::error_code ignored;
    // A relative target counts from the folder of its link, while an absolute one replaces the
    // path, as `/` does with absolute operands. The loop ends at the first name that is no link,
    // which includes one that doesn't exist.
    for (int i = 0; i < mostLinks && fs::is_symlink(real, ignored); ++i)
        real = real.parent_path() / fs::read_symlink(real, ignored);
    return real.string();
}

/// A link whose folder is missing, such as that of a disk which isn't plugged in, says nothing of the file.
bool LeadsOutOfReach(const std::string& full)
{
    std::error_code ignored;
    const std::string real = Real(full);
    return real != full && !fs::is_directory(fs::path(real).parent_path(), ignored);
}

/// Files are read whole, and none of the game's comes near this.
constexpr off_t largestFile = 256 << 20;

template<class Content>
FileContent<Content> Read(std::string_view path)
{
    std::string full = Full(path);
    struct stat facts;
    if (stat(full.c_str(), &facts) != 0) {
        FileResult failure = Failure(errno, full);
        // Callers take "not there" as "nothing was ever saved" and may start afresh, so a link
        // into a missing folder has to count as a failure.
        if (failure.IsMissing() && LeadsOutOfReach(full))
            failure.state = FileResult::Failed;
        return {failure, {}};
    }
    if (!S_ISREG(facts.st_mode))
        return {{FileResult::Failed, full + ": not a file"}, {}};
    // Checked before the buffer is made, since its size comes from this number.
    if (facts.st_size > largestFile)
        return {Failure(EFBIG, full), {}};
    Descriptor file{open(full.c_str(), O_RDONLY | O_CLOEXEC)};
    if (file.number < 0)
        return {Failure(errno, full), {}};

    // One byte more than the file holds, so that its end shows without a further round.
    Content content(std::size_t(facts.st_size) + 1, 0);
    std::size_t length = 0;
    while (true) {
        ssize_t count = read(file.number, content.data() + length, content.size() - length);
        if (count < 0 && errno == EINTR)
            continue;
        if (count < 0)
            return {Failure(errno, full), {}};
        if (count == 0)
            break;
        length += std::size_t(count);
        // The file has grown since `stat`. Without new room the next `read` would be asked for 0
        // bytes, and its answer of 0 would pass for the end of the file.
        if (length == content.size())
            content.resize(length * 2);
    }
    content.resize(length);
    return {{}, std::move(content)};
}

bool WriteAll(int file, const char* data, std::size_t size)
{
    while (size > 0) {
        // May take only a part of the data, so the loop goes on behind what was written.
        ssize_t count = write(file, data, size);
        if (count < 0 && errno == EINTR)
            continue;
        if (count < 0)
            return false;
        data += count;
        size -= std::size_t(count);
    }
    // Waits until the data is on the disk. `Write` renames only after that, or a crash could leave
    // the new name on an incomplete file.
    return fsync(file) == 0;
}

constexpr std::string_view freshMark = ".new-";

/// Deletes what crashed writers of a file have left: the number of its process follows the mark.
void SweepAbandonedWrites(const fs::path& file)
{
    const std::string start = file.filename().string() + std::string(freshMark);
    std::error_code error, ignored;
    for (fs::directory_iterator each(file.parent_path(), error); !error && each != fs::directory_iterator();
         each.increment(error))
    {
        const std::string name = each->path().filename().string();
        // For "save.yaml.new-812-55" `atoi` stops at the dash and gives 812. Signal 0 sends
        // nothing and only asks for the process. Just `ESRCH` proves that it is gone; `EPERM`
        // means that another user's process still runs, so its file stays.
        if (name.starts_with(start) && kill(std::atoi(name.c_str() + start.size()), 0) != 0 && errno == ESRCH)
            fs::remove(each->path(), ignored);
    }
}

/// The new text reaches the disk under another name before it takes the old one's place.
FileResult Write(std::string_view path, const char* data, std::size_t size)
{
    std::string full = Real(path); // A link stays one.
    std::string folder = fs::path(full).parent_path().string();
    // Behind a link, a folder that is made in the place of a missing disk would vanish once that is back.
    if (full == Full(path))
        if (FileResult made = Files::CreateFolder(folder); !made)
            return made;

    SweepAbandonedWrites(full);
    // Two games may write one file at the same time.
    std::string fresh = full + std::string(freshMark) + std::to_string(getpid()) + "-" +
        std::to_string(std::random_device()());
    // Taken from `errno` inside the block, before closing the file can change it. The block also
    // closes the file before it is renamed.
    int error = 0;
    {
        Descriptor file{open(fresh.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666)};
        if (file.number < 0 || !WriteAll(file.number, data, size))
            error = errno;
    }
    // Replaces the old file in one step: whoever opens the path gets the whole old content or the
    // whole new one.
    if (error == 0 && rename(fresh.c_str(), full.c_str()) != 0)
        error = errno;
    if (error != 0) {
        unlink(fresh.c_str());
        // Always `Failed`, even for `ENOENT`: a write that went wrong must not read as "nothing
        // was ever saved".
        return {FileResult::Failed, Failure(error, full).message};
    }

    // The new name is an entry of the folder, which needs its own `fsync` to outlast a power cut.
    // The file is already in place by now, so trouble here doesn't turn the result into a failure.
    Descriptor place{open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)};
    if (place.number >= 0)
        fsync(place.number);
    return {};
}

std::string Environment(const char* name)
{
    const char* value = std::getenv(name);
    return value ? value : "";
}

std::string Home()
{
    if (std::string home = Environment("HOME"); !home.empty())
        return home;
    // Without `HOME` the user database knows the folder; the root is the last resort.
    const passwd* user = getpwuid(getuid());
    return user ? user->pw_dir : "/";
}

/// Reads a line such as XDG_MUSIC_DIR="$HOME/My Music" of the user's own list of folders.
std::string UserFolder(const std::string& key, const std::string& standard)
{
    std::string settings = Environment("XDG_CONFIG_HOME");
    if (settings.empty())
        settings = Files::Join(Home(), ".config");
    // The added line break lets the first line match like the others, and a key behind a `#`
    // doesn't match. A list that can't be read is empty and leads to the standard folder.
    std::string list = "\n" + Files::ReadText(Files::Join(settings, "user-dirs.dirs")).content;

    std::string start = "\nXDG_" + key + "_DIR=\"";
    std::size_t from = list.find(start);
    if (from == std::string::npos)
        return Files::Join(Home(), standard);
    from += start.size();
    // With the home folder "/home/me", "$HOME/My Music" becomes "/home/me/My Music"; 5 is the
    // length of "$HOME".
    std::string folder = list.substr(from, list.find('"', from) - from);
    if (folder.starts_with("$HOME"))
        folder = Home() + folder.substr(5);
    return folder;
}

} // namespace

bool Files::Exists(std::string_view path)
{
    std::error_code ignored;
    // An empty path would otherwise stand for the data folder itself.
    return !path.empty() && fs::exists(Full(path), ignored);
}

bool Files::IsFolder(std::string_view path)
{
    std::error_code ignored;
    return fs::is_directory(Full(path), ignored);
}

FileContent<std::string> Files::ReadText(std::string_view path)
{
    FileContent<std::string> read = Read<std::string>(path);
    // Drops the UTF-8 byte order mark, which would otherwise stick to the first word of the text.
    if (read.content.starts_with("\xEF\xBB\xBF"))
        read.content.erase(0, 3);
    return read;
}

FileContent<std::vector<std::uint8_t>> Files::ReadBytes(std::string_view path)
{
    return Read<std::vector<std::uint8_t>>(path);
}

FileResult Files::WriteText(std::string_view path, std::string_view text)
{
    return Write(path, text.data(), text.size());
}

FileResult Files::WriteBytes(std::string_view path, std::span<const std::uint8_t> bytes)
{
    return Write(path, reinterpret_cast<const char*>(bytes.data()), bytes.size());
}

FileResult Files::CreateFolder(std::string_view path)
{
    std::string full = Full(path);
    std::error_code error;
    // A folder that already exists is no error.
    fs::create_directories(full, error);
    if (error)
        return {FileResult::Failed, Result(error, full).message};
    return {};
}

FileResult Files::Rename(std::string_view from, std::string_view to)
{
    std::error_code error;
    // `from` is not resolved, so a link there is moved itself. `to` is, so a link there stays and
    // the file behind it is replaced.
    fs::rename(Full(from), Real(to), error);
    if (error != std::errc::cross_device_link)
        return Result(error, Full(from));
    const auto read = ReadBytes(from); // A link may lead to another disk.
    const FileResult copied = read ? WriteBytes(to, read.content) : FileResult(read);
    // The source goes only after the copy has been written in full; on a failure it is still
    // there.
    return copied ? Delete(from) : copied;
}

FileResult Files::Delete(std::string_view path)
{
    std::string full = Full(path);
    std::error_code error;
    // `remove` gives false without an error when nothing was there, which callers should hear as
    // `NotThere`.
    if (!fs::remove(full, error) && !error)
        return Failure(ENOENT, full);
    return Result(error, full);
}

FileResult Files::DeleteFolder(std::string_view path)
{
    std::string full = Full(path);
    // An empty path would mean the whole data folder, and "/" has no relative part; both are
    // refused before anything is touched.
    if (path.empty() || !fs::path(full).has_relative_path())
        return {FileResult::Failed, "Which folder to delete?"};
    std::error_code error;
    if (fs::remove_all(full, error) == 0 && !error)
        return Failure(ENOENT, full);
    return Result(error, full);
}

std::vector<std::string> Files::List(std::string_view folder, std::string_view ending)
{
    std::string full = Full(folder);
    std::vector<std::string> found;
    std::error_code error;
    // A folder that is missing or can't be opened sets `error`, and the list stays empty.
    fs::recursive_directory_iterator files(full, fs::directory_options::skip_permission_denied, error);
    for (; !error && files != fs::recursive_directory_iterator(); files.increment(error)) {
        std::error_code ignored;
        std::string path = files->path().string();
        // Cuts off the folder and its slash: below "/data/saves", "/data/saves/a/b.yaml" becomes
        // "a/b.yaml". An empty ending fits all files.
        if (files->is_regular_file(ignored) && path.ends_with(ending))
            found.push_back(path.substr(full.size() + (full.ends_with('/') ? 0 : 1)));
    }
    std::sort(found.begin(), found.end());
    return found;
}

std::string Files::Join(std::string_view first, std::string_view second)
{
    if (second.starts_with('/') || first.empty())
        return std::string(second);
    if (second.empty())
        return std::string(first);
    return std::string(first) + (first.ends_with('/') ? "" : "/") + std::string(second);
}

bool Files::IsPlainName(std::string_view name)
{
    if (name.empty() || name == "." || name == "..")
        return false;
    // The cast keeps the bytes of UTF-8 letters, negative where `char` is signed, from counting as
    // control characters.
    return std::ranges::none_of(name, [](char c) { return c == '/' || c == '\\' || (unsigned char)c < ' '; });
}

std::string Files::DataFolder()
{
    if (!dataFolder.empty())
        return dataFolder;
    std::string folder = Environment("XDG_DATA_HOME");
    // Catches an unset variable as well as a relative path, which would depend on the working
    // folder.
    if (!folder.starts_with('/'))
        folder = Join(Home(), ".local/share");
    // A name with a slash, or "..", would lead elsewhere, so such a part is left out. The result
    // isn't stored, and later changes in `App` still count.
    for (const std::string& name : {App::Company(), App::Product()}) {
        if (IsPlainName(name))
            folder = Join(folder, name);
    }
    return folder;
}

void Files::DataFolder(std::string path)
{
    // Made absolute at once, because `Full` relies on it. An empty path goes back to the derived
    // folder.
    dataFolder = path.empty() ? "" : InWorkingFolder(path);
    if (temporary && temporary->path != dataFolder)
        temporary.reset();
}

void Files::UseTemporaryDataFolder()
{
    // The new folder exists before the assignment deletes the previous one, so a throw leaves the
    // old state as it was.
    temporary = std::make_unique<TemporaryFolder>();
    dataFolder = temporary->path;
}

std::string Files::InWorkingFolder(std::string_view path)
{
    std::error_code ignored;
    return Join(fs::current_path(ignored).string(), path);
}

std::string Files::Special(SpecialFolder folder)
{
    // The rows follow the order of `SpecialFolder`, whose value is the index. An empty key means
    // that the user's list has no entry for it; the empty name of the last row makes `Join` return
    // the home folder itself.
    static constexpr struct
    {
        const char* key;
        const char* name;
    } folders[] = {{"DOCUMENTS", "Documents"}, {"DESKTOP", "Desktop"}, {"PICTURES", "Pictures"},
        {"MUSIC", "Music"}, {"VIDEOS", "Videos"}, {"", ".config"}, {"", ""}};
    auto [key, name] = folders[std::clamp(int(folder), 0, int(SpecialFolder::Home))];

    // A run that must leave no trace stays out of the player's own folders too.
    if (temporary)
        return Join(temporary->path, "home", name);
    if (folder == SpecialFolder::ApplicationData && !Environment("XDG_CONFIG_HOME").empty())
        return Environment("XDG_CONFIG_HOME");
    return *key ? UserFolder(key, name) : Join(Home(), name);
}

} // namespace engine
