// What a stage may build a ladder of: cubes with a word on them, and pieces that it pins and frees.
#include "engine/ui/graphics/UiText.h"
#include "framework/wiring/Lists.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/holding/FixedHashtagFunc.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

/// A cube that shows a line by chance, or the title of one of the mission's props.
class LadderCube : public Component
{
public:
    struct cubeSetting
    {
        std::string content;
        DESCRIBE(cubeSetting, void, (content))
    };

    Ref<UiText> text; ///< None: the first one below.
    bool isRandomContent = false;
    float randomProb = 0.5f; ///< Else it keeps its own text.
    std::vector<cubeSetting> randomSettings;
    bool isSlotOfKeyObject = false;
    Ref<Merchandise> targetMerchandise;

    Merchandise* TargetMerchandise() const { return targetMerchandise; }
    void TargetMerchandise(Merchandise* value)
    {
        if (std::exchange(targetMerchandise, value) != value && value && text)
            text->Text(value->Title());
    }

    void OnCreate() override
    {
        if (!text)
            text = GetBelow<UiText>();
        if (!isRandomContent || randomSettings.empty() || Random::Value() > randomProb)
            return;
        if (const std::string line = GetRandomElement(randomSettings).content; text && !line.empty())
            text->Text(line);
    }

    DESCRIBE(LadderCube, Component,
        (text, isRandomContent, randomProb, randomSettings, isSlotOfKeyObject, targetMerchandise),
        ((void(Merchandise*))TargetMerchandise))
};

/// Hands the props of the current mission to the cubes that have a place for one.
class LadderCubeManager : public Component
{
public:
    std::vector<Ref<LadderCube>> cubes; ///< None: those below.
    std::vector<Ref<LadderCube>> slotCubes;
    std::vector<Ref<Merchandise>> keyObjects;
    bool autoSyncCurrentMissionArchivers = false;
    std::vector<int> targetKeyObjectIndexs; ///< Which key object each slot shows.

    /// Fewer than two leave the key objects as they are.
    void SyncCurrentMissionArchivers()
    {
        const StoryMission* mission = GameMissionController::MissionInScene();
        if (!mission)
            return;
        std::vector<Ref<Merchandise>> found;
        for (const auto& objective : mission->Objectives())
            if (const GameEntity* entity = objective ? objective->AchieverEntity() : nullptr;
                entity && entity->merchandise)
                found.push_back(entity->merchandise);
        if (found.size() >= 2)
            keyObjects = std::move(found);
    }

    void InitializeSlotsFromTargetMerchandises()
    {
        if (keyObjects.empty())
            return;
        for (size_t slot = 0; slot < std::min(slotCubes.size(), targetKeyObjectIndexs.size()); ++slot) {
            const int index = targetKeyObjectIndexs[slot];
            if (index < 0 || index >= std::ssize(keyObjects))
                Log::Warning(this, "There is no key object {0} for slot {1}.", index, slot);
            else if (slotCubes[slot] && keyObjects[index])
                slotCubes[slot]->TargetMerchandise(keyObjects[index]);
        }
    }

    void OnCreate() override
    {
        if (cubes.empty())
            object->EachBelow<LadderCube>([this](LadderCube& cube) { cubes.push_back(&cube); });
        for (LadderCube* cube : cubes)
            if (cube && cube->isSlotOfKeyObject)
                slotCubes.push_back(cube);
    }
    void OnEnable() override
    {
        if (autoSyncCurrentMissionArchivers)
            SyncCurrentMissionArchivers();
    }

    DESCRIBE(LadderCubeManager, Component,
        (cubes, slotCubes, keyObjects, autoSyncCurrentMissionArchivers, targetKeyObjectIndexs),
        (SyncCurrentMissionArchivers, InitializeSlotsFromTargetMerchandises))
};

/// Toolbox: Lets a stage pin the fixed prop that it is part of, or free it for a while.
class LadderUnit : public Component
{
public:
    GameEntity* MyGameEntity() const { return GetAbove<GameEntity>(); }
    FixedHashtagFunc* FixedHashtag() const
    {
        return MyGameEntity() ? MyGameEntity()->TryGetHashtagFunction<FixedHashtagFunc>() : nullptr;
    }
    void SetFixedHashtagFixed() { Set(FixedHashtagFunc::FixState::Fixed); }
    void SetFixedHashtagTempFree() { Set(FixedHashtagFunc::FixState::TemporaryFree); }

private:
    void Set(FixedHashtagFunc::FixState state) const
    {
        if (FixedHashtagFunc* fixed = FixedHashtag())
            fixed->CurrentFixState(state);
    }

    DESCRIBE(LadderUnit, Component, (), (SetFixedHashtagFixed, SetFixedHashtagTempFree, FixedHashtag))
};

}
