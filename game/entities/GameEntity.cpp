/*
 * Sets up a prop from its merchandise, its save data and its hashtags, and keeps the helpers that
 * measure, scale, save and handle it, many of them made when first asked for. Setting up happens
 * once, at the start or earlier through Clone, and the merchandise and save data have to be in
 * place before it. From then on, changes of hashtags renew the hashtag functions, and a change of
 * skin goes straight to the renderers. The materials made for a prop are shared with its plain
 * copies and live as long as the last holder.
 */
#include "game/entities/GameEntity.h"
#include "engine/physics/Joint.h"
#include "framework/wiring/Messenger.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/entities/GameEntityBonusBounds.h"
#include "game/entities/GameEntityDataSaver.h"
#include "game/entities/GameEntityDynamicHashtagsSaveData.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/GameEntityPropPlacerInteractions.h"
#include "game/entities/GameEntityScaler.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/entities/skins/UgcSkin.h"
#include "game/entities/sounds/PhysicsSoundTrigger.h"
#include "game/flow/TempGameData.h"
#include "game/hashtags/AutoHashtagsSetter.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/HashtagFunction.h"
#include "game/hashtags/HashtagFunctionFactory.h"
#include "game/hashtags/HashtagStates.h"
#include "game/hashtags/NoteHashtag.h"
#include "game/house/rooms/Room.h"
#include "game/player/Players.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"
#include "game/stories/StoryTextFormatter.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/records/StoryPlayRecordStorage.h"

namespace game {

namespace {

constexpr const char* playRecordsUpdated = "msg_story_play_records_updated";

/// The materials that were made for one prop. Plain copies of the prop show them too, so they go with the
/// last.
struct MadeMaterials
{
    std::vector<Ref<Material>> materials;

    // A material that two parts show is listed twice, so each is tested before it is destroyed.
    ~MadeMaterials()
    {
        for (const Ref<Material>& material : materials)
            if (material)
                DestroyNow(material);
    }
};

/// A prop that was stripped of it gets an empty one, as it can still be pointed at, sized and searched.
template<class T>
T* Required(Ref<T>& component, SceneObject& owner)
{
    // An owner that is going gets nothing added, and the result may then be null.
    if (!component && owner.IsAlive())
        component = owner.GetOrAdd<T>();
    return component;
}

// The arguments count for the first call alone; later calls get the same companion, whatever they
// pass. A physics info therefore stays with the root that it was made for.
template<class T, class... Arguments>
T& MadeOnce(std::optional<T>& companion, Arguments... arguments)
{
    return companion ? *companion : companion.emplace(arguments...);
}

}

// Held by pointer, so the header needs none of these types in full. The optional ones wait for
// their first use; bonusBounds and hashtagStates are there from the start.
struct GameEntity::Companions
{
    std::optional<ObjectPhysicsInfo> physicsInfo;
    std::optional<game::RendererBoundsInfo> rendererBoundsInfo;
    std::optional<GameEntityScaler> scaler;
    std::optional<GameEntityPlayerInteractions> playerInteractions;
    std::optional<GameEntityPropPlacerInteractions> propPlacerInteractions;
    std::optional<GameEntityDataSaver> dataSaver;
    GameEntityBonusBounds bonusBounds;
    game::HashtagStates hashtagStates;
    Ref<ObjectRenderPartsInfo> renderPartsInfo;
    Ref<game::HashtagContainer> hashtagContainer;
    Ref<game::SeeThroughEffect> seeThroughEffect;
    ComponentsGetter<HashtagFunction> hashtagFunctionsGetter;
    std::shared_ptr<MadeMaterials> toyMaterials;
};

GameEntity::GameEntity() : companions(std::make_unique<Companions>()) {}
// It stands here because the pointer can be destroyed only where Companions is a complete type.
GameEntity::~GameEntity() = default;

GameEntity* GameEntity::GetFrom(const Component* part) { return GetFrom(part ? part->object : nullptr); }
GameEntity* GameEntity::GetFrom(const SceneObject* part)
{
    return part ? part->GetAbove<GameEntity>().Get() : nullptr;
}

void GameEntity::OnStart()
{
    // Clone sets its copy up before this runs, and a second time would bring a warning.
    if (!HasInitialized())
        Initialize();
}

void GameEntity::OnDestroy()
{
    // The listeners were added in Initialize, so without it there are none to remove.
    if (HasInitialized()) {
        // Looked up with Get, as HashtagContainer() is there to add a missing one, which is of no
        // use to a prop that is going.
        if (game::HashtagContainer* container = Get<game::HashtagContainer>())
            container->HashtagsChanged.Remove(this, &GameEntity::HandleHashtagChanged);
        Messenger::RemoveListener(playRecordsUpdated, {this, &GameEntity::OnStoryPlayRecordsUpdated});
    }
    // This gives up a share. The materials go now if no copy holds them, or else with the last
    // one.
    companions->toyMaterials = nullptr;
}

void GameEntity::OnCopied(const Component& source)
{
    // The copy shows the same materials. Without a share of its own, it would lose them as soon as
    // the source was destroyed.
    companions->toyMaterials = static_cast<const GameEntity&>(source).companions->toyMaterials;
}

// The order matters: materials and skin come first, then hashtags from the merchandise, from the
// save data and from the automatic rules, and last the functions, which are built from all of
// those hashtags in one go.
void GameEntity::Initialize()
{
    if (HasInitialized()) {
        Log::Warning(this, "{0} has been initialized, cannot do it again!", *this);
        return;
    }
    Scaler().Initialize();
    ApplyToyMaterials();
    Skin(merchandise ? merchandise->Skin() : nullptr);
    // Called outright, as Skin returns early when the value is the same, for instance when there
    // is neither a skin nor merchandise.
    UpdateChildUgcSkinAgents();

    if (merchandise)
        merchandise->SetupHashtagsForTemplateInstance(this);
    // Clone puts its save data in before it calls Initialize, so the hashtags saved with the
    // original reach the copy here.
    DynamicHashtagsSaveData().DoTo(this);
    AutoHashtagsSetter::Instance()->AutoSetHashtagsFor(this);
    UpdateHashtagFunctions();
    // Only now, as the functions have just been made for all of the changes above.
    HashtagContainer()->HashtagsChanged.Add(this, &GameEntity::HandleHashtagChanged);
    Messenger::AddListener(playRecordsUpdated, {this, &GameEntity::OnStoryPlayRecordsUpdated});

    InitializePhysicsAudio();
    initTime = Time::Now();
}

void GameEntity::ApplyToyMaterials()
{
    const std::vector<ObjectRenderPartsInfo::Part>& parts = RenderPartsInfo()->Parts();
    if (!merchandise)
        return;
    // What the merchandise made is found by comparing each part before and after. If three parts
    // go in and the second comes out with another material, that one alone is noted. The parts
    // have to keep their number and order in between.
    std::vector<const Material*> before;
    for (const auto& part : parts)
        before.push_back(part->SharedMaterial());
    merchandise->ApplyToyMaterialsTo(this);

    auto made = std::make_shared<MadeMaterials>();
    for (size_t i = 0; i < parts.size(); ++i)
        if (parts[i]->SharedMaterial() != before[i])
            made->materials.push_back(parts[i]->SharedMaterial());
    // If nothing changed, a share that came from OnCopied is kept. New materials replace it.
    if (!made->materials.empty())
        companions->toyMaterials = std::move(made);
}

void GameEntity::UpdateChildUgcSkinAgents()
{
    IAgent<UgcSkin>::SetActorToChildren(RenderersRoot()->object, skin);
    // This comes after the skin has been handed out, so that the default materials are taken with
    // it on.
    RenderPartsInfo()->UpdateDefaultMaterials();
}

void GameEntity::InitializePhysicsAudio()
{
    // Bodies that have a trigger already keep the one they have.
    for (const Ref<Rigidbody>& body : PhysicsInfo().Rigidbodies())
        if (body)
            body->object->GetOrAdd<PhysicsSoundTrigger>();
}

GameEntity* GameEntity::Clone(TemplateSpawner* spawner)
{
    if (!merchandise) {
        Log::Warning(this, "{0} has no merchandise. A plain copy of it may not function properly.", *this);
        // A plain copy comes with no Initialize here; its OnStart sees to that.
        return Instantiate(this);
    }
    // The template may give nothing, and then there is no copy to fill.
    const Ref<GameEntity> copy = merchandise->InstantiateTemplate(spawner);
    if (!copy)
        return nullptr;
    // The copy gets a SaveData object of its own, built from the original's. It has to be there
    // before Initialize, which reads the saved hashtags.
    copy->DataSaver().SetSaveData(std::make_shared<SaveData>(DataSaver().Data()->Json()));
    copy->Initialize();
    return copy;
}

void GameEntity::Merchandise(game::Merchandise* value)
{
    // By then the materials, skin and hashtags have come from the old merchandise. A late value is
    // refused with a warning, so the prop doesn't end up half one and half the other.
    if (HasInitialized())
        Log::Warning(object, "Cannot set {0} after GameEntity ({1}) has initialized.", "Merchandise", *this);
    else
        merchandise = value;
}

void GameEntity::Skin(UgcSkin* value)
{
    if (skin == value)
        return;
    // The old skin is kept for the event; listeners read the new one from the prop.
    const Ref<UgcSkin> previous = std::exchange(skin, value);
    // Before the set-up the agents are left alone, as Initialize updates them anyway.
    if (HasInitialized())
        UpdateChildUgcSkinAgents();
    SkinChanged.Raise(this, previous);
}

std::string GameEntity::BaseTitle() const
{
    std::string title = merchandise ? merchandise->BaseTitle() : "";
    // A prop without merchandise, or with an untitled one, goes by its object's name.
    return title.empty() ? Name() : title;
}

std::string GameEntity::GetPlayRecordsText()
{
    std::vector<std::string> lines;
    // Call this only while there is a current story.
    Story& story = *TempGameData::CurrentStory();
    for (const auto& record : story.PlayRecordStorage().Records()) {
        if (!record || !record->ContainsAchieverEntity(this))
            continue;
        const StoryMissionDesign* design = record->MissionDesign();
        // In the mood that he was in then.
        const std::string title = design ? StoryTextFormatter::Format(design->Description(),
                                               story.Character().Name(), record->StartEnergyPoints(), true)
                                         : "???";
        // One record can give several lines under the same title, such as "title / first note" and
        // "title / second note". Objectives that another prop achieved are passed over, though the
        // record names this one too.
        for (const auto& objective : record->FindKeyObjectiveRecords(true, false, true))
            if (objective && objective->achieverEntity == this)
                lines.push_back(title + " / " + objective->Note());
    }
    return Strings::Join(lines, "\n");
}

bool GameEntity::HasStory()
{
    game::HashtagContainer* container = HashtagContainer();
    // One note is enough. The container can be null for a prop that is being destroyed, and that
    // counts as no story.
    return container && std::ranges::any_of(container->Hashtags(), [](const Ref<Hashtag>& hashtag) {
        return hashtag && hashtag->As<NoteHashtag>();
    });
}

ObjectPhysicsInfo& GameEntity::PhysicsInfo() { return MadeOnce(companions->physicsInfo, PhysicsRoot()); }

Transform* GameEntity::RenderersRoot() const
{
    // This is const and makes nothing: until there is a render parts info, the prop's own
    // transform serves as the root.
    const ObjectRenderPartsInfo* info = Get<ObjectRenderPartsInfo>();
    return info ? info->RootTransform() : transform;
}

ObjectRenderPartsInfo* GameEntity::RenderPartsInfo()
{
    if (!companions->renderPartsInfo) {
        companions->renderPartsInfo = object->GetOrAdd<ObjectRenderPartsInfo>();
        // Done as soon as the info is first fetched, so callers get it ready for use.
        companions->renderPartsInfo->InitializeIfNotYet();
    }
    return companions->renderPartsInfo;
}

RendererBoundsInfo& GameEntity::RendererBoundsInfo()
{
    return MadeOnce(companions->rendererBoundsInfo, RenderersRoot());
}

SeeThroughEffect* GameEntity::SeeThroughEffect()
{
    // It belongs on the root of the renderers, which may be another object than the prop.
    return Required(companions->seeThroughEffect, *RenderersRoot()->object);
}

GameEntityBonusBounds& GameEntity::BonusBounds() { return companions->bonusBounds; }
GameEntityScaler& GameEntity::Scaler() { return MadeOnce(companions->scaler, this); }

GameEntityPlayerInteractions& GameEntity::PlayerInteractions()
{
    return MadeOnce(companions->playerInteractions, this);
}

GameEntityPropPlacerInteractions& GameEntity::PropPlacerInteractions()
{
    return MadeOnce(companions->propPlacerInteractions, this);
}

GameEntityDataSaver& GameEntity::DataSaver() { return MadeOnce(companions->dataSaver); }

GameEntityDynamicHashtagsSaveData& GameEntity::DynamicHashtagsSaveData()
{
    // The saved hashtags live under this key, and saves made with another one would not be found.
    return *DataSaver()
                .Root()
                .GetChildJsonObject<GameEntityDynamicHashtagsSaveData>("dy_hashtags")
                ->ValueNotNull();
}

HashtagContainer* GameEntity::HashtagContainer() { return Required(companions->hashtagContainer, *object); }
HashtagStates& GameEntity::HashtagStates() { return companions->hashtagStates; }

const std::vector<Ref<HashtagFunction>>& GameEntity::HashtagFunctions()
{
    return companions->hashtagFunctionsGetter.GetComponentsInChildren(this, true);
}

void GameEntity::UpdateHashtagFunctions()
{
    HashtagFunctionFactory::UpdateFunctionsFor(this);
    // After the factory, so that the list takes in the functions as it left them.
    companions->hashtagFunctionsGetter.Refresh();
}

Component* GameEntity::FindHashtagFunction(const TypeInfo& type)
{
    for (const Ref<HashtagFunction>& function : HashtagFunctions())
        if (function && function->Type().Is(type))
            return function;
    return nullptr;
}

void GameEntity::HandleHashtagChanged(game::HashtagContainer*)
{
    // The story hashtag is settled first, so that the functions are built with it in place.
    AutoHashtagsSetter::Instance()->AutoSetStoryHashtagFor(this);
    UpdateHashtagFunctions();
}

void GameEntity::OnStoryPlayRecordsUpdated() { AutoHashtagsSetter::Instance()->AutoSetStoryHashtagFor(this); }

Bounds GameEntity::GetBoundsSafely()
{
    const Bounds solid = PhysicsInfo().GetColliderBounds(true);
    // A size of exactly zero means that there is nothing solid to measure, for instance a prop
    // without colliders. The renderers then give the bounds.
    return solid.Size() == Vec3::Zero ? RendererBoundsInfo().GetBounds() : solid;
}

Bounds GameEntity::GetCachedBoundsSafely()
{
    const Bounds& solid = PhysicsInfo().GetCachedColliderBounds(true);
    // A kept size of zero is not trusted, and the bounds are measured anew. So a prop without
    // colliders gains nothing from the cache.
    return solid.Size() == Vec3::Zero ? GetBoundsSafely() : solid;
}

float GameEntity::GetSizeRadius()
{
    // Extents are half the size, so this is half the diagonal: extents of 1, 2 and 2 give 3. With
    // merchandise the template is measured instead and scaled, so at a scale of 2 the same extents
    // give 6, however the prop is turned.
    if (!merchandise)
        return GetBoundsSafely().extents.Length();
    return merchandise->TemplateMeshRendererBounds().extents.Length() * Scaler().GetUniformScale();
}

Room* GameEntity::OwnerRoom() { return Room::FindOwnerRoom(this); }

void GameEntity::MoveToRoom(Room* room)
{
    // Without a room the prop stays where it is.
    if (!room)
        return;
    object->SetParent(room->ContentRoot());
    // The prop may have come from a room that is inactive, or gone to one, so what the storage
    // knows of those is out of date.
    GameEntityStorage::MarkInactiveRoomsDirty();
}

void GameEntity::Drop()
{
    // This goes through a copy of the list, so the loop holds even if a drop changes the players.
    for (const Ref<Player>& player : std::vector(Players::Instances()))
        if (PlayerObjectsPicker* picker = player ? player->ObjectsPicker() : nullptr)
            picker->Drop(this);
}

// Physics moves the bodies and leaves the prop's own transform behind. This brings it to the main
// body, the first without a joint, while all that is below stays in place.
void GameEntity::SetPositionAndRotationByChildRigidbody()
{
    const std::vector<Ref<Rigidbody>>& bodies = PhysicsInfo().Rigidbodies();
    const auto main =
        std::ranges::find_if(bodies, [](const Ref<Rigidbody>& body) { return body && !body->Get<Joint>(); });
    // With fewer than two bodies, or when each hangs on a joint, there is no main one to follow,
    // and nothing moves.
    if (bodies.size() < 2 || main == bodies.end())
        return;

    // The places in the world are noted before the move, as children go along with their parent.
    // With the prop at 0 and its main body at 5, moving the prop to 5 would carry the body to 10;
    // it is put back to 5 afterwards.
    std::vector<std::pair<Vec3, Quat>> poses;
    for (const SceneObject* child : object->Children())
        poses.emplace_back(child->transform->Position(), child->transform->Rotation());
    transform->PositionAndRotation((*main)->transform->Position(), (*main)->transform->Rotation());
    // Direct children are enough, as those further down follow them. The poses are matched by
    // index, so the children must not change in between.
    for (int i = 0; i < object->ChildCount(); ++i)
        object->Child(i)->transform->PositionAndRotation(poses[i].first, poses[i].second);
}

void GameEntity::LogPhysicsInfo()
{
    ObjectPhysicsInfo& info = PhysicsInfo();
    Log::Info(this, "{0} colliders ({1} excluding triggers)", info.Colliders().size(),
        info.CollidersExcludingTriggers().size());
    Log::Info(this, "{0} rigidbodies: {1}", info.Rigidbodies().size(), info.Rigidbodies());
    // Each group becomes a line of its own below a heading with their number.
    std::vector<std::string> groups;
    for (const auto& group : info.ConnectedRigidbodyGroups())
        groups.push_back(group.ToString());
    Log::Info(this,
        Strings::Format("({0}) connected rigidbodies group:\n", groups.size()) + Strings::Join(groups, "\n"));
}

void GameEntity::LogSaveData() { Log::Info(this, "{0} {1}", *this, DataSaver().ToString()); }

}
