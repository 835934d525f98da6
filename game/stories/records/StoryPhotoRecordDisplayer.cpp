/*
 * Puts the record's picture in one displayer and a caption naming its props in another. Either
 * displayer may be absent, and without a record both are emptied.
 */
#include "game/stories/records/StoryPhotoRecordDisplayer.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/ui/displays/TextureDisplayer.h"
#include "game/entities/GameEntity.h"

namespace game {

void StoryPhotoRecordDisplayer::UpdateDisplay()
{
    if (textureDisplayer)
        textureDisplayer->Texture(actor ? actor->Texture().get() : nullptr);
    if (!entityTextDisplayer)
        return;
    std::vector<std::string> titles;
    // A prop that is gone still takes its place, so that the titles after it don't move to a lower
    // number.
    if (actor)
        for (const GameEntity* entity : actor->entities.Entities())
            titles.push_back(entity ? entity->Title() : nullEntityTitle.ToString());
    // A caption that can't be made is better than none at all.
    try {
        // Formatting comes before the call to Text, so a failure leaves the caption as it was.
        const std::vector<FormatArgument> places(titles.begin(), titles.end());
        entityTextDisplayer->Text(titles.empty() ? "" : Strings::Format(entityTextFormat.ToString(), places));
    } catch (const FormatError& error) {
        Log::Warning(this, "Text format error: {0}", error.what());
    }
}

}
