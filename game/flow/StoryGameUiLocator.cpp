/*
 * Finds the scene's locator by its tag and hands on the two screens it refers to, or none without
 * a locator.
 */
#include "game/flow/StoryGameUiLocator.h"
#include "framework/wiring/Singletons.h"
#include "game/flow/DecoUI.h"
#include "game/stories/cards/MissionWishList.h"

namespace game {

StoryGameUiLocator* StoryGameUiLocator::Instance()
{
    // Static, so one finder serves all calls.
    static ObjectInstanceFinder<StoryGameUiLocator> finder{"StoryGameUiLocator"};
    return finder.Instance();
}

DecoUI* StoryGameUiLocator::DecoUI() { return Instance() ? Instance()->decoUi.Get() : nullptr; }

MissionWishList* StoryGameUiLocator::MissionWishList()
{
    return Instance() ? Instance()->missionWishList.Get() : nullptr;
}

}
