#pragma once
#include "framework/saves/engines/SaveEngine.h"
#include "framework/wiring/MachineNames.h"

namespace framework {

/// A folder on the player's disk, as designers choose it.
class LocalFilePathConfigure
{
public:
    enum class PathType
    {
        PersistentDataPath = 0,
        SpecialFolder = 1, ///< `rootFolder`
        Empty = 10
    };

    PathType pathType = PathType::PersistentDataPath;
    SpecialFolder rootFolder = SpecialFolder::Documents;
    std::vector<std::string> childFolders;

    LocalFilePathConfigure() = default;
    explicit LocalFilePathConfigure(std::string childFolder) : childFolders{std::move(childFolder)} {}
    explicit LocalFilePathConfigure(std::vector<std::string> childFolders)
        : childFolders(std::move(childFolders))
    {}

    /// Worked out at the first question and then kept.
    const std::string& FullPath() const;

    DESCRIBE(LocalFilePathConfigure, void, (pathType, rootFolder, childFolders), (FullPath))

private:
    mutable std::string fullPath;
};
DESCRIBE_ENUM(LocalFilePathConfigure::PathType, PersistentDataPath, SpecialFolder, Empty)

/// Keeps each save in a file of its own, and beside it the save before, for the day on which the file can't
/// be read. Whatever can't be read is kept too, under another name.
class LocalFileSaveEngine : public SaveEngine
{
public:
    LocalFilePathConfigure pathConfig{"Saves"};
    std::string fileSuffix = "dat";

    const std::string& SaveFileFolderPath() const { return pathConfig.FullPath(); }
    std::string GetFilePathBySaveFileName(std::string_view fileName) const;

    bool SaveToFile(const std::string& fileName, const std::string& saveDataString);
    bool LoadFromFile(const std::string& fileName, std::string& saveDataString);
    bool DeleteFile(const std::string& fileName);

    bool Available() const override { return true; }
    void Save(SaveFile* saveFile, const std::string& saveDataString) override;
    /// All other operations wait for it, so their order is kept.
    void SaveInBackground(SaveFile* saveFile, const std::string& saveDataString) override;
    void Load(SaveFile* saveFile) override;
    void Delete(SaveFile* saveFile) override;
    bool GoBack(SaveFile* saveFile, const std::function<bool(const std::string& text)>& take) override;

protected:
    void DoInstall() override;

private:
    /// The writing of a save, which any thread may do; it fails at once if the arguments are wrong.
    std::function<bool()> Writing(const std::string& fileName, const std::string& saveDataString) const;
    std::string PreviousPath(const std::string& fileName) const;
    bool SetAside(const std::string& fileName);

    DESCRIBE(LocalFileSaveEngine, SaveEngine, (pathConfig, fileSuffix), (SaveFileFolderPath))
};

}
