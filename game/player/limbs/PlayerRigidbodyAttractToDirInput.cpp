#include "game/player/limbs/PlayerRigidbodyAttractToDirInput.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/Camera.h"
#include "engine/system/Screen.h"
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

bool PlayerRigidbodyAttractToDirInput::IsButtonDown() const
{
    return player && Vinput::GetButton(player->Id(), AttractButtonName());
}

bool PlayerRigidbodyAttractToDirInput::AttractButton() const
{
    return IsButtonDown() || (player && (Time::Now() - lastPressTime < leastPressTime || ReachesOn()));
}

void PlayerRigidbodyAttractToDirInput::NoticePress()
{
    if (player && Vinput::GetButtonDown(player->Id(), AttractButtonName())) {
        lastPressTime = Time::Now();
        pointerAtPress = Input::MousePosition();
        wantsSomething = reachOnTime > 0 && !IsDraggedByMouse();
        hasSteered = false;
    }
    // Who has steered it saw what was marked: only after a mere tap does he still want that.
    constexpr float tap = 0.4f;
    const bool givesUp = !IsButtonDown() && wasPressed && hasSteered && Time::Now() - lastPressTime > tap;
    wantsSomething = wantsSomething && !HoldsSomething() && !givesUp;
}

bool PlayerRigidbodyAttractToDirInput::ReachesOn() const
{
    constexpr float longest = 4, patience = 1.6f;
    const float elapsed = Time::Now() - lastPressTime;
    const bool isSteered = attractToDir && attractToDir->ScreenDirInput() != Vec2::Zero;
    return wantsSomething &&
        (elapsed < reachOnTime || (elapsed < longest && !isSteered && reach.IsGettingNearer(patience)));
}

bool PlayerRigidbodyAttractToDirInput::IsSpared(const SenseGameEntity::DistanceInfo& thing) const
{
    constexpr float heavy = 15;
    return wantsSomething && !IsButtonDown() && !IsNeededForCard(thing) &&
        (thing.IsFixed() || (thing.gameEntity && thing.gameEntity->PhysicsInfo().TotalMass() > heavy));
}

// Who plays with the keys has his mouse lying somewhere, and touches it now and then.
bool PlayerRigidbodyAttractToDirInput::MeansPointer() const
{
    constexpr float moved = 0.06f; // Of the screen's height.
    return HasFeature(InputMethodDetector::CurrentInput(), InputMethodFeature::UseMouse) &&
        (IsDraggedByMouse() ||
            Distance(Input::MousePosition(), pointerAtPress) > moved * static_cast<float>(Screen::Height()));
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
    if (senseGameEntityScreenDirSelector)
        senseGameEntityScreenDirSelector->NoteWhereTheHandIs();
    NoticePress();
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
    carry.PutAt(place, player->Walker()->Crawler()->GroundNormal());
}

std::optional<HandCarry::Hand> PlayerRigidbodyAttractToDirInput::FullHand() const
{
    GameEntity* held = HoldsSomething() ? playerObjectPicker->PickedGameEntity() : nullptr;
    if (!held)
        return std::nullopt;
    const GameEntityScreenPointDetector* detector = gameEntityScreenPointDetector;
    return HandCarry::Hand{
        *player, *attractToDir, *held, detector ? detector->layerMask : LayerMask{0}, AttractButton()};
}

void PlayerRigidbodyAttractToDirInput::CarryHeld(Vec2 direction, bool isSteeredOn)
{
    const std::optional<HandCarry::Hand> hand = FullHand();
    if (!hand)
        carry.Rest();
    else if (IsDraggedByMouse() ? carry.FollowPointer(*hand, pointer)
                                : carry.FollowStick(*hand, direction, isSteeredOn))
        lastInputTime = Time::Now();
}

bool PlayerRigidbodyAttractToDirInput::IsSettingDown() const
{
    GameEntity* held = HoldsSomething() ? playerObjectPicker->PickedGameEntity() : nullptr;
    return held && attractToDir && carry.IsUnderWay(*attractToDir, *held);
}

void PlayerRigidbodyAttractToDirInput::Steer()
{
    if (carry.IsPutting() && HoldsNeeded() && !AttractButton() && !player->IsDashing()) {
        lastInputTime = Time::Now();
        return carry.PutDown(*FullHand());
    }
    const Vec2 stick = Vinput::GetAxis2D(player->Id(), horizontalAxisName, verticalAxisName, true);
    if (logInfo)
        Log::Info(this, "Raw {0} = {1:f2}", "dirInput", stick.Length());
    const bool mayPoint = AttractButton() || !holdAttractButtonToInputDir;
    const Vec2 direction = mayPoint ? stick : Vec2::Zero;
    // On his way with it he carries it as if he were sent there.
    const bool letsHimCrawl = LetsHimCrawl();
    HasInput((AttractButton() || direction != Vec2::Zero) && !IsCarryingOn() && !letsHimCrawl);
    const bool attracts = (attractOnHasInput && HasInput()) ||
        (attractOnPickedHasInputAndNotWalking && !HasWalkedAfterHandInput() && HoldsSomething());
    attractToDir->ScreenDirInput(letsHimCrawl ? Vec2::Zero : direction);
    NoticeWhatHeHolds();
    const bool hasChanged = std::exchange(wasFull, HoldsSomething()) != HoldsSomething();
    if (hasChanged || !AttractButton())
        pointer.Forget();
    if (hasChanged)
        carry.Begin(*attractToDir);
    if (const std::optional<HandCarry::Hand> hand = FullHand())
        carry.FeelWeight(*hand);
    const bool isTap = AttractButton() && !IsButtonDown() && !ReachesOn();
    attractToDir->AttractStrength(!attracts ? 0 : isTap ? 0.6f : 1);
    focusStrengthUpdater.Update(attracts, stick.Length());
    // Until the next press, though the card may be content before that.
    if (!std::exchange(wasPressed, IsButtonDown()) && wasPressed)
        staysEmpty = playerObjectPicker && CardWantsEmpty(playerObjectPicker->HandGameEntity());
    wantsSomething = wantsSomething && !staysEmpty;
    if (!senseGameEntity || !attracts || staysEmpty || HoldsSomething()) {
        StopReaching();
        // It gives way while the other hand reaches for something, or he couldn't stretch after that.
        if (HoldsSomething() && !AttractButton() && OtherHandReaches())
            attractToDir->OverrideIdleAttractorPosition(attractToDir->Attractor()->AttractPoint());
        return CarryHeld(direction, !AttractButton() && stick != Vec2::Zero);
    }
    OverruleFinder(direction != Vec2::Zero || pointsBeside);
    senseGameEntity->Enabled(true);
    const bool isPushedByKeys = direction != Vec2::Zero && !IsDraggedByMouse();
    if (gameEntityScreenPointDetector && !isPushedByKeys && MeansPointer())
        ChooseByMouse();
    else if (senseGameEntityScreenDirSelector)
        ChooseByStick(direction);
    Reach();
}

bool PlayerRigidbodyAttractToDirInput::OtherHandReaches() const
{
    const PlayerObjectsPicker* hands = player->ObjectsPicker();
    return hands && std::ranges::any_of(hands->ObjectPickers(), [this](const PlayerObjectPicker* hand) {
        const auto input = hand ? hand->Get<PlayerRigidbodyAttractToDirInput>() : nullptr;
        return input && input != this && input->HasInput() && !input->HoldsSomething();
    });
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
    const bool isRefused = taken && !now && lastPressTime > takeTime && Time::Now() - lastPressTime < tap &&
        Time::Now() - takeTime < atOnce && Distance(limb, takePlace) < moved && !IsDraggedByMouse();
    if (isRefused && player->ObjectsPicker())
        for (const PlayerObjectPicker* hand : player->ObjectsPicker()->ObjectPickers())
            if (const auto input = hand ? hand->Get<PlayerRigidbodyAttractToDirInput>() : nullptr;
                input && input->senseGameEntityScreenDirSelector)
                input->senseGameEntityScreenDirSelector->Refuse(
                    *taken, senseGameEntityScreenDirSelector->LastPushes());
    taken = now;
    takeTime = Time::Now();
    takePlace = limb;
}

std::optional<Vec3> PlayerRigidbodyAttractToDirInput::PlaceOutOfReach() const
{
    const bool crawlsElsewhere = !IsButtonDown() && attractToDir->ScreenDirInput() != Vec2::Zero;
    if (const std::optional<Vec3> place = reach.PlaceOutOfReach(); place && !crawlsElsewhere)
        return place;
    return IsCarryingOn() ? carry.PlaceOutOfReach() : std::nullopt;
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
        (pointedAt == reach.TooFar() || (pointer.HasDragged() && !IsByPointer(*pointedAt))))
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
    hasSteered |= isSelecting;
    if (isSelecting)
        senseGameEntity->LooksAfar(true);
    pointer.Forget();
    pointsBeside = false;
    senseGameEntity->IsNoneMeant(false);
    HandAim& selector = *senseGameEntityScreenDirSelector;
    selector.DirInput(direction);
    if (const StickyWalker* walker = player->Walker()) {
        const Vec3 up = walker->Crawler()->GroundNormal();
        selector.WorldDirInput(attractToDir->screenDirGroundMapper.GetWorldDir(
                                   direction, attractToDir->Attractor()->AttractPoint(), up),
            up);
    }
    selector.Enabled(isSelecting);
    if (GameEntity* selected = selector.SelectedGameEntity(); isSelecting && selected)
        senseGameEntity->PreferedGameEntity(selected);
    else if (const SenseGameEntity::DistanceInfo* nearest = senseGameEntity->NearestDistanceInfo();
             !isSelecting &&
             (!senseGameEntity->IsGameEntityNearby(senseGameEntity->PreferedGameEntity()) ||
                 (nearest && IsSpared(*nearest))))
    {
        // Whoever has steered it meant that thing and no other.
        const bool isLost = hasSteered && !IsButtonDown();
        senseGameEntity->PreferedGameEntity(isLost ? nullptr : LikeliestEntity());
        wantsSomething = wantsSomething && (IsButtonDown() || senseGameEntity->PreferedGameEntity());
    }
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
    if (senseGameEntityScreenDirSelector && senseGameEntityScreenDirSelector->HasRefused(info.gameEntity) &&
        !CardCountsPicksOf(info.gameEntity))
        return info.Distance() + beforeAllOthers / 2;
    const bool isNeeded = IsNeededForCard(info);
    if (IsSpared(info) || (!isNeeded && info.Distance() > senseGameEntity->Reach()))
        return Unlimited;
    if (isNeeded) // From afar it goes after what lies beside him.
        return info.Distance() <= senseGameEntity->Reach() ? info.Distance() - beforeAllOthers
                                                           : fixedEntityDistanceOffset;
    constexpr float reluctance = 0.1f; // But nor does he want to move the armchair.
    if (hasSteered && senseGameEntityScreenDirSelector &&
        senseGameEntityScreenDirSelector->HasLetGo(info.gameEntity)) // Who just grabs again wants it again.
        return info.Distance() + fixedEntityDistanceOffset + reluctance;
    if (info.IsFixed() || BearsAnother(*info.gameEntity))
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
    const bool isLeftToHim = wantsSomething && nearest && !nearest->IsFixed() && !pointedAt &&
        attractToDir->ScreenDirInput() == Vec2::Zero;
    reach.Update({*player, limb, senseGameEntity->Reach(), reachBeside, detour},
        {IsSteeredAt(nullptr) ? nullptr : nearest, pointedAt, !pointer.HasRested(), isLeftToHim});
    // Where he crawls on to may be another way.
    constexpr float patience = 0.15f;
    if (IsButtonDown() || !IsSteeredAt(nullptr))
        meantTime = Time::Now();
    else if (Time::Now() - meantTime > patience)
        ForgetTap();
    attractToDir->SteerAt({});
    if (nearest)
        detour.Update(limb, *nearest);
    if (nearest && nearest->gameEntity && IsSteeredAt(nearest->gameEntity))
        attractToDir->SteerAt(detour.Waypoint().value_or(nearest->closestPointOnTarget));
    if (reachBeside > 0 && nearest && LiesWhereHeSteers(nearest->closestPointOnTarget))
        attractToDir->SteerAt(nearest->closestPointOnTarget);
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

/// As seen from him: from the foot a ball before his head lies another way.
bool PlayerRigidbodyAttractToDirInput::LiesWhereHeSteers(Vec3 place) const
{
    constexpr float widest = 45;
    const Rigidbody* chest = player->Body() ? player->Body()->chestRigidbody.Get() : nullptr;
    const Vec2 way = attractToDir->ScreenDirInput();
    if (!chest || way == Vec2::Zero)
        return false;
    const Camera& camera = *Camera::Main();
    return Angle((camera.WorldToScreen(place) - camera.WorldToScreen(chest->WorldCentreOfMass())).XY(), way) <
        widest;
}

bool PlayerRigidbodyAttractToDirInput::BearsAnother(GameEntity& thing) const
{
    return std::ranges::any_of(senseGameEntity->NearbyDistanceInfos(), [&thing](const auto& other) {
        return other.gameEntity && other.gameEntity != &thing && !other.IsFixed() &&
            HandAim::LiesOn(*other.gameEntity, thing);
    });
}

bool PlayerRigidbodyAttractToDirInput::IsSteeredAt(const GameEntity* entity) const
{
    const HandAim* selector = senseGameEntityScreenDirSelector;
    return selector && selector->Enabled() && selector->SelectedGameEntity() == entity;
}

bool PlayerRigidbodyAttractToDirInput::IsSure() const
{
    const HandAim* aim = senseGameEntityScreenDirSelector;
    return !aim || !aim->Enabled() || aim->IsSure();
}

void PlayerRigidbodyAttractToDirInput::StopReaching()
{
    detour.Forget();
    if (attractToDir)
        attractToDir->SteerAt({});
    pointedAt = nullptr;
    reach.Forget();
    pointsBeside = false;
    if (attractToDir)
        attractToDir->WorldDirInput({});
    if (senseGameEntity) {
        senseGameEntity->PreferedGameEntity(nullptr);
        senseGameEntity->SoughtGameEntity(nullptr);
        senseGameEntity->LooksAfar(false);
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
    else if (reach.TooFar() || detour.IsBlocked() || !pointer.HasRested() || IsSteeredAt(nullptr))
        trigger->AllowedRigidbodies(&nothing);
    else if (const auto* wanted = senseGameEntity->NearestDistanceInfo(); wanted && wanted->gameEntity)
        trigger->AllowedRigidbodies(
            IsSpared(*wanted) ? &nothing : &wanted->gameEntity->PhysicsInfo().Rigidbodies());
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
