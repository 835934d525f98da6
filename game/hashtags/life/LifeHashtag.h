#pragma once
#include "game/hashtags/ComplexHashtag.h"

namespace game {

enum class GameDirectorStateType;

struct LifeHashtagDamageSettings
{
    enum class DamageMethod
    {
        Trigger = 0,   ///< The killer is close.
        Collision = 1, ///< The killer hits it.
        PlayerPick = 2
    };
    DamageMethod damageMethod = DamageMethod::Trigger;
    float minDamageInterval = 0.5f;

    DESCRIBE(LifeHashtagDamageSettings, void, (damageMethod, minDamageInterval))
};
DESCRIBE_ENUM(LifeHashtagDamageSettings::DamageMethod, Trigger, Collision, PlayerPick)

struct LifeHashtagDeathSettings
{
    enum class BehaviourType
    {
        None = 0,
        Restore = 1,
        Destroy = 2
    };
    BehaviourType behaviourType = BehaviourType::None;
    float delay = 1;    ///< Until it is destroyed, or its first hit point comes back.
    float interval = 1; ///< Between the hit points that come back.

    DESCRIBE(LifeHashtagDeathSettings, void, (behaviourType, delay, interval))
};
DESCRIBE_ENUM(LifeHashtagDeathSettings::BehaviourType, None, Restore, Destroy)

struct LifeHashtagFxSettings
{
    bool resizeFxEnabled = true; ///< It shrinks as it loses life.
    HashtagList hashtagsAddedOnDead;
    Ref<SceneObject> damageFxTemplate;
    Ref<SceneObject> killFxTemplate;

    DESCRIBE(
        LifeHashtagFxSettings, void, (resizeFxEnabled, hashtagsAddedOnDead, damageFxTemplate, killFxTemplate))
};

/// One hit point of a prop. The settings of its last one count for all.
class LifeHashtag : public ComplexHashtag
{
public:
    std::vector<GameDirectorStateType> statesToApplyDamageOnAdded; ///< In these, getting it costs a point.
    LifeHashtagDamageSettings damageSettings;
    LifeHashtagDeathSettings deathSettings;
    LifeHashtagFxSettings fxSettings;

    bool ShouldApplyDamageOnAdded() const;
    bool CanBeCustomizedForStory() const override { return true; }

    DESCRIBE(LifeHashtag, ComplexHashtag,
        (statesToApplyDamageOnAdded, damageSettings, deathSettings, fxSettings), (ShouldApplyDamageOnAdded))
};

}
