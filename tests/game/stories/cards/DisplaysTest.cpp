// What scenes can show of cards, plays and stories.
#include "engine/rendering/Texture.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/motion/spawning/AgentsSpawner.h"
#include "framework/ui/displays/TextureDisplayer.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/TransitionManager.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "framework/wiring/switches/SwitchCondition.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/common/ui/TextureSlideShow.h"
#include "game/entities/GameEntity.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/StoryEnding.h"
#include "game/stories/actings/StoryMissionActingDisplayer.h"
#include "game/stories/actings/StoryMissionActingsController.h"
#include "game/stories/added/GameVirtualDlcManager.h"
#include "game/stories/play/EndingShowPlayer.h"
#include "tests/game/stories/cards/CardTable.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

/// A table with a mug on it, and displays whose objects are known by their names. Spawners make "Titled".
class Showcase : public CardTable
{
public:
    // The test's displays join the list of objects after the mug and the templates, so they can
    // refer to both by id. Two frames let them wake before the test begins.
    explicit Showcase(const std::string& displays) : CardTable(shownCards, stand + displays) { Frames(2); }

    static std::string Text(std::string_view name) { return Get<TextDisplayer>(name)->Text(); }
    static float Number(std::string_view name) { return Get<NumberBehaviour>(name)->ValueAsFloat(); }
    static RoutineCommandBehavior& Command(std::string_view name)
    {
        return *Get<RoutineCommandBehavior>(name);
    }

    /// The titles of the cards or plays that a spawner shows.
    static std::string Titles(std::string_view spawner)
    {
        // Empty places among the agents are skipped. The rest need a TextDisplayer on their own
        // object, so the spawner has to use one of the templates of the stand.
        std::vector<std::string> titles;
        for (const SceneObject* agent : Get<AgentsSpawner>(spawner)->AgentSceneObjects())
            if (agent)
                titles.push_back(agent->Get<TextDisplayer>()->Text());
        return Strings::Join(titles, " ");
    }

    // Many of these displays read the story when they become active, so switching them off and on
    // brings them up to date. The frame afterwards lets them act on it.
    void Reopen(std::string_view name)
    {
        Find(name)->Active(false);
        Find(name)->Active(true);
        Frames();
    }

private:
    // "sock" can't be played at first, because the scene has a mug but no sock. "wash" is locked
    // by "mug". "bred" copies the mug, destroys the copy, which is key objective 1, and copies the
    // mug again. "gone" destroys the mug first, so its second action has nothing left to copy.
    static constexpr const char* shownCards = R"(
  mug:
    description: {defaultText: Mug}
    baseGoalPoints: 2
    energyPoints: -1
    designsGroups: [{templateDesign: children/hold, overrideObjectiveDesigns: [{designType: RandomMerch, merchChoices: {merchandises: [things/0_mug]}}]}]
    storyFormat: {defaultText: "He took the {0}."}
    endActingDesigns: [acting: {keyObjectiveActions: [{actionDesign: {actionType: Duplicate}, entitySources: [{}]}]}]
  sock:
    description: {defaultText: Sock}
    designsGroups: [{templateDesign: children/hold, overrideObjectiveDesigns: [{designType: RandomMerch, merchChoices: {merchandises: [things/0_sock]}}]}]
  rest: {description: {defaultText: Rest}, keyMissionObjectiveIndexes: [], designsGroups: [templateDesign: children/wait]}
  wash: {description: {defaultText: Wash}, keyMissionObjectiveIndexes: [], designsGroups: [templateDesign: children/wait], locker: {lockDesigns: [cards/mug]}}
  bred:
    designsGroups: [{templateDesign: children/hold, overrideObjectiveDesigns: [{designType: RandomMerch, merchChoices: {merchandises: [things/0_mug]}}]}]
    endActingDesigns:
    - acting:
        keyObjectiveActions:
        - {actionDesign: {actionType: Duplicate}, entitySources: [{}]}
        - {actionDesign: {actionType: Destroy}, entitySources: [{keyObjectiveIndex: 1}]}
        - {actionDesign: {actionType: Duplicate}, entitySources: [{}]}
  gone:
    designsGroups: [{templateDesign: children/hold, overrideObjectiveDesigns: [{designType: RandomMerch, merchChoices: {merchandises: [things/0_mug]}}]}]
    endActingDesigns: [acting: {keyObjectiveActions: [{actionDesign: {actionType: Destroy}, entitySources: [{}]}, {actionDesign: {actionType: Duplicate}, entitySources: [{}]}]}]
  deck:
    $type: StoryMissionDesignStorage
    missionDesigns: [cards/mug, cards/sock, cards/rest, cards/wash]
    endings: [{missionDesign: cards/sock}, {missionDesign: cards/rest, endingShow: {melodyId: Cheer1}}]
)";
    // The templates lie under an inactive parent, so they don't run themselves and only their
    // copies do. "Titled" can show a card or a play: a play passes its card on to the
    // StoryMissionDesignSync, which passes the description on to the text.
    static constexpr const char* stand = R"(
- {template: thing, name: Mug, id: mug, position: [2, 0, 0], components: [GameEntity: {merchandise: things/0_mug}, SeeThroughEffect]}
- name: Templates
  active: false
  children:
  - name: Titled
    id: titled
    components:
    - UiText
    - GenericTextDisplayer
    - StoryMissionDesignSync: {description: [{target: $titled/GenericTextDisplayer, call: Text, pass: true}]}
    - StoryPlayRecordInfoSync: {missionDesign: [{target: $titled/StoryMissionDesignSync, call: SetActorAsObject, pass: true}]}
  - name: Turned
    id: turned
    components:
    - UiText
    - GenericTextDisplayer
    - StoryMissionDesignSync: {description: [{target: $turned/GenericTextDisplayer, call: Text, pass: true}]}
    - SimpleTransitionManager: {autoActivate: false}
    - UnlockedMissionCard: {cardTransition: $turned/SimpleTransitionManager}
  - name: Told
    id: told
    components:
    - UiText
    - GenericTextDisplayer
    - SimpleTransitionManager: {autoActivate: false}
    - StoryMissionActionDisplayer: {onDescriptionChanged: [{target: $told/GenericTextDisplayer, call: Text, pass: true}]}
)";
};

}

// The controller's sync hands the current mission to three components of the pointer. One moves
// it, one makes the prop see-through, and one passes the prop's entity on until its title reaches
// the text.
TEST(MissionDisplays, PointAtTheKeyPropForAsLongAsItsMissionLasts)
{
    Showcase shown(R"(
- name: Pointer
  id: pointer
  components:
  - MissionCompositeKeyObjectiveWaypoint
  - MissionCompositeKeyObjectivesSeeThrough
  - MissionCompositeKeyObjectiveInfoSync: {achieverEntity: [{target: $pointer/GameEntityInfoSync, call: Actor, pass: true}]}
  - GameEntityInfoSync: {title: [{target: $pointer/GenericTextDisplayer, call: Text, pass: true}]}
  - UiText
  - GenericTextDisplayer
  - GameMissionControllerInfoSync:
      currentMission:
      - {target: $pointer/MissionCompositeKeyObjectiveWaypoint, call: SetActorAsObject, pass: true}
      - {target: $pointer/MissionCompositeKeyObjectivesSeeThrough, call: SetActorAsObject, pass: true}
      - {target: $pointer/MissionCompositeKeyObjectiveInfoSync, call: SetActorAsObject, pass: true}
- {name: Story, components: [UiText, GenericTextDisplayer, GameMissionControllerCurrentMissionStoryDisplayer]}
- {name: Which, components: [SwitchConditionCurrentMissionDesignName: {activeValues: [mug]}]}
)");
    using Effect = SeeThroughEffect::EffectType;
    // Reads the text, the effect and the switch together, so that one comparison shows whether
    // they follow the mission in step.
    const auto seen = [&] {
        return std::tuple(shown.Text("Pointer"), shown.Get<SeeThroughEffect>("Mug")->CurrentEffect(),
            shown.Get<SwitchCondition>("Which")->HasMetCondition());
    };
    shown.Start("mug");
    EXPECT_EQ(seen(), std::tuple("mug", Effect::Transparent, true));
    // This is where the stand puts the mug, so the pointer has moved from its own place to the
    // prop.
    EXPECT_EQ(shown.Find("Pointer")->transform->Position(), Vec3(2, 0, 0));
    EXPECT_EQ(shown.Text("Story"), "He took the mug.");

    // "rest" has no key objective, so there is nothing to point at. The title must be emptied and
    // the effect taken off the mug, not left over from the previous mission.
    shown.Start("rest");
    EXPECT_EQ(seen(), std::tuple("", Effect::None, false));
}

TEST(MissionDisplays, ALineIsWrittenAnewWhenItsPropOrItsCountDownChanges)
{
    Showcase shown(R"(
- name: Line
  id: line
  components:
  - UiText
  - GenericTextDisplayer
  - MissionDisplayer: {descriptionDisplayer: $line/GenericTextDisplayer}
  - MissionOverrideCompleteUiController: {countDownTextFormat: {defaultText: ", {1:0} of {0:0}"}}
)");
    Mission& hold = *shown.Start("mug").Missions().front();
    // The line isn't wired to the controller, so the test gives it the child mission itself.
    IAgent<Mission>::SetActorToChildren(shown.Find("Line"), &hold, true);
    shown.Frames(2);
    EXPECT_EQ(shown.Text("Line"), "Hold the mug");

    // The prop and the count-down change while the line is already on show. The format prints
    // argument 1 before argument 0, which gives "0 of 5".
    hold.overrideCompleteCountDown.enabled = true;
    hold.Objectives().front()->instance = shown.Load<Merchandise>("things/0_sock")->InstantiateTemplate();
    shown.Frames(2);
    // The braces of the title must survive, even though the title is put into a format and the
    // count-down is added after it.
    EXPECT_EQ(shown.Text("Line"), "Hold the {odd} sock, 0 of 5");
}

TEST(MissionDisplays, OfTwoLabelsInOnePlaceTheLessImportantOrTheFartherGivesWay)
{
    // "One" has priority 0 and lies 5 ahead of the camera. With equal priority the farther label
    // gives way, so "Other" is covered at 9 and covers "One" at 3. With priority 1 it wins even
    // from 9. Two units to the side the labels don't overlap, so neither is covered.
    const struct
    {
        int priority;
        Vec3 place;
        const char* covered;
    } others[] = {{0, {0, 0, 9}, "Other"}, {0, {0, 0, 3}, "One"}, {1, {0, 0, 9}, "One"}, {1, {2, 0, 5}, ""}};
    for (const auto& [priority, place, expected] : others) {
        const auto label = [](const char* name, int priority, Vec3 at) {
            // Doubled braces come out as single ones, and the "$" before {0} turns the name into a
            // reference to the label's own object.
            return Strings::Format(
                "- {{name: {0}, id: {0}, tag: Hint, position: [{2}, {3}, {4}], components: ["
                "SimpleTransitionManager: {{autoActivate: false}}, GameEntityHintSimpleDisplayer: "
                "{{priority: {1}, hintText: {{defaultText: Here}}, behindOtherHintTransition: "
                "${0}/SimpleTransitionManager}}]}}\n",
                name, priority, at.x, at.y, at.z);
        };
        Showcase shown("- {name: Eye, tag: Main Camera, components: [Camera]}\n" +
            label("One", 0, {0, 0, 5}) + label("Other", priority, place));
        shown.Frames(2);
        std::string covered;
        // A covered label has its transition out, so the names gathered are those of the labels
        // that gave way.
        for (const char* name : {"One", "Other"})
            covered += shown.Get<TransitionManager>(name)->IsStateIn() ? "" : name;
        EXPECT_EQ(covered, expected) << priority << " at " << ToText(place);
    }
}

TEST(MissionDisplays, CommandsWaitForAnActionAndTellOfPointsOnceTheyHaveChanged)
{
    Showcase shown(R"(
- {name: Wait, components: [WaitStoryMissionActionCompletedCommand: {noActionToWaitDelayTime: 0.5}]}
- name: Sheet
  id: sheet
  components:
  - UiText
  - GenericTextDisplayer
  - BoolBehaviour
  - SimpleTransitionManager: {autoActivate: false}
  - StoryMissionActingDisplayer: {readyToContinue: $sheet/BoolBehaviour, onStoryChanged: [{target: $sheet/GenericTextDisplayer, call: Text, pass: true}]}
  - DisplayStoryPointsChangeActingCommand: {actingDisplayer: $sheet/StoryMissionActingDisplayer, duration: 1}
)");
    shown.Win("mug");
    shown.Command("Wait").Execute();
    // With nothing to wait for, the command ends after its delay of 0.5 seconds, and 0.6 leaves a
    // margin.
    shown.Wait(0.6f);
    EXPECT_FALSE(shown.Command("Wait").IsExecuting()) << "no actings are playing";

    StoryMission& mission = *shown.Controller().CurrentMission();
    mission.ActingsController()->PlayMissionCompleteActings();
    shown.Command("Wait").Execute();
    // Stops as soon as the command ends. The limit keeps a command that doesn't end from hanging
    // the test.
    for (int frame = 0; frame < 1200 && shown.Command("Wait").IsExecuting(); ++frame)
        shown.Frames();
    // The mug and its copy are both key objectives now. The acting is still playing at this point,
    // so the command waits for a single action and not for the whole performance.
    EXPECT_EQ(mission.KeyObjectives().size(), 2u) << "the copy is made";
    EXPECT_TRUE(mission.ActingsController()->IsPlaying());

    shown.Command("Sheet").Execute();
    // Longer than the command's duration of 1 second, yet nothing is shown. It waits for the
    // points to change and doesn't announce an empty result.
    shown.Wait(2);
    EXPECT_EQ(shown.Text("Sheet"), "");
    shown.Tale().Points().Goal(2);
    shown.Tale().Points().Energy(-1);
    for (const char* change : {"Goal +2", "Energy -1"}) {
        // Goal and energy changed together but are told one after the other. 1.2 seconds is past
        // the duration, so the sheet is ready when Continue is called, and that call brings up the
        // next change.
        shown.Wait(1.2f);
        EXPECT_EQ(shown.Text("Sheet"), change);
        shown.Get<StoryMissionActingDisplayer>("Sheet")->Continue();
    }
    shown.Frames(2);
    EXPECT_FALSE(shown.Command("Sheet").IsExecuting());

    // The command runs again, now with points that are not 0. The goal goes from 2 to 4 and reads
    // "+2", the energy from -1 to -2 and reads "-1", so the texts tell differences and not totals.
    shown.Get<StoryMissionActingDisplayer>("Sheet")->skipWaitByContinue = true;
    shown.Command("Sheet").Execute();
    shown.Tale().Points().Goal(4);
    shown.Tale().Points().Energy(-2);
    shown.Wait(0.5f);
    // Called after half of the duration. The text stays for its full time, but the call is
    // remembered and the next text then comes without another one.
    shown.Get<StoryMissionActingDisplayer>("Sheet")->Continue();
    EXPECT_EQ(shown.Text("Sheet"), "Goal +2") << "it isn't ready yet";
    shown.Wait(1);
    EXPECT_EQ(shown.Text("Sheet"), "Energy -1") << "whoever has read it needn't press twice";
}

TEST(MissionDisplays, TheLinesOfAResultTellWhatWasDoneInThatOrder)
{
    // "gone" has a single line, because the copy that follows can't be made and an action that
    // wasn't done isn't told.
    for (const auto& [card, told] : {std::pair{"bred", "Another mug. The mug is no more. Another mug. "},
             {"gone", "The mug is no more. "}})
        for (const bool isHasty : {false, true}) {
            SCOPED_TRACE(Strings::Format("{0} {1}", card, isHasty));
            Showcase shown(R"(
- {name: Lines, id: lines}
- name: Sheet
  id: sheet
  components:
  - SimpleTransitionManager: {autoActivate: false}
  - TemplateSpawner: {template: $told, instanceBaseParent: $lines/Transform}
  - StoryMissionActingDisplayer: {actionDisplayerSpawner: $sheet/TemplateSpawner, skipWaitByContinue: true}
  - StoryMissionActingsDisplayer: {actingDisplayer: $sheet/StoryMissionActingDisplayer}
  - GameMissionControllerInfoSync: {currentMission: [{target: $sheet/StoryMissionActingsDisplayer, call: SetActorAsObject, pass: true}]}
)");
            shown.Win(card);
            // The actings have to be started by hand here, as winning the card doesn't play them
            // on this table.
            shown.Controller().CurrentMission()->ActingsController()->PlayMissionCompleteActings();
            shown.Wait(2.5f);
            if (isHasty)
                shown.Get<StoryMissionActingDisplayer>("Sheet")->Continue();
            shown.Wait(isHasty ? 0.5f : 6);
            std::string lines;
            // The spawner puts its lines under "Lines", so going through them there shows the
            // order they were made in. Lines that aren't in or coming in are left out.
            shown.Find("Lines")->EachBelow<TransitionManager>([&](const TransitionManager& line) {
                lines += line.IsInOrTransitionIn() ? line.Get<TextDisplayer>()->Text() + " " : "";
            });
            EXPECT_EQ(lines, told);
        }
}

TEST(CardDisplays, ANewPropRevealsTheCardsThatItMakesPlayableOnce)
{
    Showcase shown(R"(
- name: Panel
  id: panel
  components: [SimpleTransitionManager, TemplateSpawner: {template: $turned}, AgentsSpawner, UnlockedMissionCardsUi]
- {name: Watcher, id: watcher, components: [UnlockedMissionCardsUiController: {unlockedMissionCardsUi: $panel/UnlockedMissionCardsUi}]}
- {name: Remember, components: [InstantCommand: {started: [{target: $watcher/UnlockedMissionCardsUiController, call: RememberUnlockedDesigns}]}]}
- {name: Check, components: [InstantCommand: {started: [{target: $watcher/UnlockedMissionCardsUiController, call: CheckNewlyUnlockedDesigns}]}]}
)");
    // Closes the panel at once and lets that settle before checking, so the cards found afterwards
    // were revealed by this check and not by an earlier one.
    const auto revealed = [&] {
        shown.Get<TransitionManager>("Panel")->TransitionOut(true);
        shown.Frames(2);
        shown.Command("Check").Execute();
        shown.Wait(1.5f);
        return shown.Titles("Panel");
    };
    // Takes note of what can be played now. Later checks report only the cards that were added
    // since, so the first one reveals nothing.
    shown.Command("Remember").Execute();
    EXPECT_EQ(revealed(), "");
    // Putting a sock into the scene gives the "sock" card the prop it asks for.
    shown.Load<Merchandise>("things/0_sock")->InstantiateTemplate();
    // Asserted and not just expected, because the next check takes the first agent without asking
    // whether there is one.
    ASSERT_EQ(revealed(), "Sock");
    EXPECT_TRUE(
        shown.Get<AgentsSpawner>("Panel")->AgentSceneObjects()[0]->Get<TransitionManager>()->IsStateIn());
    // The last check has taken note of the sock card, so it isn't revealed a second time.
    EXPECT_EQ(revealed(), "");
}

TEST(CardDisplays, PropPointsLeaveTheCardAndAreCountedWhenTheyLand)
{
    Showcase shown(R"(
- name: Card
  id: card
  components: [MissionElement: {storyMissionDesign: cards/mug}, MissionCardPointsFlyers: {propFlyer: $flyer/MissionCardPointsFlyer}]
  children: [{name: Flyer, id: flyer, components: [MissionCardPointsFlyer: {progressTweener: {time: 1}}]}]
- {name: Owned, id: owned, components: [IntBehaviour: {maxValue: 99, currentValue: 5}]}
- {name: Counted, id: counted, position: [10, 0, 0], components: [IntBehaviour: {maxValue: 99}]}
- name: Fly
  components:
  - MissionCardPointsFlyToDecoCommand:
      cardParent: $card/Transform
      propFlyWaypoint: $counted/Transform
      realPropCount: $owned/IntBehaviour
      tweenPropCount: $counted/IntBehaviour
)");
    // The command destroys the flyer when it lands. A Ref turns false then, where a plain pointer
    // would be left dangling.
    const Ref<SceneObject> flyer = shown.Find("Flyer");
    shown.Command("Fly").Execute();
    shown.Wait(0.5f);
    // The 5 owned already include the four that the card brings, so the display starts from 5 - 4
    // = 1 until they arrive.
    EXPECT_EQ(shown.Number("Counted"), 1) << "the card's four are still on their way";
    // Half of the one-second flight from x 0 to x 10 is over. The wide tolerance leaves room for a
    // flight that isn't at an even speed.
    EXPECT_NEAR(flyer->transform->Position().x, 5, 3);
    shown.Wait(1);
    EXPECT_FALSE(flyer);
    EXPECT_FALSE(shown.Command("Fly").IsExecuting());
}

TEST(StoryDisplays, ListThePlaysCountThemAndKnowWhatACardWillUnlock)
{
    Showcase shown(R"(
- name: Page
  children:
  - {name: Plays, components: [TemplateSpawner: {template: $titled}, AgentsSpawner, StoryPlayRecordAgentsSpawner: {framesInterval: 2}]}
  - {name: Unlocks, components: [TemplateSpawner: {template: $turned}, AgentsSpawner, StoryMissionDesignUnlockedDesignAgentsSpawner: {actor: cards/mug}]}
  - {name: Rests, components: [StoryMissionDesignPlayNumberSync: {actor: cards/rest}]}
  - name: Before last
    id: found
    components:
    - UiText
    - GenericTextDisplayer
    - StoryPlayRecordFinder: {offsetToCurrent: -1, setActorToChildren: true}
    - StoryPlayRecordInfoSync: {tale: [{target: $found/GenericTextDisplayer, call: Text, pass: true}]}
)");
    shown.Reopen("Page");
    // "wash" is locked by "mug", which hasn't been played, so playing it would unlock something.
    // After the win below, nothing is left to unlock and the list is empty.
    EXPECT_EQ(shown.Titles("Unlocks"), "Wash");
    for (const char* card : {"rest", "mug", "rest"})
        shown.Win(card);
    shown.Reopen("Page");
    EXPECT_EQ(shown.Titles("Unlocks"), "");
    EXPECT_EQ(shown.Number("Rests"), 2);
    // An offset of -1 goes one back from the latest play, so of rest, mug and rest it finds the
    // mug. The tale comes from the card's storyFormat with the prop's title filled in.
    EXPECT_EQ(shown.Text("Before last"), "He took the mug.");

    // Giving the story again starts the list afresh. The first play appears at once and the others
    // follow two frames apart, so the remaining two need four frames and six are enough.
    shown.Tale().SetToTransformChildAgents(shown.Find("Plays")->transform);
    EXPECT_EQ(shown.Titles("Plays"), "Rest");
    shown.Frames(6);
    EXPECT_EQ(shown.Titles("Plays"), "Rest Mug Rest");
}

TEST(StoryDisplays, ShowItsPicturesAndPerformTheEndingThatWasPlayed)
{
    Showcase shown(R"(
- name: Page
  children:
  - {name: Screenshot, components: [RawImage, TextureDisplayer, StoryTextureDisplayer: {textureType: Screenshot}]}
  - {name: Slides, components: [RawImage, TextureDisplayer, TextureSlideShow, StoryTextureSlideShow]}
  - {name: Stage, components: [EndingShowPlayer, StoryEndingShowPlayer]}
)");
    const auto screenshotWidth = [&] {
        shown.Reopen("Page");
        return shown.Get<TextureDisplayer>("Screenshot")->Texture()->Width();
    };
    // The widths tell the pictures apart: 4 and 8 for the defaults, 16 for the story's own
    // screenshot. Without one of its own, the first default is shown.
    shown.Tale().skin.visual.defaultScreenshots = {
        Texture2D::Make(4, 4, false), Texture2D::Make(8, 4, false)};
    EXPECT_EQ(screenshotWidth(), 4);
    EXPECT_EQ(shown.Get<TextureSlideShow>("Slides")->Textures().size(), 2u);
    shown.Tale().Screenshot(Texture2D::Make(16, 4, false));
    // "rest" is the second ending of the deck and the only one with a show, so the stage must look
    // up the ending by the card that was played and not take the first in the list.
    shown.Win("rest");
    EXPECT_EQ(screenshotWidth(), 16);
    EXPECT_EQ(shown.Get<EndingShowPlayer>("Stage")->ActiveEndingShow()->melodyId, MelodyId::Cheer1);
}

TEST(StoryDisplays, ASwitchWaitsForTheAddedContent)
{
    Showcase shown(R"(
- {name: Packs, components: [GameVirtualDlcManager]}
- {name: Ready, components: [SwitchConditionGameVirtualDlcReady, Switch: {onWhenMetCondition: {sceneObjects: [$shelf]}}]}
- {name: Shelf, id: shelf}
)");
    // The shelf is active in the scene as written, so it is the switch that has turned it off.
    EXPECT_FALSE(shown.Find("Shelf")->Active());
    // Refresh makes the added content ready. The switch is given a frame to notice before the
    // shelf is checked again.
    GameVirtualDlcManager::Instance()->Refresh();
    shown.Frames();
    EXPECT_TRUE(shown.Find("Shelf")->Active());
}
