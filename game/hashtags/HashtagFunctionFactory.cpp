/*
 * Brings the functions below a prop in line with its hashtags in two passes. The first takes each
 * unique hashtag, looks up the first template that applies to it and instantiates that below the
 * entity, unless one of its functions covers the hashtag already. The second asks the remaining
 * functions about the container as a whole and destroys those that no longer apply. Without a
 * shared factory no template is found, so nothing is made, but the second pass still runs.
 */
#include "game/hashtags/HashtagFunctionFactory.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/flow/GameResources.h"
#include "game/hashtags/HashtagFunction.h"

namespace game {

namespace {

/// Making or ending a function may change the hashtags again, so no list of them is kept across that.
std::vector<HashtagFunction*> FunctionsOf(const GameEntity& entity)
{
    std::vector<HashtagFunction*> functions = entity.GetAllBelow<HashtagFunction>(true);
    std::erase_if(functions, [&](const HashtagFunction* function) {
        // A function found further down may belong to another entity nested below this one. One
        // that is already being destroyed must not count either, or its hashtag would seem served
        // and get no new function.
        return function->IsDestroying() || function->MyEntity() != &entity;
    });
    return functions;
}

bool IsServed(const Hashtag* hashtag, const GameEntity& entity)
{
    // Asked anew for each hashtag, so a function made a moment ago for one also counts for the
    // next.
    return std::ranges::any_of(FunctionsOf(entity),
        [&](const HashtagFunction* function) { return function->ApplicableFor(hashtag); });
}

void MakeFunction(HashtagFunction* functionTemplate, GameEntity& entity)
{
    HashtagFunction* function = Instantiate(functionTemplate, entity.object);
    function->IsCreatedOnEntityNewlySpawned(entity.IsNewlySpawned());
    // Placed at the centre of what is rendered, which need not be the entity's origin.
    function->transform->Position(entity.RendererBoundsInfo().GetBounds().center);
    function->transform->LocalRotation({});
    function->transform->LocalScale(Vec3::One);
}

}

HashtagFunctionFactory* HashtagFunctionFactory::Instance()
{
    return GameResources::Shared(&GameResources::hashtagFunctionFactory);
}

HashtagFunction* HashtagFunctionFactory::FindHashtagFunctionTemplate(const Hashtag* hashtag)
{
    if (const HashtagFunctionFactory* factory = Instance())
        for (HashtagFunction* function : factory->hashtagFunctionTemplates)
            if (function && function->ApplicableFor(hashtag))
                return function;
    return nullptr;
}

void HashtagFunctionFactory::UpdateFunctionsFor(GameEntity* gameEntity)
{
    if (!gameEntity)
        return;
    const HashtagContainer* container = gameEntity->HashtagContainer();
    for (const Hashtag* hashtag : container->GetUniqueHashtags()) {
        HashtagFunction* functionTemplate = FindHashtagFunctionTemplate(hashtag);
        if (functionTemplate && !IsServed(hashtag, *gameEntity))
            MakeFunction(functionTemplate, *gameEntity);
    }
    // Listed afresh, since the pass above may have added functions.
    for (HashtagFunction* function : FunctionsOf(*gameEntity))
        if (!function->ApplicableFor(container))
            function->DestroySelf();
}

}
