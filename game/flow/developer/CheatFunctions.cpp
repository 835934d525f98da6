/*
 * Changes score, rooms, story settings, the player's place and the furnishing on a developer's
 * demand. Many methods are thin wrappers with fixed arguments: score changes end in
 * ChangePlayerScore, room starts in DoStartGameWave and teleports in DoTeleport. The teleport
 * counter is shared by the whole file rather than held by a component, so each caller continues
 * the same round. Without a player, a room storage or a shop, the cheats that need it do nothing.
 */
#include "engine/system/Reset.h"
#include "framework/wiring/Lists.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/entities/GameEntity.h"
#include "game/flow/GameDirector.h"
#include "game/flow/TempGameData.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/house/rooms/RoomWaypoints.h"
#include "game/player/Player.h"
#include "game/player/PlayerTeleporter.h"
#include "game/player/vitals/PlayerScore.h"
#include "game/shop/MerchandiseShopAsset.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"
#include "game/stories/StoryStorage.h"

namespace game {

// Index of the next teleport point. It may equal the number of points after the last one was used;
// DoTeleport wraps it.
static int currentrtTeleporterIndex = 0;
static ResetAtStart reset{[] { currentrtTeleporterIndex = 0; }};

/// Short cuts for developers: points, rooms, locks, teleports and a furnished house.
class CheatFunctions : public Component
{
public:
    using ScoreType = PlayerScore::ScoreType;

    static void ChangePlayerScore(ScoreType type, int amount)
    {
        if (PlayerScore* score = Score())
            score->ChangeScoreByType(type, amount);
    }
    void ChangePlayerScoreHappy(int amount) { ChangePlayerScore(ScoreType::Happy, amount); }
    // Wealth is booked as Prop points, as in the two wealth methods below.
    void ChangePlayerScoreWealth(int amount) { ChangePlayerScore(ScoreType::Prop, amount); }
    void ChangePlayerScoreProp(int amount) { ChangePlayerScore(ScoreType::Prop, amount); }
    void ChangePlayerScoreHappyFew() { ChangePlayerScore(ScoreType::Happy, 5); }
    void ChangePlayerScoreHappyAlot() { ChangePlayerScore(ScoreType::Happy, 100); }
    void IncreasePlayerScoreWealth() { ChangePlayerScore(ScoreType::Prop, 5); }
    void DecreasePlayerScoreWealth() { ChangePlayerScore(ScoreType::Prop, -5); }
    void IncreasePlayerScoreCreativity() { ChangePlayerScore(ScoreType::Creativity, 5); }
    void DecreasePlayerScoreCreativity() { ChangePlayerScore(ScoreType::Creativity, -5); }

    // A wave is a room.
    void DoStartGameWave(int waveIndex)
    {
        if (RoomStorage* rooms = RoomStorage::Instance())
            rooms->StartRoom(waveIndex);
    }
    void DoStartGameWaveNext() { StartWaveBeside(1); }
    void DoStartGameWavePrev() { StartWaveBeside(-1); }
    void StartGameWaveNext() { DoStartGameWaveNext(); }

    void ForceDisableAllStoryLocks()
    {
        // The list may hold empty entries, so each story is checked before its settings are read.
        for (Story* story : StoryStorage::Stories())
            if (story && story->Settings().HasLock()) {
                Log::Info(this, "Disable lock for story {0}", story->Name());
                story->Settings().ForceDisableLock();
            }
    }
    void OverridePriorityForAllStories(int overridePriority)
    {
        for (Story* story : StoryStorage::Stories())
            if (story) {
                Log::Info(this, "Override priority ({0}) for story {1}", overridePriority, story->Name());
                story->Settings().SetOverridePriority(overridePriority);
            }
    }

    /// To the next of the places where he may appear.
    static void DoTeleport()
    {
        const Player* player = Player::Instance();
        const std::vector<Transform*> points = TeleportPoints();
        if (!player || points.empty())
            return;
        // The remainder also copes with a list that has shrunk since the last call: counter 5 with
        // 3 points gives point 2, and the counter then becomes 3, which leads to point 0 next
        // time.
        const int index = currentrtTeleporterIndex % static_cast<int>(points.size());
        player->Teleporter()->TeleportTo(points[index]->Position(), points[index]->Rotation());
        currentrtTeleporterIndex = index + 1;
    }
    void Teleport() { DoTeleport(); }
    void TeleportToLastPosition()
    {
        // The counter is already one past the last point used, so one step back repeats that
        // point. After point 2 it is 3, goes to 2, and DoTeleport sets it to 3 again. It stops at
        // 0, as a negative index must not reach the list.
        currentrtTeleporterIndex = std::max(0, currentrtTeleporterIndex - 1);
        DoTeleport();
    }

    /// Buys a thing for each prop point, and drops it anywhere.
    static void DoAutoPlaceProps()
    {
        // Outside the decorating state nothing is bought; only a warning is logged.
        if (!GameDirector::Instance() ||
            GameDirector::InstanceCurrentStateType() != GameDirectorStateType::Deco)
            return Log::Warning("AutoPlaceProps can only be used in room-deco states.");
        const Bounds area = AreaInView();
        // The points are read once, so 3 points give three passes whatever a purchase does to the
        // score. A pass that draws nothing is used up as well, which keeps the loop finite with an
        // empty shop.
        for (int left = Score() ? Score()->Prop() : 0; left > 0; --left) {
            Merchandise* bought = DrawFromShop();
            if (!bought)
                continue;
            bought->Purchase();
            bought->Amount(bought->Amount() - 1);
            Vec3 place = area.center;
            // Only 0.8 of the extents is used, to stay off the edges: with centre 2 and extent 5
            // an axis gets a value from -2 to 6.
            for (int axis = 0; axis < 3; ++axis)
                place[axis] += Random::Range(-0.8f, 0.8f) * area.extents[axis];
            if (GameEntity* prop = bought->InstantiateTemplateAt(place, true))
                prop->transform->Eulers({0, 180, 0});
        }
    }
    void AutoPlaceProps() { DoAutoPlaceProps(); }

private:
    static PlayerScore* Score() { return Player::Instance() ? Player::Instance()->Score() : nullptr; }

    // Room 2 with an offset of -1 starts room 1.
    void StartWaveBeside(int offset)
    {
        if (const RoomStorage* rooms = RoomStorage::Instance())
            DoStartGameWave(rooms->CurrentRoomIndex() + offset);
    }
    static std::vector<Transform*> TeleportPoints()
    {
        std::vector<Transform*> points;
        for (const SceneObject* point : Scenes::WithTag(RoomWaypoints::WaypointTag))
            points.push_back(point->transform);
        // The counter is only of use if the points come in the same order every time, so they are
        // sorted by name. Names compare as text: "P10" comes before "P2".
        std::ranges::stable_sort(points, {}, [](const Transform* point) { return point->Name(); });
        // Added after the sorting, so the current room's default waypoint is the last stop of a
        // round.
        if (const Room* room = RoomStorage::CurrentRoomInScene(); room && room->Waypoints())
            points.push_back(room->Waypoints()->DefaultWaypoint());
        return points;
    }
    static Bounds AreaInView()
    {
        const std::vector<Bounds>& areas = CameraFocusBoundsStorage::AllBounds();
        // Starts from the first area rather than from an empty box, which would draw the origin
        // into the result. Without areas it is a box of size 2 around the point one unit up.
        Bounds all = areas.empty() ? Bounds::FromSize(Vec3::Up, Vec3::One * 2) : areas.front();
        for (const Bounds& area : areas)
            all.Unite(area);
        return all;
    }
    /// What was never bought comes first.
    static Merchandise* DrawFromShop()
    {
        MerchandiseShopAsset* shop = TempGameData::CurrentStory()->PropShopMerchStorage();
        if (!shop)
            return nullptr;
        std::vector<Ref<Merchandise>> all = shop->Merchandises();
        // Must come before the next filter, which calls each entry without checking it.
        std::erase(all, nullptr);
        std::vector<Ref<Merchandise>> fresh = all;
        std::erase_if(fresh, [](const Merchandise* thing) { return thing->PurchaseTimes() >= 1; });
        // Once everything has been bought, the draw is from the whole stock again.
        return GetRandomElement(fresh.empty() ? all : fresh);
    }

    DESCRIBE(CheatFunctions, Component, (),
        (ChangePlayerScoreHappy, ChangePlayerScoreWealth, ChangePlayerScoreProp, ChangePlayerScoreHappyFew,
            ChangePlayerScoreHappyAlot, IncreasePlayerScoreWealth, DecreasePlayerScoreWealth,
            IncreasePlayerScoreCreativity, DecreasePlayerScoreCreativity, DoStartGameWave,
            DoStartGameWaveNext, DoStartGameWavePrev, StartGameWaveNext, ForceDisableAllStoryLocks,
            OverridePriorityForAllStories, Teleport, TeleportToLastPosition, AutoPlaceProps))
};

}
