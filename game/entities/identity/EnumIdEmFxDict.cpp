/*
 * Fetches the shared dictionary from GameResources by its idEmFx member.
 */
#include "game/entities/identity/EnumIdEmFxDict.h"
#include "game/flow/GameResources.h"

namespace game {

EnumIdEmFxDict* EnumIdEmFxDict::Instance() { return GameResources::Shared(&GameResources::idEmFx); }

}
