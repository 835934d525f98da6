#include "framework/saves/engines/LocalFileSaveEngine.h"
#include "engine/system/BackgroundWork.h"
#include "engine/system/Reset.h"
#include "framework/saves/SaveFile.h"
#include "framework/saves/SaveSeal.h"
#include <filesystem>
#include <map>
#include <set>

namespace framework {

namespace {

/// Files that were there and gave no save. The trouble may pass, so they stay until a save needs their place.
/// The main thread waits for the saves in the background before it looks here.
std::set<std::string> unread;
/// Of those that were loaded, the ones that gave way to the save before.
std::set<std::string> passedOver;
/// What this game has last read or written of each file. Whatever else stands there comes from another game.
std::map<std::string, std::string> known;

/// What this game has last written there, for when it can't be read back.
struct Written
{
    using Traces = std::pair<std::filesystem::file_time_type, std::uintmax_t>;

    std::string text;
    Traces traces; ///< Others once another game has been there.

    static Traces TracesOf(const std::string& path)
    {
        std::error_code ignored;
        const std::string whole = Files::Join(Files::DataFolder(), path);
        return {std::filesystem::last_write_time(whole, ignored), std::filesystem::file_size(whole, ignored)};
    }
};
std::map<std::string, Written> written;

const ResetAtStart forget{[] {
    unread.clear();
    passedOver.clear();
    known.clear();
    written.clear();
}};

/// A save may be a link, into a folder that is synchronised, say.
std::string FileBehind(const std::string& path)
{
    std::error_code error;
    const std::string whole = Files::Join(Files::DataFolder(), path);
    const std::filesystem::path file = std::filesystem::canonical(whole, error);
    return error ? whole : file.string();
}

/// Gives a file a second name, which takes no room and no reading. Where the disks don't allow that it is
/// copied, and what can't be read or has no room moves.
bool KeepAs(const std::string& path, const std::string& kept)
{
    std::error_code error;
    std::filesystem::create_hard_link(FileBehind(path), Files::Join(Files::DataFolder(), kept), error);
    const auto copy = [&] {
        const auto read = Files::ReadBytes(path);
        return read && Files::WriteBytes(kept, read.content);
    };
    if (error && !copy() && !Files::Rename(path, kept))
        return false;
    Log::Warning({}, "The save that was there is kept as {0}", kept);
    return true;
}

/// The path of a save file, from which those of its copies follow.
struct SavePath
{
    std::string stem, suffix;

    SavePath(const LocalFileSaveEngine& engine, const std::string& name)
        : stem(Files::Join(engine.SaveFileFolderPath(), name)), suffix("." + engine.fileSuffix)
    {}

    std::string Whole() const { return stem + suffix; }
    SavePath With(const std::string& addition) const
    {
        SavePath other = *this;
        other.stem += addition;
        return other;
    }
    SavePath Previous() const { return With(".previous"); }
    /// The first for a copy that is kept for this reason and isn't there yet.
    std::string Free(const std::string& reason) const
    {
        for (int number = 1;; ++number)
            if (std::string path = With("." + reason + "-" + std::to_string(number)).Whole();
                !Files::Exists(path))
                return path;
    }
};

/// Replaces a file by one rename. What could not be read of it is kept under another name.
FileResult Replace(const SavePath& file, const std::string& text)
{
    const std::string path = file.Whole();
    if (!unread.contains(path) || !Files::Exists(path)) {
        unread.erase(path);
        return Files::WriteText(path, text);
    }
    const std::string kept = file.Free("unread");
    if (!KeepAs(path, kept))
        return {FileResult::Failed, path + " can be neither read nor kept"};
    const FileResult written = Files::WriteText(path, text);
    if (written)
        unread.erase(path);
    else if (Files::Exists(path))
        Files::Delete(kept);
    else
        Files::Rename(kept, path);
    return written;
}

/// What another game has saved since, with what this one has changed. A story counts as one, and so stays as
/// one of the two has left it.
std::string Merge(const std::string& before, const std::string& mine, const std::string& theirs)
{
    SaveData old(before), changed(mine), merged(theirs);
    const auto takeChanges = [](const auto& old, const auto& changed, auto& merged) {
        for (const auto& [key, value] : old)
            if (!changed.Has(key))
                merged.Remove(key);
        for (const auto& [key, value] : changed)
            if (!old.Has(key) || old.Get(key) != value)
                merged.Set(key, value);
    };
    takeChanges(old.ints, changed.ints, merged.ints);
    takeChanges(old.floats, changed.floats, merged.floats);
    takeChanges(old.strings, changed.strings, merged.strings);
    takeChanges(old.jsonStrings, changed.jsonStrings, merged.jsonStrings);
    return SaveSeal::Close(merged);
}

std::string WithOtherGames(const std::string& path, const std::string& text, const std::string& last)
{
    if (last == known[path] || !SaveSeal::IsWhole(last))
        return text;
    try {
        return Merge(known[path], text, last);
    } catch (const JsonError&) {
        return text;
    }
}

FileContent<std::string> Read(const std::string& path)
{
    FileContent<std::string> read = Files::ReadText(path);
    if (!read && !read.IsMissing()) {
        Log::Warning({}, "IOException! Message = {0}", read.message);
        unread.insert(path);
    }
    return read;
}

/// In seconds; less than any for what is no save.
int PlayTimeIn(const std::string& text)
{
    try {
        SaveData save(text);
        return SaveSeal::IsWhole(text) ? SaveFile::GetMetaDataFromSaveData(&save).playTimeInSeconds : -1;
    } catch (const JsonError&) {
        return -1;
    }
}

/// A save that could not be read gave way to a game that was begun without it. Once it can be read again, the
/// one of them that was played for longer is the player's, and the other stays as a copy.
void TakeBackUnread(const SavePath& file, std::string& text)
{
    const std::string start = file.With(".unread-").stem;
    const std::string folder = std::filesystem::path(start).parent_path();
    for (const std::string& name : Files::List(folder, file.suffix)) {
        const std::string path = Files::Join(folder, name);
        const std::string unread = path.starts_with(start) ? Files::ReadText(path).content : "";
        if (unread.empty() || PlayTimeIn(unread) < 0)
            continue;
        const std::string other = file.Free("other");
        if (PlayTimeIn(unread) <= PlayTimeIn(text)) {
            Files::Rename(path, other);
        } else if (KeepAs(file.Whole(), other) && Files::Rename(path, file.Whole())) {
            Log::Warning({}, "The save can be read again and is taken back from {0}", path);
            text = unread;
        }
    }
}

/// The save that the next one replaces.
FileContent<std::string> ReadLast(const std::string& path)
{
    FileContent<std::string> last = Read(path);
    const auto mine = written.find(path);
    if (unread.contains(path) && mine != written.end() && mine->second.traces == Written::TracesOf(path)) {
        unread.erase(path);
        last = {{}, mine->second.text};
    }
    return last;
}

bool Write(const SavePath& file, const std::string& text)
{
    const std::string path = file.Whole();
    const FileContent<std::string> last = ReadLast(path);
    const bool isLastGood = !last.content.empty() && !unread.contains(path);
    const std::string merged = isLastGood ? WithOtherGames(path, text, last.content) : text;
    if (const FileResult done = Replace(file, merged); !done) {
        Log::Warning({}, "IOException! Message = {0}", done.message);
        return false;
    }
    known[path] = text;
    written[path] = {merged, Written::TracesOf(path)};
    if (isLastGood)
        if (const FileResult kept = Replace(file.Previous(), last.content); !kept)
            Log::Warning({}, "The save is done, but the one before it could not be kept. {0}", kept.message);
    return true;
}

}

const std::string& LocalFilePathConfigure::FullPath() const
{
    if (!fullPath.empty())
        return fullPath;
    if (pathType == PathType::SpecialFolder)
        fullPath = Files::Special(rootFolder);
    else if (pathType == PathType::PersistentDataPath)
        fullPath = Files::DataFolder();
    for (const std::string& folder : childFolders)
        fullPath = Files::Join(fullPath, folder);
    if (pathType != PathType::Empty && fullPath.empty()) {
        Log::Warning("Calculated fullPath is empty! Persistent data path will be used.");
        fullPath = Files::DataFolder();
    }
    return fullPath;
}

std::string LocalFileSaveEngine::GetFilePathBySaveFileName(std::string_view fileName) const
{
    return Files::Join(SaveFileFolderPath(), Strings::Format("{0}.{1}", fileName, fileSuffix));
}

std::string LocalFileSaveEngine::PreviousPath(const std::string& fileName) const
{
    return SavePath(*this, fileName).Previous().Whole();
}

void LocalFileSaveEngine::DoInstall()
{
    if (logInfo)
        Log::Info(this, "LocalFileSaveEngine path: {0}", SaveFileFolderPath());
    OnInstallationCompleted(true);
}

std::function<bool()> LocalFileSaveEngine::Writing(
    const std::string& fileName, const std::string& saveDataString) const
{
    if (saveDataString.empty() || !Files::IsPlainName(fileName)) {
        Log::Warning(
            this, "Invalid arguments: fileName = {0}, saveDataString = {1}", fileName, saveDataString);
        return [] { return false; };
    }
    const SavePath file(*this, fileName);
    if (logInfo && !Files::IsFolder(SaveFileFolderPath()))
        Log::Info(this, "Create save file folder: {0}", SaveFileFolderPath());
    if (logInfo)
        Log::Info(this, "Write text to save file: {0}", file.Whole());
    return [file, saveDataString] { return Write(file, saveDataString); };
}

bool LocalFileSaveEngine::SaveToFile(const std::string& fileName, const std::string& saveDataString)
{
    BackgroundWork::Finish();
    return Writing(fileName, saveDataString)();
}

bool LocalFileSaveEngine::LoadFromFile(const std::string& fileName, std::string& saveDataString)
{
    BackgroundWork::Finish();
    saveDataString.clear();
    if (!Files::IsPlainName(fileName)) {
        Log::Warning(this, "Invalid arguments: fileName = {0}", fileName);
        return false;
    }
    const std::string path = GetFilePathBySaveFileName(fileName);
    unread.erase(path);
    passedOver.erase(path);
    written.erase(path);
    const bool isFirst = known.erase(path) == 0;
    FileContent<std::string> read = Read(path);
    if (read.IsMissing()) {
        if (logInfo)
            Log::Info(this, "Save file not exists: {0}", path);
        return false;
    }
    // An empty file is what some crashes of the machine leave.
    if (!read.content.empty()) {
        unread.erase(PreviousPath(fileName)); // Every save replaces that.
        if (isFirst && SaveSeal::IsWhole(read.content))
            TakeBackUnread(SavePath(*this, fileName), read.content);
    } else {
        passedOver.insert(path);
        read = Read(PreviousPath(fileName));
        if (read.content.empty())
            return false;
        Log::Warning(this, "The save before the last is loaded in place of {0}", path);
    }
    if (logInfo)
        Log::Info(this, "Read from save file: {0}", path);
    known[path] = read.content;
    saveDataString = std::move(read.content);
    return true;
}

bool LocalFileSaveEngine::DeleteFile(const std::string& fileName)
{
    BackgroundWork::Finish();
    if (!Files::IsPlainName(fileName)) {
        Log::Warning(this, "Invalid arguments: fileName = {0}", fileName);
        return false;
    }
    const std::string path = GetFilePathBySaveFileName(fileName);
    known.erase(path);
    written.erase(path);
    const FileResult deleted = Files::Delete(FileBehind(path));
    if (deleted || deleted.IsMissing())
        Files::Delete(PreviousPath(fileName));
    if (!deleted && !deleted.IsMissing())
        Log::Warning(this, "IOException! Message = {0}", deleted.message);
    else if (logInfo)
        Log::Info(this, deleted ? "Delete save file: {0}" : "Save file not exists: {0}", path);
    return bool(deleted);
}

/// True if the save before has taken its place.
bool LocalFileSaveEngine::SetAside(const std::string& fileName)
{
    const std::string path = GetFilePathBySaveFileName(fileName);
    return KeepAs(path, SavePath(*this, fileName).Free("damaged")) &&
        Files::Rename(PreviousPath(fileName), path);
}

bool LocalFileSaveEngine::GoBack(SaveFile* saveFile, const std::function<bool(const std::string& text)>& take)
{
    BackgroundWork::Finish();
    const std::string& name = saveFile->Name();
    const FileContent<std::string> previous = Read(PreviousPath(name));
    if (!previous)
        return false;
    if (!take(previous.content)) {
        unread.insert(PreviousPath(name));
        return false;
    }
    known[GetFilePathBySaveFileName(name)] = previous.content;
    if (!SetAside(name))
        unread.insert(GetFilePathBySaveFileName(name));
    return true;
}

void LocalFileSaveEngine::Save(SaveFile* saveFile, const std::string& saveDataString)
{
    OnSaveStarted();
    OnSaveCompleted(
        ResultOf(saveFile, [&](const std::string& name) { return SaveToFile(name, saveDataString); }));
}

void LocalFileSaveEngine::SaveInBackground(SaveFile* saveFile, const std::string& saveDataString)
{
    if (!saveFile)
        return Save(saveFile, saveDataString);
    OnSaveStarted();
    BackgroundWork::Start(
        Writing(saveFile->Name(), saveDataString), [engine = Ref(this), file = Ref(saveFile)](bool success) {
            if (engine)
                engine->OnSaveCompleted({file, success, ""});
        });
}

void LocalFileSaveEngine::Load(SaveFile* saveFile)
{
    std::string text;
    Result result = ResultOf(saveFile, [&](const std::string& name) { return LoadFromFile(name, text); });
    result.isBehind = saveFile && passedOver.contains(GetFilePathBySaveFileName(saveFile->Name()));
    OnLoadCompleted(result, text);
}

void LocalFileSaveEngine::Delete(SaveFile* saveFile)
{
    OnDeleteCompleted(ResultOf(saveFile, [&](const std::string& name) { return DeleteFile(name); }));
}

}
