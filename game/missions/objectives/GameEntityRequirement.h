// Conditions on one prop, or on all the props of the house.
#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/Game.h"

namespace game {

class GameEntity;
class Hashtag;
class Merchandise;
class MerchandiseGroup;
class MerchandiseOrGameEntity;
enum class HashtagCompareMethod;

// How several wanted things are joined. For hashtags these are the ones on a single prop, for
// lists the entries. For merchandise, Every makes sense only for the whole house, where each
// listed one needs a prop.
enum class GameEntityRequirementLogicType
{
    Every = 0,
    Any = 1,
    None = 2
};
DESCRIBE_ENUM(GameEntityRequirementLogicType, Every, Any, None)

/// A condition on props. One that asks for nothing is met by everything, and nothing can help it.
class GameEntityRequirement
{
public:
    using LogicType = GameEntityRequirementLogicType;

    virtual ~GameEntityRequirement() = default;

    /// Worked out once a frame, so a change of the house shows in the next one.
    bool HasMetForHouse() const;
    // Null is allowed: an empty requirement accepts it, and the others treat it as a prop without
    // hashtags or merchandise.
    virtual bool HasMetForProp(GameEntity* gameEntity) const = 0;
    virtual bool HasMetForProp(Merchandise* merchandise) const = 0;
    // Not virtual: it unpacks the prop and calls one of the two overloads above. Derived classes
    // need a using declaration for it, since their overrides would otherwise hide it.
    bool HasMetForProp(const MerchandiseOrGameEntity* prop) const;
    /// Whether it gives a reason to prefer this prop to others.
    virtual bool CanPropHelpToMeet(GameEntity* gameEntity, bool ignoreIfHasMetForHouse) const;
    virtual bool CanPropHelpToMeet(Merchandise* merchandise, bool ignoreIfHasMetForHouse) const;
    // Reaches the overrides of the two virtual overloads, so it also works for lists.
    bool CanPropHelpToMeet(const MerchandiseOrGameEntity* prop, bool ignoreIfHasMetForHouse) const;

    // True when a placeable prop will do whatever it is. CanPropHelpToMeet is then false, because
    // no prop is better than another.
    virtual bool HasMetForAnyPlaceable() const = 0;
    // Dead references and gaps don't count, so a requirement can become empty when what it points
    // to is gone.
    virtual bool IsEmpty() const = 0;
    virtual bool IsSameAs(const GameEntityRequirement* other) const = 0;
    virtual std::string ToString() const = 0;

    DESCRIBE(GameEntityRequirement, void, (), (HasMetForHouse, HasMetForAnyPlaceable, IsEmpty))

protected:
    // The real check behind HasMetForHouse. It may walk through the whole storage, so other code
    // should ask HasMetForHouse, which calls it at most once a frame.
    virtual bool GetHasMetForHouse() const = 0;

private:
    // The part of CanPropHelpToMeet that doesn't depend on the prop.
    bool NeedsHelp(bool ignoreIfHasMetForHouse) const;

    // Returned as it is while the frame count is still 0, because the stamp below starts at 0 too.
    // Both fields are mutable so that const callers can refresh them.
    mutable bool cachedHasMetForHouse = true;
    mutable int lastCacheHasMetForHouseFrameCount = 0;
};

/// Asks that a prop carries hashtags.
class GameEntityHashtagRequirement : public GameEntityRequirement
{
public:
    std::vector<Ref<Hashtag>> hashtags;
    LogicType logicType = LogicType::Every;
    // Only declared above, not defined, so no enumerator can be named here; the braces set it to
    // the value 0.
    HashtagCompareMethod compareMethod{};
    // Refuses props that aren't placeable, whatever hashtags they carry. HasMetForHashtags sees no
    // prop and doesn't apply it.
    bool onlyPlaceables = true;

    using GameEntityRequirement::HasMetForProp;
    bool HasMetForProp(GameEntity* gameEntity) const override;
    bool HasMetForProp(Merchandise* merchandise) const override;
    // Looks at the hashtags alone, for callers that have no prop at hand.
    bool HasMetForHashtags(const std::vector<Ref<Hashtag>>& carried) const;
    bool HasMetForHashtag(Hashtag* hashtag) const;
    bool HasMetForAnyPlaceable() const override;
    bool IsEmpty() const override;
    bool IsSameAs(const GameEntityRequirement* other) const override;
    std::string ToString() const override;

    DESCRIBE(GameEntityHashtagRequirement, GameEntityRequirement,
        (hashtags, logicType, compareMethod, onlyPlaceables))

protected:
    bool GetHasMetForHouse() const override;
};

/// Asks that a prop is made from some merchandise.
class GameEntityMerchandiseRequirement : public GameEntityRequirement
{
public:
    using List = std::vector<Ref<Merchandise>>;

    Ref<MerchandiseGroup> merchandiseGroup; ///< Wins over the next two.
    // Used as the title only while no group is set, and cleared before saving otherwise.
    LocalizedText groupTitle;
    List merchandises;
    LogicType logicType = LogicType::Any;
    // Read only under LogicType::None. Without it, everything in the house that isn't placeable
    // and isn't listed would meet the requirement.
    bool onlyPlaceablesForLogicNone = true;

    GameEntityMerchandiseRequirement() = default;
    explicit GameEntityMerchandiseRequirement(MerchandiseGroup* group);
    // The name outside the parentheses is the member, the one inside is the parameter, which is
    // moved from.
    explicit GameEntityMerchandiseRequirement(List merchandises) : merchandises(std::move(merchandises)) {}

    const List& Merchandises() const;
    // Also takes the requirement off its group, with a warning if it had one.
    void Merchandises(List value);
    std::string Title() const;
    std::string ToStringForStory() const;

    using GameEntityRequirement::HasMetForProp;
    bool HasMetForProp(GameEntity* gameEntity) const override;
    bool HasMetForProp(Merchandise* merchandise) const override;
    // Asks for particular merchandise, so it can't be met by just any placeable.
    bool HasMetForAnyPlaceable() const override { return false; }
    bool IsEmpty() const override;
    bool IsSameAs(const GameEntityRequirement* other) const override;
    std::string ToString() const override;

    // Has an effect only while a group is set.
    void OnBeforeSerialize();

    DESCRIBE(GameEntityMerchandiseRequirement, GameEntityRequirement,
        (merchandiseGroup, groupTitle, merchandises, logicType, onlyPlaceablesForLogicNone), (Title))

protected:
    bool GetHasMetForHouse() const override;

private:
    // The caller passes isPlaceable because an entity answers for itself and merchandise through
    // its template.
    bool IsMetBy(const Merchandise* merchandise, bool isPlaceable) const;
    std::string GroupTitle() const;
};

/// Several requirements as one.
class GameEntityRequirementList : public GameEntityRequirement
{
public:
    using List = std::vector<std::shared_ptr<GameEntityRequirement>>;

    List requirements; ///< Gaps are skipped.
    LogicType logicType = LogicType::Every;

    GameEntityRequirementList() = default;
    explicit GameEntityRequirementList(LogicType logicType) : logicType(logicType) {}
    GameEntityRequirementList(List requirements, LogicType logicType)
        : requirements(std::move(requirements)), logicType(logicType)
    {}

    const List& Requirements() const { return requirements; }
    /// None is ignored.
    void Add(std::shared_ptr<GameEntityRequirement> requirement);
    void Remove(const std::shared_ptr<GameEntityRequirement>& requirement);

    using GameEntityRequirement::CanPropHelpToMeet, GameEntityRequirement::HasMetForProp;
    bool HasMetForProp(GameEntity* gameEntity) const override;
    bool HasMetForProp(Merchandise* merchandise) const override;
    // Replaces the base version, which would want the prop to meet the whole list. Here a prop
    // that helps with a single entry can count.
    bool CanPropHelpToMeet(GameEntity* gameEntity, bool ignoreIfHasMetForHouse) const override;
    bool CanPropHelpToMeet(Merchandise* merchandise, bool ignoreIfHasMetForHouse) const override;
    bool HasMetForAnyPlaceable() const override;
    bool IsEmpty() const override;
    bool IsSameAs(const GameEntityRequirement* other) const override;
    std::string ToString() const override;

    DESCRIBE(GameEntityRequirementList, GameEntityRequirement, (requirements, logicType))

protected:
    bool GetHasMetForHouse() const override;

private:
    // Both templates are defined in the source file, which works because they are private and used
    // only there.
    template<class Test>
    bool Combine(const Test& test) const;
    template<class Prop>
    bool CanHelp(Prop* prop, bool ignoreIfHasMetForHouse) const;
};

}
