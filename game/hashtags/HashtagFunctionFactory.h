#pragma once
#include "game/Game.h"

namespace game {

class GameEntity;
class Hashtag;
class HashtagFunction;

/// Keeps the functions below a prop in line with its hashtags.
class HashtagFunctionFactory : public DataAsset
{
public:
    std::vector<Ref<HashtagFunction>> hashtagFunctionTemplates; ///< The first that applies is taken.

    /// None in a scene without resources.
    static HashtagFunctionFactory* Instance();
    static HashtagFunction* FindHashtagFunctionTemplate(const Hashtag* hashtag);
    /// Makes those that are missing, then destroys those whose hashtags are gone.
    static void UpdateFunctionsFor(GameEntity* gameEntity);

    DESCRIBE(HashtagFunctionFactory, DataAsset, (hashtagFunctionTemplates))
};

}
