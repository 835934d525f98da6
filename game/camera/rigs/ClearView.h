#pragma once
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "game/camera/sight/Scenery.h"
#include "game/player/face/PlayerHeadYawToCamera.h"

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
    float wallMargin = 0.4f;   ///< Walls, floor and ceiling are never nearer to the lens.
    float enough = 0.88f;      ///< The share of the props that makes a view clear.
    Rect freeArea{0, 0, 1, 1}; ///< Of the screen, in which the props may lie: nothing else covers it.
    Ref<RectTransform> paper;  ///< Which grows over that area from below, line by line.
    Rect roomArea;             ///< In which the room is shown, and nothing beyond it; none for the free area.
    float roomy = 1; ///< The share of the picture's height that a prop may well fill: less if it speaks.
    float searchInterval = 0.4f;
    float turnTime = 0;    ///< For going round to another place while the view is shown.
    bool forPhoto = false; ///< He will look into the lens, and must be known by his face.

    /// Nobody could know him there, so nothing of him is drawn.
    bool IsWithoutHim() const { return isWithoutHim; }
    /// What one sees of the room above the paper, also where no props are put.
    Rect OpenArea() const;

    void OnCreate() override
    {
        usualRange = Rig().distanceRange;
        usualFocusPoint = Rig().viewportFocusPoint;
    }
    void OnDisable() override { isShown = isWithoutHim = false; }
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
    /// Which shares of the props are seen, and the first before all.
    struct Sight
    {
        bool isPossible = true; ///< For a camera to stand there.
        float least = 1, sum = 0, weights = 0;

        /// Whatever the rest of them adds.
        float AtBest() const { return (least + 1) / 2; }
        float Clearness() const { return !isPossible ? -1 : weights > 0 ? (least + sum / weights) / 2 : 1; }
    };

    static constexpr float worthOfSight = 2.5f, steepPitch = 75;

    GameEntitiesFocusCameraRig& Rig() const { return *Get<GameEntitiesFocusCameraRig>(); }
    static const std::vector<Stand>& Stands();
    bool HasGrown() const;
    bool HasLostFace() const;
    void FrameForPhoto();
    void Search();
    void TurnRound(float time);
    void LeaveHimOut();
    bool IsSpoiltByHim() const;
    void TakeStand(const Stand& from) const;
    void SlideIndoors() const;
    Vec2 LeanTowardHim() const;
    float BodyBeyond() const;
    float HeightOfCapAbove(float line) const;
    Rect FocusRange() const;
    Rect FreeArea() const;
    const Rect& RoomArea() const { return roomArea.width > 0 ? roomArea : freeArea; }
    bool IsPartlyCovered() const { return freeArea != Rect{0, 0, 1, 1}; }
    Stand BestStand(bool mayStay) const;
    float Score(const Stand& from, float toBeat) const;
    float Looming() const;
    float Crowding() const;
    float Flatness() const;
    float LossOfFaces() const;
    float HiddenOfHisFace() const;
    float HiddenOfOtherFaces() const;
    float CutOfOthers() const;
    float CutOfHim() const;
    float Overturned() const;
    float ShareIndoors() const;
    Vec3 EntryAt(Vec2 spot, const Bounds& room) const;
    Vec3 WayTo(Vec2 spot) const;
    Vec3 Lens() const;
    Sight SightFrom(const Stand& from, float toBeat = -Unlimited) const;
    /// On the screen, if it lies ahead.
    std::optional<Vec2> SpotOf(Vec3 way) const;
    std::optional<Rect> PlaceOf(const Bounds& face) const;
    bool IsInPicture(Vec3 way) const;
    float ShareSeen(GameEntity& prop, Vec3 lens, bool isCutByFrame = true) const;
    bool IsInRoom(Vec3 lens) const;

    ClampRangeFloat usualRange;
    Vec2 usualFocusPoint;
    std::vector<Ref<GameEntity>> subjects;
    Ref<PlayerHeadYawToCamera> gaze; ///< His.
    Rect area;                       ///< What is free in this frame.
    Stand stand;
    SmoothFloat smoothYaw{0, 0, 0, 999, 0}, smoothPitch{0, 0, 0, 999, 0};
    SmoothVector3 smoothFocusPoint{0, 0, Vec3::Zero, 999, 0};
    float nextSearch = 0, framedDistance = 0, framedLoss = 0, framedHidden = 0;
    bool isShown = false, isWithoutHim = false;

    DESCRIBE(ClearView, Component,
        (height, maxPitch, maxPitchOnDetour, wallMargin, enough, freeArea, paper, roomArea, roomy,
            searchInterval, turnTime, forPhoto))
};

}
