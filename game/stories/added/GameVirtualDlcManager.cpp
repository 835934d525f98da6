/*
 * Adds the downloadable content found in the resources to the game and lets scenes react once it
 * is there. A refresh lowers the ready flag, takes back the earlier assets, adds those of every
 * package it loads, and raises the flag again. Each flip is broadcast without a value, so
 * listeners read the flag from the one shared instance. The agent starts a refresh for a scene,
 * the switch condition mirrors the flag, and the spawner rebuilds its stack of boxes from the
 * manager's list. Both listeners also check for themselves when they begin, since a broadcast may
 * already have gone out.
 */
#include "game/stories/added/GameVirtualDlcManager.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/wiring/Messenger.h"
#include "framework/wiring/switches/SwitchCondition.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/stories/Story.h"
#include "game/stories/added/GameDlcAsset.h"

namespace game {

void GameVirtualDlcManager::OnCreate()
{
    // The newcomer wins. It begins with the flag down and an empty list, so content counts as not
    // ready until its own Refresh has run.
    if (instance && instance != this)
        Destroy(instance->object);
    instance = this;
    KeepAcrossLoads(object);
}

void GameVirtualDlcManager::IsReady(bool value)
{
    // The new value is stored before the broadcast, so a listener that calls IsReady() sees it.
    // Setting the same value again sends nothing.
    if (std::exchange(isReady, value) != value)
        Messenger::Broadcast(MessageReadyStateChanged, MessengerMode::DONT_REQUIRE_LISTENER);
}

void GameVirtualDlcManager::Refresh()
{
    // Without this step, a second refresh would find the flag already up at the end and nobody
    // would hear of the new content.
    IsReady(false);
    // The list is emptied before the loop runs, so the duplicate check in Add starts afresh.
    for (const GameDlcAsset* added : std::exchange(gameDlcAssets, {}))
        if (added) {
            added->RemoveFromGame();
            if (logInfo)
                Log::Info(this, "{0} removed from game", added);
        }
    for (const GameDlcPackage* package : Resources::LoadAll<GameDlcPackage>("DLCs"))
        Add(*package);
    if (logInfo)
        Log::Info(this, "{0} {1}: {2}", gameDlcAssets.size(), "gameDlcAssets", gameDlcAssets);
    // Comes last because listeners read GameDlcAssets() during this broadcast.
    IsReady(true);
}

void GameVirtualDlcManager::Add(const GameDlcPackage& package)
{
    if (logInfo)
        Log::Info(this, "{0} DLC: {1}", "Refresh", package);
    // Only a warning: the loop below then does nothing and Refresh goes on with the next package.
    if (package.assets.empty())
        Log::Warning(this, "Failed to load any assets in {0}", package);
    for (Asset* asset : package.assets) {
        GameDlcAsset* content = asset ? asset->As<GameDlcAsset>() : nullptr;
        // Skips empty entries, assets of another type and repeats. If two packages list the same
        // asset, it is added once, and so taken back once by the next Refresh.
        if (!content || std::find(gameDlcAssets.begin(), gameDlcAssets.end(), content) != gameDlcAssets.end())
            continue;
        content->AddToGame();
        gameDlcAssets.push_back(content);
        if (logInfo)
            Log::Info(this, "{0} added to game", content);
    }
}

/// Lets a scene ask for the added content.
class GameVirtualDlcManagerAgent : public Component
{
public:
    void Refresh()
    {
        if (GameVirtualDlcManager* manager = GameVirtualDlcManager::Instance())
            manager->Refresh();
        else
            Log::Warning(this, "GameVirtualDlcManager has no Instance!");
    }

    DESCRIBE(GameVirtualDlcManagerAgent, Component, (), (Refresh))
};

/// Toolbox: Holds once the added content is in the stories.
class SwitchConditionGameVirtualDlcReady : public SwitchCondition
{
public:
    bool HasMetCondition() const override
    {
        // Without a manager the condition does not hold.
        return GameVirtualDlcManager::Instance() && GameVirtualDlcManager::Instance()->IsReady();
    }
    std::string ConditionDescription() const override { return "DLC已就绪"; }

    void OnEnable() override
    {
        // Flips that happened while this was disabled were not heard, so the condition is
        // evaluated at once.
        OnConditionChanged();
        Messenger::AddListener(GameVirtualDlcManager::MessageReadyStateChanged, Listener());
    }
    void OnDisable() override
    {
        Messenger::RemoveListener(GameVirtualDlcManager::MessageReadyStateChanged, Listener());
    }

private:
    // Adding and removing both take the callback from here, so they name the same object and
    // method.
    Callback Listener() { return {this, &SwitchConditionGameVirtualDlcReady::OnConditionChanged}; }

    DESCRIBE(SwitchConditionGameVirtualDlcReady, SwitchCondition, ())
};

/// Stacks a toy box for each bundle that adds to a story, and puts the story's own box on top.
class StoryGameDlcToyBoxSpawner : public AgentBehaviour<Story>
{
public:
    using Requires = Classes<TemplateSpawner>;

    Ref<Transform> storyBoxRoot;

    TemplateSpawner* Spawner() const { return Get<TemplateSpawner>(); }
    void Spawn();

    void OnStart() override
    {
        Messenger::AddListener(GameVirtualDlcManager::MessageReadyStateChanged,
            {this, &StoryGameDlcToyBoxSpawner::SpawnIfReady});
        // The manager may have become ready before this listener was added, and that broadcast is
        // not repeated.
        SpawnIfReady();
    }

protected:
    void OnActorChanged(Ref<Story> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        Spawn();
    }

private:
    void SpawnIfReady()
    {
        // The message comes for both flips. Boxes are rebuilt only when the flag goes up, so the
        // old stack stays in place during a refresh.
        if (GameVirtualDlcManager::Instance() && GameVirtualDlcManager::Instance()->IsReady())
            Spawn();
    }
    /// Gives the height of the box.
    float Stack(GameDlcAsset& content, float height);

    // The boxes made by the last Spawn, lowest first.
    std::vector<Ref<SceneObject>> dlcBoxes;

    DESCRIBE(StoryGameDlcToyBoxSpawner, AgentBehaviour, (storyBoxRoot), (Spawn))
};

void StoryGameDlcToyBoxSpawner::Spawn()
{
    for (SceneObject* box : std::exchange(dlcBoxes, {}))
        Destroy(box);
    float height = 0;
    if (const GameVirtualDlcManager* manager = GameVirtualDlcManager::Instance())
        for (GameDlcAsset* content : manager->GameDlcAssets())
            if (const auto stories = content->TargetStories();
                std::find(stories.begin(), stories.end(), actor) != stories.end())
                height += Stack(*content, height);
    // Only the height is changed. With no boxes below it, the story's box goes to 0.
    if (storyBoxRoot)
        storyBoxRoot->LocalPosition(
            {storyBoxRoot->LocalPosition().x, height, storyBoxRoot->LocalPosition().z});
}

float StoryGameDlcToyBoxSpawner::Stack(GameDlcAsset& content, float height)
{
    SceneObject* kind = content.skin.ToyBoxTemplate();
    SceneObject* box = kind ? Spawner()->SpawnTemplate(kind) : nullptr;
    // Content without a box takes up no height, so the next one stands in its place.
    if (!box)
        return 0;
    IAgent<GameDlcAsset>::SetActorToChildren(box, &content, true);
    // Scale and place are set before the bounds are read, so the height returned is that of the
    // box as it stands in the stack. The half turn is about the upright axis and leaves that
    // height alone.
    box->transform->LocalScale(Vec3::One);
    box->transform->LocalPositionAndRotation(Vec3::Up * height, Quat::AngleAxis(180, Vec3::Up));
    dlcBoxes.push_back(box);
    return RendererBoundsInfo(box->transform).GetBounds().Size().y;
}

}
