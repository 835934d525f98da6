// What scenes need to show a prop's hashtags, and to react to what they do.
#include "framework/motion/spawning/AgentsSpawner.h"
#include "framework/values/NumberSync.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/HashtagStates.h"
#include "game/missions/objectives/GameEntityRequirement.h"

namespace game {

/// One of the things that a prop's functions are doing, from 0 to 1.
class GameEntityHashtagStatesNumberSync : public AgentNumberSyncBase<GameEntity>
{
public:
    enum class NumberType
    {
        ButtonProgress = 0,
        AudioOutputStrength = 1,
        IsPoppingUp = 2,
        LifeProgress = 3
    };
    NumberType numberType = NumberType::ButtonProgress;

    void OnAuthored() override
    {
        // A prop below this object is preferred to one above it. Either way an actor set before is
        // overwritten, and if neither is found there is none.
        actor = GetBelow<GameEntity>(true);
        if (!actor)
            actor = GetAbove<GameEntity>();
    }

private:
    float SyncValue() const override
    {
        const Ref<GameEntity> entity = Actor();
        // Without a prop the values of default-made states are given, so no case has to check for
        // one.
        const HashtagStates states = entity ? entity->HashtagStates() : HashtagStates();
        switch (numberType) {
        case NumberType::ButtonProgress:
            return states.ButtonProgress();
        case NumberType::AudioOutputStrength:
            return states.AudioOutputStrength();
        case NumberType::IsPoppingUp:
            return states.IsPoppingUp();
        case NumberType::LifeProgress:
            return states.LifeProgress();
        }
        // Reached only if the stored number is none of the listed ones.
        return 0;
    }

    DESCRIBE(GameEntityHashtagStatesNumberSync, AgentNumberSyncBase<GameEntity>, (numberType))
};
DESCRIBE_ENUM(GameEntityHashtagStatesNumberSync::NumberType, ButtonProgress, AudioOutputStrength, IsPoppingUp,
    LifeProgress)

/// How often a prop has a hashtag, or whether the hashtag does anything.
class HashtagNumberSync : public AgentNumberSyncBase<Hashtag>
{
public:
    enum class NumberType
    {
        AmountInRoot = 0,
        HasFunction = 1
    };
    NumberType numberType = NumberType::AmountInRoot;
    // Set by `HashtagAgentsSpawnerOfContainer` for the numbers below its labels; without it the
    // amount is 0.
    Ref<HashtagContainer> rootContainer;

    float MaxValueAsFloat() const override
    {
        // An amount has no upper limit of its own. As a float, INT_MAX is rounded up to
        // 2147483648.
        return numberType == NumberType::HasFunction ? 1 : float(INT_MAX);
    }

private:
    float SyncValue() const override
    {
        // The answer becomes 1 or 0, and is 0 without a hashtag. `rootContainer` isn't needed
        // here.
        if (numberType == NumberType::HasFunction)
            return actor && actor->HasFunction();
        return rootContainer ? float(rootContainer->GetTagAmount(actor)) : 0;
    }

    DESCRIBE(HashtagNumberSync, AgentNumberSyncBase<Hashtag>, (numberType, rootContainer), (MaxValueAsFloat))
};
DESCRIBE_ENUM(HashtagNumberSync::NumberType, AmountInRoot, HasFunction)

/// Tells what a hashtag is called and does, in the player's language.
class HashtagInfoSync : public AgentBehaviour<Hashtag>
{
public:
    StringEvent title, description;

    void SyncInfo()
    {
        // Without a hashtag empty texts are raised, so listeners don't keep those of the previous
        // one.
        title.Raise(Actor() ? Actor()->Title() : std::string());
        description.Raise(Actor() ? Actor()->description.ToString() : std::string());
    }

    void OnEnable() override
    {
        // While disabled this hears of no language change, so the texts are told anew before
        // listening.
        SyncInfo();
        Localization::LanguageChanged.Add(this, &HashtagInfoSync::HandleLanguageChanged);
    }
    void OnDisable() override
    {
        Localization::LanguageChanged.Remove(this, &HashtagInfoSync::HandleLanguageChanged);
    }

private:
    void OnActorChanged(Ref<Hashtag> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        SyncInfo();
    }
    void HandleLanguageChanged(LocalizationLanguageTypes, LocalizationLanguageTypes) { SyncInfo(); }

    DESCRIBE(HashtagInfoSync, AgentBehaviour<Hashtag>, (title, description), (SyncInfo))
};

/// Keeps a label for each hashtag of a prop that meets a requirement.
class HashtagAgentsSpawnerOfContainer : public AgentsSpawner, public IAgent<GameEntity>
{
public:
    Ref<HashtagContainer> container;
    GameEntityHashtagRequirement hashtagRequirement;
    int maxCount = 0; ///< The first so many; 0: all.

    HashtagContainer* Container() const { return container; }
    void Container(HashtagContainer* value)
    {
        if (value == container)
            return;
        // Must come before the assignment, as it unsubscribes from whatever container is held now;
        // otherwise the old one would go on calling this.
        StopListening();
        container = value;
        // Shows the new container and listens to it at once. While disabled this waits for the
        // next `OnEnable`.
        if (EnabledAndActive())
            OnEnable();
    }
    void SetContainerByGameEntity(GameEntity* entity)
    {
        Container(entity ? entity->HashtagContainer() : nullptr);
    }
    Ref<GameEntity> Actor(Of<GameEntity>) const override
    {
        return container ? container->Get<GameEntity>() : nullptr;
    }
    void Actor(Ref<GameEntity> value) override { SetContainerByGameEntity(value); }

    void SpawnUniqueHashtags()
    {
        // Without a container the list is empty, and so no labels are asked for.
        HashtagList shown = container ? container->GetUniqueHashtags() : HashtagList();
        std::erase_if(
            shown, [this](Hashtag* hashtag) { return !hashtagRequirement.HasMetForHashtag(hashtag); });
        // Cut after the filter, so only hashtags that meet the requirement count: with 5 unique
        // ones, 2 of them unfit, a `maxCount` of 2 shows the first 2 of the remaining 3, the most
        // frequent ones.
        if (maxCount > 0 && std::ssize(shown) > maxCount)
            shown.resize(maxCount);
        SpawnOnlyDifference<Hashtag>(shown);
        // Done after every spawning and for all labels, since the numbers below them count in
        // whatever container they were given, which may be an earlier one.
        for (const Ref<SceneObject>& label : AgentSceneObjects())
            label->EachBelow<HashtagNumberSync>(
                [this](HashtagNumberSync& number) { number.rootContainer = container; }, true);
    }

    void OnEnable() override
    {
        SpawnUniqueHashtags();
        // Keeps the handler from being registered twice if this is called while already listening.
        StopListening();
        if (container)
            container->HashtagsChanged.Add(this, &HashtagAgentsSpawnerOfContainer::HandleHashtagsChanged);
    }
    // Takes away no labels here; they just aren't updated until it is enabled again.
    void OnDisable() override { StopListening(); }

private:
    void HandleHashtagsChanged(HashtagContainer*) { SpawnUniqueHashtags(); }
    void StopListening()
    {
        if (container)
            container->HashtagsChanged.Remove(this, &HashtagAgentsSpawnerOfContainer::HandleHashtagsChanged);
    }

    DESCRIBE(HashtagAgentsSpawnerOfContainer, AgentsSpawner, (container, hashtagRequirement, maxCount),
        ((void(HashtagContainer*))Container, SetContainerByGameEntity, SpawnUniqueHashtags))
};

}
