/*
 * Looks up the story list and the id dictionary in the shared game resources.
 */
#include "game/stories/StoryStorage.h"
#include "game/flow/GameResources.h"

namespace game {

StoryStorage* StoryStorage::Instance() { return GameResources::Shared(&GameResources::storyStorage); }

const std::vector<Ref<Story>>& StoryStorage::Stories()
{
    // A static list, so that the returned reference stays valid when there is no storage.
    static const std::vector<Ref<Story>> none;
    return Instance() ? Instance()->stories : none;
}

EnumIdStoryDict* EnumIdStoryDict::Instance() { return GameResources::Shared(&GameResources::idStory); }

}
