/*
 * Builds bars from scene text and checks their tweening and the widgets that show their progress.
 * The first test writes tween events into one string and counts frames until the end is told. The
 * second sets a single composite bar and reads its children straight afterwards, so the value has
 * to reach them within the call, without a frame between.
 */
#include "framework/ui/displays/ProgressBar.h"
#include "engine/ui/graphics/UiImage.h"
#include "engine/ui/widgets/Slider.h"
#include "framework/languages/TextDisplayer.h"

using namespace framework;

namespace {

/// Writes down what a bar tells.
struct Heard
{
    // Both handlers capture this, so the object must stay in place while they are subscribed.
    explicit Heard(ProgressBar* bar)
    {
        started = bar->TweenStarted.Add(
            [this](ProgressBar*, float from, float to) { text += Strings::Format("{0}-{1} ", from, to); });
        completed = bar->TweenCompleted.Add([this](ProgressBar*) { text += "end "; });
    }
    std::string text;
    EventToken started, completed;
};

}

TEST(ProgressBar, TweensOnceAtATime)
{
    TestGame game("- name: Bar\n  components: [UiImage, ImageFillProgressBar]\n");
    auto* bar = game.Get<ProgressBar>("Bar");
    Heard heard(bar);
    auto framesToEnd = [&] {
        int frames = 0;
        // Clearing first keeps an earlier end from counting, and the limit of 100 turns a tween
        // that never ends into a failed check instead of a hang.
        for (heard.text.clear(); heard.text.find("end") == std::string::npos && frames < 100; ++frames)
            game.Frames();
        return frames;
    };
    bar->TweenProgressTo(1);
    EXPECT_EQ(bar->CurrentProgress(), 0);
    EXPECT_NEAR(framesToEnd(), 30, 1);
    EXPECT_EQ(game.Get<UiImage>("Bar")->FillAmount(), 1);
    // Short ways take at least half the time.
    bar->TweenProgressTo(0.9f);
    EXPECT_NEAR(framesToEnd(), 15, 1);

    // The second tween replaces the first after 5 frames, and setting the progress by hand stops
    // the second. Neither may tell an end, nor move the bar away from 0.25 later.
    heard.text.clear();
    bar->CurrentProgress(0);
    bar->TweenProgressTo(1);
    game.Frames(5);
    bar->TweenProgressTo(0, 1, EaseType::linear);
    game.Frames(5);
    bar->CurrentProgress(0.25f);
    game.Frames(60);
    EXPECT_EQ(bar->CurrentProgress(), 0.25f);
    EXPECT_EQ(heard.text.find("end"), std::string::npos);

    heard.text.clear();
    // On an inactive object the tween jumps to its goal within the call and tells neither start
    // nor end.
    bar->object->Active(false);
    bar->TweenProgressTo(0.75f);
    EXPECT_EQ(bar->CurrentProgress(), 0.75f);
    EXPECT_EQ(heard.text, "");
}

TEST(ProgressBar, ShowsInManyWays)
{
    TestGame game(R"(
- name: All
  components: [CompositeProgressBar]
  children:
  - name: Slider
    components:
    - Slider: {maximum: 10}
    - SliderProgressBar: {remapProgress: true, minValueForNotEmptyProgress: 0.1, maxValueForNotFullProgress: 0.9}
  - name: Text
    components: [UiText, GenericTextDisplayer, TextProgressBar]
  - name: Hand
    components: [RotationProgressBar]
  - name: Lift
    position: [1, 0, 0]
    components: [MoveProgressBar: {posFull: [1, 2, 0]}]
  - name: Colour
    components: [UiImage, GradientProgressBar: {colorMultiplier: 0.5, inactiveOnEmptyProgress: true}]
)");
    auto* all = game.Get<ProgressBar>("All");
    auto slider = [&](float progress) {
        all->CurrentProgress(progress);
        return game.Get<Slider>("Slider")->Value();
    };
    EXPECT_EQ(slider(0), 0);
    EXPECT_FALSE(game.Find("Colour")->Active());
    // Between the ends, progress is squeezed into 0.1 to 0.9: 0.1 + 0.01 * 0.8 = 0.108, times the
    // maximum of 10 gives 1.08. Exactly 0 and 1 skip this and give 0 and 10.
    EXPECT_NEAR(slider(0.01f), 1.08, 1e-4);
    EXPECT_TRUE(game.Find("Colour")->Active());
    EXPECT_EQ(game.Get<UiImage>("Colour")->Color(), (Color{0.5f, 0.5f, 0.5f, 0.5f}));
    EXPECT_EQ(slider(1), 10);

    all->CurrentProgress(0.25f);
    EXPECT_NEAR(game.Find("Hand")->transform->LocalEulers().z, 270, 1e-3);
    all->CurrentProgress(0.46f);
    EXPECT_EQ(game.Get<UiText>("Text")->Text(), "46%");
    all->CurrentProgress(1.5f);
    EXPECT_EQ(game.Find("Lift")->transform->LocalPosition(), (Vec3{1, 2, 0}));
}
