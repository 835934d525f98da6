#pragma once
#include "framework/values/NumberStack.h"
#include "framework/values/StoredNumbers.h"
#include "game/Game.h"

namespace game {

enum class PlayerBuffType
{
    SpeedBoost = 0
};
DESCRIBE_ENUM(PlayerBuffType, SpeedBoost)

/// What makes the man better than he is, for a while.
class PlayerBuffs : public Component
{
public:
    /// The sum of what others grant, and of an enhancement that wears off.
    class BuffLevel
    {
    public:
        Ref<IntBehaviour> level;
        float tempEnhanceDuration = 10; ///< From the last enhancement on.
        bool offsetterEnabled = true;
        NumberOffsetter levelOffsetter;

        NumberOffsetter& ValueOffsetter() { return levelOffsetter; }
        int Value() const { return level ? level->Value() : 0; }
        int MinValue() const { return 0; }
        int MaxValue() const { return level ? level->MaxValue() : 10; }
        void TempEnhance() { TempEnhanceBy(1); }
        void TempEnhanceBy(float offset);
        void ClearTempEnhance();
        void Update();

        DESCRIBE(BuffLevel, void, (level, tempEnhanceDuration, offsetterEnabled, levelOffsetter),
            (Value, MinValue, MaxValue))

    private:
        NumberStack::Number tempEnhanceNumber;
        float lastTempEnhanceTime = 0;
    };

    BuffLevel speedBoostLevel;

    BuffLevel* GetBuffLevelByType(PlayerBuffType buffType)
    {
        return buffType == PlayerBuffType::SpeedBoost ? &speedBoostLevel : nullptr;
    }

    void OnFrame() override { speedBoostLevel.Update(); }

private:
    DESCRIBE(PlayerBuffs, Component, (speedBoostLevel))
};

}
