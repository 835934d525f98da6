/*
 * Runs props through a small simulated game and checks how they are created, cloned, scaled,
 * registered, saved, teleported and heard. Tests describe their scene as text, add props to it by
 * name, and let frames or seconds pass wherever an effect needs the game loop before it can be
 * read. Log recorders turn warnings, exceptions and sound lines into something countable, so where
 * a recorder is created or cleared decides what a test counts. The helpers at the top and the two
 * scene descriptions are shared, and positions are mostly compared at the bottom of a prop rather
 * than at its centre.
 */
#include "engine/data/ProjectSettings.h"
#include "engine/physics/Joint.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/entities/GameEntityDataSaver.h"
#include "game/entities/GameEntityDynamicHashtagsSaveData.h"
#include "game/entities/GameEntityScaler.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/entities/identity/IdResources.h"
#include "game/entities/identity/IdentifierAsset.h"
#include "game/entities/identity/SavableGameEntityList.h"
#include "game/entities/sounds/PhysicsSoundTrigger.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/house/rooms/Room.h"
#include "game/shop/merchandise/MerchandiseOrGameEntity.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

Hashtag* Tag(const std::string& name) { return PropGame::Load<Hashtag>("hashtags/" + name); }
Vec3 BottomOf(GameEntity* prop)
{
    // The middle of the underside: for a box 0.45 high with its centre at y 0.225 this gives y 0.
    // The bounds are read afresh at each call, so the result follows scaling and teleporting.
    return prop->GetBoundsSafely().center + Vec3::Down * prop->GetBoundsSafely().extents.y;
}
const GameEntityTeleporter& Teleporter() { return *GameEntityTeleporter::Instance(); }

/// Two boxes on a hinge, below a root without a body.
constexpr const char* chest = R"(
- template: props/entity
  name: Chest
  children:
  - {name: Trunk, id: trunk, position: [0, 0.25, 0], components: [Rigidbody: {mass: 100}, BoxCollider: {size: [1, 0.5, 0.5]}]}
  - name: Lid
    position: [0, 0.56, 0]
    components:
    - Rigidbody: {mass: 25}
    - BoxCollider: {size: [1, 0.1, 0.5]}
    - HingeJoint: {connectedBody: $trunk/Rigidbody, anchor: [0, -0.05, -0.25], useLimits: true, min: -90, max: 0}
  - {name: Label, position: [0, 1, 0]}
)";

/// Closed on all sides, 8 by 4 by 6 inside.
constexpr const char* closedRoom = R"(
- name: Walls
  components:
  - BoxCollider: {centre: [0, 4.15, 0], size: [8.6, 0.3, 6.6]}
  - BoxCollider: {centre: [-4.15, 2, 0], size: [0.3, 4, 6.6]}
  - BoxCollider: {centre: [4.15, 2, 0], size: [0.3, 4, 6.6]}
  - BoxCollider: {centre: [0, 2, 3.15], size: [8.6, 4, 0.3]}
  - BoxCollider: {centre: [0, 2, -3.15], size: [8.6, 4, 0.3]}
- {name: Pillar, position: [0, 1.5, 2], components: [BoxCollider: {size: [1, 3, 2]}]}
- {name: Low box, position: [2, 0.1, 0], components: [BoxCollider: {size: [2, 0.2, 2]}]}
- {name: Focus, tag: CameraFocusBounds, position: [0, 2, 0], scale: [8, 4, 6], components: [MeshHolder: {mesh: common/shapes/cube}, MeshRenderer]}
)";

}

TEST(GameEntities, EveryRoadGivesTheSameProp)
{
    PropGame game("- {template: props/small/duck, name: Placed, position: [0, 0.2, 0]}\n"
                  "- {name: Cupboard, active: false}\n");
    game.Frames();
    GameEntity* placed = game.Get<GameEntity>("Placed");
    // This duck gets an inactive parent before it is initialised, so it is set up by the explicit
    // calls below while it is hidden. The comparison then covers a prop that is not active in the
    // scene.
    GameEntity* hidden = game.MerchandiseOf("duck")->InstantiateTemplate();
    hidden->object->SetParent(game.Find("Cupboard"));
    hidden->Scaler().SetUniformScale(1);
    hidden->Initialize();

    LogRecorder log;
    EXPECT_EQ(placed->HashtagContainer()->GetTagAmount(Tag("quack")), 1);
    // The list is built before the first pass, so all three ducks exist by the time any of them is
    // checked.
    for (GameEntity* duck : {game.Prop("duck", {1, 0, 0}), placed->Clone(), hidden}) {
        game.Frames();
        EXPECT_EQ(duck->Title(), "duck");
        EXPECT_TRUE(std::ranges::is_permutation(
            duck->HashtagContainer()->Hashtags(), placed->HashtagContainer()->Hashtags()));
        EXPECT_EQ(duck->HashtagFunctions().size(), placed->HashtagFunctions().size());
        // The 14 is a real mass. Props carry the converted toy mass, so the expectation has to go
        // through the same conversion.
        EXPECT_FLOAT_EQ(duck->PhysicsInfo().TotalMass(),
            GameEntityRigidbodySettings::Instance()->ConvertRealMassToToy(14));
        EXPECT_EQ(duck->GetAll<PhysicsSoundTrigger>().size(), 1u);
        const Material* paint = duck->RenderPartsInfo()->GetPartAt(0)->SharedMaterial();
        EXPECT_EQ(paint->Shader()->Name(), "Toy");
        // Each duck needs a material of its own; with a shared one, a change to the paint of one
        // would show on the others.
        EXPECT_NE(paint, placed->RenderPartsInfo()->GetPartAt(0)->SharedMaterial());
    }
    EXPECT_EQ(log.Count(LogKind::Warning), 0);

    // Both calls come too late for a prop that is already set up. Together they must give two
    // warnings, and the title shows that the apple did not replace the duck.
    placed->Initialize();
    placed->Merchandise(game.MerchandiseOf("apple"));
    EXPECT_EQ(log.Count(LogKind::Warning), 2);
    EXPECT_EQ(placed->Title(), "duck");
}

TEST(GameEntities, HashtagsWonInPlayComeBackInAClone)
{
    PropGame game;
    GameEntity* apple = game.Prop("apple");
    auto data = std::make_shared<SaveData>();
    data->SetInt("part", 2);
    GameEntityDynamicHashtagsSaveData& saved = apple->DynamicHashtagsSaveData();
    saved.Add(Tag("stripes"), data);
    // Written straight into the records, because this name has no hashtag to pass to Add. Cloning
    // must carry such a record along instead of dropping it.
    saved.hashtagSaveDatas.push_back({"forgotten", nullptr});
    saved.AddRange({Tag("quack"), Tag("fixed"), Tag("quack")});
    // Takes away one quack, not both, and it is the later one: stripes, forgotten, quack, fixed,
    // quack becomes stripes, forgotten, quack, fixed. That is why four records are expected below,
    // with fixed at index 3.
    saved.Remove(Tag("quack"));

    LogRecorder quiet;
    GameEntity* clone = apple->Clone();
    const auto& records = clone->DynamicHashtagsSaveData().hashtagSaveDatas;
    // Stops the test here if the count is wrong, since the lines below index into the records.
    ASSERT_EQ(records.size(), 4u);
    EXPECT_EQ(records[1].name, "forgotten") << "it may be known again in the next version";
    EXPECT_EQ(records[3].name, "fixed");
    ASSERT_EQ(clone->HashtagContainer()->GetTagAmount(Tag("quack")), 1);
    const HashtagInstanceList& live = clone->HashtagContainer()->HashtagInstances();
    // Within the clone, the live hashtag and its record share one data object, so what the hashtag
    // changes is what gets saved. That object is a copy of the apple's, with the same content but
    // another address, so the two props cannot alter each other's state.
    EXPECT_EQ(live[0]->Data(), records[0].data);
    EXPECT_NE(live[0]->Data(), data);
    EXPECT_EQ(live[0]->Data()->GetInt("part"), 2);
    // The fixed hashtag came over with the records, and after the frames have run it must hold the
    // clone's body still.
    game.Frames();
    EXPECT_TRUE(clone->Get<Rigidbody>()->Kinematic());
}

TEST(GameEntities, AJointedPropScaledUpAndDownEndsAsItBegan)
{
    PropGame game(chest);
    // Lets the hinge settle first, so that the offset measured below is the resting one.
    game.Seconds(1);
    GameEntity* prop = game.Get<GameEntity>("Chest");
    const auto *trunk = game.Get<Rigidbody>("Trunk"), *lid = game.Get<Rigidbody>("Lid");
    const Joint* hinge = lid->Get<Joint>();
    const float mass = lid->Mass();
    const Vec3 offset = lid->Position() - trunk->Position();

    // Goes up and then back, so errors left by the first scaling would show after the second. At
    // scale 2 the lid's offset of 0.31 above the trunk should become 0.62, and the real mass 125 *
    // 8 = 1000.
    for (float scale : {2.0f, 1.0f}) {
        prop->Scaler().SetUniformScale(scale);
        // Checked before any time passes: scaling itself has to bring both anchors along. If they
        // were apart here, the joint would pull the bodies together with a jerk.
        EXPECT_LT(Distance(hinge->AnchorWorld(), hinge->ConnectedAnchorWorld()), 0.002f) << scale;
        game.Seconds(1.5f);
        EXPECT_LT(Distance(hinge->AnchorWorld(), hinge->ConnectedAnchorWorld()), 0.001f) << scale;
        EXPECT_LT(Distance(lid->Position() - trunk->Position(), offset * scale), 0.005f) << scale;
        EXPECT_NEAR(prop->PhysicsInfo().TotalMass(),
            GameEntityRigidbodySettings::Instance()->ConvertRealMassToToy(125 * scale * scale * scale),
            0.001f);
    }
    EXPECT_FLOAT_EQ(lid->Mass(), mass);
    EXPECT_EQ(prop->transform->LocalScale(), Vec3::One);
}

TEST(GameEntities, WhatHeShovesFollowsFromThePropAsItIs)
{
    PropGame game;
    GameEntity* ball = game.Prop("ball");
    // Waits a few frames before each reading, as the layer is expected to follow a change of size
    // or hashtags only once the game has run on. The collider is looked up again each time.
    const auto isLoose = [&] {
        game.Frames(4);
        return ball->GetBelow<Collider>()->object->Layer() == ProjectSettings::Current().Layer("Loose");
    };
    EXPECT_TRUE(isLoose());
    ball->Scaler().SetUniformScale(4);
    EXPECT_FALSE(isLoose());
    ball->Scaler().SetUniformScale(1);
    EXPECT_TRUE(isLoose());
    ball->HashtagContainer()->AddHashtag(Tag("fixed"));
    EXPECT_FALSE(isLoose());
}

TEST(GameEntities, TheRegistryWarnsOnceOfWhatIsHalfAProp)
{
    // Stray has the tag but no GameEntity, and Untagged has a GameEntity but not the tag. The
    // second sits in an inactive room, so the search has to reach into hidden rooms to find it.
    PropGame game(R"(
- {name: Stray, tag: Prop}
- name: House
  components: [RoomStorage]
  children: [{name: Attic, active: false, components: [Room], children: [{name: Untagged, components: [GameEntity]}]}]
)");
    const LogRecorder log;
    for (int i = 0; i < 5; ++i) {
        game.Frames();
        // Makes the registry look at the inactive rooms again in every round. Without this, a
        // single warning could simply mean that the search ran once.
        GameEntityStorage::MarkInactiveRoomsDirty();
        GameEntityStorage::All();
    }
    EXPECT_TRUE(log.Contains("Stray"));
    EXPECT_TRUE(log.Contains("Untagged"));
    EXPECT_EQ(log.Count(LogKind::Warning), 2);
}

TEST(GameEntities, TheRegistryAndSavedListsFindPropsInEveryRoom)
{
    PropGame game("- name: House\n  components: [RoomStorage]\n  children: [{name: Attic, active: false, "
                  "components: [Room]}]\n");
    GameEntity *apple = game.Prop("apple"), *can = game.Prop("can", {1, 0, 0});
    const Ref<GameEntity> duck = game.Prop("duck", {2, 0, 0});
    EXPECT_EQ(GameEntityStorage::All().size(), 3u);
    // The Attic is inactive, so the can drops out of the active props but stays in the full list,
    // where it comes after those in active rooms.
    can->MoveToRoom(game.Get<Room>("Attic"));
    EXPECT_EQ(GameEntityStorage::ActiveAll().size(), 2u);
    EXPECT_EQ(GameEntityStorage::All().back(), can);

    SavableGameEntityList list;
    // The apple is added twice on purpose: the list keeps duplicates and their order, and loading
    // must give both back.
    for (GameEntity* prop : {apple, can, duck.Get(), apple})
        list.Add(prop);
    const std::string json = ToJson(list);
    EXPECT_TRUE(
        json.starts_with(R"({"ids":[{"pid":1,"merch":"0_apple"},{"pid":2,"merch":"0_can"},{"pid":3,)"))
        << json;
    // The can has id 2 but stands in the inactive room, and with false as second argument it is
    // not found.
    EXPECT_FALSE(GameEntityStorage::FindByPropId(2, false));

    Destroy(duck->object);
    // The duck must be gone before the counter is reset. The highest id left is then the can's 2,
    // so the ball receives 3, the id the saved list still holds for the duck.
    game.Frames();
    LogRecorder quiet;
    GameEntityIdentifierManager::ResetIdCounterToMaxEntityPropId();
    GameEntity* ball = game.Prop("ball", {3, 0, 0});
    GameEntityIdentifierManager::ValidatePropId(ball);
    EXPECT_EQ(ball->PropId(), 3);
    game.Frames();

    SavableGameEntityList loaded;
    FromJson(json, loaded);
    // An id alone is not enough to match: the entry with id 3 names other merchandise than the
    // ball's, so it loads as null. It keeps its place, so the apple after it stays at index 3.
    EXPECT_EQ(loaded.Entities(), (std::vector<Ref<GameEntity>>{apple, can, nullptr, apple}))
        << "the ball is no duck";
    // An entry without its prop still tells which merchandise it was. Index 4 is one past the end
    // and gives an empty result instead of failing.
    EXPECT_EQ(loaded.GetEntityOrMerchandiseAt(2).Merchandise(), game.MerchandiseOf("duck"));
    EXPECT_TRUE(loaded.GetEntityOrMerchandiseAt(4).IsEmpty());
}

TEST(GameEntities, OfAssetsWithOneNameTheLaterListedAndTheEarlierAddedStay)
{
    TestGame game;
    IdentifierAsset *first = Create<IdentifierAsset>("a"), *second = Create<IdentifierAsset>("a"),
                    *other = Create<IdentifierAsset>("b");
    IdResources<IdentifierAsset> set;
    // Null entries are skipped. Of the listed assets named "a" the later wins but takes the
    // earlier one's place, hence second before other. Adding first afterwards does not displace
    // it.
    set.objects = {first, nullptr, other, second};
    set.Add(first);
    EXPECT_EQ(set.Objects(), (std::vector<Ref<IdentifierAsset>>{second, other}));
    // Removal goes by name: first is not the asset held, yet "a" is gone afterwards.
    set.Remove(first);
    EXPECT_FALSE(set.Find("a"));
    EXPECT_EQ(set.Find("b"), other);
}

TEST(Teleporting, APropLandsInTheNearestFreePlaceInsideTheRoom)
{
    PropGame game(closedRoom);
    GameEntity* block = game.Prop("block_red", {-2, 0, -2});
    constexpr float half = 0.225f;
    // Both points are bottoms of the block, which is 0.45 wide and high, so half is the gap to a
    // side wall and 2 * half the gap to the ceiling. The pillar spans x -0.5 to 0.5 and touches
    // the back wall; from x 0.1 its right side is nearest, giving 0.5 + 0.225 = 0.725. The left
    // wall's outer face at -4.3 is nearer to -4.2 than the inner one at -4, but the block must
    // still come out inside.
    const struct
    {
        const char* where;
        Vec3 wanted, found;
    } cases[] = {
        {"free", {-1, 0, -1}, {-1, 0, -1}},
        {"where it is", {-1, 0, -1}, {-1, 0, -1}},
        {"in something low", {2, 0, 0}, {2, 0.2f, 0}},
        {"in a pillar at the back", {0.1f, 0, 2.5f}, {0.5f + half, 0, 2.5f}},
        {"in the left wall, nearer to its outside", {-4.2f, 1, 0}, {-4 + half, 1, 0}},
        {"in the right wall, just below the roof", {4.2f, 3.5f, 0}, {4 - half, 3.5f, 0}},
        {"in the back wall", {2, 2, 3.1f}, {2, 2, 3 - half}},
        {"in the ceiling", {-2, 4.1f, 0}, {-2, 4 - 2 * half, 0}},
        {"in the floor", {-2, -0.6f, 0}, {-2, 0, 0}},
    };
    // The same block is moved from case to case. The second case asks for the place it already
    // has, so its own collider must not count as an obstacle.
    for (const auto& [where, wanted, found] : cases) {
        Teleporter().TeleportGameEntity(block, wanted, TeleportReason::Placement);
        EXPECT_LT(Distance(BottomOf(block), found), 0.02f) << where << ": " << ToText(BottomOf(block));
    }
}

TEST(Teleporting, WhereverAPropIsPutInTheBedroomItEndsInsideAndInNothing)
{
    PropGame game("- {template: house/bedroom}\n");
    game.Frames(2);
    // The room is 8 by 4 by 6; the extra 0.05 allows 0.025 on each side for contact and rounding.
    const Bounds inside = Bounds::FromSize({0, 2, 0}, {8.05f, 4.05f, 6.05f});
    for (const char* name : {"apple", "teapot", "broom", "armchair"}) {
        GameEntity* prop = game.Prop(name);
        for (int i = 0; i < 200; ++i) {
            const Vec3 wanted{
                Random::Range(-4.0f, 4.0f), Random::Range(0.0f, 4.0f), Random::Range(-3.0f, 3.0f)};
            Teleporter().TeleportGameEntity(prop, wanted, TeleportReason::Placement);
            const Bounds box = prop->GetBoundsSafely();
            ASSERT_TRUE(inside.Contains(box.Min()) && inside.Contains(box.Max()))
                << name << " wanted at " << ToText(wanted) << " is at " << ToText(BottomOf(prop));
            // The box is shrunk by 0.025 on each side, so that resting on the floor or touching a
            // wall does not count as overlap. The prop finds its own colliders here too, which is
            // why the owner is compared instead of expecting no hits.
            for (const Collider* other : Physics::OverlapBox(box.center, box.Size() - Vec3::One * 0.05f))
                ASSERT_EQ(GameEntity::GetFrom(other), prop)
                    << name << " at " << ToText(wanted) << " is in " << other->Name();
        }
        // Removed at once, so that this prop is not in the way of the next one.
        DestroyNow(prop->object);
    }
}

TEST(Teleporting, AWardrobePutIntoTheAtticsTankStaysInTheAttic)
{
    PropGame game("- {template: house/empty/attic}\n");
    game.Frames(2);
    GameEntity* wardrobe = game.Prop("wardrobe");
    Teleporter().TeleportGameEntity(wardrobe, {-3.73f, 0.976f, 2.46f}, TeleportReason::Placement);
    // The attic is lower than the bedroom, 3 high, with the same 0.025 of slack on each side. Only
    // staying within the room is checked here, not what the wardrobe touches.
    const Bounds inside = Bounds::FromSize({0, 1.5f, 0}, {8.05f, 3.05f, 6.05f}),
                 box = wardrobe->GetBoundsSafely();
    EXPECT_TRUE(inside.Contains(box.Min()) && inside.Contains(box.Max())) << ToText(BottomOf(wardrobe));
}

TEST(Teleporting, AllOfAPropComesAlongWithOneOfItsBodies)
{
    PropGame game(chest);
    game.Frames();
    GameEntity* prop = game.Get<GameEntity>("Chest");
    auto *trunk = game.Get<Rigidbody>("Trunk"), *lid = game.Get<Rigidbody>("Lid");
    std::vector<TeleportReason> heard;
    const EventToken listening =
        prop->Teleported.Add([&](GameEntity*, TeleportReason reason) { heard.push_back(reason); });

    // The target is absolute, so the second pass, starting from the turned pose, must give the
    // same result. The lid gets a speed each time to show that bodies other than the named one are
    // stopped as well.
    for (int i = 0; i < 2; ++i) {
        lid->Velocity({5, 0, 0});
        Teleporter().TeleportGameEntity(trunk, {3, 2, 1}, Quat::Euler(0, 0, 90), TeleportReason::OutOfBounds);
        EXPECT_LT(Distance(trunk->Position(), Vec3{3, 2, 1}), 0.001f);
        // A quarter turn about z sends up to -x. The lid was 0.31 above the trunk, so it lands at
        // 3 - 0.31 = 2.69; the label, which has no body, was 0.75 above and lands at 2.25.
        EXPECT_LT(Distance(lid->Position(), Vec3{2.69f, 2, 1}), 0.01f);
        EXPECT_LT(Distance(game.Find("Label")->transform->Position(), Vec3{2.25f, 2, 1}), 0.01f);
        EXPECT_EQ(lid->Velocity(), Vec3::Zero);
    }
    // One event for each teleport, however many parts moved.
    EXPECT_EQ(heard, std::vector(2, TeleportReason::OutOfBounds));
}

TEST(Teleporting, TheSafePlacerNeverLeavesAPropHidden)
{
    PropGame game("- {name: Placer, components: [GameEntitySafePlacer]}\n");
    SceneObject* placer = game.Find("Placer");
    GameEntity *placed = game.Prop("block_red"), *doomed = game.Prop("apple", {2, 0, 0});
    placed->transform->Position({0, -0.1f, 0});
    LogRecorder log;
    Send(placer, "Place", placed);
    // Handed over as a transform, where the first was a GameEntity: the placer takes either.
    Send(placer, "Place", doomed->transform);
    EXPECT_FALSE(placed->object->Active());
    // Destroyed while it is still waiting to be placed. This must neither throw nor keep the other
    // prop hidden.
    Destroy(doomed->object);
    game.Seconds(0.2f);
    EXPECT_TRUE(placed->object->Active());
    EXPECT_NEAR(BottomOf(placed).y, 0, 0.02f);
    EXPECT_EQ(log.Count(LogKind::Exception), 0);

    Send(placer, "Place", placed);
    // Switching the placer off in the middle of its work must show the prop straight away; no
    // frame runs before the check.
    placer->Active(false);
    EXPECT_TRUE(placed->object->Active());
}

TEST(Thuds, PropsSoundBySizeAndMaterialAndAreQuietAtRest)
{
    // Drops a prop in a game of its own and returns the first clip line without its prefix, or an
    // empty string if nothing sounded. Checks in here have to be EXPECT, as ASSERT cannot be used
    // in a function that returns a value.
    const auto drop = [](const char* name, float scale, float height) {
        PropGame game;
        game.Seconds(0.2f);
        GameEntity* prop = game.Prop(name);
        prop->Scaler().SetUniformScale(scale);
        Teleporter().TeleportGameEntity(prop, {0, height, 0}, TeleportReason::Placement);
        prop->Get<PhysicsSoundTrigger>()->logInfo = true;
        LogRecorder log;
        game.Seconds(4);
        std::string first;
        for (const LogLine& line : log.Lines())
            if (first.empty() && line.message.starts_with("clip: "))
                first = line.message.substr(6);
        // The trigger has an audio source exactly when a sound was logged, so a silent prop never
        // acquires one.
        EXPECT_EQ(first.empty(), !prop->Get<PhysicsSoundTrigger>()->audioSource);
        // Four seconds are enough to fall and settle. From here on, any clip line would come from
        // a prop at rest.
        log.Clear();
        game.Seconds(2);
        EXPECT_FALSE(log.Contains("clip: ")) << name;
        return first;
    };
    // The first row fixes the tuple type and the others convert to it, so a plain 1 becomes a
    // float scale.
    for (const auto& [name, scale, sound] :
        {std::tuple{"block_red", 0.5f, "wood_small"}, {"block_red", 1, "wood_medium"},
            {"block_red", 3, "wood_large"}, {"mug", 1, "china_small"}, {"cushion", 1, "cloth_small"}})
        EXPECT_TRUE(drop(name, scale, 1).starts_with(sound)) << name << " " << scale;

    // Reads the number after "Volume: " in the clip line, so it works only for heights that make a
    // sound.
    const auto volume = [&](float height) {
        const std::string line = drop("block_red", 1, height);
        return std::stof(line.substr(line.find("Volume: ") + 8));
    };
    EXPECT_GT(volume(2), 2 * volume(0.08f));
    // A fall of one centimetre is too gentle to be heard.
    EXPECT_EQ(drop("block_red", 1, 0.01f), "");
}
