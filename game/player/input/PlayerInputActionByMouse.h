#pragma once
#include "game/locomotion/crawlers/Crawler.h"
#include "game/player/input/MouseInputStates.h"
#include "game/player/limbs/PointerWatch.h"

namespace game {

/// Lets the mouse alone play: a click on the ground sends him there, and his limbs are dragged about.
class PlayerInputActionByMouse : public Component
{
public:
    /// What it asks of its overrides counts in the same frame.
    static constexpr int runOrder = RunOrder::inputOverrides - 1;

    MoveInput moveInput;
    HandInput::Settings handInputSettings;
    HandInput handRightInput, handLeftInput;
    RigidbodyAttractInput footRightInput, footLeftInput;
    InputByLongPressRigidbody headInput;
    ClampRangeFloat mouseDirStrengthRadiusRange{
        {0.15f, 0.3f}}; ///< From the limb to the pointer: no pull, to full.
    /// Let go of over a thing, a hand goes on reaching for it for so long.
    float reachOnTime = 1;
    Ref<TransitionManager> inVainSign; ///< Shown over what a hand was dragged to, if he can't get it.
    Ref<VinputAxisOverride> horizontalOverride, verticalOverride;
    Ref<VinputActionAsset> cancelActionButtonAsset;
    bool logInfo = false;

    InputByMouseState* ActiveInput() const { return activeInput; }
    InputByMouseState* MouseHoverInput() const { return mouseHoverInput; }
    bool BothHandsHavePickedSameEntity() const;
    /// Also beside a limb, while it isn't known yet which of them is meant.
    bool IsGroundPressed() const;
    /// Whatever limb lies near the pointer.
    void MeanGround();

    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnDrawGuides(bool isPicked) override;

private:
    std::array<RigidbodyButtonInput*, 5> AllRigidbodyButtonInputs()
    {
        return {&handRightInput, &handLeftInput, &footRightInput, &footLeftInput, &headInput};
    }
    RigidbodyAttractInput* ActiveLimb() const { return dynamic_cast<RigidbodyAttractInput*>(activeInput); }
    InputByMouseState* FindHovered();
    /// That a drag from here would take.
    RigidbodyAttractInput* FindDraggable();
    void ChooseInput();
    /// It means what lies there rather than a limb.
    void Click();
    bool IsHeadDragged() const;
    void ActiveInput(InputByMouseState* value);
    bool IsControlled(const InputByMouseState* input) const;
    void SwitchInputs(const InputByMouseState* spared);
    /// Of what the mouse holds, until it is pressed anew.
    void LetGo();
    /// Forgets where he was sent, too.
    void StartAfresh();
    void OnTeleported(Crawler*, Vec3, Quat) { StartAfresh(); }
    bool ReachesOn() const;
    void ShowWhatIsInVain();
    void ShowInVain(GameEntity* thing);
    void UpdateAxes();
    void Cancel();

    InputByMouseState *activeInput = nullptr, *mouseHoverInput = nullptr;
    Ref<Crawler> crawler;
    /// This limb keeps the mouse's button to see it come up, and until it has got what it was dragged to.
    RigidbodyAttractInput* released = nullptr;
    float releaseTime = 0, inVainTime = -Unlimited;
    /// The press means it if it becomes a drag, and what lies under the pointer if it is a click.
    RigidbodyAttractInput* draggable = nullptr;
    float pressTime = 0;
    PointerWatch pointer;
    bool usesMouse = false; ///< Until a key or a button is for him, and not for a menu or the camera.

    DESCRIBE(PlayerInputActionByMouse, Component,
        (moveInput, handInputSettings, handRightInput, handLeftInput, footRightInput, footLeftInput,
            headInput, mouseDirStrengthRadiusRange, reachOnTime, inVainSign, horizontalOverride,
            verticalOverride, cancelActionButtonAsset, logInfo),
        (BothHandsHavePickedSameEntity))
};

}
