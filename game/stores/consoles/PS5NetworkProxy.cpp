/*
 * Turns trophies and activities into named events for the console's event service, and takes in
 * the activity the player launches there. Outgoing calls all end in Post, with properties as pairs
 * of a name and a list of texts, so a single value is a list of one. The launched id goes the
 * other way: it is moved to the main thread, stored in a static and then announced. It stays
 * readable until it is cleared or another launch replaces it.
 */
#include "game/stores/consoles/PS5NetworkProxy.h"

namespace game {

static std::string lastLaunchedId;
static const ResetAtStart forgetTheNetwork{[] { lastLaunchedId.clear(); }};

const std::string& PS5NetworkProxy::LastLaunchActivityIntentActivityId() { return lastLaunchedId; }
void PS5NetworkProxy::ClearLastLaunchActivityIntentActivityId() { lastLaunchedId.clear(); }

void PS5NetworkProxy::OnLaunchActivityIntentNotified(const std::string& activityId)
{
    // Storing and announcing happen in one call on the main thread, in this order, so a listener
    // that reads the last id gets the one it was just told. One that clears it there isn't
    // overruled afterwards.
    OnMainThread([](const std::string& id) {
        lastLaunchedId = id;
        LaunchActivityGameIntentNotified.Raise(id);
    })(activityId);
}

void PS5NetworkProxy::PostStandardEventUnlockTrophy(int trophyId)
{
    Post("trophy", {{"id", {ToText(trophyId)}}});
}

void PS5NetworkProxy::PostStandardEventUpdateTrophyProgress(int trophyId, int trophyProgress)
{
    // Numbers travel as text: trophy 3 at progress 40 gives id "3" and progress "40".
    Post("trophyProgress", {{"id", {ToText(trophyId)}}, {"progress", {ToText(trophyProgress)}}});
}

void PS5NetworkProxy::PostStandardEventActivityStart(const std::string& activityId)
{
    Post("start", {{"id", {activityId}}});
}

void PS5NetworkProxy::PostStandardEventActivityEnd(const std::string& activityId, ActivityEndOutcome outcome)
{
    Post("end", {{"id", {activityId}}, {"outcome", {ToText(outcome)}}});
}

void PS5NetworkProxy::PostStandardEventActivityResume(
    const std::string& activityId, const Ids& completedActivities, const Ids& inProgressActivities)
{
    Post("resume",
        {{"id", {activityId}}, {"completed", completedActivities}, {"inProgress", inProgressActivities}});
}

void PS5NetworkProxy::PostStandardEventActivityAvailabilityChange(
    ActivityAvailabilityChangeMode mode, const Ids& availableActivities, const Ids& unavailableActivities)
{
    // Both lists are sent even when empty; the mode tells how activities in neither of them are to
    // be taken.
    Post("availability",
        {{"mode", {ToText(mode)}}, {"available", availableActivities},
            {"unavailable", unavailableActivities}});
}

void PS5NetworkProxy::Post(
    const std::string& eventName, const ConsoleEventService::Properties& properties) const
{
    if (logInfo)
        Log::Info(this, "Post {0}", eventName);
    // Posts whether or not the service has started; logInfo affects only the log.
    ConsoleEventService::Instance().Post(eventName, properties);
}

/// Lets scenes post an event.
class PS5NetworkProxyAgent : public Component
{
public:
    void PostEvent(const std::string& eventName) { PS5NetworkProxy::Instance()->PostEvent(eventName); }

    DESCRIBE(PS5NetworkProxyAgent, Component, (), (PostEvent))
};

}
