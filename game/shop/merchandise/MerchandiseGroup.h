#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/Game.h"

namespace game {

class GameEntity;
class Merchandise;
class Story;

/// Things of one kind, such as food or cups, that a mission or a medal may ask for.
class MerchandiseGroup : public DataAsset
{
public:
    LocalizedText groupTitle;
    // All merchandise of the story with one of these templates belongs to it.
    std::vector<Ref<GameEntity>> merchandiseByTemplates;
    std::vector<std::string> merchByTemplateNames;
    std::vector<Ref<Merchandise>> merchandises;

    std::string Title() const;
    const std::vector<Ref<Merchandise>>& AllMerchandises() const;

private:
    bool HasTemplateOf(const Merchandise& merchandise) const;

    mutable std::optional<std::vector<Ref<Merchandise>>> allMerchandises;
    mutable Ref<Story> matchedStory;
    mutable int matchedCount = 0;

    DESCRIBE(MerchandiseGroup, DataAsset,
        (groupTitle, merchandiseByTemplates, merchByTemplateNames, merchandises), (Title, AllMerchandises))
};

}
