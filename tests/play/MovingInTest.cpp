// A new game of a later story begins with the choice of a house, and of what to wear in it.
#include "engine/core/RectTransform.h"
#include "engine/rendering/Material.h"
#include "engine/rendering/Renderer.h"
#include "engine/rendering/TextMesh.h"
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/graphics/UiText.h"
#include "engine/ui/widgets/Button.h"
#include "framework/saves/SaveFile.h"
#include "framework/wiring/switches/Switch.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/entities/skins/UgcPartName.h"
#include "game/flow/DecoUI.h"
#include "game/flow/GameDirector.h"
#include "game/flow/developer/Trial.h"
#include "game/house/layout/HouseSaverDataProp.h"
#include "tests/game/house/HouseGame.h"
#include "tests/pilots/PlayGame.h"

using namespace game;

namespace {

// Plays a scene as a player would: every helper ends in scripted input followed by some seconds of
// running time, so the next line of a test sees what came of it.
class NewStory : public PlayGame
{
public:
    explicit NewStory(const char* scene) : PlayGame(scene)
    {
        // Pad 0 has to be connected before Press can send buttons from it. The four seconds let
        // the scene settle before the first input.
        Play("- {frame: 1, connect: 0}");
        Seconds(4);
    }

    void Do(const std::string& steps, float seconds = 1.5f)
    {
        Play(steps);
        Seconds(seconds);
    }
    void Press(std::string_view button, float seconds = 1.5f)
    {
        // Format turns doubled braces into single ones, so South gives the step {frame: 1, pad: 0,
        // button: South}.
        Do(Strings::Format("- {{frame: 1, pad: 0, button: {0}}}", button), seconds);
    }
    /// The last that is shown of that name.
    void Tap(std::string_view name)
    {
        // Names are compared by their beginning only, and the loop runs on after a match, so a
        // later match replaces the point of an earlier one. The finger goes down there in frame 1
        // and is lifted in frame 5 without moving.
        Vec2 point;
        for (RectTransform* rect : Scenes::FindAll<RectTransform>())
            if (rect->Name().starts_with(name))
                point = *InputScript::centreOf(*rect->object);
        Do(Strings::Format(
            "- {{frame: 1, touch: 0, phase: Began, pos: [{0}, {1}]}}\n- {{frame: 5, touch: 0, phase: Ended}}",
            point.x, point.y));
    }

    // Works once he has moved in, which is why the tests press South twice before calling it.
    void OpenDressingTable()
    {
        Press("Start");
        Tap("Dressing table");
    }

    /// Nothing is left but the files.
    void Restart(const char* scene)
    {
        // The skin stays loaded across scenes, so its parts would still hold the values of the
        // last visit. They are reset after the saves are read and before the scene is loaded;
        // colour, width and motto seen afterwards must then come from what was saved.
        UgcSkin* skin = PropGame::Load<UgcSkin>("player/clothes/skin");
        SaveFileStorage::Active().Load();
        Scenes::Load("Home");
        Seconds(1);
        FindUgcPart<UgcColor>(skin, "stripe_colour")->ResetToDefault();
        FindUgcPart<UgcFloat>(skin, "narrow")->ResetToDefault();
        FindUgcPart<UgcText>(skin, "motto")->ResetToDefault();
        Scenes::Load(scene);
        Seconds(4);
    }

    // The switch of a hat may exist while nothing is worn, so its name is not enough: there must
    // be a renderer below it as well.
    static bool Wears(std::string_view hat)
    {
        return std::ranges::any_of(Scenes::FindAll<Switch>(),
            [hat](Switch* each) { return each->Name() == hat && each->GetBelow<Renderer>(); });
    }
    /// Else it would stick out through a hat.
    static bool IsCapTucked()
    {
        // Only a bone below the player counts, as other things may have one of the same name.
        // Without such a bone the answer is false, the same as for a cap that stands out.
        for (const Transform* bone : Scenes::FindAll<Transform>())
            if (bone->Name() == "CapTip" && bone->object->GetAbove<Player>())
                return bone->LocalScale().x < 0.1f;
        return false;
    }
    static std::string Motto()
    {
        // An empty text is returned if there is no such mesh, so a comparison with a real motto
        // then fails instead of crashing.
        for (const TextMesh* text : Scenes::FindAll<TextMesh>())
            if (text->Name() == "Motto")
                return text->Text();
        return "";
    }

    static bool IsDecorating()
    {
        return GameDirector::InstanceCurrentStateType() == GameDirectorStateType::Deco;
    }
    static int Saved(std::string_view merchandise)
    {
        // Counts the records of the house saver and not the things in the scene, so it shows what
        // would be kept.
        return std::ranges::count_if(HouseGame::Saver().Data()->propDatas,
            [&](const auto& record) { return record->id.merch == merchandise; });
    }
};

}

TEST(MovingIn, AFurnishedHouseBringsNoPointsAndKeepsTheMarrow)
{
    // Made before the game, so that warnings and errors from loading the first scene are counted
    // too.
    LogRecorder log(LogRecorder::Loud);
    NewStory game("Marrow");
    game.Press("South");
    // Faster than the houses are loaded.
    for (const char* button : {"Right", "Right", "Left", "South"})
        game.Press(button, 0.15f);
    game.Seconds(3);
    // The rest makes sense only in the decorating state, hence ASSERT: a choice that got lost in
    // the quick presses ends the test here.
    ASSERT_TRUE(game.IsDecorating());
    EXPECT_EQ(HouseGame::Story().Points().Prop(), 0);
    EXPECT_EQ(HouseGame::Story().Points().Creativity(), 3);
    EXPECT_EQ(game.Saved("fixture_marrow"), 1);
    EXPECT_EQ(game.Saved("2_box"), 0);
    ASSERT_EQ(game.Saved("2_sofa"), 1);
    // The furnished house has its sofa above a height of 3, so one that had dropped to the ground
    // would be noticed.
    EXPECT_GT(HouseGame::Props("sofa")[0]->transform->Position().y, 3);
    EXPECT_EQ(log.Count(LogKind::Warning) + log.Count(LogKind::Error), 0);
}

TEST(MovingIn, AnEmptyOneIsChosenByTouchAndComesWithPoints)
{
    NewStory game("Attic");
    game.Tap("Pillow");
    game.Tap("House");
    EXPECT_FALSE(game.IsDecorating()) << "a tap only shows the house";
    game.Tap("Move in");
    ASSERT_TRUE(game.IsDecorating());
    // The counterpart of the furnished house: 8 points and 6 boxes instead of none, and no sofa.
    EXPECT_EQ(HouseGame::Story().Points().Prop(), 8);
    EXPECT_EQ(game.Saved("2_box"), 6);
    EXPECT_EQ(game.Saved("2_sofa"), 0);
}

TEST(MovingIn, ACardThatIsTriedFindsAFurnishedHouse)
{
    NewStory game("Home");
    // The outer parentheses keep the commas inside the braces from splitting the macro's
    // arguments. Begin answers with a text, and only an empty one lets the test go on.
    ASSERT_EQ((Trial{"stories/marrow/cards/sheep", "", {}}.Begin()), "");
    TempGameData::CurrentStory(PropGame::Load<Story>("stories/marrow/story"));
    Scenes::Load("Marrow");
    game.Seconds(6);
    // No button was pressed since the scene was loaded, so the trial has to pass over the choice
    // of a house and the decorating by itself, and still find the sofa in place.
    EXPECT_EQ(GameDirector::InstanceCurrentStateType(), GameDirectorStateType::PrepareMission);
    EXPECT_EQ(HouseGame::Props("sofa").size(), 1u);
    EXPECT_TRUE(Scenes::FindAll<DecoUI>().empty()) << "the shop is shut";
}

TEST(MovingIn, NothingAnswersBehindThePauseMenu)
{
    NewStory game("Aunt");
    // Start opens the pause menu over the choice of houses and the last South resumes. That same
    // press must not reach the house behind the menu.
    for (const char* button : {"South", "Right", "Right", "Start", "South"})
        game.Press(button);
    ASSERT_FALSE(game.IsDecorating()) << "the press that resumed chose no house";

    // Now he moves in and takes something in hand before he pauses. Down and Up are moves within
    // the menu, and South resumes again, which the time scale above 0 confirms.
    for (const char* button : {"South", "South", "Start", "Down", "Up", "South"})
        game.Press(button);
    EXPECT_GT(Time::Scale(), 0);
    EXPECT_TRUE(PropPlacer::Instance()->Target().Merchandise())
        << "what he has taken is neither put down nor back";
    EXPECT_EQ(HouseGame::Story().Points().Prop(), 7);
}

TEST(DressingTable, HatStripesAndMottoAreStillThereTomorrow)
{
    LogRecorder log(LogRecorder::Loud);
    NewStory game("Aunt");
    game.Press("South");
    game.Press("South");
    game.OpenDressingTable();
    EXPECT_FALSE(game.Wears("Colander"));
    // The taps buy a hat, try one he can't afford, then pick a colour and a width. Motto comes
    // last because it leaves the text field open for the typing below.
    for (const char* button : {"Colander", "Flowerpot", "Plum", "Narrow", "Motto"})
        game.Tap(button);
    EXPECT_EQ(HouseGame::Story().Points().Creativity(), 0);
    EXPECT_TRUE(game.Wears("Colander"));
    // Backspace and B would otherwise close the table and open the book.
    game.Do("- {frame: 1, type: Bedd}\n- {frame: 5, key: Backspace}\n- {frame: 10, key: B}\n"
            "- {frame: 20, type: \" ist schön\"}\n- {frame: 25, key: Return}");
    // Bedd loses its last letter to Backspace, the B key adds none, and the quoted text keeps its
    // leading space.
    EXPECT_EQ(game.Motto(), "Bed ist schön");
    game.Press("East");
    game.Press("East");

    game.Restart("Aunt");
    EXPECT_TRUE(game.Wears("Colander"));
    EXPECT_FALSE(game.Wears("Flowerpot")) << "it was too dear";
    EXPECT_EQ(HouseGame::Story().Points().Creativity(), 0);
    const Material* cloth = game.Find("Man")->GetBelow<SkinnedMeshRenderer>()->SharedMaterial();
    // 0x8A is 138, so red should be about 0.541; the tolerance allows between two and three steps
    // of 255 either way.
    EXPECT_NEAR(cloth->Color().r, 0x8A / 255.0f, 0.01f);
    EXPECT_EQ(cloth->MainTexture()->Name(), "pyjamas_narrow");
    EXPECT_EQ(game.Motto(), "Bed ist schön");
    EXPECT_EQ(log.Count(LogKind::Warning) + log.Count(LogKind::Error), 0);
}

TEST(DressingTable, HisNameIsPlainTextAndTheSameInEveryStory)
{
    NewStory game("Aunt");
    game.Press("South");
    game.Press("South");
    game.OpenDressingTable();
    game.Tap("His name");
    game.Do("- {frame: 1, type: <b>Bob}\n- {frame: 5, key: Return}");
    game.Press("East");
    game.Press("East");

    Story* marrow = PropGame::Load<Story>("stories/marrow/story");
    // With the save data of this story deleted, the name can't come from there and must have been
    // kept apart from any one story.
    marrow->DeleteSaveData();
    marrow->SetAsCurrent();
    game.Restart("Marrow");
    // All texts on the screen are joined, so the test needn't know which of them tells the plot.
    std::string plot;
    for (const UiText* text : Scenes::FindAll<UiText>())
        plot += text->Text();
    EXPECT_NE(plot.find("Bob put his name down"), std::string::npos);
    EXPECT_EQ(plot.find("<b>Bob"), std::string::npos) << "it would be obeyed";

    game.Press("South");
    game.Press("South");
    game.OpenDressingTable();
    game.Tap("His name");
    // A single Backspace gives up the whole name, and Osbert takes its place. It is read from the
    // other story, though the change was made in this one.
    game.Do("- {frame: 1, key: Backspace}\n- {frame: 5, key: Return}");
    EXPECT_EQ(PropGame::Load<Story>("stories/aunt/story")->Character().Name(), "Osbert");
}

TEST(DressingTable, AHatIsKeptAtOnceAndNotThePriceOfAThingInHand)
{
    NewStory game("Aunt");
    game.Press("South");
    game.Press("South");
    // Sets the points to exactly 1, enough for the thing on the shelf, whose price brings them to
    // 0 while it is still in hand.
    HouseGame::Story().Points().Prop(1);
    game.Seconds(1);
    game.Find("Shelf")->GetBelow<Button>()->Click();
    game.OpenDressingTable();
    game.Tap("Colander");
    ASSERT_TRUE(game.Wears("Colander"));
    ASSERT_TRUE(PropPlacer::Instance()->IsPreviewing());
    EXPECT_EQ(HouseGame::Story().Points().Prop(), 0);
    game.Restart("Aunt");
    EXPECT_TRUE(game.Wears("Colander"));
    EXPECT_EQ(HouseGame::Story().Points().Creativity(), 0);
    // Buying the hat saves at once, yet the point for the thing that was never put down is back
    // after the restart.
    EXPECT_EQ(HouseGame::Story().Points().Prop(), 1);
}

TEST(DressingTable, ThePressThatBuysAHatPutsItOnAndItComesAlongToOtherStories)
{
    NewStory game("Aunt");
    for (const char* story : {"aunt", "marrow"}) {
        SCOPED_TRACE(story);
        // The story must be current before Restart loads its scene, or the house would open with
        // the other one's data.
        PropGame::Load<Story>(Strings::Format("stories/{0}/story", story))->SetAsCurrent();
        game.Restart(story == std::string_view("aunt") ? "Aunt" : "Marrow");
        game.Press("South");
        game.Press("South");
        game.OpenDressingTable();
        const bool isFirst = story == std::string_view("aunt");
        // In the second story he arrives with the hat on, so a tap here would take it off. The two
        // taps that follow take it off and put it on again in both stories, and cost nothing.
        if (isFirst)
            game.Tap("Colander");
        EXPECT_TRUE(game.Wears("Colander"));
        EXPECT_TRUE(game.IsCapTucked());
        game.Tap("Colander");
        EXPECT_FALSE(game.Wears("Colander"));
        EXPECT_FALSE(game.IsCapTucked());
        game.Tap("Colander");
        EXPECT_TRUE(game.Wears("Colander"));
        EXPECT_EQ(HouseGame::Story().Points().Creativity(), isFirst ? 0 : 3) << "it is paid for once";
        game.Press("East");
        game.Press("East");
    }
}

TEST(DressingTable, ThePadPassesEveryRowBothWays)
{
    NewStory game("Aunt");
    game.Press("South");
    game.Press("South");
    game.OpenDressingTable();
    // Presses once and names the row that is then selected. Something directly below the table is
    // a row itself, such as Motto; a single hat lies deeper and gives its parent, Hats. Broad and
    // Narrow are both reported as Width.
    const auto row = [&](const char* button) {
        game.Press(button, 0.3f);
        const SceneObject* selected = EventSystem::Current()->Selected();
        if (selected->Name() == "Broad" || selected->Name() == "Narrow")
            return std::string("Width");
        return selected->Parent()->Name() == "Dressing table" ? selected->Name() : selected->Parent()->Name();
    };
    for (const char* expected : {"Motto", "His name", "Width", "Colours", "Hats"})
        EXPECT_EQ(row("Up"), expected);
    // The way down starts from Hats, where the way up ended, and goes one row past Motto to Done.
    for (const char* expected : {"Colours", "Width", "His name", "Motto", "Done"})
        EXPECT_EQ(row("Down"), expected);

    // A pad can't type, so it must be able to leave the field again.
    game.Press("Up");
    // South opens the Motto field for typing, and Up has to lead out of it to the next row.
    game.Press("South");
    EXPECT_EQ(row("Up"), "His name");
}
