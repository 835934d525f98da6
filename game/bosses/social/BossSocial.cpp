/*
 * Counts the stars that players gain and plays the actions before and after the boss. Completed
 * setup starts two routines side by side: one waits for players and listens to their scores, the
 * other plays the opening. The score handler adds to collectedRewardCount, which the progress and
 * the description read against the target. Completion starts the ending actions.
 */
#include "game/bosses/social/BossSocial.h"
#include "game/player/Player.h"
#include "game/player/Players.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/actings/StoryMissionActing.h"
#include "game/stories/actings/StoryMissionAction.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

BossSocialSettings::Actings BossSocialSettings::GetAllActings() const
{
    // A copy, so that appending the ending leaves openingActings as it was.
    Actings all = openingActings;
    all.insert(all.end(), endingActings.begin(), endingActings.end());
    return all;
}

void BossSocial::OnSetupCompleted()
{
    RestartRoutine("ListenToScores", ListenToScores());
    RestartRoutine("PlayOpeningActings", PlayOpeningActings());
}

void BossSocial::OnHasCompleted()
{
    if (SocialSettings())
        StartRoutine("PlayEndingActings", PlayActings(SocialSettings()->endingActings));
}

Routine BossSocial::ListenToScores()
{
    // Setup can be over before a player exists, and the loop below would then find nobody to
    // listen to.
    co_await While([] { return Players::Instances().empty(); });
    for (const Player* player : Players::Instances())
        if (player && player->Score())
            player->Score()->ScoreChanged.Add(this, &BossSocial::HandlePlayerScoreChanged);
    if (logInfo)
        Log::Info(this, "Added {0} player score listeners", Players::Instances().size());
}

void BossSocial::OnDisable()
{
    for (const Player* player : Players::Instances())
        if (player && player->Score())
            player->Score()->ScoreChanged.Remove(this, &BossSocial::HandlePlayerScoreChanged);
}

void BossSocial::HandlePlayerScoreChanged(PlayerScore*, PlayerScore::ScoreType type, int amount)
{
    if (logInfo)
        Log::Info(this, "Player score chagned: {0} {1}", type, amount);
    // Only gains of this one type count, and losses take nothing back: +3 and then -1 leaves 3
    // collected.
    if (type == PlayerScore::ScoreType::Happy && amount > 0)
        collectedRewardCount += amount;
}

Routine BossSocial::PlayOpeningActings()
{
    co_await NextFrame();
    if (SocialSettings())
        co_await PlayActings(SocialSettings()->openingActings);
}

Routine BossSocial::PlayActings(BossSocialSettings::Actings actings)
{
    // The list is the routine's own copy, so dropping empty entries leaves the settings untouched,
    // and it stays valid while the routine waits between actions.
    std::erase(actings, nullptr);
    for (const auto& acting : actings)
        for (const auto& action : acting->keyObjectiveActions)
            if (action)
                co_await action->DoAction(GameMissionController::MissionInScene());
}

float BossSocial::GetProgress() const
{
    const int target = TargetRewardCount();
    // A target below 1, as without settings, counts as reached and avoids a division by zero.
    // Otherwise 15 of 30 gives 0.5, and 45 of 30 gives 1.5, since nothing caps it.
    return target < 1 ? 1 : static_cast<float>(collectedRewardCount) / static_cast<float>(target);
}

std::string BossSocial::FormatDescription(const std::string& descriptionFormat)
{
    return Fill(descriptionFormat, TargetRewardCount(), collectedRewardCount);
}

}
