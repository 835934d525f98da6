#pragma once
#include "framework/values/Ranges.h"
#include "framework/values/SmoothValues.h"
#include "game/camera/rigs/SimpleCameraRig.h"

namespace game {

class GameEntity;

/// Frames some props so that they fill an area of the screen; those of less weight pull the frame only
/// partly.
class GameEntitiesFocusCameraRig : public SimpleCameraRig
{
public:
    /// The part of the screen to fill, around its centre.
    struct FocusArea
    {
        enum class AspectRatioType
        {
            Screen = 0,
            SpecificMatchHeight = 1,
            SpecificMatchWidth = 2
        };
        AspectRatioType aspectRatioType = AspectRatioType::Screen;
        float aspectRatio = 1;
        float bleedingX = 0, bleedingY = 0; ///< How much more than the area is seen; 1 is twice as much.

        float BleedingX() const { return bleedingX; }
        void BleedingX(float value) { bleedingX = std::max(value, -0.99f); }
        float BleedingY() const { return bleedingY; }
        void BleedingY(float value) { bleedingY = std::max(value, -0.99f); }
        /// How many times the area fits on the screen.
        Vec3 GetFocusTargetBoundsScale() const;
        /// In pixels.
        Rect GetScreenRect() const;

        DESCRIBE(FocusArea, void, (aspectRatioType, aspectRatio, bleedingX, bleedingY),
            (GetFocusTargetBoundsScale, GetScreenRect))
    };
    std::vector<Ref<GameEntity>> gameEntities;
    bool includeEntityBounsBounds = true;
    std::vector<float> weights; ///< Of the entities in their order; 1 where there is none.
    FocusArea focusArea;
    bool focusEachFrame = true;
    ClampRangeFloat distanceRange{{4, 30}};
    SmoothVector3 smoothPosition{0, 0, Vec3::Zero, 9999, 0};
    SmoothFloat smoothDistance{0, 0, 10, 9999, 0};
    bool logInfo = false;
    // What `Focus` found last.
    Vec3 targetPosition;
    float targetDistance = 10;

    const std::vector<Ref<GameEntity>>& GameEntities() const { return gameEntities; }
    void GameEntities(std::vector<Ref<GameEntity>> value) { gameEntities = std::move(value); }
    float GetWeightAt(int index) const
    {
        return index >= 0 && index < std::ssize(weights) ? weights[index] : 1;
    }
    void SetWeightAt(int index, float weight);
    void SetFocusAreaBleedingX(float value) { focusArea.BleedingX(value); }
    void SetFocusAreaBleedingY(float value) { focusArea.BleedingY(value); }
    /// The preview camera, in whose space the props are measured; made where there is none.
    Transform* FocusCalcTransform();
    /// Without an active entity all stays as it was.
    void Focus();
    void FollowInstantly();

    void OnEnable() override;
    void OnFrame() override;
    void OnGui() override;

private:
    struct WeightedBounds
    {
        Bounds bounds;
        float weight;
    };
    void MeasureEntities(const Affine& toView);
    Bounds TotalBounds() const;
    void Place();

    std::vector<WeightedBounds> boxes;

    DESCRIBE(GameEntitiesFocusCameraRig, SimpleCameraRig,
        (gameEntities, includeEntityBounsBounds, weights, focusArea, focusEachFrame, distanceRange,
            smoothPosition, smoothDistance, logInfo, targetPosition, targetDistance),
        ((void(std::vector<Ref<GameEntity>>))GameEntities, SetFocusAreaBleedingX, SetFocusAreaBleedingY,
            Focus, FollowInstantly))
};
DESCRIBE_ENUM(
    GameEntitiesFocusCameraRig::FocusArea::AspectRatioType, Screen, SpecificMatchHeight, SpecificMatchWidth)

}
