/*
 * Fetches the id dictionary from the shared game resources at each call.
 */
#include "game/hashtags/EnumIdHashtagDict.h"
#include "game/flow/GameResources.h"

namespace game {

EnumIdHashtagDict* EnumIdHashtagDict::Instance() { return GameResources::Shared(&GameResources::idHashtag); }

}
