/*
 * Plays the game at random with one kind of gear, yet can also be made to get on through it.
 * PressAnything, Rearrange and StruggleInVain make the mischief; GetOn looks at the scene and
 * phase and does what leads out of them, from opening a box to winning a card. A press may outlast
 * the call that made it: letGo holds its release until Release is called. Chance comes from the
 * pilot's dice, and each Step lets the housekeeper look at the result.
 */
#include "tests/pilots/Fidget.h"
#include "engine/ui/events/NotificationEvents.h"
#include "framework/wiring/states/GoFsmState.h"
#include "game/stories/StoryStorage.h"
#include "tests/pilots/Dreamer.h"
#include "tests/pilots/Struggle.h"

namespace game {

/// As input scripts have it.
static std::string Written(Vec2 place) { return Strings::Format("[{0}, {1}]", place.x, place.y); }

// The seed picks the gear, so a run with the same seed has the same one: 7 % 3 = 1 gives the
// mouse. The seed must be set.
Fidget::Fidget(const StartUp& startUp, Housekeeper& housekeeper)
    : Fidget(startUp, housekeeper, std::array{Gear::Pad, Gear::Mouse, Gear::Fingers}[*startUp.seed % 3])
{}

Fidget::Fidget(const StartUp& startUp, Housekeeper& housekeeper, Gear gear)
    : StagedPilot("Home", Visitor::StartWith(gear, startUp)), gear(gear), housekeeper(housekeeper)
{
    // Takes the lock off every story in the common storage, so that GetOn may be given any of them
    // as favourite.
    for (Story* story :
        Assets::Find("stories/common/all", TypeOf<StoryStorage>())->As<StoryStorage>()->stories)
        story->settings.lockStory = nullptr;
}

std::string Fidget::Whereabouts()
{
    // Before there is a game director, it is the scene's name alone. GetOn compares these texts to
    // see whether anything has moved.
    return Scenes::Active().Name() +
        (GameDirector::Instance() ? " " + ToText(GameDirector::InstanceCurrentStateType()) : "");
}

void Fidget::Step()
{
    StagedPilot::Step();
    // After the frame, so that the housekeeper sees what the last input has done.
    housekeeper.Look();
}

void Fidget::PressAnything(float seconds)
{
    for (const float end = Now() + seconds; Now() < end;) {
        Release();
        gear == Gear::Pad ? PressOnPad() : gear == Gear::Mouse ? PressOnKeysOrMouse() : PressOnGlass();
        // Mostly holds for 0.02 to 0.24 s; one time in eight the range goes up to 1.6 s, for what
        // needs a long press.
        Wait(0.02f * static_cast<float>(1 + Roll(Roll(8) == 0 ? 80 : 12)));
        // When time is up, the last press stays down half of the time, so that what follows begins
        // with something held. Its release waits in letGo.
        if (Now() < end || Roll(2) == 0)
            Release();
        Wait(0.02f * static_cast<float>(1 + Roll(12)));
    }
    // The stick and the axes go back to rest in any case, as letGo only knows of the button.
    Push({});
    Axis(PadAxis::RightTrigger, 0);
    Axis(PadAxis::RightX, 0);
}

void Fidget::PressOnPad()
{
    using enum PadButton;
    const PadButton buttons[] = {South, South, South, South, East, West, North, Left, Right, Up, Down,
        LeftShoulder, RightShoulder, RightStick, Back};
    const bool isPaused = Time::Scale() == 0;
    // Start comes once in 60 presses, but once in 10 while paused, so that the menu doesn't take
    // up all the time. South fills 4 of the 15 other places.
    PadButton button = Roll(isPaused ? 10 : 60) == 0 ? Start : buttons[Roll(std::size(buttons))];
    // Any button might confirm Quit and end the run, so he moves off it instead.
    if (IsFocusIn("Quit"))
        button = Up;
    // The roll gives 0 to 6.2, just short of a full turn in radians. While paused the stick stays
    // at rest.
    Push(Roll(2) == 0 && !isPaused ? Direction(static_cast<float>(Roll(63)) / 10) : Vec2());
    Axis(PadAxis::RightTrigger, Roll(15) == 0);
    Axis(PadAxis::RightX, Roll(15) == 0 ? static_cast<float>(Roll(3) - 1) : 0);
    Hold(button);
    letGo = [this, button] { Hold(button, false); };
}

void Fidget::PressOnKeysOrMouse()
{
    const char* const keys[] = {"W", "A", "S", "D", "Up", "Down", "Left", "Right", "Return", "Return",
        "Return", "Backspace", "Tab", "Space", "E", "Q", "F", "Z", "X", "C", "V", "T", "G", "B", "R", "L",
        "Equals", "LeftShift"};
    if (Roll(3) == 0) {
        // The same rules as on the pad: away from Quit first, then Escape once in 8 while paused
        // or once in 50 otherwise.
        const std::string key = IsFocusIn("Quit")    ? "Up"
            : Roll(Time::Scale() == 0 ? 8 : 50) == 0 ? "Escape"
                                                     : keys[Roll(std::size(keys))];
        return HoldOn("key: " + key + ", state: down", "key: " + key + ", state: up");
    }
    // The pointer moves before the button goes down, so that the press lands on the chosen place.
    // HoldOn leaves it down, and a move after that is a drag.
    DragAbout("move: ");
    const std::string button = Strings::Format("mouse: {0}, state: ", Roll(10) == 0 ? 1 : 0);
    HoldOn(button + "down", button + "up");
    if (Roll(4) == 0)
        DragAbout("move: ");
    if (Roll(20) == 0)
        Do(Strings::Format("scroll: {0}", Roll(5) - 2));
}

void Fidget::PressOnGlass()
{
    // The first finger stays down until Release. The second comes and goes within this call, as
    // letGo has room for one release only.
    HoldOn("touch: 0, phase: Began, pos: " + Written(AnyPlace()), "touch: 0, phase: Ended");
    if (Roll(4) == 0)
        DragAbout("touch: 0, phase: Moved, pos: ");
    if (Roll(4) == 0) {
        Do("touch: 1, phase: Began, pos: " + Written(AnyPlace()));
        if (Roll(4) == 0)
            DragAbout("touch: 1, phase: Moved, pos: ");
        Wait(0.02f * static_cast<float>(1 + Roll(20)));
        Do("touch: 1, phase: Ended");
    }
}

Fidget::Vec2 Fidget::AnyPlace()
{
    const bool isPaused = Time::Scale() == 0;
    for (const char* wayOut : {"Resume", "Close", "Done"}) // Chance would take long to find it.
        if (const SceneObject* button = Visitor::Widget(wayOut); button && isPaused && Roll(4) == 0)
            return Visitor::Middle(*button);
    // A chance point is always in the list, so the roll below never has zero sides.
    std::vector<Vec2> places{Vec2(Roll(Screen::Width()), Roll(Screen::Height()))};
    // Unpaused, half of the rolls add widgets and labels, a quarter the things in the house, and a
    // quarter leave the chance point alone. While paused it is always widgets and labels.
    const int kind = isPaused ? 0 : Roll(4);
    if (kind < 2) {
        for (const Selectable* widget : Scenes::FindAll<Selectable>())
            if (Visitor::IsOffered(*widget))
                places.push_back(Visitor::Middle(*widget->object));
        for (const NotificationEvents* label : Scenes::FindAll<NotificationEvents>())
            if (const Ref<RectTransform> rect = label->Get<RectTransform>())
                if (const Vec2 middle = ScreenRectOf(*rect).Center();
                    EventSystem::At(middle) == label->object)
                    places.push_back(middle);
    } else if (kind == 2 && GameDirector::Instance() && Camera::Main()) {
        for (GameEntity* thing : GameEntityStorage::ActiveAll())
            if (thing)
                places.push_back(Camera::Main()->WorldToScreen(thing->GetBoundsSafely().center).XY());
    }
    const Vec2 place = places[Roll(static_cast<int>(places.size()))];
    const SceneObject* hit = EventSystem::At(place);
    // The hit may be a part of the Quit button, so its parents are searched too; the screen's
    // corner is given instead.
    while (hit && hit->Name() != "Quit")
        hit = hit->Parent();
    return hit ? Vec2() : place;
}

void Fidget::DragAbout(std::string_view how)
{
    const Vec2 to = AnyPlace();
    // One to three steps, the last exactly on the goal: for (300, 200) and i from 2, they are
    // (240, 160), (270, 180) and (300, 200).
    for (int i = Roll(3); i >= 0; --i)
        Do(std::string(how) + Written(to - Vec2(30, 20) * static_cast<float>(i)));
}

void Fidget::Do(const std::string& step)
{
    Play("- {frame: 1, " + step + "}");
    // Every scripted input gets a frame of its own, so a press and its release can't fall into the
    // same one.
    Step();
}

void Fidget::HoldOn(const std::string& press, const std::string& release)
{
    Do(press);
    letGo = [this, release] { Do(release); };
}

void Fidget::Release()
{
    if (letGo)
        std::exchange(letGo, nullptr)();
}

void Fidget::Rearrange()
{
    using enum PadButton;
    const auto tapSome = [this](PadButton button, int most) {
        // None at all up to the given number of taps.
        for (int i = Roll(most + 1); i > 0; --i)
            Tap(button);
    };
    tapSome(Down, 3);
    tapSome(RightShoulder, 2);
    tapSome(Right, 4);
    if (In(Phase::Deco)() && !PropPlacer::Instance()->IsWorking())
        Tap(South);
    // The taps may have led out of the shop, and the rest makes sense only there.
    if (!In(Phase::Deco)())
        return;
    PointAtAnything();
    for (int i = 1 + Roll(2); i > 0; --i) {
        Tap(South);
        tapSome(RightTrigger, 2);
        Push(Direction(static_cast<float>(Roll(63)) / 10));
        Wait(0.1f * static_cast<float>(Roll(8)));
        Push({});
    }
    Tap(Roll(3) == 0 ? South : East);
}

void Fidget::PointAtAnything()
{
    std::vector<GameEntity*> props = RoomStorage::CurrentRoomInScene()->GetAllBelow<GameEntity>();
    // Only placeable props are aimed at; in a room without them the pointer stays where it is.
    std::erase_if(props, [](const GameEntity* prop) { return !prop->isPlaceable; });
    if (!props.empty())
        PointAt(props[Roll(static_cast<int>(props.size()))]);
}

void Fidget::PointAt(Thing prop)
{
    // Steers by what the screen shows, measured again each 0.05 s, for about two seconds at most.
    // The prop is checked each time too, as it may vanish on the way.
    for (int i = 0; i < 40 && prop && In(Phase::Deco)() && PropPlacer::Instance()->IsWorking(); ++i) {
        const Vec3 way = Camera::Main()->WorldToScreen(At(prop)()) -
            Camera::Main()->WorldToScreen(PropPlacer::Instance()->transform->Position());
        if (way.XY().Length() < 15)
            break;
        // Slows down as it gets near, but not below 0.4, which would be too weak to arrive: 250
        // pixels give 1, 70 give 0.7 and 30 give 0.4. Within 15 it has already stopped.
        Push(way.XY().Normalized() * Clamp(way.XY().Length() / 100, 0.4f, 1.0f));
        Wait(0.05f);
    }
    Push({});
}

std::string Fidget::StruggleInVain()
{
    constexpr float patience = 8;
    // A press left over from PressAnything would get in the way of the menus and the struggle.
    Release();
    CloseMenus();
    if (!Man().Controllable())
        return "";
    // Seeded from his own dice, so that the struggle is repeated along with the rest of the run.
    RandomGenerator chance(Roll(1 << 20));
    const Struggle struggle(
        *this, chance, 20, [] { return IsOver() || RoomStorage::Instance()->IsChangingRoom(); });
    // Empty means no complaint: he was out within 8 seconds, or above, could not be controlled at
    // all.
    return struggle.longest < patience
        ? ""
        : Strings::Format("{0} stayed there for {1:f1} s", struggle.held, struggle.longest);
}

bool Fidget::GetOn(const std::string& favourite)
{
    const std::string from = Whereabouts();
    const Condition hasGotOn = [&] { return Whereabouts() != from; };
    // Waits a second before each try, so that a change already under way is noticed before
    // anything else is done. Any change of scene or phase counts, even one backwards.
    for (int tries = 0; tries < 8 && !Until(hasGotOn, 1); ++tries) {
        // The first try keeps what is still held, so that a leftover press meets the menus too.
        if (tries > 0)
            Release();
        CloseMenus();
        if (InScene("Home")()) {
            OpenBox(favourite);
        } else if (In(Phase::GameStart)()) {
            MoveIn(static_cast<House>(Roll(3)));
        } else if (In(Phase::Deco)()) {
            SpendAll();
        } else if (In(Phase::DoMission)()) {
            WinOrGiveUp();
        } else {
            // In any other phase: moves to another choice, then confirms until something changes.
            Tap(PadButton::Right);
            TapUntil(PadButton::South, hasGotOn, 20);
        }
    }
    if (!hasGotOn())
        Picture("dead_end");
    return hasGotOn();
}

void Fidget::CloseMenus()
{
    Tap(PadButton::East);
    // A time scale of zero marks a menu. East and Start take turns, as not every menu need close
    // by the same button.
    for (int i = 0; i < 6 && Time::Scale() == 0; ++i)
        Tap(i % 2 ? PadButton::Start : PadButton::East);
}

void Fidget::ChooseMode(std::string_view name)
{
    const auto isChosen = [&] { return Find("Modes")->GetBelow<GoFsmState>()->Name() == name; };
    // Four steps up, then four down, so that the mode is found on either side of the present one.
    for (int i = 0; i < 8 && In(Phase::Deco)() && !isChosen(); ++i)
        Tap(i < 4 ? PadButton::Up : PadButton::Down);
}

void Fidget::BuyAnything()
{
    const auto isWorking = [] { return PropPlacer::Instance()->IsWorking(); };
    if (Roll(2) == 0) {
        ChooseMode("Move");
        PointAtAnything();
        Tap(PadButton::South);
        Tap(PadButton::East);
    }
    ChooseMode("Shop");
    for (int i = Roll(9); i > 0; --i)
        Tap(PadButton::Right);
    // On Done, South would leave the shop instead of buying.
    if (!In(Phase::Deco)() || IsFocusIn("Done"))
        return;
    Tap(PadButton::South);
    // Tries up to eight places, moving on at random after each refusal; if none will do, East
    // below puts an end to it.
    for (int i = 0; i < 8 && In(Phase::Deco)() && isWorking(); ++i) {
        Push(Direction(static_cast<float>(Roll(63)) / 10));
        Wait(0.1f * static_cast<float>(Roll(12)));
        Push({});
        Tap(PadButton::South);
    }
    if (isWorking())
        Tap(PadButton::East);
}

// From any tool and any place on the shelf.
void Fidget::SpendAll()
{
    for (int i = 0; i < 12 && In(Phase::Deco)() && Points().Prop() > 0; ++i)
        BuyAnything();
    // Read after the buying, since it decides the way along the shelf: right to Done when all is
    // spent, left otherwise.
    const bool isSpent = Points().Prop() == 0;
    for (int i = 0; i < 40 && In(Phase::Deco)() && !IsFocusIn("Done"); ++i)
        Tap(isSpent ? PadButton::Right : PadButton::Left);
    if (!Shop())
        Tap(PadButton::Up);
}

void Fidget::WinOrGiveUp()
{
    // Copied now, as the card may no longer be in the scene when it is needed for the message.
    const std::string card = GameMissionController::DesignInScene()->Name();
    if (!Solve(150))
        Say("can't win " + card + ":\n" + Lines());
    else if (!In(Phase::DoMission)() || !Card().HasBoss() || Card().HasGivenUp() || Dreamer(*this).Win(100))
        return void(Until(std::not_fn(In(Phase::DoMission)), 20));
    GiveUp();
}

}
