/*
 * Checks visual effects by running them in a small built scene and reading back what they leave on
 * renderers, particles and cameras. The table tests share a fixture whose two cubes carry one
 * material, so an effect that swaps or copies materials is caught by comparing with it. Stop
 * motion and view hiding build scenes of their own. The usual course is to set the effect up, sync
 * it or let frames pass, and then compare. Several expectations rest on a second being 60 frames,
 * so a count of frames stands for a time.
 */
#include "engine/physics/Collider.h"
#include "engine/rendering/Rendering.h"
#include "framework/values/StoredNumbers.h"
#include "game/common/effects/BonusMaterialFxController.h"
#include "game/common/effects/BoundsFx.h"
#include "game/common/effects/DitherTransitionWidget.h"
#include "game/common/effects/ParticleSystemMatchBounds.h"
#include "game/common/graphics/MirrorReflection.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "tests/support/TestGame.h"

using namespace game;

namespace {

/// Two cubes, each with a material, below one object.
class CommonEffects : public testing::Test
{
protected:
    CommonEffects()
    {
        own->Color(Color::Red);
        // Both renderers get the very same material, so a later comparison with {own} shows that
        // an effect has taken all its additions away again.
        top->materials = game.Get<Renderer>("leg")->materials = {own};
    }

    // It must stay above the pointers below, which are looked up in it while the members are
    // initialised in the order of their declaration. The cubes set the numbers used further down:
    // top reaches from x 4 to 6, y 2.5 to 3.5 and z -2 to 2, leg from y -0.5 to 0.5, so together
    // they measure 2 by 4 by 4 round (5, 1.5, 0).
    TestGame game{R"(
- name: table
  position: [5, 0, 0]
  children:
  - {name: top, position: [0, 3, 0], scale: [2, 1, 4], components: [MeshHolder: {mesh: common/shapes/cube}, MeshRenderer]}
  - {name: leg, components: [MeshHolder: {mesh: common/shapes/cube}, MeshRenderer]}
- name: sparkles
  components: [BoundsFx]
  children:
  - name: emitter
    components:
    - ParticleSystem: {lifetime: {low: 1, high: 1}, shape: {kind: Box}, emission: {bursts: [{}]}}
    - ParticleSystemMatchBounds: {rateOverTimeByShape: {enabled: true}, burstByShapes: [{valueByShape: 0.1, maxValueScale: 2}, {}]}
)"};
    SceneObject* table = game.Find("table");
    Renderer* top = game.Get<Renderer>("top");
    Material* own = Material::Make("Lit");
};

}

// Layer 4 stands for transparent here and 2 for shadow. The parent's hover wish beats both its own
// goal wish and the child's shadow. With hover gone, goal is what remains, hence 2 on the leg. The
// table itself draws nothing and keeps layer 0.
TEST_F(CommonEffects, TheStrongestWishToSeeThroughWinsAndAParentGoverns)
{
    auto* whole = table->Add<SeeThroughEffect>();
    auto* part = top->object->Add<SeeThroughEffect>();
    whole->SetEffectToTransparent("hover");
    whole->SetEffectToShadow("goal");
    part->SetEffectToShadow();
    EXPECT_EQ(top->object->Layer(), 4);
    EXPECT_EQ(table->Layer(), 0);
    whole->RemoveEffect("hover");
    EXPECT_EQ(game.Find("leg")->Layer(), 2);
    // Switching the effect off hides its wishes without forgetting them: goal is back in force as
    // soon as it is on again. The leg is looked at because top still has an enabled effect of its
    // own.
    whole->Enabled(false);
    EXPECT_EQ(game.Find("leg")->Layer(), 0);
    whole->Enabled(true);
    EXPECT_EQ(game.Find("leg")->Layer(), 2);
}

TEST_F(CommonEffects, NoStarRoundAThingIsHalfInTheFloorAndAHaloStaysBehindIt)
{
    const Ref<BoundsFx> fx = game.Get<BoundsFx>("sparkles");
    const ParticleShape& shape = game.Get<ParticleSystem>("emitter")->shape;
    fx->SetRenderBoundsSource(table);
    for (const float height : {0.01f, 0.1f, 1.0f}) {
        SCOPED_TRACE(height);
        table->transform->LocalScale({1, height, 1});
        // The cubes reach from -0.5 to 3.5 times the height, so their middle lies 2 * height above
        // their lowest point. At height 0.1 that is -0.2, and with standsOnFloor the shape has to
        // begin at -0.2 + 0.5 = 0.3.
        const float floor = -2 * height; // Below its middle.
        for (const bool standsOnFloor : {false, true}) {
            game.Get<ParticleSystemMatchBounds>("emitter")->standsOnFloor = standsOnFloor;
            fx->SetPhysicsBoundsSource(table);
            fx->SyncFxs();
            // The shape is centred on its position, so half its height below that is where
            // particles can begin. It is a reference into the emitter and therefore shows the
            // result of the latest sync.
            const float lowest = shape.position.y - shape.scale.y / 2;
            EXPECT_NEAR(lowest, floor + (standsOnFloor ? 0.5f : 0), 0.001f);
        }
    }
}

TEST_F(CommonEffects, SteamGoesAlongWithACupThatRuns)
{
    const Ref<BoundsFx> fx = game.Get<BoundsFx>("sparkles");
    ParticleSystem& steam = *game.Get<ParticleSystem>("emitter");
    // Particles in world space would stay where they were emitted when the table moves. So the
    // shift of (2, 0, 1) can reach the living one only through takesParticlesAlong.
    steam.inWorldSpace = true;
    game.Get<ParticleSystemMatchBounds>("emitter")->takesParticlesAlong = true;
    fx->SetRenderBoundsSource(table);
    fx->SyncFxs();
    steam.Emit(1);
    const Vec3 before = steam.Particles().back().position;
    table->transform->Position(table->transform->Position() + Vec3{2, 0, 1});
    fx->SetRenderBoundsSource(table);
    fx->SyncFxs();
    EXPECT_NEAR(Distance(steam.Particles().back().position, before + Vec3{2, 0, 1}), 0, 1e-4f);
}

// The table has no collider at first, so the physics source falls back on the looks, 2 by 4 by 4.
// Once it has one, the collider wins although the render source is still set.
TEST_F(CommonEffects, ParticlesFitTheCollidersOrElseTheLooksAndDieOut)
{
    const Ref<BoundsFx> fx = game.Get<BoundsFx>("sparkles");
    ParticleSystem& particles = *game.Get<ParticleSystem>("emitter");
    fx->SetRenderBoundsSource(table);
    fx->SetPhysicsBoundsSource(table);
    fx->SyncFxs();
    EXPECT_EQ(particles.shape.scale, (Vec3{2, 4, 4}));
    EXPECT_EQ(particles.transform->Position(), (Vec3{5, 1.5f, 0}));
    // 32 is the volume of the shape, 2 * 4 * 4. The burst takes 0.1 of it, 3.2, which becomes 3,
    // and maxValueScale 2 makes its highest 6. The second entry of burstByShapes has no burst to
    // go with and must do no harm.
    EXPECT_FLOAT_EQ(particles.emission.overTime.high, 32);
    EXPECT_EQ(particles.emission.bursts[0].lowest, 3);
    EXPECT_EQ(particles.emission.bursts[0].highest, 6);

    table->Add<BoxCollider>();
    fx->SetPhysicsBoundsSource(table);
    fx->SyncFxs();
    EXPECT_EQ(particles.shape.scale, Vec3::One);

    // Below the table the effect would die with it, so StopAndDestroy has to take it out first.
    // The particle lives one second: after 10 + 30 frames it is still there and so is the effect,
    // after 40 more both are over. The sync in between runs with its sources already destroyed.
    fx->object->SetParent(table);
    particles.Emit(1);
    game.Frames(10);
    fx->StopAndDestroy();
    DestroyNow(table);
    game.Frames(30);
    ASSERT_TRUE(fx);
    fx->SyncFxs();
    game.Frames(40);
    EXPECT_FALSE(fx);
}

TEST_F(CommonEffects, AGlowLeavesNothingBehindHoweverItEnds)
{
    auto* glow = SceneObject::Make("glow")->Add<BonusMaterialFxController>();
    glow->fxMaterial = Material::Make("Unlit");
    glow->fxTime = 0.2f;
    glow->colorMultiplierFadeOutTime = 0.2f;
    glow->MutiplyColorGradientBy(Color::Green);
    glow->colorMultiplier = 2;
    // The last ending destroys the glow, so it has to stay last: every round begins by using the
    // glow again. The fourth switches off the thing that glows instead of the glow.
    const std::function<void()> endings[] = {[&] { glow->Loop(false); }, [&] { glow->StopFxs(); },
        [&] { glow->Enabled(false); }, [&] { table->Active(false); }, [&] { Destroy(glow->object); }};
    game.Frames();
    for (const auto& end : endings) {
        // These calls undo what the ending before may have left: a table switched off, a glow
        // disabled or no longer looping.
        table->Active(true);
        glow->Enabled(true);
        glow->Loop(true);
        glow->AddFxTo(table);
        ASSERT_EQ(top->materials.size(), 2u);
        const Ref<Material> copy = top->materials[1];
        // Green times the multiplier 2 gives 2 in the green channel, while alpha stays 1.
        EXPECT_EQ(copy->Color(), (Color{0, 2, 0, 1}));
        BonusMaterialFxController::DimAll();
        EXPECT_EQ(copy->Color(), (Color{0, 0, 0, 0}));
        game.Frames();
        EXPECT_EQ(copy->Color(), (Color{0, 2, 0, 1})) << "after a photograph";
        // A second is far more than fxTime, so the copy can only be alive because the glow loops.
        game.Frames(60);
        EXPECT_TRUE(copy);
        end();
        // Half a second covers fxTime and the fade-out together, 0.2 + 0.2.
        game.Frames(30);
        EXPECT_FALSE(copy);
        EXPECT_EQ(top->materials, RenderPart::Materials{own});
    }
}

TEST_F(CommonEffects, DitherCopiesFollowTheOwnLookAndGoAtFullOpacity)
{
    auto* fade = table->Add<DitherTransitionWidget>();
    fade->ditherMaterialSettings.materialTemplate = Material::Make("Dither");
    fade->RenderPartsInfo(table->Add<ObjectRenderPartsInfo>());
    fade->UpdateWidgetProgress(0.25f, true);
    // The colour changes after the dither copy was asked for, so the copy shows blue only if it
    // keeps following the material it stands in for.
    own->Color(Color::Blue);
    game.Frames(2);
    const Ref<Material> copy = top->SharedMaterial();
    ASSERT_NE(copy.Get(), own);
    EXPECT_EQ(copy->Float("_Opacity"), 0.25f);
    EXPECT_EQ(copy->Color(), Color::Blue);
    fade->DitherOpacity(1);
    EXPECT_FALSE(copy);
    EXPECT_EQ(top->SharedMaterial(), own);
    fade->DitherOpacity(0.5f);
    // The widget goes in the middle of a fade, at 0.5, and still has to put the shared material
    // back.
    DestroyNow(fade);
    EXPECT_EQ(top->SharedMaterial(), own);
}

TEST_F(CommonEffects, AMirrorLooksFromBehindTheGlassAtEveryThirdRequest)
{
    Camera* eye = SceneObject::Make("eye")->Add<Camera>();
    eye->transform->Position({1, 5, -2});
    top->materials = {Material::Make("Mirror")};
    auto* mirror = top->object->Add<MirrorReflection>();
    mirror->skipFrames = 2;
    // Without an offset the mirror plane runs through the object's position at y 3. The eye at y 5
    // is then mirrored to 2 * 3 - 5 = 1, with x and z kept.
    mirror->m_ClipPlaneOffset = 0;
    int renders = 0;
    const EventToken count = mirror->RenderEnded.Add([&](MirrorReflection*) { ++renders; });
    mirror->OnBeforeDrawn(eye);
    EXPECT_EQ(renders, 1) << "the glass is blank at first";
    // With skipFrames 2, the third and the sixth of these eight requests render, which makes 1 + 2
    // = 3.
    for (int i = 0; i < 8; ++i)
        mirror->OnBeforeDrawn(eye);
    EXPECT_EQ(renders, 3);
    const Ref<Camera> mirrored = Scenes::FindAll<Camera>().back();
    // The world point that becomes zero in camera space is where that camera stands.
    EXPECT_EQ(mirrored->WorldToCamera().Point({1, 1, -2}), Vec3::Zero);
    const Ref<Texture> picture = top->SharedMaterial()->Texture("_ReflectionTex");
    EXPECT_EQ(picture.Get(), mirrored->Target());

    mirror->OnBeforeDrawn(SceneObject::Make("lens")->Add<Camera>());
    EXPECT_EQ(renders, 4) << "a photographer sees something else in it";
    mirror->OnBeforeDrawn(eye);
    EXPECT_EQ(renders, 5);
    game.Frames(2);
    mirror->OnBeforeDrawn(eye);
    EXPECT_EQ(renders, 6) << "meanwhile he looked elsewhere";
    Rendering::isScreenWatched = false;
    mirror->OnBeforeDrawn(eye);
    // The flag is static and would stay off for later tests. Of the two requests round it, one
    // renders.
    Rendering::isScreenWatched = true;
    mirror->OnBeforeDrawn(eye);
    EXPECT_EQ(renders, 7) << "while nobody looked, the picture stayed blank";

    mirror->Enabled(false);
    game.Frames();
    EXPECT_FALSE(picture || mirrored);
}

TEST(StopMotionEffect, OnlyItsCameraSeesTheOldPose)
{
    TestGame game(R"(
- {name: ball, id: ball, components: [MeshRenderer, LineRenderer]}
- {name: eye, components: [Camera, StopMotionEffect: {target: $ball, renderIntervalRange: {min: 1, max: 1}}]}
)");
    // Gives the effect time to take its first pose, at the origin, before the ball moves.
    game.Frames(2);
    Transform* ball = game.Find("ball")->transform;
    // Raises the events round a drawing by hand and reads the ball between them, the one moment at
    // which the old pose may show. Afterwards the ball must be back at 3.
    const auto drawn = [&] {
        Camera::BeforeDrawing.Raise(game.Get<Camera>("eye"));
        const float x = ball->Position().x;
        Camera::AfterDrawing.Raise(game.Get<Camera>("eye"));
        return x;
    };
    ball->Position({3, 0, 0});
    EXPECT_EQ(drawn(), 0);
    EXPECT_EQ(ball->Position().x, 3) << "also with several renderers";
    // The interval is exactly one second, so after 70 frames a new pose has been taken.
    game.Frames(70);
    EXPECT_EQ(drawn(), 3);
}

// The lines of sight to the two waypoints cross the wall's plane at about x -0.9 and 0.9, and the
// wall covers 2 to either side of its middle. At 0 it hides both, at 9 neither, and at 2 only the
// right one, where the answer stays what it was: n at the start, y after 0, n after 9.
TEST(HideInViewDetector, KeepsItsAnswerWhileHalfIsHidden)
{
    TestGame game(R"(
- {name: eye, tag: Main Camera, position: [0, 0, -10], components: [Camera]}
- {name: wall, position: [0, 0, -1], components: [BoxCollider: {size: [4, 4, 0.1]}]}
- {name: left, id: left, position: [-1, 0, 0]}
- {name: right, id: right, position: [1, 0, 0]}
- {name: thing, components: [HideInViewDetector: {seeWaypoints: [{transform: $left}, {transform: $right}]}]}
)");
    std::string hidden;
    for (const float x : {2.0f, 0.0f, 2.0f, 9.0f, 2.0f}) {
        game.Find("wall")->transform->Position({x, 0, -1});
        game.Frames();
        hidden += game.Get<BoolBehaviour>("thing")->Value() ? 'y' : 'n';
    }
    EXPECT_EQ(hidden, "nyynn");
}
