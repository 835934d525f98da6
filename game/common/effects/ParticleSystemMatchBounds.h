#pragma once
#include "framework/values/Ranges.h"
#include "game/common/effects/BoundsFx.h"

namespace game {

/// Fits the emitter of the particle system beside it to a box, and lets more and larger particles fly from a
/// larger one.
class ParticleSystemMatchBounds : public BoundsFxComponent
{
public:
    enum class ShapeResizeMethod
    {
        SetShapeModule = 0,
        SetTransformScale = 1
    };
    /// A value of the particle system that grows with a size.
    struct MinMaxCurveByShape
    {
        bool enabled = true;
        float baseValue = 0;
        float valueByShape = 1;
        ClampRangeFloat valueClampRange{{0, 100}};
        float maxValueScale = 1; ///< Particles draw from the value up to so many times as much.

        float GetValueByShape(float size) const
        {
            return valueClampRange.Clamp(baseValue + valueByShape * size);
        }
        ParticleRange CreateMinMaxCurveByShape(float size) const
        {
            return {GetValueByShape(size), GetValueByShape(size) * maxValueScale};
        }

        DESCRIBE(MinMaxCurveByShape, void, (enabled, baseValue, valueByShape, valueClampRange, maxValueScale))
    };
    float shapeSizeScale = 1;
    float shapeSizeOffset = 0;
    ShapeResizeMethod shapeResizeMethod = ShapeResizeMethod::SetShapeModule;
    bool keepIdentityRotation = true;
    MinMaxCurveByShape startSizeByShape{false};    ///< By the diagonal of the box.
    MinMaxCurveByShape rateOverTimeByShape{false}; ///< By the length, area or volume that emits.
    std::vector<MinMaxCurveByShape> burstByShapes; ///< The same, one for each burst.
    bool standsOnFloor = false;                    ///< Then no particle begins half in it. For boxes.
    bool takesParticlesAlong = false;              ///< Or steam would trail far behind a cup that runs.
    bool logInfo = false;

    ParticleSystem* MyParticleSystem() const { return Get<ParticleSystem>(); }

protected:
    void DoSync() override;

private:
    void Resize(ParticleShape& shape, Vec3 size);
    static void RaiseFloor(ParticleShape& shape, float height);
    void ScaleEmission(ParticleEmission& emission, float area) const;

    std::optional<Vec3> lastCenter;

    DESCRIBE(ParticleSystemMatchBounds, BoundsFxComponent,
        (shapeSizeScale, shapeSizeOffset, shapeResizeMethod, keepIdentityRotation, startSizeByShape,
            rateOverTimeByShape, burstByShapes, standsOnFloor, takesParticlesAlong, logInfo))
};
DESCRIBE_ENUM(ParticleSystemMatchBounds::ShapeResizeMethod, SetShapeModule, SetTransformScale)

}
