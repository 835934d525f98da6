/*
 * Keeps a named level offset on the buff of each player who holds the prop. Picking up, dropping,
 * enabling and a change of the hashtags all lead to UpdateEquipmentEffect, which works out the
 * whole offset anew instead of adding a difference. Disabling takes it away from everybody.
 */
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/hashtags/HashtagFunction.h"
#include "game/player/Players.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/vitals/PlayerBuffs.h"

namespace game {

/// Makes whoever holds the prop better: by a level for each hashtag and hand.
class PlayerBuffHashtagFunc : public HashtagFuncForSingle
{
public:
    PlayerBuffType buffType = PlayerBuffType::SpeedBoost;

    // The offset is set and removed under this name, so it must stay the same for as long as an
    // offset is in place. The id tells apart several props that raise the same buff.
    std::string BuffLevelOffsetName() const
    {
        return Strings::Format("{0} ({1})", "PlayerBuffHashtagFunc", Id());
    }

    // While it is disabled or inactive this grants 0, which removes the offset.
    void UpdateEquipmentEffect() { Grant(EnabledAndActive() ? TagAmount() : 0); }

    void OnEnable() override
    {
        HashtagFuncForSingle::OnEnable();
        if (GameEntity* entity = MyEntity()) {
            entity->PlayerInteractions().Picked.Add(this, &PlayerBuffHashtagFunc::HandlePickedOrDropped);
            entity->PlayerInteractions().Dropped.Add(this, &PlayerBuffHashtagFunc::HandlePickedOrDropped);
        }
        UpdateEquipmentEffect();
    }

    void OnDisable() override
    {
        HashtagFuncForSingle::OnDisable();
        if (GameEntity* entity = MyEntity()) {
            entity->PlayerInteractions().Picked.Remove(this, &PlayerBuffHashtagFunc::HandlePickedOrDropped);
            entity->PlayerInteractions().Dropped.Remove(this, &PlayerBuffHashtagFunc::HandlePickedOrDropped);
        }
        // A prop that is eaten out of his hand is never dropped.
        Grant(0);
    }

private:
    void OnFunctionInfoChanged() override { UpdateEquipmentEffect(); }
    void HandlePickedOrDropped(GameEntity*, PlayerObjectPicker*) { UpdateEquipmentEffect(); }

    // Goes through all players and not just the one who picked or dropped the prop, so that
    // whoever no longer holds it loses his offset in the same pass.
    void Grant(int levelsPerHand) const
    {
        const std::string name = BuffLevelOffsetName();
        for (const Ref<Player>& player : Players::Instances()) {
            if (!player || !player->Buffs() || !player->ObjectsPicker())
                continue;
            PlayerBuffs::BuffLevel* buff = player->Buffs()->GetBuffLevelByType(buffType);
            if (!buff)
                continue;
            // Two hashtags on a prop held in both hands give 2 * 2 = 4 levels. For a player who
            // doesn't hold it the product is 0, and his entry is removed rather than set to 0.
            const int levels = levelsPerHand * player->ObjectsPicker()->GetPickedPickersAmountFor(MyEntity());
            if (levels >= 1)
                buff->levelOffsetter.SetNumber(name, float(levels));
            else
                buff->levelOffsetter.RemoveNumberByName(name);
            if (logInfo)
                Log::Info(
                    this, "{0} {1} buff set offset (name = {2}) to {3}", player, buffType, name, levels);
        }
    }

    DESCRIBE(
        PlayerBuffHashtagFunc, HashtagFuncForSingle, (buffType), (UpdateEquipmentEffect, BuffLevelOffsetName))
};

}
