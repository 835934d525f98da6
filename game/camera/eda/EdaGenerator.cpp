/*
 * Hands a generator's settings to the scene's canvas, makes single copies of the chosen target,
 * and rates spots by weight. A rating starts at 1 for each spot, is thinned by noise, then partly
 * replaced by a share for lying near a preferred point or face, and is scaled last by whether the
 * spot is on a prop. That order lets a prop scale of 0 rule out a spot, however well it did
 * before.
 */
#include "game/camera/eda/EdaGenerator.h"
#include "engine/maths/Noise.h"
#include "engine/rendering/DebugLines.h"
#include "game/entities/GameEntity.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

/// The nearest point gains the whole share, the farthest nothing, and those between little.
template<class DistanceOf>
static void FavourNearest(
    std::span<const EdaPoint> points, std::span<float> weights, float share, const DistanceOf& distanceOf)
{
    // InverseLerp runs from farthest to nearest, so the nearest point gives 1 and the farthest 0.
    // The cube makes the fall steep: at distances 1, 2 and 3 the middle point gives 0.5, and so
    // gains only 0.125 of the share.
    float nearest = Unlimited, farthest = 0;
    for (const EdaPoint& point : points) {
        nearest = std::min(nearest, distanceOf(point.position));
        farthest = std::max(farthest, distanceOf(point.position));
    }
    for (size_t i = 0; i < points.size(); ++i)
        weights[i] += share * std::pow(InverseLerp(farthest, nearest, distanceOf(points[i].position)), 3.0f);
}

std::string EdaGenerator::GenerateTargetName() const
{
    return merchanidse ? merchanidse->Name() : template_ ? template_->Name() : "Null";
}

void EdaGenerator::Merchandise(class Merchandise* value)
{
    merchanidse = value;
    // Only a real value clears the other target. Passing null empties this one and leaves a
    // template that was set before in force.
    if (value)
        template_ = nullptr;
}

void EdaGenerator::Template(SceneObject* value)
{
    template_ = value;
    if (value)
        merchanidse = nullptr;
}

std::vector<SceneObject*> EdaGenerator::Generate() const
{
    EdaCanvas* canvas = EdaCanvas::Instance();
    return canvas ? canvas->GenerateFor(*this) : std::vector<SceneObject*>();
}

SceneObject* EdaGenerator::InstantiateGenerateTarget(TemplateSpawner* spawner) const
{
    // Merchandise comes first if there is any. The spawner matters only to it; a plain template is
    // copied without one.
    if (!merchanidse)
        return Instantiate(template_.Get());
    const GameEntity* entity = merchanidse->InstantiateTemplate(spawner);
    return entity ? entity->object : nullptr;
}

std::vector<float> EdaGenerator::Weigh(std::span<const EdaPoint> points, const Transform& canvas) const
{
    std::vector<float> weights(points.size(), 1);
    if (perlinNoiseStrength > 0)
        ApplyNoise(points, canvas, weights);
    if (!points.empty() && (preferBoundsPointStrength > 0 || preferBoundsDirStrength > 0))
        ApplyPreferences(points, weights);
    for (size_t i = 0; i < points.size(); ++i)
        weights[i] *= points[i].onPlaceable ? placeableWeightScale : notPlaceableWeightScale;
    return weights;
}

void EdaGenerator::ApplyNoise(
    std::span<const EdaPoint> points, const Transform& canvas, std::span<float> weights) const
{
    // Drawn anew in each call, so the patches lie elsewhere every time, even for the same spots.
    const Vec2 shift{float(Random::Range(-100, 100)), float(Random::Range(-100, 100))};
    const Affine toCanvas = canvas.ToLocal();
    for (size_t i = 0; i < points.size(); ++i) {
        const Vec2 place = (toCanvas.Point(points[i].position).XY() + shift) * perlinNoiseFrequncy;
        // At strength 0.5 a noise of 0.2 gives a factor of 0.6. The floor of 1e-4 keeps the factor
        // above zero at full strength, so noise alone rules out no spot.
        weights[i] *= Lerp(1, std::max(PerlinNoise(place.x, place.y), 1e-4f), perlinNoiseStrength);
    }
}

void EdaGenerator::DrawPerlinNoisePreviewGizmos(const Transform& waypoint) const
{
    constexpr int reach = 20;
    constexpr float step = 0.5f;
    // Draws 41 by 41 boxes, from -10 to 10 in the waypoint's own X and Y, red for low noise and
    // green for high. There is no random shift here, so it shows the size of the patches, not
    // where the next ones will lie.
    const DebugLines::In own(waypoint.ToWorld());
    for (int x = -reach; x <= reach; ++x)
        for (int y = -reach; y <= reach; ++y) {
            const Vec2 place = Vec2{float(x), float(y)} * step;
            const float noise = PerlinNoise(place.x * perlinNoiseFrequncy, place.y * perlinNoiseFrequncy);
            DebugLines::FillBox(
                {{place.x, place.y, 0}, Vec3::One * (step / 5)}, Lerp(Color::Red, Color::Green, noise));
        }
}

void EdaGenerator::ApplyPreferences(std::span<const EdaPoint> points, std::span<float> weights) const
{
    // Weigh calls this only if one of the two is above zero, so their sum can be divided by below.
    // With 0.6 for the point and 0.2 for the face, strength is 0.6: old weights keep 0.4 of their
    // value, the point shares out 0.45 and the face 0.15.
    const float byPoint = std::max(preferBoundsPointStrength, 0.0f),
                byDir = std::max(preferBoundsDirStrength, 0.0f);
    const float strength = Clamp01(std::max(byPoint, byDir));
    for (float& weight : weights)
        weight *= 1 - strength;
    // Begins at a real spot, not at the origin, which would otherwise stretch the box.
    Bounds box{points.front().position, {}};
    for (const EdaPoint& point : points)
        box.Unite(point.position);
    box.Grow(edaCanvasUnitSize / 2);

    const Vec3 target = box.center + Scale(preferBoundsPoint, box.extents);
    FavourNearest(points, weights, strength * byPoint / (byPoint + byDir),
        [&](Vec3 at) { return Distance(at, target); });
    // Only the gap along the chosen axis counts, so spots level with each other gain the same
    // wherever they lie across the face.
    const Vec3 face = box.center + Scale(preferBoundsDir.AxisVector(), box.extents);
    FavourNearest(points, weights, strength * byDir / (byPoint + byDir),
        [&](Vec3 at) { return std::abs(preferBoundsDir.GetAxisValue(face - at)); });
}

}
