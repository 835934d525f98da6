#include "framework/saves/engines/SaveEngine.h"
#include "framework/saves/SaveFile.h"

namespace framework {

std::string SaveEngine::SaveFileOperationResult::ToString() const
{
    return (success ? "Success" : "Fail") + (message.empty() ? "" : " (message = " + message + ")");
}

SaveEngine::Result SaveEngine::ResultOf(
    SaveFile* saveFile, const std::function<bool(const std::string&)>& work)
{
    Result result{saveFile, false, ""};
    if (saveFile)
        result.success = work(saveFile->Name());
    else
        result.FailWithMessageOfNullSaveFile();
    return result;
}

void SaveEngine::State(StateTypes value)
{
    const StateTypes old = std::exchange(state, value);
    if (value != old)
        StateChanged.Raise(this, value, old);
}

void SaveEngine::Install()
{
    if (state != StateTypes::NotInstalled) {
        Log::Info(Strings::Format("Cannot install SaveEngine on State: {0}", state), this);
        return;
    }
    LogDetail("Install SaveEngine {0}", Name());
    State(StateTypes::Installing);
    DoInstall();
}

void SaveEngine::Uninstall()
{
    if (state != StateTypes::Installed) {
        Log::Info(Strings::Format("Cannot uninstall SaveEngine on State: {0}", state), this);
        return;
    }
    LogDetail("Uninstall SaveEngine {0}", Name());
    State(StateTypes::Uninstalling);
    DoUninstall();
}

void SaveEngine::OnInstallationCompleted(bool success)
{
    State(success ? StateTypes::Installed : StateTypes::NotInstalled);
    LogDetail("Install {0} completed: success = {1}", Name(), success);
}

void SaveEngine::OnUninstallationCompleted(bool success)
{
    State(success ? StateTypes::NotInstalled : StateTypes::Installed);
    LogDetail("Uninstall {0} completed: success = {1}", Name(), success);
}

void SaveEngine::OnSaveStarted()
{
    LogDetail("OnSaveStarted");
    SaveStarted.Raise(this);
}

void SaveEngine::OnSaveCompleted(const Result& result)
{
    LogDetail("{0}: result = {1}", "OnSaveCompleted", result);
    SaveCompleted.Raise(this, result);
}

void SaveEngine::OnDeleteCompleted(const Result& result)
{
    LogDetail("{0}: result = {1}", "OnDeleteCompleted", result);
    DeleteCompleted.Raise(this, result);
}

void SaveEngine::OnLoadCompleted(const Result& result, const std::string& loadedSaveDataString)
{
    if (logInfo)
        LogDetail("{0}: result = {1}, data length = {2}", "OnLoadCompleted", result,
            Strings::Utf16Length(loadedSaveDataString));
    LoadCompleted.Raise(this, result, loadedSaveDataString);
}

}
