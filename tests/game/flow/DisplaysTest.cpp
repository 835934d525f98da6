// Tips, the strip of phases, life bars and the other things that are shown during play.
#include "engine/core/Send.h"
#include "engine/ui/graphics/UiImage.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/motion/transitions/ValueTransitionManager.h"
#include "framework/wiring/states/GoFsmController.h"
#include "game/entities/life/LifeSync.h"
#include "game/flow/GameDirector.h"
#include "game/flow/developer/TestGameLevelNumDesign.h"
#include "game/flow/tips/DynamicTip.h"
#include "game/stories/added/GameDlcAsset.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "tests/support/PropGame.h"
#include "tests/support/TestGame.h"

using namespace game;

namespace {

// Works on the game that is running at the time, so a test must have made its TestGame first.
void Call(const char* name, const char* operation)
{
    Send(TestGame::Find(name), operation, Reach::Object, true);
}

// Also reads components derived from IntBehaviour, such as the PageNumber of the notebook test.
int Number(const char* name) { return TestGame::Get<IntBehaviour>(name)->Value(); }

}

// Here a tip has a flag for its input, a count of how often it was used, and a transition that
// shows it. Input a stays held from the first press to the end, so each change in what is shown
// comes from b, from the count or from the manager.
TEST(DynamicTips, TheLatestPressIsShownForASecondUntilItIsLearnt)
{
    // Writes one object whose tip refers to the other components on that same object through its
    // id. The transition does not activate itself, so a tip is hidden until the manager shows it.
    const auto tip = [](const std::string& id) {
        return "- {name: " + id + ", id: " + id +
            ", components: [BoolBehaviour, IntBehaviour: {maxValue: 1}, SimpleTransitionManager: "
            "{autoActivate: false},\n"
            "   DynamicTipHandPick: {hasInput: $" +
            id + "/BoolBehaviour, pickCount: $" + id + "/IntBehaviour, transition: $" + id +
            "/SimpleTransitionManager}]}\n";
    };
    TestGame game(tip("a") + tip("b") +
        "- {name: Tips, components: [DynamicTipsManager: {tipsGroups: [tips: [$a, $b]]}]}");
    // Joins the names of all tips that are in or on their way in, so two at once would read "ab"
    // and fail.
    const auto shownAfter = [&game](int frames) {
        game.Frames(frames);
        std::string shown;
        for (const char* name : {"a", "b"})
            shown += game.Get<TransitionManager>(name)->IsInOrTransitionIn() ? name : "";
        return shown;
    };
    const auto press = [&game](
                           const char* name, bool isDown) { game.Get<BoolBehaviour>(name)->Value(isDown); };

    EXPECT_EQ(shownAfter(2), "");
    // Both inputs go down within the same frame, and then the tip listed first wins.
    press("a", true), press("b", true);
    EXPECT_EQ(shownAfter(2), "a");
    // The frame between release and press is needed for the release to be noticed. The new press
    // makes b the latest, though a is still held.
    press("b", false), game.Frames(), press("b", true);
    EXPECT_EQ(shownAfter(2), "b");
    // After its release b stays for a while: it is still there 30 frames later, and by 70 frames
    // it has given way to a.
    press("b", false);
    EXPECT_EQ(shownAfter(30), "b");
    EXPECT_EQ(shownAfter(40), "a");
    // The count reaches its maximum of 1, which means the tip is learnt, so it goes although its
    // input is still held. Restart brings it back.
    game.Get<IntBehaviour>("a")->Value(1);
    EXPECT_EQ(shownAfter(2), "");
    Call("Tips", "Restart");
    EXPECT_EQ(shownAfter(2), "a");
    game.Get<DynamicTipsManager>("Tips")->ForceInvisible(true);
    EXPECT_EQ(shownAfter(2), "");
    // Being forced out of sight does not make the tips unavailable.
    EXPECT_TRUE(game.Get<DynamicTipsManager>("Tips")->IsAvailable());
}

// The usual position is noted before any method is set. Touch comes both before and after the
// joystick, so the tip has to go back exactly to where it was and then be able to move down again.
TEST(DynamicTips, LieAtTheFootOfTheScreenOnlyWhileFingersPlay)
{
    TestGame game("- {name: Input, components: [InputMethodDetector]}\n"
                  "- {name: Screen, components: [Canvas], children: [{template: ui/tips/tip}]}\n");
    const auto* tip = static_cast<const RectTransform*>(game.Find("Tip")->transform);
    const Vec2 usual = tip->AnchoredPosition();
    for (const InputMethod method : {InputMethod::Touch, InputMethod::Joystick, InputMethod::Touch}) {
        InputMethodDetector::OverrideInputMethod(method);
        game.Frames();
        const bool isAtFoot = method == InputMethod::Touch;
        // An anchor of 0 is the foot of the screen and 1 is the top.
        EXPECT_EQ(tip->AnchorMin().y, isAtFoot ? 0 : 1) << ToText(method);
        EXPECT_EQ(tip->AnchoredPosition() == usual, !isAtFoot) << ToText(method);
    }
}

// The two states of the director double as waypoints for the marker, with Deco at x 0 and Cards at
// x 5. The strip is its own marker, so its position tells where the marker has gone. Both counters
// go up by one each time their event is raised.
TEST(StagesSliderUi, TellsOfASlideAndOfTheLightOnlyWhenItIsAnimated)
{
    TestGame game(R"(
- name: Director
  components: [GoFsmController, GameDirector: {states: [$deco, $cards], types: [Deco, MissionSelect]}]
  children: [{name: Deco, id: deco, components: [GoFsmState]}, {name: Cards, id: cards, position: [5, 0, 0], components: [GoFsmState]}]
- {name: Slides, id: slides, components: [IntBehaviour: {maxValue: 9}]}
- {name: Lights, id: lights, components: [IntBehaviour: {maxValue: 9}, SimpleTransitionManager: {autoActivate: false}]}
- name: Strip
  id: strip
  components:
  - CopyTransformValues
  - StagesSliderUi:
      markerCopyTransform: $strip/CopyTransformValues
      markerWaypointByStates: {keys: [Deco, MissionSelect], values: [$deco, $cards]}
      decoStageTransition: $lights/SimpleTransitionManager
      onTweenSlider: [{target: $slides/IntBehaviour, call: Add, value: 1}]
      onTweenLight: [{target: $lights/IntBehaviour, call: Add, value: 1}]
)");
    game.Frames();
    Call("Strip", "UpdateDisplayInstantly");
    // An instant update must raise neither event.
    EXPECT_EQ(Number("Slides") + Number("Lights"), 0);
    Call("Strip", "UpdateDisplayToNextStage");
    GameDirector::Instance()->GotoState(GameDirectorStateType::MissionSelect);
    Call("Strip", "UpdateDisplay");
    game.Frames(2);
    // Over the two animated updates each event is raised once, not once for each call.
    EXPECT_EQ(Number("Slides"), 1);
    EXPECT_EQ(Number("Lights"), 1);
    EXPECT_NEAR(game.Find("Strip")->transform->Position().x, 5, 0.01f);
}

// The counts are those of the objects made under each canvas. The number's template lies outside
// them and so is not counted.
TEST(LifeBars, AHurtThingGetsOneBarAndANumberForEachHitWorthIt)
{
    TestGame game(R"(
- {name: Biscuit, components: [Rigidbody: {useGravity: false}, Life]}
- {name: Bars, components: [Canvas, LifeBarSpawner: {lifeBarTemplate: ui/hud/life_bar}]}
- {name: Numbers, components: [Canvas, LifeDamageDisplayerSpawner: {damageDisplayerTemplate: $number}]}
- {name: Number, id: number, active: false, components: [LifeDamageDisplayer]}
)");
    game.Frames();
    auto* life = game.Get<Life>("Biscuit");
    const auto made = [&game] {
        return std::pair(game.Find("Bars")->ChildCount(), game.Find("Numbers")->ChildCount());
    };
    // A hit on an immortal thing shows nothing. Immortality is taken off again at once, so that
    // the hits below count.
    life->Immortal(true), life->ApplyDamage(1), life->Immortal(false);
    EXPECT_EQ(made(), std::pair(0, 0));
    // A hit of 0.2 brings the bar but is too small for a number. The hit of 1 adds a number and
    // reuses the bar that is there.
    life->ApplyDamage(0.2f);
    EXPECT_EQ(made(), std::pair(1, 0));
    life->ApplyDamage(1);
    EXPECT_EQ(made(), std::pair(1, 1));
    // Left alone for 300 frames, the bar goes away. Healing then makes a new bar but no second
    // number.
    game.Frames(300);
    EXPECT_EQ(made(), std::pair(0, 1));
    life->ApplyHeal(1);
    EXPECT_EQ(made(), std::pair(1, 1));
}

// The bookmark leads to the second tab and covers pages 3 to 5. Page 5, the end of the range,
// still belongs to it and stays open, while 6 lies beyond it and falls back to 3. The book is
// shared by the passes, so the first tab is the starting point in the first pass alone.
TEST(Notebook, ABookmarkKeepsAPageOfItsOwnAndElseOpensItsFirst)
{
    TestGame game(R"(
- {name: Tab, id: tab, components: [PageNumber: {minValue: 0, maxValue: 1, currentValue: 0}]}
- {name: Page, id: page, components: [PageNumber: {maxValue: 9}]}
- name: Book
  components:
  - Notebook: {tabsPageNumber: $tab, tabs: [{}, {pageNumber: $page}], latestStoryBookmark: {tabNumber: 1, pageNumberRange: {min: 3, max: 5}}}
)");
    for (const auto& [open, after] : {std::pair{4, 3}, {5, 5}, {6, 3}}) {
        game.Get<IntBehaviour>("Page")->Value(open);
        Call("Book", "GotoLatestStory");
        EXPECT_EQ(Number("Tab"), 1);
        EXPECT_EQ(Number("Page"), after);
    }
}

// The map is inactive when the page is turned, so it has to be found and switched all the same.
// Going to the default state on enabling is turned off, or showing the map would undo the turn
// before it is checked.
TEST(GameControlMaps, AllMapsTurnTheirPagesTogetherAlsoHiddenOnes)
{
    TestGame game(R"(
- name: Maps
  components: [GameControlMaps]
  children:
  - name: Hidden
    active: false
    components: [GoFsmController: {gotoDefaultStateOnEnable: false}, GameControlMap]
    children: [{name: Pad, components: [GoFsmState]}, {name: Keys, components: [GoFsmState]}]
)");
    Call("Maps", "NextMap");
    game.Find("Hidden")->Active(true);
    EXPECT_EQ(game.Get<GoFsmController>("Hidden")->GetCurrentStateIndex(), 1);
}

// An hour is 30 degrees and the hand stands at 0 with 3 hours left, so with none left it is at
// -90, which reads back as 270. The fill and the duration both count 5 hours more than are left: 3
// gives 8/12 and 8, and 0 gives 5/12 and 5.
TEST(RewardPerformanceController, SetsTheClockByTheHoursLeft)
{
    TestGame game(R"(
- {name: Hours, id: hours, components: [FloatBehaviour: {maxValue: 12}]}
- {name: Timer, id: timer, components: [FloatBehaviour, WidgetTransitionManager]}
- {name: Hand, id: hand, components: [UiImage, RotateTransitionWidget, WidgetTransitionManager]}
- {name: Show, components: [RewardPerformanceController: {clockPointer: $hand, SleepInterval: $hand, leftHour: $hours, performanceTimer: $timer}]}
)");
    for (const auto& [hours, angle] : {std::pair{3.0f, 0.0f}, {0.0f, 270.0f}}) {
        game.Get<FloatBehaviour>("Hours")->Value(hours);
        Call("Show", "ResetPerformance");
        EXPECT_NEAR(game.Find("Hand")->transform->Eulers().z, angle, 0.01f);
        EXPECT_FLOAT_EQ(game.Get<UiImage>("Hand")->FillAmount(), (hours + 5) / 12);
        EXPECT_FLOAT_EQ(game.Get<ValueTransitionManager>("Hand")->DurationOut(), hours + 5);
    }
}

// The report's words are 目标 for goal, 精力 for energy and 物品 for items. The card gives 5 points, its
// base of 3 and the 2 in brackets, and takes the energy from 2 to 0.
TEST(TestGameLevelNumDesign, ReportsEachCardAndTheEnd)
{
    TestGame game;
    auto* chore = Create<StoryMissionDesign>("chore");
    chore->baseGoalPoints = 3, chore->energyPoints = -2;
    auto* numbers = Create<TestGameLevelNumDesign>("numbers");
    numbers->propsRewardByDifficulty = 1;
    const std::vector<std::string> lines = numbers->SimulatePlay({"", {chore, nullptr}});
    // The null card adds no entry, so there is one for the chore and one for the end. This check
    // stops the test before an entry that is not there could be read.
    ASSERT_EQ(lines.size(), 2u);
    // Just the beginning and the end of the entry are compared, which leaves the text between them
    // free to change.
    EXPECT_TRUE(lines[0].starts_with("[1/10] 目标(0/10), 精力(2/3)\n-- Do: ")) << lines[0];
    EXPECT_TRUE(lines[0].ends_with("目标+5(2), 精力-2\n-- After: 目标(5/10), 精力(0/2), 物品(9)\n"))
        << lines[0];
    EXPECT_EQ(lines[1], "------\n目标(5/10), 精力(0/2)");
}

// Each hour left adds 30 degrees to the angle the hand has when out: 30 + 2.5 * 30 = 105.
TEST(ClockPointerStartAngleSetter, SetsTheHandBackByTheHoursThatAreLeft)
{
    TestGame game(R"(
- name: Hand
  id: hand
  components:
  - FloatBehaviour: {maxValue: 12, currentValue: 2.5}
  - RotateTransitionWidget: {outEulerAngles: [0, 0, 30]}
  - ClockPointerStartAngleSetter: {rotateTransitionWidget: $hand/RotateTransitionWidget, leftHour: $hand/FloatBehaviour}
)");
    Send(game.Find("Hand"), "SetStartAngleByLeftHour");
    EXPECT_NEAR(game.Find("Hand")->transform->Eulers().z, 105, 0.01f);
}

TEST(GameDlcAssetInfoSync, ShowsTheTitleOfAPack)
{
    PropGame game(R"(
- name: Label
  id: label
  components:
  - UiText
  - LocalizedTextDisplayer
  - GameDlcAssetInfoSync: {actor: stories/seaside/pack, title: [{target: $label/LocalizedTextDisplayer, call: Text, pass: true}]}
)");
    game.Frames();
    EXPECT_EQ(game.Get<UiText>("Label")->Text(),
        game.Load<GameDlcAsset>("stories/seaside/pack")->skin.title.ToString());
    // Without this, a pack with no title and a label that was never filled would count as equal.
    EXPECT_NE(game.Get<UiText>("Label")->Text(), "");
}
