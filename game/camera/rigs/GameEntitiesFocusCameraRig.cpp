/*
 * Frames a group of props by finding the place and distance at which their joint bounds fit the
 * focus area. `Focus` measures them in the space of a helper camera, merges the boxes by weight
 * and sets the targets. `Place` then applies the smoothed values and moves the helper along, so
 * the next measurement starts from there. Enabling jumps to the targets, while later frames ease
 * toward them.
 */
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "engine/rendering/DebugLines.h"
#include "engine/system/App.h"
#include "engine/ui/Gui.h"
#include "framework/values/ScreenNumberSync.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityBonusBounds.h"

namespace game {

Vec3 GameEntitiesFocusCameraRig::FocusArea::GetFocusTargetBoundsScale() const
{
    // The lower limit keeps the scale at 0.01 or more, since `GetScreenRect` divides by it.
    const float x = 1 + std::max(bleedingX, -0.99f), y = 1 + std::max(bleedingY, -0.99f);
    switch (aspectRatioType) {
    case AspectRatioType::SpecificMatchHeight:
        // On a screen of ratio 2, a ratio of 1 without bleeding gives x = 2, so the area is a
        // square of full height and half the width.
        return {y * ScreenNumberSync::AspectRatio() / aspectRatio, y, 1};
    case AspectRatioType::SpecificMatchWidth:
        return {x, x * aspectRatio / ScreenNumberSync::AspectRatio(), 1};
    default:
        return {x, y, 1};
    }
}

Rect GameEntitiesFocusCameraRig::FocusArea::GetScreenRect() const
{
    const Vec3 scale = GetFocusTargetBoundsScale();
    const Rect screen = Screen::SafeArea();
    const Vec2 half{screen.width / scale.x / 2, screen.height / scale.y / 2};
    return Rect::FromMinMax(screen.Center() - half, screen.Center() + half);
}

void GameEntitiesFocusCameraRig::SetWeightAt(int index, float weight)
{
    if (index < 0)
        return;
    // Skipped places get weight 1: setting index 2 of an empty list yields 1, 1 and the new
    // weight.
    if (index >= std::ssize(weights))
        weights.resize(index + 1, 1);
    weights[index] = weight;
}

Transform* GameEntitiesFocusCameraRig::FocusCalcTransform()
{
    if (!previewCamera) {
        previewCamera = SceneObject::Make("focus calc", object)->Add<Camera>();
        previewCamera->Enabled(false);
        PlacePreviewCamera();
    }
    return previewCamera->transform;
}

void GameEntitiesFocusCameraRig::Focus()
{
    // By its place and rotation only: a rig below a canvas is scaled with the window.
    const Transform& lens = *FocusCalcTransform();
    const Affine view = Affine::From(lens.Position(), lens.Rotation());
    MeasureEntities(view.Inverse());
    // Without anything to measure the former targets stay, and `TotalBounds` needs at least one
    // box.
    if (boxes.empty())
        return;
    const Bounds total = TotalBounds();
    if (logInfo)
        DebugLines::Line(view.Point(total.Min()), view.Point(total.Max()));
    const Vec3 extents = Scale(total.extents, focusArea.GetFocusTargetBoundsScale());
    const float halfHeight = std::max(extents.x / ScreenNumberSync::AspectRatio(), extents.y);
    targetPosition = view.Point(total.center);
    // The depth extent is added so that the nearest face of the box fits too. Scaled extents (4,
    // 1, 0.5) at ratio 2 and 90 degrees give 0.5 + 2 / 1 = 2.5.
    targetDistance =
        distanceRange.Clamp(extents.z + halfHeight / std::max(std::tan(FieldOfView() / 2 * Radians), 1e-5f));
}

void GameEntitiesFocusCameraRig::FollowInstantly()
{
    smoothPosition.Value(targetPosition);
    smoothDistance.Value(targetDistance);
    Place();
}

void GameEntitiesFocusCameraRig::OnEnable()
{
    Focus();
    FollowInstantly();
}

void GameEntitiesFocusCameraRig::OnFrame()
{
    if (focusEachFrame)
        Focus();
    smoothPosition.FollowToTargetValue(targetPosition);
    smoothDistance.FollowToTargetValue(targetDistance);
    Place();
}

void GameEntitiesFocusCameraRig::OnGui()
{
    if (logInfo && (App::IsEditor() || DebugLines::areShown))
        Gui::Box(focusArea.GetScreenRect(), "Focus Area");
}

void GameEntitiesFocusCameraRig::MeasureEntities(const Affine& toView)
{
    boxes.clear();
    // Props that are skipped keep their index, so the weights of the others still match.
    for (int i = 0; i < std::ssize(gameEntities); ++i) {
        GameEntity* entity = gameEntities[i];
        if (!entity || !entity->object->ActiveInHierarchy())
            continue;
        Bounds bounds = entity->GetCachedBoundsSafely();
        if (includeEntityBounsBounds && entity->BonusBounds().HasBounds())
            bounds.Unite(entity->BonusBounds().Total());
        boxes.push_back({bounds.Transformed(toView), std::max(GetWeightAt(i), 0.0f)});
    }
}

Bounds GameEntitiesFocusCameraRig::TotalBounds() const
{
    const WeightedBounds& heaviest = *std::ranges::max_element(boxes, {}, &WeightedBounds::weight);
    Bounds total = heaviest.bounds;
    for (const auto& [bounds, weight] : boxes)
        if (weight == heaviest.weight)
            total.Unite(bounds);
    const Vec3 centre = total.center;
    // Lighter boxes shrink and move toward the centre of the heaviest. At half the weight, a box 4
    // away with extent 1 counts as 2 away with extent 0.5. If all weigh 0, all are heaviest and
    // none gets here.
    for (const auto& [bounds, weight] : boxes)
        if (const float share = weight / heaviest.weight; weight < heaviest.weight)
            total.Unite(Bounds{Lerp(centre, bounds.center, share), bounds.extents * share});
    return total;
}

void GameEntitiesFocusCameraRig::Place()
{
    transform->Position(smoothPosition.Value());
    distance = smoothDistance.Value();
    PlacePreviewCamera();
}

}
