// What the game asks of a leaderboard, whoever keeps it.
#pragma once
#include "framework/Framework.h"

namespace framework {

/// The ranks to show, counted from that of the player.
struct Ladder
{
    int rankStart = -4;
    int rankEnd = 5;

    DESCRIBE(Ladder, void, (rankStart, rankEnd))
};

/// A row of the leaderboard.
struct LadderEntry
{
    std::string userName;
    bool isLocalUser = false;
    int score = 0;
    int rank = 1;

    DESCRIBE(LadderEntry, void, (userName, isLocalUser, score, rank))
};

/// Toolbox: Fetches the rows around the player from where the scores are kept.
class LadderDownloader : public Component
{
public:
    Ladder ladder;

    /// With whether it succeeded, and the rows in the order in which they came.
    Event<LadderDownloader*, bool, const std::vector<LadderEntry>&> DownloadCompleted;

    virtual bool IsAvailable() const = 0;
    /// Ends, at once or later, with `OnDownloadCompleted`.
    virtual void Download() = 0;

protected:
    void OnDownloadCompleted(bool success, const std::vector<LadderEntry>& entries)
    {
        DownloadCompleted.Raise(this, success, entries);
    }

private:
    DESCRIBE(LadderDownloader, Component, (ladder), (IsAvailable, Download))
};

}
