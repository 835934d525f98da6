/*
 * Fetches the shared icon dictionary from the idEmoji member of the game's resources.
 */
#include "game/stories/designs/EnumIdEmojiDict.h"
#include "engine/rendering/Texture.h"
#include "game/flow/GameResources.h"

namespace game {

EnumIdEmojiDict* EnumIdEmojiDict::Instance() { return GameResources::Shared(&GameResources::idEmoji); }

}
