#pragma once
#include "game/camera/rigs/CloseUp.h"

namespace engine {
class RectTransform;
}

namespace game {

/// Finds the rig beside it a place in the room from which its props are seen, rather than the furniture
/// before them: as near as can be to where it would stand by itself. Where much of the screen is covered, the
/// man is in the picture with his face beside them, or not at all.
class ClearView : public Component
{
public:
    using Requires = Classes<GameEntitiesFocusCameraRig>;

    float height = 2; ///< Of the lens: the floor is seen from above, and the ceiling from below.
    float maxPitch = 7;
    float maxPitchOnDetour = 35;
    Rect freeArea{0, 0, 1, 1}; ///< Of the screen, in which the props may lie: nothing else covers it.
    Ref<RectTransform> paper;  ///< Which grows over that area from below, line by line.
    Rect roomArea;             ///< In which the room is shown, and nothing beyond it; none for the free area.
    float roomy = 1; ///< The share of the picture's height that a prop may well fill: less if it speaks.
    float searchInterval = 0.4f;
    float turnTime = 0;      ///< For going round to another place while the view is shown.
    bool ofHimAlone = false; ///< Who will look into the lens.

    /// Nobody could know him there, so nothing of him is drawn.
    bool IsWithoutHim() const { return picture.isWithoutHim; }

    void OnCreate() override;
    void OnDisable() override { isShown = picture.isWithoutHim = false; }
    void OnAfterFrame() override;

private:
    /// How far round to the side the lens stands, how much above its usual height, and at which share of its
    /// distance.
    struct Stand
    {
        float yaw = 0, rise = 0, nearness = 1;
        bool isSteep = false; ///< Almost from above, for what lies between things that are higher.
        Vec2 lean{};          ///< By how much the props are moved on the screen to make room for him.

        float Detour() const
        {
            return std::abs(yaw) / 150 + std::abs(rise) / 10 + (1 - nearness) * 0.7f + (isSteep ? 0.5f : 0);
        }
    };

    static const std::vector<Stand>& Stands();
    GameEntitiesFocusCameraRig& Rig() const { return *Get<GameEntitiesFocusCameraRig>(); }
    bool IsPartlyCovered() const { return freeArea != Rect{0, 0, 1, 1}; }
    void MeasureScreen();
    void Search();
    bool HasLostFace() const;
    void LeaveHimOut();
    void TakeBestStand(bool mayStay);
    void TakeStand(const Stand& from) const;
    void TurnRound(float time);
    Rect FocusRange() const;
    Vec2 FocusPointIndoors() const;
    Vec2 LeanTowardHim() const;

    ClampRangeFloat usualRange;
    Vec2 usualFocusPoint;
    CloseUp picture;
    Stand stand;
    SmoothFloat smoothYaw{0, 0, 0, 999, 0}, smoothPitch{0, 0, 0, 999, 0};
    SmoothVector3 smoothFocusPoint{0, 0, Vec3::Zero, 999, 0};
    float nextSearch = 0, framedDistance = 0, framedLoss = 0, framedHidden = 0;
    bool isShown = false;

    DESCRIBE(ClearView, Component,
        (height, maxPitch, maxPitchOnDetour, freeArea, paper, roomArea, roomy, searchInterval, turnTime,
            ofHimAlone))
};

}
