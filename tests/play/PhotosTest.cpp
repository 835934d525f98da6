/*
 * Builds small rooms from text, lets a composer place its lens for a man and his things, and
 * checks the picture by projecting points of the scene into the lens's viewport. Most scenes
 * append the same tripod text, and time has to run before the lens or its worth is read, since the
 * composer needs frames to settle. Further tests compare the worth of one moment with another,
 * which decides the picture that is kept. The last two follow a film that picks between two
 * exposures and a pose that holds only while a lens draws.
 */
#include "engine/rendering/Camera.h"
#include "engine/ui/graphics/UiImage.h"
#include "framework/wiring/Events.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "game/camera/sight/Scenery.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/looks/PartHashtagPart.h"
#include "game/missions/kinds/MissionOffsetBetween.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/stories/photos/PhotoComposer.h"
#include "tests/pilots/PhotoAlbum.h"
#include "tests/support/PropGame.h"

using namespace game;

/// Composes a picture of him and the things that are named.
static std::string Tripod(const std::string& things = "")
{
    // The things are references such as $ball/GameEntity, separated by commas. Without any the
    // list is empty, and a test may fill gameEntities itself once the scene is there. The lens
    // camera is disabled, as its place and projection are enough for the checks.
    return R"(
- name: Tripod
  id: tripod
  components: [GameEntitiesFocusCameraRig: {gameEntities: [)" +
        things + R"(], fieldOfView: 30}, PhotoComposer: {lens: $lens/Camera}]
  children: [{name: Lens, id: lens, components: [Camera: {enabled: false, fieldOfView: 30}]}]
)";
}

TEST(PhotoComposer, ShowsHimLargeWithHisThingAndNothingBeforeThem)
{
    struct Scene
    {
        const char* told;
        Vec3 ball, shade;
    };
    // Carried from scene to scene: the first compares its worth with itself, and every later one
    // must match the one before exactly. A slight difference would let an earlier moment win over
    // a later one just as good.
    std::optional<float> worth;
    // In the first three scenes the shade hangs at a height of 9, out of the way. In the last it
    // is at z -1.6, before the man and his ball.
    for (const Scene& scene : {Scene{"a ball beside him", {0.9f, 0.3f, 0}, {0, 9, 0}},
             {"one behind him", {0, 0.3f, 1.5f}, {0, 9, 0}}, {"one across the room", {3, 0.3f, 1}, {0, 9, 0}},
             {"a lampshade before them", {0.9f, 0.3f, 0}, {0.4f, 0.7f, -1.6f}}})
    {
        SCOPED_TRACE(scene.told);
        PropGame game(R"(
- {template: player/man}
- {template: camera/focus_box}
- {name: Ball, id: ball, tag: Prop, components: [GameEntity, SphereCollider: {radius: 0.25}, Rigidbody: {kinematic: true}]}
- {name: Shade, components: [MeshHolder: {mesh: common/shapes/sphere}, MeshRenderer: {materials: [common/materials/enamel]}]}
)" + Tripod("$ball/GameEntity"));
        game.Find("Ball")->transform->Position(scene.ball);
        game.Find("Shade")->transform->Position(scene.shade);
        game.Seconds(0.5f);

        const float itsWorth = game.Get<PhotoComposer>("Tripod")->Worth();
        EXPECT_EQ(worth.value_or(itsWorth), itsWorth) << "of several such moments the last is kept";
        worth = itsWorth;

        const auto& lens = *game.Get<Camera>("Lens");
        const Vec3 eye = lens.transform->Position();
        // Pictures are 1.33 times as wide as high, whatever the aspect of the lens.
        constexpr float width = 1.33f;
        // His head is turned to the lens by hand, so that ShowsFace judges the place of the lens
        // and not where he happens to look.
        Player::Instance()->GetBelow<PlayerHeadYawToCamera>()->LookInto(eye);
        EXPECT_TRUE(PhotoAlbum::ShowsFace(lens, width));
        EXPECT_GT(PhotoAlbum::ShareShown(lens, width, *game.Get<GameEntity>("Ball")), 0.6f);
        // Starts empty instead of at zero, or the corner of the viewport would count as part of
        // him. The cast to void gives both branches the same type.
        std::optional<Bounds> man;
        for (GameEntity* part : Player::Instance()->Entities().All()) {
            const Bounds at{lens.WorldToViewport(part->GetBoundsSafely().center), Vec3::Zero};
            man ? man->Unite(at) : void(man = at);
        }
        // Viewport x runs from 0 to 1 over the whole width, so it is multiplied by the aspect to
        // be measured in picture heights like y. With an aspect of 1.78, a width of 0.2 counts as
        // 0.36. Only the centres of his parts are spanned, so he looks larger than that.
        EXPECT_GT(std::max(man->Size().x * lens.Aspect(), man->Size().y), 0.25f);

        // An inactive thing can't be shown, so the same view of him alone has to be worth less.
        game.Find("Ball")->Active(false);
        game.Seconds(0.1f);
        EXPECT_LT(game.Get<PhotoComposer>("Tripod")->Worth(), itsWorth) << "once it is eaten";
    }
}

TEST(PhotoComposer, CutsNoTallThingThroughItsFace)
{
    for (const auto& [name, yaw] :
        {std::pair{"sheet", 0}, {"sheet", 90}, {"sheet", 180}, {"aunt", 0}, {"aunt", 90}, {"aunt", 180}})
    {
        SCOPED_TRACE(Strings::Format("{0}, he lies turned by {1}", name, yaw));
        PropGame game(Strings::Format("- {{template: player/man, rotation: [0, {0}, 0]}}\n", yaw) + R"(
- {template: camera/focus_box}
)" + Tripod());
        GameEntity* thing = game.Prop(name, {1.3f, 0, 0.4f});
        // The thing is made after the scene, so it can't be named in the tripod's text.
        game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {thing};
        game.Seconds(0.5f);
        const auto& lens = *game.Get<Camera>("Lens");
        const auto& front = *thing->Get<KnownByFront>();
        // Which side counts as the face depends on where the lens stands, so the turn is asked for
        // first. The brow is the middle of its upper edge, half its height above the centre.
        const Bounds face = front.Face(front.TurnFor(lens.transform->Position()));
        const Vec3 brow = lens.WorldToViewport(face.center + Vec3::Up * face.extents.y);
        EXPECT_LT(brow.y, 0.95f);
        // Half the picture's width is 0.665 picture heights. With an aspect of 1.78 that allows
        // viewport x from about 0.13 to 0.87; what lies further out is seen by the lens but cut
        // from the picture.
        EXPECT_LT(std::abs(brow.x - 0.5f) * lens.Aspect(), 0.5f * 1.33f);
    }
}

TEST(PhotoComposer, ShowsTheEyesThatWereStuckOnALargeThing)
{
    for (const Vec3 man : {Vec3{-1, 0, -1.2f}, {0.5f, 0, -1.2f}, {1.4f, 0, -1.2f}}) {
        SCOPED_TRACE(ToText(man));
        PropGame game(
            Strings::Format("- {{template: player/man, position: [{0}, 0, {1}]}}\n", man.x, man.z) + R"(
- {template: camera/focus_box, scale: [9, 4, 6]}
- {template: house/fixtures/marrow, id: marrow, rotation: [0, 180, 0], scale: [4.5, 4.5, 4.5]}
)" + Tripod());
        auto* marrow = game.Get<GameEntity>("Marrow");
        marrow->HashtagContainer()->AddHashtag(game.Load<Hashtag>("hashtags/eyes"));
        // The rosette keeps its offset of 0.4 from him wherever he lies, so only his place along
        // the marrow changes between the runs.
        game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {
            game.Prop("rosette", man + Vec3{0, 0, 0.4f}), marrow};
        // Two seconds, as the eyes have to be stuck on before they can be found below the marrow.
        game.Seconds(2);
        const auto& lens = *game.Get<Camera>("Lens");
        for (const PartHashtagPiece* eye : marrow->GetAllBelow<PartHashtagPiece>()) {
            const Vec3 place = eye->GetBelow<MeshRenderer>()->Bounds().center;
            const Vec3 seen = lens.WorldToViewport(place);
            EXPECT_LT(std::abs(seen.x - 0.5f) * lens.Aspect(), 0.5f * 1.33f);
            EXPECT_LT(std::abs(seen.y - 0.5f), 0.5f);
            // Being within the picture is not enough: at 90 degrees an eye would be seen from its
            // edge, so the lens must stay well before the side they are on.
            EXPECT_LT(Angle(marrow->transform->Forward(), lens.transform->Position() - place), 75);
        }
    }
}

TEST(PhotoComposer, ShowsHisTrunkBesideHisHead)
{
    for (const int yaw : {0, 60, 120, 150, 180, 210, 240, 300}) {
        SCOPED_TRACE(yaw);
        PropGame game(Strings::Format("- {{template: player/man, rotation: [0, {0}, 0]}}\n", yaw) + R"(
- {template: camera/focus_box}
)" + Tripod());
        game.Get<GameEntitiesFocusCameraRig>("Tripod")->gameEntities = {game.Prop("apple", {0.6f, 0, -0.9f})};
        game.Seconds(0.5f);
        const Player& man = *Player::Instance();
        const Vec3 eye = game.Get<Camera>("Lens")->transform->Position();
        // Taken from the eye, so that both this and the way to his head start at the lens.
        const Vec3 hip = man.Body()->ChildRigidbodies().front()->Position() - eye;
        const Vec3 way = (man.Entities().Head()->GetBoundsSafely().center - eye).Normalized();
        // Takes away the part of the hip's offset that runs along the line of sight and leaves its
        // distance from that line. A hip straight behind his head would give 0, and the trunk
        // would be hidden.
        EXPECT_GT((hip - way * Dot(hip, way)).Length(), 0.3f);
    }
}

// His soft body may leave it beside his collar, where it isn't in a picture.
TEST(PhotoComposer, CutsNothingOffHisHeadWhereverThatSits)
{
    for (const Vec3 aside : {Vec3{0, -0.3f, 0}, {0.3f, 0, 0}, {0, 0, -0.3f}, {0, 0.3f, 0}}) {
        SCOPED_TRACE(ToText(aside));
        PropGame game("- {template: player/man}\n- {template: camera/focus_box}\n" + Tripod());
        game.Seconds(0.5f);
        Rigidbody& head = *Player::Instance()->Body()->headRigidbody;
        // Each step moves the head by 0.3 of the offset and leaves a frame for body and lens to
        // follow. Without resistance ten steps of 0.3 would come to 0.9 m, but the soft body may
        // pull it back in between.
        for (int i = 0; i < 10; ++i) {
            head.transform->Position(head.transform->Position() + aside * 0.3f);
            game.Frames(1);
        }
        const auto& lens = *game.Get<Camera>("Lens");
        const auto& gaze = *Player::Instance()->GetBelow<PlayerHeadYawToCamera>();
        for (const Vec3 part : gaze.FaceToward(lens.transform->Position()).bulk) {
            const Vec3 seen = lens.WorldToViewport(part);
            constexpr float radius = 0.17f;
            // How large a radius of 0.17 m appears at the distance of this point. It is measured
            // along the lens's own up, so the result is in picture heights even if the lens is
            // tilted.
            const float reach = lens.WorldToViewport(part + lens.transform->Up() * radius).y - seen.y;
            EXPECT_LT(std::abs(seen.y - 0.5f) + reach, 0.5f);
            // The aspect turns x into picture heights, so the same reach can be added. 0.665 is
            // half of 1.33.
            EXPECT_LT(std::abs(seen.x - 0.5f) * lens.Aspect() + reach, 0.665f);
        }
    }
}

TEST(PhotoComposer, LooksPastWhatIsAsThinAsATap)
{
    // The tap is 0.03 wide and is moved across his face in steps of 0.04. The lens has to find a
    // clear view for each place, not just for a tap straight before him.
    for (const float aside : {-0.12f, -0.08f, -0.04f, 0.0f, 0.04f, 0.08f, 0.12f}) {
        SCOPED_TRACE(aside);
        PropGame game(R"(
- {template: player/man, rotation: [0, 180, 0]}
- {template: camera/focus_box}
- {name: Tap, scale: [0.03, 1, 0.03], components: [MeshHolder: {mesh: common/shapes/cube}, MeshRenderer: {materials: [common/materials/enamel]}]}
)" + Tripod());
        game.Find("Tap")->transform->Position({aside, 0.5f, -1});
        game.Seconds(0.5f);
        const Vec3 eye = game.Get<Camera>("Lens")->transform->Position();
        EXPECT_EQ(Scenery::ShareOfFaceCovered(*PlayerEntities::HisHead(), eye), 0);
    }
}

TEST(PhotoComposer, LooksAtHimUnderATableAsIfItWereAway)
{
    PropGame game("- {template: player/man}\n- {template: camera/focus_box}\n" + Tripod());
    GameEntity* table = game.Prop("table", Vec3::Zero);
    // The mug stands on the table's upper edge, so there is also something above him that isn't
    // the table itself.
    game.Prop("mug", {0, table->GetBoundsSafely().Max().y, 0});
    game.Seconds(0.5f);
    const Vec3 eye = game.Get<Camera>("Lens")->transform->Position();
    // Some of his face must still be covered: the lens was placed as though the table were gone,
    // while the table is really there.
    EXPECT_GT(Scenery::ShareOfFaceCovered(*PlayerEntities::HisHead(), eye), 0) << "until it steps aside";
    EXPECT_NE(table->GetBelow<Renderer>()->shadowCasting, ShadowCasting::ShadowsOnly) << "for the player";
}

TEST(PhotoComposer, ThroughTheOpenSideOfARoomShowsNoneOfItsCutEdge)
{
    // Counts the runs in which the lens stands outside, as the others skip the check. Without the
    // count at the end the test could pass with nothing tested.
    int fromOutside = 0;
    for (const auto& [yaw, far] : {std::pair{180, 0.9f}, {180, 3.5f}, {200, 3.5f}, {225, 0.9f}}) {
        SCOPED_TRACE(Strings::Format("he lies turned by {0}, his ball {1} m away", yaw, far));
        PropGame game(Strings::Format("- template: player/man\n  rotation: [0, {0}, 0]\n", yaw) + R"(
- {template: camera/focus_box, scale: [9, 4, 3]}
- {name: Ball, id: ball, tag: Prop, components: [GameEntity, SphereCollider: {radius: 0.25}, Rigidbody: {kinematic: true}]}
)" + Tripod("$ball/GameEntity"));
        game.Find("Ball")->transform->Position({far, 0.3f, 0});
        game.Seconds(0.5f);
        const Bounds house = *CameraFocusBoundsStorage::WholeBounds();
        const auto& lens = *game.Get<Camera>("Lens");
        // The open side is at the smallest z. A lens beyond it is inside the room and can't see
        // the cut edge.
        if (lens.transform->Position().z > house.Min().z)
            continue;
        ++fromOutside;
        for (const float side : {-0.5f, 0.0f, 0.5f}) {
            // The lowest ray at the left, middle and right of the picture. Dividing by the aspect
            // turns picture heights back into viewport x.
            const Ray lowest = lens.ViewportRay({0.5f + side * 1.33f / lens.Aspect(), 0});
            // How far along the ray the open side is met. From z -6 to a side at -1.5 with a
            // direction of 0.9 in z it is 5; a ray that starts at height 1 and falls by 0.15 then
            // passes at 0.25, above the floor.
            const float way = (house.Min().z - lowest.origin.z) / lowest.direction.z;
            EXPECT_GT((lowest.origin + lowest.direction * way).y, house.Min().y - 0.05f) << side;
        }
    }
    EXPECT_GE(fromOutside, 3);
}

TEST(PhotoComposer, TheMomentOfTheDeedIsWorthMoreThanALaterOne)
{
    struct Row
    {
        const char *told, *framed, *moved;
        Vec3 man, to;
    };
    // Each row names what is framed, which thing is moved and where it goes. The ghost starts 1.2
    // m from him along x and ends almost 6 m away; the other two go to z -20, far out of the room.
    for (const Row& row :
        {Row{"at the fixture", "$apple/GameEntity, $frame/GameEntity", "Frame", {}, {0, 3, -20}},
            {"beside his thing", "$ghost/GameEntity", "Ghost", {3, 0, -2}, {-2, 0.5f, 1}},
            {"with both his things", "$ghost/GameEntity, $apple/GameEntity", "Apple", {}, {0, 3, -20}}})
    {
        SCOPED_TRACE(row.told);
        PropGame game(
            Strings::Format("- {{template: player/man, position: [{0}, 0, {1}], rotation: [0, {2}, 0]}}\n",
                row.man.x, row.man.z, row.man.x > 0 ? 270 : 0) +
            R"(
- {template: camera/focus_box}
- {name: Apple, id: apple, tag: Prop, position: [0.9, 0.3, 0], components: [GameEntity, SphereCollider: {radius: 0.2}, Rigidbody: {kinematic: true}]}
- {name: Frame, id: frame, tag: Prop, position: [1, 1, 0.5], components: [GameEntity: {isPlaceable: false}, SphereCollider: {radius: 0.3}, Rigidbody: {kinematic: true}]}
- {name: Ghost, id: ghost, tag: Prop, position: [1.8, 0.5, -2], components: [GameEntity, SphereCollider: {radius: 0.5}, Rigidbody: {kinematic: true}]}
)" + Tripod(row.framed));
        game.Seconds(0.5f);
        const auto& tripod = *game.Get<PhotoComposer>("Tripod");
        const float then = tripod.Worth();
        game.Find(row.moved)->transform->Position(row.to);
        game.Seconds(0.5f);
        constexpr float aboutAsMuch = 0.95f; // The later of two such is kept.
        // Losing a little isn't enough: from a worth of 0.8 it has to fall below 0.76, or the
        // later moment would pass for as good and replace the one of the deed.
        EXPECT_LT(tripod.Worth(), then * aboutAsMuch);
    }
}

TEST(PhotoComposer, ShowsHimSmallRatherThanWithoutHisThing)
{
    // The apple is about 6.3 m from him, up in the opposite corner, so both fit into a picture
    // only if he becomes small.
    PropGame game(R"(
- {template: player/man, position: [1.5, 0, -2], rotation: [0, 270, 0]}
- {template: camera/focus_box, scale: [9, 4, 5]}
- {name: Apple, id: apple, tag: Prop, position: [-3, 2.6, 1.6], components: [GameEntity, SphereCollider: {radius: 0.15}, Rigidbody: {kinematic: true}]}
)" + Tripod("$apple/GameEntity"));
    game.Seconds(0.5f);
    EXPECT_GT(PhotoAlbum::ShareShown(*game.Get<Camera>("Lens"), 1.33f, *game.Get<GameEntity>("Apple")), 0.6f);
}

TEST(PhotoComposer, ShowsNoBiscuitFromItsEdge)
{
    PropGame game(R"(
- {template: player/man}
- {template: camera/focus_box}
- {name: Biscuit, id: biscuit, tag: Prop, position: [0.8, 0.9, 0], components: [GameEntity, BoxCollider: {size: [0.4, 0.03, 0.4]}, Rigidbody: {kinematic: true}]}
)" + Tripod("$biscuit/GameEntity"));
    game.Seconds(0.5f);
    const Vec3 way =
        game.Find("Biscuit")->transform->Position() - game.Get<Camera>("Lens")->transform->Position();
    // The biscuit lies flat and is 0.03 thick, so seen level it is a mere line. A y of 0.3 in the
    // normalized way means at least some 17 degrees from above or below.
    EXPECT_GT(std::abs(way.Normalized().y), 0.3f);
}

TEST(PhotoComposer, AMomentWhereALineWantsHimIsWorthMoreThanOneOnTheWayThere)
{
    // The tripod is written out here because its composer also needs the card as its actor, which
    // the shared text doesn't give it.
    PropGame game(R"(
- {template: player/man, position: [3, 0, -2], rotation: [0, 270, 0]}
- {template: camera/focus_box}
- {name: Aunt, id: aunt, tag: Prop, position: [1.8, 0.5, -2], components: [GameEntity, SphereCollider: {radius: 0.5}, Rigidbody: {kinematic: true}]}
- {name: Card, id: card, components: [StoryMission], children: [{name: Away, components: [MissionOffsetBetween: {compareMethod: GreaterOrEqual, compareValue: 1}]}]}
- name: Tripod
  components: [GameEntitiesFocusCameraRig: {gameEntities: [$aunt/GameEntity], fieldOfView: 30}, PhotoComposer: {actor: $card/StoryMission, lens: $lens/Camera}]
  children: [{name: Lens, id: lens, components: [Camera: {enabled: false, fieldOfView: 30}]}]
)");
    auto& away = *game.Get<MissionOffsetBetween>("Away");
    // The targets are set in code since his head is a part of the player's template. They take
    // effect through RefreshObjectives, so that has to come after both.
    away.xTarget.objective = std::make_shared<GameEntityObjective>(Player::Instance()->Entities().Head());
    away.yTarget.objective = std::make_shared<GameEntityObjective>(game.Get<GameEntity>("Aunt"));
    away.RefreshObjectives();
    game.Seconds(0.5f);
    const auto& tripod = *game.Get<PhotoComposer>("Tripod");
    const float onTheWay = tripod.Worth();
    // Holds the line unfulfilled while the aunt is moved, so the worth can change through the
    // distance alone.
    away.OverrideProgress(0);
    // Moves her away in tenths and stops as soon as the moment is worth less than the first one.
    for (float way = 0; way < 1 && tripod.Worth() >= onTheWay; way += 0.1f) {
        game.Find("Aunt")->transform->Position(Lerp(Vec3{0.5f, 0.5f, -1.5f}, {-2, 0.5f, 1}, way));
        game.Seconds(0.3f);
    }
    EXPECT_LT(tripod.Worth(), onTheWay) << "from afar";
    // She stays where she is, so the gain comes from the fulfilled line alone and has to outweigh
    // the loss by distance.
    away.OverrideProgress(1);
    game.Seconds(0.1f);
    EXPECT_GT(tripod.Worth(), onTheWay);
    away.overrideCompleteCountDown.enabled = true;
    // No time passes after the change, so the worth must be worked out anew when it is asked for.
    EXPECT_LT(tripod.Worth(), onTheWay) << "he is only to have been there";
}

TEST(MissionFilm, KeepsTheDreamOnlyIfNoPhotographShowsHimAndHisThing)
{
    for (const bool isEaten : {false, true}) {
        SCOPED_TRACE(isEaten);
        PropGame game(R"(
- {template: player/man}
- {template: camera/focus_box}
- {name: Ball, id: ball, tag: Prop, position: [0.9, 0.3, 0], components: [GameEntity, SphereCollider: {radius: 0.25}, Rigidbody: {kinematic: true}]}
- {name: Print, id: print, components: [RawImage]}
- {name: Film, components: [MissionFilm: {tripod: $tripod/PhotoComposer, onDeveloped: [{target: $print/RawImage, call: Texture, pass: true}]}]}
)" + Tripod("$ball/GameEntity"));
        game.Find("Ball")->Active(!isEaten);
        game.Seconds(0.5f);
        // Looked up by the name of its type, so the test needs no header for it and calls its
        // operations by name too.
        Component* film = nullptr;
        for (Component* part : game.Find("Film")->GetAll<Component>())
            if (part->Type().name == "MissionFilm")
                film = part;
        TextureEvent shutter;
        shutter.calls = {{film, film->Type().FindOperation("Expose", TextureEvent::TakenType()), true, {}}};
        // The widths of 4 and 8 tell the two exposures apart in the print. The first is made with
        // the tripod active, as a photograph; the second without it, as the dream.
        shutter.Raise(Texture2D::Make(4, 3));
        game.Find("Tripod")->Active(false);
        shutter.Raise(Texture2D::Make(8, 3));
        Call(*film, *film->Type().FindOperation("Develop", nullptr));
        // With the ball there the photograph wins, although the dream was exposed later. With the
        // ball gone no photograph shows both, and the dream is kept.
        EXPECT_EQ(game.Get<RawImage>("Print")->Texture()->Width(), isEaten ? 8 : 4);
    }
}

TEST(PhotoPose, ABowOnHisChinTurnsWithHisFaceAndBack)
{
    PropGame game(R"(
- {template: player/man}
- {name: Lens, id: lens, position: [2, 0.6, 0.5], components: [Camera: {enabled: false}, PhotoPose: {lenses: [$lens/Camera]}]}
)");
    game.Seconds(0.5f);
    GameEntity* head = Player::Instance()->Entities().Head();
    head->HashtagContainer()->AddHashtag(Assets::Find("hashtags/bow", TypeOf<Hashtag>())->As<Hashtag>());
    // The bow is made from the hashtag over time, so it can't be looked for at once.
    game.Seconds(2);
    const Ref<PartHashtagPiece> bow = head->GetBelow<PartHashtagPiece>();
    ASSERT_TRUE(bow);
    auto* lens = game.Get<Camera>("Lens");
    const Vec3 before = bow->transform->Position();
    const PlayerHeadYawToCamera& gaze = *Player::Instance()->GetBelow<PlayerHeadYawToCamera>();
    std::vector<float> angles;
    for (const Vec3 place : {Vec3{2, 0.6f, 0.5f}, {-1.5f, 0.3f, 2}, {1, 2, 1}}) {
        lens->transform->Position(place);
        // The lens is disabled and doesn't draw, so the test raises both events itself. The bow is
        // turned for the lens after the first and must be back in its place after the second,
        // within a millimetre, before the next place is tried.
        Camera::BeforeDrawing.Raise(lens);
        angles.push_back(Angle(bow->transform->Forward(), gaze.FaceToward(place).ahead));
        Camera::AfterDrawing.Raise(lens);
        EXPECT_LT(Distance(bow->transform->Position(), before), 0.001f);
    }
    const auto [least, most] = std::ranges::minmax(angles);
    // The angle between bow and face may be anything, as long as it stays the same from each
    // place: 12, 12.4 and 12.2 degrees differ by 0.4 and pass. A bow that stayed behind while the
    // face turned would give a wide spread.
    EXPECT_LT(most - least, 1) << least << " to " << most;
}
