/*
 * Plays shake clips on a source, the drum, and checks what a sensor, the cup, feels and how far it
 * moves. The ShakeTest fixture starts an empty game, and Scene then loads a fresh pair and joins
 * both to one channel. Because frames last a tenth of a second, elapsed time can be counted in
 * frames. Some tests call a clip's Sample directly, without playing it.
 */
#include "engine/audio/AudioSource.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/input/ShakeClips.h"
#include "framework/motion/shakes/ShakeSensor.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

// Counts plays minus stops, so a clip that is told of each play and each stop once ends at 0.
class CountingClip : public ShakeClip
{
public:
    int playing = 0;

    float Length() const override { return 0.25f; }
    void Length(float) override {}
    void OnPlayBy(ShakeSource&) override { ++playing; }
    void OnStopBy(ShakeSource&) override { --playing; }
    Vec3 Sample(float, const ShakeSource&) const override { return Vec3::Up; }

    DESCRIBE(CountingClip, ShakeClip, ())
};

/// Real frames of a tenth of a second, after a first one. A drum shakes a cup that stands `distance` away.
class ShakeTest : public testing::Test
{
protected:
    ShakeTest() : game("", Tenths()) { game.Frames(); }

    static StartUp Tenths()
    {
        StartUp startUp = StartUp::Headless();
        startUp.frameDelta = 0.1;
        return startUp;
    }

    // Replaces the loaded scene, so `drum` and `cup` point to new objects after each call and
    // settings made on the old ones are lost. Both arguments are pasted inside braces as component
    // fields and may be empty.
    void Scene(const std::string& source, const std::string& sensor)
    {
        Scenes::Load(TestGame::Write("stage",
            R"(
- name: drum
  components: [ShakeSource: {playOnAwake: false, )" +
                source + R"(}]
- name: cup
  id: cup
  position: [1, 0, 0]
  components: [ShakeSensor: {)" +
                sensor + R"(}, OffsetShaker: {intensityToOffset: 1}]
)"));
        game.Frames();
        drum = game.Get<ShakeSource>("drum");
        drum->channel = channel;
        cup = game.Get<ShakeSensor>("cup");
        cup->channels = {channel};
    }

    // Members are initialised in the order of declaration, so the game is up before the channel
    // and the clip are created.
    TestGame game;
    ShakeChannel* channel = Create<ShakeChannel>("steps");
    // Falls from 1 to 0 in a second.
    CurveShakeClip* thud = Create<CurveShakeClip>("thud", [](CurveShakeClip& it) {
        it.length = 1;
        it.intensityScaleByNormalizedTime = Curve::Linear({{0, 1}, {1, 0}});
    });
    ShakeSource* drum = nullptr;
    ShakeSensor* cup = nullptr;
};

}

TEST_F(ShakeTest, MovesThingsUntilTheClipEnds)
{
    Scene("lengthScale: 2, intensityScale: 3", "");
    drum->ShakeClip(thud);
    drum->Play();
    game.Frames(4);
    // The doubled length makes the clip last 2 seconds. After 0.4 of them a fifth is over, the
    // curve stands at 0.8 and the scale makes it 2.4.
    EXPECT_NEAR(cup->transform->LocalPosition().y, 3 * 0.8f, 1e-4f);
    // Playing again while the clip runs does not start it over: it still ends 2 seconds after the
    // first call, between frames 19 and 21.
    drum->Play();
    game.Frames(15);
    EXPECT_TRUE(drum->IsPlaying());
    game.Frames(2);
    EXPECT_FALSE(drum->IsPlaying());
    EXPECT_EQ(cup->transform->LocalPosition(), (Vec3{1, 0, 0}));
}

TEST_F(ShakeTest, FadesWithDistanceAndKnowsLeftFromRight)
{
    struct Case
    {
        Vec3 drum;
        const char* blend;
        Vec3 felt;
    };
    // The cup stands at x = 1. The figures fit full strength up to a distance of 5 and a straight
    // fall to nothing at 20: at 12.5 it is (20 - 12.5) / 15 = 0.5, at 10 it is 2 / 3. In stereo x
    // is the left share and y the right; straight ahead or at the same spot both get half.
    const Case cases[] = {
        {{6, 0, 0}, "None", {0, 1, 0}},
        {{13.5f, 0, 0}, "None", {0, 0.5f, 0}},
        {{22, 0, 0}, "None", {0, 0, 0}},
        {{1, 0, 3}, "Stereo", {0.5f, 0.5f, 0}},
        {{11, 0, 0}, "Stereo", {0.25f * 2 / 3, 0.75f * 2 / 3, 0}},
        {{1, 0, 0}, "Stereo", {0.5f, 0.5f, 0}},
    };
    // A constant curve leaves distance and side as the only influences.
    thud->intensityScaleByNormalizedTime = {{0, 1}};
    for (const Case& one : cases) {
        Scene(std::string("spacialBlendType: ") + one.blend, "");
        drum->transform->Position(one.drum);
        drum->ShakeClip(thud);
        drum->Play();
        game.Frames();
        EXPECT_EQ(cup->ShakeIntensity(), one.felt) << one.blend << " " << one.drum.x;
    }
}

TEST_F(ShakeTest, BlendsSourcesAndPrefersItsOwn)
{
    Scene("is3D: false", "");
    thud->intensityScaleByNormalizedTime = {{0, 1}};
    drum->ShakeClip(thud);
    drum->PlayInstance();
    drum->PlayInstance(thud, 2, 2);
    game.Frames();
    // The two instances add up, 1 + 2; with Max only the stronger one counts.
    EXPECT_EQ(cup->ShakeIntensity().y, 3);
    cup->intensityBlendMode = ShakeSensor::IntensityBlendMode::Max;
    game.Frames();
    EXPECT_EQ(cup->ShakeIntensity().y, 2);
    // Given targets, the sensor listens to the drum's own source alone, and the instances are
    // separate sources.
    cup->targets = {drum};
    game.Frames();
    EXPECT_EQ(cup->ShakeIntensity().y, 0) << "its own one is silent";
    game.Frames(3);
    // After 0.6 seconds one added source has removed itself; after 1.2, longer than the thud's
    // second, the other has too and only the drum's own is left.
    EXPECT_EQ(drum->GetAll<ShakeSource>().size(), 2u);
    game.Frames(6);
    EXPECT_EQ(drum->GetAll<ShakeSource>().size(), 1u);
}

TEST_F(ShakeTest, SurvivesClipsWithoutLength)
{
    Scene("loop: true, is3D: false", "");
    drum->ShakeClip(thud);
    // With a length or a scale of 0 there is no duration to divide the elapsed time by, and
    // looping keeps such a clip from simply ending. The cup's position must not become NaN or
    // infinite.
    for (const auto& [length, scale] : {std::pair(0.0f, 1.0f), std::pair(1.0f, 0.0f), std::pair(0.0f, 0.0f)})
    {
        thud->Length(length);
        drum->LengthScale(scale);
        drum->StopAndPlay();
        game.Frames(2);
        EXPECT_TRUE(IsFinite(cup->transform->LocalPosition()));
    }
}

TEST_F(ShakeTest, TremblesDifferentlyEachTimeAndFades)
{
    Scene("", "");
    auto* tremble = Create<NoiseShakeClip>("tremble", [](NoiseShakeClip& it) {
        it.axisIntensity = {1, 0, 1};
        it.fadeInTime = 0.1f;
    });
    // Each start draws a new pattern, so the same moment differs between two plays.
    tremble->OnPlayBy(*drum);
    const Vec3 first = tremble->Sample(0.2f, *drum);
    tremble->OnPlayBy(*drum);
    const Vec3 second = tremble->Sample(0.2f, *drum);
    EXPECT_FALSE(first == second);
    EXPECT_EQ(first.y, 0);
    // The axes have separate noise; y stays 0 because its intensity is 0.
    EXPECT_FALSE(first.x == first.z);
    // The shake is still at both ends: at 0 the fade-in has only begun, and by 0.5 it has faded
    // out.
    EXPECT_EQ(tremble->Sample(0, *drum), Vec3::Zero);
    EXPECT_EQ(tremble->Sample(0.5f, *drum), Vec3::Zero);
}

TEST_F(ShakeTest, RumblesAsThePadInUseWantsIt)
{
    Scene("", "");
    auto* rumble = Create<GamepadShakeClip>("rumble", [](GamepadShakeClip& it) {
        it.defaultVibration.fade = {GamepadShakeClip::FadeType::Linear, 0.2f, 0.8f, {}};
        it.ps5.overrideIntensity = true;
        it.ps5.intensity = {true, 0.5f, 0.25f};
    });
    // The fade points are fractions of a clip that lasts half a second: 0.05 is a tenth of it,
    // halfway through the rise that ends at 0.2.
    EXPECT_EQ(rumble->Sample(0.05f, *drum), (Vec3{0.5f, 0.5f, 0}));
    EXPECT_EQ(rumble->Sample(0.25f, *drum), (Vec3{1, 1, 0}));
    drum->object->Add<InputMethodDetector>()->SetOverrideInputMethod(InputMethod::JoystickPS5);
    // The override replaces the intensities but keeps the default fade. At 0.45 the fade is (1 -
    // 0.9) / (1 - 0.8) = 0.5, which gives 0.5 * 0.5 and 0.25 * 0.5.
    EXPECT_EQ(rumble->Sample(0.45f, *drum), (Vec3{0.25f, 0.125f, 0}));
}

TEST(AudioShaker, RestsAtTheVolumeThatItsSourceStartsWith)
{
    TestGame game(
        "- {name: horn, id: horn, components: [AudioSource, ShakeSensor, AudioShaker: {sensor: $horn}]}");
    // The volume is set after loading but before the first frame, and the shaker must take it as
    // its rest value.
    game.Get<AudioSource>("horn")->Volume(0.25f);
    game.Frames(2);
    EXPECT_EQ(game.Get<AudioSource>("horn")->Volume(), 0.25f);
}

TEST(ShakeSource, TellsItsClipWhenItStopsAndWhenItRunsOut)
{
    TestGame game("- {name: drum, components: [ShakeSource]}");
    game.Frames();
    auto* source = game.Get<ShakeSource>("drum");
    auto* clip = Create<CountingClip>();
    source->shakeClip = clip;
    source->Play();
    EXPECT_EQ(clip->playing, 1);
    source->Stop();
    EXPECT_EQ(clip->playing, 0);
    source->Play();
    // Sixty frames outlast the clip's quarter of a second, so this time the stop comes from
    // running out.
    game.Frames(60);
    EXPECT_EQ(clip->playing, 0);
}
