// Save engines for consoles. Each works on its own console only.
#pragma once
#include "framework/saves/SaveFile.h"
#include "framework/saves/engines/SimpleSaveEngines.h"

namespace framework {

/// A console doesn't say why it gave nothing, and the game then begins anew. So a file that this run has
/// neither loaded nor written may be replaced only when a copy of it lies beside it.
class UnreadSaveGuard
{
public:
    void NoteLoad(const std::string& file, bool success) { isKnown[file] = success; }
    /// False, with a warning, if the file is there and no copy of it can be made.
    bool Release(const std::string& folder, const std::string& file);

private:
    std::map<std::string, bool> isKnown;
};

/// Toolbox.
class PS4SaveEngine : public SaveEngine
{
public:
    /// Not for players: it knows no way out when the storage is full or the data damaged.
    bool asyncReadWrite = true;

    bool Available() const override;
    void Save(SaveFile* saveFile, const std::string& saveDataString) override;
    void Load(SaveFile* saveFile) override;
    void Delete(SaveFile* saveFile) override;

protected:
    void DoInstall() override;

private:
    UnreadSaveGuard guard;

    DESCRIBE(PS4SaveEngine, SaveEngine, (asyncReadWrite))
};

class NsSaveEngine : public SaveEngine
{
public:
    bool includePreferences = true;             ///< Keeps the preferences along with each save.
    std::string fallbackSaveDataAppIdHexString; ///< Whose saves are read when this game has none.

    static std::string FileNameToMountFilePath(const std::string& fileName, const std::string& mountName)
    {
        return mountName + ":/" + fileName;
    }

    bool Available() const override;
    void Save(SaveFile* saveFile, const std::string& saveDataString) override;
    void Load(SaveFile* saveFile) override;
    void Delete(SaveFile* saveFile) override;

private:
    UnreadSaveGuard guard;

    DESCRIBE(NsSaveEngine, SaveEngine, (includePreferences, fallbackSaveDataAppIdHexString))
};

/// Toolbox.
class GameCoreSaveEngine : public TempSaveEngine
{
public:
    std::string containerName = "save";
    std::string fallbackSaveDataAppScid; ///< Whose saves are read when this game has none.

    bool Available() const override { return false; }

    DESCRIBE(GameCoreSaveEngine, TempSaveEngine, (containerName, fallbackSaveDataAppScid))
};

}
