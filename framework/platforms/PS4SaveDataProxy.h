/*
 * Gives access to files in folders of the console's save data, each folder being described by an
 * entry in a settings asset. The proxy takes a folder's and a file's name, the settings choose the
 * folder, and a mounter holds its description. Calls without a folder pass an empty name, which
 * leads to the default. Each asynchronous call ends in its handler, which gets the result of the
 * matching direct call.
 */
#pragma once
#include "framework/platforms/ConsoleSaveData.h"
#include "framework/wiring/Singletons.h"

namespace framework {

/// A folder of the console's save data. There is one of these for each that was asked for.
class PS4SaveDataMounter : public Component
{
public:
    enum class StateType
    {
        Unmounted = 0,
        ReadOnly = 1,
        ReadWrite = 2
    };
    struct Settings
    {
        // Serves both as the name to look the folder up by and as the one given to
        // ConsoleSaveData.
        std::string dirName;
        int sizeInMb = 0;
        float readOnlyAutoUnmountDelay = 0;
        float readWriteAutoUnmountDelay = 0;

        DESCRIBE(Settings, void, (dirName, sizeInMb, readOnlyAutoUnmountDelay, readWriteAutoUnmountDelay))
    };

    static constexpr int DefaultErrorCode = -2135425010;

    // A copy made in CreateInstance, so later changes to the settings asset don't reach a mounter
    // that already exists.
    Settings settings;

    /// The folder of that name, or the default one if no such is known.
    static PS4SaveDataMounter* GetByDirName(const std::string& dirName);
    // Makes a new object at each call and doesn't enter it in the map; GetByDirName is the way to
    // get the shared one.
    static PS4SaveDataMounter* CreateInstance(const Settings& settings);
    const std::string& DirName() const { return settings.dirName; }
    StateType CurrentStateType() const { return StateType::Unmounted; }

    DESCRIBE(PS4SaveDataMounter, Component, (), (DirName, CurrentStateType))
};
DESCRIBE_ENUM(PS4SaveDataMounter::StateType, Unmounted, ReadOnly, ReadWrite)

/// Which folders there are.
class PS4SaveDataProxySettings : public DataAsset
{
public:
    PS4SaveDataMounter::Settings defaultMounterSettings; ///< Where saves lie.
    // Names should differ from each other and from the default's, since mounters are shared by
    // name.
    std::vector<PS4SaveDataMounter::Settings> otherMounterSettings;

    static PS4SaveDataProxySettings& Instance();
    // The reference points into this asset and is valid only as long as its lists are not changed.
    const PS4SaveDataMounter::Settings& GetMounterSettings(const std::string& dirName) const;

    DESCRIBE(PS4SaveDataProxySettings, DataAsset, (defaultMounterSettings, otherMounterSettings))
};

/// Toolbox: Reads and writes files of the console's save data, at once or some frames later. Without a
/// folder's name they lie in the default one.
class PS4SaveDataProxy : public GlobalSingletonBehaviour<PS4SaveDataProxy>
{
public:
    using Bytes = ConsoleSaveData::Bytes;
    using FileReadCompletedHandler = std::function<void(bool success, const Bytes& bytes)>;
    using FileWriteCompletedHandler = std::function<void(bool success)>;

    bool logInfo = false;

    // Tells only whether Initialize was called; the file methods don't ask for it.
    bool IsReady() const { return hasInitialized; }
    int ActiveUserId() const { return ConsoleSaveData::Instance().UserId(); }
    void Initialize();
    void InitializeIfNotYet();

    std::optional<Bytes> ReadFile(const std::string& fileName) { return ReadFile("", fileName); }
    // With two names the folder comes first. No value means that the read failed, which differs
    // from an empty file.
    std::optional<Bytes> ReadFile(const std::string& mountDirName, const std::string& fileName);
    bool WriteFile(const std::string& fileName, const Bytes& bytes) { return WriteFile("", fileName, bytes); }
    bool WriteFile(const std::string& mountDirName, const std::string& fileName, const Bytes& bytes);
    bool FileExists(const std::string& fileName) { return FileExists("", fileName); }
    bool FileExists(const std::string& mountDirName, const std::string& fileName);
    bool DeleteFile(const std::string& fileName) { return DeleteFile("", fileName); }
    bool DeleteFile(const std::string& mountDirName, const std::string& fileName);

    void ReadFileAsync(const std::string& fileName, FileReadCompletedHandler handler)
    {
        ReadFileAsync("", fileName, std::move(handler));
    }
    void ReadFileAsync(
        const std::string& mountDirName, const std::string& fileName, FileReadCompletedHandler handler);
    void WriteFileAsync(const std::string& fileName, Bytes bytes, FileWriteCompletedHandler handler)
    {
        WriteFileAsync("", fileName, std::move(bytes), std::move(handler));
    }
    // The bytes are taken by value, so the caller may change or drop its own buffer before the
    // write takes place in a later frame.
    void WriteFileAsync(const std::string& mountDirName, const std::string& fileName, Bytes bytes,
        FileWriteCompletedHandler handler);

private:
    // Takes its strings by value, as it outlives the call that starts it.
    Routine Read(std::string mountDirName, std::string fileName, FileReadCompletedHandler handler);
    Routine Write(
        std::string mountDirName, std::string fileName, Bytes bytes, FileWriteCompletedHandler handler);

    bool hasInitialized = false;

    DESCRIBE(PS4SaveDataProxy, GlobalSingletonBehaviour<PS4SaveDataProxy>, (), (IsReady, ActiveUserId))
};

}
