/*
 * Plays small controllers and clips, written as YAML into a content folder, and compares the
 * animated objects with numbers worked out by hand. A frame takes 0.1 s, so expected times follow
 * from counting frames, and the scene helpers have already played one when they return. What clip
 * events and state behaviours call is gathered in one static string, Listener::heard, which has to
 * be cleared between runs that are compared. Two of the tests pose a clip directly on an object,
 * without an Animator.
 */
#include "engine/animation/Animator.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/Renderer.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

/// Writes down what clips call.
class Listener : public Component
{
public:
    // Static, so that listeners and watchers on different objects write into one string and the
    // order of their calls can be compared.
    static inline std::string heard;
    static inline std::function<void()> afterFrame;

    void OnAfterFrame() override
    {
        // Emptied before the call, so that the action runs once, in whichever listener comes
        // first, and may itself set the next one.
        if (auto act = std::exchange(afterFrame, nullptr))
            act();
    }
    void Ring() { heard += "ring "; }
    void Say(std::string text) { heard += text + " "; }
    void Count(int number) { heard += std::to_string(number) + " "; }

    // The last list makes the three methods known by name, which is how the events of a clip call
    // them.
    DESCRIBE(Listener, Component, (), (Ring, Say, Count))
};

// Notes the entering and leaving of its state, the latter with the number of updates it got. Since
// the count is a member, it shows whether two animators share one behaviour.
class Watcher : public StateBehaviour
{
public:
    std::string name;
    int updates = 0;

    void OnStateEnter(Animator&, int) override { Listener::heard += "enter-" + name + " "; }
    void OnStateUpdate(Animator&, int) override { ++updates; }
    void OnStateExit(Animator&, int) override
    {
        Listener::heard += "exit-" + name + "-" + std::to_string(updates) + " ";
    }

    DESCRIBE(Watcher, StateBehaviour, (name))
};

// In two ways: sliding up over a second, and lying at 5. Frames take 0.1 s.
const char* const door = R"(
$type: AnimationController
parameters:
- {name: IsIn, kind: Bool}
- {name: Strength}
- {name: Pressed, kind: Trigger}
- {name: Normal, kind: Trigger}
layers:
- states:
  - {name: Out, clip: clips/rise}
  - {name: In, clip: clips/lie}
  - {name: Mixed, blend: {parameter: Strength, entries: [{at: 0, clip: clips/rise}, {at: 2, clip: clips/lie}]}}
  - {name: Idle}
  transitions:
  - {from: Out, to: In, userName: Opening, seconds: 0.2, conditions: [{parameter: IsIn}]}
  - {from: In, to: Out, seconds: 0.2, conditions: [{parameter: IsIn, test: False}]}
  - {to: Out, conditions: [{parameter: Normal, test: Set}]}
  - {to: Idle, conditions: [{parameter: Pressed, test: Set}]}
- name: Face
  weight: 0
  states: [{name: Calm}, {name: Tall, clip: clips/tall}]
)";

// The curve of rise has slope 1 from (0, 0) to (1, 1), so the height of the leaf equals the looped
// time in seconds. The curves and steps of lie have a single key each and hold its value at any
// time.
const char* const clips = R"(
$type: AnimationClip
$assets:
  rise:
    loop: true
    curves: [{path: leaf, field: position.y, curve: [[0, 0, 1, 1], [1, 1, 1, 1]]}]
  lie:
    loop: true
    curves:
    - {path: leaf, field: position.y, curve: [[0, 5]]}
    - {path: leaf, field: rotation.y, curve: [[0, 90]]}
    - {path: leaf/lamp, component: Light, field: intensity, curve: [[0, 3]]}
    - {path: leaf/lamp, component: Light, field: color.g, curve: [[0, 0.25]]}
    steps:
    - {path: leaf/lamp, field: active, keys: [{time: 0, value: false}]}
    - {path: leaf/lamp, component: Light, field: shadows, keys: [{time: 0, value: Hard}]}
  tall:
    curves: [{path: leaf, field: scale.y, curve: [[0, 3]]}]
)";

// Sets up a game with the door controller and its clips. A test then calls Door(), Controller() or
// Scene() to get objects.
class AnimatorTest : public testing::Test
{
protected:
    AnimatorTest() : game("", Slow())
    {
        game.Frames(); // The first one of a run is shorter.
        Listener::heard.clear();
        const std::string folder = Files::Join(Files::DataFolder(), "content");
        Files::CreateFolder(folder);
        // Has to come before Content(), which writes into whatever folder Assets names at that
        // moment.
        Assets::ContentFolder(folder);
        Content("door", door);
        Content("clips", clips);
    }
    ~AnimatorTest() override { Assets::ContentFolder(""); }

    static StartUp Slow()
    {
        StartUp startUp = StartUp::Headless();
        // Long steps keep the sums short: a transition of 0.2 s takes two frames and a clip of one
        // second ten.
        startUp.frameDelta = 0.1;
        return startUp;
    }
    static void Content(const std::string& name, const std::string& text)
    {
        Files::WriteText(Files::Join(Assets::ContentFolder(), name + ".yaml"), text);
    }
    // Replaces the scene; the first frame of it is over.
    void Scene(const std::string& objects)
    {
        Scenes::Load(TestGame::Write("stage", objects));
        game.Frames();
    }
    // The leaf starts at y 7 and the lamp at intensity 1, values that no clip writes, so a test
    // can tell when they have been put back. Out has played for 0.1 s at the end.
    void Door()
    {
        Scene(R"(
- name: door
  components: [Animator: {controller: door}, Listener]
  children:
  - name: leaf
    position: [1, 7, 2]
    children: [{name: lamp, components: [Light: {intensity: 1}]}]
)");
        animator = game.Get<Animator>("door");
        leaf = game.Find("leaf")->transform;
    }
    // Takes the body of a clip without its type line and plays it as the only state, called Play,
    // of a new controller. The leaf isn't set here, as this scene has none.
    void Controller(const std::string& clip)
    {
        Content("clip", "$type: AnimationClip\n" + clip);
        Content("player", "$type: AnimationController\nlayers: [{states: [{name: Play, clip: clip}]}]\n");
        Scene("- name: player\n  components: [Animator: {controller: player}, Listener]\n");
        animator = game.Get<Animator>("player");
    }

    TestGame game;
    // Both pointers lead into the loaded scene, so they hold only until the next one is loaded.
    Animator* animator = nullptr;
    Transform* leaf = nullptr;
};

}

TEST_F(AnimatorTest, PlaysAndBlendsStates)
{
    Door();
    EXPECT_NEAR(animator->NormalizedTime(), 0.1f, 1e-5f);
    EXPECT_EQ(leaf->LocalPosition(), Vec3(1, 0.1f, 2)); // Only what curves move.
    game.Frames(25);
    // One frame in Door() and 25 here make 2.6 runs of a clip of one second. The time keeps the
    // whole runs, while the looped curve sees only the 0.6.
    EXPECT_NEAR(animator->NormalizedTime(), 2.6f, 1e-4f);
    EXPECT_NEAR(leaf->LocalPosition().y, 0.6f, 1e-4f);

    // Counts at once, and is posed in the same frame even when the animation is over.
    animator->Play("Base.In", 0, 0.5f);
    EXPECT_TRUE(animator->IsInState("In"));
    EXPECT_EQ(animator->NormalizedTime(), 0.5f);
    // Keeps the animator in In, whose transition back to Out has its condition met as long as IsIn
    // is false.
    animator->Bool("IsIn", true);
    game.Frames();
    EXPECT_EQ(leaf->LocalPosition().y, 5);
    EXPECT_EQ(leaf->LocalRotation(), Quat::Euler(0, 90, 0));

    animator->Play("Out", 0, 0);
    game.Frames(); // Moves on and begins the transition.
    EXPECT_EQ(animator->TransitionName(), "Opening");
    EXPECT_EQ(animator->StateName(), "Out");
    game.Frames();
    // The transition began at the end of the last frame, so one frame of 0.1 s is half of its 0.2
    // s. Out goes on meanwhile and has reached 0.2, which makes the height (0.2 + 5) / 2 = 2.6.
    EXPECT_NEAR(animator->TransitionProgress(), 0.5f, 1e-5f);
    EXPECT_NEAR(leaf->LocalPosition().y, (0.2f + 5) / 2, 1e-4f);
    EXPECT_EQ(leaf->LocalRotation(), Quat::Euler(0, 45, 0)); // Half way from where it was at first.
    game.Frames();
    EXPECT_FALSE(animator->IsInTransition());
    EXPECT_TRUE(animator->IsInState("In"));

    animator->Float("Strength", 0.5f);
    animator->Play("Mixed");
    game.Frames();
    // Strength 0.5 lies a quarter of the way from the entry at 0 to the one at 2, so rise counts
    // 0.75 and lie 0.25.
    EXPECT_NEAR(leaf->LocalPosition().y, 0.1f * 0.75f + 5 * 0.25f, 1e-4f);
}

TEST_F(AnimatorTest, PosesBeforeThePictureWhatBeginsAfterTheAnimation)
{
    Door();
    // The action runs after the animation of the frame, yet the leaf has to show the new state in
    // that same frame.
    Listener::afterFrame = [this] { animator->Play("In", 0, 0); };
    game.Frames();
    EXPECT_EQ(leaf->LocalPosition().y, 5);
    animator->object->Active(false);
    // The listener of the door is silent while its object is inactive, so another object has to
    // carry out the next action.
    auto* other = SceneObject::Make("other")->Add<Listener>();
    Listener::afterFrame = [this] { animator->object->Active(true); };
    game.Frames();
    EXPECT_TRUE(other);
    EXPECT_EQ(leaf->LocalPosition().y, 0);
}

TEST_F(AnimatorTest, ClipsPoseWithoutAnAnimatorAndChangeOwnMaterials)
{
    auto* paint = Material::Make("Lit", "paint");
    auto* renderer = SceneObject::Make("box")->Add<MeshRenderer>();
    renderer->SharedMaterial(paint);
    auto* clip = Create<AnimationClip>("redden", [](AnimationClip& made) {
        made.length = 2;
        made.curves = {{"", "Material", "_Color.g", Curve::Linear({{0, 1}, {2, 0}})},
            {"", "Material", "_Shininess", Curve({{0, 0.25f}})}};
    });
    // The time is a share of the length and not in seconds: 0.75 of 2 s is 1.5 s, where the line
    // from 1 to 0 has come down to 0.25. At 0.75 s it would be 0.625.
    clip->Pose(renderer->object, 0.75f);
    // Posing gives the renderer a material of its own, so that others who use paint keep their
    // colour.
    EXPECT_NE(renderer->SharedMaterial(), paint);
    EXPECT_EQ(renderer->SharedMaterial()->Color(), Color(1, 0.25f, 1));
    EXPECT_EQ(renderer->SharedMaterial()->Float("_Shininess"), 0.25f);
    EXPECT_EQ(paint->Color(), Color::White);
}

TEST_F(AnimatorTest, ACurveOfWhatDoesNotExistMovesNothingElse)
{
    auto* clip = Create<AnimationClip>("odd", [](AnimationClip& made) {
        // The three wrong fields come first, so the scale is reached only if a curve that can't be
        // written doesn't end the pose.
        for (const char* field : {"position", "position.w", "rotation.w", "scale.x", "scale.y", "scale.z"})
            made.curves.push_back({"", "", field, Curve({{0, 2}})});
    });
    // Has to exist before the clip is posed, or the messages would be missed.
    const LogRecorder log;
    auto* box = SceneObject::Make("box");
    clip->Pose(box, 0);
    for (const char* field : {"position", "position.w", "rotation.w"})
        EXPECT_TRUE(log.Contains(std::string(field) + ", which is no number")) << field;
    EXPECT_EQ(box->transform->LocalScale(), Vec3(2, 2, 2));
    EXPECT_EQ(box->transform->LocalPosition(), Vec3::Zero);
}

TEST_F(AnimatorTest, WritesFieldsAndStepsAndReturnsThem)
{
    Door();
    auto* light = game.Get<Light>("lamp");
    animator->Play("In", 0, 0);
    animator->Bool("IsIn", true);
    game.Frames();
    EXPECT_EQ(light->Intensity(), 3);
    EXPECT_EQ(light->Color(), Color(1, 0.25f, 1));
    EXPECT_FALSE(light->object->Active());
    // Idle has no clip, so what In wrote goes back to the values of the scene. That holds for
    // numbers, for the colour and for the lamp that was switched off.
    animator->Play("Idle");
    game.Frames();
    EXPECT_EQ(light->Intensity(), 1);
    EXPECT_EQ(light->Color(), Color::White);
    EXPECT_TRUE(light->object->Active());
    EXPECT_EQ(leaf->LocalPosition(), Vec3(1, 7, 2));

    // A layer above counts by its weight, and leaves alone what it doesn't move.
    animator->Play("Tall", animator->LayerIndex("Face"));
    game.Frames();
    EXPECT_EQ(leaf->LocalScale(), Vec3::One);
    // Tall wants a scale of 3 and the scene has 1, so half the weight gives 1 + (3 - 1) * 0.5 = 2.
    // At weight 0, one frame earlier, nothing was to be seen of it.
    animator->LayerWeight(1, 0.5f);
    game.Frames();
    EXPECT_EQ(leaf->LocalScale(), Vec3(1, 2, 1));
    EXPECT_EQ(leaf->LocalPosition(), Vec3(1, 7, 2));
}

TEST_F(AnimatorTest, StandsStillWhenDisabledAndBeginsAgainWhenDeactivated)
{
    Door();
    animator->Float("Strength", 0.7f);
    game.Frames(2);
    animator->Enabled(false);
    game.Frames(4);
    // Door() and two frames make 0.3. The four frames while disabled add nothing, and the next
    // enabled one goes on from there.
    EXPECT_NEAR(animator->NormalizedTime(), 0.3f, 1e-5f);
    EXPECT_NEAR(leaf->LocalPosition().y, 0.3f, 1e-5f);
    animator->Enabled(true);
    game.Frames();
    EXPECT_NEAR(animator->NormalizedTime(), 0.4f, 1e-5f);

    animator->Play("In", 0, 0);
    // The trigger must not outlive the deactivation. If it did, the first frame afterwards would
    // lead to Idle rather than play Out.
    animator->SetTrigger("Pressed");
    animator->object->Active(false);
    EXPECT_TRUE(animator->IsInState("Out"));
    EXPECT_EQ(animator->NormalizedTime(), 0);
    animator->object->Active(true);
    game.Frames();
    EXPECT_TRUE(animator->IsInState("Out"));
    EXPECT_NEAR(leaf->LocalPosition().y, 0.1f, 1e-5f);
    // Unlike the state and the trigger, a number that was set stays through the deactivation.
    EXPECT_EQ(animator->Float("Strength"), 0.7f);

    // Also when it was switched off before; what is played at the next activation holds.
    animator->Enabled(false);
    animator->object->Active(false);
    EXPECT_EQ(animator->NormalizedTime(), 0);
    animator->object->Active(true);
    animator->Play("In", 0, 0.5f);
    game.Frames();
    EXPECT_TRUE(animator->IsInState("In"));
    // The component is still disabled, so the frame doesn't move the time on from 0.5.
    EXPECT_EQ(animator->NormalizedTime(), 0.5f);
}

TEST_F(AnimatorTest, TriggersWaitForTheirTransition)
{
    Door();
    // The first round switches to Idle at time 0 and the other four add 0.1 each, although the
    // trigger is set again every time.
    for (int i = 0; i < 5; ++i) {
        animator->SetTrigger("Pressed");
        game.Frames();
    }
    EXPECT_TRUE(animator->IsInState("Idle"));
    EXPECT_NEAR(animator->NormalizedTime(), 0.4f, 1e-5f); // It was never started anew.
    // Out has to be found after every frame, so neither a trigger left over from the loop above
    // nor a repeated Normal may lead away from it.
    for (int i = 0; i < 5; ++i) {
        animator->SetTrigger("Normal");
        game.Frames();
        EXPECT_TRUE(animator->IsInState("Out"));
    }
}

TEST_F(AnimatorTest, ExchangedControllerGoesOnWhereItCan)
{
    Door();
    Content("other", R"(
$type: AnimationController
parameters: [{name: IsIn}, {name: Strength}]
layers: [{states: [{name: First}, {name: In, clip: clips/rise}]}]
)");
    Content("third", "$type: AnimationController\nlayers: [{states: [{name: Only}]}]\n");
    Assets::ContentFolder(Assets::ContentFolder()); // Sees the new files.
    // Loads the door a second time, because the controllers to be found below belong to the folder
    // as it was just read.
    Door();
    auto find = [](const char* name) {
        return Assets::Find(name, TypeOf<AnimationController>())->As<AnimationController>();
    };
    animator->Bool("IsIn", true);
    animator->Float("Strength", 0.5f);
    animator->Play("In", 0, 0.5f);
    // Exchanging a controller for the same one must not start the state again.
    animator->Controller(find("door"));
    EXPECT_EQ(animator->NormalizedTime(), 0.5f);
    // Carries on by name: this controller also has a state In and a number Strength. IsIn is a
    // Bool in the first and has the default kind here, so its value is not taken over.
    animator->Controller(find("other"));
    EXPECT_TRUE(animator->IsInState("In"));
    EXPECT_EQ(animator->NormalizedTime(), 0.5f);
    EXPECT_EQ(animator->Float("Strength"), 0.5f);
    EXPECT_EQ(animator->Float("IsIn"), 0); // Of another kind.
    game.Frames();
    // In now plays rise, and 0.5 plus one frame of 0.1 s gives 0.6.
    EXPECT_NEAR(leaf->LocalPosition().y, 0.6f, 1e-5f);
    animator->Play("First");
    game.Frames();
    EXPECT_EQ(leaf->LocalPosition().y, 7); // As it was before any controller moved it.
    animator->Controller(find("third"));
    EXPECT_EQ(animator->StateName(), "Only");

    // Created only now, so that earlier messages aren't counted. Strength is missing from this
    // controller and is used three times below, but adds one warning to the sum.
    LogRecorder log;
    EXPECT_EQ(animator->Float("Strength"), 0);
    animator->Float("Strength", 1);
    animator->Play("Nowhere");
    animator->Play("Only", 4);
    animator->Controller(nullptr);
    EXPECT_FALSE(animator->Bool("Strength"));
    EXPECT_EQ(animator->NormalizedTime(), 0);
    game.Frames();
    EXPECT_EQ(log.Count(LogKind::Warning), 4); // The parameter, the state, and both layers.
}

TEST_F(AnimatorTest, EventsAreHeardOncePerRun)
{
    struct Case
    {
        const char* clip;
        int frames;
        const char* heard;
    };
    // The third event lies at 1 s, beyond the end of the clips of 0.05 s. It is then called at
    // their end.
    const char* const events = "\nevents: [{time: 0, call: Ring}, {time: 0.05, call: Count, value: 4}, "
                               "{time: 1, call: Say, value: end}]";
    const Case cases[] = {
        {"length: 1\nloop: true", 9, "ring 4 "},
        {"length: 1\nloop: true", 10, "ring 4 end ring "},
        {"length: 1", 30, "ring 4 end "},
        // Frames longer than the clip: its last event is then at its end.
        {"length: 0.05\nloop: true", 1, "ring 4 end ring 4 end ring "},
        {"length: 0.05", 3, "ring 4 end "},
    };
    for (const auto& [clip, frames, heard] : cases) {
        SCOPED_TRACE(std::string(clip) + " for " + std::to_string(frames));
        Assets::ContentFolder(Assets::ContentFolder());
        Controller(clip + std::string(events));
        // Controller() has already played the first frame, so a case of one frame plays none here.
        game.Frames(frames - 1);
        EXPECT_EQ(Listener::heard, heard);
        // A jump passes nothing, but the start counts when it begins there.
        Listener::heard.clear();
        // The first jump passes the event at 0.05 and the second goes back over it, both without a
        // call. Only the next frame, which starts at 0, calls it.
        animator->Play("Play", 0, 0.96f);
        animator->Play("Play", 0, 0);
        EXPECT_EQ(Listener::heard, "");
        game.Frames();
        EXPECT_TRUE(Listener::heard.starts_with("ring 4 ")) << Listener::heard;
        Listener::heard.clear();
    }
}

TEST_F(AnimatorTest, BehavioursOfStatesBelongToOneAnimator)
{
    Content("act", R"(
$type: AnimationController
parameters: [{name: Go, kind: Trigger}]
layers:
- states:
  - {name: A, behaviours: [{$type: Watcher, name: a}]}
  - {name: B, behaviours: [{$type: Watcher, name: b}]}
  transitions: [{to: B, seconds: 0.2, conditions: [{parameter: Go, test: Set}]}]
)");
    // Both animators use the same controller asset, so a behaviour kept in the asset would mix up
    // their counts.
    Scene("- name: one\n  components: [Animator: {controller: act}]\n"
          "- name: two\n  components: [Animator: {controller: act}]\n");
    game.Frames(2);
    game.Get<Animator>("two")->SetTrigger("Go");
    game.Frames(4);
    // The transition takes 0.2 s, so B is entered before A is left. The 5 are updates of the
    // second animator alone; those of the first, which stays in A, don't show in it.
    EXPECT_EQ(Listener::heard, "enter-a enter-a enter-b exit-a-5 ");
}
