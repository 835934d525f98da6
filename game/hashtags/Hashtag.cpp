/*
 * Derives a hashtag's short name, order and text names from its own name and id, and remembers
 * whether it has a function.
 */
#include "game/hashtags/Hashtag.h"
#include "game/hashtags/HashtagFunctionFactory.h"

namespace game {

std::string Hashtag::NameWithoutPrefix() const
{
    // "size_big" gives "big", and "a_b_c" gives "b_c".
    const size_t underscore = Name().find('_');
    return underscore == std::string::npos ? Name() : Name().substr(underscore + 1);
}

bool Hashtag::HasFunction() const
{
    // A no is remembered too, so a template that turns up later goes unnoticed.
    if (!hasFunction)
        hasFunction = HashtagFunctionFactory::FindHashtagFunctionTemplate(this) != nullptr;
    return *hasFunction;
}

int Hashtag::CompareTo(const EngineObject* other) const
{
    if (!other || !other->As<Hashtag>())
        return 1;
    return (Id() > other->Id()) - (Id() < other->Id());
}

void Hashtag::RenameTextAssets()
{
    RenameText(title, "");
    OnRenameTextAssets();
}

void Hashtag::RenameText(LocalizedText& text, std::string_view suffix) const
{
    if (!text.textAsset)
        return;
    text.defaultText.clear();
    text.ChangeTextAssetName("hashtag_" + Name() + std::string(suffix));
}

}
