/*
 * Turns what the mouse or a finger points at into a goal for the player's body: a place to go to,
 * a thing to fetch, or a limb to pull or press. A held pointer passes from Update to GoToPointer,
 * which tries a label, then a ring, then whatever a ray hits. A click is split in two: BeginClick
 * notes what lies there, and EndClick acts on those notes. A way through a door outlasts one call:
 * GoToDoorFor stores the thing sought and the room he leaves, and GoOn, run frame by frame, picks
 * it up on the other side. The limb classes measure how near the pointer is to their bodies and
 * turn that into strengths, stick axes and button presses.
 */
#include "game/player/input/MouseInputStates.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/Camera.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/wiring/Messenger.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/missions/kinds/MissionPlaceObject.h"
#include "game/player/hands/PlayerObjectPicker.h"
#include "game/player/hands/RigidbodyAttacherInput.h"
#include "game/player/input/PlayerInputDriveCar.h"
#include "game/player/limbs/PlayerRigidbodyAttractToDirInput.h"
#include "game/player/limbs/TopFinder.h"
#include "game/props/ChangeRoomTrigger.h"
#include "game/props/Collectable.h"
#include "game/props/sensing/SenseGameEntity.h"
#include "game/stories/play/CardNeeds.h"

namespace game {

void MoveInput::SetControlByMouse(bool on)
{
    if (playerInput)
        playerInput->DisableMouseScreenDirTurn(!on);
    if (buttonOverride)
        buttonOverride->Enabled(on);
}

bool MoveInput::CancelAction()
{
    if (!playerInput)
        return false;
    // Both answers are taken before the target is cleared below, since they tell the caller
    // whether there was anything to give up.
    const bool wasFetching = playerInput->StopFetching(), wasSent = playerInput->MouseTargetPositionEnabled();
    playerInput->ClearMouseTargetPosition();
    return wasFetching || wasSent;
}

/// Also at its frame: it begins a little behind the face of its wall.
static ChangeRoomTrigger* WayOutAt(Vec3 point)
{
    // Every layer is searched and triggers count too. The first working exit in the order of the
    // overlaps is taken, which need not be the nearest.
    constexpr float frame = 0.25f;
    for (const Collider* near : Physics::OverlapSphere(point, frame, {.mask = {~0u}, .triggers = true}))
        if (ChangeRoomTrigger* exit = near->object->Get<ChangeRoomTrigger>(); exit && exit->IsWorking())
            return exit;
    return nullptr;
}

/// Whoever points into a way out means to go through, not to stop at its side.
static Vec3 ThroughWayOut(Vec3 point)
{
    const ChangeRoomTrigger* exit = WayOutAt(point);
    const Bounds way = exit ? exit->Get<Collider>()->Bounds() : Bounds();
    // The middle of the exit seen from above, a little over its lower edge: with its bottom at y =
    // 0 he is sent to y = 0.25, however high the pointer was. Away from an exit the point comes
    // back unchanged.
    return exit ? Vec3{way.center.x, way.Min().y + 0.25f, way.center.z} : point;
}

/// Whoever points at the side of the bed to which the card sends him means its top.
static Vec3 OntoItsTop(const Hit& hit, LayerMask mask)
{
    // The top must leave elbowRoom on both sides of him, so its narrower side needs at least 0.7.
    // A thing 0.9 by 2 and 0.5 high passes; one 0.6 wide, or 1.4 high, keeps the point that was
    // hit.
    constexpr float highest = 1.3f, elbowRoom = 0.35f;
    GameEntity* thing = GameEntity::GetFrom(hit.collider);
    if (TopFinder::At(hit) || !CardSendsHimTo(thing))
        return hit.point;
    const Vec3 size = thing->GetBoundsSafely().Size();
    if (std::min(size.x, size.z) < 2 * elbowRoom || size.y > highest)
        return hit.point;
    const std::optional<TopFinder::Top> top = TopFinder{mask}.NearestOn(*thing, hit.point, elbowRoom);
    return top ? top->point : hit.point;
}

/// He points past what he holds.
static bool IsFree(GameEntity* thing) { return !thing || !thing->PlayerInteractions().HasPicked(); }

// Goes through the hits in the order RaycastAll gives them and skips those that isMeant refuses,
// so a ray can pass through things. The test may be handed null, for a collider without an entity.
// With no match the result is an empty Hit, which counts as false.
static Hit FindFirst(Vec3 from, Vec3 way, LayerMask mask, const std::function<bool(GameEntity*)>& isMeant)
{
    for (const Hit& hit : Physics::RaycastAll(from, way, Unlimited, {mask}))
        if (isMeant(GameEntity::GetFrom(hit.collider)))
            return hit;
    return {};
}

/// At its middle; or at that of a part, as beside a leaning broom there is only air.
static Hit FindOn(GameEntity& wanted, LayerMask mask)
{
    // The ray ignores whatever is not the wanted thing, so it is found even behind others. A main
    // camera must exist here.
    const auto find = [&, eye = Camera::Main()->transform->Position()](Vec3 point) {
        return FindFirst(eye, point - eye, mask, [&wanted](GameEntity* thing) { return thing == &wanted; });
    };
    Hit hit = find(wanted.GetBoundsSafely().center);
    // The parts are tried only while nothing has been hit; the first part that is hit settles it.
    for (const Collider* part : wanted.PhysicsInfo().CollidersExcludingTriggers())
        if (!hit)
            hit = find(part->Bounds().center);
    return hit;
}

Hit FindUnderPointer(LayerMask mask, Vec2 offset)
{
    const Camera* camera = Camera::Main();
    if (!camera)
        return {};
    GameEntity* labelled = GameEntityHintDisplayer::ThingLabelledAt(Input::MousePosition());
    // A label counts only for the pointer itself: with an offset, the ray alone decides. If the
    // labelled thing cannot be hit within the mask, the ray below still gets its turn.
    if (labelled && IsFree(labelled) && offset == Vec2())
        if (const Hit hit = FindOn(*labelled, mask))
            return hit;
    const Ray ray = camera->ScreenRay(Input::MousePosition() + offset);
    return FindFirst(ray.origin, ray.direction, mask, IsFree);
}

Vec3 PointerBeside(Vec3 worldPoint)
{
    const Camera* camera = Camera::Main();
    const Vec2 mouse = Input::MousePosition();
    // The z of a screen point is its depth, so a worldPoint 4 deep gives the place under the
    // pointer that is also 4 deep.
    return camera ? camera->ScreenToWorld({mouse.x, mouse.y, camera->WorldToScreen(worldPoint).z})
                  : worldPoint;
}

void MoveInput::Update(bool isActive)
{
    if (!isActive) {
        if (InputMethodDetector::CurrentInput() !=
            InputMethod::Touch) // A finger sends him without the mouse.
            Forget();
        return;
    }
    if (buttonOverride)
        buttonOverride->Button(Input::MouseHeld(0));
    // The distance is taken from the place last aimed at, not from the last frame, so a slow drift
    // adds up until it counts. On a screen 1000 high, 15 pixels are forgiven. A fresh press finds
    // aimedAt empty and is followed at once; in frames without a new aim, GoOn carries on the way
    // through a door.
    if (!Input::MouseHeld(0))
        aimedAt.reset();
    else if (constexpr float tremor = 0.015f; // Of the screen's height.
             !aimedAt ||
             Distance(*aimedAt, Input::MousePosition()) > tremor * static_cast<float>(Screen::Height()))
    {
        aimedAt = Input::MousePosition();
        return GoToPointer();
    }
    GoOn();
}

void MoveInput::Forget()
{
    // Without this, GoOn would send him off again after the target has been cleared.
    soughtBeyond = nullptr;
    aimedAt.reset();
    CancelAction();
}

bool MoveInput::CanSee() const { return playerInput && Camera::Main(); }

/// To which the arrow there points.
static std::optional<Vec3> RingPointedAt(Vec2 screenPoint)
{
    // The arrow is what gets pointed at, but the answer is the middle of the ring's area. Rings
    // whose progress is full are passed over; one without any progress still counts.
    for (const MissionPlaceObjectDestination* ring : Scenes::FindAll<MissionPlaceObjectDestination>())
        if (ring->arrow && ring->arrow->object->ActiveInHierarchy() &&
            !(ring->progress && ring->progress->ValueReachedMax()) &&
            ScreenRectOf(*ring->arrow).Contains(screenPoint))
            return ring->Area().center;
    return std::nullopt;
}

void MoveInput::GoToPointer()
{
    const Vec2 pointer = Input::MousePosition();
    // Each step returns false if it found nothing to do, and that lets the next one try. The order
    // makes labels win over arrows, and arrows over what lies behind them.
    if (playerInput && !GoToLabel(GameEntityHintDisplayer::LabelAt(pointer)) &&
        !GoToRing(RingPointedAt(pointer)))
        GoTo(pointer);
}

static bool IsInRing(Vec3 point)
{
    // A point slightly outside the area still counts. Squares are compared: 0.05 away gives
    // 0.0025, which is below 0.01.
    constexpr float thickness = 0.1f;
    return std::ranges::any_of(Scenes::FindAll<MissionPlaceObjectDestination>(),
        [point](const auto* ring) { return ring->Area().DistanceSquared(point) < thickness * thickness; });
}

Hit MoveInput::FindAt(Vec2 screenPoint) const
{
    const Ray ray = Camera::Main()->ScreenRay(screenPoint);
    return FindFirst(ray.origin, ray.direction, targetPositionHitMask, IsFree);
}

void MoveInput::GoTo(Vec2 screenPoint)
{
    if (!CanSee())
        return;
    const Hit hit = FindAt(screenPoint);
    // The thing is the one the solid ray hit behind the reward, while the place is that of the
    // reward itself.
    if (const Collectable* reward = FindCollectable(screenPoint, hit)) {
        playerInput->MouseTargetThing(GameEntity::GetFrom(hit.collider));
        playerInput->SetMouseTargetPosition(reward->transform->Position());
    } else {
        GoTo(hit);
    }
}

Collectable* MoveInput::FindCollectable(Vec2 screenPoint, const Hit& before) const
{
    const Ray ray = Camera::Main()->ScreenRay(screenPoint);
    // The ray ends where the solid one hit, so a wall 3 away hides a reward that is 4 away. With
    // the default collectableHitMask of 0 no layer is searched and nothing is found.
    const Hit touched = Physics::Raycast(ray.origin, ray.direction, before ? before.distance : Unlimited,
        {.mask = collectableHitMask, .triggers = true});
    return touched ? touched.collider->object->Get<Collectable>().Get() : nullptr;
}

void MoveInput::BeginClick(Vec2 screenPoint)
{
    const Hit hit = CanSee() ? FindAt(screenPoint) : Hit();
    clickedLabel = GameEntityHintDisplayer::LabelAt(screenPoint);
    clickedRing = RingPointedAt(screenPoint);
    // Where a reward lies in front, no thing is noted, so EndClick does not fetch what is behind
    // it.
    clickedThing = hit && !FindCollectable(screenPoint, hit) ? GameEntity::GetFrom(hit.collider) : nullptr;
    // What he has yet to take there may lie behind the arrow.
    const auto isBringing = [](const auto& hand) { return hand && hand->HoldsNeeded(); };
    // EndClick tries the ring before the thing, so the ring has to be dropped here for the thing
    // to get its turn. With something needed in a hand, the ring stays.
    if (IsInOpenLine(clickedThing) && std::ranges::none_of(playerInput->hands, isBringing))
        clickedRing.reset();
}

bool MoveInput::EndClick()
{
    return GoToLabel(clickedLabel) || GoToRing(clickedRing) ||
        (playerInput && playerInput->Fetch(clickedThing));
}

bool MoveInput::GoToRing(const std::optional<Vec3>& ring)
{
    if (!playerInput || !ring)
        return false;
    // A ring is a bare place, so a thing targeted earlier must not stay the target.
    playerInput->MouseTargetThing(nullptr);
    playerInput->SetMouseTargetPosition(*ring);
    return true;
}

/// Whoever brings something to the side of a pile means its top.
static Vec3 OntoPile(const Hit& hit, LayerMask mask)
{
    constexpr float side = 0.5f, beyondEdge = 0.4f, highest = 3;
    // A normal with more than 0.5 upward or downward lies within 60 degrees of the vertical, so
    // that face is flat enough to be kept as it is.
    if (std::abs(hit.normal.y) > side)
        return hit.point;
    // Steps in behind the face, then looks down from above. A hit at (2, 0.5, 0) with normal (1,
    // 0, 0) starts the ray at (1.6, 3.5, 0); without the step inward it would run down beside the
    // pile.
    const Vec3 above = hit.point - hit.normal * beyondEdge + Vec3::Up * highest;
    const Hit top = FindFirst(above, Vec3::Down, mask, IsFree);
    return top ? top.point : hit.point;
}

void MoveInput::GoTo(const Hit& hit)
{
    GameEntity* thing = GameEntity::GetFrom(hit.collider);
    // If this takes the matter over, neither thing nor place is set here.
    if (playerInput->BringTo(thing))
        return;
    playerInput->MouseTargetThing(thing);
    const bool isPiling = std::ranges::any_of(
        playerInput->hands, [](const auto& hand) { return hand && IsToBePiled(hand->Held()); });
    // A miss sets no new place. While he carries something to be piled, neither a way out nor the
    // top of a bed shifts the point.
    if (hit)
        playerInput->SetMouseTargetPosition(isPiling ? OntoPile(hit, targetPositionHitMask)
                                                     : ThroughWayOut(OntoItsTop(hit, targetPositionHitMask)));
}

bool MoveInput::GoToLabel(const GameEntityHintDisplayer* label)
{
    GameEntity* thing = label ? label->TargetGameEntity() : nullptr;
    // The door comes first, as a thing in another room is reached through it. Only without a door
    // is the thing itself looked for, and if no ray hits it, false is returned before the message
    // goes out, leaving the caller free to try something else.
    if (!GoToDoorFor(label)) {
        const bool isFree = thing && !thing->PlayerInteractions().HasPicked();
        const Hit hit = isFree ? FindOn(*thing, targetPositionHitMask) : Hit();
        if (!hit)
            return false;
        if (!playerInput->Fetch(thing))
            GoTo(hit);
    }
    Messenger::Broadcast(GameEntityHintDisplayer::MessageFollowed, MessengerMode::DONT_REQUIRE_LISTENER);
    return true;
}

bool MoveInput::GoToLabelled(Vec2 screenPoint)
{
    // Starts from the thing and looks for its label, the reverse of GoToLabel. Without a camera or
    // playerInput the thing is null and no label matches.
    const GameEntity* thing = CanSee() ? GameEntity::GetFrom(FindAt(screenPoint).collider) : nullptr;
    for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
        if (thing && label && label->IsVisible() && label->TargetGameEntity() == thing)
            return GoToLabel(label);
    return false;
}

bool MoveInput::GoInto(Vec2 screenPoint)
{
    const Hit hit = CanSee() ? FindAt(screenPoint) : Hit();
    // Ordinary floor is refused, so the caller can tell a tap on a passage or ring from one on the
    // room.
    if (!hit || !(WayOutAt(hit.point) || IsInRing(hit.point)))
        return false;
    GoTo(hit);
    return true;
}

bool MoveInput::GoToDoorFor(const GameEntityHintDisplayer* label)
{
    const std::optional<Vec3> door = label ? label->WayThere() : std::nullopt;
    // Set even when there is no door: calling this with null or with a label of this room ends an
    // earlier journey.
    soughtBeyond = door ? label->TargetGameEntity() : nullptr;
    if (!door)
        return false;
    // Noted while he is still on this side; GoOn sees by the change that he has gone through.
    room = RoomStorage::CurrentRoomInScene();
    playerInput->MouseTargetThing(nullptr);
    playerInput->SetMouseTargetPosition(ThroughWayOut(*door));
    return true;
}

void MoveInput::GoOn()
{
    constexpr float arrival = 0.5f;
    if (!soughtBeyond)
        return;
    // While he is still in the old room the clock is set forward each time, so the wait starts
    // when he leaves it. Out at 10.0 seconds, he goes on at 10.5; if he steps back, the wait
    // begins anew.
    if (RoomStorage::CurrentRoomInScene() == room)
        enterTime = Time::Now();
    if (Time::Now() - enterTime < arrival || !playerInput || !Camera::Main())
        return;
    // A copy, because GoToDoorFor clears soughtBeyond when a label offers no door, and the loop
    // still has to compare with the thing.
    GameEntity* thing = soughtBeyond;
    // Still inactive after the door, it is sought behind a further one. GoToDoorFor then stores
    // the thing and the present room again, and the return keeps them from being cleared at the
    // end.
    if (!thing->object->ActiveInHierarchy()) {
        for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
            if (label && label->TargetGameEntity() == thing && GoToDoorFor(label))
                return;
    } else if (!thing->PlayerInteractions().HasPicked()) {
        if (!playerInput->Fetch(thing))
            GoTo(FindOn(*thing, targetPositionHitMask));
    }
    soughtBeyond = nullptr;
}

float RigidbodyButtonInput::WorldPointToMouseDistance(Vec3 worldPoint, Vec2 mouse)
{
    const Camera* camera = Camera::Main();
    // So far away that each strength worked out from this distance comes to 0.
    if (!camera)
        return Unlimited;
    return Distance(
        worldPoint, camera->ScreenToWorld({mouse.x, mouse.y, camera->WorldToScreen(worldPoint).z}));
}

bool RigidbodyButtonInput::HasRigidbody() const
{
    return std::ranges::any_of(rigidbodies, &Ref<Rigidbody>::Get);
}

Vec3 RigidbodyButtonInput::AverageRigidbodyPosition() const
{
    Vec3 sum;
    float count = 0;
    for (const Ref<Rigidbody>& body : rigidbodies)
        if (body) {
            sum += body->WorldCentreOfMass();
            ++count;
        }
    // Missing bodies are left out of the average. With none at all the divisor is 1 and the result
    // is the origin, which is why callers ask HasRigidbody first.
    return sum / std::max(count, 1.0f);
}

float RigidbodyButtonInput::GetRigidbodyWorldDistanceToMouse(Vec2 mouse) const
{
    return HasRigidbody() ? WorldPointToMouseDistance(AverageRigidbodyPosition(), mouse) : Unlimited;
}

float RigidbodyButtonInput::GetNearStrength(Vec2 mouse) const
{
    // Falls evenly from the middle to the rim: with a radius of 0.3, a pointer 0.15 away gives 0.5
    // and one 0.3 away gives 0. A radius of 0 switches the part off and avoids the division.
    return clickRadius != 0 ? Clamp01(1 - GetRigidbodyWorldDistanceToMouse(mouse) / clickRadius) : 0;
}

void RigidbodyButtonInput::SetIsHighlighted(bool on)
{
    using enum SeeThroughEffect::EffectType;
    // Stores the new state and goes on only if it differs, so calling this every frame does not
    // set the effects again.
    if (std::exchange(isHighlighted, on) == on)
        return;
    for (const Ref<Rigidbody>& body : rigidbodies)
        if (GameEntity* entity = GameEntity::GetFrom(body.Get());
            entity && highlightSeeThroughEffectType != None)
            entity->SeeThroughEffect()->SetEffect("mouse_hover", on ? highlightSeeThroughEffectType : None);
    if (hightlightHintTransition)
        hightlightHintTransition->IsStateIn(on);
}

void RigidbodyAttractInput::SetOverrideButtonName(const std::string& name)
{
    for (const Ref<PlayerRigidbodyAttractToDirInput>& input : attractInputs)
        if (input)
            input->OverrideButtonName(name);
}

GameEntity* RigidbodyAttractInput::PointedGameEntity() const
{
    for (const PlayerRigidbodyAttractToDirInput* input : attractInputs)
        if (GameEntity* thing = input ? input->PointedGameEntity() : nullptr)
            return thing;
    return nullptr;
}

bool RigidbodyAttractInput::IsGettingNearer(float patience) const
{
    return std::ranges::any_of(
        attractInputs, [patience](const auto& input) { return input && input->IsGettingNearer(patience); });
}

Vec2 RigidbodyAttractInput::GetAxis(
    const ClampRangeFloat& strengthRadiusRange, Vec2 mouse, Vec2 mouseMovement)
{
    // Worked out before the early return, so that a fading strength and its clock keep running
    // even when there is nothing to pull.
    axisInputStrength = GetAxisInputStrength(axisInputStrength, mouse, mouseMovement);
    if (!HasRigidbody() || !Camera::Main())
        return {};
    const Vec3 way =
        (Vec3{mouse.x, mouse.y, 0} - Camera::Main()->WorldToScreen(AverageRigidbodyPosition())).Normalized();
    // Two factors scale the direction: where the distance lies within the range, and the strength
    // from above. Halfway through the range at strength 0.5, the direction is multiplied by 0.25.
    return Vec2{way.x, way.y} *
        (strengthRadiusRange.InverseLerp(GetRigidbodyWorldDistanceToMouse(mouse)) * axisInputStrength);
}

GameEntity* HandInput::PickedGameEntity() const
{
    return playerObjectPicker ? playerObjectPicker->PickedGameEntity() : nullptr;
}

bool HandInput::HoldsSomething() const
{
    return attacherInput && attacherInput->attacher && attacherInput->attacher->AttachedRigidbody();
}

bool HandInput::HoldsWhatIsAt(Vec2 mouse) const
{
    const GameEntity* held = PickedGameEntity();
    // Also covers a missing camera: the distance is then Unlimited, and the camera is not touched
    // below.
    if (!held || GetRigidbodyWorldDistanceToMouse(mouse) > dragRadius)
        return false;
    const Ray ray = Camera::Main()->ScreenRay(mouse);
    const Hit hit = Physics::Raycast(ray.origin, ray.direction);
    // The first thing on the ray must be the held one; anything in front of it makes this false.
    return hit && GameEntity::GetFrom(hit.collider) == held;
}

float HandInput::GetNearStrength(Vec2 mouse) const
{
    // A limb with a click radius of 0.3 rises above this only when the pointer is within 0.045 of
    // its middle.
    constexpr float onItsThing = 0.85f; // Only who points right at the middle of another limb means that.
    return std::max(RigidbodyAttractInput::GetNearStrength(mouse), HoldsWhatIsAt(mouse) ? onItsThing : 0);
}

void HandInput::SetControlByMouse(bool on)
{
    RigidbodyAttractInput::SetControlByMouse(on);
    // Without the mouse a tap always detaches; under the mouse the setting decides.
    if (attacherInput && settings)
        attacherInput->detachByTap = !on || settings->clickDropEnabled;
}

void HandInput::SetOverrideButtonName(const std::string& name)
{
    RigidbodyAttractInput::SetOverrideButtonName(name);
    if (attacherInput)
        attacherInput->OverrideButtonName(name);
}

bool HandInput::CancelAction()
{
    // This has checked both pointers that are followed below.
    if (!HoldsSomething())
        return false;
    attacherInput->attacher->Detach();
    return true;
}

float HandInput::GetAxisInputStrength(float previous, Vec2 mouse, Vec2 mouseMovement)
{
    // The clock is set before any return, so elapsed spans one call. Otherwise the first fade
    // after a long drag would use up all that time at once. MySettings must have supplied settings
    // before this runs.
    const float elapsed = Time::Now() - std::exchange(lastUpdateTime, Time::Now());
    const NotPickedAxisInputStrengthSettings& empty = settings->notPickedAxisInputStrengthSettings;
    if (!empty.fadeOutIfNoMouseMove || HoldsSomething())
        return 1;
    const SenseGameEntity::DistanceInfo* nearest =
        pickEntitySensor ? pickEntitySensor->NearestDistanceInfo() : nullptr;
    // Comes before the test for movement, so near a sensed prop the pull stops even while the
    // mouse moves.
    if (nearest &&
        WorldPointToMouseDistance(nearest->closestPointOnTarget, mouse) <
            empty.instantOutMouseToSensePointDistance)
        return 0;
    if (mouseMovement != Vec2::Zero)
        return 1;
    // With a fadeOutTime of 0.5, a frame of 0.1 seconds takes 1 down to 0.8, and after half a
    // second at rest nothing is left.
    return empty.fadeOutTime > 0 ? std::max(previous - elapsed / empty.fadeOutTime, 0.0f) : 0;
}

float InputByLongPressRigidbody::GetNearStrength(Vec2 mouse) const
{
    constexpr float atItsEdge = 0.1f;
    const float strength = RigidbodyButtonInput::GetNearStrength(mouse);
    const Camera* camera = Camera::Main();
    // The ray is only needed where the plain distance gives less than 0.1. A hit on one of the
    // bodies then lifts the strength to 0.1, which still ranks below a part pointed at more
    // closely.
    if (strength > atItsEdge || clickRadius == 0 || !camera)
        return strength;
    const Ray ray = camera->ScreenRay(mouse);
    const Hit hit = Physics::Raycast(ray.origin, ray.direction);
    return hit && std::ranges::count(rigidbodies, hit.collider->Body(), &Ref<Rigidbody>::Get) > 0 ? atItsEdge
                                                                                                  : strength;
}

void InputByLongPressRigidbody::SetControlByMouse(bool on)
{
    if (buttonOverride)
        buttonOverride->Enabled(on);
}

void InputByLongPressRigidbody::Update(bool isPressed, float seconds)
{
    if (!pressTime)
        return;
    // Read before the time is added, as only the change from not full to full counts as the single
    // press. With a maximum of 1 and steps of 0.5, the second frame presses and the third lets go,
    // unless buttonDownOnlyOnce is off.
    const bool wasFull = pressTime->ValueReachedMax();
    // Letting go, or being disabled, drops the time to its minimum, so separate short presses do
    // not add up.
    isPressed&& Enabled() ? pressTime->Add(seconds) : pressTime->SetValueToMin();
    if (buttonOverride)
        buttonOverride->Button(pressTime->ValueReachedMax() && !(wasFull && buttonDownOnlyOnce));
}

}
