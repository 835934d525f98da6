/*
 * Runs the capture commands in a game that draws, and checks the files they write and the textures
 * they hand over. Screenshots are judged by their paths under the ScreenShots folder, and by the
 * canvas and time scale being restored when a run is stopped. Photos travel through the onSuccess
 * event into an Album, from which the test reads size and pixels.
 */
#include "engine/ui/canvas/Canvas.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "tests/engine/rendering/PictureGame.h"
#include <filesystem>

using namespace framework;

namespace {

/// Keeps the photo that an event brings.
class Album : public Component
{
public:
    Ref<Texture> photo;
    void Keep(Texture* value) { photo = value; }

    DESCRIBE(Album, Component, (), (Keep))
};

std::string Pictures()
{
    const std::string folder = Files::Join(Files::DataFolder(), "ScreenShots");
    std::vector<std::string> names;
    // The iterator throws if the folder doesn't exist, so this is called only after a command has
    // had time to save something.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.is_regular_file())
            names.push_back(std::filesystem::relative(entry.path(), folder));
    // Directories are walked in no fixed order; sorting makes the text comparable, with capitals
    // before small letters.
    std::sort(names.begin(), names.end());
    return Strings::Join(names, " ");
}

}

TEST(Capture, SavesOnePictureForEachLanguage)
{
    PictureGame game(R"(
- {name: canvas, components: [Canvas]}
- name: shop
  components: [ScreenshotsLocalizedCommand: {screenshotName: shop, filesOrganizeMethod: SeperateLanguageFolders}]
- {name: moment, components: [ScreenshotCommand]}
)");
    PictureGame::MakeCamera();
    game.Frames(2);
    LogRecorder quiet; // Without settings there is only English.
    auto* shop = game.Get<RoutineCommandBehavior>("shop");
    shop->Execute();
    game.Frames(10);
    EXPECT_FALSE(shop->IsExecuting());
    EXPECT_EQ(Pictures(), "Chinese/shop_Chinese.png English/shop_English.png shop_.png");

    shop->Execute();
    // Steps frame by frame until the canvas is hidden for a picture, ten frames at most, so that
    // Stop falls in the middle of the work.
    for (int i = 0; i < 10 && game.Get<Canvas>("canvas")->Enabled(); ++i)
        game.Frames();
    EXPECT_FALSE(game.Get<Canvas>("canvas")->Enabled());
    shop->Stop();
    game.Frames();
    EXPECT_TRUE(game.Get<Canvas>("canvas")->Enabled());
    EXPECT_EQ(Time::Scale(), 1);

    game.Get<RoutineCommandBehavior>("moment")->Execute();
    game.Frames();
    // The seconds are left out of the expected name, as they depend on how long the game has run.
    EXPECT_NE(Pictures().find("Screenshot_2024-01-01_00-00-"), std::string::npos) << Pictures();
}

TEST(Capture, APhotoShowsAPartOfTheScreenTheRightWayUp)
{
    PictureGame game(R"(
- name: canvas
  components: [Canvas]
  children:
  - {name: upper, id: upper, components: [RectTransform: {anchorMin: [0, 0.5], anchorMax: [1, 1], sizeDelta: [0, 0]}]}
- {name: album, id: album, components: [Album]}
- name: photo
  components: [TakePhotoCommand: {areaRectTransform: $upper, onSuccess: [{target: $album, call: Keep, pass: true}]}]
)");
    PictureGame::MakeCamera(Color::Blue);
    // Ten high around y 5, the cube reaches from y 0 to y 10, so red fills the upper part and the
    // camera's blue would betray a wrong area.
    PictureGame::MakeThing("cube", {0, 5, 0}, {PictureGame::Plain(Color::Red)})
        ->transform->LocalScale({40, 10, 1});
    game.Frames(2);
    auto take = [&](int maxWidth) {
        Send(game.Find("photo"), "MaxWidth", maxWidth);
        game.Get<RoutineCommandBehavior>("photo")->Execute();
        game.Frames();
        // The album holds just the latest photo, so each one is checked before the next is taken.
        return game.Get<Album>("album")->photo->As<Texture2D>();
    };
    Texture2D* whole = take(9999);
    EXPECT_EQ(whole->Size(), Vec2(320, 90));
    EXPECT_TRUE(IsColor(whole->Pixel(10, 10), Color::Red));
    Texture2D* small = take(160);
    // Halving the width from 320 to 160 halves the height too, from 90 to 45.
    EXPECT_EQ(small->Size(), Vec2(160, 45));
    EXPECT_TRUE(IsColor(small->Pixel(10, 10), Color::Red));

    // The anchors already span 320, so the area becomes 640 by 90. At a width of 160 that is a
    // quarter: 90 / 4 = 22.5, cut to 22.
    game.Get<RectTransform>("upper")->SizeDelta({320, 0});
    Texture2D* wide = take(160);
    EXPECT_EQ(wide->Size(), Vec2(160, 22));
    // The screen covers only 40 to 120 of this photo, so 2 and 157 lie beyond its edges and must
    // be drawn all the same.
    for (const int x : {2, 80, 157})
        EXPECT_TRUE(IsColor(wide->Pixel(x, 10), Color::Red)) << "wider than the screen, at " << x;
}
