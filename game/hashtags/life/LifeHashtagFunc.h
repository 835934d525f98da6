#pragma once
#include "game/hashtags/HashtagFunction.h"
#include "game/hashtags/life/LifeHashtag.h"

namespace game {

class GameEntityIdentifier;
class LifeHashtagDamager;
class LifeHashtagResizeFx;
class LifeHashtagRestorer;

/// The hit points of a prop, one for each hashtag, and what becomes of it without any. Only its killer can
/// hurt it, or the player where it has none. Shopping heals everything.
class LifeHashtagFunc : public HashtagFuncForType<LifeHashtag>, public IHashtagFunctionSetupByEntities
{
public:
    struct DamagerByMethodDict
        : SerializableEnumKeyDictionary<LifeHashtagDamageSettings::DamageMethod, Ref<LifeHashtagDamager>>
    {
        DESCRIBE(DamagerByMethodDict, SerializableDictionary, ())
    };

    LifeHashtagFunc();

    Event<LifeHashtagFunc*> MainLifeHashtagChanged, Damaged, Killed;
    DamagerByMethodDict damagerByMethodDict;
    /// At first only while a card is played.
    std::vector<GameDirectorStateType> damageEnabledGameDirectorStates;
    Ref<LifeHashtagResizeFx> resizeFx;
    Ref<LifeHashtagRestorer> restorer;

    int MaxHitPoints() const { return maxHitPoints; }
    int CurrentHitPoints() const { return Clamp(maxHitPoints - lostHitPoints, 0, maxHitPoints); }
    float LifeProgress() const
    {
        return maxHitPoints < 1 ? 0 : float(CurrentHitPoints()) / float(maxHitPoints);
    }
    LifeHashtag* MainLifeHashtag() const { return mainLifeHashtag; }
    LifeHashtagDamager* WorkingDamager() const { return workingDamager; }
    /// Those that were imposed, else the main hashtag's, else none.
    const LifeHashtagDeathSettings* DeathSettings() const;
    LifeHashtagDeathSettings::BehaviourType DeathBehaviourType() const;
    void SetOverrideDeathSettings(std::optional<LifeHashtagDeathSettings> settings);

    GameEntity* KillerEntity() const { return killerEntity; }
    /// It is saved with the prop.
    void KillerEntity(GameEntity* value);
    std::shared_ptr<GameEntityIdentifier> KillerEntityIdentifier() const;
    /// The first of them becomes the killer.
    void SetupByEntities(const std::vector<Ref<GameEntity>>& optionEntities) override;

    /// Nothing is left of it but for a moment.
    static bool HasPerished(GameEntity* thing);

    /// Takes one hit point.
    void ApplyDamage();
    /// Gives one back.
    void RestoreLife();

    void OnStart() override;
    void OnDestroy() override;

private:
    void OnFunctionInfoChanged() override;
    void HandleDirectorStateChanged(int, int);
    void UpdateSettings();
    void UpdateWorkingDamager();
    void UpdateWorkingDamagerActivity();
    void UpdateRestorer();
    void UpdateHashtagStates();
    void DestroyMyEntity();

    int lifeHashtagsCount = 0;
    int maxHitPoints = 1;
    int lostHitPoints = 0;
    Ref<LifeHashtag> mainLifeHashtag;
    Ref<LifeHashtagDamager> workingDamager;
    std::optional<LifeHashtagDeathSettings> overrideDeathSettings;
    Ref<GameEntity> killerEntity;

    DESCRIBE(LifeHashtagFunc, HashtagFuncForType<LifeHashtag>,
        (damagerByMethodDict, damageEnabledGameDirectorStates, resizeFx, restorer),
        (CurrentHitPoints, LifeProgress, (void(GameEntity*))KillerEntity, ApplyDamage, RestoreLife,
            DestroyMyEntity, MainLifeHashtag, WorkingDamager, DeathBehaviourType, KillerEntityIdentifier))
};

}
