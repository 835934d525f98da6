// His way through the screens, and through the lines of a card. What he does for each line is in
// CardDeeds.cpp.
#include "tests/pilots/CardPilot.h"
#include "engine/rendering/Rendering.h"
#include "engine/rendering/Texture.h"
#include "engine/system/Images.h"
#include "engine/system/Screen.h"
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/graphics/UiText.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/stories/StoryTextFormatter.h"
#include "game/stories/actings/StoryMissionActingDisplayer.h"
#include "game/stories/designs/StoryMissionDesignPlayRecord.h"
#include "game/stories/records/StoryPlayRecordStorage.h"
#include "tests/pilots/Dreamer.h"
#include "tests/pilots/PhotoAlbum.h"
#include "tests/pilots/ResultCritic.h"

namespace game {

namespace {

// Null means that no picture files are written.
const char* PictureFolder() { return std::getenv("PICTURES"); }

/// Without a graphics card large pictures take long.
StartUp SizedForPictures(StartUp startUp)
{
    if (PictureFolder()) {
        startUp.screen->width = 960;
        startUp.screen->height = 540;
    }
    // Takes a form such as "1280x720" and overrides the size above. With "1280" alone just the
    // width changes.
    if (const char* size = std::getenv("SCREEN_SIZE"))
        std::sscanf(size, "%dx%d", &startUp.screen->width, &startUp.screen->height);
    return startUp;
}

// Looks for signs of a word that wasn't filled in. An empty word in the middle of a sentence
// leaves two spaces in a row, and one at the end leaves a trailing space.
bool HasBlank(std::string_view text)
{
    return text.ends_with(' ') ||
        std::ranges::any_of(std::array{"{", "___", "???", "[char]", "[e]", "  "},
            [text](const char* blank) { return text.find(blank) != text.npos; });
}

}

// Without a seed the dice start from 1, so runs don't differ by their seed.
CardPilot::CardPilot(const std::string& scene, StartUp startUp)
    : StoryPilot(scene, SizedForPictures(startUp)), dice(startUp.seed.value_or(1))
{
    if (PictureFolder() && Rendering::Begin(Rendering::Mode::Offscreen))
        Rendering::isScreenWatched = false;
}

CardPilot::~CardPilot()
{
    // Both belong to the whole program and not to this pilot, so they are put back for whoever
    // comes next.
    Rendering::End();
    Rendering::isScreenWatched = true;
}

std::string CardPilot::PathOf(std::string_view moment) const
{
    return Strings::Format(
        "{0}/{1}_{2}_{3}.png", Files::InWorkingFolder(PictureFolder()), Tale().Name(), cardName, moment);
}

void CardPilot::Step()
{
    StoryPilot::Step();
    constexpr float apart = 8;
    const RoomStorage* house = RoomStorage::Instance();
    if (!PictureFolder() || !In(Phase::DoMission)() || Now() < nextOfPlay || !house ||
        house->IsChangingRoom())
        return;
    // Set before the picture is taken, because Picture calls Step again: with the clock moved on,
    // that inner call returns early instead of taking pictures without end. While it is still 0,
    // only the clock is set, so a card that begins at second 100 gets its first picture at 108.
    const bool isBeginning = std::exchange(nextOfPlay, Now() + apart) == 0;
    if (!isBeginning)
        Picture("play_" + ToText(++picturesOfPlay));
}

void CardPilot::Picture(std::string_view moment)
{
    // The screen is watched for one step, so that there is a fresh frame to capture, and then the
    // former setting returns.
    const bool wasWatched = std::exchange(Rendering::isScreenWatched, true);
    Step();
    if (PictureFolder())
        Screen::Capture(PathOf(moment));
    Rendering::isScreenWatched = wasWatched;
}

// Climbs from the selected object through its parents, so a button counts as inside a named panel
// above it. With nothing selected the answer is false.
bool CardPilot::IsFocusIn(std::string_view name)
{
    const SceneObject* object = EventSystem::Current() ? EventSystem::Current()->Selected() : nullptr;
    while (object && object->Name() != name)
        object = object->Parent();
    return object && object->ActiveInHierarchy();
}

std::string CardPilot::Blanks()
{
    std::string blanks;
    for (SceneObject* root : Scenes::Active().Roots())
        for (const UiText* text : root->GetAllBelow<UiText>())
            if (text->object->ActiveInHierarchy() && HasBlank(text->Text()))
                blanks += text->Text() + "\n";
    return blanks;
}

std::string CardPilot::Complaints(const LogRecorder& log)
{
    std::string complaints;
    for (const LogLine& line : log.Lines())
        if (line.kind != LogKind::Info && line.message != "ReachedMax" &&
            !line.message.starts_with("Walk time"))
            complaints += line.message + " [" + line.context + "]\n";
    return complaints;
}

std::string CardPilot::Lines()
{
    std::string lines;
    if (!GameMissionController::MissionInScene())
        return lines;
    for (const Mission* child : Card().Missions()) {
        lines += Strings::Format("{0}: {1:p0}", child->Description(), child->Progress());
        for (const auto& objective : child->Objectives())
            if (GameEntity* thing = objective ? objective->AchieverEntity() : nullptr)
                lines += Strings::Format(", {0} at {1:f1} in room {2}", thing->Name(),
                    thing->transform->Position(), RoomOf(thing));
        lines += "\n";
    }
    return lines + Strings::Format("he is at {0:f1} in room {1}\n", Head(), RoomNow());
}

bool CardPilot::LookAtBox(std::string_view scene)
{
    Wait(3);
    if (!TapUntil(
            PadButton::South, [] { return IsFocusIn("Shelf"); }, 20))
        return false;
    // Rounds 0 to 4 go right and 5 to 9 left, then it starts over, so a box that was passed can be
    // met on the way back.
    for (int i = 0; i < 30 && !IsFocusIn(scene); ++i) {
        Tap(i % 10 < 5 ? PadButton::Right : PadButton::Left);
        Wait(0.4f);
    }
    return IsFocusIn(scene);
}

bool CardPilot::OpenBox(std::string_view scene)
{
    return LookAtBox(scene) && TapUntil(PadButton::South, std::not_fn(InScene("Home")), 10) &&
        Until(InScene(std::string(scene)), 10);
}

bool CardPilot::MoveIn(House house)
{
    const auto hasMovedIn = [] { return In(Phase::Deco)() || In(Phase::MissionSelect)(); };
    if (!Until([] { return GameDirector::Instance(); }, 10) ||
        !TapUntil(
            PadButton::South, [&] { return IsFocusIn("Houses") || hasMovedIn(); }, 30))
        return false;
    // A house can be settled already, and then there is nothing to choose.
    if (hasMovedIn()) {
        Wait(1);
        return true;
    }
    Wait(1);
    // The enum's value is the number of steps to the right from the first house.
    for (int i = 0; i < static_cast<int>(house); ++i)
        Tap(PadButton::Right);
    Wait(2);
    return TapUntil(PadButton::South, hasMovedIn, 30);
}

bool CardPilot::LeaveForHome()
{
    Tap(PadButton::Start);
    Wait(0.4f);
    for (int i = 0; i < 8 && !IsFocusIn("Home"); ++i)
        Tap(PadButton::Down);
    return IsFocusIn("Home") && TapUntil(PadButton::South, InScene("Home"), 10);
}

bool CardPilot::Choose(std::string_view card)
{
    const auto shopsNextDoor = [this] { // Furniture may find no place here.
        Tap(PadButton::RightTrigger);
        return Shop();
    };
    // While decorating, Shop must succeed here or else next door before he begins the card. In
    // other phases there is no shopping.
    if ((!In(Phase::Deco)() || Shop() || shopsNextDoor()) && Begin(card))
        return true;
    Picture("not_chosen");
    return false;
}

bool CardPilot::Solve(float seconds)
{
    // What the last card has left undone comes first, so that the card's own lines may end together.
    for (const float end = Now() + seconds; !IsOver() && Now() < end; Until(IsOver, IsDone() ? 2 : 0.2f)) {
        // Sorted in a list of its own, so the card's order stays as it is. Each line is tested
        // again right before its turn, as a deed for an earlier one may have finished or removed
        // it.
        Mission::List lines = Card().Missions();
        std::ranges::stable_partition(lines, [](const Mission* line) { return line->CanHideIfCompleted(); });
        for (const Ref<Mission>& line : lines)
            if (!IsOver() && line && line->OverrideProgress() < 1)
                Do(*line);
    }
    return IsOver();
}

bool CardPilot::GiveUp()
{
    // The first test doesn't wait, in case the mission has ended already. Otherwise the three
    // buttons are pressed in this order, up to three times, with up to 10 seconds each time to
    // take effect.
    for (int tries = 0; tries < 3 && !Until(std::not_fn(In(Phase::DoMission)), tries ? 10 : 0); ++tries)
        for (const PadButton button : {PadButton::Back, PadButton::Right, PadButton::South})
            Tap(button);
    return Until(std::not_fn(In(Phase::DoMission)), 10) && TapUntil(PadButton::South, In(Phase::Deco), 60);
}

testing::AssertionResult CardPilot::ReadResult()
{
    if (!Until(In(Phase::MissionComplete), 30) || Card().HasGivenUp())
        return testing::AssertionFailure() << "it doesn't count as won";
    ResultCritic critic;
    int closeUps = 0;
    // More than a test: each poll lets the critic look and takes a picture when it asks for one.
    // So the waits below go through it, lest a close-up be missed.
    const auto isOver = [&] {
        if (!In(Phase::MissionComplete)())
            return true;
        if (critic.Watch())
            Picture("close_up_" + ToText(++closeUps));
        return false;
    };
    Until(isOver, 5);
    Picture("result");
    if (In(Phase::MissionComplete)())
        critic.JudgeSubject();
    std::string blanks = Blanks();
    constexpr float toLook = 2; // At each page: whoever presses sooner leaves with its last line.
    const auto isPageWhole = [&] {
        return isOver() ||
            std::ranges::any_of(Scenes::FindAll<StoryMissionActingDisplayer>(),
                [](const auto* page) { return page->ReadyToContinue(); });
    };
    // Each round waits up to 15 seconds for a whole page, gives it 2 seconds and presses on. After
    // 60 seconds no new round begins.
    for (const float end = Now() + 60; !isOver() && Now() < end; Until(isOver, 0.5f)) {
        Until(isPageWhole, 15);
        Until(isOver, toLook);
        Tap(PadButton::South);
    }
    if (!isOver())
        return testing::AssertionFailure() << "the result never ends";
    if (!critic.Complaints().empty())
        return testing::AssertionFailure() << critic.Complaints();

    const auto record = Tale().PlayRecordStorage().LastRecord();
    if (const auto photo = PictureFolder() ? record->MissionPlayRecord()->PhotoTexture() : nullptr)
        Files::WriteBytes(PathOf("photo"), Images::EncodePng(photo->Level()));
    // The finished tale is checked as well as the screen, since it is put together from the record
    // and may have blanks of its own.
    if (const std::string page = StoryTextFormatter::Format(record->Tale() + record->MissionStory(), false);
        HasBlank(page))
        blanks += page;
    if (!blanks.empty())
        return testing::AssertionFailure() << "it tells: " << blanks;
    return testing::AssertionSuccess();
}

// Plays one card to its result, with up to three tries. Only a lost try is repeated: a card won
// untouched, a blank in its text or a bad result is final. When PlayDays has chosen the card, it
// is running already and the first try skips Choose; after GiveUp the phase is Deco and it is
// chosen anew.
testing::AssertionResult CardPilot::Plays(std::string_view card)
{
    // PathOf names the pictures by it, so it is set before the first one.
    cardName = card;
    for (int tries = 0; tries < 3; ++tries) {
        if (!In(Phase::DoMission)() && !Choose(card))
            return testing::AssertionFailure() << card << " can't be chosen";
        PhotoAlbum::Instance().Watch();
        const float start = Now();
        // He does nothing for 3 seconds: a card that is done by then asks nothing of him.
        if (Until(IsDone, 3))
            return testing::AssertionFailure() << card << " is won before he has moved:\n" << Lines();
        Picture("start");
        std::string blanks = Blanks();
        // With a blank in the card's text he doesn't play at all, since the check below fails it
        // anyway.
        bool hasWon = blanks.empty() && Solve(240);
        Say(Strings::Format("{0} {1} in {2:f0} s", hasWon ? "has won" : "has not won", card, Now() - start));
        // With a boss the lines alone don't win the card; the dream that follows decides.
        if (hasWon && Card().HasBoss()) {
            Until(Dreamer::IsDreaming, 30);
            Wait(0.5f); // The paper unfolds.
            Picture("dream");
            blanks += Blanks();
            hasWon = Dreamer(*this).Win();
        }
        if (!blanks.empty())
            return testing::AssertionFailure() << card << " asks: " << blanks;
        if (hasWon)
            return ReadResult() << " (" << card << ")";
        Say("gives up with\n" + Lines());
        Picture("lost");
        if (!GiveUp())
            return testing::AssertionFailure() << card << " can't be given up";
    }
    return testing::AssertionFailure() << card << " is never won";
}

}
