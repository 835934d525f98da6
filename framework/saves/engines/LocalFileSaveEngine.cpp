#include "framework/saves/engines/LocalFileSaveEngine.h"
#include "engine/system/Reset.h"
#include "framework/saves/SaveFile.h"
#include <filesystem>
#include <set>

namespace framework {

namespace {

/// Files that were there and gave no save. The trouble may pass, so they stay until a save needs their place.
std::set<std::string> unread;
const ResetAtStart forgetUnread{[] { unread.clear(); }};

/// Gives a file a second name, which takes no room and no reading. Where the disk knows no links, the file
/// moves.
bool KeepAs(const std::string& path, const std::string& kept)
{
    std::error_code error;
    std::filesystem::create_hard_link(
        Files::Join(Files::DataFolder(), path), Files::Join(Files::DataFolder(), kept), error);
    if (error && !Files::Rename(path, kept))
        return false;
    Log::Warning("The save can't be read and is kept as " + kept);
    return true;
}

std::string FreePath(const LocalFileSaveEngine& engine, const std::string& name)
{
    for (int number = 1;; ++number)
        if (std::string path = engine.GetFilePathBySaveFileName(Strings::Format("{0}-{1}", name, number));
            !Files::Exists(path))
            return path;
}

/// Replaces a file by one rename. What could not be read of it is kept under another name.
FileResult Replace(const LocalFileSaveEngine& engine, const std::string& name, const std::string& text)
{
    const std::string path = engine.GetFilePathBySaveFileName(name);
    if (!unread.contains(path) || !Files::Exists(path)) {
        unread.erase(path);
        return Files::WriteText(path, text);
    }
    const std::string kept = FreePath(engine, name + ".unread");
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

FileContent<std::string> Read(const std::string& path)
{
    FileContent<std::string> read = Files::ReadText(path);
    if (!read && !read.IsMissing()) {
        Log::Warning("IOException! Message = " + read.message);
        unread.insert(path);
    }
    return read;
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
    return GetFilePathBySaveFileName(fileName + ".previous");
}

void LocalFileSaveEngine::DoInstall()
{
    LogDetail("LocalFileSaveEngine path: {0}", SaveFileFolderPath());
    OnInstallationCompleted(true);
}

bool LocalFileSaveEngine::SaveToFile(const std::string& fileName, const std::string& saveDataString)
{
    if (saveDataString.empty() || !Files::IsPlainName(fileName)) {
        Log::Warning(
            "Invalid arguments: fileName = " + fileName + ", saveDataString = " + saveDataString, this);
        return false;
    }
    const std::string path = GetFilePathBySaveFileName(fileName);
    if (!Files::IsFolder(SaveFileFolderPath()))
        LogDetail("Create save file folder: {0}", SaveFileFolderPath());
    LogDetail("Write text to save file: {0}", path);
    const FileContent<std::string> last = Read(path);
    const bool isLastGood = !last.content.empty() && !unread.contains(path);
    if (const FileResult written = Replace(*this, fileName, saveDataString); !written) {
        Log::Warning("IOException! Message = " + written.message, this);
        return false;
    }
    if (isLastGood)
        if (const FileResult kept = Replace(*this, fileName + ".previous", last.content); !kept)
            Log::Warning("The save is done, but the one before it could not be kept. " + kept.message, this);
    return true;
}

bool LocalFileSaveEngine::LoadFromFile(const std::string& fileName, std::string& saveDataString)
{
    saveDataString.clear();
    if (!Files::IsPlainName(fileName)) {
        Log::Warning("Invalid arguments: fileName = " + fileName, this);
        return false;
    }
    const std::string path = GetFilePathBySaveFileName(fileName);
    unread.erase(path);
    FileContent<std::string> read = Read(path);
    if (read.IsMissing()) {
        LogDetail("Save file not exists: {0}", path);
        return false;
    }
    // An empty file is what some crashes of the machine leave.
    if (read.content.empty()) {
        read = Read(PreviousPath(fileName));
        if (read.content.empty())
            return false;
        Log::Warning("The save before the last is loaded in place of " + path, this);
    }
    LogDetail("Read from save file: {0}", path);
    saveDataString = std::move(read.content);
    return true;
}

bool LocalFileSaveEngine::DeleteFile(const std::string& fileName)
{
    if (!Files::IsPlainName(fileName)) {
        Log::Warning("Invalid arguments: fileName = " + fileName, this);
        return false;
    }
    const std::string path = GetFilePathBySaveFileName(fileName);
    const FileResult deleted = Files::Delete(path);
    if (deleted || deleted.IsMissing())
        Files::Delete(PreviousPath(fileName));
    if (deleted)
        LogDetail("Delete save file: {0}", path);
    else if (deleted.IsMissing())
        LogDetail("Save file not exists: {0}", path);
    else
        Log::Warning("IOException! Message = " + deleted.message, this);
    return bool(deleted);
}

/// True if the save before has taken its place.
bool LocalFileSaveEngine::SetAside(const std::string& fileName)
{
    const std::string path = GetFilePathBySaveFileName(fileName);
    return KeepAs(path, FreePath(*this, fileName + ".damaged")) &&
        Files::Rename(PreviousPath(fileName), path);
}

bool LocalFileSaveEngine::GoBack(SaveFile* saveFile, const std::function<bool(const std::string& text)>& take)
{
    const std::string& name = saveFile->Name();
    const FileContent<std::string> previous = Read(PreviousPath(name));
    if (!previous)
        return false;
    if (!take(previous.content)) {
        unread.insert(PreviousPath(name));
        return false;
    }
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

void LocalFileSaveEngine::Load(SaveFile* saveFile)
{
    std::string text;
    const Result result =
        ResultOf(saveFile, [&](const std::string& name) { return LoadFromFile(name, text); });
    OnLoadCompleted(result, text);
}

void LocalFileSaveEngine::Delete(SaveFile* saveFile)
{
    OnDeleteCompleted(ResultOf(saveFile, [&](const std::string& name) { return DeleteFile(name); }));
}

}
