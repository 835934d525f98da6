#pragma once
#include "framework/input/InputMethodDetector.h"
#include "game/locomotion/crawlers/CrawlRoute.h"
#include "game/locomotion/walker/StickyWalkerScreenDirTurner.h"
#include "game/player/actions/PlayerActionDashInput.h"
#include "game/player/actions/PlayerFocusStrength.h"

namespace game {

class GameEntity;
class PlayerRigidbodyAttractToDirInput;

/// Makes the man crawl where the player wants: it keeps his dash going for as long as there is input, as
/// strongly as the stick is pushed, and turns him.
class PlayerInputDriveCar : public Component
{
public:
    enum class TurnMethod
    {
        DriveCar = 0, ///< Left and right turn him, up goes ahead.
        ScreenDir = 1 ///< He goes where the stick points on the screen.
    };
    /// He turns before he crawls, unless it is just a little.
    struct SlightTurnSettings
    {
        float thresholdWalkerDirAngleToScreenDir = 15;

        DESCRIBE(SlightTurnSettings, void, (thresholdWalkerDirAngleToScreenDir))
    };
    struct MouseTargetInputSettings
    {
        Curve distanceToDirInput{{0.1f, 0.5f}, {0.4f, 1}}; ///< From the mouse to his head.
        float stopMovingDistance = 0.2f;                   ///< So near he is there.
        float patience = 3; ///< He stops once he has come no nearer for so long.
        bool logInfo = false;

        DESCRIBE(MouseTargetInputSettings, void, (distanceToDirInput, stopMovingDistance, patience, logInfo))
    };
    struct DirByMouseTargetPositionCalculator
    {
        float targetLineToGroundUpMinAngle = 30; ///< A target right above him is no direction.
        bool logInfo = false;

        Vec3 CalculateTargetForwardInput(Vec3 headPosition, Vec3 targetPosition, Vec3 groundUp) const;

        DESCRIBE(DirByMouseTargetPositionCalculator, void, (targetLineToGroundUpMinAngle, logInfo))
    };

    Ref<Player> player;
    Ref<StickyWalker> walker;
    Ref<PlayerActionDashInput> dashInput; ///< Must keep its hands off the dash.
    Ref<StickyWalkerScreenDirTurner> screenDirTurner;
    PlayerFocusStrengthUpdater focusStrengthUpdater;
    SlightTurnSettings slightTurnSettings;
    MouseTargetInputSettings mouseTargetInputSettings;
    Curve dirInputScaleByTimeSinceLastHandFootAction{{0, 1}};
    Curve dirInputToWalkEnergy{{0, 0}, {0.5f, 0.25f}, {1, 1}};
    std::vector<std::string> cancelMoveButtonNames; ///< Whoever moves a hand with the stick doesn't walk.
    std::vector<Ref<PlayerRigidbodyAttractToDirInput>> hands; ///< What they don't reach he crawls up to.
    TurnMethod defaultTurnMethod = TurnMethod::ScreenDir;
    TurnMethod keyboardTurnMethod = TurnMethod::DriveCar;
    TurnMethod touchTurnMethod = TurnMethod::DriveCar;
    Ref<NumberBehaviour> currentTurnMethodSync;
    float screenDirTurnMinInput = 0.2f;
    bool holdMouseButtonToStaticTurn = true;
    float staticTurnSidewardMoveRadius = 0; ///< Turning on the spot he swings about a point beside him.
    DirByMouseTargetPositionCalculator dirByMouseCalculator;
    Ref<BoolBehaviour> hasTurnInput;
    bool logInfo = false;

    TurnMethod CurrentTurnMethod() const;
    bool IsStaticTurning() const { return isStaticTurning; }
    void TurnStrength(float value);

    /// He goes to that point of the world, until he is there or something else steers him.
    void SetMouseTargetPosition(Vec3 position);
    /// That point is on it. If the card asks him to go there, he doesn't stop before that is done.
    void MouseTargetThing(GameEntity* thing);
    /// What he holds belongs there, as the card says: he goes and puts it on top. Otherwise he may go
    /// anywhere.
    bool BringTo(GameEntity* place);
    /// His nearest free hand takes the thing, and he goes where it gets there. False if it isn't to be had by
    /// a click, or the card means something else by that.
    bool Fetch(GameEntity* thing);
    /// False if he had nothing to fetch.
    bool StopFetching();
    void ClearMouseTargetPosition() { mouseTargetPositionEnabled = false; }
    /// Where he was sent, or as near to that as he could get, until he is sent elsewhere.
    bool HasStoppedAtMouseTarget() const { return finishedPosition.has_value(); }
    const std::optional<Vec3>& StoppedAt() const { return finishedPosition; }
    /// Somewhere, or for something. Once he has nodded off, he has to be sent anew.
    bool IsSent() const;
    /// By a stick, a key or a button that is for him.
    bool IsToldOtherwise() const;
    /// Forgets all places: he is elsewhere now, or has nodded off.
    void StartAfresh();
    bool MouseTargetPositionEnabled() const { return mouseTargetPositionEnabled; }
    Vec3 MouseTargetPosition() const { return mouseTargetPosition; }
    /// On his way to what a hand doesn't reach.
    bool IsFollowingHand() const;
    bool DisableMouseScreenDirTurn() const { return disableMouseScreenDirTurn; }
    void DisableMouseScreenDirTurn(bool value) { disableMouseScreenDirTurn = value; }

    void OnFrame() override;
    void OnDisable() override;
    void OnDrawGuides(bool isPicked) override;

private:
    void IsStaticTurning(bool value);
    /// The nearest that may take it.
    PlayerRigidbodyAttractToDirInput* FreeHandFor(GameEntity& thing) const;
    void TellWhatIsInVain() const;

    bool IsWalkingCancelled() const;
    // These turn him, and tell how strongly he should go.
    float FollowHand(Vec3 place);
    float SteerLikeCar();
    float SteerByScreenDir();
    float PointWithStick();
    float PointWithMouse();
    bool MouseSteers() const;
    float InputLengthFor(float distance) const;
    // On the way to where the mouse sent him.
    void PlanWay();
    std::optional<Vec3> PlaceOutOfHandsReach() const;
    Vec3 WayToMouseTarget(Vec3 headPosition);
    bool IsGettingNowhere(Vec3 headPosition);
    /// Nothing lies between, such as the board of the table that he was sent onto.
    bool IsMouseTargetOpen() const;
    /// With his belly too, on the same ground.
    bool LiesAtMouseTarget() const;
    void FollowMouseTarget();
    float GoToMouseTarget(Vec3 headPosition);
    /// The hand that brings something for the card.
    PlayerRigidbodyAttractToDirInput* BringingHand() const;
    bool IsAtRingForHeld(Vec3 position) const;
    /// Its arm decides how near he must get.
    bool PutsOntoTop() const;
    void SwingAside();
    void Crawl(float inputLength);

    bool isStaticTurning = false;
    float lastStaticTurnStartTime = 0;
    float lastHandFootActionTime = -999;
    bool mouseTargetPositionEnabled = false, isFollowingHand = false, wasExhausted = false;
    Vec3 mouseTargetPosition;
    Ref<GameEntity> mouseTargetThing;
    Ref<GameEntity> wantedInVain; ///< The player has clicked on that, and no hand was free.
    CrawlRoute route;
    Vec3 plannedPosition;        ///< Where the route leads.
    bool isToComeNearer = false; ///< Sent again to the ring beside which he had stopped.
    bool isSentOut = false;      ///< That is a way out: he isn't there before he is gone.
    float leastLeft = 0, lastProgressTime = 0;
    float lastApartTime = 0;              ///< When he last wasn't there yet.
    std::optional<Vec3> finishedPosition; ///< The pointer may still be held there.
    bool disableMouseScreenDirTurn = false;

    DESCRIBE(PlayerInputDriveCar, Component,
        (player, walker, dashInput, screenDirTurner, focusStrengthUpdater, slightTurnSettings,
            mouseTargetInputSettings, dirInputScaleByTimeSinceLastHandFootAction, dirInputToWalkEnergy,
            cancelMoveButtonNames, hands, defaultTurnMethod, keyboardTurnMethod, touchTurnMethod,
            currentTurnMethodSync, screenDirTurnMinInput, holdMouseButtonToStaticTurn,
            staticTurnSidewardMoveRadius, dirByMouseCalculator, hasTurnInput, logInfo),
        (SetMouseTargetPosition, ClearMouseTargetPosition, (void(float))TurnStrength,
            (void(bool))DisableMouseScreenDirTurn, CurrentTurnMethod, (bool() const)IsStaticTurning,
            MouseTargetPositionEnabled, MouseTargetPosition, HasStoppedAtMouseTarget, IsFollowingHand))
};
DESCRIBE_ENUM(PlayerInputDriveCar::TurnMethod, DriveCar, ScreenDir)

}
