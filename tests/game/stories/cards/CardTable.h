/*
 * Sets up a whole small game from YAML strings, so that tests can deal, play and win cards without
 * the real content. The constructor hands the fixed assets, the test's own cards and the scene to
 * AssetGame, then makes the story "tale" the current one. The static helpers reach that story and
 * the controller through their globals, so they need a living table. A test usually calls Start or
 * Win, which run the frames that the controller needs, and then looks at Deal, the story or a
 * display.
 */
#pragma once
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignPlayRecord.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"
#include "game/stories/records/StoryPlayRecordStorage.h"
#include "tests/support/AssetGame.h"

namespace game {

/// A story of ten hours with a mission controller and nobody in the house. The test writes the `$assets` of
/// the file "cards", among them the deck "cards/deck"; the child "children/wait" is half done for ever.
class CardTable : public AssetGame
{
public:
    // The cards are put below a header that makes StoryMissionDesign their default type, so they
    // must be indented by two spaces and any other type must be named with `$type`. The joined
    // string is a temporary and lives only until the AssetGame constructor returns. The objects
    // are appended to a YAML list, so they must start with "- " at the left edge.
    explicit CardTable(const std::string& cards, const std::string& objects = "")
        : AssetGame(
              {{"cards", ("$type: StoryMissionDesign\n$assets:\n" + cards).c_str()}, {"tale", story},
                  {"children", children}, {"mission", mission}, {"dummy", dummy}, {"hold", hold},
                  {"boss", bossProgress}, {"things", things}, {"thing", thing}, {"actions", actions},
                  {"resources/game_entity_action_design_settings", actionSettings},
                  {"resources/game_entity_action_settings", "$type: GameEntityActionSettings"},
                  {"resources/local_storage_settings", storage}, {"resources/story_text_formater", markup}},
              scene + objects)
    {
        // The story can be loaded only once the base class has set up the assets, so this can't
        // move into the initialisers.
        TempGameData::CurrentStory(Load<Story>("tale"));
    }

    // Gives null when nothing of that type is at the path. The helpers that follow dereference
    // without asking, so a misspelt card name ends the test run.
    template<class T>
    static T* Load(const std::string& path)
    {
        EngineObject* found = Assets::Find(path, TypeOf<T>());
        return found ? found->As<T>() : nullptr;
    }
    static StoryMissionDesign* Card(const std::string& name)
    {
        return Load<StoryMissionDesign>("cards/" + name);
    }
    static Story& Tale() { return *TempGameData::CurrentStory(); }
    static GameMissionController& Controller() { return *GameMissionController::Instance(); }

    /// The names of the cards on offer.
    static std::string Deal()
    {
        std::string names;
        for (const StoryMissionDesign* card : Tale().MissionDesignStorage()->GetCurrentStoryMissionDesigns())
            names += (names.empty() ? "" : " ") + card->Name();
        return names;
    }

    void Wait(float seconds)
    {
        // Turns seconds into whole frames: with a frame of 0.02 seconds, 0.3 seconds become 15
        // frames. Less than half a frame rounds to none.
        Frames(RoundToInt(seconds / static_cast<float>(StartUp::Current().frameDelta)));
    }

    // Plays the card without asking whether the deck offers it, so locked cards can be played too.
    // The two frames give the controller time to set up the mission that is returned. Don't use
    // the reference after another Start, as a different mission is current then.
    StoryMission& Start(const std::string& name)
    {
        Card(name)->PlayAsCurrent();
        Frames(2);
        return *Controller().CurrentMission();
    }
    void Win(const std::string& name)
    {
        // Forced, because the child "wait" stays at half progress and would not complete by
        // itself. The wait lets the end of the mission run its course. The mission is still the
        // controller's current one afterwards, and tests go on to use it.
        Start(name).ForceComplete();
        Wait(0.3f);
    }

private:
    // The deck is found by its path, so the cards of a test must include one named "deck". Time
    // runs out at 10, which is when endings become due.
    static constexpr const char* story = R"(
$type: Story
settings: {maxTimePoints: 10, maxClockTimePoints: 10, maxGoalPoints: 20}
dynamicMissionStorage: {defaultAssets: [cards/deck]}
)";
    static constexpr const char* children = R"(
$type: MissionFactory
missionTemplates: [mission, dummy, hold, boss]
$assets:
  wait: {$type: MissionDummyDesign, description: {defaultText: Wait}, dummyProgress: 0.5}
  beat: {$type: MissionBossProgressDesign, descriptionFormat: {defaultText: "{0:p0} beaten"}}
  hold: {$type: MissionPickObjectDesign, descriptionFormat: {defaultText: "Hold the {0}"}}
)";
    // The template is inactive, so a copy doesn't start running before it has been given its card.
    static constexpr const char* mission = R"(
$type: Template
objects:
- name: Mission
  id: mission
  active: false
  components: [StoryMission: {onComplete: [{target: $mission/BossPlayer, call: Play}]}, BossPlayer, StoryMissionActingsController]
)";
    static constexpr const char* dummy =
        "{$type: Template, objects: [{name: Dummy, components: [MissionDummy]}]}";
    static constexpr const char* hold =
        "{$type: Template, objects: [{name: Hold, components: [MissionPickObject]}]}";
    static constexpr const char* bossProgress =
        "{$type: Template, objects: [{name: Boss progress, components: [MissionBossProgress]}]}";
    // The braces in the sock's title are deliberate: a title put into a text must not be read as a
    // placeholder itself.
    static constexpr const char* things = R"(
$type: Merchandise
$assets:
  0_mug: {template: thing, infoByOwnedAmount: [title: {defaultText: mug}]}
  0_sock: {template: thing, infoByOwnedAmount: [title: {defaultText: "{odd} sock"}]}
)";
    static constexpr const char* thing =
        "{$type: Template, objects: [{name: Thing, tag: Prop, components: [GameEntity, BoxCollider]}]}";
    static constexpr const char* actions = R"(
$type: GameEntityActionDuplicate
$assets:
  duplicate: {genericDescriptionFormat: {defaultFormat: {defaultText: "Another {0}."}}}
  destroy: {$type: GameEntityActionDestroy, genericDescriptionFormat: {defaultFormat: {defaultText: "The {0} is no more."}}}
)";
    static constexpr const char* actionSettings = R"(
$type: GameEntityActionDesignSettings
actionByTypeDict: {keys: [Duplicate, Destroy], values: [actions/duplicate, actions/destroy]}
)";
    // The {0} of the two change texts receives a number with its sign, so a gain of two goal
    // points reads "Goal +2".
    static constexpr const char* markup = R"(
$type: StoryTextFormatter
energyTextFormatEnabled: false
energyActingBranchTextFormatter: {lockerTextFormat: {defaultText: ""}}
energyChangeTextFormater: {defaultTextFormat: {defaultText: "Energy {0}"}}
goalChangeTextFormater: {defaultTextFormat: {defaultText: "Goal {0}"}}
)";
    static constexpr const char* storage =
        "{$type: LocalStorageSettings, photoPath: {defaultPathSetting: {childFolders: [Photos]}}}";
    static constexpr const char* scene = R"(
- {name: Resources, tag: GameResources, components: [GameResources: {missionFactory: children}]}
- name: Controller
  id: controller
  tag: GameController
  components:
  - GameSceneController: {missionController: $controller/GameMissionController, photoStorage: $controller/GamePhotoStorage}
  - GameMissionController: {photoStorage: $controller/GamePhotoStorage}
  - GamePhotoStorage
  children:
  - {name: Opening, components: [GameSceneStateOpening]}
  - {name: Game, components: [GameSceneStateGame]}
)";
};

}
