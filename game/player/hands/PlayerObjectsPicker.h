#pragma once
#include "game/player/hands/PlayerObjectPicker.h"

namespace game {

class GameEntityObjective;

/// What the man holds, in both hands together.
class PlayerObjectsPicker : public Component
{
public:
    Ref<PlayerObjectPicker> handRightPicker, handLeftPicker;

    /// Once for each hand, when the list is up to date.
    PlayerObjectPicker::GameEntityPickEventHandler Picked, Dropped;

    /// Right, then left; either may be none.
    std::array<PlayerObjectPicker*, 2> ObjectPickers() const { return {handRightPicker, handLeftPicker}; }
    /// Each once. One that was destroyed in his hand may still have its place.
    const std::vector<Ref<GameEntity>>& PickedGameEntities() const { return pickedGameEntities; }
    PlayerObjectPicker* FindPickerByType(PlayerObjectPickerType pickerType) const;
    PlayerObjectPicker* FindPickerByHandGameEntity(const GameEntity* handGameEntity) const;

    bool HasAction() const;
    bool HasPicked(const GameEntity* gameEntity) const;
    bool HasPicked(const Rigidbody* rigidbody) const;
    bool HasPicked(const GameEntityObjective* objective) const;
    GameEntity* GetPickedEntityByObjective(const GameEntityObjective* objective) const;
    /// The player steers a hand that holds it.
    bool IsDragging(const GameEntity* gameEntity) const;
    int GetPickedPickersAmountFor(const GameEntity* gameEntity) const;

    void Drop(GameEntity* gameEntity);
    void DropAll();

    void OnEnable() override;
    void OnDisable() override;

private:
    void ListPickedGameEntities();
    void OnPicked(PlayerObjectPicker* picker, GameEntity* gameEntity);
    void OnDropped(PlayerObjectPicker* picker, GameEntity* gameEntity);

    std::vector<Ref<GameEntity>> pickedGameEntities;

    DESCRIBE(PlayerObjectsPicker, Component, (handRightPicker, handLeftPicker),
        (DropAll, HasAction, PickedGameEntities))
};

}
