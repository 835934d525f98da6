/*
 * Turns axes, buttons, mouse and fingers into calls on a PropPlacer, once a frame. OnFrame turns
 * first, drops a lock that no longer fits, and, while something is previewed, steps between
 * things, moves the placer and runs an action last, so that a press acts on this frame's position.
 * The ways to aim meet in the placer's locked entity: pointing, stepping and offering set it, the
 * stick clears it. The remembered pointer decides when the mouse may take over from such a choice,
 * and where the thing returns to once the pointer reaches a button.
 */
#include "engine/input/Input.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/events/EventSystem.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/input/Vinput.h"
#include "framework/input/VinputAction.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/maths/MathAddons.h"
#include "game/camera/sight/Scenery.h"
#include "game/common/ui/ScreenRects.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/decoration/placer/PropPlacerPositioner.h"
#include "game/decoration/tools/DecoToolForGameEntity.h"
#include "game/entities/GameEntityAgent.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/DecoUI.h"
#include "game/flow/StoryGameUiLocator.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/preparer/GameMissionPreparer.h"

namespace game {

/// Lets the player move, turn, place and put back what the placer holds.
class PropPlacerInput : public Component
{
public:
    /// The placer goes where it is told in the same frame.
    static constexpr int runOrder = -1;

    /// Makes a whole step of a tap that was too short to reach the next one.
    class SmallRotationSnapper
    {
    public:
        // Call it before the first Update of a turn: Snap compares with the snapped angle from
        // here to see whether the turn has already reached another step.
        void OnRotationStarted(float angleSnapped)
        {
            rotateStartAngleSnapped = angleSnapped;
            totalRotateAngle = 0;
        }

        // Adds signed amounts, so turning back cancels out: 10 and then -10 leave 0, which Snap
        // doesn't take for a tap.
        void Update(float deltaAngle) { totalRotateAngle += deltaAngle; }

        // Gives the angle to set when the turn ends. With a snapAngle of 45, a start snapped at 90
        // and a turn of 10 that still snaps to 90, it gives 135; a turn of -10 gives 45. If the
        // snapped angle has already changed, or the turn came to 45 or more, currentAngle comes
        // back as it is.
        float Snap(float currentAngle, float currentAngleSnapped, float snapAngle, bool logInfo) const
        {
            // Both axes are snapped when a turn ends, so the one that didn't move has a total of 0
            // and must keep its angle.
            const bool isTap = totalRotateAngle != 0 && std::abs(totalRotateAngle) < snapAngle;
            if (!isTap || DeltaAngle(currentAngleSnapped, rotateStartAngleSnapped) != 0)
                return currentAngle;
            const float startAngle = currentAngle - totalRotateAngle;
            // Starts from the snapped angle, not the raw one, so that the result lies exactly one
            // step further in the direction of the turn.
            const float snapped = currentAngleSnapped + std::copysign(snapAngle, totalRotateAngle);
            if (logInfo) {
                Log::Info({},
                    "Before snap: snapSteps = {0}, startAngle = {1}, rotateStartAngleSnapped = {2}, "
                    "currentAngle ={3}, totalRotateAngle = {4}, currentAngleSnapped = {5}",
                    startAngle / snapAngle, startAngle, rotateStartAngleSnapped, currentAngle,
                    totalRotateAngle, currentAngleSnapped);
                Log::Info({}, "After snap: snapSteps = {0}, snappedAngle = {1}",
                    RoundToInt(snapped / snapAngle), snapped);
            }
            return snapped;
        }

    private:
        float rotateStartAngleSnapped = 0, totalRotateAngle = 0;
    };

    Ref<PropPlacer> propPlacer;
    // Change of angle in a second at full axis: at 120, a frame of 0.02 s turns by 2.4.
    float rotateSpeed = 120;
    // Goes by how far the stick is pushed; at the full 0.2 it takes five seconds to cross the
    // height of the picture.
    Curve inputToMoveViewportSpeed{{0, 0}, {1, 0.2f}}; ///< Heights of the picture in a second.
    // In unscaled seconds; zero or less switches the wait off.
    float actionMinInterval = 0.1f;
    // Empty means that no action of the UI moves the placer to the middle.
    std::vector<DecoUI::ActionType> resetToCenterOnDecoUiActions;
    std::string moveVinputHorizontalAxisName = "PropHorizontal";
    std::string moveVinputVerticalAxisName = "PropVertical";
    std::string yawAxisName = "PropRotateHorizontal";
    std::string pitchAxisName = "PropRotateVertical";
    std::string pitchModifierButtonName = "PropRotateVerticalModifier"; ///< While held, the yaw axis tips it.
    Ref<VinputActionAsset> placeAction, cancelAction, interactAction;
    // Lead a tool from thing to thing.
    std::string previousThingButtonName = "PreviousCandidate", nextThingButtonName = "NextCandidate";
    // Raised after a step has locked the placer to its new thing.
    BoundEvent<> onNextThing;
    bool noInputOnTimeFrozen = true;
    // Also holds last frame's state for UpdateAngle, which finds the start and the end of a turn
    // by it.
    Ref<BoolBehaviour> hasRotateInput;
    bool logInfo = false;

    bool CanDoActionNow() const;
    bool HasRotateInput() const { return BoolBehaviour::Get(hasRotateInput, false); }
    void HasRotateInput(bool value) { NumberBehaviour::Set(hasRotateInput, value, object); }
    void UpdateLastActionTime() { lastActionTime = Time::UnscaledNow(); }

    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override { subscriptions = {}; }

private:
    Vec2 ReadRotation();
    void UpdateAngle();
    float SecondAngle() const
    {
        return secondaryRotationByRoll ? propPlacer->RollAngle() : propPlacer->PitchAngle();
    }
    float SecondAngleSnapped() const
    {
        return secondaryRotationByRoll ? propPlacer->RollAngleSnapped() : propPlacer->PitchAngleSnapped();
    }
    void SecondAngle(float value)
    {
        secondaryRotationByRoll ? propPlacer->RollAngle(value) : propPlacer->PitchAngle(value);
    }
    void StepFromThingToThing();
    /// Whoever has just taken a sticker, or comes into a room with it, begins on something that it does
    /// something to.
    Routine OfferThing();
    void UpdateViewportPosition();
    void PointByMouse();
    void RememberWhatIsMeant(Vec2 pointer);
    void PointAt(Vec2 screenPoint);
    void UpdateActionInput();
    void OnTargetChanged();
    void OnDecoUiActionChanged(DecoUI::ActionType action);

    // The first is for the placer's target, the second for the UI's action; either stays empty if
    // its source is missing in OnEnable.
    std::array<EventToken, 2> subscriptions;
    // Stays while the placer is empty, so that taking the same merchandise again keeps its
    // rotation.
    Ref<Merchandise> lastMerchandise;
    // The room of the last previewing frame; a change of room while nothing is previewed is
    // noticed when previewing begins again.
    Ref<Room> room;
    float lastActionTime = 0;
    std::optional<Vec2> leftByFinger; ///< A finger drags the mouse along, and may have left it on a button.
    // Follows the mouse over buttons too, unlike lastPointer.
    Vec2 lastMouse;
    std::optional<Vec2> lastPointer; ///< Where it points at the room.
    std::optional<Vec2> lastRest;    ///< Where the pointer last stood still, while it shows the way.
    float lastMovementTime = 0;
    Ref<GameEntity> lastUsable; ///< Below the pointer, for a tool.
    float lastUsableTime = 0;   ///< Since when.
    Ref<GameEntity> pointedAt;  ///< By way of its bubble.
    SmallRotationSnapper yawSmallRotationSnapper, pitchSmallRotationSnapper;
    // Keeps its value when there is nothing to rotate, so the snap that ends a turn still goes to
    // the axis that was turned.
    bool secondaryRotationByRoll = false;

    DESCRIBE(PropPlacerInput, Component,
        (propPlacer, rotateSpeed, inputToMoveViewportSpeed, actionMinInterval, resetToCenterOnDecoUiActions,
            moveVinputHorizontalAxisName, moveVinputVerticalAxisName, yawAxisName, pitchAxisName,
            pitchModifierButtonName, placeAction, cancelAction, interactAction, previousThingButtonName,
            nextThingButtonName, onNextThing, noInputOnTimeFrozen, hasRotateInput, logInfo),
        (UpdateLastActionTime, CanDoActionNow))
};

static bool IsPressed(const VinputActionAsset* action)
{
    // An action without an asset counts as not pressed.
    return action && Vinput::GetButtonDown(action->vinputName);
}

static bool UsesMouse()
{
    // Without a detector, a mouse that is present is enough.
    InputMethodDetector* detector = InputMethodDetector::Instance();
    return detector ? detector->CurrentInputMethodUseMouse() : Input::MousePresent();
}

static bool TakesClicks(SceneObject* object)
{
    // Things that react to the press alone count as buttons too.
    return Notifications::Nearest<ClickHandler>(object) || Notifications::Nearest<PointerDownHandler>(object);
}

/// Who could play the role that is being cast, where something else lies before it.
static GameEntity* FindHiddenCandidate(Vec2 screenPoint)
{
    const GameMissionPreparer* preparer = GameMissionPreparer::InScene();
    const GameMissionPreparer::Info role = preparer ? preparer->PreparingInfo() : nullptr;
    const PropPlacer& placer = *PropPlacer::Instance();
    // If the placer can already place without a lock, what lies there will do and no candidate is
    // looked for. With a lock the search goes on, since the lock itself may be why it can place;
    // otherwise the candidate would be lost again in the next frame.
    if (!role || role->IsFreeChoice || (placer.CanPlace() && !placer.LockPositionEntity()))
        return nullptr;
    // Where the screen rectangles of several candidates overlap, the first in the list wins.
    for (GameEntity* thing : role->CandidateEntitiesInCurrentRoom())
        if (const auto seen = thing ? ScreenRects::Of(thing->GetCachedBoundsSafely()) : std::nullopt;
            seen && seen->Contains(screenPoint))
            return thing;
    return nullptr;
}

/// What the placer is locked to must be there, and is for tools.
static void ReleaseLock(PropPlacer& placer)
{
    const GameEntity* shown = placer.LockPositionEntity();
    // A prop on preview gives up its lock at once; a tool keeps it for as long as the thing is
    // active.
    const bool isProp = placer.IsPreviewing() && !DecoToolForGameEntity::InHand();
    if (shown && (isProp || !shown->object->ActiveInHierarchy()))
        placer.LockPositionEntity(nullptr);
}

// Compares the squared length, so axes shorter than 0.00001 count as let go.
static bool IsAtRest(Vec2 axes) { return axes.LengthSquared() < 1e-10f; }

void PropPlacerInput::OnEnable()
{
    if (propPlacer)
        subscriptions[0] =
            propPlacer->Target().Changed.Add([this](MerchandiseOrGameEntity*) { OnTargetChanged(); });
    if (DecoUI* ui = StoryGameUiLocator::DecoUI())
        subscriptions[1] = ui->ActionChanged.Add([this](DecoUI*, DecoUI::ActionType action,
                                                     DecoUI::ActionType) { OnDecoUiActionChanged(action); });
}

void PropPlacerInput::OnFrame()
{
    if (!propPlacer)
        return;
    // The press that lets time run again isn't meant for the placer.
    if (noInputOnTimeFrozen && Time::Scale() <= 0)
        return UpdateLastActionTime();
    // Remembers the spot in each frame with a touch, so that after the finger is lifted
    // UpdateViewportPosition can tell a mouse that hasn't moved since from one in use.
    if (!Input::Touches().empty())
        leftByFinger = Input::MousePosition();
    // Comes before the check for a preview, so that a turn still ends, and hasRotateInput is
    // cleared, when the target goes away in the middle of it.
    UpdateAngle();
    ReleaseLock(*propPlacer);
    if (propPlacer->IsPreviewing()) {
        // The exchange stores the new room while comparing, so one change starts one offer. The
        // first previewing frame in a room counts as a change as well.
        if (const Ref<Room> here = RoomStorage::CurrentRoomInScene(); !Same(std::exchange(room, here), here))
            RestartRoutine("Offer a thing", OfferThing());
        StepFromThingToThing();
        UpdateViewportPosition();
        UpdateActionInput();
    }
}

Vec2 PropPlacerInput::ReadRotation()
{
    // Without merchandise, or with one that can't rotate, the input reads as zero, which
    // UpdateAngle takes for the end of a turn.
    const Merchandise* merchandise = propPlacer->Target().MerchandiseIncludingEntityOwned();
    if (!merchandise || !merchandise->propPlacerInfo.canRotate)
        return {};
    secondaryRotationByRoll = merchandise->propPlacerInfo.secondaryRotationByRoll;
    const float yaw = Vinput::GetAxis(yawAxisName);
    // With the modifier held, the yaw axis goes into y and the pitch axis isn't read, so both
    // can't turn at once.
    return Vinput::GetButton(pitchModifierButtonName) ? Vec2{0, yaw}
                                                      : Vec2{yaw, Vinput::GetAxis(pitchAxisName)};
}

void PropPlacerInput::UpdateAngle()
{
    const Vec2 input = ReadRotation();
    // The old state must be read before the next line overwrites it.
    const bool wasTurning = HasRotateInput(), isTurning = !IsAtRest(input);
    HasRotateInput(isTurning);
    PropPlacer& placer = *propPlacer;
    // A long turn ends where it was let go; a short tap is stretched to a whole step.
    if (wasTurning && !isTurning) {
        placer.YawAngle(yawSmallRotationSnapper.Snap(
            placer.YawAngle(), placer.YawAngleSnapped(), placer.snapAngle, logInfo));
        SecondAngle(
            pitchSmallRotationSnapper.Snap(SecondAngle(), SecondAngleSnapped(), placer.snapAngle, logInfo));
    }
    if (!isTurning)
        return;
    // The snappers must take their start before this frame's turn is applied, or a first frame
    // that reaches the next step would be missed.
    if (!wasTurning) {
        yawSmallRotationSnapper.OnRotationStarted(placer.YawAngleSnapped());
        pitchSmallRotationSnapper.OnRotationStarted(SecondAngleSnapped());
    }
    const Vec2 turn = input * (rotateSpeed * Time::Delta());
    placer.YawAngle(placer.YawAngle() + turn.x);
    yawSmallRotationSnapper.Update(turn.x);
    // Upward input lowers the second angle. The snapper gets the same negative sign, so that a tap
    // is completed in the direction in which the thing has turned.
    SecondAngle(SecondAngle() - turn.y);
    pitchSmallRotationSnapper.Update(-turn.y);
}

// Picks one source a frame: fingers first, then the mouse, then the stick. A mouse that still lies
// where a finger left it is passed over, which lets the stick work on devices that report both.
void PropPlacerInput::UpdateViewportPosition()
{
    if (!Input::Touches().empty()) {
        // A finger that came down on a button doesn't hold the mouse's.
        if (Input::Touches().size() == 1 && Input::MouseHeld(0))
            PointAt(Input::Touches().front().position);
        return;
    }
    if (UsesMouse() && Input::MousePosition() != leftByFinger)
        return PointByMouse();
    const Vec2 stick = Vinput::GetAxis2D(moveVinputHorizontalAxisName, moveVinputVerticalAxisName, true);
    const Camera* camera = Camera::Main();
    // A resting stick leaves before the lock is cleared below, so a thing chosen by stepping stays
    // chosen.
    if (IsAtRest(stick) || !camera)
        return;
    Transform& placer = *propPlacer->transform;
    // Height of the picture at the placer's distance, so that it crosses the screen at the same
    // pace near and far. At depth 5 and a field of view of 60 it is 2 * 5 * tan(30°), about 5.77,
    // and a full stick moves 0.2 of that, about 1.15, in a second.
    const float depth = camera->transform->PointToLocal(placer.Position()).z;
    const float viewHeight = 2 * depth * std::tan(camera->FieldOfView() / 2 * Radians);
    // The length is taken out of the direction and goes through the curve instead; otherwise it
    // would count twice.
    const Vec2 step =
        stick.Normalized() * (inputToMoveViewportSpeed.Evaluate(stick.Length()) * viewHeight * Time::Delta());
    if (PropPlacerPositioner* positioner = propPlacer->positioner)
        placer.Position(positioner->Steer(step, *camera));
    else
        placer.Position(placer.Position() + camera->transform->DirectionToWorld({step.x, step.y, 0}));
    // Steering by hand leaves the thing it was locked to.
    propPlacer->LockPositionEntity(nullptr);
}

void PropPlacerInput::StepFromThingToThing()
{
    // Gives 1 for next, -1 for previous, and 0 when neither or both went down in this frame.
    const int way =
        Vinput::GetButtonDown(nextThingButtonName) - Vinput::GetButtonDown(previousThingButtonName);
    const DecoToolForGameEntity* tool = DecoToolForGameEntity::InHand();
    const GameMissionPreparer* preparer = GameMissionPreparer::InScene();
    const Camera* camera = Camera::Main();
    if (way == 0 || !tool || !camera || (preparer && preparer->PreparingInfo())) // It has its candidates.
        return;
    const auto seen = [&](Vec3 point) { // From left to right, or back.
        // Negating both coordinates for the way back reverses the order, so one ascending search
        // serves both directions.
        const Vec3 at = camera->WorldToViewport(point) * static_cast<float>(way);
        return std::pair(at.x, at.y);
    };
    std::vector<std::pair<std::pair<float, float>, GameEntity*>> things;
    for (GameEntity* thing : GameEntityStorage::ActiveAll())
        if (thing && thing->IsPlaceable())
            things.emplace_back(seen(thing->GetCachedBoundsSafely().center), thing);
    if (things.empty())
        return;
    std::ranges::sort(things);
    // Starts from what the tool detects, or from the placer itself if it detects nothing.
    GameEntity* last = tool->DetectedEntity();
    const auto from = seen(last ? last->GetCachedBoundsSafely().center : propPlacer->transform->Position());
    // Takes the first key beyond the current one and wraps round at the end. With things at x 0.2,
    // 0.5 and 0.8 and the current one at 0.5, next gives 0.8; previous searches -0.8, -0.5, -0.2
    // and gives the one at 0.2. Next from 0.8 starts again at 0.2.
    const auto next = std::ranges::upper_bound(things, from, {}, [](const auto& each) { return each.first; });
    propPlacer->LockPositionEntity((next == things.end() ? things.begin() : next)->second);
    onNextThing.Raise();
}

/// The one nearest to the middle of the picture; what is hidden comes last.
static GameEntity* FindThingFor(PropPlacer& placer, const Camera& camera)
{
    std::vector<std::pair<std::pair<bool, float>, GameEntity*>> things;
    for (GameEntity* thing : GameEntityStorage::ActiveAll()) {
        if (!thing)
            continue;
        const Vec2 seen = camera.WorldToViewport(thing->GetCachedBoundsSafely().center).XY();
        // False sorts before true, so a visible thing at distance 0.3 comes before a hidden one at
        // 0.1.
        if (thing->IsPlaceable() && placer.validViewportRect.Contains(seen))
            things.push_back({{!Scenery::IsSeen(*thing, camera.transform->Position()),
                                  Distance(seen, placer.validViewportRect.Center())},
                thing});
    }
    std::ranges::sort(things, {}, [](const auto& each) { return each.first; });
    // The check answers for what the placer is locked to, so each candidate is locked in turn
    // until one passes. The lock is cleared afterwards, and the caller sets the final one.
    const auto found = std::ranges::find_if(things, [&](const auto& each) {
        placer.LockPositionEntity(each.second);
        return placer.ActivePropPlacerObject()->CheckCanPlace().success;
    });
    placer.LockPositionEntity(nullptr);
    if (found != things.end())
        return found->second;
    return things.empty() ? nullptr : things.front().second; // Where it says why not.
}

Routine PropPlacerInput::OfferThing()
{
    for (int i = 0; i < 3; ++i) // By then it knows what it does, and what it points at.
        co_await NextFrame();
    const GameMissionPreparer* preparer = GameMissionPreparer::InScene();
    const Camera* camera = Camera::Main();
    const bool isSticker =
        DecoToolForGameEntity::InHand() && propPlacer->ActivePropPlacerObject()->NeedConfirm();
    // lastPointer is empty until the mouse has pointed at the room with this target; from then on,
    // or with a finger down, the player's own aim isn't overruled.
    const bool isPointed = lastPointer || !Input::Touches().empty();
    if (isSticker && !isPointed && camera && !propPlacer->CanPlace() &&
        !(preparer && preparer->PreparingInfo()))
        propPlacer->LockPositionEntity(FindThingFor(*propPlacer, *camera));
}

// Must run before PointAt moves the placer: CanPlace and DetectedEntity then still tell about the
// previous pointer position, which is the one stored as lastRest.
void PropPlacerInput::RememberWhatIsMeant(Vec2 pointer)
{
    // In seconds. A hand on its way to a button doesn't stop for so long, but may where a tool does nothing.
    constexpr float withProp = 0.15f, onThing = 0.08f, elsewhere = 0.5f, passing = 0.4f;
    const float now = Time::UnscaledNow();
    const DecoToolForGameEntity* tool = DecoToolForGameEntity::InHand();
    const Ref<GameEntity> usable = tool && propPlacer->CanPlace() ? tool->DetectedEntity() : nullptr;
    // Restarts the clock when the usable thing changes, also when it changes to none.
    if (!Same(std::exchange(lastUsable, usable), usable))
        lastUsableTime = now;
    const std::optional<Vec2> before = std::exchange(lastPointer, pointer);
    if (pointer != before)
        lastMovementTime = now;
    const float rest = !tool ? withProp : usable ? onThing : elsewhere;
    // Two ways to mean a spot: standing still for longer than the limit, or staying on one usable
    // thing for more than 0.4 s even while moving. A tool that stops on a usable thing at 1.00 has
    // its spot stored by 1.09, a prop not before 1.15 has passed.
    if (before && (now - lastMovementTime > rest || (usable && now - lastUsableTime > passing)))
        lastRest = before;
}

void PropPlacerInput::PointByMouse()
{
    const Vec2 pointer = Input::MousePosition();
    // Stored before any return, so that standing still is judged against the previous call.
    const bool isStill = pointer == std::exchange(lastMouse, pointer);
    const bool isOnButton = TakesClicks(EventSystem::At(pointer));
    GameEntity* shown = propPlacer->LockPositionEntity();
    const Camera* camera = Camera::Main();
    if (!camera)
        return;
    // Holds for a new target without a pointer yet, and for a lock set by stepping or offering.
    // The place of what is shown becomes the rest, so a trip straight to a button leaves the thing
    // there.
    if (!lastPointer || (shown && shown != pointedAt)) { // What is offered stays until he points elsewhere.
        const Vec2 offered = propPlacer->ViewportPoint();
        lastRest = shown ? camera->WorldToScreen(shown->GetBoundsSafely().center).XY()
                         : camera->ViewportToScreen({offered.x, offered.y, 0}).XY();
        if (isStill || isOnButton)
            return;
    }
    // lastPointer has a value here, because the block above returns for a pointer on a button
    // while it is still empty.
    if (isOnButton) {
        // On its way to a button the pointer has dragged the thing along.
        PointAt(lastRest.value_or(*lastPointer));
        return;
    }
    RememberWhatIsMeant(pointer);
    PointAt(pointer);
}

void PropPlacerInput::PointAt(Vec2 screenPoint)
{
    // Has to be asked before the move, as it judges by the CanPlace and the lock that the last
    // pointing left.
    GameEntity* hidden = FindHiddenCandidate(screenPoint);
    propPlacer->MoveToScreenPosition(screenPoint);
    const SceneObject* hit = EventSystem::At(screenPoint);
    const auto bubble = hit ? hit->GetAbove<AgentBehaviour<GameEntity>>() : nullptr;
    // It stands for the prop that it speaks of.
    pointedAt = bubble ? bubble->Actor() : Ref(hidden);
    // Locks to the owner of the bubble first, else to the hidden candidate; with neither, this
    // clears the lock and the placer follows the pointer freely.
    propPlacer->LockPositionEntity(pointedAt);
}

bool PropPlacerInput::CanDoActionNow() const
{
    // A change of room refuses actions whatever the interval.
    if (const RoomStorage* rooms = RoomStorage::Instance(); rooms && rooms->IsChangingRoom()) {
        if (logInfo)
            Log::Info(this, "Cannot do action: IsChangingRoom");
        return false;
    }
    // With an interval of 0.1 and a last action at 2.00, a press at 2.08 is refused and one at
    // 2.11 goes through. A refused press isn't kept for later.
    const float elapsed = Time::UnscaledNow() - lastActionTime;
    if (actionMinInterval <= 0 || elapsed > actionMinInterval)
        return true;
    if (logInfo)
        Log::Info(
            this, "Cannot do action: Time delay ({0:0.00}) since last action is not long enough.", elapsed);
    return false;
}

void PropPlacerInput::UpdateActionInput()
{
    // Pressed in the same frame, place wins over cancel, and cancel over interact.
    const auto action = IsPressed(placeAction) ? &PropPlacer::Place
        : IsPressed(cancelAction)              ? &PropPlacer::Cancel
        : IsPressed(interactAction)            ? &PropPlacer::Interact
                                               : nullptr;
    // A finger also counts as a mouse button, but is only there to point.
    if (!action || !Input::Touches().empty() || !CanDoActionNow())
        return;
    (propPlacer.Get()->*action)();
    // Counts from the attempt, whether or not the placer could carry it out.
    UpdateLastActionTime();
}

void PropPlacerInput::OnTargetChanged()
{
    if (logInfo)
        Log::Info(this, "PropPlacer target changed, new = {0}, lastMerchandise = {1}", propPlacer->Target(),
            lastMerchandise);
    // Keeps the press that picked the thing up from placing it too.
    UpdateLastActionTime();
    // The remembered spots belong to the former target; without them PointByMouse begins at the
    // placer's own position.
    lastRest.reset();
    lastPointer.reset();
    Merchandise* merchandise = propPlacer->Target().MerchandiseIncludingEntityOwned();
    if (!merchandise)
        return;
    // Chair, nothing, chair keeps the rotation; chair, nothing, table resets it. The very first
    // merchandise resets nothing.
    if (lastMerchandise && lastMerchandise != merchandise) {
        propPlacer->ResetRotation();
        if (logInfo)
            Log::Info(this, "New prop, reset yaw angle");
    }
    lastMerchandise = merchandise;
    RestartRoutine("Offer a thing", OfferThing());
}

void PropPlacerInput::OnDecoUiActionChanged(DecoUI::ActionType action)
{
    if (!propPlacer || std::ranges::count(resetToCenterOnDecoUiActions, action) == 0)
        return;
    propPlacer->MoveToViewportPoint({0.5f, 0.5f});
    if (logInfo)
        Log::Info(this, "Reset prop placer to viewport center on DecoUI action: {0}", action);
}

}
