// What a person does for each kind of line on a card.
#include "engine/physics/Collider.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/hashtags/gifts/TreasureHashtagFunc.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/missions/kinds/MissionPlaceObject.h"
#include "game/props/ChangeRoomTrigger.h"
#include "game/props/puzzles/PuzzleLock.h"
#include "game/props/sensing/SenseGameEntity.h"
#include "game/shop/merchandise/Merchandise.h"
#include "tests/pilots/CardPilot.h"
#include "tests/pilots/Route.h"

namespace game {

namespace {

/// The name of its design in missions/children, such as "near".
std::string KindOfLine(const Mission& line)
{
    // Cuts the name at its first space and then at the last "_o", so "near_o2 (copy)" would become
    // "near". Without these marks the name stays whole, as in "room_0".
    const std::string name = line.Name().substr(0, line.Name().find(' '));
    return name.substr(0, name.rfind("_o"));
}

Room& RoomAroundHim() { return *RoomStorage::CurrentRoomInScene(); }
float CeilingHeight() { return RoomAroundHim().Name() == "Attic" ? 3 : 4; }

}

// Turns one line of a card into one deed, found by the kind of line. The deed gets an Errand with
// the line, its first two things and two conditions: isMet says that the line is fulfilled now,
// isKept that he may also turn to something else. A deed may come back without success, since
// Solve calls again for lines that are still open.
void CardPilot::Do(Mission& child)
{
    using Deed = void (CardPilot::*)(const Errand&);
    static const std::map<std::string, Deed> deeds{{"hold", &CardPilot::Pick}, {"pat", &CardPilot::Pat},
        {"put", &CardPilot::Put}, {"heap", &CardPilot::Put}, {"add", &CardPilot::Put},
        {"near", &CardPilot::Join}, {"touch", &CardPilot::Join}, {"far", &CardPilot::Part},
        {"flee", &CardPilot::Part}, {"on", &CardPilot::Stack}, {"over", &CardPilot::Stack},
        {"high", &CardPilot::Climb}, {"hang", &CardPilot::Climb}, {"off", &CardPilot::Press},
        {"start", &CardPilot::Press}, {"flick", &CardPilot::Press}, {"room_0", &CardPilot::Remove},
        {"room_1", &CardPilot::Remove}, {"room_2", &CardPilot::Remove}, {"room_3", &CardPilot::Remove},
        {"look", &CardPilot::Look}, {"bonk", &CardPilot::Bump}, {"swat", &CardPilot::Bump},
        {"lit", &CardPilot::Stay}, {"dark", &CardPilot::Darken}, {"hide", &CardPilot::Put},
        {"show", &CardPilot::Show}, {"carry", &CardPilot::Carry}, {"drag", &CardPilot::Brandish},
        {"kick", &CardPilot::Kick}, {"drop", &CardPilot::Fall}, {"wave", &CardPilot::Wave},
        {"roam", &CardPilot::Carry}, {"flip", &CardPilot::Upend}, {"still", &CardPilot::Stay},
        {"thrash", &CardPilot::Thrash}, {"swing", &CardPilot::Brandish}, {"dream", &CardPilot::Dream},
        {"say", &CardPilot::Stay}};

    const auto thing = [&child](size_t index) {
        const GameEntityObjectives& all = child.Objectives();
        return Thing(index < all.size() && all[index] ? all[index]->AchieverEntity() : nullptr);
    };
    const Ref<Mission> line = &child;
    const Condition isMet = [line] { return IsOver() || !line || line->HasCompleted(); };
    const Condition isKept = [line, isMet] {
        if (IsOver() || !line)
            return true;
        // A line must last in two cases: when all lines are complete, as letting go could break
        // them apart before the card ends, or when its own countdown still runs. With two of three
        // lines met he may leave a met one; once the third is met too, isKept is false and he
        // holds on until IsOver.
        const bool mustLast =
            std::ranges::all_of(Card().Missions(), [](const Mission* any) { return any->HasCompleted(); }) ||
            (line->overrideCompleteCountDown.enabled && !line->IsAccumulativeProgress() &&
                line->OverrideProgress() < 1);
        return isMet() && !mustLast;
    };
    // A line that is met already gets no new deed, which might undo it. He waits until it is kept
    // or lost, for 3 seconds at most.
    if (isMet()) {
        Until([&] { return isKept() || !isMet(); }, 3);
        return;
    }
    if (std::getenv("PILOT_TELLS"))
        Say("tries " + KindOfLine(child) + " with\n" + Lines());
    const Errand errand{line, thing(0), thing(1), isMet, isKept};
    const auto found = deeds.find(KindOfLine(child));
    if (found == deeds.end())
        throw std::runtime_error("CardPilot::Do needs a deed for the child " + KindOfLine(child));
    const Deed deed = found->second;
    // Stay and Thrash use no things, so a missing one doesn't stop them.
    const size_t named =
        deed == &CardPilot::Stay || deed == &CardPilot::Thrash ? 0 : child.Objectives().size();
    if ((named > 0 && !errand.first) || (named > 1 && !errand.second))
        return; // He has eaten it.
    (this->*deed)(errand);
    Until([&] { return isKept() || !isMet(); }, 3);
}

// Getting about.

int CardPilot::RoomNow() { return RoomStorage::Instance()->CurrentRoomIndex(); }

int CardPilot::RoomOf(GameEntity* thing) { return RoomStorage::Instance()->GetRoomIndex(thing->OwnerRoom()); }

// Measured to the thing's box, not to its middle. A missing thing is at distance 0, so tests for
// nearness come true for it, and callers must check the thing itself where that matters.
float CardPilot::Gap(Vec3 point, GameEntity* thing)
{
    return thing ? std::sqrt(thing->GetBoundsSafely().DistanceSquared(point)) : 0;
}

Pilot::Place CardPilot::Top(Thing thing, float above)
{
    return [thing, above] {
        if (!thing)
            return Head();
        const Bounds box = thing->GetBoundsSafely();
        const Vec3 lid = box.center + Vec3::Up * (box.extents.y + 0.1f);
        for (const Hit& hit : Physics::RaycastAll(lid, Vec3::Down, box.Size().y))
            if (GameEntity::GetFrom(hit.collider) == thing)
                return hit.point + Vec3::Up * above;
        return box.center;
    };
}

// Walks along a route inside one room. It ends when isThere holds, the time is up, the card is
// over or the room changes; the result is isThere, asked once more after a room change has had
// time to settle.
bool CardPilot::Travel(const Place& place, const Condition& isThere, float seconds)
{

    const int room = RoomNow();
    std::optional<Route> route;
    float plannedAt = 0;
    const auto stick = [&] {
        // A new route is planned only when the goal has moved more than 0.5 from the planned one
        // and the last plan is over 1.5 seconds old. A goal that drifts by 0.3 keeps its route, as
        // the last stretch aims at the live place anyway.
        if (!route) {
            route.emplace(place());
        } else if (Distance(route->Place(), place()) > 0.5f && Now() > plannedAt + 1.5f) {
            route->Follow(place());
            plannedAt = Now();
        }
        // Lifted along the ground's normal and not straight up, so that it also fits a wall or
        // ceiling he walks on.
        const Vec3 here = Ground().GroundPoint() + Ground().GroundNormal() * 0.25f;
        const Vec3 ahead = route->Ahead(here);
        return StickFor((ahead == route->Place() ? place() : ahead) - here);
    };
    Steer(
        stick,
        [&] {
            return isThere() || IsOver() || RoomNow() != room || RoomStorage::Instance()->IsChangingRoom();
        },
        seconds);
    Until([] { return !RoomStorage::Instance()->IsChangingRoom() || IsOver(); }, 5);
    return isThere();
}

bool CardPilot::ThroughDoorTo(int room)
{
    const std::string& name = RoomStorage::Instance()->Rooms()[room]->Name();
    for (const ChangeRoomTrigger* exit : RoomAroundHim().GetAllBelow<ChangeRoomTrigger>(true))
        if (exit->nextRoomBookmark.roomName == name) {
            Vec3 middle = exit->transform->PointToWorld(exit->Get<BoxCollider>()->Centre());
            // A door whose middle is below 2 is aimed at near the floor: 1.1 becomes 0.25. An exit
            // higher up, say at 3.5, keeps its height.
            middle.y = middle.y < 2 ? 0.25f : middle.y;
            return Travel(
                At(middle), [room] { return RoomNow() == room; }, 60);
        }
    return false;
}

// The rooms lie in a row by index, and the Attic is reached through the Bedroom. From room 0 to
// room 3 the next is 1; toward the Attic he heads for the Bedroom first and only there gets Attic
// itself.
int CardPilot::NextRoomToward(int room)
{
    const int here = RoomNow(), along = room == Attic ? Bedroom : room;
    return here == Attic ? Bedroom : here == along ? room : here + (along > here ? 1 : -1);
}

// What ThroughDoorTo returns is not needed: each round looks at the room he is really in and works
// out the next door from there. This also covers a key fetched from another room, after which the
// planned exit may not be around him. Six rounds are the limit.
bool CardPilot::GoTo(int room)
{
    for (int doors = 0; doors < 6 && RoomNow() != room && !IsOver(); ++doors) {
        const int next = NextRoomToward(room);
        if (const Thing key = Prop("fitting_key");
            next == Attic && key && !RoomAroundHim().GetBelow<PuzzleLock>()->IsUnlocked() && !Take(key))
            return false;
        ThroughDoorTo(next);
    }
    return RoomNow() == room && !IsOver();
}

// A thing that vanishes on the way ends the walk and counts as reached, so true doesn't prove that
// it still exists.
bool CardPilot::Visit(Thing thing, const Condition& isThere)
{
    const Place place = [thing] { return thing ? At(thing)() : Head(); };
    return thing && GoTo(RoomOf(thing)) && Travel(place, [&] { return !thing || isThere(); });
}

// Crosses the room up to four times, each time to the side where his head isn't: from x 0.5 he
// goes to -2, and from there to 2.
void CardPilot::Laps(const Condition& isDone)
{
    for (int lap = 0; lap < 4 && !isDone() && !IsOver(); ++lap) {
        const Vec3 end{Head().x < 0 ? 2.0f : -2.0f, 0.25f, -1};
        CardPilot::Travel(
            At(end), [&] { return isDone() || Distance(Head(), end) < 0.7f; }, 8);
    }
}

// His hands.

PadButton CardPilot::HandWith(GameEntity* prop)
{
    // Gives the right hand also for null and for things he doesn't hold.
    const PlayerObjectPicker& left = *Man().ObjectsPicker()->handLeftPicker;
    return prop && GameEntity::GetFrom(left.PickedRigidbody()) == prop ? PadButton::LeftShoulder
                                                                       : PadButton::RightShoulder;
}

void CardPilot::LetGo()
{
    // A copy, because the picker's own list may change with each thing he drops.
    for (const Thing& held : std::vector(Man().ObjectsPicker()->PickedGameEntities()))
        if (held && !IsOver())
            Tap(HandWith(held));
}

/// The card wants both together, and he has a hand for each.
bool CardPilot::HoldsPartnerOf(GameEntity* prop)
{
    const std::vector<Thing>& held = Man().ObjectsPicker()->PickedGameEntities();
    return held.size() == 1 && std::ranges::any_of(Card().Missions(), [&](const Mission* line) {
        const auto names = [line](const GameEntity* thing) {
            return std::ranges::any_of(line->Objectives(),
                [thing](const auto& objective) { return objective && objective->AchieverEntity() == thing; });
        };
        return KindOfLine(*line) == "touch" && names(prop) && names(held.front());
    });
}

/// One reach with the nearer hand that is free. The stick says which thing he means.
bool CardPilot::Snatch(Thing prop)
{
    const PlayerBody& body = *Man().Body();
    const PlayerObjectsPicker& hands = *Man().ObjectsPicker();
    // One time in three the comparison is turned round, so that repeated tries don't keep to a
    // hand that can't get there.
    const bool isLeftNearer = (Gap(body.handLeftRigidbody->Position(), prop) <
                                  Gap(body.handRightRigidbody->Position(), prop)) != (Roll(3) == 0);
    // A full right hand forces the left; otherwise the left is used if it was favoured and is
    // free. The result also serves as an index: 0 is right, 1 is left.
    const bool isLeft = hands.handRightPicker->PickedRigidbody() ||
        (isLeftNearer && !hands.handLeftPicker->PickedRigidbody());
    const PlayerObjectPicker& hand = *hands.ObjectPickers()[isLeft];
    const Ref<SenseGameEntity> senses = hand.GetBelow<SenseGameEntity>();
    const auto isFull = [&] { return !prop || hand.PickedRigidbody(); };
    const auto isMarked = [&] { return isFull() || senses->NearestEntity() == prop; };

    const PadButton button = isLeft ? PadButton::LeftShoulder : PadButton::RightShoulder;
    Hold(button);
    // If the hand doesn't mark the prop by itself within 0.2 seconds, the stick points from the
    // hand to the prop as the camera sees them.
    if (!Until(isMarked, 0.2f)) {
        const Camera& eye = *Camera::Main();
        const Vec3 way = eye.WorldToScreen(At(prop)()) - eye.WorldToScreen(senses->transform->Position());
        Push(Vec2(way.x, way.y).Normalized());
        Until(isMarked, 0.6f);
        Push({});
    }
    // Waits for the grip, but stops if the mark slips to something else. The return then asks for
    // this very prop, as the hand may have closed on another.
    Until([&] { return isFull() || !isMarked(); }, 3);
    Wait(0.4f);
    Hold(button, false);
    Wait(0.1f);
    return prop && Holds(prop);
}

// Returns true at once for a prop he holds already. The first of up to five tries stops at 0.6 and
// may keep a partner in the other hand; later ones drop everything and go up to 0.3. His head must
// also be no more than 0.1 below the prop's bottom. Snatch follows even if the walk fell short, as
// long as the prop is in this room and within 1.6.
bool CardPilot::Take(Thing prop)
{
    for (int tries = 0; tries < 5 && prop && !Holds(prop) && !IsOver(); ++tries) {
        if (tries > 0 || !HoldsPartnerOf(prop))
            LetGo();
        if (tries > 1) // From another side.
            Steer([way = Direction(static_cast<float>(Roll(6)))] { return way; }, IsOver, 0.8f);
        Visit(prop, [&] {
            return Gap(Head(), prop) < (tries == 0 ? 0.6f : 0.3f) &&
                Head().y > prop->GetBoundsSafely().Min().y - 0.1f;
        });
        if (prop && RoomOf(prop) == RoomNow() && Gap(Head(), prop) < 1.6f && !IsOver())
            Snatch(prop);
    }
    return prop && Holds(prop) && !IsOver();
}

/// It falls out of his hand behind each door.
bool CardPilot::Haul(Thing prop, int room)
{
    // Taking the key can make him drop what he holds, so the way to the Attic is opened before the
    // prop is carried.
    if (room == Attic && prop && RoomOf(prop) != Attic && Prop("fitting_key") && !GoTo(Attic))
        return false;
    for (int doors = 0; doors < 6 && prop && RoomOf(prop) != room && Take(prop); ++doors)
        GoTo(NextRoomToward(room));
    return prop && RoomOf(prop) == room && !IsOver();
}

/// Moves the hand that holds it toward a place, and keeps it where the line is met.
void CardPilot::Offer(Thing prop, const Place& place, const Condition& isDone, float seconds)
{
    if (!prop || !Holds(prop) || IsOver())
        return;
    const PadButton hand = HandWith(prop);
    Hold(hand);
    const float start = Now();
    // The button stays down for at least 0.4 seconds, even if the line is met at once, because a
    // short press is how LetGo drops things.
    for (; prop && (Now() < start + 0.4f || (!isDone() && Now() < start + seconds)); Wait(0.05f)) {
        // For the test of lifts: 0.3 up and 0.3 aside gives 0.3 and 0.71, which lifts the hand;
        // 0.2 up and 1 aside gives 0.2 and about 0.2, which moves it along the ground.
        const Vec3 way = place() - At(prop)(), normal = Ground().GroundNormal();
        const Vec3 seen = Camera::Main()->transform->DirectionToLocal(way);
        // Pointing off the ground lifts the hand.
        const bool lifts = Dot(way, normal) > 0.15f && Dot(way.Normalized(), normal) > 0.5f;
        const bool isFromBelow = Dot(normal, Camera::Main()->transform->Position() - Head()) < 0;
        Push(isDone()   ? Vec2()
                : lifts ? Vec2(seen.x, seen.y).Normalized()
                        : StickFor(way, isFromBelow ? -normal : normal));
    }
    Push({});
    Hold(hand, false);
    Wait(0.1f);
}

/// Creeps so that what he holds comes to a place.
void CardPilot::Edge(Thing prop, const Place& place, const Condition& isDone)
{
    // Steers by the gap between prop and place, not by his own, and leaves out the part along the
    // ground's normal, which walking can't close.
    const auto way = [&] { return ProjectOnPlane(place() - At(prop)(), Ground().GroundNormal()); };
    Steer([&] { return StickFor(way()) * 0.7f; },
        [&] { return isDone() || !Holds(prop) || way().Length() < 0.1f; }, 2.5f);
}

// Gets the prop to the room, takes it again, walks near and reaches out. Up to three tries follow
// while the line isn't kept; those after the first shift his body before his hand, since the place
// may have been out of reach.
void CardPilot::Bring(Thing prop, int room, const Place& place, const Errand& errand)
{
    if (!Haul(prop, room) || !Take(prop))
        return;
    // Stops 0.5, 0.7, 0.9 or 1.1 away by the dice, so that another call may approach differently.
    const float nearness = 0.5f + 0.2f * static_cast<float>(Roll(4));
    Travel(place, [&] { return errand.isMet() || !Holds(prop) || Distance(Head(), place()) < nearness; });
    for (int tries = 0; tries < 3 && Holds(prop) && !errand.isKept(); ++tries) {
        if (tries > 0)
            Edge(prop, place, errand.isMet);
        if (!errand.isMet())
            Offer(prop, place, errand.isMet, 2);
        Until([&] { return errand.isKept() || !errand.isMet(); }, 3);
    }
    // Height is left out here: within 0.5 sideways the prop may still fall into place, so he drops
    // it.
    if (!prop || errand.isMet() || Distance(ProjectOnPlane(At(prop)() - place(), Vec3::Up), {}) > 0.5f)
        return;
    LetGo(); // It is right above.
    Until(errand.isMet, 1);
}

// Swings the hand that has the first thing he holds, or the right one if both are empty, in
// circles, as the stick's direction grows with the clock.
void CardPilot::Flail(const Condition& isDone, float seconds)
{
    const std::vector<Thing>& held = Man().ObjectsPicker()->PickedGameEntities();
    const PadButton hand = HandWith(held.empty() ? nullptr : held.front().Get());
    Hold(hand);
    for (const float start = Now(); Now() < start + 0.4f || (!isDone() && Now() < start + seconds);
         Wait(0.05f))
        Push(Direction(Now() * 5));
    Push({});
    Hold(hand, false);
    Wait(0.1f);
}

void CardPilot::Doze(const Condition& isDone, float seconds)
{
    Hold(PadButton::North);
    Until(isDone, seconds);
    Hold(PadButton::North, false);
}

// The deeds.

void CardPilot::Stay(const Errand& errand) { Until(errand.isKept, 6); }

void CardPilot::Pick(const Errand& errand) { Take(errand.first); }

void CardPilot::Pat(const Errand& errand)
{
    // Take does nothing for a thing in his hand, so he drops it before each new touch.
    for (int pats = 0; pats < 3 && !errand.isMet(); ++pats) {
        LetGo();
        Take(errand.first);
    }
}

void CardPilot::Put(const Errand& errand)
{
    const Ref<MissionPlaceObjectDestination> ring = errand.mission->Destination();
    if (ring)
        Bring(errand.first, RoomStorage::Instance()->GetRoomIndex(Room::FindOwnerRoom(ring)),
            At(ring->transform->Position() + Vec3::Up * 0.2f), errand);
}

// If one side is his own body, he brings the other to his head or walks to it; else the first
// thing is brought to the second.
void CardPilot::Join(const Errand& errand)
{
    if (IsHis(errand.first) || IsHis(errand.second)) {
        const Thing other = IsHis(errand.first) ? errand.second : errand.first;
        if (Holds(other))
            Offer(other, Head, errand.isMet, 3);
        if (!errand.isMet()) {
            LetGo();
            Visit(other, errand.isMet);
            Wait(0.5f);
        }
    } else {
        Bring(errand.first, RoomOf(errand.second), At(errand.second), errand);
    }
}

void CardPilot::Stack(const Errand& errand)
{
    if (!IsHis(errand.first))
        return Bring(errand.first, RoomOf(errand.second), Top(errand.second, 0.1f), errand);
    if (GoTo(errand.second ? RoomOf(errand.second) : RoomNow()))
        Travel(Top(errand.second), errand.isMet);
}

void CardPilot::Part(const Errand& errand)
{
    // The corner opposite the other thing: for one at x 1, z -1 it is x -3.3, z 2.2. He himself
    // goes to 0.3 under the ceiling, a prop to 0.3 above the floor.
    const Place farthest = [other = errand.second, isHigh = IsHis(errand.first)] {
        const Vec3 at = At(other)();
        return Vec3(at.x < 0 ? 3.3f : -3.3f, isHigh ? CeilingHeight() - 0.3f : 0.3f, at.z < 0 ? 2.2f : -2.2f);
    };
    if (!IsHis(errand.first))
        return Bring(errand.first, RoomOf(errand.second), At(farthest()), errand);
    LetGo();
    if (GoTo(errand.second ? RoomOf(errand.second) : RoomNow()))
        Travel(farthest, errand.isKept);
}

void CardPilot::Climb(const Errand& errand)
{
    LetGo(); // He may be to get away from it.
    // Being met isn't enough: his head must also get within 0.9 of the ceiling, so above 3.1, or
    // 2.1 in the Attic.
    if (GoTo(errand.second ? RoomOf(errand.second) : RoomNow()))
        Travel(
            At({0, CeilingHeight(), 2}), [&] { return errand.isMet() && Head().y > CeilingHeight() - 0.9f; });
}

void CardPilot::Press(const Errand& errand)
{
    LetGo();
    // If he is at the button already, he first goes off to 1.5, so that he comes to it anew.
    if (RoomOf(errand.first) == RoomNow() && Gap(Head(), errand.first) < 0.5f)
        Laps([&] { return errand.isMet() || Gap(Head(), errand.first) > 1.5f; });
    Visit(errand.first, errand.isMet);
}

void CardPilot::Remove(const Errand& errand)
{
    const int room = KindOfLine(*errand.mission).back() - '0';
    if (IsHis(errand.first))
        GoTo(room);
    else
        Haul(errand.first, room);
}

void CardPilot::Look(const Errand& errand)
{
    Hold(PadButton::Up);
    Until(errand.isKept, 6);
    Hold(PadButton::Up, false);
}

void CardPilot::Bump(const Errand& errand)
{
    const Thing hitter = errand.first, target = errand.second;
    const auto isOver = [&] { return errand.isMet() || !target; };
    const Place place = [&] { return target ? At(target)() : Head(); };
    for (int hits = 0; hits < 6 && !isOver(); ++hits) {
        if (IsHis(hitter)) {
            // He takes a run-up: back to 0.9, up to 0.6, and then on toward the target's middle
            // for 1.5 seconds without stopping short.
            Laps([&] { return isOver() || Gap(Head(), target) > 0.9f; });
            Visit(target, [&] { return isOver() || Gap(Head(), target) < 0.6f; });
            CardPilot::Travel(place, isOver, 1.5f);
            if (!isOver())
                Flail(isOver, 2);
        } else if (Haul(hitter, RoomOf(target)) && Take(hitter) && target) {
            Visit(target, [&] { return isOver() || !Holds(hitter) || Gap(Head(), target) < 0.5f; });
            Edge(hitter, place, [&] { return isOver() || Gap(At(hitter)(), target) < 0.15f; });
            Offer(hitter, place, isOver, 1);
            if (Holds(hitter))
                Flail(isOver, 3);
        }
    }
}

void CardPilot::Darken(const Errand& errand)
{
    if (!GoTo(RoomOf(errand.first)))
        return;
    for (const Thing prop : RoomAroundHim().GetAllBelow<GameEntity>()) {
        const Ref<ButtonHashtagFunc> button =
            prop ? prop->TryGetHashtagFunction<ButtonHashtagFunc>() : nullptr;
        if (button && prop->Merchandise() && prop->Merchandise()->Name() == "fixture_switch")
            Visit(prop, [&] { return !button->IsTurningOn(); });
    }
    Until(errand.isMet, 1);
}

void CardPilot::Show(const Errand& errand)
{
    if (!Take(errand.first))
        return;
    const Vec3 open{Roll(2) ? 1.0f : -1.0f, 0.25f, -0.8f};
    Travel(
        At(open), [&] { return errand.isMet() || Distance(Head(), open) < 0.7f; }, 15);
    // A place 5 above his head is out of reach, so the hand stays raised until the line is kept or
    // the time is up.
    Offer(
        errand.first, [] { return Head() + Vec3::Up * 5; }, errand.isKept, 5);
}

void CardPilot::Carry(const Errand& errand)
{
    const bool isHisHead = errand.first && errand.first->GetAbove<Player>();
    if (isHisHead || Take(errand.first))
        Laps(errand.isMet);
}

void CardPilot::Brandish(const Errand& errand)
{
    if (Take(errand.first))
        Flail(errand.isKept, 12);
}

void CardPilot::Kick(const Errand& errand)
{
    LetGo();
    const Thing prop = errand.first;
    for (int kicks = 0; kicks < 5 && !errand.isMet(); ++kicks) {
        if (!Visit(prop, [&] { return Gap(Man().Body()->footRightRigidbody->Position(), prop) < 1; }))
            return;
        Axis(PadAxis::RightTrigger, 1);
        Until(errand.isMet, 2);
        Axis(PadAxis::RightTrigger, 0);
        Wait(0.3f);
    }
}

void CardPilot::Upend(const Errand& errand)
{
    if (!Take(errand.first))
        return;
    if (Roll(3) == 0) // It may lie so that it only spins.
        Flail(IsOver, 0.6f);
    const PadButton hand = HandWith(errand.first);
    // The hand's button goes down before Right turns the prop and stays down until the line is
    // kept or lost, so that he has a grip on it all the while.
    Hold(hand);
    Wait(0.4f);
    Hold(PadButton::Right);
    Until(errand.isMet, 5);
    Hold(PadButton::Right, false);
    Until([&] { return errand.isKept() || !errand.isMet(); }, 3);
    Hold(hand, false);
    Wait(0.1f);
    if (!errand.isMet())
        LetGo(); // So that he takes it another way.
}

void CardPilot::Fall(const Errand& errand)
{
    const Vec3 top{Roll(2) ? 1.0f : -1.0f, CeilingHeight(), -1};
    // A normal below -0.9 means that he hangs from the ceiling, with at most about 26 degrees of
    // slope. Only from there does Doze give a fall.
    if (Travel(At(top), [&] { return Ground().GroundNormal().y < -0.9f && Head().z < 1.5f; }))
        Doze(errand.isKept, 6);
}

void CardPilot::Wave(const Errand& errand)
{
    LetGo();
    Flail(errand.isMet, 12);
}

void CardPilot::Thrash(const Errand& errand) { Laps(errand.isKept); }

void CardPilot::Dream(const Errand& errand)
{
    // Only hoards that haven't spawned are of use. One is drawn by the dice, touched and dozed at
    // until it spawns; then he goes for one coin. That may not meet the line, so further coins are
    // left to the next call from Solve.
    std::vector<Ref<TreasureHashtagFunc>> hoards;
    for (GameEntity* prop : GameEntityStorage::All())
        if (auto* hoard = prop ? prop->TryGetHashtagFunction<TreasureHashtagFunc>() : nullptr;
            hoard && !hoard->HasSpawned())
            hoards.push_back(hoard);
    LetGo();
    if (!hoards.empty()) {
        const Ref<TreasureHashtagFunc> hoard = hoards[Roll(static_cast<int>(hoards.size()))];
        if (Visit(GameEntity::GetFrom(hoard), [&] { return !hoard || hoard->IsTouched(); }))
            Doze([&] { return !hoard || hoard->HasSpawned(); }, 2);
    }
    Wait(1);
    if (const Ref<SceneObject> coin = Find("Dream coin (copy)"); coin && coin->ActiveInHierarchy()) {
        const float before = errand.mission->Progress();
        Travel(
            At(coin->transform->Position()),
            [&] { return !coin || errand.isMet() || errand.mission->Progress() > before; }, 20);
    }
}

}
