/*
 * Decides at each update whether the walker's way is locked. The player's input first goes to a
 * detector of steady pushes, and only while that reports a steady one may either of two inner
 * locks hold: one for ground that has just flipped, one for a finished turn. The outer lock is on
 * while one of them is. All parts remember values between calls, so the order within an update
 * matters.
 */
#include "game/locomotion/walker/StickyWalkerScreenDirTurner.h"

namespace game {

using Lock = StickyWalkerScreenDirTurnerLock;

static std::string_view ColoredText(bool value)
{
    return value ? "<color=green>true</color>" : "<color=red>false</color>";
}

void Lock::UpdateBy(const StickyWalkerScreenDirTurner* turner)
{
    if (!turner) {
        IsLocked(false);
        return;
    }
    steadyDirInput.Update(turner->ScreenDirInput());
    const bool isSteady = steadyDirInput.IsSteady();
    // This looks at turnCompleteLock as the last update left it, while turnCompleteLock then looks
    // at the flip just measured. In this order the two are never both locked after an update, and
    // the second can take over in the very update in which the first lets go.
    groundFlipLock.IsActive(isSteady && !turnCompleteLock.IsLocked());
    groundFlipLock.Update(turner->GroundIsFront());
    turnCompleteLock.IsActive(isSteady && !groundFlipLock.IsLocked());
    turnCompleteLock.UpdateBy(*turner);
    IsLocked(groundFlipLock.IsLocked() || turnCompleteLock.IsLocked());
}

void Lock::Release()
{
    // An empty input is weaker than any minStrength above 0, so it ends the steady push and clears
    // its time. The inner locks let go at the next update that finds no steady push.
    steadyDirInput.Update({});
    IsLocked(false);
}

void Lock::IsLocked(bool value)
{
    if (value == locked)
        return;
    locked = value;
    BoolBehaviour::Set(syncLocked, value);
    if (logInfo)
        Log::Info({}, "Lock {0} {1}{2}", value ? "<color=green>ON</color>" : "<color=red>OFF</color>",
            groundFlipLock.IsLocked() ? "GroundFlip " : "",
            turnCompleteLock.IsLocked() ? "TurnComplete" : "");
}

void Lock::SteadyDirInput::Update(Vec2 input)
{
    const float strength = input.Length();
    const float deltaAngle = Angle(input, lastDirInputBeforeSteady);
    const float deltaStrength = std::abs(strength - lastDirInputBeforeSteady.Length());
    const bool isSame = deltaStrength <= maxDeltaStrength && deltaAngle <= maxDeltaAngle;
    // Comes before the comparison, so that a weak push ends the hold even if it hasn't changed.
    if (strength < minStrength)
        IsSteady(false,
            logInfo ? Strings::Format("Input str too small {0:0.00} < {1}", strength, minStrength) : "");
    else if (isSteady && isSame)
        return; // Measured from where it began, so that slow changes add up.
    else if (isSteady)
        IsSteady(false,
            logInfo
                ? Strings::Format("Input change too much: deltaStr = {0:f2}({1}), deltaAngle = {2:f1}({3})",
                      deltaStrength, maxDeltaStrength, deltaAngle, maxDeltaAngle)
                : "");
    else {
        sameInputTime = isSame ? sameInputTime + Time::Delta() : 0;
        if (sameInputTime >= inputKeepSameTime)
            IsSteady(true, "");
    }
    // Until the push is steady each input is compared with the one just before, afterwards with
    // the one kept here. With a limit of 22.5, a drift of 10 degrees per update doesn't keep it
    // from becoming steady, but ends a steady push at the third update, at 30.
    lastDirInputBeforeSteady = input;
}

void Lock::SteadyDirInput::IsSteady(bool value, const std::string& reason)
{
    // Must come before the early return: a push that wasn't steady yet has to start its time anew
    // too.
    if (!value)
        sameInputTime = 0;
    if (value == isSteady)
        return;
    isSteady = value;
    if (logInfo)
        Log::Info({}, "SteadyDirInput = {0}. {1}", ColoredText(value), reason);
}

void Lock::GroundFlipLock::Update(bool groundIsFront)
{
    // Follows the ground while inactive, so that a flip from that time doesn't lock as soon as it
    // becomes active.
    if (!isActive) {
        isLocked = false;
        groundIsFrontBeforeLock = groundIsFront;
        return;
    }
    const bool hasFlipped = groundIsFront != groundIsFrontBeforeLock;
    if (hasFlipped == isLocked)
        return;
    // When front turns to back it locks and stores back. If the ground still faces back at the
    // next update, that is no flip any more and it unlocks.
    isLocked = hasFlipped;
    groundIsFrontBeforeLock = groundIsFront;
    if (logInfo)
        Log::Info(
            {}, "GroundFlipLock = {0}. IsFrontBefore = {1}", ColoredText(isLocked), groundIsFrontBeforeLock);
}

void Lock::TurnCompleteLock::UpdateBy(const StickyWalkerScreenDirTurner& turner)
{
    if (!isActive)
        isLocked = false;
    else if (isLocked) {
        // After a break it stays unlocked for the rest of this update. Only a later one can lock
        // again, with a new line to measure from.
        if (!forwardBreaker.CheckIsBreaked(turner))
            return;
        isLocked = false;
        if (logInfo)
            Log::Info("TurnCompleteLock break by forward breaker");
    } else if (turner.WalkerDirAngleToScreenDir() <= deltaTurnAngleToLock) {
        isLocked = true;
        lockedDirInput = turner.ScreenDirInput();
        forwardBreaker.OnLocked(turner);
        if (logInfo)
            Log::Info({}, "TurnCompleteLock. WalkerDirAngleToScreenDir = {0:f2}",
                turner.WalkerDirAngleToScreenDir());
    }
}

void Lock::TurnCompleteLock::ForwardBreaker::OnLocked(const StickyWalkerScreenDirTurner& turner)
{
    const Crawler& crawler = *turner.Walker()->Crawler();
    forwardOnLock = crawler.DirForward();
    upOnLock = crawler.GroundNormal();
}

bool Lock::TurnCompleteLock::ForwardBreaker::CheckIsBreaked(const StickyWalkerScreenDirTurner& turner)
{
    const Crawler& crawler = *turner.Walker()->Crawler();
    isActive = Angle(crawler.GroundNormal(), upOnLock) <= activeMaxUpDeltaAngle;
    if (!isActive)
        return false;
    // Crawling backward along the same line doesn't count.
    const Vec3 line = Quat::FromTo(upOnLock, crawler.GroundNormal()) * forwardOnLock;
    // The old forward was tilted along with the ground, so the slope itself doesn't count. A
    // heading 170 degrees off the line is 10 off its reverse and holds at the default of 22.5, one
    // 40 degrees off breaks.
    const float delta = std::min(Angle(crawler.DirForward(), line), Angle(crawler.DirForward(), -line));
    if (delta <= forwardDeltaAngleToBreak)
        return false;
    if (logInfo)
        Log::Info({}, "Unlock by {0} = {1:f1}", "deltaForwardAngle", delta);
    return true;
}

}
