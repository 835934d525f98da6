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

std::string ComplexHashtagInfoStorage::GetCategoryTitle(const ComplexHashtag* hashtagComplex) const
{
    if (!hashtagComplex)
        return {};
    for (auto info = infos.rbegin(); info != infos.rend(); ++info)
        if (hashtagComplex->IsSameAs(info->defaultHashtagComplex, HashtagCompareMethod::Category))
            return info->categoryTitle.ToString();
    return hashtagComplex->Type().name;
}

}
