#pragma once
#include "game/bosses/Boss.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/player/Players.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "tests/pilots/Proofreader.h"
#include "tests/pilots/Visitor.h"
#include "tests/support/AuthoredAssets.h"

namespace game {

using Edition = std::tuple<LocalizationLanguageTypes, Gear>;

/// A visitor who has a proofreader with him, and no time to play. With PRINT_TEXTS set he prints all that he
/// has read.
class Foreigner : public Visitor
{
public:
    std::string card; ///< At which he looks, for what he finds wrong there.

    Foreigner(Edition edition, const std::string& scene)
        : Visitor(std::get<Gear>(edition), scene), language(std::get<LocalizationLanguageTypes>(edition))
    {
        if (gear == Gear::Pad && !std::getenv("SCREEN_SIZE"))
            Screen::SetResolution(1280, 720, false);
        Localization::CurrentLanguage(language);
        glasses = reader.KeepGlancing();
    }
    ~Foreigner() override
    {
        glasses->Enabled(false);
        for (const auto& [fault, page] : reader.faults)
            ADD_FAILURE() << page << ": " << fault;
        if (std::getenv("PRINT_TEXTS"))
            for (const std::string& text : reader.read)
                std::printf("read: %s\n", Strings::Replace(text, "\n", " / ").c_str());
    }

    bool HasRead(std::string_view words) const
    {
        return std::ranges::any_of(
            reader.read, [words](const std::string& text) { return text.find(words) != text.npos; });
    }
    void Read(const std::string& screen, float seconds = 1)
    {
        reader.page = card + screen;
        Wait(seconds);
        TakePicture(ToText(language) + "-" + screen);
    }
    /// Works a button without changing the device in use, and reads what comes.
    void Open(const std::string& name)
    {
        ASSERT_TRUE(Until(Sees(name), 10)) << name << " never comes";
        Widget(name)->Get<Button>()->Click();
        Read(name);
    }
    /// Takes whatever the screens suggest.
    bool GoOn(const Condition& isThere)
    {
        for (int presses = 0; presses < 60 && !Until(isThere, 1); ++presses) {
            if (Boss::Instance() && Boss::Instance()->ReadyToPlay() && !Boss::Instance()->HasCompleted()) {
                Read("dream", 4);
                Boss::Instance()->ForceComplete();
            } else if (!CanPoint()) {
                Tap(PadButton::South);
            } else {
                for (const char* name : {"Keep", "Place", "Continue", "Move in", "Pillow", "Done"})
                    if (const SceneObject* button = Widget(name)) {
                        Touch(Middle(*button));
                        break;
                    }
            }
        }
        return isThere();
    }
    bool GoToTheCards()
    {
        return GoOn([] {
            if (In(Phase::Deco)())
                Points().Prop(0);
            return In(Phase::MissionSelect)();
        });
    }

    static StoryMissionDesignStorage& Deck() { return *StoryMissionDesignStorage::OfCurrentStory(); }
    /// Its face and its bubble, in the place of whichever card is dealt first.
    void LookAtFace(StoryMissionDesign* card)
    {
        const Ref<MissionElement> place = MissionWishList::Instance()->MissionElements().front();
        MissionWishList::Instance()->ActiveMissionElement(nullptr);
        Wait(0.3f); // What is back by the next glance would seem to be at rest.
        place->StoryMissionDesign(card);
        place->SetAsActive();
        Read("face");
    }
    /// Whether it is dealt or not.
    bool Cast(StoryMissionDesign* card)
    {
        GameMissionController::Instance()->SetupStoryMissionDesign(card);
        MissionWishList::Instance()->OnSelect.Raise();
        GameDirector::Instance()->GotoState(Phase::PrepareMission);
        Read("casting");
        return GoOn(In(Phase::DoMission));
    }
    /// What the lines name in this room, without a label that says so.
    static std::string Untagged()
    {
        std::string names;
        std::set<GameEntity*> things;
        for (const Mission* line : GameMissionController::MissionInScene()->Missions())
            for (const auto& objective : line->Objectives())
                things.insert(objective->AchieverEntity());
        for (const GameEntity* thing : things) {
            const auto tells = [thing](const GameEntityHintDisplayer* label) {
                return label && label->IsVisible() && label->TargetGameEntity() == thing;
            };
            if (thing && thing->object->ActiveInHierarchy() && !Players::IsPlayerEntity(thing) &&
                std::ranges::none_of(GameEntityHintDisplayer::AllHintDisplayers(), tells))
                names += thing->Name() + " ";
        }
        return names;
    }
    /// What the card is about, also what it brings, and yet would be hidden by whatever covers it.
    static std::string Opaque()
    {
        std::string names;
        for (const auto& key : GameMissionController::MissionInScene()->KeyObjectives())
            if (GameEntity* thing = key->AchieverEntity(); thing && !Players::IsPlayerEntity(thing) &&
                thing->SeeThroughEffect()->CurrentEffect() == SeeThroughEffect::EffectType::None)
                names += thing->Name() + " ";
        return names;
    }
    /// From its casting to its result.
    bool Skim(StoryMissionDesign* card)
    {
        if (!Cast(card))
            return false;
        Read("lines", 1.5f);
        EXPECT_EQ(Untagged(), "");
        EXPECT_EQ(Opaque(), "");
        for (Mission* child : GameMissionController::MissionInScene()->Missions())
            child->ForceComplete();
        if (!GoOn(In(Phase::MissionComplete)))
            return false;
        Read("result", 6);
        return GoOn(std::not_fn(In(Phase::MissionComplete)));
    }
    /// Gets to a screen in English, and then reads it in his own language.
    bool InEnglishFirst(const std::string& screen, const Condition& getThere)
    {
        glasses->Enabled(false);
        Localization::CurrentLanguage(LocalizationLanguageTypes::English);
        const bool isThere = getThere();
        Wait(2.5f);
        Localization::CurrentLanguage(language);
        glasses->Enabled(true);
        Read(screen);
        return isThere;
    }
    /// From the page that lies open to the first or the last.
    void Leaf(const std::string& arrow, size_t pages)
    {
        for (size_t page = 0; page < pages && Widget(arrow); ++page)
            Open(arrow);
    }

    /// Any prop may be cast in any role, so they all take the longest of their names.
    void NamePropsAtLength()
    {
        std::vector<LocalizationTextAsset*> names;
        for (const auto& [path, prop] : AuthoredAssets<Merchandise>("props/"))
            names.push_back(prop->infoByOwnedAmount.front().Title().textAsset);
        ASSERT_FALSE(names.empty());
        const std::string longest = std::ranges::max(names, {}, [](const LocalizationTextAsset* name) {
            return Strings::CodePointCount(name->ToString());
        })->ToString();
        for (LocalizationTextAsset* name : names)
            name->SetLocalizedTextByLanguage(language, longest);
    }

private:
    const LocalizationLanguageTypes language;
    LogRecorder quiet;
    Proofreader reader;
    Ref<Component> glasses;
};

/// A test for each language on each of some devices: a small monitor with a pad, or a phone.
class InEachLanguage : public testing::TestWithParam<Edition>
{
public:
    static constexpr const char* stories[] = {"Morning", "Aunt", "Marrow", "Attic"};

    static auto With(auto... gear)
    {
        using enum LocalizationLanguageTypes;
        return testing::Combine(testing::Values(English, German, French, Chinese), testing::Values(gear...));
    }
    static std::string Name(const testing::TestParamInfo<Edition>& run)
    {
        return ToText(std::get<0>(run.param)) + ToText(std::get<1>(run.param));
    }
};

/// Each card of a story, from its face to its page in the book.
inline void ReadAllCards(Edition edition, const std::string& scene)
{
    SCOPED_TRACE(scene);
    Foreigner he(edition, scene);
    he.NamePropsAtLength();
    he.Read("opening", 4);
    ASSERT_TRUE(he.GoToTheCards());
    auto cards = he.Deck().AllStoryMissionDesigns();
    for (StoryMissionDesign* card : cards) {
        SCOPED_TRACE(card->Name());
        he.card = "card " + card->Name() + ", ";
        he.Points().Energy(he.CanPoint() ? -2 : 3); // Each adds its own words to a title.
        ASSERT_TRUE(he.GoToTheCards());
        he.Wait(1.5f);
        he.LookAtFace(card);
        EXPECT_TRUE(he.HasRead(Strings::Replace(card->Description(), "[e]", "")));
        if (card->Name() == "good" || card->Name() == "bad")
            continue;
        ASSERT_TRUE(he.Skim(card));
        he.Points().Time(0);
    }
    he.card.clear();
    he.Open("Pause button");
    he.Open("Book");
    he.Leaf("Back a page", cards.size());
}

}
