/*
 * Compares the house and the player's points with what they were a frame ago, and turns a
 * difference without a known reason into a line of text. Look drives it: the first frame in a
 * ready house takes a baseline, and from then on things are compared frame by frame, their footing
 * at intervals, and the purse when the phase changes. CheckThings has to run first, as it
 * refreshes the shown room and the count of deliveries that the later checks read. What was
 * written at a save is kept by scene, and the next visit there is held against it.
 */
#include "tests/pilots/Housekeeper.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/entities/GameEntity.h"
#include "game/entities/PropMount.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/TempGameData.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/life/LifeHashtagFunc.h"
#include "game/hashtags/walk/WalkHashtagFunc.h"
#include "game/house/layout/HouseSaver.h"
#include "game/house/layout/HouseSaverDataProp.h"
#include "game/house/layout/HouseSnapshotTaker.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/shop/MerchandiseShopAsset.h"
#include "game/shop/merchandise/AllMerchandiseStorage.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"
#include "game/stories/actings/StoryMissionActing.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignPlayHistory.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

namespace {

constexpr int coinsForAPoint = 3;
constexpr float slack = 0.3f;   ///< What falls gets so far between two looks.
constexpr float still = 0.02f;  ///< What lies in a room that isn't shown.
constexpr float rocking = 0.6f; ///< And what lies askew, without going anywhere.
constexpr float rolling = 8;    ///< The seconds that a kicked ball may need to come to rest.

Story& Tale() { return *TempGameData::CurrentStory(); }

/// All that has a price in this story.
std::set<Merchandise*> Goods()
{
    // A set, so that something listed by two of the sources is not counted twice in the sums.
    std::set<Merchandise*> goods;
    for (Merchandise* thing : Tale().IdMerchRsc().Objects())
        goods.insert(thing);
    for (Merchandise* sticker : Tale().DecoShopMerchStorage()->Merchandises())
        goods.insert(sticker);
    for (Merchandise* hat : Resources::LoadAll<Merchandise>("Global Merchandises"))
        goods.insert(hat);
    return goods;
}

/// Of hats, by their names: the story that each was paid in.
std::map<std::string, std::string> payers;

/// A hat comes along to every story, but only one has paid for it.
bool IsPaidHere(const Merchandise& thing)
{
    // An unbought hat loses its payer, so a later purchase is booked anew. For a bought one
    // try_emplace keeps an entry that is already there: the first story to ask becomes the payer,
    // and another story gets false.
    if (thing.PurchaseTimes() == 0)
        payers.erase(thing.Name());
    else if (thing.IsEquipment())
        return payers.try_emplace(thing.Name(), Tale().Name()).first->second == Tale().Name();
    return true;
}

int Spent(PlayerScore::ScoreType kind)
{
    int spent = 0;
    for (const Merchandise* each : Goods())
        spent +=
            each->PriceScoreType() == kind && IsPaidHere(*each) ? each->PurchaseTimes() * each->Price() : 0;
    return spent;
}

/// He may buy one just before he leaves.
void WatchHats()
{
    // Called for what it leaves in payers, not for its answer: the payer has to be noted while
    // this story is still the current one.
    for (const Merchandise* hat : Resources::LoadAll<Merchandise>("Global Merchandises"))
        IsPaidHere(*hat);
}

// Counts pieces, not prices, since CheckPurse sets the number against the things that have come.
int PropsBought()
{
    int bought = 0;
    for (const Merchandise* each : Goods())
        bought += each->PriceScoreType() == PlayerScore::ScoreType::Prop ? each->PurchaseTimes() : 0;
    return bought;
}

std::string RoomNow()
{
    const Room* room = RoomStorage::CurrentRoomInScene();
    return room ? room->Name() : "";
}

/// What the end of the card does away with, and what a given-up card brings anew.
std::vector<GameEntity*> Doomed()
{
    // The same prop may get in more than once; Find merely asks whether it is there at all.
    std::vector<GameEntity*> doomed;
    StoryMission* card = GameMissionController::MissionInScene();
    for (const auto& acting : card ? card->endActings : StoryMission::Actings())
        for (const auto& action : acting->keyObjectiveActions)
            if (action->ActionDesignType() == GameEntityActionDesign::ActionType::Destroy)
                for (GameEntity* target : action->GetTargetGameEntitiesFromMission(card))
                    doomed.push_back(target);
    for (const StoryMissionDesign* design :
        StoryMissionDesignStorage::OfCurrentStory()->AllStoryMissionDesigns())
        for (GameEntity* prop : GameEntityStorage::All())
            if (prop && GameMissionController::IsLeftBehind(*prop, *design))
                doomed.push_back(prop);
    return doomed;
}

bool IsInTheFloor(GameEntity& thing)
{
    constexpr float depth = 0.1f;
    // The floor is taken to lie at height 0, so a lowest point of -0.05 still passes and one of
    // -0.15 doesn't.
    return thing.GetBoundsSafely().Min().y < -depth;
}

/// What is loose falls by itself.
bool HangsInMidAir(GameEntity& thing)
{
    const Rigidbody* body = thing.PhysicsInfo().GetRigidbodyWithMaxMass();
    const Hashtag* fixed = Assets::Find("hashtags/fixed", TypeOf<Hashtag>())->As<Hashtag>();
    const HashtagContainer& hashtags = *thing.HashtagContainer();
    // With one such tag among its defaults and two on it now, a thing has been fixed where it is
    // and may hang.
    if (!body || !body->Kinematic() ||
        hashtags.GetTagAmount(fixed) > std::ranges::count(hashtags.defaultHashtags, fixed))
        return false;
    // A mount must touch its wall or ceiling, anything else what it stands on.
    constexpr float reach = 0.1f;
    const PropMount* mount = thing.Get<PropMount>();
    Bounds around = thing.GetBoundsSafely();
    if (mount)
        around.Grow(Vec3::One * reach);
    else
        around = Bounds::FromSize(
            BoundsUtility::GetBottomCenter(around), {around.Size().x, reach, around.Size().z});
    // Its own colliders can lie in that space too, so a hit counts as support just when it belongs
    // to something else.
    return std::ranges::none_of(Physics::OverlapBox(around.center, around.Size()),
        [&](const Collider* other) { return GameEntity::GetFrom(other) != &thing; });
}

}

Housekeeper::Purse Housekeeper::Purse::Now()
{
    const StoryPoints& points = Tale().Points();
    // Two prop points, one more spent and two coins make (2 + 1) * 3 + 2 = 11. Spending another
    // point moves it from one summand to the other, and the sum stays 11.
    return {points.Time(), points.Goal(), points.Energy(),
        points.Creativity() + Spent(PlayerScore::ScoreType::Creativity),
        (points.Prop() + Spent(PlayerScore::ScoreType::Prop)) * coinsForAPoint + points.DreamCoin()};
}

Housekeeper::Purse Housekeeper::Purse::OfNewGame()
{
    const StorySettings& settings = Tale().Settings();
    return {0, 0, settings.startEnergyPoints, settings.startCreativity,
        settings.startPropsAmount * coinsForAPoint};
}

Housekeeper::Purse Housekeeper::Purse::After(const StoryMissionDesign& card) const
{
    const StoryPoints& points = Tale().Points();
    // A copy, so that the lines below read the values from before the card, whatever has already
    // been changed in it.
    Purse after = *this;
    if (!Tale().IsCompleted()) {
        after.time = std::min(time + card.difficulty, Tale().Settings().MaxTimePoints());
        // The energy he had before the card counts towards the goal: goal 10, base 5 and energy -2
        // give 13. A card without base points leaves the goal alone, even when he has energy to
        // spare.
        if (card.baseGoalPoints > 0)
            after.goal = Clamp(goal + card.baseGoalPoints + energy, 0, Tale().Settings().maxGoalPoints);
    }
    after.energy = Clamp(energy + card.energyPoints, points.MinEnergy(), points.MaxEnergy());
    after.creativity += 1;
    // A card that costs energy pays in props: difficulty 2 brings 6 coins. One that gives energy,
    // or leaves it as it is, pays none.
    after.props += card.energyPoints < 0 ? card.difficulty * coinsForAPoint : 0;
    return after;
}

std::string Housekeeper::Purse::ToString() const
{
    return Strings::Format("time {0}, goal {1}, energy {2}, creativity {3}, props {4} / 3", time, goal,
        energy, creativity, props);
}

// The phase named here is the one being left while CheckPurse runs, because that sets the new one
// last.
void Housekeeper::Complain(const std::string& what)
{
    complaints += Strings::Format("{0} [{1} in {2}, {3}]\n", what, phase, Scenes::Active().Name(), shownRoom);
}

Housekeeper::Things Housekeeper::Find()
{
    Things found;
    const std::vector<GameEntity*> doomed = Doomed();
    for (const Room* room : RoomStorage::Instance()->StaticRooms())
        for (SceneObject* child : room->ContentRoot()->object->Children()) {
            const Ref<GameEntity> prop = child->Get<GameEntity>();
            // What isn't saved or is just being destroyed is left out, so to CheckThings a dying
            // prop is already gone.
            if (!prop || !prop->CanBeSaved() || child->IsDying())
                continue;
            // Its root may stay behind when its body moves.
            const Ref<Rigidbody> body = prop->GetBelow<Rigidbody>(true);
            const Ref<LifeHashtagFunc> life = prop->GetBelow<LifeHashtagFunc>(true);
            const Vec3 place = (body ? body->transform : prop->transform)->Position();
            found[prop] = {.name = prop->Merchandise()->Name(),
                .room = room->Name(),
                .place = place,
                .scale = prop->transform->LocalScale().x,
                .isRestless = prop->GetBelow<WalkHashtagFunc>(true) != nullptr,
                .mayGo =
                    (life && life->CurrentHitPoints() == 0) || std::ranges::count(doomed, prop.Get()) > 0,
                .rest = place};
        }
    return found;
}

void Housekeeper::Look()
{
    const HouseSaver* house = HouseSaver::Instance();
    // Nothing can be compared while the house is loading. Clearing isVisiting makes the next ready
    // frame take a new baseline, while saves, payers and complaints outlast the change of scene.
    if (!house || !house->HasInitialized() || house->IsLoading() || !GameDirector::Instance()) {
        isVisiting = false;
        savings.reset(), placings.reset();
        return;
    }
    if (!isVisiting)
        Enter();
    CheckThings();
    if (Time::Scale() == 0)
        WatchHats();
    if (Time::Now() > nextLook || lookedRoom != shownRoom)
        CheckThatAllStand();
    // Comes last, so that the checks above still judge by the old phase and this frame's
    // deliveries are in the count.
    if (const Phase next = GameDirector::InstanceCurrentStateType(); next != phase)
        CheckPurse(next);
}

void Housekeeper::Enter()
{
    isVisiting = true;
    // Otherwise hats bought in the earlier run would count as spent in the new one, as both bear
    // the same name. The text put in stands for a payer that the current story doesn't match.
    if (Tale().IsNewGame())
        for (auto& [hat, payer] : payers)
            payer = payer == Tale().Name() ? "the same story, before it began anew" : payer;
    phase = GameDirector::InstanceCurrentStateType();
    shownRoom = RoomNow();
    things = Find();
    pickedFrom.clear();
    hung.clear();
    lookedRoom.clear();
    nextLook = 0;
    isPutDown = isBinning = false;
    calmAt = Time::Now() + rolling;
    savings = HouseSaver::Instance()->onHouseSaved.Add([this] { Save(); });
    placings = PropPlacer::Instance()->Placed.Add([this](auto...) { isPutDown = true; });
    // Needs the things found above. A new game has no claim to what was saved under the same
    // scene.
    const auto saved = saves.find(Scenes::Active().Name());
    if (saved != saves.end() && !Tale().IsNewGame())
        CompareWithSave(saved->second);
}

void Housekeeper::Save()
{
    if (Tale().IsNewGame())
        return void(saves.erase(Scenes::Active().Name()));
    std::set<int> written;
    for (const auto& record : HouseSaver::Instance()->Data()->propDatas)
        written.insert(record->id.pid);
    Standing& saved = saves[Scenes::Active().Name()];
    saved = {Purse::Now(), {}};
    // Whoever leaves a card that he has won is paid at once.
    if (const Purse due = Due(saved.purse); IsPlaying() && saved.purse != due)
        Complain("On leaving he should have " + due.ToString() + ", but has " + saved.purse.ToString());
    // Looks anew instead of taking the things of the last frame, as a save can come between two
    // looks.
    for (const auto& [prop, thing] : Find()) {
        saved.things[prop->PropId()] = thing;
        if (!written.contains(prop->PropId()))
            Complain(thing.name + " is left out of the save");
    }
}

void Housekeeper::CompareWithSave(const Standing& saved)
{
    if (const Purse now = Purse::Now(); now != saved.purse)
        Complain("Saved were " + saved.purse.ToString() + ", loaded " + now.ToString());
    // A copy from which each match is taken out; what remains at the end was saved and hasn't come
    // back.
    auto missing = saved.things;
    for (const auto& [prop, thing] : things) {
        const auto before = missing.extract(prop->PropId());
        if (!before) {
            Complain(thing.name + " was not there when the house was saved");
            continue;
        }
        // What has just been given a tag grows only now, and out of its corner.
        const bool hasGrown = thing.scale > before.mapped().scale;
        // In the shown room things may already have dropped a little, elsewhere they should lie as
        // they were. One that has grown to scale 1.5 may be 0.75 away instead.
        const float usual = thing.room == shownRoom ? slack : still;
        if (!IsAt(thing, before.mapped(), hasGrown ? thing.scale / 2 : usual))
            Complain(Strings::Format("{0} was saved in {1} at {2:f2}, and comes back in {3} at {4:f2}",
                thing.name, before.mapped().room, before.mapped().place, thing.room, thing.place));
    }
    for (const auto& [id, thing] : missing)
        Complain(thing.name + " is missing from the save");
}

void Housekeeper::CheckThings()
{
    const PropPlacer& placer = *PropPlacer::Instance();
    const Ref<GameEntity> held = placer.Target().GameEntity();
    const bool isBusy = held || placer.HouseSnapshotTaker()->IsReverting();
    // True for the one frame after a prop was let go without a Placed event: he gave up, and the
    // house should be as it was when he took it.
    const bool isPutBack = !pickedFrom.empty() && !isBusy && !isPutDown;
    const std::string roomBefore = std::exchange(shownRoom, RoomNow());
    Things now = Find();
    const bool isRestless = std::ranges::any_of(
        now, [this](const auto& each) { return each.second.isRestless && each.second.room == shownRoom; });
    // Each such cause moves the end of the unrest on: after one at second 20, things may shift
    // until 28.
    if (IsPlaying() || roomBefore != shownRoom || isPutDown || isPutBack || placer.IsConfirming() ||
        isRestless)
        calmAt = Time::Now() + rolling;

    for (const auto& [prop, last] : things) {
        const auto found = now.find(prop);
        if (found == now.end()) {
            // Keeps the old entry for a prop that lives but is no longer under a room's content.
            if (prop && !prop->object->IsDying()) // It stands on what is held.
                (now[prop] = last).isHeld = true;
            else if (!MayVanish(last))
                Complain(last.name + " has gone from " + last.room);
            continue;
        }
        Thing& thing = found->second;
        // What is held follows the pointer, so it keeps its last entry for as long as the placer
        // is busy.
        if (isBusy && (last.isHeld || (held && Same(prop, held)))) {
            thing = last;
            thing.isHeld = true;
            continue;
        }
        const auto picked = pickedFrom.find(prop);
        const Thing& before = isPutBack && picked != pickedFrom.end() ? picked->second : last;
        // An ending brings those whom it is about.
        const bool mayBeElsewhere = ((IsPlaying() || phase == Phase::Ending) && thing.room == shownRoom) ||
            (isPutDown && last.isHeld);
        // What grew meanwhile is put where there is room for it.
        const bool mustLieStill = (isPutBack && thing.scale == before.scale) ||
            (thing.room != roomBefore && thing.room != shownRoom);
        // In another room the place doesn't matter, just whether it may be there; in the same room
        // it's the distance that counts, and then just for what must lie still.
        if (thing.room != before.room ? !mayBeElsewhere : mustLieStill && !IsAt(thing, before, slack))
            Complain(Strings::Format("{0} was in {1} at {2:f2}, and is in {3} at {4:f2}{5}", thing.name,
                before.room, before.place, thing.room, thing.place, isPutBack ? " once it is put back" : ""));

        // Find makes fresh entries, so the verdict of the last look has to be carried over.
        thing.isAstray = last.isAstray;
        const bool isHidden =
            thing.room == before.room && thing.room != roomBefore && thing.room != shownRoom;
        // Whoever puts a thing back has the house as it was when he took it.
        const bool mayMove = isHidden ? isBusy || isPutBack : Time::Now() < calmAt;
        // Once calm, the resting place stays fixed, so that slow creeping adds up: steps of 0.01 a
        // frame pass singly, but are noticed when the thing is more than 0.6 from there.
        thing.rest = mayMove ? thing.place : last.rest;
        if (Distance(thing.place, thing.rest) > (isHidden && thing.scale == last.scale ? still : rocking)) {
            Complain(Strings::Format("Nobody touched {0} in {1}, and it went from {2:f2} to {3:f2}",
                thing.name, thing.room, thing.rest, thing.place));
            // From here on the new place counts, or the same move would be told again in the next
            // frame.
            thing.rest = thing.place;
        }
    }
    for (const auto& [prop, thing] : now)
        if (!things.contains(prop)) {
            ++delivered;
            if (!IsPlaying() && phase != Phase::Deco && phase != Phase::GameStart)
                Complain(thing.name + " comes from nowhere to " + thing.room);
        }

    // Has to come before things is replaced: on the first busy frame it still holds the house from
    // before the prop was taken.
    if (!isBusy)
        pickedFrom.clear();
    else if (pickedFrom.empty())
        pickedFrom = things;
    things = std::move(now);
    const Merchandise* tool = placer.Target().Merchandise();
    // Read by MayVanish in the next frame, so what counts is the tool he had a frame before the
    // thing was missed.
    isBinning = tool && tool->Name() == "tool_bin";
    isPutDown = false;
}

void Housekeeper::CheckThatAllStand()
{
    nextLook = Time::Now() + 2;
    if (phase == Phase::Ending) // Its last picture has a ghost in it.
        return;
    // In GameStart the exchange isn't reached, so a room not yet looked at still counts as new at
    // the first look afterwards.
    const bool hasJustCome = phase == Phase::GameStart || std::exchange(lookedRoom, shownRoom) != shownRoom;
    for (auto& [prop, thing] : things) {
        if (!prop || !prop->object->ActiveInHierarchy() || thing.isHeld)
            continue;
        const bool hangs = HangsInMidAir(*prop);
        // What hung when he came is excused for the rest of the visit; being in the floor is not.
        if (hasJustCome && hangs)
            hung.insert(prop);
        const bool isInTheFloor = IsInTheFloor(*prop);
        const bool isAstray = isInTheFloor || (hangs && !hung.contains(prop));
        // Takes two looks in a row, so that a thing caught once on its way is no complaint.
        if (isAstray && thing.isAstray)
            Complain(Strings::Format("{0} {1} at {2:f2}", thing.name,
                isInTheFloor ? "is in the floor" : "hangs in mid-air", thing.place));
        thing.isAstray = isAstray;
    }
}

bool Housekeeper::IsAt(const Thing& thing, const Thing& before, float within)
{
    return thing.room == before.room && Distance(thing.place, before.place) < within;
}

bool Housekeeper::IsPlaying() const
{
    return phase == Phase::PrepareMission || phase == Phase::DoMission || phase == Phase::MissionComplete;
}

bool Housekeeper::MayVanish(const Thing& thing) const
{
    return thing.mayGo || phase == Phase::GameStart || (phase == Phase::Deco && isBinning);
}

/// What he should have by now.
Housekeeper::Purse Housekeeper::Due(const Purse& now) const
{
    const GameMissionController& cards = *GameMissionController::Instance();
    // Outside these two phases a card has nothing to pay, and the purse should be what it was at
    // the last change.
    if (phase != Phase::DoMission && phase != Phase::MissionComplete)
        return purse;
    Purse due = cards.Win() ? purse.After(*cards.CurrentStoryMissionDesign()) : purse;
    // With 6 coins due, 8 are accepted as they are; 10 are cut to 9 and 5 raised to 6, so that
    // both differ from what he has and are told.
    due.props = Clamp(now.props, due.props, due.props + 3); // With the coins that he has dreamt up.
    return due;
}

void Housekeeper::CheckPurse(Phase next)
{
    const Purse now = Purse::Now(), due = Due(now);
    const int boughtNow = PropsBought();
    // With 4 bought before and 6 now, two things should have come since the last change of phase.
    if (phase == Phase::Deco && boughtNow - bought != delivered)
        Complain(
            Strings::Format("He has bought {0} things, and {1} have come", boughtNow - bought, delivered));
    // On the way into MissionComplete the old purse is kept, and the pay is judged when that phase
    // ends. What he has on leaving GameStart is taken as it is.
    if (next != Phase::MissionComplete) {
        if (phase != Phase::GameStart && now != due)
            Complain(Strings::Format(
                "Before {0} he should have {1}, but has {2}", next, due.ToString(), now.ToString()));
        // A new game is measured by its settings, so a wrong start shows at the next change.
        purse = next == Phase::Deco && Tale().IsNewGame() ? Purse::OfNewGame() : now;
    }
    bought = boughtNow;
    delivered = 0;
    // Last, since Due and Complain above still need the phase that ends.
    phase = next;
}

}
