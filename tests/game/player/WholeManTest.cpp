// What others do with the real man.
#include "engine/animation/Animator.h"
#include "engine/data/ProjectSettings.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/DecalProjector.h"
#include "engine/rendering/draw/Skin.h"
#include "framework/wiring/Transforms.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/entities/GameEntityDataSaver.h"
#include "game/player/PlayerDummy.h"
#include "game/player/PlayerTeleporter.h"
#include "game/player/PlayerTrigger.h"
#include "game/player/Players.h"
#include "game/player/PlayersSaver.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/body/PlayerBodyPartRig.h"
#include "game/player/face/PlayerFaceController.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/vitals/PlayerEnergy.h"
#include "game/player/vitals/PlayerFainter.h"
#include "tests/support/PropGame.h"

using namespace game;

// The parts that are entities go through the curve that makes toys of props.
TEST(Player, WeighsInEveryPartWhatHisCrawlIsTunedFor)
{
    PropGame game("- {template: player/man}");
    game.Frames();
    for (const auto& [part, mass] :
        {std::pair{"Hip", 4.0f}, {"head", 3.0f}, {"Left hand", 1.0f}, {"Right foot", 1.1f}})
        EXPECT_NEAR(game.Get<Rigidbody>(part)->Mass(), mass, 0.05f) << part;
}

TEST(PlayerTrigger, TellsOnceForAllHisLimbsAndNotWhileHeSleeps)
{
    PropGame game(
        "- {template: player/man}\n"
        "- {name: Zone, position: [5, 0, 0], components: [BoxCollider: {size: [4, 4, 4], isTrigger: true}, "
        "PlayerTrigger]}");
    PlayerTrigger& zone = *game.Get<PlayerTrigger>("Zone");
    std::string told;
    const EventToken tokens[]{zone.PlayerEntered.Add([&](auto*, Player*) { told += "+"; }),
        zone.PlayerExited.Add([&](auto*, Player*) { told += "-"; })};
    game.Seconds(0.3f);
    Player& man = *Player::Instance();
    const auto goTo = [&](float x) {
        man.Teleporter()->TeleportTo({x, 0, 0}, {});
        game.Seconds(0.3f);
    };
    goTo(5);
    EXPECT_EQ(told, "+");
    man.Energy()->LoseEnergy(9);
    game.Frames(3);
    EXPECT_EQ(told, "+-");
    man.Energy()->RechargeEnergy();
    man.Energy()->RecoverFromExhausted();
    game.Frames(3);
    goTo(0);
    EXPECT_EQ(told, "+-+-");
}

TEST(PlayerEventTrigger, LeavesThePlayerThatItListenedToEvenIfHeIsGone)
{
    PropGame game(R"(
- {template: player/man}
- name: Ear
  id: ear
  components:
  - IntBehaviour: {maxValue: 9}
  - PlayerEventTrigger: {onInvincibleStart: [{target: $ear/IntBehaviour, call: Add, value: 1}]}
  - PlayerEffectByAppendage
)");
    SceneObject& ear = *game.Find("Ear");
    for (const bool listens : {false, true, false, true}) {
        ear.Active(listens);
        Player::Instance()->IsInvincible(true);
        Player::Instance()->IsInvincible(false);
    }
    EXPECT_EQ(ear.Get<IntBehaviour>()->Value(), 2);
    DestroyNow(Player::Instance()->object);
    ear.Active(false);
}

TEST(PlayerDummy, IsALimpBodyWithSkinAndNobodysPlayer)
{
    LogRecorder log(LogRecorder::Loud);
    PropGame game(R"(
- {name: Pipe}
- name: Dummy
  position: [4, 2, 0]
  components:
  - PlayerDummy: {playerTemplate: player/man, namesOfKeptChildren: [player skinned meshes]}
)");
    PlayerDummy& dummy = *game.Get<PlayerDummy>("Dummy");
    PlayerDummy::BodyAttachement& pipe = dummy.bodyAttachements.emplace_back();
    pipe.attachement = game.Find("Pipe");
    pipe.spawnInstance = false;
    game.Frames();
    EXPECT_TRUE(Players::Instances().empty());
    EXPECT_FALSE(Player::Instance());
    game.Seconds(3);
    EXPECT_EQ(dummy.object->ChildCount(), 2);
    EXPECT_EQ(game.Find("Pipe")->transform->Parent()->Name(), "head");
    const Vec3 head = game.Get<Rigidbody>("head")->WorldCentreOfMass();
    EXPECT_LT(head.y, 0.5f);
    EXPECT_LT(Distance(game.Find("Lid.L")->transform->Position(), head), 0.4f);
    EXPECT_EQ(log.Count(LogKind::Warning) + log.Count(LogKind::Error), 0);
}

TEST(PlayersSaver, GivesHisHeadBackWhatItKept)
{
    PropGame game("- {template: player/man}\n- {name: Saver, components: [PlayersSaver]}");
    const auto bumps = [] {
        return Player::Instance()->Entities().Head()->DataSaver().Root().GetChildInt("bumps");
    };
    bumps()->Value(3);
    game.Get<PlayersSaver>("Saver")->Save();
    bumps()->Value(4);
    DestroyNow(Player::Instance()->object);
    Instantiate(game.Load<Player>("player/man"));
    EXPECT_EQ(bumps()->Value(), 0);
    game.Find("Saver")->Add<PlayersSaver>();
    EXPECT_EQ(bumps()->Value(), 4);
}

// Else they glowed in the sun.
TEST(Pyjamas, FoldsAreLitAsTheyLie)
{
    PropGame game("- {template: player/man}");
    game.Seconds(0.3f);
    SkinnedMeshRenderer& body = *game.Get<SkinnedMeshRenderer>("Body");
    for (const std::string bone : {"UpperLeg.L", "UpperArm.R"})
        for (const float angle : {-150.0f, 150.0f}) {
            Transform& limb = *FindChildDeep(Player::Instance()->transform, bone);
            const Quat usual = limb.LocalRotation();
            limb.LocalRotation(Quat::AngleAxis(angle, {1, 0.3f, 0.2f}) * usual);
            std::vector<SkinVertex> bent;
            Skin::Bend(body, bent);
            limb.LocalRotation(usual);
            const std::vector<int>& cloth = body.mesh->Triangles(0);
            float wrong = 0, all = 0;
            for (size_t i = 0; i < cloth.size(); i += 3) {
                const SkinVertex &a = bent[cloth[i]], &b = bent[cloth[i + 1]], &c = bent[cloth[i + 2]];
                const Vec3 face = Cross(b.position - a.position, c.position - a.position);
                all += face.Length();
                for (const SkinVertex* corner : {&a, &b, &c})
                    wrong +=
                        Dot(face.Normalized(), corner->normal.Normalized()) < 0.3f ? face.Length() / 3 : 0;
            }
            EXPECT_LT(wrong / all, 0.004f) << bone << " turned by " << angle;
        }
}

// Else it looked torn.
TEST(Pyjamas, AreNotInsideOutWhereHisArmReachesPastHisEar)
{
    PropGame game("- {template: player/man}");
    game.Seconds(0.3f);
    SkinnedMeshRenderer& body = *game.Get<SkinnedMeshRenderer>("Body");
    const Mesh& mesh = *body.mesh;
    const auto asBonesTurnIt = [&](int vertex) {
        Vec3 normal;
        for (int k = 0; k < 4; ++k) {
            const int bone = mesh.Weights()[vertex].bones[k];
            const Vec3 own = mesh.BindPoses()[bone].Vector(mesh.Normals()[vertex]);
            normal += body.bones[bone]->ToWorld().Vector(own) * mesh.Weights()[vertex].weights[k];
        }
        return normal;
    };
    const auto insideOut = [&] {
        std::vector<SkinVertex> bent;
        Skin::Bend(body, bent);
        const std::vector<int>& cloth = mesh.Triangles(0);
        float area = 0;
        for (size_t i = 0; i < cloth.size(); i += 3) {
            const Vec3 a = bent[cloth[i]].position;
            const Vec3 face = Cross(bent[cloth[i + 1]].position - a, bent[cloth[i + 2]].position - a);
            if (Dot(face, asBonesTurnIt(cloth[i])) < 0)
                area += face.Length() / 2;
        }
        return area;
    };
    for (const std::string side : {"L", "R"}) {
        Transform& arm = *FindChildDeep(Player::Instance()->transform, "UpperArm." + side);
        const Quat usual = arm.Rotation();
        arm.Rotation(Quat::FromTo(arm.Up(), arm.Parent()->Up()) * usual);
        EXPECT_LT(insideOut(), 0.007f) << "square metres";
        arm.Rotation(usual);
    }
}

// Else he had none, and ended in a flat edge.
TEST(Pyjamas, HaveASeatWhereHisKneesAreDrawnUp)
{
    PropGame game("- {template: player/man}");
    game.Seconds(0.3f);
    SkinnedMeshRenderer& body = *game.Get<SkinnedMeshRenderer>("Body");
    const Transform& hips = *FindChildDeep(Player::Instance()->transform, "Hips");
    for (const std::string bone : {"UpperLeg.L", "UpperLeg.R"}) {
        Transform& leg = *FindChildDeep(Player::Instance()->transform, bone);
        leg.Rotation(Quat::FromTo(leg.Up(), hips.Rotation() * Vec3{0, 0.77f, 0.64f}) * leg.Rotation());
    }
    std::vector<SkinVertex> bent;
    Skin::Bend(body, bent);
    float depth = 0;
    for (const int i : body.mesh->Triangles(0))
        depth = std::max(depth, -hips.PointToLocal(bent[i].position).y);
    EXPECT_GT(depth, 0.15f) << "metres below the middle of his hips";
}

TEST(Pyjamas, DoNotHopWhereHisArmTurnsRightRound)
{
    PropGame game("- {template: player/man}");
    game.Seconds(0.3f);
    SkinnedMeshRenderer& body = *game.Get<SkinnedMeshRenderer>("Body");
    Transform& arm = *FindChildDeep(Player::Instance()->transform, "UpperArm.L");
    const Quat usual = arm.LocalRotation();
    for (const Vec3 axis : {Vec3::Right, Vec3::Up, Vec3{0.5f, 0.3f, 0.8f}}) {
        std::vector<SkinVertex> before, now;
        float hop = 0;
        for (int angle = 0; angle <= 360; ++angle) {
            arm.LocalRotation(Quat::AngleAxis(static_cast<float>(angle), axis.Normalized()) * usual);
            Skin::Bend(body, now);
            for (const int i : body.mesh->Triangles(0))
                hop = std::max(hop, before.empty() ? 0 : Distance(before[i].position, now[i].position));
            std::swap(before, now);
        }
        EXPECT_LT(hop, 0.06f) << "metres for each degree";
    }
    arm.LocalRotation(usual);
}

// Else his instep came through it, and the rest of it sat at his heel like a lump.
TEST(Pyjamas, CuffStaysAboveHisFootWhereHisToesAreDrawnUp)
{
    PropGame game("- {template: player/man}");
    game.Seconds(0.3f);
    SkinnedMeshRenderer& body = *game.Get<SkinnedMeshRenderer>("Body");
    for (const std::string side : {"L", "R"}) {
        Transform& foot = *FindChildDeep(Player::Instance()->transform, "Foot." + side);
        const Transform& shin = *foot.Parent();
        const Vec3 ahead = ProjectOnPlane(foot.Up(), shin.Up()).Normalized();
        foot.Rotation(Quat::FromTo(foot.Up(), ahead - shin.Up() * 0.42f) * foot.Rotation());
        const Vec3 sole = ProjectOnPlane(shin.Up(), foot.Up()).Normalized();
        std::vector<SkinVertex> bent;
        Skin::Bend(body, bent);
        float deepest = -1;
        for (const int i : body.mesh->Triangles(0))
            if (const Vec3 way = bent[i].position - foot.Position();
                way.Length() < 0.16f && Dot(way, ahead) > 0.05f)
                deepest = std::max(deepest, Dot(way, sole));
        EXPECT_LT(deepest, 0.03f) << "metres below his ankle";
        EXPECT_GT(deepest, -0.1f);
    }
}

// Else his belly and his sleeves ended in a flat line, as if he had sunk into the floor.
TEST(Pyjamas, LieRoundOnWhatHeLiesOn)
{
    PropGame game("- {template: player/man}\n"
                  "- {name: Board, position: [0, -5, 0], components: [BoxCollider: {size: [4, 1, 4]}]}");
    game.Seconds(1);
    SkinnedMeshRenderer& body = *game.Get<SkinnedMeshRenderer>("Body");
    std::vector<SkinVertex> usual, bent;
    Skin::Bend(body, usual);
    const auto lowest = [&](const std::vector<SkinVertex>& vertices) {
        float height = Unlimited;
        for (const int i : body.mesh->Triangles(0))
            if (vertices[i].normal.y < 0)
                height = std::min(height, vertices[i].position.y);
        return height;
    };
    constexpr float sunk = 0.04f, above = 0.1f;
    const float top = lowest(usual) + sunk;
    game.Find("Board")->transform->Position({0, top - 0.5f, 0});
    Skin::Bend(body, bent);
    EXPECT_GT(lowest(bent), top - 0.002f);
    std::set<int> touching;
    for (const int i : body.mesh->Triangles(0)) {
        if (usual[i].position.y > top + above)
            EXPECT_LT(Distance(usual[i].position, bent[i].position), 0.001f);
        else if (usual[i].normal.y < 0 && bent[i].position.y < top + 0.002f)
            touching.insert(i);
    }
    EXPECT_FALSE(touching.empty()) << "he doesn't hover either";
}

// His neck drew it into his head, which seemed to be sawn off there.
TEST(JawStaysRound, HeHasAChinWhereHisHeadIsUpsideDown)
{
    PropGame game("- {template: player/man}");
    game.Seconds(0.3f);
    const SkinnedMeshRenderer& body =
        *FindChildDeep(Player::Instance()->transform, "Body")->Get<SkinnedMeshRenderer>();
    Transform& head = *Player::Instance()->GetBelow<PlayerHeadYawToCamera>()->headBone;
    Transform& neck = *head.Parent()->Parent();
    const auto farthest = [&] {
        std::vector<SkinVertex> bent;
        Skin::Bend(body, bent);
        const auto bone = std::ranges::find(body.bones, &head, &Ref<Transform>::Get) - body.bones.begin();
        float most = 0;
        for (const int i : body.mesh->Triangles(1))
            if (const Vec3 still = body.mesh->BindPoses()[bone].Point(body.mesh->Vertices()[i]);
                still.y > -0.025f && still.y < 0.1f && std::abs(still.x) < 0.15f)
                most = std::max(most, Distance(bent[i].position, head.PointToWorld(still)));
        return most;
    };
    // What he lies on pushes it toward his chest.
    head.PositionAndRotation(
        neck.Position() - neck.Up() * 0.1f, Quat::AngleAxis(-70, neck.Right()) * neck.Rotation());
    EXPECT_LT(farthest(), 0.05f);
}

class Nightcap : public testing::Test
{
protected:
    void SetUp() override
    {
        game.Seconds(0.3f);
        gaze = Player::Instance()->GetBelow<PlayerHeadYawToCamera>();
        gaze->headBone->Position({0, 3, 0}); // Where nothing else is.
        head = gaze->headBone->PointToWorld({0, 0.17f, 0});
    }
    /// How far its crown, or with the hem and the pompom his whole skin, reaches from his head.
    float Reach(const char* skin, const std::function<float(Vec3)>& measure)
    {
        std::vector<SkinVertex> vertices;
        Skin::Bend(*FindChildDeep(Player::Instance()->transform, skin)->Get<SkinnedMeshRenderer>(), vertices);
        float most = -Unlimited;
        for (const SkinVertex& vertex : vertices)
            most = std::max(most, measure(vertex.position - head));
        return most;
    }
    void PutBoard(Vec3 way, float distance)
    {
        game.Find("Board")->transform->PositionAndRotation(head + way * distance, Quat::Look(way));
    }

    PropGame game{"- {template: player/man}\n"
                  "- {name: Board, components: [BoxCollider: {size: [0.9, 0.9, 0.06]}]}"};
    PlayerHeadYawToCamera* gaze = nullptr;
    Vec3 head;
};

TEST_F(Nightcap, LiesFlatBetweenHisHeadAndWhateverThatLiesOn)
{
    for (const Vec3 side : {Vec3{0, 1, 0}, {0.5f, 1, 0}, {-0.5f, 1, -0.5f}, {0, 0.7f, -1}}) {
        const Vec3 way = gaze->headBone->Rotation() * side.Normalized();
        const auto depth = [&](Vec3 point) { return Dot(point, way) - 0.2f; };
        PutBoard(way, 9);
        const float before = Reach("Crown", depth);
        PutBoard(way, 0.23f);
        EXPECT_LT(Reach("Crown", depth), 0.01f) << "it went in by " << before;
        EXPECT_GT(before, 0.03f);
    }
}

// Else his skull showed through it, and the cap through its hem.
TEST_F(Nightcap, StaysOnHisHeadWhateverLiesOnHisBrow)
{
    const auto layers = [&](float board) {
        std::vector<float> all;
        PutBoard(gaze->headBone->Rotation() * Vec3{0.1f, 0.7f, 1}.Normalized(), board);
        Reach("Crown", [&](Vec3 point) { return all.emplace_back(point.Length()); });
        return all;
    };
    constexpr float skull = 0.188f;
    const std::vector<float> usual = layers(9), pressed = layers(0.2f);
    for (size_t i = 0; i < usual.size(); ++i)
        EXPECT_GT(pressed[i], std::min(usual[i], skull) - 0.001f);
}

// Else it seemed to be sawn off.
TEST_F(Nightcap, IsStillWholeWhereHeStandsOnHisHead)
{
    const Vec3 way = gaze->headBone->Up();
    const auto beside = [&](Vec3 point) {
        return Dot(point, way) > 0.1f ? ProjectOnPlane(point, way).Length() : 0;
    };
    PutBoard(way, 9);
    const float usual = Reach("Body", beside);
    PutBoard(way, 0.26f);
    EXPECT_GT(Reach("Body", beside), usual + 0.05f) << "its pompom lies beside his head";
}

// Spread out flat with the rest, it was a torn white plate.
TEST_F(Nightcap, KeepsItsHemRoundHisBrowWhereHeStandsOnHisHead)
{
    const Vec3 way = gaze->headBone->Up(), left = gaze->headBone->Rotation() * Vec3::Left;
    const auto width = [&](Vec3 point) { // His pompom lies to the right.
        const float height = Dot(point, way);
        return height > 0.04f && height < 0.11f ? Dot(point, left) : 0;
    };
    PutBoard(way, 9);
    const float usual = Reach("Body", width);
    PutBoard(way, 0.23f);
    EXPECT_NEAR(Reach("Body", width), usual, 0.015f);
}

// A sharp rim along a wall looked sawn off, too.
TEST_F(Nightcap, IsNarrowerWhereItTouchesAWall)
{
    const Vec3 way = gaze->headBone->Up();
    constexpr float wall = 0.23f;
    const auto width = [&](float nearest, float farthest) {
        return Reach("Crown", [&](Vec3 point) {
            const float off = wall - Dot(point, way);
            return off > nearest && off < farthest ? ProjectOnPlane(point, way).Length() : 0;
        });
    };
    PutBoard(way, wall + 0.03f);
    EXPECT_LT(width(-0.01f, 0.02f), width(0.03f, 0.08f) - 0.05f);
}

TEST_F(Nightcap, KeepsItsShapeBesideWhatHeHolds)
{
    const Vec3 up = gaze->headBone->Up();
    const auto height = [&](Vec3 point) { return Dot(point, up); };
    const float usual = Reach("Crown", height);
    GameEntity& can = *game.Prop("can", {5, 0, 5});
    PlayerObjectPicker& hand = *Player::Instance()->ObjectsPicker()->handRightPicker;
    for (const bool isHeld : {false, true}) {
        if (isHeld)
            hand.attacher->Attach(can.Get<Rigidbody>());
        can.transform->Position(head + up * 0.36f);
        EXPECT_EQ(std::abs(Reach("Crown", height) - usual) < 0.001f, isHeld);
    }
}

// Else it was flat for no reason that one sees: below what a picture leaves out, and in doorways, which are
// shut for things.
TEST_F(Nightcap, KeepsItsShapeInWhatIsNotThereForHim)
{
    const Vec3 up = gaze->headBone->Up();
    const auto height = [&](Vec3 point) { return Dot(point, up); };
    const float usual = Reach("Crown", height);
    PutBoard(up, 0.23f);
    SceneObject& board = *game.Find("Board");
    EXPECT_LT(Reach("Crown", height), usual - 0.03f);
    OutOfPicture aside;
    aside.Add(board);
    EXPECT_NEAR(Reach("Crown", height), usual, 0.001f);
    aside.PutBack();
    EXPECT_LT(Reach("Crown", height), usual - 0.03f);
    board.Layer(ProjectSettings::Current().Layer("Threshold"));
    EXPECT_NEAR(Reach("Crown", height), usual, 0.001f);
}

TEST(PlayerHeadYawToCamera, HisPompomSwingsOffHisFaceForThePlayer)
{
    PropGame game("- {template: player/man}\n- {name: Eye, tag: Main Camera, components: [Camera]}");
    game.Seconds(3);
    const PlayerHeadYawToCamera& gaze = *Player::Instance()->GetBelow<PlayerHeadYawToCamera>();
    const Transform &head = *gaze.headBone, &cap = *gaze.capTip;
    PlayerBodyPartRig& rig = *game.Get<PlayerBodyPartRig>("Nightcap");
    const Vec3 usual = rig.bonusRotation;
    for (const Vec3 side : {Vec3{0, 0.17f, 3}, {2, 1, 2}, {-2, 1, 2}})
        for (const int i : {0, 1}) {
            const Vec3 lens = head.PointToWorld(side);
            game.Find("Eye")->transform->Position(lens);
            rig.bonusRotation = usual;
            game.Seconds(2);
            const auto gap = [&] {
                const Vec3 view = (head.PointToWorld(gaze.features[i]) - lens).Normalized();
                const Vec3 pompom = cap.PointToWorld({0, 0.3f, 0}) - lens;
                return (pompom - view * Dot(pompom, view)).Length();
            };
            const Vec3 feature = head.PointToWorld(gaze.features[i]);
            const Vec3 over = feature + (lens - feature).Normalized() * 0.08f - cap.Position();
            const Quat turn = Quat::FromTo(cap.Up(), over) * cap.Rotation();
            rig.bonusRotation = (Quat::Euler(usual) * cap.Rotation().Inverse() * turn).Eulers();
            game.Frames();
            EXPECT_LT(gap(), 0.09f) << "it swings, and doesn't jump";
            game.Seconds(2);
            EXPECT_GT(gap(), 0.1f);
        }
}

TEST(PlayerBodyComesToRest, HisLegsHangDownOverAnEdge)
{
    PropGame game(R"(
- {template: player/man, position: [0, 0.82, 0]}
- {name: ledge, position: [0, 0.4, 1], components: [BoxCollider: {size: [3, 0.8, 2]}]}
)");
    game.Seconds(3);
    const PlayerBody& body = *Player::Instance()->Body();
    EXPECT_GT(body.chestRigidbody->Position().y, 0.9f) << "he has slid off";
    for (const Rigidbody* foot : {body.footLeftRigidbody.Get(), body.footRightRigidbody.Get()})
        EXPECT_LT(foot->Position().y, 0.62f);
}

TEST(PlayerFaceController, ShowsHowHeIsUnlessAFaceIsAskedFor)
{
    PropGame game("- {template: player/man}");
    Player& man = *Player::Instance();
    PlayerFaceController& face = *man.Face();
    const auto shows = [&](const char* eyes, const char* mouth) {
        game.Seconds(1);
        return face.anim->IsInState(eyes, 0) && face.anim->IsInState(mouth, 1);
    };
    EXPECT_TRUE(shows("Close", "Snore"));
    man.Fainter()->Faint();
    EXPECT_TRUE(shows("Eddy", "Wow"));

    face.SetEyesOverrideForDuration(PlayerFaceController::EyesType::Smile, 1);
    game.Seconds(0.7f);
    face.SetEyesOverrideForDuration(PlayerFaceController::EyesType::Wave, 1);
    game.Seconds(0.7f);
    EXPECT_EQ(face.anim->LayerWeight(face.eyesOverrideLayerIndex), 1)
        << "the first one's end cuts the second short";
    game.Seconds(0.5f);
    EXPECT_EQ(face.anim->LayerWeight(face.eyesOverrideLayerIndex), 0);

    face.controlManually = true;
    face.currentEyeType = PlayerFaceController::EyesType::Boring;
    face.currentMouthType = PlayerFaceController::MouthType::Kiss;
    EXPECT_TRUE(shows("Boring", "Kiss"));
}

TEST(Player, DarkensTheFloorWhereverHeLiesOnIt)
{
    for (const char* lying : {"[0, 0, 0]", "[-85, 180, 0]", "[0, 45, 100]", "[30, 90, -120]"}) {
        SCOPED_TRACE(lying);
        PropGame game(
            Strings::Format("- {{template: player/man, position: [0, 0.4, 0], rotation: {0}}}", lying));
        game.Seconds(3);
        const auto isDark = [](const DecalProjector* shade) {
            const Vec3 floor = ProjectOnPlane(shade->transform->Position(), Vec3::Up);
            const float faint = 0.05f; // Toward the ends of its box.
            return std::abs(shade->transform->PointToLocal(floor).z - shade->pivot.z) <
                shade->size.z / 2 - faint;
        };
        EXPECT_GE(std::ranges::count_if(Player::Instance()->GetAllBelow<DecalProjector>(), isDark), 2);
    }
}
