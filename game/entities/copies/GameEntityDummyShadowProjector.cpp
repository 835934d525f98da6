/*
 * Measures the box around the dummy's copy in OnAfterFrame and fits an orthographic camera and a
 * decal to it along the chosen axis. The decal's depth comes from a grid of rays that start in the
 * middle of the box: MeasureDepth spreads them, DistanceToGround casts each, and the farthest hit
 * counts. Along, Across and Direction turn the axis into vector indices and a direction, so that
 * the same arithmetic serves all three cases. Apart from that, a change of the dummy's target
 * switches camera and decal on or off through ShowParts.
 */
#include "engine/rendering/Camera.h"
#include "engine/rendering/DebugLines.h"
#include "engine/rendering/DecalProjector.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/entities/copies/GameEntityDummy.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

/// Throws the shadow of a dummy along one axis: fits a camera that sees its outline, and a decal that reaches
/// down to the ground.
class GameEntityDummyShadowProjector : public Component
{
public:
    // The values are used as vector indices and as places in the tables of Direction and
    // OnAfterFrame, so they have to stay 0, 1 and 2.
    enum class Axis
    {
        X = 0,
        Y = 1,
        Z = 2
    };

    Axis projectorAxis = Axis::Y;
    Ref<DecalProjector> projector;
    Ref<Camera> projectorCamera;
    Ref<GameEntityDummy> gameEntityDummy;
    float unitSize = 0.5f; ///< Between the rays that feel for the ground.
    LayerMask groundMask;
    float upperOffset = 0.02f; ///< How far the decal reaches back into the dummy.
    float sideOffset = 0.02f;
    Curve lowerOffsetByProjectionDepth{{0, 0.01f}, {3, 0.1f}};
    bool logInfo = false;

    float ProjectionDepth() const { return projectionDepth; }

    void OnEnable() override
    {
        if (gameEntityDummy)
            gameEntityDummy->Target().Changed.Add(this, &GameEntityDummyShadowProjector::ShowParts);
        // Catches up with a target that was set before this began to listen.
        ShowParts(nullptr);
    }
    void OnDisable() override
    {
        if (gameEntityDummy)
            gameEntityDummy->Target().Changed.Remove(this, &GameEntityDummyShadowProjector::ShowParts);
    }
    void OnAfterFrame() override;

private:
    int Along() const { return static_cast<int>(projectorAxis); }
    // The two indices other than Along, the lower one first: Y gives 0 and 2.
    std::pair<int, int> Across() const { return {Along() == 0 ? 1 : 0, Along() == 2 ? 1 : 2}; }
    Vec3 Direction() const { return std::array{Vec3::Left, Vec3::Down, Vec3::Forward}[Along()]; }

    void ShowParts(MerchandiseOrGameEntity*);
    float MeasureDepth(const Bounds& bounds) const;
    float DistanceToGround(Vec3 origin) const;

    float projectionDepth = 0.1f;

    DESCRIBE(GameEntityDummyShadowProjector, Component,
        (projectorAxis, projector, projectorCamera, gameEntityDummy, unitSize, groundMask, upperOffset,
            sideOffset, lowerOffsetByProjectionDepth, logInfo),
        (ProjectionDepth))
};
DESCRIBE_ENUM(GameEntityDummyShadowProjector::Axis, X, Y, Z)

void GameEntityDummyShadowProjector::ShowParts(MerchandiseOrGameEntity*)
{
    const bool hasTarget = gameEntityDummy && !gameEntityDummy->Target().IsEmpty();
    if (projector)
        projector->object->Active(hasTarget);
    if (projectorCamera)
        projectorCamera->object->Active(hasTarget);
}

void GameEntityDummyShadowProjector::OnAfterFrame()
{
    GameEntity* copy = gameEntityDummy ? gameEntityDummy->DummyGameEntity() : nullptr;
    if (!copy)
        return;
    transform->Eulers(std::array{Vec3{0, 0, -90}, Vec3{}, Vec3{-90, 0, 0}}[Along()]);
    const Bounds bounds = copy->RendererBoundsInfo().GetBounds();
    const Vec3 size = bounds.Size();
    const float longEdge = projectorCamera ? std::max(size[Across().first], size[Across().second]) : 0;
    if (projectorCamera) {
        constexpr float cameraDistance = 8;
        Vec3 position = bounds.center;
        // Replaces the coordinate instead of adding to it: for Y the camera stands at a height of
        // 8, however high the dummy is.
        position[Along()] = -Direction()[Along()] * cameraDistance;
        projectorCamera->transform->Position(position);
        // An orthographic size is half the height of the view, so a long edge of 2 needs 1.
        projectorCamera->OrthographicSize(longEdge / 2);
    }
    if (projector) {
        projector->object->Active(true);
        projector->transform->Position(bounds.center + Scale(Direction(), bounds.extents));
        projectionDepth = MeasureDepth(bounds);
        projector->Size({longEdge + sideOffset, longEdge + sideOffset, projectionDepth});
        // The decal is placed on the far face of the box. Shifting its middle by half the depth
        // less upperOffset makes it begin that much inside the dummy and spend the rest of its
        // depth beyond the face.
        projector->Pivot({0, 0, projectionDepth / 2 - upperOffset});
    }
    if (logInfo) {
        Log::Info(this, "Shadow Project Target: {0}", copy->merchandise);
        Log::Info(this, "Shadow Project Target Bounds: ({0},{1},{2})", size.x, size.y, size.z);
        Log::Info(this, "Long Edge Size = {0}", longEdge);
    }
}

float GameEntityDummyShadowProjector::MeasureDepth(const Bounds& bounds) const
{
    const auto [a, b] = Across();
    // With a unit of 0.5, a side of 1.2 gets two rays, 0.25 to either side of the middle.
    int countA = FloorToInt(bounds.Size()[a] / unitSize), countB = FloorToInt(bounds.Size()[b] / unitSize);
    // One side shorter than a unit is enough to leave a single ray through the middle, even if the
    // other side is long.
    if (countA <= 0 || countB <= 0)
        countA = countB = 1;
    if (logInfo)
        Log::Info(this, "Ray counts: {0}", countA * countB);

    // Never less than to its own far side, or the decal would be turned inside out where no ground is found.
    float farthest = bounds.extents[Along()];
    for (int i = 0; i < countA * countB; ++i) {
        Vec3 origin = bounds.center;
        origin[a] += unitSize * static_cast<float>(2 * (i / countB) + 1 - countA) / 2;
        origin[b] += unitSize * static_cast<float>(2 * (i % countB) + 1 - countB) / 2;
        farthest = std::max(farthest, DistanceToGround(origin));
    }
    // The rays start in the middle, so the half of the box that they cross first is taken off.
    // With an extent of 1 and ground at 4 the gap is 3, and the default offsets make the depth 3 +
    // 0.02 + 0.1 = 3.12.
    const float gap = farthest - bounds.extents[Along()];
    return gap + upperOffset + lowerOffsetByProjectionDepth.Evaluate(gap);
}

float GameEntityDummyShadowProjector::DistanceToGround(Vec3 origin) const
{
    constexpr float reach = 30;
    const Hit hit = Physics::Raycast(origin, Direction(), reach, {.mask = groundMask});
    if (logInfo)
        DebugLines::Ray(origin, Direction() * reach, Color{0, 1, 0, 1});
    if (logInfo && hit) {
        Log::Info(this, "hit collider name: {0}", hit.collider->Name());
        Log::Info(this, "Ray Distance = {0}", hit.distance);
    }
    // A miss counts as 0, which loses against the value that MeasureDepth starts from.
    return hit ? hit.distance : 0;
}

}
