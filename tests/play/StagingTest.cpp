// The first and the last picture of each story show him, and what it is about, beside the page that tells it.
#include "tests/pilots/Foreigner.h"
#include "tests/pilots/PhotoAlbum.h"

using namespace game;

namespace {

struct Tableau
{
    std::string story, ending; ///< Without an ending it is the opening.
    std::vector<std::string> figures;
};

class Staging : public testing::TestWithParam<Gear>
{
protected:
    /// What a player would miss.
    static std::string Faults(const Tableau& scene)
    {
        std::string faults;
        const Camera& camera = *Camera::Main();
        if (!PhotoAlbum::ShowsFace(camera, camera.Aspect()))
            faults += "his face is hidden\n";
        const Vec2 head = camera.WorldToScreen(Visitor::Head()).XY();
        const SceneObject* page = Visitor::Widget("Pillow")->Parent();
        for (const SceneObject* part : page->Children())
            if (const RectTransform* rect = part->Get<RectTransform>();
                rect && part->ActiveInHierarchy() && ScreenRectOf(*rect).Contains(head))
                faults += "the page covers him\n";
        for (const std::string& name : scene.figures) {
            const GameEntity* figure = Visitor::Prop(name);
            const float shown = figure ? PhotoAlbum::ShareShown(camera, camera.Aspect(), *figure) : 0;
            if (shown < 0.2f)
                faults += Strings::Format("{0} is shown by {1:p0}\n", name, shown);
        }
        return faults;
    }
};

}

TEST_P(Staging, ShowsHimAndWhatTheStoryIsAboutBesideThePage)
{
    for (const Tableau& scene :
        {Tableau{"Morning", "good", {"fixture_pendant"}}, {"Morning", "bad", {"fixture_bed"}},
            {"Aunt", "good", {"card_aunt", "fixture_frame"}}, {"Aunt", "bad", {"card_aunt"}},
            {"Marrow", "good", {"fixture_marrow", "card_rosette"}}, {"Marrow", "bad", {"fixture_marrow"}},
            {"Attic", "good", {"fixture_bed"}}, {"Attic", "bad", {"card_sheet"}}})
    {
        SCOPED_TRACE(scene.story + " " + scene.ending);
        Foreigner he({LocalizationLanguageTypes::English, GetParam()}, scene.story);
        ASSERT_TRUE(he.Until(Visitor::Sees("Pillow"), 20));
        he.Read("opening-" + scene.story, 4);
        EXPECT_EQ(Faults({}), "") << "at the beginning";
        ASSERT_TRUE(he.GoToTheCards());
        he.Points().Goal(scene.ending == "good" ? 99 : 0);
        he.Points().Time(99);
        ASSERT_TRUE(he.Skim(he.Deck().FindStoryMissionDesignByDesignName(scene.ending)));
        ASSERT_TRUE(he.Until(Visitor::Sees("Pillow"), 20));
        he.Read("ending-" + scene.story + "-" + scene.ending, 3);
        EXPECT_EQ(Faults(scene), "");
    }
}

INSTANTIATE_TEST_SUITE_P(With, Staging, testing::Values(Gear::Pad, Gear::Fingers),
    [](const auto& gear) { return ToText(gear.param); });
