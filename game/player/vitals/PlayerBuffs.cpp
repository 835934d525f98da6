/*
 * Turns granted offsets into the whole-number level of a buff, with one component through which
 * scenes grant and another that reads. Grants land in the level's offsetter, either under a name
 * or as one temporary number. The frame update first lets the temporary number lapse and then,
 * while the offsetter is enabled, rounds the sum into the stored level. Readers see that stored
 * level and not the offsetter, so a grant shows only after the next update.
 */
#include "game/player/vitals/PlayerBuffs.h"
#include "framework/values/NumberSync.h"
#include "game/flow/TempGameData.h"
#include "game/player/PlayerFinder.h"
#include "game/stories/Story.h"
#include "game/stories/StoryPoints.h"

namespace game {

// Enhancements add up in a single number, made on first use and kept from going below 0. Each call
// restarts the time for the whole sum: with the default 10 seconds, calls of 1 at seconds 0 and 8
// give 2 until second 18, then 0.
void PlayerBuffs::BuffLevel::TempEnhanceBy(float offset)
{
    if (!tempEnhanceNumber)
        tempEnhanceNumber = levelOffsetter.AddNumber("Temp Enhance", 0);
    tempEnhanceNumber->value = std::max(tempEnhanceNumber->value + offset, 0.0f);
    lastTempEnhanceTime = Time::Now();
}

void PlayerBuffs::BuffLevel::ClearTempEnhance()
{
    if (tempEnhanceNumber)
        tempEnhanceNumber->value = 0;
}

void PlayerBuffs::BuffLevel::Update()
{
    // Comes before the rounding, so that the level drops in the same frame in which the time runs
    // out.
    if (Time::Now() - lastTempEnhanceTime >= tempEnhanceDuration)
        ClearTempEnhance();
    // While the offsetter is disabled, the stored level is left as it is.
    if (offsetterEnabled)
        IntBehaviour::Set(level, RoundToInt(levelOffsetter.Value()));
}

/// Lets scenes grant the player a buff, and take it back.
class PlayerBuffsAgent : public Component
{
public:
    PlayerBuffType buffType = PlayerBuffType::SpeedBoost;
    std::string levelOffsetterName = "offsetter name";
    Ref<Player> targetPlayer;
    PlayerFinder playerFinder;

    void TargetPlayer(Player* value) { targetPlayer = value; }
    void SetLevelOffset(int levelOffset)
    {
        if (PlayerBuffs::BuffLevel* level = Level())
            level->ValueOffsetter().SetNumber(levelOffsetterName, static_cast<float>(levelOffset));
    }
    void RemoveLevelOffset()
    {
        if (PlayerBuffs::BuffLevel* level = Level())
            level->ValueOffsetter().RemoveNumberByName(levelOffsetterName);
    }
    void TempEnhance()
    {
        if (PlayerBuffs::BuffLevel* level = Level())
            level->TempEnhance();
    }

private:
    PlayerBuffs::BuffLevel* Level()
    {
        // A player set outright goes before the one the finder would give.
        const Player* player = targetPlayer ? targetPlayer.Get() : playerFinder.Find(transform);
        // Null without a player or his buffs, and the calls above then do nothing.
        return player && player->Buffs() ? player->Buffs()->GetBuffLevelByType(buffType) : nullptr;
    }

    DESCRIBE(PlayerBuffsAgent, Component, (buffType, levelOffsetterName, targetPlayer, playerFinder),
        (TargetPlayer, SetLevelOffset, RemoveLevelOffset, TempEnhance))
};

/// The level of the player's speed boost as a number.
class PlayerBuffsNumberSync : public NumberBehaviourSyncBase
{
public:
    enum class NumberType
    {
        SpeedBoostLevel = 0,
        SpeedBoostLevelMinAsEnergyPoints = 1 ///< Without a boost, the story's energy.
    };
    NumberType numberType = NumberType::SpeedBoostLevel;
    mutable PlayerFinder playerFinder;

    using NumberBehaviourSyncBase::MaxValueAsFloat, NumberBehaviourSyncBase::MinValueAsFloat;
    float MaxValueAsFloat() const override { return Level() ? static_cast<float>(Level()->MaxValue()) : 1; }
    // Energy below 0 widens the range: at -3 the minimum is -3, while at 4 it stays 0.
    float MinValueAsFloat() const override { return std::min(Unboosted(), 0.0f); }

protected:
    float SyncValue() const override
    {
        if (!Level())
            return 0;
        return Level()->Value() != 0 ? static_cast<float>(Level()->Value()) : Unboosted();
    }

private:
    const PlayerBuffs::BuffLevel* Level() const
    {
        const Player* player = playerFinder.Find(transform);
        return player && player->Buffs() ? &player->Buffs()->speedBoostLevel : nullptr;
    }
    float Unboosted() const
    {
        return numberType == NumberType::SpeedBoostLevel
            ? 0
            : static_cast<float>(TempGameData::CurrentStory()->Points().Energy());
    }

    DESCRIBE(PlayerBuffsNumberSync, NumberBehaviourSyncBase, (numberType, playerFinder))
};
DESCRIBE_ENUM(PlayerBuffsNumberSync::NumberType, SpeedBoostLevel, SpeedBoostLevelMinAsEnergyPoints)

}
