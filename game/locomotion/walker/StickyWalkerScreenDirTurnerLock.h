#pragma once
#include "framework/values/StoredNumbers.h"
#include "game/Game.h"

namespace game {

class StickyWalkerScreenDirTurner;

/// Keeps a walker on its way while the player keeps pointing in the same direction, though what that
/// direction means changes with each edge that it crosses.
class StickyWalkerScreenDirTurnerLock
{
public:
    /// Notices that the player has held the same direction for a while.
    class SteadyDirInput
    {
    public:
        float minStrength = 0.2f;
        float maxDeltaAngle = 22.5f;
        float maxDeltaStrength = 0.2f;
        float inputKeepSameTime = 1;
        bool logInfo = false;

        bool IsSteady() const { return isSteady; }
        void Update(Vec2 input);

        DESCRIBE(SteadyDirInput, void,
            (minStrength, maxDeltaAngle, maxDeltaStrength, inputKeepSameTime, logInfo),
            ((bool() const)IsSteady))

    private:
        void IsSteady(bool value, const std::string& reason);

        Vec2 lastDirInputBeforeSteady;
        float sameInputTime = 0;
        bool isSteady = false;
    };

    /// Holds for one step when the ground begins to face the other way.
    class GroundFlipLock
    {
    public:
        bool logInfo = false;

        bool IsActive() const { return isActive; }
        void IsActive(bool value) { isActive = value; }
        bool IsLocked() const { return isLocked; }
        void Update(bool groundIsFront);

        DESCRIBE(GroundFlipLock, void, (logInfo), ((bool() const)IsActive, IsLocked))

    private:
        bool isActive = true;
        bool isLocked = false;
        bool groundIsFrontBeforeLock = true;
    };

    /// Holds once the walker faces where the player points.
    class TurnCompleteLock
    {
    public:
        /// Notices that the walker has left the line that it went along.
        class ForwardBreaker
        {
        public:
            float forwardDeltaAngleToBreak = 22.5f;
            float activeMaxUpDeltaAngle = 45; ///< On ground that is turned farther than this nothing breaks.
            bool logInfo = false;

            void OnLocked(const StickyWalkerScreenDirTurner& turner);
            bool CheckIsBreaked(const StickyWalkerScreenDirTurner& turner);

            DESCRIBE(ForwardBreaker, void, (forwardDeltaAngleToBreak, activeMaxUpDeltaAngle, logInfo))

        private:
            bool isActive = false;
            Vec3 forwardOnLock = Vec3::Forward;
            Vec3 upOnLock = Vec3::Up;
        };

        float deltaTurnAngleToLock = 1;
        ForwardBreaker forwardBreaker;
        bool logInfo = false;

        bool IsActive() const { return isActive; }
        void IsActive(bool value) { isActive = value; }
        bool IsLocked() const { return isLocked; }
        Vec2 LockedDirInput() const { return lockedDirInput; }
        void UpdateBy(const StickyWalkerScreenDirTurner& turner);

        DESCRIBE(TurnCompleteLock, void, (deltaTurnAngleToLock, forwardBreaker, logInfo),
            ((bool() const)IsActive, IsLocked, LockedDirInput))

    private:
        bool isActive = true;
        bool isLocked = false;
        Vec2 lockedDirInput;
    };

    SteadyDirInput steadyDirInput;
    GroundFlipLock groundFlipLock;
    TurnCompleteLock turnCompleteLock;
    Ref<BoolBehaviour> syncLocked;
    bool logInfo = false;

    bool IsLocked() const { return locked; }
    void UpdateBy(const StickyWalkerScreenDirTurner* turner);
    /// Until the player has held a direction for a while again.
    void Release();

    DESCRIBE(StickyWalkerScreenDirTurnerLock, void,
        (steadyDirInput, groundFlipLock, turnCompleteLock, syncLocked, logInfo), ((bool() const)IsLocked))

private:
    void IsLocked(bool value);

    bool locked = false;
};

}
