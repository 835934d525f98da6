/*
 * Runs game entities in small simulated scenes and checks their copies, their group modifiers, the
 * sensors that find them and their looks. A test usually describes its scene in YAML, adds props
 * with Prop, fetches the component under test with Get, and then lets time pass with Frames or
 * Seconds before it reads the outcome. That waiting matters, because spawning, destruction,
 * physics and events take effect while the simulation runs. Ref handles are kept where a test must
 * tell later whether an object has been destroyed.
 */
#include "engine/core/Watch.h"
#include "engine/data/ProjectSettings.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Joint.h"
#include "engine/rendering/DecalProjector.h"
#include "engine/rendering/Light.h"
#include "framework/wiring/Messenger.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/common/ui/PageNumber.h"
#include "game/entities/GameEntityAgent.h"
#include "game/entities/GameEntityBonusBounds.h"
#include "game/entities/GameEntityScaler.h"
#include "game/entities/TemplateSpawnerPlacerAroundGameEntity.h"
#include "game/entities/copies/GameEntityDummy.h"
#include "game/entities/copies/GameEntityGiant.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/entities/looks/GameEntityHashtagStatesAnimator.h"
#include "game/entities/looks/GameEntityLookAtCamera.h"
#include "game/entities/looks/ToyMaterialFactory.h"
#include "game/entities/modifiers/GameEntityModifiersManager.h"
#include "game/entities/sensing/GameEntityCollisionDetector.h"
#include "game/entities/sensing/GameEntityRenderPartSelector.h"
#include "game/entities/sensing/GameEntityScreenPointDetector.h"
#include "game/entities/sensing/GameEntityTrigger.h"
#include "game/entities/sensing/GameEntityWaypoint.h"
#include "game/entities/sensing/LightAwareness.h"
#include "game/entities/sensing/SurfaceDetector.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/HashtagFunction.h"
#include "game/hashtags/HashtagStates.h"
#include "game/stories/records/StoryPlayRecordStorage.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

// The height 0.225 is half a block's edge, so the line along Z from here passes through the middle
// of a block standing at the origin. Scenes that need more objects append their own YAML list
// items to this string.
const std::string mainCamera =
    "- {name: Eye, tag: Main Camera, position: [0, 0.225, -6], components: [Camera]}\n";

// Returns the shared material itself, not a copy, so callers can compare its colour and also
// follow how long that very object lives.
Material* PaintOf(GameEntity* prop) { return prop->RenderPartsInfo()->GetPartAt(0)->SharedMaterial(); }

}

// The same dummy is pointed first at the merchandise and then at the live entity, so the second
// pass also proves that the first copy is replaced rather than joined by another.
TEST(Dummies, LookLikeTheirPropDoNothingAndLeaveNothingBehind)
{
    // With BottomCenter the copy should rest on the stand's origin, which is why the lowest point
    // of its bounds is expected at y = 3 further down.
    PropGame game("- name: Stand\n  position: [0, 3, 0]\n"
                  "  components: [TemplateSpawner, GameEntityDummy: {autoPositionMethod: BottomCenter}]\n");
    GameEntity* original = game.Prop("hanging_ball", {4, 1, 0});
    auto& dummy = *game.Get<GameEntityDummy>("Stand");
    game.Frames();

    // These handles outlive the copies they were taken from. A handle that tests false later means
    // the material was destroyed along with its copy.
    std::vector<Ref<Material>> paints;
    for (const MerchandiseOrGameEntity& target :
        {MerchandiseOrGameEntity(original->Merchandise()), {original}}) {
        dummy.Target().CopyFrom(target);
        game.Seconds(0.5f);
        GameEntity* copy = dummy.DummyGameEntity();
        ASSERT_TRUE(copy && copy->object->ActiveInHierarchy());
        EXPECT_EQ(dummy.object->ChildCount(), 1);
        // A copy must not take part in physics: no colliders or joints may remain, and whatever
        // bodies are left have to be kinematic so that it stays where the stand puts it.
        EXPECT_FALSE(copy->GetBelow<Collider>(true) || copy->GetBelow<Joint>(true));
        EXPECT_TRUE(std::ranges::all_of(
            copy->GetAllBelow<Rigidbody>(true), [](Rigidbody* body) { return body->Kinematic(); }));
        EXPECT_NEAR(copy->RendererBoundsInfo().GetBounds().Min().y, 3, 0.001f);
        EXPECT_EQ(PaintOf(copy)->Color(), PaintOf(original)->Color());
        // The storage must list the original alone. A copy that registered itself would show up as
        // a second prop to code that goes through this list.
        EXPECT_EQ(GameEntityStorage::All(), std::vector<Ref<GameEntity>>{original});
        paints.push_back(PaintOf(copy));
    }
    // The merchandise copy was replaced in the second pass, so the paint made for it must be gone
    // by now.
    EXPECT_FALSE(paints[0]);

    // The original goes first while its copy is still on show, which proves that the copy's paint
    // does not depend on the original's life. Only clearing the target and updating may release
    // it.
    Destroy(original->object);
    game.Frames();
    EXPECT_TRUE(paints[1]) << "the copy still shows it";
    dummy.Target().SetToNull();
    dummy.UpdateInstance();
    game.Frames();
    EXPECT_EQ(dummy.object->ChildCount(), 0);
    EXPECT_FALSE(paints[1]);
}

// The original is transparent before any copy is made, so a copy that took over the layer of that
// effect would fail the check for layer 0.
TEST(Dummies, KeepTheirOwnLayerHoweverTheirPropIsSeen)
{
    PropGame game("- {name: Stand, components: [TemplateSpawner, GameEntityDummy]}\n");
    GameEntity* original = game.Prop("duck", {4, 0, 0});
    original->SeeThroughEffect()->SetEffectToTransparent();
    auto& dummy = *game.Get<GameEntityDummy>("Stand");
    dummy.overrideRendererLayerIndex = 10;
    game.Frames();
    // Overriding comes first on purpose: if layer 10 stuck to the dummy or its copies, the later
    // passes, which expect 0, would show it. Both kinds of target are tried with both settings,
    // four combinations in all.
    for (const bool overrides : {true, false})
        for (const MerchandiseOrGameEntity& target :
            {MerchandiseOrGameEntity(original->Merchandise()), {original}}) {
            dummy.overrideRendererLayer = overrides;
            dummy.Target().CopyFrom(target);
            game.Frames(2);
            EXPECT_EQ(dummy.GetBelow<MeshRenderer>()->object->Layer(), overrides ? 10 : 0);
        }
}

// The paint comes from a hashtag and the size from the scaler, so both are states won during play
// that a fresh prop from the same merchandise would lack.
TEST(Dummies, ShowThePaintAndSizeThatTheirPropHasWon)
{
    PropGame game("- {name: Stand, components: [TemplateSpawner, GameEntityDummy]}\n");
    GameEntity* original = game.Prop("duck", {4, 1, 0});
    original->HashtagContainer()->AddHashtag(game.Load<Hashtag>("hashtags/blue"));
    original->Scaler().SetUniformScale(2);
    game.Seconds(1);
    // A renderer without a material adds Clear instead of being skipped, so the lists keep one
    // entry per renderer and can be compared position by position.
    const auto colours = [](GameEntity* prop) {
        std::vector<Color> all;
        for (const MeshRenderer* renderer : prop->GetAllBelow<MeshRenderer>())
            all.push_back(renderer->SharedMaterial() ? renderer->SharedMaterial()->Color() : Color::Clear);
        return all;
    };
    const std::vector<Color> painted = colours(original);
    // Guards the test itself: if the hashtag had not changed the paint, the comparisons below
    // would hold even for a copy that ignored it.
    ASSERT_NE(painted, colours(game.Prop("duck", {8, 0, 0})));

    auto& dummy = *game.Get<GameEntityDummy>("Stand");
    dummy.Target().GameEntity(original);
    game.Seconds(1);
    // Making the copy must not repaint the original, for instance through a material that both
    // share.
    EXPECT_EQ(colours(original), painted);
    EXPECT_EQ(colours(dummy.DummyGameEntity()), painted);
    EXPECT_EQ(dummy.DummyGameEntity()->Scaler().GetUniformScale(), 2);
    // The handle is taken before the original is destroyed, because the check afterwards is about
    // this same copy and not about one built anew.
    const Ref<GameEntity> copy = dummy.DummyGameEntity();
    Destroy(original->object);
    game.Frames(2);
    EXPECT_EQ(colours(copy), painted);
}

// The decal is turned 90 degrees about X so that it projects downwards, and its bounds then tell
// how far down the shadow reaches.
TEST(Dummies, TheirShadowReachesTheGroundAlsoOverAnEdge)
{
    PropGame game(R"(
- name: Stand
  id: stand
  position: [29.9, 2, 0]
  components:
  - TemplateSpawner
  - GameEntityDummy: {target: {merchandise: props/large/table/2_table}, autoPositionMethod: BottomCenter}
- components: [GameEntityDummyShadowProjector: {gameEntityDummy: $stand, projector: $decal, groundMask: [Default]}]
  name: Shadow
  children: [{name: Decal, id: decal, rotation: [90, 0, 0], components: [DecalProjector]}]
)");
    game.Frames(2);
    const Bounds reach = game.Get<DecalProjector>("Decal")->Bounds();
    // The box has to begin 0.02 above the stand's height of 2 and end between -0.1 and 0. It
    // therefore spans the whole drop to the ground even though the table stands so far out.
    EXPECT_NEAR(reach.Max().y, 2.02f, 0.001f);
    EXPECT_NEAR(reach.Min().y, -0.05f, 0.05f);
}

// A block is 0.45 high, so a multiplier of 20 would make it 9 high. The limit of 5 on the Y axis
// wins and brings the ratio down to about 11.1.
TEST(Giants, StandSolidOnTheirRootAtTheirDistanceHoweverOftenTheyAreBuilt)
{
    PropGame game(R"(
- name: Giant
  components:
  - GameEntityGiant: {scaleRoot: $root, targetMerchandise: props/small/block_red/0_block_red}
  - GameEntityClearModifier
  - GameEntityScaleModifier:
      {meshScaleRatioMethodType: BySpecficMultiplier, scaleMultiplier: 20, isLimitScaleByBoundSizeInAxis: true, boundSizeLimitByAxis: [99, 5, 99]}
  children: [{name: Root, id: root, components: [WidgetTransitionManager, ScaleTransitionWidget: {scaleOut: [1, 1, 1]}]}]
)");
    auto& giant = *game.Get<GameEntityGiant>("Giant");
    game.Frames();
    // Builds 0 and 1 repeat the same merchandise, build 2 switches to copying a live entity, and
    // build 3 keeps that source but drops the collider. Everything runs on one giant, so leftovers
    // of an earlier build would be noticed.
    for (int build = 0; build < 4; ++build) {
        SCOPED_TRACE(build);
        giant.noCollider = build == 3;
        if (build == 2) {
            giant.copyFromEntity = true;
            giant.TargetEntity(game.Prop("block_blue", {9, 0, 0}));
        }
        giant.UpdateInstance();
        game.Frames(3);
        ASSERT_TRUE(giant.GiantInstance());
        const Bounds box = giant.GiantGameEntity()->RendererBoundsInfo().GetBounds();
        EXPECT_NEAR(box.Min().y, 0, 0.1f);
        EXPECT_NEAR(box.Size().y, 5, 0.01f);
        EXPECT_NEAR(box.Min().z, 1.5f, 0.01f);
        // Exactly one entity may be found after any number of builds, which shows that the
        // previous giant was removed.
        EXPECT_EQ(giant.GetAllBelow<GameEntity>(true).size(), 1u);
        EXPECT_FALSE(giant.GetBelow<HashtagContainer>(true));
        EXPECT_TRUE(giant.GiantInstance()->Get<Rigidbody>()->Kinematic());
        // The ray starts at the origin's side and ends at z = 2, half a unit past the front face
        // at 1.5. It must hit unless the giant was built without a collider.
        EXPECT_EQ(bool(Physics::Raycast({0, 2, 0}, Vec3::Forward, 2)), !giant.noCollider);
        // The widget has to be given the limited ratio that the modifier computed last. A stale
        // value would show the giant at the size of some earlier build.
        EXPECT_EQ(ReadPath("Giant/GameEntityGiant.ScaleWidget.scaleIn.y"),
            ReadPath("Giant/GameEntityScaleModifier.Last.resultRatio"));
    }
}

// The modifiers sit beside the manager as separate components, and each Modify call applies one
// kind of them to the entities the manager has gathered.
TEST(Modifiers, ChangeEveryPropOfTheirManager)
{
    PropGame game(R"(
- name: Stage
  components:
  - GameEntityModifiersManager
  - GameEntityRigidbodyModifier: {massMultiplier: 2}
  - GameEntityRigidbodyConstraintModifier: {isFreezePositionX: true, isFreezeRotationZ: true}
  - GameEntityHashtagModifier: {hashtags: [hashtags/quack, hashtags/hum, hashtags/hum], amounts: [-3, 2, 5]}
  - GameEntitySetAddonModifier: {addons: [$badge], isSetAsChildOfFirstRigidbody: true, delay: 0.1}
  - GameEntityClearModifier: {clearFXTemplate: $badge}
  children:
  - {template: props/small/duck, position: [0, 0.2, 0]}
  - {template: props/middling/hanging_ball, position: [2, 3, 0]}
- {name: Badge, id: badge, components: [Light]}
)");
    auto& manager = *game.Get<GameEntityModifiersManager>("Stage");
    game.Frames();
    // Must come before the Modify calls, since it fills the list they work on. The entries follow
    // the order of the children: duck first, hanging ball second.
    manager.GetEntitiesInChildren();
    const Ref<GameEntity> duck = manager.gameEntities[0], pendulum = manager.gameEntities[1];
    const float mass = duck->PhysicsInfo().TotalMass();

    manager.ModifyHashtags();
    // Hashtags and amounts are matched by position. Taking 3 quacks away ends at 0, not below, and
    // the two entries for hum, 2 and 5, end at 4 rather than at their sum of 7.
    EXPECT_EQ(duck->HashtagContainer()->GetTagAmount(game.Load<Hashtag>("hashtags/quack")), 0);
    EXPECT_EQ(duck->HashtagContainer()->GetTagAmount(game.Load<Hashtag>("hashtags/hum")), 4);
    // Called twice to show that the multiplier works on the current mass: 2 times 2 gives the 4
    // checked below.
    manager.ModifyRigidBasicParameter();
    manager.ModifyRigidBasicParameter();
    manager.ModifyRigidConstraint();
    EXPECT_FLOAT_EQ(duck->PhysicsInfo().TotalMass(), 4 * mass);
    EXPECT_EQ(duck->Get<Rigidbody>()->Freeze(), Freeze::PositionX | Freeze::RotationZ);

    manager.ModifyClearScripts();
    manager.ModifyJoints();
    manager.ModifyAsSingleRigidBody();
    // The addon has a delay of 0.1 seconds, hence the wait of 0.3 before looking for its light. By
    // then the hanging ball must also be down to the single body on its root.
    manager.ModifyBonusAddon();
    game.Seconds(0.3f);
    EXPECT_EQ(pendulum->GetAllBelow<Rigidbody>(), std::vector{pendulum->Get<Rigidbody>().Get()});
    EXPECT_TRUE(pendulum->GetBelow<Light>() && duck->GetBelow<Light>());

    manager.ClearAll();
    game.Frames();
    // The second call meets entities that are already destroyed. It must neither fail nor play the
    // clearing effect again.
    manager.ClearAll();
    EXPECT_FALSE(duck || pendulum);
    // One light is the badge in the scene and two are the effects left by clearing two props. The
    // addon lights went with their props, and a repeated effect would raise the count.
    EXPECT_EQ(Scenes::FindAll<Light>().size(), 3u);
}

// On so small a box, limits of 10000 leave room for far more than 5000, so the 999 cannot come
// from the axes. It is a cap on the ratio that applies only while limiting is on.
TEST(Modifiers, LimitsOfAxesAlsoLimitTheRatioItself)
{
    TestGame game(
        "- {name: Sizer, components: [GameEntityScaleModifier: {meshScaleRatioMethodType: "
        "BySpecficMultiplier, scaleMultiplier: 5000, boundSizeLimitByAxis: [10000, 10000, 10000]}]}");
    auto* sizer = game.Get<GameEntityScaleModifier>("Sizer");
    for (const bool isLimited : {false, true}) {
        sizer->isLimitScaleByBoundSizeInAxis = isLimited;
        EXPECT_EQ(sizer->CheckScaleRatio({{}, Vec3::One / 2}), isLimited ? 999 : 5000);
    }
}

// The shadow effect is set before stripping so that the later check for None means something: the
// prop must not report an effect whose component has been removed.
TEST(Modifiers, AStrippedPropCanStillBeAskedSizedAndToldOfRecords)
{
    PropGame game("- {name: Stage, components: [GameEntityClearModifier]}\n");
    GameEntity* duck = game.Prop("duck");
    duck->SeeThroughEffect()->SetEffectToShadow();
    game.Get<GameEntityClearModifier>("Stage")->ClearTargetScripts(duck);
    game.Frames();

    // Recording starts after the stripping, so only the broadcast and the calls on the stripped
    // prop can add lines. An empty log shows that no listener left behind complained.
    LogRecorder log;
    Messenger::Broadcast(StoryPlayRecordStorage::MessageStoryPlayRecordsUpdated);
    duck->Scaler().SetUniformScale(3);
    EXPECT_EQ(duck->HashtagContainer()->GetTagAmount(game.Load<Hashtag>("hashtags/quack")), 0);
    EXPECT_EQ(duck->SeeThroughEffect()->CurrentEffect(), SeeThroughEffect::EffectType::None);
    game.Frames();
    // Asking for hashtags above must not have brought the removed functions back.
    EXPECT_FALSE(duck->GetBelow<HashtagFunction>());
    EXPECT_TRUE(log.Lines().empty());
}

// The volume reaches from -1 to 1 in X and Z, so the block at z = 0.7 is inside as well. It stays
// off the list because it is not placeable.
TEST(EntitySensors, AVolumeListsAPropOnceAndADetectorHearsOnlyHardHits)
{
    PropGame game(R"(
- {name: Volume, position: [0, 1, 0], components: [BoxCollider: {size: [2, 2, 2], isTrigger: true}, GameEntityTrigger]}
- {name: Ear, components: [GameEntityCollisionDetector]}
)");
    // Held by reference, so the later checks read the trigger's current list and not a snapshot.
    const auto& inside = game.Get<GameEntityTrigger>("Volume")->GameEntitiesInTrigger();
    auto& detector = *game.Get<GameEntityCollisionDetector>("Ear");
    int hits = 0;
    const EventToken listening = detector.CollisionDetected.Add([&](const Contact&) { ++hits; });
    GameEntity* cushion = game.Prop("cushion");
    game.Prop("block_red", {0, 0, 0.7f})->isPlaceable = false;
    detector.Actor(cushion);
    detector.Settings()->minCollisionSpeed = 3;
    game.Seconds(0.2f);
    EXPECT_EQ(inside, std::vector<Ref<GameEntity>>{cushion});
    EXPECT_EQ(hits, 0);

    // At x = 5 the cushion is clear of the volume, and a fall from 1.5 under ordinary gravity ends
    // well above the minimum speed of 3. Lying still beforehand gave no hits.
    const auto dropOutside = [&] {
        cushion->transform->PositionAndRotation({5, 1.5f, 0}, {});
        game.Seconds(0.6f);
    };
    dropOutside();
    EXPECT_TRUE(inside.empty());
    EXPECT_EQ(hits, 1);
    // The same drop is repeated with the detector disabled, so only the switch can explain why the
    // count stays at 1.
    detector.Enabled(false);
    dropOutside();
    EXPECT_EQ(hits, 1);
}

// Three ways of locating a prop share one block, which is then moved aside to see whether they
// follow it.
TEST(EntitySensors, PointersWaypointsAndPartSelectorsFindTheirSpotOnAProp)
{
    PropGame game(mainCamera + R"(
- {name: Pointer, position: [0, 0.225, -3], components: [GameEntityScreenPointDetector: {sphereCastRadius: 0}]}
- {name: Waypoint, components: [GameEntityWaypoint: {pivotByBoundsExtends: [0, 3, 0]}]}
- {name: Selector, components: [GameEntityRenderPartSelector: {colliderLayer: 5}]}
)");
    GameEntity* block = game.Prop("block_red");
    game.Get<GameEntityWaypoint>("Waypoint")->Actor(block);
    auto& selector = *game.Get<GameEntityRenderPartSelector>("Selector");
    selector.TargetEntity(block);
    auto& pointer = *game.Get<GameEntityScreenPointDetector>("Pointer");
    std::vector<GameEntity*> found;
    const EventToken listening =
        pointer.onGameEntityChanged.Add([&](GameEntity* prop) { found.push_back(prop); });
    game.Frames(5);
    // The centre is at 0.225 and half the height is 0.225, so a factor of 3 would give 0.9. The
    // expected 0.45 is the block's top, which means the factor counts as no more than 1.
    EXPECT_LT(Distance(game.Find("Waypoint")->transform->Position(), Vec3{0, 0.45f, 0}), 0.01f);
    // The point is the middle of the block's front face. A result of 0 or more is the index of a
    // part, and -1 means that none was found.
    EXPECT_GE(selector.DetectRenderPartAtPoint({0, 0.225f, -0.225f}), 0);

    block->transform->Position({3, 0.225f, 0});
    game.Frames(5);
    // Ten frames passed but only two events are expected, one for finding the block and one with
    // null for losing it. Staying on the same prop must not raise the event again.
    EXPECT_EQ(found, (std::vector<GameEntity*>{block, nullptr}));
    EXPECT_FALSE(pointer.HitEntityCollider());
    EXPECT_EQ(selector.DetectRenderPartAtPoint({0, 0.225f, -0.225f}), -1);
    EXPECT_GE(selector.DetectRenderPartAtPoint({3, 0.225f, -0.225f}), 0);
}

// The pointer's line at x = 0 runs between the blocks and hits neither, so the outcome depends on
// nearbyRadius alone.
TEST(EntitySensors, APointerBesideAPropMeansTheNearestOne)
{
    PropGame game(mainCamera + R"(
- {name: Pointer, position: [0, 0.225, -3], components: [GameEntityScreenPointDetector: {sphereCastRadius: 0, nearbyRadius: 0.2}]}
)");
    const auto& pointer = *game.Get<GameEntityScreenPointDetector>("Pointer");
    constexpr float half = 0.225f; // of a block
    GameEntity *left = game.Prop("block_red", {-half - 0.15f, half, 0}),
               *right = game.Prop("block_red", {half + 0.1f, half, 0});
    // The near faces lie 0.15 to the left and 0.1 to the right, both within 0.2, so the right
    // block wins. Moved out to 0.3 it is too far and the left one takes over, until that is moved
    // out to 0.3 too.
    game.Frames(2);
    EXPECT_EQ(pointer.DetectedGameEntity(), right);
    right->transform->Position({half + 0.3f, half, 0});
    game.Frames(2);
    EXPECT_EQ(pointer.DetectedGameEntity(), left);
    left->transform->Position({-half - 0.3f, half, 0});
    game.Frames(2);
    EXPECT_FALSE(pointer.DetectedGameEntity());
}

// The unlisted lamp stays active throughout without being in the storage, so the results of 0 also
// prove that it is not counted.
TEST(EntitySensors, LightCountsByDistanceAndBrightness)
{
    TestGame game(R"(
- {name: Lamp, components: [Light: {range: 10, intensity: 2, color: [0.5, 0, 0, 1]}, AddToLightsStorage]}
- {name: Unlisted, components: [Light]}
- {name: Sun, active: false, components: [Light: {kind: Directional, range: 10}, AddToLightsStorage]}
- {name: Sensor, components: [LightAwareness]}
)");
    auto& sensor = *game.Get<LightAwareness>("Sensor");
    // The lamp is at the origin, so the sensor's height is its distance. At 6 nothing is felt
    // although the lamp's range is 10, and close by the value reaches 1.
    for (const auto& [distance, intensity] : {std::pair{6.0f, 0.0f}, {3.3f, 0.491f}, {0.4f, 1}}) {
        sensor.transform->Position({0, distance, 0});
        game.Frames();
        EXPECT_NEAR(sensor.TotalAwareIntensity(), intensity, 0.001f) << distance;
    }
    game.Find("Lamp")->Active(false);
    game.Frames();
    EXPECT_EQ(sensor.TotalAwareIntensity(), 0);
    // Set below the sun's range of 10 to show that a directional light counts in full whatever
    // ranges are given.
    sensor.largestRange = 5;
    game.Find("Sun")->Active(true);
    game.Frames();
    EXPECT_EQ(sensor.TotalAwareIntensity(), 1) << "it has no range";
}

// A and B land on the ground, C lands on the cloth mat, and D has no body and touches nothing. D
// still counts in the total, so the shares are 2/4 and 1/4 and not thirds.
TEST(EntitySensors, AGroupWeighsTheSurfacesThatItsBodiesTouch)
{
    PropGame game(R"(
- {name: Mat, position: [2, 0.05, 0], components: [BoxCollider: {size: [1, 0.1, 1], material: common/surfaces/cloth}]}
- name: Feet
  components: [SurfaceDetectorsGroup]
  children:
  - {name: A, position: [0, 0.4, 0], components: [Rigidbody, SphereCollider: {radius: 0.2}, RigidbodySurfaceDetector]}
  - {name: B, position: [1, 0.4, 0], components: [Rigidbody, SphereCollider: {radius: 0.2}, RigidbodySurfaceDetector]}
  - {name: C, position: [2, 0.4, 0], components: [Rigidbody, SphereCollider: {radius: 0.2}, RigidbodySurfaceDetector]}
  - {name: D, components: [RigidbodySurfaceDetector]}
)");
    auto& group = *game.Get<SurfaceDetectorsGroup>("Feet");
    game.Seconds(1);
    EXPECT_EQ(group.GetSurfaceWeight(SurfaceStorage::DefaultSurface()), 0.5f);
    EXPECT_EQ(group.GetSurfaceWeight(SurfaceStorage::GetSurfaceFor(game.Get<Collider>("Mat"))), 0.25f);
    game.Find("A")->transform->Position({0, 5, 0});
    // Short enough that A, lifted to 5, is still falling. Only B is left on the default surface,
    // which makes 1/4.
    game.Seconds(0.2f);
    EXPECT_EQ(group.GetSurfaceWeight(SurfaceStorage::DefaultSurface()), 0.25f);
}

// The watcher is a child of the ball. Once it has found its prop it passes it on to the two other
// components, so the scene wires itself without any call from the test.
TEST(EntitySensors, ScenesFindTheirPropAndHearOfItsSize)
{
    PropGame game(R"(
- {name: Changes, id: changes, components: [IntBehaviour: {maxValue: 9, currentValue: 0}]}
- template: props/middling/ball
  position: [0, 0.26, 0]
  children:
  - name: Watcher
    id: watcher
    components:
    - FindGameEntity:
        onEntityFound:
        - {target: $watcher/GameEntityScaleEventTrigger, call: Actor, pass: true}
        - {target: $watcher/GameEntityBoundsNumberSync, call: Actor, pass: true}
    - GameEntityScaleEventTrigger: {onScaleChanged: [{target: $changes/IntBehaviour, call: Add, value: 1}]}
    - GameEntityBoundsNumberSync
)");
    game.Frames(3);
    // Starting from size 1, the steps are a change to 2, a repeat of 2 and a change back to 1.
    // Only two of them are changes, and the counter's maximum of 9 leaves room for surplus events
    // to show.
    for (float scale : {2.0f, 2.0f, 1.0f}) {
        game.Get<GameEntity>("Ball")->Scaler().SetUniformScale(scale);
        game.Frames(4);
        EXPECT_NEAR(game.Get<NumberBehaviour>("Watcher")->ValueAsFloat(), 0.45f * scale, 0.01f);
    }
    EXPECT_EQ(game.Get<IntBehaviour>("Changes")->Value(), 2);
}

// The list stays inactive until the props exist and one is marked as not placeable, so its first
// page is built from the final state.
TEST(EntitySensors, AListShowsThePlaceablePropsPageByPage)
{
    PropGame game(R"(
- name: List
  active: false
  components: [TemplateSpawner: {template: $row}, AgentsSpawner, GameEntityFilterAgentsSpawner: {amountPerPage: 2}]
- {name: Row, id: row, components: [GameEntityAgent]}
)");
    std::vector<GameEntity*> props;
    for (float x : {0.0f, 1.0f, 2.0f, 3.0f})
        props.push_back(game.Prop("can", {x, 0, 0}));
    props[1]->isPlaceable = false;
    game.Find("List")->Active(true);
    // Lets a frame pass before reading, so that rows replaced by a page change are not read too
    // early.
    const auto shown = [&] {
        game.Frames();
        std::vector<GameEntity*> actors;
        for (const GameEntityAgent* row : game.Find("List")->GetAllBelow<GameEntityAgent>())
            actors.push_back(row->Actor());
        return actors;
    };
    // Filtering comes before paging: props 0, 2 and 3 remain, two fill the first page and one is
    // left for the second. Paging first would have left a gap on the first page.
    EXPECT_EQ(shown(), (std::vector{props[0], props[2]}));
    EXPECT_EQ(game.Get<PageNumber>("List")->PageCount(), 2);
    game.Get<PageNumber>("List")->GotoNextPage();
    EXPECT_EQ(shown(), std::vector{props[3]});
}

// The pitch range of -90 to 0 keeps the spot on the upper half of the ball, which the check on
// outward.y confirms with a small tolerance.
TEST(EntityLooks, WhatIsSpawnedOnAPropStandsOnItCountsAmongItsBoundsAndGoesAlong)
{
    PropGame game(R"(
- name: Spawner
  components:
  - TemplateSpawner: {template: $wart, activateInstance: true}
  - TemplateSpawnerPlacerAroundGameEntity: {randomBoundsPointPitchRange: {min: -90, max: 0}}
- {name: Wart, id: wart, active: false, scale: [0.1, 0.1, 0.1], components: [MeshHolder: {mesh: common/shapes/cube}, MeshRenderer, AddToGameEntityBonusBounds]}
)");
    GameEntity* ball = game.Prop("ball");
    // The placer needs its prop before Spawn is called, because it chooses the spot on that prop
    // for the new instance.
    game.Get<TemplateSpawnerPlacerAroundGameEntity>("Spawner")->Actor(ball);
    const SceneObject* wart = game.Get<TemplateSpawner>("Spawner")->Spawn();
    wart->Get<AddToGameEntityBonusBounds>()->Actor(ball);
    // Moved only after spawning, so the distance, direction and bonus bounds below hold only if
    // the wart travels with the ball.
    ball->transform->Position({3, 0.26f, 0});
    game.Frames(2);
    const Vec3 outward = wart->transform->Position() - ball->transform->Position();
    EXPECT_NEAR(outward.Length(), 0.26f, 0.01f);
    EXPECT_LT(Angle(outward, wart->transform->Up()), 3);
    EXPECT_GT(outward.y, -0.01f);
    ASSERT_TRUE(ball->BonusBounds().HasBounds());
    EXPECT_LT(Distance(ball->BonusBounds().Total().center, wart->transform->Position()), 0.01f);
}

// Gravity is off so that the shelf keeps its height even if its body is released for the turn. The
// component is added twice, and a single one must remain.
TEST(EntityLooks, AFixedPropTurnsToTheCameraAndIsFixedAgain)
{
    PropGame game(mainCamera);
    GameEntity* shelf = game.Prop("shelf", {0, 2, 0});
    shelf->Get<Rigidbody>()->UseGravity(false);
    shelf->object->Add<GameEntityLookAtCamera>();
    shelf->object->Add<GameEntityLookAtCamera>();
    game.Seconds(0.3f);
    // About 54 degrees after 0.3 seconds is a rate of 180 degrees per second, so the turn is
    // limited in speed and not made at once.
    EXPECT_NEAR(Angle(shelf->transform->Rotation(), Quat::Identity), 54, 12) << "no faster than it may";
    game.Seconds(2);
    EXPECT_EQ(shelf->GetAll<GameEntityLookAtCamera>().size(), 1u);
    // The straight line from (0, 2, 0) to the camera slopes by only about 16 degrees, so the 30
    // expected here is not simply that slope.
    EXPECT_NEAR(MathAddons::GetPitchAngleFromRotation(shelf->transform->Rotation()), 30, 1);
    EXPECT_GT(std::abs(MathAddons::GetYawAngleFromRotation(shelf->transform->Rotation())), 149);
    EXPECT_TRUE(shelf->Get<Rigidbody>()->Kinematic());
}

// An animator that is switched off keeps its last pose, so the test checks not only that it stops
// but also that it first brings the prop back upright.
TEST(EntityLooks, TheAnimatorRunsOnlyWhileAHashtagActs)
{
    PropGame game;
    GameEntity* apple = game.Prop("apple");
    const Animator& animator = *apple->GetBelow<Animator>();
    game.Frames(4);
    EXPECT_FALSE(animator.Enabled());

    // A reference to the entity's own states, so the setters and the later reset to defaults act
    // on the apple directly.
    HashtagStates& states = apple->HashtagStates();
    states.WalkStateType(WalkHashtagStateType::Walk);
    states.AudioOutputStrength(1);
    states.AudioBeatsPerSecond(5);
    float tilt = 0;
    // The apple sways and may be nearly upright in any single frame, so the largest tilt over 40
    // frames is kept.
    for (int frame = 0; frame < 40; ++frame) {
        game.Frames();
        tilt = std::max(tilt, Angle(animator.transform->LocalRotation(), Quat::Identity));
    }
    EXPECT_GT(tilt, 8);
    EXPECT_EQ(animator.Speed(), 5);

    states = {};
    game.Seconds(0.5f);
    EXPECT_FALSE(animator.Enabled());
    EXPECT_LT(Angle(animator.transform->LocalRotation(), Quat::Identity), 0.1f) << "it is left upright";
    EXPECT_LT(Distance(animator.transform->LocalScale(), Vec3::One), 0.002f);
}

// One setting is turned into a material twice, first mapped by the mesh and then by position, to
// show which properties the switch affects.
TEST(EntityLooks, ToyMaterialsAreMappedAsTheirSettingSays)
{
    PropGame game;
    ToyMaterialSetting setting;
    setting.texture = setting.stickerTexture = game.Load<Texture>("pictures/star");
    setting.tiling = 4;
    setting.stickerTiling = 0;
    const Material* byMesh = ToyMaterialFactory::CreateMaterial(setting);
    // The offset keeps the tiled picture centred: (1 - 4) / 2 is -1.5 on both axes.
    EXPECT_EQ(byMesh->MainTextureOffset(), (Vec2{-1.5f, -1.5f}));
    EXPECT_TRUE(byMesh->HasKeyword("_SEPERATE_BASE_TILING") && byMesh->HasKeyword("_STICKER_MAP_ENABLED"));
    // A sticker tiling of 0 would leave nothing to map, so it is expected to arrive in the
    // material as 1.
    EXPECT_EQ(byMesh->Float("_StickerTiling"), 1);

    setting.triplanarMapTextures = true;
    const Material* byPosition = ToyMaterialFactory::CreateMaterial(setting);
    EXPECT_EQ(byPosition->MainTextureScale(), (Vec2{4, 4}));
    EXPECT_FALSE(byPosition->HasKeyword("_SEPERATE_BASE_TILING"));
}
