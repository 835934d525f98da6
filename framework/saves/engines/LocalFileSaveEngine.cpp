#include "framework/saves/engines/LocalFileSaveEngine.h"
#include "framework/saves/SaveFile.h"

namespace framework {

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
    Files::Rename(path, PreviousPath(fileName));
    const FileResult written = Files::WriteText(path, saveDataString);
    if (!written) {
        Log::Warning("IOException! Message = " + written.message, this);
        Files::Rename(PreviousPath(fileName), path);
    }
    return bool(written);
}

bool LocalFileSaveEngine::LoadFromFile(const std::string& fileName, std::string& saveDataString)
{
    saveDataString.clear();
    if (!Files::IsPlainName(fileName)) {
        Log::Warning("Invalid arguments: fileName = " + fileName, this);
        return false;
    }
    const std::string path = GetFilePathBySaveFileName(fileName);
    // A crash in the middle of saving leaves only the save before.
    if (!Files::Exists(path) && Files::Rename(PreviousPath(fileName), path))
        Log::Warning("The last save was cut short, and the one before it takes its place: " + path, this);
    FileContent<std::string> read = Files::ReadText(path);
    if (read.IsMissing()) {
        LogDetail("Save file not exists: {0}", path);
        return false;
    }
    // An empty file is what some crashes of the machine leave.
    if (!read || read.content.empty()) {
        Log::Warning("IOException! Message = " + (read ? path + " is empty" : read.message), this);
        return SetAside(fileName) && LoadFromFile(fileName, saveDataString);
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
    // First, or it would come back.
    const bool hadPrevious = bool(Files::Delete(PreviousPath(fileName)));
    const FileResult deleted = Files::Delete(path);
    if (deleted)
        LogDetail("Delete save file: {0}", path);
    else if (deleted.IsMissing())
        LogDetail("Save file not exists: {0}", path);
    else
        Log::Warning("IOException! Message = " + deleted.message, this);
    return deleted || (deleted.IsMissing() && hadPrevious);
}

/// True if the save before has taken its place.
bool LocalFileSaveEngine::SetAside(const std::string& fileName)
{
    const std::string path = GetFilePathBySaveFileName(fileName);
    std::string kept;
    int copies = 0;
    do
        kept = GetFilePathBySaveFileName(Strings::Format("{0}.damaged-{1}", fileName, ++copies));
    while (Files::Exists(kept));
    if (!Files::Rename(path, kept))
        return false;
    Log::Warning("The save can't be read and is kept as " + kept, this);
    return bool(Files::Rename(PreviousPath(fileName), path));
}

bool LocalFileSaveEngine::GoBack(SaveFile* saveFile, const std::function<bool(const std::string& text)>& take)
{
    const FileContent<std::string> previous = Files::ReadText(PreviousPath(saveFile->Name()));
    if (!previous || !take(previous.content))
        return false;
    SetAside(saveFile->Name());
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
