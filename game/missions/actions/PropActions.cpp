#include "game/missions/actions/PropActions.h"
#include "engine/meshes/Mesh.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Renderer.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/camera/GameCameraClearStart.h"
#include "game/camera/sight/MustSee.h"
#include "game/decoration/placer/KeptClear.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityDataSaver.h"
#include "game/entities/GameEntityDynamicHashtagsSaveData.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/entities/identity/GameEntityIdentifier.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/HashtagFunction.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/missions/Wording.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/PlayerTeleporter.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

namespace {

GameEntityAction::Result Made(GameEntity* entity, const LocalizedText& hint)
{
    GameEntityAction::Result result{true, {entity}, {}};
    if (hint.IsValid())
        result.hintsForNewGameEntities.push_back(hint);
    return result;
}

std::string TitleAt(const GameEntityAction::Records& records, size_t index)
{
    return index < records.size() && records[index] ? records[index]->TitleAutoAppendCharacterName() : "";
}

/// How much of what stands there has no level ground below it, so that it leans or tips over: 0 to 1.
float ShareUnsupported(Vec3 foot, Vec3 size)
{
    constexpr float above = 0.05f, level = 0.02f;
    int corners = 0;
    for (const float x : {-size.x / 2, size.x / 2})
        for (const float z : {-size.z / 2, size.z / 2}) {
            const Hit ground = Physics::Raycast(foot + Vec3{x, above, z}, Vec3::Down, above + level);
            corners += !ground || ground.point.y > foot.y + level;
        }
    return static_cast<float>(corners) / 4;
}

/// 1 where a line could say at once that he has come to it, or got away from it, or that it is at what else
/// the card names, 0 where he has to do that first. The place that it is given to doesn't count.
float DoneAtOnce(const Bounds& box, const GameEntity* place)
{
    constexpr float beside = 0.7f, apart = 1, far = 3.8f, away = 5;
    constexpr float closer = 0.3f; // Two things have to come, until they touch.
    GameEntity* head = PlayerEntities::HisHead();
    const float gap = head ? BoundsUtility::Distance(head->GetBoundsSafely(), box) : apart;
    float nearest = gap;
    for (const MustSee& other : MustSee::Of(MustSee::Wanted))
        if (other.whose != place && !other.whose->GetAbove<Player>())
            nearest = std::min(nearest, BoundsUtility::Distance(other.box, box) + closer);
    return Clamp01(std::max((apart - nearest) / (apart - beside), (gap - far) / (away - far)));
}

/// 1 between walls and furniture that meet, such as on a bed in a corner, where a line could say at once that
/// it is hidden, 0 in the open.
float InCorner(const Bounds& box)
{
    constexpr float reach = 1, hidden = 10, open = 12;
    const float length = box.extents.Length() + reach;
    float free = 0;
    for (const float up : {0.0f, 45.0f})
        for (float yaw = 0; yaw < 360; yaw += 45)
            free += !Physics::Raycast(box.center, Quat::Euler(-up, yaw, 0) * Vec3::Forward, length);
    return Clamp01((open - free) / (open - hidden));
}

/// Where he goes through a door or a hatch, or needs the room before what is built in.
std::vector<Bounds> PlacesKeptClear()
{
    std::vector<Bounds> places;
    if (const Room* room = RoomStorage::CurrentRoomInScene())
        for (const KeptClear* place : room->GetAllBelow<KeptClear>())
            places.push_back(place->Box());
    return places;
}

/// 1 for what towers over him right beside his way up the walls, where he would crawl behind it, 0 for what
/// he sees over or what stands on the other side of the room.
float LoomingOverHim(const Bounds& box)
{
    constexpr float sitting = 1, standing = 1.5f, far = 4;
    GameEntity* head = PlayerEntities::HisHead();
    const float tall = Clamp01((box.Size().y - sitting) / (standing - sitting));
    return head ? tall * Clamp01(1 - std::abs(head->GetBoundsSafely().center.x - box.center.x) / far) : 0;
}

/// Before or behind what the card also asks for, he would come to it from there, and the two would hide each
/// other. To a part of the house with a face he had better come from before it.
float DepthFromOthers(Vec3 foot)
{
    float farthest = 0;
    for (const MustSee& other : MustSee::Of(MustSee::Wanted))
        if (other.whose && other.whose->IsPlaceable())
            farthest = std::max(farthest, std::abs(other.box.center.z - foot.z));
        else if (const auto face = other.whose ? MustSee::FaceOf(*other.whose) : std::nullopt)
            farthest = std::max(farthest, foot.z - face->Min().z);
    return farthest;
}

/// Such as that of a lamp, which would seem to grow out of it.
bool HasPoleBehind(const Bounds& box)
{
    constexpr float depth = 1, tall = 0.5f;
    const Vec3 middle = box.center + Vec3{0, box.extents.y + tall / 2, box.extents.z + depth / 2};
    return std::ranges::any_of(Physics::OverlapBox(middle, {box.extents.x, tall, depth}),
        [&](const Collider* other) { return other->Bounds().Size().x < box.Size().x; });
}

/// The spot where a gift stays as it is put, and where the player sees it as soon as the card begins: in the
/// open and beside him, not behind furniture, off the edge of the picture or under a button.
class SpotInView
{
public:
    SpotInView(Vec3 size, Vec3 usual, const GameEntity* place) : size(size), usual(usual), place(place) {}

    /// Below a point, on that thing if there is one.
    void Try(Vec3 above, const GameEntity* on, float reluctance = 0)
    {
        const Hit ground = Physics::Raycast(above, Vec3::Down, 9);
        if (!ground || (on && GameEntity::GetFrom(ground.collider.Get()) != on))
            return;
        const Bounds box = Box(ground.point);
        const bool isInHisWay = !on &&
            std::ranges::any_of(keptClear, [&box](const Bounds& place) { return place.Overlaps(box); });
        spots.push_back({ground.point, on != nullptr,
            reluctance + 0.1f * Distance(box.center, usual) + 3 * ShareUnsupported(ground.point, size) +
                2 * DoneAtOnce(box, place) + (isInHisWay ? 3 : 0) + 3 * LoomingOverHim(box) +
                0.3f * DepthFromOthers(ground.point) + (Physics::AnyInBox(box.center, box.Size()) ? 1 : 0) +
                (HasPoleBehind(box) ? 0.3f : 0)});
    }
    void TryAll(const Bounds& around, float height, const GameEntity* on, float reluctance = 0)
    {
        constexpr int steps = 12;
        const Vec3 reach = Max(around.extents - size / 2, Vec3{});
        const auto part = [](int step) { return 2 * static_cast<float>(step) / (steps - 1) - 1; };
        for (int i = 0; i < steps * steps; ++i) {
            const Vec3 spot = around.center + Scale(reach, {part(i % steps), 0, part(i / steps)});
            Try({spot.x, height, spot.z}, on, reluctance);
        }
    }
    /// Of those tried. How a spot looks is dear to find out, so those go first that are best otherwise.
    Vec3 Best()
    {
        const auto* look = GameCameraClearStart::Instance();
        std::ranges::stable_sort(spots, {}, &Spot::cost);
        Spot best{usual, false, Unlimited};
        for (const Spot& spot : spots) {
            if (spot.cost >= best.cost)
                break;
            const Bounds box = Box(spot.foot);
            float cost = spot.cost + (spot.isOnThing ? 2 * InCorner(box) : 0);
            if (look && cost < best.cost)
                cost += look->CostOf(box, best.cost - cost);
            if (cost < best.cost)
                best = {spot.foot, spot.isOnThing, cost};
        }
        return best.foot;
    }

    static constexpr float gap = 0.03f;

private:
    struct Spot
    {
        Vec3 foot;
        bool isOnThing;
        float cost;
    };
    Bounds Box(Vec3 foot) const { return {foot + Vec3::Up * (size.y / 2 + gap), size / 2}; }

    const Vec3 size, usual;
    const GameEntity* const place;
    const std::vector<Bounds> keptClear = PlacesKeptClear();
    std::vector<Spot> spots;
};

bool HasHimOn(GameEntity& bed)
{
    GameEntity* head = PlayerEntities::HisHead();
    return head && bed.GetCachedBoundsSafely().Overlaps(head->GetBoundsSafely());
}

/// Whether a line says that the gift has to be there.
bool IsNamed(const GameEntity& bed)
{
    const StoryMission* card = GameMissionController::MissionInScene();
    return card && std::ranges::any_of(card->Objectives(), [&bed](const auto& objective) {
        return objective && objective->AchieverEntity() == &bed;
    });
}

/// Onto the floor before it, with his side to the player. His feet need room before the wall at its head.
void PutHimBefore(const Bounds& bed)
{
    constexpr float gap = 0.6f, ahead = 0.4f;
    Player::Instance()->Teleporter()->TeleportTo(
        {bed.center.x + ahead, bed.Min().y, bed.Min().z - gap}, Quat::Look(Vec3::Right));
}

/// Moves a gift from its usual place to a better one nearby: on the floor, or else on the thing on which it
/// was to be. While he lies on that it may sit before it, unless it has to be there: then he does. It would
/// fall off what is smaller, and lie anywhere.
void PutInView(GameEntity& gift, GameEntity* place, Vec3 usual)
{
    const std::optional<Bounds> room = CameraFocusBoundsStorage::WholeBounds();
    if (!GameCameraClearStart::Instance() || !room || (place && !place->object->ActiveInHierarchy()))
        return;
    GameEntityTeleporter::PositionTeleportEntityFarAwayToPreventSelfIntersection(&gift);
    const bool isHis = place && HasHimOn(*place), isNamed = place && IsNamed(*place);
    if (isHis && isNamed)
        PutHimBefore(place->GetCachedBoundsSafely());
    constexpr float fromWalls = 0.3f, overRug = 0.2f, besideIt = 1.5f;
    const Bounds open{room->center, room->extents - Vec3::One * fromWalls};
    const float overFloor = room->Min().y + overRug;
    const Bounds around = place ? place->GetCachedBoundsSafely() : open;
    const float above = place ? around.Max().y + SpotInView::gap : overFloor;
    const Vec3 size = gift.GetBoundsSafely().Size();
    SpotInView spot(size, usual, place);
    if (place && place->IsPlaceable() &&
        std::min(around.extents.x, around.extents.z) * 2 < std::max(size.x, size.z))
    {
        constexpr Vec3 nearby{1.1f, 9, 1.1f};
        spot.TryAll(Bounds::FromMinMax(Max(open.Min(), usual - nearby), Min(open.Max(), usual + nearby)),
            overFloor, nullptr);
    }
    spot.Try({usual.x, above, usual.z}, place);
    spot.TryAll(around, above, place);
    if (isHis && !isNamed)
        spot.TryAll(open, overFloor, nullptr, besideIt);
    GameEntityTeleporter::Instance()->TeleportGameEntity(&gift, spot.Best(), TeleportReason::Placement);
}

/// Free of it and of all else, and where both can be seen. On top of its twin, or of what is smaller, it
/// would slip down and lean on it, and both would look like one.
Vec3 FootBeside(GameEntity& place, GameEntity& newcomer)
{
    const std::optional<Bounds> room = CameraFocusBoundsStorage::WholeBounds();
    const Bounds own = place.GetBoundsSafely();
    const Vec3 size = newcomer.GetBoundsSafely().extents;
    const float width = std::max(size.x, size.z) * 2,
                reach = std::max(own.extents.x, own.extents.z) + width / 2;
    constexpr float gap = 0.2f, fromWalls = 0.1f, outside = 4;
    constexpr int ways = 16, distances = 3;
    SpotInView spot({width, size.y * 2, width}, BoundsUtility::GetTopCenter(own), &place);
    for (int i = 0; i < ways * distances; ++i) {
        const float away = reach + gap + 0.3f * static_cast<float>(i / ways), margin = width / 2 + fromWalls;
        const Vec3 centre =
            own.center + Quat::Euler(0, 360.0f / ways * static_cast<float>(i % ways), 0) * Vec3::Right * away;
        const bool isInRoom =
            !room || Bounds{room->center, room->extents - Vec3{margin, 0, margin}}.Contains(centre);
        spot.Try(centre, nullptr, away + (isInRoom ? 0 : outside));
    }
    return spot.Best();
}

/// Of what balances on its edge or its tip, such as a cushion or an umbrella: past him, or else away from
/// him.
std::optional<Vec3> WayToFall(const GameEntity& prop)
{
    constexpr float tall = 0.4f, narrow = 0.2f, sole = 0.03f;
    constexpr int ways = 36;
    std::vector<Vec3> points;
    for (const MeshRenderer* part : prop.GetAllBelow<MeshRenderer>())
        if (part->Mesh())
            for (const Vec3 vertex : part->Mesh()->Vertices())
                points.push_back(part->transform->PointToWorld(vertex));
    if (points.empty())
        return std::nullopt;
    const auto [lowest, highest] = std::ranges::minmax(points, {}, &Vec3::y);
    const float height = highest.y - lowest.y;
    if (height <= tall)
        return std::nullopt;
    const GameEntity* head = PlayerEntities::HisHead();
    const Vec3 fromHim = head ? lowest - head->transform->Position() : Vec3::Zero;
    std::erase_if(points, [bottom = lowest.y](Vec3 point) { return point.y > bottom + sole; });
    std::optional<Vec3> fall;
    for (int i = 0; i < ways; ++i) {
        const Vec3 way = Quat::Euler(0, 180.0f / ways * static_cast<float>(i), 0) * Vec3::Right;
        const auto across = [way](Vec3 point) { return Dot(point, way); };
        const auto [first, last] = std::ranges::minmax(points, {}, across);
        if (across(last - first) < height * narrow &&
            (!fall || std::abs(across(fromHim)) < std::abs(Dot(*fall, fromHim))))
            fall = across(fromHim) < 0 ? -way : way;
    }
    return fall;
}

/// As it will after toppling over, such as a sock.
void Lay(GameEntity& gift, Vec3 place)
{
    if (const std::optional<Vec3> fall = gift.Get<KnownByFront>() ? std::nullopt : WayToFall(gift))
        GameEntityTeleporter::Instance()->TeleportGameEntity(&gift, place,
            Quat::AngleAxis(90, Cross(Vec3::Up, *fall)) * gift.transform->Rotation(),
            TeleportReason::Placement);
}

/// Whoever is in a hurry may be elsewhere when something is put on that place.
Room* RoomOf(GameEntity* place)
{
    Room* room = place ? place->OwnerRoom() : nullptr;
    return room ? room : RoomStorage::CurrentRoomInScene();
}

void SetupHashtagsByEntities(GameEntity& entity, const GameEntityAction::Entities& options)
{
    for (const auto& occurrence : HashtagInstanceList(entity.HashtagContainer()->HashtagInstances()))
        if (auto* hashtag = dynamic_cast<IHashtagSetupByEntities*>(occurrence->Hashtag())) {
            std::shared_ptr<SaveData> data = occurrence->Data();
            hashtag->SetupByEntities(options, data);
            occurrence->Data(std::move(data));
        }
    for (HashtagFunction* function : std::vector(entity.HashtagFunctions()))
        if (auto* interested = dynamic_cast<IHashtagFunctionSetupByEntities*>(function))
            interested->SetupByEntities(options);
}

}

void SetAside(GameEntity& prop, Vec3 from)
{
    const std::optional<Bounds> room = CameraFocusBoundsStorage::WholeBounds();
    if (!room)
        return;
    constexpr float fromWalls = 1.2f;
    const Vec3 low = room->Min() + Vec3::One * fromWalls, high = room->Max() - Vec3::One * fromWalls;
    const auto farEnd = [](float from, float a, float b) { return from - a > b - from ? a : b; };
    prop.Drop();
    PutInView(prop, nullptr, {farEnd(from.x, low.x, high.x), room->Min().y, farEnd(from.z, low.z, high.z)});
}

GameEntityAction::Result GameEntityActionDestroy::DoTo(GameEntity* gameEntity, const Entities&)
{
    if (!gameEntity)
        return {};
    Destroy(gameEntity->object);
    if (logInfo)
        Log::Info(this, "{0} destroyed {1}", *this, gameEntity);
    return {true, {}, {}};
}

GameEntityAction::Result GameEntityActionDuplicate::DoTo(
    GameEntity* gameEntity, const Entities& optionEntities)
{
    if (!gameEntity) {
        Log::Warning(this, "Duplicate source is null.");
        return {};
    }
    const bool isOntoItself = !optionEntities.empty() && optionEntities.front() == gameEntity &&
        gameEntity->object->ActiveInHierarchy();
    const Vec3 place =
        isOntoItself ? FootBeside(*gameEntity, *gameEntity) : GetSpawnPositionFrom(optionEntities, 0);
    GameEntity* copy = gameEntity->Clone();
    if (copy) {
        GameEntityIdentifierManager::SetNewPropId(copy);
        for (Hashtag* category : categoryOfHashtagsToRemove)
            copy->DynamicHashtagsSaveData().RemoveCategoryOfHashtag(category);
        if (logInfo) {
            Log::Info(this, "Save data (duplicated) = {0}", copy->DataSaver().ToString());
            Log::Info(this, "Save data (source) = {0}", gameEntity->DataSaver().ToString());
        }
        if (Room* room = RoomOf(optionEntities.empty() ? nullptr : optionEntities.front().Get()))
            copy->MoveToRoom(room);
        else
            copy->object->SetParent(gameEntity->object->Parent());
        GameEntityTeleporter::Instance()->TeleportGameEntity(copy, place, TeleportReason::Placement);
    }
    if (logInfo)
        Log::Info(this, "Duplicated entity {0}: {1}", gameEntity, copy);
    return copy ? Made(copy, hint) : Result();
}

std::vector<std::string> GameEntityActionDuplicate::GetDescriptionBonusTextParams(
    const Records& records) const
{
    const bool hasHint = hint.IsValid() && !records.empty() && records[0];
    return {
        hasHint ? Filled(hint, records[0]->AchieverBaseTitle()) : TitleAt(records, 0), TitleAt(records, 1)};
}

GameEntityAction::Result GameEntityActionGiveMerchandise::DoTo(
    GameEntity* gameEntity, const Entities& optionEntities)
{
    if (!merchandise || !merchandise->HasTemplate()) {
        Log::Warning(this, "Merchandise ({0}) is not valid to give.", merchandise);
        return {};
    }
    Room* room = RoomOf(gameEntity);
    GameEntity* place = onFloor && room == RoomStorage::CurrentRoomInScene() ? nullptr : gameEntity;
    const Vec3 usual = GetSpawnPositionFrom(place);
    GameEntity* gift = merchandise->InstantiateTemplateAt(usual, true);
    if (logInfo)
        Log::Info(this, "Spawned given merchandise {0}: {1}", merchandise, gift);
    if (!gift)
        return {};
    Lay(*gift, usual);
    PutInView(*gift, place, usual);
    gift->Initialize();
    if (!optionEntities.empty())
        SetupHashtagsByEntities(*gift, optionEntities);
    if (room != RoomStorage::CurrentRoomInScene())
        gift->MoveToRoom(room);
    return Made(gift, hint);
}

std::vector<std::string> GameEntityActionGiveMerchandise::GetDescriptionBonusTextParams(const Records&) const
{
    const std::string title = merchandise ? merchandise->Title() : "";
    return {hint.ToString().empty() ? title : Filled(hint, title)};
}

GameEntityAction::Result GameEntityActionTeleport::DoTo(
    GameEntity* gameEntity, const Entities& optionEntities)
{
    if (!gameEntity)
        return {};
    gameEntity->Drop();
    GameEntity* place = optionEntities.empty() ? nullptr : optionEntities.front().Get();
    if (Room* room = RoomOf(place); room && room != gameEntity->OwnerRoom())
        gameEntity->MoveToRoom(room);
    const bool isLarger = place && place->object->ActiveInHierarchy() &&
        place->GetBoundsSafely().extents.Length() < gameEntity->GetBoundsSafely().extents.Length();
    if (isLarger)
        GameEntityTeleporter::PositionTeleportEntityFarAwayToPreventSelfIntersection(gameEntity);
    GameEntityTeleporter::Instance()->TeleportGameEntity(gameEntity,
        isLarger ? FootBeside(*place, *gameEntity) : GetSpawnPositionFrom(optionEntities, 0),
        TeleportReason::Placement);
    return {true, {}, {}};
}

std::vector<std::string> GameEntityActionTeleport::GetDescriptionBonusTextParams(const Records& records) const
{
    return {TitleAt(records, 1)};
}

}
