/*
 * Ties a thread from a label's hole to a small dog, draws it, and samples a disc at the thread's
 * far end to find how much of it would cover the dog. The dog's screen rectangle is merely the
 * input; the verdict comes from sight rays into the scene, for three turns of the dog and three
 * places of the hole.
 */
#include "game/missions/hints/LabelThread.h"
#include "engine/core/RectTransform.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Renderer.h"
#include "game/camera/sight/Scenery.h"
#include "tests/support/PropGame.h"

using namespace game;

/// However it stands: its own box, along the axes of the world, is far larger than what is seen of a long
/// one.
TEST(LabelThread, HasItsKnotBesideASmallDog)
{
    PropGame game(R"(
- {name: Eye, tag: Main Camera, position: [0, 2.6, -7], rotation: [18, 0, 0], components: [Camera: {fieldOfView: 30}]}
- name: Screen
  layer: UI
  components: [Canvas]
  children: [{name: Thread, components: [RectTransform: {sizeDelta: [0, 8]}]}]
)");
    GameEntity* dog = game.Prop("dog");
    dog->Get<Rigidbody>()->Kinematic(true);
    const Camera& eye = *Camera::Main();
    for (const float turn : {180.0f, 160.0f, 200.0f})
        for (const Vec2 aside : {Vec2{0, 120}, {60, 110}, {-110, 40}}) {
            SCOPED_TRACE(ToText(turn) + " " + ToText(aside));
            dog->transform->Eulers({0, turn, 0});
            game.Frames(2);
            LabelView view;
            view.thing = dog;
            view.size = {150, 60};
            view.own = *ScreenRects::Of(dog->GetBoundsSafely());
            view.target = view.own.Center();
            const Vec2 hole = view.target + aside;
            RectTransform& drawn = *game.Find("Thread")->Get<RectTransform>();
            LabelThread thread;
            thread.Tie(view, hole);
            thread.Draw(view, {hole.x, hole.y, 0}, drawn);
            // The thread is drawn along its own right axis, so turning that axis by its rotation
            // gives the direction from the hole to the knot.
            const Vec2 way = (drawn.Rotation() * Vec3::Right).XY();
            constexpr float radius = 11;
            // The width of the drawn rectangle is the thread's length, and the knot's middle lies
            // one radius before its end.
            const Vec2 knot = hole + way * (drawn.SizeDelta().x - radius);
            int spots = 0, hiding = 0;
            // Steps of 2 from -11 to 11 make a grid of 12 by 12 points, of which those outside the
            // circle are dropped.
            for (float x = -radius; x <= radius; x += 2)
                for (float y = -radius; y <= radius; y += 2)
                    if (Vec2{x, y}.Length() <= radius) {
                        ++spots;
                        const Scenery::Sight sight =
                            Scenery::FirstAlong(eye.ScreenRay(knot + Vec2{x, y}), 20);
                        hiding += GameEntity::GetFrom(sight.renderer) == dog;
                    }
            // The knot may touch the dog, but less than 70% of its points may lie on it.
            EXPECT_LT(hiding, spots * 0.7f);
        }
}
