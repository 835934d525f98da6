#include "game/flow/StoryGameUiLocator.h"
#include "framework/wiring/Singletons.h"

namespace game {

StoryGameUiLocator* StoryGameUiLocator::Instance()
{
    static ObjectInstanceFinder<StoryGameUiLocator> finder{"StoryGameUiLocator"};
    return finder.Instance();
}

DecoUI* StoryGameUiLocator::DecoUI() { return Instance() ? Instance()->decoUi.Get() : nullptr; }

MissionWishList* StoryGameUiLocator::MissionWishList()
{
    return Instance() ? Instance()->missionWishList.Get() : nullptr;
}

}
