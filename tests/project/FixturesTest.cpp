// What is built into the rooms is solid where it is seen, or things that lie on it would sink in or float.
#include "engine/meshes/MeshHolder.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Renderer.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

/// Made of the very triangles that are drawn, at a distance from the fixture.
constexpr Vec3 castAside{40, 0, 0};

// Gives the fixture's drawn parts a second, solid form: a holder counts only if it has both a mesh
// and a Renderer. The casts hang below one root, so the caller gets rid of them by discarding what
// is returned.
SceneObject* CastModel(const SceneObject& fixture)
{
    SceneObject* casts = SceneObject::Make("casts");
    for (const MeshHolder* holder : fixture.GetAllBelow<MeshHolder>())
        if (holder->mesh && holder->Get<Renderer>()) {
            SceneObject* cast = SceneObject::Make("cast", casts);
            cast->transform->PositionAndRotation(
                holder->transform->Position() + castAside, holder->transform->Rotation());
            // The cast does not hang below the fixture's own parents, so the whole scale of the
            // drawn part has to be put on it here.
            cast->transform->LocalScale(holder->transform->WorldScale());
            cast->Add<MeshCollider>()->SharedMesh(holder->mesh);
        }
    return casts;
}

/// How much higher the model is than what is solid, seen from above, at points all over what both cover.
std::vector<float> Gaps(const Bounds& box)
{
    std::vector<float> gaps;
    constexpr int points = 12;
    for (int i = 0; i < points * points; ++i) {
        // Takes the middle of each of 12 cells, from -11/12 for 0 to 11/12 for 11, so no ray runs
        // down the very edge of the box.
        const auto at = [](int n) { return (static_cast<float>(n) + 0.5f) / points * 2 - 1; };
        // Rays start 1 above the top of the box and end 0.001 below its bottom, so even a surface
        // level with the bottom is met.
        const Vec3 above = box.center + Scale(box.extents, {at(i % points), 1, at(i / points)}) + Vec3::Up;
        const Hit solid = Physics::Raycast(above, Vec3::Down, box.Size().y + 1.001f),
                  seen = Physics::Raycast(above + castAside, Vec3::Down, box.Size().y + 1.001f);
        // Both rays start equally high, so the difference of their lengths is a height: solid at
        // 1.1 and seen at 1.0 means that the model stands 0.1 above its collider. Points where
        // either ray misses say nothing and are left out.
        if (solid && seen)
            gaps.push_back(solid.distance - seen.distance);
    }
    std::ranges::sort(gaps);
    return gaps;
}

}

// But for what bends.
TEST(Fixtures, AreSolidUpToWhereTheirTopsAreSeen)
{
    TestGame game("- {template: flow/resources}\n");
    int count = 0;
    for (const std::string& path : Assets::Paths()) {
        if (!path.starts_with("house/fixtures/") && !path.starts_with("house/fittings/"))
            continue;
        auto* original = static_cast<SceneObject*>(Assets::Find(path, TypeOf<SceneObject>()));
        if (!original || !original->GetBelow<MeshHolder>() || original->GetBelow<Joint>())
            continue;
        SceneObject* fixture = Instantiate(original);
        game.Frames(2);
        // Stays empty if the fixture has no enabled collider but triggers. Then there are no gaps,
        // and the fixture is not counted.
        std::optional<Bounds> box;
        for (const Collider* solid : fixture->GetAllBelow<Collider>())
            if (!solid->IsTrigger() && solid->Enabled())
                box = box ? Bounds::FromMinMax(Min(box->Min(), solid->Bounds().Min()),
                                Max(box->Max(), solid->Bounds().Max()))
                          : solid->Bounds();
        SceneObject* cast = CastModel(*fixture);
        if (const std::vector<float> gaps = box ? Gaps(*box) : std::vector<float>(); !gaps.empty()) {
            SCOPED_TRACE(path);
            // The gaps are sorted, so an index is a share of the points. With all 144 points,
            // entry 100 must be below 0.1: up to 43 may lie deeper, as under rails and knobs.
            EXPECT_LT(gaps[gaps.size() * 7 / 10], 0.1f) << "things would sink into it";
            EXPECT_GT(gaps[gaps.size() / 2], -0.17f) << "things would float above it";
            ++count;
        }
        // All fixtures take turns in one game, so what is left standing would catch the rays meant
        // for the next.
        Discard(fixture);
        Discard(cast);
        game.Frames();
    }
    EXPECT_GT(count, 20);
}

// As the game looks into a room from its open side.
TEST(Fixtures, NothingBuiltInHidesWhoIsAtThem)
{
    for (const std::string room : {"bedroom", "lounge", "kitchen", "attic"}) {
        TestGame game("- {template: flow/resources}\n- {template: house/empty/" + room + "}\n");
        game.Frames(2);
        for (GameEntity* fixture : GameEntityStorage::ActiveAll()) {
            if (fixture->isPlaceable || !fixture->Merchandise()->Name().starts_with("fixture_"))
                continue;
            const Bounds box = fixture->GetBoundsSafely();
            // Somebody 0.4 in front of the fixture and no lower than 0.5, seen by an eye that
            // follows sideways by half: for a man at x = 3 it is at 1.5.
            const Vec3 man{box.center.x, std::max(box.center.y, 0.5f), box.Min().z - 0.4f},
                eye{man.x / 2, 2.3f, -8.5f};
            int seen = 0;
            for (const Vec3 part : {Vec3(), Vec3::Up, Vec3::Down, Vec3::Left, Vec3::Right}) {
                const Vec3 way = man + part * 0.3f - eye;
                // The ray ends at the point itself, so only what stands between it and the eye can
                // hide it.
                seen += !Physics::Raycast(eye, way, way.Length());
            }
            EXPECT_GE(seen, 3) << room << ": " << fixture->Merchandise()->Name();
        }
    }
}
