#pragma once
#include "game/decoration/placer/PropPlacer.h"
#include "game/flow/DecoUI.h"
#include "game/flow/GameDirector.h"
#include "game/flow/GameSceneController.h"
#include "game/flow/StoryGameUiLocator.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"
#include "game/stories/StoryEnding.h"
#include "game/stories/cards/MissionElement.h"
#include "game/stories/cards/MissionWishList.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"
#include "tests/pilots/Pilot.h"

namespace game {

/// A pilot who knows his way through the screens of a story. With WRITE_INPUT_SCRIPT set he leaves his script
/// in that file.
class StoryPilot : public Pilot
{
public:
    using Phase = GameDirectorStateType;
    using Pilot::Pilot;
    ~StoryPilot()
    {
        if (const char* path = std::getenv("WRITE_INPUT_SCRIPT"))
            Files::WriteText(Files::InWorkingFolder(path), Script());
    }

    static Condition In(Phase phase)
    {
        return
            [phase] { return GameDirector::Instance() && GameDirector::InstanceCurrentStateType() == phase; };
    }
    static Condition InScene(std::string name)
    {
        return [name] { return Scenes::Active().Name() == name; };
    }
    static StoryPoints& Points() { return TempGameData::CurrentStory()->Points(); }
    static bool IsDone()
    {
        return !In(Phase::DoMission)() || GameMissionController::MissionInScene()->Progress() >= 1;
    }

    /// From the title to the first phase of the story whose box has the focus.
    bool Enter()
    {
        Wait(1);
        if (!TapUntil(
                PadButton::South, [] { return !InScene("Home")(); }, 30) ||
            !Until([] { return GameDirector::Instance(); }, 10))
            return false;
        Wait(2.5f);
        return TapUntil(
            PadButton::South, [] { return !In(Phase::GameStart)(); }, 20);
    }
    bool LookAt(std::string_view card)
    {
        const auto isLookedAt = [card] {
            const MissionElement* active = MissionWishList::Instance()->ActiveMissionElement();
            return active && active->StoryMissionDesign()->Name() == card;
        };
        if (!Until(In(Phase::MissionSelect), 10))
            return false;
        Wait(2);
        for (int i = 0; i < 32 && !isLookedAt(); ++i)
            Tap(i < 16 ? PadButton::Right : PadButton::Left);
        return isLookedAt();
    }
    /// From the cards through the casting to the play.
    bool Begin(std::string_view card)
    {
        Say("chooses " + std::string(card));
        return LookAt(card) && TapUntil(PadButton::South, In(Phase::DoMission), 40);
    }
    /// Does a thing again and again until the card is won, then reads the result.
    bool Win(const std::function<void()>& deed, Phase next = Phase::Deco)
    {
        Say("plays");
        for (int tries = 0; tries < 4 && !Until([] { return !In(Phase::DoMission)(); }, IsDone() ? 4 : 0);
             ++tries)
            deed();
        if (!Until(In(Phase::MissionComplete), 5))
            return false;
        Say("has won");
        Wait(4);
        return TapUntil(PadButton::South, In(next), 60);
    }
    /// Buys what comes first, and looks for a place for it.
    bool Shop()
    {
        Wait(2);
        Say("shops");
        for (int i = 0;
             i < 80 && In(Phase::Deco)() && (Points().Prop() > 0 || PropPlacer::Instance()->IsWorking()); ++i)
        {
            Tap(PadButton::South);
            Push(PropPlacer::Instance()->IsWorking() ? Direction(1.2f + static_cast<float>(i) * 2.4f)
                                                     : Vec2());
            Wait(0.35f);
            Push({});
        }
        if (PropPlacer::Instance()->IsWorking()) // Taken anew, it is offered a place where it fits.
            for (const PadButton button : {PadButton::East, PadButton::South, PadButton::South}) {
                Tap(button);
                Wait(0.5f);
            }
        return TapUntil(PadButton::South, In(Phase::MissionSelect), 20);
    }
    void Say(const std::string& what) const { std::printf("%6.1f s: he %s\n", Now(), what.c_str()); }
};

}
