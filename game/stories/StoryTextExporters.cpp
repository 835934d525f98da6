/*
 * Gathers the localized texts of stories and hands them to exporters. A setter's SetExporters is
 * the way in: CardsOf flattens stories and extra cards into one list, the local functions pick
 * texts of one kind from a story or a card, and Export turns the texts into assets for one
 * exporter. The local functions don't look for duplicates; the assets pass through
 * RemoveDuplicatedTextAssetsFromAllSources in Export instead.
 */
#include "game/stories/StoryTextExporters.h"
#include "game/bosses/read/BossReadSettings.h"
#include "game/bosses/social/BossSocial.h"
#include "game/hashtags/NoteHashtag.h"
#include "game/missions/actions/GameEntityActionHashtag.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/shop/MerchandiseShopAsset.h"
#include "game/shop/merchandise/AllMerchandiseStorage.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"
#include "game/stories/StoryEnding.h"
#include "game/stories/StoryPlot.h"
#include "game/stories/actings/StoryMissionActing.h"
#include "game/stories/actings/StoryMissionAction.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "game/stories/play/BossPlay.h"

namespace game {

namespace {

using Texts = std::vector<LocalizedText>;
using Cards = std::vector<Ref<StoryMissionDesign>>;

void Append(Texts& texts, const Texts& more) { texts.insert(texts.end(), more.begin(), more.end()); }

using Actions = std::vector<StoryMissionAction*>;

// A null acting gives an empty list and null actions are dropped, so callers can use the results
// unchecked. The pointers are borrowed from the acting and must not outlive it.
Actions ActionsOf(const StoryMissionActing* acting)
{
    Actions actions;
    if (acting)
        for (const auto& action : acting->keyObjectiveActions)
            if (action)
                actions.push_back(action.get());
    return actions;
}

// Joins the actions of the card's acting branches, so texts are found whichever branch would play.
// A branch without an acting adds nothing.
Actions ActionsOf(const StoryMissionDesign& card)
{
    Actions actions;
    for (const auto* branch : card.GetAllActingDesigns())
        std::ranges::copy(ActionsOf(branch->acting.get()), std::back_inserter(actions));
    return actions;
}

Texts PlotTexts(Story& story)
{
    const StorySkin& skin = story.Skin();
    Texts texts{skin.character.defaultName, skin.plot.oneLiner};
    for (const auto& plot : skin.plot.openingPlots)
        if (plot)
            texts.push_back(plot->text);
    texts.push_back(skin.plot.callForAction);
    for (const auto& ending : story.MissionDesignStorage()->Endings())
        if (ending)
            texts.push_back(ending->conclusion);
    return texts;
}

// Takes texts just from hashtag actions whose hashtag says that it can be customized for a story;
// other actions and hashtags are passed over.
Texts HashtagTexts(StoryMissionDesign& card)
{
    Texts texts;
    for (StoryMissionAction* action : ActionsOf(card))
        if (const auto* tagging = dynamic_cast<GameEntityActionHashtag*>(action->Action());
            tagging && tagging->hashtag && tagging->hashtag->CanBeCustomizedForStory())
            Append(texts, tagging->hashtag->GetAllLocalizedTexts());
    return texts;
}

Texts HintTexts(StoryMissionDesign& card)
{
    Texts texts;
    for (const auto& objective : card.StaticKeyObjectiveDesigns()) {
        // The title of the sole required hashtag counts as a hint of its own, so it is added even
        // if the objective has no valid hint.
        if (const NoteHashtag* role = objective ? objective->SoleRequiredStoryHashtag() : nullptr)
            texts.push_back(role->title);
        if (objective && objective->hint.IsValid())
            texts.push_back(objective->hint);
    }
    // Unlike the hints of objectives, those of actions are added without asking whether they are
    // valid.
    for (const StoryMissionAction* action : ActionsOf(card))
        texts.push_back(action->HintOfActionDesign());
    return texts;
}

Texts TextsOf(const BossReadSettings& settings)
{
    Texts texts;
    for (const auto& round : settings.Rounds())
        for (const auto& spawn : round.charGroupSpawns)
            texts.push_back(spawn.text);
    return texts;
}

Texts TextsOf(const BossSocialSettings& settings)
{
    Texts texts;
    for (const auto& acting : settings.GetAllActings())
        for (const StoryMissionAction* action : ActionsOf(acting.get()))
            texts.push_back(action->HintOfActionDesign());
    return texts;
}

Texts BossTexts(StoryMissionDesign& card)
{
    Texts texts;
    for (const auto& play : card.bossPlays) {
        if (!play)
            continue;
        // The names in the dictionary aren't needed here, just the texts.
        for (const auto& [text, name] : play->GetAutoTextAssetNameDict())
            texts.push_back(*text);
        // Settings of neither kind add nothing beyond the automatic texts above. A new kind of
        // boss with texts in its settings needs its own branch here.
        if (const auto* read = dynamic_cast<const BossReadSettings*>(play->settings.Get()))
            Append(texts, TextsOf(*read));
        if (const auto* social = dynamic_cast<const BossSocialSettings*>(play->settings.Get()))
            Append(texts, TextsOf(*social));
    }
    return texts;
}

Texts MerchandiseTexts(Story& story)
{
    Texts texts;
    // Both calls must return the same type, since the braces form one initializer list.
    for (const auto& shelf : {story.IdMerchRsc().Objects(), story.DecoShopMerchStorage()->Merchandises()})
        for (const Merchandise* merchandise : shelf)
            if (merchandise)
                Append(texts, merchandise->GetAllLocalizedTexts());
    return texts;
}

}

// Null stories and stories without a deck are skipped, while the extra cards are added whatever
// the stories hold. A card that is both in a deck and among the extras comes twice.
Cards CardTextsExporterSetter::CardsOf(const std::vector<Ref<Story>>& stories) const
{
    Cards cards;
    for (Story* story : stories)
        if (StoryMissionDesignStorage* deck = story ? story->MissionDesignStorage() : nullptr)
            std::ranges::copy(deck->AllStoryMissionDesigns(), std::back_inserter(cards));
    cards.insert(cards.end(), extraStoryMissionDesigns.begin(), extraStoryMissionDesigns.end());
    // Runs after both sources are joined, so that null entries of the decks and of the extras go
    // alike and callers can dereference the cards.
    std::erase(cards, nullptr);
    return cards;
}

// A null exporter is passed over, so a setter may leave some of its lists unassigned. One text can
// yield several assets. The duplicates are dealt with before SetTexts, as that call hands over the
// finished list.
void CardTextsExporterSetter::Export(LocalizationTextAssetsExporter* exporter, const Texts& texts) const
{
    if (!exporter)
        return;
    TextAssets assets;
    for (const LocalizedText& text : texts)
        std::ranges::copy(text.GetAllTextAssets(), std::back_inserter(assets));
    RemoveDuplicatedTextAssetsFromAllSources(assets, exporter);
    exporter->SetTexts(assets);
}

void StoryLocalizationTextAssetsExporterSetter::SetExporters()
{
    if (!story)
        return;
    // The cards are collected once, when the lambda is made, and reused for four lists. It takes a
    // plain function pointer, so a lambda passed to it must not capture anything.
    const auto ofAllCards = [cards = CardsOf({story})](Texts (*textsOf)(StoryMissionDesign&)) {
        Texts texts;
        for (StoryMissionDesign* card : cards)
            Append(texts, textsOf(*card));
        return texts;
    };
    // The lists are filled in the same order in which GetAllExportersByPriority names them.
    Export(plotExporter, PlotTexts(*story));
    Export(cardsExporter, ofAllCards([](StoryMissionDesign& card) { return card.GetAllLocalizedTexts(); }));
    Export(hashtagsExporter, ofAllCards(HashtagTexts));
    Export(hintsExporter, ofAllCards(HintTexts));
    Export(bossExporter, ofAllCards(BossTexts));
    Export(merchExporter, MerchandiseTexts(*story));
}

void ChildMissionsLocalizationTextAssetsExporterSetter::SetExporters()
{
    Texts texts;
    for (const StoryMissionDesign* card : CardsOf(stories))
        for (MissionDesign* child : card->GetTemplateDesigns()) {
            // Children that are story cards themselves are left out.
            if (!child || child->As<StoryMissionDesign>())
                continue;
            Append(texts, child->GetAllLocalizedTexts());
            // Adds the texts of the mission type's template to the child's own, unless the type
            // has none or is a composite. Two children of one type add the same template texts
            // twice.
            Mission* kind = MissionFactory::TemplateOf(child->GetMissionType());
            if (kind && !kind->As<MissionComposite>())
                Append(texts, kind->GetAllLocalizedTexts());
        }
    Export(exporter, texts);
}

}
