#pragma once
#include "game/camera/GameCameraMovement.h"

namespace game {

class GameEntity;

/// Where furniture stands between the player and him, or what his card has brought, a card and a room begin
/// with a look past it: somewhat from the side, or from above. Until the player does anything, it looks anew
/// for what walks behind him or lies behind a button. There the view also comes back to when the player
/// resets it.
class GameCameraClearStart : public Component
{
public:
    using Requires = Classes<GameCameraMovement>;

    Ref<CameraRig> view; ///< What is seen by the movement beside it.
    std::vector<float> yaws{0, 10, -10, 20, -20, 28, -28}, pitches{0, 7, 15}; ///< Added to the usual ones.
    float mayBeHidden = 0.2f;                 ///< The share of him that is no matter.
    Rect openArea{0.3f, 0.16f, 0.42f, 0.68f}; ///< Of the screen: neither paper nor buttons lie there.

    /// The scene's, or none.
    static GameCameraClearStart* Instance();

    /// How badly the player would see something new that stood there, or a face or what the card is about
    /// behind it: 0 where it is in the open, beside him and the other things. What costs `most` or more isn't
    /// looked at to the end, and costs more than is told.
    float CostOf(const Bounds& gift, float most = Unlimited) const;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    GameCameraMovement& Movement() const { return *Get<GameCameraMovement>(); }
    void OnRoomIn();
    Routine Enter();
    bool IsUntouched() const;
    bool CanLook() const;
    bool LookPastFurniture(float gain = 0);
    float ShareOfHimHidden() const;
    float ShareOutside() const;
    float LossOfThings() const;
    float ShareSeen(const Bounds& box, const GameEntity* thing = nullptr) const;

    float usualYaw = 0, usualPitch = 0;
    bool wasPlaying = false;
    bool isBeginning = false; ///< Until the player does anything.
    float nextLook = 0;
    float knownLoss = 0; ///< That no other view would mend.

    DESCRIBE(GameCameraClearStart, Component, (view, yaws, pitches, mayBeHidden, openArea))
};

}
