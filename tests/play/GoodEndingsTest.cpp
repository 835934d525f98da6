// Who rests when he is tired ends well, in every story and every house.
#include "tests/pilots/Campaign.h"

using namespace game;

namespace {

// One table for all houses: a row fixes the scene and the cards in their order, while the house
// comes from the parameter of the test.
const std::vector<PlayThrough> restingWhenTired{
    {"Morning", "bedroom",
        {{"alarm", 1, 3, 0}, {"breakfast", 2, 5, -1}, {"eyes", 3, 5, 1}, {"dress", 4, 8, 0}}, "good",
        {"exercise"}},
    {"Aunt", "aunt",
        {{"tidy", 1, 4, 0}, {"biscuits", 2, 4, 2}, {"dust", 4, 11, 0}, {"dog", 5, 11, -1},
            {"change", 6, 11, 1}, {"tea", 8, 17, -1}, {"picture", 9, 19, -2}},
        "good", {"low"}},
    {"Marrow", "marrow",
        {{"coffee", 1, 0, 2}, {"water", 2, 5, 1}, {"slug", 4, 11, -1}, {"tuck", 5, 11, 1},
            {"rival", 6, 11, 0}, {"sing", 7, 14, -1}, {"sheep", 9, 14, 1}, {"sun", 11, 20, -1}},
        "good", {"beach"}},
    {"Attic", "attic",
        {{"arm", 1, 4, 0}, {"snack", 2, 4, 2}, {"trap", 3, 9, 1}, {"bump", 4, 9, 0}, {"light", 5, 9, 1},
            {"neighbours", 7, 15, -1}, {"covers", 9, 15, 1}, {"hush", 10, 15, 1}, {"up", 11, 21, -1}},
        "good", {"crab"}}};

// Adds nothing to its base; it is there to give the suite its name.
class GoodEndings : public InEachHouse
{
};

}

// Each house is a test of its own, so a failure in one doesn't keep the others from being played.
TEST_P(GoodEndings, AreReachedAndOpenTheNextBox) { PlayCampaign(restingWhenTired, GetParam()); }

// The empty first argument means that the names of the tests get no prefix.
INSTANTIATE_TEST_SUITE_P(, GoodEndings, InEachHouse::Houses());
