/*
 * Starts a design of the tale by name, dealt or not: looked up and handed to the mission
 * controller, it has its phase set directly before South is tapped.
 */
#pragma once
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "tests/pilots/CardPilot.h"

namespace game {

/// He needn't wait until a card is dealt.
template<class SomePilot>
class InsisterAs : public SomePilot
{
public:
    using SomePilot::SomePilot;
    using Phase = CardPilot::Phase;

    bool Choose(std::string_view card) override
    {
        StoryMissionDesign* design =
            CardPilot::Tale().MissionDesignStorage()->FindStoryMissionDesignByDesignName(card);
        // Shop() is only called in Deco, and its failure ends the choice before anything is set
        // up.
        if (!design || (CardPilot::In(Phase::Deco)() && !this->Shop()))
            return false;
        GameMissionController::Instance()->SetupStoryMissionDesign(design);
        MissionWishList::Instance()->OnSelect.Raise();
        GameDirector::Instance()->GotoState(Phase::PrepareMission);
        return this->TapUntil(PadButton::South, CardPilot::In(Phase::DoMission), 40);
    }
};
using Insister = InsisterAs<CardPilot>;

}
