// What scenes put on and around the real man, to react to him and to act on him.
#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Send.h"
#include "engine/physics/Joint.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "framework/input/Vinput.h"
#include "framework/motion/bodies/RigidbodyFollow.h"
#include "game/common/physics/SceneObjectFilter.h"
#include "game/entities/life/Life.h"
#include "game/entities/life/LifeDamageTrigger.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/actions/PlayerActionDash.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/limbs/RigidbodyAttractor.h"
#include "game/player/vitals/PlayerBuffs.h"
#include "game/player/vitals/PlayerSleeper.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

/// He lies at the origin with his head to +Z, and wears these children.
struct Wired : PropGame
{
    // The worn text continues the man's list of children, so its lines must start with two spaces,
    // while the text for around begins at the margin. The child Nothing keeps that list from being
    // empty when he wears nothing.
    explicit Wired(const std::string& worn, const std::string& around = "")
        : PropGame("- {name: Eye, tag: Main Camera, position: [0, 2, -9], components: [Camera]}\n"
                   "- {name: Count, id: count, components: [IntBehaviour: {maxValue: 9}]}\n"
                   "- template: player/man\n  id: man\n  children:\n  - {name: Nothing}\n" +
              worn + around)
    {
        // Lets him come to rest on the floor, so that tests start from a man who lies still.
        Seconds(0.7f);
    }
    Player& man = *Player::Instance();
    int Count() const { return Get<IntBehaviour>("Count")->Value(); }
    float Number(const char* name) const { return Get<NumberBehaviour>(name)->ValueAsFloat(); }
    bool Sounds(const char* name) const { return Get<AudioSource>(name)->IsPlaying(); }
};

}

TEST(PlayerActionDashDamagerController, ALungeHurtsOnceAndThrowsHimBack)
{
    // The moth is in front of his head, 2 m along his way. Being kinematic it isn't pushed aside,
    // so it is he who has to bounce back.
    Wired game("",
        R"(- {name: Moth, layer: Ignore Raycast, position: [0, 0.4, 2], components: [SphereCollider: {radius: 0.2}, Rigidbody: {kinematic: true}, Life]}
)");
    Vinput::SetButton("Dash", true, true);
    game.Seconds(0.9f);
    Vinput::SetButton("Dash", false, true);
    // The farthest point is tracked frame by frame, because he is thrown back before the loop ends
    // and his last position alone wouldn't show it.
    float farthest = 0;
    for (int frame = 0; frame < 150; ++frame) {
        game.Frames();
        farthest = std::max(farthest, game.man.Position().z);
    }
    const FloatBehaviour* points = game.Get<Life>("Moth")->HitPoints();
    // Exactly 1 point is lost, so touching the moth for several frames doesn't hurt it again.
    EXPECT_EQ(points->MaxValue() - points->Value(), 1);
    EXPECT_LT(game.man.Position().z, farthest - 0.2f);
}

TEST(PlayerMotionEffects, FollowHisCrawlAndScrapeWhenHeStops)
{
    // Count goes up when the transition of Scrape begins, so it tells how often the brake has
    // sounded. The brake's smallest setting asks for a speed of 0.3, and the test makes sure that
    // he gets faster than that before he stops.
    Wired game(R"(  - {name: Speed, components: [PlayerActionDashNumberSync]}
  - {name: Mind, components: [PlayerFocusStrengthNumberSync]}
  - {name: Dust, components: [ParticleSystem, ParticleByPlayerMotion: {emissionByBonusMovementSpeed: [[0, 0], [0.3, 30]]}]}
  - name: Scrape
    id: scrape
    components:
    - AudioSource: {playOnEnable: false}
    - WidgetTransitionManager: {autoActivate: false, durationIn: 0.02}
    - TransitionManagerEventTrigger: {transitionManager: $scrape/WidgetTransitionManager, transitionInStarted: [{target: $count/IntBehaviour, call: Add, value: 1}]}
    - PlayerSoundBrake: {dashAction: $man.crawling/PlayerActionDash, audioTransition: $scrape/WidgetTransitionManager, minSoundSetting: {speed: 0.3, volume: 1, duration: 0.1}}
)");
    const auto dust = [&] { return game.Get<ParticleSystem>("Dust")->emission.overTime.low; };
    Vinput::SetAxis("Vertical", 1, true);
    game.Seconds(1.5f);
    EXPECT_GT(game.Number("Speed"), 0.3f);
    EXPECT_EQ(game.Number("Mind"), 1);
    // The curve rises to 30 at a speed of 0.3. On a straight line between its points, more than 20
    // means a speed above 0.2.
    EXPECT_GT(dust(), 20);
    EXPECT_EQ(game.Count(), 0);
    Vinput::SetAxis("Vertical", 0, true);
    game.Seconds(1.5f);
    EXPECT_EQ(game.Number("Speed") + game.Number("Mind") + dust(), 0);
    EXPECT_EQ(game.Count(), 1);
}

TEST(PlayerRoll, TurnsWheelsAndPointsHisDamageThatWay)
{
    Wired game(R"(  - {name: Wheel, components: [RotateBySidewardStrength: {strengthToRotateSpeed: 90}]}
  - {name: Flank, id: flank, components: [LifeDamager, LifeDamageTrigger, PlayerActionRollDamagerController: {damagers: [$flank/LifeDamager]}]}
)");
    game.man.Controllable(false); // His input would take the roll away.
    game.man.Walker()->sidewardSpeed = 1;
    game.man.Walker()->SidewardStrength(-1);
    game.Seconds(0.5f);
    // At full strength the wheel turns 90 degrees a second, so half a second gives 45. It turns
    // the opposite way to the sign of the strength, hence the positive angle for -1.
    EXPECT_NEAR(game.Find("Wheel")->transform->LocalEulers().y, 45, 2);
    EXPECT_EQ(game.Get<LifeDamageTrigger>("Flank")->direction, Vec3::Left);
    // Without a roll the wheel goes back to its unturned state in the next frame instead of
    // staying at 45 degrees.
    game.man.Walker()->SidewardStrength(0);
    game.Frames();
    EXPECT_LT(Angle(game.Find("Wheel")->transform->LocalRotation(), Quat()), 0.1f);
}

TEST(PlayerSleeper, TellsOfAGoodRestAndNotOfASmallOneOrAHurt)
{
    Wired game(R"(  - name: Relief
    components:
    - AudioSource: {playOnEnable: false}
    - AudioClipSettingPlayer: {playOnAwake: false, clipSetting: {defaultClip: sounds/voice/pleased}}
    - VoiceByPlayerSleeper
    - PlayerSleepnessChangeAppliedEventTrigger: {onApply: [{target: $count/IntBehaviour, call: Add, value: 1}]}
)");
    using enum PlayerSleeper::SleepnessChangeReasons;
    PlayerSleeper& sleeper = *game.man.Sleeper();
    sleeper.ChangeSleepness(4, Physical, nullptr);
    EXPECT_FALSE(game.Sounds("Relief"));
    // The two listeners differ. After a small physical relief and a larger chemical one the voice
    // has sounded, but the event trigger has counted neither. It takes the physical change of -1
    // to raise the count.
    sleeper.ChangeSleepness(-0.5f, Physical, nullptr);
    sleeper.ChangeSleepness(-1, Chemical, nullptr);
    EXPECT_TRUE(game.Sounds("Relief"));
    EXPECT_EQ(game.Count(), 0);
    sleeper.ChangeSleepness(-1, Physical, nullptr);
    EXPECT_EQ(game.Count(), 1);
}

TEST(PlayerAgents, GrantABuffForAsLongAsTheyLastAndHandHimThings)
{
    // The coffee starts inactive, so that its onStart runs when the test turns it on. That sets
    // the level and hands over the board, and onDisable takes back the level alone.
    Wired game("", R"(- {name: Board, id: board, active: false}
- name: Coffee
  id: coffee
  active: false
  components:
  - PlayerBuffsAgent
  - PlayerStuffGiver: {stuffToGivePlayer: $board, positionOffsetToWalker: [0, 0, 0]}
  - BehaviourEventTrigger:
      onStart: [{target: $coffee/PlayerBuffsAgent, call: SetLevelOffset, value: 2}, {target: $coffee/PlayerStuffGiver, call: GiveStuff}]
      onDisable: [{target: $coffee/PlayerBuffsAgent, call: RemoveLevelOffset}]
)");
    // Counted before the coffee acts. At the end there must be one child more: the board stays
    // with him although the coffee is off and the buff is gone.
    const int children = game.man.Walker()->object->ChildCount();
    for (const bool isOn : {true, false}) {
        game.Find("Coffee")->Active(isOn);
        game.Frames(2);
        EXPECT_EQ(game.man.Buffs()->speedBoostLevel.Value(), isOn ? 2 : 0);
    }
    EXPECT_EQ(game.man.Walker()->object->ChildCount(), children + 1);
}

TEST(PlayerJointsAttractor, DrawsHimOnlyFromNearBy)
{
    for (const float distance : {1.5f, 6.0f}) {
        Wired game("",
            Strings::Format(
                "- {{position: [{0}, 0.3, 0], components: [PlayerJointsAttractor]}}\n", distance));
        game.Seconds(1.5f);
        // He starts near x = 0, so more than 0.3 means that he was drawn. The 4 merely tells the
        // near case from the far one and is not the measured range.
        EXPECT_EQ(game.man.Body()->chestRigidbody->Position().x > 0.3f, distance < 4);
    }
}

TEST(RigidbodyAttractor, RestsWithoutABoneAlsoWhereThatWasCaught)
{
    Wired game("");
    // Crawling for a moment puts the attractors to work, so the bones are taken away in the middle
    // of a pull.
    Vinput::SetAxis("Vertical", 1, true);
    game.Seconds(0.5f);
    // Made after the start, so it counts just what follows from taking the bones away.
    const LogRecorder log;
    for (RigidbodyAttractor* pull : game.man.GetAllBelow<RigidbodyAttractor>()) {
        // Moves the attractor 2 m off while it still has its bone and takes the bone only then. A
        // place remembered from before would now be far out.
        pull->transform->Position(pull->transform->Position() + Vec3::Up * 2);
        pull->TargetRigidbodyTransform(nullptr);
    }
    game.Seconds(1);
    EXPECT_EQ(log.Count(LogKind::Exception) + log.Count(LogKind::Error), 0);
}

TEST(PlayerFreezeSnapEntityRotation, SetsDownSquareWhatIsNearlySquare)
{
    // A tilt of 20 degrees is set down at 0, and 75 goes the remaining 15 to 90. At 45 the block
    // is equally far from both and keeps its tilt.
    for (const auto& [tilt, expected] : {std::pair{20.0f, 0.0f}, {45.0f, 45.0f}, {75.0f, 90.0f}}) {
        Wired game("");
        Rigidbody& block = *game.Prop("block_red", {1.2f, 1, 0.5f})->Get<Rigidbody>();
        // Without gravity the block neither falls nor tips over, so a change of its tilt comes
        // from being set down.
        block.UseGravity(false);
        block.transform->Rotation(Quat::Euler(tilt, 0, 0));
        PlayerObjectPicker& hand = *game.man.ObjectsPicker()->handRightPicker;
        hand.attacher->Attach(&block);
        // Letting go is what starts the turning. The rotation may be frozen for a while then, but
        // must be free again after the second below.
        hand.Drop();
        game.Seconds(1);
        EXPECT_NEAR(Angle(block.transform->Up(), Vec3::Up), expected, 1);
        EXPECT_FALSE(block.FreezeRotation());
    }
}

TEST(RigidbodyAttacherJointTypeByGameEntity, HoldsLightThingsStifflyAndLetsHeavyOnesSwing)
{
    // The limit is read from a shared setting, which is 100. If that setting changes, the masses
    // below have to change with it.
    PropGame game(R"(
- {name: Glue, components: [RigidbodyAttacher, RigidbodyAttacherJointTypeByGameEntity: {maxMassToUseFixedJoint: camera/field_of_view}]}
- {name: Thing, components: [Rigidbody]}
)");
    RigidbodyAttacher& glue = *game.Get<RigidbodyAttacher>("Glue");
    // 100 is just within the limit and still gets the stiff joint, while 101 gets another kind.
    // Detaching after each one makes the next mass get a new joint.
    for (const float mass : {100.0f, 101.0f, 3.0f}) {
        game.Get<Rigidbody>("Thing")->Mass(mass);
        glue.Attach(game.Get<Rigidbody>("Thing"));
        EXPECT_EQ(glue.AttachJoint()->As<FixedJoint>() != nullptr, mass <= 100) << "the limit is 100";
        glue.Detach();
    }
}

TEST(ScreenDirObjectSelector, ChoosesByDirectionAndKeepsItsChoiceInTheDeadBand)
{
    // The choice is the index in waypoints: 0 is the object on the right, 1 the one above. The
    // number's minimum is -1 so that it can also hold no choice.
    PropGame game(R"(
- {tag: Main Camera, position: [0, 0, -9], components: [Camera]}
- {id: right, position: [2, 0, 0]}
- {id: above, position: [0.5, 2, 0]}
- name: Menu
  id: menu
  components:
  - IntBehaviour: {minValue: -1, maxValue: 9}
  - ScreenDirObjectSelector:
      {waypoints: [$right/Transform, $above/Transform], selectButtonName: Choose, horizontalAxisName: X, verticalAxisName: Y, onSelected: [{target: $menu/IntBehaviour, call: Value, pass: true}]}
)");
    struct Case
    {
        bool isHeld;
        Vec2 stick;
        int chosen;
    };
    // The cases build on one another. Up chooses 1, half a push to the right is too weak to change
    // it, and a full push chooses 0. With the button released, up changes nothing. A new press
    // with the stick at rest begins without a choice.
    for (const Case& c : {Case{true, {0, 1}, 1}, {true, {0.5f, 0}, 1}, {true, {1, 0.3f}, 0},
             {false, {0, 1}, 0}, {true, {}, -1}})
    {
        Vinput::SetButton("Choose", c.isHeld, true);
        Vinput::SetAxis("X", c.stick.x, true);
        Vinput::SetAxis("Y", c.stick.y, true);
        game.Frames();
        EXPECT_EQ(game.Get<IntBehaviour>("Menu")->Value(), c.chosen) << ToText(c.stick);
    }
}

TEST(PlayerSelfSceneObjectFilter, AcceptsOnlyPartsOfTheManWhoWearsIt)
{
    // The filter names no man. It belongs to the one under whom it hangs.
    Wired game("  - {name: Filter, components: [PlayerSelfSceneObjectFilter]}\n");
    const SceneObjectFilter& filter = *game.Get<SceneObjectFilter>("Filter");
    // The head is an object of its own with a rigid body, and it has to count as part of him too.
    EXPECT_TRUE(filter.IsValid(game.man.Body()->headRigidbody->object));
    EXPECT_FALSE(filter.IsValid(game.Find("Floor")));
}

TEST(PlayerAttractorsFollower, SwingsRoundSoftlyAndKeepsItsDistance)
{
    TestGame game("- {name: Lead, id: lead, position: [5, 1, 0]}\n"
                  "- {name: Trailer, components: [PlayerAttractorsFollower: {followTarget: $lead, "
                  "connectedTarget: $lead, constantDistance: 2}]}\n");
    const Transform& trailer = *game.Find("Trailer")->transform;
    // The lead now faces +X, so the place 2 behind it is x = 5 - 2 = 3.
    game.Find("Lead")->transform->Eulers({0, 90, 0});
    game.Frames(5);
    // The distance is exact at once, but the direction isn't: x above 4 means that the trailer
    // hasn't yet come halfway from 5 to 3.
    EXPECT_NEAR(Distance(trailer.Position(), {5, 1, 0}), 2, 0.001f);
    EXPECT_GT(trailer.Position().x, 4);
    game.Frames(200);
    EXPECT_LT(Distance(trailer.Position(), {3, 1, 0}), 0.05f);
}

TEST(PlayerBodyHeadIgnoreSupplementAccelerationAgainstStickyGravity, NamesTheAxisTowardTheGround)
{
    Wired game("",
        "- {name: Rule, position: [0, 0.3, 0], components: [Rigidbody: {kinematic: true}, "
        "PlayerBodyHeadIgnoreSupplementAccelerationAgainstStickyGravity: {body: $man.body/PlayerBody}]}\n");
    // Compares the whole vector, so both direction and length count. One of length 1 could lean
    // about 17 degrees from straight down before the difference reached 0.3.
    EXPECT_LT(Distance(game.Get<RigidbodyFollow>("Rule")->ignoreSupplementAccelerationWorldAxisStrength,
                  Vec3::Down),
        0.3f);
}

TEST(PlayerParts, SayWhatTheyLackAndTheGameGoesOn)
{
    // Stands before the game so as to catch what the parts report while they start.
    const LogRecorder log;
    TestGame game(R"(
- name: Hand
  id: hand
  components:
  - PlayerObjectPicker
  - PlayerRigidbodyAttractToDirInput
  - HandCloses: {objectPicker: $hand/PlayerObjectPicker}
  - PlayerHandGlow: {objectPicker: $hand/PlayerObjectPicker, handInput: $hand/PlayerRigidbodyAttractToDirInput}
- name: Head
  id: head
  components: [PlayerBody, PlayerBodyHeadIgnoreSupplementAccelerationAgainstStickyGravity: {body: $head/PlayerBody}]
)");
    // The parts lack their partners on purpose. Getting through these frames is half of the test,
    // the messages below are the other half.
    game.Frames(3);
    for (const std::string lack : {"game.GameEntity", "game.RigidbodyAttacherAttachTrigger", "Rigidbody"})
        EXPECT_TRUE(log.Contains("a reference to " + lack + " is none")) << lack;
}

TEST(PlayerSoundNeckHurt, CricksOnceAsHeRushesUpAWallIfThatWayCounts)
{
    // Speed, whether the way up counts, and the number of cricks expected. The second case differs
    // from the first just in the flag, the third just in the speed.
    const std::tuple<float, bool, size_t> cases[] = {{4, true, 1}, {4, false, 0}, {1, true, 0}};
    for (const auto& [speed, playOnHeadUp, cricks] : cases) {
        PropGame game(Strings::Format(R"(
- {{name: Wall, position: [0, 2, 1.5], components: [BoxCollider: {{size: [9, 9, 1]}}]}}
- name: Ball
  id: ball
  components:
  - Rigidbody: {{useGravity: false, collisionMode: Speculative, maxAngularSpeed: 30}}
  - SphereCollider: {{radius: 0.15, centre: [0, 0.15, 0], material: hashtags/functions/walk/slippery}}
  - BallCrawler
  - StickyWalker: {{forwardSpeed: 1}}
  - AudioClipSettingPlayer: {{playOnAwake: false, clipSetting: {{defaultClip: sounds/pat_1}}}}
  - AnimatorAudioClipSettingsPlayer: {{players: [$ball/AudioClipSettingPlayer]}}
  - PlayerSoundNeckHurt: {{stickyWalker: $ball/StickyWalker, soundPlayer: $ball/AudioClipSettingPlayer, playOnHeadUp: {0}}}
)",
            playOnHeadUp ? "true" : "false"));
        game.Frames(10);
        game.Get<StickyWalker>("Ball")->ForwardStrength(speed);
        // The time shrinks as the speed grows, so each ball has the same 3 m to go: 0.75 s at
        // speed 4 and 3 s at speed 1. The wall's face is at z = 1, which leaves enough for
        // climbing.
        game.Seconds(3 / speed);
        // Makes sure that the ball did climb, otherwise the cases that expect silence would prove
        // nothing.
        ASSERT_GT(game.Find("Ball")->transform->Position().y, 0.5f);
        EXPECT_EQ(Audio::History().size(), cricks) << speed;
        // The list of players has one entry, so 0 is the one index that plays. Both -1 and 1 are
        // passed over without a sound, hence a single addition to the history.
        for (const int index : {-1, 0, 1})
            Send(game.Find("Ball"), "PlayAt", index);
        EXPECT_EQ(Audio::History().size(), cricks + 1) << "an animation may ask for the same sound";
    }
}
