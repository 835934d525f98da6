/*
 * Measures the gap between two props, or the height of one top over the other, turns it into
 * progress, and tells whether two missions contradict each other. A routine calls Measure only
 * when a prop has moved since the snapshots were taken; otherwise the stored snapshotProgress
 * serves again. Measure tries the bounding boxes first and searches the colliders only where the
 * boxes cannot tell. For conflicts, ConflictsWith matches the props of two missions by
 * CompareObjectives, then compares their ranges and locations. The design class fills a mission
 * from its settings and a chosen pair of objectives.
 */
#include "game/missions/kinds/MissionOffsetBetween.h"
#include "engine/rendering/DebugLines.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/hashtags/holding/AttacherHashtagFunc.h"
#include "game/missions/Wording.h"
#include "game/missions/kinds/MissionPickObject.h"
#include "game/player/Players.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/stories/play/StoryMission.h"

namespace game {

using enum SimpleNumberCompareMethod;
using Location = MissionOffsetBetweenRelativeLocation;

void MissionOffsetBetween::GameEntityPhysicsSnapshot::Take(GameEntity* gameEntity)
{
    // A null entity leaves an empty owner, and IsIdenticalTo then fails for whatever it is asked
    // about.
    owner = gameEntity;
    rigidbodyPositions.clear();
    rigidbodyRotations.clear();
    if (!gameEntity)
        return;
    for (const Rigidbody* body : gameEntity->PhysicsInfo().Rigidbodies()) {
        // A missing body still gets an entry, so that index i here stays index i in Rigidbodies().
        rigidbodyPositions.push_back(body ? body->Position() : Vec3::Zero);
        rigidbodyRotations.push_back(body ? body->Rotation() : Quat());
    }
    colliderBounds = gameEntity->PhysicsInfo().GetCachedColliderBounds(true);
}

bool MissionOffsetBetween::GameEntityPhysicsSnapshot::IsIdenticalTo(
    GameEntity* gameEntity, bool logInfo) const
{
    auto differs = [&](std::string_view pattern, const auto&... values) {
        if (logInfo)
            Log::Info(gameEntity, pattern, values...);
        return false;
    };
    if (!gameEntity || gameEntity != owner)
        return false;
    const auto& bodies = gameEntity->PhysicsInfo().Rigidbodies();
    for (size_t i = 0; i < std::min(bodies.size(), rigidbodyPositions.size()); ++i) {
        if (!bodies[i])
            continue;
        // The comparison is with the last measurement and not the last frame, so slow drift adds
        // up: at 0.0004 a frame along one axis, the third frame gives 0.0012, which is over 0.001.
        if (const Vec3 offset = bodies[i]->Position() - rigidbodyPositions[i]; IsOffsetTooLarge(offset))
            return differs("RB {0} offset ({1:f3}) is too large", bodies[i]->Name(), offset);
        if (const float angle = Angle(bodies[i]->Rotation(), rigidbodyRotations[i]);
            angle > MaxRotationDeltaAngle)
            return differs("RB {0} rotation delta angle ({1:f3}) is too large", bodies[i]->Name(), angle);
    }
    // The boxes can also show a change in props without rigidbodies, or in colliders that move
    // while their body rests.
    const Bounds& bounds = gameEntity->PhysicsInfo().GetCachedColliderBounds(true);
    const Vec3 moved = bounds.center - colliderBounds.center, grown = bounds.Size() - colliderBounds.Size();
    if (IsOffsetTooLarge(moved) || IsOffsetTooLarge(grown))
        return differs("Bounds has changed: center offset = {0:f3}, size offset = {1:f3}", moved, grown);
    return true;
}

bool MissionOffsetBetween::GameEntityPhysicsSnapshot::IsOffsetTooLarge(Vec3 offset)
{
    return std::max({std::abs(offset.x), std::abs(offset.y), std::abs(offset.z)}) > MaxPositionAxisOffset;
}

std::string MissionOffsetBetween::Description() const
{
    return Filled(descriptionFormat, TitleOf(xTarget.objective), TitleOf(yTarget.objective), compareValue);
}

void MissionOffsetBetween::ResetProgress()
{
    Mission::ResetProgress();
    delayedProgress = 0;
    // Else the next pass, which being enabled begins at once, would measure the props of the last test.
    xTarget.objective = yTarget.objective = MissionDesignChoiceOfObjectives::invalidObjective;
}

// What was there when the card began would have done it already, so he has to leave that first.
void MissionOffsetBetween::CountTwinBeside()
{
    GameEntity *thing = AchieverOf(xTarget.objective), *place = AchieverOf(yTarget.objective);
    // Only a place that a story mission supplied can be exchanged: this is the objective behind
    // it, and null for any other source.
    GameEntityObjective* brought =
        place && yTarget.objective->sourceMission && yTarget.objective->sourceMission->As<StoryMission>()
        ? yTarget.objective->ObjectiveFromSourceMission()
        : nullptr;
    if (!Players::IsPlayerEntity(thing) || !brought || brought->instance != place ||
        !thing->object->ActiveInHierarchy())
        return;
    const Bounds& box = thing->GetCachedBoundsSafely();
    const auto isTwin = [&](GameEntity* other) {
        return other && other != place && other->Merchandise() == place->Merchandise() &&
            other->GetCachedBoundsSafely().Overlaps(box);
    };
    const auto& all = GameEntityStorage::ActiveAll();
    const auto twin = std::ranges::find_if(all, isTwin);
    // The flag needs one pass without any twin in touch. If he starts at a twin, nothing happens;
    // once he steps away it turns true; when he then comes to a twin and is clear of the present
    // place, that twin replaces it in the story's objective.
    if (twin == all.end())
        hasLeftTwins = true;
    else if (hasLeftTwins && !place->GetCachedBoundsSafely().Overlaps(box))
        brought->instance = *twin;
}

void MissionOffsetBetween::OnFrame()
{
    Mission::OnFrame();
    // Must come before steadyPlace is set below, since it may change which entity the y objective
    // stands for.
    if (relativeLocation.locationType == Location::LocationType::Above && !HasCompleted())
        CountTwinBeside();
    GameEntity* thing = AchieverOf(xTarget.objective);
    // The place is handed to steadyPlace only where a prop, not a player, is to go above it. In
    // all other cases Keep gets null.
    const bool isToBearIt = relativeLocation.locationType == Location::LocationType::Above && thing &&
        !Players::IsPlayerEntity(thing);
    steadyPlace.Keep(isToBearIt ? AchieverOf(yTarget.objective) : nullptr);
}

void MissionOffsetBetween::OnDisable()
{
    hasLeftTwins = false;
    steadyPlace.Keep(nullptr);
    StopRoutine("Measure");
    // Empty snapshots match nothing, so the first pass after the next enabling measures anew and
    // does not reuse an old snapshotProgress.
    xPhysicsSnapshot.Take(nullptr);
    yPhysicsSnapshot.Take(nullptr);
}

Routine MissionOffsetBetween::LoopCalculateMissionCompleteProgress()
{
    while (true) {
        GameEntity *x = AchieverOf(xTarget.objective), *y = AchieverOf(yTarget.objective);
        // A missing objective counts as done, while an objective without an entity counts as not
        // begun.
        if (!xTarget.objective || !yTarget.objective) {
            delayedProgress = 1;
        } else if (!x || !y) {
            delayedProgress = 0;
        } else if (x->OwnerRoom() != y->OwnerRoom()) {
            // Whoever flees through a door has got away.
            delayedProgress = offsetType == OffsetType::Distance && compareMethod == GreaterOrEqual;
        } else if (x->object->ActiveInHierarchy() && y->object->ActiveInHierarchy()) {
            // While either prop is inactive this is not reached and the old progress stands. One
            // moved prop is enough to measure both again, and during the wait in Measure the old
            // progress stays too.
            if (!xPhysicsSnapshot.IsIdenticalTo(x, logInfo) || !yPhysicsSnapshot.IsIdenticalTo(y, logInfo))
                co_await Measure(x, y);
            else if (logInfo)
                Log::Info(this,
                    "X and Y is identical to physics snapshots. Use snapshot progress ({0}) and skip "
                    "calculation.",
                    snapshotProgress);
            delayedProgress = snapshotProgress;
        }
        // Each path must get here, else the loop would never give control back.
        co_await NextFrame();
    }
}

Routine MissionOffsetBetween::Measure(Ref<GameEntity> x, Ref<GameEntity> y)
{
    // Taken first: what comes to rest while the distance is worked out must be measured again.
    xPhysicsSnapshot.Take(x);
    yPhysicsSnapshot.Take(y);
    std::optional<float> reached = ProgressByBounds(
        x->PhysicsInfo().GetCachedColliderBounds(true), y->PhysicsInfo().GetCachedColliderBounds(true));
    // Checked before the wait, so that it belongs to the same pose as the snapshots.
    const bool isAtLocation = relativeLocation.CheckRelativeLocation(x, y);
    if (!reached) {
        const int firstFrame = Time::FrameCount();
        const float startTime = Time::Now();
        Routine search = x->PhysicsInfo().DistanceCalculator().DelayGetDistanceInfoTo(
            &y->PhysicsInfo(),
            [this](const ObjectDistance& found) { delayedSqrDistance = found.sqrDistance; },
            delayDistanceCalcMaxWaitTime, logInfo);
        co_await search;
        if (logInfo)
            Log::Info(this, "Waited {0} frames ({1:f2}s) to calculate distance.",
                Time::FrameCount() - firstFrame, Time::Now() - startTime);
        // If no distance below Unlimited came back, the progress stays 0.
        reached = 0;
        if (delayedSqrDistance < Unlimited) {
            const float distance = std::sqrt(delayedSqrDistance);
            reached = OffsetValueToMissionProgress(distance);
            if (logInfo)
                Log::Info(this, "{0} distance to {1} = {2:f2}, colliderProgress = {3:p1}", x, y, distance,
                    *reached);
        }
    }
    snapshotProgress = Clamp01(*reached);
    // With the weight 0.5, a gap progress of 0.6 becomes 0.8 at the right location and 0.3 at a
    // wrong one. Full progress thus needs both, unless the weight is 0 or 1.
    if (relativeLocation.locationType != LocationType::None)
        snapshotProgress = Lerp(snapshotProgress, isAtLocation, relativeLocationWeight);
}

std::optional<float> MissionOffsetBetween::ProgressByBounds(const Bounds& x, const Bounds& y) const
{
    if (offsetType == OffsetType::XTopToYTop) {
        // The height is signed, so it is negative while the top of x is below that of y. Boxes are
        // enough for it, and this branch gives an answer each time.
        const float height = x.Max().y - y.Max().y;
        const float reached = OffsetValueToMissionProgress(height);
        if (logInfo)
            Log::Info(this, "{0}.Top to {1}.Top, deltaHeight = {2:f2}, heightProgress = {3:p1}",
                AchieverOf(xTarget.objective), AchieverOf(yTarget.objective), height, reached);
        if (logInfo)
            for (const Bounds& box : {x, y})
                DebugLines::Box(
                    {{box.center.x, box.Max().y, box.center.z}, {box.extents.x, 0, box.extents.z}});
        return reached;
    }
    const float distance = BoundsUtility::Distance(x, y);
    const float reached = OffsetValueToMissionProgress(distance);
    // The boxes enclose the colliders, so the colliders are at least as far apart as the boxes. If
    // at least 2 is asked and the boxes are 3 apart, that is proof; if they are 1 apart, the
    // colliders must tell. For the other methods the boxes can only prove that the props are too
    // far apart. Progress 0 may also mean too near under Equal, hence the second test.
    const bool isDecided =
        compareMethod == GreaterOrEqual ? reached >= 1 : reached <= 0 && distance > compareValue;
    if (!isDecided)
        return std::nullopt;
    if (logInfo)
        Log::Info(this, "Use {0} ({1:f2}) and skip collider distance calc. Compare: {2} {3}",
            "boundsProgress", reached, compareMethod, compareValue);
    return reached;
}

std::optional<float> MissionOffsetBetween::CompareObjectives(const OffsetTarget& a, const OffsetTarget& b)
{
    GameEntity *x = AchieverOf(a.objective), *y = AchieverOf(b.objective);
    if (!x || !y)
        return std::nullopt;
    if (x == y)
        return 0;
    // For two parts of one player the answer is the greatest distance his anatomy allows.
    // Placeable entities are not judged by owner, so for them only the glue below can still give a
    // match.
    const Player* owner = x->IsPlaceable() || y->IsPlaceable() ? nullptr : Players::FindPlayerEntityOwner(x);
    if (owner && owner == Players::FindPlayerEntityOwner(y))
        return owner->AnatomyOfEntities().GetMaxDistanceBetween(x, y);
    auto isGlued = [](GameEntity* sticky, const GameEntity* other) {
        const auto* glue = sticky->TryGetHashtagFunction<AttacherHashtagFunc>();
        return glue && glue->HasAttached(other);
    };
    return isGlued(x, y) || isGlued(y, x) ? std::optional(0.0f) : std::nullopt;
}

bool MissionOffsetBetween::CheckConfliction(const List& prevMissions)
{
    if (FindMission<MissionOffsetBetween>(
            prevMissions, [this](const auto& prev) { return ConflictsWith(prev); }))
        return true;
    const auto* pick = FindMission<MissionPickObject>(
        prevMissions, [this](const auto& prev) { return HasConflictBetweenOffsetAndPick(*this, prev); });
    if (logInfo && pick)
        Log::Info(this,
            "{0} conflict with prev pick mission {1}. Reason: Offset between PlayerPart and PickTarget is "
            "too large.",
            *this, pick);
    return pick;
}

bool MissionOffsetBetween::ConflictsWith(const MissionOffsetBetween& prev) const
{
    // The slack is how much the two gaps may differ because the matched props are not quite the
    // same. If x can be 1.5 from its match and y is the very same prop, it is 1.5 + 0. Unless both
    // ends match, there is none.
    auto slackFor = [this](const OffsetTarget& x, const OffsetTarget& y) {
        const auto xSlack = CompareObjectives(xTarget, x), ySlack = CompareObjectives(yTarget, y);
        return xSlack && ySlack ? std::optional(*xSlack + *ySlack) : std::nullopt;
    };
    std::optional<float> slack = slackFor(prev.xTarget, prev.yTarget);
    // The earlier mission may name the same two props the other way round, so the pairs are tried
    // crosswise too.
    const bool isCrosswise = !slack;
    if (isCrosswise)
        slack = slackFor(prev.yTarget, prev.xTarget);
    if (!slack)
        return false;

    // A height that must be great and a distance that must be small speak of the same gap.
    const MissionOffsetBetween& distance = offsetType == OffsetType::Distance ? *this : prev;
    const MissionOffsetBetween& height = offsetType == OffsetType::Distance ? prev : *this;
    // Ranges of different types are compared only if the distance is not GreaterOrEqual and the
    // height not LessOrEqual. A great distance rules out no height, and a small height rules out
    // no distance.
    const bool areComparable = offsetType == prev.offsetType ||
        (distance.compareMethod != GreaterOrEqual && height.compareMethod != LessOrEqual);
    if (areComparable && RangeConflictsWith(prev, isCrosswise, *slack)) {
        if (logInfo)
            Log::Info(this, "{0} conflict with prev mission {1}. Reason: OffsetType and value ranges.", *this,
                prev);
        return true;
    }
    // Swapped props turn above into below, so the location is inverted before it is compared.
    auto asOtherSeesIt = [&](LocationType location) {
        return isCrosswise ? Location::InvertLocationType(location) : location;
    };
    const LocationType own = relativeLocation.locationType, other = prev.relativeLocation.locationType;
    if (Location::CheckConflictBetweenLocationTypes(own, asOtherSeesIt(other))) {
        if (logInfo)
            Log::Info(this,
                "{0} conflict with prev mission {1}. Reason: Conflict between locations {2} and {3}", *this,
                prev, own, other);
        return true;
    }
    // Where ranges could not be compared, each location is held against the offset the other
    // mission asks for. If this one wants x below y and the other wants the top of x at least so
    // far above that of y, they conflict.
    const bool conflicts = !areComparable &&
        (Location::CheckConflictBetweenLocationAndOffsetType(
             asOtherSeesIt(own), prev.offsetType, prev.compareMethod) ||
            Location::CheckConflictBetweenLocationAndOffsetType(
                asOtherSeesIt(other), offsetType, compareMethod));
    if (logInfo && conflicts)
        Log::Info(this, "{0} conflict with prev mission {1}. Reason: Conflict between location and offset.",
            *this, prev);
    return conflicts;
}

bool MissionOffsetBetween::RangeConflictsWith(
    const MissionOffsetBetween& prev, bool isCrosswise, float slack) const
{
    // Things that are so far apart in height are at least so far apart.
    auto methodOf = [&](const MissionOffsetBetween& mission) {
        const bool isAgainstDistance =
            mission.offsetType == OffsetType::XTopToYTop && offsetType != prev.offsetType;
        return isAgainstDistance ? GreaterOrEqual : mission.compareMethod;
    };
    SimpleNumberCompareMethod method = methodOf(*this);
    if (isCrosswise && offsetType == OffsetType::XTopToYTop && prev.offsetType == offsetType &&
        method != Equal)
        method = method == GreaterOrEqual ? LessOrEqual : GreaterOrEqual;
    // The slack widens this mission's own range: with 0.5, at most 1 becomes at most 1.5, and at
    // least 2 becomes at least 1.5. For Equal it is added to errorRange below. So only ranges that
    // stay apart even then count as a conflict.
    const float value = compareValue +
        (compareMethod == LessOrEqual             ? slack
                : compareMethod == GreaterOrEqual ? -slack
                                                  : 0);
    return MissionFloatComparer::HasConflictBetweenCompares(methodOf(prev), prev.compareValue,
        prev.errorRange, method, value, errorRange + (compareMethod == Equal ? slack : 0));
}

bool MissionOffsetBetween::HasConflictBetweenOffsetAndPick(
    const MissionOffsetBetween& missionOffset, const MissionPickObject& missionPick)
{
    if (missionOffset.compareMethod == LessOrEqual || !missionOffset.CanConflictWithOtherMissions() ||
        !missionPick.CanConflictWithOtherMissions())
        return false;
    const GameEntity* held = AchieverOf(missionPick.pickObjective);
    const GameEntity *x = AchieverOf(missionOffset.xTarget.objective),
                     *y = AchieverOf(missionOffset.yTarget.objective);
    // The held prop must be one end of the offset, and this is the other end. A null held prop is
    // turned away by the next test, which also wants the held prop to be no part of a player and
    // the other end to be one.
    const GameEntity* part = held == y ? x : held == x ? y : nullptr;
    const Player* player = held && part && !Players::FindPlayerEntityOwner(held)
        ? Players::FindPlayerEntityOwner(part)
        : nullptr;
    const PlayerObjectPicker* picker =
        player && player->ObjectsPicker() ? player->ObjectsPicker()->handRightPicker.Get() : nullptr;
    if (!picker || !picker->HandGameEntity())
        return false;
    // While the right hand holds the prop, the prop is taken to get no farther from the part than
    // the hand can. If the offset asks for at least 3 and the hand reaches 1.2, then at least 3 is
    // held against at most 1.2.
    const float reach = player->AnatomyOfEntities().GetMaxDistanceBetween(picker->HandGameEntity(), part);
    return MissionFloatComparer::HasConflictBetweenCompares(missionOffset.compareMethod,
        missionOffset.compareValue, missionOffset.errorRange, LessOrEqual, reach, 0);
}

class MissionOffsetBetweenDesign : public MissionKindDesign<MissionOffsetBetween>
{
public:
    std::shared_ptr<GameEntityObjectiveDesign> xObjectiveDesign = NewObjectiveDesign();
    std::shared_ptr<GameEntityObjectiveDesign> yObjectiveDesign = NewObjectiveDesign();
    MissionOffsetType offsetType = MissionOffsetType::Distance;
    SimpleNumberCompareMethod compareMethod = LessOrEqual;
    float compareValue = 0;
    float errorRange = 0.2f;
    float progressRange = 0.8f;
    Location::LocationType relativeLocationType = Location::LocationType::None;
    float holdTime = 0; ///< For so long it must be so to stay done, where that is enough; 0: as for others.
    LocalizedText descriptionFormat;

    MissionOffsetBetweenDesign()
        : MissionKindDesign(&descriptionFormat, {&xObjectiveDesign, &yObjectiveDesign})
    {}

    std::vector<std::string> GetBonusToStringForStoryTextParams() const override
    {
        return {ToText(compareValue)};
    }

protected:
    void SetupMissionByDesignChoice(
        MissionOffsetBetween& mission, const MissionDesignChoice& choice, bool) override
    {
        mission.offsetType = offsetType;
        mission.compareMethod = compareMethod;
        mission.compareValue = compareValue;
        mission.errorRange = errorRange;
        mission.progressRange = progressRange;
        mission.relativeLocation.locationType = relativeLocationType;
        if (holdTime > 0)
            mission.overrideCompleteCountDown.countDownTime = holdTime;
        mission.descriptionFormat = descriptionFormat;
        // Any other choice holds no pair. The settings above are then already copied, but the
        // targets stay as they were.
        const auto* pair = dynamic_cast<const MissionDesignChoiceOfObjectives*>(&choice);
        if (!pair)
            return Log::Warning(
                this, "{0} is not {1}, cannot setup x/y targets.", choice, "MissionDesignChoiceOfObjectives");
        // Index 0 is x and 1 is y, in the order in which the constructor lists their designs.
        mission.xTarget.objective = pair->GetObjectiveAt(0);
        mission.yTarget.objective = pair->GetObjectiveAt(1);
    }

    DESCRIBE(MissionOffsetBetweenDesign, MissionKindDesign,
        (xObjectiveDesign, yObjectiveDesign, offsetType, compareMethod, compareValue, errorRange,
            progressRange, relativeLocationType, holdTime, descriptionFormat))
};

}
