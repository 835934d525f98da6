#pragma once
#include "engine/rendering/Camera.h"
#include "framework/RunOrder.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/locomotion/walker/StickyWalkerScreenDirTurnerLock.h"

namespace game {

/// Turns a walker to where the player points on the screen, whatever surface it clings to.
class StickyWalkerScreenDirTurner : public Component
{
public:
    static constexpr int runOrder = RunOrder::beforeWalkers;

    enum class InputMethod
    {
        ScreenDir = 0,
        TargetForward = 1
    };
    enum class GroundFacing
    {
        Front = 0,
        Back = 1
    };

    int fixedDirectionsCount = 0; ///< From 1 on the player can only point in so many directions.
    Curve inputToTurnStrength{{0, 0}, {1, 1}};
    float frontFaceMaxAngleToCameraPlane =
        105; ///< Ground that leans farther away faces away from the camera.
    Ref<BoolBehaviour> isBehindWall;
    StickyWalkerScreenDirTurnerLock dirLock;
    Ref<Transform> screenDirWaypoint; ///< Is turned to show the wanted direction.
    Ref<BoolBehaviour> onBack;
    bool logInfo = false;

    Ref<StickyWalker> Walker() const;

    // Whoever steers writes one of them, normally in each frame.
    Vec2 ScreenDirInput() const { return screenDirInput; }
    void ScreenDirInput(Vec2 value);
    Vec3 TargetForwardInput() const { return targetForwardInput; }
    void TargetForwardInput(Vec3 value);

    bool HasTurnInput() const;
    bool IsDirLocked() const { return activeInputMethod == InputMethod::ScreenDir && dirLock.IsLocked(); }
    bool IsBehindWall() const { return BoolBehaviour::Get(isBehindWall, false); }
    /// Degrees that it still has to turn.
    float WalkerDirAngleToScreenDir() const { return walkerDirAngleToScreenDir; }
    GroundFacing CurrentGroundFacing() const { return currentGroundFacing; }
    bool GroundIsFront() const { return groundIsFront; }

    void OnPhysicsStep() override;
    void OnDisable() override;

private:
    void LookAtGround(const Camera* camera);
    Vec3 Mapped(const Camera* camera) const;
    void KeepCourse(const Camera* camera);
    /// Gives the direction that the marker shows.
    Vec3 Steer(const Camera* camera);

    InputMethod activeInputMethod = InputMethod::ScreenDir;
    Vec2 screenDirInput;
    Vec3 targetForwardInput;
    bool keepsCourse = false;
    Vec3 courseAxis; ///< Round which it goes while its direction is locked.
    float walkerDirAngleToScreenDir = 0;
    GroundFacing currentGroundFacing = GroundFacing::Front;
    bool groundIsFront = true;
    mutable Ref<StickyWalker> walker;

    DESCRIBE(StickyWalkerScreenDirTurner, Component,
        (fixedDirectionsCount, inputToTurnStrength, frontFaceMaxAngleToCameraPlane, isBehindWall, dirLock,
            screenDirWaypoint, onBack, logInfo),
        ((void(Vec2))ScreenDirInput, (void(Vec3))TargetForwardInput, HasTurnInput, IsDirLocked, IsBehindWall,
            WalkerDirAngleToScreenDir, CurrentGroundFacing, GroundIsFront))
};
DESCRIBE_ENUM(StickyWalkerScreenDirTurner::InputMethod, ScreenDir, TargetForward)
DESCRIBE_ENUM(StickyWalkerScreenDirTurner::GroundFacing, Front, Back)

}
