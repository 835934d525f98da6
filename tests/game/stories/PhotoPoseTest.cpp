#include "engine/data/ProjectSettings.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/DecalProjector.h"
#include "engine/rendering/Renderer.h"
#include "engine/rendering/Sight.h"
#include "engine/rendering/draw/DrawList.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "framework/wiring/Transforms.h"
#include "game/camera/rigs/ClearView.h"
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "game/camera/sight/HisSkin.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/Scenery.h"
#include "game/camera/sight/SpotBesideHim.h"
#include "game/entities/looks/AsDrawn.h"
#include "game/entities/looks/GameEntityHashtagStatesAnimator.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/body/PlayerBodyPartRig.h"
#include "game/player/face/PlayerFaceController.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/stories/photos/ArmsAside.h"
#include "game/stories/photos/PhotoComposer.h"
#include "game/stories/photos/ThroughHim.h"
#include "tests/support/PropGame.h"

using namespace game;

/// He, and a lens that is posed for, wherever a test puts it.
static std::string Studio(int fieldOfView, const std::string& place = "")
{
    return "- {template: player/man}\n"
           "- {name: Lens, id: lens, " +
        place + "components: [Camera: {enabled: false, fieldOfView: " + std::to_string(fieldOfView) +
        R"(}]}
- {name: Tripod, id: tripod, components: [GameEntitiesFocusCameraRig]}
- {name: Pose, components: [PhotoPose: {lenses: [$lens/Camera], tripod: $tripod/GameEntitiesFocusCameraRig}]}
)";
}

/// What the picture is about, beside him in mid-air.
static GameEntity& Falling(PropGame& game, const char* name)
{
    game.Seconds(0.5f);
    GameEntity& thing = *game.Prop(name, {0.8f, 2, 0});
    thing.transform->Rotation(Quat::Euler(70, 40, 0));
    game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {&thing};
    game.Seconds(0.2f);
    return thing;
}

TEST(PhotoPose, ForOnePictureNothingFloatsOverAFace)
{
    PropGame game(
        "- {template: player/man}\n"
        "- {name: Lens, id: lens, position: [0, 1, 3], components: [Camera: {enabled: false}]}\n"
        "- {name: Mirror, components: [Camera: {enabled: false}]}\n"
        "- {name: Hearts, components: [ParticleSystem: {emission: {enabled: false}, inWorldSpace: true}, "
        "ParticleRenderer]}\n"
        "- {name: Pose, components: [PhotoPose: {lenses: [$lens/Camera]}]}");
    game.Seconds(0.3f);
    const Vec3 lens = game.Find("Lens")->transform->Position();
    const Vec3 mouth =
        Player::Instance()->GetBelow<PlayerHeadYawToCamera>()->FaceToward(lens).features.back();
    const Vec3 teddy = game.Prop("teddy", {1.5f, 0, 0})->Get<KnownByFront>()->Face().center;
    ParticleSystem& hearts = *game.Get<ParticleSystem>("Hearts");
    const std::array over{Lerp(mouth, lens, 0.2f), mouth + Vec3{0.5f, 0, -0.3f}, Lerp(teddy, lens, 0.2f)};
    std::vector<Particle> all(over.size() + 1);
    for (size_t i = 0; i < over.size(); ++i)
        all[i].position = over[i];
    all.back().position = mouth + Vec3::Up * 2;
    hearts.Particles() = all;

    auto* camera = game.Get<Camera>("Lens");
    Camera::BeforeDrawing.Raise(camera);
    ASSERT_EQ(hearts.Particles().size(), 1) << "one behind his ear is drawn whole, too";
    EXPECT_EQ(hearts.Particles().front().position, all.back().position);
    Camera::AfterDrawing.Raise(game.Get<Camera>("Mirror"));
    EXPECT_EQ(hearts.Particles().size(), 1) << "a mirror in the picture is drawn before it";
    Camera::AfterDrawing.Raise(camera);
    EXPECT_EQ(hearts.Particles().size(), all.size());
}

TEST(PhotoPose, ForOnePictureWhatHeHidesStandsBesideHim)
{
    for (const char* name : {"apple", "teddy"}) {
        SCOPED_TRACE(name);
        PropGame game(Studio(60, "position: [0, 0.6, 4], rotation: [0, 180, 0], "));
        game.Seconds(0.5f);
        auto* camera = game.Get<Camera>("Lens");
        const Vec3 lens = camera->transform->Position();
        GameEntity& thing = *game.Prop(name, {0, 0, -0.9f});
        thing.Get<Rigidbody>()->Kinematic(true);
        thing.transform->LocalScale(Vec3::One * 0.5f);
        thing.transform->Position({0, 0.1f, -0.3f});
        thing.transform->Rotation(Quat::Euler(70, 40, 0));
        game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {&thing};
        game.Frames(2);
        ASSERT_TRUE(IsHardlySeen(thing, lens));
        const Transform& look = *thing.GetBelow<GameEntityHashtagStatesAnimator>()->transform;
        const Vec3 usual = look.LocalPosition();
        const auto drawn = [&] { return thing.GetBelow<MeshRenderer>()->Bounds(); };
        const Vec3 before = drawn().center;
        Camera::BeforeDrawing.Raise(camera);
        EXPECT_GT(Distance(drawn().center, before), 0.2f);
        EXPECT_NEAR(drawn().Min().y, 0, 0.15f);
        Camera::AfterDrawing.Raise(camera);
        EXPECT_LT(Distance(look.LocalPosition(), usual), 1e-4f);
    }
}

TEST(PhotoPose, ForOnePictureWhatHidesHisFaceStandsBesideHim)
{
    PropGame game(Studio(60, "position: [0, 0.6, 4], rotation: [0, 180, 0], "));
    game.Seconds(0.5f);
    auto* camera = game.Get<Camera>("Lens");
    const Vec3 lens = camera->transform->Position(),
               face = Player::Instance()->GetBelow<PlayerHeadYawToCamera>()->FaceToward(lens).features.back();
    GameEntity& teddy = *game.Prop("teddy", {0, 0, 1});
    teddy.Get<Rigidbody>()->Kinematic(true);
    teddy.transform->Rotation(Quat::Euler(80, 40, 0));
    teddy.transform->Position(
        teddy.transform->Position() + Lerp(face, lens, 0.1f) - teddy.GetBoundsSafely().center);
    game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {&teddy};
    game.Frames(2);
    ASSERT_GT(ThroughHim(*Player::Instance(), lens).SpotsOfFaceHidden(teddy), 5);
    Camera::BeforeDrawing.Raise(camera);
    EXPECT_EQ(ThroughHim(*Player::Instance(), lens).SpotsOfFaceHidden(teddy), 0);
    EXPECT_NEAR(DrawnBounds(teddy).Min().y, 0, 0.05f);
    const Bounds drawn = DrawnBounds(teddy);
    for (const float up : {-0.9f, 0.9f}) {
        const Vec3 end = camera->WorldToViewport(drawn.center + Vec3::Up * (drawn.extents.y * up));
        EXPECT_LT(std::abs(end.y - 0.5f), 0.5f);
    }
    Camera::AfterDrawing.Raise(camera);
}

TEST(PhotoPose, ForOnePictureATeddyOnItsBackSitsUpOnTheFloorNotInIt)
{
    PropGame game(Studio(60, "position: [0, 0.6, 4], rotation: [0, 180, 0], "));
    game.Seconds(0.5f);
    GameEntity& teddy = *game.Prop("teddy", {0.8f, 0, 0});
    teddy.Get<Rigidbody>()->Kinematic(true);
    teddy.transform->Rotation(Quat::Euler(-90, 0, 0));
    teddy.transform->Position(teddy.transform->Position() + Vec3::Down * DrawnBounds(teddy).Min().y);
    game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {&teddy};
    game.Frames(2);
    const float before = DrawnBounds(teddy).Size().y;
    Camera::BeforeDrawing.Raise(game.Get<Camera>("Lens"));
    EXPECT_GT(DrawnBounds(teddy).Size().y, before + 0.1f);
    EXPECT_NEAR(DrawnBounds(teddy).Min().y, 0, 0.05f);
    Camera::AfterDrawing.Raise(game.Get<Camera>("Lens"));
}

TEST(PhotoPose, ForOnePictureWhatFallsLiesOnTheGround)
{
    for (const char* name : {"mug", "cushion", "dog"}) {
        SCOPED_TRACE(name);
        PropGame game(Studio(60, "position: [0, 0.6, 4], rotation: [0, 180, 0], "));
        GameEntity& thing = Falling(game, name);
        const auto bottom = [&] { return DrawnBounds(thing).Min().y; };
        const float before = bottom();
        ASSERT_GT(before, 1);
        Camera::BeforeDrawing.Raise(game.Get<Camera>("Lens"));
        EXPECT_NEAR(bottom(), 0, 0.05f);
        Camera::AfterDrawing.Raise(game.Get<Camera>("Lens"));
        EXPECT_NEAR(bottom(), before, 0.001f);
    }
}

TEST(PhotoPose, ForOnePictureTheShadeOfAThingGoesAlong)
{
    for (const char* name : {"ball", "apple", "teddy"}) {
        SCOPED_TRACE(name);
        PropGame game(Studio(60, "position: [0, 0.6, 4], rotation: [0, 180, 0], "));
        GameEntity& thing = Falling(game, name);
        auto* camera = game.Get<Camera>("Lens");
        Camera::BeforeDrawing.Raise(camera);
        Sight::Tell(*camera, View::Of(*camera, 1.33f));
        const Ref<DecalProjector> shade = thing.GetBelow<DecalProjector>();
        const Vec3 spot = shade->transform->PointToWorld(shade->pivot), middle = DrawnBounds(thing).center;
        EXPECT_NEAR(spot.y, 0, 0.05f);
        EXPECT_LT(ProjectOnPlane(spot - middle, Vec3::Up).Length(), 0.1f);
        Camera::AfterDrawing.Raise(camera);
    }
}

TEST(PhotoPose, WhatIsDrawnOfARoundThingIsAsHighHoweverItIsTurned)
{
    PropGame game;
    GameEntity& ball = *game.Prop("ball");
    const float height = DrawnBounds(ball).Size().y;
    for (const Vec3 turn : {Vec3{45, 0, 0}, {30, 60, 45}, {0, 45, 70}}) {
        ball.transform->Eulers(turn);
        EXPECT_NEAR(DrawnBounds(ball).Size().y, height, 0.02f) << "it would be laid down in mid-air";
    }
}

TEST(PhotoPose, OfSeveralThingsThatFallEachLiesInItsOwnPlaceAndOthersAreAway)
{
    PropGame game(Studio(60, "position: [0, 0.6, 4], rotation: [0, 180, 0], "));
    game.Seconds(0.5f);
    GameEntity* mug = game.Prop("mug", {0.8f, 2, 0});
    GameEntity* apple = game.Prop("apple", {0.8f, 1.5f, 0.3f});
    GameEntity* other = game.Prop("apple", {0.5f, 1.7f, -0.3f});
    game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {mug, apple};
    game.Seconds(0.1f);
    Camera::BeforeDrawing.Raise(game.Get<Camera>("Lens"));
    const Bounds cup = DrawnBounds(*mug), fruit = DrawnBounds(*apple);
    EXPECT_LT(std::max(cup.Min().y, fruit.Min().y), 0.05f);
    EXPECT_GT(cup.DistanceSquared(fruit.center), 0);
    EXPECT_EQ(other->GetBelow<Renderer>()->shadowCasting, ShadowCasting::ShadowsOnly);
    Camera::AfterDrawing.Raise(game.Get<Camera>("Lens"));
}

TEST(PhotoPose, AFaceIsWhereItsEyesAreHoweverTheThingLies)
{
    PropGame game;
    for (const auto& [name, looks] :
        {std::pair{"teddy", "Shiny 54444c"}, {"dog", "Shiny 54444c"}, {"duck", "Shiny 54444c"},
            {"sheet", "Cloth 54444c"}, {"alarm", "Satin f4ead6"}, {"crab", "Shiny 54444c"}})
    {
        GameEntity* toy = game.Prop(name, {0, 1, 0});
        const MeshRenderer* eyes = nullptr;
        toy->object->EachBelow<MeshRenderer>([&](const MeshRenderer& part) {
            if (part.Name() == looks)
                eyes = &part;
        });
        ASSERT_TRUE(eyes) << name;
        for (const Vec3 turn : {Vec3{0, 0, 0}, {0, 90, 0}, {0, 0, 90}, {90, 0, 0}, {-90, 0, 0}, {0, 0, 180},
                 {0, 0, 45}, {40, 30, -50}})
        {
            toy->transform->PositionAndRotation({0, 1, 0}, Quat::Euler(turn));
            game.Frames(2);
            EXPECT_LT(Distance(toy->Get<KnownByFront>()->Face().center, eyes->Bounds().center), 0.06f)
                << name << ToText(turn);
        }
        DestroyNow(toy->object);
    }
}

TEST(PhotoPose, HisHeadTurnsNoFurtherThanHisNeckGoes)
{
    PropGame game("- {template: player/man}");
    game.Seconds(0.3f);
    auto* gaze = Player::Instance()->GetBelow<PlayerHeadYawToCamera>().Get();
    const Transform* head = gaze->headBone.Get();
    const Transform* neck = head->Parent()->Parent();
    const Transform* chest = neck->Parent();
    constexpr float lean = 8; // Of his neck, from his chest.
    const float usual = Angle(chest->Up(), head->Up());
    for (const Vec3 way : {Vec3::Up, Vec3::Down, Vec3::Left, Vec3::Right, Vec3::Forward, Vec3::Back}) {
        SCOPED_TRACE(Strings::Format("toward a lens at {0:f0}", way));
        gaze->LookInto(head->Position() + way * 4);
        const float bend = Angle(chest->Up(), head->Up());
        EXPECT_LT(bend, std::max(usual, 85.0f) + lean);
        EXPECT_LT(Angle(neck->Up(), head->Up()), bend / 2 + lean) << "his jaw sinks into his collar";
        gaze->LookAway();
    }
}

// As his soft body leaves it, it may lie beside his collar, or with its crown below that.
TEST(PhotoPose, HisHeadSitsOnHisNeck)
{
    PropGame game("- {template: player/man}");
    game.Seconds(0.3f);
    auto* gaze = Player::Instance()->GetBelow<PlayerHeadYawToCamera>().Get();
    const Transform* head = gaze->headBone.Get();
    Transform* skull = head->Parent();
    const Transform* neck = skull->Parent();
    const Transform* chest = neck->Parent();
    for (const auto& [place, bend] : {std::pair{Vec3{0.17f, 0.1f, 0.14f}, 30.0f}, {{0, 0.18f, -0.02f}, -90},
             {{-0.12f, 0.12f, -0.15f}, -130}})
    {
        SCOPED_TRACE(Strings::Format("his head lies at {0:f2}, bent by {1:f0}", place, bend));
        skull->PositionAndRotation(neck->Position() + chest->Rotation() * place,
            chest->Rotation() * Quat::AngleAxis(bend, Vec3::Right));
        const Vec3 lens = head->Position() + (skull->Forward() + skull->Right()) * 3;
        gaze->LookInto(lens);
        EXPECT_LT(Distance(head->Position(), neck->Position()), 0.15f);
        EXPECT_LT(Angle(chest->Up(), head->Up()), 100);
        EXPECT_LT(Angle(head->Forward(), lens - head->Position()), 35) << "he looks away";
        gaze->LookAway();
    }
}

// A Z that he snores lay over his eyes.
TEST(PhotoPose, WhatKeepsOffHisFaceKnowsWhereItIsDrawn)
{
    PropGame game("- {template: player/man}");
    game.Seconds(0.3f);
    auto* gaze = Player::Instance()->GetBelow<PlayerHeadYawToCamera>().Get();
    constexpr Vec3 nose{0, 0.14f, 0.1f};
    const Vec3 usual = gaze->headBone->PointToWorld(nose);
    gaze->LookInto(usual + gaze->headBone->Right() * 3);
    const Vec3 drawn = gaze->headBone->PointToWorld(nose);
    gaze->LookAway();
    EXPECT_GT(Distance(drawn, usual), 0.05f);
    game.Frames();
    EXPECT_LT(Distance(MustSee::Of(MustSee::HisFace).front().box.center, drawn), 0.01f);
    game.Frames();
    const Vec3 face = MustSee::Of(MustSee::HisFace).front().box.center;
    EXPECT_LT(Distance(face, gaze->headBone->PointToWorld(nose)), 0.01f);
}

TEST(PhotoPose, HisHeadDoesNotTurnIntoWhatItLiesOn)
{
    PropGame game("- {template: player/man}\n"
                  "- {name: Board, components: [BoxCollider: {size: [2, 2, 0.06]}]}");
    game.Seconds(0.3f);
    PlayerHeadYawToCamera& gaze = *Player::Instance()->GetBelow<PlayerHeadYawToCamera>();
    const Vec3 up{0, 0.17f, 0}, usual = gaze.headBone->PointToWorld(up);
    const auto far = [&](Vec3 way) { return Dot(gaze.headBone->PointToWorld(up) - usual, way); };
    for (const Vec3 lens : {Vec3::Up, Vec3::Left, Vec3::Right}) {
        SCOPED_TRACE(Strings::Format("toward a lens at {0:f0}", lens));
        Transform& board = *game.Find("Board")->transform;
        board.Position({0, 9, 0});
        gaze.LookInto(usual + lens * 4);
        const Vec3 way = (gaze.headBone->PointToWorld(up) - usual).Normalized();
        EXPECT_GT(far(way), 0.02f);
        gaze.LookAway();
        constexpr float head = 0.2f;
        board.PositionAndRotation(usual + way * (head + 0.03f), Quat::Look(way));
        gaze.LookInto(usual + lens * 4);
        EXPECT_LT(far(way), 0.01f);
        EXPECT_LT(Distance(gaze.FaceToward(usual + lens * 4).bulk[0],
                      gaze.headBone->PointToWorld({0, 0.16f, 0.02f})),
            0.01f);
        gaze.LookAway();
        EXPECT_LT(Distance(gaze.headBone->PointToWorld(up), usual), 0.001f);
    }
}

// Without room for it his cap seemed to be sawn off.
TEST(PhotoPose, HisHeadLiesOnHisCap)
{
    PropGame game("- {template: player/man}\n"
                  "- {name: Board, components: [BoxCollider: {size: [2, 2, 0.06]}]}");
    game.Seconds(0.3f);
    PlayerHeadYawToCamera& gaze = *Player::Instance()->GetBelow<PlayerHeadYawToCamera>();
    const Vec3 lens = gaze.headBone->Position() + gaze.headBone->Forward() * 4;
    for (const auto& [side, least, most] : {std::tuple{Vec3::Up, 0.23f, 0.25f}, {Vec3::Back, 0.19f, 0.21f}}) {
        gaze.LookInto(lens);
        const Vec3 way = gaze.headBone->Rotation() * side;
        const Vec3 board = gaze.headBone->PointToWorld({0, 0.17f, 0}) + way * 0.2f;
        gaze.LookAway();
        game.Find("Board")->transform->PositionAndRotation(board + way * 0.03f, Quat::Look(way));
        gaze.LookInto(lens);
        const float room = Dot(board - gaze.headBone->PointToWorld({0, 0.17f, 0}), way);
        EXPECT_GT(room, least) << ToText(side);
        EXPECT_LT(room, most) << ToText(side);
        gaze.LookAway();
    }
}

TEST(PhotoPose, HisPompomHangsClearOfHisFaceAndHead)
{
    PropGame game("- {template: player/man}");
    game.Seconds(0.3f);
    PlayerHeadYawToCamera& gaze = *Player::Instance()->GetBelow<PlayerHeadYawToCamera>();
    Transform& cap = *gaze.capTip;
    const Vec3 lens = gaze.headBone->Position() + gaze.headBone->Forward() * 3;
    const auto leastGap = [&] {
        float least = Unlimited;
        for (const Vec3 feature : gaze.FaceToward(lens).features) {
            const Vec3 view = (feature - lens).Normalized(), pompom = cap.PointToWorld({0, 0.3f, 0}) - lens;
            least = std::min(least, (pompom - view * Dot(pompom, view)).Length());
        }
        return least;
    };
    for (const Vec3 covered : gaze.FaceToward(lens).features) {
        cap.Rotation(Quat::FromTo(cap.Up(), covered - cap.Position()) * cap.Rotation());
        const float before = leastGap();
        gaze.LookInto(lens);
        EXPECT_GT(leastGap(), 0.08f) << "it was " << before;
        constexpr float head = 0.21f, pompom = 0.058f;
        EXPECT_GT(Distance(cap.PointToWorld({0, 0.3f, 0}), gaze.headBone->PointToWorld({0, 0.17f, 0})),
            head + pompom);
        gaze.LookAway();
        EXPECT_NEAR(leastGap(), before, 0.001f);
    }
}

TEST(PhotoPose, NoFingersGrowOutOfHisHead)
{
    PropGame game("- {template: player/man}");
    game.Seconds(0.3f);
    const Player& man = *Player::Instance();
    const PlayerHeadYawToCamera& gaze = *man.GetBelow<PlayerHeadYawToCamera>();
    for (const std::string bone : {"Hand.L", "Hand.R"}) {
        Transform& hand = *FindChildDeep(man.transform, bone);
        const Vec3 usual = gaze.headBone->PointToWorld({0, 0.17f, 0});
        const Vec3 head = gaze.FaceToward(usual + (usual - hand.Position()) * 20).bulk[0];
        const Vec3 ahead = (head - hand.Position()).Normalized(), lens = head + ahead * 12;
        const auto aside = [&] {
            const Vec3 tip = hand.PointToWorld({0, 0.21f, 0}), view = (tip - lens).Normalized();
            return Distance(head, lens + view * Dot(head - lens, view));
        };
        hand.Rotation(Quat::FromTo(hand.Up(), Vec3::Forward) * hand.Rotation());
        const float before = aside();
        ArmsAside arms;
        arms.HideLooseHands(man, lens);
        EXPECT_LT(aside(), 0.19f) << "it was " << before;
        arms.PutBack();
        EXPECT_NEAR(aside(), before, 0.001f);
        EXPECT_GT(before, 0.19f);
    }
}

// One stuck out of his trousers, and three fingertips out of his other sleeve.
TEST(PhotoPose, AHandThatComesOutOfHimIsOnlySeenWithItsSleeve)
{
    PropGame game("- {template: player/man}");
    game.Seconds(0.3f);
    const Player& man = *Player::Instance();
    const auto bone = [&](const std::string& name) { return FindChildDeep(man.transform, name); };
    const Vec3 ahead = bone("Spine")->Forward();
    constexpr float through = 0.06f, behind = 0.4f, size = 0.2f;
    for (const auto& [side, where, depth] :
        {std::tuple{"L", "Spine", through}, {"R", "Spine", through}, {"L", "UpperLeg.R", through},
            {"R", "UpperArm.L", through}, {"R", "ForeArm.L", behind}, {"L", "LowerLeg.R", behind}})
    {
        SCOPED_TRACE(Strings::Format("his hand {0} is {1:f2} behind {2}", side, depth, where));
        Transform& hand = *bone(std::string("Hand.") + side);
        const Vec3 usual = hand.Position(), limb = bone(where)->Position();
        const Quat usualTurn = hand.Rotation();
        hand.PositionAndRotation(limb - ahead * depth, Quat::FromTo(hand.Up(), ahead) * usualTurn);
        const auto length = [&] { return Distance(hand.PointToWorld(Vec3::Up * size), hand.Position()); };
        ArmsAside arms;
        arms.HideLooseHands(man, limb + ahead * 4);
        EXPECT_NEAR(length(), depth == behind ? size : 0, 0.01f);
        arms.PutBack();
        EXPECT_NEAR(length(), size, 0.001f);
        hand.PositionAndRotation(usual, usualTurn);
    }
}

TEST(PhotoPose, NoSleeveGoesThroughHisHead)
{
    PropGame game("- {template: player/man}");
    game.Seconds(0.3f);
    const Player& man = *Player::Instance();
    const PlayerHeadYawToCamera& gaze = *man.GetBelow<PlayerHeadYawToCamera>();
    const Vec3 lens = gaze.headBone->PointToWorld({0, 0.17f, 4});
    const Vec3 head = gaze.FaceToward(lens).bulk[0];
    for (const std::string side : {"L", "R"}) {
        SCOPED_TRACE(side);
        Transform& arm = *FindChildDeep(man.transform, "UpperArm." + side);
        const Transform& hand = *FindChildDeep(man.transform, "Hand." + side);
        const Quat usual = arm.Rotation();
        arm.Rotation(Quat::FromTo(hand.Position() - arm.Position(), head - arm.Position()) * usual);
        const auto gap = [&] {
            float least = Unlimited;
            for (const float part : {0.3f, 0.6f, 1.0f})
                least =
                    std::min(least, Distance(Lerp(hand.Parent()->Position(), hand.Position(), part), head));
            return least;
        };
        const float before = gap();
        ArmsAside arms;
        arms.Untangle(man, lens);
        EXPECT_GT(gap(), 0.26f) << "it was " << before;
        arms.PutBack();
        EXPECT_NEAR(gap(), before, 0.001f);
        EXPECT_LT(before, 0.2f);
        arm.Rotation(usual);
    }
}

// His fingers poked out of his trouser leg, and a leg ran through his seat.
TEST(PhotoPose, NoLimbGoesThroughAnother)
{
    PropGame game("- {template: player/man}");
    game.Seconds(0.3f);
    const Player& man = *Player::Instance();
    const auto bone = [&](const std::string& name) { return FindChildDeep(man.transform, name); };
    const Vec3 lens = bone("Head")->PointToWorld({0, 0.17f, 4});
    for (const auto& [joint, end, where] : {std::tuple{"UpperArm.L", "Hand.L", "LowerLeg.L"},
             {"UpperArm.R", "Hand.R", "Spine"}, {"ForeArm.L", "Hand.L", "UpperArm.R"},
             {"UpperLeg.L", "Foot.L", "LowerLeg.R"}, {"UpperLeg.R", "Foot.R", "Spine"}})
    {
        SCOPED_TRACE(Strings::Format("{0} is in {1}", end, where));
        Transform &root = *bone(joint), &tip = *bone(end);
        const Transform& other = *bone(where);
        const auto middle = [&] { return other.PointToWorld(Vec3::Up * 0.1f); };
        const Quat usual = root.Rotation();
        const Vec3 usualTip = tip.Position();
        root.Rotation(
            Quat::FromTo(tip.PointToWorld(Vec3::Up * 0.1f) - root.Position(), middle() - root.Position()) *
            usual);
        tip.Position(middle() - tip.Up() * 0.1f);
        const auto gap = [&] {
            float least = Unlimited;
            for (const float part : {0.0f, 0.1f, 0.2f})
                least = std::min(least, Distance(tip.PointToWorld(Vec3::Up * part), middle()));
            return least;
        };
        ASSERT_LT(gap(), 0.02f);
        ArmsAside arms;
        arms.Untangle(man, lens);
        EXPECT_GT(gap(), 0.1f);
        arms.PutBack();
        EXPECT_LT(gap(), 0.02f);
        tip.Position(usualTip);
        root.Rotation(usual);
    }
}

// In a result he lay on his back with a raised arm, which hid his mouth.
TEST(PhotoPose, NoSleeveIsBeforeHisFace)
{
    PropGame game("- {template: player/man}");
    game.Seconds(0.3f);
    const Player& man = *Player::Instance();
    const PlayerHeadYawToCamera& gaze = *man.GetBelow<PlayerHeadYawToCamera>();
    for (const std::string side : {"L", "R"}) {
        SCOPED_TRACE(side);
        const Transform& hand = *FindChildDeep(man.transform, "Hand." + side);
        const auto sleeve = [&] { return Lerp(hand.Parent()->Position(), hand.Position(), 0.6f); };
        const Vec3 nose = gaze.FaceToward(sleeve()).features[3];
        const Vec3 lens = nose + (sleeve() - nose).Normalized() * 3;
        const auto hidden = [&] {
            return std::ranges::count_if(gaze.FaceToward(lens).skin, [&](Vec3 spot) {
                return ProjectOnPlane(sleeve() - lens, (spot - lens).Normalized()).Length() < 0.08f;
            });
        };
        EXPECT_GT(hidden(), 1);
        ArmsAside arms;
        arms.Untangle(man, lens);
        EXPECT_EQ(hidden(), 0);
        arms.PutBack();
    }
}

// His nose stuck out through his pyjamas, and he had no mouth.
TEST(PhotoPose, HeCranesHisNeckOverHisOwnShoulder)
{
    PropGame game(Studio(50));
    game.Seconds(0.3f);
    const Player& man = *Player::Instance();
    auto& gaze = *man.GetBelow<PlayerHeadYawToCamera>();
    const Vec3 face = gaze.headBone->PointToWorld(PlayerHeadYawToCamera::features[4]);
    const Vec3 usual = gaze.headBone->Position();
    for (const auto& [pitch, yaw] : {std::pair{-40.0f, 60.0f}, {-40, 300}, {-20, 320}}) {
        SCOPED_TRACE(yaw);
        const Quat look = Quat::Euler(pitch, yaw, 0);
        const Vec3 lens = face + look * Vec3::Back * 3;
        const auto covered = [&] { return HisSkin(man, lens).HisFaceBehindHimself().share; };
        gaze.LookInto(lens);
        EXPECT_GT(covered(), 0.5f);
        gaze.LookAway();
        game.Get<Camera>("Lens")->transform->PositionAndRotation(lens, look);
        Camera::BeforeDrawing.Raise(game.Get<Camera>("Lens"));
        EXPECT_LT(covered(), 0.05f);
        Camera::AfterDrawing.Raise(game.Get<Camera>("Lens"));
        EXPECT_LT(Distance(gaze.headBone->Position(), usual), 0.001f);
    }
}

TEST(PhotoPose, NoClockworkMouseLooksOutFromBehindHisCap)
{
    PropGame game(Studio(50, "position: [0, 1, 4], rotation: [0, 180, 0], ") +
        "- {name: Toy, components: [RoundCrawler: {enabled: false}], children: [template: "
        "models/fittings/mouse]}\n");
    game.Seconds(0.5f);
    auto* lens = game.Get<Camera>("Lens");
    const Vec3 eye = lens->transform->Position();
    const auto bulk = Player::Instance()->GetBelow<PlayerHeadYawToCamera>()->FaceToward(eye).bulk;
    const Vec3 way = (bulk[0] - eye).Normalized(), side = Cross(Vec3::Up, way).Normalized();
    SceneObject& mouse = *game.Find("Toy");
    for (const auto& [aside, isAway] : {std::pair{0.3f, true}, {1.5f, false}}) {
        mouse.transform->Position(bulk[0] + way + side * aside);
        Camera::BeforeDrawing.Raise(lens);
        EXPECT_EQ(mouse.GetBelow<Renderer>()->shadowCasting == ShadowCasting::ShadowsOnly, isAway) << aside;
        Camera::AfterDrawing.Raise(lens);
    }
}

// A photograph lasts for a moment, but a result would seem to jerk.
TEST(Portrait, HeCranesHisNeckOverHisOwnShoulderLittleByLittle)
{
    PropGame game("- {template: player/man}\n"
                  "- {name: Eye, tag: Main Camera, components: [Camera]}\n"
                  "- {name: Rig, components: [GameEntitiesFocusCameraRig, Portrait]}");
    game.Seconds(0.3f);
    const Player& man = *Player::Instance();
    const auto& gaze = *man.GetBelow<PlayerHeadYawToCamera>();
    const Vec3 face = gaze.headBone->PointToWorld(PlayerHeadYawToCamera::features[4]);
    const Quat look = Quat::Euler(-40, 60, 0);
    const Vec3 lens = face + look * Vec3::Back * 3;
    auto* eye = game.Get<Camera>("Eye");
    std::vector<float> covered;
    float jerk = 0;
    std::optional<Vec3> before;
    for (int i = 0; i < 120; ++i) {
        game.Frames();
        eye->transform->PositionAndRotation(lens, look);
        Camera::BeforeDrawing.Raise(eye);
        const Vec3 place = gaze.headBone->Position();
        jerk = std::max(jerk, Distance(before.value_or(place), place));
        before = place;
        covered.push_back(HisSkin(man, lens).HisFaceBehindHimself().share);
        Camera::AfterDrawing.Raise(eye);
    }
    EXPECT_GT(covered.front(), 0.4f);
    EXPECT_LT(covered.back(), 0.05f);
    EXPECT_LT(jerk, 0.03f) << "metres in a frame";
}

// He slept with his head held up in the air, above its shadow.
TEST(Portrait, AsleepInAResultHeLaysHisHeadDownAsLongAsHisFaceIsSeen)
{
    PropGame game(
        "- {template: player/man}\n"
        "- {name: Day, components: [GoFsmController, GameDirector: {invalidStateType: MissionComplete}]}\n"
        "- {name: Eye, tag: Main Camera, components: [Camera]}\n"
        "- {name: Board, position: [0, -9, 0], components: [BoxCollider: {size: [1, 0.5, 0.02]}]}\n"
        "- {name: CloseUp, components: [GameEntitiesFocusCameraRig, ClearView, Portrait]}");
    game.Seconds(2);
    const Player& man = *Player::Instance();
    const auto& gaze = *man.GetBelow<PlayerHeadYawToCamera>();
    const Vec3 head = gaze.headBone->PointToWorld(Vec3::Up * 0.17f);
    auto* eye = game.Get<Camera>("Eye");
    man.Face()->controlManually = true;
    struct Seen
    {
        float height, jerk, covered, aside, elsewhere;
    };
    const auto look = [&](PlayerFaceController::EyesType eyes, float yaw) {
        man.Face()->currentEyeType = eyes;
        const Quat view = Quat::Euler(10, yaw, 0);
        Seen seen{};
        std::optional<Vec3> before;
        for (int i = 0; i < 120; ++i) {
            game.Frames();
            eye->transform->PositionAndRotation(head + view * Vec3::Back * 4, view);
            Camera::BeforeDrawing.Raise(eye);
            const Vec3 lens = eye->transform->Position(),
                       place = gaze.headBone->PointToWorld(Vec3::Up * 0.17f);
            seen = {place.y, std::max(seen.jerk, Distance(before.value_or(place), place)),
                Scenery::ShareOfFaceCovered(*man.Entities().Head(), lens),
                Angle(gaze.headBone->Forward(), lens - place), 0};
            before = place;
            const Vec3 nose = gaze.headBone->PointToWorld(gaze.features[3]);
            Camera::AfterDrawing.Raise(eye);
            seen.elsewhere = Distance(gaze.FaceToward(lens).features[3], nose);
        }
        return seen;
    };
    using enum PlayerFaceController::EyesType;
    constexpr float halfAsWide = 0.2f, soft = 0.03f;
    for (const float yaw : {150.0f, 180.0f, 210.0f}) {
        SCOPED_TRACE(yaw);
        const Seen awake = look(Boring, yaw), asleep = look(Close, yaw);
        EXPECT_GT(awake.height, asleep.height + 0.05f);
        EXPECT_LT(asleep.height, halfAsWide + soft);
        EXPECT_LT(asleep.jerk, 0.03f) << "metres in a frame";
        EXPECT_LT(asleep.aside, 35) << "he looks away";
        EXPECT_LT(asleep.elsewhere, 0.05f) << "things would keep off where his face isn't";
    }
    game.Find("Board")->transform->Position({head.x, 0.2f, head.z + 1});
    const Seen behind = look(Close, 180);
    EXPECT_EQ(behind.covered, 0);
    EXPECT_GT(behind.height, 2 * halfAsWide);
    game.Find("Board")->transform->Position({0, -9, 0});
    game.Get<ClearView>("CloseUp")->freeArea = {0, 0.5f, 1, 0.5f}; // A paper is below.
    EXPECT_GT(look(Close, 180).height, 2 * halfAsWide);
}

TEST(PhotoPose, NoTeddySticksInHisSleeve)
{
    for (const bool isNamed : {false, true}) {
        SCOPED_TRACE(isNamed);
        PropGame game(Studio(50));
        game.Seconds(0.5f);
        const Transform& hand = *FindChildDeep(Player::Instance()->transform, "Hand.R");
        const auto isInSleeve = [&](GameEntity* thing) {
            return Scenery::Crosses(*thing, hand.Parent()->Position(), hand.Position());
        };
        GameEntity* teddy = game.Prop("teddy");
        teddy->GetBelow<Rigidbody>()->Kinematic(true);
        if (isNamed)
            game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {teddy};
        const Vec3 sleeve = Lerp(hand.Parent()->Position(), hand.Position(), 0.5f);
        const Vec3 paw{0.2f, -0.05f, 0.1f};
        teddy->transform->Position(sleeve - paw);
        ASSERT_TRUE(isInSleeve(teddy));
        auto* lens = game.Get<Camera>("Lens");
        lens->transform->PositionAndRotation(sleeve + Vec3{0, 1, 4}, Quat::Look({0, -1, -4}));
        Camera::BeforeDrawing.Raise(lens);
        const bool isAway = teddy->GetBelow<Renderer>()->shadowCasting == ShadowCasting::ShadowsOnly;
        EXPECT_EQ(isAway, !isNamed);
        EXPECT_TRUE(isAway || !isInSleeve(teddy));
        Camera::AfterDrawing.Raise(lens);
        EXPECT_TRUE(isInSleeve(teddy)) << "it is put back";
    }
}

// A teddy's paw came out of its tail, which is bent aside while he looks into the lens.
TEST(PhotoPose, WhatIsInTheTailOfHisCapGoesThroughHim)
{
    PropGame game("- {template: player/man}");
    game.Seconds(0.5f);
    const Player& man = *Player::Instance();
    PlayerHeadYawToCamera& gaze = *man.GetBelow<PlayerHeadYawToCamera>();
    GameEntity& apple = *game.Prop("apple", {2, 0, 0});
    apple.Get<Rigidbody>()->Kinematic(true);
    const Vec3 lens = gaze.headBone->PointToWorld({0, 0.17f, 4});
    gaze.LookInto(lens);
    for (const auto& [along, isThrough] : {std::pair{0.25f, true}, {0.5f, false}}) {
        apple.transform->Position(apple.transform->Position() + gaze.capTip->PointToWorld(Vec3::Up * along) -
            DrawnBounds(apple).center);
        EXPECT_EQ(ThroughHim(man, lens).Is(apple), isThrough) << along;
    }
    gaze.LookAway();
}

// Between his thighs it looked rude.
TEST(PhotoPose, AFootThatHangsBeforeHisHipsShowsItsSoleAndNotItsEdge)
{
    PropGame game("- {template: player/man}");
    game.Seconds(0.3f);
    const Player& man = *Player::Instance();
    for (const std::string side : {"L", "R"}) {
        SCOPED_TRACE(side);
        Transform& foot = *FindChildDeep(man.transform, "Foot." + side);
        const Vec3 hips = FindChildDeep(man.transform, "Hips")->Position(), usualPlace = foot.Position();
        const Quat usual = foot.Rotation();
        const Vec3 lens = hips + Vec3{0, 2, 4}, ahead = (hips - lens).Normalized();
        const auto aslant = [&] {
            const float angle = Angle(foot.Forward(), (foot.Position() - lens).Normalized());
            return std::min(angle, 180 - angle);
        };
        for (const float aside : {0.1f, 1.0f}) {
            foot.PositionAndRotation(hips - ahead * 0.4f + Vec3::Right * aside,
                Quat::FromTo(usual * Vec3::Forward, Cross(ahead, Vec3::Right)) * usual);
            const float before = aslant();
            ASSERT_GT(before, 70);
            ArmsAside arms;
            arms.ShowSoles(man, lens);
            EXPECT_NEAR(aslant(), aside < 0.5f ? 40 : before, 5);
            arms.PutBack();
            EXPECT_NEAR(aslant(), before, 0.1f);
        }
        foot.PositionAndRotation(usualPlace, usual);
    }
}

// It went through the seat, on which a teddy sat.
TEST(PhotoPose, NoArmGoesThroughAStoolThatCannotStepAside)
{
    PropGame game(Studio(50));
    game.Seconds(0.5f);
    const Transform& hand = *FindChildDeep(Player::Instance()->transform, "Hand.R");
    const auto isInArm = [&](const GameEntity* thing) {
        return Scenery::Crosses(*thing, hand.Parent()->Position(), hand.Position());
    };
    const Vec3 sleeve = Lerp(hand.Parent()->Position(), hand.Position(), 0.5f);
    GameEntity *stool = game.Prop("stool", {2, 0, 0}), *teddy = game.Prop("teddy", {2, 0.6f, 0});
    for (GameEntity* thing : {stool, teddy})
        thing->GetBelow<Rigidbody>()->Kinematic(true);
    const Vec3 leg{0.157f, sleeve.y, 0.157f};
    stool->transform->Position(sleeve - leg);
    teddy->transform->Position(stool->transform->Position() + Vec3{0.1f, 0.57f, 0});
    game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {teddy, stool};
    ASSERT_TRUE(isInArm(stool));
    auto* lens = game.Get<Camera>("Lens");
    lens->transform->PositionAndRotation(sleeve + Vec3{0, 1, 4}, Quat::Look({0, -1, -4}));
    Camera::BeforeDrawing.Raise(lens);
    EXPECT_FALSE(isInArm(stool));
    Camera::AfterDrawing.Raise(lens);
    EXPECT_TRUE(isInArm(stool)) << "it is put back";
}

// A mug stuck to the back of his open hand, and a rosette floated beside it.
TEST(PhotoPose, HisPalmIsAtWhatHeHolds)
{
    PropGame game(Studio(50));
    game.Seconds(0.3f);
    const Player& man = *Player::Instance();
    const Transform &fingers = *FindChildDeep(man.transform, "Fingers.R"), &hand = *fingers.Parent();
    GameEntity& apple = *game.Prop("apple", {1.5f, 0, 0});
    man.ObjectsPicker()->handRightPicker->attacher->Attach(apple.Get<Rigidbody>());
    game.Seconds(0.3f);
    game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {&apple};
    const Vec3 palm = *ArmsAside::PalmOn(man, apple),
               back = -ProjectOnPlane(fingers.Up(), hand.Up()).Normalized();
    apple.transform->Position(apple.transform->Position() + palm + back * 0.25f - DrawnBounds(apple).center);
    auto* lens = game.Get<Camera>("Lens");
    lens->transform->PositionAndRotation(palm + Vec3{0, 1, 4}, Quat::Look({0, -1, -4}));
    const auto gap = [&] {
        return Distance(DrawnBounds(apple).center, *ArmsAside::PalmOn(man, apple)) -
            DrawnBounds(apple).extents.x;
    };
    const auto turn = [&] {
        return Angle(ProjectOnPlane(fingers.Up(), hand.Up()),
            ProjectOnPlane(DrawnBounds(apple).center - hand.Position(), hand.Up()));
    };
    ASSERT_GT(gap(), 0.1f);
    ASSERT_GT(turn(), 150);
    Camera::BeforeDrawing.Raise(lens);
    EXPECT_LT(gap(), 0.06f);
    EXPECT_LT(turn(), 30);
    Camera::AfterDrawing.Raise(lens);
    EXPECT_GT(turn(), 150) << "it is put back";
}

TEST(PhotoPose, HeTakesHisArmsOffHisFaceForOnePicture)
{
    PropGame game(
        "- {template: player/man}\n"
        "- name: Tripod\n"
        "  components: [GameEntitiesFocusCameraRig: {fieldOfView: 30}, PhotoPose: {lenses: [$lens/Camera], "
        "tripod: $tripod/GameEntitiesFocusCameraRig}]\n"
        "  id: tripod\n"
        "  children: [{name: Lens, id: lens, components: [Camera: {enabled: false, fieldOfView: 30}]}]");
    game.Seconds(0.5f);
    const Player& man = *Player::Instance();
    auto* lens = game.Get<Camera>("Lens");
    for (const Rigidbody* hand : {man.Body()->handLeftRigidbody.Get(), man.Body()->handRightRigidbody.Get()})
    {
        SCOPED_TRACE(hand->Name());
        const Transform& bone = *hand->Get<PlayerBodyPartRig>()->RigBone();
        const Vec3 usual = bone.Position(), palm = bone.PointToWorld({0, 0.1f, 0});
        const Vec3 nose = man.GetBelow<PlayerHeadYawToCamera>()->FaceToward(palm).features[3];
        const Vec3 eye = nose + (palm - nose).Normalized() * 3;
        lens->transform->PositionAndRotation(eye, Quat::Look(nose - eye));
        const auto leastGap = [&] {
            float least = Unlimited;
            for (const Vec3 feature : man.GetBelow<PlayerHeadYawToCamera>()->FaceToward(eye).features) {
                const Vec3 way = (feature - eye).Normalized(), at = bone.PointToWorld({0, 0.1f, 0}) - eye;
                least = std::min(least, (at - way * Dot(at, way)).Length());
            }
            return least;
        };
        ASSERT_LT(leastGap(), 0.08f);
        Camera::BeforeDrawing.Raise(lens);
        EXPECT_GT(leastGap(), 0.09f);
        Camera::AfterDrawing.Raise(lens);
        EXPECT_LT(Distance(bone.Position(), usual), 0.001f);
    }
}

TEST(PhotoPose, NoArmSeemsToEndAtItsElbow)
{
    for (const std::string side : {"L", "R"}) {
        SCOPED_TRACE(side);
        PropGame game(Studio(40));
        game.Seconds(0.5f);
        const Transform& hand = *FindChildDeep(Player::Instance()->transform, "Hand." + side);
        const Vec3 elbow = hand.Parent()->Position();
        const Vec3 eye = elbow + (elbow - hand.Position()).Normalized() * 4;
        game.Get<Camera>("Lens")->transform->PositionAndRotation(eye, Quat::Look(elbow - eye));
        const auto aside = [&] {
            return ProjectOnPlane(hand.Position() - elbow, (elbow - eye).Normalized()).Length();
        };
        ASSERT_LT(aside(), 0.01f);
        Camera::BeforeDrawing.Raise(game.Get<Camera>("Lens"));
        EXPECT_GT(aside(), 0.09f);
        Camera::AfterDrawing.Raise(game.Get<Camera>("Lens"));
        EXPECT_LT(aside(), 0.01f);
    }
}

TEST(PhotoPose, ARosetteTurnsToTheLensInHisHand)
{
    PropGame game(Studio(40, "position: [0, 1, 6], rotation: [0, 180, 0], "));
    game.Seconds(0.3f);
    const Player& man = *Player::Instance();
    GameEntity& rosette = *game.Prop("rosette", {1.5f, 0, 0});
    man.ObjectsPicker()->handRightPicker->attacher->Attach(rosette.Get<Rigidbody>());
    game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {&rosette};
    const Vec3 palm = *ArmsAside::PalmOn(man, rosette);
    rosette.transform->PositionAndRotation(palm + Vec3{0.1f, 0.3f, 0}, Quat::Euler(0, 180, 180));
    game.Get<Camera>("Lens")->transform->Position(palm + Vec3{0, 0.3f, 6});
    const Transform& look = *rosette.GetBelow<GameEntityHashtagStatesAnimator>()->transform;
    const Vec3 grip = look.PointToLocal(palm);
    Camera::BeforeDrawing.Raise(game.Get<Camera>("Lens"));
    const Vec3 hand = *ArmsAside::PalmOn(man, rosette);
    EXPECT_LT(Distance(look.PointToWorld(grip), hand), 0.02f);
    EXPECT_GT(look.Forward().z, 0.8f);
    EXPECT_GT(look.Up().y, -0.5f) << "it is upside down";
    Camera::AfterDrawing.Raise(game.Get<Camera>("Lens"));
}

TEST(PhotoPose, TheHandThatHoldsAnythingIsInThePicture)
{
    for (const bool isRight : {false, true}) {
        SCOPED_TRACE(isRight);
        PropGame game(Studio(40));
        game.Seconds(0.3f);
        const Player& man = *Player::Instance();
        GameEntity& umbrella = *game.Prop("umbrella", {1.5f, 0, 0});
        const PlayerObjectsPicker& hands = *man.ObjectsPicker();
        (isRight ? hands.handRightPicker : hands.handLeftPicker)->attacher->Attach(umbrella.Get<Rigidbody>());
        game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {&umbrella};
        const auto& gaze = *man.GetBelow<PlayerHeadYawToCamera>();
        const Vec3 palm = *ArmsAside::PalmOn(man, umbrella), usual = gaze.FaceToward(palm).bulk[0];
        const Vec3 eye = usual + (usual - palm).Normalized() * 5, way = (usual - eye).Normalized();
        umbrella.transform->Position(palm + ProjectOnPlane(Vec3::Right, way).Normalized() * 0.4f);
        game.Get<Camera>("Lens")->transform->PositionAndRotation(eye, Quat::Look(way));
        ASSERT_TRUE(gaze.FaceToward(eye).Hides(palm, eye));
        Camera::BeforeDrawing.Raise(game.Get<Camera>("Lens"));
        EXPECT_FALSE(gaze.FaceToward(eye).Hides(*ArmsAside::PalmOn(man, umbrella), eye));
        Camera::AfterDrawing.Raise(game.Get<Camera>("Lens"));
    }
}

// A key hung in mid-air over the bed, clear of his open hand.
TEST(PhotoPose, WhatNoHandIsSeenAtLiesBesideHimOrIsAway)
{
    for (const bool isNamed : {false, true}) {
        SCOPED_TRACE(isNamed);
        PropGame game(Studio(50, "position: [0, 0.6, 5], rotation: [0, 180, 0], "));
        game.Seconds(0.3f);
        const Player& man = *Player::Instance();
        GameEntity& mug = *game.Prop("mug", {1.5f, 0, 0});
        man.ObjectsPicker()->handRightPicker->attacher->Attach(mug.Get<Rigidbody>());
        if (isNamed)
            game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {&mug};
        mug.transform->Position(*ArmsAside::PalmOn(man, mug) + Vec3{0, 0.6f, 0});
        Camera::BeforeDrawing.Raise(game.Get<Camera>("Lens"));
        EXPECT_EQ(mug.GetBelow<Renderer>()->shadowCasting == ShadowCasting::ShadowsOnly, !isNamed);
        if (isNamed) {
            EXPECT_NEAR(DrawnBounds(mug).Min().y, 0, 0.05f);
        }
        Camera::AfterDrawing.Raise(game.Get<Camera>("Lens"));
    }
}

// Of several, the film keeps another then.
TEST(PhotoPose, APhotographInWhichHeHidesAFaceForWantOfRoomIsWorthLess)
{
    std::string scene = Studio(60, "position: [0, 0.6, 4], rotation: [0, 180, 0], ");
    const std::string rig = "[GameEntitiesFocusCameraRig]";
    PropGame game(scene.replace(scene.find(rig), rig.size(), "[GameEntitiesFocusCameraRig, PhotoComposer]"));
    game.Seconds(0.5f);
    auto* lens = game.Get<Camera>("Lens");
    const Vec3 belly = FindChildDeep(Player::Instance()->transform, "Spine")->Position();
    GameEntity& teddy = *game.Prop("teddy", {0, 0, -1});
    teddy.Get<Rigidbody>()->Kinematic(true);
    game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {&teddy};
    lens->transform->Rotation(Quat::Look(belly - lens->transform->Position()));
    const auto worthWith = [&](float fieldOfView, Vec3 face) {
        teddy.transform->Position(
            teddy.transform->Position() + face - teddy.Get<KnownByFront>()->Face().center);
        game.Frames(2);
        lens->FieldOfView(fieldOfView);
        Camera::BeforeDrawing.Raise(lens);
        const float worth = game.Get<PhotoComposer>("Tripod")->Worth();
        Camera::AfterDrawing.Raise(lens);
        return worth;
    };
    const Vec3 behindHim = belly + Vec3::Back * 0.25f;
    const float usual = worthWith(60, behindHim);
    EXPECT_LT(worthWith(6, behindHim), usual - 1);
    EXPECT_NEAR(worthWith(60, behindHim), usual, 0.1f);
}

// He seemed to float over the kitchen floor, above his own shadow.
TEST(PhotoPose, APhotographInWhichNothingIsSeenToBearHisHeadIsWorthLess)
{
    std::string scene = Studio(60, "position: [0, 0.6, 4], rotation: [0, 180, 0], ");
    const std::string rig = "[GameEntitiesFocusCameraRig]";
    PropGame game(scene.replace(scene.find(rig), rig.size(), "[GameEntitiesFocusCameraRig, PhotoComposer]") +
        "- {name: Under his legs, components: [BoxCollider: {size: [2, 1, 2]}]}\n"
        "- {name: Below his head, components: [BoxCollider: {size: [0.2, 0.1, 0.2]}]}");
    const Vec3 away{0, -9, 0};
    for (const char* name : {"Under his legs", "Below his head"})
        game.Find(name)->transform->Position(away);
    game.Seconds(2);
    auto* lens = game.Get<Camera>("Lens");
    const Player& man = *Player::Instance();
    const Vec3 head = man.GetBelow<PlayerHeadYawToCamera>()->FaceToward(lens->transform->Position()).bulk[0],
               hips = FindChildDeep(man.transform, "Hips")->Position(),
               ahead = ProjectOnPlane(head - hips, Vec3::Up).Normalized();
    const auto worthOver = [&](Vec3 floor, Vec3 underLegs, Vec3 belowHead) {
        game.Find("Floor")->transform->Position(floor);
        game.Find("Under his legs")->transform->PositionAndRotation(underLegs, Quat::Look(ahead));
        game.Find("Below his head")->transform->Position(belowHead);
        Camera::BeforeDrawing.Raise(lens);
        const float worth = game.Get<PhotoComposer>("Tripod")->Worth();
        Camera::AfterDrawing.Raise(lens);
        return worth;
    };
    const Vec3 floor = Vec3::Down * 0.5f, legs = ProjectOnPlane(hips - ahead, Vec3::Up) + floor,
               nearHead = head + Vec3::Down * 0.45f;
    const float usual = worthOver(floor, away, away);
    EXPECT_LT(worthOver(away, away, away), usual - 0.5f) << "in mid-air";
    EXPECT_LT(worthOver(away, legs, nearHead), usual - 0.5f) << "arched up over the floor";
    EXPECT_EQ(worthOver(away, legs, away), usual) << "over the edge of a bed";
}

// He had it in a hand behind his knee.
TEST(PhotoPose, AnAppleBehindHisLegIsSeenThoughHeHoldsItToTheFloor)
{
    PropGame game(Studio(60));
    game.Seconds(0.3f);
    const Player& man = *Player::Instance();
    GameEntity& apple = *game.Prop("apple", {1.5f, 0, 0});
    man.ObjectsPicker()->handRightPicker->attacher->Attach(apple.Get<Rigidbody>());
    game.Seconds(1);
    game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {&apple};
    const Vec3 place = DrawnBounds(apple).center, way = Vec3{place.x, 0, place.z}.Normalized();
    ASSERT_TRUE(HasGroundBelow(apple, DrawnBounds(apple)));
    auto* lens = game.Get<Camera>("Lens");
    lens->transform->PositionAndRotation(
        place + way * 4 + Vec3::Up * 0.5f, Quat::Look(-way * 4 - Vec3::Up * 0.5f));
    const auto isHidden = [&] { return HisSkin(man, lens->transform->Position()).HidesMuchOf(apple); };
    EXPECT_FALSE(isHidden());
    Transform& thigh = *FindChildDeep(man.transform, "UpperLeg.R");
    const Vec3 across = Cross(way, Vec3::Up);
    thigh.PositionAndRotation(
        place + way * 0.25f - across * 0.15f, Quat::FromTo(thigh.Up(), across) * thigh.Rotation());
    ASSERT_TRUE(isHidden());
    Camera::BeforeDrawing.Raise(lens);
    EXPECT_FALSE(isHidden());
    Camera::AfterDrawing.Raise(lens);
}

// He clung to a lamp, and its pole was before the teddy.
TEST(PhotoPose, NoFixtureIsBeforeTheFaceOfWhatThePictureIsAbout)
{
    PropGame game(Studio(60, "position: [0, 0.6, 4], rotation: [0, 180, 0], ") +
        "- {template: house/fixtures/chandelier, name: Chandelier}");
    game.Seconds(0.5f);
    const Vec3 lens = game.Get<Camera>("Lens")->transform->Position();
    GameEntity &teddy = *game.Prop("teddy", {1, 0, 0}), &lamp = *game.Get<GameEntity>("Chandelier");
    teddy.Get<Rigidbody>()->Kinematic(true);
    game.Frames(2);
    const Vec3 face = teddy.Get<KnownByFront>()->Face(teddy.Get<KnownByFront>()->TurnFor(lens)).center;
    const auto isBefore = [&](Vec3 spot) { return Scenery::Crosses(lamp, lens, spot); };
    for (float height = 3; height > 0 && !(isBefore(face) && !IsHardlySeen(teddy, lens)); height -= 0.02f) {
        lamp.transform->Position({0.75f, height, 1});
        game.Frames();
    }
    game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {&teddy, &lamp};
    game.Frames(2);
    ASSERT_TRUE(isBefore(face));
    ASSERT_FALSE(IsHardlySeen(teddy, lens));
    Camera::BeforeDrawing.Raise(game.Get<Camera>("Lens"));
    EXPECT_FALSE(isBefore(DrawnFace(teddy)->center));
    Camera::AfterDrawing.Raise(game.Get<Camera>("Lens"));
}

// His belly covered the eyes of the teddy that the card was about.
TEST(PhotoPose, HeIsBeforeNoFaceOfWhatThePictureIsAbout)
{
    PropGame game(Studio(60, "position: [0, 0.6, 4], rotation: [0, 180, 0], "));
    game.Seconds(0.5f);
    const Player& man = *Player::Instance();
    const Vec3 lens = game.Get<Camera>("Lens")->transform->Position(),
               belly = FindChildDeep(man.transform, "Spine")->Position();
    GameEntity& teddy = *game.Prop("teddy", {0, 0, -1});
    teddy.Get<Rigidbody>()->Kinematic(true);
    teddy.transform->Rotation(Quat::Euler(0, 0, 90));
    game.Frames(2);
    for (float aside = 0; aside < 0.4f && IsHardlySeen(teddy, lens); aside += 0.02f) { // But for its feet.
        teddy.transform->Position(teddy.transform->Position() + belly + Vec3{aside, 0, -0.25f} -
            teddy.Get<KnownByFront>()->Face().center);
        game.Frames(2);
    }
    game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {&teddy};
    game.Frames(2);
    ASSERT_TRUE(HisSkin(man, lens).HidesFaceOf(teddy));
    ASSERT_FALSE(IsHardlySeen(teddy, lens));
    Camera::BeforeDrawing.Raise(game.Get<Camera>("Lens"));
    EXPECT_FALSE(HisSkin(man, lens).HidesFaceOf(teddy));
    Camera::AfterDrawing.Raise(game.Get<Camera>("Lens"));
}

TEST(PhotoPose, NobodyLooksOutFromBehindHimUnlessThePictureIsAboutThat)
{
    PropGame game(Studio(60, "position: [0, 0.6, 4], rotation: [0, 180, 0], "));
    game.Seconds(0.5f);
    const Vec3 lens = game.Get<Camera>("Lens")->transform->Position(),
               head = Player::Instance()->Entities().Head()->GetBoundsSafely().center;
    GameEntity& teddy = *game.Prop("teddy", {0, 0, -1});
    teddy.Get<Rigidbody>()->Kinematic(true);
    const auto isLump = [&] {
        const HisSkin skin(*Player::Instance(), lens);
        return skin.HidesAnyOfHeadOf(teddy) && !skin.HidesFaceOf(teddy);
    };
    for (float aside = 0; aside < 0.6f && !isLump(); aside += 0.02f) {
        teddy.transform->Position(teddy.transform->Position() + head + Vec3{aside, 0, -0.7f} -
            teddy.Get<KnownByFront>()->Face().center);
        game.Frames(2);
    }
    ASSERT_TRUE(isLump());
    const auto isDrawn = [&] {
        Camera::BeforeDrawing.Raise(game.Get<Camera>("Lens"));
        const bool isShown = teddy.GetBelow<Renderer>()->shadowCasting != ShadowCasting::ShadowsOnly;
        Camera::AfterDrawing.Raise(game.Get<Camera>("Lens"));
        return isShown;
    };
    EXPECT_FALSE(isDrawn());
    game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {&teddy};
    EXPECT_TRUE(isDrawn());
}

TEST(PhotoPose, ACushionThatStandsOnItsEdgeIsSeenLyingFlat)
{
    PropGame game(Studio(60, "position: [0, 0.6, 4], rotation: [0, 180, 0], "));
    game.Seconds(0.5f);
    GameEntity& cushion = *game.Prop("cushion", {0.9f, 0, 0});
    cushion.Get<Rigidbody>()->Kinematic(true);
    game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {&cushion};
    game.Frames(2);
    const float standing = DrawnBounds(cushion).Size().y;
    Camera::BeforeDrawing.Raise(game.Get<Camera>("Lens"));
    EXPECT_LT(DrawnBounds(cushion).Size().y, standing * 0.6f);
    EXPECT_NEAR(DrawnBounds(cushion).Min().y, 0, 0.05f);
    Camera::AfterDrawing.Raise(game.Get<Camera>("Lens"));
}

TEST(PhotoPose, SeenFromAboveATeddyLiesOnItsBackButNoDogStandsOnItsTail)
{
    for (const char* name : {"teddy", "dog"}) {
        SCOPED_TRACE(name);
        PropGame game(Studio(60, "position: [0, 4, 1.5], rotation: [68, 180, 0], "));
        GameEntity& thing = Falling(game, name);
        Camera::BeforeDrawing.Raise(game.Get<Camera>("Lens"));
        const Vec3 size = DrawnBounds(thing).Size();
        EXPECT_LT(size.y, std::max(size.x, size.z));
        Camera::AfterDrawing.Raise(game.Get<Camera>("Lens"));
    }
}

TEST(PhotoPose, AnUmbrellaThatHePointsAtTheLensIsSeenFromTheSide)
{
    PropGame game(Studio(40));
    game.Seconds(0.3f);
    const Player& man = *Player::Instance();
    GameEntity& umbrella = *game.Prop("umbrella", {1.5f, 0, 0});
    man.ObjectsPicker()->handRightPicker->attacher->Attach(umbrella.Get<Rigidbody>());
    game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {&umbrella};
    const Vec3 palm = *ArmsAside::PalmOn(man, umbrella);
    const Vec3 side = (palm - man.Entities().Head()->GetBoundsSafely().center).Normalized();
    const Vec3 way = ProjectOnPlane(side, Vec3::Up).Normalized();
    auto& camera = *game.Get<Camera>("Lens");
    camera.transform->PositionAndRotation(palm + way * 6, Quat::Look(-way));
    umbrella.transform->Position(
        umbrella.transform->Position() + palm + way * 0.6f - umbrella.GetBoundsSafely().center);
    const auto aside = [&] {
        const Vec3 middle = umbrella.GetBelow<MeshRenderer>()->Bounds().center;
        return ProjectOnPlane(middle - *ArmsAside::PalmOn(man, umbrella), way).Length();
    };
    const float before = aside();
    Camera::BeforeDrawing.Raise(&camera);
    EXPECT_GT(aside(), 0.4f) << "it was " << before;
    Camera::AfterDrawing.Raise(&camera);
    EXPECT_NEAR(aside(), before, 0.001f);
    EXPECT_LT(before, 0.2f);
}

TEST(PhotoPose, NobodyIsInThePictureByHalfAFace)
{
    for (const auto& [aside, isCut] : {std::pair{0.6f, false}, {1.75f, true}}) {
        SCOPED_TRACE(aside);
        PropGame game(Studio(30, "position: [0, 0.6, 4], rotation: [0, 180, 0], "));
        GameEntity* teddy = game.Prop("teddy", {aside, 0, -1});
        game.Seconds(0.5f);
        Camera::BeforeDrawing.Raise(game.Get<Camera>("Lens"));
        EXPECT_EQ(teddy->GetBelow<Renderer>()->shadowCasting == ShadowCasting::ShadowsOnly, isCut);
        Camera::AfterDrawing.Raise(game.Get<Camera>("Lens"));
    }
}

TEST(PhotoPose, HisCopyFromTheAtticIsInNoPicture)
{
    PropGame game(Studio(60, "position: [0, 0.6, 4], rotation: [0, 180, 0], ") +
        "- {name: Copy, position: [1, 0, 0], components: [PlayerDummy: {playerTemplate: "
        "house/fittings/attic/copy, namesOfKeptChildren: [player skinned meshes]}]}");
    game.Seconds(0.5f);
    const auto isDrawn = [&] {
        return game.Find("Copy")->GetBelow<Renderer>()->shadowCasting != ShadowCasting::ShadowsOnly;
    };
    EXPECT_TRUE(isDrawn());
    Camera::BeforeDrawing.Raise(game.Get<Camera>("Lens"));
    EXPECT_FALSE(isDrawn());
    Camera::AfterDrawing.Raise(game.Get<Camera>("Lens"));
    EXPECT_TRUE(isDrawn());
}

TEST(PhotoPose, ACrateBeforeHimStepsAsideWithTheMugOnItUnlessThePictureIsAboutThat)
{
    for (const bool isAboutMug : {false, true}) {
        PropGame game(
            "- {template: player/man}\n"
            "- {name: Lens, id: lens, position: [0, 0.5, 4], components: [Camera: {enabled: false}]}\n"
            "- {name: Pose, id: pose, components: [GameEntitiesFocusCameraRig, PhotoPose: {lenses: "
            "[$lens/Camera], tripod: $pose/GameEntitiesFocusCameraRig}]}");
        GameEntity* crate = game.Prop("crate", {0, 0, 2});
        GameEntity* mug = game.Prop("mug", {0, crate->GetBoundsSafely().Max().y, 2});
        if (isAboutMug)
            game.Get<GameEntitiesFocusCameraRig>("Pose")->gameEntities = {mug};
        game.Seconds(0.5f);
        auto* camera = game.Get<Camera>("Lens");
        Camera::BeforeDrawing.Raise(camera);
        for (GameEntity* thing : {crate, mug})
            EXPECT_EQ(thing->GetBelow<Renderer>()->shadowCasting == ShadowCasting::ShadowsOnly, !isAboutMug)
                << thing->Name();
        Camera::AfterDrawing.Raise(camera);
        EXPECT_NE(crate->GetBelow<Renderer>()->shadowCasting, ShadowCasting::ShadowsOnly);
    }
}

TEST(PhotoPose, AStoolThatTheEdgeCutsBeforeHimStepsAsideWithTheAppleOnIt)
{
    for (const float away : {2.2f, -1.5f}) {
        SCOPED_TRACE(away);
        PropGame game(
            "- {template: player/man}\n"
            "- name: Tripod\n"
            "  components: [GameEntitiesFocusCameraRig: {fieldOfView: 30}, PhotoPose: {lenses: "
            "[$lens/Camera], "
            "tripod: $tripod/GameEntitiesFocusCameraRig}]\n"
            "  id: tripod\n"
            "  children: [{name: Lens, id: lens, position: [0, 1, 5], rotation: [5, 180, 0], components: "
            "[Camera: {enabled: false, fieldOfView: 30}]}]");
        GameEntity* stool = game.Prop("stool", {0.9f, 0, away});
        GameEntity* apple = game.Prop("apple", {0.9f, stool->GetBoundsSafely().Max().y, away});
        game.Seconds(0.5f);
        auto* lens = game.Get<Camera>("Lens");
        Camera::BeforeDrawing.Raise(lens);
        for (GameEntity* thing : {stool, apple})
            EXPECT_EQ(thing->GetBelow<Renderer>()->shadowCasting == ShadowCasting::ShadowsOnly, away > 0)
                << thing->Name();
        Camera::AfterDrawing.Raise(lens);
    }
}

TEST(PhotoPose, WhatOnlyGuidesThePlayerIsInNoPicture)
{
    PropGame game;
    const std::vector<std::string>& layers = ProjectSettings::Current().layers;
    for (const char* photographer : {"missions/photographer", "ui/mission/snapshot"})
        for (const Camera* lens : PropGame::Load<Transform>(photographer)->GetAllBelow<Camera>(true)) {
            for (int layer = 0; layer < std::ssize(layers); ++layer)
                EXPECT_EQ(lens->cullingMask.Has(layer), !layers[layer].empty() && layers[layer] != "UI")
                    << layers[layer];
            for (const char* guide :
                {"missions/ring", "missions/big_ring", "player/mark", "hashtags/functions/twinkle"})
                for (const Renderer* part : PropGame::Load<Transform>(guide)->GetAllBelow<Renderer>(true))
                    EXPECT_FALSE(lens->cullingMask.Has(part->object->Layer()))
                        << guide << ": " << part->Name();
        }
}
