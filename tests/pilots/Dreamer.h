/*
 * Plays a boss's dream to its end through a borrowed pilot. Win waits for the boss, then repeats a
 * short deed that suits its kind until the boss is beaten or time runs out. Most deeds pick the
 * nearest thing that still counts and hand it to Visit, which crawls towards it for less than a
 * second, so targets that move or vanish are chosen afresh. The ladder is the exception: Climb
 * goes through a whole round of carrying, climbing and reaching. Only the counts of idle visits
 * and grabs last from one deed to the next.
 */
#pragma once
#include "engine/physics/Physics.h"
#include "game/bosses/drink/WaterBall.h"
#include "game/bosses/eat/BossEat.h"
#include "game/bosses/ladder/BossLadder.h"
#include "game/bosses/ladder/BossLadderEntitiesSpawner.h"
#include "game/bosses/read/BossReadCharGroup.h"
#include "game/bosses/social/BossSocial.h"
#include "game/bosses/targets/TargetUnit.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/props/Collectable.h"
#include "tests/pilots/Pilot.h"

namespace game {

/// Beats whichever boss there is, with a pilot's gamepad: `Dreamer(he).Win()`.
class Dreamer
{
public:
    // Keeps a reference, so the pilot must outlive the dreamer.
    explicit Dreamer(Pilot& pilot) : he(pilot) {}

    static bool IsDreaming() { return Boss::Instance() && Boss::Instance()->ReadyToPlay(); }

    /// Waits for the dream to open, and plays it. Whether it was won in time; its ending is still to come.
    bool Win(float seconds = 400)
    {
        if (!he.Until(IsDreaming, 30))
            return false;
        const std::string_view kind = Boss::Instance()->Type().name;
        // Takes a frame after each deed, so time passes even if there was nothing to do. The limit
        // is only looked at between deeds, and the last one may run past it.
        for (const float end = he.Now() + seconds; !HasWon() && he.Now() < end; he.Step()) {
            if (kind == "BossCollect")
                Collect();
            else if (kind == "BossDrink")
                Drink();
            else if (kind == "BossEat")
                Eat();
            else if (kind == "BossLadder")
                Climb();
            else if (kind == "BossRead")
                Read();
            else
                Socialise();
        }
        return HasWon();
    }

    /// To him, in the dream.
    template<class T, class Wanted>
    static Component* Nearest(const Wanted& isWanted)
    {
        const auto distanceOf = [](const T* thing) { return Distance(thing->transform->Position(), Head()); };
        T* nearest = nullptr;
        // Null if nothing in the current room is wanted; of things equally near, the first found
        // stays.
        for (T* thing : RoomStorage::CurrentRoomInScene()->GetAllBelow<T>())
            if (isWanted(*thing) && (!nearest || distanceOf(thing) < distanceOf(nearest)))
                nearest = thing;
        return nearest;
    }

private:
    // A boss that is gone counts as beaten. That holds only once there has been one, which is why
    // Win waits for IsDreaming first.
    static bool HasWon() { return !Boss::Instance() || Boss::Instance()->HasCompleted(); }
    static Vec3 Head() { return Pilot::Head(); }

    void Collect()
    {
        Visit(Nearest<TargetUnit>([](auto& bunny) { return !bunny.IsFinished(); }));
    }
    void Read()
    {
        Visit(Nearest<BossReadChar>([](auto& letter) { return letter.EntityLifeProgress() > 0; }));
    }
    void Socialise()
    {
        // Takes stars behind him or less than one unit ahead along z: with his head at z = 5, one
        // at 5.8 counts and one at 6.2 doesn't.
        Component* star =
            Nearest<Collectable>([](auto& each) { return each.transform->Position().z < Head().z + 1; });
        const std::optional<Vec3> gap = star ? GapOnTheWayTo(star->transform->Position()) : std::nullopt;
        if (!gap)
            return Visit(star);
        he.Crawl(
            he.At(*gap), [&] { return HasWon() || Distance(OnFloor(Head()), *gap) < 0.2f; }, 0.8f);
    }
    /// Beside the free end of a garden wall that he would run into.
    static std::optional<Vec3> GapOnTheWayTo(Vec3 place)
    {
        constexpr float doors = 2, room = 0.45f;
        const Vec3 from = OnFloor(Head()), way = OnFloor(place) - from;
        // Looks along the floor from him to the star. A wall that reaches beyond x = 2 is passed
        // at its lower end, others at their upper end, with 0.45 to spare: one from -1 to 3 gives
        // x = -1.45, one from -3 to 1 gives 1.45.
        for (const Hit& hit : Physics::RaycastAll(from, way, way.Length()))
            if (const Bounds wall = hit.collider->Bounds(); hit.collider->Name() == "Wall")
                return Vec3{
                    wall.Max().x > doors ? wall.Min().x - room : wall.Max().x + room, 0.2f, wall.center.z};
        return {};
    }
    void Drink()
    {
        const std::vector things = RoomStorage::CurrentRoomInScene()->GetAllBelow<GameEntity>();
        // The last entity in the room is taken for the bag. Attempts are counted only when the
        // other conditions hold, and end after four, so that a bag he can't get doesn't take up
        // the whole dream.
        if (GameEntity* bag = things.back(); bag->IsPlaceable() && !he.Holds(bag) && grabs++ < 4)
            he.Grab(bag, 10);
        Visit(Nearest<WaterBall>([](auto& drop) { return !drop.HasDrinked() && !drop.IsTouching(); }));
    }
    void Eat()
    {
        const auto& boss = *Boss::Instance()->As<BossEat>();
        if (!he.Holds(boss.EaterEntity()))
            he.Grab(boss.EaterEntity(), 10);
        // Only crumbs that belong to the boss and lie below 0.7 are gone after.
        Visit(Nearest<GameEntity>([&](auto& crumb) {
            return crumb.transform->Position().y < 0.7f &&
                std::ranges::count(boss.ElementEntities(), &crumb, &Ref<GameEntity>::Get);
        }));
    }
    /// Carries a piece to the top of the pile, climbs it, and reaches up.
    void Climb()
    {
        const auto& boss = *Boss::Instance()->As<BossLadder>();
        const Vec3 sun = he.At(boss.TargetEntity())();
        const auto sideways = [](Vec3 a, Vec3 b) { return Distance(OnFloor(a), OnFloor(b)); };
        // The top of the pile starts at 1.4 below the sun. A piece raises it if it is near the sun
        // sideways and its underside is less than 0.3 above the top so far: one from 1.5 to 2.0
        // makes it 2.0. What he holds is left out, or the goal would rise with his load.
        const auto top = [&] {
            Vec3 highest{sun.x, 1.4f, sun.z};
            for (GameEntity* piece : boss.ladderEntitiesSpawner->EntitiesSpawned())
                if (const Bounds box = piece->GetBoundsSafely(); !he.Holds(piece) &&
                    sideways(box.center, sun) < 1 && box.Max().y > highest.y &&
                    box.Min().y < highest.y + 0.3f)
                    highest = box.center + Vec3::Up * box.extents.y;
            return highest;
        };
        const auto goUp = [&](const Pilot::Condition& isThere) {
            // Aims no more than 0.8 above his head, and is asked again as he climbs: with his head
            // at 1.0 and the top at 3.0, he heads for 1.8 first.
            const auto nextStep = [&] { return Vec3(top().x, std::min(top().y, Head().y + 0.8f), top().z); };
            he.Crawl(nextStep, isThere, 20);
        };
        // Beyond his reach, so the pile needs another piece: a sun at 3.5 over a top of 1.4 is 2.1
        // away, but over 2.0 only 1.5, and he climbs at once.
        if (sun.y - top().y > 1.6f) {
            const auto liesAbout = [](GameEntity& prop) {
                return prop.IsPlaceable() && prop.transform->Position().y < 0.6f;
            };
            GameEntity* piece = Nearest<GameEntity>(liesAbout)->As<GameEntity>();
            he.CrawlTo(he.At(piece), 1, 20);
            he.Hold(PadButton::RightShoulder);
            he.Until([&] { return he.Holds(piece); }, 3);
            he.Wait(0.4f);
            he.Hold(PadButton::RightShoulder, false);
            // Asked after the button is up, since the grip has to last without it for the climb.
            if (he.Holds(piece)) {
                goUp([&] {
                    return he.At(piece)().y > top().y + 0.2f && sideways(he.At(piece)(), sun) < 0.7f;
                });
                // It stays where it is let go, so he sets it down first.
                he.Hold(PadButton::RightShoulder);
                he.Wait(1.5f);
                he.Hold(PadButton::RightShoulder, false);
                he.Wait(0.1f);
            }
            he.Tap(PadButton::RightShoulder);
            he.Wait(0.5f);
        }
        goUp([&] { return Head().y > top().y && sideways(Head(), top()) < 0.4f; });
        // Reaches forward for a moment, then hangs on with the stick free; winning cuts either
        // wait short.
        he.Hold(PadButton::RightShoulder);
        he.Push({0, 1});
        he.Until(HasWon, 0.8f);
        he.Push({});
        he.Until(HasWon, 3);
        he.Hold(PadButton::RightShoulder, false);
        he.Wait(0.3f);
        // Lets go of whatever the reaching hand has caught, so that the next round starts with it
        // empty.
        if (!HasWon() && !he.Man().ObjectsPicker()->PickedGameEntities().empty())
            he.Tap(PadButton::RightShoulder);
    }

    // One fixed height for all places, so that distances between them count only sideways.
    static Vec3 OnFloor(Vec3 place) { return {place.x, 0.2f, place.z}; }
    /// Crawls to the place on the floor below a thing, for a moment.
    void Visit(Ref<Component> thing)
    {
        if (!thing)
            return;
        const Vec3 place = OnFloor(thing->transform->Position());
        const Vec3 from = Head();
        he.Crawl(
            he.At(place), [&] { return HasWon() || Distance(OnFloor(Head()), place) < 0.15f; }, 0.8f);
        // Counts visits in a row that moved him less than 0.2. From the third on he is pushed in a
        // direction taken from the clock, which differs from one time to the next.
        idleVisits = Distance(Head(), from) < 0.2f ? idleVisits + 1 : 0;
        if (idleVisits < 3)
            return;
        // What he is after lies under him, or something is in the way.
        he.Push(he.Direction(he.Now()));
        he.Until(HasWon, 1.5f);
    }

    Pilot& he;
    int idleVisits = 0, grabs = 0;
};

}
