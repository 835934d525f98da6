#pragma once
#include "game/player/PlayerFinder.h"
#include "game/player/actions/PlayerFocusStrength.h"
#include "game/player/limbs/RigidbodyAttractToDir.h"

namespace game {

/// Lets the player move one of the man's hands: he holds its button and points with the stick.
class PlayerRigidbodyAttractToDirInput : public Component
{
public:
    static constexpr int runOrder = -10;

    Ref<RigidbodyAttractToDir> attractToDir;
    bool attractOnHasInput = true;
    std::string attractButtonName = "Pick";
    bool holdAttractButtonToInputDir = true;
    std::string horizontalAxisName = "Horizontal", verticalAxisName = "Vertical";
    PlayerFocusStrengthUpdater focusStrengthUpdater;
    Ref<BoolBehaviour> hasInput; ///< Shows it to others.
    PlayerFinder playerFinder;

    bool HasInput() const { return isInput; }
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
    bool isInput = false;
    float lastInputTime = 0, lastWalkTime = 0;

    DESCRIBE(PlayerRigidbodyAttractToDirInput, Component,
        (attractToDir, attractOnHasInput, attractButtonName, holdAttractButtonToInputDir, horizontalAxisName,
            verticalAxisName, focusStrengthUpdater, hasInput, playerFinder),
        ((void(bool))HasInput, OverrideButtonName))
};

}
