/*
 * Starts the whole game headless on a data folder of its own and checks how it opens, how its
 * pause is worked, and that what was chosen there is kept. Inputs are scripts of numbered frames;
 * Play takes a script and Frames or Seconds then lets the game run through it. For the tests of
 * keeping, one game is destroyed and another is started on the same folder, so the folder must
 * outlive both.
 */
#include "engine/rendering/Quality.h"
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/languages/Localization.h"
#include "framework/motion/sounds/GlobalMusicPlayer.h"
#include "framework/saves/SaveFile.h"
#include "framework/saves/engines/HybridSaveEngine.h"
#include "framework/scene/GlobalScreenTransition.h"
#include "tests/pilots/PlayGame.h"
#include <filesystem>
#include <unistd.h>

using namespace framework;

namespace {

/// The game as it is when it is started with this data folder.
class StartedGame : public PlayGame
{
public:
    explicit StartedGame(const std::string& dataFolder, bool isTablet = false)
        : PlayGame("playground", Start(dataFolder, isTablet))
    {}

    /// Language, quality, width of the screen and loudness.
    static std::string Chosen()
    {
        const AudioGroup* music = GlobalMusicPlayer::Instance().Audio()->output;
        return Strings::Format("{0} {1} {2} {3:f2}", Localization::CurrentLanguage(), Quality::Level(),
            Screen::Width(), music->Gain());
    }

private:
    // Static, as it is called for the base constructor's argument. A tablet differs from the
    // default start in its kind of device and its platform; the screen sizes on offer are the
    // same.
    static StartUp Start(const std::string& dataFolder, bool isTablet)
    {
        StartUp start = StartUp::Headless();
        start.dataFolder = dataFolder;
        start.screen = ScreenFacts();
        start.screen->resolutions = {{1280, 720}, {1920, 1080}};
        if (isTablet) {
            start.device->kind = DeviceKind::Handheld;
            start.device->platform = Platform::Android;
        }
        return start;
    }
};

/// A data folder of its own, which goes with it.
struct DataFolder
{
    // The process number keeps test runs side by side out of each other's folders.
    const std::string path =
        std::filesystem::temp_directory_path() / Strings::Format("quillmoor-start-{0}", getpid());
    // Declare the folder before the game: locals are destroyed in reverse order, so the game is
    // gone before its files are.
    ~DataFolder() { std::filesystem::remove_all(path); }
};

// Opens the pause, goes down two choices and enters the settings. It ends at frame 20, so steps
// added to it have to come later; the tests begin at 30.
const std::string toSettings = "- {frame: 5, key: Escape}\n- {frame: 10, key: S}\n- {frame: 15, key: S}\n"
                               "- {frame: 20, key: Return}\n";

/// The same steps by keys and by pad: pause, settings, another language, one less of picture, three of
/// sound and one of screen.
std::string BySelection(bool isPad)
{
    // The pad is connected at frame 1, before the first step at frame 2.
    std::string script = isPad ? "- {frame: 1, connect: 0}\n" : "";
    int frame = 2;
    for (const char* step : {"Pause", "Down", "Down", "Use", "Use", "Down", "Left", "Down", "Left", "Left",
             "Left", "Down", "Left", "Down", "Down", "Use", "Pause"})
    {
        // As a view it is compared by its letters; two plain pointers would be compared by
        // address.
        const std::string_view name = step;
        const bool isAcross = name == "Left";
        if (!isPad)
            script += Strings::Format("- {{frame: {0}, key: {1}}}\n", frame,
                name == "Pause"     ? "Escape"
                    : name == "Use" ? "Return"
                    : isAcross      ? "A"
                                    : "S");
        else if (name == "Pause" || name == "Use")
            script += Strings::Format(
                "- {{frame: {0}, pad: 0, button: {1}}}\n", frame, name == "Use" ? "South" : "Start");
        else
            script += Strings::Format("- {{frame: {0}, pad: 0, axis: {1}, value: -1}}\n"
                                      "- {{frame: {2}, pad: 0, axis: {1}, value: 0}}\n",
                frame, isAcross ? "LeftX" : "LeftY", frame + 1);
        // Seventeen steps, five frames apart, put the last one at frame 82.
        frame += 5;
    }
    return script;
}

std::string ByMouse()
{
    return "- {frame: 1, key: Escape}\n"
           "- {frame: 10, click: Pause/Menu/Choices/Settings}\n"
           "- {frame: 20, click: Pause/Menu/Settings page/Panel/Language}\n"
           "- {frame: 25, move: [1180, 610]}\n- {frame: 26, mouse: 0}\n"
           "- {frame: 30, move: [1030, 370]}\n- {frame: 31, mouse: 0}\n"
           "- {frame: 40, click: Pause/Menu/Settings page/Panel/Sound slider}\n"
           "- {frame: 50, click: Pause/Menu/Settings page/Panel/Done}\n"
           "- {frame: 60, click: Pause/Menu/Choices/Resume}\n";
}

// A phone's screen is not the player's to set.
std::string ByFinger()
{
    std::string script;
    int frame = 1;
    // The screen keeps its size here, so all places are in the same pixels. The seven touches
    // begin at frames 1, 11 and so on to 61, and each is lifted two frames later.
    for (const Vec2 place :
        {Vec2{1830, 990}, {960, 380}, {960, 760}, {1180, 610}, {1180, 505}, {960, 152}, {960, 606}})
    {
        script += Strings::Format("- {{frame: {0}, touch: 0, phase: Began, pos: [{1}, {2}]}}\n"
                                  "- {{frame: {3}, touch: 0, phase: Ended}}\n",
            frame, place.x, place.y, frame + 2);
        frame += 10;
    }
    return script;
}

}

// Follows the first seconds of a game with an empty folder: the save engine is installed, the
// scene is active, the cover clears and the music swells.
TEST(StartUp, LeadsIntoTheGame)
{
    const DataFolder folder;
    StartedGame game(folder.path);
    EXPECT_EQ(HybridSaveEngine::Instance().State(), SaveEngine::StateTypes::Installed);
    EXPECT_EQ(SaveFileStorage::Active().LoadedTimes(), 1);
    EXPECT_TRUE(Scenes::IsLoaded("Initialization"));
    EXPECT_EQ(Scenes::Active().Name(), "playground");
    EXPECT_EQ(Localization::CurrentLanguage(), LocalizationLanguageTypes::English);

    game.Frames();
    auto* cover = game.Get<ColorScreenTransition>("Cover");
    // The cover is still nearly whole after the first frame and must be gone 0.3 seconds later.
    EXPECT_GT(cover->ProgressValue(), 0.8f);
    const AudioSource* music = GlobalMusicPlayer::Instance().Audio();
    EXPECT_EQ(music->Volume(), 0);
    game.Seconds(0.3f);
    EXPECT_EQ(cover->ProgressValue(), 0);
    game.Seconds(2.2f);
    EXPECT_TRUE(music->IsPlaying());
    // Taken about 2.5 seconds in; three seconds later the volume must be more than twice this, so
    // it is still rising here.
    const float early = music->Volume();
    EXPECT_GT(early, 0);
    game.Seconds(3);
    EXPECT_GT(music->Volume(), early * 2);
}

TEST(StartUp, WhatWasChosenInAPauseOutlivesTheGame)
{
    for (const std::string& way : {BySelection(false), BySelection(true), ByMouse(), ByFinger()}) {
        SCOPED_TRACE(way);
        const DataFolder folder;
        // The finger's script leaves the screen alone, so its width stays 1920; the other three
        // ways bring it down to 1280.
        const std::string chosen = way == ByFinger() ? "German 1 1920 0.50" : "German 1 1280 0.50";
        {
            StartedGame game(folder.path, way == ByFinger());
            game.Seconds(1);
            EXPECT_EQ(game.Chosen(), "English 2 1920 0.80");
            game.Play(way);
            game.Frames(30);
            // After 30 frames the script is still in the menu and time stands still. The 90 frames
            // that follow reach beyond the longest script, which ends at frame 82 by closing the
            // pause.
            EXPECT_EQ(Time::Scale(), 0);
            game.Frames(90);
            EXPECT_EQ(game.Chosen(), chosen);
            EXPECT_EQ(Time::Scale(), 1);
            EXPECT_FALSE(game.Find("Menu")->ActiveInHierarchy());
        }
        // Started as the same kind of device as before, with no input, so the choices can come
        // from the folder alone.
        StartedGame again(folder.path, way == ByFinger());
        again.Frames(3);
        EXPECT_EQ(again.Chosen(), chosen);
    }
}

// Without a graphics card the quality starts at 0. Once the player has raised it, the kept choice
// must win over that start value in the next game, though there is still no card.
TEST(StartUp, WithoutAGraphicsCardThePictureIsPlainUntilThePlayerChooses)
{
    const DataFolder folder;
    StartUp start = StartUp::Headless();
    start.dataFolder = folder.path;
    start.device->hasGraphicsCard = false;
    {
        PlayGame game("playground", start);
        game.Frames(3);
        EXPECT_EQ(Quality::Level(), 0);
        // One step down from the language reaches the quality, and two steps to the right raise it
        // from 0 to 2.
        game.Play(toSettings + "- {frame: 30, key: S}\n- {frame: 35, key: D}\n- {frame: 40, key: D}\n");
        game.Frames(60);
        EXPECT_EQ(Quality::Level(), 2);
    }
    PlayGame again("playground", start);
    again.Frames(3);
    EXPECT_EQ(Quality::Level(), 2);
}

// The game is destroyed while the settings are still open, so the language must be kept without
// the pause being closed.
TEST(StartUp, WhoQuitsInAPauseKeepsItsChoicesToo)
{
    const DataFolder folder;
    {
        StartedGame game(folder.path);
        game.Play(toSettings + "- {frame: 30, key: Return}\n");
        game.Frames(40);
        EXPECT_EQ(Localization::CurrentLanguage(), LocalizationLanguageTypes::German);
    }
    StartedGame again(folder.path);
    again.Frames(3);
    EXPECT_EQ(Localization::CurrentLanguage(), LocalizationLanguageTypes::German);
}

// A pause opened by Escape must end by Escape, by the pad's Start or by its East button. The three
// are tried in one game, so each round also relies on the one before having ended its pause.
TEST(StartUp, PausesEndAsTheyBegan)
{
    PlayGame game("playground");
    game.Seconds(1);
    const auto isPaused = [&] { return Time::Scale() == 0; };
    for (const char* press : {"key: Escape", "pad: 0, button: Start", "pad: 0, button: East"}) {
        SCOPED_TRACE(press);
        game.Play("- {frame: 1, connect: 0}\n- {frame: 2, key: Escape}\n");
        game.Frames(20);
        EXPECT_TRUE(isPaused());
        // Doubled braces come out as single ones, so the first round plays "- {frame: 2, key:
        // Escape}".
        game.Play(Strings::Format("- {{frame: 2, {0}}}\n", press));
        game.Frames(20);
        EXPECT_FALSE(isPaused());
    }
}

// The looks fall between the presses: at frame 25 the settings are open, at 55 the first Backspace
// has led back to the choices, and at 85 the second has ended the pause.
TEST(StartUp, BackLeavesOnePageOfThePauseAtATime)
{
    PlayGame game("playground");
    game.Play(toSettings + "- {frame: 30, key: Backspace}\n- {frame: 60, key: Backspace}\n");
    game.Frames(25);
    EXPECT_TRUE(game.Find("Settings page")->ActiveInHierarchy());
    game.Frames(30);
    EXPECT_TRUE(game.Find("Choices")->ActiveInHierarchy());
    game.Frames(30);
    EXPECT_EQ(Time::Scale(), 1);
}
