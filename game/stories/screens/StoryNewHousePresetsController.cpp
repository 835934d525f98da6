/*
 * Runs the choice of a house at the start of a new story. PresetsProcess collects the story's
 * valid presets and hands them to Choose, which loads the default house, makes the first preset
 * active, spawns a button for each and then waits. The buttons only pass the player's wishes back
 * to the controller: SetActivePreset swaps the house on view, Confirm freezes the choice and
 * thereby ends the wait. A furnished house is then booked as if it had been bought, and onFinished
 * is raised whether or not there was a choice.
 */
#include "framework/motion/spawning/AgentsSpawner.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/TempGameData.h"
#include "game/house/layout/HousePreset.h"
#include "game/shop/MerchandiseShopAsset.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"

namespace game {

using Preset = std::shared_ptr<HousePreset>;

/// Lets the player of a new story look through its houses and choose one.
class StoryNewHousePresetsController : public Component
{
public:
    // Executed once the first preset is active and before the buttons are spawned; the process
    // doesn't wait for it to end.
    Ref<RoutineCommandBehavior> commandBeforeChoosePresets;
    Ref<AgentsSpawner> presetButtonSpawner;
    /// Its object is left on only if there was a choice.
    Ref<RoutineCommandBehavior> commandAfterChoosePresets;
    Ref<RoutineCommandBehavior> commandDeco; ///< Its object is left on only for an empty house.
    Ref<BoolBehaviour> syncChosenPresetIsEmpty;
    // Raised last, after the booking and the switching of the command objects, so listeners find
    // both done.
    BoundEvent<> onFinished;
    bool logInfo = false;

    void StartPresetsProcess() { RestartRoutine("Presets", PresetsProcess()); }
    const Preset& ActivePreset() const { return activePreset; }
    /// Furnishes the house with it.
    void ActivePreset(Preset value);
    void Confirm();

    void OnEnable() override
    {
        // Both have to be clear before the process runs: a leftover hasConfirmed would make
        // ActivePreset ignore the first house and let Choose pass its wait at once.
        activePreset = nullptr;
        hasConfirmed = false;
    }

private:
    Routine PresetsProcess();
    // Takes the list by value, so the coroutine keeps its own copy across its waits.
    Routine Choose(std::vector<Preset> presets);
    static Routine WaitForHouse();
    void SpawnButtons(const std::vector<Preset>& presets);
    void BookFurnishing(Story& story) const;

    Preset activePreset;
    bool hasConfirmed = false;

    DESCRIBE(StoryNewHousePresetsController, Component,
        (commandBeforeChoosePresets, presetButtonSpawner, commandAfterChoosePresets, commandDeco,
            syncChosenPresetIsEmpty, onFinished, logInfo),
        (StartPresetsProcess, Confirm))
};

/// One house of that choice.
class StoryNewHousePresetsButton : public Component
{
public:
    // Filled in by SpawnButtons. While it is null, SetActivePreset and Confirm do nothing.
    Ref<StoryNewHousePresetsController> controller;
    Ref<Component> presetInfoSync; ///< An agent of its preset.
    // Place in the row counted from its middle, negative for the buttons of the first half.
    Ref<FloatBehaviour> indexOffsetToCenter;
    Ref<BoolBehaviour> syncIsActive, isConfirmed;

    // Null when presetInfoSync is unset or is no agent of a preset.
    Preset MyPreset() const
    {
        const auto* agent = presetInfoSync ? presetInfoSync->As<IAgent<Preset>>() : nullptr;
        return agent ? agent->Actor(Of<Preset>()) : nullptr;
    }
    bool IsConfirmed() const { return isConfirmed && isConfirmed->Value(); }
    void IsConfirmed(bool value) { BoolBehaviour::Set(isConfirmed.Get(), value); }
    Preset ControllerActivePreset() const { return controller ? controller->ActivePreset() : nullptr; }
    void SetActivePreset()
    {
        if (controller)
            controller->ActivePreset(MyPreset());
    }
    void Confirm()
    {
        if (controller)
            controller->Confirm();
    }
    void SetIndexOffsetToCenter(float offset) { FloatBehaviour::Set(indexOffsetToCenter.Get(), offset); }

    void OnFrame() override
    {
        // The first test matters when both sides are null: a button without a preset would
        // otherwise count as active while nothing is chosen.
        BoolBehaviour::Set(syncIsActive.Get(), MyPreset() && MyPreset() == ControllerActivePreset());
    }

    DESCRIBE(StoryNewHousePresetsButton, Component,
        (controller, presetInfoSync, indexOffsetToCenter, syncIsActive, isConfirmed),
        (SetActivePreset, Confirm, SetIndexOffsetToCenter))
};

// Asking again for the preset that is already active returns early, so repeated calls don't reload
// the house.
void StoryNewHousePresetsController::ActivePreset(Preset value)
{
    // What was confirmed is what gets booked, whatever the pointer passes over afterwards.
    if (value == activePreset || hasConfirmed)
        return;
    activePreset = std::move(value);
    HouseSaver* house = HouseSaver::Instance();
    if (!house || !house->HasInitialized())
        return Log::Warning(
            this, "Cannot load house for active preset: {0}, {1} is not ready.", activePreset, "HouseSaver");
    // No preset means a null layout, which is passed on to the loader as it is.
    const HouseSaver::HouseData* layout = activePreset ? &activePreset->Layout() : nullptr;
    house->LoadHouseFromData(layout, {.excludeNotPlaceable = true});
    if (logInfo)
        Log::Info(this, "{0} changed. Load preset hosue data: {1}", "ActivePreset", layout);
}

void StoryNewHousePresetsController::Confirm()
{
    // Refuses to confirm before a preset is active, and a second time.
    if (!activePreset || hasConfirmed)
        return Log::Warning(this, "{0} failed: {1} = {2}, {3} = {4}", "Confirm", "ActivePreset", activePreset,
            "hasConfirmed", hasConfirmed);
    // This flag is what the loop in Choose polls; from here on ActivePreset ignores further
    // changes.
    hasConfirmed = true;
    // Marks the first button that carries the active preset and stops there.
    if (presetButtonSpawner)
        for (const SceneObject* agent : presetButtonSpawner->AgentSceneObjects())
            if (const auto button = agent ? agent->Get<StoryNewHousePresetsButton>() : nullptr;
                button && button->MyPreset() == activePreset)
                return button->IsConfirmed(true);
}

Routine StoryNewHousePresetsController::PresetsProcess()
{
    const Ref<Story> story = TempGameData::CurrentStory();
    std::vector<Preset> presets;
    // A continued story, or a scene without a HouseSaver, leaves the list empty. Everything below
    // then takes the path without a choice: nothing is booked, commandDeco's object goes on and
    // onFinished is still raised.
    if (story->IsNewGame() && HouseSaver::Instance())
        std::ranges::copy_if(story->newHousePresets, std::back_inserter(presets),
            [](const Preset& preset) { return preset && preset->IsValid(); });
    if (!presets.empty())
        co_await Choose(presets);
    else if (logInfo)
        Log::Info(this, "Don't need to run new house presets process.");

    // A preset of another type than Preset counts as an empty house. Choosing such a one switches
    // on both command objects, as there was a choice but no furniture; choosing a furnished one
    // leaves only that of commandAfterChoosePresets on.
    const bool isFurnished =
        !presets.empty() && activePreset && activePreset->presetType == HousePreset::PresetType::Preset;
    if (isFurnished)
        BookFurnishing(*story);
    if (commandAfterChoosePresets)
        commandAfterChoosePresets->object->Active(!presets.empty());
    if (commandDeco)
        commandDeco->object->Active(!isFurnished);
    BoolBehaviour::Set(syncChosenPresetIsEmpty.Get(), !isFurnished);
    onFinished.Raise();
}

// Fetches the instance anew at each test, so the wait also ends if the HouseSaver disappears
// meanwhile.
Routine StoryNewHousePresetsController::WaitForHouse()
{
    while (HouseSaver::Instance() &&
        (!HouseSaver::Instance()->HasInitialized() || HouseSaver::Instance()->IsLoading()))
        co_await NextFrame();
}

Routine StoryNewHousePresetsController::Choose(std::vector<Preset> presets)
{
    co_await WaitForHouse();
    if (logInfo)
        Log::Info(this, "Load default house to make sure the ceiling light exists before choosing presets.");
    if (HouseSaver* house = HouseSaver::Instance())
        house->LoadHouseDefault();
    // The default house has to be complete before a preset replaces it. The caller has already
    // ruled out an empty list, so front() has an element.
    co_await WaitForHouse();
    ActivePreset(presets.front());
    if (commandBeforeChoosePresets)
        commandBeforeChoosePresets->Execute();
    SpawnButtons(presets);
    while (!hasConfirmed)
        co_await NextFrame();
    if (logInfo)
        Log::Info(this, "Confirmed. {0} = {1}", "ActivePreset", activePreset);
    // The preset picked last may still be loading when the player confirms. BookFurnishing walks
    // through the entities in the house, so it would miss those not loaded yet.
    co_await WaitForHouse();
    if (logInfo)
        Log::Info(this, "Confirmed and preset loading completed.");
}

void StoryNewHousePresetsController::SpawnButtons(const std::vector<Preset>& presets)
{
    if (!presetButtonSpawner)
        return;
    presetButtonSpawner->Spawn<Preset>(presets);
    // Centres the row on 0: four presets get -1.5, -0.5, 0.5 and 1.5, three get -1, 0 and 1. The
    // subtraction is unsigned, so the list must not be empty.
    float offset = (presets.size() - 1) * -0.5f;
    for (const SceneObject* agent : presetButtonSpawner->AgentSceneObjects()) {
        if (const auto button = agent ? agent->Get<StoryNewHousePresetsButton>() : nullptr) {
            button->controller = this;
            button->SetIndexOffsetToCenter(offset);
        }
        // Counts agents without a button too, so that the others keep their distance from the
        // middle.
        ++offset;
    }
}

void StoryNewHousePresetsController::BookFurnishing(Story& story) const
{
    if (logInfo)
        Log::Info(this, "Change amount for loaded preset merchandises.");
    const auto& onSale = story.PropShopMerchStorage()->Merchandises();
    GameEntityStorage::MarkInactiveRoomsDirty();
    // Adds one purchase per entity, not per kind of merchandise, and only for what the story's
    // prop shop sells. The search also keeps out entities with no merchandise, as long as the
    // shop's list holds no null.
    for (const GameEntity* entity : GameEntityStorage::All())
        if (entity && entity->CanBeSaved() &&
            std::find(onSale.begin(), onSale.end(), entity->merchandise) != onSale.end())
            entity->merchandise->PurchaseTimesSaver()->Value(entity->merchandise->PurchaseTimes() + 1);
    story.Points().Prop(0);
    if (logInfo)
        Log::Info(this, "Start wealth set to 0 since preset has been loaded.");
    story.Points().Creativity(story.Settings().startCreativity);
    if (logInfo)
        Log::Info(this, "Give start creativity {0}.", story.Points().Creativity());
    story.MarkHasUsedHousePreset();
}

}
