#pragma once
#include "game/bosses/Boss.h"
#include "game/player/vitals/PlayerScore.h"

namespace game {

class StoryMissionActing;

/// What the endless street is made of, how many stars it takes, and what happens before and after.
class BossSocialSettings : public BossSettings
{
public:
    using Actings = std::vector<std::shared_ptr<StoryMissionActing>>;

    int targetRewardCount = 30;
    /// Each block is one of them, by chance, but for the first.
    std::vector<Ref<Merchandise>> blockMerchandises;
    Actings openingActings, endingActings;

    Actings GetAllActings() const;

    DESCRIBE(BossSocialSettings, BossSettings,
        (targetRewardCount, blockMerchandises, openingActings, endingActings))
};

/// The dream of an endless row of blocks, along which he gathers stars.
class BossSocial : public Boss
{
public:
    BossSocialSettings* SocialSettings() const { return SettingsAs<BossSocialSettings>(); }
    int TargetRewardCount() const { return SocialSettings() ? SocialSettings()->targetRewardCount : 0; }
    void HandlePlayerScoreChanged(PlayerScore* score, PlayerScore::ScoreType type, int amount);
    /// Their actions only; nothing is told.
    Routine PlayActings(BossSocialSettings::Actings actings);

    float GetProgress() const override;
    std::string FormatDescription(const std::string& descriptionFormat) override;

    void OnDisable() override;

protected:
    void OnSetupCompleted() override;
    void OnHasCompleted() override;

private:
    Routine ListenToScores();
    Routine PlayOpeningActings();

    int collectedRewardCount = 0;

    DESCRIBE(BossSocial, Boss, (), (SocialSettings, TargetRewardCount))
};

}
