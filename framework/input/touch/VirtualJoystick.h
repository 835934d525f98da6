#pragma once
#include "engine/input/Input.h"
#include "framework/RunOrder.h"
#include "framework/input/touch/ViewportArea.h"
#include "framework/values/ScreenNumberSync.h"

namespace framework {

/// A stick on the screen. Lengths are in inches, so that it feels the same on every screen.
class VirtualJoystickBase : public Component, public IViewportAreaInput
{
public:
    static constexpr int runOrder = RunOrder::touches;

    Rect inputViewportArea{0, 0, 0.5f, 1};
    int fixedDirectionsCount = 0; ///< 0: it points anywhere.
    /// Draws the fixed direction to the nearest multiple of the next one, from 0, not at all, to 1.
    float snapToDirStrength = 0;
    float snapToDirSplitAngle = 45;

    Rect InputViewportArea() const override { return inputViewportArea; }
    void SetInputViewportAreaX(float value) { inputViewportArea.x = value; }
    void SetInputViewportAreaY(float value) { inputViewportArea.y = value; }
    void SetInputViewportAreaWidth(float value) { inputViewportArea.width = value; }
    void SetInputViewportAreaHeight(float value) { inputViewportArea.height = value; }

    /// Where it points, up to length 1.
    virtual Vec2 Strength() const = 0;
    virtual void Strength(Vec2 value) = 0;
    /// The same in one of the fixed directions.
    Vec2 StrengthDirFixed() const;

    static Vec2 ScreenPixelToInches(Vec2 point) { return point * ScreenNumberSync::PixelToInche(); }
    static Vec2 ScreenInchesToPixels(Vec2 point) { return point * ScreenNumberSync::IncheToPixel(); }

    DESCRIBE(VirtualJoystickBase, Component,
        (inputViewportArea, fixedDirectionsCount, snapToDirStrength, snapToDirSplitAngle),
        (SetInputViewportAreaX, SetInputViewportAreaY, SetInputViewportAreaWidth, SetInputViewportAreaHeight,
            (void(Vec2))Strength, StrengthDirFixed))
};

/// A stick that lies wherever a finger, or the mouse, lands in its area.
class VirtualJoystick : public VirtualJoystickBase
{
public:
    float inchesForMaxStrength = 0.3f;
    float noiseThresholdInches = 0.05f; ///< A smaller way counts as none.
    float maxStrengthSpeed = 999;       ///< How much the strength may change in a second.
    float borderSafeInches = 0.1f;      ///< Between the stick and the border of the screen.
    bool resetStrengthOnTouch = true;   ///< Else it goes on with the strength it had.
    bool centerFollowMaxStrength = false;
    bool alignCenterToFixedDir = false; ///< While the finger rests.
    bool logInfo = false;

    Event<bool> PressStateChange;

    bool IsPressed() const { return isPressed; }
    void IsPressed(bool value);
    using VirtualJoystickBase::Strength;
    Vec2 Strength() const override { return strength; }
    /// Stays until the frame after the next one.
    void Strength(Vec2 value) override;
    Vec2 RawStrength() const { return rawStrength; }
    float InchesForMaxStrength() const { return inchesForMaxStrength; }
    void InchesForMaxStrength(float value) { inchesForMaxStrength = std::max(value, 0.01f); }
    bool HaveBeenUsed() const { return centerPosition != Vec2(); }
    /// These two in pixels of the screen.
    Vec2 CenterPosition() const { return centerPosition; }
    Vec2 FingerPosition() const { return fingerPosition; }
    void ResetFingerPosition();

    void OnFrame() override;
    /// The next finger may have the same number.
    void OnDisable() override { IsPressed(false); }
    void OnDrawGuides(bool isPicked) override;

private:
    void FollowTouches();
    void FollowMouse();
    void Begin(Vec2 position);
    void Follow(Vec2 position);
    void FollowWithCenter(bool isResting);
    void UpdateStrength();
    float PixelsForMaxStrength() const { return inchesForMaxStrength * ScreenNumberSync::IncheToPixel(); }

    bool isPressed = false;
    int trackingFingerId = -1;
    Vec2 centerPosition;
    Vec2 fingerPosition;
    Vec2 strength;
    Vec2 rawStrength; ///< Without the noise threshold, and at once.
    bool strengthIsSetExternallyLastFrame = false;

    DESCRIBE(VirtualJoystick, VirtualJoystickBase,
        (inchesForMaxStrength, noiseThresholdInches, maxStrengthSpeed, borderSafeInches, resetStrengthOnTouch,
            centerFollowMaxStrength, alignCenterToFixedDir, logInfo),
        ((void(bool))IsPressed, (void(float))InchesForMaxStrength, ResetFingerPosition, RawStrength,
            HaveBeenUsed, CenterPosition, FingerPosition))
};

/// Toolbox: A stick that points where the finger has gone lately.
class SwipeVirtualJoystick : public VirtualJoystickBase
{
public:
    /// The last piece of the finger's way.
    struct SwipHistory
    {
        float targetLength = 0.2f; ///< As long as the piece is, or hardly longer.

        float Length() const { return length; }
        const std::vector<Vec2>& HistoryPoints() const { return historyPoints; }
        Vec2 OldestPoint() const { return historyPoints.empty() ? Vec2() : historyPoints.front(); }
        Vec2 LatestPoint() const { return historyPoints.empty() ? Vec2() : historyPoints.back(); }
        void AddPoint(Vec2 point);
        void Clear();
        void KeepLengthToTargetValue();
        /// Makes it a straight line to the latest point.
        void AlignPointsToDir(Vec2 oldestToLatestDir);

        DESCRIBE(SwipHistory, void, (targetLength), (Length, HistoryPoints, OldestPoint, LatestPoint))

    private:
        std::vector<Vec2> historyPoints;
        float length = 0;
    };

    SwipHistory swipeHistoryInInches;
    float maxStrengthSwipeLengthInInches = 0.25f;
    float noiseInInches = 0.05f;
    bool logInfo = false; ///< Draws the way too.

    bool IsPressed() const { return isPressed; }
    void IsPressed(bool value);
    using VirtualJoystickBase::Strength;
    Vec2 Strength() const override;
    void Strength(Vec2 value) override;

    void OnFrame() override;
    void OnGui() override;

private:
    bool isPressed = false;
    int trackingFingerId = -1;

    DESCRIBE(SwipeVirtualJoystick, VirtualJoystickBase,
        (swipeHistoryInInches, maxStrengthSwipeLengthInInches, noiseInInches, logInfo),
        ((void(bool))IsPressed))
};

}
