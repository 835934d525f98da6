// How the player learns that what he has just placed makes new cards playable.
#include "framework/motion/spawning/AgentsSpawner.h"
#include "framework/wiring/TransitionManager.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/entities/GameEntity.h"
#include "game/flow/GameDirector.h"
#include "game/flow/TempGameData.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"

namespace game {

using Designs = StoryMissionDesignStorage::Designs;

/// Toolbox: A card that is about to be turned over.
class UnlockedMissionCard : public Component
{
public:
    Ref<TransitionManager> cardTransition;

    TransitionManager* CardTransition() const { return cardTransition; }

    DESCRIBE(UnlockedMissionCard, Component, (cardTransition))
};

/// Toolbox: Turns new cards over one by one, whenever it appears.
class UnlockedMissionCardsUi : public Component
{
public:
    using Requires = Classes<AgentsSpawner>;

    Designs unlockedDesigns;
    float showCardsDelay = 1;
    BoundEvent<> onShowCardCompleted;
    BoolEvent onSetBackgroundVisible;

    TransitionManager* Transition() const { return Get<TransitionManager>(); }
    AgentsSpawner* CardsSpawner() const { return Get<AgentsSpawner>(); }
    void SetBackgroundVisible(bool isVisible) { onSetBackgroundVisible.Raise(isVisible); }

    // Each appearance runs the show from its beginning; OnDisable has removed the cards of the
    // time before.
    void OnEnable() override { RestartRoutine("ShowUnlockedCards", ShowUnlockedCards()); }
    void OnDisable() override
    {
        // Stopped before the cards are destroyed, so that the routine doesn't go on turning them
        // over.
        StopRoutine("ShowUnlockedCards");
        for (SceneObject* card : CardsSpawner()->AgentSceneObjects())
            if (card)
                Destroy(card);
    }

private:
    Routine ShowUnlockedCards()
    {
        // The designs are read a frame after the panel appears, so a list assigned in the same
        // frame still counts.
        co_await NextFrame();
        CardsSpawner()->Spawn<StoryMissionDesign>(unlockedDesigns);
        co_await Seconds(showCardsDelay);
        // An own copy, because the loop below pauses at each card and the spawner's list may
        // change meanwhile. For the same reason each card is checked when its turn comes.
        const std::vector<Ref<SceneObject>> cards = CardsSpawner()->AgentSceneObjects();
        for (const Ref<SceneObject>& card : cards)
            if (const UnlockedMissionCard* face = card ? card->Get<UnlockedMissionCard>().Get() : nullptr;
                face && face->cardTransition)
                co_await face->cardTransition->TransitionInRoutine();
        // Raised after the last card has finished turning, and also when there was no card to
        // turn.
        onShowCardCompleted.Raise();
    }

    DESCRIBE(UnlockedMissionCardsUi, Component,
        (unlockedDesigns, showCardsDelay, onShowCardCompleted, onSetBackgroundVisible),
        (SetBackgroundVisible, Transition, CardsSpawner))
};

/// Toolbox: Looks after each placement for cards that could not be played before it.
class UnlockedMissionCardsUiController : public Component
{
public:
    Ref<UnlockedMissionCardsUi> unlockedMissionCardsUi;
    bool onlyNormalDesigns = true; ///< No events or endings.
    // Entering a state of the first list records what is unlocked; a placement during a state of
    // the second compares against that record. An empty list switches its half off.
    std::vector<GameDirectorStateType> rememberOnEnterDirectorStates, checkPlaceablePlacedDirectorStates;

    /// Those that could be played now, and never were.
    Designs GetCurrentUnlockedDesigns() const
    {
        StoryMissionDesignStorage* deck = StoryMissionDesignStorage::OfCurrentStory();
        if (!deck)
            return {};
        Designs designs =
            onlyNormalDesigns ? deck->NormalStoryMissionDesigns() : deck->AllStoryMissionDesigns();
        // Works on a local copy, so the deck keeps its designs. A design drops out once it has
        // been played in this story, while its locker holds, or when it isn't playable now.
        std::erase_if(designs, [](StoryMissionDesign* design) {
            return !design || design->PlayHistoryOfCurrentStory()->Count() > 0 ||
                design->locker.GetIsLockedInStory(TempGameData::CurrentStory()) || !design->Playable();
        });
        return designs;
    }

    // Sets the baseline without showing anything. It has to run before the placement, or cards
    // that were already unlocked would count as new.
    void RememberUnlockedDesigns() { lastUnlockedDesigns = GetCurrentUnlockedDesigns(); }

    void CheckNewlyUnlockedDesigns()
    {
        // The new list replaces the baseline and the old one is returned for comparison. If A was
        // known and A and B are unlocked now, only B is fresh; a second check without a change
        // finds nothing.
        const Designs known = std::exchange(lastUnlockedDesigns, GetCurrentUnlockedDesigns());
        Designs fresh = lastUnlockedDesigns;
        std::erase_if(
            fresh, [&](const Ref<StoryMissionDesign>& design) { return std::ranges::count(known, design); });
        // The baseline has moved on by now, so cards found while there is no panel aren't
        // announced by a later check.
        if (fresh.empty() || !Panel())
            return;
        // Handed over before the transition, since the panel spawns its cards from this list once
        // it appears.
        unlockedMissionCardsUi->unlockedDesigns = std::move(fresh);
        Panel()->TransitionIn();
    }

    void OnStart() override
    {
        if (const GameDirector* director = GameDirector::Instance())
            director->FiniteStateMachine().StateBegin.Add(
                this, &UnlockedMissionCardsUiController::OnStateBegin);
        if (PropPlacer* placer = PropPlacer::Instance())
            placer->PlaceCompleted.Add(this, &UnlockedMissionCardsUiController::OnPlaceCompleted);
        // The panel starts out hidden, because its appearing is what sets the cards turning.
        if (Panel())
            Panel()->TransitionOut(true);
    }

private:
    TransitionManager* Panel() const
    {
        return unlockedMissionCardsUi ? unlockedMissionCardsUi->Transition() : nullptr;
    }

    void OnStateBegin(int)
    {
        if (std::ranges::count(rememberOnEnterDirectorStates, GameDirector::InstanceCurrentStateType()))
            RememberUnlockedDesigns();
    }

    void OnPlaceCompleted(PropPlacer*, PropPlacerObject* hand)
    {
        const GameEntity* placed = hand ? hand->LastPlacedEntity() : nullptr;
        // Both conditions must hold: the placed entity is placeable, and the director is in one of
        // the listed states.
        if (placed && placed->IsPlaceable() &&
            std::ranges::count(checkPlaceablePlacedDirectorStates, GameDirector::InstanceCurrentStateType()))
            CheckNewlyUnlockedDesigns();
    }

    // Empty until the first record or check, so a check without an earlier record takes every
    // unlocked design as new.
    Designs lastUnlockedDesigns;

    DESCRIBE(UnlockedMissionCardsUiController, Component,
        (unlockedMissionCardsUi, onlyNormalDesigns, rememberOnEnterDirectorStates,
            checkPlaceablePlacedDirectorStates),
        (RememberUnlockedDesigns, CheckNewlyUnlockedDesigns))
};

}
