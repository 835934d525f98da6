// Lets a developer drive any walker by hand.
#include "engine/input/Input.h"
#include "engine/rendering/Camera.h"
#include "framework/input/InputMethodDetector.h"
#include "game/locomotion/walker/StickyWalkerScreenDirTurner.h"

namespace game {

/// Toolbox: Drives a walker like a tank, by six keys.
class StickyWalkerTestInput : public Component
{
public:
    Ref<StickyWalker> stickyWalker;
    KeyCode forwardKey = KeyCode::W, backKey = KeyCode::S;
    KeyCode turnLeftKey = KeyCode::A, turnRightKey = KeyCode::D;
    KeyCode sideRightSideKey = KeyCode::E, sideLeftKey = KeyCode::Q;
    // Where they aren't 0 they stand in for the keys.
    Vec2 continuesDirStrength;
    float continueseTurnStrength = 0;

    void OnFrame() override
    {
        if (!stickyWalker)
            return;
        // All three strengths are written in each frame, as 0 when no key is held, so what others
        // set on this walker before is overwritten.
        stickyWalker->ForwardStrength(Strength(continuesDirStrength.y, forwardKey, backKey));
        stickyWalker->SidewardStrength(Strength(continuesDirStrength.x, sideRightSideKey, sideLeftKey));
        stickyWalker->TurnStrength(Strength(continueseTurnStrength, turnRightKey, turnLeftKey));
    }

private:
    static float Strength(float fixed, KeyCode more, KeyCode less)
    {
        // Both keys together cancel out to 0. A fixed value is passed on as it is, without being
        // limited to the range from -1 to 1 that the keys give.
        return fixed != 0 ? fixed : float(Input::Held(more) - Input::Held(less));
    }

    DESCRIBE(StickyWalkerTestInput, Component,
        (stickyWalker, forwardKey, backKey, turnLeftKey, turnRightKey, sideRightSideKey, sideLeftKey,
            continuesDirStrength, continueseTurnStrength))
};

/// Toolbox: Drives a walker toward where the stick or the mouse points on the screen.
class StickyWalkerTestInputScreenDir : public Component
{
public:
    // Where the forward strength comes from: how far the stick leans, or a button that gives
    // either 0 or 1.
    enum class MoveInputSource
    {
        DirMagnitude = 0,
        InputButton = 1
    };

    Ref<StickyWalkerScreenDirTurner> screenDirTurner;
    Ref<StickyWalker> walker;
    bool mouseButtonDownToTurn = true;
    float changeDirMinInput = 0.8f; ///< A stick that leans less doesn't turn it.
    MoveInputSource moveInputSource = MoveInputSource::DirMagnitude;
    std::string moveInputButtonName = "Dash";
    float thresholdDeltaFacingAngleToStopMove = 150; ///< Facing farther away it turns on the spot.

    void OnFrame() override
    {
        if (!walker || !screenDirTurner)
            return;
        const Vec2 stick{Input::Axis("Horizontal"), Input::Axis("Vertical")};
        const InputMethod method = InputMethodDetector::CurrentInput();
        // The mouse is asked about first, so a method that uses it points on the screen even if it
        // has keys as well.
        if (HasFeature(method, InputMethodFeature::UseMouse)) {
            screenDirTurner->ScreenDirInput(TowardMouse());
        } else if (method == InputMethod::Keyboard) {
            // Clears the pointed direction, so that the turner has none to follow while the
            // horizontal axis turns the walker directly.
            screenDirTurner->ScreenDirInput({});
            walker->TurnStrength(stick.x);
        } else {
            // Keeps the direction but stretches the range above the minimum: with 0.8, a lean of
            // 0.8 gives 0, 0.9 gives 0.5 and 1 gives 1.
            screenDirTurner->ScreenDirInput(
                stick.Normalized() * InverseLerp(changeDirMinInput, 1, stick.Length()));
        }
        // A length has no sign, so a stick pulled down asks to go forward too, toward where it
        // points. A corner at {1, 1} would give 1.41 and is cut to 1.
        const float wish = moveInputSource == MoveInputSource::InputButton
            ? float(Input::Button(moveInputButtonName))
            : std::min(stick.Length(), 1.0f);
        // With the default of 150, a walker that is 160 degrees off gets 0 and one that is 140 off
        // gets the full wish.
        walker->ForwardStrength(
            screenDirTurner->WalkerDirAngleToScreenDir() <= thresholdDeltaFacingAngleToStopMove ? wish : 0);
    }

private:
    Vec2 TowardMouse() const
    {
        // No direction at all without a main camera, or while the left button is needed but not
        // held.
        if (!Camera::Main() || (mouseButtonDownToTurn && !Input::MouseHeld(0)))
            return {};
        const Vec2 mouse = Input::MousePosition();
        // Both points are places on the screen, so the difference leads from the walker to the
        // mouse.
        return (Vec3{mouse.x, mouse.y, 0} - Camera::Main()->WorldToScreen(walker->transform->Position()))
            .Normalized()
            .XY();
    }

    DESCRIBE(StickyWalkerTestInputScreenDir, Component,
        (screenDirTurner, walker, mouseButtonDownToTurn, changeDirMinInput, moveInputSource,
            moveInputButtonName, thresholdDeltaFacingAngleToStopMove))
};
DESCRIBE_ENUM(StickyWalkerTestInputScreenDir::MoveInputSource, DirMagnitude, InputButton)

}
