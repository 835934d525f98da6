#pragma once
#include "game/entities/identity/IdResources.h"
#include "game/hashtags/Hashtag.h"

namespace game {

/// A set of hashtags by their names: those of the whole game, or a story's own.
class IdHashtagResources : public IdResources<Hashtag>
{
public:
    using IdResources::IdResources;

    DESCRIBE(IdHashtagResources, IdResources<Hashtag>, ())
};

}
