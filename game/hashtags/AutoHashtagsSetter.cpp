/*
 * Gives an entity the hashtags that follow from its own state: placeable, with or without a story,
 * and by size. AutoSetHashtagsFor() runs the three steps, each of which checks for a null entity
 * itself and writes to the entity's hashtag container. Size tags come from a list of infos, each
 * asked whether it fits the entity's radius.
 */
#include "game/hashtags/AutoHashtagsSetter.h"
#include "framework/wiring/Loaders.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/HashtagContainer.h"

namespace game {

void AutoSizeHashtagsSetter::AutoSetFor(GameEntity* gameEntity) const
{
    if (!gameEntity)
        return;
    HashtagContainer* container = gameEntity->HashtagContainer();
    const float radius = gameEntity->GetSizeRadius();
    // Without a positive radius the size tags stay as they were. Otherwise each is set either way,
    // so one that no longer fits is taken back.
    if (radius > 0)
        for (const SizeHashtagInfo& info : sizeHashtagInfos)
            container->SetSelfTagAmount(info.hashtag, info.IsApplicableFor(radius));
    if (!logInfo)
        return;
    std::string held;
    for (const SizeHashtagInfo& info : sizeHashtagInfos)
        if (container->GetTagAmount(info.hashtag) > 0)
            held += (held.empty() ? "" : ", ") + info.hashtag->Name();
    Log::Info(gameEntity, "{0} radius = {1:0.00}", *gameEntity, radius);
    Log::Info(gameEntity, "{0} size tags: {1}", *gameEntity, held);
}

HashtagList AutoSizeHashtagsSetter::GetAllSizeHashtags() const
{
    HashtagList all;
    for (const SizeHashtagInfo& info : sizeHashtagInfos)
        all.push_back(info.hashtag);
    return all;
}

AutoHashtagsSetter* AutoHashtagsSetter::Instance()
{
    // Created on the first call and shared by later ones.
    static DataAssetResourcesLoader<AutoHashtagsSetter> instanceLoader("auto_hashtags_setter");
    return instanceLoader.Object();
}

void AutoHashtagsSetter::AutoSetHashtagsFor(GameEntity* gameEntity) const
{
    AutoSetPlaceableHashtagFor(gameEntity);
    AutoSetStoryHashtagFor(gameEntity);
    AutoSetSizeHashtagsFor(gameEntity);
}

void AutoHashtagsSetter::AutoSetPlaceableHashtagFor(GameEntity* gameEntity) const
{
    if (!gameEntity || !gameEntity->isPlaceable)
        return;
    HashtagContainer* container = gameEntity->HashtagContainer();
    // Asked first so that running this again doesn't add the tag twice.
    if (container->GetTagAmount(hashtagForAnyPlaceable) == 0)
        container->AddHashtag(hashtagForAnyPlaceable);
}

void AutoHashtagsSetter::AutoSetStoryHashtagFor(GameEntity* gameEntity) const
{
    if (!gameEntity)
        return;
    HashtagContainer* container = gameEntity->HashtagContainer();
    // A placeable entity gets just one of the two; for one that isn't placeable both are false.
    container->SetSelfTagAmount(hasStoryHashtag, gameEntity->isPlaceable && gameEntity->HasStory());
    container->SetSelfTagAmount(noStoryHashtag, gameEntity->isPlaceable && !gameEntity->HasStory());
}

HashtagList AutoHashtagsSetter::GetAllHashtagsCanBeAutoSet() const
{
    HashtagList all = autoSizeHashtagsSetter.GetAllSizeHashtags();
    all.insert(all.begin(), hashtagForAnyPlaceable);
    return all;
}

}
