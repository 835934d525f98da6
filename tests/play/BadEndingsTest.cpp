// Who takes the biggest chores first ends badly, in every story and every house.
#include "tests/pilots/Campaign.h"

using namespace game;

namespace {

// Handed over whole to PlayCampaign, so the four stories are played as one list, from Morning to
// Attic, and not as a test each.
const std::vector<PlayThrough> workingFirst{
    {"Morning", "bedroom",
        {{"alarm", 1, 3, 0}, {"breakfast", 2, 5, -1}, {"dress", 3, 6, -2}, {"eyes", 4, 6, 0}}, "bad",
        {"alarm"}},
    {"Aunt", "aunt",
        {{"dust", 2, 6, -1}, {"tea", 4, 10, -2}, {"dog", 5, 10, -2}, {"tidy", 6, 11, -2},
            {"picture", 7, 12, -2}, {"talk", 8, 12, -2}, {"biscuits", 9, 12, 0}},
        "bad", {"dog"}},
    {"Marrow", "marrow",
        {{"sun", 2, 5, -2}, {"water", 3, 6, -2}, {"slug", 5, 9, -2}, {"rival", 6, 9, -2}, {"sing", 7, 10, -2},
            {"compost", 8, 10, -2}, {"tuck", 9, 10, 0}, {"coffee", 10, 10, 1}, {"sheep", 11, 10, 1}},
        "bad", {"bad"}},
    {"Attic", "attic",
        {{"neighbours", 2, 6, -1}, {"arm", 3, 8, -2}, {"bump", 4, 8, -2}, {"up", 6, 11, -2},
            {"trap", 7, 12, -2}, {"seance", 8, 12, -2}, {"hush", 9, 12, -1}, {"light", 10, 12, 1},
            {"snack", 11, 12, 1}},
        "bad", {"beach"}}};

// Adds nothing to its base; it only gives these tests a suite name of their own.
class BadEndings : public InEachHouse
{
};

}

// The house is the parameter, so the whole campaign is one test for each house.
TEST_P(BadEndings, AreReachedAndOpenTheNextBox) { PlayCampaign(workingFirst, GetParam()); }

// The prefix is left empty, so the names begin with BadEndings.
INSTANTIATE_TEST_SUITE_P(, BadEndings, InEachHouse::Houses());
