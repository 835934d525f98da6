// In every language all that a card says fits on a phone, whichever prop it names.
#include "tests/pilots/Foreigner.h"

using namespace game;

namespace {

class TextsOnPhoneCards : public InEachLanguage
{
};

}

TEST_P(TextsOnPhoneCards, FitFromTheFaceToTheBook)
{
    for (const char* story : stories)
        ReadAllCards(GetParam(), story);
}

INSTANTIATE_TEST_SUITE_P(In, TextsOnPhoneCards, InEachLanguage::With(Gear::Fingers), InEachLanguage::Name);
