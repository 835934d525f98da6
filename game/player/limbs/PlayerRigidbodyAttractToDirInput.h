#pragma once
#include "framework/RunOrder.h"
#include "game/player/PlayerFinder.h"
#include "game/player/actions/PlayerFocusStrength.h"
#include "game/player/limbs/HandBumps.h"
#include "game/player/limbs/HandCarry.h"
#include "game/player/limbs/LimbAim.h"
#include "game/player/limbs/LimbReach.h"
#include "game/player/limbs/PointerWatch.h"
#include "game/player/limbs/RigidbodyAttractToDir.h"

namespace game {

class GameEntityScreenPointDetector;
class PlayerObjectPicker;
class RigidbodyAttacherAttachTrigger;
class SenseGameEntity;

/// Lets the player move one of the man's limbs: he holds its button and points with the stick. While he
/// doesn't, it reaches by itself for what lies before him. `LimbAim` says which thing is meant.
class PlayerRigidbodyAttractToDirInput : public Component
{
public:
    static constexpr int runOrder = RunOrder::limbWishes;

    Event<GameEntity*> InVain; ///< The player has clicked on that, and the hand is full or doesn't get there.

    Ref<RigidbodyAttractToDir> attractToDir;
    bool attractOnHasInput = true;
    bool attractOnPickedHasInputAndNotWalking = true; ///< A full hand stays where it is until he crawls on.
    std::string attractButtonName = "Pick";
    bool holdAttractButtonToInputDir = true;
    std::string horizontalAxisName = "Horizontal", verticalAxisName = "Vertical";
    PlayerFocusStrengthUpdater focusStrengthUpdater;
    Ref<SenseGameEntity> senseGameEntity;
    Ref<PlayerObjectPicker> playerObjectPicker;
    float stopMovingToPickingEntityDistance = 0.1f;
    /// After so long with nothing to reach for, the sensor's finder is switched off; 0 for never. So the rug
    /// is had by insisting, and not by every grab that misses.
    float finderPatience = 0;
    float leastPressTime = 0; ///< A shorter press counts for as long, but not as strongly.
    /// An empty hand reaches on for so long after the button was pressed, and longer while it gets nearer:
    /// who taps beside a thing wants it.
    float reachOnTime = 0;
    /// Of a foot: farther off it doesn't kick. He crawls past what the mouse drags it to until that lies so
    /// near.
    float reachBeside = 0;
    LimbDetour detour;
    Ref<LimbAim> senseGameEntityScreenDirSelector; ///< Says what the player means; none: the nearest thing.
    Ref<GameEntityScreenPointDetector> gameEntityScreenPointDetector; ///< What the pointer lies on.
    Ref<BoolBehaviour> hasInput; ///< Without it he has no use of the limb.
    Ref<BoolBehaviour> syncIsSelectingTarget, syncSenseGameEntityEnabled;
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
    /// The limb is to act, though the player may have let go of its button.
    bool AttractButton() const;
    bool IsButtonDown() const;
    /// It was for something else than to take a thing.
    void ForgetTap() { wantsSomething = false; }
    /// What the mouse dragged it to, as long as the limb has not got it.
    GameEntity* PointedGameEntity() const
    {
        return senseGameEntityScreenDirSelector ? senseGameEntityScreenDirSelector->PointedAt() : nullptr;
    }
    /// Not long ago it was farther from that than ever since.
    bool IsGettingNearer(float patience) const
    {
        return PointedGameEntity() && reach.IsGettingNearer(patience);
    }
    /// What the player means, where the limb doesn't get unless he crawls nearer.
    GameEntity* OutOfReach() const { return reach.OutOfReach(); }
    /// Where he must go for it, or for a full hand to get where the mouse holds it.
    std::optional<Vec3> PlaceOutOfReach() const;
    bool IsCarryingOn() const { return carry.TakesHimAlong() || bumps.RunUp(); }
    /// Its button no longer keeps him from crawling: what the player goes on pushing is he.
    bool LetsHimCrawl() const
    {
        return !IsDraggedByMouse() && (HoldsSomething() ? carry.FollowsPush() : isPushedOn);
    }
    const HandCarry& Carry() const { return carry; }
    /// What it holds is still on its way onto a seat or a table.
    bool IsSettingDown() const;
    /// It holds something that the card is about.
    bool HoldsNeeded() const;
    /// Brings what the hand holds there, as far as the arm reaches, unless he is steered otherwise.
    void PutAt(Vec3 place);
    /// Brings it onto that thing, if the card asks for it; he goes along.
    bool BringTo(GameEntity* place);
    /// He is sent elsewhere, and neither comes anew to what he bumps, nor brings on what he holds.
    void ForgetPlace()
    {
        bumps.Forget();
        carry.Forget();
    }
    /// What it goes for is meant, and not only on the way there.
    bool IsSure() const
    {
        return !senseGameEntityScreenDirSelector || senseGameEntityScreenDirSelector->IsSure();
    }
    /// Whether it is free to take that thing, if the player asks for no more than a click does: it is empty,
    /// and the thing is neither furniture nor fixed.
    bool MayFetch(GameEntity& thing) const;
    /// The same, if it were empty.
    bool WouldFetch(GameEntity& thing) const;
    /// He goes up to the thing, and the hand takes it, unless he is steered otherwise; none: no longer.
    void Fetch(GameEntity* thing);
    GameEntity* Fetched() const { return fetched; }
    /// It holds what it was sent for, and not what it reached for.
    bool HasFetched() const { return hasFetched; }
    GameEntity* Held() const;
    float DistanceTo(GameEntity& thing) const;
    /// The player has told it to.
    void NoticeLetGo(GameEntity& thing);
    bool HasWalkedAfterHandInput() const { return lastInputTime < lastWalkTime; }

    void OnFrame() override;
    void OnDisable() override;

private:
    bool HoldsSomething() const;
    RigidbodyAttacherAttachTrigger* AttachTrigger() const;
    void NoticePress();
    void NoticeFetch();
    bool ReachesOn() const;
    bool MeansPointer() const;
    /// What the card wants together, once he has both.
    void BringHeldTogether();
    /// Once he rests beside the ring in which the card wants what he holds.
    void BringHeldIntoRing();
    /// Where he rests beside what the card wants something bumped on, he does so until the line is full or
    /// the player steers him.
    bool Bumps();
    /// A full hand carries what it has, and an empty one reaches for what the player means.
    void Steer();
    /// Whether the limb follows the player's wish, and not only his crawl.
    bool Attracts(Vec2 push);
    /// It has taken something, or let go.
    void NoticeGrasp();
    /// Emptied because the card asks for an empty hand, it stays so until the next press, though the card may
    /// be content before that, or until it is sent for something.
    void NoticeRelease();
    void ReachFor(Vec2 push);
    /// Whether the player goes on pushing an empty hand that gets no farther, and finds nothing there.
    bool IsPushedOn(Vec2 push);
    bool OtherHandReaches() const;
    void OverruleFinder(bool isSteered);
    void Choose(Vec2 push);
    bool IsDraggedByMouse() const { return !overrideButtonName.empty(); }
    std::optional<HandCarry::Hand> FullHand() const;
    void CarryHeld(Vec2 direction, bool isSteeredOn);
    void Reach();
    void StopReaching();
    void RestrictGrab();
    void Rest();

    Ref<Player> player;
    LimbReach reach;
    HandCarry carry;
    HandBumps bumps;
    bool wasFull = false, wasPressed = false, staysEmpty = false, wantsSomething = false, hasSteered = false;
    float takeTime = 0;
    Vec3 takePlace;
    Ref<GameEntity> fetched;
    bool hasFetched = false;
    float fetchStart = 0, fetchProgressTime = 0;
    std::string overrideButtonName;
    float lastPressTime = -Unlimited, lastInputTime = 0, lastWalkTime = 0, timeInVain = 0, meantTime = 0;
    Vec3 stuckAt;
    float stuckSince = 0;
    bool isPushedOn = false;
    Vec2 pointerAtPress;
    PointerWatch pointer;

    DESCRIBE(PlayerRigidbodyAttractToDirInput, Component,
        (attractToDir, attractOnHasInput, attractOnPickedHasInputAndNotWalking, attractButtonName,
            holdAttractButtonToInputDir, horizontalAxisName, verticalAxisName, focusStrengthUpdater,
            senseGameEntity, playerObjectPicker, stopMovingToPickingEntityDistance, finderPatience,
            leastPressTime, reachOnTime, reachBeside, detour, senseGameEntityScreenDirSelector,
            gameEntityScreenPointDetector, hasInput, syncIsSelectingTarget, syncSenseGameEntityEnabled,
            logInfo, playerFinder),
        ((void(bool))HasInput, OverrideButtonName, AttractButton, HasWalkedAfterHandInput))
};

}
