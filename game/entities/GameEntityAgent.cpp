/*
 * Passes the hashtags that a scene gives or takes on to the container of its prop, and does
 * nothing without a prop.
 */
#include "game/entities/GameEntityAgent.h"
#include "game/hashtags/HashtagContainer.h"

namespace game {

void GameEntityAgent::AddHashtag(Hashtag* hashtag)
{
    if (HashtagContainer* container = actor ? actor->HashtagContainer() : nullptr)
        container->AddHashtag(hashtag);
}

void GameEntityAgent::RemoveHashtag(Hashtag* hashtag)
{
    if (HashtagContainer* container = actor ? actor->HashtagContainer() : nullptr)
        container->RemoveHashtag(hashtag);
}

}
