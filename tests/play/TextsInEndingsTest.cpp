// In every language, on a small monitor and on a phone, the endings and what comes after them fit their
// places.
#include "tests/pilots/Foreigner.h"

using namespace game;

namespace {

class TextsInEndings : public InEachLanguage
{
protected:
    // It returns void because a failed ASSERT leaves its function by a plain return. Such a
    // failure ends this one ending, and the loop in the test goes on with the next.
    static void ReadEnding(const std::string& scene, const std::string& ending)
    {
        Foreigner he(GetParam(), scene);
        ASSERT_TRUE(he.GoToTheCards());
        he.Points().Goal(ending == "good" ? 99 : 0);
        he.Points().Time(99);
        ASSERT_TRUE(he.Skim(he.Deck().FindStoryMissionDesignByDesignName(ending)));
        ASSERT_TRUE(he.Until(Visitor::Sees("Pillow"), 10));
        he.Read("ending", 3);
        he.Open("Pillow");
        // The attic puts a farewell between the ending and the pages, so the pillow has to be
        // opened a second time before he can leaf.
        if (scene == "Attic")
            he.Read("farewell", 3), he.Open("Pillow");
        he.Leaf("Back a page", 2);
        he.Open("Close");
        ASSERT_TRUE(he.Until(Visitor::InScene("Home"), 10));
        he.Read("completed", 7);
        EventSystem::Current()->Selected(he.Widget(scene));
        he.Read("visit");
        // The way back into the story, with its free play and the book behind the pause button, is
        // read after the good ending, so a bad one is done here.
        if (ending == "bad")
            return;
        Scenes::Load(scene);
        he.Wait(1);
        ASSERT_TRUE(he.GoToTheCards());
        he.Read("free-play", 2);
        ASSERT_TRUE(he.Skim(he.Deck().NormalStoryMissionDesigns().front()));
        he.Wait(2);
        he.Open("Pause button");
        he.Open("Book");
        he.Leaf("Back a page", 2);
    }
};

}

TEST_P(TextsInEndings, FitTheirPlaces)
{
    for (const char* story : stories)
        for (const char* ending : {"good", "bad"}) {
            SCOPED_TRACE(story + std::string(" ") + ending);
            ReadEnding(story, ending);
        }
}

INSTANTIATE_TEST_SUITE_P(
    In, TextsInEndings, InEachLanguage::With(Gear::Pad, Gear::Fingers), InEachLanguage::Name);
