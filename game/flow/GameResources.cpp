/*
 * Finds the shared resources by their tag, and includes headers of asset classes that its own
 * header only declares.
 */
#include "game/flow/GameResources.h"
#include "framework/wiring/Singletons.h"
#include "game/entities/identity/EnumIdEmFxDict.h"
#include "game/entities/looks/ToyMaterialFactory.h"
#include "game/hashtags/EnumIdHashtagDict.h"
#include "game/hashtags/HashtagFunctionFactory.h"
#include "game/missions/designs/MissionFactory.h"
#include "game/shop/merchandise/EnumIdMerchDict.h"
#include "game/stores/consoles/Ps5ActivitiesByStory.h"
#include "game/stories/Story.h"
#include "game/stories/StoryStorage.h"
#include "game/stories/designs/EnumIdEmojiDict.h"
#include "game/stories/play/EnumIdMelodyDict.h"

namespace game {

GameResources* GameResources::Instance()
{
    // Static, so one finder, made on the first call, serves all later ones.
    static ObjectInstanceFinder<GameResources> finder{"GameResources"};
    return finder.Instance();
}

}
