/*
 * Checks that a headless start gives repeatable runs, that resets happen in a fixed order, and
 * that signals, locales and screen changes are handled. Much of the tested state is global, so the
 * tests lean on ResetEverything, or on a new Begin, to return it to its defaults. Each part is
 * changed first and then looked at again after the reset.
 */
#include "engine/system/StartUp.h"

#include "engine/maths/Random.h"
#include "engine/system/App.h"
#include "engine/system/Clock.h"
#include "engine/system/Files.h"
#include "engine/system/FrameTimer.h"
#include "engine/system/Preferences.h"
#include "engine/system/Reset.h"

#include <csignal>
#include <gtest/gtest.h>

using namespace engine;

TEST(StartUpTest, SameRecordGivesTheSameRun)
{
    auto run = [] {
        // Begin has to clear what the run before left: the second run would otherwise find "seen"
        // and a width of 640.
        StartUp::Headless().Begin();
        EXPECT_FALSE(Preferences::Has("seen"));
        EXPECT_EQ(Screen::Width(), 1920);
        Preferences::SetInt("seen", 1);
        Preferences::Flush();
        Screen::SetResolution(640, 480, false);
        Screen::ApplyChanges();

        FrameTimer timer;
        // 600 frames move the clock on by ten seconds, a sixtieth of a second each, however long
        // the loop really takes.
        for (int i = 0; i < 600; i++)
            Time::BeginFrame(timer.Next());
        return std::tuple(DateTime::Now().ToString(), Time::RealTime(), Random::Value());
    };
    auto first = run();
    EXPECT_EQ(std::get<0>(first), "2024-01-01 00:00:10");
    EXPECT_FLOAT_EQ(std::get<1>(first), 10);
    EXPECT_EQ(run(), first);

    std::string folder = Files::DataFolder();
    ResetEverything();
    EXPECT_FALSE(Files::Exists(folder));
}

static std::string resetOrder;
// Defined first but run last, since the stage comes before the place. Within a stage the order of
// definition counts, which C++ guarantees for the statics of one file.
static ResetAtStart late{[] { resetOrder += "late "; }, ResetAtStart::Late};
static ResetAtStart first{[] { resetOrder += "first "; }};
static ResetAtStart second{[] { resetOrder += "second "; }};
static ResetAtStart early{[] { resetOrder += "early "; }, ResetAtStart::Early};

TEST(ResetTest, FollowsStagesThenPlaces)
{
    // Resets in earlier tests have added to the text too.
    resetOrder.clear();
    ResetEverything();
    EXPECT_EQ(resetOrder, "early first second late ");
}

TEST(AppTest, SignalAsksToQuit)
{
    for (const int signal : {SIGTERM, SIGINT, SIGHUP, SIGPIPE}) {
        App::QuitOnSignals();
        EXPECT_FALSE(App::IsQuitting());
        std::raise(signal);
        EXPECT_TRUE(App::IsQuitting()) << signal;
        if (signal == SIGHUP || signal == SIGPIPE)
            std::raise(signal); // The terminal says it again, and then each line that is printed.
        ResetEverything();
        EXPECT_FALSE(App::IsQuitting());
    }
    App::QuitOnSignals();
    // SIGXFSZ ends a process by default, so getting past this line is part of the check.
    std::raise(SIGXFSZ);
    EXPECT_FALSE(App::IsQuitting()) << "a file that may not grow is only that write's failure";
    // Handlers belong to the whole process and would outlast this test.
    for (const int signal : {SIGTERM, SIGINT, SIGHUP, SIGPIPE, SIGXFSZ})
        std::signal(signal, SIG_DFL);
}

TEST(DeviceTest, LanguageOfLocales)
{
    // The first entry of a colon-separated list decides. Encodings are ignored, Chinese is told
    // apart by region or script, and languages without a value of their own become English.
    const std::pair<const char*, SystemLanguage> cases[] = {
        {"de_AT.UTF-8", SystemLanguage::German},
        {"fr:de", SystemLanguage::French},
        {"nb_NO", SystemLanguage::Norwegian},
        {"zh", SystemLanguage::Chinese},
        {"zh_CN.UTF-8", SystemLanguage::ChineseSimplified},
        {"zh-Hant-HK", SystemLanguage::ChineseTraditional},
        {"zh_TW:zh", SystemLanguage::ChineseTraditional},
        {"hu_HU", SystemLanguage::English},
        {"C", SystemLanguage::English},
        {"", SystemLanguage::English},
    };
    for (auto [locales, language] : cases)
        EXPECT_EQ(Device::LanguageOf(locales), language) << locales;
}

TEST(ScreenTest, ResolutionChangesBetweenFrames)
{
    Screen::SetResolution(800, 600, false);
    Screen::IsFullScreen(true);
    // The new size waits for ApplyChanges, so that it can't change in the middle of a frame.
    EXPECT_EQ(Screen::Width(), 1920);
    Screen::ApplyChanges();
    EXPECT_EQ(Screen::SafeArea(), (Rect{0, 0, 800, 600}));
    EXPECT_TRUE(Screen::IsFullScreen());
    ResetEverything();
    EXPECT_EQ(Screen::Width(), 1920);
}
