/*
 * Turns the data of one boss play into a dressed room, a customized boss and the mission text that
 * goes with it. SetupBossScene works on the current room and on the boss that is there, so the
 * boss's scene must be loaded before it is called. Each PropSource gives a prop and a hint, from
 * merchandise or from a key objective of the mission; the boss and the hint mission both go
 * through the sources in the same order. CreateMission doesn't need the setup's results and looks
 * up the mission in the scene by itself.
 */
#include "game/stories/play/BossPlay.h"
#include "engine/rendering/Material.h"
#include "framework/motion/sounds/AudioClipSetting.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/bosses/Boss.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/entities/skins/UgcSkin.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomAudio.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/missions/designs/MissionFactory.h"
#include "game/missions/kinds/MissionBossProgress.h"
#include "game/missions/kinds/MissionDummy.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

namespace {

// Ground is what can be neither placed nor saved and has the keyword in its merchandise's name, in
// lower case as written there.
bool IsGround(const GameEntity* entity)
{
    return entity && !entity->IsPlaceable() && !entity->CanBeSaved() && entity->Merchandise() &&
        entity->Merchandise()->Name().find(BossPlay::GroundMerchandiseKeyword) != std::string::npos;
}

// The child belongs to the composite through its object's parent. It may be null, so callers check
// before they fill it in.
template<class T>
T* AddChild(const MissionComposite& composite)
{
    T* child = MissionFactory::InstantiateMission<T>();
    if (child)
        child->object->SetParent(composite.object);
    return child;
}

}

// Merchandise needs no mission; a key objective without one gives an empty prop.
MerchandiseOrGameEntity BossPlay::PropSource::GetProp(StoryMission* mission) const
{
    if (sourceType == SourceType::Merchandise)
        return merchandise.Get();
    return mission ? mission->KeyAchieverAt(keyObjectiveIndex) : nullptr;
}

// Unlike the prop, the hint is empty without a mission even when the source is merchandise.
LocalizedText BossPlay::PropSource::GetHint(StoryMission* mission) const
{
    if (!mission)
        return {};
    if (sourceType == SourceType::Merchandise)
        return merchHint;
    const auto objective = mission->KeyObjectiveAt(keyObjectiveIndex);
    return objective ? objective->LocalizedHint() : LocalizedText();
}

// Keeps a hint from being stored that was written while the source was still merchandise.
void BossPlay::PropSource::OnBeforeSerialize()
{
    if (sourceType != SourceType::Merchandise)
        merchHint = {};
}

BossPlay::BossPlay() : skinEmbedded(std::make_shared<UgcSkinEmbedded>()) {}

// Made on the first call and kept, so that later calls get the same one.
RoomAudio* BossPlay::RoomAudio()
{
    if (!roomAudio)
        roomAudio = RoomAudio::Create(roomBgm);
    return roomAudio;
}

UgcSkin* BossPlay::Skin() const { return skinEmbedded ? skinEmbedded->Skin() : nullptr; }

void BossPlay::SetupBossScene(StoryMission* propSourcesMission)
{
    if (Room* room = RoomStorage::CurrentRoomInScene())
        room->Audio(RoomAudio());
    if (envLight)
        ReplaceEnvLight();
    // All four parts count: black with an alpha of 1 is painted, and only (0, 0, 0, 0) leaves the
    // ground alone.
    if (groundColor != Color(0, 0, 0, 0))
        PaintGround();
    SetupBossInstance(propSourcesMission);
}

void BossPlay::ReplaceEnvLight() const
{
    // The old lights go before the new one is made; searched for afterwards, a new light with the
    // same tag would be destroyed as well.
    for (SceneObject* light : Scenes::WithTag("Env Light"))
        Destroy(light);
    SceneObject* light = Instantiate(envLight);
    if (const Room* room = RoomStorage::CurrentRoomInScene())
        light->SetParent(room->ContentRoot());
}

void BossPlay::PaintGround() const
{
    // The color goes to the shared material, so it shows on whatever else uses that material.
    for (GameEntity* entity : GameEntityStorage::ActiveAll())
        if (IsGround(entity))
            for (const auto& part : entity->RenderPartsInfo()->Parts())
                if (Material* material = part->SharedMaterial())
                    material->Color(groundColor);
}

void BossPlay::SetupBossInstance(StoryMission* propSourcesMission) const
{
    Boss* boss = Boss::Instance();
    if (!boss)
        return Log::Warning(LogContext(bossSceneName), "Failed to find boss!");
    std::vector<MerchandiseOrGameEntity> props;
    std::vector<LocalizedText> hints;
    // A source without a prop or a hint still adds its empty entry, so that index i means the same
    // source in both lists.
    for (const PropSource& source : propSources) {
        props.push_back(source.GetProp(propSourcesMission));
        hints.push_back(source.GetHint(propSourcesMission));
    }
    boss->Customize(std::move(props), std::move(hints));
    boss->Settings(settings);
    boss->Skin(Skin());
}

// Null if the composite can't be made. The progress and the hints are its children, and each is
// left out if it can't be made.
MissionComposite* BossPlay::CreateMission() const
{
    auto* composite = MissionFactory::InstantiateMission<MissionComposite>();
    if (!composite)
        return nullptr;
    composite->description = title;
    composite->keyMissionObjectiveIndexes.clear();
    if (auto* progress = AddChild<MissionBossProgress>(*composite))
        progress->descriptionFormat = progressDescriptionFormat;

    GameEntityObjectives objectives;
    if (StoryMission* mission = GameMissionController::MissionInScene())
        for (const PropSource& source : propSources)
            objectives.push_back(std::make_shared<GameEntityObjective>(
                source.GetProp(mission).GameEntity(), source.GetHint(mission)));
    // The boss gets the list built from the sources and gives back the one to use; without a boss
    // that list stays as it is.
    if (Boss* boss = Boss::Instance())
        objectives = boss->GetObjectivesForHintMission(std::move(objectives));
    for (const LocalizedText& text : hintTexts)
        if (auto* hint = AddChild<MissionDummy>(*composite)) {
            hint->description = text;
            // Each hint gets the same objectives, whichever text it shows.
            hint->dummyObjectives = objectives;
            hint->dummyProgress = 1;
        }
    // Comes last, when the children hang under the composite.
    composite->ReloadMissions();
    return composite;
}

std::vector<std::pair<const LocalizedText*, std::string>> BossPlay::GetAutoTextAssetNameDict() const
{
    std::vector<std::pair<const LocalizedText*, std::string>> names{
        {&title, "title"}, {&progressDescriptionFormat, "progress"}};
    // A single hint is called "hint", two are "hint_0" and "hint_1". The pointers lead into this
    // object's own lists, so they hold only until those change.
    for (size_t i = 0; i < hintTexts.size(); ++i)
        names.emplace_back(&hintTexts[i], hintTexts.size() == 1 ? "hint" : Strings::Format("hint_{0}", i));
    // The number is the source's place in the list, not a running count: if only sources 0 and 2
    // have a hint, the names are "prop_0" and "prop_2".
    for (size_t i = 0; i < propSources.size(); ++i)
        if (propSources[i].merchHint.IsValid())
            names.emplace_back(&propSources[i].merchHint, Strings::Format("prop_{0}", i));
    return names;
}

}
