/*
 * Puts a prop's title into the place that a role's title leaves for it, with null and untitled
 * props both ending up as the blank.
 */
#include "game/hashtags/NoteHashtag.h"
#include "game/entities/GameEntity.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

std::string NoteHashtag::GetTitleFor(const std::string& propTitle) const
{
    // The base class is named outright, because this class's own Title() calls back into this
    // method and would recurse without end.
    const std::string format = ComplexHashtag::Title();
    try {
        return Strings::Format(format, propTitle.empty() ? std::string("___") : propTitle);
    } catch (const FormatError& error) {
        // A title with a malformed place is still shown, only unfilled.
        Log::Warning(LogContext(Name()), error.what());
        return format;
    }
}

std::string NoteHashtag::GetTitleFor(Merchandise* merchandise) const
{
    return GetTitleFor(merchandise ? merchandise->BaseTitle() : std::string());
}

std::string NoteHashtag::GetTitleFor(GameEntity* gameEntity) const
{
    return GetTitleFor(gameEntity ? gameEntity->BaseTitle() : std::string());
}

}
