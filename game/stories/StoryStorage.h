#pragma once
#include "game/entities/identity/EnumIdObjectDict.h"

namespace game {

class Story;

/// The stories of the game.
class StoryStorage : public DataAsset
{
public:
    std::vector<Ref<Story>> stories;

    /// That of the scene's resources, or none.
    static StoryStorage* Instance();
    static const std::vector<Ref<Story>>& Stories();

    DESCRIBE(StoryStorage, DataAsset, (stories))
};

enum class StoryId
{
    None = 0,
    Tutorial = 10,
    IndieDev0 = 20,
    IndieDev1 = 21,
    IndieDev2 = 22
};
DESCRIBE_ENUM(StoryId, None, Tutorial, IndieDev0, IndieDev1, IndieDev2)

/// The stories by the ids under which added content knows them.
class EnumIdStoryDict : public EnumIdObjectDict<StoryId, Ref<Story>>
{
public:
    using Id = StoryId;

    /// That of the scene's resources, or none.
    static EnumIdStoryDict* Instance();

    DESCRIBE(EnumIdStoryDict, EnumIdObjectDict, ())
};

}
