#include "game/stories/records/StoryPhotoRecordDisplayer.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/ui/displays/TextureDisplayer.h"
#include "game/entities/GameEntity.h"
#include "game/missions/Wording.h"

namespace game {

void StoryPhotoRecordDisplayer::UpdateDisplay()
{
    if (textureDisplayer)
        textureDisplayer->Texture(actor ? actor->Texture().get() : nullptr);
    if (!entityTextDisplayer)
        return;
    std::vector<std::string> titles;
    if (actor)
        for (const GameEntity* entity : actor->entities.Entities())
            titles.push_back(entity ? entity->Title() : nullEntityTitle.ToString());
    entityTextDisplayer->Text(titles.empty() ? "" : FillPlaces(entityTextFormat.ToString(), titles));
}

void StoryPhotoRecordDisplayer::OnEnable()
{
    UpdateDisplay();
    languageChanges = Localization::LanguageChanged.Add([this](auto...) { UpdateDisplay(); });
}

}
