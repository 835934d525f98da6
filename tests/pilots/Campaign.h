#pragma once
#include "tests/pilots/CardPilot.h"

namespace game {

/// A way through a story, with the numbers after each card that it is balanced for.
struct PlayThrough
{
    std::string scene, music;
    struct Day
    {
        std::string card;
        int time, goal, energy;
    };
    std::vector<Day> days;
    std::string ending;
    std::vector<std::string> freePlay;
};

/// From a first start all stories, one after the other in that house: from the box to the ending, the book
/// and home, then back for some free play. With BY_PAD set there is no stagehand, which takes several times
/// as long.
void PlayCampaign(const std::vector<PlayThrough>& ways, CardPilot::House house);

/// A test for each house that a story can begin in.
class InEachHouse : public testing::TestWithParam<CardPilot::House>
{
public:
    static auto Houses()
    {
        using enum CardPilot::House;
        return testing::Values(LivedIn, BadNight, MovingDay);
    }
};

}
