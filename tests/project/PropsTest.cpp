/*
 * Checks the templates of props and fixtures, first as data and then by letting them move in a
 * game. PropTemplates gathers them from the asset paths, and PropCheck goes through the written
 * rules for one of them and collects what is broken. The other tests instantiate props, then drop,
 * push, photograph or cast rays at them. A test sets up its game before it looks up templates, and
 * those that simulate take a new game for each case, so that no prop disturbs another.
 */
#include "engine/data/TreeReader.h"
#include "engine/meshes/Mesh.h"
#include "engine/meshes/MeshHolder.h"
#include "engine/physics/Joint.h"
#include "engine/physics/shapes/Shape.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/entities/skins/UgcSkin.h"
#include "game/entities/sounds/PhysicsSoundTrigger.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/shop/MerchandiseShopAsset.h"
#include "game/shop/merchandise/AllMerchandiseStorage.h"
#include "tests/engine/rendering/PictureGame.h"
#include "tests/support/AuthoredAssets.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

/// What is wrong with a prop's template, by the rules of docs/props.md.
class PropCheck
{
public:
    // Does the whole check at once, so the faults are complete as soon as the object exists.
    explicit PropCheck(GameEntity& prop) : prop(prop)
    {
        Require(prop.object->HasTag(GameEntity::propTag), "its root needs the tag Prop");
        Require(prop.Get<HashtagContainer>(), "its root needs a HashtagContainer");
        CheckBodies();
        CheckColliders();
        CheckMerchandise();
    }

    // Empty if the prop keeps the rules.
    std::vector<std::string> faults;

private:
    // Notes a fault and goes on, so one run shows everything that is wrong with a prop. It does
    // not protect what follows: whoever needs the thing that was asked for must still test it.
    void Require(bool holds, const std::string& rule)
    {
        if (!holds)
            faults.push_back(rule);
    }

    void CheckBodies()
    {
        const std::vector<Rigidbody*> bodies = prop.GetAllBelow<Rigidbody>(true);
        Require(!bodies.empty(), "it needs a body");
        float total = 0;
        // Without bodies the loop does not run, so front() is never called on an empty list, and
        // the mass of 0 is reported as well.
        for (const Rigidbody* body : bodies) {
            total += body->Mass();
            const bool isMain = body == bodies.front();
            Require(body->Mass() <= bodies.front()->Mass(), "its heaviest body must come first");
            // Both sides must agree: the first body has no joint and is main, any other has a
            // joint and is not.
            Require(!body->Get<Joint>() == isMain, "all bodies but the first, and only those, need a joint");
            // The search includes the body itself, so 1 means that there is no other below it.
            Require(body->GetAllBelow<Rigidbody>(true).size() == 1, "no body may lie below another");
        }
        Require(total >= 3 && total <= 2000, "its real mass must be from 3 to 2000");
    }

    void CheckColliders()
    {
        bool isSolid = false;
        for (const Collider* collider : prop.GetAllBelow<Collider>()) {
            // Asked before triggers and disabled colliders are passed over, so it holds for them
            // too.
            Require(!collider->Get<Renderer>(), collider->Name() + " is drawn, and so may have no collider");
            if (collider->IsTrigger() || !collider->Enabled())
                continue;
            isSolid = true;
            Require(collider->Material(), collider->Name() + " needs a physics material");
            // Only for what can be placed; fixtures that cannot be do without the tag.
            Require(!prop.IsPlaceable() || collider->object->HasTag("Pickup"),
                collider->Name() + " needs the tag Pickup");
        }
        Require(isSolid, "it needs a solid collider");
    }

    void CheckMerchandise()
    {
        const Merchandise* merchandise = prop.Merchandise();
        Require(merchandise, "it needs a merchandise");
        if (!merchandise)
            return;
        Require(merchandise->IsTemplateSameAs(&prop), "its merchandise names another template");
        Require(!merchandise->BaseTitle().empty(), "its merchandise needs a title");
        // Must be the very same object, so another merchandise that took the name is a fault too.
        Require(AllMerchandiseStorage::FindMerchandiseByName(merchandise->Name()) == merchandise,
            "its merchandise must be listed in flow/resources, or no save can bring it back");

        if (const UgcSkin* skin = merchandise->Skin())
            for (const auto& text : skin->texts->contents)
                Require(!text || !skin->floats->Find(text->Identifier()),
                    "a text and a number of its skin have one id, and would share a file");

        // Parts go by size, so a changed model may swap the paints.
        const auto& settings = merchandise->toyMaterialSettings.settings;
        const auto& parts = Instantiate(&prop)->RenderPartsInfo()->Parts();
        // What cannot be placed may leave its toy materials out altogether, but if it has some,
        // their number must fit as well.
        Require(settings.size() == parts.size() || (settings.empty() && !prop.IsPlaceable()),
            Strings::Format("its merchandise needs {0} toy materials", parts.size()));
        // A wrong number was only noted above, so the loop stops at the shorter list: with 3
        // settings and 2 parts it compares 2.
        for (size_t i = 0; i < std::min(settings.size(), parts.size()); ++i) {
            const Color model = parts[i]->SharedMaterial()->Color(), toy = settings[i].color;
            // Leaves room for rounding but not for another paint: 0.01 off in all three channels
            // is a distance of about 0.017 and passes, 0.03 off in one channel fails. Alpha is not
            // compared.
            Require(Distance(Vec3{model.r, model.g, model.b}, Vec3{toy.r, toy.g, toy.b}) < 0.02f,
                Strings::Format("its toy materials go by manualSortRenderers, then by the size of the parts: "
                                "number {0} must have the colour of {1}",
                    i + 1, parts[i]->SharedMaterial()->Name()));
            const Color glow = parts[i]->SharedMaterial()->Color("_EmissionColor"),
                        own = settings[i].emissionColor;
            // A glow below 0.1 in its strongest channel counts as none. Above that, the toy's own
            // glow may have any colour but black.
            Require(std::max({glow.r, glow.g, glow.b}) < 0.1f || std::max({own.r, own.g, own.b}) > 0,
                Strings::Format("{0} glows: its toy material, number {1}, needs an emissionColor",
                    parts[i]->SharedMaterial()->Name(), i + 1));
        }
    }

    // Only referred to, so the prop must outlive its check.
    GameEntity& prop;
};

/// All templates of props and fixtures, but for those that others are built on, which show nothing.
std::vector<std::pair<std::string, GameEntity*>> PropTemplates()
{
    std::vector<std::pair<std::string, GameEntity*>> props;
    for (const std::string& path : Assets::Paths()) {
        if (!path.starts_with("props/") && !path.starts_with("house/fixtures/"))
            continue;
        auto* prop = static_cast<GameEntity*>(Assets::Find(path, TypeOf<GameEntity>()));
        if (prop && prop->GetBelow<Renderer>())
            props.emplace_back(path, prop);
    }
    return props;
}

}

TEST(Props, EachOnAShelfIsSoldSomewhere)
{
    PropGame game;
    // Holds addresses, so goods sold in several shops count once, and equal names do not make two
    // goods the same.
    std::set<const Merchandise*> sold;
    for (const auto& [path, shop] : AuthoredAssets<MerchandiseShopAsset>())
        sold.insert(shop->Merchandises().begin(), shop->Merchandises().end());
    for (const auto& [path, prop] : PropTemplates())
        if (prop->IsPlaceable() && !path.starts_with("props/given/") && !sold.contains(prop->Merchandise()))
            ADD_FAILURE()
                << path
                << " is in no shop: list its merchandise in shop/shops/props, or move it to props/given";
}

TEST(Props, EveryTemplateKeepsTheRules)
{
    PropGame game;
    ASSERT_FALSE(PropTemplates().empty());
    // The loop binds to a member of the temporary PropCheck, which keeps it alive to the end of
    // the loop. A getter that returns a reference would not do so in older C++.
    for (const auto& [path, prop] : PropTemplates())
        for (const std::string& fault : PropCheck(*prop).faults)
            ADD_FAILURE() << Assets::FileOf(path) << ": " << fault;
}

TEST(Props, EveryPropIsSolidWhereItIsSeenThudsAndComesToRest)
{
    // Each round has a new game and asks it for the templates anew, so only the index is carried
    // over, and the end of the list is known only inside the loop.
    for (size_t i = 0;; ++i) {
        PropGame game;
        const auto props = PropTemplates();
        if (i == props.size())
            break;
        const auto& [path, original] = props[i];
        if (!original->IsPlaceable())
            continue;
        SCOPED_TRACE(path);
        GameEntity* prop = Instantiate(original);
        const Bounds seen = original->Merchandise()->TemplateMeshRendererBounds(),
                     solid = prop->GetBoundsSafely();
        EXPECT_LT(Distance(seen.center, solid.center), 0.35f * seen.extents.Length());
        // The solid box may have from 0.6 to 1.1 times the diagonal of the seen one.
        EXPECT_NEAR(solid.extents.Length() / seen.extents.Length(), 0.85f, 0.25f);
        // Allows 0.03, or a tenth of the height for what is taller than 0.3: a prop 1 high may be
        // off by 0.1.
        EXPECT_NEAR(seen.Min().y, solid.Min().y, std::max(0.03f, 0.1f * seen.Size().y))
            << "it would float or sink in";

        prop->HashtagContainer()->RemoveHashtags(prop->HashtagContainer()->Hashtags());
        // A kinematic body would hang in the air and neither thud nor come to rest.
        for (Rigidbody* body : prop->GetAllBelow<Rigidbody>())
            body->Kinematic(false);
        // Brings the lowest point to 0.3 above the floor: if it was measured at -0.1, the root
        // goes to 0.4.
        prop->transform->Position({0, 0.3f - solid.Min().y, 0});
        // Made after the setup, so just the lines logged during the fall count, and a single one
        // fails the prop.
        LogRecorder log;
        game.Seconds(8);
        // One trigger with an audio source is enough, but a prop without any trigger fails.
        EXPECT_TRUE(std::ranges::any_of(prop->GetAllBelow<PhysicsSoundTrigger>(),
            [](const PhysicsSoundTrigger* trigger) { return trigger->audioSource; }));
        EXPECT_TRUE(prop->PhysicsInfo().IsMotionless(0.02f, 0.1f));
        EXPECT_EQ(log.Lines().size(), 0u);
    }
}

// Lying down it would be a white lump.
TEST(Props, TheGhostGetsUpHoweverItFalls)
{
    for (const Quat fallen : {Quat::Euler(90, 0, 0), Quat::Euler(-90, 0, 0), Quat::Euler(0, 0, 90),
             Quat::Euler(0, 0, -90), Quat::Euler(0, 0, 175)})
    {
        PropGame game;
        GameEntity* ghost =
            Instantiate(static_cast<GameEntity*>(Assets::Find("props/given/sheet", TypeOf<GameEntity>())));
        ghost->transform->PositionAndRotation({0, 0.8f, 0}, fallen);
        game.Seconds(3);
        // Upright to within about 8 degrees, whichever way it was turned.
        EXPECT_GT(ghost->transform->Up().y, 0.99f) << ToText(fallen.Eulers());
        EXPECT_NEAR(ghost->GetBoundsSafely().Min().y, 0, 0.02f);
    }
}

// What stands behind an armchair with a hole seems to sit in it.
TEST(Props, NobodySeesThroughACrackInFurniture)
{
    PropGame game;
    for (const auto& [path, original] : PropTemplates()) {
        if (!path.starts_with("props/large/"))
            continue;
        std::vector<Vec3> corners;
        std::vector<uint32_t> triangles;
        for (const MeshHolder* part : Instantiate(original)->GetAllBelow<MeshHolder>()) {
            const Mesh& mesh = *part->SharedMesh();
            // The corners of a part are numbered from 0, but here they share one list. If earlier
            // parts brought 24 corners, corner 0 becomes 24. So the triangles must be added before
            // the part's own corners, while the size of the list is still the offset.
            for (const int corner : mesh.Triangles())
                triangles.push_back(static_cast<uint32_t>(corners.size()) + corner);
            for (const Vec3 corner : mesh.Vertices())
                corners.push_back(part->transform->PointToWorld(corner));
        }
        const MeshData data(corners, triangles);
        // One surface of all parts, so a gap in one that another part closes is no crack.
        const Shape surface = Shape::Mesh(data, {});

        constexpr float apart = 0.015f, away = 10;
        // Half the diagonal of the bounds, so the grid of rays covers the whole piece from
        // whatever angle it is seen.
        const float reach = data.bounds.extents.Length();
        int seen = 0, fromBehind = 0;
        for (const float pitch : {12.0f, 35.0f})
            for (const float yaw : {130.0f, 155.0f, 180.0f, 205.0f, 230.0f})
                for (float x = -reach; x < reach; x += apart)
                    for (float y = -reach; y < reach; y += apart) {
                        const Quat view = Quat::Euler(pitch, yaw, 0);
                        const Vec3 eye = data.bounds.center + view * Vec3{x, y, -away};
                        ShapeHit front, any;
                        // With true the ray also stops at triangles that it meets from behind.
                        // What it misses even so is background and does not count.
                        if (!surface.Raycast(eye, view * Vec3::Forward, 2 * away, any, true))
                            continue;
                        ++seen;
                        // A crack shows the inside: either no front is met at all, or only one
                        // more than 0.05 behind the nearest triangle. With the nearest at 9.0, a
                        // front at 9.3 counts and one at 9.03 does not.
                        fromBehind += !surface.Raycast(eye, view * Vec3::Forward, 2 * away, front) ||
                            front.distance > any.distance + 0.05f;
                    }
        EXPECT_GT(seen, 1000) << path;
        // Fewer than 5 in 10000 rays, which lets the odd ray slip through a seam between
        // triangles.
        EXPECT_LT(fromBehind, 0.0005f * static_cast<float>(seen)) << path;
    }
}

TEST(Props, DoorsAndLidsOpenOutwardAndShutAgain)
{
    for (const auto& [name, outward] : {std::pair{"wardrobe", Vec3::Forward}, {"teapot", Vec3::Up}}) {
        PropGame game;
        // Relies on the order that PropCheck demands: the heaviest body comes first, and the door
        // or lid after it.
        const auto bodies = game.Prop(name)->GetAllBelow<Rigidbody>();
        // The angle between the two bodies, so it does not matter if the push turns the whole
        // prop.
        const auto opening = [&] { return Angle(bodies[0]->Rotation(), bodies[1]->Rotation()); };
        game.Seconds(0.5f);
        // One push and no more, so what shuts the door or lid again must come from the prop
        // itself.
        bodies[1]->Velocity(outward * 1.5f);
        game.Seconds(0.15f);
        EXPECT_GT(opening(), 15) << name;
        game.Seconds(8);
        EXPECT_LT(opening(), 3) << name;
    }
}

// A band lies 2 mm above the tin. Simplified from afar, one would show through the other.
TEST(Props, TheBandOfACanIsWholeFromAnyDistance)
{
    PictureGame game;
    Camera* camera = PictureGame::MakeCamera(Color::White);
    Instantiate(static_cast<SceneObject*>(Assets::Find("models/can", TypeOf<SceneObject>())));
    for (const float size : {0.3f, 0.5f, 0.7f, 0.9f, 1.2f}) {
        camera->OrthographicSize(size);
        game.Frames(2);
        // The view is 2 * size high and 90 pixels lie between its middle and its edge. At size 0.5
        // this gives 27 and 8, so a patch of 54 by 16 pixels around the middle is read, which
        // shows the same piece of the can at any size.
        const int wide = RoundToInt(0.15f / size * 90), high = std::max(RoundToInt(0.045f / size * 90), 1);
        const Image band = Rendering::Read(nullptr, 160 - wide, 90 - high, 2 * wide, 2 * high);
        int blue = 0;
        // Four bytes make a pixel, and one with less in its first channel than in its third counts
        // as blue. A single one fails.
        for (size_t i = 0; i < band.pixels.size(); i += 4)
            blue += band.pixels[i] < band.pixels[i + 2];
        EXPECT_EQ(blue, 0) << "seen " << 2 * size << " m high";
    }
}
