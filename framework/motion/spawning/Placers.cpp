/*
 * Sets the place of fresh copies once a spawner has announced them through the base class's
 * subscription. The ring only gathers the copies as they come and places them after the frame,
 * because even spacing needs to know how many there are. The box needs no such count and places
 * each copy at once. Both reckon in the local space of their own transform, so moving, turning or
 * scaling that object carries the area along.
 */
#include "engine/rendering/DebugLines.h"
#include "framework/motion/spawning/TemplateSpawnerCompanion.h"
#include "framework/values/Ranges.h"

namespace framework {

/// Puts the copies of a frame on a ring around itself, looking outwards.
class TemplateSpawnerPlacerCircle : public TemplateSpawnerCompanion
{
public:
    enum class ArcModeTypes
    {
        Random = 0,
        BurstSpread = 3 ///< At even distances.
    };

    // Degrees around the local up axis, with 0 pointing forward.
    ClampRangeFloat angleRange{{0, 360}};
    float radius = 1;
    float radiusThickness = 1; ///< 0: exactly at the radius; 1: anywhere from the centre on.
    ArcModeTypes arcMode = ArcModeTypes::Random;

    // Copies still waiting are dropped, or they would be moved at the end of some later frame,
    // after the placer is enabled again.
    void OnDisable() override
    {
        TemplateSpawnerCompanion::OnDisable();
        spawnedInstancesThisFrame.clear();
    }

    void OnAfterFrame() override
    {
        const size_t count = spawnedInstancesThisFrame.size();
        // The share stays below 1: four copies over 0 to 360 get 0, 0.25, 0.5 and 0.75, so 0, 90,
        // 180 and 270 degrees, and the last does not land on the first. A copy that is gone by now
        // is skipped but still counted, which leaves its gap open.
        for (size_t i = 0; i < count; ++i)
            if (spawnedInstancesThisFrame[i])
                Place(*spawnedInstancesThisFrame[i], static_cast<float>(i) / static_cast<float>(count));
        spawnedInstancesThisFrame.clear();
    }

    void OnDrawGuides(bool isPicked) override
    {
        if (!isPicked)
            return;
        const DebugLines::In own(transform->ToWorld());
        const float inner = radius * (1 - radiusThickness);
        DebugLines::Ring({}, radius, Vec3::Up, Color::Blue);
        DebugLines::Ring({}, inner, Vec3::Up, Color::Blue.WithAlpha(0.5f));
        // About one spoke for 5 degrees: a range of 90 gives 18 steps and 19 lines. The lower
        // bound of 1 keeps the division by steps valid for a very narrow range.
        const int steps = Clamp(TruncateToInt((angleRange.max - angleRange.min) / 5), 1, 72);
        for (int i = 0; i <= steps; ++i) {
            const float angle = angleRange.LerpUnclamped(static_cast<float>(i) / static_cast<float>(steps));
            const Vec3 way = Quat::AngleAxis(angle, Vec3::Up) * Vec3::Forward;
            DebugLines::Line(way * inner, way * radius, Color::Blue);
        }
    }

protected:
    void OnSpawned(TemplateSpawner*, SceneObject* instance) override
    {
        spawnedInstancesThisFrame.push_back(instance);
    }

private:
    void Place(SceneObject& instance, float share) const
    {
        const Quat turn = Quat::AngleAxis(Angle(share), Vec3::Up);
        // With radius 2 and thickness 0.25 the distance lies between 1.5 and 2.
        const float distance = radius - Random::Range(0.0f, radiusThickness) * radius;
        // This also replaces the rotation that the spawner gave the copy, whatever its
        // worldRotationStays says.
        instance.transform->PositionAndRotation(
            transform->PointToWorld(turn * Vec3{0, 0, distance}), transform->Rotation() * turn);
    }
    float Angle(float share) const
    {
        switch (arcMode) {
        case ArcModeTypes::Random:
            return angleRange.RandomValue();
        case ArcModeTypes::BurstSpread:
            return angleRange.LerpUnclamped(share);
        default:
            return 0;
        }
    }

    std::vector<Ref<SceneObject>> spawnedInstancesThisFrame;

    DESCRIBE(
        TemplateSpawnerPlacerCircle, TemplateSpawnerCompanion, (angleRange, radius, radiusThickness, arcMode))
};
DESCRIBE_ENUM(TemplateSpawnerPlacerCircle::ArcModeTypes, Random, BurstSpread)

/// Puts each copy somewhere into a box around itself.
class TemplateSpawnerPlacerCube : public TemplateSpawnerCompanion
{
public:
    Vec3 size{1, 1, 1};

    void OnDrawGuides(bool isPicked) override
    {
        const DebugLines::In own(transform->ToWorld());
        if (isPicked)
            DebugLines::Box(Bounds::FromSize({}, size), Color::Blue);
    }

protected:
    void OnSpawned(TemplateSpawner*, SceneObject* instance) override
    {
        Vec3 place;
        // Each axis is drawn by itself from minus half to plus half of its size: a draw of 0.25 on
        // a side of 4 gives 1. The copy's rotation is left as the spawner set it.
        for (int axis = 0; axis < 3; ++axis)
            place[axis] = (0.5f - Random::Range(0.0f, 1.0f)) * size[axis];
        instance->transform->Position(transform->PointToWorld(place));
    }

    DESCRIBE(TemplateSpawnerPlacerCube, TemplateSpawnerCompanion, (size))
};

}
