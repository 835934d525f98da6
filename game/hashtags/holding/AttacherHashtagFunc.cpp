/*
 * Glues a prop to its nearest neighbours, with one attacher for each hashtag, and shows the
 * joints. AttachToNearest does the pairing: it adjusts the number of attachers, collects the
 * neighbours in order of distance and joins them one to one. CheckAttachCount runs on a timer and
 * calls it only when something no longer fits, such as a joint that OnPhysicsStep has broken. The
 * display components at the end read the resulting dictionary after each frame and keep one copy
 * for each live joint.
 */
#include "game/hashtags/holding/AttacherHashtagFunc.h"
#include "engine/maths/Sort.h"
#include "engine/rendering/DebugLines.h"
#include "engine/rendering/LineRenderer.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/player/hands/RigidbodyAttacher.h"

namespace game {

// What one search found out about a neighbour. The pointers are plain, so it is meant to be used
// only within the same call of AttachToNearest. The bodies are those of the two closest colliders.
struct AttacherHashtagFunc::NearbyEntityInfo
{
    GameEntity* gameEntity;
    float sqrDistance;
    Rigidbody *selfBody, *targetBody;
    Vec3 closestSelfPoint;
};

// Goes by the dictionary, which only AttachToNearest and DetachAll rewrite. A neighbour whose
// joint broke in OnPhysicsStep therefore still counts until the next of these calls.
bool AttacherHashtagFunc::HasAttached(const GameEntity* gameEntity) const
{
    return gameEntity && std::ranges::any_of(attacherByEntityDict, [&](const auto& entry) {
        return entry.first.Get() == gameEntity;
    });
}

void AttacherHashtagFunc::AttachToNearest()
{
    if (!MyEntity())
        return;
    // An unfunctional prop wants 0 attachers, so all its joints are given up here.
    KeepAttachers(IsUnfunctional() ? 0 : TagAmount());
    attacherByEntityDict.clear();
    // A prop that finds nobody looks again twice a second.
    static std::vector<NearbyEntityInfo> nearby;
    // All props share this buffer to spare allocations. It has to be emptied first, and
    // AttachToNearest must not be entered again while the loop below still reads it.
    nearby.clear();
    if (!attachers.empty())
        FindNearbyEntities(nearby);
    if (logInfo && !attachers.empty())
        Log::Info(
            this, "Try to setup {0} attachers with {1} entities nearby.", attachers.size(), nearby.size());
    // The first attacher gets the nearest neighbour, the second the next one. With three attachers
    // and two neighbours the third is detached, and CheckAttachCount will find that gap and search
    // again.
    for (size_t i = 0; i < attachers.size(); ++i) {
        const NearbyEntityInfo* target = i < nearby.size() ? &nearby[i] : nullptr;
        if (logInfo && target)
            Log::Info(this, "[{0}] nearest entity = {1}, closest rigidbody = {2}", i, *target->gameEntity,
                *target->targetBody);
        if (logInfo)
            Log::Info(this, "[{0}] attacher target = {1}", i, target ? target->gameEntity : nullptr);
        if (target)
            Attach(*attachers[i], *target);
        else
            attachers[i]->Detach();
    }
    AttachersChanged.Raise(this);
}

void AttacherHashtagFunc::CheckAttachCount()
{
    // An attacher without a body has either lost its neighbour or never found one.
    const auto gap = std::ranges::find_if(attachers,
        [](const RigidbodyAttacher* attacher) { return !attacher || !attacher->AttachedRigidbody(); });
    const bool hasGap = gap != attachers.end();
    if (logInfo && hasGap)
        Log::Info(this, "Found null AttachedRigidbody in attacher {0}, will AttachToNearest.", *gap);
    // A neighbour may have been given a hashtag that forbids gluing since it was attached. Entries
    // whose entity is gone are passed over.
    const bool holdsTheWrongOne = std::ranges::any_of(attacherByEntityDict,
        [this](const auto& entry) { return entry.first && !IsAttachable(*entry.first); });
    // MyEntity has to be tested first, because IsUnfunctional uses it unchecked. If a prop with
    // two attachers becomes unfunctional, 0 differs from 2 and the pairing is done again, which
    // removes both.
    const int wanted = MyEntity() && !IsUnfunctional() ? TagAmount() : 0;
    if (hasGap || holdsTheWrongOne || wanted != std::ssize(attachers))
        AttachToNearest();
}

// The attachers themselves stay in the list, so as long as the timer runs the next
// CheckAttachCount sees gaps and glues the prop again.
void AttacherHashtagFunc::DetachAll()
{
    if (attachers.empty())
        return;
    for (RigidbodyAttacher* attacher : attachers)
        if (attacher)
            attacher->Detach();
    attacherByEntityDict.clear();
    AttachersChanged.Raise(this);
}

void AttacherHashtagFunc::OnEnableCompleted(bool infoHasChanged)
{
    // Before its start it isn't in its place yet.
    if (HasStarted() && !infoHasChanged)
        AttachToNearest();
    CallEvery("CheckAttachCount", attachCountCheckInterval);
}

void AttacherHashtagFunc::OnDisable()
{
    HashtagFuncForSingle::OnDisable();
    CancelCalls("CheckAttachCount");
}

// What has been put elsewhere would drag its neighbours after it, or shoot back to them.
void AttacherHashtagFunc::OnPhysicsStep()
{
    // The joint is measured by the gap between its two anchors. Only the attacher's hold is given
    // up here; finding a new neighbour is left to the next CheckAttachCount.
    for (RigidbodyAttacher* attacher : attachers)
        if (const Joint* joint = attacher ? attacher->AttachJoint() : nullptr;
            joint && Distance(joint->AnchorWorld(), joint->ConnectedAnchorWorld()) > maxDistanceToAttach)
            attacher->Detach();
}

// Needs MyEntity, so callers must have tested it.
bool AttacherHashtagFunc::IsUnfunctional() const
{
    return MyEntity()->HashtagContainer()->ContainsAnyHashtagIn(
        unfunctionalHashtags, HashtagCompareMethod::Instance);
}

// The prop itself has to be ruled out, for at a distance of 0 it would be its own nearest
// neighbour.
bool AttacherHashtagFunc::IsAttachable(GameEntity& gameEntity) const
{
    return gameEntity.isPlaceable && &gameEntity != MyEntity() &&
        !gameEntity.HashtagContainer()->ContainsAnyHashtagIn(
            notAttachableHashtags, HashtagCompareMethod::Instance);
}

// Empty entries go first, so that the count is right. Surplus attachers are taken from the end,
// where the farther neighbours are, and are detached before they are destroyed.
void AttacherHashtagFunc::KeepAttachers(int wanted)
{
    std::erase(attachers, nullptr);
    for (; std::ssize(attachers) > wanted; attachers.pop_back()) {
        attachers.back()->Detach();
        Destroy(attachers.back());
    }
    while (std::ssize(attachers) < wanted) {
        RigidbodyAttacher* attacher = object->Add<RigidbodyAttacher>();
        // All attachers share this transform as their waypoint, which is why Attach moves it
        // before each new joint.
        attacher->attachWaypoint = transform;
        attacher->anchorDistanceToAttachPos = anchorDistanceToAttachPos;
        attachers.push_back(attacher);
    }
}

/// The nearest first, and only those with a body at both ends.
void AttacherHashtagFunc::FindNearbyEntities(std::vector<NearbyEntityInfo>& nearby) const
{
    const float sqrReach = maxDistanceToAttach * maxDistanceToAttach;
    const Bounds ownBounds = MyEntity()->GetBoundsSafely(); // It may have come here in this very step.
    for (GameEntity* other : GameEntityStorage::ActiveAll()) {
        if (!other || !IsAttachable(*other))
            continue;
        // A cheap test before the exact one between colliders. With a reach of 0.1 the limit is
        // 0.01: bounds 0.05 apart pass with 0.0025, but if the colliders turn out to be 0.2 apart,
        // 0.04 rules the neighbour out below.
        if (BoundsUtility::SqrDistance(ownBounds, other->GetCachedBoundsSafely()) > sqrReach) {
            if (logInfo)
                Log::Info(this, "{0} is too far by bounds distance check.", *other);
            continue;
        }
        const ObjectDistance gap =
            MyEntity()->PhysicsInfo().DistanceCalculator().GetDistanceInfoTo(&other->PhysicsInfo());
        if (gap.sqrDistance <= sqrReach && gap.selfCollider->Body() && gap.otherCollider->Body())
            nearby.push_back(
                {other, gap.sqrDistance, gap.selfCollider->Body(), gap.otherCollider->Body(), gap.selfPoint});
    }
    // Neighbours at equal distances keep their order, so that repeated searches don't swap them
    // between attachers and remake joints for nothing.
    StableSort(nearby, [](const auto& a, const auto& b) { return a.sqrDistance < b.sqrDistance; });
}

void AttacherHashtagFunc::Attach(RigidbodyAttacher& attacher, const NearbyEntityInfo& target)
{
    // An attacher that already holds the right body keeps its joint undisturbed, and only its
    // dictionary entry, cleared by AttachToNearest, is written again.
    if (attacher.AttachedRigidbody() != target.targetBody) {
        attacher.Detach();
        // The connected body and the position have to be set before Attach, so that the joint is
        // made from the right body at the point nearest to the neighbour.
        attacher.jointConnectedBody = target.selfBody;
        transform->Position(target.closestSelfPoint);
        attacher.Attach(target.targetBody);
        // What stands on the other would topple into it.
        if (Joint* joint = attacher.AttachJoint())
            joint->CollideConnected(true);
    }
    attacherByEntityDict.emplace_back(target.gameEntity, &attacher);
}

/// Base of what shows one copy of the template beside it for each joint of a glued prop.
class AttacherHashtagDisplay : public Component
{
public:
    using Requires = Classes<TemplateSpawner>;

    Ref<AttacherHashtagFunc> attacherHashtagFunc; ///< None: the one above it.

    void OnStart() override
    {
        if (!attacherHashtagFunc)
            attacherHashtagFunc = GetAbove<AttacherHashtagFunc>();
    }

    // Copies are used again from frame to frame and belong to a place in the order, not to a
    // certain joint. When three joints become two, the first two copies are shown anew and the
    // third is destroyed; without a function to read from, all of them go.
    void OnAfterFrame() override
    {
        size_t shown = 0;
        if (attacherHashtagFunc)
            for (const auto& [neighbour, attacher] : attacherHashtagFunc->AttacherByEntityDict()) {
                if (!attacher || !attacher->AttachJoint() || !attacher->jointConnectedBody)
                    continue;
                if (shown == copies.size())
                    copies.push_back(Get<TemplateSpawner>()->Spawn());
                if (SceneObject* copy = copies[shown++])
                    Show(*attacher, *copy);
            }
        for (; copies.size() > shown; copies.pop_back())
            Destroy(copies.back());
    }

protected:
    // Called only for an attacher that has both a joint and a connected body, so overrides may use
    // these without a test.
    virtual void Show(const RigidbodyAttacher& attacher, SceneObject& copy) const = 0;

private:
    std::vector<Ref<SceneObject>> copies;

    DESCRIBE(AttacherHashtagDisplay, Component, (attacherHashtagFunc))
};

/// A blob of glue where each joint begins, facing away from the prop, and smaller on a crab than on a sofa.
class AttacherHashtagJointShapes : public AttacherHashtagDisplay
{
    void Show(const RigidbodyAttacher& attacher, SceneObject& copy) const override
    {
        // The connected anchor is the end on the prop's own side, since Attach made the prop's
        // body the connected one.
        const Vec3 anchor = attacher.InfoOfAttach()->ConnectedAnchorWorldPosition();
        copy.transform->PositionAndRotation(
            anchor, Quat::Look(anchor - attacher.jointConnectedBody->WorldCentreOfMass()));
        constexpr float large = 0.7f, least = 0.4f;
        if (GameEntity* prop = GameEntity::GetFrom(attacher.jointConnectedBody.Get())) {
            // The smallest side decides: 0.35 gives a scale of 0.5, 0.1 would give 0.14 and is
            // raised to 0.4, and from 0.7 upwards it stays at 1.
            const Vec3 size = prop->GetCachedBoundsSafely().Size();
            copy.transform->LocalScale(
                Vec3::One * Clamp(std::min({size.x, size.y, size.z}) / large, least, 1));
        }
    }

    DESCRIBE(AttacherHashtagJointShapes, AttacherHashtagDisplay, ())
};

/// A thread of glue across each joint.
class AttacherHashtagLine : public AttacherHashtagDisplay
{
public:
    bool logInfo = false;

private:
    void Show(const RigidbodyAttacher& attacher, SceneObject& copy) const override
    {
        const RigidbodyAttacher::AttachInfo& joint = *attacher.InfoOfAttach();
        // Runs from the anchor on the prop to the one on its neighbour. A copy without a
        // LineRenderer is left as it is.
        if (const Ref<LineRenderer> line = copy.Get<LineRenderer>())
            line->Points(std::array{joint.ConnectedAnchorWorldPosition(), joint.TargetAnchorWorldPosition()});
        if (logInfo && attacher.attachWaypoint)
            DebugLines::Line(attacher.attachWaypoint->Position(), joint.TargetAnchorWorldPosition());
    }

    DESCRIBE(AttacherHashtagLine, AttacherHashtagDisplay, (logInfo))
};

}
