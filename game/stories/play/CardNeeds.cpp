/*
 * Answers what the card being played asks of a thing: whether to take it, hold it, lay it down,
 * turn it, go to it or leave it alone. Nothing is stored here; each question reads the mission in
 * the scene anew, and without a card the questions about its lines are answered with no or
 * nothing. Many of them go through HasLineAbout, which looks at the lines that name the thing.
 * They differ mainly in whether a completed line still counts. The last ones are about daydreams,
 * where a boss is present and things matter even without a card.
 */
#include "game/stories/play/CardNeeds.h"
#include "game/bosses/Boss.h"
#include "game/bosses/targets/TargetUnit.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/hashtags/HashtagStates.h"
#include "game/hashtags/gifts/TreasureHashtagFunc.h"
#include "game/hashtags/holding/FixedHashtagFunc.h"
#include "game/house/rooms/Room.h"
#include "game/missions/kinds/MissionButtonState.h"
#include "game/missions/kinds/MissionCollision.h"
#include "game/missions/kinds/MissionKillLifes.h"
#include "game/missions/kinds/MissionObjectDir.h"
#include "game/missions/kinds/MissionObjectMovement.h"
#include "game/missions/kinds/MissionOffsetBetween.h"
#include "game/missions/kinds/MissionPickObject.h"
#include "game/missions/kinds/MissionPlaceObject.h"
#include "game/missions/kinds/MissionTreasure.h"
#include "game/player/Players.h"
#include "game/props/puzzles/PuzzleLock.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

// A null thing would match an objective that has no achiever, so callers check for null first. The
// card is itself a mission and can be asked as well as one of its lines.
static bool Names(const Mission& mission, const GameEntity* thing)
{
    return std::ranges::any_of(mission.Objectives(),
        [thing](const auto& objective) { return objective->AchieverEntity() == thing; });
}

// Completed lines don't count, and the room is compared by its name.
static bool AsksForThingIn(const StoryMission& card, const std::string& room)
{
    return std::ranges::any_of(card.Missions(), [&](const Mission* line) {
        return line && !line->HasCompleted() &&
            std::ranges::any_of(line->Objectives(), [&](const auto& objective) {
                GameEntity* thing = objective->AchieverEntity();
                return thing && thing->OwnerRoom() && thing->OwnerRoom()->Name() == room;
            });
    });
}

bool IsNamedByCard(const GameEntity* thing)
{
    // Asks the objectives of the card as a whole, done or not, while the questions below go
    // through its lines.
    const StoryMission* card = GameMissionController::MissionInScene();
    return card && thing && Names(*card, thing);
}

/// Whether a line that names it passes the test.
static bool HasLineAbout(const GameEntity* thing, const auto& test)
{
    const StoryMission* card = GameMissionController::MissionInScene();
    // Stops at the first line that passes. Several callers rely on this: their test stores what it
    // finds and returns whether it has found something, so the first line that has an answer
    // decides.
    return card && thing && std::ranges::any_of(card->Missions(), [&](const Mission* line) {
        return line && Names(*line, thing) && test(*line);
    });
}

// A completed line that can't be hidden is not settled. Questions that ask this still heed such a
// line, while those that ask HasCompleted drop it.
static bool IsSettled(const Mission& line) { return line.HasCompleted() && line.CanHideIfCompleted(); }

bool IsStillNamedByCard(const GameEntity* thing)
{
    // For a line that is completed but can't be hidden, this says yes and IsInOpenLine says no.
    return HasLineAbout(thing, [](const Mission& line) { return !IsSettled(line); });
}

bool IsInOpenLine(const GameEntity* thing)
{
    return HasLineAbout(thing, [](const Mission& line) { return !line.HasCompleted(); });
}

static bool CountsPicks(const Mission& line)
{
    // Picking a thing up is not enough; the line must count how often.
    const auto pick = line.Get<MissionPickObject>();
    return pick && pick->countPickTimes;
}

bool CardCountsPicksOf(const GameEntity* thing)
{
    return HasLineAbout(thing, [](const Mission& line) { return !line.HasCompleted() && CountsPicks(line); });
}

bool CardWantsLaidDown(const GameEntity* thing)
{
    using Location = MissionOffsetBetweenRelativeLocation::LocationType;
    // The thing must be the first of the two and already be above the second as the line checks
    // it. So this turns true only once it has been brought over its place.
    return HasLineAbout(thing, [thing](const Mission& line) {
        const auto onto = line.Get<MissionOffsetBetween>();
        // Only a line that asks for above with a value of 0 or less is meant; a greater one asks
        // for a distance that laying down wouldn't keep.
        if (IsSettled(line) || !onto || onto->compareValue > 0 ||
            onto->relativeLocation.locationType != Location::Above)
            return false;
        // Takes for granted that such a line has two objectives, the one on top first.
        GameEntity *top = line.Objectives()[0]->AchieverEntity(),
                   *place = line.Objectives()[1]->AchieverEntity();
        return top == thing && place && onto->relativeLocation.CheckRelativeLocation(top, place);
    });
}

bool CardCountsDownFor(const GameEntity* thing)
{
    // Whether the line is completed makes no difference here, only that its countdown is running.
    return HasLineAbout(
        thing, [](const Mission& line) { return line.overrideCompleteCountDown.IsCountingDown(); });
}

bool CardWantsHeld(const GameEntity* thing)
{
    // Laying down outranks holding, so the answer changes from yes to no when the thing is above
    // its place. Lines that count picks are left out, as holding on adds no further pick.
    return !CardWantsLaidDown(thing) &&
        HasLineAbout(thing, [](const Mission& line) { return !IsSettled(line) && !CountsPicks(line); });
}

bool CardWantsTurned(const GameEntity* thing)
{
    return HasLineAbout(
        thing, [](const Mission& line) { return !line.HasCompleted() && line.Get<MissionObjectDir>(); });
}

// With several such lines the value is that of the first that gives one, not the greatest. A
// completed line that can't be hidden still gives its value.
std::optional<float> HowWellTurned(GameEntity* thing)
{
    std::optional<float> best;
    HasLineAbout(thing, [&](const Mission& line) {
        if (const auto* turn = line.As<MissionObjectDir>(); turn && !IsSettled(line))
            best = turn->CalculatePlaceProgressFor(thing);
        return best.has_value();
    });
    return best;
}

bool CardWantsEmptyHands()
{
    const StoryMission* card = GameMissionController::MissionInScene();
    if (!card)
        return false;
    // Needs an open line that is done by moving an empty hand. An open line that names a placeable
    // thing outranks it wherever it stands in the list: with one line to wave and another about a
    // cup the answer is no.
    bool isToWave = false;
    for (const Mission* line : card->Missions()) {
        if (!line || line->HasCompleted())
            continue;
        const auto way = line->Get<MissionObjectMovement>();
        isToWave |= way && way->condition == MissionObjectMovement::ConditionType::DragEmptyHand;
        for (const auto& objective : line->Objectives())
            if (const GameEntity* named = objective->AchieverEntity();
                named && !Players::IsPlayerEntity(named) && named->IsPlaceable())
                return false;
    }
    return isToWave;
}

/// With two props, the first is to come to the second.
static const GameEntity* PlaceIn(const Mission& line)
{
    // Only a comparison by less or equal makes the second prop a place; with any other there is
    // none.
    const auto between = line.Get<MissionOffsetBetween>();
    return between && between->compareMethod == SimpleNumberCompareMethod::LessOrEqual
        ? line.Objectives()[1]->AchieverEntity()
        : nullptr;
}

bool CardWantsItAt(const GameEntity* thing, const GameEntity* place)
{
    const StoryMission* card = GameMissionController::MissionInScene();
    return card && thing && place && std::ranges::any_of(card->Missions(), [=](const Mission* line) {
        // The order matters: the first prop is the thing and the second its place, so the same two
        // asked the other way round give no.
        return line && !line->HasCompleted() && PlaceIn(*line) == place &&
            line->Objectives()[0]->AchieverEntity() == thing;
    });
}

// Visits what is where a line wants it and has to remain there, as that line is completed but not
// settled. The place is among the line's objectives and is visited too, and a thing in two such
// lines is visited twice.
void EachInItsPlace(const std::function<void(GameEntity&)>& visit)
{
    const StoryMission* card = GameMissionController::MissionInScene();
    if (!card)
        return;
    for (const Mission* line : card->Missions()) {
        if (!line || !line->HasCompleted() || IsSettled(*line) || !(line->Destination() || PlaceIn(*line)))
            continue;
        const GameEntityObjectives& things = line->Objectives();
        // A line that names a player is passed over with all its things.
        if (std::ranges::none_of(
                things, [](const auto& thing) { return Players::IsPlayerEntity(thing->AchieverEntity()); }))
            for (const auto& thing : things)
                if (GameEntity* named = thing->AchieverEntity())
                    visit(*named);
    }
}

GameEntity* ToBeBumpedBy(const GameEntity* thing)
{
    GameEntity* target = nullptr;
    HasLineAbout(thing, [&](const Mission& line) {
        const auto* bumps = line.As<MissionCollision>();
        // His own hand waits for the player to begin.
        const bool isBegun = line.Progress() > 0 || !Players::IsPlayerEntity(thing);
        // The thing must be the one that bumps, not the one that is bumped. Progress at 1 ends it;
        // for a player it must also be above 0, while another thing may start from 0.
        if (bumps && isBegun && line.Progress() < 1 && bumps->colliderObjective->AchieverEntity() == thing)
            target = bumps->collisionObjective->AchieverEntity();
        return target != nullptr;
    });
    return target;
}

GameEntity* VictimOf(const GameEntity* thing)
{
    GameEntity* living = nullptr;
    HasLineAbout(thing, [&](const Mission& line) {
        const auto fight = line.Get<MissionKillLifes>();
        // Only for the one that strikes. A victim counts while it is active and has life left; if
        // several do, the last in the list is returned, so of two living ones it is the second.
        if (fight && fight->killerObjective && fight->killerObjective->AchieverEntity() == thing)
            for (GameEntity* victim : fight->LifeEntities())
                if (victim && victim->object->ActiveInHierarchy() &&
                    victim->HashtagStates().LifeProgress() > 0)
                    living = victim;
        return living != nullptr;
    });
    return living;
}

std::optional<Vec3> RingFor(const GameEntity* thing)
{
    std::optional<Vec3> ring;
    HasLineAbout(thing, [&ring](const Mission& line) {
        // A completed line still shows its ring as long as it isn't settled. Inactive destinations
        // are passed over and the search goes on.
        const MissionPlaceObjectDestination* wanted = IsSettled(line) ? nullptr : line.Destination();
        if (wanted && wanted->object->ActiveInHierarchy())
            ring = wanted->transform->Position();
        return ring.has_value();
    });
    return ring;
}

/// Something else is to be put on it, and no line asks for more.
static bool IsToBearAnother(const StoryMission& card, const GameEntity* thing)
{
    using Location = MissionOffsetBetweenRelativeLocation::LocationType;
    // Lines that don't name the thing pass, so a thing in no line at all would pass too; callers
    // make sure first that the card names it. Completed lines are looked at as well.
    return std::ranges::all_of(card.Missions(), [thing](const Mission* line) {
        if (!line || !Names(*line, thing))
            return true;
        const auto between = line->Get<MissionOffsetBetween>();
        return between && between->relativeLocation.locationType == Location::Above &&
            PlaceIn(*line) == thing && !Players::IsPlayerEntity(line->Objectives()[0]->AchieverEntity());
    });
}

/// In what twinkles, while a line that isn't done yet asks him to nap on that.
static const TreasureHashtagFunc* TreasureToSleepOn(const StoryMission& card, const GameEntity* thing)
{
    const HouseTreasureSpawner* treasures = HouseTreasureSpawner::Instance();
    // Any open treasure line will do, for it need not name the thing: what counts is whether the
    // treasure is in it.
    const bool isWanted = std::ranges::any_of(card.Missions(),
        [](const Mission* line) { return line && !line->HasCompleted() && line->Get<MissionTreasure>(); });
    return isWanted && treasures ? treasures->TreasureIn(thing) : nullptr;
}

bool CardSendsHimTo(const GameEntity* thing)
{
    const StoryMission* card = GameMissionController::MissionInScene();
    if (!card || !thing)
        return false;
    // Comes before the lines, since the card need not name what the treasure is in. Once that is
    // touched, the answer is no, whatever the lines say.
    if (const TreasureHashtagFunc* treasure = TreasureToSleepOn(*card, thing))
        return !treasure->IsTouched();
    return std::ranges::any_of(card->Missions(), [thing](const Mission* line) {
        if (!line || line->HasCompleted() || !Names(*line, thing))
            return false;
        // Whoever is to hit the slug with his broom goes for it himself.
        const bool asksForBlows = line->Get<MissionKillLifes>();
        // What a line asks of one thing alone is for his hands and feet, but for pressing its button.
        if (line->Objectives().size() == 1 && !asksForBlows)
            return bool(line->Get<MissionButtonState>());
        // Everything else in the line must be a player or, for blows, already in someone's hand. A
        // line with him and a bed sends him to the bed; one with a cup and a table doesn't send
        // him to the table, as the cup has to be brought there.
        return std::ranges::all_of(line->Objectives(), [=](const auto& objective) {
            GameEntity* named = objective->AchieverEntity();
            return named == thing || Players::IsPlayerEntity(named) ||
                (asksForBlows && named && named->PlayerInteractions().HasPicked());
        });
    });
}

bool CardWantsItLeft(const GameEntity* thing)
{
    const StoryMission* card = GameMissionController::MissionInScene();
    if (!card || !thing)
        return false;
    // A thing that no objective of the card names is left only for the treasure in it.
    if (!Names(*card, thing))
        return TreasureToSleepOn(*card, thing);
    const auto asksToTake = [](const Mission& line) {
        return !line.HasCompleted() && (line.Get<MissionPickObject>() || line.Destination());
    };
    // One open line that asks to pick it up or to bring it to a destination outranks every reason
    // below to leave it.
    if (HasLineAbout(thing, asksToTake))
        return false;
    return IsToBearAnother(*card, thing) ||
        std::ranges::any_of(card->Missions(), [thing](const Mission* line) {
            if (!line || line->HasCompleted() || !Names(*line, thing))
                return false;
            // In a fight the victims are left where they are, but what strikes them is not. The
            // answer for this line ends here, even if a player is named in it.
            if (const auto blows = line->Get<MissionKillLifes>())
                return std::ranges::count(blows->LifeEntities(), thing, &Ref<GameEntity>::Get) > 0;
            const auto way = line->Get<MissionObjectMovement>();
            // What is to be kicked stays on the ground, and what shares an open line with a player
            // stays where it is.
            return (way && way->condition == MissionObjectMovement::ConditionType::KickByFoot) ||
                std::ranges::any_of(line->Objectives(),
                    [](const auto& other) { return Players::IsPlayerEntity(other->AchieverEntity()); });
        });
}

// A daydream is recognized by its boss: without one, nothing is dreamt of.
bool IsDreamtOf(const GameEntity* thing) { return thing && thing->IsPlaceable() && Boss::Instance(); }

bool IsToBePiled(GameEntity* thing)
{
    return IsDreamtOf(thing) && thing->TryGetHashtagFunction<FixedHashtagFunc>();
}

static bool IsToBeFetchedInDream(const GameEntity& thing)
{
    // Only a target that is finished by picking it up, and only until that has happened.
    const Ref<TargetUnit> target = thing.GetBelow<TargetUnit>();
    return target && target->CurrentFinishMethod() == TargetUnit::FinishMethods::ByPick &&
        !target->IsFinished();
}

bool DreamOffers(GameEntity& thing)
{
    // The lower edge decides: a thing whose bounds begin at 0.2 is offered, one that begins at 1
    // only if it is a target still to be fetched.
    constexpr float onFloor = 0.35f;
    return IsDreamtOf(&thing) &&
        (IsToBeFetchedInDream(thing) || thing.GetCachedBoundsSafely().Min().y < onFloor);
}

bool IsToStayFixed(const SenseGameEntity::DistanceInfo& thing)
{
    // In a daydream even a fixed thing may be taken if it is offered there.
    return thing.IsFixed() && !(thing.gameEntity && DreamOffers(*thing.gameEntity));
}

bool IsNeededForCard(const SenseGameEntity::DistanceInfo& thing)
{
    // What lies loose in a daydream is what he needs there.
    if (thing.gameEntity &&
        (IsToBeFetchedInDream(*thing.gameEntity) || (IsDreamtOf(thing.gameEntity) && !thing.IsFixed())))
        return true;
    // The daydream is asked first because it needs no card; from here on there must be one.
    const StoryMission* card = GameMissionController::MissionInScene();
    if (!card || !thing.gameEntity)
        return false;
    // Furniture is mostly named as a place to take something to, unless it plays a part itself.
    if (Names(*card, thing.gameEntity))
        return thing.IsFixed() ? thing.gameEntity->HasStory() : !IsToBearAnother(*card, thing.gameEntity);
    // A key that the card doesn't name is still needed if an open line asks for something in the
    // room behind its lock. An empty room name would tell nothing and is left out.
    const PuzzleLockKey* key = thing.gameEntity->GetBelow<PuzzleLockKey>();
    return key && !key->roomBehind.empty() && AsksForThingIn(*card, key->roomBehind);
}

}
