/*
 * Works out which merchandise belongs to a group: what is listed by hand, followed by what the
 * current story holds that matches one of the group's templates. The result is built when first
 * asked for and kept until the story or the number of its merchandise changes.
 */
#include "game/shop/merchandise/MerchandiseGroup.h"

#include "game/entities/GameEntity.h"
#include "game/flow/TempGameData.h"
#include "game/shop/merchandise/AllMerchandiseStorage.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"

namespace game {

// Falls back to the asset's name while the localized title is empty.
std::string MerchandiseGroup::Title() const
{
    const std::string title = groupTitle.ToString();
    return title.empty() ? Name() : title;
}

bool MerchandiseGroup::HasTemplateOf(const Merchandise& merchandise) const
{
    return std::ranges::any_of(merchandiseByTemplates,
               [&](const GameEntity* model) { return model && merchandise.IsTemplateSameAs(model); }) ||
        std::ranges::any_of(merchByTemplateNames,
            [&](const std::string& name) { return merchandise.IsTemplateNameSameAs(name); });
}

const std::vector<Ref<Merchandise>>& MerchandiseGroup::AllMerchandises() const
{
    // Without templates the story doesn't matter: story and count stay null and 0, and the list is
    // built once.
    const bool matchesTemplates = !merchandiseByTemplates.empty() || !merchByTemplateNames.empty();
    Story* story = matchesTemplates ? TempGameData::CurrentStory() : nullptr;
    const int count = story ? story->IdMerchRsc().Count() : 0;
    if (allMerchandises && story == matchedStory && count == matchedCount)
        return *allMerchandises;

    matchedStory = story;
    matchedCount = count;
    // This refills the vector that earlier callers hold a reference to, so don't keep iterators
    // across calls.
    auto& members = allMerchandises.emplace();
    const auto add = [&](const Ref<Merchandise>& merchandise) {
        if (merchandise && std::ranges::count(members, merchandise) == 0)
            members.push_back(merchandise);
    };
    std::ranges::for_each(merchandises, add);
    if (story)
        for (const Ref<Merchandise>& merchandise : story->IdMerchRsc().Objects())
            if (merchandise && HasTemplateOf(*merchandise))
                add(merchandise);
    return members;
}

}
