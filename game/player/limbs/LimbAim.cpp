/*
 * Chooses, each time Update runs, which nearby thing a hand should take, and passes that choice to
 * senseGameEntity. A push goes before being sent for something, that before the pointer, and
 * without any of them he chooses by himself. FindBest rates the sensed things through FitOf, takes
 * the first that will do, and Mean stores it and tells the senses. HearPush must have recorded a
 * push before anything is rated by pushes, since the rating reads the latest one. What was let go
 * or refused is remembered for a while and weighs against being chosen again.
 */
#include "game/player/limbs/LimbAim.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/DebugLines.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/sensing/GameEntityScreenPointDetector.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/player/Players.h"
#include "game/player/input/MouseInputStates.h"
#include "game/player/limbs/HandCarry.h"
#include "game/player/limbs/LimbDetour.h"
#include "game/player/limbs/PointerWatch.h"
#include "game/stories/play/CardNeeds.h"

namespace game {

/// What he wouldn't tear loose or lift by the way.
static bool IsFurniture(const SenseGameEntity::DistanceInfo& info)
{
    // What the card needs never counts as furniture, however heavy or fixed it is. The entity may
    // be null, so it is tested before IsHeavy gets a reference to it.
    return !IsNeededForCard(info) &&
        (IsToStayFixed(info) || (info.gameEntity && HandCarry::IsHeavy(*info.gameEntity)));
}

// Both holding on to the last thing pointed at and admitting a candidate by pointer use this
// limit, so the two agree on what is still near the pointer.
static constexpr float farthestFromPointer = 0.5f;

/// As the player sees it.
static float GapToPointer(const Bounds& box)
{
    return std::sqrt(box.DistanceSquared(PointerBeside(box.center)));
}

void LimbAim::Update(const Pointing& how)
{
    if (!senseGameEntity || !chest || !Camera::Main())
        return;
    limb = how.limb;
    up = how.groundUp;
    facing = how.facing;
    senseGameEntity->LooksAfar(how.push != Vec2::Zero);
    if (how.push != Vec2::Zero) {
        pointedAt = nullptr;
        pointsBeside = false;
        // Else the limb would change its mind on the way, as it comes near other things.
        if (HearPush(how.push) || !MayStillTake(Meant(), how))
            Mean(pushes.empty() ? nullptr : FindBest(By::Push, how));
        // Until the first push has settled, pushes is empty and nothing is meant, so this also
        // clears what was sought before.
        senseGameEntity->SoughtGameEntity(meant); // Also once he no longer pushes.
    } else if (how.sentFor) {
        pointedAt = nullptr;
        pointsBeside = false;
        senseGameEntity->SoughtGameEntity(how.sentFor);
        Mean(senseGameEntity->IsGameEntityNearby(how.sentFor) ? how.sentFor : nullptr);
        isClear = true;
    } else if (how.pointer) {
        // While the pointer rests, the earlier find stays, though the view or the things may move
        // beneath it.
        if (how.isPointerMoving)
            pointedAt = FindUnderPointer(how);
        senseGameEntity->SoughtGameEntity(pointedAt);
        // What is pointed at may come within reach only as the hand moves.
        Mean(senseGameEntity->IsGameEntityNearby(pointedAt)
                ? pointedAt.Get()
                : FindBest(how.pointer->HasDragged() ? By::Pointer : By::Itself, how));
        if (how.isPointerMoving)
            pointsBeside = how.pointer->HasDragged() && !pointedAt && !Meant();
        // FindBest may just have set this to false because of several candidates. The pointer
        // leaves no such doubt, so it is set again after the choice.
        isClear = true;
    } else if (!MayStillTake(Meant(), how)) {
        pointsBeside = false;
        senseGameEntity->SoughtGameEntity(nullptr);
        Mean(FindBest(By::Itself, how));
    }
}

void LimbAim::Mean(GameEntity* thing)
{
    // Mean may be called every time with the same thing. The times restart only on a change, or
    // IsSure would never see them grow old.
    if (meant != thing)
        chooseTime = markTime = Time::Now();
    meant = thing;
    // MayStillTake compares against this, so a choice lapses once the thing is picked up, or let
    // go, after it was made.
    isSharedWithOtherHand = thing && thing->PlayerInteractions().HasPicked();
    senseGameEntity->PreferedGameEntity(thing);
    senseGameEntity->IsNoneMeant(!thing);
}

// The recorded pushes and the things let go outlast this; they end by their own times.
void LimbAim::Forget()
{
    meant = pointedAt = nullptr;
    pointsBeside = false;
    isClear = true;
    if (!senseGameEntity)
        return;
    senseGameEntity->PreferedGameEntity(nullptr);
    senseGameEntity->SoughtGameEntity(nullptr);
    senseGameEntity->LooksAfar(false);
    senseGameEntity->IsNoneMeant(false);
}

bool LimbAim::HearPush(Vec2 way)
{
    constexpr float pause = 1, turn = 5, settled = 0.1f;
    const float now = Time::Now();
    // The exchange stores this moment and yields the previous one. Pushes at 10.0 and 11.2 lie 1.2
    // apart, more than the pause, so the old run and its refusals are dropped.
    if (now - std::exchange(pushTime, now) > pause) {
        pushes.clear();
        nextPush.reset();
    }
    // Compared with the last recorded push, not with the last call, so slow turning adds up: at 2
    // degrees a call, the third call is 6 degrees off and begins a new push.
    if (!pushes.empty() && Angle(way, pushes.back().way) < turn) {
        nextPush.reset();
        return false;
    }
    // The places are those where the turning began. They stay while the new way is still settling,
    // though the hand moves on meanwhile.
    if (!nextPush)
        nextPush = {{}, limb, chest->Position(), head ? head->WorldCentreOfMass() : chest->Position(), {}};
    // Each further turn restarts the clock: turning at 2.00 and again at 2.05, the push is
    // accepted from 2.15 on.
    if (nextPush->way == Vec2::Zero || Angle(way, nextPush->way) >= turn) {
        nextPush->way = way;
        nextPushTime = now;
    }
    if (now - nextPushTime < settled)
        return false;
    // Turning clearly away from what was meant refuses it. The new push must miss it by more than
    // the old one did, and by more than MetreAngle, so a small correction refuses nothing.
    if (meant && !pushes.empty()) {
        const Bounds box = meant->GetBoundsSafely();
        if (AngleOff(*nextPush, box) > std::max(AngleOff(pushes.back(), box), MetreAngle()))
            nextPush->refused = meant;
    }
    pushes.push_back(*nextPush);
    nextPush.reset();
    // Restarted even if the same thing is chosen again, unlike markTime.
    chooseTime = now;
    return true;
}

// Though the legs of a stool may stand before it.
GameEntity* LimbAim::FindNeededUnderPointer() const
{
    for (const SenseGameEntity::DistanceInfo& info : senseGameEntity->NearbyDistanceInfos()) {
        if (!IsNeededForCard(info) || info.gameEntity->PlayerInteractions().HasPicked())
            continue;
        const Bounds box = info.gameEntity->GetBoundsSafely();
        // The smallest half extent is the limit: with extents 0.3, 0.05 and 0.2 the pointer must
        // come within 0.05 of the centre. A long thing thus doesn't win by the empty corners of
        // its box.
        if (Distance(box.center, PointerBeside(box.center)) <
            std::min({box.extents.x, box.extents.y, box.extents.z}))
            return info.gameEntity;
    }
    return nullptr;
}

GameEntity* LimbAim::FindUnderPointer(const Pointing& how) const
{
    const Vec2 mouse = Input::MousePosition();
    if (GameEntity* labelled = GameEntityHintDisplayer::ThingLabelledAt(mouse);
        labelled && !Players::IsPlayerEntity(labelled) && !labelled->PlayerInteractions().HasPicked())
        return labelled;
    if (GameEntity* needed = FindNeededUnderPointer())
        return needed;
    GameEntityScreenPointDetector& detector = *how.detector;
    detector.SetPositionByScreenPoint(mouse);
    // The loop changes the detector's own radius, so it is kept here and put back before the
    // function returns.
    const float tolerance = detector.sphereCastRadius;
    GameEntity* found = nullptr;
    bool isPassedOver = false;
    // What it is right on goes before what it only brushes, though that lie nearer to the camera.
    for (const float radius : {0.0f, tolerance}) {
        detector.sphereCastRadius = radius;
        detector.Detect();
        GameEntity* thing = detector.DetectedGameEntity();
        const Rigidbody* body = thing ? detector.HitEntityCollider()->Body() : nullptr;
        if (!thing || !(thing->IsPlaceable() || (body && !body->Kinematic())))
            continue;
        found = thing;
        // There is furniture wherever he waves.
        isPassedOver = how.pointer->HasWaved() && body && body->Kinematic();
        break;
    }
    detector.sphereCastRadius = tolerance;
    // A pointer slipping just off the thing keeps it, but only if neither cast found another.
    if (!found && pointedAt && GapToPointer(pointedAt->GetBoundsSafely()) < farthestFromPointer)
        return pointedAt;
    return isPassedOver ? nullptr : found;
}

// False for null and for what is no longer sensed, so Update then chooses anew.
bool LimbAim::MayStillTake(GameEntity* thing, const Pointing& how) const
{
    return std::ranges::any_of(senseGameEntity->NearbyDistanceInfos(), [&](const auto& info) {
        return thing && info.gameEntity == thing &&
            thing->PlayerInteractions().HasPicked() == isSharedWithOtherHand &&
            !(how.isTap && IsFurniture(info));
    });
}

GameEntity* LimbAim::FindBest(By by, const Pointing& how)
{
    fits.clear();
    for (const SenseGameEntity::DistanceInfo& info : senseGameEntity->NearbyDistanceInfos())
        if (info.gameEntity && !(IsFurniture(info) && (how.isTap || by == By::Pointer)))
            if (const Fit fit = FitOf(info, by); fit.Sum() < Unlimited)
                fits.push_back(fit);
    // All that the card needs within his reach counts as at hand: then the nearest goes first.
    std::ranges::sort(fits, {}, [](const Fit& fit) { return std::pair(fit.Sum(), fit.where.Distance()); });
    // Counted before reach is considered: even a rival he can't reach leaves doubt, and IsSure
    // then waits.
    isClear = fits.size() < 2;
    // The list is sorted, so the first match is the best. Only a push may mean something beyond
    // the arm's reach.
    const auto found = std::ranges::find_if(
        fits, [&](const Fit& fit) { return by == By::Push || how.detour.IsWithinReach(limb, fit.where); });
    return found != fits.end() ? found->thing.Get() : nullptr;
}

LimbAim::Fit LimbAim::FitOf(const SenseGameEntity::DistanceInfo& info, By by) const
{
    constexpr float atHand = 0.3f, lastOfAll = 5, done = 0.2f;
    GameEntity& thing = *info.gameEntity;
    const Bounds box = thing.PhysicsInfo().GetColliderBounds(true);
    const bool isNeeded = IsNeededForCard(info);
    // Nearer than 0.3 all counts alike: things at 0.1 and 0.25 both get 0.3, and the direction
    // decides between them.
    Fit fit{.thing = &thing, .away = std::max(info.Distance(), atHand), .where = info};
    if (isNeeded)
        fit.away = by == By::Push ? 0 : std::max(info.Distance() - senseGameEntity->Reach(), 0.0f);
    fit.aside = by == By::Itself && isNeeded ? 0 : Aside(box, by);
    // The first case that applies sets the burden, so a thing already picked is not weighed as
    // furniture too.
    if (thing.PlayerInteractions().HasPicked() || (by == By::Push && IsRefused(thing)))
        fit.burden = lastOfAll;
    else if (IsFurniture(info) || (!isNeeded && BearsAnother(thing)))
        fit.burden = furniture;
    else if (by == By::Itself && IsNamedByCard(&thing) && !IsInOpenLine(&thing))
        fit.burden = done; // The sock stays in the mug, and the mug goes to the sink.
    // Comes last because it replaces whatever burden was set above. For a push the thing drops out
    // altogether; otherwise it remains as a last resort.
    if (WasLetGo(thing, box, by))
        fit.burden = by == By::Push ? Unlimited : lastOfAll;
    return fit;
}

float LimbAim::Aside(const Bounds& box, By by) const
{
    // The cost grows with the square: half a MetreAngle off costs 0.25, a whole one 1, and beyond
    // 70 degrees the thing is out.
    if (by == By::Push) {
        constexpr float widest = 70;
        const float off = AngleOff(pushes.back(), box);
        return off > widest ? Unlimited : off / MetreAngle() * (off / MetreAngle());
    }
    if (by == By::Pointer) {
        const float gap = GapToPointer(box);
        return gap < farthestFromPointer ? gap : Unlimited;
    }
    constexpr float metreAngle = 130;
    const float off = Angle(facing, box.center - chest->Position());
    // At 65 degrees from where he faces this gives 0.25, and right behind him about 1.9, so
    // nothing is ruled out by direction alone.
    return off / metreAngle * (off / metreAngle);
}

/// So many degrees a push from there misses the thing. What stands on a stool is seen above its place level
/// with his hand, and what lies at his cap below that: he may push at either, or between them.
static float AngleOff(Vec2 push, Vec3 start, const Bounds& thing, Vec3 up)
{
    const auto off = [&](Vec3 place) {
        const Camera& camera = *Camera::Main();
        return SignedAngle(push, (camera.WorldToScreen(place) - camera.WorldToScreen(start)).XY());
    };
    const float thingOff = off(thing.center), height = Dot(thing.center - start, up);
    // The right side is half the box's height along up. If the start's level passes through the
    // box, there is no second place to aim at.
    if (std::abs(height) < Dot(thing.extents, {std::abs(up.x), std::abs(up.y), std::abs(up.z)}))
        return std::abs(thingOff);
    const float levelOff = off(thing.center - up * height);
    // Opposite signs mean the push runs between both places: 20 and -15 give 0. With 170 and -160
    // the signs differ too, but they lie 330 apart, so he pushes away from both and 160 is
    // returned.
    const bool isBetween = thingOff * levelOff < 0 && std::abs(thingOff - levelOff) < 180;
    return isBetween ? 0 : std::min(std::abs(thingOff), std::abs(levelOff));
}

float LimbAim::MetreAngle() const
{
    const bool usesKeys = HasFeature(InputMethodDetector::CurrentInput(), InputMethodFeature::UseKeyboard);
    return usesKeys ? keysMetreAngle : stickMetreAngle;
}

/// He pushes from where his hand is, or from himself.
float LimbAim::AngleOff(const Push& push, const Bounds& box) const
{
    constexpr float fromHimself = 10, headSize = 0.12f;
    const auto offFrom = [&](Vec3 start) { return game::AngleOff(push.way, start, box, up); };
    // From what touches his cap hardly any way leads past it.
    const float atCap = std::atan2(headSize, ProjectOnPlane(box.center - push.head, up).Length()) * Degrees;
    // Starting from himself costs 10 degrees more, so the hand's own line wins when they are about
    // equal. With 12 from the chest, 40 from the head and 6 for the cap, this is 22.
    const float off = std::min(offFrom(push.chest), offFrom(push.head) - atCap) + fromHimself;
    // Taking off the cap's angle, up to 90 degrees right above or below the head, can lead below
    // zero.
    return std::max(std::min(offFrom(push.hand), off), 0.0f);
}

bool LimbAim::IsRefused(const GameEntity& thing) const
{
    return std::ranges::any_of(pushes, [&](const Push& push) { return push.refused == &thing; });
}

void LimbAim::LetGo(GameEntity& thing, bool isAtOnce)
{
    constexpr float memory = 8;
    // The older entry for the same thing goes first, so WasLetGo finds only the latest. Expired
    // ones are erased only here, hence its own look at the end time.
    std::erase_if(letGo, [&](const LettingGo& old) { return old.thing == &thing || Time::Now() > old.end; });
    letGo.push_back({&thing, isAtOnce, Time::Now() + memory});
}

bool LimbAim::WasLetGo(const GameEntity& thing, const Bounds& box, By by) const
{
    constexpr float beside = 0.4f, below = 0.15f, straight = 30;
    const auto old = std::ranges::find(letGo, &thing, [](const LettingGo& each) { return each.thing.Get(); });
    if (old == letGo.end() || Time::Now() > old->end || CardCountsPicksOf(&thing))
        return false;
    if (by != By::Push) // Who grabs again without steering wants it again, unless he had never meant it.
        return old->isAtOnce;
    // Where the hand was when this run of pushes began: moving off since then doesn't make the
    // thing free to take again.
    const Vec3 hand = pushes.front().hand;
    const float gap = std::sqrt(box.DistanceSquared(hand));
    const bool isPushedAt = gap > below && game::AngleOff(pushes.back().way, hand, box, up) < straight;
    // At a gap of 0.3, a push within 30 degrees of it takes it again, unless it was let go at
    // once. At 0.1 the direction says too little, and only being named by the card helps. From 0.4
    // on it is free.
    return gap < beside && (old->isAtOnce || !(isPushedAt || IsNamedByCard(&thing)));
}

bool LimbAim::BearsAnother(GameEntity& thing) const
{
    constexpr float gap = 0.1f;
    const Bounds below = thing.GetCachedBoundsSafely();
    return std::ranges::any_of(senseGameEntity->NearbyDistanceInfos(), [&](const auto& other) {
        if (!other.gameEntity || other.gameEntity == &thing || other.IsFixed())
            return false;
        const Bounds box = other.gameEntity->GetCachedBoundsSafely();
        // The other's underside must be near this one's top and its centre above the box: a top at
        // 0.75 bears what begins at 0.80, but not what begins at 0.90.
        return std::abs(box.Min().y - below.Max().y) < gap && box.center.x > below.Min().x &&
            box.center.x < below.Max().x && box.center.z > below.Min().z && box.center.z < below.Max().z;
    });
}

// On its way to what is meant, a hand may need to be steered anew all the time.
bool LimbAim::IsSure() const
{
    // Each recorded push restarts chooseTime, but markTime runs on while the thing stays the same,
    // so constant steering delays sureness to twice doubtTime at most.
    return isClear || Time::Now() - chooseTime > doubtTime || Time::Now() - markTime > 2 * doubtTime;
}

void LimbAim::OnDrawGuides(bool isPicked)
{
    if (!isPicked)
        return;
    // These are the candidates of the last FindBest, which not every Update renews, so a thing may
    // be gone by now.
    for (const Fit& fit : fits)
        if (fit.thing)
            DebugLines::Line(limb, fit.thing->GetCachedBoundsSafely().center,
                fit.thing == meant ? Color::Green : Color::Yellow);
}

}
