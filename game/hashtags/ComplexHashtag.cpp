#include "game/hashtags/ComplexHashtag.h"
#include "framework/wiring/Loaders.h"

namespace game {

std::string ComplexHashtag::Title() const
{
    std::string text = title.ToString();
    if (text.empty())
        text = CategoryTitle();
    return text.empty() ? "???" : text;
}

std::string ComplexHashtag::CategoryTitle() const
{
    const ComplexHashtagInfoStorage* storage = ComplexHashtagInfoStorage::Instance();
    return storage ? storage->GetCategoryTitle(this) : std::string();
}

bool ComplexHashtag::IsSameAs(const Hashtag* other, HashtagCompareMethod compareMethod) const
{
    if (compareMethod == HashtagCompareMethod::Category)
        return other && &other->Type() == &Type();
    return compareMethod == HashtagCompareMethod::Instance && other == this;
}

ComplexHashtagInfoStorage* ComplexHashtagInfoStorage::Instance()
{
    static ObjectResourcesLoader<ComplexHashtagInfoStorage> loader("hashtag_complex_info_storage");
    return loader.Object();
}

auto ComplexHashtagInfoStorage::InfoByTypeDict() const -> const std::map<const TypeInfo*, HashtagComplexInfo>&
{
    // Later changes to `infos` aren't seen, since nothing resets the dictionary.
    if (!infoByTypeDict) {
        infoByTypeDict.emplace();
        for (const HashtagComplexInfo& info : infos)
            if (info.defaultHashtagComplex)
                infoByTypeDict->insert_or_assign(&info.defaultHashtagComplex->Type(), info);
    }
    return *infoByTypeDict;
}

std::string ComplexHashtagInfoStorage::GetCategoryTitle(const ComplexHashtag* hashtagComplex) const
{
    if (!hashtagComplex)
        return {};
    const auto found = InfoByTypeDict().find(&hashtagComplex->Type());
    if (found == InfoByTypeDict().end())
        return hashtagComplex->Type().name;
    return found->second.categoryTitle.ToString();
}

}
