/*
 * Overrides the card pilot's errands so that man and props are set down close to where the action
 * happens, and only the last part is played. Most errands first empty his hands and go to the
 * prop's room, then place things through Fetch and Keep and wait for the errand's own conditions.
 * Tries are limited, and since props may vanish or the run may end during a wait, both are checked
 * again along the way.
 */
#include "tests/pilots/StagedPilot.h"
#include "engine/physics/Collider.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "tests/pilots/Route.h"
#include "tests/pilots/Stagehand.h"

namespace game {

namespace {

/// From where a thing is brought to a place: from above, or from the middle of the room for what hangs.
Vec3 SideToComeFrom(Vec3 place)
{
    // A place at (3, 2.5, 1) is approached along (-3, 0, -2), made one metre long.
    return place.y < 2 ? Vec3::Up : Vec3(-place.x, 0, -place.z - 1).Normalized();
}

}

bool StagedPilot::GoTo(int room)
{
    RoomStorage& house = *RoomStorage::Instance();
    // The end of the run counts as settled too, so no wait outlasts it.
    const auto isSettled = [&] { return IsOver() || !house.IsChangingRoom(); };
    Until(isSettled, 10);
    if (RoomNow() != room && !IsOver()) {
        house.StartRoom(room);
        Step();
        Until(isSettled, 10);
        Wait(1);
    }
    return RoomNow() == room && !IsOver();
}

/// The last metre is his own.
bool StagedPilot::Travel(const Place& place, const Condition& isThere, float seconds)
{
    // With something in his hands he is not moved, but crawls the whole way.
    if (!isThere() && !IsOver() && Distance(Head(), place()) > 2 &&
        Man().ObjectsPicker()->PickedGameEntities().empty())
    {
        const Route route(place());
        const Vec3 start = route.Approach(Head(), 1.2f);
        Hit ground;
        // The first hit wins, so floor is preferred to ceiling and walls.
        for (const Vec3 way : {Vec3::Down, Vec3::Up, Vec3::Forward, Vec3::Left, Vec3::Right})
            if (const Hit hit = Physics::Raycast(start, way, 0.4f, {LayerMask{1}}); hit && !ground)
                ground = hit;
        // Without ground, or a heading along it, he stays where he is and crawls from there.
        if (const Vec3 ahead = ProjectOnPlane(route.Ahead(start) - start, ground.normal);
            ground && ahead.Length() > 0.1f)
        {
            PutMan(ground.point + ground.normal * 0.03f, ahead, ground.normal);
            Until(IsOver, 1);
        }
    }
    return CardPilot::Travel(place, isThere, std::min(seconds, 20.0f));
}

/// Another of the emptiest places each time.
Vec3 StagedPilot::OpenFloor()
{
    std::vector<std::pair<size_t, Vec3>> spots;
    for (const float x : {0.0f, -1.0f, 1.0f, -2.0f, 2.0f})
        for (const float z : {-1.6f, -0.6f, 0.4f}) {
            std::vector<Collider*> clutter = Physics::OverlapBox({x, 0.7f, z}, {2.2f, 1.1f, 1.6f});
            std::erase_if(clutter, [](const Collider* solid) { return solid->GetAbove<Player>(); });
            spots.emplace_back(clutter.size(), Vec3(x, 0.06f, z));
        }
    // Stable, so among equally empty spots those nearer the middle of the room, listed first, stay
    // in front.
    std::ranges::stable_sort(spots, {}, &std::pair<size_t, Vec3>::first);
    return spots[Roll(3)].second;
}

void StagedPilot::Fetch(Thing prop, Vec3 middle)
{
    // Keep checks the prop again, as it may be gone after the step.
    if (RoomOf(prop) != RoomNow()) {
        prop->MoveToRoom(RoomStorage::CurrentRoomInScene());
        Step();
    }
    Keep(prop, middle);
}

void StagedPilot::Keep(Thing prop, Vec3 middle) const
{
    if (!prop || IsOver())
        return;
    // Turned before it is moved, because Move goes by the centre of the bounds, which turning can
    // shift.
    if (prop == upended)
        Stagehand::Turn(prop, Quat::AngleAxis(180, Vec3::Right));
    Stagehand::Move(prop, middle);
}

bool StagedPilot::Take(Thing prop)
{
    for (int tries = 0; tries < 4 && prop && !Holds(prop) && GoTo(RoomOf(prop)); ++tries) {
        LetGo();
        PutMan(OpenFloor(), Vec3::Left);
        Wait(1);
        if (!prop || IsOver())
            break;
        const Vec3 hand = Man().Body()->handRightRigidbody->Position(),
                   size = prop->GetBoundsSafely().extents;
        // With the hand at x = 1 and a prop 0.3 m in half-width, its centre goes to 0.5: a gap of
        // 0.2 m to the hand, and 0.07 m to the floor.
        Fetch(prop, {hand.x - size.x - 0.2f, size.y + 0.07f, hand.z});
        Wait(0.2f);
        Snatch(prop);
    }
    return prop && Holds(prop) && !IsOver();
}

void StagedPilot::Bring(Thing prop, int room, const Place& place, const Errand& errand)
{
    LetGo();
    if (!prop || !GoTo(room))
        return;
    // It goes no farther than walls and floor allow.
    const Vec3 size = prop->GetBoundsSafely().extents;
    // Shrunk by the prop's half-size, as these are limits for its centre: half a metre leaves x
    // from -3.5 to 3.5.
    const Bounds inside = Bounds::FromMinMax(Vec3(-4, 0, -3) + size, Vec3(4, 4, 3) - size);
    Vec3 at = inside.ClosestPoint(place() + SideToComeFrom(place()) * (size.Length() + 0.7f));
    Fetch(prop, at);
    Step();
    float metFor = 0;
    for (const float end = Now() + 8; prop && !IsOver() && Now() < end && !(metFor > 0.3f && errand.isKept());
         Step())
    {
        metFor = errand.isMet() ? metFor + Time::Delta() : 0;
        // It glides on until the errand has been met for 0.1 s, then hovers; a break in contact
        // starts the count again and moves it on. The place is asked anew each time, as it may
        // move.
        if (metFor < 0.1f)
            at = MoveToward(at, inside.ClosestPoint(place()), 0.7f * Time::Delta());
        Keep(prop, at);
    }
    // No longer held, it may drop and settle.
    Until(IsOver, 0.7f);
}

void StagedPilot::Bump(const Errand& errand)
{
    const Thing hitter = errand.first, target = errand.second;
    if (IsHis(hitter) || !target)
        return CardPilot::Bump(errand);
    LetGo();
    for (int hits = 0; hits < 6 && target && !errand.isMet() && GoTo(RoomOf(target)); ++hits) {
        const Bounds box = target->GetBoundsSafely();
        // What lies on top of it may be in the way.
        const Vec3 side = hits % 2 == 1 && box.center.z > 0 ? Vec3::Back : SideToComeFrom(box.center),
                   size = box.extents + hitter->GetBoundsSafely().extents;
        // Half-sizes of both along the side, so that 0.2 m stays between them: half-heights of 0.4
        // and 0.1 put the hitter's centre 0.7 m above the target's.
        const float apart = side == Vec3::Up ? size.y
            : side == Vec3::Back             ? size.z
                                             : std::max(size.x, size.z);
        Fetch(hitter, box.center + side * (0.2f + apart));
        // Must follow Fetch, which leaves the body at rest. Minus, since the side points away from
        // the target.
        Stagehand::Body(hitter).Velocity(side * -3);
        Until(IsOver, 0.9f);
    }
}

void StagedPilot::Upend(const Errand& errand)
{
    LetGo();
    if (!GoTo(RoomOf(errand.first)))
        return;
    // Stays set afterwards, so a later Fetch or Keep of this prop holds it upside down as well.
    upended = errand.first;
    const Vec3 at = At(upended)() + Vec3::Up * 0.1f;
    // The condition does the work: each time it is asked, the prop is put back in place before the
    // errand is checked.
    Until([&] { return Keep(upended, at), errand.isKept(); }, 3);
}

void StagedPilot::Kick(const Errand& errand)
{
    LetGo();
    for (int kicks = 0; kicks < 4 && !errand.isMet() && GoTo(RoomOf(errand.first)); ++kicks) {
        PutMan(OpenFloor(), Vec3::Left);
        Wait(1);
        const Vec3 foot = Man().Body()->footRightRigidbody->Position(),
                   size = errand.first->GetBoundsSafely().extents;
        // Here the prop goes to the greater x: a foot at -1 and a half-width of 0.25 put its
        // centre at -0.55.
        Fetch(errand.first, {foot.x + size.x + 0.2f, size.y + 0.07f, foot.z});
        Axis(PadAxis::RightTrigger, 1);
        Wait(1);
        // Released before the outcome is awaited, so the next try can press it afresh.
        Axis(PadAxis::RightTrigger, 0);
        Until(errand.isMet, 1.5f);
    }
}

}
