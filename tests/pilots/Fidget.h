#pragma once
#include "tests/pilots/Housekeeper.h"
#include "tests/pilots/StagedPilot.h"
#include "tests/pilots/Visitor.h"

namespace game {

/// Presses anything for a while, and then comes to his senses and to the gamepad. Somebody keeps the books of
/// his house meanwhile.
class Fidget : public StagedPilot
{
public:
    using StagedPilot::Roll;

    /// All stories are open to him. His seed also chooses what he plays with.
    Fidget(const StartUp& startUp, Housekeeper& housekeeper);

    const Gear gear;

    static std::string Whereabouts();

    void Step() override;
    /// What he still holds in the end stays down, over whatever comes next.
    void PressAnything(float seconds);
    /// Takes a thing or a tool to something in the room, and often changes his mind, or the room.
    void Rearrange();
    /// Crawls about in a card, and tells what held him for long.
    std::string StruggleInVain();
    /// Whether he finds the way on from wherever he is.
    bool GetOn(const std::string& favourite);
    void CloseMenus();

private:
    Fidget(const StartUp& startUp, Housekeeper& housekeeper, Gear gear);

    void PressOnPad();
    void PressOnKeysOrMouse();
    void PressOnGlass();
    /// Some place on the screen, mostly one where there is something to click or to take.
    Vec2 AnyPlace();
    void DragAbout(std::string_view how);
    /// One step of an input script.
    void Do(const std::string& step);
    void HoldOn(const std::string& press, const std::string& release);
    void Release();
    void PointAt(Thing prop);
    void PointAtAnything();
    void SpendAll();
    void ChooseMode(std::string_view name);
    /// Whatever he can pay, wherever it fits, and often with something else in hand just before.
    void BuyAnything();
    void WinOrGiveUp();

    Housekeeper& housekeeper;
    std::function<void()> letGo; ///< Of what is held.
};

}
