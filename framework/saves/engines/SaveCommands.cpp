// What scenes order when the game is to be saved or loaded: always the save in use.
#include "engine/system/BackgroundWork.h"
#include "framework/saves/SaveFile.h"
#include "framework/saves/engines/HybridSaveEngine.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"

namespace framework {

using State = SaveEngine::StateTypes;

// Runs in four steps, each watched by the time limit: install if needed, wait for the
// installation, reload the save in use, wait for its answer. A run that gets to its end raises
// exactly one of the two events.
class SaveEngineLoadCommand : public RoutineCommandBehaviorWithTimeLimit
{
public:
    BoundEvent<> onSuccess;
    StringEvent onFail;

protected:
    Routine RoutineCommand() override
    {
        // The component can be run again. If `hasCompleted` were left from the run before, the
        // wait for the answer would end at its first test and report the old outcome.
        message.clear();
        hasCompleted = success = false;
        HybridSaveEngine& engine = HybridSaveEngine::Instance();
        if (engine.State() == State::NotInstalled) {
            Log::Info(this, "Try to load while SaveEngine not installed. Auto install.");
            engine.Install();
        }
        // An installation that finished within `Install` skips this wait. An engine that is just
        // being uninstalled skips it too and goes straight to the failure below.
        if (engine.State() == State::Installing) {
            Log::Info(this, "Wait installing SaveEngine...");
            co_await While([&] { return engine.State() == State::Installing && !IsTimeOut(); });
        }
        if (engine.State() == State::Installed) {
            // The answer may come within the call. One that came too late for an earlier run is still
            // awaited.
            SaveFile& file = SaveFileStorage::Active();
            // Only the handler takes itself out of the event, so a run that timed out has left it
            // there. Removing it first keeps one subscription per command.
            file.LoadCompleted.Remove(this, &SaveEngineLoadCommand::OnLoadCompleted);
            file.LoadCompleted.Add(this, &SaveEngineLoadCommand::OnLoadCompleted);
            file.Reload();
            co_await While([&] { return !hasCompleted && !IsTimeOut(); });
        } else {
            Log::Info(this, "Cannot load save file for SaveEngine is not installed.");
        }
        // An answer beats the clock: if both came before this test, the answer counts. If the
        // installation failed within the limit, neither holds, and `onFail` gets an empty message.
        if (!hasCompleted && IsTimeOut()) {
            message = "Time Out";
            Log::Info(this, "Time out ({0}s)", timeLimit);
        }
        Log::Info(this, "Loading command completed: success = {0}, message = {1}", success, message);
        if (success)
            onSuccess.Raise();
        else
            onFail.Raise(message);
    }

private:
    // Detaches before anything else, so that later loads of the same file, ordered by others,
    // don't change what this run reports.
    void OnLoadCompleted(SaveFile* file, bool isSuccess, const std::string& text)
    {
        file->LoadCompleted.Remove(this, &SaveEngineLoadCommand::OnLoadCompleted);
        hasCompleted = true;
        success = isSuccess;
        message = text;
    }

    bool hasCompleted = false;
    bool success = false;
    std::string message;

    DESCRIBE(SaveEngineLoadCommand, RoutineCommandBehaviorWithTimeLimit, (onSuccess, onFail))
};

// Makes sure that the engine is installed, then hands the save in use to be written in the
// background. Whether the writing succeeded isn't passed on: with or without success, the end of
// the save ends the command.
class SaveEngineSaveCommand : public RoutineCommandBehaviorWithTimeLimit
{
public:
    // If false, the command ends as soon as the save has been handed over.
    bool waitSavingComplete = false;

protected:
    Routine RoutineCommand() override
    {
        HybridSaveEngine& engine = HybridSaveEngine::Instance();
        SaveFile& file = SaveFileStorage::Active();
        if (engine.State() != State::Installed) {
            Log::Info(this, "Try to save while SaveEngine is not installed. Auto install SaveEngine");
            // What was played since the last load must not be replaced by what was saved before.
            if (file.LoadedTimes() > 0) {
                engine.InstallWithoutLoading();
                co_await While([&] { return engine.State() == State::Installing && !IsTimeOut(); });
            } else {
                // Nothing was loaded yet, so a load command on a temporary object installs the
                // engine and reads the existing save before it is written over.
                loader = SceneObject::Make("SaveEngineSaveCommand: Load before save");
                const Ref<SaveEngineLoadCommand> load = loader->Add<SaveEngineLoadCommand>();
                load->Execute();
                // `load` is tested first because the temporary object may vanish during the wait.
                // The inner command has a time limit of its own besides this one.
                co_await While([&] { return load && load->IsExecuting() && !IsTimeOut(); });
                Destroy(loader);
            }
        }
        // Both ways above end here, also after a time-out or a failed installation; nothing is
        // written then.
        if (engine.State() != State::Installed) {
            Log::Warning(this, "SaveEngine is not installed. Save failed.");
            co_return;
        }
        if (waitSavingComplete)
            BackgroundWork::Finish(); // The end of an earlier save is not the one to wait for.
        // Without waiting, the command counts as completed from the start, and the loop at the end
        // stops at its first test.
        hasCompleted = !waitSavingComplete;
        // Done even if this run doesn't wait, because an earlier one that waited and timed out may
        // have left its handler.
        file.SaveCompleted.Remove(this, &SaveEngineSaveCommand::OnSaveCompleted);
        if (waitSavingComplete)
            file.SaveCompleted.Add(this, &SaveEngineSaveCommand::OnSaveCompleted);
        file.SaveInBackground();
        co_await While([&] { return !hasCompleted && !IsTimeOut(); });
    }
    // A command stopped during the load never reaches the `Destroy` after that wait, so the
    // temporary object is taken away here.
    void OnStopped() override { Destroy(loader); }

private:
    void OnSaveCompleted(SaveFile* file, bool, const std::string&)
    {
        file->SaveCompleted.Remove(this, &SaveEngineSaveCommand::OnSaveCompleted);
        hasCompleted = true;
    }

    bool hasCompleted = false;
    Ref<SceneObject> loader;

    DESCRIBE(SaveEngineSaveCommand, RoutineCommandBehaviorWithTimeLimit, (waitSavingComplete))
};

/// Toolbox: Waits until the save in use was loaded once, whatever came of it.
class SaveEngineWaitLoadedCommand : public RoutineCommandBehaviorWithTimeLimit
{
public:
    enum class WaitCondition
    {
        LoadedOnce
    };

    WaitCondition waitCondition = WaitCondition::LoadedOnce;

    // Looks at the count and not at an event, so a load that ended before this command began
    // satisfies it at once. The command itself starts no load.
    bool HasMetWaitCondition() const { return SaveFileStorage::Active().LoadedTimes() > 0; }

protected:
    Routine RoutineCommand() override
    {
        co_await While([this] { return !HasMetWaitCondition() && !IsTimeOut(); });
    }

    DESCRIBE(SaveEngineWaitLoadedCommand, RoutineCommandBehaviorWithTimeLimit, (waitCondition),
        (HasMetWaitCondition))
};
DESCRIBE_ENUM(SaveEngineWaitLoadedCommand::WaitCondition, LoadedOnce)

}
