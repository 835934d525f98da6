// What makes the lists of the story screens: each hands a list to the agents spawner beside it.
#include "framework/motion/spawning/AgentsSpawner.h"
#include "framework/values/StoredNumbers.h"
#include "game/flow/GameDirector.h"
#include "game/stories/StoryEnding.h"
#include "game/stories/StoryPlot.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "game/stories/records/StoryPlayRecordStorage.h"
#include "game/stories/screens/StoryAgent.h"

namespace game {

using PlayRecord = std::shared_ptr<StoryPlayRecord>;

/// Keeps an object for each of some things that belong to its actor; anew when it is enabled or gets another.
template<class T>
class ActorListSpawner : public AgentBehaviour<T>
{
public:
    using Requires = Classes<AgentsSpawner>;

    // Has to cope with being called repeatedly, as enabling and each change of actor while enabled
    // lead here.
    virtual void Spawn() = 0;

    void OnEnable() override { Spawn(); }

protected:
    template<class Thing, class List>
    void Show(const List& things)
    {
        // Hands over the complete list of what should be there, not just additions. Thing is named
        // explicitly because the lists come as different containers, vectors as well as spans.
        this->template Get<AgentsSpawner>()->template SpawnOnlyDifference<Thing>(things);
    }
    void OnActorChanged(Held<T> previous) override
    {
        // The base goes first, so that its own handling of the change is done before objects are
        // spawned.
        AgentBehaviour<T>::OnActorChanged(std::move(previous));
        // While disabled nothing is made; the OnEnable above catches up with the new actor later.
        if (this->EnabledAndActive())
            Spawn();
    }

    DESCRIBE(ActorListSpawner, AgentBehaviour<T>, (), (Spawn))
};

// An object for each ending in the story's deck.
class StoryEndingAgentsSpawner : public AgentOfStory<ActorListSpawner<Story>>
{
public:
    void Spawn() override { Show<std::shared_ptr<StoryEnding>>(Actor()->MissionDesignStorage()->Endings()); }

    DESCRIBE(StoryEndingAgentsSpawner, AgentOfStory, ())
};

// An object for each event in the story's deck. The first spawning waits for the start, and later
// enabling spawns again.
class StoryEventAgentsSpawner : public AgentOfStory<ActorListSpawner<Story>>
{
public:
    void Spawn() override { Show<std::shared_ptr<StoryEvent>>(Actor()->MissionDesignStorage()->Events()); }

    void OnEnable() override
    {
        // The first enabling comes before the start and is left to OnStart, which would otherwise
        // repeat the work.
        if (hasStarted)
            Spawn();
    }
    void OnStart() override
    {
        Spawn();
        hasStarted = true;
    }

private:
    bool hasStarted = false;

    DESCRIBE(StoryEventAgentsSpawner, AgentOfStory, ())
};

/// Toolbox.
class StoryMissionDesignAgentsSpawnerOfStory : public AgentOfStory<ActorListSpawner<Story>>
{
public:
    // More than there are means all of them; zero or less means none.
    int maxCount = 999;
    bool reverse = true; ///< Before the list is cut.
    bool onlyNormalMissions = false;

    void Spawn() override
    {
        StoryMissionDesignStorage& deck = *Actor()->MissionDesignStorage();
        // A copy, so that reversing and cutting leave the deck as it is.
        auto designs = onlyNormalMissions ? deck.missionDesigns : deck.AllStoryMissionDesigns();
        if (reverse)
            std::ranges::reverse(designs);
        // Clamped to the size because resize would otherwise fill up with empty entries. Of 5
        // designs with a maximum of 3, reversed, the fifth, fourth and third remain, in that
        // order.
        designs.resize(Clamp(maxCount, 0, static_cast<int>(designs.size())));
        Show<StoryMissionDesign>(designs);
    }

    DESCRIBE(StoryMissionDesignAgentsSpawnerOfStory, AgentOfStory, (maxCount, reverse, onlyNormalMissions))
};

/// Toolbox: Spreads the making of an object for each play over frames.
class StoryPlayRecordAgentsSpawner : public AgentOfStory<ActorListSpawner<Story>>
{
public:
    // Frames to wait after each object. At 0 all are made in one go; a fraction counts as the next
    // whole number, so 1.5 waits 2 frames.
    float framesInterval = 0;
    Ref<BoolBehaviour> isSpawning;

    bool IsSpawning() const { return isSpawning && isSpawning->Value(); }
    void IsSpawning(bool value) { BoolBehaviour::Set(isSpawning.Get(), value); }
    // Restarted rather than started, so that a change of actor begins again with the new story's
    // plays.
    void Spawn() override { RestartRoutine("Spawn", SpawnOneByOne(Actor()->PlayRecordStorage().Records())); }

    // Empty on purpose: the inherited one would spawn at every enabling, while here it happens at
    // the start and when the actor changes.
    void OnEnable() override {}
    void OnStart() override { Spawn(); }

private:
    // Takes the list by value, as the storage may change its own between two frames.
    Routine SpawnOneByOne(std::vector<PlayRecord> records)
    {
        IsSpawning(true);
        // Starts at 1, or at 0 without plays, so that an empty list is still shown once and clears
        // what was there. With 3 plays the counts are 1, 2 and 3.
        for (size_t count = !records.empty(); count <= records.size(); ++count) {
            Show<PlayRecord>(std::span(records).first(count));
            for (int waited = 0; waited < framesInterval; ++waited)
                co_await NextFrame();
        }
        IsSpawning(false);
    }

    DESCRIBE(StoryPlayRecordAgentsSpawner, AgentOfStory, (framesInterval, isSpawning))
};

/// An object for each role of a play.
class StoryPlayObjectiveRecordAgentsSpawner : public ActorListSpawner<PlayRecord>
{
public:
    bool ignoreObjectiveWithoutNote = true;
    bool onlyPlaceables = true;
    bool ignoreTailMission = true;
    bool setStoryPlayRecordToAgents = true;

    void Spawn() override
    {
        using Role = std::shared_ptr<StoryPlayObjectiveRecord>;
        // Without a play an empty list is shown, so that the roles of the previous one don't stay.
        Show<Role>(actor ? actor->FindKeyObjectiveRecords(
                               ignoreObjectiveWithoutNote, onlyPlaceables, ignoreTailMission)
                         : std::vector<Role>());
        // Comes after Show, as the new objects must exist to be given the play. It is set from
        // their common parent, since each object's own actor is a role and not the play.
        if (setStoryPlayRecordToAgents)
            IAgent<PlayRecord>::SetActorToChildren(
                Get<TemplateSpawner>()->InstanceBaseParent()->object, actor);
    }

    DESCRIBE(StoryPlayObjectiveRecordAgentsSpawner, ActorListSpawner,
        (ignoreObjectiveWithoutNote, onlyPlaceables, ignoreTailMission, setStoryPlayRecordToAgents))
};

/// An object for each photo of a play whose picture is still there.
class StoryPlayRecordPhotosSpawner : public ActorListSpawner<PlayRecord>
{
public:
    PhotoCategory photoCategory = PhotoCategory::Treasure;

    void Spawn() override
    {
        using Photo = std::shared_ptr<StoryPhotoRecord>;
        // A copy of the list, so the erasing below doesn't touch the play's own photos.
        std::vector<Photo> photos =
            actor ? actor->GetPhotoRecordsByCategory(photoCategory) : std::vector<Photo>();
        std::erase_if(photos, [](const Photo& photo) { return !photo || !photo->HasTexture(); });
        Show<Photo>(photos);
    }

    DESCRIBE(StoryPlayRecordPhotosSpawner, ActorListSpawner, (photoCategory))
};

/// An object for each of the plots that it is handed.
class StoryPlotAgentsSpawner : public Component
{
public:
    using Requires = Classes<AgentsSpawner>;

    // Required beside this component, so it is used without a check.
    AgentsSpawner* Spawner() const { return Get<AgentsSpawner>(); }
    void Spawn(const StoryPlots& storyPlots) { Spawner()->Spawn<std::shared_ptr<StoryPlot>>(storyPlots); }

    DESCRIBE(StoryPlotAgentsSpawner, Component, (), (Spawn))
};

/// Toolbox: Finds one play of the current story when it is enabled, and again when a card has been completed.
class StoryPlayRecordFinder : public Component
{
public:
    // 0 is the newest, -1 the one before it, and 1 wraps round to the oldest.
    int offsetToCurrent = 0; ///< From the newest, round and round.
    PlayRecordEvent onFound;
    bool setActorToChildren = false;

    void Find()
    {
        const auto& records = TempGameData::CurrentStory()->PlayRecordStorage().Records();
        const int count = static_cast<int>(records.size());
        // Without plays the event isn't raised, and the remainder below would divide by zero.
        if (count == 0)
            return;
        // The remainder may be negative but stays above -count, so twice the count keeps the sum
        // positive. With 5 plays, offset 0 gives 9 % 5 = 4, the newest; 1 gives 10 % 5 = 0; -7
        // gives (9 - 2) % 5 = 2.
        const PlayRecord found = records[(2 * count - 1 + offsetToCurrent % count) % count];
        onFound.Raise(found);
        if (setActorToChildren)
            IAgent<PlayRecord>::SetActorToChildren(object, found, true);
    }

    void OnEnable() override
    {
        Find();
        // A scene without a director gets only the search above.
        if (GameDirector* director = GameDirector::Instance())
            phaseChanges = director->FiniteStateMachine().StateChange.Add([this](int, int) {
                // The states handed over are ignored in favour of the director's current one.
                if (GameDirector::InstanceCurrentStateType() == GameDirectorStateType::MissionComplete)
                    Find();
            });
    }
    void OnDisable() override { phaseChanges.reset(); }

private:
    EventToken phaseChanges;

    DESCRIBE(StoryPlayRecordFinder, Component, (offsetToCurrent, onFound, setActorToChildren), (Find))
};

}
