/*
 * Leads an engine through its states and spreads the news of its work. `Install` and `Uninstall`
 * check the state, enter the one in between and call the virtual `DoInstall` or `DoUninstall`.
 * These end, at once or later, in the matching completion method, which settles the state. Saving,
 * loading and deleting run in the derived engines, which report through the remaining methods;
 * those log if asked and then raise the event.
 */
#include "framework/saves/engines/SaveEngine.h"
#include "framework/saves/SaveFile.h"

namespace framework {

std::string SaveEngine::SaveFileOperationResult::ToString() const
{
    // A null save file gives "Fail (message = SaveFile is null.)"; without a message only the
    // first word remains.
    return (success ? "Success" : "Fail") + (message.empty() ? "" : " (message = " + message + ")");
}

// Spares engines the null check: `work` is called only with the name of an existing file, and its
// answer becomes `success`. The message stays empty when `work` fails.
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
    // The new state is in place before the event, so listeners that ask `State()` see it. Setting
    // the same state again raises nothing.
    const StateTypes old = std::exchange(state, value);
    if (value != old)
        StateChanged.Raise(this, value, old);
}

void SaveEngine::Install()
{
    if (state != StateTypes::NotInstalled) {
        Log::Info(this, "Cannot install SaveEngine on State: {0}", state);
        return;
    }
    if (logInfo)
        Log::Info(this, "Install SaveEngine {0}", Name());
    // Must come before `DoInstall`, which may complete within the call; set afterwards, it would
    // overwrite the final state.
    State(StateTypes::Installing);
    DoInstall();
}

void SaveEngine::Uninstall()
{
    if (state != StateTypes::Installed) {
        Log::Info(this, "Cannot uninstall SaveEngine on State: {0}", state);
        return;
    }
    if (logInfo)
        Log::Info(this, "Uninstall SaveEngine {0}", Name());
    State(StateTypes::Uninstalling);
    DoUninstall();
}

void SaveEngine::OnInstallationCompleted(bool success)
{
    State(success ? StateTypes::Installed : StateTypes::NotInstalled);
    if (logInfo)
        Log::Info(this, "Install {0} completed: success = {1}", Name(), success);
}

void SaveEngine::OnUninstallationCompleted(bool success)
{
    // A failed uninstallation leaves the engine installed and usable as before.
    State(success ? StateTypes::NotInstalled : StateTypes::Installed);
    if (logInfo)
        Log::Info(this, "Uninstall {0} completed: success = {1}", Name(), success);
}

void SaveEngine::OnSaveStarted()
{
    if (logInfo)
        Log::Info(this, "OnSaveStarted");
    SaveStarted.Raise(this);
}

void SaveEngine::OnSaveCompleted(const Result& result)
{
    if (logInfo)
        Log::Info(this, "{0}: result = {1}", "OnSaveCompleted", result);
    SaveCompleted.Raise(this, result);
}

void SaveEngine::OnDeleteCompleted(const Result& result)
{
    if (logInfo)
        Log::Info(this, "{0}: result = {1}", "OnDeleteCompleted", result);
    DeleteCompleted.Raise(this, result);
}

void SaveEngine::OnLoadCompleted(const Result& result, const std::string& loadedSaveDataString)
{
    if (logInfo)
        Log::Info(this, "{0}: result = {1}, data length = {2}", "OnLoadCompleted", result,
            Strings::Utf16Length(loadedSaveDataString));
    LoadCompleted.Raise(this, result, loadedSaveDataString);
}

}
