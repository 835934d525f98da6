#pragma once
#include "framework/wiring/agents/Agent.h"
#include "game/Game.h"

namespace game {

class Merchandise;
class MerchandiseOrGameEntity;

/// Lets a button buy, place, show or wear its merchandise.
class MerchandiseAgent : public AgentBehaviour<Merchandise>
{
public:
    int Amount() const;
    void Amount(int value);
    void Purchase();

    /// What was bought for this and is put back costs nothing.
    void PurchaseIfNeededAndPlaceProp(bool canCancel);
    /// Hands one of those that are owned to the placer.
    void PlaceProp(bool canCancel);
    void PlaceProp(bool canCancel, std::function<void(MerchandiseOrGameEntity*)> cancelHandler);

    void Preview();
    void ToggleEquipedState();
    void Equip();
    void Unequip();

    DESCRIBE(MerchandiseAgent, AgentBehaviour<Merchandise>, (),
        ((void(int))Amount, Purchase, PurchaseIfNeededAndPlaceProp, (void(bool))PlaceProp, Preview,
            ToggleEquipedState, Equip, Unequip))
};

}
