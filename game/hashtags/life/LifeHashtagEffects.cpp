/*
 * Consequences of lost hit points: healing over time, shrinking, hashtags for the dead, and
 * effects for hits. Healing, size and the dead state are polled from the life function in OnFrame
 * and act when the value changes, while the spawner waits for the Damaged and Killed events. What
 * a behaviour adds to the prop it remembers itself, so that it can take the very same thing away
 * later.
 */
#include "game/hashtags/life/LifeHashtagEffects.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/life/LifeHashtagDamager.h"
#include "game/hashtags/looks/ResizeHashtagFunc.h"

namespace game {

void LifeHashtagRestorer::CanRestore(bool value)
{
    // OnFrame calls this again and again, so an unchanged value must leave the routine alone;
    // otherwise the delay would start over and no point would come back.
    if (std::exchange(canRestore, value) == value)
        return;
    StopRoutine("Restore");
    if (canRestore && EnabledAndActive())
        StartRoutine("Restore", Restore());
}

void LifeHashtagRestorer::OnFrame()
{
    const LifeHashtagDeathSettings* settings = DeathSettings();
    // Damage going on withdraws the permission and stops the routine, so the full delay has to
    // pass again afterwards. Settings that exist imply an actor, which makes the later calls on it
    // valid.
    CanRestore(settings && settings->behaviourType == LifeHashtagDeathSettings::BehaviourType::Restore &&
        actor->LifeProgress() < 1 && !(actor->WorkingDamager() && actor->WorkingDamager()->IsDamaging()));
}

const LifeHashtagDeathSettings* LifeHashtagRestorer::DeathSettings() const
{
    return actor && actor->MainLifeHashtag() ? &actor->MainLifeHashtag()->deathSettings : nullptr;
}

Routine LifeHashtagRestorer::Restore()
{
    if (DeathSettings())
        co_await Seconds(DeathSettings()->delay);
    // The settings are asked for anew after each wait, as the main hashtag may have changed or
    // gone meanwhile. With a delay of 3, an interval of 1 and two points lost, the points return
    // after 3 and 4 seconds.
    while (DeathSettings() && actor->LifeProgress() < 1) {
        actor->RestoreLife();
        co_await Seconds(DeathSettings()->interval);
    }
}

ResizeHashtag* LifeHashtagResizeFx::ResizeHashtag()
{
    if (!resizeHashtag) {
        // The word class is needed, since inside this class the plain name means the method. The
        // hashtag is made on first use, belongs to this behaviour and is destroyed with it.
        resizeHashtag = Create<class ResizeHashtag>();
        resizeHashtag->resizeMethod = game::ResizeHashtag::ResizeMethod::Percentage;
        resizeHashtag->percentage = sizePercentage;
    }
    return resizeHashtag;
}

void LifeHashtagResizeFx::SizePercentage(float value)
{
    if (std::exchange(sizePercentage, value) == value)
        return;
    // The hashtag on the prop is this same object, so writing the value is enough for it, but the
    // resize functions have to be told to work out the size again.
    ResizeHashtag()->percentage = value;
    if (actor && actor->MyEntity())
        for (ResizeHashtagFunc* resize : actor->MyEntity()->GetAllBelow<ResizeHashtagFunc>())
            resize->UpdateSize();
}

void LifeHashtagResizeFx::OnEnable()
{
    // The container is kept so that OnDisable removes the hashtag from where it was added, even if
    // the actor has lost its prop by then.
    container = actor && actor->MyEntity() ? actor->MyEntity()->HashtagContainer() : nullptr;
    if (container)
        container->AddHashtag(ResizeHashtag());
}

void LifeHashtagResizeFx::OnFrame()
{
    // With the default curve full life gives 1, a progress of 0.01 gives 0.5 and no life gives 0,
    // so the last point lost takes the prop from a visible size to nothing.
    if (actor)
        SizePercentage(scaleByLifeProgress.Evaluate(actor->LifeProgress()));
}

void LifeHashtagResizeFx::OnDisable()
{
    // A container that is being destroyed is left alone, as its hashtags go with it.
    if (container && !container->object->IsDying())
        container->RemoveHashtag(resizeHashtag);
}

void LifeHashtagResizeFx::OnDestroy() { Destroy(resizeHashtag); }

/// Gives a prop some hashtags for as long as it is dead: stars round its head.
class LifeHashtagFxByHashtags : public AgentBehaviour<LifeHashtagFunc>
{
public:
    /// Those of the main life hashtag, unless others were written since that changed.
    const LifeHashtagFxSettings* ActiveFxSettings() const
    {
        // Settings written by hand win until the main life hashtag changes, when the handler
        // clears them and applies the hashtag's own.
        if (writtenFxSettings)
            return &*writtenFxSettings;
        return actor && actor->MainLifeHashtag() ? &actor->MainLifeHashtag()->fxSettings : nullptr;
    }
    void ActiveFxSettings(std::optional<LifeHashtagFxSettings> value)
    {
        writtenFxSettings = std::move(value);
        Apply();
    }
    bool DeadHashtagsAdded() const { return deadHashtagsAdded; }
    void DeadHashtagsAdded(bool value)
    {
        if (std::exchange(deadHashtagsAdded, value) != value)
            Apply();
    }

    // Also in a room that isn't shown, so that what it added goes with the last life.
    void OnCreate() override
    {
        if (actor)
            actor->MainLifeHashtagChanged.Add(this, &LifeHashtagFxByHashtags::HandleMainLifeHashtagChanged);
    }
    void OnFrame() override { DeadHashtagsAdded(actor && actor->LifeProgress() <= 0); }

private:
    void HandleMainLifeHashtagChanged(LifeHashtagFunc*) { ActiveFxSettings(std::nullopt); }

    void Apply()
    {
        if (!actor || !actor->MyEntity())
            return;
        HashtagContainer* container = actor->MyEntity()->HashtagContainer();
        // The list of what was added last time is removed, not what the settings name now, so a
        // change of settings while dead leaves no old hashtags behind.
        container->RemoveHashtags(std::exchange(added, {}));
        if (deadHashtagsAdded && ActiveFxSettings()) {
            added = ActiveFxSettings()->hashtagsAddedOnDead;
            container->AddHashtags(added, {});
        }
    }

    std::optional<LifeHashtagFxSettings> writtenFxSettings;
    HashtagList added;
    bool deadHashtagsAdded = false;

    DESCRIBE(LifeHashtagFxByHashtags, AgentBehaviour<LifeHashtagFunc>, (), ((bool() const)DeadHashtagsAdded))
};

/// Shows each hit, and the last one, by the spawner beside it.
class LifeHashtagFxSpawner : public AgentBehaviour<LifeHashtagFunc>
{
public:
    bool setMyEntityToFxAgents = true;

    void SpawnFx(SceneObject* fxTemplate)
    {
        const Ref<TemplateSpawner> spawner = Get<TemplateSpawner>();
        // Without a spawner or a template nothing appears, so a hashtag may leave either effect
        // empty.
        SceneObject* fx = spawner && fxTemplate ? spawner->SpawnTemplate(fxTemplate) : nullptr;
        if (fx && setMyEntityToFxAgents && actor)
            IAgent<GameEntity>::SetActorToChildren(fx, actor->MyEntity());
    }

    void OnEnable() override
    {
        if (!actor)
            return;
        actor->Damaged.Add(this, &LifeHashtagFxSpawner::HandleDamaged);
        actor->Killed.Add(this, &LifeHashtagFxSpawner::HandleKilled);
    }
    void OnDisable() override
    {
        if (!actor)
            return;
        actor->Damaged.Remove(this, &LifeHashtagFxSpawner::HandleDamaged);
        actor->Killed.Remove(this, &LifeHashtagFxSpawner::HandleKilled);
    }

private:
    void HandleDamaged(LifeHashtagFunc* life)
    {
        // The last hit raises Damaged and then Killed, so a prop that dies shows both effects, the
        // one for damage first.
        if (life->MainLifeHashtag())
            SpawnFx(life->MainLifeHashtag()->fxSettings.damageFxTemplate);
    }
    void HandleKilled(LifeHashtagFunc* life)
    {
        if (life->MainLifeHashtag())
            SpawnFx(life->MainLifeHashtag()->fxSettings.killFxTemplate);
    }

    DESCRIBE(LifeHashtagFxSpawner, AgentBehaviour<LifeHashtagFunc>, (setMyEntityToFxAgents), (SpawnFx))
};

}
