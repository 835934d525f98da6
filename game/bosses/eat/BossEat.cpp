/*
 * Rebuilds a chosen prop out of many small edible elements and lets them fall as the meal is
 * eaten. Initialize shows a dummy copy, scales it, puts elements at the vertices of its meshes and
 * removes it again; the elements then go to the kill mission, which measures the progress. PileUp
 * notes which piece rests on which, and each frame OnAfterFrame drops those that have lost their
 * support. At a set progress, or when the player is stuck inside, DropAll brings down the rest and
 * finishes off the leftovers.
 */
#include "game/bosses/eat/BossEat.h"
#include "engine/maths/Sort.h"
#include "engine/meshes/Mesh.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/DetailGroup.h"
#include "engine/rendering/Material.h"
#include "engine/rendering/Renderer.h"
#include "engine/rendering/Renderers.h"
#include "engine/rendering/Texture.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/entities/copies/GameEntityDummy.h"
#include "game/hashtags/life/LifeHashtagFunc.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/missions/kinds/MissionKillLifes.h"
#include "game/player/Player.h"
#include "game/player/Players.h"
#include "game/player/body/PlayerBody.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

namespace {

/// A dense mesh has long runs of vertices without room for an element, and those cost time too.
constexpr int mostQueriesEachFrame = 1000;

/// The renderer's material, or a plain one in the colour that its texture has at a vertex.
Material* PaintAt(MeshRenderer& renderer, size_t vertex)
{
    Material* material = renderer.OwnMaterial();
    Texture* texture = material ? material->MainTexture() : nullptr;
    const Texture2D* picture = texture ? texture->As<Texture2D>() : nullptr;
    // Without a picture to sample, the element wears the renderer's own material, uncopied.
    if (!picture)
        return material;
    // A copy for each vertex, as each may get another colour. Its textures are emptied, so that
    // the sampled colour alone shows.
    Material* plain = Copy(material);
    engine::Renderers::Own(*plain);
    plain->MainTexture(nullptr);
    plain->Texture("_StickerMap", nullptr);
    // A mesh may have fewer UVs than vertices; then the copy keeps the colour it came with.
    if (const std::vector<Vec2>& uvs = renderer.Mesh()->Uvs(); vertex < uvs.size())
        plain->Color(picture->Sample(uvs[vertex].x, uvs[vertex].y));
    return plain;
}

/// Leaves lie on what they make up, with their stalks down.
Quat Outward(const MeshRenderer& renderer, size_t vertex)
{
    const std::vector<Vec3>& normals = renderer.Mesh()->Normals();
    if (vertex >= normals.size())
        return {};
    const Vec3 normal = renderer.transform->VectorToWorld(normals[vertex]).Normalized();
    constexpr Vec3 nearlyDown{0.01f, -1, 0.02f}; // On top, too, a stalk points somewhere.
    // The element's up follows the surface normal, and its forward points down along the surface.
    // On a level top, straight down would project to nothing, while nearlyDown leaves (0.01, 0,
    // 0.02), which is a direction.
    return Quat::Look(ProjectOnPlane(nearlyDown, normal), normal);
}

}

bool BossEat::HasInitialized() const { return BoolBehaviour::Get(hasInitialized, false); }

void BossEat::HasInitialized(bool value) { BoolBehaviour::Set(hasInitialized.Get(), value); }

void BossEat::EaterEntity(GameEntity* value) { eaterEntity = value; }

const BossEat::Entities& BossEat::ElementEntities() const
{
    // Static, because a reference is returned and must outlive the call.
    static const Entities none;
    return missionKillLifes ? missionKillLifes->LifeEntities() : none;
}

Routine BossEat::Initialize()
{
    // The steps are spread over frames: the dummy gets one to make its copy, and the copy may be
    // missing after it.
    co_await NextFrame();
    const MerchandiseOrGameEntity food = GetCustomizeProp(0, nullptr);
    if (!food.IsEmpty() && dummyEntity) {
        dummyEntity->Target().CopyFrom(food);
        const Ref<GameEntity> copy = dummyEntity->DummyGameEntity();
        co_await NextFrame();
        if (copy) {
            // Scaled before building, since the elements are placed at the vertices' world
            // positions.
            FitDummy(*copy);
            co_await BuildElements(RenderersToEat(*copy));
        }
        // The copy goes only now, as BuildElements reads its meshes over many frames.
        dummyEntity->Target().SetToNull();
        co_await NextFrame();
    }
    // Set even if there was nothing to build; until then GetProgress gives 0 and nothing is
    // dropped.
    HasInitialized(true);
}

void BossEat::FitDummy(GameEntity& copy) const
{
    constexpr float leastSize = 0.1f;
    const Vec3 size = copy.RendererBoundsInfo().GetBounds().Size();
    float factor = Unlimited;
    // The tightest axis decides, so the shape is kept. For a target of 2 on each side and a size
    // of 1, 4 and 0.02, the factors are 2, 0.5 and 20, and 0.5 wins. The least size keeps a flat
    // prop from dividing by zero.
    for (int axis = 0; axis < 3; ++axis)
        factor = std::min(factor, targetSize[axis] / std::max(size[axis], leastSize));
    dummyEntity->transform->LocalScale(dummyEntity->transform->LocalScale() * factor);
}

BossEat::Renderers BossEat::RenderersToEat(GameEntity& copy) const
{
    Renderers renderers;
    std::vector<MeshRenderer*> plain = copy.GetAllBelow<MeshRenderer>();
    for (const DetailGroup* group : copy.GetAllBelow<DetailGroup>())
        for (const DetailGroup::Level& level : group->levels)
            for (Renderer* renderer : level.renderers) {
                // Renderers of any detail level leave the plain list, but only the finest level,
                // the first, is taken. Otherwise the same shape would be built once for each
                // level.
                std::erase(plain, renderer);
                if (renderer && renderer->As<MeshRenderer>() && &level == &group->levels.front())
                    renderers.push_back(renderer->As<MeshRenderer>());
            }
    renderers.insert(renderers.end(), plain.begin(), plain.end());
    // Hides the copy while its elements grow; the meshes can still be read.
    copy.object->EachBelow<Renderer>([](Renderer& renderer) { renderer.Enabled(false); });

    // Small parts come first, or the large ones would leave no room for them.
    ObjectRenderPartsInfo& parts = *copy.RenderPartsInfo();
    const auto volumeOf = [&](int index) {
        const auto part = parts.GetPartAt(index);
        return part ? part->SumLocalBoundsVolume() : 0;
    };
    // Parts are taken by index, except that two of very unequal volume are taken in reverse. With
    // a threshold of 0.2, volumes of 1 and 10 give 0.1, so the higher index goes first. A volume
    // of zero doesn't reverse a pair, which also avoids dividing zero by zero.
    StableSort(renderers, [&](const MeshRenderer* a, const MeshRenderer* b) {
        const int first = parts.GetPartIndexForRenderer(a), second = parts.GetPartIndexForRenderer(b);
        const auto [small, large] = std::minmax({volumeOf(first), volumeOf(second)});
        const bool isReversed = small > 0 && small / large <= spawnSettings.partsCompareSizeThresholdRatio;
        return isReversed ? second < first : first < second;
    });
    if (logInfo)
        Log::Info(this, "Renderers to eat: {0}", renderers);
    return renderers;
}

void BossEat::ChooseEater()
{
    constexpr Vec3 eatersPlace{1.5f, 1, -1.3f}; // Beside him as he arrives, with its face to the player.
    constexpr float eatersYaw = 205;
    const MerchandiseOrGameEntity prop = GetCustomizeProp(1, nullptr);
    // Three cases: with no prop chosen, the player's head may eat; a prop that belongs to a player
    // is used as it is; any other is made anew and placed in the room.
    if (prop.IsEmpty()) {
        if (playerHeadAsDefaultEater && Player::Instance())
            eaterEntity = Player::Instance()->Entities().Head();
    } else if (Players::FindPlayerEntityOwner(prop.GameEntity())) {
        eaterEntity = prop.GameEntity();
    } else if ((eaterEntity = prop.InstantiateEntity())) {
        // Under the room's content, the eater belongs to the room rather than to the scene at
        // large.
        if (const Room* room = RoomStorage::CurrentRoomInScene())
            eaterEntity->object->SetParent(room->ContentRoot());
        GameEntityTeleporter::Instance()->TeleportGameEntity(
            eaterEntity, eatersPlace, Quat::Euler(0, eatersYaw, 0), TeleportReason::Placement);
    }
}

Routine BossEat::BuildElements(Renderers renderers)
{
    // Comes first, because MakeElement names the eater as the killer of each element.
    ChooseEater();
    const Merchandise* crumb = EatSettings() ? EatSettings()->elementMerchandise.Get() : nullptr;
    // Without an element to build from, the loop is skipped, and the mission still gets its list,
    // an empty one.
    if (!crumb)
        renderers.clear();
    // Half the diagonal of the element's bounds, times the setting. Extents of 0.03, 0.04 and 0
    // give 0.05, and with a setting of 0.5 a sphere of 0.025.
    const float room = crumb ? crumb->TemplateMeshRendererBounds().extents.Length() *
            spawnSettings.elementRadiusToCheckSphereRadius
                             : 0;

    Entities elements;
    int made = 0, queries = 0;
    // The renderer and its mesh are checked at each vertex, since either may go while the routine
    // waits for a frame.
    for (const Ref<MeshRenderer>& renderer : renderers)
        for (size_t i = 0; renderer && renderer->Mesh() && i < renderer->Mesh()->Vertices().size(); ++i) {
            const Vec3 position = renderer->transform->PointToWorld(renderer->Mesh()->Vertices()[i]);
            // A vertex gets an element only where the sphere is free, so dense meshes don't pile
            // up elements in one spot. Elements made before count as taken room.
            if (!Physics::AnyInSphere(position, room, {.mask = spawnSettings.checkSphereMask}))
                if (GameEntity* element = MakeElement(*renderer, i, position)) {
                    elements.push_back(element);
                    ++made;
                }
            // Whichever limit is reached first ends the frame's work. At least one element is
            // allowed, so a setting of zero still gets on.
            if (++queries >= mostQueriesEachFrame || made >= std::max(spawnSettings.spawnCountEachFrame, 1)) {
                made = queries = 0;
                co_await NextFrame();
            }
        }
    std::erase(elements, nullptr); // Some may have gone meanwhile.
    // Before PileUp, which tells by height above zero which pieces stand on the floor.
    SetDown(elements);
    PileUp(elements);
    if (missionKillLifes)
        missionKillLifes->LifeEntities(elements);
}

GameEntity* BossEat::MakeElement(MeshRenderer& renderer, size_t vertex, Vec3 position)
{
    GameEntity* element = EatSettings()->elementMerchandise->InstantiateTemplate(spawnSettings.spawner);
    if (!element)
        return nullptr;
    element->Initialize();
    // Damage has to come from the eater; without one, the elements keep the killer they were made
    // with.
    for (HashtagFunction* function : element->HashtagFunctions())
        if (auto* life = function ? function->As<LifeHashtagFunc>() : nullptr; life && eaterEntity)
            life->KillerEntity(eaterEntity);
    element->RenderPartsInfo()->SetMaterialForPart0(PaintAt(renderer, vertex));
    element->RenderPartsInfo()->UpdateDefaultMaterials();
    element->transform->PositionAndRotation(position, Outward(renderer, vertex));
    // The next sphere test must find this element where it now stands, and not where it was made.
    Physics::SyncTransforms();
    return element;
}

void BossEat::SetDown(const Entities& elements) const
{
    float lowest = Unlimited;
    for (GameEntity* element : elements)
        lowest = std::min(lowest, element->GetBoundsSafely().Min().y);
    // The whole heap sinks by the same amount: if the lowest point is at 0.3, everything goes down
    // by 0.3. A heap that reaches the floor or below stays where it is.
    for (GameEntity* element : elements)
        if (lowest > 0)
            element->transform->Position(element->transform->Position() + Vec3::Down * lowest);
}

/// Each lies on the nearest one that is lower, so that they stand in strands from the floor to the top:
/// straight up, or they would reach round what is eaten below them, and stand over it as an arch.
void BossEat::PileUp(const Entities& elements)
{
    // Boxes, elements and pieces share one index, which is also what Piece::below holds.
    std::vector<Bounds> boxes;
    for (GameEntity* element : elements)
        boxes.push_back(element->GetBoundsSafely());
    Vec3 middle;
    for (const Bounds& box : boxes)
        middle += box.center / static_cast<float>(boxes.size());
    pieces.assign(elements.begin(), elements.end());
    for (size_t i = 0; i < pieces.size(); ++i) {
        constexpr float straight = 3; // So much less far is what isn't beside it.
        const Bounds& own = boxes[i];
        // The horizontal direction round the heap, at right angles to the way out from its middle.
        const Vec3 aside = Cross(Vec3::Up, own.center - middle).Normalized();
        // A piece whose underside is less than half its height above the floor starts with zero,
        // which no distance can beat, so it is left without a support and counts as standing.
        float nearest = own.Min().y < own.extents.y ? 0 : Unlimited;
        for (int j = 0; j < std::ssize(boxes); ++j) {
            const Vec3 way = own.center - boxes[j].center;
            // The part of the way that runs sideways counts three times. With 0.1 sideways and 0.3
            // up, the distance is about 0.42 instead of 0.32, so a support straight below is
            // preferred.
            const float distance = (way + aside * (Dot(way, aside) * (straight - 1))).Length();
            // The support's centre must be lower by more than a quarter of this piece's height.
            // That rules out the piece itself, and as each step leads downwards, no chain can
            // close into a ring.
            if (way.y > own.extents.y / 2 && distance < nearest) {
                nearest = distance;
                pieces[i].below = j;
            }
        }
    }
}

/// In waves from below; and at once what he has kicked off, or it would stay where it comes to rest.
void BossEat::DropWhatNothingBears()
{
    constexpr float interval = 0.05f;
    // Each drop sets lastDrop, so waves are at least this far apart; a piece that was kicked loose
    // puts off the next wave too.
    const bool isTime = Time::Now() - lastDrop >= interval;
    const auto isLoose = [](const Piece& piece) {
        const Rigidbody* body = piece.element->PhysicsInfo().GetRigidbodyWithMaxMass();
        return body && !body->Kinematic();
    };
    const auto isBorne = [this](const Piece& piece) {
        // Pieces without a support stand on the floor and count as borne until everything is to
        // come down. Then they go first, and the strands follow from below.
        return piece.below < 0 ? !hasDroppedAll : pieces[piece.below].Hangs();
    };
    // Gathered first and dropped afterwards. Dropped inside the loop, a piece would pull down
    // those resting on it in the same frame, and a strand could fall at once instead of in waves.
    std::vector<Piece*> falling;
    for (Piece& piece : pieces)
        if (piece.Hangs() && (isLoose(piece) || (isTime && !isBorne(piece))))
            falling.push_back(&piece);
    for (Piece* piece : falling)
        Drop(*piece);
}

void BossEat::Drop(Piece& piece)
{
    // From here on, whatever rests on this piece is unsupported, even if there is no action to
    // run.
    piece.hangs = false;
    lastDrop = Time::Now();
    if (GameEntityAction* drop = dropElementAction->Action())
        drop->DoTo(piece.element);
}

Boss::Objectives BossEat::GetObjectivesForHintMission(Objectives objectives)
{
    // The second objective points to the eater and keeps its hint; one that is missing gets an
    // empty text.
    if (objectives.size() > 1 && eaterEntity)
        objectives[1] = std::make_shared<GameEntityObjective>(
            eaterEntity.Get(), objectives[1] ? objectives[1]->LocalizedHint() : LocalizedText());
    return objectives;
}

float BossEat::GetProgress() const
{
    // The mission has no elements while they are being built, so its own figure isn't asked for
    // yet.
    if (!HasInitialized())
        return 0;
    return missionKillLifes ? missionKillLifes->Progress() : 1;
}

std::string BossEat::FormatDescription(const std::string& descriptionFormat)
{
    return Fill(descriptionFormat, GetCustomizeProp(0, nullptr).BaseTitle(),
        eaterEntity ? eaterEntity->Title() : std::string());
}

void BossEat::OnAfterFrame()
{
    Boss::OnAfterFrame();
    if (!dropElementAction || !HasInitialized() || !EatSettings() || !missionKillLifes)
        return;
    // Runs on after the general drop has begun, as the pieces without a support are released only
    // by then.
    DropWhatNothingBears();
    if (hasDroppedAll)
        return;
    constexpr float patience = 5;
    // Counts time without a break: one frame outside puts it back to zero, so merely passing
    // through doesn't bring the meal down.
    shutInFor = IsHeShutIn() ? shutInFor + Time::Delta() : 0;
    if (Progress() < EatSettings()->progressToDropAll && shutInFor < patience)
        return;
    // Set before the routine starts, so that it starts only once.
    hasDroppedAll = true;
    StartRoutine("DropAll", DropAll());
    if (logInfo)
        Log::Info(this, "Drop all at progress {0:p0}", Progress());
}

/// Most meals are hollow, and who crawls in through a gap hardly finds it again.
bool BossEat::IsHeShutIn() const
{
    const PlayerBody* body = Player::Instance() ? Player::Instance()->Body() : nullptr;
    // When the eater is part of a player, being inside the meal is to be expected and doesn't
    // count.
    if (!body || !ReadyToPlay() || Players::FindPlayerEntityOwner(eaterEntity))
        return false;
    // Stays empty when no element is left, and then nobody is shut in.
    std::optional<Bounds> meal;
    for (GameEntity* element : ElementEntities())
        if (element)
            Unite(meal, element->GetCachedBoundsSafely());
    constexpr Vec3 hollow{0.6f, 0.9f, 0.6f};
    // The box is narrower than the meal, so standing at its edge doesn't count: extents of 1 reach
    // 0.6 to the sides and 0.9 up and down. Head or chest inside is enough.
    return meal &&
        std::ranges::any_of(std::array{body->headRigidbody, body->chestRigidbody}, [&](const auto& part) {
            return Bounds{meal->center, Scale(meal->extents, hollow)}.Contains(part->WorldCentreOfMass());
        });
}

Routine BossEat::DropAll()
{
    onDropAllStarted.Raise();
    // A copy, since the mission's list may change during the many waits below; the references in
    // it are checked again as their turn comes.
    const Entities elements = ElementEntities();
    for (const Ref<GameEntity>& element : elements)
        if (GameEntityAction* action = element ? dropElementAction->Action() : nullptr) {
            action->DoTo(element);
            // One element a frame, to spread the cost and the fall.
            co_await NextFrame();
        }

    // By now the rest lies all over the place, and nobody likes to chase the last leaves.
    constexpr float full = 0.85f, biteTime = 0.15f;
    // The player eats on by himself up to 85 percent; then the leftovers are damaged one by one,
    // 0.15 seconds apart.
    co_await While([this] { return Progress() < full; });
    for (const Ref<GameEntity>& element : elements)
        if (auto* life = element ? element->TryGetHashtagFunction<LifeHashtagFunc>() : nullptr) {
            life->ApplyDamage();
            co_await Seconds(biteTime);
        }
}

}
