/*
 * Checks how one root passes a piece of content to the displayers on and below its object, here
 * with hats as the content. The small classes only say what to show for a hat or for none; the
 * base classes find the targets and apply the result. UpdateDisplay changes the content and
 * refreshes the parts, while UpdateDisplayOfCurrentContent only refreshes them.
 */
#include "framework/ui/displays/ContentDisplayer.h"

using namespace framework;

namespace {

class Hat : public DataAsset
{
public:
    Ref<Texture> picture;

    DESCRIBE(Hat, DataAsset, (picture))
};

class HatRoot : public ContentDisplayerRootBehavior<Hat>
{
    DESCRIBE(HatRoot, ContentDisplayerRootBehavior<Hat>, ())
};
class HatName : public ContentTextPropertyDisplayer<Hat>
{
public:
    int updates = 0;
    std::string GetTextToDisplay(Ref<Hat> hat) override
    {
        ++updates;
        return hat ? hat->Name() : "none";
    }
    DESCRIBE(HatName, ContentTextPropertyDisplayer<Hat>, ())
};
class HatPicture : public ContentTexturePropertyDisplayer<Hat>
{
public:
    Texture* GetTextureToDisplay(Ref<Hat> hat) override { return hat ? hat->picture.Get() : nullptr; }
    DESCRIBE(HatPicture, ContentTexturePropertyDisplayer<Hat>, ())
};
class HatSwitch : public ContentGosActivatorOnCondition<Hat>
{
public:
    bool ContentHasMetCondition(Ref<Hat> hat) override { return hat; }
    DESCRIBE(HatSwitch, ContentGosActivatorOnCondition<Hat>, ())
};

}

TEST(ContentDisplayer, ShowsOneThingThroughManyParts)
{
    TestGame game(R"(
- name: Root
  components: [HatRoot, HatRoot, HatSwitch: {activeObjectsIfTrue: [$full], activeObjectsIfFalse: [$empty]}]
  children:
  - {name: Full, id: full}
  - {name: Empty, id: empty}
  - name: Name
    active: false
    components: [UiText, HatName]
  - name: Picture
    components: [RawImage, HatPicture]
)");
    LogRecorder log;
    auto* root = game.Get<HatRoot>("Root");
    std::string changes;
    auto nameOf = [](Ref<Hat> hat) { return hat ? hat->Name() : "none"; };
    EventToken changed =
        root->ContentChanged.Add([&](ContentDisplayerRootBehavior<Hat>*, Ref<Hat> from, Ref<Hat> to) {
            changes += nameOf(from) + ">" + nameOf(to) + " ";
        });
    EventToken updated =
        root->DisplayUpdated.Add([&](ContentDisplayerRootBehavior<Hat>*, Ref<Hat>) { changes += "! "; });

    Hat* cap = Create<Hat>("cap", [](Hat& hat) { hat.picture = Texture2D::White(); });
    root->UpdateDisplay(cap);
    // The object carries two roots on purpose, which is reported in the log but does not stop the
    // display.
    EXPECT_TRUE(log.Contains("Several content roots"));
    // Name is inactive from the start and is updated all the same.
    EXPECT_EQ(game.Get<UiText>("Name")->Text(), "cap");
    EXPECT_EQ(game.Get<RawImage>("Picture")->Texture(), Texture2D::White());
    EXPECT_TRUE(game.Find("Full")->Active());
    EXPECT_FALSE(game.Find("Empty")->Active());
    root->UpdateDisplayOfCurrentContent();

    // The switch still lists the destroyed object, so the next update has to get past a dead
    // reference.
    Destroy(game.Find("Full"));
    game.Frames();
    root->UpdateDisplay(nullptr);
    // Each update adds a "!", but a change is told only when the hat differs, and before its "!".
    // The middle "!" is the refresh with the same cap.
    EXPECT_EQ(changes, "none>cap ! ! cap>none ! ");
    EXPECT_EQ(root->FindChild<HatName>()->updates, 3);
    EXPECT_EQ(game.Get<UiText>("Name")->Text(), "none");
    // The picture displayer returned null for no hat, and the old texture stays instead of being
    // cleared.
    EXPECT_EQ(game.Get<RawImage>("Picture")->Texture(), Texture2D::White());
    EXPECT_TRUE(game.Find("Empty")->Active());
    // The search covers only children, so the two roots on the object itself do not count.
    EXPECT_FALSE(root->FindChild<HatRoot>());
}
