#pragma once
#include "framework/saves/levels/GameLevelInfo.h"
#include "game/stories/StoryCharacter.h"
#include "game/stories/StoryClock.h"
#include "game/stories/StoryPoints.h"
#include "game/stories/StorySettings.h"
#include "game/stories/StorySkin.h"

namespace framework {
class SavableTexture2D;
}

namespace game {

class DynamicMerchandiseShopAsset;
class DynamicStoryMissionDesignStorage;
class Hashtag;
class HousePreset;
class IdHashtagResources;
class IdMerchandiseResources;
class MerchandiseShopAsset;
class StoryEnding;
class StoryMissionDesignStorage;
class StoryOverride;
class StoryPlayRecordStorage;

/// One scenario: its house, cards, shops and look, and all that is saved of playing it (see `Saver`).
class Story : public GameLevelInfoBase
{
public:
    std::string sceneName; ///< Empty: like the asset.
    StorySettings settings;
    std::shared_ptr<DynamicStoryMissionDesignStorage> dynamicMissionStorage;
    std::shared_ptr<DynamicMerchandiseShopAsset> dynamicPropShop;
    std::shared_ptr<DynamicMerchandiseShopAsset> dynamicDecoShop;
    Ref<Texture2D> contentPreview;
    std::vector<std::shared_ptr<HousePreset>> newHousePresets;
    StorySkin skin;

    /// Its time, goal, energy or screenshot is another one.
    Event<Story*> Changed;

    virtual StorySettings& Settings() { return settings; }
    virtual StorySkin& Skin() { return skin; }
    virtual StoryCharacter& Character() { return character; }
    StoryPoints& Points() { return points; }
    StoryClock& Clock() { return clock; }
    StoryPlayRecordStorage& PlayRecordStorage();
    /// The same story with numbers of its own, in which a past play can be told as it began.
    StoryOverride* ShadowCopy();

    // Its own together with those of added content.
    StoryMissionDesignStorage* MissionDesignStorage();
    MerchandiseShopAsset* PropShopMerchStorage();
    MerchandiseShopAsset* DecoShopMerchStorage();
    DynamicStoryMissionDesignStorage& DynamicMissionStorage();
    DynamicMerchandiseShopAsset& DynamicPropShop();
    DynamicMerchandiseShopAsset& DynamicDecoShop();

    /// All that can come into its house, by name.
    IdMerchandiseResources& IdMerchRsc();
    IdHashtagResources& IdHashtagRsc();
    template<class T>
    std::vector<Ref<T>> FindUniqueHashtagsByType();

    int WorldNumber() const override { return 1; }
    int LevelNumber() const override;
    std::string SceneName() const override { return sceneName.empty() ? Name() : sceneName; }
    bool IsUnlocked() override { return Settings().IsUnlocked(); }
    bool IsCompleted() override { return HasPlayedEnding(); }
    /// Moves the numbers too, to where they fit.
    void IsCompleted(bool value) override;

    bool IsNewGame();
    /// Its time is used up.
    bool ReadyToEnd() { return points.TimeProgress() >= 1; }
    bool NeedToPlayEnding() { return !HasPlayedEnding() && ReadyToEnd(); }
    bool HasPlayedEnding();
    void HasPlayedEnding(bool value);
    /// The ending was won, and he has not been told yet how it ends.
    bool EndingIsUntold() { return Flag("ending_untold")->Value(); }
    void EndingIsUntold(bool value) { Flag("ending_untold")->Value(value); }
    /// The ending that was played, or else the first.
    std::shared_ptr<StoryEnding> EndingAchieved();

    /// Whether its box on the shelf has shown it already.
    bool LooksUnlocked();
    void LooksUnlocked(bool value);
    bool LooksCompleted();
    void LooksCompleted(bool value);
    bool HasPlayedManualDeco();
    void HasPlayedManualDeco(bool value);
    void MarkHasPlayedDeco();
    void MarkHasUsedHousePreset();

    Texture2D* Screenshot();
    /// Keeps a copy.
    void Screenshot(Texture2D* value);
    Texture2D* DefaultScreenshot();

    void OnChanged() { Changed.Raise(this); }
    void SetAsCurrent();
    void SetToTransformChildAgents(Transform* root);

    void LogPlayRecords();
    void ClearLastPlayRecord();
    void RemoveLastPlayRecord();
    void LogAllMerchandises();

    void OnEnable() override;

private:
    std::shared_ptr<SavableBool> Flag(std::string_view name) { return Saver().GetChildBool(name); }
    SavableTexture2D& ScreenshotSaver();
    std::vector<Ref<EngineObject>> AllHashtags();
    void HandleCriticalPointsChanged(StoryPoints*) { OnChanged(); }

    StoryPoints points{this};
    StoryClock clock{this};
    StoryCharacter character{this};
    std::shared_ptr<StoryPlayRecordStorage> playRecordStorage;
    std::shared_ptr<SavableTexture2D> screenshotSaver;
    std::shared_ptr<IdMerchandiseResources> idMerchRsc;
    std::shared_ptr<IdHashtagResources> idHashtagRsc;
    Ref<StoryOverride> shadowCopy;
    Ref<MerchandiseShopAsset> shopWithCategoryLocks;
    bool categoryLocksAreCleared = false;

    DESCRIBE(Story, GameLevelInfoBase,
        (sceneName, settings, dynamicMissionStorage, dynamicPropShop, dynamicDecoShop, contentPreview,
            newHousePresets, skin),
        (OnChanged, SetAsCurrent, SetToTransformChildAgents, MarkHasPlayedDeco, MarkHasUsedHousePreset,
            LogPlayRecords, ClearLastPlayRecord, RemoveLastPlayRecord, LogAllMerchandises))
};

template<class T>
std::vector<Ref<T>> Story::FindUniqueHashtagsByType()
{
    std::vector<Ref<T>> found;
    for (EngineObject* hashtag : AllHashtags())
        if (T* typed = hashtag->As<T>(); typed && std::find(found.begin(), found.end(), typed) == found.end())
            found.push_back(typed);
    return found;
}

/// A story that has its settings and look from another one, but saves for itself.
class StoryOverride : public Story
{
public:
    Ref<Story> story;
    bool InheritCharacter = false;

    static StoryOverride* CreateInstanceFor(Story* sourceStory);

    bool Active() const override { return story && story->Active(); }
    StorySettings& Settings() override { return story ? story->Settings() : settings; }
    StorySkin& Skin() override { return story ? story->Skin() : skin; }
    StoryCharacter& Character() override
    {
        return InheritCharacter && story ? story->Character() : Story::Character();
    }

    DESCRIBE(StoryOverride, Story, (story, InheritCharacter))
};

using StoryAssetEvent = BoundEvent<Story*>;

}
