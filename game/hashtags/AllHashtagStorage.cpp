/*
 * Looks hashtags up by name in two stages: the shared set is asked first, so its tag hides a story
 * tag of the same name, and a miss in both is logged.
 */
#include "game/hashtags/AllHashtagStorage.h"
#include "game/flow/GameResources.h"
#include "game/flow/TempGameData.h"
#include "game/hashtags/IdHashtagResources.h"
#include "game/stories/Story.h"

namespace game {

IdHashtagResources* AllHashtagStorage::SharedIdHashtagResources()
{
    GameResources* resources = GameResources::Instance();
    return resources ? &resources->sharedIdHashtags : nullptr;
}

Hashtag* AllHashtagStorage::FindByName(const std::string& name)
{
    const IdHashtagResources* shared = SharedIdHashtagResources();
    Hashtag* found = shared ? shared->Find(name) : nullptr;
    // The current story is needed only when the shared set has no match.
    if (!found)
        found = TempGameData::CurrentStory()->IdHashtagRsc().Find(name);
    if (!found)
        Log::Warning({}, "Failed to find Hashtag by name: {0}", name);
    return found;
}

}
