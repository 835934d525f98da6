#pragma once
#include "game/player/PlayerFinder.h"
#include "game/player/hands/RigidbodyAttacherAttachTrigger.h"

namespace game {

class PlayerFocusStrength;

/// Lets the player grab by holding a button, and let go by tapping it.
class RigidbodyAttacherInput : public Component
{
public:
    using BasicEventHandler = Event<RigidbodyAttacherInput*>;

    Ref<RigidbodyAttacher> attacher;
    std::string buttonName = "Pick";
    Ref<PlayerFocusStrength> focusStrength; ///< Nothing is grabbed before it is full.
    std::vector<std::string> cancelAttachAxisNames{"Horizontal", "Vertical"};
    std::string detachButtonName;
    bool detachByTap = true;
    float detachTapMaxDelay = 0.3f;
    PlayerFinder playerFinder;

    BasicEventHandler DetachedByInput;

    const std::string& ButtonName() const
    {
        return overrideButtonName.empty() ? buttonName : overrideButtonName;
    }
    /// Goes before the other name; empty for none.
    const std::string& OverrideButtonName() const { return overrideButtonName; }
    void OverrideButtonName(const std::string& value) { overrideButtonName = value; }
    RigidbodyAttacherAttachTrigger* AttachTrigger() const { return triggerGetter.GetComponent(attacher); }
    Player* MyPlayer() { return playerFinder.Find(transform); }

    void OnFrame() override;
    void OnDisable() override;

private:
    RigidbodyAttacherAttachTrigger::ActionType WantedAction(int playerId) const;
    bool WantsToDetach(int playerId) const;
    /// What is on its way onto a table comes to stand there before he lets go of it.
    bool SetsDownFirst() const;
    void LetGo();

    mutable ComponentGetter<RigidbodyAttacherAttachTrigger> triggerGetter;
    std::string overrideButtonName;
    float lastButtonDownTime = -Unlimited, lastEmptyTime = -Unlimited;
    std::optional<float> letsGoSince;

    DESCRIBE(RigidbodyAttacherInput, Component,
        (attacher, buttonName, focusStrength, cancelAttachAxisNames, detachButtonName, detachByTap,
            detachTapMaxDelay, playerFinder),
        ((void(const std::string&))OverrideButtonName, AttachTrigger))
};

}
