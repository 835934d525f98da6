/*
 * Turns the goods of a shop asset into a row of spawned slots. UpdateShopContent is the centre: it
 * settles the filter, gathers what can be bought, sorts by price or shuffle, cuts to the limit and
 * hands the result to Show. Enabling, a new asset, a new filter or sort method and, if so chosen,
 * a changed merchandise lead there. The shuffle rests on two maps that outlive an update: scores,
 * which order the candidates before the cut, and display slots, which keep shown goods in place
 * until the story's time changes.
 */
#include "game/shop/MerchandiseShop.h"

#include "engine/system/App.h"
#include "engine/ui/widgets/ScrollView.h"
#include "engine/ui/widgets/Selectable.h"
#include "framework/saves/random/WeightedRandomizer.h"
#include "framework/ui/menus/Selection.h"
#include "framework/values/StoredNumbers.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/TempGameData.h"
#include "game/player/Player.h"
#include "game/shop/PropRelationToStory.h"
#include "game/shop/merchandise/MerchandiseAgent.h"
#include "game/stories/Story.h"
#include "game/stories/StoryPoints.h"
#include <numeric>

namespace game {

namespace {

using ContentFilter = MerchandiseShop::ContentFilter;

// All, or a number outside the enum cast to it, gives no category, which Passes takes as no
// restriction.
std::optional<MerchandiseCategoryType> CategoryOf(ContentFilter filter)
{
    switch (filter) {
    case ContentFilter::First:
        return MerchandiseCategoryType::First;
    case ContentFilter::Second:
        return MerchandiseCategoryType::Second;
    case ContentFilter::Third:
        return MerchandiseCategoryType::Third;
    default:
        return {};
    }
}

bool Passes(const Merchandise* merchandise, ContentFilter filter)
{
    return merchandise && (!CategoryOf(filter) || CategoryOf(filter) == merchandise->CategoryType());
}

bool WasBought(const Merchandise* merchandise) { return merchandise->PurchaseTimes() > 0; }

/// Equal ones by their names.
template<class Key>
void SortBy(MerchandiseShop::List& list, const Key& key)
{
    std::ranges::sort(list, {}, [&](const Ref<Merchandise>& merchandise) {
        return std::pair(key(merchandise), std::string_view(merchandise->Name()));
    });
}

}

Ref<MerchandiseShopAsset> MerchandiseShop::DefaultActor() const
{
    return TempGameData::CurrentStory()->PropShopMerchStorage();
}

MerchandiseShop::List MerchandiseShop::GetMerchandisesByContentFilter(ContentFilter filter) const
{
    List offer;
    for (const Ref<Merchandise>& merchandise : Actor() ? Actor()->UnlockedMerchandises() : List())
        if (std::ranges::count(offer, merchandise) == 0)
            offer.push_back(merchandise);
    // Tested over the whole offer before the filter narrows it: with one of three things bought
    // the other two stay, and with all three bought none is removed here. A category whose goods
    // are all bought thus runs empty while another still has something new.
    if (excludePurchasedBeforeComplete && !TempGameData::CurrentStory()->IsCompleted() &&
        !std::ranges::all_of(offer, WasBought))
        std::erase_if(offer, WasBought);
    std::erase_if(
        offer, [&](const Merchandise* each) { return !each->CanPurchaseMore() || !Passes(each, filter); });
    return offer;
}

bool MerchandiseShop::HasAnyMerchandiseInContentFilter(ContentFilter filter) const
{
    // Sold-out goods count here, unlike in the list above.
    return Actor() && std::ranges::any_of(Actor()->Merchandises(), [&](const Merchandise* each) {
        return Passes(each, filter);
    });
}

MerchandiseShopCategory* MerchandiseShop::GetCategoryByContentFilter(ContentFilter filter) const
{
    return Actor() && CategoryOf(filter) ? Actor()->GetCategory(*CategoryOf(filter)) : nullptr;
}

void MerchandiseShop::NavigateContentFilter(int offset)
{
    // A filter outside the sequence, such as All by default, is left alone.
    if (std::ranges::count(navigateFilterSequence, currentCntentFilter) == 0)
        return;
    std::vector stocked = navigateFilterSequence;
    std::erase_if(
        stocked, [&](ContentFilter filter) { return !HasPurchasableMerchandiseInContentFilter(filter); });
    if (stocked.empty())
        return;
    const auto found = std::ranges::find(stocked, currentCntentFilter);
    // With First and Third stocked and Second current, the place is -1, and an offset of 0 is
    // clamped to 0, so First is chosen.
    const int place = found == stocked.end() ? -1 : static_cast<int>(found - stocked.begin());
    CurrentContentFilter(stocked[Clamp(place + offset, 0, static_cast<int>(stocked.size()) - 1)]);
}

void MerchandiseShop::UpdateShopContent()
{
    // May change the filter, whose setter then runs this whole method once within itself if the
    // shop is active. The inner run finds its filter stocked and changes nothing more; the outer
    // goes on with the new filter.
    ValidateCurrentContentFilter();
    List offer = GetMerchandisesByContentFilter(currentCntentFilter);
    if (sortMethod == SortMethod::Shuffle)
        SortByShuffle(offer);
    else
        SortBy(offer, [](const Merchandise* merchandise) { return merchandise->Price(); });
    // Moved to the front, so that they come before the others at the cut below.
    if (App::IsEditor() && Actor())
        for (const Ref<Merchandise>& tested : Actor()->EditorTestMerchandises())
            if (const auto found = std::ranges::find(offer, tested); found != offer.end())
                std::rotate(offer.begin(), found, found + 1);
    // Cut before slots are given, so goods that are not shown take none; a limit of 0 still leaves
    // one place.
    offer.resize(std::min<size_t>(offer.size(), std::max(maxAmount, 1)));
    if (sortMethod == SortMethod::Shuffle)
        SortIntoSlots(offer);

    Show(offer);
    if (MerchandiseShopCategory* category = GetCategoryByContentFilter(currentCntentFilter))
        category->ClearNewlyUnlockedFlag();
    ContentChanged.Raise(this);
}

void MerchandiseShop::SortByShuffle(List& offer)
{
    // Slots go when the story's time has changed, and before Reshuffle, which puts goods with a
    // slot in front.
    const int today = TempGameData::CurrentStory()->Points().Time();
    if (std::exchange(lastClearDisplayIndexTimePoints, today) != today)
        merchDisplayIndexDict.clear();
    const int propsCount = static_cast<int>(GameEntityStorage::All().size());
    const bool allHaveScores = std::ranges::all_of(
        offer, [&](const Ref<Merchandise>& each) { return merchandisesShuffleComparerDict.contains(each); });
    if (std::exchange(lastShufflePropsCount, propsCount) != propsCount || !allHaveScores)
        Reshuffle();
    SortBy(offer, [&](const Ref<Merchandise>& each) {
        const MerchandiseShuffleComparer& comparer = merchandisesShuffleComparerDict[each];
        return std::pair(-comparer.score, comparer.guid);
    });
}

void MerchandiseShop::Reshuffle()
{
    constexpr float weightPerMission = 10;
    auto& comparers = merchandisesShuffleComparerDict;
    comparers.clear();
    List order;
    std::vector<WeightedElement<Ref<Merchandise>>> pool;
    for (const Ref<Merchandise>& merchandise : Actor() ? Actor()->Merchandises() : List()) {
        if (!merchandise || comparers.contains(merchandise))
            continue;
        // With 2 designs and a preference of 0.5 the weight is 1 + 10 * 2 * 0.5 = 11, against 1
        // for a thing that helps none.
        const auto helps = static_cast<int>(PropRelationToStory::RelatedDesigns(
            merchandise.Get(), PropRelationToStory::RelationType::MakeMissionPlayable)
                                                .size());
        comparers[merchandise] = {{guids.Next(), guids.Next()}, helps};
        // Goods already in a slot skip the draw and lead, so that a reshuffle keeps them ahead of
        // the rest at the cut.
        if (merchDisplayIndexDict.contains(merchandise))
            order.push_back(merchandise);
        else
            pool.push_back({merchandise,
                1 + weightPerMission * float(helps) * Clamp01(preferMerchHelpToUnlockMission), {}});
    }

    while (!pool.empty()) {
        WeightedRandomizer<Ref<Merchandise>> randomizer;
        for (const auto& each : pool)
            if (each.weight > 0)
                randomizer.Add(each.element, each.weight);
        // If all weights left are 0, the first in the pool is taken, so the loop still empties it.
        const Ref<Merchandise> drawn =
            randomizer.Count() > 0 ? randomizer.GetRandomElement() : pool.front().element;
        order.push_back(drawn);
        std::erase_if(pool, [&](const auto& each) { return each.element == drawn; });
        // Goods of the same template and category lose a share: at 0.5, a weight of 11 falls to
        // 5.5 and then to 2.75. At 1 it falls to 0, and they wait for the rest.
        for (auto& each : pool)
            if (each.element->IsTemplateSameAs(drawn.Get()) &&
                each.element->CategoryType() == drawn->CategoryType())
                each.weight *= 1 - preventDuplicateTemplate;
    }
    // Three goods get 3, 2 and 1 in their order, and the highest score is sorted first.
    for (size_t i = 0; i < order.size(); ++i)
        comparers[order[i]].score = static_cast<float>(order.size() - i);
}

// Gives newcomers the gaps that goods with a slot leave. If A holds 1 in an offer of A, B and C,
// then 0 and 2 are free, B and C take them by name, and the order is B, A, C. Each known thing
// removes at most one free slot, so enough remain.
void MerchandiseShop::SortIntoSlots(List& offer)
{
    std::vector<int> freeSlots(offer.size());
    std::iota(freeSlots.begin(), freeSlots.end(), 0);
    List newcomers;
    for (const Ref<Merchandise>& merchandise : offer)
        if (const auto slot = merchDisplayIndexDict.find(merchandise); slot != merchDisplayIndexDict.end())
            std::erase(freeSlots, slot->second);
        else
            newcomers.push_back(merchandise);
    SortBy(newcomers, [](const Merchandise*) { return 0; });
    for (size_t i = 0; i < newcomers.size(); ++i)
        merchDisplayIndexDict[newcomers[i]] = freeSlots[i];
    SortBy(offer, [&](const Ref<Merchandise>& merchandise) { return merchDisplayIndexDict[merchandise]; });
}

void MerchandiseShop::Show(const List& offer)
{
    AgentsSpawner* spawner = Get<AgentsSpawner>();
    // Must be asked before spawning, while the slots still hold the old goods; if one of these is
    // offered again, the scroll position is kept.
    const bool isOtherGoods =
        std::ranges::none_of(spawner->AgentSceneObjects(), [&](const SceneObject* slot) {
            const MerchandiseAgent* agent = slot ? slot->Get<MerchandiseAgent>().Get() : nullptr;
            return agent && std::ranges::count(offer, agent->Actor()) > 0;
        });
    if (ScrollView* view = isOtherGoods ? GetAbove<ScrollView>().Get() : nullptr) {
        view->Velocity({});
        view->NormalizedPosition({0, 1});
    }
    spawner->SpawnOnlyDifference<Merchandise>(offer);
    SceneObject* first = nullptr;
    int place = 0;
    // Puts the slots in the order of the offer, whichever of them were newly spawned.
    for (const Ref<Merchandise>& merchandise : offer)
        for (SceneObject* slot : spawner->AgentSceneObjects())
            if (const MerchandiseAgent* agent = slot->Get<MerchandiseAgent>();
                agent && agent->Actor() == merchandise) {
                slot->SiblingIndex(place++);
                first = first ? first : slot;
            }
    if (Selectable* selectable = first && autoSelectSpawnedSelectable ? first->Get<Selectable>() : nullptr)
        selectable->Select();
}

void MerchandiseShop::SelectFirstAffordable() const
{
    for (const MerchandiseAgent* slot : GetAllBelow<MerchandiseAgent>())
        if (const Merchandise* merchandise = slot->Actor(); merchandise && merchandise->Affordable())
            return Select(slot->object, true);
}

void MerchandiseShop::PurchaseCountLimit(NumberBehaviour* value)
{
    purchaseCountLimit = value;
    UpdateParams();
}

void MerchandiseShop::UpdateShopMoneyType()
{
    // Free goods do not tell the money type; if none has a price, the former type stays.
    for (const Merchandise* merchandise : Actor() ? Actor()->Merchandises() : List())
        if (merchandise && merchandise->Price() > 0) {
            shopMoneyType = merchandise->PriceScoreType();
            return;
        }
}

void MerchandiseShop::UpdateParams()
{
    // Without a player or score the money flag is not set anew; without a limit the other flag is
    // false.
    const Player* player = Player::Instance();
    if (const PlayerScore* score = player ? player->Score() : nullptr)
        BoolBehaviour::Set(syncHasMoney, score->GetScoreByType(shopMoneyType) > 0);
    BoolBehaviour::Set(
        syncHasReachedPurchaseLimit, purchaseCountLimit && purchaseCountLimit->ValueReachedMax());
}

std::string MerchandiseShop::MerchandiseShuffleComparer::ToString() const
{
    return Strings::Format("score = {0}, unlockMissionsCount = {1}, guid = {2}", score,
        helpToUnlockMissionsCount, ToText(guid.high) + "-" + ToText(guid.low));
}

void MerchandiseShop::LogShuffleComparerDict() const
{
    for (const auto& [merchandise, comparer] : merchandisesShuffleComparerDict)
        Log::Info(this, "{0}: {1}", merchandise->Name(), comparer);
}

// Also called for a new asset, so the old subscriptions are cleared before new ones are made, and
// a merchandise is not heard twice.
void MerchandiseShop::OnEnable()
{
    UpdateShopContent();
    merchandiseChanges.clear();
    for (Merchandise* merchandise : Actor() ? Actor()->Merchandises() : List())
        if (merchandise)
            merchandiseChanges.push_back(merchandise->Changed.Add([this](Merchandise*) {
                UpdateParams();
                if (updateOnMerchChanged)
                    UpdateShopContent();
            }));
}

void MerchandiseShop::OnActorChanged(Ref<MerchandiseShopAsset> previous)
{
    AgentBehaviour::OnActorChanged(previous);
    // The money type comes first, as UpdateParams reads it.
    UpdateShopMoneyType();
    UpdateParams();
    if (EnabledAndActive())
        OnEnable();
}

}
