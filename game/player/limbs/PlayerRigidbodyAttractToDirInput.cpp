#include "game/player/limbs/PlayerRigidbodyAttractToDirInput.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/Camera.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/input/Vinput.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/sensing/GameEntityScreenPointDetector.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/player/Players.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/hands/RigidbodyAttacherAttachTrigger.h"
#include "game/player/input/MouseInputStates.h"
#include "game/props/sensing/SenseGameEntityScreenDirSelector.h"
#include "game/stories/play/CardNeeds.h"

namespace game {

static void Switch(Component* component, bool value)
{
    if (component)
        component->Enabled(value);
}

void PlayerRigidbodyAttractToDirInput::HasInput(bool value)
{
    BoolBehaviour::Set(hasInput, value);
    if (value)
        lastInputTime = Time::Now();
}

bool PlayerRigidbodyAttractToDirInput::AttractButton() const
{
    return player &&
        (Vinput::GetButton(player->Id(), AttractButtonName()) ||
            Time::Now() - lastPressTime < leastPressTime);
}

bool PlayerRigidbodyAttractToDirInput::HoldsSomething() const
{
    return playerObjectPicker && playerObjectPicker->PickedRigidbody();
}

RigidbodyAttacherAttachTrigger* PlayerRigidbodyAttractToDirInput::AttachTrigger() const
{
    return playerObjectPicker ? playerObjectPicker->AttachTrigger() : nullptr;
}

void PlayerRigidbodyAttractToDirInput::OnFrame()
{
    player = playerFinder.Find(transform);
    if (player && player->InState(PlayerStateTypes::Dashing))
        lastWalkTime = Time::Now();
    if (player && Vinput::GetButtonDown(player->Id(), AttractButtonName()))
        lastPressTime = Time::Now();
    if (attractToDir && player && !player->IsExhausted() && player->Controllable())
        Steer();
    else
        Rest();
    RestrictGrab();
    BoolBehaviour::Set(syncSenseGameEntityEnabled, senseGameEntity && senseGameEntity->Enabled());
}

void PlayerRigidbodyAttractToDirInput::OnDisable() { Rest(); }

bool PlayerRigidbodyAttractToDirInput::HoldsNeeded() const
{
    return HoldsSomething() && IsNamedByCard(playerObjectPicker->PickedGameEntity());
}

void PlayerRigidbodyAttractToDirInput::PutAt(Vec3 place)
{
    carry.PutAt({place, player->Walker()->Crawler()->GroundNormal(), {}});
}

void PlayerRigidbodyAttractToDirInput::PutDown()
{
    lastInputTime = Time::Now();
    attractToDir->AttractStrength(1);
    GameEntity& held = *playerObjectPicker->PickedGameEntity();
    carry.Lead(*attractToDir, held);
    if (carry.Top() && !AttractButton())
        carry.SetUpright(held);
}

bool PlayerRigidbodyAttractToDirInput::IsSettingDown() const
{
    GameEntity* held = HoldsSomething() ? playerObjectPicker->PickedGameEntity() : nullptr;
    return held && attractToDir && carry.IsUnderWay(*attractToDir, *held);
}

void PlayerRigidbodyAttractToDirInput::Steer()
{
    if (carry.IsPutting() && HoldsNeeded() && !AttractButton() && !player->IsDashing())
        return PutDown();
    const Vec2 stick = Vinput::GetAxis2D(player->Id(), horizontalAxisName, verticalAxisName, true);
    if (logInfo)
        Log::Info(this, "Raw {0} = {1:f2}", "dirInput", stick.Length());
    if (AttractButton())
        lastHoldTime = Time::Now();
    const bool mayPoint = AttractButton() || !holdAttractButtonToInputDir;
    const Vec2 direction = mayPoint ? stick : Vec2::Zero;
    // On his way with it he carries it as if he were sent there.
    HasInput((AttractButton() || direction != Vec2::Zero) && !IsCarryingOn());
    const bool attracts = (attractOnHasInput && HasInput()) ||
        (attractOnPickedHasInputAndNotWalking && !HasWalkedAfterHandInput() && HoldsSomething());
    attractToDir->ScreenDirInput(direction);
    NoticeWhatHeHolds();
    const bool hasChanged = std::exchange(wasFull, HoldsSomething()) != HoldsSomething();
    if (hasChanged || !AttractButton())
        pointer.Forget();
    if (hasChanged) {
        carry.Forget();
        graspHeight = attractToDir->Attractor()->AttractPoint().y;
    }
    FeelWeight();
    const bool isTap = AttractButton() && !Vinput::GetButton(player->Id(), AttractButtonName());
    attractToDir->AttractStrength(!attracts ? 0 : isTap ? 0.6f : 1);
    focusStrengthUpdater.Update(attracts, stick.Length());
    // Until the next press, though the card may be content before that.
    if (!std::exchange(wasPressed, AttractButton()) && wasPressed)
        staysEmpty = playerObjectPicker && CardWantsEmpty(playerObjectPicker->HandGameEntity());
    if (!senseGameEntity || !attracts || staysEmpty || HoldsSomething()) {
        StopReaching();
        if (IsDraggedByMouse())
            CarryToPointer();
        else
            CarryByStick(direction, !AttractButton() && stick != Vec2::Zero);
        return;
    }
    OverruleFinder(direction != Vec2::Zero || pointsBeside);
    senseGameEntity->Enabled(true);
    const bool isPushedByKeys = direction != Vec2::Zero && !IsDraggedByMouse();
    if (gameEntityScreenPointDetector && !isPushedByKeys &&
        HasFeature(InputMethodDetector::CurrentInput(), InputMethodFeature::UseMouse))
        ChooseByMouse();
    else if (senseGameEntityScreenDirSelector)
        ChooseByStick(direction);
    FindOutOfReach();
    Reach();
}

bool PlayerRigidbodyAttractToDirInput::IsHeavy(GameEntity& thing)
{
    constexpr float heavy = 15;
    return thing.PhysicsInfo().TotalMass() > heavy;
}

/// Lying on the floor, he only drags furniture, unless he takes both hands.
void PlayerRigidbodyAttractToDirInput::FeelWeight()
{
    GameEntity* held = HoldsSomething() ? playerObjectPicker->PickedGameEntity() : nullptr;
    const bool isTooHeavy = held && IsHeavy(*held) && player->Walker() &&
        player->Walker()->Crawler()->GroundNormal().y > 0.5f &&
        player->ObjectsPicker()->GetPickedPickersAmountFor(held) < 2;
    attractToDir->HighestPlace(isTooHeavy ? std::optional(graspHeight) : std::nullopt);
}

// Who lets go at once, where he has taken it, meant another thing, unless the card asks to pick it up again
// and again.
void PlayerRigidbodyAttractToDirInput::NoticeWhatHeHolds()
{
    constexpr float atOnce = 4, tap = 0.35f, moved = 0.5f;
    const Vec3 limb = attractToDir->Attractor()->AttractPoint();
    GameEntity* now = playerObjectPicker ? playerObjectPicker->PickedGameEntity() : nullptr;
    if (taken == now)
        return;
    const bool isRefused = taken && !now && Time::Now() - lastPressTime < tap &&
        Time::Now() - takeTime < atOnce && Distance(limb, takePlace) < moved && !IsDraggedByMouse() &&
        !CardCountsPicksOf(taken);
    if (isRefused && player->ObjectsPicker())
        for (const PlayerObjectPicker* hand : player->ObjectsPicker()->ObjectPickers())
            if (const auto input = hand ? hand->Get<PlayerRigidbodyAttractToDirInput>() : nullptr;
                input && input->senseGameEntityScreenDirSelector)
                input->senseGameEntityScreenDirSelector->Refuse(*taken);
    taken = now;
    takeTime = Time::Now();
    takePlace = limb;
}

// He may hang over the back of an armchair, or be caught somewhere.
void PlayerRigidbodyAttractToDirInput::NoticeVainReach(const SenseGameEntity::DistanceInfo& target)
{
    constexpr float progress = 0.05f, patience = 0.8f, atHand = 0.25f, shorter = 0.6f, farther = 0.6f;
    if (!Same(std::exchange(reachedFor, target.gameEntity), target.gameEntity)) {
        armsLength = Unlimited;
        leastLeft = nearestYet = Unlimited;
    }
    const bool hasRolledOff = target.Distance() > nearestYet + farther;
    if (target.Distance() < nearestYet - progress || hasRolledOff) {
        nearestYet = target.Distance();
        nearerTime = Time::Now();
    }
    if (OutOfReach() || target.Distance() < leastLeft - progress || target.Distance() < atHand) {
        leastLeft = target.Distance();
        progressTime = Time::Now();
    } else if (Time::Now() - progressTime > patience) {
        armsLength = target.Distance() * shorter;
    }
}

void PlayerRigidbodyAttractToDirInput::FindOutOfReach()
{
    constexpr float comfortable = 0.8f; // Once he is on his way, he comes so near that he needn't stretch.
    const SenseGameEntity::DistanceInfo* nearest = senseGameEntity->NearestDistanceInfo();
    if (!pointedAt)
        nearerTime = Time::Now();
    if (nearest && nearest->gameEntity == pointedAt)
        NoticeVainReach(*nearest);
    else
        armsLength = Unlimited;
    const bool comesNearer = OutOfReach();
    const float reach = reachBeside > 0 && nearest && nearest->gameEntity == pointedAt
        ? reachBeside
        : std::min(senseGameEntity->Reach() * (comesNearer ? comfortable : 1), armsLength);
    const bool isOut = nearest && !IsSteeredAt(nullptr) &&
        (nearest->Distance() > reach ||
            (comesNearer && !detour.IsWithinReach(attractToDir->Attractor()->AttractPoint(), *nearest)));
    outOfReach = isOut ? nearest->gameEntity : nullptr;
    if (outOfReach && reachBeside > 0)
        PassBy(outOfReach->GetBoundsSafely().center);
    // Who waves passes over many things, and means none.
    const bool isPointerUnderWay = !comesNearer && !pointer.HasRested();
    if (!outOfReach || isPointerUnderWay)
        withinReachTime = Time::Now();
}

// On the side of the foot, so far that his feet come to lie beside it.
void PlayerRigidbodyAttractToDirInput::PassBy(Vec3 thing)
{
    constexpr float moved = 0.4f, beyond = 1, aside = 0.6f;
    if (passedThing && Distance(*passedThing, thing) < moved)
        return;
    const Vec3 up = player->Walker()->Crawler()->GroundNormal(),
               way = ProjectOnPlane(thing - player->Position(), up).Normalized(), right = Cross(up, way);
    const Vec3 leg = ProjectOnPlane(attractToDir->Attractor()->AttractPoint() - player->Position(), up);
    passedThing = thing;
    wayPast = way * beyond -
        right * (Dot(leg, Cross(up, player->Walker()->Crawler()->DirForward())) > 0 ? aside : -aside);
}

GameEntity* PlayerRigidbodyAttractToDirInput::OutOfReach() const
{
    constexpr float decision = 0.3f;
    return Time::Now() - withinReachTime > decision ? outOfReach : nullptr;
}

std::optional<Vec3> PlayerRigidbodyAttractToDirInput::PlaceOutOfReach() const
{
    if (GameEntity* thing = OutOfReach())
        return passedThing.value_or(thing->GetBoundsSafely().center) + wayPast;
    return IsCarryingOn() ? carry.PlaceOutOfReach() : std::nullopt;
}

// Once he was steered to a table he goes on to it, though the player has let go of the button.
bool PlayerRigidbodyAttractToDirInput::IsCarryingOn() const
{
    constexpr float patience = 3;
    return carry.PlaceOutOfReach() && Time::Now() - lastHoldTime < patience;
}

// Pushed toward a seat or a table, what he holds is to come to stand on it, and to stay until he crawls on.
void PlayerRigidbodyAttractToDirInput::CarryByStick(Vec2 direction, bool isSteeredOn)
{
    constexpr float keys = 50, stick = 40, braking = 1;
    if (IsCarryingOn())
        carryingOnTime = Time::Now();
    const bool crawlsOn =
        isSteeredOn || (!AttractButton() && player->IsDashing() && Time::Now() - carryingOnTime > braking);
    GameEntity* held = HoldsSomething() ? playerObjectPicker->PickedGameEntity() : nullptr;
    if (!held || IsHeavy(*held) || !gameEntityScreenPointDetector || crawlsOn) {
        if (!carry.IsPutting())
            carry.Forget();
        return;
    }
    const TopFinder tops{gameEntityScreenPointDetector->layerMask};
    if (direction != Vec2::Zero) {
        const bool usesKeys =
            HasFeature(InputMethodDetector::CurrentInput(), InputMethodFeature::UseKeyboard);
        RigidbodyAttractToDir::ScreenDirGroundMapper mapper = attractToDir->screenDirGroundMapper;
        mapper.canLeaveGroundPlane = false;
        const Vec3 up = player->Walker()->Crawler()->GroundNormal(),
                   way = mapper.GetWorldDir(direction, attractToDir->Attractor()->AttractPoint(), up);
        carry.SteerBy(tops, {direction, way, up, usesKeys ? keys : stick}, *attractToDir, *held);
    } else {
        carry.Settle(tops, *held);
    }
    if (!carry.Top()) {
        if (!carry.IsPutting())
            carry.Forget();
        return;
    }
    attractToDir->ScreenDirInput({});
    carry.MeasureReach(*attractToDir, *held);
    if (!player->IsDashing())
        PutDown();
}

void PlayerRigidbodyAttractToDirInput::CarryToPointer()
{
    constexpr float patience = 0.5f; // The arm may get there by itself.
    const bool isDragged = gameEntityScreenPointDetector && HoldsSomething() &&
        playerObjectPicker->PickedGameEntity() && IsDraggedByMouse() && Input::MouseHeld(0);
    if (Input::MouseHeld(1)) // The pointer turns what he holds, and leads nowhere until it is dragged on.
        pointer.Forget();
    else if (isDragged)
        pointer.Watch(true);
    // The pointer may still be where it led him to what he has got.
    if (isDragged && !pointer.HasDragged())
        attractToDir->ScreenDirInput({});
    if (!isDragged || !pointer.HasDragged() || !pointer.HasRested(patience)) {
        const bool isClick = !pointer.HasDragged();
        if (!carry.IsPutting() && !(isClick && carry.Top()))
            carry.Forget();
        return;
    }
    GameEntity& held = *playerObjectPicker->PickedGameEntity();
    // The picture moves with him, but the place that the player means doesn't.
    if (!carry.HasPlace())
        ChooseCarryPlace(held);
    if (!carry.HasPlace())
        return;
    attractToDir->ScreenDirInput({});
    carry.MeasureReach(*attractToDir, held);
    if (!player->IsDashing())
        PutDown();
}

// Held up before a wall, a thing is to stay there. But over a table it is to lie on that, not only to hide
// it.
void PlayerRigidbodyAttractToDirInput::ChooseCarryPlace(GameEntity& held)
{
    constexpr float far = 0.4f, level = 0.8f, high = 0.2f; // Who means the rug means the floor.
    const LayerMask mask = gameEntityScreenPointDetector->layerMask;
    const auto topAt = [](const Hit& hit) {
        GameEntity* thing = hit && hit.normal.y > level ? GameEntity::GetFrom(hit.collider) : nullptr;
        return thing && hit.point.y - thing->GetBoundsSafely().Min().y > high ? thing : nullptr;
    };
    Hit hit = FindUnderPointer(mask);
    if (!hit)
        return;
    // Whoever holds it over a seat, as he sees it, means the seat and not what is behind.
    const Bounds box = held.GetBoundsSafely();
    if (const Camera* camera = Camera::Main(); camera && !topAt(hit)) {
        const Vec3 foot = box.center - Vec3::Up * box.extents.y;
        const Vec2 down = (camera->WorldToScreen(foot) - camera->WorldToScreen(box.center)).XY();
        if (const Hit below = FindUnderPointer(mask, {0, down.y}); topAt(below))
            hit = below;
    }
    if (GameEntity* top = topAt(hit))
        carry.HoldAt({hit.point, hit.normal, top});
    else if (RigidbodyButtonInput::WorldPointToMouseDistance(box.center, Input::MousePosition()) > far)
        carry.HoldAt({hit.point, player->Walker()->Crawler()->GroundNormal(), {}});
}

void PlayerRigidbodyAttractToDirInput::OverruleFinder(bool isSteered)
{
    if (finderPatience <= 0)
        return;
    if (isSteered || !senseGameEntity->Enabled())
        timeInVain = 0;
    else if (!senseGameEntity->NearestEntity())
        timeInVain += Time::Delta();
    senseGameEntity->finderEnabled = timeInVain < finderPatience;
}

// Though the legs of a stool may stand before it.
GameEntity* PlayerRigidbodyAttractToDirInput::NeededEntityUnderPointer() const
{
    for (const SenseGameEntity::DistanceInfo& info : senseGameEntity->NearbyDistanceInfos()) {
        if (!IsNeededForCard(info) || info.gameEntity->PlayerInteractions().HasPicked())
            continue;
        const Bounds box = info.gameEntity->GetBoundsSafely();
        const float radius = std::min({box.extents.x, box.extents.y, box.extents.z});
        if (RigidbodyButtonInput::WorldPointToMouseDistance(box.center, Input::MousePosition()) < radius)
            return info.gameEntity;
    }
    return nullptr;
}

/// As the player sees it.
bool PlayerRigidbodyAttractToDirInput::IsByPointer(GameEntity& thing) const
{
    constexpr float tolerance = 0.5f;
    const Bounds box = thing.GetBoundsSafely();
    return box.DistanceSquared(PointerBeside(box.center)) < tolerance * tolerance;
}

void PlayerRigidbodyAttractToDirInput::FollowPointer()
{
    pointer.Watch(IsDraggedByMouse());
    const Vec2 mouse = Input::MousePosition();
    GameEntityScreenPointDetector& detector = *gameEntityScreenPointDetector;
    detector.SetPositionByScreenPoint(mouse);
    if (GameEntity* labelled = GameEntityHintDisplayer::ThingLabelledAt(mouse);
        labelled && !Players::IsPlayerEntity(labelled) && !labelled->PlayerInteractions().HasPicked())
    {
        pointedAt = labelled;
        return;
    }
    if (GameEntity* needed = NeededEntityUnderPointer()) {
        pointedAt = needed;
        return;
    }
    const float tolerance = detector.sphereCastRadius;
    // What it is right on goes before what it only brushes, though that lie nearer to the camera.
    for (const float radius : {0.0f, tolerance}) {
        detector.sphereCastRadius = radius;
        detector.Detect(); // By itself it would answer when the pointer has stopped.
        GameEntity* found = detector.DetectedGameEntity();
        const Rigidbody* body = found ? detector.HitEntityCollider()->Body() : nullptr;
        if (found && (found->IsPlaceable() || (body && !body->Kinematic()))) {
            // There is furniture wherever he waves.
            pointedAt = pointer.HasWaved() && body && body->Kinematic() ? nullptr : found;
            break;
        }
    }
    detector.sphereCastRadius = tolerance;
    // Something far is meant only for as long as he points at it.
    if (!detector.DetectedGameEntity() && pointedAt &&
        (pointedAt == outOfReach || (pointer.HasDragged() && !IsByPointer(*pointedAt))))
        pointedAt = nullptr;
}

void PlayerRigidbodyAttractToDirInput::ChooseByMouse()
{
    Switch(senseGameEntityScreenDirSelector, false);
    // Once the drag is over, the pointer may go elsewhere.
    const bool isDragOver = IsDraggedByMouse() && !Input::MouseHeld(0) && !Input::MouseHeld(1);
    const bool isMoving = Input::MouseMovement() != Vec2::Zero && !isDragOver;
    gameEntityScreenPointDetector->Enabled(isMoving);
    if (isMoving)
        FollowPointer();
    senseGameEntity->SoughtGameEntity(pointedAt);
    // What is pointed at may come within reach only as the hand moves.
    const bool isFoot = reachBeside > 0; // By itself it goes for whatever is nearest.
    GameEntity* meant = senseGameEntity->IsGameEntityNearby(pointedAt) ? pointedAt.Get()
        : isFoot                                                       ? nullptr
                                                                       : LikeliestEntity();
    senseGameEntity->PreferedGameEntity(meant);
    if (!isDragOver)
        pointsBeside = pointer.HasDragged() && !pointedAt && !meant && !isFoot;
    senseGameEntity->IsNoneMeant(pointsBeside);
    BoolBehaviour::Set(syncIsSelectingTarget, isMoving);
    if (logInfo)
        Log::Info(this, "IsSelectingByMouse = {0}. Mouse movement = {1}", isMoving, Input::MouseMovement());
}

void PlayerRigidbodyAttractToDirInput::ChooseByStick(Vec2 direction)
{
    const bool isSelecting = direction != Vec2::Zero;
    pointer.Forget();
    pointsBeside = false;
    senseGameEntity->IsNoneMeant(false);
    SenseGameEntityScreenDirSelector& selector = *senseGameEntityScreenDirSelector;
    selector.DirInput(direction);
    if (const StickyWalker* walker = player->Walker())
        selector.WorldDirInput(attractToDir->screenDirGroundMapper.GetWorldDir(
            direction, attractToDir->Attractor()->AttractPoint(), walker->Crawler()->GroundNormal()));
    selector.Enabled(isSelecting);
    if (GameEntity* selected = selector.SelectedGameEntity(); isSelecting && selected)
        senseGameEntity->PreferedGameEntity(selected);
    else if (!isSelecting && !senseGameEntity->IsGameEntityNearby(senseGameEntity->PreferedGameEntity()))
        senseGameEntity->PreferedGameEntity(LikeliestEntity());
    BoolBehaviour::Set(syncIsSelectingTarget, isSelecting);
}

GameEntity* PlayerRigidbodyAttractToDirInput::LikeliestEntity() const
{
    const Vec3 limb = attractToDir->Attractor()->AttractPoint();
    GameEntity* likeliest = nullptr;
    float least = Unlimited;
    for (const SenseGameEntity::DistanceInfo& info : senseGameEntity->NearbyDistanceInfos())
        if (const float unlikeliness = info.gameEntity ? Unlikeliness(info) : Unlimited;
            unlikeliness < least &&
            (!pointer.HasDragged() || (IsByPointer(*info.gameEntity) && !info.IsFixed())) &&
            detour.IsWithinReach(limb, info))
        {
            least = unlikeliness;
            likeliest = info.gameEntity;
        }
    return likeliest;
}

float PlayerRigidbodyAttractToDirInput::Unlikeliness(const SenseGameEntity::DistanceInfo& info) const
{
    constexpr float beforeAllOthers = 1000;
    if (info.gameEntity->PlayerInteractions().HasPicked()) // By the other hand.
        return info.Distance() + beforeAllOthers;
    if (senseGameEntityScreenDirSelector && senseGameEntityScreenDirSelector->HasRefused(info.gameEntity))
        return info.Distance() + beforeAllOthers / 2;
    if (IsNeededForCard(info))
        return info.Distance() - beforeAllOthers;
    if (info.IsFixed())
        return info.Distance() + fixedEntityDistanceOffset;
    const Rigidbody* chest = player->Body() ? player->Body()->chestRigidbody.Get() : nullptr;
    const bool isAhead = chest && player->Walker() &&
        Dot(info.closestPointOnTarget - chest->WorldCentreOfMass(),
            player->Walker()->Crawler()->DirForward()) > 0;
    return info.Distance() - (isAhead ? entityAheadDistanceBonus : 0);
}

void PlayerRigidbodyAttractToDirInput::Reach()
{
    const SenseGameEntity::DistanceInfo* nearest = senseGameEntity->NearestDistanceInfo();
    const Vec3 limb = attractToDir->Attractor()->AttractPoint();
    attractToDir->SteerAt({});
    if (nearest)
        detour.Update(limb, *nearest);
    if (nearest && nearest->gameEntity && IsSteeredAt(nearest->gameEntity))
        attractToDir->SteerAt(detour.Waypoint().value_or(nearest->closestPointOnTarget));
    if (pointsBeside && attractToDir->ScreenDirInput() == Vec2::Zero) {
        constexpr float there = 0.15f;
        const Vec3 way = PointerBeside(limb) - limb;
        return attractToDir->WorldDirInput(way.Length() > there ? way.Normalized() : Vec3());
    }
    if (!nearest || attractToDir->ScreenDirInput() != Vec2::Zero)
        return attractToDir->WorldDirInput({});
    if (const std::optional<Vec3> waypoint = detour.Waypoint())
        return attractToDir->WorldDirInput((*waypoint - limb).Normalized());
    const bool isThere = nearest->Distance() <= stopMovingToPickingEntityDistance;
    const Rigidbody* candidate = AttachTrigger() ? AttachTrigger()->AttachingRigidbody() : nullptr;
    if (isThere && candidate && GameEntity::GetFrom(candidate) == nearest->gameEntity &&
        attractToDir->WorldDirInput() == Vec3::Zero)
        return;
    attractToDir->OverrideIdleAttractorPosition(limb);
    attractToDir->WorldDirInput(isThere ? Vec3::Zero : nearest->DirToTarget());
}

bool PlayerRigidbodyAttractToDirInput::IsSteeredAt(const GameEntity* entity) const
{
    const SenseGameEntityScreenDirSelector* selector = senseGameEntityScreenDirSelector;
    return selector && selector->Enabled() && selector->SelectedGameEntity() == entity;
}

void PlayerRigidbodyAttractToDirInput::StopReaching()
{
    detour.Forget();
    if (attractToDir)
        attractToDir->SteerAt({});
    pointedAt = outOfReach = reachedFor = nullptr;
    nearerTime = Time::Now();
    passedThing.reset();
    wayPast = {};
    pointsBeside = false;
    if (attractToDir)
        attractToDir->WorldDirInput({});
    if (senseGameEntity) {
        senseGameEntity->PreferedGameEntity(nullptr);
        senseGameEntity->SoughtGameEntity(nullptr);
        senseGameEntity->IsNoneMeant(false);
    }
    Switch(senseGameEntity, false);
    Switch(gameEntityScreenPointDetector, false);
    Switch(senseGameEntityScreenDirSelector, false);
    BoolBehaviour::Set(syncIsSelectingTarget, false);
}

// The hand takes what it reaches for, not what it brushes on the way, or the pointer passes over.
void PlayerRigidbodyAttractToDirInput::RestrictGrab()
{
    static const RigidbodyAttacherAttachTrigger::Rigidbodies nothing;
    RigidbodyAttacherAttachTrigger* trigger = AttachTrigger();
    if (!trigger)
        return;
    if (staysEmpty)
        trigger->AllowedRigidbodies(&nothing);
    else if (!senseGameEntity || !senseGameEntity->Enabled())
        trigger->AllowedRigidbodies(nullptr);
    else if (outOfReach || detour.IsBlocked() || !pointer.HasRested() || IsSteeredAt(nullptr))
        trigger->AllowedRigidbodies(&nothing);
    else if (GameEntity* wanted = senseGameEntity->NearestEntity())
        trigger->AllowedRigidbodies(&wanted->PhysicsInfo().Rigidbodies());
    else
        trigger->AllowedRigidbodies(finderPatience > 0 ? &nothing : nullptr);
}

void PlayerRigidbodyAttractToDirInput::Rest()
{
    HasInput(false);
    focusStrengthUpdater.Update(false, 0);
    pointer.Forget();
    StopReaching();
    if (!attractToDir)
        return;
    attractToDir->ScreenDirInput({});
    attractToDir->AttractStrength(0);
}

/// Lifts what a hand holds while the player steers it, and lowers it when he doesn't.
class PlayerRigidbodyAttractToDirHeightOffsetByPicked : public Component
{
public:
    float pickedHasInputHeightOffset = 0.3f;
    float pickedNoInputHeightOffset = -0.1f;
    float heightIncreaseSpeed = 0.2f;
    float heightDecreaseSpeed = 0.4f;
    Curve heightScaleByGroundStrength{{0.2f, 0}, {0.5f, 1}};
    Ref<PlayerObjectPicker> objectPicker;
    Ref<RigidbodyAttractToDir> attractToDir;
    Ref<PlayerRigidbodyAttractToDirInput> attractToDirInput;
    bool logInfo = false;

    void OnEnable() override
    {
        if (attractToDir)
            attractToDir->heightOnGroundOffseter.AddNumber(heightOffset);
    }
    void OnDisable() override
    {
        if (attractToDir)
            attractToDir->heightOnGroundOffseter.RemoveNumber(heightOffset);
    }
    void OnFrame() override
    {
        const float target = TargetOffset();
        if (logInfo)
            Log::Info(this, "Target height offset = {0}", target);
        const float speed = target >= heightOffset->value ? heightIncreaseSpeed : heightDecreaseSpeed;
        heightOffset->value = MoveToward(heightOffset->value, target, speed * Time::Delta());
    }

private:
    float TargetOffset() const
    {
        if (!objectPicker || !attractToDir || !objectPicker->PickedRigidbody())
            return 0;
        const float offset = attractToDirInput && attractToDirInput->HasInput() ? pickedHasInputHeightOffset
                                                                                : pickedNoInputHeightOffset;
        if (!attractToDir->groundDetector)
            return offset;
        const float ground = attractToDir->groundDetector->GroundStrength(),
                    scale = heightScaleByGroundStrength.Evaluate(ground);
        if (logInfo)
            Log::Info(this, "GroundStrength = {0:p0}, Height offset scale = {1:p0}", ground, scale);
        return offset * scale;
    }

    NumberStack::Number heightOffset =
        NumberStack::MakeNumber("PlayerRigidbodyAttractToDirHeightOffsetByPicked", 0);

    DESCRIBE(PlayerRigidbodyAttractToDirHeightOffsetByPicked, Component,
        (pickedHasInputHeightOffset, pickedNoInputHeightOffset, heightIncreaseSpeed, heightDecreaseSpeed,
            heightScaleByGroundStrength, objectPicker, attractToDir, attractToDirInput, logInfo))
};

}
