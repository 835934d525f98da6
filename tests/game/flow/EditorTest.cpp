// What the authors of the game see in an editor, and players never do.
#include "engine/core/Watch.h"
#include "engine/system/App.h"
#include "framework/scene/GlobalScreenTransition.h"
#include "game/bosses/read/BossReadSettings.h"
#include "game/entities/looks/ToyMaterialSettings.h"
#include "game/flow/PreloaderSceneController.h"
#include "game/flow/TempGameData.h"
#include "game/flow/developer/StoryMissionDesignEditorTest.h"
#include "game/flow/developer/Trial.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/medals/Medal.h"
#include "game/shop/MerchandiseShopAsset.h"
#include "game/stories/Story.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "tests/support/AssetGame.h"
#include "tests/support/PropGame.h"

using namespace game;

// The editor's one second of delay is followed in frames: at 30 only the player has the added
// scene, at 75 the editor has it too, at 135 only the player has reached Home, and at 255 both
// have.
TEST(Editor, ScenesComeSlowlyEnoughToBeLookedAt)
{
    for (const bool isEditor : {true, false}) {
        AssetGame game(
            {{"scenes/Home", "$type: Scene\nobjects: []"}, {"scenes/Extra", "$type: Scene\nobjects: []"}},
            "- {name: Preloader, active: false, components: [PreloaderSceneController]}\n"
            "- {name: Spawner, active: false, components: [GamePlaySpawner: {gamePlayByTypes: {keys: "
            "[Simple], "
            "values: [{loadSceneDelayInEditor: 1, additiveSceneNames: [Extra]}]}}]}\n");
        // Both objects are still inactive here, so that they start up knowing whether this is an
        // editor.
        App::IsEditor(isEditor);
        game.Find("Preloader")->Active(true);
        game.Find("Spawner")->Active(true);
        game.Frames(30);
        EXPECT_EQ(Scenes::IsLoaded("Extra"), !isEditor);
        game.Frames(45);
        // Checks the editor alone. The player may have left for Home by now, and the added scene
        // with it.
        EXPECT_TRUE(Scenes::IsLoaded("Extra") || !isEditor);
        game.Frames(60);
        EXPECT_EQ(Scenes::Active().Name() == "Home", !isEditor);
        game.Frames(120);
        EXPECT_EQ(Scenes::Active().Name(), "Home");
    }
}

// The cellar is the first room but closed, and the attic is the open one. A player therefore
// starts in the cellar and an author in the attic. The flag is set before the first frame, ahead
// of the choice of room.
TEST(Editor, PlayBeginsInTheRoomThatIsOpen)
{
    for (const bool isEditor : {true, false}) {
        TestGame game(R"(
- name: House
  components: [RoomStorage, RoomsController: {waitForPlayerBeforeStartInitialRoom: false}]
  children: [{name: Cellar, active: false, components: [Room]}, {name: Attic, components: [Room]}]
)");
        App::IsEditor(isEditor);
        game.Frames(60);
        EXPECT_EQ(game.Get<RoomStorage>("House")->CurrentRoom()->Name(), isEditor ? "Attic" : "Cellar");
    }
}

// The last card of the deck is used, so that finding it in first place shows it was moved there
// for the trial.
TEST(Editor, ACardThatIsTriedOutIsDealtFirst)
{
    PropGame game;
    Story& story = *game.Load<Story>("stories/marrow/story");
    TempGameData::CurrentStory(&story);
    StoryMissionDesignStorage& deck = *story.MissionDesignStorage();
    StoryMissionDesign* last = deck.NormalStoryMissionDesigns().back();
    deck.EditorTestDesign(last);
    EXPECT_EQ(deck.EditorTestDesign(), nullptr) << "players have no such card";

    App::IsEditor(true);
    deck.EditorTestDesign(last);
    deck.EditorTestDesignAutoPlay(true);
    EXPECT_EQ(deck.GetCurrentStoryMissionDesigns()[0], last);
    EXPECT_TRUE(deck.EditorTestDesignAutoPlay());
    // The card is not cleared, yet it can no longer be seen once the editor is off.
    App::IsEditor(false);
    EXPECT_EQ(deck.EditorTestDesign(), nullptr);
}

// Beginning returns an empty text when it works and otherwise says what is wrong. It comes before
// the scene is loaded, and the room and the card then have to be found in that scene.
TEST(Trial, BeginsWithTheCardTheRoomAndTheGoodsThatAreAskedFor)
{
    PropGame game;
    Story& story = *game.Load<Story>("stories/marrow/story");
    TempGameData::CurrentStory(&story);
    // The outer brackets are needed because the macro would otherwise split its arguments at the
    // commas inside the braces.
    EXPECT_EQ((Trial{"none", {}, {}}.Begin()),
        "there is no card none: name it by its path, such as stories/marrow/cards/sheep");
    // Asks the shop for the category anew on each call, so nothing is held on to across the
    // refresh below.
    const auto smallThings = [&] {
        return story.PropShopMerchStorage()->GetCategory(MerchandiseCategoryType::Third);
    };
    EXPECT_FALSE(smallThings()->IsUnlocked());
    const Trial trial{"stories/marrow/cards/sheep", "Attic", {"props/small/mug/0_mug"}};
    EXPECT_EQ(trial.Begin(), "");
    Scenes::Load(TestGame::Write("trial", R"(
- name: House
  components: [RoomStorage, RoomsController: {waitForPlayerBeforeStartInitialRoom: false}]
  children: [{name: Cellar, components: [Room]}, {name: Attic, active: false, components: [Room]}]
)"));
    game.Frames(60);
    // The cellar is the first room and the open one, so the attic can only come from the trial.
    EXPECT_EQ(game.Get<RoomStorage>("House")->CurrentRoom()->Name(), "Attic");
    // The scene's text has no object of this name: the trial has to provide it.
    EXPECT_EQ(game.Get<StoryMissionDesignEditorTest>("Trial")->testDesign->Name(), "sheep");
    // A refresh must neither lose the goods on trial nor add them twice. Their category, locked at
    // first, has to be open by the end.
    story.DynamicPropShop().Refresh(); // As added content does.
    game.Frames();
    ASSERT_EQ(story.PropShopMerchStorage()->EditorTestMerchandises().size(), 1u);
    EXPECT_EQ(story.PropShopMerchStorage()->EditorTestMerchandises()[0]->Name(), "0_mug");
    EXPECT_TRUE(smallThings()->IsUnlocked());
}

// Each asset is named after its owner and its place there: the text of round 1, group 2 in quarrel
// becomes quarrel_1_2. The medal uses its own name, not its id of 7.
TEST(Editor, NamesFollowTheirOwners)
{
    TestGame game;
    const auto text = [](const char* name) { return LocalizedText(Create<LocalizationTextAsset>(name)); };
    auto* quarrel = Create<BossReadSettings>("quarrel");
    quarrel->rounds.resize(2);
    quarrel->rounds[1].charGroupSpawns.resize(3);
    // This is a copy of the text, but it points to the same asset, so the new name is seen through
    // it as well.
    const LocalizedText shout = quarrel->rounds[1].charGroupSpawns[2].text = text("old");
    auto* medal = Create<Medal>("winner");
    medal->id = 7;
    medal->detail = text("old");
    EXPECT_EQ(medal->Id(), 7);
    ToyMaterialSettings toy;
    toy.settings.resize(2);
    Texture* const pictures[] = {Texture2D::Make(1, 1), Texture2D::Make(1, 1), Texture2D::Make(1, 1)};
    // One picture serves as both colour and emission here, and it has to end up with the plain
    // numbered name.
    toy.settings[0].texture = toy.settings[0].emissionTexture = pictures[0];
    toy.settings[1].texture = pictures[1];
    toy.settings[1].stickerTexture = pictures[2];

    // The player's turn has to come first, since a renaming lasts and "old" could not be found
    // after it.
    for (const bool isEditor : {false, true}) {
        App::IsEditor(isEditor);
        quarrel->RenameTextAssets();
        medal->RenameTextAssets();
        toy.RenameTextures("duck");
        EXPECT_EQ(shout.textAsset->Name(), isEditor ? "quarrel_1_2" : "old");
        EXPECT_EQ(medal->detail.textAsset->Name(), isEditor ? "winner_d" : "old");
    }
    EXPECT_EQ(pictures[0]->Name() + " " + pictures[1]->Name() + " " + pictures[2]->Name(),
        "duck_0 duck_1 duck_sticker");
}

// Both objects are inactive, so the values are there without the components ever having been
// enabled. The swapper was given no sprites and takes the one from the image beside it.
TEST(Editor, NewComponentsGetWhatTheyNeed)
{
    TestGame game(
        "- {name: Faint, active: false, components: [PlayerFainter]}\n"
        "- {name: Flag, active: false, components: [UiImage: {sprite: ui/icons/sleep}, SpritesSwapper: "
        "{flipSettings: [{flipX: true}]}]}\n");
    EXPECT_EQ(ReadPath("Faint/PlayerFainter.faintPoints.maxValue"), "10");
    EXPECT_EQ(ReadPath("Flag/SpritesSwapper.sprites"), "sleep (Sprite)");
    EXPECT_EQ(ReadPath("Flag/SpritesSwapper.flipSettings"), "") << "they are for the other way";
}
