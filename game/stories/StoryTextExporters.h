// What gathers the texts of stories for their translators.
#pragma once
#include "framework/languages/LocalizationTextAssetsExporter.h"
#include "game/Game.h"

namespace game {

class Story;
class StoryMissionDesign;

/// Toolbox: Base of the setters whose texts come from cards.
class CardTextsExporterSetter : public LocalizationTextAssetsExporterBaseSetter
{
public:
    std::vector<Ref<StoryMissionDesign>> extraStoryMissionDesigns;

    virtual void SetExporters() = 0;

protected:
    std::vector<Ref<StoryMissionDesign>> CardsOf(const std::vector<Ref<Story>>& stories) const;
    void Export(LocalizationTextAssetsExporter* exporter, const std::vector<LocalizedText>& texts) const;

    DESCRIBE(CardTextsExporterSetter, LocalizationTextAssetsExporterBaseSetter, (extraStoryMissionDesigns),
        (SetExporters))
};

/// Toolbox: Sorts the texts of one story into six lists.
class StoryLocalizationTextAssetsExporterSetter : public CardTextsExporterSetter
{
public:
    Ref<Story> story;
    Ref<LocalizationTextAssetsExporter> plotExporter, cardsExporter, hashtagsExporter, hintsExporter;
    Ref<LocalizationTextAssetsExporter> bossExporter, merchExporter;

    Exporters GetAllExportersByPriority() const override
    {
        return {plotExporter, cardsExporter, hashtagsExporter, hintsExporter, bossExporter, merchExporter};
    }
    void SetExporters() override;

    DESCRIBE(StoryLocalizationTextAssetsExporterSetter, CardTextsExporterSetter,
        (story, plotExporter, cardsExporter, hashtagsExporter, hintsExporter, bossExporter, merchExporter))
};

/// Toolbox: Gathers the texts of the children that the cards of some stories are made of.
class ChildMissionsLocalizationTextAssetsExporterSetter : public CardTextsExporterSetter
{
public:
    std::vector<Ref<Story>> stories;
    Ref<LocalizationTextAssetsExporter> exporter;

    Exporters GetAllExportersByPriority() const override { return {exporter}; }
    void SetExporters() override;

    DESCRIBE(ChildMissionsLocalizationTextAssetsExporterSetter, CardTextsExporterSetter, (stories, exporter))
};

}
