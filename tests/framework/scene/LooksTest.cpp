/*
 * Checks components that change how things look: scrolling textures, shared materials, colours,
 * flashing, particles and effects on the whole picture. The tests let a known number of frames
 * pass, about sixty to a second, and compare the outcome with speed times time. Several also check
 * who owns what is changed: a mesh or profile that others may use has to stay as it was, while a
 * material meant to be shared must be the same one for all its users.
 */
#include "engine/core/Send.h"
#include "engine/rendering/PostVolume.h"
#include "engine/rendering/Renderer.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "engine/ui/graphics/UiImage.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

/// Gives all objects of that name one new material.
Material* Paint(const char* name)
{
    Material* material = Material::Make("Toy", "paint");
    // Looks only at the top level of the scene, and each object of that name needs a renderer.
    for (SceneObject* root : Scenes::Active().Roots())
        if (root->Name() == name)
            root->Get<Renderer>()->SharedMaterial(material);
    return material;
}

}

TEST(UVScroller, ScrollsASharedMaterialOnce)
{
    TestGame game(R"(
- {name: Belt, components: [MeshHolder, MeshRenderer, UVScroller: {scrollSharedMaterial: true, speed: [0.5, 3]}]}
- {name: Belt, components: [MeshHolder, MeshRenderer, UVScroller: {scrollSharedMaterial: true, speed: [0.5, 3]}]}
- {name: Sky, components: [RawImage, UVScroller: {ignoreTimeScale: true}]}
)");
    Material* belt = Paint("Belt");
    // Stopping time for the first frame lets the belts start without having moved, so that the
    // time measured from here matches their way.
    Time::Scale(0);
    game.Frames();
    const float start = Time::Now();
    Time::Scale(1);
    game.Frames(61);
    const float passed = Time::Now() - start;
    // Two belts share the material, but it moves at the speed of one. Had each moved it, the
    // offset would be near 1 after a second, not 0.5. Along y only the fraction is kept, so 3.05
    // becomes 0.05.
    EXPECT_NEAR(belt->MainTextureOffset().x, 0.5f * passed, 0.03f);
    EXPECT_NEAR(belt->MainTextureOffset().y, 3 * passed - Floor(3 * passed), 0.1f);
    EXPECT_GT(game.Get<RawImage>("Sky")->UvRect().x, 0);
}

TEST(UVScroller, ScrollsEachImageThatHasNoMaterialToShare)
{
    TestGame game(R"(
- {name: Sky, components: [RawImage, UVScroller: {scrollSharedMaterial: true}]}
- {name: Sea, components: [RawImage, UVScroller: {scrollSharedMaterial: true}]}
)");
    game.Frames(10);
    // Neither image was given a material, so each must move its own rectangle, although sharing is
    // asked for.
    EXPECT_GT(game.Get<RawImage>("Sky")->UvRect().x, 0.1f);
    EXPECT_GT(game.Get<RawImage>("Sea")->UvRect().x, 0.1f);
}

TEST(MeshUvScroller, MovesItsOwnCopyOfTheMesh)
{
    TestGame game(
        "- {name: Water, active: false, components: [MeshHolder, MeshUvScroller: {speed: [0, 0.5]}]}\n");
    Mesh* quad = Mesh::BuiltIn("quad");
    auto* holder = game.Get<MeshHolder>("Water");
    // The mesh is set while the object is still inactive, so that the scroller finds it on waking.
    holder->SharedMesh(quad);
    game.Find("Water")->Active(true);
    game.Frames(30);
    ASSERT_NE(holder->SharedMesh(), quad);
    // Half a second at a speed of 0.5 makes 0.25. The difference also shows that the built-in
    // quad, which others use too, has not moved along.
    EXPECT_NEAR(holder->SharedMesh()->Uvs()[0].y - quad->Uvs()[0].y, 0.25f, 0.02f);
}

TEST(RuntimeSharedMaterial, IsSharedByItsGroup)
{
    TestGame game(R"(
- {name: Fish, active: false, components: [MeshHolder, MeshRenderer, RuntimeSharedMaterial]}
- {name: Fish, active: false, components: [MeshHolder, MeshRenderer, RuntimeSharedMaterial]}
)");
    // Both fish get the same paint before either wakes. On waking they must end up with one common
    // copy, not with the original and not with a copy each.
    Material* paint = Paint("Fish");
    std::vector<Material*> shown;
    for (SceneObject* fish : Scenes::Active().Roots())
        if (fish->Name() == "Fish") {
            fish->Active(true);
            shown.push_back(fish->Get<Renderer>()->SharedMaterial());
        }
    ASSERT_EQ(shown.size(), 2u);
    EXPECT_EQ(shown[0], shown[1]);
    EXPECT_NE(shown[0], paint);
    EXPECT_EQ(shown[0]->Name(), "RUNTIME paint");
}

TEST(ColorTweenEffect, GoesThroughItsColoursAndBack)
{
    TestGame game(R"(
- {name: Lamp, components: [UiImage, ColorTweenEffect: {colors: ["#FF0000", "#00FF00"], speed: 2}]}
)");
    auto* lamp = game.Get<UiImage>("Lamp");
    game.Frames(15);
    // At a speed of 2 the way from one colour to the next takes half a second. Frame 15 is
    // halfway, so red is at 0.5, frame 32 is just past green, and frame 60 is back near red.
    EXPECT_NEAR(lamp->Color().r, 0.5f, 0.05f);
    game.Frames(17);
    EXPECT_GT(lamp->Color().g, 0.9f);
    game.Frames(28);
    EXPECT_GT(lamp->Color().r, 0.8f);
    game.Find("Lamp")->Active(false);
    // Switching the object off in the middle of a change must leave exactly the first colour.
    EXPECT_EQ(lamp->Color(), Color(1, 0, 0, 1));
}

TEST(RenderersFlasher, LeavesAllVisibleInTheEnd)
{
    TestGame game(R"(
- name: Hurt
  id: hurt
  components: [RenderersFlasher: {renderersRoot: $hurt, playOnAwake: true, invisibleTime: 0.1}]
  children: [{name: Skin, components: [MeshHolder, MeshRenderer]}]
)");
    auto* skin = game.Get<Renderer>("Skin");
    int hidden = 0;
    for (int i = 0; i < 60; ++i, game.Frames())
        hidden += !skin->Enabled();
    // Hidden and shown times are about equal, so some 30 of 60 frames are hidden. The margin of 6
    // is one hidden stretch of 0.1 seconds.
    EXPECT_NEAR(hidden, 30, 6);
    // Stopping may fall into a hidden stretch, so the skin is given some frames before it must be
    // visible.
    Send(game.Find("Hurt"), "Stop");
    game.Frames(20);
    EXPECT_TRUE(skin->Enabled());
}

TEST(Particles, AreDrivenByScenes)
{
    TestGame game(R"(
- name: Dust
  components: [ParticleSystem: {playOnAwake: false, speed: {low: 2, high: 2}}, ParticleSystemsPlayer, ParticleSystemPropertyExposure, ParticleRotationByVelocity]
)");
    auto* dust = game.Get<ParticleSystem>("Dust");
    Send(game.Find("Dust"), "StartSpeed", 5.0f);
    Send(game.Find("Dust"), "PlayAfterDelay", 0.2f);
    // The delay of 0.2 seconds is about 12 frames: after 5 nothing plays yet, after 35 it does.
    // The particles then fly at the 5 that was sent, not at the 2 of the scene.
    game.Frames(5);
    EXPECT_FALSE(dust->IsPlaying());
    game.Frames(30);
    ASSERT_TRUE(dust->IsPlaying());
    ASSERT_FALSE(dust->Particles().empty());
    const Particle& particle = dust->Particles().front();
    EXPECT_NEAR(particle.velocity.Length(), 5, 0.01f);
    // A dot product close to 1 means that the particle's turned forward axis points along its
    // flight.
    EXPECT_GT(Dot(Quat::Euler(particle.rotation) * Vec3::Forward, particle.velocity.Normalized()), 0.99f);
}

TEST(PostProcessing, ScenesDriveTheEffectsOfTheirOwnVolume)
{
    TestGame game(R"(
- {name: Eye, tag: Main Camera, components: [Camera]}
- {name: Target, id: target, position: [3, 0, 10]}
- name: Look
  active: false
  components: [PostVolume, PostProcessVolumeExposurer, PostProcessDofAutoDistance: {focusTarget: $target}]
)");
    PostProfile* shared = Create<PostProfile>("look");
    shared->depthOfField = std::make_shared<DepthOfField>();
    shared->depthOfField->mode.value = FocusMode::Gaussian;
    auto* volume = game.Get<PostVolume>("Look");
    volume->Profile(shared);
    // The object wakes only now, so that its components find the profile in place.
    game.Find("Look")->Active(true);
    game.Frames(2);
    // The target is 3 to the side and 10 ahead. The blur starts at 10, the depth along the view,
    // not at the straight distance of about 10.44.
    EXPECT_FLOAT_EQ(PostVolume::Look().blurStart, 10);
    EXPECT_FLOAT_EQ(PostVolume::Look().blurEnd, 15);

    auto set = [&](const char* name, auto value) { Send(volume->object, name, value); };
    set("Weight", 0.5f);
    set("DofGaussianMaxRadius", 3.0f);
    set("BloomIntensitty", 2.0f);
    // The effect is scaled by the weight of the volume: 3 * 0.5 = 1.5.
    EXPECT_FLOAT_EQ(PostVolume::Look().blur, 1.5f);
    EXPECT_EQ(PostVolume::Look().bloom, 0) << "the profile has none";
    set("DofMode", 0);
    // Mode 0 turns the blur off for this volume, while the profile it was given keeps its mode.
    EXPECT_EQ(PostVolume::Look().blur, 0);
    EXPECT_EQ(shared->depthOfField->mode.value, FocusMode::Gaussian) << "others may show it too";
}
