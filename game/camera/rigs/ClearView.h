#pragma once
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"

namespace engine {
class RectTransform;
}

namespace game {

class PlayerHeadYawToCamera;

/// Finds the rig beside it a place in the room from which its props are seen, rather than the furniture
/// before them: as near as can be to where it would stand by itself.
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
    float turnTime = 0; ///< For going round to another place while the view is shown.

    void OnCreate() override;
    void OnDisable() override { isShown = false; }
    void OnAfterFrame() override;

private:
    /// How far round to the side the lens stands, how much above its usual height, and at which share of its
    /// distance.
    struct Stand
    {
        float yaw = 0, rise = 0, nearness = 1;
        bool isSteep = false; ///< Almost from above, for what lies between things that are higher.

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
    void TakeBestStand(bool mayStay);
    void TakeStand(const Stand& from) const;
    void TurnRound(float time);
    Rect FocusRange() const;
    Vec2 FocusPointIndoors() const;

    /// From where the rig stands, once it has followed.
    Eye View() const;
    float Worth(float detour, float toBeat) const;
    float Clearness(float toBeat = -Unlimited) const;
    float ShareOfHim() const;
    float ShareWasted() const;
    float Crowding() const;
    float Flatness() const;

    ClampRangeFloat usualRange;
    Vec2 usualFocusPoint;
    Rect free, room;                       ///< `freeArea` above the paper, and what shows the room.
    std::vector<Ref<GameEntity>> subjects; ///< The view is above all about the first.
    Ref<PlayerHeadYawToCamera> gaze;
    Stand stand;
    SmoothFloat smoothYaw{0, 0, 0, 999, 0}, smoothPitch{0, 0, 0, 999, 0};
    SmoothVector3 smoothFocusPoint{0, 0, Vec3::Zero, 999, 0};
    float nextSearch = 0, foundClearness = 0;
    bool isShown = false, isFirstLook = false;

    DESCRIBE(ClearView, Component,
        (height, maxPitch, maxPitchOnDetour, freeArea, paper, roomArea, roomy, searchInterval, turnTime))
};

}
