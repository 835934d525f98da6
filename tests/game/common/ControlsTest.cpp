// The small components by which scenes drive and watch sounds, particles, looks, bodies and pages.
#include "engine/audio/Audio.h"
#include "engine/physics/Joint.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/DebugLines.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/Renderer.h"
#include "engine/rendering/particles/ParticleRenderer.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "engine/ui/graphics/UiImage.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "game/common/graphics/BoundsDrawer.h"
#include "game/common/graphics/ColorVariant.h"
#include "game/common/physics/CollisionEventsInvoker.h"
#include "game/common/physics/RigidbodyDelayActivator.h"
#include "tests/support/AssetGame.h"
#include "tests/support/PropGame.h"
#include "tests/support/Wired.h"

using namespace game;

TEST(SoundTriggers, AFallSoundsAndScenesHearTheSoundBeginAndEnd)
{
    PropGame game(Wired(R"(
- name: Marble
  id: marble
  position: [0, 1, 0]
  components:
  - Rigidbody
  - SphereCollider
  - AudioSource
  - RigidbodyImpactSound: {impactAudio: $marble/AudioSource, soundMinImpulse: 1, sound: {defaultClip: sounds/pat_1}}
  - AudioSourceEventTrigger: {target: $marble/AudioSource, onPlayStart: @start, onPlayStop: @stop}
- name: Feather
  id: feather
  position: [3, 1, 0]
  components:
  - Rigidbody: {mass: 0.01}
  - SphereCollider
  - AudioSource
  - RigidbodyImpactSound: {impactAudio: $feather/AudioSource, soundMinImpulse: 1, sound: {defaultClip: sounds/pat_2}}
)"));
    game.Seconds(2);
    EXPECT_EQ(Overheard(), "start stop");
    // The marble's landing has to be the single sound played, so it must not sound again while it
    // comes to rest.
    ASSERT_EQ(Audio::History().size(), 1u);
    EXPECT_EQ(Audio::History()[0].object, game.Find("Marble"));
}

TEST(ParticleControls, ChangeABurstSwapItsMeshesAndTellWhenItIsOver)
{
    TestGame game(Wired(R"(
- name: Puff
  components:
  - ParticleSystem: {playOnAwake: false, loop: false, duration: 0.1, emission: {overTime: {low: 0, high: 0}, bursts: [{}]}}
  - ParticleRenderer
  - ParticleSystemBurstModifier
  - ParticleSystemProperties
  - ParticleSystemMeshSwapper: {interval: 0.25, loopMode: false, meshes: [common/shapes/cube, common/shapes/sphere]}
  - ParticleSystemAliveEventTrigger: {onAliveToTrue: @alive, onAliveToFlase: @over}
)"));
    const auto mesh = [&] { return game.Get<ParticleRenderer>("Puff")->meshes.at(0)->Name(); };
    // The count is cut off, not rounded, so 3.9 gives 3 particles. It is set before Play because
    // the burst comes right at the start.
    Order("Puff", "SetBurstEmssionCount", 3.9f);
    Order("Puff", "StartLifeTime", 1.0f);
    game.Get<ParticleSystem>("Puff")->Play();
    // Ten frames are 0.17 s, less than the swap interval of 0.25.
    game.Frames(10);
    EXPECT_EQ(game.Get<ParticleSystem>("Puff")->Particles().size(), 3u);
    EXPECT_EQ(mesh(), "cube");
    // Now 35 frames, or 0.58 s, have passed. A looping swapper would have returned to the cube at
    // 0.5 s.
    game.Frames(25);
    EXPECT_EQ(mesh(), "sphere") << "it stays at the last one";
    EXPECT_EQ(Overheard(), "alive");
    // After 70 frames, 1.17 s, the lifetime of 1 s has run out. Overheard empties its record when
    // read, so just the new event is left.
    game.Frames(35);
    EXPECT_EQ(Overheard(), "over");
}

TEST(StopMotionParticleSystem, GoesInStepsAtNearlyTheUsualPace)
{
    // A step of 1/8 s lasts 7.5 frames and so comes on every eighth frame. In 70 frames that makes
    // 8 steps, and the age is 8 * 0.125 = 1 although 1.17 s have passed.
    TestGame game("- {name: Sparks, components: [ParticleSystem, StopMotionParticleSystem: {fps: 8}]}\n");
    ParticleSystem& sparks = *game.Get<ParticleSystem>("Sparks");
    sparks.Emit(1);
    int steps = 0;
    for (int frame = 0; frame < 70; ++frame) {
        const float age = sparks.Particles()[0].age;
        game.Frames();
        // Counts the frames in which the particle ages at all; the margin keeps rounding from
        // counting as a step.
        steps += sparks.Particles()[0].age > age + 0.001f;
    }
    EXPECT_EQ(steps, 8);
    EXPECT_NEAR(sparks.Particles()[0].age, 1, 0.01f);
}

TEST(ColorVariants, KeepOrDropTheOpacity)
{
    // Applied to red at half opacity. The blends change the colour and keep the 0.5, whatever the
    // alpha of their blendColor: shade multiplies red to 0.5, glow adds 0.25 of green. The hue
    // variant turns red into cyan at half brightness and drops the opacity to a full 1.
    AssetGame game(
        {{"shade", "{$type: ColorBlendVariant, blendColor: [0.5, 0.5, 0.5, 0]}"},
            {"glow", "{$type: ColorBlendVariant, blendMode: Additive, blendColor: [0, 0.25, 0, 1]}"},
            {"opposite",
                "{$type: ColorHsvVariant, hueVariant: {offset: 0.5}, brightnessVariant: {multiplier: 0.5}}"}},
        "");
    for (const auto& [name, expected] : {std::pair{"shade", Color{0.5f, 0, 0, 0.5f}},
             {"glow", {1, 0.25f, 0, 0.5f}}, {"opposite", {0, 0.5f, 0.5f, 1}}})
        EXPECT_EQ(Assets::Find(name, TypeOf<ColorVariant>())->As<ColorVariant>()->GetVariant({1, 0, 0, 0.5f}),
            expected)
            << name;
}

TEST(BoundsDrawer, DrawsEachEdgeOnce)
{
    TestGame game;
    DebugLines::areShown = true;
    BoundsDrawer::DrawBounds(Bounds::FromSize({1, 1, 1}, {1, 2, 4}), 1);
    // The sum of both ends is twice an edge's middle, whichever way the edge is drawn, and differs
    // for all 12 edges. An edge drawn twice would not show here, but it would in the length: 4 *
    // (1 + 2 + 4) = 28.
    std::set<std::string> middles;
    float length = 0;
    for (const DebugLines::Stroke& edge : DebugLines::Strokes()) {
        middles.insert(ToText(edge.from + edge.to));
        length += Distance(edge.from, edge.to);
    }
    EXPECT_EQ(middles.size(), 12u);
    EXPECT_EQ(length, 28);
}

TEST(MaterialControls, CropShareAndCopy)
{
    TestGame game(R"(
- name: Poster
  id: poster
  scale: [1, 2, 1]
  components:
  - MeshRenderer
  - QuadTextureAspectRatioFitter
  - TransferMaterialBetweenRenderers: {sourceRenderer: $poster/MeshRenderer, targetRendererRoot: $wall, targetRendererName: Copy}
  - ShaderGlobalParamSetter: {paramName: _Wind}
- {name: Wall, id: wall, children: [{children: [{name: Copy, components: [MeshRenderer]}]}]}
- name: Frame
  id: frame
  components: [MeshRenderer, MaterialColorSync: {myMeshRenderer: $frame/MeshRenderer, targetMeshRenderer: $poster/MeshRenderer, useTargetSharedMaterial: false}]
)");
    // Each gets a material of its own, so that a colour turning up on the frame has been copied
    // over and is not merely shared.
    for (const char* name : {"Poster", "Frame"})
        game.Get<Renderer>(name)->SharedMaterial(Material::Make("Lit"));
    Material& poster = *game.Get<Renderer>("Poster")->OwnMaterial();
    // The poster is half as wide as high and the picture twice as wide as high. So 0.5 / 2 = 0.25
    // of its width is shown, and the offset (1 - 0.25) / 2 = 0.375 keeps that part in the middle.
    poster.MainTexture(Texture2D::Make(Image{2, 1, 1, {0, 0}}));
    game.Frames();
    EXPECT_EQ(poster.MainTextureScale(), Vec2(0.25f, 1));
    EXPECT_EQ(poster.MainTextureOffset(), Vec2(0.375f, 0));
    poster.Color(Color::Red);
    game.Frames();
    EXPECT_EQ(game.Get<Renderer>("Frame")->SharedMaterial()->Color(), Color::Red);
    // The target is found by name below the wall, two levels down. It receives the very same
    // material, not a copy, hence the comparison of addresses.
    Order("Poster", "TransferMaterial");
    EXPECT_EQ(game.Get<Renderer>("Copy")->SharedMaterial(), &poster);
    Order("Poster", "SetGlobalFloat", 3.0f);
    ASSERT_TRUE(Shader::Global("_Wind"));
    EXPECT_EQ(*Shader::Global("_Wind"), 3);
}

TEST(RenderControls, ReachShadowsCamerasAndShapes)
{
    TestGame game(R"(
- {name: Eye, tag: Main Camera, components: [Camera]}
- {name: Overlay, id: overlay, active: false, components: [Camera, AddToCameraStack, PipelineCameraDataAgent: {actor: $overlay/Camera}]}
- name: Lamp
  components: [Light, LightFunctions, SetChildrenShadowCastingMode, SetBlendShapeProperty: {targetSkinnedMeshRenderer: $shade/SkinnedMeshRenderer, targetIndex: 1}]
  children: [{name: Shade, id: shade, active: false, components: [SkinnedMeshRenderer]}]
)");
    // Shade is inactive, so this shows that the mode reaches inactive children as well, and before
    // a frame has run.
    EXPECT_EQ(game.Get<Renderer>("Shade")->Shadows(), ShadowCasting::Off);
    // A number beyond the kinds of shadow still ends at a valid one, Soft.
    Order("Lamp", "SetShadowTypeByFloat", 7.0f);
    EXPECT_EQ(game.Get<Light>("Lamp")->Shadows(), LightShadows::Soft);
    Mesh* shade = Create<Mesh>("shade");
    // Two shapes are needed for the component's targetIndex of 1 to exist.
    shade->BlendShapes(std::vector<BlendShape>(2));
    game.Get<SkinnedMeshRenderer>("Shade")->SharedMesh(shade);
    Order("Lamp", "SetTargetBlendShapeWeight", 40.0f);
    EXPECT_EQ(game.Get<SkinnedMeshRenderer>("Shade")->ShapeWeight(1), 40);
    // The overlay is in the main camera's stack while it is active. Switching it on a second time
    // must give 1 again, not 2, so it has to be taken out when switched off.
    for (const bool isOn : {true, false, true}) {
        game.Find("Overlay")->Active(isOn);
        EXPECT_EQ(game.Get<Camera>("Eye")->overlays.size(), size_t(isOn));
    }
    Order("Overlay", "SetAntialiasingToSubpixel");
    EXPECT_EQ(game.Get<Camera>("Overlay")->antialiasing, Antialiasing::Smaa);
}

TEST(BodyControls, WeighPushAndSteer)
{
    // The sack scales its child's mass by the number on the scale, 2 * 3 = 6. The rocket's quarter
    // turn points its own forward along x, so an acceleration of 2 over one second makes a
    // velocity of 2 along x, whatever its mass of 5.
    TestGame game(R"(
- {name: Scale, id: scale, components: [FloatBehaviour: {maxValue: 9, currentValue: 3}]}
- name: Sack
  components: [ChildRigidbodiesMassScaler: {massScale: {numberBehaviours: [$scale/FloatBehaviour]}}]
  children: [{name: Potato, id: potato, components: [Rigidbody: {mass: 2, kinematic: true}, RigidbodyNumberSync: {actor: $potato/Rigidbody}]}]
- {name: Rocket, rotation: [0, 90, 0], components: [ArticulationBody: {mass: 5, useGravity: false}, ConstantArticulationAcceleration: {relativeAcceleration: [0, 0, 2]}]}
- {name: Rook, components: [Rigidbody: {useGravity: false}, RigidbodyFixDirection]}
)");
    LogRecorder quiet;
    game.Get<Rigidbody>("Rook")->Velocity({1, 0.5f, -2});
    game.Frames(60);
    // The factor has to be applied to the original mass; applied to the current one, it would pile
    // up over the 60 frames.
    EXPECT_EQ(game.Get<Rigidbody>("Potato")->Mass(), 6) << "not three times as much in every step";
    EXPECT_EQ(NumberOn("Potato"), 1);
    EXPECT_LT(Distance(game.Get<Rigidbody>("Rocket")->Velocity(), {2, 0, 0}), 0.06f);
    // Of the two level directions the faster one, z, stays and the slower x is dropped. The upward
    // speed is left as it was.
    EXPECT_EQ(game.Get<Rigidbody>("Rook")->Velocity(), Vec3(0, 0.5f, -2));
}

TEST(TriggerEventsInvoker, PassesOnWhoEnters)
{
    TestGame game("- {name: Hoop, components: [BoxCollider: {isTrigger: true}, TriggerEventsInvoker]}\n"
                  "- {name: Ball, position: [0, 2, 0], components: [Rigidbody, SphereCollider]}\n");
    // Names are appended, so a second report of the same entry would show as BallBall.
    std::string entered;
    const EventToken token = game.Get<TriggerEventsInvoker>("Hoop")->TriggerEntered.Add(
        [&](Collider* other) { entered += other->Name(); });
    // One second is enough for the ball to fall into the hoop from 2 above it.
    game.Frames(60);
    EXPECT_EQ(entered, "Ball");
}

TEST(RigidbodyDelayActivator, HoldsJointedBodiesBackForOneStep)
{
    TestGame game("- {name: Door, components: [Rigidbody, HingeJoint]}\n- {name: Gone, components: "
                  "[Rigidbody, HingeJoint]}\n"
                  "- {name: Crate, components: [Rigidbody]}\n");
    // Gone stands first in the list, so that its destruction during the wait would also hold up
    // the door if it were not coped with.
    RigidbodyDelayActivator::Instance()->DelayActivateJointRigidbodies(
        {game.Get<Rigidbody>("Gone"), game.Get<Rigidbody>("Door"), game.Get<Rigidbody>("Crate")});
    // A body with a joint is switched off at once, while the crate, which has none, is left alone.
    EXPECT_FALSE(game.Find("Door")->Active());
    EXPECT_TRUE(game.Find("Crate")->Active());
    DestroyNow(game.Find("Gone"));
    // Three frames give the physics time for the step after which the door comes back.
    game.Frames(3);
    EXPECT_TRUE(game.Find("Door")->Active());
}

TEST(BossSpawnerSwitcher, TakesTheFirstBossThatFitsTheProp)
{
    LogRecorder log;
    PropGame game(R"(
- {name: Giant, id: giant, active: false}
- {name: Dwarf, id: dwarf, active: false}
- name: Ring
  components:
  - TemplateSpawner: {template: $dwarf}
  - BossSpawnerSwitcher:
      bossSettings:
      - {activeByMerchandise: props/small/block_red/0_block_red, bossTemplate: $giant}
      - {activeByMerchandise: props/small/block_red/0_block_red, bossTemplate: $dwarf}
)");
    EXPECT_TRUE(log.Contains("cannot find MissionController"));
    // The cases build on each other. A duck fits no entry and leaves the spawner's dwarf in place;
    // the red block fits both entries, and the first one wins; the next duck then leaves the
    // giant.
    for (const auto& [prop, boss] : {std::pair{"duck", "Dwarf"}, {"block_red", "Giant"}, {"duck", "Giant"}}) {
        Order("Ring", "SetBossByMerchandise", game.MerchandiseOf(prop));
        EXPECT_EQ(game.Get<TemplateSpawner>("Ring")->Template()->Name(), boss);
    }
}

TEST(Checkers, TellOfChangesOnly)
{
    TestGame game(Wired(R"(
- {name: Kite, id: kite}
- name: Watcher
  id: watcher
  components:
  - AngleBetweenVectors: {fromAxisSource: $kite, toAxisSource: $watcher}
  - DistanceToTransformChecker: {target: $kite, checkDistance: 2, onDistanceFarStart: @far, onDistanceNearStart: @near}
  - TimeScaleEventTrigger: {onChange: @value, onAbove: @above, onBelow: @below}
)"));
    // Drops what was reported while the scene started, so that the record below begins empty.
    Overheard();
    // The kite is tilted upwards by 10 degrees per unit of distance, so the angle shrinks from 90
    // to 80 at 1 and to 50 at 4. As to distance, 1 is no change from the start, 3 reports far, 4
    // nothing new, and 2 near, since the limit itself counts as near.
    for (const float distance : {1, 3, 4, 2}) {
        game.Find("Kite")->transform->PositionAndRotation(
            {distance, 0, 0}, Quat::Euler(-10 * distance, 0, 0));
        game.Frames();
        EXPECT_NEAR(NumberOn("Watcher"), 90 - 10 * distance, 0.01f);
    }
    EXPECT_EQ(Overheard(), "far near");
    // The value is reported at each change, but a crossing just once: 0.3 is the first one below
    // and 0 adds no second report. Frames go on at scale 0, so the stop is noticed too.
    for (const float scale : {0.5f, 0.3f, 0.0f, 1.0f}) {
        Time::Scale(scale);
        game.Frames(2);
    }
    EXPECT_EQ(Overheard(), "0.5 0.3 below 0 1 above");
}

TEST(SwitchConditionString, TheNameOfNothingIsInNoListUnlessItCountsAsEmpty)
{
    TestGame game("- {name: Strict, components: [SwitchConditionString: {activeValues: [Strict, '']}]}\n"
                  "- {name: Lenient, components: [SwitchConditionString: {activeValues: [Strict, ''], "
                  "convertNullToEmptyString: true}]}\n");
    // No object is called Nothing, so the condition gets a null there. The strict one finds it in
    // no list; the lenient one converts it first and is met.
    const std::tuple<const char*, bool, bool> cases[] = {
        {"Strict", true, true}, {"Lenient", false, false}, {"Nothing", false, true}};
    for (const auto& [named, isStrictMet, isLenientMet] : cases) {
        for (const char* condition : {"Strict", "Lenient"})
            Order(condition, "SetCurrentStringByObjectName", Ref<EngineObject>(game.Find(named)));
        EXPECT_EQ(IsMetOn("Strict"), isStrictMet) << named;
        EXPECT_EQ(IsMetOn("Lenient"), isLenientMet) << named;
    }
}

TEST(Randomizers, ChooseWholeLettersAndPlacesNearTheReference)
{
    TestGame game(R"(
- {name: Post, id: post, position: [5, 0, 0]}
- name: Letter
  active: false
  components: [UiText, GenericTextDisplayer, RandomText: {availableChars: aß困}, PositionOffsetRandomizer: {targetReferenceTransform: $post, xOffsetRange: {min: 1, max: 2}}]
)");
    std::set<std::string> letters;
    // The text is chosen anew whenever the object is switched on. With three equally likely
    // letters, the chance that one never appears in 40 tries is about 3 in ten million. The
    // letters take one, two and three bytes in UTF-8, so a choice by bytes would put broken ones
    // into the set.
    for (int i = 0; i < 40; ++i) {
        game.Find("Letter")->Active(true);
        letters.insert(game.Get<UiText>("Letter")->Text());
        Order("Letter", "RandomOffsetPosition");
        // The post is at 5 and the offset between 1 and 2, so x lies between 6 and 7 in every
        // round; offsets that added up from the last place would soon leave that range.
        EXPECT_NEAR(game.Find("Letter")->transform->Position().x, 6.5f, 0.5f);
        game.Find("Letter")->Active(false);
    }
    EXPECT_EQ(letters, (std::set<std::string>{"a", "ß", "困"}));
}

TEST(SceneActions, SwitchTurnAndStart)
{
    TestGame game(Wired(R"(
- {name: Guest, id: guest, active: false, rotation: [0, 90, 0], components: [InstantCommand: {started: @bow}]}
- name: Host
  active: false
  components:
  - ActivateObjectsOnEnable: {activeSceneObjects: [none, $guest]}
  - AnimatorCommandSettingPlayer: {commands: [none, $guest/InstantCommand]}
  - LookRotationByForwardAndUp: {forwardAxisSource: $guest, rotationOffset: [0, 180, 0]}
  - VideoPlayerCreator: {onCreated: @film}
  - TimeAgent
)"));
    SceneObject& host = *game.Find("Host");
    // Counted before the host is first switched on, because the video player is added to it only
    // then.
    const size_t components = host.Components().size();
    host.Active(true);
    game.Frames();
    // The guest's forward is to the right, and the offset of 180 degrees turns it to the left. The
    // guest was inactive until the host switched it on, skipping the entry that is none.
    EXPECT_LT(Angle(host.transform->Forward(), Vec3::Left), 0.1f);
    // Of these just 1 names a command: -1 and 2 lie outside the list and 0 is an empty entry. They
    // are passed over, so bow is heard once.
    for (const int index : {-1, 0, 1, 2})
        Order("Host", "ExecuteCommandAt", index);
    EXPECT_EQ(Overheard(), "film bow");
    LogRecorder quiet;
    // A step of 0 is refused, and the 0.01 set before it stays.
    for (const float step : {0.01f, 0.0f})
        Order("Host", "SetFixedDeltaTime", step);
    EXPECT_FLOAT_EQ(Time::PhysicsStep(), 0.01f);
    // Switching the host off undoes what switching it on did: the guest goes inactive and the
    // added player is removed.
    host.Active(false);
    game.Frames();
    EXPECT_FALSE(game.Find("Guest")->Active());
    EXPECT_EQ(host.Components().size(), components) << "the film's player has gone";
}

TEST(Paging, BookmarksKnowTheirPageAndLinesStopAtBothEnds)
{
    TestGame game(R"(
- {name: Book, id: book, components: [PageNumber: {maxValue: 5}]}
- {name: Mark, id: mark, components: [BoolBehaviour, PageNumberBookmark: {pageNumber: $book/PageNumber, myNumber: 3, isCurrent: $mark/BoolBehaviour}]}
- {name: Poem, components: [UiText, SingleLineTextDisplayer]}
)");
    game.Frames();
    EXPECT_EQ(NumberOn("Mark"), 0);
    // Going to a bookmark sets the book's number to its own, 3. A frame later the bookmark finds
    // that it is the current page.
    Order("Mark", "Goto");
    game.Frames();
    EXPECT_EQ(NumberOn("Book"), 3);
    EXPECT_EQ(NumberOn("Mark"), 1);

    game.Get<TextDisplayer>("Poem")->Text("a\nb");
    std::string read;
    // Turning back at the first line stays at a, and turning on at the last stays at b, so the
    // four turns read a, b, b, a.
    for (const char* turn : {"DisplayPrevLine", "DisplayNextLine", "DisplayNextLine", "DisplayPrevLine"}) {
        Order("Poem", turn);
        read += game.Get<UiText>("Poem")->Text();
    }
    EXPECT_EQ(read, "abba");
}

TEST(SpritesSwapper, TakesTheSetThatFitsItsWidthAndTellsWhichItShows)
{
    AssetGame game({{"lines", "{$type: Sprite, $assets: {short: {}, long: {}, longer: {}}}"}}, R"(
- name: Line
  id: line
  components:
  - UiImage
  - ChangeSpritesByWidth: {spritesSets: [{sprites: [lines/short]}, {widthRange: {min: 50, max: 500}, sprites: [lines/long, lines/longer]}]}
  - SpritesSwapper
  - SpritesSwapperNumberSync: {actor: $line/SpritesSwapper}
)");
    // The width of 80 would fit the second set too, but the first is taken. At 300 the second set
    // is shown and has moved on to its second sprite. At 900, beyond its range, that set stays and
    // has come round to its first sprite again.
    const std::tuple<float, const char*, float> cases[] = {
        {80, "short", 0}, {300, "longer", 1}, {900, "long", 0}};
    for (const auto& [width, sprite, index] : cases) {
        game.Get<RectTransform>("Line")->SizeDelta({width, 10});
        // The swapper runs on while the widths change, so the indices expected above depend on
        // this number of frames.
        game.Frames(22);
        EXPECT_EQ(game.Get<UiImage>("Line")->Sprite()->Name(), sprite) << width;
        EXPECT_EQ(NumberOn("Line"), index) << width;
    }
}

TEST(TargetObjectPositionHint, ShowsOnlyWhileItsThingIsOffTheScreen)
{
    TestGame game(R"(
- {name: Eye, tag: Main Camera, components: [Camera]}
- {name: Sock, id: sock}
- name: Canvas
  components: [Canvas, TargetObjectPositionHint: {targetObject: $sock, onlyShowWhenTargetOutSight: true}]
  children: [{name: Arrow, components: [UiImage, MapPositionToRectTransform: {limitToScreen: true, bleedRight: 20}]}]
)");
    // At 5 ahead, the sock is in the middle of the view at x 0 and far outside at 50. The arrow
    // then stops 20 short of the right edge, at 1920 - 20 = 1900. It is placed while hidden too,
    // at the middle, 960.
    for (const float x : {0, 50}) {
        game.Find("Sock")->transform->Position({x, 0, 5});
        game.Frames(3);
        EXPECT_EQ(game.Get<UiImage>("Arrow")->Enabled(), x > 0);
        EXPECT_NEAR(game.Find("Arrow")->transform->Position().x, x > 0 ? 1900 : 960, 0.1f);
    }
}
