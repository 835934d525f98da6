/*
 * Counts the hit points of a prop and carries out its death. The hashtags set the maximum and the
 * last applicable one supplies the settings; from these follow the one damager that works, the
 * restorer and the resize effect. Damage comes in from the working damager, changes the lost
 * points, updates the prop's states and the damager's activity, and only then reaches the
 * listeners. Changes of the game's phase heal the prop, or look up its killer again.
 */
#include "game/hashtags/life/LifeHashtagFunc.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityDataSaver.h"
#include "game/entities/identity/GameEntityIdentifier.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/GameDirector.h"
#include "game/hashtags/HashtagStates.h"
#include "game/hashtags/life/LifeHashtagDamager.h"
#include "game/hashtags/life/LifeHashtagEffects.h"

namespace game {

using Behaviour = LifeHashtagDeathSettings::BehaviourType;

LifeHashtagFunc::LifeHashtagFunc() : damageEnabledGameDirectorStates{GameDirectorStateType::DoMission} {}

const LifeHashtagDeathSettings* LifeHashtagFunc::DeathSettings() const
{
    if (overrideDeathSettings)
        return &*overrideDeathSettings;
    return mainLifeHashtag ? &mainLifeHashtag->deathSettings : nullptr;
}

Behaviour LifeHashtagFunc::DeathBehaviourType() const
{
    return DeathSettings() ? DeathSettings()->behaviourType : Behaviour::None;
}

void LifeHashtagFunc::SetOverrideDeathSettings(std::optional<LifeHashtagDeathSettings> settings)
{
    overrideDeathSettings = settings;
    // The death behaviour decides whether a dead prop keeps its damager and whether the restorer
    // runs, so both are worked out again.
    UpdateWorkingDamager();
    UpdateRestorer();
}

void LifeHashtagFunc::KillerEntity(GameEntity* value)
{
    if (value == killerEntity)
        return;
    killerEntity = value;
    // A prop that can't be saved still gets its killer, but nothing is written to its data.
    if (!MyEntity() || !MyEntity()->CanBeSaved())
        return;
    if (value)
        GameEntityIdentifierManager::ValidatePropId(value);
    KillerEntityIdentifier()->SetBy(value);
}

std::shared_ptr<GameEntityIdentifier> LifeHashtagFunc::KillerEntityIdentifier() const
{
    if (!MyEntity())
        return nullptr;
    return MyEntity()
        ->DataSaver()
        .Root()
        .GetChildJsonObject<GameEntityIdentifier>("life_killer")
        ->ValueNotNull();
}

void LifeHashtagFunc::SetupByEntities(const std::vector<Ref<GameEntity>>& optionEntities)
{
    // An empty list or an empty first entry keeps the killer there is, instead of clearing it.
    if (optionEntities.empty() || !optionEntities[0])
        return;
    KillerEntity(optionEntities[0]);
    if (logInfo)
        Log::Info(this, "Killer {0} set by optionEntities: {1}", killerEntity, ToText(optionEntities));
}

bool LifeHashtagFunc::HasPerished(GameEntity* thing)
{
    // A missing thing counts as perished; one that lives, or has no life to lose, doesn't. What is
    // left is dead but present, and for that the answer depends on whether its death behaviour
    // destroys it.
    if (!thing || !thing->HashtagStates().HasLife() || thing->HashtagStates().LifeProgress() > 0)
        return !thing;
    const LifeHashtagFunc* life = thing->TryGetHashtagFunction<LifeHashtagFunc>();
    return life && life->DeathBehaviourType() == Behaviour::Destroy;
}

void LifeHashtagFunc::ApplyDamage()
{
    // A dead prop, or one without hashtags, takes no more damage, so Killed is raised once for
    // each death. With a maximum of 3, the third hit brings the lost points to 3 and kills.
    if (lostHitPoints >= maxHitPoints)
        return;
    ++lostHitPoints;
    const bool isKilled = lostHitPoints == maxHitPoints;
    // States and damager come before the events, so that listeners find the prop as it is after
    // the hit.
    UpdateHashtagStates();
    UpdateWorkingDamagerActivity();
    Damaged.Raise(this);
    if (!isKilled)
        return;
    Killed.Raise(this);
    CancelCalls("DestroyMyEntity");
    // Read after Killed, so settings imposed by a listener count already. A type of Destroy means
    // that settings exist, and the delay can be read from them.
    if (DeathBehaviourType() == Behaviour::Destroy)
        CallLater("DestroyMyEntity", DeathSettings()->delay);
}

void LifeHashtagFunc::RestoreLife()
{
    if (lostHitPoints <= 0)
        return;
    --lostHitPoints;
    UpdateHashtagStates();
    UpdateWorkingDamagerActivity();
}

void LifeHashtagFunc::OnStart()
{
    HashtagFunction::OnStart();
    if (GameDirector* director = GameDirector::Instance())
        director->FiniteStateMachine().StateChange.Add(this, &LifeHashtagFunc::HandleDirectorStateChanged);
    // Has to stay out of a function already being destroyed, which would otherwise mark the prop
    // as living again.
    if (MyEntity() && !IsDestroying())
        MyEntity()->HashtagStates().HasLife(true);
}

void LifeHashtagFunc::OnDestroy()
{
    // A replaced function leaves the mark, as the prop goes on having life through its successor.
    if (MyEntity() && !IsReplaced())
        MyEntity()->HashtagStates().HasLife(false);
}

void LifeHashtagFunc::OnFunctionInfoChanged()
{
    const int previousCount = std::exchange(lifeHashtagsCount, TagAmount());
    maxHitPoints = lifeHashtagsCount;
    // Losses are kept, not the points left. With 3 hashtags and 2 lost, a fourth leaves 2 points;
    // going down to 1 hashtag cuts the loss to 1 and leaves none. Killed isn't raised on this
    // path.
    lostHitPoints = std::min(lostHitPoints, maxHitPoints);
    // Before the settings, which may change the hashtags: a walker then must not take it for dead.
    if (MyEntity() && maxHitPoints == 0)
        MyEntity()->HashtagStates().HasLife(false);
    UpdateHashtagStates();
    UpdateSettings();
    UpdateWorkingDamagerActivity();
    // Tested last, when the main hashtag and the damager are up to date. The count starts at 0, so
    // the first hashtags count as added too.
    if (lifeHashtagsCount > previousCount && mainLifeHashtag && mainLifeHashtag->ShouldApplyDamageOnAdded())
        ApplyDamage();
}

void LifeHashtagFunc::HandleDirectorStateChanged(int, int)
{
    const GameDirectorStateType phase = GameDirector::InstanceCurrentStateType();
    if (phase == GameDirectorStateType::Deco) {
        // Healing also saves a prop whose destruction is already on its way, since DestroyMyEntity
        // asks for 0 points when its time comes.
        lostHitPoints = 0;
        SetOverrideDeathSettings({});
        UpdateHashtagStates();
    } else if (phase == GameDirectorStateType::DoMission) {
        UpdateSettings();
    }
    UpdateWorkingDamagerActivity();
}

void LifeHashtagFunc::UpdateSettings()
{
    const std::shared_ptr<GameEntityIdentifier> saved = KillerEntityIdentifier();
    // Looks the killer up from the saved identifier when none is known or its id differs. The
    // field is set directly, as the setter would write back what was just read.
    if (saved && saved->PropIdIsValid() && !(killerEntity && killerEntity->PropId() == saved->PropId())) {
        GameEntityStorage::All();
        killerEntity = GameEntityStorage::FindByIdentifier(*saved, true);
    }

    const std::vector<Ref<LifeHashtag>> lives = GetApplicableHashtags();
    LifeHashtag* last = lives.empty() ? nullptr : lives.back().Get();
    if (last == mainLifeHashtag)
        return;
    mainLifeHashtag = last;
    // Damager, restorer and resize effect are settled before the event, so its listeners can rely
    // on them.
    UpdateWorkingDamager();
    UpdateRestorer();
    if (resizeFx)
        resizeFx->Enabled(last && last->fxSettings.resizeFxEnabled);
    MainLifeHashtagChanged.Raise(this);
}

void LifeHashtagFunc::UpdateWorkingDamager()
{
    workingDamager =
        mainLifeHashtag ? damagerByMethodDict.Get(mainLifeHashtag->damageSettings.damageMethod) : nullptr;
    // The other damagers are switched off, and without a main hashtag that means the whole
    // dictionary.
    for (const auto& [method, damager] : damagerByMethodDict)
        if (damager && damager != workingDamager)
            damager->object->Active(false);
    UpdateWorkingDamagerActivity();
}

void LifeHashtagFunc::UpdateWorkingDamagerActivity()
{
    if (!workingDamager)
        return;
    // Without a director, damage is allowed at any time.
    const bool isItsPhase = !GameDirector::Instance() ||
        std::ranges::count(damageEnabledGameDirectorStates, GameDirector::InstanceCurrentStateType());
    // The restorer asks the damager of a dead prop whether the coast is clear.
    workingDamager->object->Active(
        isItsPhase && (LifeProgress() > 0 || DeathBehaviourType() == Behaviour::Restore));
}

void LifeHashtagFunc::UpdateRestorer()
{
    if (restorer)
        restorer->Enabled(DeathBehaviourType() == Behaviour::Restore);
}

void LifeHashtagFunc::UpdateHashtagStates()
{
    // A replaced function on its way out must not write its life over that of its successor.
    if (MyEntity() && !(IsDestroying() && IsReplaced()))
        MyEntity()->HashtagStates().LifeProgress(LifeProgress());
}

void LifeHashtagFunc::DestroyMyEntity()
{
    // Asked again after the delay: meanwhile the prop may have been healed or got another death
    // behaviour.
    if (MyEntity() && DeathBehaviourType() == Behaviour::Destroy && CurrentHitPoints() == 0)
        Destroy(MyEntity()->object);
}

}
