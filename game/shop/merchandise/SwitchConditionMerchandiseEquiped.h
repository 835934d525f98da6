/*
 * Declares a switch condition about one merchandise, with event tokens as members, two in an array
 * and one apart, so that its listening can span the time between OnEnable and OnDisable.
 */
#pragma once
#include "framework/wiring/switches/SwitchCondition.h"
#include "game/Game.h"

namespace game {

class Merchandise;

/// Whether he owns and wears this thing.
class SwitchConditionMerchandiseEquiped : public SwitchCondition
{
public:
    Ref<Merchandise> merchandise;

    bool HasMetCondition() const override;
    std::string ConditionDescription() const override;

    void OnEnable() override;
    void OnDisable() override;

private:
    std::array<EventToken, 2> changes;
    EventToken amountChanges;

    DESCRIBE(SwitchConditionMerchandiseEquiped, SwitchCondition, (merchandise))
};

}
