#pragma once
#include "game/Game.h"

namespace game {

class DecoUI;
class MissionWishList;

/// Tells the rest of the game where the screens for decorating and for the cards are.
class StoryGameUiLocator : public Component
{
public:
    Ref<game::DecoUI> decoUi;
    Ref<game::MissionWishList> missionWishList;

    // All are none in a scene without an object tagged "StoryGameUiLocator".
    static StoryGameUiLocator* Instance();
    static game::DecoUI* DecoUI();
    static game::MissionWishList* MissionWishList();

    DESCRIBE(StoryGameUiLocator, Component, (decoUi, missionWishList))
};

}
