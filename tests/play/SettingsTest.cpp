/*
 * Plays one set of choices in the settings scene by keys, pad, mouse and finger, and checks that a
 * second game started on the same data folder still has them. Each way is a text script of inputs
 * by frame, built first and then played in a headless game. The choices are read from global
 * state, so a game must be alive when they are compared.
 */
#include "engine/rendering/Quality.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/languages/Localization.h"
#include "framework/sounds/GlobalMusicPlayer.h"
#include "tests/engine/ui/UiGame.h"
#include <filesystem>
#include <unistd.h>

using namespace framework;

namespace {

/// The settings, as they are when the game is started with this data folder.
class Settings : public UiGame
{
public:
    explicit Settings(const std::string& dataFolder) : UiGame("", Start(dataFolder))
    {
        Scenes::Load("settings");
        Frames(3);
    }

    /// Language, quality, width of the screen and loudness.
    static std::string Chosen()
    {
        const AudioGroup* music = GlobalMusicPlayer::Instance().Audio()->output;
        return Strings::Format("{0} {1} {2} {3:f2}", Localization::CurrentLanguage(), Quality::Level(),
            Screen::Width(), music->Gain());
    }

private:
    // Static, because it runs as an argument of the base constructor, before this object exists.
    static StartUp Start(const std::string& dataFolder)
    {
        StartUp start = StartUp::Headless();
        start.dataFolder = dataFolder;
        start.screen = ScreenFacts();
        start.screen->resolutions = {{1280, 720}, {1920, 1080}};
        return start;
    }
};

std::string Keys(std::initializer_list<const char*> keys)
{
    std::string script;
    int frame = 1;
    // The exchange hands out the old frame and moves on by five, so the keys fall at frames 1, 6,
    // 11 and so on to 51.
    for (const char* key : keys)
        script += Strings::Format("- {{frame: {0}, key: {1}}}\n", std::exchange(frame, frame + 5), key);
    return script;
}

}

TEST(Settings, OutliveTheGameHoweverTheyAreChosen)
{
    const std::string byKeys = Keys({"Return", "S", "A", "S", "A", "S", "A", "A", "A", "S", "Return"});
    std::string byPad = "- {frame: 1, connect: 0}\n";
    int frame = 2;
    for (const char* press :
        {"South", "Down", "Left", "Down", "Left", "Down", "Left", "Left", "Left", "Down", "South"})
    {
        const std::string button = press;
        if (button == "South") {
            byPad += Strings::Format("- {{frame: {0}, pad: 0, button: South}}\n", frame);
        } else {
            // The stick is pushed and let go one frame later, so that a repeated Left counts anew:
            // the first Down is -1 on LeftY at frame 7 and 0 at frame 8.
            const bool isAcross = button == "Left";
            byPad += Strings::Format("- {{frame: {0}, pad: 0, axis: {1}, value: -1}}\n- {{frame: {2}, pad: "
                                     "0, axis: {1}, value: 0}}\n",
                frame, isAcross ? "LeftX" : "LeftY", frame + 1);
        }
        frame += 5;
    }
    const std::string byMouse = "- {frame: 1, click: Canvas/Settings/Language}\n"
                                "- {frame: 5, move: [1180, 610]}\n- {frame: 6, mouse: 0}\n"
                                "- {frame: 10, move: [1030, 480]}\n- {frame: 11, mouse: 0}\n"
                                "- {frame: 20, click: Canvas/Settings/Sound slider}\n"
                                "- {frame: 40, click: Canvas/Settings/Done}\n";
    std::string byFinger; // The screen has other pixels after the fourth one.
    frame = 1;
    // Once the screen is 1280 wide its middle is 640, where it was 960 before; hence the last
    // place.
    for (const Vec2 place : {Vec2{960, 760}, {1180, 610}, {1180, 370}, {1030, 480}, {640, 153}}) {
        byFinger += Strings::Format("- {{frame: {0}, touch: 0, phase: Began, pos: [{1}, {2}]}}\n"
                                    "- {{frame: {3}, touch: 0, phase: Ended}}\n",
            frame, place.x, place.y, frame + 2);
        frame += 8;
    }
    for (const std::string& way : {byKeys, byPad, byMouse, byFinger}) {
        SCOPED_TRACE(way);
        // All four ways use this one path, so it must be removed after each, or the next would not
        // begin with the defaults.
        const std::filesystem::path folder =
            std::filesystem::temp_directory_path() / Strings::Format("quillmoor-settings-{0}", getpid());
        {
            Settings game(folder);
            EXPECT_EQ(Settings::Chosen(), "English 2 1920 0.80");
            game.Play(way, 80);
            EXPECT_EQ(Settings::Chosen(), "German 1 1280 0.50");
            EXPECT_EQ(game.Find("Title")->Get<UiText>()->Text(), "Einstellungen");
        }
        {
            // Nothing is pressed in this game, so what differs from the defaults has come from the
            // folder.
            Settings again(folder);
            EXPECT_EQ(Settings::Chosen(), "German 1 1280 0.50");
        }
        std::filesystem::remove_all(folder);
    }
}
