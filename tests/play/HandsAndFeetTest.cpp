/*
 * Plays short scenes in an EmptyRoom and checks what his hands, feet and head do under pad, keys
 * and mouse. A scene lays him down, puts props about him, steers him by buttons, pushes or the
 * pointer, and then reads positions, speeds and what his hands hold. Tests of HandsBy and FeetBy
 * run once for each way of steering, and those of MouseAlone by mouse. Within a scene each step
 * builds on the state the last one left, so the order of presses, waits and readings matters.
 * Where physics or chance has a say, tries are counted and a few misses are allowed.
 */
#include "engine/maths/Random.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/Renderer.h"
#include "framework/wiring/Transforms.h"
#include "game/camera/sight/Scenery.h"
#include "game/entities/life/Life.h"
#include "game/player/Player.h"
#include "game/player/PlayerTeleporter.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/player/input/PlayerInputActionByMouse.h"
#include "game/player/input/PlayerInputDriveCar.h"
#include "tests/pilots/EmptyRoom.h"

using namespace engine;

namespace {

// Hands each test its way of steering through GetParam(). FeetBy is the same class under a second
// name, which GoogleTest takes for a suite of its own, so it needs its own instantiation below.
class HandsBy : public testing::TestWithParam<Controls>
{
};
using FeetBy = HandsBy;

/// What turns a thing, by `Controls`.
const char* const turns[] = {"pad: 0, button: Left", "key: C", "mouse: 1"};

/// Where he lies, and the way of his head and of his back.
struct Lying
{
    // `up` points out of the surface he lies on: on the wall at z = 3 it is Vec3::Back, and on the
    // ceiling Vec3::Down.
    Vec3 point, forward, up;
};

/// Of a player who steers by what he sees on the screen, and not exactly.
class Eyes
{
public:
    RandomGenerator chance{static_cast<std::uint64_t>(PlayGame::Seeded().seed.value_or(1))};

    // Each axis is tested by itself, so the limit is a square, not a circle. Being off along the
    // line of sight goes unnoticed, as it would to a player.
    bool SeeItThere(const Rigidbody& thing, Vec3 place) const
    {
        const Vec2 way = Way(thing, place);
        return std::abs(way.x) < 0.12f && std::abs(way.y) < 0.12f;
    }
    // Gives a push of unit length, turned from the true way by up to 20 degrees either way and
    // drawn anew at each call. `across` is `along` turned by a right angle: for a way of (1, 0)
    // and an angle of 20 degrees the push is (0.94, 0.34).
    Vec2 WayTo(const Rigidbody& thing, Vec3 place)
    {
        const Vec2 way = Way(thing, place);
        const float angle = chance.Range(-20.0f, 20.0f) / Degrees;
        const Vec2 along = way.Normalized(), across{-along.y, along.x};
        return along * std::cos(angle) + across * std::sin(angle);
    }

private:
    /// In metres on the screen, from where it would stand.
    static Vec2 Way(const Rigidbody& thing, Vec3 place)
    {
        const Camera& camera = *Camera::Main();
        const auto seen = [&](Vec3 point) { return camera.WorldToScreen(point).XY(); };
        // The middle of the box's underside is compared with the place, as that is the part that
        // comes to stand there.
        const Bounds box = game::GameEntity::GetFrom(&thing)->GetBoundsSafely();
        // The length on the screen of one metre to the camera's right, at the depth of the place.
        // If that is 120 pixels and the thing is seen 60 to the left, the way is 0.5 to the right.
        const float metre = Distance(seen(place + camera.transform->Right()), seen(place));
        return (seen(place) - seen(box.center - Vec3::Up * box.extents.y)) / metre;
    }
};

}

// The names are made by printing the value, and GoogleTest takes only letters, digits and
// underscores there, with no name twice.
INSTANTIATE_TEST_SUITE_P(, HandsBy, everyControls, testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(, FeetBy, everyControls, testing::PrintToStringParamName());

TEST(Hands, GrabWhatLiesAnywhereAroundHisHead)
{
    for (const Vec3 place : {Vec3{0.9f, 0.2f, 0.3f}, {0.5f, 0.2f, 1}, {0, 0.2f, 0.9f}, {-0.4f, 0.2f, 0.8f},
             {1, 0.2f, -0.4f}, {1.4f, 0.2f, 0.5f}, {1.75f, 0.2f, 0.3f}, {0.5f, 0.2f, 1.55f},
             {-0.8f, 0.2f, 0.4f}, {1, 0.2f, -0.95f}})
    {
        SCOPED_TRACE(ToText(place));
        EmptyRoom room;
        const Rigidbody* apple = room.Put("small/apple", place);
        EXPECT_TRUE(room.Grab(room.Right, apple));
        // The second lets the arm settle, so that what still moves afterwards is jitter and not
        // the end of the reach.
        room.Seconds(1);
        EXPECT_LT(Distance(room.At(apple), room.Hand()), 0.3f);
        EXPECT_LT(apple->Velocity().Length(), 0.1f) << "it jitters";
    }
}

TEST_P(HandsBy, GrabOnFloorWallsAndCeilingAndStayThere)
{
    const Vec3 onShelf{-1.1f, 2.95f, 2.77f};
    for (const auto& [man, place] : {
             std::pair{Lying{{0, 0.01f, 0}, Vec3::Forward, Vec3::Up}, Vec3{1.1f, 0.3f, 0.5f}},
             {{{-1.4f, 1.8f, 2.99f}, Vec3::Up, Vec3::Back}, onShelf}, // The shelf is nearer.
             {{{3.99f, 1, 0}, Vec3::Down, Vec3::Left}, {3.3f, 0.3f, 0.3f}},
             {{{-1.2f, 3.99f, 2.2f}, Vec3::Right, Vec3::Down}, onShelf},
         })
    {
        SCOPED_TRACE(ToText(man.up));
        EmptyRoom room(GetParam());
        // He is laid down before the duck is put, so that he already hangs there when it falls
        // into place.
        room.Lay(man.point, man.forward, man.up);
        const Rigidbody* duck = room.Put("small/duck", place);
        EXPECT_TRUE(room.Grab(room.Right, duck));
        room.Seconds(2);
        EXPECT_LT(Distance(room.At(duck), room.Hand()), 0.4f);
        EXPECT_LT(duck->Velocity().Length(), 0.1f) << "it jitters";
        // This is how far his chest stands off the surface. On the ceiling at 3.99 m, a chest at
        // 3.7 m gives 0.29 and passes, and one at 3.3 m gives 0.69 and fails.
        EXPECT_LT(Dot(room.Chest() - man.point, man.up), 0.5f) << "he has come off";
    }
}

TEST_P(HandsBy, TakeAThingFromItsShelfOrTableAndGetAwayWithIt)
{
    for (const bool isOnShelf : {true, false}) {
        SCOPED_TRACE(isOnShelf ? "shelf" : "table");
        EmptyRoom room(GetParam());
        if (isOnShelf)
            room.Lay({-1, 2, 2.99f}, Vec3::Up, Vec3::Back);
        else
            room.Put("large/table", {0.5f, 0, 1.2f}, 180);
        const Rigidbody* duck =
            room.Put("small/duck", isOnShelf ? Vec3{-0.7f, 2.95f, 2.8f} : Vec3{0.5f, 1.15f, 0.85f});
        ASSERT_TRUE(room.Grab(room.Right, duck));
        // Taken after the grab, so the 1.5 m he has to get away are counted from where he first
        // held the duck. A hand that is stuck behind the board would keep him from it.
        const Vec3 place = room.At(duck);
        const auto isAway = [&] { return Distance(room.At(duck), place) > 1.5f; };
        EXPECT_TRUE(room.Crawl({-0.5f, -1}, {-2.5f, 0, -1}, isAway, 8)) << "he has grabbed through the board";
    }
}

TEST(Hands, TakeWhatLiesBesideHimAndNothingThroughATable)
{
    EmptyRoom room;
    room.Put("large/table", {0.3f, 0, 0.4f}, 180);
    // The teapot stands on the table while the can lies on the floor beside it. He isn't steered,
    // so the choice is his own.
    room.Put("middling/teapot", {0.45f, 1.1f, 0.4f});
    const Rigidbody* can = room.Put("small/can", {1.5f, 0.2f, 0.4f});
    room.Hold(room.Right, 2.5f);
    EXPECT_TRUE(room.Hands().HasPicked(can));
}

TEST(Hands, TakeWhatLiesBeforeHimFirst)
{
    EmptyRoom room;
    // From the middle of the room the apple is 0.97 m away and the duck 1.55 m, so distance alone
    // would speak for the apple, which lies farther back.
    room.Put("small/apple", {0.8f, 0.2f, -0.55f});
    const Rigidbody* duck = room.Put("small/duck", {0.4f, 0.2f, 1.5f});
    room.Hold(room.Right, 2.5f);
    EXPECT_TRUE(room.Hands().HasPicked(duck));
}

TEST(Hands, TakeAnotherThingThanTheOtherHandHolds)
{
    EmptyRoom room;
    const Rigidbody* apple = room.Put("small/apple", {0.9f, 0.2f, 0.4f});
    ASSERT_TRUE(room.Grab(room.Right, apple));
    // The duck comes in only once the apple is held, so it can't get in the way of the first grab,
    // and the left hand then has both to choose from.
    const Rigidbody* duck = room.Put("small/duck", {-1, 0.2f, 0.9f});
    room.Hold(room.Left, 2.5f);
    EXPECT_TRUE(room.Hands().HasPicked(duck));
}

TEST(Hands, TakeWhatLiesBesideHimAtATapAndLetGoAtTheNext)
{
    for (const Controls controls : {Controls::Pad, Controls::Keys})
        for (const Vec3 place : {Vec3{0.9f, 0.2f, 0.4f}, {0.4f, 0.2f, 1.3f}, {1.5f, 0.2f, 0.3f}}) {
            SCOPED_TRACE(testing::PrintToString(controls) + ToText(place));
            EmptyRoom room(controls);
            const Rigidbody* duck = room.Put("small/duck", place);
            const auto hasIt = [&] { return room.Hands().HasPicked(duck); };
            room.Hold(room.Right, 0.1f);
            EXPECT_TRUE(room.Until(hasIt, 2.5f));
            room.Seconds(0.5f);
            room.Hold(room.Right, 0.1f);
            // Until ends at once if the duck is still in the hand, so this fails both when he
            // hasn't let go and when he lets go but takes it again within 2.5 s.
            EXPECT_FALSE(room.Until(hasIt, 2.5f)) << "it is taken again";
        }
}

TEST(Hands, LetGoAtATapThoughThePicturesComeSlowly)
{
    EmptyRoom room(Controls::Keys, 10);
    Rigidbody* duck = room.Put("small/duck", {0.9f, 0.2f, 0.4f});
    int kept = 0;
    for (int i = 0; i < 10; ++i) {
        duck->Position(room.Hand() + Vec3::Up * 0.25f);
        room.Frames(2);
        // Attached directly, so that each round starts from a full hand and tests nothing but the
        // letting go.
        room.PickerOf(room.Right).attacher->Attach(duck);
        room.Seconds(1);
        // At ten pictures a second, three frames lie between down and up, so the tap is seen as
        // far longer than a quick one and must still count as a tap.
        PlayGame::Play("- {frame: 1, key: E, state: down}\n- {frame: 4, key: E, state: up}"); // 0.2 to 0.4 s.
        room.Seconds(1);
        kept += room.Hands().HasPicked(duck);
        // A duck he has kept is counted once and doesn't carry over into the next round.
        room.Hands().DropAll();
    }
    EXPECT_EQ(kept, 0);
}

TEST(Hands, KeepWhatThePlayerTapsForAgainAndAgain)
{
    EmptyRoom room(Controls::Keys);
    const Rigidbody* duck = room.Put("small/duck", {0.9f, 0.2f, 0.4f});
    // The 20 is a reading of the game clock and not a span from here. If the duck is never taken,
    // the loop ends there and the last check fails.
    while (!room.Hands().HasPicked(duck) && Time::Now() < 20)
        room.Hold(room.Right, 0.1f);
    // This tap follows at once upon the one that got him the duck. After a pause, as in the test
    // of the second tap above, it would mean letting go.
    room.Hold(room.Right, 0.1f);
    EXPECT_TRUE(room.Hands().HasPicked(duck));
}

TEST(Hands, TearNoFurnitureLooseAtATap)
{
    EmptyRoom room(Controls::Keys);
    const Rigidbody* sofa = room.Put("large/sofa", {1.6f, 0, 0.6f}, -90);
    room.Hold(room.Right, 0.1f);
    EXPECT_FALSE(room.Until([&] { return room.Hands().HasPicked(sofa); }, 2.5f));
    // Shows that the sofa was within reach all along, without which the check before it would
    // prove nothing.
    EXPECT_TRUE(room.Grab(room.Right, sofa)) << "it isn't in reach";
}

TEST(Hands, GoByTheKeysThoughTheMouseIsTouchedMeanwhile)
{
    EmptyRoom room(Controls::Keys);
    const Rigidbody* duck = room.Put("small/duck", {0.9f, 0.2f, 0.4f});
    const Rigidbody* can = room.Put("small/can", {1.2f, 0.2f, -0.5f});
    room.PointAt(room.At(can));
    room.Press(room.Right);
    // The pointer already lies over the can and now moves by five pixels while the key is down. If
    // that made the mouse count, the hand would go for the can.
    room.PointAt(Input::MousePosition() + Vec2{5, 0});
    room.Until([&] { return room.PickerOf(room.Right).PickedRigidbody(); }, 2.5f);
    EXPECT_TRUE(room.Hands().HasPicked(duck));
}

TEST_P(HandsBy, CarryOneThingEachUpTheWallAndDropThemThere)
{
    EmptyRoom room(GetParam());
    room.Find("Window")->Active(false); // Its sill would catch the apple.
    const Rigidbody* apple = room.Put("small/apple", {0.9f, 0.2f, 0.4f});
    const Rigidbody* teddy = room.Put("middling/teddy", {-1, 0.3f, 0.4f});
    ASSERT_TRUE(room.Grab(room.Right, apple));
    ASSERT_TRUE(room.Grab(room.Left, teddy));
    float fastest = 0;
    // Gathers the highest speed of the apple and of his chest each time it is asked, so it covers
    // the climb alone and not the seconds after. The teddy's speed isn't looked at.
    const auto isUp = [&] {
        fastest =
            std::max({fastest, apple->Velocity().Length(), room.Body().chestRigidbody->Velocity().Length()});
        return room.Chest().y > 2.1f;
    };
    EXPECT_TRUE(room.Crawl({0, 1}, {0.3f, 3.3f, 3}, isUp, 11));
    EXPECT_LT(fastest, 4.5f) << "something is flung";
    // Both things now hang from him without his climbing, which shows whether their weight draws
    // him off the wall in time.
    room.Seconds(3);
    EXPECT_GT(room.Chest().y, 1.8f) << "they pull him off the wall";
    EXPECT_GT(std::min(room.At(apple).y, room.At(teddy).y), 1.2f);
    // A tap of one hand's button must empty that hand alone.
    room.Hold(room.Right, 0.1f);
    EXPECT_FALSE(room.Hands().HasPicked(apple));
    EXPECT_TRUE(room.Hands().HasPicked(teddy));
    // It may have come to lie on him.
    EXPECT_TRUE(room.Crawl(
        {0, -1}, Vec3::Zero, [&] { return room.At(apple).y < 0.3f; }, 10));
}

TEST(Hands, CarryWhatTheyHoldNeitherBeforeHisFaceNorBehindHimAsHeCrossesThePicture)
{
    for (const auto hand : {EmptyRoom::Right, EmptyRoom::Left})
        for (const float way : {1.0f, -1.0f}) {
            const float side = hand == EmptyRoom::Right ? 1 : -1;
            SCOPED_TRACE(way == side ? "on the side of the lens" : "on the far side");
            EmptyRoom room;
            const Rigidbody* teddy = room.Put("middling/teddy", {side, 0.3f, 0.4f});
            ASSERT_TRUE(room.Grab(hand, teddy));
            const game::GameEntity& held = *game::GameEntity::GetFrom(teddy);
            const auto gaze = room.Man().GetBelow<game::PlayerHeadYawToCamera>();
            int frames = 0, covering = 0, hidden = 0;
            room.Crawl(
                {way, 0}, {},
                [&] {
                    // The camera moves along with him, so the lens is read anew in each frame.
                    const Vec3 lens = Camera::Main()->transform->Position(), middle = room.At(teddy);
                    const auto isHidden = [&](Vec3 feature) {
                        return game::Scenery::SurfaceOf(held, gaze->AsDrawn(feature), lens).has_value();
                    };
                    ++frames;
                    // One hidden feature is let pass; a frame counts once two or more lie behind
                    // the thing as seen from the lens.
                    covering += std::ranges::count_if(gaze->features, isHidden) > 1;
                    // Not only his palm is before it.
                    const Vec3 aside = Camera::Main()->transform->Right() * 0.12f;
                    hidden += std::ranges::all_of(
                        std::array{middle - aside, middle, middle + aside}, [&](Vec3 point) {
                            // Asks along the ray from the lens to the point and no farther than
                            // the point. All three points, spread over 0.24 m, have to be behind
                            // him for the frame to count.
                            return game::Scenery::IsBehindHim(
                                {lens, (point - lens).Normalized()}, Distance(lens, point));
                        });
                    // Ends the crawl before the side walls, which stand 4 m from the middle, on
                    // whichever side he goes.
                    return std::abs(room.Chest().x) > 2.5f;
                },
                6);
            // The bounds are whole-number divisions: of 200 frames at most 9 may be covered and at
            // most 32 hidden. Under 20 frames the first bound is 0, and the test fails even with
            // none covered.
            EXPECT_LT(covering, frames / 20) << "of " << frames << " frames";
            EXPECT_LT(hidden, frames / 6) << "of " << frames << " frames";
        }
}

TEST(Hands, KeepWhatTheyCarryOffHisFaceAlsoAsHeCrawlsAwayAtAnAngle)
{
    EmptyRoom room;
    const Rigidbody* sun = room.Put("given/sun", {1, 0.3f, 0.4f});
    ASSERT_TRUE(room.Grab(room.Right, sun));
    const game::GameEntity& held = *game::GameEntity::GetFrom(sun);
    const auto gaze = room.Man().GetBelow<game::PlayerHeadYawToCamera>();
    int frames = 0, covering = 0;
    const Vec2 way{0.85f, 0.8f};
    // One second to get going, which isn't counted, as the hand still brings the thing from where
    // it was taken.
    room.Crawl(
        way, {}, [] { return false; }, 1);
    const auto look = [&] {
        const Vec3 lens = Camera::Main()->transform->Position();
        const auto isHidden = [&](Vec3 feature) {
            return game::Scenery::SurfaceOf(held, gaze->AsDrawn(feature), lens).has_value();
        };
        ++frames;
        covering += std::ranges::count_if(gaze->features, isHidden) > 1;
        // Returning false keeps the crawl going for its full time, so that all of its frames are
        // looked at.
        return false;
    };
    room.Crawl(way, {}, look, 2);
    EXPECT_LT(covering, frames / 2) << "of " << frames << " frames";
}

TEST(Hands, TurnTheFrontOfWhatTheyCarryToThePlayer)
{
    for (const std::string prop : {"middling/teddy", "given/dog", "given/sun"})
        for (const float yaw : {0.0f, 180.0f}) {
            SCOPED_TRACE(prop + (yaw > 0 ? " with its face to the player" : " with its back to the player"));
            EmptyRoom room;
            const Rigidbody* thing = room.Put(prop, {1, 0.3f, 0.4f}, yaw);
            ASSERT_TRUE(room.Grab(room.Right, thing));
            int frames = 0, shown = 0;
            const auto look = [&] {
                const Vec3 lens = Camera::Main()->transform->Position() - room.At(thing);
                ++frames;
                // Two things at once: the front faces the lens by less than a right angle, and the
                // thing stands no more than 60 degrees askew. A thing that shows its face upside
                // down doesn't count.
                shown += Angle(thing->Rotation() * Vec3::Forward, lens) < 90 &&
                    Angle(thing->Rotation() * Vec3::Up, Vec3::Up) < 60;
                return false;
            };
            room.Crawl(
                {1, 0}, {}, [] { return false; }, 1);
            room.Crawl({1, 0}, {}, look, 1);
            // No pause lies between the two crawls, so the frames in which he turns round are
            // counted too. That is part of why little more than half has to be good.
            room.Crawl({-1, 0}, {}, look, 3);
            EXPECT_GT(shown, frames * 0.55f) << "of " << frames << " frames";
        }
}

TEST(Hands, LieOnNoFaceOfWhatTheyCarryThoughTheyTookItThere)
{
    for (const std::string prop : {"middling/teddy", "given/dog"})
        for (const float way : {1.0f, -1.0f}) {
            SCOPED_TRACE(prop + (way > 0 ? " on the side of the lens" : " on the far side"));
            EmptyRoom room;
            const Rigidbody* thing = room.Put(prop, {0.4f, 0.3f, 1.2f}, 180);
            ASSERT_TRUE(room.Grab(room.Right, thing));
            room.Crawl(
                {way, 0}, {}, [] { return false; }, 2.5f);
            const Vec3 middle = room.At(thing);
            // Seen from the middle of the thing, the hand must be more than 80 degrees away from
            // the lens, so at its side or behind it. At 0 degrees it would lie right on the face
            // turned to the player.
            EXPECT_GT(Angle(room.Hand() - middle, Camera::Main()->transform->Position() - middle), 80);
        }
}

TEST(Hands, LieOnNoFaceOfWhatTheyCarryUpTheWall)
{
    for (const auto hand : {EmptyRoom::Right, EmptyRoom::Left}) {
        const float side = hand == EmptyRoom::Right ? 1 : -1;
        SCOPED_TRACE(side > 0 ? "on the right" : "on the left");
        EmptyRoom room;
        const Rigidbody* teddy = room.Put("middling/teddy", {side * 0.5f, 0.3f, 1.2f}, 180);
        ASSERT_TRUE(room.Grab(hand, teddy));
        int frames = 0, covered = 0;
        const auto look = [&] {
            ++frames;
            // A frame counts as bad once more than three tenths of the face are covered, so a few
            // fingers at its edge do no harm.
            covered += game::Scenery::ShareOfFaceCovered(
                           *game::GameEntity::GetFrom(teddy), Camera::Main()->transform->Position()) > 0.3f;
            return false;
        };
        // He first climbs until his chest is above 1 m. Only the 1.5 s after that are counted,
        // when he is on the wall.
        ASSERT_TRUE(room.Crawl(
            {0, 1}, {}, [&] { return room.Chest().y > 1; }, 8));
        room.Crawl({0, 1}, {}, look, 1.5f);
        EXPECT_LT(covered, frames / 4) << "of " << frames << " frames";
    }
}

TEST(Hands, CarrySlenderThingsByTheMiddleAndAcrossThePicture)
{
    for (const float way : {1.0f, -1.0f}) {
        SCOPED_TRACE(way > 0 ? "away from the lens" : "toward it");
        EmptyRoom room;
        const Rigidbody* umbrella = room.Put("middling/umbrella", {1, 0.6f, 0.4f});
        ASSERT_TRUE(room.Grab(room.Right, umbrella));
        int frames = 0, readable = 0;
        room.Crawl(
            {0, way}, {}, [] { return false; }, 1);
        room.Crawl(
            {0, way}, {},
            [&] {
                const Vec3 lens = Camera::Main()->transform->Position() - room.At(umbrella);
                const float angle = Angle(umbrella->Rotation() * Vec3::Up, lens);
                ++frames;
                // At 90 degrees the umbrella lies square across the line of sight, while at 0 or
                // 180 it would be seen end on. Up to 40 degrees either way from square still
                // counts as readable.
                readable += angle > 50 && angle < 130;
                return false;
            },
            2);
        EXPECT_GT(readable, frames * 0.8f) << "of " << frames << " frames";
        // The hand must also be near the body's own position, or he has it by one end.
        EXPECT_LT(Distance(room.Hand(), room.At(umbrella)), 0.3f);
    }
}

TEST(Hands, CloseRoundWhatTheyHoldAndOpenAgain)
{
    for (const auto& [hand, bone] :
        {std::pair{EmptyRoom::Right, "Fingers.R"}, {EmptyRoom::Left, "Fingers.L"}})
        for (const float ahead : {0.3f, 1.2f}) {
            SCOPED_TRACE(Strings::Format("{0}, {1} m ahead", bone, ahead));
            EmptyRoom room;
            const Rigidbody* apple =
                room.Put("small/apple", {hand == EmptyRoom::Right ? 0.9f : -0.9f, 0.2f, ahead});
            ASSERT_TRUE(room.Grab(hand, apple));
            room.Crawl(
                {1, 0}, {}, [] { return false; }, 2);
            const Transform& fingers = *framework::FindChildDeep(game::Player::Instance()->transform, bone);
            const Vec3 way = room.At(apple) - fingers.Position();
            const Vec3 flat = fingers.Parent()->Up();
            // The fingers must point at least 20 degrees nearer to the apple than an open hand
            // would. If the apple is 90 degrees off the direction of a flat hand, they have to be
            // within 70 degrees of it.
            EXPECT_LT(Angle(fingers.Up(), way), Angle(flat, way) - 20);
            room.Hold(hand, 0.1f);
            room.Seconds(1);
            // Once the tap has emptied the hand and a second has gone by, the fingers are in line
            // with their parent bone again, which is what open means here.
            EXPECT_LT(Angle(fingers.Up(), fingers.Parent()->Up()), 1);
        }
}

TEST(Hands, ComeOutFromUnderHisChinWithWhatTheyTookBeforeHim)
{
    for (const std::string prop : {"middling/teddy", "given/dog"})
        for (const auto hand : {EmptyRoom::Right, EmptyRoom::Left}) {
            const float side = hand == EmptyRoom::Right ? 1 : -1;
            SCOPED_TRACE(prop + (side > 0 ? " to the right" : " to the left"));
            EmptyRoom room;
            const Rigidbody* thing = room.Put(prop, {side * 0.1f, 0.3f, 1.1f}, 90);
            ASSERT_TRUE(room.Grab(hand, thing));
            // The first second brings the hand round. After it there is half a second more in
            // which the hand has to get 0.25 m nearer to the side of the lens than his chest, at
            // lower z.
            room.Crawl(
                {side, 0}, {}, [] { return false; }, 1);
            // He has turned that hand to the lens.
            EXPECT_TRUE(room.Crawl(
                {side, 0}, {}, [&] { return room.Hand(hand).z < room.Chest().z - 0.25f; }, 0.5f))
                << room.Hand(hand).z - room.Chest().z;
        }
}

TEST(Hands, TouchWhatTheyHold)
{
    EmptyRoom room;
    const Rigidbody* apple = room.Put("small/apple", {0.9f, 0.2f, 0.4f});
    ASSERT_TRUE(room.Grab(room.Right, apple));
    room.Seconds(1);
    constexpr float radius = 0.112f, halfPalm = 0.045f;
    // The limit is 0.112 + 0.045 + 0.01 = 0.167 m between the two middles, so at most a centimetre
    // of air. The sizes are written out here and have to follow the prop and the hand if those
    // change.
    EXPECT_LT(Distance(room.At(apple), room.Hand()), radius + halfPalm + 0.01f);
}

TEST_P(HandsBy, ReachWhereThePlayerPointsOnFloorWallAndCeiling)
{
    for (const Lying& man : {Lying{{0, 0.01f, 0}, Vec3::Forward, Vec3::Up},
             {{-2.2f, 1.2f, 2.99f}, Vec3::Up, Vec3::Back}, {{0, 3.99f, 0}, Vec3::Back, Vec3::Down}})
    {
        SCOPED_TRACE(ToText(man.up));
        EmptyRoom room(GetParam());
        room.Lay(man.point, man.forward, man.up);
        const Vec3 chest = room.Chest();
        // In line with his chest from left to right, but at the height and depth of his hand, so
        // that both sides are equally far for the pointer.
        const Vec3 middle{chest.x, room.Hand().y, room.Hand().z};
        room.Press(room.Right);
        float reached[2];
        for (const int side : {0, 1}) {
            // An empty hand follows a pointer only while that moves.
            for (const float end = Time::Now() + 1; Time::Now() < end;)
                room.Steer(
                    {side ? 1.0f : -1.0f, 0.1f * std::sin(Time::Now() * 20)}, middle + man.forward * 0.3f);
            reached[side] = room.Hand().x;
        }
        // The two readings are taken at the end of a second of steering to either side. The hand
        // has to sweep 0.9 m by itself, as the next check allows his chest to shift by less than
        // 0.6 m.
        EXPECT_GT(reached[1] - reached[0], 0.9f);
        EXPECT_LT(Distance(room.Chest(), chest), 0.6f) << "he walks, or falls";
    }
}

TEST(Hands, LetHimCrawlWhereTheyCannotFollowAPush)
{
    for (const Controls controls : {Controls::Pad, Controls::Keys})
        for (const bool isFull : {false, true}) {
            SCOPED_TRACE(testing::Message() << testing::PrintToString(controls) << isFull);
            EmptyRoom room(controls);
            if (isFull) {
                ASSERT_TRUE(room.Grab(room.Right, room.Put("small/duck", {0.9f, 0.2f, 0.4f})));
            }
            // The button stays down through all four pushes, so he has to crawl although the push
            // is first of all one for the hand.
            room.Press(room.Right);
            for (const Vec2 way : {Vec2{1, 0}, {1, 0}, {-1, 0}, {-1, 0}}) {
                const Vec3 chest = room.Chest();
                room.Steer(way);
                room.Seconds(1.5f);
                room.Steer({});
                room.Seconds(0.5f);
                // Multiplying by the push makes both directions count alike: 0.5 m to the left is
                // -0.5 times -1, so 0.5. Two pushes each way bring him back from the wall.
                EXPECT_GT((room.Chest() - chest).x * way.x, 0.3f);
            }
        }
}

TEST(Hands, TakeTheRugOnlyIfThePlayerInsists)
{
    EmptyRoom room;
    room.Lay({-0.5f, 0.04f, -0.3f}, Vec3::Back);
    const Rigidbody* rug = room.Get<Rigidbody>("Rug");
    // One second of holding must not be enough for the rug he lies on. Grab then shows that it can
    // be taken at all.
    room.Hold(room.Right, 1);
    EXPECT_FALSE(room.Hands().HasPicked(rug));
    EXPECT_TRUE(room.Grab(room.Right, rug));
}

TEST_P(HandsBy, TurnWhatTheyHold)
{
    EmptyRoom room(GetParam());
    const Rigidbody* block = room.Put("small/block_red", {0.9f, 0.3f, 0.4f});
    ASSERT_TRUE(room.Grab(room.Right, block));
    room.Press(room.Right);
    room.Seconds(1);
    const Quat before = block->Rotation();
    room.Hold(turns[static_cast<int>(GetParam())], 0.7f);
    room.Seconds(0.5f);
    // Turning for 0.7 s has to come to between 70 and 100 degrees. The half second before lets the
    // block come to rest, so that swinging isn't measured as turning.
    EXPECT_NEAR(Angle(block->Rotation(), before), 85, 15);
}

TEST_P(HandsBy, UpendWhatTheyHoldWhicheverWayItPoints)
{
    for (const auto& [tilt, yaw] : {std::pair{0, 0}, {90, 0}, {90, 90}, {90, 180}, {90, 40}, {90, 230}}) {
        SCOPED_TRACE(Strings::Format("tilted by {0}, turned by {1}", tilt, yaw));
        EmptyRoom room(GetParam());
        Rigidbody* can = room.Put("small/can", {0.8f, 0.3f, 0.4f}, static_cast<float>(yaw));
        // Replaces the rotation Put gave it. The tilt comes first and the yaw after it, so a can
        // tilted by 90 degrees lies down and the yaw says which way its top points.
        can->Rotation(
            Quat::Euler(0, static_cast<float>(yaw), 0) * Quat::Euler(static_cast<float>(tilt), 0, 0));
        ASSERT_TRUE(room.Grab(room.Right, can));
        room.Press(room.Right);
        room.Seconds(0.5f);
        room.Press(turns[static_cast<int>(GetParam())]);
        // For as long as a player needs to see it and to stop.
        float upsideDown = 0;
        // Has to be asked once a frame, as it adds up the frame times. One frame in which the can
        // isn't within 60 degrees of upside down sets the sum back to 0, so only an unbroken 0.4 s
        // counts, about 24 frames at 60 a second.
        const auto hasBeen = [&] {
            const bool isNow = Angle(can->Rotation() * Vec3::Up, Vec3::Down) < 60;
            upsideDown = isNow ? upsideDown + Time::Delta() : 0;
            return upsideDown > 0.4f;
        };
        EXPECT_TRUE(room.Until(hasBeen, 6));
    }
}

TEST_P(HandsBy, SetDownWhatTheyHoldSoThatItStaysThere)
{
    struct Row
    {
        const char* furniture; ///< None: the room's shelf.
        Vec3 at, place;
    };
    Eyes eyes;
    int stays = 0, tries = 0;
    // Five places by five kinds make 25 tries, of which 15 have to succeed. The place is the spot
    // on the top where the underside of the thing should come to stand.
    for (const Row& row : {
             Row{"middling/stool", {0.85f, 0, 0.4f}, {0.85f, 0.57f, 0.4f}},
             {"middling/stool", {0.5f, 0, 0.85f}, {0.5f, 0.57f, 0.85f}},
             {"large/table", {0.5f, 0, 1.3f}, {0.5f, 0.93f, 0.7f}},
             {"large/bed", {0.4f, 0, 1.3f}, {0.5f, 0.65f, 0.85f}},
             {nullptr, {}, {-0.7f, 2.82f, 2.75f}},
         })
        for (const char* kind : {"small/apple", "small/mug", "small/can", "small/duck", "middling/teddy"}) {
            EmptyRoom room(GetParam());
            room.Find("Rug")->Active(false); // On its edge a stool stands askew.
            const Rigidbody* furniture = row.furniture ? room.Put(row.furniture, row.at, 90) : nullptr;
            if (!furniture)
                room.Lay({-1, 2, 2.99f}, Vec3::Up, Vec3::Back);
            // The thing starts away from the furniture, or at the other end of the shelf, so that
            // it has to be carried.
            const Rigidbody* thing =
                room.Put(kind, furniture ? Vec3{0.95f, 0.2f, -0.35f} : Vec3{-0.4f, 2.95f, 2.8f});
            ASSERT_EQ(room.Reach(room.Right, thing), thing) << kind;
            room.Seconds(1);
            room.Press(room.Right);
            if (GetParam() == Controls::Mouse) {
                // Some hold the thing itself over the place.
                const float height =
                    tries % 2 ? thing->GetAbove<game::GameEntity>()->GetBoundsSafely().extents.y : 0;
                // In odd tries the pointer is raised by half the height of the thing, to where its
                // middle would be. As a row has five kinds, each kind changes its way from one row
                // to the next.
                room.PointAt(row.place + Vec3::Up * height);
                room.Seconds(5);
            } else {
                // The player looks, pushes for 0.3 to 0.5 s and looks again, for up to 8 s. Each
                // push has its own error, so he zigzags to the place and may also run out of time.
                for (const float end = Time::Now() + 8;
                     Time::Now() < end && !eyes.SeeItThere(*thing, row.place);) {
                    room.Steer(eyes.WayTo(*thing, row.place));
                    room.Seconds(eyes.chance.Range(0.3f, 0.5f));
                }
                room.Steer({});
            }
            room.Release(room.Right);
            room.Seconds(0.5f);
            // Letting go of the button has only ended the steering of the hand; it is this tap
            // that drops the thing.
            room.Hold(room.Right, 0.1f);
            room.Until([&] { return !room.Hands().HasPicked(thing); }, 4);
            room.Seconds(3);
            const bool stands = !furniture || Angle(furniture->Rotation() * Vec3::Up, Vec3::Up) < 15;
            // A thing on the floor is too low: with a stool's place at 0.57 m it has to be above
            // 0.52 m. How far it has moved sideways isn't asked, but furniture that has tipped by
            // 15 degrees spoils the try.
            const bool isThere =
                !room.Hands().HasPicked(thing) && stands && room.At(thing).y > row.place.y - 0.05f;
            stays += isThere;
            ++tries;
        }
    std::printf("set down, still there: %d of %d\n", stays, tries);
    EXPECT_GE(stays, 15);
}

TEST_P(HandsBy, DragFurniture)
{
    EmptyRoom room(GetParam());
    room.Lay({0, 0.01f, 0}, Vec3::Left);
    const Rigidbody* armchair = room.Put("large/armchair", {-0.3f, 0, 1.6f});
    ASSERT_TRUE(room.Grab(room.Right, armchair));
    // Read after the grab, so that a shift while he took hold doesn't count toward the metre he
    // has to drag it.
    const Vec3 before = room.At(armchair);
    const auto hasMoved = [&] { return Distance(room.At(armchair), before) > 1; };
    EXPECT_TRUE(room.Crawl({-0.7f, -0.7f}, {-3, 0, -1.8f}, hasMoved, 6));
    // It must have been dragged and not carried, so its height may grow by less than 0.3 m.
    EXPECT_LT(room.At(armchair).y, before.y + 0.3f);
}

TEST(MouseAlone, DraggedAcrossTheStoolToTheAppleHisHandTakesTheApple)
{
    for (const float seconds : {0.3f, 1.0f, 2.0f}) {
        SCOPED_TRACE(seconds);
        EmptyRoom room(Controls::Mouse);
        room.Put("middling/stool", {1.05f, 0, 0.65f});
        const Rigidbody* apple = room.Put("small/apple", {1.6f, 0.2f, 0.75f});
        room.Press(room.Right);
        const Vec3 hand = room.Hand();
        // The step shrinks as the drag gets slower: at 2 s it is 0.05, which makes about 20 stops,
        // and at 0.3 s only three or four. The slow ones leave the pointer over the stool for
        // longest.
        for (float way = 0; way < 1; way += 0.1f / seconds)
            room.PointAt(Lerp(hand, room.At(apple), way));
        EXPECT_TRUE(room.Grab(room.Right, apple));
    }
}

TEST(MouseAlone, BesideHisHandADragMeansTheHandAndAClickWhatLiesThere)
{
    EmptyRoom room(Controls::Mouse);
    Rigidbody* apple = room.Put("small/apple", {0, 0.2f, 2});
    int dragged = 0, sent = 0, tries = 0;
    for (const Vec3 forward : {Vec3::Forward, Vec3::Left, Vec3{1, 0, 0.5f}})
        for (const float distance : {0.25f, 0.32f, 0.4f})
            for (const float turn : {-50.0f, 0.0f, 50.0f}) {
                ++tries;
                for (const bool isClick : {false, true}) {
                    room.Lay({0, 0.01f, 0}, forward);
                    const Vec3 outward = ProjectOnPlane(room.Hand() - room.Chest(), Vec3::Up).Normalized();
                    apple->Position(room.Hand() + outward * 0.8f + Vec3::Up * 0.1f);
                    room.Seconds(0.7f);
                    const Transform& view = *Camera::Main()->transform;
                    const Vec3 onScreen = ProjectOnPlane(outward, view.Forward()).Normalized();
                    // The pointer is set beside the hand as the player sees it: `turn` swings the
                    // outward direction round the line of sight, and `distance` is measured square
                    // to that line. So it isn't on the hand itself in any of the 27 tries.
                    room.PointAt(room.Hand() + Quat::AngleAxis(turn, view.Forward()) * onScreen * distance);
                    room.Press("mouse: 0");
                    if (isClick) {
                        room.Press("mouse: 0", false);
                        // A click there has to send him on his way, which shows as a target
                        // position being set. The button is already up by now.
                        sent +=
                            room.Man().GetBelow<game::PlayerInputDriveCar>()->MouseTargetPositionEnabled();
                        continue;
                    }
                    // The same press, now followed by a move to the apple, has to lead the hand
                    // instead.
                    room.PointAt(room.At(apple));
                    dragged += room.Until([&] { return room.Hands().HasPicked(apple); }, 4);
                    room.Press("mouse: 0", false);
                    // The next turn sets the apple down elsewhere by its position, for which no
                    // hand may still hold it.
                    room.Hands().DropAll();
                }
            }
    std::printf("beside his hand: dragged %d, sent %d of %d\n", dragged, sent, tries);
    EXPECT_GE(dragged, tries - 5); // Sometimes his head or a foot is nearer.
    EXPECT_GE(sent, tries - 4);
}

TEST(MouseAlone, DraggedToWhatIsOutOfReachHisHandTakesNothingElseAndHeGoesThere)
{
    const Vec3 onShelf{-0.7f, 2.95f, 2.8f};
    int taken = 0;
    for (const auto& [place, from, isHeld] :
        {std::tuple{onShelf, Vec3{-1, 0.01f, 1.2f}, true}, {onShelf, {0.8f, 0.01f, 1}, false},
            {{3, 0.2f, 2}, {-1, 0.01f, 0}, true}, {{-3, 0.2f, -1}, {0.5f, 0.01f, 0.5f}, false}})
    {
        SCOPED_TRACE(ToText(place) + " from " + ToText(from));
        EmptyRoom room(Controls::Mouse);
        const Rigidbody* apple = room.Put("small/apple", place);
        // The lamp and the can stand near where he starts, within easier reach than the apple, to
        // tempt the hand.
        room.Put("large/lamp", from + Vec3{0.9f, 0, 0.2f});
        room.Put("small/can", from + Vec3{-0.8f, 0.2f, 0.5f});
        room.Lay(from, Vec3::Forward);
        room.Press(room.Right);
        room.PointAt(room.At(apple));
        // In two of the four tries the button comes up once the pointer is over the apple, and he
        // has to go there all the same.
        if (!isHeld)
            room.Release(room.Right);
        const auto hasAny = [&] { return room.PickerOf(room.Right).PickedRigidbody(); };
        // Finding nothing in 12 s is let pass once in four tries, but whatever he does take has to
        // be the apple.
        if (room.Until(hasAny, 12)) {
            ++taken;
            EXPECT_EQ(hasAny(), apple);
        }
    }
    EXPECT_GE(taken, 3);
}

TEST(MouseAlone, HeGetsDownFromWhateverHeLiesOnToWhatHisHandIsDraggedTo)
{
    struct Row
    {
        const char* furniture;
        float height;
        Vec3 apple;
    };
    for (const Row& row : {Row{"large/armchair", 1, {1.2f, 0.2f, -0.5f}},
             {"large/armchair", 1, {0.2f, 0.2f, -0.7f}}, {"large/sofa", 1, {0.4f, 0.2f, -0.6f}},
             {"large/table", 1, {1.1f, 0.2f, -0.5f}}, {"large/bed", 1, {0.3f, 0.2f, -0.9f}}})
        for (const Vec3 way : {Vec3::Left, Vec3::Forward}) {
            SCOPED_TRACE(std::string(row.furniture) + " " + ToText(row.apple) + ToText(way));
            EmptyRoom room(Controls::Mouse);
            room.Put(row.furniture, {0, 0, 1}, 180);
            // He is laid down above the furniture, on his side of the room's middle, and the apple
            // lies on the floor before it, so he can't reach it without climbing down.
            room.Lay({0, row.height, 1}, way);
            const Rigidbody* apple = room.Put("small/apple", row.apple);
            const auto hand = room.HandFor(room.At(apple));
            room.Press(hand);
            room.PointAt(room.At(apple));
            EXPECT_TRUE(room.Until([&] { return room.Hands().HasPicked(apple); }, 8));
        }
}

TEST(MouseAlone, HeldOverABareWallHisHandGoesThereAndToNothingElse)
{
    for (const float side : {-1.0f, 1.0f}) {
        SCOPED_TRACE(side);
        EmptyRoom room(Controls::Mouse);
        room.Find("Window")->Active(false);
        // The lamp stands on the side away from the pointer, where the hand would have to turn
        // back to take it.
        room.Put("large/lamp", {-side * 0.9f, 0, 1.6f});
        room.Lay({0, 1.4f, 2.99f}, Vec3::Up, Vec3::Back);
        const auto hand = room.HandFor(room.Chest() + Vec3::Right * side);
        const Vec3 place = room.Hand(hand) + Vec3::Right * side * 0.6f;
        room.Press(hand);
        room.PointAt(place);
        room.Seconds(2);
        // Multiplied by `side`, the distance counts outward on either side, so the same bound
        // serves both hands.
        EXPECT_GT((room.Hand(hand).x - room.Chest().x) * side, 0.4f);
        EXPECT_FALSE(room.PickerOf(hand).PickedRigidbody());
    }
}

TEST(MouseAlone, FromAfarHisHandTakesTheAppleFromTheStool)
{
    int taken = 0;
    for (const Vec3 stool :
        {Vec3{2, 0, 0.5f}, {1.5f, 0, 2}, {-2.2f, 0, 1}, {2.4f, 0, -1.2f}, {-1.8f, 0, -1.4f}, {0.3f, 0, 2.2f}})
    {
        SCOPED_TRACE(ToText(stool));
        EmptyRoom room(Controls::Mouse);
        room.Put("middling/stool", stool);
        const Rigidbody* apple = room.Put("small/apple", stool + Vec3::Up * 0.8f);
        const auto hand = room.HandFor(stool);
        room.Press(hand);
        room.PointAt(room.At(apple));
        // Each try has 10 s to crawl there and take the apple, with the pointer set once and the
        // button held. One of the six may fail.
        taken += room.Until([&] { return room.Hands().HasPicked(apple); }, 10);
    }
    EXPECT_GE(taken, 5);
}

TEST(MouseAlone, WithWhatHisHandWasLedToHeStaysThereThoughThePictureHasMoved)
{
    EmptyRoom room(Controls::Mouse);
    const Vec3 place{3, 0.2f, 1};
    const Rigidbody* apple = room.Put("small/apple", place);
    room.Lay({-2.5f, 0.01f, 0}, Vec3::Right);
    room.Press(room.Right);
    room.PointAt(room.At(apple));
    ASSERT_TRUE(room.Until([&] { return room.Hands().HasPicked(apple); }, 12));
    // Neither pointer nor button changes from here on. The camera has followed him, so the still
    // pointer now lies over another place, and he must not carry the apple after it.
    room.Seconds(4);
    EXPECT_LT(Distance(room.At(apple), place), 0.9f);
}

TEST(MouseAlone, AClickOnWhatHeHoldsMakesHimLetGo)
{
    for (const char* prop : {"middling/teddy", "small/duck"}) {
        SCOPED_TRACE(prop);
        EmptyRoom room(Controls::Mouse);
        const Rigidbody* thing = room.Put(prop, {0.9f, 0.2f, 0.4f});
        ASSERT_TRUE(room.Grab(room.Right, thing));
        // The second lets the thing come to rest in the hand, so that it is still under the
        // pointer when the click comes.
        room.Seconds(1);
        room.PointAt(room.At(thing));
        room.Hold("mouse: 0", 0.1f);
        room.Seconds(0.5f);
        EXPECT_FALSE(room.Hands().HasPicked(thing));
    }
}

TEST(MouseAlone, AClickOnWhatHeHoldsMakesHimLetGoThoughHisOtherHandLiesBehindIt)
{
    for (const char* prop : {"small/can", "middling/teddy"})
        for (const auto& [way, hand] :
            {std::pair{Vec3::Left, HisPlayer::Left}, std::pair{Vec3::Right, HisPlayer::Right}})
        {
            SCOPED_TRACE(std::string(prop) + ToText(way));
            EmptyRoom room(Controls::Mouse);
            room.Put("large/bed", {0, 0, 0.8f}, 180);
            room.Lay({0, 0.7f, 0.8f}, way);
            Rigidbody* thing = room.Put(prop, {2.5f, 0.3f, -1});
            // The thing was put far off and is now moved above the chosen hand and attached, so
            // that nothing depends on whether he could reach it from the bed.
            thing->Position(room.Hand(hand) + Vec3::Up * 0.25f);
            room.Frames(2);
            room.PickerOf(hand).attacher->Attach(thing);
            room.Seconds(2);
            room.PointAt(room.At(thing));
            room.Hold("mouse: 0", 0.1f);
            // The short limit shows that the click itself has done it.
            EXPECT_TRUE(room.Until([&] { return !room.Hands().HasPicked(thing); }, 0.7f));
        }
}

TEST(MouseAlone, HisHandIsMarkedUnderThePointerButNotOnceKeysAreUsed)
{
    EmptyRoom room(Controls::Mouse);
    const auto mouse = room.Man().GetBelow<game::PlayerInputActionByMouse>();
    room.PointAt(room.Hand());
    EXPECT_EQ(mouse->MouseHoverInput(), &mouse->handRightInput);
    room.Hold("key: R", 0.1f);
    // The pointer hasn't moved off the hand; the key press alone has to take the mark away.
    EXPECT_NE(mouse->MouseHoverInput(), &mouse->handRightInput);
}

TEST(MouseAlone, HeGoesWhereAFullHandIsHeld)
{
    for (const Vec3 goal : {Vec3{2.8f, 0, 1}, {-2.6f, 0, -1}, {1.6f, 0, 2}}) {
        SCOPED_TRACE(ToText(goal));
        EmptyRoom room(Controls::Mouse);
        const Rigidbody* apple = room.Put("small/apple", {0.9f, 0.2f, 0.4f});
        ASSERT_TRUE(room.Grab(room.Right, apple));
        room.Press(room.Right);
        room.PointAt(goal);
        EXPECT_TRUE(room.Until([&] { return Distance(room.At(apple), goal) < 0.7f; }, 8));
        room.Seconds(2);
        // The bound is a little wider than the one for arriving, 0.8 m against 0.7 m, as the thing
        // may still swing. What counts is that he neither goes on nor drops it.
        EXPECT_LT(Distance(room.At(apple), goal), 0.8f);
        EXPECT_TRUE(room.Hands().HasPicked(apple));
    }
}

TEST(MouseAlone, HeStaysWhileAStillPointerHoldsAThingUp)
{
    // Near to him, and far up the walls.
    for (const Vec3 aside :
        {Vec3{0.2f, 1.2f, 0}, {-0.6f, 0.9f, 0}, {0.5f, 0.9f, 0}, {-3, 2.5f, 0}, {0, 3, 0}, {3, 2, 0}})
    {
        SCOPED_TRACE(ToText(aside));
        EmptyRoom room(Controls::Mouse);
        ASSERT_TRUE(room.Grab(room.Right, room.Put("small/apple", {0.6f, 0.2f, 0.6f})));
        room.Press(room.Right);
        room.PointAt(room.Chest() + aside);
        // In this time he may still shift to hold the thing where the pointer is. Only what he
        // moves in the 8 s after it is held against him.
        room.Seconds(1.5f);
        const Vec3 chest = room.Chest();
        room.Seconds(8);
        EXPECT_LT(Distance(room.Chest(), chest), 0.4f);
    }
}

TEST(MouseAlone, WhatHeDragsOverTheFloorLiesWhereThePointerLetGoOfIt)
{
    for (const char* thing : {"middling/teddy", "small/duck", "middling/umbrella"})
        for (const auto& [aside, seconds] : {std::pair{Vec3{0.6f, 0, 0.8f}, 3.0f},
                 {Vec3{-0.7f, 0, 0.9f}, 3.0f}, {Vec3{2, 0, 1}, 9.0f}, {Vec3{-1.8f, 0, -0.6f}, 9.0f}})
        {
            SCOPED_TRACE(thing + ToText(aside));
            EmptyRoom room(Controls::Mouse);
            const Rigidbody* prop = room.Put(thing, {0.5f, 0.3f, 0.7f});
            ASSERT_TRUE(room.Grab(room.Right, prop));
            // The height is taken out, so the pointer means a spot on the floor. The two farther
            // spots get 9 s instead of 3, as he has to crawl there.
            const Vec3 place = ProjectOnPlane(room.Chest() + aside, Vec3::Up);
            room.Press(room.Right);
            room.PointAt(place);
            room.Seconds(seconds);
            room.Release(room.Right);
            room.Seconds(1);
            // The release before has left the thing in his hand, so a click on the hand is needed
            // to drop it.
            room.PointAt(room.Hand());
            room.Hold("mouse: 0", 0.1f);
            room.Seconds(1);
            EXPECT_FALSE(room.Hands().HasPicked(prop));
            const Bounds box = game::GameEntity::GetFrom(prop)->GetBoundsSafely();
            // Measured from the middle of its box and along the floor only, as the things differ
            // in height and the umbrella's own position needn't be its middle.
            EXPECT_LT(ProjectOnPlane(box.center - place, Vec3::Up).Length(), 0.35f);
        }
}

TEST(MouseAlone, AStillPointerGoesOnMeaningOnePlaceThoughThePictureMoves)
{
    for (const Vec3 goal : {Vec3{3.95f, 2.3f, -1}, {-3.95f, 2, 0.5f}, {1, 2.5f, 2.95f}, {-3, 0, -2}}) {
        SCOPED_TRACE(ToText(goal));
        EmptyRoom room(Controls::Mouse);
        // The press lands on bare floor, so that no hand, foot or head is meant by it and the drag
        // steers him as a whole.
        room.PointAt(room.Chest() + Vec3{0, -0.2f, -1.2f}); // On the floor beside him.
        room.Press("mouse: 0");
        room.PointAt(goal);
        // The pointer was put over the goal once and stays there on the screen while the camera
        // moves. After 12 s his head must be at the goal first meant, and in the 5 s after that he
        // must rest.
        room.Seconds(12);
        EXPECT_LT(Distance(room.At(room.Body().headRigidbody), goal), 0.7f);
        const Vec3 chest = room.Chest();
        room.Seconds(5);
        EXPECT_LT(Distance(room.Chest(), chest), 0.1f);
    }
}

TEST(MouseAlone, HeDoesNotGoAfterABallOverWhichAThingIsHeldUp)
{
    for (const float far : {1.2f, 1.6f, 2.0f}) {
        SCOPED_TRACE(far);
        EmptyRoom room(Controls::Mouse);
        ASSERT_TRUE(room.Grab(room.Right, room.Put("small/apple", {0.6f, 0.2f, 0.6f})));
        Rigidbody* ball = room.Put("middling/ball", {0.4f, 0.3f, far});
        room.Press(room.Right);
        // The pointer lies just above the middle of the ball, so that the apple is held up over
        // it.
        room.PointAt(room.At(ball) + Vec3::Up * 0.23f);
        room.Seconds(1.5f);
        const Vec3 chest = room.Chest();
        // The ball leaves only after he has settled, so any move of his chest from here on would
        // be him going after it.
        ball->Velocity({-2, 0, 0});
        room.Seconds(6);
        EXPECT_LT(Distance(room.Chest(), chest), 0.4f);
    }
}

TEST(MouseAlone, AClickOnWhatLiesAtHisEmptyHandMeansThatAndNotTheHand)
{
    for (const double framesPerSecond : {60, 12})
        for (const float angle : {0.0f, 90.0f, 180.0f, 270.0f}) {
            SCOPED_TRACE(testing::Message() << angle << " at " << framesPerSecond);
            EmptyRoom room(Controls::Mouse, framesPerSecond);
            // The block lies 0.2 m from the middle of his palm, once on each of its four sides, so
            // close that the click could as well mean the hand.
            const Vec3 place = room.Hand() + Quat::Euler(0, angle, 0) * Vec3::Forward * 0.2f;
            const Rigidbody* block = room.Put("small/block_red", {place.x, 0.15f, place.z});
            room.Seconds(0.5f);
            room.PointAt(room.At(block));
            room.Hold("mouse: 0", 0.15f);
            EXPECT_TRUE(room.Until([&] { return room.Hands().HasPicked(block); }, 5));
        }
}

TEST(MouseAlone, SeenFromBehindHisBodyIsWhereHisHandsAreDraggedFrom)
{
    int taken = 0;
    for (int i = 0; i < 6; ++i) {
        EmptyRoom room(Controls::Mouse);
        // The six tries turn him from -20 to 20 degrees in steps of 8, while the apple changes
        // sides.
        room.Lay({0, 0.01f, 0}, Quat::Euler(0, static_cast<float>(i) * 8 - 20, 0) * Vec3::Forward);
        const Rigidbody* apple = room.Put("small/apple", {i % 2 ? 0.9f : -0.9f, 0.2f, 0.9f});
        room.Seconds(0.5f);
        // A point a quarter of a metre from his chest toward the side of the lens, so the press
        // lands on his body and on neither hand.
        room.PointAt(room.Chest() - Vec3{0, 0, 0.25f});
        room.Press("mouse: 0");
        room.PointAt(room.At(apple));
        taken += room.Until([&] { return room.Hands().HasPicked(apple); }, 4);
        room.Press("mouse: 0", false);
    }
    EXPECT_GE(taken, 5);
}

TEST(MouseAlone, HeStaysWhileWhatHeHoldsIsTurned)
{
    EmptyRoom room(Controls::Mouse);
    ASSERT_TRUE(room.Grab(room.Right, room.Put("small/apple", {0.9f, 0.2f, 0.4f})));
    const Vec3 chest = room.Chest();
    room.Press(room.Right);
    room.Press("mouse: 1");
    // With the hand's button alone, a pointer this far off would make him go there, as in the test
    // of the full hand. With the second button down it must only turn the apple.
    room.PointAt({2.8f, 0, 1});
    EXPECT_FALSE(room.Until([&] { return Distance(room.Chest(), chest) > 0.7f; }, 4));
}

TEST(MouseAlone, WavingBeforeTheSofaHeStaysWhereHeIs)
{
    EmptyRoom room(Controls::Mouse);
    const Rigidbody* sofa = room.Put("large/sofa", {0, 0, 2.4f}, 180);
    room.Lay({0, 0.01f, -1.2f}, Vec3::Forward);
    const Vec3 chest = room.Chest();
    room.Press(room.Right);
    // The pointer jumps 1.6 m to and fro 24 times with the button down. Neither the distance nor
    // the sofa under the pointer may draw him there.
    for (int i = 0; i < 24; ++i)
        room.PointAt(room.At(sofa) + Vec3::Right * (i % 2 ? 0.8f : -0.8f));
    EXPECT_LT(Distance(room.Chest(), chest), 0.5f);
    EXPECT_FALSE(room.Hands().HasPicked(sofa));
}

TEST(MouseAlone, WavedAboutHisHandTakesNoFurnitureThoughTheButtonIsLetGoOfThere)
{
    enum Way
    {
        AlongIt,
        ToItAndBack,
        InCircles,
        StraightToIt
    };
    int dragged = 0;
    for (const char* kind : {"large/sofa", "large/armchair", "large/table"})
        for (const Way way : {AlongIt, ToItAndBack, InCircles, StraightToIt}) {
            SCOPED_TRACE(std::string(kind) + " " + std::to_string(way));
            EmptyRoom room(Controls::Mouse);
            const Rigidbody* thing = room.Put(kind, {0, 0, 1.7f}, 180);
            room.Lay({0, 0.01f, -0.5f}, Vec3::Forward);
            const auto hand = room.HandFor(room.At(thing));
            const Vec3 middle = room.At(thing), palm = room.Hand(hand);
            room.Press(hand);
            // The last place matters, as the button is let go of there. With 17 moves the last i
            // is 16: along the thing that is 0.8 m to its left, to and back ends on its middle,
            // and the circle, at 45 degrees a step, ends where it began after two rounds. The
            // straight way is the single move to the middle.
            for (int i = 0; i < (way == StraightToIt ? 1 : 17); ++i)
                room.PointAt(way == AlongIt ? middle + Vec3::Right * (i % 2 ? 0.8f : -0.8f)
                        : way == InCircles
                        ? Lerp(palm, middle, 0.6f) + Quat::Euler(0, 0, i * 45.0f) * Vec3::Right * 0.7f
                        : i % 2 ? palm
                                : middle);
            room.Release(hand);
            room.Seconds(4);
            const bool isTaken = room.Hands().HasPicked(thing);
            if (way == StraightToIt)
                dragged += isTaken;
            else
                EXPECT_FALSE(isTaken);
        }
    // The straight drag shows that he would take the furniture if it were meant; without it, a
    // hand that never takes any would pass all the rest.
    EXPECT_GE(dragged, 2);
}

TEST(MouseAlone, ACrossOverWhatHeCannotGetTellsSo)
{
    for (const bool isInReach : {true, false}) {
        EmptyRoom room(Controls::Mouse);
        Rigidbody* apple = room.Put("small/apple", {2.4f, 0.2f, 1});
        if (!isInReach) { // No way leads there.
            apple->Kinematic(true);
            // Kinematic, so it stays hanging in the air away from walls and floor instead of
            // falling to where he could get it.
            apple->Position({1, 2, -1});
            room.Seconds(0.2f);
        }
        room.Press(room.Right);
        room.PointAt(room.At(apple));
        room.Release(room.Right);
        const SceneObject* sign = room.Find("In vain");
        // Until tells whether the cross came up within 12 s, so for the apple in reach the test
        // waits all that time to see that it doesn't.
        EXPECT_EQ(room.Until([&] { return sign->Active(); }, 12), !isInReach);
        EXPECT_TRUE(room.Until([&] { return !sign->Active(); }, 3));
    }
}

TEST(MouseAlone, ACrossAlsoTellsThatAClickedThingIsOutOfReachOrNoHandIsFree)
{
    for (const bool isFull : {true, false}) {
        EmptyRoom room(Controls::Mouse);
        for (const auto hand : {room.Right, room.Left})
            if (isFull) {
                // Each hand gets an apple right before it, so that none is free for the can.
                const Rigidbody* apple = room.Put("small/apple", room.Hand(hand) + Vec3::Forward * 0.3f);
                ASSERT_TRUE(room.Grab(hand, apple));
            }
        Rigidbody* can = room.Put("small/can", {2, 0.2f, 1});
        room.PointAt(room.At(can));
        room.Hold("mouse: 0", 0.1f);
        if (!isFull) { // Somebody carries it off.
            can->Kinematic(true);
            can->Position({1, 2, -1});
        }
        const SceneObject* sign = room.Find("In vain");
        // With both hands full the answer is known at the click, so 0.3 s is enough. Otherwise he
        // first sets out and has to find that he can't get the can, for which he has 22 s.
        EXPECT_TRUE(room.Until([&] { return sign->Active(); }, isFull ? 0.3f : 22)) << isFull;
        EXPECT_TRUE(room.Until([&] { return !sign->Active(); }, 3)) << isFull;
    }
}

TEST(MouseAlone, WithOneHandHeDragsFurnitureOverTheFloorAndLiftsNone)
{
    for (const Vec3 goal : {Vec3{0, 1.5f, 1}, {0, 3, 2.9f}}) {
        SCOPED_TRACE(ToText(goal));
        EmptyRoom room(Controls::Mouse);
        const Rigidbody* armchair = room.Put("large/armchair", {0, 0, 1.9f}, 180);
        ASSERT_TRUE(room.Grab(room.Right, armchair));
        room.Press(room.Right);
        room.PointAt(goal);
        const auto isLifted = [&] {
            // The lowest point of its box decides, so a chair that is tipped but still has a foot
            // on the floor isn't lifted.
            return game::GameEntity::GetFrom(armchair)->GetBoundsSafely().Min().y > 0.08f;
        };
        EXPECT_FALSE(room.Until(isLifted, 5));
    }
}

TEST(MouseAlone, HeNodsOffWhenHisHeadIsHeldAndNotWhatIsSeenBesideIt)
{
    for (const bool isBeside : {true, false}) {
        EmptyRoom room(Controls::Mouse);
        // The pointer is 0.35 m above his head or right on it, and both are held for the same 3 s,
        // so that the place alone makes the difference.
        room.PointAt(room.At(room.Body().headRigidbody) + Vec3::Up * (isBeside ? 0.35f : 0));
        room.Hold("mouse: 0", 3);
        EXPECT_EQ(room.Man().IsExhausted(), !isBeside);
    }
}

TEST(MouseAlone, HisHeadLeadsHimWhereItIsDragged)
{
    EmptyRoom room(Controls::Mouse);
    const Vec3 place = room.At(room.Put("middling/cushion", {2, 0.2f, 1}));
    room.Press(room.Sleep);
    room.PointAt(place);
    const auto isThere = [&] { return Distance(room.At(room.Body().headRigidbody), place) < 0.6f; };
    EXPECT_TRUE(room.Until(isThere, 6));
    // The button held here is the one for sleep; as the pointer leads his head away, he must not
    // nod off meanwhile.
    EXPECT_FALSE(room.Man().IsExhausted());
}

TEST(MouseAlone, HeStopsWhereHeWasSent)
{
    for (const auto& [goal, isHeld] :
        {std::pair{Vec3{-2, 0, 1.5f}, false}, {{0, 1.8f, 3}, false}, {{2, 0, 0}, true}})
    {
        SCOPED_TRACE(ToText(goal));
        EmptyRoom room(Controls::Mouse);
        room.PointAt(goal);
        room.Press("mouse: 0");
        // Sets the button to up or leaves it down, so that one loop covers both a click and a held
        // button.
        room.Press("mouse: 0", isHeld);
        // The pointer is put on the goal again and again, as the camera moves with him and would
        // otherwise slide the goal from under it.
        for (const float end = Time::Now() + 9; Time::Now() < end;)
            room.PointAt(goal);
        EXPECT_LT(Distance(room.Man().Position(), goal), 0.6f);
        EXPECT_TRUE(room.Man().IsIdle());
    }
}

TEST(MouseAlone, HeGetsDownFromTableAndShelfToWhereHeWasSent)
{
    const Vec3 goal{1.9f, 0, 0.8f};
    for (const bool isOnShelf : {false, true}) {
        SCOPED_TRACE(isOnShelf ? "shelf" : "table");
        EmptyRoom room(Controls::Mouse);
        if (!isOnShelf)
            room.Put("large/table", {0, 0, 0.8f}, 180);
        room.Lay(isOnShelf ? Vec3{-1, 2.75f, 2.8f} : Vec3{0, 0.94f, 0.8f}, Vec3::Right);
        const auto isThere = [&] { return Distance(room.Man().Position(), goal) < 0.6f; };
        EXPECT_TRUE(room.Crawl({}, goal, isThere, 25));
        // Arriving isn't enough: the second after it shows that he comes to rest there.
        room.Seconds(1);
        EXPECT_TRUE(room.Man().IsIdle());
    }
}

TEST(MouseAlone, SentOntoTheTableFromAnySideHeStaysOnItsTop)
{
    for (const Vec3 start : {Vec3{1.6f, 0, 0.2f}, {0, 0, 2.2f}, {-1.8f, 0, 0.8f}, {0.3f, 0, -0.6f}})
        for (const Vec3 goal : {Vec3{0, 0.925f, 0.8f}, {0.7f, 0.925f, 0.8f}}) {
            SCOPED_TRACE(ToText(start) + " to " + ToText(goal));
            EmptyRoom room(Controls::Mouse);
            room.Put("large/table", {0, 0, 0.8f});
            room.Lay(start, Vec3::Forward);
            room.PointAt({1, 0, 1}); // So that he is steered by mouse.
            const auto input = room.Man().GetBelow<game::PlayerInputDriveCar>();
            // The goal is set directly, as a click on the table could mean the table itself. He is
            // then waited for until the goal is cleared, which is when he has finished.
            input->SetMouseTargetPosition(goal);
            EXPECT_TRUE(room.Until([&] { return !input->MouseTargetPositionEnabled(); }, 15));
            room.Seconds(1);
            // The top is at 0.925 m, so a chest above 1 m can't belong to someone who lies on the
            // floor beside it.
            EXPECT_GT(room.Chest().y, 1);
        }
}

TEST(MouseAlone, SentToAThingHeDoesNotPushItAway)
{
    for (const char* prop : {"small/can", "middling/stool", "middling/crate"}) {
        SCOPED_TRACE(prop);
        EmptyRoom room(Controls::Mouse);
        const Rigidbody* thing = room.Put(prop, {2, 0, 0.2f});
        const Vec3 place = room.At(thing);
        room.PointAt(place);
        room.Man().GetBelow<game::PlayerInputActionByMouse>()->moveInput.GoToPointer(); // A click takes it.
        EXPECT_TRUE(room.Until([&] { return Distance(room.Chest(), place) < 0.8f; }, 5));
        room.Seconds(4);
        // He comes within 0.8 m of the thing and then has 4 s to rest there, in which it may shift
        // by less than 0.4 m.
        EXPECT_LT(Distance(room.At(thing), place), 0.4f);
        EXPECT_TRUE(room.Man().IsIdle());
    }
}

TEST(MouseAlone, ClickedWhatNothingBumpsIntoIsTouched)
{
    int touched = 0, tries = 0;
    for (const float distance : {1.2f, 1.9f, 2.6f})
        for (const float angle : {20.0f, 85.0f, 150.0f, 215.0f, 280.0f, 345.0f}) {
            const Vec3 place = Quat::Euler(0, angle, 0) * Vec3::Forward * distance;
            // Leaves out places too near to the walls. At 2.6 m, the angles of 20 and 345 degrees
            // give z = 2.44 and 2.51 and are skipped, which leaves 16 of the 18 tries.
            if (std::abs(place.z) > 2.4f)
                continue;
            EmptyRoom room(Controls::Mouse);
            const auto* source =
                static_cast<Template*>(Assets::Find("bosses/collect/bunny", TypeOf<Template>()));
            const Ref<SceneObject> bunny = Instantiate(source->Root(), place, Quat());
            room.Seconds(1);
            ++tries;
            // Being touched removes the bunny, and the reference then turns empty, which ends the
            // crawl.
            touched += room.Crawl(
                {}, place + Vec3::Up * 0.5f, [&] { return !bunny; }, 8);
        }
    std::printf("bunnies touched: %d of %d\n", touched, tries);
    EXPECT_GE(touched, tries - 1);
}

TEST(MouseAlone, HeGoesAllTheWayRoundToTheOtherSideOfTheRoom)
{
    const Vec3 floor{0.5f, 0, 0.5f}, ceiling{0.5f, 4, 0.5f};
    for (const bool isGoingUp : {true, false}) {
        SCOPED_TRACE(isGoingUp);
        EmptyRoom room(Controls::Mouse);
        room.Lay(isGoingUp ? floor : ceiling, Vec3::Forward, isGoingUp ? Vec3::Up : Vec3::Down);
        room.PointAt({1, 0, 1}); // So that he is steered by mouse.
        // The goal is straight above or below where he starts, so he can get there only by way of
        // a wall.
        const Vec3 goal = isGoingUp ? ceiling : floor;
        room.Man().GetBelow<game::PlayerInputDriveCar>()->SetMouseTargetPosition(goal);
        EXPECT_TRUE(room.Until([&] { return Distance(room.Man().Position(), goal) < 0.6f; }, 25));
    }
}

TEST(MouseAlone, HeStopsWhereThereIsNoWay)
{
    EmptyRoom room(Controls::Mouse);
    room.PointAt({1, 0, 1}); // So that he is steered by mouse.
    const auto input = room.Man().GetBelow<game::PlayerInputDriveCar>();
    input->SetMouseTargetPosition({1.5f, 1.5f, 0}); // Nearer to the floor than to the ceiling.
    room.Seconds(0.5f);
    // He has to set out first; else a goal that was refused at once would pass as one he gave up
    // on.
    EXPECT_FALSE(room.Man().IsIdle());
    EXPECT_TRUE(room.Until([&] { return !input->MouseTargetPositionEnabled(); }, 15));
    room.Seconds(1);
    EXPECT_TRUE(room.Man().IsIdle());
}

TEST(MouseAlone, WhereHeWasSentIsForgottenWhenThePlayerLosesHoldOfHim)
{
    // Two ways of losing hold of him: he is moved elsewhere, or control is taken from him and
    // given back within the same frame.
    const auto move = [] { EmptyRoom::Man().Teleporter()->TeleportTo({-2, 0, 1}, {}); };
    const auto stop = [] {
        EmptyRoom::Man().Controllable(false);
        EmptyRoom::Man().Controllable(true);
    };
    for (const std::function<void()>& event : {std::function<void()>(move), std::function<void()>(stop)})
        for (const bool isHeld : {false, true}) {
            SCOPED_TRACE(isHeld);
            EmptyRoom room(Controls::Mouse);
            room.PointAt({2.5f, 0, -1});
            room.Press("mouse: 0");
            room.Press("mouse: 0", isHeld);
            room.Seconds(0.5f);
            EXPECT_FALSE(room.Man().IsIdle());
            event();
            // After this second he must neither be on his way nor drift, for two seconds, even if
            // the button is still down.
            room.Seconds(1);
            const Vec3 place = room.Chest();
            room.Seconds(2);
            EXPECT_TRUE(room.Man().IsIdle());
            EXPECT_LT(Distance(room.Chest(), place), 0.1f);

            // The button has to be up before it can be clicked again. The pointer hasn't moved, so
            // this also shows that only the old order was forgotten and a new one is taken.
            room.Press("mouse: 0", false);
            room.Hold("mouse: 0", 0.1f);
            room.Seconds(1);
            EXPECT_FALSE(room.Man().IsIdle()) << "he is sent there anew";
        }
}

TEST_P(FeetBy, SendTheBallAcrossTheRoom)
{
    for (const Vec3 place : {Vec3{1.1f, 0.3f, -1}, {-1.2f, 0.3f, 0}, {0.9f, 0.3f, -0.1f}}) {
        SCOPED_TRACE(ToText(place));
        EmptyRoom room(GetParam());
        const Rigidbody* ball = room.Put("middling/ball", place);
        ASSERT_TRUE(room.Kick(ball, 0.1f));
        float way = 0;
        for (int frame = 0; frame < 180; ++frame) {
            const Vec3 before = room.At(ball);
            room.Frames();
            // Adds up the path frame by frame, so bouncing off a wall doesn't take back what the
            // ball has covered. The straight distance could end up far smaller than 5 m.
            way += Distance(before, room.At(ball));
        }
        EXPECT_GT(way, 5);
    }
}

TEST(MouseAlone, DraggedToABallAcrossTheRoomHisFootKicksItThere)
{
    int kicked = 0, tries = 0;
    for (const Vec3 place : {Vec3{2.6f, 0.3f, 0.5f}, {-2.6f, 0.3f, -0.5f}, {0.4f, 0.3f, 2.2f},
             {2, 0.3f, 1.6f}, {-2.2f, 0.3f, 1.6f}, {1.9f, 0.3f, -1.2f}})
    {
        EmptyRoom room(Controls::Mouse);
        const Rigidbody* ball = room.Put("middling/ball", place);
        bool hasHit = false;
        const EventToken token = room.Man().FeetController()->KickHitFxSpawned.Add([&](auto*, const auto&) {
            // The event tells of any hit, so the ball is asked for by name of its entity; a kick
            // against something else on the way doesn't count.
            hasHit |= room.Man().FeetController()->IsKicking(game::GameEntity::GetFrom(ball));
        });
        room.Press(room.Foot, room.At(ball));
        // The press has picked the foot with the ball in view, and moving the pointer there makes
        // a drag of it.
        room.PointAt(room.At(ball));
        room.Until([&] { return hasHit; }, 10);
        room.Release(room.Foot);
        ++tries;
        kicked += hasHit;
    }
    std::printf("kicked from afar: %d of %d\n", kicked, tries);
    EXPECT_GE(kicked, tries - 1);
}

TEST(Feet, KickAtATapHoweverSlowTheGameRunsButLessHard)
{
    for (const double framesPerSecond : {60.0, 15.0, 5.0})
        for (const Vec3 place : {Vec3{0.5f, 0.3f, -1.2f}, {-0.7f, 0.3f, -0.8f}}) {
            SCOPED_TRACE(Strings::Format("{0} a second, {1}", framesPerSecond, ToText(place)));
            // The first is the speed after a tap and the second after a held key; `isHeld` serves
            // as the index.
            float speeds[2] = {};
            for (const bool isHeld : {false, true}) {
                EmptyRoom room(Controls::Keys, framesPerSecond);
                const Rigidbody* ball = room.Put("middling/ball", place);
                // In the tap, down and up fall in the same frame, the shortest press there can be.
                // At 5 frames a second it must be seen as well as at 60.
                room.Play(isHeld ? "- {frame: 1, key: F, state: down}"
                                 : "- {frame: 1, key: F, state: down}\n- {frame: 1, key: F, state: up}");
                // Keeps the highest speed and returns false, so the full 1.5 s are watched and a
                // later peak isn't missed.
                const auto fastest = [&, &speed = speeds[isHeld]] {
                    speed = std::max(speed, ball->Velocity().Length());
                    return false;
                };
                room.Until(fastest, 1.5f);
            }
            EXPECT_GT(speeds[0], 1.5f);
            EXPECT_LT(speeds[0], speeds[1]);
        }
}

TEST_P(FeetBy, BarelyMoveTheSofa)
{
    EmptyRoom room(GetParam());
    const Rigidbody* sofa = room.Put("large/sofa", {0.3f, 0, -1.8f});
    const Vec3 before = room.At(sofa);
    ASSERT_TRUE(room.Kick(sofa, 2));
    // The kick has to be felt, if only by half a centimetre, so a kick that does nothing fails as
    // well as one that flings the sofa.
    EXPECT_GT(Distance(room.At(sofa), before), 0.005f);
    EXPECT_LT(Distance(room.At(sofa), before), 0.3f);
}

TEST(Sneeze, HurtsWhatLivesOnEverySideOnce)
{
    EmptyRoom room;
    std::vector<game::Life*> moths;
    for (const Vec3 side : {Vec3::Forward, Vec3::Back, Vec3::Left, Vec3::Right}) {
        SceneObject* moth = SceneObject::Make("Moth");
        moth->Layer(2); // No ground for the puffs.
        moth->transform->Position(room.Man().Position() + side * 1.3f + Vec3::Up * 0.3f);
        moth->Add<SphereCollider>()->Radius(0.1f);
        // Kinematic, so the moths hang where they are put and stay at 1.3 m whatever the sneeze
        // does to them.
        moth->Add<Rigidbody>()->Kinematic(true);
        moths.push_back(moth->Add<game::Life>());
    }
    room.Hold("key: X", 1);
    room.Seconds(1.5f);
    // Exactly one point must be gone from each. None would mean a side that is left out, and two
    // that one sneeze is counted twice.
    for (game::Life* moth : moths)
        EXPECT_EQ(moth->HitPoints()->MaxValue() - moth->HitPoints()->Value(), 1);
}

TEST(Teleporter, FindsRoomForHimBesideWhatIsInTheWay)
{
    EmptyRoom room;
    room.Man().Teleporter()->TeleportTo({2, 0, 1}, {});
    room.Seconds(1);
    EXPECT_LT(Distance(room.Man().Position(), {2, 0, 1}), 0.3f);
    // This place is 0.1 m from the wall at x = -4, less than he needs, so he has to be shifted.
    // Every one of his bodies is then checked, since an arm could be outside while the chest is
    // within.
    room.Man().Teleporter()->TeleportTo({-3.9f, 0, 1}, {});
    room.Seconds(1);
    for (const Rigidbody* bone : room.Man().Body()->ChildRigidbodies())
        EXPECT_TRUE(room.IsInTheRoom(room.At(bone))) << bone->Name();
}

TEST(Feet, KickWhatLiesBeforeHimWhenTheyAreSteeredThere)
{
    int hits = 0;
    float along = 0;
    for (const Controls controls : {Controls::Pad, Controls::Keys})
        for (const float angle : {0.0f, 50.0f, -50.0f, 120.0f})
            for (const float distance : {0.8f, 1.0f, 1.2f}) {
                EmptyRoom room(controls);
                const Vec3 way = Quat::Euler(0, angle, 0) * room.Man().Walker()->Crawler()->DirForward(),
                           place = room.Chest() + way * distance;
                const Rigidbody* ball = room.Put("middling/ball", {place.x, 0.3f, place.z});
                room.Seconds(0.5f);
                bool hasHit = false;
                const EventToken token =
                    room.Man().FeetController()->KickHitFxSpawned.Add([&](auto*, const auto&) {
                        hasHit |= room.Man().FeetController()->IsKicking(game::GameEntity::GetFrom(ball));
                    });
                const auto seen = [](Vec3 point) { return Camera::Main()->WorldToScreen(point).XY(); };
                room.Press(room.Foot);
                // The push goes from his chest to the ball as seen on the screen, once, and isn't
                // corrected while the foot is under way.
                room.Steer((seen(room.At(ball)) - seen(room.Chest())).Normalized());
                room.Until([&] { return hasHit; }, 2);
                room.Steer({});
                room.Release(room.Foot);
                hits += hasHit;
                const Vec3 before = room.At(ball);
                room.Seconds(0.3f);
                // Adds 1 for a ball that flies just the way he was steered and -1 for one that
                // comes back. The mean is printed only; no check rests on it, as the count of hits
                // decides.
                along += Dot((room.At(ball) - before).Normalized(), way);
            }
    std::printf("kicked where he steers: %d of 24, along %.2f\n", hits, along / 24);
    EXPECT_GE(hits, 21);
}

TEST(Hands, LetWhatTheyHoldGlimmerOnlyWhileHeIsSteered)
{
    EmptyRoom room;
    Rigidbody* mug = room.Put("small/mug", room.Hand() + Vec3::Up * 0.3f);
    const auto layers = [drawn = mug->GetAbove<game::GameEntity>()->GetBelow<MeshRenderer>()] {
        return drawn->materials.size();
    };
    // Counted before the mug is in the hand, as a glimmer shows as one more material on its
    // renderer. It must go once he can't be steered, although he still holds the mug.
    const size_t bare = layers();
    room.PickerOf(room.Right).attacher->Attach(mug);
    room.Seconds(0.5f);
    EXPECT_EQ(layers(), bare + 1);
    room.Man().Controllable(false);
    room.Frames(2);
    EXPECT_EQ(layers(), bare);
}
