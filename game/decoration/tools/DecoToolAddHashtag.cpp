/*
 * Sticks the hashtags of the tool's merchandise onto the prop it points at. OnStart copies them
 * into instances and strips the tool itself; each frame then aims, and where a preview is allowed,
 * puts those same instances on the detected prop for a trial. CheckCanPlace refuses props that are
 * not valid or on which the sticker would do nothing. A use keeps the instances on the prop and
 * also writes them to its save data, and an undo takes both back. Because preview and use share
 * the instances, they must not be added to a prop twice.
 */
#include "game/decoration/tools/DecoToolAddHashtag.h"

#include "framework/values/StoredNumbers.h"
#include "framework/wiring/agents/Agent.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityDynamicHashtagsSaveData.h"
#include "game/entities/PropMount.h"
#include "game/entities/sensing/GameEntityRenderPartSelector.h"
#include "game/entities/sensing/GameEntityScreenPointDetector.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/NoteHashtag.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/hashtags/looks/MaterialHashtag.h"
#include "game/hashtags/looks/MaterialHashtagFunc.h"
#include "game/hashtags/looks/ResizeHashtagFunc.h"
#include "game/house/layout/HouseSnapshotTaker.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

// One matching pair is enough. Empty entries are skipped, and an empty list on either side matches
// nothing.
bool DecoToolAddHashtag::GameEntityFinderByHashtag::IsApplicableFor(
    const std::vector<Ref<Hashtag>>& hashtagsToAdd) const
{
    for (const Hashtag* added : hashtagsToAdd)
        for (const Hashtag* own : hashtags)
            if (added && own && added->IsSameAs(own, compareMethod))
                return true;
    return false;
}

static HouseSnapshotTaker* Snapshots()
{
    const PropPlacer* placer = PropPlacer::Instance();
    return placer ? placer->HouseSnapshotTaker() : nullptr;
}

static NoteHashtag* FirstNoteOf(const HashtagInstanceList& instances)
{
    for (const auto& instance : instances)
        if (auto* note = instance->Hashtag()->As<NoteHashtag>())
            return note;
    return nullptr;
}

Hashtag* DecoToolAddHashtag::MainHashtag() const
{
    return hashtagInstancesToAdd.empty() ? nullptr : hashtagInstancesToAdd.front()->Hashtag();
}

// No prop at all counts as valid here, so callers that need one check for it themselves. After
// that a story refuses first, and an empty validEntities lets all others through.
bool DecoToolAddHashtag::IsValidForGameEntity(GameEntity* entity) const
{
    if (!entity)
        return true;
    if (ignoreEntityWithStory && entity->HasStory())
        return false;
    return validEntities.empty() || std::ranges::count(validEntities, entity, &Ref<GameEntity>::Get) > 0;
}

// Reads the flag that Aim stored, so the answer is as old as the last aiming; CheckCanPlace
// therefore tests the detected prop afresh as well.
bool DecoToolAddHashtag::IsValidForCurrentEntity() const
{
    return BoolBehaviour::Get(isValidForCurrentEntity, false);
}

bool DecoToolAddHashtag::HasDescriptionSourceHashtag() const
{
    return BoolBehaviour::Get(hasDescriptionSourceHashtag, false);
}

PropPlacerObject::CheckResult DecoToolAddHashtag::CheckCanPlace()
{
    const PropPlacerObject::CheckResult check = DecoToolForGameEntity::CheckCanPlace();
    if (check.success && !(IsValidForCurrentEntity() && IsValidForGameEntity(DetectedEntity())))
        return {false, notValid};
    // A successful base check means that a prop is detected, so it can be dereferenced here. After
    // a failed one the refusal is emptied and the base result is passed on as it is.
    refusal = check.success ? WhyIdleOn(*DetectedEntity()) : std::string();
    return refusal.empty() ? check : PropPlacerObject::CheckResult{false, refusal};
}

// The text of a fitting pair goes before the general one. The sticker counts as in vain only if
// each of its hashtags is, so one that still does something is enough to allow it. The test for an
// empty list is needed because all_of is true for no elements.
std::string DecoToolAddHashtag::WhyIdleOn(GameEntity& entity) const
{
    if (const IdlePair* pair = FindIdlePair(entity))
        return pair->why.ToString();
    const bool isInVain = !hashtagInstancesToAdd.empty() &&
        std::ranges::all_of(
            hashtagInstancesToAdd, [&](const auto& added) { return IsAddedInVain(*added, entity); });
    return isInVain ? hasItAlready.ToString() : std::string();
}

bool DecoToolAddHashtag::IsAddedInVain(const HashtagInstance& added, GameEntity& entity) const
{
    if (HashtagContainer::HashtagsContains(addingUp, added.Hashtag(), HashtagCompareMethod::Category))
        return false;
    // During a trial the prop already carries the sticker's own instance, so one is allowed for:
    // an amount of 1 is just the preview, while 2 means that the prop had the hashtag before.
    // Paint on trial is judged by whether it shows, if the prop has a function for materials.
    const bool isOnTrial = livePreviewEntity == &entity;
    const auto* paints = isOnTrial && added.Hashtag()->As<MaterialHashtag>()
        ? entity.TryGetHashtagFunction<MaterialHashtagFunc>()
        : nullptr;
    return paints ? !paints->Shows(added)
                  : entity.HashtagContainer()->GetTagAmount(added.Hashtag()) > (isOnTrial ? 1 : 0);
}

static bool IsNearWall(GameEntity& entity)
{
    constexpr float reach = 0.3f;
    const std::vector<Bounds>& rooms = CameraFocusBoundsStorage::AllBounds();
    const Bounds thing = entity.GetBoundsSafely();
    // A prop whose side is 0.2 from the wall is near, as is one that reaches through it, since the
    // distance is then negative. Without any room all props count as near, so farFromWalls refuses
    // none.
    return rooms.empty() || thing.Min().x - rooms.front().Min().x < reach ||
        rooms.front().Max().x - thing.Max().x < reach || rooms.front().Max().z - thing.Max().z < reach;
}

bool DecoToolAddHashtag::IdlePair::AreIdleOn(GameEntity& entity, const Instances& added) const
{
    // Goes first because it overrules all the conditions below, of which a single one is enough.
    if (entity.HashtagContainer()->ContainsAnyHashtagIn(unless, compareMethod))
        return false;
    return entity.HashtagContainer()->ContainsAnyHashtagIn(on, compareMethod) ||
        (onMounted && entity.Get<PropMount>()) || (farFromWalls && !IsNearWall(entity)) ||
        (needs && !needs->HasControllableHashtagsIn(&entity)) ||
        (sizes && std::ranges::none_of(added, [&](const auto& each) {
            return sizes->WouldChange(each->Hashtag()->template As<ResizeHashtag>(), entity);
        }));
}

// Returns the first fitting pair in list order, so the order decides which reason is shown. A pair
// must cover all hashtags of the sticker: one that lists only A does not apply to a sticker with A
// and B. The result points into idlePairs.
const DecoToolAddHashtag::IdlePair* DecoToolAddHashtag::FindIdlePair(GameEntity& entity) const
{
    const auto found = std::ranges::find_if(idlePairs, [&](const IdlePair& pair) {
        return !hashtagInstancesToAdd.empty() &&
            std::ranges::all_of(hashtagInstancesToAdd,
                [&](const auto& added) {
                    return HashtagContainer::HashtagsContains(
                        pair.hashtags, added->Hashtag(), pair.compareMethod);
                }) &&
            pair.AreIdleOn(entity, hashtagInstancesToAdd);
    });
    return found == idlePairs.end() ? nullptr : &*found;
}

void DecoToolAddHashtag::OnStart()
{
    // Has to come first, as the note flag, the main hashtag and the preview are all taken from the
    // list it fills.
    CollectHashtags();
    BoolBehaviour::Set(hasDescriptionSourceHashtag, FirstNoteOf(hashtagInstancesToAdd) != nullptr);
    IAgent<Hashtag>::SetActorToChildren(object, MainHashtag(), true);
    SetUpLivePreview();
}

void DecoToolAddHashtag::CollectHashtags()
{
    GameEntity* tool = Get<GameEntity>();
    if (!tool || !tool->Merchandise())
        return;
    for (Hashtag* hashtag : tool->Merchandise()->Hashtags())
        if (hashtag)
            hashtagInstancesToAdd.push_back(std::make_shared<HashtagInstance>(hashtag));
    // The sticker itself is not to walk or glow.
    if (!tool->HasInitialized())
        tool->Initialize();
    // The instances were made from the merchandise and not from this container, so emptying it
    // costs the sticker nothing of what it hands out.
    tool->HashtagContainer()->RemoveHashtags(tool->HashtagContainer()->Hashtags());
}

void DecoToolAddHashtag::SetUpLivePreview()
{
    // A single hashtag outside the preview categories turns the preview off for the whole sticker.
    livePreviewEnabled = !livePreviewCategoryHashtags.empty() &&
        std::ranges::all_of(hashtagInstancesToAdd, [&](const auto& instance) {
            return HashtagContainer::HashtagsContains(
                livePreviewCategoryHashtags, instance->Hashtag(), HashtagCompareMethod::Category);
        });
    for (const auto& instance : hashtagInstancesToAdd) {
        const auto* paint = instance->Hashtag()->As<MaterialHashtag>();
        if (livePreviewEnabled && paint && paint->targetType == MaterialHashtag::TargetType::Part) {
            // Paint for one part needs data to keep the chosen part in. UseToolTo saves the same
            // data, so the part seen in the preview is the one that stays.
            instance->Data(std::make_shared<SaveData>());
            livePreviewChoiceTargetMaterialHashtagInstances.push_back(instance);
        }
    }
    if (livePreviewPartSelector)
        livePreviewPartSelector->Enabled(!livePreviewChoiceTargetMaterialHashtagInstances.empty());
}

void DecoToolAddHashtag::OnFrame()
{
    // The detector is switched off while a confirmation is open, which also keeps the previewed
    // prop and part from changing.
    if (entityDetector && entityDetector->Enabled() && !object->IsDying())
        Aim();
    if (onNoteHashtagTitleChanged) {
        const NoteHashtag* note = FirstNoteOf(hashtagInstancesToAdd);
        onNoteHashtagTitleChanged.Raise(note ? note->GetTitleFor(lastDetectedEntity.Get()) : std::string());
    }
}

void DecoToolAddHashtag::Aim()
{
    lastDetectedEntity = DetectedEntity();
    BoolBehaviour::Set(isValidForCurrentEntity, IsValidForGameEntity(lastDetectedEntity));
    if (!livePreviewEnabled)
        return;
    LivePreviewEntity(lastDetectedEntity);
    if (livePreviewPartSelector && livePreviewPartSelector->Enabled()) {
        livePreviewPartSelector->TargetEntity(livePreviewEntity);
        LivePreviewChoice(livePreviewPartSelector->DetectRenderPartAtPoint(transform->Position()));
    }
}

void DecoToolAddHashtag::LivePreviewEntity(GameEntity* value)
{
    if (value == livePreviewEntity)
        return;
    // The old prop has to let go of the shared instances before the new one gets them.
    if (livePreviewEntity)
        livePreviewEntity->HashtagContainer()->RemoveHashtagInstances(hashtagInstancesToAdd);
    livePreviewEntity = value;
    LivePreviewChoice(0);
    if (value)
        value->HashtagContainer()->AddHashtagInstances(hashtagInstancesToAdd);
}

void DecoToolAddHashtag::LivePreviewChoice(int value)
{
    if (std::exchange(livePreviewChoice, value) == value ||
        livePreviewChoiceTargetMaterialHashtagInstances.empty())
        return;
    const int count =
        livePreviewEntity ? static_cast<int>(livePreviewEntity->RenderPartsInfo()->Parts().size()) : 0;
    // Wraps the choice into the range of parts: with 4 parts, 5 becomes 1 and -1 becomes 3. The
    // second remainder is needed because % keeps the sign in C++. Without parts the index is -1.
    const int part = count > 0 ? (value % count + count) % count : -1;
    for (const auto& instance : livePreviewChoiceTargetMaterialHashtagInstances)
        MaterialHashtag::SaveOverridePartIndex(part, instance->Data().get());
    if (livePreviewEntity)
        if (auto* paints = livePreviewEntity->TryGetHashtagFunction<MaterialHashtagFunc>())
            paints->UpdateMaterials();
}

bool DecoToolAddHashtag::UseToolTo(GameEntity* entity)
{
    if (!entity || !IsValidForGameEntity(entity))
        return false;
    if (HouseSnapshotTaker* snapshots = Snapshots())
        snapshots->TakeSnapshot();
    // If the prop is already on trial this does nothing, which keeps the instances from being
    // added a second time.
    if (livePreviewEnabled)
        LivePreviewEntity(entity);
    else
        entity->HashtagContainer()->AddHashtagInstances(hashtagInstancesToAdd);
    for (const auto& instance : hashtagInstancesToAdd)
        entity->DynamicHashtagsSaveData().Add(instance->Hashtag(), instance->Data());
    return true;
}

void DecoToolAddHashtag::UndoUseToolTo(GameEntity* entity)
{
    if (HouseSnapshotTaker* snapshots = Snapshots()) {
        snapshots->RevertToSnapshot(true);
        snapshots->ClearSnapshot();
    }
    // A previewed prop had the instances before the snapshot was taken, so they are taken off
    // explicitly here.
    entity->HashtagContainer()->RemoveHashtagInstances(hashtagInstancesToAdd);
    for (const auto& instance : hashtagInstancesToAdd)
        entity->DynamicHashtagsSaveData().Remove(instance->Hashtag());
    // Set directly, as the instances are already off. The next Aim then sees a change and can
    // start the trial again.
    livePreviewEntity = nullptr;
}

void DecoToolAddHashtag::OnDestroy()
{
    // Without a target the trial ends here; with one the hashtags stay on the prop.
    if (!ToolTargetEntity())
        LivePreviewEntity(nullptr);
    if (livePreviewPartSelector)
        livePreviewPartSelector->ClearResources();
}

}
