#pragma once
#include "engine/rendering/Texture.h"
#include "framework/languages/LocalizedText.h"
#include "framework/saves/Savable.h"
#include "game/Game.h"

namespace game {

/// The different things that have earned a medal a point each.
struct MedalPointsByUniqueIds
{
    std::vector<std::string> uniqueIds;

    int Points() const { return static_cast<int>(uniqueIds.size()); }
    void Add(const std::string& id);
    std::string ToString() const;

    DESCRIBE(MedalPointsByUniqueIds, void, (uniqueIds), (Points))
};

/// An achievement: it gathers points in the save until it is won. Saves and stores know it by its name.
class Medal : public DataAsset, public ILocalizedTextsSource
{
public:
    enum class GradeType
    {
        Bronze = 0,
        Silver = 1,
        Gold = 2,
        Platinum = 3
    };

    int id = 0;
    GradeType grade = GradeType::Bronze;
    int score = 0;
    bool progressive = true; ///< Else one point wins it.
    int maxProgressPoints = 1;
    bool isIncremental = false; ///< The store hears of each step, not only of the last.
    bool reportProgressEnabled = true;
    bool isHidden = false;
    // What the stores call it, where that isn't its name or its id.
    bool customPsId = false;
    int psTrophyId = 0;
    bool customGameCoreId = false;
    int gameCoreAchievementId = 0;
    std::string gameCoreLocalizedId;
    bool customSteamId = false;
    std::string steamAchievementId, steamToken, customStoveStatId, googlePlayServicesId;
    Ref<Sprite> picture;
    LocalizedText title;
    std::string alternateTitle; ///< Needs no translation.
    LocalizedText detail, detailShort;
    bool logInfo = false;

    Event<Medal*> Unlocked;
    Event<Medal*, float> ProgressChanged; ///< With the progress before.

    int Id() const { return id; }
    int MaxProgressPoints() const { return progressive ? maxProgressPoints : 1; }
    int ProgressPoints() const { return PointsSaver().Value(); }
    void ProgressPoints(int value) { PointsSaver().Value(Clamp(value, 0, MaxProgressPoints())); }
    bool IsUnlocked() const { return ProgressPoints() >= MaxProgressPoints(); }
    void IsUnlocked(bool value);
    float Progress() const { return ProgressOf(ProgressPoints()); }
    void Progress(float value);
    bool IsIncremental() const { return isIncremental && progressive && maxProgressPoints > 1; }
    bool Progressive() const { return progressive; }
    bool IsHidden() const { return isHidden; }
    GradeType Grade() const { return grade; }
    int Score() const { return score; }
    const std::string& SteamToken() const { return steamToken; }
    const std::string& GameCoreLocalizedId() const { return gameCoreLocalizedId; }
    const std::string& SteamAchievementId() const { return customSteamId ? steamAchievementId : Name(); }
    int GameCoreAchievementId() const { return customGameCoreId ? gameCoreAchievementId : id; }
    int PsTrophyId() const { return customPsId ? psTrophyId : id; }
    const std::string& GameCenterAchievementId() const { return Name(); }

    void SetProgressPointsKeepMax(int value) { ProgressPoints(std::max(ProgressPoints(), value)); }
    void ChangeProgressPointsBy(int amount);
    /// A point for each different id.
    void AddProgressPointByUniqueId(const std::string& uniqueId);
    void ClearProgressPointsByUniqueIds();
    void Clear();
    /// Tells the store of the last change; every change does it by itself.
    void ReportProgress();
    void OnSocialReportProgressCompleted(bool success);
    void LogInfo() const;
    /// Into another document than the one in use. Nobody hears of it.
    void CopyProgressTo(const std::shared_ptr<SaveData>& document) const;
    /// For those who write its texts: their assets are called after it.
    void RenameTextAssets();

    std::vector<LocalizedText> GetAllLocalizedTexts() const override { return {title, detail, detailShort}; }
    void OnBeforeSerialize();

private:
    std::string PointsKey() const { return "medal_" + Name() + "_p"; }
    std::string UniqueIdsKey() const { return PointsKey() + "_uid"; }
    SavableInt& PointsSaver() const;
    SavableJsonObject<MedalPointsByUniqueIds>& UniqueIdsSaver() const;
    float ProgressOf(int points) const;
    void OnPointsChanged(Savable<int>*, int old);

    mutable std::optional<SavableInt> pointsSaver;
    mutable std::optional<SavableJsonObject<MedalPointsByUniqueIds>> uniqueIdsSaver;
    int lastProgressPointsChangeAmount = 0;

    DESCRIBE(Medal, DataAsset,
        (id, grade, score, progressive, maxProgressPoints, isIncremental, reportProgressEnabled, isHidden,
            customPsId, psTrophyId, customGameCoreId, gameCoreAchievementId, gameCoreLocalizedId,
            customSteamId, steamAchievementId, steamToken, customStoveStatId, googlePlayServicesId, picture,
            title, alternateTitle, detail, detailShort, logInfo),
        ((void(int))ProgressPoints, (void(bool))IsUnlocked, (void(float))Progress, SetProgressPointsKeepMax,
            ChangeProgressPointsBy, AddProgressPointByUniqueId, ClearProgressPointsByUniqueIds, Clear,
            ReportProgress, LogInfo, RenameTextAssets, GameCenterAchievementId))
};
DESCRIBE_ENUM(Medal::GradeType, Bronze, Silver, Gold, Platinum)

/// Gaps in the list are skipped.
template<class Operation, class... Arguments>
void ForEachMedal(
    const std::vector<Ref<Medal>>& medals, const Operation& operation, const Arguments&... arguments)
{
    for (const Ref<Medal>& medal : medals)
        if (medal)
            std::invoke(operation, *medal, arguments...);
}

}
