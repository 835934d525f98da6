#pragma once
#include "framework/values/NumberStack.h"
#include "framework/values/SmoothValues.h"
#include "framework/wiring/Vector3Axis.h"
#include "game/Game.h"

namespace game {

class Player;

/// Turns the man's head about his neck toward the camera, unless he is out cold. For a picture he looks into
/// its lens, whatever it takes.
class PlayerHeadYawToCamera : public Component
{
public:
    Ref<Transform> headBone;
    Ref<Transform> neck; ///< Bends half as far as his head, and all above it with it; none: only that turns.
    Ref<Transform> worn; ///< Below the soft body of his head, which doesn't turn: goes with his face.
    Ref<Transform> capTip; ///< Whose pompom hangs from it along Y.
    Vector3Axis upAxis{Vector3Axis::AxisTypes::Y}, faceAxis{Vector3Axis::AxisTypes::Z};
    float yawAngleRange = 90; ///< To either side.
    SmoothFloat smoothYawAngle{0.5f, 1, 0, 180, 0};
    NumberScaler strengthScaler;
    float lensAngleRange = 70; ///< For a picture, up and down too.
    float neckRange = 85;      ///< From his spine, unless he lies bent further already.

    /// At once, until `LookAway`; by less than 1 he only begins to. His pompom hangs clear of his face.
    void LookInto(Vec3 lens, float share = 1);
    void LookAway();

    /// A point of his head, as it was drawn last: for a picture he turns only while that is drawn.
    Vec3 AsDrawn(Vec3 point) const;

    /// Both eyes, brow, nose and mouth, from his neck.
    static constexpr std::array features{Vec3{-0.07f, 0.17f, 0.2f}, Vec3{0.07f, 0.17f, 0.2f},
        Vec3{0, 0.23f, 0.2f}, Vec3{0, 0.12f, 0.25f}, Vec3{0, 0.05f, 0.2f}};
    /// What one knows him by.
    struct Face
    {
        std::array<Vec3, 5> features;
        Vec3 ahead;
        std::array<Vec3, 3> bulk;  ///< Balls that his head and his cap fill, upwards.
        std::array<Vec3, 13> skin; ///< Spots all over it, between which not even a tap would pass unseen.

        /// Whether he has his head before a point.
        bool Hides(Vec3 point, Vec3 lens) const;
    };
    /// Where it would be if he looked into that lens.
    Face FaceToward(Vec3 lens) const;

    void OnStart() override;
    void OnAfterFrame() override;

private:
    Quat TurnToward(Vec3 lens) const;
    /// Where his head gets when it turns so: not into the floor that it lies on.
    Vec3 PlaceOf(Quat turn) const;
    Quat WithinNeck(Quat turn) const;
    Vec3 OnNeck(Quat head) const;
    void TurnWhatHeWears() const;
    void BendNeck() const;
    /// Where his head sits while he looks into no lens.
    Vec3 UsualPlace() const;
    Quat CapAside(Vec3 lens, std::span<const Vec3> face) const;
    void KeepCapOffFace(Vec3 lens);
    std::array<Vec3, features.size()> FeaturesNow() const;

    Ref<Player> player;
    NumberStack::Number scaleByPlayerState;
    std::optional<Quat> usualTurn; ///< While he looks into a lens.
    Vec3 usualPlace;               ///< Likewise, from its parent.
    Vec3 drawnPlace;
    Quat drawnTurn;
    int lastDrawnSo = -2;                      ///< The frame in which he last looked into one.
    Quat capAside;                             ///< Of where it would hang by itself, as seen from his head.
    Quat usualCap, straightNeck, straightHead; ///< His neck above his chest, and his head above his neck.

    DESCRIBE(PlayerHeadYawToCamera, Component,
        (headBone, neck, worn, capTip, upAxis, faceAxis, yawAngleRange, smoothYawAngle, strengthScaler,
            lensAngleRange, neckRange))
};

}
