#pragma once
#include "framework/wiring/Singletons.h"
#include "game/stores/PlatformService.h"

namespace game {

/// The service to which a PlayStation 5 game posts what the player does. Without a console it never starts.
class ConsoleEventService : public PlatformService<ConsoleEventService>
{
public:
    using Properties = std::vector<std::pair<std::string, std::vector<std::string>>>;

    virtual bool HasStarted() const { return false; }
    virtual void Post(const std::string& /*eventName*/, const Properties&) {}
};

/// Posts trophies and activities to the console, and hears which activity the player launches there.
class PS5NetworkProxy : public GlobalSingletonBehaviour<PS5NetworkProxy>
{
public:
    using Ids = std::vector<std::string>;

    enum class ActivityEndOutcome
    {
        Completed = 0,
        Failed = 1,
        Abandoned = 2
    };
    enum class ActivityAvailabilityChangeMode
    {
        Full = 0,
        Delta = 1 ///< Activities that aren't named stay as they are.
    };

    bool logInfo = false;

    /// On the main thread, once the id is stored.
    static inline Event<const std::string&> LaunchActivityGameIntentNotified;

    /// Empty if there is none.
    static const std::string& LastLaunchActivityIntentActivityId();
    static void ClearLastLaunchActivityIntentActivityId();
    /// For the console, on any thread.
    static void OnLaunchActivityIntentNotified(const std::string& activityId);
    void SimulateLaunchActivityIntent(const std::string& activityId)
    {
        OnLaunchActivityIntentNotified(activityId);
    }

    bool UDSHasStarted() const { return ConsoleEventService::Instance().HasStarted(); }
    void PostEvent(const std::string& eventName) { Post(eventName, {}); }
    void PostStandardEventUnlockTrophy(int trophyId);
    void PostStandardEventUpdateTrophyProgress(int trophyId, int trophyProgress);
    void PostStandardEventActivityStart(const std::string& activityId);
    void PostStandardEventActivityEnd(const std::string& activityId, ActivityEndOutcome outcome);
    void PostStandardEventActivityTerminate() { PostEvent("terminate"); }
    void PostStandardEventActivityResume(
        const std::string& activityId, const Ids& completedActivities, const Ids& inProgressActivities);
    void PostStandardEventActivityAvailabilityChange(ActivityAvailabilityChangeMode mode,
        const Ids& availableActivities, const Ids& unavailableActivities);

private:
    void Post(const std::string& eventName, const ConsoleEventService::Properties& properties) const;

    DESCRIBE(PS5NetworkProxy, GlobalSingletonBehaviour<PS5NetworkProxy>, (logInfo),
        (SimulateLaunchActivityIntent, PostEvent, UDSHasStarted))
};
DESCRIBE_ENUM(PS5NetworkProxy::ActivityEndOutcome, Completed, Failed, Abandoned)
DESCRIBE_ENUM(PS5NetworkProxy::ActivityAvailabilityChangeMode, Full, Delta)

}
