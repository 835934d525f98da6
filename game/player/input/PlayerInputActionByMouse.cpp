/*
 * Once a frame this decides whether the mouse moves one of his limbs, his head or the man himself,
 * and gives that input control. FindHovered names what lies under the pointer, ChooseInput turns
 * press, drag and release into activeInput, and SwitchInputs tells the parts who has control. A
 * limb that loses control stays in released while ReachesOn holds, so that it can still get to its
 * thing. The walking itself is left to moveInput and its playerInput. A second component marks the
 * place he was sent to.
 */
#include "game/player/input/PlayerInputActionByMouse.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/DebugLines.h"
#include "engine/system/Device.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/input/Vinput.h"
#include "framework/motion/shapes/BezierPath.h"
#include "game/entities/GameEntity.h"
#include "game/flow/GameSceneController.h"
#include "game/player/Player.h"
#include "game/player/input/PlayerInputDriveCar.h"
#include "game/player/limbs/PlayerRigidbodyAttractToDirInput.h"

namespace game {

static bool IsOnHim(Vec2 mouse)
{
    const Camera* camera = Camera::Main();
    const Ray ray = camera ? camera->ScreenRay(mouse) : Ray{};
    const Hit hit = camera ? Physics::Raycast(ray.origin, ray.direction) : Hit{};
    return hit && hit.collider->GetAbove<Player>();
}

bool PlayerInputActionByMouse::BothHandsHavePickedSameEntity() const
{
    return handLeftInput.PickedGameEntity() &&
        handLeftInput.PickedGameEntity() == handRightInput.PickedGameEntity();
}

void PlayerInputActionByMouse::OnCreate()
{
    handRightInput.MySettings(&handInputSettings);
    handLeftInput.MySettings(&handInputSettings);
}

void PlayerInputActionByMouse::OnEnable()
{
    SwitchInputs(nullptr);
    const PlayerInputDriveCar* walking = moveInput.playerInput;
    // OnDisable removes these again. The Teleported subscription below stays, so it is made only
    // while no crawler is known yet; otherwise each enabling would add another.
    for (const HandInput* hand : {&handRightInput, &handLeftInput})
        for (PlayerRigidbodyAttractToDirInput* input : hand->attractInputs)
            if (input)
                input->InVain.Add(this, &PlayerInputActionByMouse::ShowInVain);
    // What the player pointed at lies where he was, not where he is now. He may get elsewhere during a pause.
    if (!crawler && (crawler = walking && walking->walker ? walking->walker->Crawler() : nullptr))
        crawler->Teleported.Add(this, &PlayerInputActionByMouse::OnTeleported);
}

void PlayerInputActionByMouse::LetGo()
{
    activeInput = mouseHoverInput = nullptr;
    released = draggable = nullptr;
    SwitchInputs(nullptr);
}

void PlayerInputActionByMouse::StartAfresh()
{
    LetGo();
    if (moveInput.playerInput)
        moveInput.playerInput->StartAfresh();
}

void PlayerInputActionByMouse::OnDrawGuides(bool isPicked)
{
    for (const RigidbodyButtonInput* input : AllRigidbodyButtonInputs())
        if (isPicked && input->HasRigidbody())
            DebugLines::Sphere(input->AverageRigidbodyPosition(), input->clickRadius, Color::Green);
}

void PlayerInputActionByMouse::OnDisable()
{
    for (const HandInput* hand : {&handRightInput, &handLeftInput})
        for (PlayerRigidbodyAttractToDirInput* input : hand->attractInputs)
            if (input)
                input->InVain.Remove(this, &PlayerInputActionByMouse::ShowInVain);
    // A pause keeps the place he was sent to, so he can go on afterwards. In any other case that
    // is forgotten too.
    GameSceneController::IsPaused() ? LetGo() : StartAfresh();
    for (RigidbodyButtonInput* part : AllRigidbodyButtonInputs())
        part->SetIsHighlighted(false);
}

void PlayerInputActionByMouse::OnFrame()
{
    // The reachOnTime of a released hand counts from the end of his walk, not from the release, so
    // a long way doesn't use it up.
    if (released && moveInput.playerInput && moveInput.playerInput->IsFollowingHand())
        releaseTime = Time::Now(); // He isn't there yet.
    ShowWhatIsInVain();
    if (released && !ReachesOn()) {
        released = nullptr;
        // ActiveInput spared this limb, so it still has control. With nobody spared, SwitchInputs
        // takes it back.
        SwitchInputs(nullptr);
    }
    mouseHoverInput = FindHovered();
    if (Input::MouseDown(0))
        pointer.Forget();
    pointer.Watch(Input::MouseHeld(0) || Input::MouseUp(0));
    ChooseInput();
    // The mouse button is up by now, so the limb's own button is held down for it to go on
    // reaching.
    if (ReachesOn())
        Vinput::SetButton(released->overrideButtonName, true);
    moveInput.Update(activeInput == &moveInput);
    // Still set with the button up, draggable means a press beside a limb that came to neither a
    // drag nor a click. It is then taken as meant for the ground.
    if (!Input::MouseHeld(0) && std::exchange(draggable, nullptr))
        moveInput.GoToPointer();
    UpdateAxes();
    headInput.Update(activeInput == &headInput && Input::MouseHeld(0), Time::Delta());
    for (RigidbodyButtonInput* part : AllRigidbodyButtonInputs())
        part->SetIsHighlighted(part == mouseHoverInput && !Input::MouseHeld(0));
    if (cancelActionButtonAsset && Vinput::GetButtonDown(cancelActionButtonAsset->vinputName))
        Cancel();
}

void PlayerInputActionByMouse::ChooseInput()
{
    // The last frame's length is taken off the time since the press. With the button down at 10.00
    // and its release seen at 10.34 after a frame of 0.05, 0.29 is left, and it is still a click.
    constexpr float click = 0.3f;
    // The button has come up at some time since the last frame.
    const bool isClick = !pointer.HasDragged() && Time::Now() - Time::Delta() - pressTime <= click;
    if (Input::MouseDown(0))
        moveInput.BeginClick(Input::MousePosition());
    // With nothing hovered the mouse has no say, and activeInput becomes null. A press on a part
    // gives it control at once, but beside a limb nothing is active until it is known whether a
    // drag is meant.
    if (!mouseHoverInput || Input::MouseDown(0)) {
        draggable = mouseHoverInput == &moveInput ? FindDraggable() : nullptr;
        pressTime = Time::Now();
        ActiveInput(draggable ? nullptr : mouseHoverInput);
    } else if (draggable && Input::MouseHeld(0)) {
        // Moved or held for too long, the press is a drag, and the limb takes over.
        if (!isClick)
            ActiveInput(std::exchange(draggable, nullptr));
    } else if (Input::MouseUp(0) && isClick && !(ActiveLimb() && ActiveLimb()->IsForClicks())) {
        Click();
    } else if (Input::MouseUp(0) || (!activeInput && !Input::MouseHeld(0)) || IsHeadDragged()) {
        // ActiveInput turns the limb that was active into the released one, so letting go of the
        // button over a thing lets the hand reach on.
        ActiveInput(&moveInput);
    }
}

RigidbodyAttractInput* PlayerInputActionByMouse::FindDraggable()
{
    const Vec2 mouse = Input::MousePosition();
    RigidbodyAttractInput* nearest = nullptr;
    // This is a share of dragRadius, not a distance, so limbs with unlike radii can be compared. A
    // hand at 0.2 with radius 0.4 has 0.5; a foot at 0.15 with radius 0.2 would then have to be
    // within 0.1 and loses, though it is nearer.
    float farthest = 1;
    for (RigidbodyAttractInput* limb : {static_cast<RigidbodyAttractInput*>(&handRightInput),
             static_cast<RigidbodyAttractInput*>(&handLeftInput), &footRightInput, &footLeftInput})
    {
        const float distance = limb->GetRigidbodyWorldDistanceToMouse(mouse);
        if (distance < limb->dragRadius * farthest) {
            farthest = distance / limb->dragRadius;
            nearest = limb;
        }
    }
    if (nearest || !IsOnHim(mouse))
        return nearest;
    // His body may hide both hands.
    return handRightInput.GetRigidbodyWorldDistanceToMouse(mouse) <
            handLeftInput.GetRigidbodyWorldDistanceToMouse(mouse)
        ? &handRightInput
        : &handLeftInput;
}

bool PlayerInputActionByMouse::IsGroundPressed() const
{
    return Input::MouseHeld(0) && (activeInput == &moveInput || draggable);
}

void PlayerInputActionByMouse::Click()
{
    // Elsewhere the press has sent him, but for his face. His cap only hides what lies behind.
    const bool isOnLimb = ActiveLimb() || draggable ||
        (activeInput == &headInput && !headInput.IsOnFace(Input::MousePosition()));
    // isOnLimb had to be read first, as these lines overwrite activeInput and draggable.
    ActiveInput(&moveInput);
    // A click is no reach, so the limb that ActiveInput has just spared loses its control as well.
    released = draggable = nullptr;
    SwitchInputs(nullptr);
    if (!moveInput.EndClick() && isOnLimb)
        moveInput.GoToPointer();
}

void PlayerInputActionByMouse::MeanGround()
{
    pressTime = -Unlimited; // No click any more.
    draggable = nullptr;
    ActiveInput(&moveInput);
}

// Held, his head makes him nod off, and it sinks away from the pointer. Dragged, it leads him there.
bool PlayerInputActionByMouse::IsHeadDragged() const
{
    return activeInput == &headInput && headInput.GetNearStrength(Input::MousePosition()) <= 0 &&
        pointer.HasDragged();
}

InputByMouseState* PlayerInputActionByMouse::FindHovered()
{
    // The detector hears of a click only later in the frame.
    const bool isMouse = HasFeature(InputMethodDetector::CurrentInput(), InputMethodFeature::UseMouse) ||
        (Input::MouseDown(0) && Input::Touches().empty());
    // Once used, the mouse keeps its say when the input method changes, until IsToldOtherwise
    // reports steering, charging or a cancel.
    usesMouse = isMouse || (usesMouse && moveInput.playerInput && !moveInput.playerInput->IsToldOtherwise());
    if (Device::Kind() != DeviceKind::Desktop || !Input::MousePresent() || !usesMouse)
        return nullptr;
    if (!isMouse) // The pointer may lie anywhere.
        return &moveInput;
    // The ground is the answer unless an enabled part has a strength above 0. At equal strength
    // the earlier in the list wins: hands, then feet, then head.
    InputByMouseState* hovered = &moveInput;
    float best = 0;
    for (RigidbodyButtonInput* part : AllRigidbodyButtonInputs())
        if (const float strength = part->GetNearStrength(Input::MousePosition());
            part->Enabled() && strength > best) {
            best = strength;
            hovered = part;
        }
    return hovered;
}

void PlayerInputActionByMouse::ActiveInput(InputByMouseState* value)
{
    if (value == activeInput)
        return;
    // Read before activeInput is overwritten. It is null if the ground or the head was active, and
    // then nobody is spared.
    released = ActiveLimb();
    releaseTime = Time::Now();
    activeInput = value;
    SwitchInputs(released);
}

bool PlayerInputActionByMouse::ReachesOn() const
{
    // With reachOnTime 1 and a release at 5.0, a limb that points at a thing reaches on at 5.9
    // regardless, but at 6.1 only while it is still getting nearer. A new press ends it at once.
    return released && released->PointedGameEntity() && !Input::MouseHeld(0) &&
        (Time::Now() - releaseTime < reachOnTime || released->IsGettingNearer(reachOnTime));
}

void PlayerInputActionByMouse::ShowWhatIsInVain()
{
    constexpr float seconds = 1.2f;
    if (!inVainSign)
        return;
    const auto* hand = dynamic_cast<const HandInput*>(released ? released : ActiveLimb());
    GameEntity* thing = hand ? hand->PointedGameEntity() : nullptr;
    const bool isOnHisWay = moveInput.playerInput && moveInput.playerInput->IsFollowingHand();
    if (thing && !isOnHisWay && !hand->IsGettingNearer(reachOnTime))
        ShowInVain(thing);
    inVainSign->IsStateIn(Time::Now() - inVainTime < seconds);
}

void PlayerInputActionByMouse::ShowInVain(GameEntity* thing)
{
    constexpr float above = 0.2f;
    const Bounds box = thing->GetBoundsSafely();
    if (inVainSign)
        inVainSign->transform->Position(box.center + Vec3::Up * (box.extents.y + above));
    inVainTime = Time::Now();
}

bool PlayerInputActionByMouse::IsControlled(const InputByMouseState* input) const
{
    const auto isHand = [this](const InputByMouseState* one) {
        return one == &handRightInput || one == &handLeftInput;
    };
    // With two-handed use on, the hand that isn't active is controlled as well while both hold the
    // same thing, so they can move it together.
    return input == activeInput ||
        (handInputSettings.twoHandedEnabled && isHand(input) && isHand(activeInput) &&
            BothHandsHavePickedSameEntity());
}

void PlayerInputActionByMouse::SwitchInputs(const InputByMouseState* spared)
{
    moveInput.SetControlByMouse(IsControlled(&moveInput));
    for (RigidbodyButtonInput* part : AllRigidbodyButtonInputs())
        if (part != spared)
            part->SetControlByMouse(IsControlled(part));
}

void PlayerInputActionByMouse::UpdateAxes()
{
    RigidbodyAttractInput* limb = ActiveLimb();
    Vec2 axes;
    if (limb && (Input::MouseHeld(0) || Input::MouseHeld(1)))
        axes = limb->GetAxis(mouseDirStrengthRadiusRange, Input::MousePosition(), Input::MouseMovement());
    for (const auto& [axis, value] :
        {std::pair{horizontalOverride.Get(), axes.x}, {verticalOverride.Get(), axes.y}})
        if (axis) {
            axis->Enabled(limb);
            axis->AxisValue(value);
        }
}

void PlayerInputActionByMouse::Cancel()
{
    // ChooseInput leaves activeInput null when nothing is hovered, so this one check covers
    // mouseHoverInput too.
    bool success = activeInput && (mouseHoverInput->CancelAction() || activeInput->CancelAction());
    if (!success) {
        const float left = handLeftInput.GetRigidbodyWorldDistanceToMouse(Input::MousePosition());
        const float right = handRightInput.GetRigidbodyWorldDistanceToMouse(Input::MousePosition());
        if (logInfo)
            Log::Info(this, "Hand L distance = {0:f2}, Hand R distance = {1:f2}, Near hand = {2}", left,
                right, left < right ? "Hand L" : "Hand R");
        success = left < right ? handLeftInput.CancelAction() || handRightInput.CancelAction()
                               : handRightInput.CancelAction() || handLeftInput.CancelAction();
    }
    if (logInfo)
        Log::Info(this, "Cancel success = {0}", success);
}

/// Shows the point that the man was sent to, and a bow from him to it.
class PlayerMoveInputMouseTargetPositionVisualizer : public Component
{
public:
    Ref<TransitionManager> targetPointTransition;
    Ref<BezierPathOfTransformPoints> linePath;
    Ref<Transform> lineMidPoint;
    float lineMinDistance = 0.8f;
    Ref<PlayerInputDriveCar> playerInput;

    void OnFrame() override
    {
        const bool isShown = playerInput && playerInput->MouseTargetPositionEnabled();
        if (targetPointTransition) {
            targetPointTransition->IsStateIn(isShown);
            if (isShown)
                targetPointTransition->transform->Position(playerInput->MouseTargetPosition());
        }
        // BendLine relies on isShown for a playerInput that isn't null, so the order counts.
        if (linePath)
            linePath->object->Active(isShown && BendLine());
    }

private:
    /// False if there is no line worth showing.
    bool BendLine() const
    {
        const std::vector<Ref<Transform>>& points = linePath->transformPoints;
        if (points.size() < 2 || !points.front() || !points.back())
            return false;
        const Vec3 start = points.front()->Position();
        const float length = Distance(start, points.back()->Position());
        // With 2 from end to end, the middle lies 1 ahead of the start in the direction he faces,
        // so the line leaves him forwards and then bends towards the point.
        if (lineMidPoint && playerInput->walker)
            lineMidPoint->Position(start + playerInput->walker->Crawler()->DirForward() * (length / 2));
        return length >= lineMinDistance;
    }

    DESCRIBE(PlayerMoveInputMouseTargetPositionVisualizer, Component,
        (targetPointTransition, linePath, lineMidPoint, lineMinDistance, playerInput))
};

}
