/*
 * Scores the things near a hand by how well they fit the player's recent pushes, and selects the
 * best. NoteWhereTheHandIs keeps a short trail of positions, from which NotePush takes the one
 * that belongs to a new push. SelectGameEntity then lets Misfit add up angles and penalties for
 * each nearby thing, where the lowest sum wins, and notes whether a rival came close; IsSure reads
 * that. Refuse and LetGo feed memories that fade after some seconds and make Misfit rate things
 * worse or leave them out. WorldDirInput has to be set before the selection, since each push
 * stores a copy of it.
 */
#include "game/player/limbs/HandAim.h"
#include "engine/rendering/Camera.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/stories/play/CardNeeds.h"

namespace game {

static bool UsesKeys()
{
    return HasFeature(InputMethodDetector::CurrentInput(), InputMethodFeature::UseKeyboard);
}

HandAim::Place HandAim::PlaceNow() const
{
    return {Time::Now(), centerWaypoint->Position(), chest->Position(),
        head ? head->WorldCentreOfMass() : chest->Position()};
}

// He pushes a moment after he has seen where the hand is.
void HandAim::NoteWhereTheHandIs()
{
    constexpr float reaction = 0.15f;
    places.push_back(PlaceNow());
    // Leaves in front the newest place that is at least 0.15 s old. At time 1.00, with places of
    // 0.80, 0.84 and 0.90, the first is erased and 0.84 stays in front.
    while (places.size() > 1 && places[1].time <= Time::Now() - reaction)
        places.erase(places.begin());
}

// After this call there is at least one push, whatever it returns; Misfit and IsAtHisHead rely on
// that when they read the first or the last.
bool HandAim::NotePush()
{
    constexpr float pause = 1, turn = 5, reaction = 0.25f;
    constexpr float bothKeys = 0.12f; // Two keys hardly ever come up at once.
    // The time is renewed on each call, so only a full second without steering starts a new
    // series.
    if (Time::Now() - std::exchange(pushTime, Time::Now()) > pause)
        pushes.clear();
    // Compared with the last stored push, not the last frame, so a slow turn counts as well once
    // it adds up to 5 degrees.
    if (!pushes.empty() && Angle(DirInput(), pushes.back().onScreen) < turn)
        return false;
    // Something selected less than 0.25 s ago can't be what he reacted to.
    Ref<GameEntity> marked = Time::Now() - selectTime > reaction ? SelectedGameEntity() : nullptr;
    // A second turn within 0.12 s replaces the push before it, but keeps what was marked then. So
    // a diagonal let go of key by key leaves one push and not two.
    if (!pushes.empty() && Time::Now() - turnTime < bothKeys) {
        marked = pushes.back().marked;
        pushes.pop_back();
    }
    turnTime = Time::Now();
    const Place seen = places.empty() ? PlaceNow() : places.front();
    pushes.push_back({DirInput(), worldDirInput, seen.hand, seen.chest, seen.head, marked});
    return true;
}

void HandAim::Refuse(GameEntity& thing, const Pushes& ways)
{
    constexpr float memory = 8;
    // Entries whose thing is gone are dropped along with the expired ones. A thing refused twice
    // within 8 s has two entries, and Misfit charges for both.
    std::erase_if(refusals, [](const Refusal& old) { return !old.Counts(); });
    refusals.push_back({&thing, ways, Time::Now() + memory});
}

bool HandAim::HasRefused(const GameEntity* thing) const
{
    return std::ranges::any_of(
        refusals, [thing](const Refusal& old) { return old.Counts() && old.thing == thing; });
}

void HandAim::LetGo(GameEntity& thing)
{
    dropped = &thing;
    dropTime = Time::Now();
}

bool HandAim::HasLetGo(const GameEntity* thing) const
{
    constexpr float memory = 8;
    return thing && dropped == thing && Time::Now() - dropTime < memory && !IsNamedByCard(thing);
}

void HandAim::SelectGameEntity()
{
    if (!senseGameEntity || !Camera::Main() || DirInput().Length() < minDirInputToSelectTarget)
        return SelectedGameEntity(nullptr);
    constexpr float rolling = 2;
    // NotePush must come first, as it also records the push. The selection is kept only if the
    // direction is the same and the thing can still be had.
    if (!NotePush() && MayStillTake(SelectedGameEntity()))
        return; // Else the hand would change its mind on the way, as it comes near other things.
    GameEntity* steeredAt = nullptr;
    float least = Unlimited;
    for (const SenseGameEntity::DistanceInfo& info : senseGameEntity->NearbyDistanceInfos())
        if (const float misfit = info.gameEntity ? Misfit(info) : Unlimited; misfit < least) {
            least = misfit;
            steeredAt = info.gameEntity;
        }
    GameEntity* onIt = steeredAt ? WhatLiesOn(steeredAt) : nullptr;
    // Holds only if he hasn't turned since the thing was last seen lying there, and for 2 s at
    // most.
    if (!onIt && steeredAt && steeredAt == ground && turnTime <= onGroundTime &&
        Time::Now() - onGroundTime < rolling)
        onIt = onGround; // It has just rolled off.
    GameEntity* meant = onIt ? onIt : steeredAt;
    const auto& things = senseGameEntity->NearbyDistanceInfos();
    for (const SenseGameEntity::DistanceInfo& info : things)
        if (meant && info.gameEntity && WhatLiesOn(info.gameEntity) == meant) {
            ground = info.gameEntity;
            onGround = meant;
            onGroundTime = Time::Now();
        }
    // That the card needs it is no proof that he means it now.
    const bool isForCard = std::ranges::any_of(
        things, [&](const auto& info) { return info.gameEntity == meant && IsNeededForCard(info); });
    // The advantage of a needed thing is taken back here: neededAngle is negative, so the margin
    // grows from 15 to 20 degrees. With a least misfit of 7, a rival at 25 then leaves a doubt.
    const float doubtful = least + doubtAngle - (isForCard ? neededAngle : 0);
    isClear = std::ranges::none_of(things, [&](const SenseGameEntity::DistanceInfo& info) {
        const bool isBelow = info.gameEntity == ground && onGround == meant;
        return info.gameEntity && info.gameEntity != meant && !isBelow && Misfit(info) < doubtful;
    });
    // Must be compared before the new selection is stored. The time moves only on a change, as
    // NotePush and IsSure measure from it.
    if (meant != SelectedGameEntity())
        selectTime = Time::Now();
    SelectedGameEntity(meant);
}

bool HandAim::MayStillTake(GameEntity* thing) const
{
    return senseGameEntity->IsGameEntityNearby(thing) && !thing->PlayerInteractions().HasPicked();
}

bool HandAim::IsSure() const
{
    constexpr float longest = 1.6f;
    // In doubt, the wait begins anew with each change of selection or turn: selected at 1.0 and
    // turned at 1.2, it ends after 1.65. Past 1.6 s from OnEnable no doubt holds the hand back.
    return isClear || Time::Now() - std::max(selectTime, turnTime) > doubtTime ||
        Time::Now() - startTime > longest;
}

bool HandAim::LiesOn(GameEntity& thing, GameEntity& ground)
{
    constexpr float gap = 0.1f;
    const Bounds box = thing.GetCachedBoundsSafely(), below = ground.GetCachedBoundsSafely();
    const Vec3 middle = box.center;
    // The underside may be up to 0.1 above or below the other's top, but the middle must be over
    // it, so what only juts over the edge doesn't count.
    return std::abs(box.Min().y - below.Max().y) < gap && middle.x > below.Min().x &&
        middle.x < below.Max().x && middle.z > below.Min().z && middle.z < below.Max().z;
}

// Who steers at the stool below what the card is about doesn't mean the stool.
GameEntity* HandAim::WhatLiesOn(GameEntity* ground) const
{
    // The first match in the list is taken, not the nearest.
    for (const SenseGameEntity::DistanceInfo& info : senseGameEntity->NearbyDistanceInfos()) {
        if (info.gameEntity && IsNeededForCard(info) && !HasRefused(info.gameEntity) &&
            LiesOn(*info.gameEntity, *ground))
            return info.gameEntity;
    }
    return nullptr;
}

bool HandAim::IsAtHisHead(const Bounds& box) const
{
    constexpr float touching = 0.3f, height = 0.6f; // From its middle.
    const Vec3 middle = pushes.back().head, gap = box.ClosestPoint(middle) - middle;
    return ProjectOnPlane(gap, up).Length() < touching && gap.Length() < height;
}

float HandAim::AngleTo(Vec3 target, const Push& way, Vec3 Push::*from) const
{
    constexpr float alongGround = 15; // Seldom meant so.
    const Camera& camera = *Camera::Main();
    Vec3 start = way.*from;
    if (from == &Push::head) // He holds it up, and what lies behind it is seen below it.
        start += up * Dot(target - start, up);
    const Vec2 seen = (camera.WorldToScreen(target) - camera.WorldToScreen(start)).XY();
    // An angle of 30 on screen and 10 in the room gives min(30, 10 + 15) = 25. With keys 22 of
    // that is forgiven, which leaves 3.
    const float angle =
        std::min(Angle(seen, way.onScreen), Angle(target - start, way.alongGround) + alongGround);
    return std::max(angle - (UsesKeys() ? keysDirAngle : 0), 0.0f);
}

float HandAim::AngleTo(Vec3 target, const Pushes& ways, Vec3 Push::*from) const
{
    constexpr float older = 0.5f; // Each push corrects those before it.
    float sum = 0, weights = 0;
    // A weighted root mean square, oldest push first. Offsets of 40 and then 10 give sqrt((1600 *
    // 0.5 + 100) / 1.5), about 24.5. The list mustn't be empty, or zero would be divided by zero.
    for (const Push& push : ways) {
        const float off = AngleTo(target, push, from);
        sum = sum * older + off * off;
        weights = weights * older + 1;
    }
    return std::sqrt(sum / weights);
}

float HandAim::AngleTo(Vec3 target, const Pushes& ways) const
{
    constexpr float fromChest = 5; // Seldom meant so.
    return std::min(AngleTo(target, ways, &Push::hand), AngleTo(target, ways, &Push::chest) + fromChest);
}

float HandAim::AngleTurnedFrom(const GameEntity& thing, Vec3 middle) const
{
    constexpr float tremor = 8, most = 60;
    float turned = 0;
    // Starts at the second push, since each is compared with the one before it. Turning from 10 to
    // 30 degrees off a marked thing adds 20 - 8 = 12; turning back toward it takes some away
    // again.
    for (size_t i = 1; i < pushes.size(); ++i)
        if (pushes[i].marked == &thing) {
            const auto turnedFrom = [&](Vec3 Push::*place) {
                return AngleTo(middle, pushes[i], place) - AngleTo(middle, pushes[i - 1], place);
            };
            turned =
                Clamp(turned + std::min(turnedFrom(&Push::hand), turnedFrom(&Push::chest)) - tremor, 0, most);
        }
    return turned;
}

float HandAim::Misfit(const SenseGameEntity::DistanceInfo& info) const
{
    constexpr float picked = 90, counted = 15, selected = -3; // In degrees.
    constexpr float atHand = 0.3f;
    const float farthest = UsesKeys() ? 0.7f : 0.9f; // What the card needs never counts as farther off.
    GameEntity* thing = info.gameEntity;
    const Transform* camera = Camera::Main()->transform;
    const Bounds box = thing->PhysicsInfo().GetColliderBounds(true),
                 seen = BoundsUtility::WorldToLocal(box, camera);
    const Vec3 hand = camera->PointToLocal(centerWaypoint->Position());
    const bool isNeeded = IsNeededForCard(info);
    float misfit = AngleTo(box.center, pushes);
    // A stick leads the hand, but who has eight directions pushes the way on which it lies from him.
    if (isNeeded && UsesKeys() && IsAtHisHead(box))
        misfit = std::min(misfit, AngleTo(box.center, pushes, &Push::head));
    // Compared in the camera's space with the depth left out: if the hand covers the thing in the
    // picture, the direction hardly matters, and the angle is capped.
    if (seen.Contains(Vec3{hand.x, hand.y, seen.center.z}))
        misfit = std::min(misfit, maxDirAngleIfCenterInsideTargetBounds);
    // To have again what his hand has just dropped he wouldn't steer.
    const bool isLeftBehind = HasLetGo(thing) && box.DistanceSquared(pushes.front().hand) < atHand * atHand;
    // Tested before the penalties are added, so those only change the ranking and don't rule a
    // thing out.
    if (misfit > widestDirAngle || isLeftBehind)
        return Unlimited;
    bool meansNoneOfCard = false;
    for (const Refusal& old : refusals) {
        if (!old.Counts())
            continue;
        // Once he has refused something the card names, needed things lose their advantage until
        // that refusal expires.
        meansNoneOfCard |= IsNamedByCard(old.thing);
        if (old.thing == thing)
            misfit += CardCountsPicksOf(thing) ? counted : refusedAngle;
        // The pushes that led to the refusal still say something: what lies farther off them pays
        // more, up to widestDirAngle.
        if (!old.pushes.empty())
            misfit += std::min(AngleTo(box.center, old.pushes), widestDirAngle);
    }
    // Nobody steers to what his hand touches, unless he has steered it there.
    const float nearest = thing == SelectedGameEntity() ? 0 : atHand;
    // With keys a needed thing 2 away costs 15 * 0.7 - 5 = 5.5 for distance and need, another one
    // 30. The small bonus for what is selected keeps near ties from switching.
    return misfit + AngleTurnedFrom(*thing, box.center) +
        metreAngle * Clamp(info.Distance(), nearest, isNeeded ? farthest : Unlimited) +
        (isNeeded && !meansNoneOfCard ? neededAngle : 0) + (info.IsFixed() ? fixedAngle : 0) +
        (thing->PlayerInteractions().HasPicked() ? picked : 0) +
        (thing == SelectedGameEntity() ? selected : 0);
}

}
