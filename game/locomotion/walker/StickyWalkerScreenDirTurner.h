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
    float turnRadius = 0; ///< The walker turns about a point so far behind it.
    /// Ground that leans farther away faces away from the camera.
    float frontFaceMaxAngleToCameraPlane = 105;
    Ref<BoolBehaviour> isBehindWall;
    StickyWalkerScreenDirTurnerLock dirLock;
    Ref<Transform> screenDirWaypoint; ///< Is turned to show the wanted direction.
    Ref<BoolBehaviour> onBack;
    bool logInfo = false;

    /// The way that the player points out, before the walker is turned to it. Who knows a better one, such as
    /// past a lamp, may change it.
    Event<Vec3&> Pointed;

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

    void OnStart() override;
    void OnPhysicsStep() override;
    void OnDisable() override;

private:
    /// The way that the player means, whatever the ground. It goes along over each edge.
    struct Course
    {
        Vec2 input;
        Vec3 view;        ///< Of the camera at that time.
        Vec3 forward, up; ///< On what the room itself is made of.
        bool isHeld = true;
        float otherwiseTime = 0; ///< Since when the player points neither along it nor back.
        Vec3 lastNormal = up, heading = forward;

        static bool IsRoom(const Crawler& ground);
        void GoOnTo(const Crawler& ground);
        /// 1 for the way itself, -1 for the way back, 0 for any other.
        float LikenessTo(Vec2 other) const;
        Vec3 On(const Crawler& ground) const;
        /// Nothing where it leads along the side of a thing.
        Vec3 StraightOver(const Crawler& ground) const;
        /// On top of a thing it should lead over that, and doesn't.
        bool IsLostOn(const Crawler& ground) const;
    };

    /// Where he comes out the push means a way anew.
    void OnTeleported(Crawler*, Vec3, Quat);
    void LookAtGround(const Camera* camera);
    /// Where the player wants the walker to go on the ground that it is on. Once it faces there it keeps its
    /// course until he points elsewhere.
    Vec3 WantedForward(Quat view);
    Course CourseFromHere(Quat view, float likeness, bool staysOnCourse) const;
    void LoosenCourse(Quat view, float likeness);
    void ReadPush(Quat view);
    /// Gives the direction that the marker shows.
    Vec3 Steer(const Camera* camera);
    void Turn(Vec3 target, float strength);

    InputMethod activeInputMethod = InputMethod::ScreenDir;
    Vec2 screenDirInput;
    Vec3 targetForwardInput;
    std::optional<Course> course;
    std::optional<Course> push; ///< What the present one means, until it leads over a thing.
    float walkerDirAngleToScreenDir = 0;
    GroundFacing currentGroundFacing = GroundFacing::Front;
    bool groundIsFront = true;
    mutable Ref<StickyWalker> walker;

    DESCRIBE(StickyWalkerScreenDirTurner, Component,
        (fixedDirectionsCount, inputToTurnStrength, turnRadius, frontFaceMaxAngleToCameraPlane, isBehindWall,
            dirLock, screenDirWaypoint, onBack, logInfo),
        ((void(Vec2))ScreenDirInput, (void(Vec3))TargetForwardInput, HasTurnInput, IsDirLocked, IsBehindWall,
            WalkerDirAngleToScreenDir, CurrentGroundFacing, GroundIsFront, Walker))
};
DESCRIBE_ENUM(StickyWalkerScreenDirTurner::InputMethod, ScreenDir, TargetForward)
DESCRIBE_ENUM(StickyWalkerScreenDirTurner::GroundFacing, Front, Back)

}
