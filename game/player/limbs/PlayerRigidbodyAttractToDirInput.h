#pragma once
#include "framework/RunOrder.h"
#include "game/player/PlayerFinder.h"
#include "game/player/actions/PlayerFocusStrength.h"
#include "game/player/limbs/RigidbodyAttractToDir.h"

namespace game {

/// Lets the player move one of the man's hands: he holds its button and points with the stick.
class PlayerRigidbodyAttractToDirInput : public Component
{
public:
    static constexpr int runOrder = RunOrder::limbWishes;

    Ref<RigidbodyAttractToDir> attractToDir;
    bool attractOnHasInput = true;
    std::string attractButtonName = "Pick";
    bool holdAttractButtonToInputDir = true;
    std::string horizontalAxisName = "Horizontal", verticalAxisName = "Vertical";
    PlayerFocusStrengthUpdater focusStrengthUpdater;
    Ref<BoolBehaviour> hasInput; ///< Without it he has no use of the hand.
    bool logInfo = false;
    PlayerFinder playerFinder;

    bool HasInput() const { return BoolBehaviour::Get(hasInput, false); }
    void HasInput(bool value);
    Player* MyPlayer() const { return player; }
    const std::string& AttractButtonName() const
    {
        return overrideButtonName.empty() ? attractButtonName : overrideButtonName;
    }
    /// Goes before the other name; empty for none.
    void OverrideButtonName(std::string value) { overrideButtonName = std::move(value); }
    bool AttractButton() const;
    bool HasWalkedAfterHandInput() const { return lastInputTime < lastWalkTime; }

    void OnFrame() override;
    void OnDisable() override;

private:
    void Rest();

    Ref<Player> player;
    std::string overrideButtonName;
    float lastInputTime = 0, lastWalkTime = 0;

    DESCRIBE(PlayerRigidbodyAttractToDirInput, Component,
        (attractToDir, attractOnHasInput, attractButtonName, holdAttractButtonToInputDir, horizontalAxisName,
            verticalAxisName, focusStrengthUpdater, hasInput, logInfo, playerFinder),
        ((void(bool))HasInput, OverrideButtonName))
};

}
