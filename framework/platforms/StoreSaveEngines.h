// Save engines for stores that keep saves in their cloud. None of these stores is there, so none of them is
// ever the engine that fits; but one may still be chosen when nothing else is listed.
#pragma once
#include "framework/saves/engines/LocalFileSaveEngine.h"
#include "framework/saves/engines/SimpleSaveEngines.h"

namespace framework {

/// Toolbox: Keeps saves among the preferences.
class SteamCloudSaveEngine : public PreferencesSaveEngine
{
public:
    bool asyncSave = true;

    bool Available() const override { return false; }

    DESCRIBE(SteamCloudSaveEngine, PreferencesSaveEngine, (asyncSave))
};

/// Files in the cloud of that store.
class SteamCloudStorageProxy
{
public:
    static bool Save(const std::string& fileName, const std::string& text);
    static class SteamCloudStorageAsyncSaver* SaveAsync(SaveFile* saveFile, const std::string& text);
    static std::optional<std::string> Load(const std::string& fileName);
    static bool Delete(const std::string& fileName);
};

/// Toolbox: Writes one such file, and goes.
class SteamCloudStorageAsyncSaver : public Component
{
public:
    Event<SteamCloudStorageAsyncSaver*> Completed;
    Ref<SaveFile> saveFile;
    std::vector<uint8_t> byteDatas;

    bool IsSuccessful() const { return false; }
    const std::string& Message() const { return message; }
    float TimeElapsed() const { return Time::RealTime() - startTime; }

    void OnStart() override { Finish(); }
    void Finish();

private:
    float startTime = Time::RealTime();
    std::string message = "The store is not there.";

    DESCRIBE(SteamCloudStorageAsyncSaver, Component, (), (Finish, IsSuccessful, Message, TimeElapsed))
};

/// Toolbox: Keeps nothing, as there is no phone's cloud.
class MobileCloudSaveEngine : public SaveEngine
{
public:
    /// Would wait for the phone's cloud. As there is none, it is gone after its first frame.
    class Installer : public Component
    {
    public:
        static constexpr float TimeOut = 5;

        Ref<MobileCloudSaveEngine> mobileCloudSaveEngine;

        void OnStart() override { StartRoutine("Install", Install()); }

    private:
        Routine Install();

        DESCRIBE(Installer, Component, (mobileCloudSaveEngine))
    };

    bool Available() const override { return false; }
    void Save(SaveFile* saveFile, const std::string& saveDataString) override;
    void Load(SaveFile* saveFile) override;
    void Delete(SaveFile* saveFile) override;

protected:
    void DoInstall() override { OnInstallationCompleted(false); }

    DESCRIBE(MobileCloudSaveEngine, SaveEngine, ())
};

/// Toolbox: Does nothing and never answers: all of it would happen in that store's database.
class HuaWeiSaveEngine : public SaveEngine
{
public:
    static constexpr const char* CloudDbZoneName = "SaveDataZone";
    static constexpr const char* UserIdFieldName = "userId";

    std::string packageName = "package.name";

    std::string ObjectTypeInfoHelperJavaClassName() const { return packageName + ".ObjectTypeInfoHelper"; }
    std::string SaveDataJavaClassName() const { return packageName + ".SaveData"; }
    /// The engine in use, if it is this one.
    static HuaWeiSaveEngine* Instance();
    static std::string InstanceSaveDataJavaClassName();

    bool Available() const override { return false; }
    void Save(SaveFile*, const std::string&) override {}
    void Load(SaveFile*) override {}
    void Delete(SaveFile*) override {}

protected:
    void DoInstall() override {}
    void DoUninstall() override {}

    DESCRIBE(HuaWeiSaveEngine, SaveEngine, (packageName))
};

/// Toolbox: Keeps saves in files of a folder of its own.
class StoveSaveEngine : public LocalFileSaveEngine
{
public:
    bool Available() const override { return false; }
    void OnAuthored() override { pathConfig = LocalFilePathConfigure("Stove Saves"); }

    DESCRIBE(StoveSaveEngine, LocalFileSaveEngine, ())
};

/// Toolbox.
class TaptapSaveEngine : public LocalFileSaveEngine
{
public:
    static constexpr const char* MessageNoCurrentAccount = "未登录账号";

    std::string archiveSummary;

    bool Available() const override { return false; }

    DESCRIBE(TaptapSaveEngine, LocalFileSaveEngine, (archiveSummary))
};

/// Toolbox.
class WeGameSaveEngine : public LocalFileSaveEngine
{
public:
    bool Available() const override { return false; }
    void OnAuthored() override { pathConfig = LocalFilePathConfigure("WeGameSaves"); }

    DESCRIBE(WeGameSaveEngine, LocalFileSaveEngine, ())
};

}
