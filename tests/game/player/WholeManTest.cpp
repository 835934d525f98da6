// What others do with the real man.
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/DecalProjector.h"
#include "engine/rendering/draw/Skin.h"
#include "framework/wiring/Transforms.h"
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
    // The tolerance is half the difference between a hand and a foot, so mixing up those two would
    // fail.
    for (const auto& [part, mass] :
        {std::pair{"Hip", 4.0f}, {"head", 3.0f}, {"Left hand", 1.0f}, {"Right foot", 1.1f}})
        EXPECT_NEAR(game.Get<Rigidbody>(part)->Mass(), mass, 0.05f) << part;
}

TEST(PlayerTrigger, TellsOnceForAllHisLimbsAndNotWhileHeSleeps)
{
    // The zone is 4 wide around x = 5 and reaches from 3 to 7. Teleporting to 5 puts him inside
    // and teleporting to 0 takes him out.
    PropGame game(
        "- {template: player/man}\n"
        "- {name: Zone, position: [5, 0, 0], components: [BoxCollider: {size: [4, 4, 4], isTrigger: true}, "
        "PlayerTrigger]}");
    PlayerTrigger& zone = *game.Get<PlayerTrigger>("Zone");
    // Collects the events in their order. If a second limb were announced as well, it would show
    // up as "++".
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
    // Losing all his energy exhausts him, which counts as leaving although he hasn't moved. Once
    // he has recovered he counts as entering again, and the last minus comes from really going
    // away.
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
    // Invincibility starts four times, but the ear is active for two of them, hence the 2. If
    // turning it off left the old listener in place, the third start would be counted too.
    for (const bool listens : {false, true, false, true}) {
        ear.Active(listens);
        Player::Instance()->IsInvincible(true);
        Player::Instance()->IsInvincible(false);
    }
    EXPECT_EQ(ear.Get<IntBehaviour>()->Value(), 2);
    // The order is the point here: the ear is turned off after the player is gone, so it has to
    // let go of a player who no longer exists.
    DestroyNow(Player::Instance()->object);
    ear.Active(false);
}

TEST(PlayerDummy, IsALimpBodyWithSkinAndNobodysPlayer)
{
    // Stands before the game so that warnings given while the scene loads are counted as well.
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
    // Hands over the Pipe of the scene itself instead of a copy, so this very object must end up
    // under the head.
    pipe.spawnInstance = false;
    game.Frames();
    // The dummy is made from the template of a real player, yet it must not be listed as one, or
    // other code would take it for the man.
    EXPECT_TRUE(Players::Instances().empty());
    EXPECT_FALSE(Player::Instance());
    game.Seconds(3);
    EXPECT_EQ(dummy.object->ChildCount(), 2);
    EXPECT_EQ(game.Find("Pipe")->transform->Parent()->Name(), "head");
    // He started at a height of 2, so a head below 0.5 means that nothing holds him up. The eyelid
    // bone near the head shows that the skin came along with the body.
    const Vec3 head = game.Get<Rigidbody>("head")->WorldCentreOfMass();
    EXPECT_LT(head.y, 0.5f);
    EXPECT_LT(Distance(game.Find("Lid.L")->transform->Position(), head), 0.4f);
    EXPECT_EQ(log.Count(LogKind::Warning) + log.Count(LogKind::Error), 0);
}

TEST(PlayersSaver, GivesHisHeadBackWhatItKept)
{
    PropGame game("- {template: player/man}\n- {name: Saver, components: [PlayersSaver]}");
    // Looks the number up anew on each call, because the man is destroyed and replaced halfway and
    // a kept pointer would belong to the old one.
    const auto bumps = [] {
        return Player::Instance()->Entities().Head()->DataSaver().Root().GetChildInt("bumps");
    };
    bumps()->Value(3);
    game.Get<PlayersSaver>("Saver")->Save();
    // Changed after Save, so that the two values can be told apart: the 4 at the end is what he
    // had when he was destroyed, not the 3 from the time of saving.
    bumps()->Value(4);
    DestroyNow(Player::Instance()->object);
    Instantiate(game.Load<Player>("player/man"));
    EXPECT_EQ(bumps()->Value(), 0);
    // The new man starts at 0, and it is a newly added saver that gives him the kept number.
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
            // The limb is bent far beyond its pose just for the call of Bend and put back right
            // after, so each case starts from the same pose. No frame runs in between that could
            // move the bones.
            limb.LocalRotation(Quat::AngleAxis(angle, {1, 0.3f, 0.2f}) * usual);
            std::vector<SkinVertex> bent;
            Skin::Bend(body, bent);
            limb.LocalRotation(usual);
            const std::vector<int>& cloth = body.mesh->Triangles(0);
            float wrong = 0, all = 0;
            for (size_t i = 0; i < cloth.size(); i += 3) {
                const SkinVertex &a = bent[cloth[i]], &b = bent[cloth[i + 1]], &c = bent[cloth[i + 2]];
                // The length of this cross product is twice the triangle's area. The factor drops
                // out, since only the ratio of wrong to all is used.
                const Vec3 face = Cross(b.position - a.position, c.position - a.position);
                all += face.Length();
                // A corner stands for a third of its triangle. It is wrong if its normal leans
                // more than about 72 degrees from the face, as the cosine is then below 0.3.
                // Without any triangles the ratio would be 0 / 0, which is not a number and fails
                // the check too.
                for (const SkinVertex* corner : {&a, &b, &c})
                    wrong +=
                        Dot(face.Normalized(), corner->normal.Normalized()) < 0.3f ? face.Length() / 3 : 0;
            }
            EXPECT_LT(wrong / all, 0.004f) << bone << " turned by " << angle;
        }
}

TEST(PlayerHeadYawToCamera, HisPompomSwingsOffHisFaceForThePlayer)
{
    PropGame game("- {template: player/man}\n- {name: Eye, tag: Main Camera, components: [Camera]}");
    game.Seconds(3);
    const PlayerHeadYawToCamera& gaze = *Player::Instance()->GetBelow<PlayerHeadYawToCamera>();
    const Transform &head = *gaze.headBone, &cap = *gaze.capTip;
    PlayerBodyPartRig& rig = *game.Get<PlayerBodyPartRig>("Nightcap");
    const Vec3 usual = rig.bonusRotation;
    // Places for the camera as seen from the head: straight ahead, and from either side. Each is
    // tried with both features of the face.
    for (const Vec3 side : {Vec3{0, 0.17f, 3}, {2, 1, 2}, {-2, 1, 2}})
        for (const int i : {0, 1}) {
            const Vec3 lens = head.PointToWorld(side);
            game.Find("Eye")->transform->Position(lens);
            // Undoes the turn from the previous round, and the seconds after it let the cap settle
            // before it is measured.
            rig.bonusRotation = usual;
            game.Seconds(2);
            // The distance of the pompom from the line of sight between the lens and the feature:
            // what remains of its offset once the part along that line is taken away. The pompom
            // is taken to be 0.3 up from the cap's own origin.
            const auto gap = [&] {
                const Vec3 view = (head.PointToWorld(gaze.features[i]) - lens).Normalized();
                const Vec3 pompom = cap.PointToWorld({0, 0.3f, 0}) - lens;
                return (pompom - view * Dot(pompom, view)).Length();
            };
            const Vec3 feature = head.PointToWorld(gaze.features[i]);
            // From the cap to a point 0.08 in front of the feature on the lens's side. Turning the
            // cap's up axis that way puts the pompom right in the view.
            const Vec3 over = feature + (lens - feature).Normalized() * 0.08f - cap.Position();
            const Quat turn = Quat::FromTo(cap.Up(), over) * cap.Rotation();
            // Takes the cap's rotation as its carrier's times the bonus. The carrier's inverse is
            // then usual * inverse of the cap's rotation, and multiplying that by the wanted turn
            // gives the bonus that produces it.
            rig.bonusRotation = (Quat::Euler(usual) * cap.Rotation().Inverse() * turn).Eulers();
            game.Frames();
            EXPECT_LT(gap(), 0.09f) << "it swings, and doesn't jump";
            game.Seconds(2);
            EXPECT_GT(gap(), 0.1f);
        }
}

TEST(PlayerBodyComesToRest, HisLegsHangDownOverAnEdge)
{
    // The top of the ledge is at 0.4 + 0.4 = 0.8 and its edge at z = 0, right where he starts. His
    // head points to +Z, so the trunk lies on the ledge and the legs reach out past the edge.
    PropGame game(R"(
- {template: player/man, position: [0, 0.82, 0]}
- {name: ledge, position: [0, 0.4, 1], components: [BoxCollider: {size: [3, 0.8, 2]}]}
)");
    game.Seconds(3);
    const PlayerBody& body = *Player::Instance()->Body();
    EXPECT_GT(body.chestRigidbody->Position().y, 0.9f) << "he has slid off";
    // Feet below 0.62 are well under the top at 0.8, so the legs hang and don't stick out stiffly.
    for (const Rigidbody* foot : {body.footLeftRigidbody.Get(), body.footRightRigidbody.Get()})
        EXPECT_LT(foot->Position().y, 0.62f);
}

TEST(PlayerFaceController, ShowsHowHeIsUnlessAFaceIsAskedFor)
{
    PropGame game("- {template: player/man}");
    Player& man = *Player::Instance();
    PlayerFaceController& face = *man.Face();
    // Layer 0 holds the eyes and layer 1 the mouth. The second of waiting lets a change of face
    // finish first.
    const auto shows = [&](const char* eyes, const char* mouth) {
        game.Seconds(1);
        return face.anim->IsInState(eyes, 0) && face.anim->IsInState(mouth, 1);
    };
    EXPECT_TRUE(shows("Close", "Snore"));
    man.Fainter()->Faint();
    EXPECT_TRUE(shows("Eddy", "Wow"));

    // The first override would end at 1 s. The second begins at 0.7 s and lasts until 1.7 s, so
    // the layer must still be fully on at 1.4 s and off at 1.9 s.
    face.SetEyesOverrideForDuration(PlayerFaceController::EyesType::Smile, 1);
    game.Seconds(0.7f);
    face.SetEyesOverrideForDuration(PlayerFaceController::EyesType::Wave, 1);
    game.Seconds(0.7f);
    EXPECT_EQ(face.anim->LayerWeight(face.eyesOverrideLayerIndex), 1)
        << "the first one's end cuts the second short";
    game.Seconds(0.5f);
    EXPECT_EQ(face.anim->LayerWeight(face.eyesOverrideLayerIndex), 0);

    // From here on the two fields below decide the face, not the state he is in.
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
        // Drops the projector's place to the floor at height 0 and asks whether that point is
        // inside the depth of its box. With a depth of 1 it may be at most 0.5 - 0.05 = 0.45 from
        // the middle.
        const auto isDark = [](const DecalProjector* shade) {
            const Vec3 floor = ProjectOnPlane(shade->transform->Position(), Vec3::Up);
            const float faint = 0.05f; // Toward the ends of its box.
            return std::abs(shade->transform->PointToLocal(floor).z - shade->pivot.z) <
                shade->size.z / 2 - faint;
        };
        // Two are enough, as it depends on his pose which of the projectors reach the floor.
        EXPECT_GE(std::ranges::count_if(Player::Instance()->GetAllBelow<DecalProjector>(), isDark), 2);
    }
}
