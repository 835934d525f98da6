#pragma once
#include "framework/Framework.h"

namespace framework {

class SaveFile;

/// Keeps the text of each save file somewhere, gives it back and deletes it. It may take its time, and tells
/// the end of each operation by one event, on the main thread.
class SaveEngine : public DataAsset
{
public:
    enum class StateTypes
    {
        NotInstalled = 0,
        Installing = 1,
        Installed = 2,
        Uninstalling = 3
    };

    struct SaveFileOperationResult
    {
        Ref<SaveFile> saveFile;
        bool success = false;
        std::string message;
        bool isBehind = false; ///< There is a later save than the one loaded, but it can't be read now.

        void Succeed() { End(true, ""); }
        void FailWithMessage(std::string text) { End(false, std::move(text)); }
        void FailWithMessageOfNullSaveFile() { End(false, "SaveFile is null."); }
        std::string ToString() const;

    private:
        void End(bool isSuccess, std::string text)
        {
            success = isSuccess;
            message = std::move(text);
        }
    };
    using Result = SaveFileOperationResult;

    bool logInfo = false;

    Event<SaveEngine*> SaveStarted;
    Event<SaveEngine*, StateTypes, StateTypes> StateChanged; ///< With the new and the old one.
    Event<SaveEngine*, const Result&> SaveCompleted, DeleteCompleted;
    Event<SaveEngine*, const Result&, const std::string&> LoadCompleted;

    /// Whether it can work on this machine.
    virtual bool Available() const = 0;
    virtual void Save(SaveFile* saveFile, const std::string& saveDataString) = 0;
    /// The same, for engines that would keep the main thread waiting and needn't.
    virtual void SaveInBackground(SaveFile* saveFile, const std::string& saveDataString)
    {
        Save(saveFile, saveDataString);
    }
    virtual void Load(SaveFile* saveFile) = 0;
    virtual void Delete(SaveFile* saveFile) = 0;
    /// The last save proved damaged: goes back to the one before, if this engine has it and `take` wants its
    /// text.
    virtual bool GoBack(SaveFile*, const std::function<bool(const std::string& text)>&) { return false; }

    StateTypes State() const { return state; }
    void Install();
    void Uninstall();

    // What engines tell when they are done.
    void OnInstallationCompleted(bool success);
    void OnUninstallationCompleted(bool success);
    void OnSaveStarted();
    void OnSaveCompleted(const Result& result);
    void OnLoadCompleted(const Result& result, const std::string& loadedSaveDataString);
    void OnDeleteCompleted(const Result& result);

protected:
    virtual void DoInstall() { OnInstallationCompleted(true); }
    virtual void DoUninstall() { OnUninstallationCompleted(true); }

    void State(StateTypes value);
    /// What came of work with the name of a save file.
    static Result ResultOf(SaveFile* saveFile, const std::function<bool(const std::string&)>& work);

private:
    StateTypes state = StateTypes::NotInstalled;

    DESCRIBE(SaveEngine, DataAsset, (logInfo), (Install, Uninstall, Available, (StateTypes() const)State))
};
DESCRIBE_ENUM(SaveEngine::StateTypes, NotInstalled, Installing, Installed, Uninstalling)

}
