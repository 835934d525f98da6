/*
 * Lets a prop walk by steering an unseen walker and having the prop's heaviest rigidbody follow
 * it. OnStart builds the link between the two; from then on OnFrame reads the hashtag's state
 * machine and switches the pair on or off through Walkable. Changes of scale or hashtags arrive as
 * events and set sizes, reach and speeds anew. Two shared numbers, speedScale and
 * followStrengthScaleByGrounded, are handed out once and afterwards only have their value
 * rewritten. As long as InitializeFollower has found no body, HasInitalized is false and OnFrame
 * keeps the walker off.
 */
#include "framework/motion/bodies/RigidbodyFollow.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityScaler.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/entities/sensing/GameEntityScaleEventTrigger.h"
#include "game/hashtags/walk/WalkHashtagFunc.h"
#include "game/hashtags/walk/WalkHashtagSettings.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/locomotion/crawlers/CrawlerKeepUpWith.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

static float Smallest(Vec3 v) { return std::min({v.x, v.y, v.z}); }
static float Largest(Vec3 v) { return std::max({v.x, v.y, v.z}); }

/// Pairs a prop with an unseen ball that does the walking. The prop follows the ball by pushes, and the ball
/// never strays far from the prop, so each can drag the other along.
class WalkHashtagWalkerController : public Component
{
public:
    Ref<WalkHashtagFunc> walkHashtagFunc;
    Ref<StickyWalker> walker; ///< Its object leaves the prop, and lives beside it.
    Ref<CrawlerKeepUpWith> crawlerKeepUpWith;
    Ref<SphereCollider> walkerSphereCollider;
    bool logInfo = false;

    GameEntity* MyEntity() const { return walkHashtagFunc->MyEntity(); }
    const WalkHashtagSettings::WalkerSettings& Settings() const
    {
        return walkHashtagFunc->Settings()->walker;
    }
    // The follower doubles as the flag. It exists once OnStart has found a rigidbody, so a prop
    // without one stays uninitialized.
    bool HasInitalized() const { return entityRigidbodyFollow; }

    bool Walkable() const { return walkable.value_or(false); }
    void Walkable(bool value)
    {
        // An empty walkable equals neither true nor false, so the first call gets through even
        // with false and switches the walker off. Later calls with the same value stop here, which
        // lets OnFrame call this every frame.
        if (std::exchange(walkable, value) == value || !walker)
            return;
        if (value) {
            // The prop is moved first, because the overlaps must be gathered at the place where it
            // will start to walk.
            GetOutOfFurniture();
            CheckOverlappedObjects();
        }
        // Switching off goes over the list that was gathered at switching on, so the same pairs
        // collide again.
        IgnoreOverlappedObjects(value);
        // The prop may have been carried to another room.
        if (value)
            PutWalkerBesideEntity();
        walker->object->Active(value);
        if (entityRigidbodyFollow)
            entityRigidbodyFollow->Enabled(value);
        // This comes last because TeleportWalkerToEntity does nothing while the walker's object is
        // inactive.
        if (value)
            TeleportWalkerToEntity();
    }

    bool CrawlerCanClimbWall() const
    {
        return walker && walker->Crawler() && !walker->Crawler()->lockGroundNormal;
    }
    void CrawlerCanClimbWall(bool value)
    {
        Crawler* crawler = walker ? walker->Crawler().Get() : nullptr;
        if (!crawler)
            return;
        crawler->lockGroundNormal = !value;
        // A crawler that stops climbing may still hold the normal of a wall. It is given the same
        // ground collider and point again, but with the normal facing up.
        if (!value && crawler->GroundNormal() != Vec3::Up)
            crawler->UpdateGroundInfo(crawler->GroundCollider(), crawler->GroundPoint(), Vec3::Up);
    }

    void TeleportWalkerToEntity()
    {
        if (!walker || !walker->EnabledAndActive() || !HasInitalized() || !walkerSphereCollider)
            return;
        Quat rotation = entityRigidbodyFollow->transform->Rotation();
        if (!CrawlerCanClimbWall()) {
            // Without climbing the walker stands upright, so only the heading of the prop's
            // rotation is kept. A prop that points straight up or down has no heading on the plane
            // and gets the default rotation.
            const Vec3 ahead = ProjectOnPlane(rotation * Vec3::Forward, Vec3::Up);
            rotation = ahead == Vec3::Zero ? Quat() : Quat::Look(ahead);
        }
        // Solves for the walker position that lays the waypoint on the body's origin. With the
        // waypoint 0.3 above the walker and the origin at height 0.5, an upright walker goes to
        // height 0.2. This counts on the walker's scale being one.
        const Vec3 position =
            entityRigidbodyFollow->MyWorldOrigin() - rotation * entityFollowWaypoint->LocalPosition();
        walker->Crawler()->TeleportTo(position, rotation, false);
        // The teleport laid its heading onto the ground that it had before.
        walker->Crawler()->DirForward(rotation * Vec3::Forward);
    }

    /// What is caught in the middle of something that doesn't move would only be pressed into the floor.
    void GetOutOfFurniture() const
    {
        GameEntity* entity = MyEntity();
        if (!entity)
            return;
        // The probe is a small sphere in the middle, with a quarter of the smallest side as its
        // radius, so touching something at the edge doesn't count. A box of 0.4 by 0.2 by 1 is
        // probed with 0.05.
        const Bounds box = entity->GetBoundsSafely();
        const auto around =
            Physics::OverlapSphere(box.center, 0.25f * Smallest(box.Size()), {Settings().overlapCheckMask});
        const bool isCaught = std::ranges::any_of(around, [&](const Collider* part) {
            // Colliders without a body are passed over, and so are the prop's own kinematic parts.
            return part->Body() && part->Body()->Kinematic() && GameEntity::GetFrom(part) != entity;
        });
        // The target is the bottom of the box where the prop already is, so any change of place is
        // up to the teleporter.
        if (isCaught)
            GameEntityTeleporter::Instance()->TeleportGameEntity(
                entity, BoundsUtility::GetBottomCenter(box), TeleportReason::Placement);
    }

    /// Finds what the prop stands in, where the ball would otherwise be stuck.
    void CheckOverlappedObjects()
    {
        // Clearing forgets which pairs were ignored, so IgnoreOverlappedObjects(false) has to run
        // before this does. Walkable keeps that order by switching off between two starts.
        overlappedColliders.clear();
        if (!MyEntity())
            return;
        const Bounds bounds = MyEntity()->GetBoundsSafely();
        const Vec3 size = bounds.Size() * Settings().entityBoundsScaleForOverlapCheck;
        for (Collider* collider : Physics::OverlapBox(bounds.center, size, {}, {Settings().overlapCheckMask}))
        {
            GameEntity* other = GameEntity::GetFrom(collider->Body());
            if (other == MyEntity() || collider == walkerSphereCollider.Get())
                continue;
            // One touched part brings in all colliders of its prop, or the ball could get free of
            // that part and hit the next. A prop touched at two parts is listed twice, which only
            // sets the same pairs to the same value again.
            if (other)
                std::ranges::copy(other->PhysicsInfo().Colliders(), std::back_inserter(overlappedColliders));
            else
                overlappedColliders.push_back(collider);
        }
    }

    void IgnoreCollisionBetweenWalkerAndCollider(Collider* collider, bool ignore)
    {
        if (collider && walkerSphereCollider)
            Physics::IgnorePair(walkerSphereCollider, collider, ignore);
    }
    void IgnoreCollisionBetweenWalkerAndEntity(GameEntity* entity, bool ignore)
    {
        if (entity)
            for (Collider* collider : entity->PhysicsInfo().Colliders())
                IgnoreCollisionBetweenWalkerAndCollider(collider, ignore);
    }
    void IgnoreCollisionBetweenWalkerAndMyEntity(bool ignore)
    {
        IgnoreCollisionBetweenWalkerAndEntity(MyEntity(), ignore);
        // The count is kept so that IgnoreNewColliders can tell whether a later pass found a
        // different number.
        ignoredColliders = MyEntity() ? MyEntity()->PhysicsInfo().Colliders().size() : 0;
    }

    void OnCreate() override
    {
        // The limits are noted before HandleScaleChanged overwrites them, since each later size is
        // worked out from these and not from the last result.
        if (crawlerKeepUpWith) {
            defaultKeepUpMaxDeltaAngle = crawlerKeepUpWith->maxDeltaAngle;
            defaultKeepUpMaxDeltaDistance = crawlerKeepUpWith->maxDeltaDistance;
        }
        if (walker && MyEntity())
            walker->Name(walker->Name() + " of " + MyEntity()->Name());
        PutWalkerBesideEntity();
        // Its body may have been counted as the prop's while the room wasn't shown.
        if (MyEntity())
            MyEntity()->PhysicsInfo().Refresh();
    }

    void OnEnable() override
    {
        // The container is remembered so that OnDisable unsubscribes from the very one that was
        // subscribed to here.
        if ((container = MyEntity() ? MyEntity()->HashtagContainer() : nullptr))
            container->HashtagsChanged.Add(this, &WalkHashtagWalkerController::HandleHashtagsChanged);
        // On the first enabling there is no follower yet and OnStart does this work. Later ones
        // catch up with hashtags that changed while nobody was listening.
        if (HasInitalized())
            HandleHashtagsChanged(container);
    }

    void OnStart() override
    {
        if (!walker || !MyEntity())
            return;
        // All three scalers hold the same number, so one write in UpdateSpeed reaches forward,
        // sideward and turning speed.
        for (NumberScaler* scaler :
            {&walker->forwardSpeedScaler, &walker->turnSpeedScaler, &walker->sidewardSpeedScaler})
            scaler->AddNumber(speedScale);
        constexpr float secondsBetweenLooksAtScale = 0.25f;
        auto* scaleTrigger = object->Add<GameEntityScaleEventTrigger>();
        scaleTrigger->Actor(MyEntity());
        scaleTrigger->UpdateInterval(secondsBetweenLooksAtScale);
        scaleTrigger->onScaleChanged.Add(this, &WalkHashtagWalkerController::HandleScaleChanged);
        // The follower must exist before HandleScaleChanged, which returns at once without it.
        InitializeFollower();
        HandleScaleChanged();
        UpdateWallClimbing();
        IgnoreCollisionBetweenWalkerAndMyEntity(true);
        // Settles Walkable at once, so that the walker is not left active until the next frame.
        OnFrame();
    }

    void OnFrame() override
    {
        const WalkHashtagFsmController* states = walkHashtagFunc->FsmController();
        const WalkHashtagStateType state =
            states ? states->CurrentStateType() : WalkHashtagStateType::Unfunctional;
        // A prop that can climb may be standing on a wall, so with this setting the walker keeps
        // holding it in Stand too. Other props are let go as soon as they stop walking.
        const bool clings = Settings().enableWalkerInStandStateIfCanClimbWall && CrawlerCanClimbWall();
        Walkable(HasInitalized() &&
            (state == WalkHashtagStateType::Walk || (state == WalkHashtagStateType::Stand && clings)));
        // The bool becomes 1 or 0. Off the ground the factor is 0, and the follower's strength is
        // scaled down with it.
        followStrengthScaleByGrounded->value = walker && walker->Crawler()->IsGrounded();
    }

    void OnDisable() override
    {
        Walkable(false);
        if (container)
            container->HashtagsChanged.Remove(this, &WalkHashtagWalkerController::HandleHashtagsChanged);
    }

    void OnDestroy() override
    {
        // The walker no longer hangs under the prop once OnCreate has run, so it wouldn't be
        // destroyed along with it. The waypoint is a child of the walker and goes too.
        if (walker && WasCreated())
            Destroy(walker->object);
        Destroy(entityRigidbodyFollow);
    }

private:
    void PutWalkerBesideEntity()
    {
        if (!walker)
            return;
        // Without a prop the current room becomes the parent, and without a room the walker has
        // none.
        Room* room = MyEntity() ? nullptr : RoomStorage::CurrentRoomInScene();
        walker->object->SetParent(MyEntity() ? MyEntity()->object->Parent() : room ? room->object : nullptr);
        // Set after the new parent, because UpdateWalkerSize already multiplies the prop's scale
        // into the radius and the seat. Any scale left here would count twice.
        walker->transform->LocalScale(Vec3::One);
    }

    void IgnoreOverlappedObjects(bool ignore)
    {
        for (Collider* collider : overlappedColliders)
            IgnoreCollisionBetweenWalkerAndCollider(collider, ignore);
    }

    void InitializeFollower()
    {
        // Of several bodies the heaviest is driven, and the others are not given a follower.
        Rigidbody* body = MyEntity()->PhysicsInfo().GetRigidbodyWithMaxMass();
        if (!body)
            return;
        entityFollowWaypoint = SceneObject::Make("follow wp", walker->object)->transform;
        RigidbodyFollow& follow = *(entityRigidbodyFollow = body->object->Add<RigidbodyFollow>());
        // The follower waits until Walkable(true) enables it together with the walker.
        follow.Enabled(false);
        follow.target = entityFollowWaypoint;
        follow.positionSmoothTime = Settings().followPosSmoothTime;
        follow.rotationSmoothTime = Settings().followRotSmoothTime;
        follow.autoKinematicOnFullStrength = false;
        follow.strengthScale.AddNumber(followStrengthScaleByGrounded);
        // Measure also fills the unscaled sizes that UpdateWalkerSize needs, so it must run before
        // the first HandleScaleChanged.
        follow.myOrigin = Measure(*body);
        if (crawlerKeepUpWith) {
            crawlerKeepUpWith->target = body->transform;
            crawlerKeepUpWith->targetPoint = follow.myOrigin;
        }
    }

    /// Takes the size of the prop as it is at scale 1, and gives the body's middle in its own space.
    Vec3 Measure(Rigidbody& body)
    {
        GameEntity& entity = *MyEntity();
        const float scale = entity.Scaler().GetUniformScale();
        Bounds bounds;
        float overhang = 0;
        // With a single body the template's mesh bounds serve, already in local space; only their
        // extents are brought to the current scale. Otherwise the colliders are measured in the
        // world, and the centre is taken back into the body's space.
        if (entity.merchandise && entity.PhysicsInfo().Rigidbodies().size() == 1) {
            bounds = entity.merchandise->TemplateMeshRendererBounds();
            bounds.extents *= scale;
        } else {
            bounds = ObjectPhysicsInfo(body.transform).GetColliderBounds(true);
            // How much longer the whole prop is than its main body. The walker needs that much
            // more leeway before it counts as too far away.
            overhang =
                std::max(Largest(entity.GetCachedBoundsSafely().Size()) - Largest(bounds.Size()), 0.0f);
            bounds.center = body.transform->PointToLocal(bounds.center);
        }
        if (scale > 1e-4f) {
            // Extents of 0.4, 0.2 and 0.6 at scale 2 give a radius of 0.2 / 2 = 0.1 and, without
            // overhang, a bonus distance of (0.6 - 0.2) / 2 = 0.2. Dividing by a scale near zero
            // would blow these up, hence the check above.
            unscaledColliderRadius = Smallest(bounds.extents) / scale;
            unscaledHeight = bounds.extents.y / scale;
            unscaledBonusMaxDeltaDistance =
                (overhang + Largest(bounds.extents) - Smallest(bounds.extents)) / scale;
        } else {
            unscaledHeight = unscaledColliderRadius = Settings().colliderMinRadius;
            Log::Warning(&entity, "GameEntity Scale is too small {0}, {1} cannot be calculated.", scale,
                "unscaledColliderRadius");
        }
        return bounds.center;
    }

    void HandleScaleChanged()
    {
        if (!HasInitalized())
            return;
        const bool isRotatable = IsRotatable();
        if (logInfo)
            Log::Info(this, "{0} rotatable = {1}", *MyEntity(), isRotatable);
        // UpdateWalkerSize reads followRotation to choose the seat, so it is set before that call.
        entityRigidbodyFollow->followRotation = isRotatable;
        // No two rotations are more than 180 degrees apart, so this limit never trips for a prop
        // that isn't turned along.
        if (crawlerKeepUpWith)
            crawlerKeepUpWith->maxDeltaAngle = isRotatable ? defaultKeepUpMaxDeltaAngle : 180;
        UpdateWalkerSize();
        UpdateSpeed();
    }

    bool IsRotatable() const
    {
        GameEntity& entity = *MyEntity();
        const Vec3 half = entity.merchandise
            ? entity.merchandise->TemplateMeshRendererBounds().extents * entity.Scaler().GetUniformScale()
            : entity.GetCachedBoundsSafely().extents;
        // Compares the two horizontal sides only; height counts in the radius instead. Half sizes
        // of 0.6 and 0.15 give a ratio of 4. The floor of 1e-4 keeps a flat prop from dividing by
        // zero.
        const float ratio = std::max({half.x, half.z, 1e-4f}) / std::max(std::min(half.x, half.z), 1e-4f);
        const size_t bodies = entity.PhysicsInfo().Rigidbodies().size();
        const float maxRadius = Settings().rotatableMaxPropRadius,
                    maxRatio = Settings().rotatableMaxTemplateSizeRatio;
        const bool byBodies = bodies == 1 || Settings().rotatableForMultiRigidbodies;
        const bool byRadius = half.Length() <= maxRadius, byRatio = ratio <= maxRatio;
        if (logInfo) {
            Log::Info(this, "Rotatable by RigidbodiesCount = {0}. count = {1}", byBodies, bodies);
            Log::Info(this, "Rotatable by PropRadius = {0}. radius = {1:f2} (max = {2})", byRadius,
                half.Length(), maxRadius);
            Log::Info(
                this, "Rotatable by SizeRatio = {0}. ratio = {1:f2} (max = {2})", byRatio, ratio, maxRatio);
        }
        // All three tests must pass. A prop that is too big, too long for its width or made of
        // several bodies keeps its own rotation, unless the settings allow for many bodies.
        return byBodies && byRadius && byRatio;
    }

    void UpdateWalkerSize()
    {
        const float scale = MyEntity()->Scaler().GetUniformScale();
        // Tiny props still get a ball of at least the minimum radius.
        const float radius = std::max(scale * unscaledColliderRadius, Settings().colliderMinRadius);
        // What is held upright is carried at its own height: at the ball's it would be ground into the floor.
        const Vec3 seat = Vec3::Up *
            (entityRigidbodyFollow->followRotation ? std::max(scale * unscaledHeight, radius) : radius);
        // At scale 2, with an unscaled radius of 0.1 and height of 0.3, the ball's radius is 0.2.
        // The waypoint then sits at 0.6 if rotation is followed, and at 0.2 if not.
        entityFollowWaypoint->LocalPositionAndRotation(seat, {});
        if (walkerSphereCollider) {
            walkerSphereCollider->Radius(radius);
            // Raising the centre by the radius puts the bottom of the ball at the walker's origin,
            // whatever its size.
            walkerSphereCollider->Centre(Vec3::Up * radius);
        }
        if (crawlerKeepUpWith) {
            crawlerKeepUpWith->targetRefPoint = seat;
            // Long props get more leeway: a default of 0.2 with a bonus of 0.2 at scale 2 allows
            // 0.6.
            crawlerKeepUpWith->maxDeltaDistance =
                defaultKeepUpMaxDeltaDistance + scale * unscaledBonusMaxDeltaDistance;
        }
    }

    void UpdateSpeed()
    {
        const auto amount = float(walkHashtagFunc->TagAmount());
        // Tag amount and prop size are separate factors, while the follower's speed limits below
        // depend on the tag amount alone.
        speedScale->value = Settings().speedScaleByTagAmount.Evaluate(amount) *
            Settings().speedScaleByPropRadius.Evaluate(MyEntity()->GetSizeRadius());
        MyEntity()->HashtagStates().WalkSpeedScale(speedScale->value);
        if (!entityRigidbodyFollow)
            return;
        entityRigidbodyFollow->positionMaxSpeed = Settings().followPosMaxSpeedByTagAmount.Evaluate(amount);
        entityRigidbodyFollow->rotationMaxSpeed = Settings().followRotMaxSpeedByTagAmount.Evaluate(amount);
    }

    void UpdateWallClimbing()
    {
        CrawlerCanClimbWall(
            container->ContainsAnyHashtagIn(Settings().wallClimbHashtags, HashtagCompareMethod::Category));
    }

    void HandleHashtagsChanged(HashtagContainer*)
    {
        UpdateWallClimbing();
        UpdateSpeed();
        // A routine can't be started on an inactive object. Restarting by name leaves one pass for
        // several changes that come close together.
        if (object->ActiveInHierarchy())
            RestartRoutine("IgnoreNewColliders", IgnoreNewColliders());
    }

    /// Those of the parts that the change brings.
    Routine IgnoreNewColliders()
    {
        // Colliders that come with the new hashtag may not be there yet in the frame of the
        // change.
        co_await NextFrame();
        const size_t before = ignoredColliders;
        IgnoreCollisionBetweenWalkerAndMyEntity(true);
        if (logInfo && ignoredColliders != before)
            Log::Info(this, "MyEntity {0} colliders count changed from {1} to {2}. {3}", MyEntity(), before,
                ignoredColliders, "IgnoreCollisionBetweenWalkerAndMyEntity");
    }

    Ref<HashtagContainer> container;
    Ref<RigidbodyFollow> entityRigidbodyFollow;
    // Child of the walker that marks where the body's origin should be.
    Ref<Transform> entityFollowWaypoint;
    NumberStack::Number followStrengthScaleByGrounded = NumberStack::MakeNumber("crawler grounded", 1);
    NumberStack::Number speedScale = NumberStack::MakeNumber("Speed Scale", 1);
    std::vector<Ref<Collider>> overlappedColliders;
    size_t ignoredColliders = 0; ///< Of its own prop.
    // Empty until Walkable is first set.
    std::optional<bool> walkable;
    float defaultKeepUpMaxDeltaAngle = 20;
    float defaultKeepUpMaxDeltaDistance = 0.2f;
    float unscaledColliderRadius = 0.1f;
    float unscaledHeight = 0.1f; ///< Of its middle.
    float unscaledBonusMaxDeltaDistance = 0;

    DESCRIBE(WalkHashtagWalkerController, Component,
        (walkHashtagFunc, walker, crawlerKeepUpWith, walkerSphereCollider, logInfo),
        ((void(bool))Walkable, (void(bool))CrawlerCanClimbWall, TeleportWalkerToEntity, HasInitalized))
};

}
