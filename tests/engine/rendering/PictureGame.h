// A small game that really draws, without a display, and the colours that come out of it.
#pragma once
#include "engine/meshes/MeshHolder.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Environment.h"
#include "engine/rendering/Quality.h"
#include "engine/rendering/Renderer.h"
#include "engine/rendering/Rendering.h"
#include "tests/support/TestGame.h"

namespace engine {

// TestGame is constructed first, with the size that Small asks for, and drawing begins after that.
// The destructor here runs before the one of TestGame, so drawing ends while the game is still
// there. The constructor sets quality level 0; a test that needs another one has to set it
// afterwards.
class PictureGame : public TestGame
{
public:
    explicit PictureGame(const std::string& objects = "") : TestGame(objects, Small())
    {
        Quality::Level(0);
        EXPECT_TRUE(Rendering::Begin(Rendering::Mode::Offscreen));
    }
    ~PictureGame() { Rendering::End(); }

    static StartUp Small()
    {
        StartUp start = StartUp::Headless();
        start.screen->width = 320;
        start.screen->height = 180;
        return start;
    }

    /// Looks along Z from 10 units before the origin; a unit there is 18 pixels.
    static Camera* MakeCamera(Color background = Color::Blue)
    {
        SceneObject* object = SceneObject::Make("Camera");
        object->Tag("Main Camera");
        object->transform->Position({0, 0, -10});
        Camera* camera = object->Add<Camera>();
        camera->isOrthographic = true;
        camera->clear = CameraClear::Color;
        camera->background = background;
        return camera;
    }

    // The mesh can be replaced later through the MeshHolder of the same object, as tests with a
    // mesh of their own do.
    static MeshRenderer* MakeThing(std::string_view mesh, Vec3 position, std::vector<Ref<Material>> materials)
    {
        SceneObject* object = SceneObject::Make(std::string(mesh));
        object->transform->Position(position);
        object->Add<MeshHolder>()->mesh = Mesh::BuiltIn(mesh);
        MeshRenderer* renderer = object->Add<MeshRenderer>();
        renderer->materials = std::move(materials);
        return renderer;
    }
    static Material* Plain(Color color)
    {
        Material* material = Material::Make("Unlit");
        material->Color(color);
        return material;
    }

    /// The mean colour of a part of the picture, in pixels from the top left.
    static Color Mean(int x, int y, int width = 4, int height = 4)
    {
        const Image image = Rendering::Read(nullptr, x, y, width, height);
        std::array<float, 4> sum{};
        // There are four bytes a pixel, so i % 4 is the channel. With 4 by 4 pixels a byte adds a
        // sixteenth of its value over 255.
        for (size_t i = 0; i < image.pixels.size(); ++i)
            sum[i % 4] += image.pixels[i] / 255.0f / float(width * height);
        return {sum[0], sum[1], sum[2], sum[3]};
    }
};

// Alpha isn't compared. By default a channel may be off by 3 steps of 255; the message names both
// colours.
inline testing::AssertionResult IsColor(Color seen, Color wanted, float tolerance = 3 / 255.0f)
{
    for (int i = 0; i < 3; ++i)
        if (std::abs(seen[i] - wanted[i]) > tolerance)
            return testing::AssertionFailure() << WebColor(seen) << " is not " << WebColor(wanted);
    return testing::AssertionSuccess();
}

}
