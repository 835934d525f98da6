/*
 * Answers questions about axes and buttons from the values that Vinput holds for the one player
 * set in playerId.
 */
#include "engine/ui/events/InputSource.h"
#include "framework/input/Vinput.h"

namespace framework {

/// Lets the virtual input move through the menus.
class UiVinput : public InputSource
{
public:
    int playerId = 0;

    float GetAxisRaw(std::string_view name) const override { return Vinput::GetAxis(playerId, name); }
    bool GetButtonDown(std::string_view name) const override { return Vinput::GetButtonDown(playerId, name); }

    DESCRIBE(UiVinput, InputSource, (playerId))
};

}
