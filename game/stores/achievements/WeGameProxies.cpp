/*
 * Makes a short-lived scene object for each leaderboard upload or download, and passes a
 * download's outcome on to the ladder. A request's fields are filled in after its component is
 * added, and listeners join later still, so all of this counts on OnStart running afterwards. From
 * OnStart a downloader finishes as failed, raises Completed and destroys its own object. The
 * ladder downloader follows one request at a time and answers with an empty result.
 */
#include "game/stores/achievements/WeGameProxies.h"

namespace game {

void WeGameLeaderboardScoresDownloader::Finish(bool success)
{
    // The flag is set before Completed is raised, so a listener or a timeout that calls Finish
    // again returns here and the outcome is heard once.
    if (std::exchange(hasFinished, true))
        return;
    Log::Info(this, "Downloader finished! leaderboardName = {0}, success = {1}", leaderboardName, success);
    CancelCalls("TimeOut");
    Completed.Raise(this, success);
    Log::Info(this, "Downloader will be destoryed! leaderboardName = {0}", leaderboardName);
    // Comes after Completed, because listeners are handed this component and may still read its
    // fields.
    Destroy(object);
}

void WeGameLeaderboardScoresDownloader::TimeOut()
{
    Log::Info(this, "Time out after {0} seconds name={1}", timeOut, leaderboardName);
    Finish(false);
}

void WeGameLeaderboardProxy::UploadToLeaderboard(const std::string& leaderboardName, int score)
{
    const Ref<WeGameLeaderboardScoreUploader> uploader =
        SceneObject::Make(Strings::Format("WeGame Leaderboard {0} upload score {1}", leaderboardName, score))
            ->Add<WeGameLeaderboardScoreUploader>();
    uploader->leaderboardName = leaderboardName;
    uploader->score = score;
    Log::Info(uploader, "leaderboardName = {0}, score = {1}", leaderboardName, score);
}

WeGameLeaderboardScoresDownloader* WeGameLeaderboardProxy::DownloadLeaderboardScores(
    const std::string& leaderboardName, bool isAroundUser, int rankStart, int rankEnd)
{
    using Request = WeGameLeaderboardScoresDownloader::DownloadRequestTypes;
    const std::string name =
        Strings::Format("WeGame Leaderboard {0} download {1} scores rank from {2} to {3}", leaderboardName,
            isAroundUser ? "AroundUser" : "Top", rankStart, rankEnd);
    const Ref<WeGameLeaderboardScoresDownloader> downloader =
        SceneObject::Make(name)->Add<WeGameLeaderboardScoresDownloader>();
    downloader->leaderboardName = leaderboardName;
    downloader->rangeStart = rankStart;
    downloader->rangeEnd = rankEnd;
    downloader->downloadRequestType = isAroundUser ? Request::AroundUser : Request::Freinds;
    Log::Info(downloader, "leaderboardName = {0}, range = {1} ~ {2}, downloadRequestType = {3}",
        leaderboardName, rankStart, rankEnd, downloader->downloadRequestType);
    return downloader;
}

void WeGameLadderDownloader::Download()
{
    // Stops listening to a request that is still running; otherwise its end would be taken for the
    // end of the new one.
    Forget();
    activeDownloader = WeGameLeaderboardProxy::DownloadLeaderboardScores(
        leaderboardName, true, ladder.rankStart, ladder.rankEnd);
    activeDownloader->Completed.Add(this, &WeGameLadderDownloader::OnCompleted);
}

void WeGameLadderDownloader::Forget()
{
    if (activeDownloader)
        activeDownloader->Completed.Remove(this, &WeGameLadderDownloader::OnCompleted);
    activeDownloader = nullptr;
}

void WeGameLadderDownloader::OnCompleted(WeGameLeaderboardScoresDownloader*, bool success)
{
    // Comes before the answer is passed on: whoever hears it may call Download at once, and
    // forgetting afterwards would drop that new request.
    Forget();
    OnDownloadCompleted(success, {});
}

}
