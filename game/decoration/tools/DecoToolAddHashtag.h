#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/decoration/tools/DecoToolForGameEntity.h"
#include "game/hashtags/Hashtag.h"
#include "game/missions/objectives/GameEntityFinder.h"

namespace framework {
class BoolBehaviour;
}

namespace game {

class ButtonHashtagSettings;
class GameEntityRenderPartSelector;
class HashtagInstance;
class ResizeHashtagFuncSettings;

/// A sticker: gives a prop the hashtags of the sticker's merchandise, for good.
class DecoToolAddHashtag : public DecoToolForGameEntity
{
public:
    /// The props that suit some stickers.
    struct GameEntityFinderByHashtag
    {
        std::vector<Ref<Hashtag>> hashtags;
        HashtagCompareMethod compareMethod = HashtagCompareMethod::Category;
        GameEntityFinder entityFinder;

        bool IsApplicableFor(const std::vector<Ref<Hashtag>>& hashtagsToAdd) const;

        DESCRIBE(GameEntityFinderByHashtag, void, (hashtags, compareMethod, entityFinder))
    };

    /// Hashtags that do nothing on some props.
    struct IdlePair
    {
        HashtagList hashtags;
        HashtagList on;                       ///< On those with any of these,
        bool onMounted = false;               ///< on those that belong on a wall or ceiling,
        bool farFromWalls = false;            ///< on those that are out of reach of any,
        Ref<ButtonHashtagSettings> needs;     ///< on those that have nothing for these to switch,
        Ref<ResizeHashtagFuncSettings> sizes; ///< and on those that have the least or greatest of these.
        HashtagList unless;                   ///< but never on those with any of these.
        HashtagCompareMethod compareMethod = HashtagCompareMethod::Category;
        LocalizedText why;

        bool AreIdleOn(GameEntity& entity, const std::vector<std::shared_ptr<HashtagInstance>>& added) const;

        DESCRIBE(
            IdlePair, void, (hashtags, on, onMounted, farFromWalls, needs, sizes, unless, compareMethod, why))
    };

    bool ignoreEntityWithStory = true;          ///< Props that have played a role are refused.
    std::vector<Ref<GameEntity>> validEntities; ///< If there are any, all others are refused.
    std::vector<IdlePair> idlePairs;            ///< A sticker that would do nothing is refused.
    HashtagList addingUp;                       ///< Only of these categories a prop gets what it has already.
    LocalizedText hasItAlready;                 ///< Why not, for the others.
    Ref<BoolBehaviour> isValidForCurrentEntity; ///< Without it, nothing can be stuck anywhere.
    /// Such hashtags show while it only points at a prop.
    std::vector<Ref<Hashtag>> livePreviewCategoryHashtags;
    Ref<GameEntityRenderPartSelector> livePreviewPartSelector;
    Ref<BoolBehaviour> hasDescriptionSourceHashtag;
    BoundEvent<std::string> onNoteHashtagTitleChanged;

    Hashtag* MainHashtag() const;
    bool IsValidForGameEntity(GameEntity* entity) const;
    bool IsValidForCurrentEntity() const;
    /// Whether it hands out a role.
    bool HasDescriptionSourceHashtag() const;

    /// The prop that has the hashtags on trial, and which of its parts gets the paint.
    GameEntity* LivePreviewEntity() const { return livePreviewEntity; }
    int LivePreviewChoice() const { return livePreviewChoice; }

    PropPlacerObject::CheckResult CheckCanPlace() override;

    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    using Instances = std::vector<std::shared_ptr<HashtagInstance>>;

    bool UseToolTo(GameEntity* entity) override;
    void UndoUseToolTo(GameEntity* entity) override;
    void CollectHashtags();
    /// Why it would do nothing there; empty where it does something.
    std::string WhyIdleOn(GameEntity& entity) const;
    const IdlePair* FindIdlePair(GameEntity& entity) const;
    bool IsAddedInVain(const HashtagInstance& added, GameEntity& entity) const;
    void SetUpLivePreview();
    void LivePreviewEntity(GameEntity* value);
    void LivePreviewChoice(int value);
    void Aim();

    Ref<GameEntity> lastDetectedEntity, livePreviewEntity;
    std::string refusal;
    bool livePreviewEnabled = false;
    int livePreviewChoice = 0;
    Instances hashtagInstancesToAdd, livePreviewChoiceTargetMaterialHashtagInstances;

    DESCRIBE(DecoToolAddHashtag, DecoToolForGameEntity,
        (ignoreEntityWithStory, validEntities, idlePairs, addingUp, hasItAlready, isValidForCurrentEntity,
            livePreviewCategoryHashtags, livePreviewPartSelector, hasDescriptionSourceHashtag,
            onNoteHashtagTitleChanged),
        (MainHashtag, (void(GameEntity*))LivePreviewEntity, (int() const)LivePreviewChoice))
};

}
