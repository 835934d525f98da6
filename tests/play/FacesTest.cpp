// While he is played, nothing lies over a face that looks at the player: no lamp, no box, no tag, no bubble.
#include "engine/core/Census.h"
#include "engine/core/SceneData.h"
#include "engine/frame/Standstill.h"
#include "engine/maths/Random.h"
#include "engine/meshes/Mesh.h"
#include "engine/meshes/MeshHolder.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Quality.h"
#include "engine/rendering/Renderers.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/hashtags/looks/PartHashtagPart.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/PlayerTeleporter.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "tests/pilots/EmptyRoom.h"
#include "tests/pilots/Foreigner.h"
#include "tests/pilots/Insister.h"

using namespace game;

namespace {

// One round face on the picture: the middle and radius are in world units, and the probe that is
// given a list of faces writes the result into seen. Until then a face passes for wholly seen.
struct Face
{
    std::string name;
    Vec3 middle;
    float radius;
    SceneObject* whose; ///< None for a mere place.
    float seen = 1;     ///< The share that reaches the player's eyes.
};

/// Which share of some faces is seen on the finished picture, with all that is drawn and written over it: a
/// disc in the place of each is white, then black, and something else covers it where that makes no
/// difference.
class FaceProbe
{
public:
    // Without a renderer there would be no picture to read back, so an offscreen one is begun if
    // none is at work. That happens once: later probes find the mode changed and leave it.
    FaceProbe()
    {
        if (Rendering::Current() == Rendering::Mode::Null)
            Rendering::Begin(Rendering::Mode::Offscreen);
        Quality::Level(0);
    }

    // Draws the scene twice with discs in place of the faces, fills in seen for each face, and
    // then puts the scene back. All discs share one paint and all owners are out of the picture,
    // so faces of one list don't count as cover for each other: a disc in front changes its colour
    // as well.
    void Look(std::vector<Face>& faces) const
    {
        std::vector<std::pair<Renderer*, ShadowCasting>> hidden;
        // The owner's own parts must not cover its disc, so they are reduced to their shadows,
        // which keeps the light on the scene as it was. This has to come before the discs are hung
        // below the same owners, or they would be hidden too.
        for (const Face& face : faces)
            if (face.whose)
                face.whose->EachBelow<Renderer>([&](Renderer& part) {
                    hidden.emplace_back(&part, part.shadowCasting);
                    part.shadowCasting = ShadowCasting::ShadowsOnly;
                });
        const Transform& eye = *Camera::Main()->transform;
        Material* paint = Material::Make("Unlit");
        std::vector<SceneObject*> discs;
        for (const Face& face : faces) {
            SceneObject* disc = discs.emplace_back(SceneObject::Make("Disc"));
            disc->transform->PositionAndRotation(face.middle, Quat::Look(face.middle - eye.Position()));
            // Doubled because the scale is that of the whole width: a radius of 0.13 gives a disc
            // 0.26 wide and 0.01 thick, with its thin side along the line of sight.
            disc->transform->LocalScale(Vec3{face.radius, face.radius, 0.005f} * 2);
            disc->Add<MeshHolder>()->mesh = Mesh::BuiltIn("sphere");
            disc->Add<MeshRenderer>()->materials = {paint};
            disc->SetParent(face.whose); // For which others make way.
        }
        const Image white = Draw(*paint, Color::White), black = Draw(*paint, Color::Black);
        for (Face& face : faces)
            face.seen = Share(face, white, black);
        std::ranges::for_each(discs, [](SceneObject* disc) { DestroyNow(disc); });
        DestroyNow(paint);
        // Backwards, because a renderer below two of the faces' owners is listed twice, the second
        // time as ShadowsOnly. The entry made first holds its real value and has to be written
        // last.
        for (size_t i = hidden.size(); i-- > 0;)
            hidden[i].first->shadowCasting = hidden[i].second;
    }

private:
    // Between the two calls nothing but the paint may change, since Share takes each difference
    // for a piece of the disc. Hence the standstill and a frame of no length.
    static Image Draw(Material& paint, Color color)
    {
        paint.Color(color);
        Standstill::isOn = Rendering::isScreenWatched = true;
        FrameLoop::Run(0);
        Standstill::isOn = Rendering::isScreenWatched = false;
        return Rendering::Read(nullptr, 0, 0, Screen::Width(), Screen::Height());
    }
    // The mean change of the pixels in the disc's place, from 0 for wholly covered to 1 for wholly
    // seen. Something half transparent over the face gives a value between.
    static float Share(const Face& face, const Image& white, const Image& black)
    {
        const Camera& camera = *Camera::Main();
        const Vec2 middle = camera.WorldToScreen(face.middle).XY();
        // The radius in pixels is found by projecting a second point, one face radius above the
        // middle as the camera sees it, so distance and lens are accounted for.
        const float radius =
            Distance(middle, camera.WorldToScreen(face.middle + camera.transform->Up() * face.radius).XY());
        float sum = 0;
        int count = 0;
        // Walks the square around the disc and keeps the pixels whose centres lie within 95
        // hundredths of the radius. With a radius of 20 those nearer than 19 count; the rim, where
        // disc and background mix, is left out.
        for (int y = int(middle.y - radius); y <= int(middle.y + radius); ++y)
            for (int x = int(middle.x - radius); x <= int(middle.x + radius); ++x)
                if (x >= 0 && y >= 0 && x < Screen::Width() && y < Screen::Height() &&
                    Distance({float(x) + 0.5f, float(y) + 0.5f}, middle) < radius * 0.95f)
                {
                    const size_t at = (size_t(y) * Screen::Width() + x) * 4;
                    // One channel of the four is enough, as the paint goes from white to black. A
                    // change of 200 or more counts as fully seen and one of 100 as half, which
                    // leaves room for a disc that doesn't reach pure white.
                    sum += std::min(std::abs(white.pixels[at + 1] - black.pixels[at + 1]) / 200.0f, 1.0f);
                    ++count;
                }
        // A disc without one pixel on the screen counts as seen, so it can't raise a complaint,
        // and nothing is divided by zero.
        return count > 0 ? sum / float(count) : 1;
    }
};

// Sums over all looks: the same face is counted anew at each look, and a covered one is in both
// numbers of its pair. The keys of the map say whose face it was and what lay over it.
struct Tally
{
    int his = 0, hisCovered = 0, others = 0, othersCovered = 0;
    std::map<std::string, int> by;
};

class Onlooker : public Foreigner
{
public:
    Onlooker(const std::string& story, Gear gear)
        : Foreigner({LocalizationLanguageTypes::English, gear}, story)
    {}

    /// Counts his face, and those of the things that the card names, as far as they look at the player.
    void Look(Tally& tally, const std::string& where)
    {
        std::vector<Face> his{HisFace()}, others = OtherFaces();
        std::string told;
        // His face and the others are probed apart. On one picture the others would be hidden
        // while his face is measured, and could not be found lying over it.
        for (const auto& [faces, count, covered] :
            {std::tuple{&his, &tally.his, &tally.hisCovered}, {&others, &tally.others, &tally.othersCovered}})
        {
            // Faces outside the picture leave before the counting, so they don't water down the
            // share of covered ones.
            std::erase_if(*faces, std::not_fn(IsInPicture));
            if (faces->empty())
                continue;
            *count += static_cast<int>(faces->size());
            FaceProbe().Look(*faces);
            for (const Face& face : *faces)
                if (constexpr float enough = 0.5f; face.seen < enough) {
                    ++*covered;
                    const std::string by = WhatCovers(face);
                    ++tally.by[(faces == &his ? "his by " : "another by ") + by];
                    told += Strings::Format(" {0} {1:p0} seen, {2};", face.name, face.seen, by);
                }
        }
        // The picture is taken only if there is something to complain of, and after the probe has
        // removed its discs, so it shows what the player saw.
        if (told.empty())
            return;
        std::printf("%s:%s\n", where.c_str(), told.c_str());
        TakePicture(where);
    }

    /// Goes somewhere, or grabs what is there.
    void Fidget(RandomGenerator& chance)
    {
        const RoomStorage::List& rooms = RoomStorage::Instance()->Rooms();
        // Of six whims one changes the room, two put him at a random place and three leave him
        // where he is. The upper end of a whole-number range is left out, as the choice of a room
        // by its index needs.
        const int whim = chance.Range(0, 6);
        if (whim == 0)
            RoomStorage::Instance()->StartRoom(chance.Range(0, static_cast<int>(rooms.size())));
        else if (whim < 3)
            Player::Instance()->Get<PlayerTeleporter>()->TeleportTo(
                {chance.Range(-3.2f, 3.2f), 0, chance.Range(-2.2f, 2.2f)},
                Quat::Euler(0, chance.Range(0.0f, 360.0f), 0));
        Wait(whim == 0 ? 3 : 1);
        const PadButton hand = chance.Range(0, 2) ? PadButton::LeftShoulder : PadButton::RightShoulder;
        const bool grabs = chance.Range(0, 3) == 0;
        if (grabs)
            Hold(hand);
        Push(Direction(chance.Range(0.0f, 2 * Pi)));
        Wait(chance.Range(0.8f, 2.0f));
        // Stick and button are both let go, so the next round starts with nothing held down.
        Push({});
        if (grabs)
            Hold(hand, false);
    }

    static Face HisFace()
    {
        const Transform& head = *Player::Instance()->GetBelow<PlayerHeadYawToCamera>()->headBone;
        const Vec3 middle = head.PointToWorld({0, 0.14f, 0.05f});
        // Moving the disc towards the lens keeps its middle at the same point of the picture, and
        // brings it 0.1 nearer than the middle of the head.
        const Vec3 toLens = (Camera::Main()->transform->Position() - middle).Normalized();
        return {"he", middle + toLens * 0.1f, 0.13f, Player::Instance()->object};
    }

    // Only the middle is asked about: a face may run over the edge, and Share then leaves out what
    // is outside. The depth has to be positive, since a point behind the camera can also land
    // between 0 and 1.
    static bool IsInPicture(const Face& face)
    {
        const Vec3 at = Camera::Main()->WorldToViewport(face.middle);
        return at.z > 0 && at.x > 0.02f && at.x < 0.98f && at.y > 0.03f && at.y < 0.97f;
    }
    /// For whoever reads the complaint.
    static std::string WhatCovers(const Face& face)
    {
        // A guess from the middle of the face alone: first words, then controls, then solid
        // things. Cover that lies only beside the middle ends up as "something".
        const Vec2 at = Camera::Main()->WorldToScreen(face.middle).XY();
        for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
            if (label->IsVisible() && ScreenRectOf(*label->coreUiRectTransform).Contains(at))
                return "the words on " + label->TargetGameEntity()->Name();
        for (const ScreenSpace::Control& control : ScreenSpace::Controls())
            if (control.place.Contains(at))
                return "the control " + control.object->Name();
        const Vec3 lens = Camera::Main()->transform->Position();
        // The ray ends at the face, so what stands behind it isn't blamed. The owner itself and
        // whatever hangs below the player are passed over.
        for (const Hit& hit : Physics::RaycastAll(lens, face.middle - lens, Distance(lens, face.middle)))
            if (GameEntity* thing = GameEntity::GetFrom(hit.collider.Get());
                thing && thing->object != face.whose && !thing->GetAbove<Player>())
                return (Holds(thing) ? "what he holds, " : "") + thing->Name();
        return "something";
    }

private:
    static std::vector<Face> OtherFaces()
    {
        std::vector<Face> faces;
        const Vec3 lens = Camera::Main()->transform->Position();
        // A set, since several objectives can name the same thing, which should count once. It may
        // hold null, which is sorted out below.
        std::set<GameEntity*> named;
        for (const auto& objective : GameMissionController::MissionInScene()->KeyObjectives())
            named.insert(objective->AchieverEntity());
        for (GameEntity* thing : named) {
            if (!thing || !thing->object->ActiveInHierarchy() || thing->GetAbove<Player>())
                continue;
            const Bounds box = thing->GetBoundsSafely();
            Vec3 ahead = thing->transform->Forward();
            if (thing->Get<KnownByFront>()) {
                // The face is guessed from the box, near its top and towards its front. With
                // extents of 0.3 across and 0.5 up it lies 0.225 above the centre and 0.15 ahead,
                // with a radius of 0.12.
                const float size = std::min(box.extents.x, box.extents.y);
                faces.push_back({thing->Name(),
                    box.center + thing->transform->Up() * (box.extents.y * 0.45f) + ahead * (size * 0.5f),
                    size * 0.4f, thing->object});
            } else {
                // Without a known front the eyes tell where the face is: it lies at the mean of
                // their places and is as large as half the diagonal of the largest one's box.
                Vec3 eyes;
                float size = 0;
                int count = 0;
                for (const PartHashtagPiece* piece : thing->GetAllBelow<PartHashtagPiece>())
                    if (piece->object->ChildCount() > 0 && piece->object->Child(0)->Name() == "Eye") {
                        eyes += piece->transform->Position();
                        size = std::max(size, piece->GetBelow<Renderer>()->Bounds().extents.Length());
                        ++count;
                    }
                if (count == 0)
                    continue;
                faces.push_back({thing->Name(), eyes / static_cast<float>(count), size, thing->object});
                // It looks from the middle of its body towards its eyes, whatever its own forward
                // axis says.
                ahead = faces.back().middle - box.center;
            }
            // Takes back the face that was just added if it is turned more than 75 degrees from
            // the lens. Both branches have added one by here, as a thing without eyes has gone on
            // to the next.
            if (Angle(ahead, lens - faces.back().middle) > 75)
                faces.pop_back();
        }
        return faces;
    }
};

/// Of the toys that lie about in a room, as far as they look at the player.
std::vector<Face> ToysInPicture()
{
    std::vector<Face> toys;
    for (KnownByFront* toy : Scenes::FindAll<KnownByFront>())
        toys.push_back({toy->Name(), toy->Face().center, toy->Face().extents.x, toy->object});
    for (StickyWalker* walker : Scenes::FindAll<StickyWalker>())
        if (walker->Name() == "Clockwork")
            toys.push_back(
                {"the mouse", walker->transform->PointToWorld({0, 0.14f, 0.15f}), 0.08f, walker->object});
    // The direction is that of the owner, so each toy in this list needs one.
    std::erase_if(toys, [](const Face& toy) {
        const Vec3 toLens = Camera::Main()->transform->Position() - toy.middle;
        return !Onlooker::IsInPicture(toy) || Angle(toy.whose->transform->Forward(), toLens) > 80;
    });
    return toys;
}

}

// FACES_SECONDS=60 plays each card for a minute, RANDOM_SEED=7 in another way.
TEST(Faces, AreHardlyEverCoveredInPlay)
{
    const char* const asked = std::getenv("FACES_SECONDS");
    const char* const seed = std::getenv("RANDOM_SEED");
    RandomGenerator chance(seed ? std::atoi(seed) : 1);
    Tally tally;
    for (const char* story : InEachLanguage::stories) {
        Onlooker he(story, chance.Range(0, 2) ? Gear::Pad : Gear::Fingers);
        ASSERT_TRUE(he.GoToTheCards());
        const auto cards = he.Deck().AllStoryMissionDesigns();
        for (StoryMissionDesign* card : cards) {
            if (card->Name() == "good" || card->Name() == "bad")
                continue;
            ASSERT_TRUE(he.GoToTheCards() && he.Cast(card));
            // Ends early if the card is over before its time. The seconds are those of the game's
            // clock.
            for (const float end = he.Now() + (asked ? std::strtof(asked, nullptr) : 8);
                 he.Now() < end && he.In(StoryPilot::Phase::DoMission)();)
            {
                he.Fidget(chance);
                // Asked again, as the fidgeting takes time: the card may have ended meanwhile, or
                // the room may be changing.
                if (he.In(StoryPilot::Phase::DoMission)() && !RoomStorage::Instance()->IsChangingRoom())
                    he.Look(tally, Strings::Format("{0}-{1}-{2:f0}", story, card->Name(), end - he.Now()));
            }
            // A card that is still being played is brought to its end by force, or the next one
            // could not be reached.
            if (he.In(StoryPilot::Phase::DoMission)())
                for (Mission* child : GameMissionController::MissionInScene()->Missions())
                    child->ForceComplete();
            ASSERT_TRUE(he.GoOn(he.In(StoryPilot::Phase::MissionComplete)) &&
                he.GoOn(std::not_fn(he.In(StoryPilot::Phase::MissionComplete))));
            he.Points().Time(0);
        }
    }
    std::printf("his face was covered %d times of %d, others %d of %d\n", tally.hisCovered, tally.his,
        tally.othersCovered, tally.others);
    for (const auto& [what, count] : tally.by)
        std::printf("%4d %s\n", count, what.c_str());
    // With too few looks the share below would mean little. The division drops the rest: of 101
    // looks 3 may be covered, of 200 looks 6.
    EXPECT_GT(tally.his, 100);
    EXPECT_LE(tally.hisCovered, tally.his / 30) << "what has only just come before it still fades";
}

TEST(Faces, OfToysAreFreeInAFurnishedHouseWhereverHeIs)
{
    std::set<std::string> seen;
    for (const CardPilot::House house : {CardPilot::House::LivedIn, CardPilot::House::BadNight}) {
        Insister he("Aunt");
        ASSERT_TRUE(he.MoveIn(house) && he.Choose("low"));
        for (const int room : {CardPilot::Bedroom, CardPilot::Lounge, CardPilot::Kitchen}) {
            RoomStorage::Instance()->StartRoom(room);
            he.Wait(2);
            for (const float x : {-2.0f, 0.0f, 2.0f}) {
                Player::Instance()->Get<PlayerTeleporter>()->TeleportTo({x, 0, -1}, Quat::Identity);
                he.Wait(1.5f);
                std::vector<Face> toys = ToysInPicture();
                FaceProbe().Look(toys);
                for (const Face& toy : toys) {
                    seen.insert(toy.name);
                    EXPECT_GT(toy.seen, 0.6f)
                        << toy.name << " is hidden by " << Onlooker::WhatCovers(toy) << ", he is at " << x;
                }
            }
        }
    }
    // The names are gathered over both houses, all rooms and all places. Without this the test
    // would also pass if no toy had ever been in the picture.
    EXPECT_EQ(seen.size(), 3) << "duck, teddy and mouse";
}

TEST(Faces, AreSeenPastWhatStandsBeforeThemAndFartherOffThatIsSolid)
{
    // The probe switches this on for its own frames only.
    Rendering::isScreenWatched = false;
    EmptyRoom room;
    const FaceProbe probe;
    // Of the width and the height: where it hides nothing of him.
    for (const auto& [cover, solid] : {std::pair{"large/lamp", Vec2{0.5f, 0.9f}},
             {"large/armchair", {0.95f, 0.1f}}, {"large/fridge", {0.5f, 0.9f}}})
    {
        room.Lay({0, 0.01f, 0}, Vec3::Back);
        const Vec3 lens = Camera::Main()->transform->Position(), head = Visitor::Head();
        const Vec3 way = Vec3{lens.x - head.x, 0, lens.z - head.z}.Normalized();
        // Set 0.9 from his head towards the lens, measured along the floor, so it stands right in
        // the line of sight.
        const Rigidbody* body = room.Put(cover, Vec3{head.x, 0.01f, head.z} + way * 0.9f);
        GameEntity* thing = GameEntity::GetFrom(body);
        room.Seconds(1);
        const Bounds box = thing->GetBoundsSafely();
        const Face his = Onlooker::HisFace();
        // A point in the solid part of the box: for the fridge half way across and nine tenths up,
        // which is 1.8 in a box that is 2 high.
        const Vec3 inside{
            box.Min().x + box.Size().x * solid.x, box.Min().y + box.Size().y * solid.y, box.center.z};
        // The second face has no owner, so no renderer is hidden for it and the cover is drawn as
        // in play. His face must show through while this one stays covered: the cover may open
        // only where he is.
        std::vector<Face> faces{his, {"what is in it", inside, 0.05f, nullptr}};
        probe.Look(faces);
        EXPECT_GT(faces[0].seen, 0.9f) << cover;
        EXPECT_LT(faces[1].seen, 0.1f) << cover;
        // The next cover has to stand alone before him.
        Destroy(thing->object);
    }
    Rendering::End();
    Rendering::isScreenWatched = true;
}
