#include "tests/pilots/Fidget.h"
#include "game/stories/StoryStorage.h"
#include "tests/pilots/Dreamer.h"

namespace game {

Fidget::Fidget(const StartUp& startUp, Housekeeper& housekeeper)
    : StagedPilot("Home", startUp), housekeeper(housekeeper)
{
    for (Story* story :
        Assets::Find("stories/common/all", TypeOf<StoryStorage>())->As<StoryStorage>()->stories)
        story->settings.lockStory = nullptr;
}

std::string Fidget::Whereabouts()
{
    return Scenes::Active().Name() +
        (GameDirector::Instance() ? " " + ToText(GameDirector::InstanceCurrentStateType()) : "");
}

void Fidget::Step()
{
    StagedPilot::Step();
    housekeeper.Look();
}

void Fidget::PressAnything(float seconds)
{
    using enum PadButton;
    const PadButton buttons[] = {South, South, South, South, East, West, North, Left, Right, Up, Down,
        LeftShoulder, RightShoulder, RightStick, Back};
    for (const float end = Now() + seconds; Now() < end;) {
        const bool isPaused = Time::Scale() == 0;
        PadButton button = Roll(isPaused ? 10 : 60) == 0 ? Start : buttons[Roll(std::size(buttons))];
        if (IsFocusIn("Quit"))
            button = Up;
        Push(Roll(2) == 0 && !isPaused ? Direction(static_cast<float>(Roll(63)) / 10) : Vec2());
        Axis(PadAxis::RightTrigger, Roll(15) == 0);
        Axis(PadAxis::RightX, Roll(15) == 0 ? static_cast<float>(Roll(3) - 1) : 0);
        HoldOn(button);
        Wait(0.02f * static_cast<float>(1 + Roll(Roll(8) == 0 ? 80 : 12)));
        if (Now() < end || Roll(2) == 0)
            LetGoOfButton();
        Wait(0.02f * static_cast<float>(1 + Roll(12)));
    }
    Push({});
    Axis(PadAxis::RightTrigger, 0);
    Axis(PadAxis::RightX, 0);
}

void Fidget::HoldOn(PadButton button)
{
    LetGoOfButton();
    held = button;
    Hold(button);
}

void Fidget::LetGoOfButton()
{
    if (held)
        Hold(*held, false);
    held.reset();
}

void Fidget::Rearrange()
{
    using enum PadButton;
    const auto tapSome = [this](PadButton button, int most) {
        for (int i = Roll(most + 1); i > 0; --i)
            Tap(button);
    };
    tapSome(Down, 3);
    tapSome(RightShoulder, 2);
    tapSome(Right, 4);
    if (In(Phase::Deco)() && !PropPlacer::Instance()->IsWorking())
        Tap(South);
    if (!In(Phase::Deco)())
        return;
    std::vector<GameEntity*> props = RoomStorage::CurrentRoomInScene()->GetAllBelow<GameEntity>();
    std::erase_if(props, [](const GameEntity* prop) { return !prop->isPlaceable; });
    if (!props.empty())
        PointAt(props[Roll(static_cast<int>(props.size()))]);
    for (int i = 1 + Roll(2); i > 0; --i) {
        Tap(South);
        tapSome(RightTrigger, 2);
        Push(Direction(static_cast<float>(Roll(63)) / 10));
        Wait(0.1f * static_cast<float>(Roll(8)));
        Push({});
    }
    Tap(Roll(3) == 0 ? South : East);
}

void Fidget::PointAt(Thing prop)
{
    for (int i = 0; i < 40 && prop && In(Phase::Deco)() && PropPlacer::Instance()->IsWorking(); ++i) {
        const Vec3 way = Camera::Main()->WorldToScreen(At(prop)()) -
            Camera::Main()->WorldToScreen(PropPlacer::Instance()->transform->Position());
        if (way.XY().Length() < 15)
            break;
        Push(way.XY().Normalized() * Clamp(way.XY().Length() / 100, 0.4f, 1.0f));
        Wait(0.05f);
    }
    Push({});
}

bool Fidget::GetOn(const std::string& favourite)
{
    const std::string from = Whereabouts();
    const Condition hasGotOn = [&] { return Whereabouts() != from; };
    for (int tries = 0; tries < 8 && !Until(hasGotOn, 1); ++tries) {
        if (tries > 0)
            LetGoOfButton();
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
    for (int i = 0; i < 6 && Time::Scale() == 0; ++i)
        Tap(i % 2 ? PadButton::Start : PadButton::East);
}

// From any tool and any place on the shelf.
void Fidget::SpendAll()
{
    const bool isSpent = Points().Prop() == 0;
    for (int i = 0; i < 40 && In(Phase::Deco)() && !IsFocusIn("Done"); ++i)
        Tap(isSpent ? PadButton::Right : PadButton::Left);
    if (!Shop())
        Tap(PadButton::Up);
}

void Fidget::WinOrGiveUp()
{
    const std::string card = GameMissionController::DesignInScene()->Name();
    if (!Solve(150))
        Say("can't win " + card + ":\n" + Lines());
    else if (!In(Phase::DoMission)() || !Card().HasBoss() || Card().HasGivenUp() || Dreamer(*this).Win(100))
        return void(Until(std::not_fn(In(Phase::DoMission)), 20));
    GiveUp();
}

}
