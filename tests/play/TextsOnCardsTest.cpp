// In every language all that a card says fits on a small monitor, whichever prop it names.
#include "tests/pilots/Foreigner.h"

using namespace game;

namespace {

class TextsOnCards : public InEachLanguage
{
};

}

TEST_P(TextsOnCards, FitFromTheFaceToTheBook)
{
    for (const char* story : stories)
        ReadAllCards(GetParam(), story);
}

INSTANTIATE_TEST_SUITE_P(In, TextsOnCards, InEachLanguage::With(Gear::Pad), InEachLanguage::Name);
