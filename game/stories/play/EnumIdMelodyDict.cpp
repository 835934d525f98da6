/*
 * Fetches the melody dictionary from the shared game resources, if there is one.
 */
#include "game/stories/play/EnumIdMelodyDict.h"
#include "framework/motion/sounds/AudioClipSetting.h"
#include "game/flow/GameResources.h"

namespace game {

EnumIdMelodyDict* EnumIdMelodyDict::Instance() { return GameResources::Shared(&GameResources::idMelody); }

}
