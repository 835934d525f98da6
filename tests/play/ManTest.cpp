/*
 * Plays the man as a whole: how he lies, crawls, sleeps and gets round, under or off what is in
 * his way. Most tests set up a room, put him on a surface, hold the stick for some seconds and
 * then look at where his bones are. The surfaces come from one table of places, so the same
 * behaviour can be asked for on floor, walls and ceiling. Time passes only when a test asks for
 * frames or seconds, and the stick stays as it was last set.
 */
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/rendering/Camera.h"
#include "game/player/body/PlayerBody.h"
#include "tests/pilots/EmptyRoom.h"

using namespace engine;

// A spot on a surface: up points away from the surface, and forward lies along it, at a right
// angle to up.
struct Place
{
    const char* name;
    Vec3 point, up, forward;
};
// The open side at negative z has no entry. The order counts, as one test picks the floor and the
// ceiling by index.
static const Place places[] = {{"floor", {0, 0, 0}, Vec3::Up, Vec3::Forward},
    {"back wall", {0, 2, 3}, Vec3::Back, Vec3::Up}, {"left wall", {-4, 2, 0}, Vec3::Right, Vec3::Up},
    {"right wall", {4, 2, 0}, Vec3::Left, Vec3::Up}, {"ceiling", {0, 4, 0}, Vec3::Down, Vec3::Forward}};

static void PutOn(const Place& place)
{
    // One centimetre off the surface, so that he doesn't start inside it. Forward comes before up
    // in this call, the other way round than in Place.
    PlayGame::PutMan(place.point + place.up * 0.01f, place.forward, place.up);
}

TEST(Man, LiesHeavyAndStillOnAnySurface)
{
    for (Vec3 down : {Vec3::Down, Vec3::Up, Vec3::Left, Vec3::Forward}) {
        SCOPED_TRACE(testing::Message() << down.x << " " << down.y << " " << down.z);
        TestGame game("- {template: player/man, name: Man}\n"
                      "- {name: Surface, components: [BoxCollider: {size: [10, 1, 10]}]}\n");
        const Quat onSurface = Quat::FromTo(Vec3::Down, down);
        game.Find("Man")->transform->PositionAndRotation(down * -0.02f, onSurface);
        // The box is 1 thick, so moving its centre by half of that along down puts its face
        // through the origin. The man starts 2 cm on the other side of that face.
        game.Find("Surface")->transform->PositionAndRotation(down * 0.5f, onSurface);

        const auto bodies = game.Find("Man")->GetAllBelow<Rigidbody>();
        const auto joints = game.Find("Man")->GetAllBelow<Joint>();
        // Every body but the root hangs on one joint. A bone without its joint would escape the
        // measuring of gaps below.
        ASSERT_EQ(bodies.size(), joints.size() + 1);
        float gap = 0, speed = 0;
        for (int frame = 0; frame < 300; ++frame) {
            game.Frames();
            // The widest gap of all 300 frames counts, so a joint that springs open for a moment
            // fails too. Speed is read only at the end, when he should have settled.
            for (const Joint* joint : joints)
                gap = std::max(gap, Distance(joint->AnchorWorld(), joint->ConnectedAnchorWorld()));
        }
        for (const Rigidbody* body : bodies) {
            speed = std::max(speed, body->Velocity().Length());
            // Below 0 means that the bone's centre is on his side of the surface and hasn't sunk
            // into it.
            EXPECT_LT(Dot(body->WorldCentreOfMass(), down), 0) << body->object->Name();
        }
        EXPECT_LT(gap, 0.02f);
        EXPECT_LT(speed, 0.05f);
    }
}

TEST(Man, CanBeTakenOutOfTheRoomAndPutBack)
{
    PlayGame game("playground");
    game.ClearAway();
    game.Stick({-1, 0});
    game.Seconds(9);
    game::Player* player = game::Player::Instance();
    const auto there = [player](bool value) {
        player->Controllable(value);
        player->IsPhysical(value);
        player->IsVisible(value);
    };
    // The stick is still held to the left all the while, so he should crawl on by himself once he
    // is back.
    there(false);
    game.Seconds(2);
    EXPECT_FALSE(player->IsPhysical());
    EXPECT_FALSE(game.Find("player skinned meshes")->Active());
    const Vec3 place = player->Position();
    there(true);
    game.Seconds(0.1f);
    const Rigidbody* head = player->Body()->headRigidbody;
    // He has to come back where he was taken out, give or take half a metre.
    EXPECT_LT(Distance(head->WorldCentreOfMass(), place), 0.5f);
    game.Seconds(2);
    EXPECT_GT(Distance(player->Position(), place), 0.5f) << "he doesn't go on";
}

TEST(Man, CrawlsUpTheWallOverTheCeilingAndDownAgain)
{
    PlayGame game("playground");
    game.ClearAway();
    game.Play("- {at: 0.5, key: A, state: down}");
    const Transform* chest = game.Find("Chest")->transform;
    std::vector<std::string> way;
    // 36 seconds at 60 frames each, with the key held from half a second on.
    for (int i = 0; i < 36 * 60; ++i) {
        game.Frames();
        const Vec3 at = chest->Position();
        // The first match wins, so a corner at x -3.8 and y 3.7 is ceiling, not left wall. The
        // stretches in between have no name, which keeps him from flickering between two surfaces
        // at a corner.
        const std::string place = at.y > 3.5f ? "ceiling"
            : at.x < -3.5f                    ? "left wall"
            : at.x > 3.5f                     ? "right wall"
            : at.y < 0.5f                     ? "floor"
                                              : "between";
        // Only a change of surface is noted, so one full round gives five entries, with the floor
        // first and last.
        if (place != "between" && (way.empty() || way.back() != place))
            way.push_back(place);
    }
    EXPECT_EQ(way, (std::vector<std::string>{"floor", "left wall", "ceiling", "right wall", "floor"}));
}

// Seconds until nothing of him moves any more but his nightcap.
static float SecondsToRest(PlayGame& game, float watched)
{
    constexpr int framesOfLook = 3; // Some bones tremble by less than a millimetre.
    const auto bodies = game.Find("Man")->GetAllBelow<Rigidbody>();
    std::vector<Vec3> before(bodies.size());
    float restless = 0;
    for (float seconds = 0; seconds < watched; seconds += framesOfLook / 60.0f) {
        for (size_t i = 0; i < bodies.size(); ++i)
            before[i] = bodies[i]->WorldCentreOfMass();
        game.Frames(framesOfLook);
        for (size_t i = 0; i < bodies.size(); ++i) {
            // Way over three frames times 20 gives metres per second. The limit of 0.05 is thus
            // 2.5 mm within one look.
            const float speed = Distance(bodies[i]->WorldCentreOfMass(), before[i]) * 60 / framesOfLook;
            // Overwritten at each restless look, so the end of the last one is returned: a twitch
            // after a calm spell counts, and 0 means that he was still from the start.
            if (speed > 0.05f && bodies[i]->object->Name() != "Nightcap")
                restless = seconds + framesOfLook / 60.0f;
        }
    }
    return restless;
}

static bool IsOnTheGround(const BoxCollider& limb)
{
    constexpr float gap = 0.03f;
    const Transform& bone = *limb.transform;
    const LayerMask ground = game::Player::Instance()->Walker()->Crawler()->groundHitMask;
    // The box grows by 6 cm in each direction, 3 cm to either side, so a limb that lies just above
    // the ground still counts as touching it.
    const auto touched = Physics::OverlapBox(
        bone.PointToWorld(limb.Centre()), limb.Size() + Vec3::One * (2 * gap), bone.Rotation(), {ground});
    return !touched.empty();
}

TEST(Man, LiesHeavyAndStillWithinASecondAfterTheStickIsLetGo)
{
    int stops = 0, good = 0;
    float seconds = 0;
    for (const Place& place : places) {
        if (place.up.z != 0)
            continue; // There is furniture at the back wall.
        PlayGame game("playground");
        game.ClearAway();
        PutOn(place);
        game.Seconds(1);
        const Transform* walker = game.Find("Walker")->transform;
        for (int i = 0; i < 8; ++i) {
            SCOPED_TRACE(testing::Message() << place.name << " " << i);
            // Steps of 135 degrees: 0, 135, 270, 45, 180, 315, 90, 225. All eight directions come
            // up once, and they largely cancel out.
            game.Stick(game.Direction(i * 3 * Pi / 4)); // Never far away.
            game.Seconds(1.5f + 0.2f * i);
            game.Stick({0, 0});
            game.Seconds(0.5f);
            const Vec3 stop = walker->Position();
            // The half second already waited is added, so a good stop may show its last movement
            // at most 0.5 seconds into this look.
            const float toRest = 0.5f + SecondsToRest(game, 1.5f);
            EXPECT_LT(Distance(walker->Position(), stop), 0.8f);
            EXPECT_LT(game.Get<Rigidbody>("Nightcap")->Velocity().Length(), 0.5f);
            bool isOnTheGround = true;
            for (const char* limb : {"Left hand", "Right hand", "Left foot", "Right foot"})
                isOnTheGround &= IsOnTheGround(*game.Get<BoxCollider>(limb));
            ++stops;
            good += toRest <= 1 && isOnTheGround;
            seconds += toRest;
        }
    }
    EXPECT_LT(seconds / stops, 0.75f);
    // Four places with eight stops each make 32, of which 29 must be good.
    EXPECT_GE(good, stops - 3); // Once in a while he rolls off his own arm.
}

TEST(Man, OpensHisEyesToCrawlAndFallsAsleepAgain)
{
    PlayGame game("playground");
    game.ClearAway();
    // Turns an angle such as 350 into -10, so that lids slightly past 0 don't read as closed.
    const auto lids = [&game] { return DeltaAngle(0, game.Find("Lid.L")->transform->LocalEulers().x); };
    game.Seconds(1);
    EXPECT_GT(lids(), 50);
    game.Stick({-1, 0});
    game.Seconds(2);
    EXPECT_LT(lids(), 5);
    game.Stick({});
    game.Seconds(3);
    EXPECT_LT(lids(), 50) << "too soon";
    game.Seconds(8);
    EXPECT_GT(lids(), 50);
}

TEST(Man, GoesWhereTheStickPointsOnTheScreen)
{
    for (const Place& place : places)
        for (int degrees = 0; degrees < 360; degrees += 45) { // From the top of the screen, clockwise.
            SCOPED_TRACE(testing::Message() << place.name << " " << degrees);
            PlayGame game("playground");
            game.ClearAway();
            const game::StickyWalker* walker = game::Player::Instance()->Walker();
            PutOn(place);
            // The camera comes after him, and the player turns it aside.
            game.Play("- {frame: 1, connect: 0}\n- {at: 2, pad: 0, axis: RightX, value: " +
                std::to_string(degrees / 45 % 3 - 1) + "}\n- {at: 3.5, pad: 0, axis: RightX, value: 0}");
            // By the script above, the camera stick is held at degrees / 45 % 3 - 1: at 0, 45 and
            // 90 degrees that is -1, 0 and 1, and then it starts over.
            game.Seconds(4);
            const Vec2 stick = game.Direction(degrees * Radians);
            game.Stick(stick);
            // He gets this time to turn towards the stick. Only the 0.4 seconds after it are
            // measured.
            game.Seconds(1.6f);
            const Vec3 start = walker->transform->Position();
            game.Seconds(0.4f);
            // Both points are seen through the camera as it stands now. Projecting the start
            // earlier would mix the camera's own movement into his way.
            const Vec3 from = Camera::Main()->WorldToViewport(start),
                       to = Camera::Main()->WorldToViewport(walker->transform->Position());
            // Ways into the depth look shorter than they are.
            const Vec2 way{(to.x - from.x) * Screen::Width() / Screen::Height(), to.y - from.y};
            // A cosine of 0.6 lets him stray up to about 53 degrees from the stick.
            EXPECT_GT(Dot(way.Normalized(), stick), 0.6f) << way.x << " " << way.y;
        }
}

// Past, over and under all that stands and lies about.
TEST(Man, FindsHisWayRoundTheFullRoomToEitherSide)
{
    for (const Vec2 stick : {Vec2{-1, 0}, Vec2{1, 0}}) {
        SCOPED_TRACE(testing::Message() << stick.x << " " << stick.y);
        PlayGame game("playground");
        game.Stick(stick);
        const Transform* chest = game.Find("Chest")->transform;
        int rounds = 0;
        bool wasAbove = false;
        for (int second = 0; second < 60; ++second) {
            game.Seconds(1);
            const float height = chest->Position().y;
            rounds += wasAbove && height < 1;
            // Remembers that he was above 3.5 until he comes below 1. Heights of 3.6, 2 and 0.5
            // make one round, while hovering about one limit adds none. The count above must come
            // first, as this line clears the flag it reads.
            wasAbove = height > 3.5f || (wasAbove && height >= 1);
        }
        EXPECT_GE(rounds, 1);
    }
}

TEST(Man, StopsAtTheOpenSideAndGoesOnAlongIt)
{
    PlayGame game("playground");
    game.ClearAway();
    const Transform* chest = game.Find("Chest")->transform;
    for (const Place& place : {places[0], places[4]}) {
        SCOPED_TRACE(place.name);
        game.PutMan(place.point + Vec3{0, 0, -1.5f}, Vec3::Back, place.up);
        game.Seconds(1);
        // On the floor this is down on the stick, on the ceiling up. Both lead him to the open
        // side at negative z.
        game.Stick({0, -place.up.y});
        game.Seconds(8);
        EXPECT_LT(chest->Position().z, -2);
        // Still close to the height of his surface, so he has neither dropped from the ceiling nor
        // climbed away.
        EXPECT_NEAR(chest->Position().y, place.point.y, 0.45f);
        const float x = chest->Position().x;
        game.Stick({0.7f, -0.7f * place.up.y});
        game.Seconds(4);
        EXPECT_GT(chest->Position().x, x + 1);
        // Let go here, or he would start at the next place with the stick still held.
        game.Stick({});
        game.Seconds(1);
    }
}

TEST(Man, GoesOverTheEdgeOfTheTableAndAlongItsUnderside)
{
    PlayGame game("playground");
    game.ClearAway("Table");
    game.PutMan({1.75f, 0.94f, 1}, Vec3::Right);
    game.Seconds(1);
    game.Stick({1, 0});
    const Rigidbody* chest = game.Get<Rigidbody>("Chest");
    // Starts beyond the limit checked at the end, so a man who never gets under the table fails.
    float farthestBelow = 3;
    for (int i = 0; i < 6 * 60; ++i) {
        game.Frames();
        const Vec3 at = chest->WorldCentreOfMass();
        ASSERT_GT(at.y, 0.35f) << "he has fallen off";
        if (at.y < 0.6f)
            farthestBelow = std::min(farthestBelow, at.x);
    }
    // He starts on top at 1.75 and crawls to the right, so below 1.3 he must have gone round the
    // edge and come back to the left underneath.
    EXPECT_LT(farthestBelow, 1.3f);
}

// Its rim is too small for him: he would stay there in a tangle, half behind the top.
TEST(Man, SinksToTheFloorWhereverAtATableHeStops)
{
    for (const Place& place : {Place{"left end", {-0.4f, 0.87f, 0.3f}, Vec3::Left, Vec3::Up},
             {"front", {0.6f, 0.87f, -0.25f}, Vec3::Back, Vec3::Up},
             {"back", {0.2f, 0.87f, 0.85f}, Vec3::Forward, Vec3::Up},
             {"underside", {0.6f, 0.74f, 0.3f}, Vec3::Down, Vec3::Right}})
    {
        SCOPED_TRACE(place.name);
        EmptyRoom room;
        room.Put("large/table", {0.6f, 0, 0.3f});
        // The stick is never touched in this room, so he has to let go of the table by himself.
        PutOn(place);
        room.Seconds(3);
        EXPECT_LT(room.Chest().y, 0.45f);
    }
}

TEST(Man, GetsOutFromUnderWhatIsTooHeavyToLift)
{
    for (const char* pinned : {"Right hand", "Left foot", "Hip"}) {
        PlayGame game("playground");
        game.ClearAway("Crate");
        game.PutMan({0, 0.05f, -1}, Vec3::Left);
        game.Seconds(2);
        // Taken after he has settled, as it serves both as the spot to drop the crate on and as
        // the start of the way he must get clear.
        const Vec3 place = game.Get<Rigidbody>(pinned)->WorldCentreOfMass();
        Rigidbody* crate = game.Get<Rigidbody>("Crate");
        crate->Mass(300);
        crate->transform->Position(place + Vec3::Up * 0.6f);
        game.Seconds(1);
        game.Stick({-1, 0});
        game.Seconds(12);
        EXPECT_GT(Distance(game.Get<Rigidbody>(pinned)->WorldCentreOfMass(), place), 2) << pinned;
        // However he got out, no bone may be left that passes through the crate.
        for (const Collider* bone : game.Find("Man")->GetAllBelow<Collider>())
            EXPECT_FALSE(Physics::IsIgnored(bone, crate->Colliders().front())) << pinned;
    }
}

TEST(Man, RollsOverWhenHeIsToCrawlFromHisBack)
{
    PlayGame game("playground");
    game.ClearAway();
    const Transform* chest = game.Find("Chest")->transform;
    const Vec3 pivot = chest->Position();
    // Half a turn of all bones about the chest keeps his pose and his joints together. A bone 0.1
    // below the chest ends up 0.1 above it, and the lift of 0.3 keeps him out of the floor.
    const Quat turn = Quat::AngleAxis(180, Vec3::Forward);
    for (Rigidbody* body : game.Find("Man")->GetAllBelow<Rigidbody>())
        body->transform->PositionAndRotation(
            pivot + turn * (body->Position() - pivot) + Vec3::Up * 0.3f, turn * body->Rotation());
    game.Seconds(2);
    // He must really lie on his back before the stick moves, or the last check would pass without
    // any rolling over.
    EXPECT_GT(chest->Forward().y, 0.5f); // His front.
    game.Stick({1, 0});
    game.Seconds(3);
    EXPECT_LT(chest->Forward().y, -0.7f);
}
