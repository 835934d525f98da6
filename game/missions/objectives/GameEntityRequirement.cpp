/*
 * Decides whether a prop, or the house as a whole, satisfies a condition on hashtags, on
 * merchandise, or on a combination of other conditions. HasMetForProp judges one prop, while
 * HasMetForHouse looks through GameEntityStorage by way of each class's GetHasMetForHouse and
 * keeps the answer for the frame. CanPropHelpToMeet builds on both to tell whether a prop would
 * bring the condition closer. Emptiness is tested before the real comparison, because an empty
 * condition counts as met. A list puts the same questions to its entries and joins the answers by
 * its logicType, so lists can be nested.
 */
#include "game/missions/objectives/GameEntityRequirement.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/hashtags/AutoHashtagsSetter.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/shop/merchandise/MerchandiseGroup.h"
#include "game/shop/merchandise/MerchandiseOrGameEntity.h"

namespace game {

namespace {

// Counts a list as empty when no reference in it is alive, so a list of two dead references holds
// nothing although its size is 2.
template<class T>
bool HoldsNothing(const std::vector<Ref<T>>& list)
{
    return std::ranges::none_of(list, [](const Ref<T>& entry) { return entry.IsAlive(); });
}

// Order doesn't matter: {x, y} and {y, x} are the same. Entries are compared with ==, and the size
// check comes first because it is cheap.
template<class List>
bool HoldSameEntries(const List& a, const List& b)
{
    return a.size() == b.size() && std::ranges::all_of(a, [&](const auto& entry) {
        return std::find(b.begin(), b.end(), entry) != b.end();
    });
}

// Gives false for a house without props, and skips null entries so that the tests passed in may
// dereference their entity.
template<class Test>
bool SomePropOfHouse(const Test& test)
{
    return std::ranges::any_of(
        GameEntityStorage::All(), [&](GameEntity* entity) { return entity && test(entity); });
}

}

bool GameEntityRequirement::HasMetForHouse() const
{
    // The frame is stamped before the calculation, so a nested call in the same frame gets the
    // previous answer instead of starting the calculation again.
    if (lastCacheHasMetForHouseFrameCount != Time::FrameCount()) {
        lastCacheHasMetForHouseFrameCount = Time::FrameCount();
        cachedHasMetForHouse = GetHasMetForHouse();
    }
    return cachedHasMetForHouse;
}

bool GameEntityRequirement::HasMetForProp(const MerchandiseOrGameEntity* prop) const
{
    // A missing or empty prop is refused here even if the requirement is empty, unlike in the
    // overloads for a single kind of prop.
    if (!prop || prop->IsEmpty())
        return false;
    return prop->Merchandise() ? HasMetForProp(prop->Merchandise()) : HasMetForProp(prop->GameEntity());
}

bool GameEntityRequirement::NeedsHelp(bool ignoreIfHasMetForHouse) const
{
    // HasMetForHouse stands last behind the flag, so the props of the house are searched only if
    // the caller wants met requirements left out.
    return !IsEmpty() && !HasMetForAnyPlaceable() && !(ignoreIfHasMetForHouse && HasMetForHouse());
}

bool GameEntityRequirement::CanPropHelpToMeet(GameEntity* gameEntity, bool ignoreIfHasMetForHouse) const
{
    return NeedsHelp(ignoreIfHasMetForHouse) && HasMetForProp(gameEntity);
}

bool GameEntityRequirement::CanPropHelpToMeet(Merchandise* merchandise, bool ignoreIfHasMetForHouse) const
{
    return NeedsHelp(ignoreIfHasMetForHouse) && HasMetForProp(merchandise);
}

bool GameEntityRequirement::CanPropHelpToMeet(
    const MerchandiseOrGameEntity* prop, bool ignoreIfHasMetForHouse) const
{
    if (!prop || prop->IsEmpty())
        return false;
    return prop->Merchandise() ? CanPropHelpToMeet(prop->Merchandise(), ignoreIfHasMetForHouse)
                               : CanPropHelpToMeet(prop->GameEntity(), ignoreIfHasMetForHouse);
}

bool GameEntityHashtagRequirement::HasMetForProp(GameEntity* gameEntity) const
{
    // An empty requirement accepts even a null entity. Otherwise an entity without a
    // HashtagContainer fails, also under LogicType::None, because there are no hashtags to
    // compare.
    return IsEmpty() ||
        (gameEntity && (!onlyPlaceables || gameEntity->IsPlaceable()) && gameEntity->HashtagContainer() &&
            HasMetForHashtags(gameEntity->HashtagContainer()->Hashtags()));
}

bool GameEntityHashtagRequirement::HasMetForProp(Merchandise* merchandise) const
{
    // Merchandise isn't placed yet, so its template answers whether it would be placeable.
    return IsEmpty() ||
        (merchandise && (!onlyPlaceables || merchandise->TemplateIsPlaceable()) &&
            HasMetForHashtags(merchandise->Hashtags()));
}

bool GameEntityHashtagRequirement::HasMetForHashtags(const HashtagList& carried) const
{
    if (IsEmpty())
        return true;
    if (logicType == LogicType::Every)
        return HashtagContainer::HashtagsContainsEveryHashtagIn(carried, hashtags, compareMethod);
    const bool hasAny = HashtagContainer::HashtagsContainsAnyHashtagIn(carried, hashtags, compareMethod);
    // Turns the one result into two answers. If carried shares a hashtag with the wanted ones,
    // hasAny is true, so Any gives true and None gives false; if it shares none, the two swap.
    return logicType == (hasAny ? LogicType::Any : LogicType::None);
}

bool GameEntityHashtagRequirement::HasMetForHashtag(Hashtag* hashtag) const
{
    // Judges the hashtag as if a prop carried it alone. Null gives false, even for an empty
    // requirement.
    return hashtag && HasMetForHashtags({hashtag});
}

bool GameEntityHashtagRequirement::GetHasMetForHouse() const
{
    // The empty check comes first so that an empty requirement is met in a house without props
    // too. Beyond that, one prop that meets the requirement is enough.
    return IsEmpty() || SomePropOfHouse([this](GameEntity* entity) { return HasMetForProp(entity); });
}

bool GameEntityHashtagRequirement::HasMetForAnyPlaceable() const
{
    // The size check protects the access to hashtags[0]. A second hashtag in the list makes this
    // false, even next to the one for any placeable.
    return hashtags.size() == 1 && hashtags[0] && logicType != LogicType::None &&
        hashtags[0] == AutoHashtagsSetter::Instance()->hashtagForAnyPlaceable;
}

bool GameEntityHashtagRequirement::IsEmpty() const { return HoldsNothing(hashtags); }

bool GameEntityHashtagRequirement::IsSameAs(const GameEntityRequirement* other) const
{
    // The cast gives null for a null argument and for another kind of requirement, and both then
    // count as different.
    const auto* same = dynamic_cast<const GameEntityHashtagRequirement*>(other);
    return same && same->compareMethod == compareMethod && same->logicType == logicType &&
        same->onlyPlaceables == onlyPlaceables && HoldSameEntries(hashtags, same->hashtags);
}

std::string GameEntityHashtagRequirement::ToString() const
{
    if (IsEmpty())
        return "EMPTY";
    std::vector<std::string> titles;
    for (const Hashtag* hashtag : hashtags)
        if (hashtag)
            titles.push_back(compareMethod == HashtagCompareMethod::Instance ? hashtag->Title()
                                                                             : hashtag->CategoryTitle());
    // None is joined with "or", since one match is enough to fail it: titles A and B give "Not A
    // or B".
    return (logicType == LogicType::None ? "Not " : "") +
        Strings::Join(titles, logicType == LogicType::Every ? " and " : " or ");
}

GameEntityMerchandiseRequirement::GameEntityMerchandiseRequirement(MerchandiseGroup* group)
    : merchandiseGroup(group)
{}

// The list in force. Readers use this getter and not the field, because the field has no say while
// a group is set.
const GameEntityMerchandiseRequirement::List& GameEntityMerchandiseRequirement::Merchandises() const
{
    return merchandiseGroup ? merchandiseGroup->AllMerchandises() : merchandises;
}

void GameEntityMerchandiseRequirement::Merchandises(List value)
{
    if (merchandiseGroup)
        Log::Warning(
            merchandiseGroup, "Set Merchandises needs to set merchandiseGroup {0} to null", merchandiseGroup);
    // Without this the getter would go on returning the group's list and the new value would have
    // no effect. The warning above comes first because it still needs the group.
    merchandiseGroup = nullptr;
    merchandises = std::move(value);
}

// Shared by both HasMetForProp overloads. A null merchandise, as from an entity made from none,
// counts as not listed, so it fails Any but can pass None.
bool GameEntityMerchandiseRequirement::IsMetBy(const Merchandise* merchandise, bool isPlaceable) const
{
    if (IsEmpty())
        return true;
    const List& listed = Merchandises();
    const bool isListed = merchandise && std::find(listed.begin(), listed.end(), merchandise) != listed.end();
    if (logicType == LogicType::None)
        return !isListed && (isPlaceable || !onlyPlaceablesForLogicNone);
    // One prop has one merchandise and can't be several at once, so Every is answered like Any
    // here, with a warning. GetHasMetForHouse handles Every itself and doesn't come this way.
    if (logicType == LogicType::Every)
        Log::Warning({}, "Logic {0} is not suitable for {1}.HasMetForXxx.", logicType,
            "GameEntityMerchandiseRequirement");
    return isListed;
}

bool GameEntityMerchandiseRequirement::HasMetForProp(GameEntity* gameEntity) const
{
    return IsMetBy(gameEntity ? gameEntity->Merchandise() : nullptr, gameEntity && gameEntity->IsPlaceable());
}

bool GameEntityMerchandiseRequirement::HasMetForProp(Merchandise* merchandise) const
{
    return IsMetBy(merchandise, merchandise && merchandise->TemplateIsPlaceable());
}

bool GameEntityMerchandiseRequirement::GetHasMetForHouse() const
{
    if (IsEmpty())
        return true;
    if (logicType != LogicType::Every)
        return SomePropOfHouse([this](GameEntity* entity) { return HasMetForProp(entity); });
    // Under Every, different props may cover different entries: for {chair, table} one prop of
    // each is needed. Dead entries ask for nothing. The entities are compared directly, which
    // avoids the warning in IsMetBy.
    return std::ranges::all_of(Merchandises(), [](const Merchandise* wanted) {
        return !wanted ||
            SomePropOfHouse([&](GameEntity* entity) { return entity->Merchandise() == wanted; });
    });
}

bool GameEntityMerchandiseRequirement::IsEmpty() const { return HoldsNothing(Merchandises()); }

bool GameEntityMerchandiseRequirement::IsSameAs(const GameEntityRequirement* other) const
{
    const auto* same = dynamic_cast<const GameEntityMerchandiseRequirement*>(other);
    // Compares the lists in force, so a group and a handwritten list with the same merchandise can
    // be the same.
    return same && same->logicType == logicType && HoldSameEntries(same->Merchandises(), Merchandises());
}

std::string GameEntityMerchandiseRequirement::GroupTitle() const
{
    return merchandiseGroup ? merchandiseGroup->Title() : groupTitle.ToString();
}

std::string GameEntityMerchandiseRequirement::Title() const
{
    if (std::string title = GroupTitle(); !title.empty())
        return title;
    if (IsEmpty())
        return "EMPTY";
    // The list isn't empty by the check above, so its only entry is alive and can be dereferenced.
    if (Merchandises().size() == 1)
        return Merchandises()[0]->Title();
    std::vector<std::string> texts;
    for (const Merchandise* merchandise : Merchandises())
        texts.push_back(ToText(merchandise));
    return "{" + Strings::Join(texts, "/") + "}";
}

std::string GameEntityMerchandiseRequirement::ToStringForStory() const
{
    const List& listed = Merchandises();
    if (listed.empty())
        return {};
    // A single merchandise is named by its own title here, before the group's; Title() asks for
    // the group's title first. If the chosen title is empty, a blank is shown in its place.
    const std::string title = listed.size() == 1 && listed[0] ? listed[0]->Title() : GroupTitle();
    return title.empty() ? "___" : title;
}

std::string GameEntityMerchandiseRequirement::ToString() const
{
    if (IsEmpty())
        return "EMPTY";
    if (merchandiseGroup)
        return merchandiseGroup->Name();
    std::vector<std::string> names;
    for (const Merchandise* merchandise : merchandises)
        names.push_back(merchandise ? merchandise->Name() : "");
    return ToText(logicType) + " {" + ToText(names) + "}";
}

void GameEntityMerchandiseRequirement::OnBeforeSerialize()
{
    if (!merchandiseGroup)
        return;
    const std::string reason = "Has merchandiseGroup " + merchandiseGroup->Name() + ".";
    // While a group is set, the own list and title are not used, so they are dropped rather than
    // saved along. std::exchange empties the field and hands the old content to the log in one
    // step.
    if (!merchandises.empty())
        Log::Info(
            merchandiseGroup, "{0} Clear merchandises list: {1}", reason, std::exchange(merchandises, {}));
    if (groupTitle.IsValid())
        Log::Info(
            merchandiseGroup, "{0} Clear {1}: {2}", reason, "groupTitle", std::exchange(groupTitle, {}));
}

void GameEntityRequirementList::Add(std::shared_ptr<GameEntityRequirement> requirement)
{
    if (requirement)
        requirements.push_back(std::move(requirement));
}

void GameEntityRequirementList::Remove(const std::shared_ptr<GameEntityRequirement>& requirement)
{
    // Removes the first match only, so a requirement added twice stays in once. Null removes
    // nothing, even if the list has gaps.
    if (const auto found = std::ranges::find(requirements, requirement);
        requirement && found != requirements.end())
        requirements.erase(found);
}

template<class Test>
bool GameEntityRequirementList::Combine(const Test& test) const
{
    // Gaps pass under Every, and a list without entries is met.
    if (logicType == LogicType::Every)
        return std::ranges::all_of(requirements, [&](const auto& entry) { return !entry || test(*entry); });
    const bool any =
        std::ranges::any_of(requirements, [&](const auto& entry) { return entry && test(*entry); });
    // With one entry met, any is true, which equals the right side for Any but not for None. With
    // no entry met, it is the other way round.
    return requirements.empty() || any == (logicType == LogicType::Any);
}

template<class Prop>
bool GameEntityRequirementList::CanHelp(Prop* prop, bool ignoreIfHasMetForHouse) const
{
    // Ends the search where a prop gives no advantage over another. A list without entries leaves
    // here too, since Combine is true for it.
    if (HasMetForAnyPlaceable())
        return false;
    // The flag goes to each entry, so with it set an entry the house already meets offers no
    // reason, while its neighbours still can. Under Every, helping one of three entries is enough.
    const bool any = std::ranges::any_of(requirements,
        [&](const auto& entry) { return entry && entry->CanPropHelpToMeet(prop, ignoreIfHasMetForHouse); });
    return any != (logicType == LogicType::None);
}

bool GameEntityRequirementList::HasMetForProp(GameEntity* gameEntity) const
{
    return Combine([&](const GameEntityRequirement& entry) { return entry.HasMetForProp(gameEntity); });
}

bool GameEntityRequirementList::HasMetForProp(Merchandise* merchandise) const
{
    return Combine([&](const GameEntityRequirement& entry) { return entry.HasMetForProp(merchandise); });
}

bool GameEntityRequirementList::CanPropHelpToMeet(GameEntity* gameEntity, bool ignoreIfHasMetForHouse) const
{
    return CanHelp(gameEntity, ignoreIfHasMetForHouse);
}

bool GameEntityRequirementList::CanPropHelpToMeet(Merchandise* merchandise, bool ignoreIfHasMetForHouse) const
{
    return CanHelp(merchandise, ignoreIfHasMetForHouse);
}

bool GameEntityRequirementList::GetHasMetForHouse() const
{
    // Asks the entries through their own frame caches. Under Every, different props may meet
    // different entries, whereas HasMetForProp wants one prop to meet them all.
    return Combine(std::mem_fn(&GameEntityRequirement::HasMetForHouse));
}

bool GameEntityRequirementList::HasMetForAnyPlaceable() const
{
    // Under Every, one entry that asks for something particular makes this false.
    return Combine(std::mem_fn(&GameEntityRequirement::HasMetForAnyPlaceable));
}

bool GameEntityRequirementList::IsEmpty() const
{
    // Nested lists are asked in turn, so a list of empty lists is empty as well.
    return std::ranges::all_of(requirements, [](const auto& entry) { return !entry || entry->IsEmpty(); });
}

bool GameEntityRequirementList::IsSameAs(const GameEntityRequirement* other) const
{
    const auto* same = dynamic_cast<const GameEntityRequirementList*>(other);
    // The entries are shared pointers, so they match when both lists share the same objects.
    return same && same->logicType == logicType && HoldSameEntries(same->requirements, requirements);
}

std::string GameEntityRequirementList::ToString() const
{
    return Strings::Format("{0}({1})", logicType, requirements);
}

}
