#pragma once
#include "game/entities/identity/EnumIdObjectDict.h"

namespace engine {
class Sprite;
}

namespace game {

enum class EmojiId
{
    None = 0,
    HotBeverage = 1,
    PlayButton = 2,
    LightBulb = 3
};
DESCRIBE_ENUM(EmojiId, None, HotBeverage, PlayButton, LightBulb)

/// The icons of cards that have none of their own.
class EnumIdEmojiDict : public EnumIdObjectDict<EmojiId, Ref<Sprite>>
{
public:
    /// That of the scene's resources, or none.
    static EnumIdEmojiDict* Instance();

    DESCRIBE(EnumIdEmojiDict, EnumIdObjectDict, ())
};

}
