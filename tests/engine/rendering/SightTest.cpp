#include "engine/rendering/Sight.h"
#include "tests/engine/rendering/PictureGame.h"

namespace engine {
namespace {

/// Switches itself off while nobody sees it, and writes down what it hears.
class Sign : public Component, public SightHandler
{
public:
    static inline std::vector<std::string> heard;

    void OnSeen() override
    {
        heard.push_back(Name() + " seen");
        Enabled(true);
    }
    void OnUnseen() override
    {
        heard.push_back(Name() + " unseen");
        Enabled(false);
    }
    void OnBeforeDrawn(Camera* camera) override { heard.push_back(Name() + " for " + camera->Name()); }

    DESCRIBE(Sign, Component, ())
};

using Heard = std::vector<std::string>;

// Without graphics too, as games behave the same there.
TEST(Sight, ComponentsHearWhoSeesThem)
{
    TestGame game("", PictureGame::Small());
    auto& heard = Sign::heard;
    heard.clear();
    Camera* eye = PictureGame::MakeCamera();
    auto put = [](const char* name, Vec3 place) {
        MeshRenderer* thing = PictureGame::MakeThing("cube", place, {});
        thing->Name(name);
        thing->object->Add<Sign>()->Enabled(false);
        return thing->object;
    };
    SceneObject* near = put("near", {});
    SceneObject* away = put("away", {100, 0, 0});
    game.Frames(2);
    EXPECT_EQ(heard, (Heard{"near seen", "near for Camera", "near for Camera"}));

    heard.clear();
    near->transform->Position({100, 0, 0});
    game.Frames(2);
    EXPECT_EQ(heard, (Heard{"near unseen"}));
    EXPECT_FALSE(near->Get<Sign>()->Enabled());

    // Two cameras, of which the later one goes on seeing it.
    heard.clear();
    Camera* second = SceneObject::Make("Second")->Add<Camera>();
    second->transform->Position({100, 0, -5});
    game.Frames();
    EXPECT_EQ(heard, (Heard{"near seen", "near for Second", "away seen", "away for Second"}));
    heard.clear();
    eye->transform->Position({100, 0, -10});
    away->Get<MeshRenderer>()->Enabled(false);
    game.Frames();
    EXPECT_EQ(heard, (Heard{"near for Camera", "near for Second", "away unseen"}));

    // What is switched off is told nothing, and begins anew when it comes back.
    heard.clear();
    near->Active(false);
    game.Frames();
    EXPECT_EQ(heard, Heard{});
    near->Active(true);
    game.Frames();
    EXPECT_EQ(heard[0], "near seen");
    DestroyNow(near);
    game.Frames(2);
}

/// A mirror that lies in its object's plane, facing its up axis.
class Glass : public Component, public SightHandler
{
public:
    int drawn = 0;

    void OnBeforeDrawn(Camera* camera) override
    {
        static bool isInside = false;
        if (isInside)
            return;
        isInside = true;
        ++drawn;
        if (!eye) {
            eye = SceneObject::Make("mirrored eye")->Add<Camera>();
            eye->Enabled(false);
            eye->Target(RenderTexture::Make(256, 256));
        }
        const Plane plane = Plane::Through(transform->Position(), transform->Up());
        const Affine seen = camera->WorldToCamera() * MirrorAt(plane);
        const Vec3 normal = seen.Vector(plane.normal);
        eye->Clear(camera->Clear());
        eye->Background(camera->Background());
        eye->WorldToCamera(seen);
        eye->Projection(camera->ObliqueProjection(Plane::Through(seen.Point(transform->Position()), normal)));
        eye->Render();
        Get<Renderer>()->OwnMaterial()->Texture("_ReflectionTex", eye->Target());
        isInside = false;
    }

private:
    Ref<Camera> eye;

    DESCRIBE(Glass, Component, ())
};

const Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1}, grey{0.5f, 0.5f, 0.5f, 1};

// The eye looks down on a mirror on the floor, over which things hang out of its sight. They stand on their
// heads in it, and what is below the floor isn't seen.
TEST(Picture, MirrorsShowWhatIsBeforeThem)
{
    for (const bool isFlat : {false, true}) {
        PictureGame game;
        Camera* eye = PictureGame::MakeCamera(grey);
        eye->isOrthographic = isFlat;
        eye->fieldOfView = 50;
        eye->orthographicSize = 4;
        eye->transform->PositionAndRotation({0, 5, -5}, Quat::Euler(45, 0, 0));
        MeshRenderer* glass = PictureGame::MakeThing("cube", {}, {Material::Make("Mirror")});
        glass->transform->LocalScale({20, 0.01f, 20});
        auto* mirror = glass->object->Add<Glass>();
        auto put = [](Vec3 place, Color color) {
            PictureGame::MakeThing("cube", place, {PictureGame::Plain(color)})
                ->transform->LocalScale({3, 2, 0.1f});
        };
        // A ray to the middle of the picture goes on upward from the floor, to a height of 5 above z = 5.
        put({-2, 6, 5}, red);
        put({2, 6, 5}, green);
        put({0, 4, 5}, blue);
        PictureGame::MakeThing("cube", {0, -4, 4}, {PictureGame::Plain(Color::White)})
            ->transform->LocalScale({20, 2, 0.1f});
        game.Frames();
        EXPECT_EQ(mirror->drawn, 1);
        EXPECT_TRUE(IsColor(PictureGame::Mean(isFlat ? 113 : 131, isFlat ? 104 : 96), red));
        EXPECT_TRUE(IsColor(PictureGame::Mean(isFlat ? 203 : 185, isFlat ? 104 : 96), green));
        EXPECT_TRUE(IsColor(PictureGame::Mean(158, isFlat ? 72 : 78), blue));
        EXPECT_TRUE(IsColor(PictureGame::Mean(158, 100), grey));
        EXPECT_TRUE(IsColor(PictureGame::Mean(60, 20, 200, 30), grey)) << "nothing from below the floor";

        // While nobody looks at the screen, nobody looks into the mirror.
        Rendering::isScreenWatched = false;
        game.Frames();
        Rendering::isScreenWatched = true;
        EXPECT_EQ(mirror->drawn, 2);
        EXPECT_EQ(Rendering::LastFrame().calls, 0);
    }
}

}
}
