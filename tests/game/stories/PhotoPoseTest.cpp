/*
 * Checks how the man's head, reported faces and things in the scene behave when a picture is
 * taken. Head tests call LookInto, measure the bones, and call LookAway so that the next case
 * starts from the usual pose. Tests of what is drawn raise BeforeDrawing and AfterDrawing by hand
 * on a camera that is switched off, and look at shadowCasting in between. Others compare the faces
 * of toys with their eyes, and camera masks with layers.
 */
#include "engine/data/ProjectSettings.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Renderer.h"
#include "framework/wiring/Transforms.h"
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "game/camera/sight/MustSee.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "tests/support/PropGame.h"

using namespace game;

/// He, and a lens that is posed for, wherever a test puts it.
static std::string Studio(int fieldOfView, const std::string& place = "")
{
    // The place is pasted right before "components", so unless it is empty it must end with a
    // comma and a space.
    return "- {template: player/man}\n"
           "- {name: Lens, id: lens, " +
        place + "components: [Camera: {enabled: false, fieldOfView: " + std::to_string(fieldOfView) +
        R"(}]}
- {name: Tripod, id: tripod, components: [GameEntitiesFocusCameraRig]}
- {name: Pose, components: [PhotoPose: {lenses: [$lens/Camera], tripod: $tripod/GameEntitiesFocusCameraRig}]}
)";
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
            // Put back to the same spot for each turn, so that movement during the two frames
            // doesn't add up.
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
        // Past 85 degrees the limit follows his usual pose: with a usual bend of 20 it is 93, with
        // 100 it is 108.
        EXPECT_LT(bend, std::max(usual, 85.0f) + lean);
        // The neck has to take its share. If the head bends 60 degrees from the chest, less than
        // 38 may lie between neck and head.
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
        // Place and bend are given in the chest's frame, so the cases mean the same however he
        // lies. The offsets are about 0.24, 0.18 and 0.23 long, more than the 0.15 allowed once he
        // looks into the lens.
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
    // The pose must have moved the nose noticeably, or the next checks couldn't tell the drawn
    // place from the usual one.
    EXPECT_GT(Distance(drawn, usual), 0.05f);
    game.Frames();
    // LookAway has already put the head back, but for one frame the face is still reported where
    // it was drawn. A frame later it follows the bone again.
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
        // Out of the way first, to learn where the head moves when nothing stops it.
        board.Position({0, 9, 0});
        gaze.LookInto(usual + lens * 4);
        const Vec3 way = (gaze.headBone->PointToWorld(up) - usual).Normalized();
        EXPECT_GT(far(way), 0.02f);
        gaze.LookAway();
        constexpr float head = 0.2f;
        // The board is 0.06 thick along the axis that Look turns to the way. With its centre 0.2 +
        // 0.03 off, its near side is 0.2 from the usual point, and the head may now move less than
        // 0.01 instead of more than 0.02.
        board.PositionAndRotation(usual + way * (head + 0.03f), Quat::Look(way));
        gaze.LookInto(usual + lens * 4);
        EXPECT_LT(far(way), 0.01f);
        // FaceToward must foresee the pose that the board allows, not the free one, so its first
        // bulk is compared with the bone.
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
        // This is the near side of the board, 0.2 from the posed head; its centre goes 0.03
        // farther. Above him the head has to give way until 0.23 to 0.25 is free, which makes room
        // for the cap. Behind him 0.19 to 0.21 will do, so it hardly moves.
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
            // Taking away the part along the line of sight leaves the distance from the pompom to
            // the line through the feature. A pompom right in front of an eye gives 0, however
            // near the lens it is.
            least = std::min(least, (pompom - view * Dot(pompom, view)).Length());
        }
        return least;
    };
    for (const Vec3 covered : gaze.FaceToward(lens).features) {
        // Swings the cap so that the pompom, 0.3 up its axis, points at the feature. It starts
        // from the axis as it is, so the previous round needs no undoing.
        cap.Rotation(Quat::FromTo(cap.Up(), covered - cap.Position()) * cap.Rotation());
        const float before = leastGap();
        gaze.LookInto(lens);
        EXPECT_GT(leastGap(), 0.08f) << "it was " << before;
        constexpr float head = 0.21f, pompom = 0.058f;
        // Clearing the line of sight mustn't push the pompom into the head: the centres stay more
        // than 0.21 + 0.058 = 0.268 apart.
        EXPECT_GT(Distance(cap.PointToWorld({0, 0.3f, 0}), gaze.headBone->PointToWorld({0, 0.17f, 0})),
            head + pompom);
        gaze.LookAway();
        // LookAway restores the cap as this round had turned it, not as it hung at first.
        EXPECT_NEAR(leastGap(), before, 0.001f);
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
    // ShadowsOnly between the two events takes the copy out of the picture but leaves its shadow;
    // after the second event it is drawn again.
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
        // The two go together: both hidden when the picture isn't about the mug, both drawn when
        // it is, although the tripod was given the mug alone.
        for (GameEntity* thing : {crate, mug})
            EXPECT_EQ(thing->GetBelow<Renderer>()->shadowCasting == ShadowCasting::ShadowsOnly, !isAboutMug)
                << thing->Name();
        Camera::AfterDrawing.Raise(camera);
        EXPECT_NE(crate->GetBelow<Renderer>()->shadowCasting, ShadowCasting::ShadowsOnly);
    }
}

TEST(PhotoPose, WhatOnlyGuidesThePlayerIsInNoPicture)
{
    PropGame game;
    const std::vector<std::string>& layers = ProjectSettings::Current().layers;
    for (const char* photographer : {"missions/photographer", "ui/mission/snapshot"})
        for (const Camera* lens : PropGame::Load<Transform>(photographer)->GetAllBelow<Camera>(true)) {
            // The masks must hold each named layer but UI, and no unnamed one, so a new named
            // layer has to be added to these cameras too. The guides below can then lie only on UI
            // or on a layer without a name.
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
