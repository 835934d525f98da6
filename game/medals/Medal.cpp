/*
 * Keeps a medal's points in the save and turns changes of them into events and store reports.
 * Whether it is won is not stored but follows from the points having reached the maximum. Methods
 * that set points go through the clamping ProgressPoints setter into a saver made on first use,
 * whose change event calls OnPointsChanged. That raises ProgressChanged, then Unlocked if the
 * maximum was just reached, and reports last. Ids that earned a point are saved apart from the
 * points.
 */
#include "game/medals/Medal.h"
#include "game/stores/achievements/HaoYouAchievementManager.h"

namespace game {

void MedalPointsByUniqueIds::Add(const std::string& id)
{
    if (!id.empty() && !std::ranges::count(uniqueIds, id))
        uniqueIds.push_back(id);
}

std::string MedalPointsByUniqueIds::ToString() const
{
    std::string text = Strings::Format("{0} = {1}:", "MedalPointsByUniqueIds", Points());
    for (const std::string& id : uniqueIds)
        text += "\n" + id;
    return text;
}

SavableInt& Medal::PointsSaver() const
{
    // The handler is added only when the saver is made, so a change is handled once. The cast is
    // needed because a const getter may be the first to come here.
    if (!pointsSaver)
        pointsSaver.emplace(PointsKey()).ValueChanged.Add(const_cast<Medal*>(this), &Medal::OnPointsChanged);
    return *pointsSaver;
}

SavableJsonObject<MedalPointsByUniqueIds>& Medal::UniqueIdsSaver() const
{
    if (!uniqueIdsSaver)
        uniqueIdsSaver.emplace(UniqueIdsKey());
    return *uniqueIdsSaver;
}

float Medal::ProgressOf(int points) const
{
    return InverseLerp(0, static_cast<float>(MaxProgressPoints()), static_cast<float>(points));
}

void Medal::IsUnlocked(bool value)
{
    // Setting false on a medal not yet won keeps its points: 3 of 10 stays 3, while 10 of 10 falls
    // to 0.
    if (value != IsUnlocked())
        ProgressPoints(value ? MaxProgressPoints() : 0);
}

void Medal::Progress(float value)
{
    // Rounds down, so 0.99 of 10 points gives 9 and does not win the medal.
    ProgressPoints(FloorToInt(Clamp01(value) * static_cast<float>(MaxProgressPoints())));
}

void Medal::ChangeProgressPointsBy(int amount)
{
    // Added as double, since two ints could overflow. The setter then clamps: 8 of 10 plus 5 ends
    // at 10.
    ProgressPoints(TruncateToInt(double(ProgressPoints()) + amount));
}

void Medal::AddProgressPointByUniqueId(const std::string& uniqueId)
{
    MedalPointsByUniqueIds& ids = *UniqueIdsSaver().ValueNotNull();
    const int before = ids.Points();
    ids.Add(uniqueId);
    // 1 for a new id, 0 for a known or empty one, which leaves the points alone.
    const int growth = ids.Points() - before;
    if (logInfo)
        Log::Info(this, "{0} ({1}), points change = {2}", "AddProgressPointByUniqueId", uniqueId, growth);
    if (growth > 0)
        ChangeProgressPointsBy(growth);
}

void Medal::ClearProgressPointsByUniqueIds()
{
    const std::shared_ptr<MedalPointsByUniqueIds> ids = UniqueIdsSaver().Value();
    // Must be read before the delete. With 7 points, 3 of them from ids, 4 remain.
    const int count = ids ? ids->Points() : 0;
    UniqueIdsSaver().Delete();
    if (logInfo)
        Log::Info(this, "{0}, reduce points by {1}", "ClearProgressPointsByUniqueIds", count);
    ChangeProgressPointsBy(-count);
}

void Medal::Clear()
{
    PointsSaver().Delete();
    UniqueIdsSaver().Delete();
}

void Medal::OnPointsChanged(Savable<int>*, int old)
{
    // Must be set before ReportProgress, which sends this amount for incremental medals.
    lastProgressPointsChangeAmount = TruncateToInt(double(ProgressPoints()) - old);
    ProgressChanged.Raise(this, ProgressOf(old));
    // The test of the old points makes this come only at the crossing, such as from 9 to 10 of 10.
    if (IsUnlocked() && old < MaxProgressPoints())
        Unlocked.Raise(this);
    ReportProgress();
}

void Medal::ReportProgress()
{
    if (logInfo)
        Log::Info(this, "{0} {1}: Progress = {2}/{3}, Unlocked = {4}", Name(), "ReportProgress",
            ProgressPoints(), MaxProgressPoints(), IsUnlocked());
    if (!reportProgressEnabled)
        return;
    HaoYouAchievementManager* manager = HaoYouAchievementManager::Instance();
    if (!manager)
        Log::Warning(this, "Achievement manager has no instance. Cannot ReportProgress.");
    else if (IsUnlocked()) // All steps at once make up for any report that was lost.
        manager->Increment(Name(), IsIncremental() ? MaxProgressPoints() : 1);
    else if (IsIncremental() && lastProgressPointsChangeAmount >= 1)
        manager->Increment(Name(), lastProgressPointsChangeAmount);
}

void Medal::OnSocialReportProgressCompleted(bool success)
{
    if (logInfo)
        Log::Info(this, "Social ReportProgress result: {0}", success ? "Success" : "Failed");
}

void Medal::LogInfo() const
{
    std::string text = Strings::Format("{0} {1} = {2}, {3} = {4}/{5}, {6} = {7:p1}", *this, "IsUnlocked",
        IsUnlocked(), "ProgressPoints", ProgressPoints(), MaxProgressPoints(), "Progress", Progress());
    if (const std::shared_ptr<MedalPointsByUniqueIds> ids = UniqueIdsSaver().Value();
        ids && ids->Points() > 0)
        text += ", " + ids->ToString();
    Log::Info(this, text);
}

void Medal::CopyProgressTo(const std::shared_ptr<SaveData>& document) const
{
    // These savers are new and lack the OnPointsChanged handler, so writing through them raises
    // none of this medal's events.
    SavableInt(PointsKey(), 0, document).Value(ProgressPoints());
    SavableJsonObject<MedalPointsByUniqueIds>(UniqueIdsKey(), document).Value(UniqueIdsSaver().Value());
}

void Medal::RenameTextAssets()
{
    for (const auto& [text, ending] :
        {std::pair(&title, ""), std::pair(&detail, "_d"), std::pair(&detailShort, "_ds")})
        text->ChangeTextAssetName(Name() + ending);
}

void Medal::OnBeforeSerialize()
{
    // The exchange both resets the field and tells whether there was anything to reset, so the log
    // speaks only of real changes.
    if (!progressive && std::exchange(maxProgressPoints, 1) != 1)
        Log::Info(this, "{0}.{1} reset to {2} for non-progressive medal", Name(), "maxProgressPoints", 1);
    if (!customSteamId && !std::exchange(steamAchievementId, {}).empty())
        Log::Info(this, "{0}.{1} reset to empty for {2}", Name(), "steamAchievementId", customSteamId);
}

}
