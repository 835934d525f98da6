// Every screen can be worked with every device, shows that device's buttons, and is heard.
#include "engine/audio/Voices.h"
#include "engine/system/App.h"
#include "engine/ui/graphics/UiText.h"
#include "engine/ui/widgets/SelectionFrame.h"
#include "engine/ui/widgets/Slider.h"
#include "framework/saves/SaveFile.h"
#include "framework/wiring/TransitionManager.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/ui/PageNumber.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/flow/home/HomeSceneController.h"
#include "game/flow/home/StoryBox.h"
#include "game/flow/home/StoryBoxButton.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/stories/displays/MissionDisplayer.h"
#include "game/stories/preparer/GameMissionPreparer.h"
#include "tests/pilots/Insister.h"
#include "tests/pilots/Visitor.h"
#include <random>
#include <regex>

using namespace game;

namespace {

using Phase = GameDirectorStateType;

/// Listens to all that is mixed.
class Ear : public Component
{
public:
    // The peak is the loudest sample since the start or since a test last set it to 0; the silence
    // is in seconds.
    float peak = 0, longestSilence = 0;

    void OnAfterFrame() override
    {
        // Mixes just as many samples as the frame lasted: at 48,000 a second, a frame of 1/60 s
        // would take 800. Unscaled time is used because the scale is 0 in the pause menu, where
        // sound is to be measured too.
        float loudest = 0;
        for (const float sample : Voices::Mix(RoundToInt(Time::UnscaledDelta() * Voices::memoryRate)))
            loudest = std::max(loudest, std::abs(sample));
        peak = std::max(peak, loudest);
        // A frame whose loudest sample is below 0.002 adds its length to the silence that is
        // running; a single louder frame starts the count anew. The longest is kept as it grows,
        // so a silence that lasts to the end counts as well.
        silence = loudest < 0.002f ? silence + Time::UnscaledDelta() : 0;
        longestSilence = std::max(longestSilence, silence);
    }

private:
    float silence = 0;

    DESCRIBE(Ear, Component, ())
};

// Runs each of its tests once for every gear. The log is declared before the visitor, so it
// listens before his game starts and until that has ended.
class EveryScreen : public testing::TestWithParam<Gear>
{
protected:
    LogRecorder log;
    Visitor he{GetParam()};

    // This runs after the test's body, even if an assertion cut that short. A single warning or
    // error anywhere on the way fails the test, though all the screens looked right.
    ~EveryScreen() override
    {
        for (const LogLine& line : log.Lines())
            EXPECT_EQ(line.kind, LogKind::Info) << line.message << " [" << line.context << "]";
    }

    /// Looks at the screen that is up. Whoever doesn't point finds the selection on that button.
    void Behold(const std::string& screen, const std::string& selected)
    {
        // "?" leaves the selection unchecked, for screens where it may lie on various things. An
        // empty name is a real demand: Selected() must then give an empty text.
        SCOPED_TRACE(screen);
        he.Wait(1);
        he.TakePicture(screen);
        if (!he.CanPoint() && selected != "?") {
            EXPECT_EQ(Visitor::Selected(), selected);
        }
        // Two frames at once would leave him guessing which button his press goes to. None at all
        // is allowed.
        EXPECT_LE(std::ranges::count_if(Scenes::FindAll<SelectionFrame>(),
                      [](SelectionFrame* frame) { return frame->Get<UiImage>()->Enabled(); }),
            1);
        for (UiImage* image : Scenes::FindAll<UiImage>())
            if (image->Enabled() && image->Sprite()) {
                EXPECT_FALSE(IsOfAnotherDevice(image->Sprite()->Name()))
                    << image->Sprite()->Name() << " on " << image->object->Parent()->Name();
            }
    }
    // Goes by the start of the sprite's name. Keys and mouse count as one desk, so "key_" is right
    // for someone with a mouse, while "pad_" is not. A name without such a start belongs to every
    // device.
    bool IsOfAnotherDevice(const std::string& glyph) const
    {
        const bool isAtDesk = he.gear == Gear::Keys || he.gear == Gear::Mouse;
        return (glyph.starts_with("pad_") && he.gear != Gear::Pad) ||
            ((glyph.starts_with("key_") || glyph.starts_with("mouse_")) && !isAtDesk) ||
            (glyph.starts_with("touch_") && he.gear != Gear::Fingers);
    }
    // Only clips of more than 20 seconds count as music, and only when their gain is above 0.05,
    // so one that has almost faded out is left aside. Names are strung together: two pieces at
    // once would give "lullabybedroom" and match no expected name.
    static std::string Music()
    {
        std::string heard;
        for (const Audio::Running& sound : Audio::Sounding())
            if (sound.clip->Length() > 20 && sound.gain > 0.05f)
                heard += sound.clip->Name();
        return heard;
    }

    // Asserts inside a helper leave only the helper. That is why the tests wrap this one and those
    // below in ASSERT_NO_FATAL_FAILURE, or they would go on from the wrong screen.
    void Pause() { ASSERT_TRUE(he.Use("Pause button", PadButton::Start, "Escape")); }
    void OpenTheFirstBox()
    {
        he.Wait(2);
        // The title is left by a touch anywhere, so no widget is named. The others press a button
        // or key instead.
        he.CanPoint() ? he.Touch({100, 100}) : he.Press(PadButton::Up, "M");
        ASSERT_TRUE(he.Until(Visitor::Sees("Morning"), 2));
        Behold("shelf", "Morning");
        EXPECT_EQ(Music(), "lullaby");
        // With fingers the box is opened by a button of its own; with the other devices, by the
        // box's own button.
        ASSERT_TRUE(he.Use(he.gear == Gear::Fingers ? "Open" : "Morning"));
        // The wait is this short so that the picture catches the preloader before the story's
        // scene replaces it.
        he.Wait(0.1f);
        he.TakePicture("preloader");
        ASSERT_TRUE(he.Until(Visitor::Sees("Pillow"), 10));
        Behold("opening", "Pillow");
        ASSERT_TRUE(he.Use("Pillow"));
    }
    /// The first of the hand.
    void TakeACard()
    {
        ASSERT_TRUE(he.Until(Visitor::In(Phase::MissionSelect), 10));
        he.Wait(1.5f);
        // Someone who points may have no "Choose" before he has touched a card, so he touches one
        // first.
        if (he.CanPoint() && !Visitor::Widget("Choose"))
            he.Touch(Visitor::Middle(*Scenes::Find<MissionElement>()->object));
        Behold("cards", "?");
        // The touch above may already have been enough to leave the cards, in which case there is
        // nothing more to choose.
        if (Visitor::In(Phase::MissionSelect)()) {
            ASSERT_TRUE(he.Use("Choose"));
        }
        // A card can ask for several props, one after the other, and each is cast in turn until
        // the mission runs. If neither happens within 20 seconds, Cast() fails at its first line,
        // and that ends the loop.
        while (!he.Until([] { return Visitor::In(Phase::DoMission)() || IsPlacing(); }, 20) || IsPlacing())
            ASSERT_NO_FATAL_FAILURE(Cast());
    }
    static bool IsPlacing() { return PropPlacer::Instance()->IsWorking(); }
    void Cast()
    {
        ASSERT_TRUE(IsPlacing());
        Behold("casting", "");
        if (he.gear == Gear::Mouse) {
            // With a mouse the prop is chosen where it stands in the room, so its place in the
            // world is turned into a point on the screen. The other devices have a button for it.
            const Ref<GameEntity> prop =
                GameDirector::Instance()->Preparer()->PreparingInfo()->CandidateEntities().front();
            he.Touch(Camera::Main()->WorldToScreen(Pilot::At(prop)()).XY());
        } else {
            ASSERT_TRUE(he.Use("Place"));
        }
        Behold("cast", "");
        ASSERT_TRUE(he.Use("Keep"));
        // The result is dropped on purpose: if another prop is to be placed, this runs out after
        // three seconds, and the loop in TakeACard() casts again.
        he.Until(std::not_fn(IsPlacing), 3);
    }
    void WinAndReadTheResult()
    {
        Behold("play", "");
        // The music changes with the hour of the story: times 0, 1 and 2 have the one piece, from
        // 3 on it is the other.
        EXPECT_EQ(Music(), Visitor::Points().Time() < 3 ? "bedroom" : "bedroom_late");
        GameMissionController::MissionInScene()->ForceComplete();
        ASSERT_TRUE(he.Until(Visitor::Sees("Continue"), 20));
        Behold("result", "");
        // The result may have several pages. They are read until no "Continue" has turned up for
        // two seconds.
        while (he.Until(Visitor::Sees("Continue"), 2))
            ASSERT_TRUE(he.Use("Continue"));
        ASSERT_TRUE(he.Until(std::not_fn(Visitor::In(Phase::MissionComplete)), 20));
    }
    void Shop()
    {
        he.Wait(2);
        Behold("shop", "?");
        EXPECT_EQ(Music(), "shopping");
        // Goes to the stickers and back, then into the book and out, so that each of these ways is
        // tried with each device before he leaves the shop.
        ASSERT_TRUE(he.Use("Stickers", PadButton::Down, "Down"));
        ASSERT_TRUE(he.Use("Shop", PadButton::Up, "Up"));
        ASSERT_TRUE(he.Use("Book button", PadButton::Back, "B"));
        ASSERT_TRUE(he.Use("Close", PadButton::East, "Backspace"));
        Visitor::Points().Prop(0);
        ASSERT_TRUE(he.Use("Done"));
    }
    // The number sits on the parent of the arrow, so this may only be called while the book shows
    // that arrow.
    static int Page() { return Visitor::Widget("On a page")->Parent()->Get<PageNumber>()->Value(); }
};

}

TEST_P(EveryScreen, FromTheTitleToTheBookAndHomeAgain)
{
    he.Wait(1);
    he.TakePicture("title");
    ASSERT_NO_FATAL_FAILURE(OpenTheFirstBox());
    for (int day = 0; day < 5; ++day) {
        SCOPED_TRACE(day);
        ASSERT_NO_FATAL_FAILURE(TakeACard());
        ASSERT_NO_FATAL_FAILURE(WinAndReadTheResult());
        // The shop comes only between two days, so not after the fifth, and only after a card that
        // costs energy. A card with energyPoints of 0 or more leads straight to the next hand.
        if (day < 4 && GameMissionController::DesignInScene()->energyPoints < 0) { // A rest wins nothing.
            ASSERT_NO_FATAL_FAILURE(Shop());
        }
    }
    ASSERT_TRUE(he.Until(Visitor::Sees("Pillow"), 10));
    Behold("ending", "Pillow");
    EXPECT_TRUE(std::ranges::any_of(Audio::Sounding(),
        [](const Audio::Running& sound) { return sound.clip->Name().ends_with("_ending"); }));
    ASSERT_TRUE(he.Use("Pillow"));

    ASSERT_TRUE(he.Until(Visitor::Sees("Close"), 5));
    Behold("book", "?");
    // After the ending the book must open at a page that has another before it. One page back and
    // one forward must lead to the same number again.
    const int last = Page();
    ASSERT_TRUE(he.Use("Back a page", PadButton::Left, "Left"));
    EXPECT_EQ(Page(), last - 1);
    ASSERT_TRUE(he.Use("On a page", PadButton::Right, "Right"));
    EXPECT_EQ(Page(), last);
    ASSERT_TRUE(he.Use("Medals tab", PadButton::RightShoulder, "X"));
    Behold("medals", "?");
    ASSERT_TRUE(he.Use("Controls tab", PadButton::RightShoulder, "X"));
    // The controls have no pages to turn, so the arrow must be gone there.
    EXPECT_FALSE(Visitor::Widget("On a page"));
    ASSERT_TRUE(he.Use("Close", PadButton::East, "Backspace"));
    ASSERT_TRUE(he.Until(Visitor::InScene("Home"), 10));
    he.Wait(7);
    // With the morning played to its end, the selection must lie on the next story and no longer
    // on the one he comes from.
    Behold("home", "Aunt");
    EXPECT_EQ(Music(), "lullaby");
}

TEST_P(EveryScreen, ThePauseMenuAndAllItsPages)
{
    ASSERT_NO_FATAL_FAILURE(OpenTheFirstBox());
    ASSERT_NO_FATAL_FAILURE(TakeACard());
    he.Wait(2);
    ASSERT_TRUE(he.Use(he.gear == Gear::Fingers ? "Flag" : "Give up", PadButton::Back, "G"));
    Behold("giving-up", "Keep going");
    ASSERT_TRUE(he.Use("Keep going"));

    ASSERT_NO_FATAL_FAILURE(Pause());
    Behold("pause", "Resume");
    EXPECT_EQ(Time::Scale(), 0);
    // Quitting is offered with every device but the fingers.
    EXPECT_EQ(Visitor::Widget("Quit") != nullptr, he.gear != Gear::Fingers);

    ASSERT_TRUE(he.Choose("Controls"));
    Behold("controls", "Done");
    // Whoever leaves a page must find the selection on the button that led to it, not at the top
    // of the menu.
    ASSERT_TRUE(he.Use("Done", PadButton::Start, "Escape"));
    Behold("back-from-controls", "Controls");

    ASSERT_TRUE(he.Choose("Settings"));
    Behold("settings", "Language");
    const Slider* sound = Visitor::Widget("Sound slider")->Get<Slider>();
    const float loud = sound->Value();
    // With pad and keys, "Left" goes to whatever is selected, so the slider has to be selected
    // first. Someone who points works it directly.
    ASSERT_TRUE(he.CanPoint() || he.Select("Sound slider"));
    ASSERT_TRUE(he.Use("Sound slider", PadButton::Left, "Left"));
    EXPECT_LT(sound->Value(), loud);
    ASSERT_TRUE(he.Choose("Done"));

    ASSERT_TRUE(he.Choose("Resume"));
    he.Wait(0.5f);
    // Closing the menu must both let time run again and give him back control of the man; either
    // alone would leave the game stuck.
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_TRUE(Pilot::Man().Controllable());

    ASSERT_NO_FATAL_FAILURE(Pause());
    ASSERT_TRUE(he.Choose("Book"));
    Behold("first-page", "?");
    ASSERT_TRUE(he.Use("Close", PadButton::East, "Backspace"));
    ASSERT_NO_FATAL_FAILURE(Pause());
    ASSERT_TRUE(he.Choose("Home"));
    ASSERT_TRUE(he.Until(Visitor::InScene("Home"), 10));

    // "Anew" is only looked at here and answered with "Keep". The pause menu must open afterwards,
    // so the question has left nothing behind that blocks it.
    ASSERT_TRUE(he.Use("Anew", PadButton::North, "C"));
    Behold("anew", "Keep");
    ASSERT_TRUE(he.Use("Keep", PadButton::East, "Backspace"));
    ASSERT_NO_FATAL_FAILURE(Pause());
    Behold("menu", "Resume");
}

TEST(Screens, TheBookIsAlsoClosedByItsPrompt)
{
    for (const Gear gear : {Gear::Mouse, Gear::Fingers}) {
        SCOPED_TRACE(ToText(gear));
        Visitor he(gear, "Morning");
        ASSERT_TRUE(he.TapUntil(PadButton::South, he.In(Phase::MissionSelect), 20));
        ASSERT_TRUE(he.Use("Pause button") && he.Use("Book"));
        // Both are held from before the touch, so that afterwards the very same leaves are asked
        // whether they have gone.
        const Ref<SceneObject> leaves = he.Find("Leaves"), prompt = he.Find("Close by prompt");
        ASSERT_TRUE(leaves && leaves->ActiveInHierarchy() && prompt);
        he.Touch(he.Middle(*prompt));
        EXPECT_FALSE(leaves->ActiveInHierarchy());
        // The book was opened from the pause menu, where the scale is 0. If that menu came back,
        // or the touch opened something else that pauses, time would still stand.
        EXPECT_EQ(Time::Scale(), 1) << "another screen is open";
    }
}

// RANDOM_MINUTES and RANDOM_SEED make it longer and different.
TEST(Screens, PointingAtRandomFindsNoErrorAndNoDeadEnd)
{
    const char* minutes = std::getenv("RANDOM_MINUTES");
    for (const Gear gear : {Gear::Mouse, Gear::Fingers}) {
        LogRecorder log;
        Visitor he(gear);
        // The dice take the seed of the game itself, so one number repeats both the game's chances
        // and the touches.
        std::mt19937 dice(static_cast<unsigned>(*Visitor::Seeded().seed));
        const auto roll = [&dice](size_t sides) { return static_cast<int>(dice() % sides); };
        float offeredAt = 0;
        bool hasShopped = false;
        // In seconds of the game's own clock: four minutes, or 240 s, for each gear unless the
        // environment says otherwise. If he hasn't come to a shop by then he gets up to 600 s
        // more.
        const double end = 60 * (minutes ? std::atof(minutes) : 4);
        while (he.Now() < end || (!hasShopped && he.Now() < end + 600)) {
            std::vector<Vec2> offers;
            // The pause button is on offer only about one time in five, or he would spend much of
            // his time in the menu.
            for (Selectable* widget : Scenes::FindAll<Selectable>())
                if (Visitor::IsOffered(*widget) && (widget->Name() != "Pause button" || roll(5) == 0))
                    offers.push_back(Visitor::Middle(*widget->object));
            offeredAt = offers.empty() ? offeredAt : he.Now();
            // About one touch in four goes anywhere on the screen, and all of them do when nothing
            // is offered. The rest hit the middle of something that can be pressed.
            const Vec2 at = offers.empty() || roll(4) == 0
                ? Vec2(static_cast<float>(roll(Screen::Width())), static_cast<float>(roll(Screen::Height())))
                : offers[roll(offers.size())];
            // Whatever lies under the point is asked, not the chosen widget, because a touch at
            // random can hit "Quit" as well, and that would end the run.
            if (const SceneObject* hit = EventSystem::At(at); !hit || hit->Name() != "Quit")
                he.Touch(at);
            // Random touches would hardly ever win a card, so in about one round of three it is
            // won for him, though not while the game is paused or the card is done already.
            if (Visitor::In(Phase::DoMission)() && Time::Scale() > 0 && !Visitor::IsDone() && roll(3) == 0)
                GameMissionController::MissionInScene()->ForceComplete();
            hasShopped |= Visitor::In(Phase::Deco)() && Visitor::Points().Time() > 0;
            // The time is renewed in each round that offers something. 25 seconds in a row with
            // nothing to press count as a dead end; scenes that run by themselves must be shorter.
            ASSERT_LT(he.Now() - offeredAt, 25) << "there is nothing to press";
            // The log is read in every round and not only at the end, so the message can tell at
            // what time the line came.
            for (const LogLine& line : log.Lines())
                ASSERT_EQ(line.kind, LogKind::Info)
                    << line.message << " [" << line.context << "] " << he.Now();
        }
        EXPECT_TRUE(hasShopped);
    }
}

TEST(Screens, TheMixOfADayNeitherClipsNorFallsSilentAndObeysItsSlider)
{
    Visitor he(Gear::Pad);
    if (!Voices::OpenMemory())
        GTEST_SKIP() << "no sound can be mixed here";
    // The ear hangs on one of the kept objects and not on one of the scene, because the way from
    // the title into the story changes the scene and it has to hear all of it.
    const Ref<Ear> ear = Scenes::Kept().Roots().front()->Add<Ear>();
    ASSERT_TRUE(he.Enter());
    ASSERT_TRUE(he.Begin("alarm"));
    he.Push({1, 0}), he.Wait(6), he.Push({});
    ASSERT_TRUE(he.Win([] { GameMissionController::MissionInScene()->ForceComplete(); }));
    ASSERT_TRUE(he.Shop());
    std::printf("peak %.2f, longest silence %.1f s\n", ear->peak, ear->longestSilence);
    EXPECT_GT(ear->peak, 0.1f);
    // The peak has to stay below 0.76, as 0.76 × 1.25 = 0.95. That leaves room for the slider to
    // be turned up without clipping.
    EXPECT_LT(ear->peak * 1.25f, 0.95f) << "also with the slider at its end";
    EXPECT_LT(ear->longestSilence, 2.5f);

    he.Tap(PadButton::Start);
    ASSERT_TRUE(he.Choose("Settings"));
    ASSERT_TRUE(he.Select("Sound slider"));
    // Eight steps to the left must bring the slider to its lowest end, where nothing may be heard.
    for (int i = 0; i < 8; ++i)
        he.Tap(PadButton::Left);
    he.Wait(1);
    // Set back only after a second, so that the sounds of turning the slider down don't count.
    ear->peak = 0;
    he.Tap(PadButton::Start), he.Wait(2), he.Tap(PadButton::South), he.Wait(4);
    EXPECT_LT(ear->peak, 0.001f);
    Voices::Close();
}

TEST(Screens, ALineSaysWhatIsMissingAndKeepsItsTickWhileItTrembles)
{
    Visitor he(Gear::Pad, "Morning");
    ASSERT_TRUE(he.TapUntil(PadButton::South, Visitor::In(Phase::MissionSelect), 20) && he.Begin("alarm"));
    ASSERT_TRUE(he.Win([] { GameMissionController::MissionInScene()->ForceComplete(); }) && he.Shop());
    ASSERT_TRUE(he.Begin("breakfast"));
    he.PutMan({1, 0.05f, 0}, Vec3::Right); // In bed he would have done the other line.
    Mission& apple = *GameMissionController::MissionInScene()->Missions().front();
    he.Wait(1);
    // Every line of the card has a displayer; this finds the one that shows the apple's mission.
    const MissionDisplayer* line = nullptr;
    for (const MissionDisplayer* each : Scenes::FindAll<MissionDisplayer>())
        line = each->Mission() == &apple ? each : line;
    ASSERT_TRUE(line);
    // Gives the tick and the remark without the line's own words: an open line that ends in " –
    // right on top" becomes "open – right on top". A line without the dash gives only "open" or
    // "ticked".
    const auto shown = [line] {
        const std::string& words = line->GetBelow<UiText>()->Text();
        const size_t remark = words.find(" – ");
        return (line->completedMark->object->Active() ? "ticked" : "open") +
            (remark == std::string::npos ? "" : words.substr(remark));
    };
    // The order matters, as each case starts from the state that the one before has left. 0.85
    // comes twice in a row: for the first two seconds the line says nothing, and by the end of the
    // next two it has its remark. A progress of 0.95 has it within its first two.
    const struct
    {
        float progress, trembling;
        const char* shown;
    } cases[] = {{0.4f, 0, "open"}, {0.95f, 0, "open – right on top"}, {0.4f, 0, "open"}, {0.85f, 0, "open"},
        {0.85f, 0, "open – right on top"}, {1, 0, "ticked – keep it so"}, {1, 0.03f, "ticked – keep it so"},
        {0.4f, 0, "open"}};
    for (const auto& each : cases) {
        // Twenty steps of 0.1 s make two seconds for each case. With a trembling of 0.03 the
        // progress jumps between 0.97 and 1, and the tick must stay.
        for (int i = 0; i < 20; ++i) {
            apple.OverrideProgress(each.progress - (i % 2 == 0 ? each.trembling : 0));
            he.Wait(0.1f);
        }
        // Tags for colour or style inside the remark are taken out, so that only the words are
        // compared.
        EXPECT_EQ(std::regex_replace(shown(), std::regex("<[^>]*>"), ""), each.shown);
    }
}

/// The line under which it says "All done!".
static std::string ToldAsDone()
{
    // "nothing" means that the notice exists but isn't up or on its way in; "no notice" means that
    // the scene has none. Tests expect the first, so a notice that was lost or renamed can't pass
    // for one that keeps silent.
    for (const UiText* text : Scenes::FindAll<UiText>())
        if (const SceneObject* notice = text->object->Parent(); text->Text() == "All done!")
            return notice->Get<TransitionManager>()->IsInOrTransitionIn() ? notice->GetBelow<UiText>()->Text()
                                                                          : "nothing";
    return "no notice";
}

TEST(Screens, AWonCardSaysWhatCameTrueLastUntilTheResultOrItsDream)
{
    // The first card ends soon after the win, the second goes on with a dream. The notice must be
    // gone by the end in either case.
    for (const auto& [card, hasDream] : {std::pair{"talk", false}, {"dust", true}}) {
        SCOPED_TRACE(card);
        Insister he("Aunt");
        ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn) && he.Choose(card));
        he.Wait(1);
        const Mission::List lines = he.Card().Missions();
        // The second line is done first. The notice must wait for the first and then name that
        // one, so it goes by the order of events and not by the order on the card.
        lines[1]->ForceComplete();
        he.Wait(0.5f);
        EXPECT_EQ(ToldAsDone(), "nothing");
        lines[0]->OverrideProgress(1);
        he.Wait(0.6f);
        EXPECT_EQ(ToldAsDone(), lines[0]->Description());
        // Looks for the notice among the controls that the game itself lists, then checks that its
        // place overlaps no other. Its own entry is skipped, as it would overlap itself.
        const auto notice = std::ranges::find(
            ScreenSpace::Controls(), "Banner", [](const auto& panel) { return panel.object->Name(); });
        ASSERT_NE(notice, ScreenSpace::Controls().end());
        for (const ScreenSpace::Control& other : ScreenSpace::Controls())
            EXPECT_TRUE(other.object == notice->object || !other.place.Overlaps(notice->place))
                << "it lies on " << other.object->Name();
        // The line comes undone just after the notice has named it. The card must be won all the
        // same, and the notice must go on showing the same line.
        lines[0]->OverrideProgress(0.5f);
        ASSERT_TRUE(he.Until([&] { return he.Card().HasCompleted(); }, 2))
            << "what was said isn't taken back";
        he.Wait(0.4f);
        EXPECT_EQ(ToldAsDone(), lines[0]->Description());
        // Two seconds are enough for a card without a dream to leave the mission. The one with a
        // dream is still in it after four, but without the notice.
        he.Wait(hasDream ? 4 : 2);
        EXPECT_EQ(he.In(Phase::DoMission)(), hasDream);
        EXPECT_EQ(ToldAsDone(), "nothing");
    }
}

TEST(Screens, AllDoneIsSaidOnlyOfACardThatIsWonThen)
{
    // Frames of about 17, 59 and 125 milliseconds. Notice and win must agree at each of them,
    // however coarsely the time is cut.
    for (const double frameDelta : {1 / 60.0, 1 / 17.0, 1 / 8.0}) {
        StartUp start = StartUp::Headless();
        start.frameDelta = frameDelta;
        StoryPilot he("Morning", start);
        ASSERT_TRUE(
            he.TapUntil(PadButton::South, Visitor::In(Phase::MissionSelect), 20) && he.Begin("alarm"));
        he.Wait(1);
        const StoryMission& card = *GameMissionController::MissionInScene();
        // What was done comes undone, each time a little later.
        for (int frames = 1; !card.HasCompleted(); ++frames) {
            ASSERT_LT(frames, 60);
            card.Missions().front()->OverrideProgress(1);
            he.Frames(frames);
            card.Missions().front()->OverrideProgress(0.7f);
            he.Until([&] { return card.HasCompleted(); }, 1.5f);
            he.Frames(2);
            // The notice and the win are compared in both directions: no notice for a card that
            // isn't won, and no win without its notice.
            EXPECT_EQ(ToldAsDone(), card.HasCompleted() ? card.Missions().front()->Description() : "nothing")
                << "after " << frames << " frames of " << frameDelta << " s";
        }
    }
}

TEST(Screens, WhatTheCardsLeaveOpenAboutEnergyIsToldOnceAndWhyARestGivesLessEachTime)
{
    Visitor he(Gear::Pad, "Morning");
    ASSERT_TRUE(he.TapUntil(PadButton::South, Visitor::In(Phase::MissionSelect), 20));
    // Looks at the card and gives the remark beside it. A text counts if any object above it is
    // called "Remarks" or "Late". The empty answer means that the card is there but nothing is
    // remarked.
    const auto told = [&he](const char* card) -> std::string {
        if (!he.LookAt(card))
            return "no such card";
        he.Wait(1.5f);
        for (const UiText* text : Scenes::FindAll<UiText>())
            for (const SceneObject* above = text->object; above; above = above->Parent())
                if (above->Name() == "Remarks" || above->Name() == "Late")
                    return text->Text();
        return "";
    };
    // Time and energy are those of the hand in which the card is looked at, and the words are a
    // part of the remark expected there.
    const struct
    {
        int time, energy;
        const char *card, *words;
        bool isToldAgain = false;
    } cases[] = {{1, 0, "dress", "Small stars"}, {2, -1, "eyes", "Rested, he gets more done."},
        {2, -1, "dress", "If he must"}, {3, 1, "eyes", "The later it gets", true}};
    EXPECT_NE(told("alarm").find("earns more"), std::string::npos);
    ASSERT_TRUE(he.Begin("alarm"));
    ASSERT_TRUE(he.Win([] { GameMissionController::MissionInScene()->ForceComplete(); }) && he.Shop());
    const char* before = nullptr;
    for (const bool isFirst : {true, false})
        for (const auto& each : cases) {
            SCOPED_TRACE(each.words);
            // The very first case is looked at as the shop has left things. From then on the card
            // of the case before is begun and ended without a win, with the points set to those of
            // the next case, so the new hand is dealt for them.
            if (before) { // Giving up deals the cards anew.
                ASSERT_TRUE(he.Begin(before));
                Visitor::Points().Time(each.time);
                Visitor::Points().Energy(each.energy);
                GameMissionController::MissionInScene()->Complete();
                ASSERT_TRUE(he.TapUntil(PadButton::South, Visitor::In(Phase::MissionSelect), 60));
            }
            const std::string words = told(before = each.card);
            // In the first round each remark must appear. In the second only the last may: "Small
            // stars" is then no longer told, while "The later it gets" is.
            EXPECT_EQ(words.find(each.words) != std::string::npos, isFirst || each.isToldAgain) << words;
        }
}

TEST(Screens, AFlurryOfClicksOnDoneOnlyLeavesThePage)
{
    for (const std::string scene : {"Home", "Morning"}) {
        Visitor he(Gear::Mouse, scene);
        he.Wait(4);
        for (const char* page : {"Controls", "Settings", "Dressing table"}) {
            if (scene == "Home" && std::string_view(page) == "Dressing table")
                continue;
            SCOPED_TRACE(scene + ", " + page);
            // After the first page the pause menu is still up, so it is opened only once for each
            // scene.
            if (!Visitor::Widget("Resume")) {
                ASSERT_TRUE(he.Use("Pause button"));
            }
            ASSERT_TRUE(he.Choose(page));
            ASSERT_TRUE(he.Until(Visitor::Sees("Done"), 2));
            // The place is read once, while the page is open. The first click closes it, and the
            // other four fall on whatever the menu has at that spot, which must neither quit the
            // game nor close the menu.
            const Vec2 done = Visitor::Middle(*Visitor::Widget("Done"));
            Visitor::Play(Strings::Format("- {{frame: 1, move: [{0}, {1}]}}", done.x, done.y));
            for (int click = 0; click < 5; ++click) {
                he.Wait(0.3f);
                Visitor::Play("- {frame: 1, mouse: 0, state: down}\n- {frame: 5, mouse: 0, state: up}");
            }
            he.Wait(2);
            EXPECT_FALSE(App::IsQuitting());
            EXPECT_TRUE(Visitor::Sees("Resume")());
        }
    }
}

TEST(Screens, TheShelfOffersTheStoryThatGoesOn)
{
    const auto story = [](const std::string& name) {
        return Assets::Find("stories/" + name + "/story", TypeOf<Story>())->As<Story>();
    };
    for (const Gear gear : {Gear::Pad, Gear::Keys, Gear::Mouse, Gear::Fingers}) {
        SCOPED_TRACE(ToText(gear));
        Visitor he(gear);
        // The morning is finished and the aunt played last, so the aunt is the story that goes on.
        // It is saved before the scene is loaded anew.
        story("morning")->IsCompleted(true);
        story("morning")->LooksCompleted(true);
        story("aunt")->LooksUnlocked(true);
        story("aunt")->UpdateLastPlayDateTime();
        SaveFileStorage::Active().Save();
        for (const bool comesFromAStory : {false, true}) {
            // Has to be set before the scene is loaded. When he comes from a story the shelf is
            // there at once; otherwise the title has to be left first.
            HomeSceneController::gotoStoriesOnStart = comesFromAStory;
            Scenes::Load("Home");
            he.Wait(2);
            if (!comesFromAStory)
                he.CanPoint() ? he.Touch({100, 100}) : he.Press(PadButton::South, "Return");
            ASSERT_TRUE(he.Until(Visitor::Sees("Morning"), 2));
            he.Wait(1);
            EXPECT_EQ(Visitor::Selected(), "Aunt") << (comesFromAStory ? "from a story" : "from the title");
        }
    }
}

TEST(Screens, ATiedBoxThatIsTouchedHandsTheShelfBackToTheOneThatOpens)
{
    for (const Gear gear : {Gear::Mouse, Gear::Fingers}) {
        SCOPED_TRACE(ToText(gear));
        Visitor he(gear);
        he.Wait(2), he.Touch({100, 100});
        ASSERT_TRUE(he.Until(Visitor::Sees("Marrow"), 3));
        he.Wait(1);
        he.Touch(Visitor::Middle(*Visitor::Widget("Marrow")));
        // A mouse would go on lying over the tied box, so it is moved away. A finger is gone by
        // itself once it is lifted.
        if (gear == Gear::Mouse)
            Visitor::Play("- {frame: 1, move: [900, 1000]}");
        EXPECT_TRUE(he.Until(Visitor::Sees("Open"), 1));
    }
}

TEST(Screens, AWinThatWasShownIsNotTakenBackWhenSomethingOpensAgain)
{
    const struct
    {
        // How long the line is held done before it falls back to 0.7. After 0.1 s nothing is won
        // yet. After 0.6 s the win is on show and must come, whether he presses or just waits two
        // seconds.
        float full; ///< For so many seconds.
        bool presses, wins;
    } cases[] = {{0.1f, false, false}, {0.6f, false, true}, {0.6f, true, true}};
    for (const auto& each : cases) {
        Visitor he(Gear::Pad, "Morning");
        ASSERT_TRUE(
            he.TapUntil(PadButton::South, Visitor::In(Phase::MissionSelect), 20) && he.Begin("alarm"));
        StoryMission& card = *GameMissionController::MissionInScene();
        he.Wait(1);
        card.Missions().front()->OverrideProgress(1);
        he.Wait(each.full);
        EXPECT_EQ(he.Widget("Win") != nullptr, each.wins);
        card.Missions().front()->OverrideProgress(0.7f);
        he.Wait(0.2f);
        // The win was shown but isn't booked yet. Only so does the rest of the test say anything
        // about what happens to a win that is still open.
        EXPECT_FALSE(card.HasCompleted());
        if (each.presses)
            he.Tap(PadButton::South);
        else
            he.Wait(2);
        EXPECT_EQ(card.HasCompleted(), each.wins);
    }
}

TEST(Screens, WhoStillPressesWinMissesNoLine)
{
    Visitor he(Gear::Pad, "Morning");
    ASSERT_TRUE(he.TapUntil(PadButton::South, Visitor::In(Phase::MissionSelect), 20) && he.Begin("alarm"));
    GameMissionController::MissionInScene()->ForceComplete();
    const auto readsFirstLine = [] {
        return std::ranges::any_of(Scenes::FindAll<UiText>(),
            [](const UiText* text) { return text->Text().find("A sensible man") != std::string::npos; });
    };
    ASSERT_TRUE(he.Until(readsFirstLine, 10));
    // Two more presses, as from someone still hammering on the win. They may hurry the line along
    // but must not skip it: half a second later it has to be there still.
    he.Tap(PadButton::South), he.Tap(PadButton::South);
    he.Wait(0.5f);
    EXPECT_TRUE(readsFirstLine());
}

TEST(Screens, APhotographIsNotShownInTheNextCard)
{
    Visitor he(Gear::Keys, "Morning");
    ASSERT_TRUE(he.TapUntil(PadButton::South, Visitor::In(Phase::MissionSelect), 20) && he.Begin("alarm"));
    ASSERT_TRUE(he.Win([] { GameMissionController::MissionInScene()->ForceComplete(); }) && he.Shop());
    ASSERT_TRUE(he.Begin("eyes"));
    he.Wait(1);
    const auto isShown = [] { return TestGame::Find("Snapshot")->Child("Corner")->Child("Shown")->Active(); };
    he.Type("P");
    ASSERT_TRUE(he.Until(isShown, 1));
    // Ends the card without a win, so that the same one can be begun again. Only then would a
    // photograph left over from the first time show.
    GameMissionController::MissionInScene()->Complete();
    ASSERT_TRUE(he.TapUntil(PadButton::South, Visitor::In(Phase::MissionSelect), 60) && he.Begin("eyes"));
    he.Wait(1);
    EXPECT_FALSE(isShown());
}

TEST(Screens, InFreePlayACardLabelsOnlyWhatItIsAbout)
{
    Visitor he(Gear::Pad, "Morning");
    ASSERT_TRUE(he.TapUntil(PadButton::South, Visitor::In(Phase::MissionSelect), 20) && he.Begin("alarm"));
    const auto deed = [] { GameMissionController::MissionInScene()->ForceComplete(); };
    ASSERT_TRUE(he.Win(deed) && he.Shop() && he.Begin("breakfast") && he.Win(deed) && he.Shop());
    // Having seen the ending is what makes the rest free play.
    TempGameData::CurrentStory()->HasPlayedEnding(true);
    ASSERT_TRUE(he.Begin("exercise"));
    he.Wait(1);
    // The names of all visible labels in one text, each followed by a space. The comparison
    // therefore fails for a second label as well as for a missing one.
    std::string labelled;
    for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
        labelled += label->IsVisible() ? label->TargetGameEntity()->Name() + " " : "";
    EXPECT_EQ(labelled, "Ball (copy) ");
}

TEST(Screens, AMenuThatAKeyBringsUpIgnoresTheMouseThatLiesOverIt)
{
    Visitor he(Gear::Keys);
    he.Wait(1);
    he.Type("Escape"), he.Wait(0.5f);
    const Vec2 quit = Visitor::Middle(*Visitor::Widget("Quit"));
    const auto point = [&he](Vec2 at) {
        Visitor::Play(Strings::Format("- {{frame: 1, move: [{0}, {1}]}}", at.x, at.y));
        he.Wait(0.2f);
    };
    // First shows that the mouse does select when it moves. Without that, the selection on
    // "Resume" later would prove nothing.
    point(quit);
    EXPECT_EQ(Visitor::Selected(), "Quit");
    // Closes the menu and opens it again by key, while the mouse still lies where "Quit" will be.
    he.Type("Escape"), he.Wait(0.5f), he.Type("Escape"), he.Wait(0.5f);
    EXPECT_EQ(Visitor::Selected(), "Resume");
    // Three pixels are enough: a mouse that really moves takes the selection back, even on the
    // same button.
    point(quit + Vec2(3, 0));
    EXPECT_EQ(Visitor::Selected(), "Quit");
}

TEST(Screens, TheShelfAndTheSettingsFollowTheWindowAsItIsDragged)
{
    Visitor he(Gear::Mouse);
    he.Wait(1), he.Type("M"), he.Wait(1), he.Type("Escape");
    ASSERT_TRUE(he.Choose("Settings"));
    for (const Vec2Int size : {Vec2Int{1440, 900}, {900, 700}, {2560, 1080}}) {
        Screen::SetResolution(size.x, size.y, false);
        he.Wait(0.2f);
        EXPECT_EQ(TestGame::Get<UiText>("Screen size")->Text(), Strings::Format("{0} x {1}", size.x, size.y));
        const StoryBoxButton& last = *TestGame::Get<StoryBoxButton>("Attic");
        // A point on the front of the last box, half a unit up. On the screen it must lie above or
        // below the middle of the box's button, give or take one hundredth of the width: 14.4
        // pixels at 1440.
        const Vec3 front = last.Box()->transform->Position() + Vec3(0, 0.5f, -0.55f);
        EXPECT_NEAR(Camera::Main()->WorldToScreen(front).x, Visitor::Middle(*last.object).x, size.x * 0.01f);
    }
}

TEST(Screens, ACardIsChosenInNoTimeHoweverNarrowTheWindow)
{
    for (const int width : {10, 300}) {
        Visitor he(Gear::Pad, "Morning");
        ASSERT_TRUE(he.TapUntil(PadButton::South, Visitor::In(Phase::MissionSelect), 20));
        he.Wait(2);
        // The window shrinks after the cards were dealt and grows again while the chosen one is on
        // its way, so the card's path is reckoned in one size and ended in another.
        Screen::SetResolution(width, 1080, false);
        he.Wait(0.5f);
        he.Tap(PadButton::South);
        const SceneObject& slot = *MissionWishList::Instance()->MissionSlot->object;
        he.Wait(0.5f);
        Screen::SetResolution(1920, 1080, false);
        // The card has arrived when it has become a child of the slot. It must then lie less than
        // one unit from the slot's own place, and the story must go on within a second.
        ASSERT_TRUE(he.Until([&] { return slot.ChildCount() > 0; }, 3)) << width;
        EXPECT_LT(slot.Child(0)->transform->LocalPosition().Length(), 1) << "it lies where it belongs";
        EXPECT_TRUE(he.Until(std::not_fn(Visitor::In(Phase::MissionSelect)), 1));
    }
}

TEST(Screens, AnArrowOfTheCardsIsDimWhereThereIsNoPage)
{
    Visitor he(Gear::Mouse, "Morning");
    const auto deed = [] { GameMissionController::MissionInScene()->ForceComplete(); };
    ASSERT_TRUE(he.TapUntil(PadButton::South, Visitor::In(Phase::MissionSelect), 20) && he.Begin("alarm"));
    ASSERT_TRUE(he.Win(deed) && he.Shop());
    // One card to a page makes as many pages as there are cards. The hand has to be generated anew
    // for it to take effect.
    MissionWishList::Instance()->maxElementsCount = 1;
    MissionWishList::Instance()->GenerateElements();
    he.Wait(2);
    he.TakePicture("first");
    EXPECT_FALSE(Visitor::Widget("Previous"));
    // Pages count from 0, so this number is also how often "Next" has to be pressed to reach the
    // last one.
    const int last = MissionWishList::Instance()->Page()->MaxValue();
    for (int page = 0; page < last; ++page)
        ASSERT_TRUE(he.Use("Next"));
    he.TakePicture("last");
    EXPECT_FALSE(Visitor::Widget("Next"));
    EXPECT_TRUE(he.Use("Previous"));
    he.TakePicture("before");
}

TEST(Screens, NothingBehindThePauseMenuHearsItsButtons)
{
    Visitor he(Gear::Pad);
    // Opens the pause menu and presses nearly everything that means something on the screens
    // behind it. The last two, down and up, must leave the selection on "Resume", which then
    // closes the menu.
    const auto rummage = [&he] {
        he.Tap(PadButton::Start), he.Wait(0.5f);
        for (const PadButton button : {PadButton::Right, PadButton::RightShoulder, PadButton::North,
                 PadButton::Back, PadButton::West, PadButton::Right, PadButton::Down, PadButton::Up})
            if (button != PadButton::Back || !Visitor::In(Phase::MissionSelect)())
                he.Tap(button);
        ASSERT_EQ(Visitor::Selected(), "Resume");
        he.Tap(PadButton::South), he.Wait(1.5f);
        EXPECT_EQ(Time::Scale(), 1);
    };
    ASSERT_TRUE(he.Enter());
    ASSERT_TRUE(he.Begin("alarm"));
    he.Wait(2);
    rummage();
    // Back would have asked whether he gives up. No such question may be waiting behind the menu.
    EXPECT_FALSE(Visitor::Widget("Keep going"));

    GameMissionController::MissionInScene()->ForceComplete();
    ASSERT_TRUE(he.Until(Visitor::Sees("Continue"), 20));
    he.Wait(8);
    rummage();
    he.Wait(5);
    // The press on "Resume" is the same button that reads on in the result. Had the result heard
    // it, the day could have been counted by now.
    EXPECT_EQ(Visitor::Points().Time(), 0) << "the result waits";
    ASSERT_TRUE(he.TapUntil(PadButton::South, Visitor::In(Phase::Deco), 30));
    ASSERT_TRUE(he.Shop());

    ASSERT_TRUE(he.LookAt("eyes"));
    rummage();
    ASSERT_TRUE(Visitor::In(Phase::MissionSelect)());
    // Right and the shoulder button would have turned to another card; the one he looked at must
    // still be in front.
    EXPECT_EQ(MissionWishList::Instance()->ActiveMissionElement()->StoryMissionDesign()->Name(), "eyes");

    ASSERT_TRUE(he.Begin("eyes"));
    he.Tap(PadButton::Start);
    ASSERT_TRUE(he.Choose("Home"));
    ASSERT_TRUE(he.Until(Visitor::Sees("Anew"), 10));
    rummage();
    // North would have asked whether to begin anew, and the directions would have moved the
    // selection along the shelf.
    EXPECT_FALSE(Visitor::Widget("Keep"));
    EXPECT_EQ(Visitor::Selected(), "Morning");
}

TEST(Screens, NobodyMovesInByAPressInThePauseMenu)
{
    for (const Gear gear : {Gear::Pad, Gear::Keys}) {
        Visitor he(gear, "Aunt");
        ASSERT_TRUE(he.Use("Pillow") && he.Until(Visitor::Sees("Move in"), 10));
        for (const std::string page : {"Controls", "Settings", "Dressing table"})
            for (const auto& [button, key] :
                {std::pair{PadButton::Start, "Escape"}, {PadButton::East, "Backspace"}}) {
                SCOPED_TRACE(ToText(gear) + ", " + page + ", " + key);
                he.Press(PadButton::Start, "Escape");
                ASSERT_TRUE(he.Choose(page));
                he.Press(button, key);
                EXPECT_EQ(Visitor::Selected(), page);
                ASSERT_TRUE(he.Choose("Resume"));
                he.Wait(0.5f);
                ASSERT_TRUE(Visitor::Sees("Move in")());
            }
        he.Press(PadButton::Start, "Escape");
        // The first press closes the menu, and the second comes so soon after it that the question
        // behind could take it for an answer.
        he.Play("- {frame: 1, key: Return}\n- {frame: 7, key: Return}");
        he.Wait(1);
        EXPECT_TRUE(Visitor::Sees("Move in")()) << "he pressed Resume twice in haste";
    }
}

TEST(Screens, TheButtonThatATipNamesHasARing)
{
    Visitor he(Gear::Fingers);
    constexpr Vec2 wall{820, 540};
    // The names of all touch buttons that wear a ring, in one text. Comparing it with a single
    // name also shows that no other button has one.
    const auto ringed = [] {
        std::string names;
        for (const UiImage* image : TestGame::Find("Touch controls")->GetAllBelow<UiImage>())
            names += image->Name() == "Ring" ? image->object->Parent()->Name() : "";
        return names;
    };
    ASSERT_TRUE(he.Enter());
    ASSERT_TRUE(he.Begin("alarm"));
    ASSERT_TRUE(he.Win([] { GameMissionController::MissionInScene()->ForceComplete(); }));
    ASSERT_TRUE(he.Shop());
    ASSERT_TRUE(he.Begin("eyes"));
    he.Touch(wall), he.Wait(2);
    EXPECT_EQ(ringed(), "Sleep");
    he.TakePicture("ring");

    ASSERT_TRUE(he.Win([] { GameMissionController::MissionInScene()->ForceComplete(); }));
    ASSERT_TRUE(he.Shop());
    ASSERT_TRUE(he.Begin("exercise"));
    he.Touch(wall), he.Wait(2);
    // Adds nine to the counter of that name among the tips, and nothing to the others, as if he
    // had done it so many times. The wait gives the tip time to change to the next.
    const auto practise = [&he](const std::string& what) {
        TestGame::Find("Tips")->EachBelow<IntBehaviour>(
            [&](IntBehaviour& practice) { practice.Add(practice.Name() == what ? 9 : 0); });
        he.Wait(2);
    };
    // The three tips come one after the other, each as soon as the one before has been practised
    // enough.
    EXPECT_EQ(ringed(), "Kick");
    practise("Kick");
    EXPECT_EQ(ringed(), "Grab");
    practise("Grab");
    EXPECT_EQ(ringed(), "Lunge") << "all those presses in menus have taught him nothing";
}

// The text of the gear becomes the end of each test's name, so a failure tells at once with which
// device it came. The names must differ from each other and be made of letters, digits or
// underscores.
INSTANTIATE_TEST_SUITE_P(With, EveryScreen,
    testing::Values(Gear::Pad, Gear::Keys, Gear::Mouse, Gear::Fingers),
    [](const auto& run) { return ToText(run.param); });
