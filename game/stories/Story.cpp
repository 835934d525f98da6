/*
 * Answers questions about one story from what is saved for it, and builds its heavier helpers when
 * they are first asked for. Yes-or-no state lives in named flags in the story's save, while time
 * and goal live in `StoryPoints`, whose setters look at the completion flag, so the order of
 * writes matters when a story is completed or reopened. A change of time, goal or energy travels
 * from `points` through the subscription in `OnEnable` to `Changed`, which a new screenshot raises
 * too. `StoryOverride` reuses all of this with another story's settings and skin.
 */
#include "game/stories/Story.h"
#include "framework/saves/SavableBytes.h"
#include "game/flow/TempGameData.h"
#include "game/hashtags/Hashtag.h"
#include "game/hashtags/IdHashtagResources.h"
#include "game/shop/MerchandiseShopAsset.h"
#include "game/shop/merchandise/AllMerchandiseStorage.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/StoryEnding.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "game/stories/photos/LocalStorageSettings.h"
#include "game/stories/records/StoryPlayRecordStorage.h"

namespace game {

namespace {

// The arguments count only on the call that makes the object; later calls return the one already
// held.
template<class T, class... Arguments>
T& MadeOnce(std::shared_ptr<T>& held, Arguments... arguments)
{
    if (!held)
        held = std::make_shared<T>(arguments...);
    return *held;
}

}

void Story::OnEnable() { points.CriticalPointsChanged.Add(this, &Story::HandleCriticalPointsChanged); }

StoryPlayRecordStorage& Story::PlayRecordStorage() { return MadeOnce(playRecordStorage, this); }

StoryOverride* Story::ShadowCopy()
{
    if (!shadowCopy) {
        shadowCopy = StoryOverride::CreateInstanceFor(this);
        shadowCopy->Name(Name() + "_shadow_copy");
        // Without this the copy would answer with a character of its own, whose name is read from
        // the copy's save and not from this story's.
        shadowCopy->InheritCharacter = true;
    }
    return shadowCopy;
}

DynamicStoryMissionDesignStorage& Story::DynamicMissionStorage() { return MadeOnce(dynamicMissionStorage); }
DynamicMerchandiseShopAsset& Story::DynamicPropShop() { return MadeOnce(dynamicPropShop); }
DynamicMerchandiseShopAsset& Story::DynamicDecoShop() { return MadeOnce(dynamicDecoShop); }
StoryMissionDesignStorage* Story::MissionDesignStorage() { return DynamicMissionStorage().Instance(); }
MerchandiseShopAsset* Story::DecoShopMerchStorage() { return DynamicDecoShop().Instance(); }

MerchandiseShopAsset* Story::PropShopMerchStorage()
{
    // Added content makes a new shop, and another save may have begun without a preset.
    MerchandiseShopAsset* shop = DynamicPropShop().Instance();
    const bool usesPreset = Flag("use_preset")->Value();
    // The locks are set again only when the shop object or the preset flag differs from the last
    // call. At first no shop is remembered, so an existing shop gets its locks on the first call;
    // after `MarkHasUsedHousePreset` the next call clears them.
    if (shop == shopWithCategoryLocks && usesPreset == categoryLocksAreCleared)
        return shop;
    shopWithCategoryLocks = shop;
    categoryLocksAreCleared = usesPreset;
    if (usesPreset)
        StoryGlobalSettings::Instance()->ClearMerchandiseShopCategoryLocks(shop);
    else
        StoryGlobalSettings::Instance()->SetupMerchandiseShopCategoryLocks(shop, Settings().startPropsAmount);
    return shop;
}

IdMerchandiseResources& Story::IdMerchRsc()
{
    if (idMerchRsc)
        return *idMerchRsc;
    // From here on the member is set, so the check above ends later calls early and the set is
    // filled just once.
    IdMerchandiseResources& all = MadeOnce(idMerchRsc);
    // Taken from `DynamicPropShop` and not from `PropShopMerchStorage`, so that filling the set
    // leaves the category locks alone.
    for (Merchandise* merchandise : DynamicPropShop().Instance()->Merchandises())
        all.Add(merchandise);
    // Noted between the two loops so that the log can tell the sources apart: 30 here and 34 at
    // the end is logged as 4 from missions.
    const int sold = all.Count();
    for (StoryMissionDesign* design : MissionDesignStorage()->AllStoryMissionDesigns())
        for (Merchandise* merchandise : design->GetAllMerchandisesToGive())
            all.Add(merchandise);
    Log::Info({}, "{0} of {1} initialized: {2} from propShop, {3} from missionDesigns.", "IdMerchRsc", *this,
        sold, all.Count() - sold);
    return all;
}

IdHashtagResources& Story::IdHashtagRsc()
{
    if (idHashtagRsc)
        return *idHashtagRsc;
    IdHashtagResources& all = MadeOnce(idHashtagRsc);
    for (Merchandise* merchandise : DecoShopMerchStorage()->Merchandises())
        for (Hashtag* hashtag : merchandise->AllBonusHashtags())
            all.Add(hashtag);
    const int sold = all.Count();
    for (StoryMissionDesign* design : MissionDesignStorage()->AllStoryMissionDesigns())
        for (Hashtag* hashtag : design->GetAllHashtagsToAdd()) {
            if (!hashtag)
                Log::Warning(design, "Found null hashtag from mission {0} while initializing {1}", design,
                    "IdHashtagRsc");
            all.Add(hashtag);
        }
    Log::Info({}, "{0} of {1} initialized. {2} from decoShop, {3} from missionDesigns.", "IdHashtagRsc",
        *this, sold, all.Count() - sold);
    return all;
}

std::vector<Ref<EngineObject>> Story::AllHashtags()
{
    // Nulls are left out because `FindUniqueHashtagsByType` calls `As` on each entry.
    std::vector<Ref<EngineObject>> all;
    for (Hashtag* hashtag : IdHashtagRsc().Objects())
        if (hashtag)
            all.push_back(hashtag);
    return all;
}

// `Settings` is virtual and not const, hence the cast; in a `StoryOverride` with a source, the
// number is that of the source story.
int Story::LevelNumber() const { return const_cast<Story*>(this)->Settings().levelNumber; }

// Completing lifts the goal to its maximum and leaves time alone. Reopening pulls both to at most
// one below their maximum: with limits of 20 and 30, a goal of 20 and a time of 30 become 19 and
// 29, while 12 and 8 stay.
void Story::IsCompleted(bool value)
{
    if (value == HasPlayedEnding())
        return;
    // The numbers of a completed story take no writes.
    if (value)
        points.Goal(Settings().maxGoalPoints);
    // When reopening, the flag must be cleared before the numbers below are written, as
    // `StoryPoints` ignores time and goal while it is set.
    HasPlayedEnding(value);
    if (value)
        return;
    points.Goal(std::min(Settings().maxGoalPoints - 1, points.Goal()));
    // Time left at its maximum would keep `ReadyToEnd` true, and the reopened story would want its
    // ending at once.
    points.Time(std::min(Settings().MaxTimePoints() - 1, points.Time()));
}

bool Story::IsNewGame() { return !IsCompleted() && points.Time() == 0 && !Flag("played_deco")->Value(); }
bool Story::HasPlayedEnding() { return Flag("has_played_ending")->Value(); }
void Story::HasPlayedEnding(bool value) { Flag("has_played_ending")->Value(value); }
bool Story::HasPlayedManualDeco() { return Flag("played_manual_deco")->Value(); }
void Story::HasPlayedManualDeco(bool value) { Flag("played_manual_deco")->Value(value); }
void Story::MarkHasPlayedDeco() { Flag("played_deco")->Value(true); }
void Story::MarkHasUsedHousePreset() { Flag("use_preset")->Value(true); }

// Takes the first ending in list order whose mission has a play record. The ending's goal rule is
// not asked again, so later changes of the goal do not alter the answer.
std::shared_ptr<StoryEnding> Story::EndingAchieved()
{
    for (const auto& ending : MissionDesignStorage()->Endings())
        if (ending && ending->missionDesign &&
            PlayRecordStorage().FindRecordByMissionDesign(ending->missionDesign))
            return ending;
    return MissionDesignStorage()->DefaultEnding();
}

bool Story::LooksUnlocked()
{
    // A story without a lock looks unlocked whatever its flag says; with one, the flag counts only
    // while the story is unlocked.
    return !Settings().HasLock() || (IsUnlocked() && Flag("looks_unlocked")->Value());
}

void Story::LooksUnlocked(bool value)
{
    // False is accepted even while locked. A refused true leaves the flag as it was.
    if (value && !IsUnlocked())
        Log::Warning(this, "Cannot set LooksUnlocked to true while not IsUnlocked.");
    else
        Flag("looks_unlocked")->Value(value);
}

// The flag outlasts reopening: this reads as false while the story is not completed, and the saved
// flag counts again once it is.
bool Story::LooksCompleted() { return IsCompleted() && Flag("looks_completed")->Value(); }

void Story::LooksCompleted(bool value)
{
    if (value && !IsCompleted())
        Log::Warning(this, "Cannot set LooksCompleted to true while not IsCompleted.");
    else
        Flag("looks_completed")->Value(value);
}

SavableTexture2D& Story::ScreenshotSaver()
{
    if (!screenshotSaver)
        screenshotSaver =
            std::make_shared<SavableTexture2D>(Name() + "_screenshot", LocalStorageSettings::PhotoPath());
    return *screenshotSaver;
}

Texture2D* Story::Screenshot()
{
    // The saver is asked only while saving photos is enabled. Otherwise, or with nothing saved,
    // the skin's default is used, which is null if the skin has none.
    Texture2D* saved = LocalStorageSettings::SavePhotoEnabled() ? ScreenshotSaver().Value().get() : nullptr;
    return saved ? saved : DefaultScreenshot();
}

void Story::Screenshot(Texture2D* value)
{
    if (!LocalStorageSettings::SavePhotoEnabled())
        return LocalStorageSettings::WarnSavePhotoNotEnabled("Set Story.Screenshot");
    // Null is stored as null, which brings the default screenshot back.
    ScreenshotSaver().Value(value ? ShareTexture(Texture2D::Make(value->Level(), true)) : nullptr);
    OnChanged();
}

Texture2D* Story::DefaultScreenshot()
{
    const auto& screenshots = Skin().visual.defaultScreenshots;
    return screenshots.empty() ? nullptr : screenshots.front().Get();
}

void Story::SetAsCurrent() { TempGameData::CurrentStory(this); }

void Story::SetToTransformChildAgents(Transform* root)
{
    if (root)
        IAgent<Story>::SetActorToChildren(root->object, this, true);
}

void Story::LogPlayRecords()
{
    const auto& records = PlayRecordStorage().Records();
    Log::Info(this, "{0} PlayRecords: {1}", records.size(), ToText(records));
}

void Story::ClearLastPlayRecord()
{
    // The size is cast before the subtraction, so an empty list gives -1 and not a huge unsigned
    // number.
    PlayRecordStorage().ClearRecordAt(static_cast<int>(PlayRecordStorage().Records().size()) - 1);
}

void Story::RemoveLastPlayRecord()
{
    PlayRecordStorage().RemoveRecordAt(static_cast<int>(PlayRecordStorage().Records().size()) - 1);
}

void Story::LogAllMerchandises() { Log::Info(this, ToText(IdMerchRsc().Objects())); }

StoryOverride* StoryOverride::CreateInstanceFor(Story* sourceStory)
{
    return Create<StoryOverride>({}, [&](StoryOverride& made) { made.story = sourceStory; });
}

}
