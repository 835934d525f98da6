/*
 * The door works out in each frame, from its locks and the score, whether it is unlocked, and
 * raises an event when that changes. Being open is a separate state that only Open and ReClose
 * change, and neither asks whether the door is unlocked. The hole below is independent of the
 * door: when enabled, it switches off the static colliders in its box and shows a frame instead.
 */
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/DebugLines.h"
#include "framework/wiring/switches/SwitchConditionBases.h"
#include "game/player/Player.h"
#include "game/player/Players.h"
#include "game/player/vitals/PlayerScore.h"
#include "game/props/puzzles/PuzzleLock.h"

namespace game {

/// A door that the locks below it, the player's score or both unlock. When it opens is up to the scene.
class RoomDoor : public Component
{
public:
    enum class UnlockMethods
    {
        PuzzleLock = 0,
        PlayerScore = 1,
        PuzzleAndScore = 2
    };
    using CompareMethod = SwitchConditionFloatBase::CompareMethod;

    UnlockMethods unlockMethod = UnlockMethods::PuzzleLock;
    PlayerScore::ScoreType scoreType = PlayerScore::ScoreType::Happy;
    int targetScore = 0;
    CompareMethod compareMethod = CompareMethod::GreaterOrEqual; ///< Only the first three can unlock.
    BoundEvent<> onLockAtStart, onUnlock, onLock, onOpen, onReClose;

    bool IsUnlocked() const { return isUnlocked; }
    // A value set from outside lasts only until OnAfterFrame, which replaces it with the result of
    // the current method.
    void IsUnlocked(bool value)
    {
        if (std::exchange(isUnlocked, value) != value)
            (value ? onUnlock : onLock).Raise();
    }
    bool IsUnlockedByCurrentMethod() const
    {
        // Each half is skipped by the method that doesn't need it, so PuzzleAndScore has to pass
        // both. Without any locks the puzzles count as solved.
        return (unlockMethod == UnlockMethods::PlayerScore || ArePuzzlesSolved()) &&
            (unlockMethod == UnlockMethods::PuzzleLock || IsScoreMet());
    }
    /// False once all have more than a door allows that asks for no more than its score.
    bool IsAnyPlayerCapableOfUnlocking() const
    {
        // Only these two can be missed by having too much. With a target of 3, scores of 2 and 5
        // leave one player who is able, while 4 and 5 leave none. Locks are not looked at.
        const bool hasCeiling =
            compareMethod == CompareMethod::Equal || compareMethod == CompareMethod::LessOrEqual;
        return unlockMethod == UnlockMethods::PuzzleLock || !hasCeiling ||
            std::ranges::any_of(Players::Instances(),
                [this](const Player* player) { return player && ScoreOf(player) <= targetScore; });
    }

    bool IsOpened() const { return isOpened; }
    void Open()
    {
        if (!std::exchange(isOpened, true))
            onOpen.Raise();
    }
    void ReClose()
    {
        if (std::exchange(isOpened, false))
            onReClose.Raise();
    }

    void OnEnable() override
    {
        // Gathered anew at each enabling, so a lock that is added below the door later counts only
        // from the next one.
        const std::vector<PuzzleLock*> locks = GetAllBelow<PuzzleLock>();
        puzzleLocks.assign(locks.begin(), locks.end());
        // Nothing is raised here for a door that starts unlocked: its onUnlock follows from the
        // first OnAfterFrame.
        if (!IsUnlockedByCurrentMethod())
            onLockAtStart.Raise();
    }
    void OnAfterFrame() override { IsUnlocked(IsUnlockedByCurrentMethod()); }

private:
    int ScoreOf(const Player* player) const
    {
        const PlayerScore* score = player ? player->Score() : nullptr;
        // A missing player or score counts as 0, which is enough for a target of 0.
        return score ? score->GetScoreByType(scoreType) : 0;
    }
    bool ArePuzzlesSolved() const
    {
        // A lock that has been destroyed no longer bars the door.
        return std::ranges::all_of(
            puzzleLocks, [](const PuzzleLock* lock) { return !lock || lock->IsUnlocked(); });
    }
    bool IsScoreMet() const
    {
        // This relies on the order of the enum: methods after LessOrEqual are never met. Only the
        // current player's score counts here. The cast to float is exact for whole scores up to
        // 16,777,216.
        return compareMethod <= CompareMethod::LessOrEqual &&
            SwitchConditionFloatBase::CompareByMethod(static_cast<float>(ScoreOf(Player::Instance())),
                static_cast<float>(targetScore), compareMethod);
    }

    bool isUnlocked = false, isOpened = false;
    std::vector<Ref<PuzzleLock>> puzzleLocks;

    DESCRIBE(RoomDoor, Component,
        (unlockMethod, scoreType, targetScore, compareMethod, onLockAtStart, onUnlock, onLock, onOpen,
            onReClose),
        ((void(bool))IsUnlocked, IsUnlockedByCurrentMethod, IsAnyPlayerCapableOfUnlocking, IsOpened, Open,
            ReClose))
};
DESCRIBE_ENUM(RoomDoor::UnlockMethods, PuzzleLock, PlayerScore, PuzzleAndScore)

/// Cuts a hole into the level: the static colliders in a box go for good, and a frame takes their place.
class RoomDoorHoleCollision : public Component
{
public:
    Vec3 holeCenter;
    Vec3 holeHalfExtents{1, 1, 1}; ///< In the world, whatever its scale.
    Ref<SceneObject> holeFrameCollider;

    bool HoleEnabled() const { return holeEnabled; }
    void HoleEnabled(bool value)
    {
        if (std::exchange(holeEnabled, value) == value)
            return;
        // Switching the hole off again hides the frame but doesn't bring the cut colliders back.
        if (value)
            Cut();
        if (holeFrameCollider)
            holeFrameCollider->Active(value);
    }
    void OnDrawGuides(bool isPicked) override
    {
        // Built from position and rotation without the scale, so that the box drawn is the one
        // that Cut uses.
        const DebugLines::In own(Affine::From(transform->PointToWorld(holeCenter), transform->Rotation()));
        if (isPicked)
            DebugLines::Box({{}, holeHalfExtents}, Color::Red);
    }

private:
    void Cut() const
    {
        // The query takes full sizes, so half extents of 1 make a box 2 wide. It asks for all
        // layers and for triggers too.
        for (Collider* collider : Physics::OverlapBox(transform->PointToWorld(holeCenter),
                 holeHalfExtents * 2, transform->Rotation(), {.mask = {~0u}, .triggers = true}))
            if (!collider->Body() && collider->object->IsStatic() && !collider->object->IsBelow(object))
                collider->Enabled(false);
    }

    bool holeEnabled = false;

    DESCRIBE(RoomDoorHoleCollision, Component, (holeCenter, holeHalfExtents, holeFrameCollider, holeEnabled),
        ((void(bool))HoleEnabled))
};

}
