#pragma once
#include "game/hashtags/HashtagContainer.h"

namespace game {

class GameEntity;
class UgcSkin;

/// What a hashtag makes a prop do: an object below the prop that is there as long as the hashtag is. One
/// serves all occurrences, and sets itself up anew when their number or the prop's skin changes.
class HashtagFunction : public Component
{
public:
    bool setEntityToChildAgents = false; ///< The agents below it get the prop as their actor.
    bool includeInactiveAgents = true;
    bool logInfo = false;

    GameEntity* MyEntity() const;
    /// How many occurrences it serves: 1 without a prop, none once it is on its way out.
    int TagAmount() const;
    virtual bool ApplicableFor(const Hashtag* hashtag) const = 0;
    bool ApplicableFor(const HashtagContainer* hashtagsContainer) const;

    bool IsCreatedOnEntityNewlySpawned() const { return isCreatedOnEntityNewlySpawned; }
    void IsCreatedOnEntityNewlySpawned(bool value) { isCreatedOnEntityNewlySpawned = value; }
    bool IsDestroying() const { return isDestroying; }

    /// Calls `OnFunctionInfoChanged` if the amount or the skin is another, and tells whether it did.
    bool CheckFunctionInfoHasChanged();
    /// Undoes its work at once, and is gone at the end of the frame.
    void DestroySelf();

    // Kinds that override these call them too.
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

protected:
    /// The one place to set up from the amount, the hashtags' settings and the skin.
    virtual void OnFunctionInfoChanged() {}
    /// Another occurrence hasn't come with the prop: whoever has given it wants to see what it does.
    virtual void OnGiven() {}
    virtual void OnEnableCompleted(bool /*infoHasChanged*/) {}
    /// After every change of the prop's hashtags, also of those that it doesn't serve.
    virtual void HandleHashtagChangedCompleted(bool /*infoHasChanged*/) {}

    bool HasStarted() const { return hasStarted; }
    /// The prop's; none without one, and once it is on its way out.
    HashtagContainer* ServedContainer() const;
    /// The hashtag came back in the frame in which it went, and another of its class is in charge by now.
    bool IsReplaced() const;

private:
    void HandleHashtagChanged(HashtagContainer*);
    void HandleSkinChanged(GameEntity*, UgcSkin*);

    mutable Ref<GameEntity> myEntity;
    Ref<UgcSkin> lastSkin;
    int lastTagAmount = -1;
    bool hasStarted = false;
    bool isCreatedOnEntityNewlySpawned = false;
    bool isDestroying = false;

    DESCRIBE(HashtagFunction, Component, (setEntityToChildAgents, includeInactiveAgents, logInfo),
        (TagAmount, DestroySelf, (bool() const)IsCreatedOnEntityNewlySpawned, IsDestroying))
};

/// The function of one plain hashtag.
class HashtagFuncForSingle : public HashtagFunction
{
public:
    Ref<Hashtag> hashtag;

    using HashtagFunction::ApplicableFor;
    bool ApplicableFor(const Hashtag* other) const override { return other && other == hashtag.Get(); }

    DESCRIBE(HashtagFuncForSingle, HashtagFunction, (hashtag))
};

/// The function of all hashtags of a class.
template<class T>
class HashtagFuncForType : public HashtagFunction
{
public:
    using HashtagFunction::ApplicableFor;
    bool ApplicableFor(const Hashtag* hashtag) const override { return hashtag && hashtag->As<T>(); }

    /// One for each occurrence, in their order.
    std::vector<Ref<T>> GetApplicableHashtags() const
    {
        std::vector<Ref<T>> applicable;
        if (const HashtagContainer* container = ServedContainer())
            for (Hashtag* hashtag : container->Hashtags())
                if (ApplicableFor(hashtag))
                    applicable.push_back(static_cast<T*>(hashtag));
        return applicable;
    }
    HashtagInstanceList GetApplicableHashtagInstances() const
    {
        HashtagInstanceList applicable;
        if (const HashtagContainer* container = ServedContainer())
            for (const auto& instance : container->HashtagInstances())
                if (ApplicableFor(instance->Hashtag()))
                    applicable.push_back(instance);
        return applicable;
    }

    DESCRIBE(HashtagFuncForType, HashtagFunction, ())
};

/// A function that is told which other props had a part in giving its hashtag.
class IHashtagFunctionSetupByEntities
{
public:
    virtual void SetupByEntities(const std::vector<Ref<GameEntity>>& optionEntities) = 0;

protected:
    ~IHashtagFunctionSetupByEntities() = default;
};

/// A hashtag that fills the data of a new occurrence from such props.
class IHashtagSetupByEntities
{
public:
    virtual void SetupByEntities(
        const std::vector<Ref<GameEntity>>& optionEntities, std::shared_ptr<SaveData>& data) = 0;

protected:
    ~IHashtagSetupByEntities() = default;
};

}
