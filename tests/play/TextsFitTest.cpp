// In every language, on a small monitor and on a phone, every text fits its place, whichever prop it names.
// With PRINT_TEXTS set all that was read is printed.
#include "framework/wiring/TransitionManager.h"
#include "game/bosses/Boss.h"
#include "game/flow/PreloaderSceneController.h"
#include "game/flow/tips/DynamicTip.h"
#include "game/medals/MedalsAgent.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "tests/play/Proofreader.h"
#include "tests/play/Visitor.h"
#include "tests/support/AuthoredAssets.h"

using namespace game;

namespace {

using Language = LocalizationLanguageTypes;
using Edition = std::tuple<Language, Gear>;

/// Glances at the screen a few times a second.
class ReadingGlasses : public Component
{
public:
    // Not owned. Nothing is read while it is null.
    Proofreader* reader = nullptr;

    // Every twelfth frame is five times a second at 60 frames. What shows for less than that can
    // be missed, so screens have to stay up for a while to be read.
    void OnAfterFrame() override
    {
        if (reader && Time::FrameCount() % 12 == 0)
            reader->Glance();
    }

    DESCRIBE(ReadingGlasses, Component, ())
};

/// A visitor who has a proofreader with him, and no time to play.
class Foreigner : public Visitor
{
public:
    // Visitor is built first and has already opened the scene when the language is set, so the
    // first texts have to follow the change.
    Foreigner(Edition edition, const std::string& scene)
        : Visitor(std::get<Gear>(edition), scene), language(std::get<Language>(edition))
    {
        // The small monitor goes with the pad. For fingers the screen is left as Visitor sets it
        // up.
        if (gear == Gear::Pad)
            Screen::SetResolution(1280, 720, false);
        Localization::CurrentLanguage(language);
        // Hung on a root that is kept from scene to scene, so he can go on reading after another
        // scene is loaded.
        glasses = Scenes::Kept().Roots().front()->Add<ReadingGlasses>();
        glasses->reader = &reader;
    }
    // Faults are gathered quietly and become failures only here, so one that is found early
    // doesn't keep the later screens from being read.
    ~Foreigner() override
    {
        // The glasses stay behind on the kept root while the reader goes with him, so they must
        // stop looking first.
        glasses->Enabled(false);
        for (const std::string& fault : reader.faults)
            ADD_FAILURE() << fault;
        if (std::getenv("PRINT_TEXTS"))
            for (const std::string& text : reader.read)
                std::printf("read: %s\n", Strings::Replace(text, "\n", " / ").c_str());
    }

    // Searches all that was read since he came, not only what is on the screen now.
    bool HasRead(std::string_view words) const
    {
        return std::ranges::any_of(
            reader.read, [words](const std::string& text) { return text.find(words) != text.npos; });
    }
    void Read(const std::string& screen, float seconds = 1)
    {
        // Gives a new screen time to come in and the glasses several glances at it before the
        // picture is taken.
        Wait(seconds);
        TakePicture(ToText(language) + "-" + screen);
    }
    /// Works a button without changing the device in use, and reads what comes.
    void Open(const std::string& name)
    {
        // A button that doesn't come is a failure but only ends this method. The caller goes on
        // with its next step.
        ASSERT_TRUE(Until(Sees(name), 10)) << name << " never comes";
        Widget(name)->Get<Button>()->Click();
        Read(name);
    }
    /// Takes whatever the screens suggest.
    bool GoOn(const Condition& isThere)
    {
        // Waits up to a second for the goal before each press, and gives up after 60 presses so
        // that a screen that leads nowhere can't hold the test up for ever.
        for (int presses = 0; presses < 60 && !Until(isThere, 1); ++presses) {
            // A boss isn't played: once it is ready and has been read, it is completed by force.
            if (Boss::Instance() && Boss::Instance()->ReadyToPlay() && !Boss::Instance()->HasCompleted()) {
                Read("dream", 4);
                Boss::Instance()->ForceComplete();
            } else if (!CanPoint()) {
                Tap(PadButton::South);
            } else {
                // The order matters when several buttons show: the first name that is found gets
                // touched, and the others wait for the next round.
                for (const char* name : {"Keep", "Place", "Continue", "Move in", "Pillow", "Done"})
                    if (const SceneObject* button = Widget(name)) {
                        Touch(Middle(*button));
                        break;
                    }
            }
        }
        // Asked once more, as the loop also ends when the presses are used up.
        return isThere();
    }
    bool GoToTheCards()
    {
        // This condition also acts: whenever it is asked during Deco it sets the prop points to 0.
        // On the way to the cards that happens about once a frame or press.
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
        // The choice is cleared for a moment, so that setting the place active again counts as a
        // new choice even if it was the active one before.
        MissionWishList::Instance()->ActiveMissionElement(nullptr);
        Wait(0.2f);
        place->StoryMissionDesign(card);
        place->SetAsActive();
        Read("face");
    }
    /// Whether it is dealt or not.
    bool Cast(StoryMissionDesign* card)
    {
        // Goes round the deal: the card is set up directly, the choice announced, and only then
        // the phase changed, which needs the card in place.
        GameMissionController::Instance()->SetupStoryMissionDesign(card);
        MissionWishList::Instance()->OnSelect.Raise();
        GameDirector::Instance()->GotoState(Phase::PrepareMission);
        Read("casting");
        return GoOn(In(Phase::DoMission));
    }
    /// From its casting to its result.
    bool Skim(StoryMissionDesign* card)
    {
        if (!Cast(card))
            return false;
        Read("lines", 1.5f);
        // Nobody plays the card. Its missions are completed by force, and the game goes on to the
        // result by itself.
        for (Mission* child : GameMissionController::MissionInScene()->Missions())
            child->ForceComplete();
        if (!GoOn(In(Phase::MissionComplete)))
            return false;
        Read("result", 6);
        // Done only when the result has been left, so the caller starts on the next screen.
        return GoOn(std::not_fn(In(Phase::MissionComplete)));
    }
    /// Gets to a screen in English, and then reads it in his own language.
    bool InEnglishFirst(const std::string& screen, const Condition& getThere)
    {
        // No reading meanwhile, or the English texts would be judged and gathered as if they were
        // in his language.
        glasses->Enabled(false);
        Localization::CurrentLanguage(Language::English);
        const bool isThere = getThere();
        // The screen gets time to come to rest in English, so that the change of language meets
        // texts that are already showing.
        Wait(2.5f);
        Localization::CurrentLanguage(language);
        glasses->Enabled(true);
        Read(screen);
        return isThere;
    }
    /// From the page that lies open to the first or the last.
    void Leaf(const std::string& arrow, size_t pages)
    {
        // The arrow is missing on the last page in its direction, which ends the leafing. The
        // number of pages is only an upper limit.
        for (size_t page = 0; page < pages && Widget(arrow); ++page)
            Open(arrow);
    }

    /// Any prop may be cast in any role, so they all take the longest of their names.
    void NamePropsAtLength()
    {
        std::vector<LocalizationTextAsset*> names;
        for (const auto& [path, prop] : AuthoredAssets<Merchandise>("props/"))
            names.push_back(prop->infoByOwnedAmount.front().Title().textAsset);
        // There is no longest of no names, so the search below needs at least one.
        ASSERT_FALSE(names.empty());
        // Counts characters rather than bytes, as a Chinese character takes three bytes in UTF-8
        // and would look longer than it is.
        const std::string longest = std::ranges::max(names, {}, [](const LocalizationTextAsset* name) {
            return Strings::CodePointCount(name->ToString());
        })->ToString();
        // Changes the loaded assets themselves, and only in his language.
        for (LocalizationTextAsset* name : names)
            name->SetLocalizedTextByLanguage(language, longest);
    }

private:
    // Kept because InEnglishFirst leaves it for a while and has to find the way back.
    const Language language;
    LogRecorder quiet;
    Proofreader reader;
    Ref<ReadingGlasses> glasses;
};

// Each test runs once for every pair of language and gear. The two long walks through a story are
// shared here.
class TextsFit : public testing::TestWithParam<Edition>
{
protected:
    static void ReadAllCards(const std::string& scene)
    {
        Foreigner he(GetParam(), scene);
        he.NamePropsAtLength();
        he.Read("opening", 4);
        ASSERT_TRUE(he.GoToTheCards());
        auto cards = he.Deck().AllStoryMissionDesigns();
        for (StoryMissionDesign* card : cards) {
            SCOPED_TRACE(card->Name());
            // He gets less energy where he can point and more where he can't, so both wordings are
            // read, each on one kind of gear.
            he.Points().Energy(he.CanPoint() ? -2 : 3); // Each adds its own words to a title.
            ASSERT_TRUE(he.GoToTheCards());
            he.Wait(1.5f);
            he.LookAtFace(card);
            // The mark [e] stands in the description but not on the screen, so it is taken out
            // before the comparison.
            EXPECT_TRUE(he.HasRead(Strings::Replace(card->Description(), "[e]", "")));
            // The endings are only looked at here. ReadEnding plays them, as they lead out of the
            // story.
            if (card->Name() == "good" || card->Name() == "bad")
                continue;
            ASSERT_TRUE(he.Skim(card));
            // Sets the time back after each card, so that it doesn't add up over the whole deck.
            // ReadEnding sets it to 99 instead.
            he.Points().Time(0);
        }
        he.Open("Pause button");
        he.Open("Book");
        he.Leaf("Back a page", cards.size());
    }
    static void ReadEnding(const std::string& scene, const std::string& ending)
    {
        Foreigner he(GetParam(), scene);
        ASSERT_TRUE(he.GoToTheCards());
        // The goal points fit the ending: 99 for the good one, 0 for the bad.
        he.Points().Goal(ending == "good" ? 99 : 0);
        he.Points().Time(99);
        ASSERT_TRUE(he.Skim(he.Deck().FindStoryMissionDesignByDesignName(ending)));
        ASSERT_TRUE(he.Until(Visitor::Sees("Pillow"), 10));
        he.Read("ending", 3);
        he.Open("Pillow");
        he.Leaf("Back a page", 2);
        he.Open("Close");
        ASSERT_TRUE(he.Until(Visitor::InScene("Home"), 10));
        he.Read("completed", 7);
        // Selecting the story at home, now that it is over, brings up what is said about a visit.
        EventSystem::Current()->Selected(he.Widget(scene));
        he.Read("visit");
        // Only the good ending is followed by another visit to the story, which is read as free
        // play.
        if (ending == "bad")
            return;
        Scenes::Load(scene);
        he.Wait(1);
        ASSERT_TRUE(he.GoToTheCards());
        he.Read("free-play", 2);
        ASSERT_TRUE(he.Skim(he.Deck().NormalStoryMissionDesigns().front()));
        he.Wait(2);
        he.Open("Pause button");
        he.Open("Book");
        he.Leaf("Back a page", 2);
    }

    static constexpr const char* stories[] = {"Morning", "Aunt", "Marrow", "Attic"};
};

}

TEST_P(TextsFit, AtHomeAndInTheMenus)
{
    Foreigner he(GetParam(), "Home");
    he.Read("title", 3);
    he.CanPoint() ? he.Touch({100, 100}) : he.Tap(PadButton::Up);
    he.Read("shelf", 2);
    for (const char* box : {"Aunt", "Marrow", "Attic"}) {
        he.CanPoint() ? he.Touch(Visitor::Middle(*he.Widget(box))) : he.Tap(PadButton::Right);
        he.Read(box);
    }
    Scenes::Load("Morning");
    he.Read("opening", 4);
    ASSERT_TRUE(he.GoToTheCards());
    ASSERT_TRUE(he.Skim(he.Deck().FindStoryMissionDesignByDesignName("alarm")));

    he.Read("shop", 3);
    for (const char* part : {"Middling", "Large", "Stickers", "Move", "Shop"})
        he.Open(part);
    he.CanPoint() ? he.Touch(Visitor::Middle(*he.Widget("Slot (copy)"))) : he.Tap(PadButton::South);
    he.Read("placing");
    he.Open("Pause button");
    for (const char* page : {"Dressing table", "Controls", "Settings"}) {
        he.Open(page);
        he.Open("Done");
    }
    he.Open("Book");
    he.Open("Medals tab");
    he.Leaf("On a page", 2);
    he.Open("Controls tab");
    he.Open("Close");

    he.Open("Pause button");
    // All medals at once, so their slips queue up. Waiting for the title of the last one shows
    // that the whole queue gets announced.
    for (Medal* medal : Scenes::Find<MedalsAgent>()->medals)
        medal->IsUnlocked(true);
    const Medal& last = *Scenes::Find<MedalsAgent>()->medals.back();
    const auto isAnnounced = [&] {
        return he.Find("Slip")->GetBelow<UiText>(true)->Text() == last.title.ToString();
    };
    EXPECT_TRUE(he.Until(isAnnounced, 200));
    he.Read("medal", 2);
    he.Open("Home");
    he.Read("home", 6);
    he.Open("Anew");
}

TEST_P(TextsFit, InTipsAndQuestions)
{
    Foreigner he(GetParam(), "Aunt");
    ASSERT_TRUE(he.GoToTheCards());
    he.Wait(1.5f);
    const Ref<BoolBehaviour> isAsked = he.Find("Coming (copy)")->Get<BoolBehaviour>();
    // The question is switched on by hand, so the test needn't bring about what would make the
    // game ask it.
    isAsked->Value(true);
    he.Read("coming-up");
    isAsked->Value(false);
    ASSERT_TRUE(he.Cast(he.Deck().FindStoryMissionDesignByDesignName("tidy")));
    // With the manager off, only this loop decides which tip shows, and none comes or goes while
    // another is being read.
    he.Get<DynamicTipsManager>("Tips")->Enabled(false);
    for (TransitionManager* tip : he.Find("Tips")->GetAllBelow<TransitionManager>(true)) {
        tip->TransitionIn();
        he.Read("tip", 1.6f);
        // Still in after the reading, so the tip was really on the screen and not passed over.
        EXPECT_TRUE(tip->IsStateIn());
        tip->TransitionOut();
    }
    ASSERT_TRUE(he.Use(he.CanPoint() ? "Flag" : "Give up", PadButton::Back));
    he.Read("giving-up");
    he.Open("Really give up");
    he.Read("given-up", 2);

    // What follows puts a mouse in the place of the pad, so it is of no use on a phone.
    if (he.CanPoint())
        return;
    ASSERT_TRUE(he.GoToTheCards());
    he.Open("Pause button");
    he.Open("Controls");
    // Two movements and a press from a recording, while the page of controls lies open, so its
    // texts have to change to those for a mouse.
    Visitor::Play("- {frame: 1, move: [5, 5]}\n- {frame: 3, move: [50, 50]}\n- {frame: 5, mouse: 0}");
    he.Read("mouse");
}

TEST_P(TextsFit, InTheAdviceWhileAStoryLoads)
{
    Foreigner he(GetParam(), "Preloader");
    // Taken away so that it neither loads the story nor picks the advice itself while the pieces
    // are shown one by one.
    Destroy(Scenes::Find<PreloaderSceneController>());
    const SceneObject& all = *he.Find("Advice");
    for (int shown = 0; shown < all.ChildCount(); ++shown) {
        // Exactly one piece is active in each round, so what is read can only be the one that is
        // checked below.
        for (int i = 0; i < all.ChildCount(); ++i)
            all.Child(i)->Active(i == shown);
        he.Read("advice");
        EXPECT_TRUE(he.HasRead(all.Child(shown)->Get<UiText>()->Text()));
    }
}

TEST_P(TextsFit, OnEveryCardFromItsFaceToTheBook)
{
    for (const char* story : stories) {
        SCOPED_TRACE(story);
        ReadAllCards(story);
    }
}

TEST_P(TextsFit, InEveryEnding)
{
    for (const char* story : stories)
        for (const char* ending : {"good", "bad"}) {
            SCOPED_TRACE(story + std::string(" ") + ending);
            ReadEnding(story, ending);
        }
}

// The other tests set the language before they read. Here each screen is reached in English and
// changed while it shows, and each step goes on from where the last one ended.
TEST(TextsOnTheScreen, FollowWhenTheLanguageIsChanged)
{
    Foreigner he({Language::Chinese, Gear::Pad}, "Aunt");
    ASSERT_TRUE(he.InEnglishFirst("opening", [&] { return he.Wait(3), true; }));
    ASSERT_TRUE(he.InEnglishFirst("shop", [&] { return he.GoOn(Visitor::In(GameDirectorStateType::Deco)); }));
    ASSERT_TRUE(he.InEnglishFirst("cards", [&] { return he.GoToTheCards(); }));
    ASSERT_TRUE(he.InEnglishFirst(
        "lines", [&] { return he.Cast(he.Deck().FindStoryMissionDesignByDesignName("dust")); }));
}

// Four languages on two kinds of gear make eight editions. Both parts go into the name of the run,
// as it has to be unique: GermanPad, for instance.
INSTANTIATE_TEST_SUITE_P(In, TextsFit,
    testing::Combine(
        testing::Values(Language::English, Language::German, Language::French, Language::Chinese),
        testing::Values(Gear::Pad, Gear::Fingers)),
    [](const auto& run) { return ToText(std::get<0>(run.param)) + ToText(std::get<1>(run.param)); });
