#pragma once
#include "tests/pilots/Housekeeper.h"
#include "tests/pilots/StagedPilot.h"

namespace game {

/// Presses anything for a while, and then comes to his senses. Somebody keeps the books of his house
/// meanwhile.
class Fidget : public StagedPilot
{
public:
    using StagedPilot::Roll;

    /// All stories are open to him.
    Fidget(const StartUp& startUp, Housekeeper& housekeeper);

    static std::string Whereabouts();

    void Step() override;
    /// What he still holds in the end stays down, over whatever comes next.
    void PressAnything(float seconds);
    /// Takes a thing or a tool to something in the room, and often changes his mind, or the room.
    void Rearrange();
    /// Whether he finds the way on from wherever he is.
    bool GetOn(const std::string& favourite);
    void CloseMenus();

private:
    void HoldOn(PadButton button);
    void LetGoOfButton();
    void PointAt(Thing prop);
    void SpendAll();
    void WinOrGiveUp();

    Housekeeper& housekeeper;
    std::optional<PadButton> held;
};

}
