/*
 * Tires the man out, puts him to sleep or makes him faint in an empty room, and checks when he
 * loses control and how he gets it back. Most tests steer him through the room's buttons and let
 * time pass, while a few call his energy or fainter directly to reach a state at once. Each room
 * carries its state from step to step, so the holds and waits within a test depend on those before
 * them.
 */
#include "engine/animation/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "game/flow/GameDirector.h"
#include "game/player/face/PlayerFaceController.h"
#include "game/player/vitals/PlayerEnergy.h"
#include "game/player/vitals/PlayerFainter.h"
#include "tests/pilots/EmptyRoom.h"

using namespace engine;

namespace {

class TirednessBy : public testing::TestWithParam<Controls>
{
};

/// How a state of his is seen and heard: the states of his face, and the objects below his face and voice.
struct Signs
{
    const char *eyes, *mouth, *particles, *voice;

    static Animator& Face() { return *EmptyRoom::Man().Face()->anim; }
    // Eyes are looked up on layer 0 of the face's animator and the mouth on layer 1. Null
    // particles mean that none are asked for, but a voice must be named, as its child is looked up
    // in any case.
    bool AreGiven() const
    {
        const SceneObject& man = *EmptyRoom::Man().object;
        return Face().IsInState(eyes, 0) && Face().IsInState(mouth, 1) &&
            (!particles || man.Child("Face")->Child(particles)->Get<ParticleSystem>()->IsPlaying()) &&
            man.Child("Voice")->Child(voice)->Get<AudioSource>()->IsPlaying();
    }
};

}

INSTANTIATE_TEST_SUITE_P(, TirednessBy, everyControls, testing::PrintToStringParamName());

TEST_P(TirednessBy, HeNodsOffFallsFromTheCeilingAndGetsGoingAgain)
{
    EmptyRoom room(GetParam());
    // He starts right under the ceiling, so that falling asleep makes him drop. The height of his
    // chest, below 0.5, then shows that he has come down.
    room.Lay({0, 3.99f, 0}, Vec3::Forward, Vec3::Down);
    room.Hold(room.Sleep, 0.1f);
    room.Seconds(1);
    EXPECT_FALSE(room.Man().IsExhausted()) << "a tap is enough";
    room.Hold(room.Sleep, 1.1f);
    EXPECT_TRUE(room.Man().IsExhausted());
    EXPECT_TRUE(room.Until([&] { return room.Chest().y < 0.5f; }, 2.5f));
    room.Seconds(2);
    EXPECT_TRUE(room.Man().IsExhausted());
    EXPECT_FALSE(room.Man().IsFainted());
    // The goal is measured from where he landed, since the fall may have moved him. Crawling 1
    // further shows that he has really got going.
    const Vec3 landed = room.Chest();
    EXPECT_TRUE(room.Crawl(
        {1, 0}, {3.3f, 0, 0}, [&] { return room.Chest().x > landed.x + 1; }, 5));
}

TEST(Tiredness, TheStickWakesHimThoughAnotherButtonIsStillHeld)
{
    for (const Controls controls : {Controls::Pad, Controls::Keys})
        for (const auto held : {HisPlayer::Right, HisPlayer::Dash}) {
            SCOPED_TRACE(testing::PrintToString(controls) + ", " + std::to_string(held));
            EmptyRoom room(controls);
            // This button goes down before he falls asleep and is never released, so in the end it
            // must be the stick that wakes him.
            room.Press(held);
            room.Hold(room.Sleep, 1.1f);
            room.Seconds(2);
            ASSERT_TRUE(room.Man().IsExhausted()) << "what was held before doesn't wake him";
            room.Steer({1, 0});
            EXPECT_TRUE(room.Until([&] { return !room.Man().IsExhausted(); }, 1));
        }
}

TEST_P(TirednessBy, ALungeIsWorthItsWait)
{
    const auto wayInTwoSeconds = [](bool lunges) {
        EmptyRoom room(GetParam());
        room.Lay({-3, 0.01f, 1.5f}, Vec3::Right);
        const Vec3 start = room.Chest(), goal{2, 0, 1.5f};
        // The end is fixed before the lunge, so the 0.9 seconds of holding count against it and
        // leave about 1.3 for crawling. Without a lunge he crawls for the whole 2.2, which makes
        // the two ways comparable.
        const float end = Time::Now() + 2.2f;
        if (lunges)
            room.Hold(room.Dash, 0.9f, goal);
        room.Crawl(
            {1, 0}, goal, [end] { return Time::Now() >= end; }, 3);
        return room.Chest().x - start.x;
    };
    EXPECT_GT(wayInTwoSeconds(true), wayInTwoSeconds(false) + 0.5f);
}

TEST_P(TirednessBy, LungesTakeHisBreathOrHisWits)
{
    EmptyRoom room(GetParam());
    room.Lay({-2.5f, 0.01f, 1.5f}, Vec3::Right);
    // The target is always on the other side of the middle: from x = -2.5 it is 2.5, and from x =
    // 1 it is -2.5. So he lunges to and fro and doesn't end up pushing against a wall.
    const auto farSide = [&] { return Vec3{room.Chest().x < 0 ? 2.5f : -2.5f, 0, 1.5f}; };
    for (int lunges = 0; lunges < 8 && !room.Man().IsExhausted(); ++lunges) {
        room.Hold(room.Dash, 0.4f, farSide());
        room.Seconds(0.6f);
    }
    EXPECT_TRUE(room.Man().IsExhausted());

    room.Seconds(5);
    room.Lay({0, 0.01f, 0}, Vec3::Right);
    // One hold of 5 seconds, far longer than the 0.4 used above, ends in a faint instead of
    // exhaustion. After a pause two short presses must be enough to bring him round.
    room.Hold(room.Dash, 5, farSide());
    ASSERT_TRUE(room.Man().IsFainted());
    room.Seconds(1.5f);
    for (int shove = 0; shove < 2; ++shove)
        room.Hold(room.Left, 0.1f);
    EXPECT_TRUE(room.Man().Controllable());
}

TEST(Tiredness, FaceAndVoiceTellOfEachState)
{
    EmptyRoom room;
    // The signs needn't appear at once or stay for long: they pass if they are all given together
    // at some moment within 2 seconds.
    const auto shows = [&](const Signs& signs) { return room.Until([&] { return signs.AreGiven(); }, 2); };
    room.Press(room.Dash);
    EXPECT_TRUE(shows({"Effort", "Effort", "Strain", "Heave"}));
    room.Release(room.Dash);
    room.Man().Energy()->LoseEnergy(0.45f);
    EXPECT_TRUE(shows({"Exhausted", "Talk", "Out of breath", "Panting"}));
    room.Hold(room.Sleep, 1);
    EXPECT_TRUE(shows({"Close", "Snore", "Snoring", "Snoring"}));
    room.Seconds(1);
    room.Hold(room.Left, 0.1f);
    EXPECT_TRUE(shows({"Open", "Sad", nullptr, "Yawn"}));

    // He is hidden and shown again while he may still be yawning. The layer that overrides his
    // mouth must have faded to weight 0 afterwards, or the yawn would stay on his face.
    room.Man().IsVisible(false);
    room.Frames();
    room.Man().IsVisible(true);
    room.Seconds(1.5f);
    EXPECT_EQ(Signs::Face().LayerWeight(room.Man().Face()->mouthOverrideLayerIndex), 0)
        << "he yawns for ever";

    room.Man().Fainter()->Faint();
    EXPECT_TRUE(shows({"Eddy", "Wow", "Stars", "Dazed"}));
}

TEST(Tiredness, NeitherAPauseNorAFaintHandsHimOverAtTheWrongTime)
{
    EmptyRoom room(Controls::Keys);
    room.Man().Fainter()->Faint();
    room.Man().Controllable(true); // As the end of a pause does.
    room.Frames();
    EXPECT_FALSE(room.Man().Controllable());

    // The small scene is added to the room, so he is still there, fainted. It brings a director
    // with a state for choosing cards, in which recovering must not hand him over.
    Scenes::Load(room.Write("cards", R"(
- name: Director
  components: [GoFsmController, GameDirector: {states: [$cards], types: [MissionSelect]}]
  children: [{name: Cards, id: cards, components: [GoFsmState]}]
)"),
        LoadMode::Additive);
    room.Frames(2);
    game::GameDirector::Instance()->GotoState(game::GameDirectorStateType::MissionSelect);
    room.Man().Fainter()->RecoverFromFaint();
    EXPECT_FALSE(room.Man().Controllable());
}
