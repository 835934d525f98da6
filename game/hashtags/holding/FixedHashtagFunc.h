#pragma once
#include "framework/values/NumberBehaviour.h"
#include "game/hashtags/HashtagFunction.h"

namespace game {

class PlayerObjectPicker;
enum class TeleportReason;

/// Pins a prop where it is, until it is held with a hand for each hashtag, or for a moment when it is kicked.
class FixedHashtagFunc : public HashtagFuncForSingle
{
public:
    enum class FixState
    {
        Fixed = 1,
        Free = 0,
        TemporaryFree = -1,
        Unkown = -99
    };
    enum class FixedRigidbodyType
    {
        MaxMass = 0, ///< Doors and lids still swing.
        All = 1
    };

    FixedRigidbodyType fixedRigidbodyType = FixedRigidbodyType::MaxMass;
    bool freeOnPickHandsCountByTagAmount = true; ///< Else one hand is always enough.
    bool freeOnKick = true;
    float kickFreeTime = 0.2f;
    /// What has always been fixed comes down first when it is put somewhere, let go, kicked or left without
    /// what it stood on. Only who sticks this hashtag on it makes it stay in the air.
    bool comesToRest = false;
    Ref<NumberBehaviour> syncFixState;
    BoundEvent<> onFixedFromFree, onFreeFromFixed;

    bool IsFixed() const { return currentFixState == FixState::Fixed; }
    FixState CurrentFixState() const { return currentFixState; }
    void CurrentFixState(FixState value);
    bool PlayerInteractionWillEndTemporaryFree() const
    {
        return temporaryFreeUntilPlayerInteraction && temporaryFreeTime <= 0 && temporaryFreeFrames < 1;
    }
    void DisableFixedForOneFrame();
    /// Fixed or free, by the hands that hold it.
    void UpdateFixedState();

    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void OnFunctionInfoChanged() override;
    void HandlePickedOrDropped(GameEntity*, PlayerObjectPicker*);
    void HandleTeleported(GameEntity*, TeleportReason reason);
    bool CountDownTemporaryFree();
    void Leave(std::string_view why);

    bool IsInHand() const;
    /// Nothing needs to come down first.
    bool IsHeldInPlace() const;
    bool IsTouching(Vec3 direction) const;
    bool IsSunk() const;
    int CountProps() const;
    void ComeToRest();
    void LookWhatItStandsOn();

    FixState currentFixState = FixState::Unkown;
    int temporaryFreeFrames = 0;
    float temporaryFreeTime = 0;
    bool temporaryFreeUntilPlayerInteraction = false;
    bool isComingToRest = false;
    float timeAtRest = 0, nextLook = 0;
    int props = 0;                ///< When it came to rest.
    std::optional<bool> hasStood; ///< What hung in the air from the start stays there.

    DESCRIBE(FixedHashtagFunc, HashtagFuncForSingle,
        (fixedRigidbodyType, freeOnPickHandsCountByTagAmount, freeOnKick, kickFreeTime, comesToRest,
            syncFixState, onFixedFromFree, onFreeFromFixed),
        (IsFixed, (void(FixState))CurrentFixState, DisableFixedForOneFrame, UpdateFixedState,
            PlayerInteractionWillEndTemporaryFree))
};
DESCRIBE_ENUM(FixedHashtagFunc::FixState, Fixed, Free, TemporaryFree, Unkown)
DESCRIBE_ENUM(FixedHashtagFunc::FixedRigidbodyType, MaxMass, All)

}
