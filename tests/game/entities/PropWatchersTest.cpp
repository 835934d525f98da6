// The small components by which scenes watch props, and do things to them.
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/DebugLines.h"
#include "engine/rendering/Renderer.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "engine/ui/graphics/UiImage.h"
#include "framework/wiring/agents/Agent.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/life/LifeDamager.h"
#include "game/entities/modifiers/GameEntityModifiers.h"
#include "game/entities/sensing/Surface.h"
#include "game/entities/sensing/SurfaceDetector.h"
#include "game/locomotion/crawlers/Crawler.h"
#include "tests/engine/ui/UiGame.h"
#include "tests/support/PropGame.h"
#include "tests/support/Wired.h"

using namespace game;

TEST(PropWatchers, FollowThePropThatTheyAreGiven)
{
    PropGame game(R"(
- name: Watcher
  components:
  - GameEntityNumberSync: {numberType: IsNewlySpawned}
  - ParticleSystem: {shape: {kind: Box}}
  - ParticleSystemMatchGameEntity
  - GameEntityColorSync: {onColorChanged: [{target: $swatch/UiImage, call: Color, pass: true}]}
- {name: Swatch, id: swatch, components: [UiImage]}
)");
    // The sign of x also tells which colour to expect: red stands at 2, blue at -2, so `x > 0`
    // holds for the red block alone.
    for (const auto& [name, x] : {std::pair{"block_red", 2.0f}, {"block_blue", -2}}) {
        GameEntity* prop = game.Prop(name, {x, 0, 0});
        // Hands the prop to the agents on the Watcher. The second turn replaces the first prop by
        // another, so number, place, size and colour must all follow anew.
        IAgent<GameEntity>::SetActorToChildren(game.Find("Watcher"), prop);
        EXPECT_EQ(NumberOn("Watcher"), 1);
        EXPECT_LT(
            Distance(game.Find("Watcher")->transform->Position(), prop->GetBoundsSafely().center), 0.01f);
        EXPECT_LT(Distance(game.Get<ParticleSystem>("Watcher")->shape.scale, prop->GetBoundsSafely().Size()),
            0.01f);
        const Color color = game.Get<UiImage>("Swatch")->Color();
        EXPECT_EQ(color.r > color.b, x > 0) << name << ToText(color);
        // A prop stops counting as newly spawned within this time. The Watcher then reads 0 until
        // the next turn gives it a fresh prop.
        game.Seconds(1.2f);
        EXPECT_EQ(NumberOn("Watcher"), 0);
    }
}

TEST(GameEntityPickerEventTrigger, TellsOnceOfThePropThatItsHashtagGivesIt)
{
    PropGame game(Wired(R"(
- name: Function
  components: [HashtagFuncForSingle: {setEntityToChildAgents: true}]
  children: [{name: Ear, components: [GameEntityPickerEventTrigger: {onHasPicked: @held}]}]
)"));
    GameEntity* duck = game.Prop("duck");
    // The copy hangs below the duck and finds its prop there, then passes it on to its child Ear.
    // The original stays in the scene without a prop and must keep silent, which is why "held" is
    // expected once and not twice.
    Instantiate(game.Find("Function"), duck->object);
    duck->PlayerInteractions().HasPicked(true);
    EXPECT_EQ(Overheard(), "held");
}

TEST(GameEntityBoundsKeyPointFollowTo, HangsAPropFromItsTop)
{
    PropGame game("- {name: Nail, id: nail, position: [1, 3, 2]}\n"
                  "- {name: Hook, components: [GameEntityBoundsKeyPointFollowTo: {followTarget: $nail, "
                  "boundsCenterOffsetPercentage: [0, 1, 0]}]}\n");
    GameEntity* duck = game.Prop("duck", {4, 0, 0});
    duck->object->SetParent(game.Find("Hook"));
    // No frame runs between this call and the check, so the prop has to be moved at once when it
    // is handed over.
    Order("Hook", "Entity", duck);
    // The offset of [0, 1, 0] counts in half sizes from the centre: one extent up is the middle of
    // the top, and that point has to lie on the nail at [1, 3, 2].
    const Bounds box = duck->RendererBoundsInfo().GetBounds();
    EXPECT_LT(Distance(box.center + Vec3::Up * box.extents.y, {1, 3, 2}), 0.001f);
}

TEST(PropActions, LookThroughRecoatAndClearOnlyWhatIsMeant)
{
    PropGame game(R"(
- {name: Puff, id: puff, active: false}
- name: Table
  id: table
  components:
  - GameEntityAddSeeThroughEffect: {targetType: Shadow}
  - GameEntityColliderModifer: {material: common/surfaces/metal}
  - ClearChildGameEntityByMerchandise: {targetRoot: $table, clearFX: $puff}
)");
    // Held by Ref, because a Ref turns false once its object is destroyed; the checks below rely
    // on that.
    const Ref<GameEntity> duck = game.Prop("duck"), apple = game.Prop("apple", {1, 0, 0}),
                          stray = game.Prop("duck", {2, 0, 0});
    for (GameEntity* prop : {duck, apple})
        prop->object->SetParent(game.Find("Table"));
    Order("Table", "Add", apple->transform);
    Order("Table", "ModifyPhysicMaterial", apple);
    // The stray only shows which kind of merchandise is meant. Of the two props below the Table
    // the duck is of that kind and goes, while the apple stays. The stray itself is no child of
    // the Table and stays as well.
    Order("Table", "AddNewTargetEntity", stray);
    Order("Table", "ClearByTargetMerchandise");
    game.Frames(2);
    EXPECT_FALSE(duck);
    // Has to be an ASSERT, since the lines below go through the apple.
    ASSERT_TRUE(apple && stray);
    EXPECT_EQ(apple->GetBelow<Renderer>()->object->Layer(), SeeThroughEffect::ShadowSeeThroughLayer());
    EXPECT_EQ(apple->GetBelow<Collider>()->Material()->Name(), "metal");
}

TEST(GameEntityGiantEventTrigger, TellsWhenAGiantStands)
{
    PropGame game(Wired(R"(
- name: Giant
  id: giant
  components: [GameEntityGiant: {scaleRoot: $root, targetMerchandise: props/small/block_red/0_block_red}, GameEntityClearModifier]
  children: [{name: Root, id: root}]
- {name: Herald, components: [GameEntityGiantEventTrigger: {target: $giant/GameEntityGiant, onUpdateDone: @stands}]}
)"));
    for (const bool isListening : {true, false}) {
        game.Find("Herald")->Active(isListening);
        Order("Giant", "UpdateInstance");
        game.Frames(3);
        // Overheard gives only what was said since it was last asked: the second turn expects
        // nothing, although "stands" was said in the first. A Herald that is switched off does not
        // hear the giant.
        EXPECT_EQ(Overheard(), isListening ? "stands" : "");
    }
}

TEST(LifeDamagerForce, PushesAlongItsOwnAxisUnlessTheHitWasRefused)
{
    for (const bool isImmortal : {false, true}) {
        // Turned by 90 degrees about y, the fist's forward axis points along +x. The hit itself is
        // directed down, so a speed along x proves that the push ignores the direction of the
        // damage. Gravity is off to keep the other axes at 0.
        TestGame game("- {name: Fist, id: fist, rotation: [0, 90, 0], components: [LifeDamager, "
                      "LifeDamagerForce: {lifeDamager: $fist/LifeDamager}]}\n"
                      "- {name: Gnome, components: [Life, Rigidbody: {mass: 25, useGravity: false}]}\n");
        game.Get<Life>("Gnome")->Immortal(isImmortal);
        game.Get<LifeDamager>("Fist")->ApplyDamageTo(game.Get<Life>("Gnome"), 5, Vec3::Down);
        game.Frames(3);
        // A speed of 2 at a mass of 25 is an impulse of 50. An immortal gnome refuses the hit and
        // must not move at all.
        EXPECT_LT(
            Distance(game.Get<Rigidbody>("Gnome")->Velocity(), {isImmortal ? 0.0f : 2.0f, 0, 0}), 0.01f);
    }
}

TEST(PlanarDirDamageSideForce, SwervesAwayFromTheLineOfTheHit)
{
    for (const float footX : {-0.3f, 0.0f, 0.3f}) {
        TestGame game(R"(
- {name: Foot}
- name: Puck
  id: puck
  components:
  - Rigidbody: {useGravity: false}
  - Life
  - PlanarDirDamageSideForce: {life: $puck/Life, targetRigidbody: $puck/Rigidbody, forceFadeOutBy: Velocity}
)");
        game.Find("Foot")->transform->Position({footX, 0, -1});
        // The puck already travels along the line of the hit, so its own speed stays in z and
        // whatever shows up in x is the swerve.
        game.Get<Rigidbody>("Puck")->Velocity({0, 0, 10});
        game.Get<Life>("Puck")->ApplyDamage(1, Vec3::Forward, nullptr, game.Find("Foot"));
        game.Frames(32);
        // The swerve grows with the distance from the line and points away from the foot: a foot
        // at 0.3 gives -1.5, one at -0.3 gives 1.5, and one straight behind gives none.
        EXPECT_NEAR(game.Get<Rigidbody>("Puck")->Velocity().x, -5 * footX, 0.15f);
    }
}

TEST(LightAwarenessWatchers, TellMeasureAndDraw)
{
    TestGame game(Wired(R"(
- {name: Lamp, position: [0, 0.2, 0], components: [Light: {range: 10, intensity: 0.5}, AddToLightsStorage]}
- name: Moth
  id: moth
  components:
  - LightAwareness
  - LightAwarenessIntensitySync
  - LightAwarenessEventTrigger: {onAware: @light, onNotAware: @dark}
  - LightAwarenessEventTrigger: {onAware: @first, onAwareTriggerOnce: true}
  - LightAwarenessDebugger: {lightAwareness: $moth/LightAwareness}
)"));
    DebugLines::areShown = true;
    for (const bool isOn : {true, false, true}) {
        game.Find("Lamp")->Active(isOn);
        game.Frames(2);
        EXPECT_EQ(NumberOn("Moth"), isOn ? 0.5f : 0);
        // The debugger is the last component in the list above, hence back(). It is run by hand
        // just before the strokes are counted: one for a moth in the light, none in the dark.
        // Strokes of earlier frames must not add up.
        game.Find("Moth")->Components().back()->OnFrame();
        EXPECT_EQ(DebugLines::Strokes().size(), size_t(isOn));
    }
    // The lamp goes on, off and on again. The second trigger is set to tell once, so "first" is
    // missing from the second lighting.
    EXPECT_EQ(Overheard(), "light first dark light");
}

TEST(CrawlerSurfaceDetector, TellsScenesWhatHeCrawlsOn)
{
    PropGame game(R"(
- {name: Mat, position: [9, 0, 0], components: [BoxCollider: {material: common/surfaces/cloth}]}
- name: Snail
  id: snail
  components:
  - RayCrawler
  - SurfaceFloatSync
  - SwitchConditionSurface: {activeValues: [Surfaces/house/soft]}
  - CrawlerSurfaceDetector:
      crawler: $snail/RayCrawler
      onSurfaceChange:
      - {target: $snail/SurfaceFloatSync, call: TargetSurface, pass: true}
      - {target: $snail/SwitchConditionSurface, call: CurrentSurface, pass: true}
)");
    // The scale belongs to the surface that is stored for the collider, so the detector's
    // listeners meet the same 0.25 when the snail gets to the Mat.
    SurfaceStorage::GetSurfaceFor(game.Get<Collider>("Mat"))->SpeedScale(0.25f);
    // The Mat comes between two other grounds to show that both readings also go back. Nothing in
    // the scene text above is called Air; with it the speed is 1 and the condition unmet, as on
    // the Floor.
    for (const std::string ground : {"Floor", "Mat", "Air"}) {
        game.Get<Crawler>("Snail")->GroundCollider(game.Get<Collider>(ground));
        EXPECT_EQ(IsMetOn("Snail"), ground == "Mat");
        // The condition answers as soon as the ground has changed, while the number is brought up
        // to date by OnFrame, called here by hand.
        game.Get<NumberBehaviour>("Snail")->OnFrame();
        EXPECT_EQ(NumberOn("Snail"), ground == "Mat" ? 0.25f : 1);
    }
}

TEST(GameEntityStorageTest, FetchesThePropThatIsPressed)
{
    PropGame game(std::string(UiGame::events) + "- {name: Panel, components: [GameEntityStorageTest]}\n");
    // Nearly 13 away from the origin, so that ending up within 3 of it cannot be chance.
    GameEntity* duck = game.Prop("duck", {9, 0, 9});
    Instantiate(game.Load<SceneObject>("player/man"));
    game.Seconds(0.5f);
    // The pointer is moved one frame before the button goes down, so it is already in place when
    // the press comes.
    PlayInput("[{frame: 1, move: [150, 1060]}, {frame: 2, mouse: 0}]");
    game.Frames(8);
    EXPECT_LT(duck->GetBoundsSafely().center.Length(), 3);
}
