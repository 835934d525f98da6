/*
 * Keeps the current story in a static reference and fills it on the first request that finds it
 * empty. The order is the story set, then that of the scene's resources, then a new one.
 */
#include "game/flow/TempGameData.h"
#include "game/flow/GameResources.h"
#include "game/stories/Story.h"

namespace game {

static Ref<Story> currentStory;

Story* TempGameData::CurrentStory()
{
    if (currentStory)
        return currentStory;
    // Stored, so later calls return the same story.
    currentStory = GameResources::Shared(&GameResources::currentStory);
    if (currentStory) {
        GameResources* resources = GameResources::Instance();
        Log::Info(resources, "CurrentStory auto set to {0} by {1}", currentStory, *resources);
        return currentStory;
    }
    Log::Info(
        "CurrentStory is null and failed to get it from GameResources. Auto create one to keep it valid.");
    currentStory = Create<Story>("temp_story");
    return currentStory;
}

void TempGameData::CurrentStory(Story* value)
{
    currentStory = value;
    Log::Info(value, "CurrentStory set to {0}", currentStory);
}

}
