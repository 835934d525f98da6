#include "game/flow/GameResources.h"
#include "framework/wiring/Singletons.h"

namespace game {

GameResources* GameResources::Instance()
{
    static ObjectInstanceFinder<GameResources> finder{"GameResources"};
    return finder.Instance();
}

}
