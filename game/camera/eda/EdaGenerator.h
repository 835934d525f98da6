#pragma once
#include "framework/wiring/Vector3Axis.h"
#include "game/camera/eda/EdaCanvas.h"

namespace game {

class Merchandise;
}

namespace framework {
class TemplateSpawner;
}

namespace game {

/// Says what to put on the free spots of the room, how many, and which spots are the better ones.
class EdaGenerator
{
public:
    Ref<class Merchandise> merchanidse;
    Ref<SceneObject> template_;    ///< Copied where there is no merchandise.
    Ref<Transform> instanceParent; ///< None: the current room.
    int amount = 0;
    bool onlyGroundedEdaPoints = false;
    float distanceFromHim = 0;     ///< Nothing comes nearer to where he lies.
    bool keepApart = false;        ///< While there is room, none comes into the mask of another, or hides it.
    float perlinNoiseStrength = 1; ///< Gathers them in patches; 0 to 1.
    float perlinNoiseFrequncy = 1;
    float preferBoundsDirStrength = 0;
    Vector3Axis preferBoundsDir{Vector3Axis::AxisTypes::Y}; ///< A face of the box around all spots.
    float preferBoundsPointStrength = 0;
    Vec3 preferBoundsPoint = Vec3::Up; ///< In that box, from -1 to 1.
    float placeableWeightScale = 1;    ///< Of spots on props.
    float notPlaceableWeightScale = 1;
    bool rebuildEdaCanvas = false; ///< First, with the settings that follow.
    float edaCanvasUnitSize = 0.25f;
    Vec3 cameraFocusBoundsCenterOffset;
    Vec3 cameraFocusBoundsExtentsOffset;
    EdaRaycastMethod cameraFocusBoundsRaycastMethod = EdaRaycastMethod::BirdView;

    bool HasGenerateTarget() const { return template_ || merchanidse; }
    std::string GenerateTargetName() const;
    // Either one takes the place of the other.
    class Merchandise* Merchandise() const { return merchanidse; }
    void Merchandise(class Merchandise* value);
    SceneObject* Template() const { return template_; }
    void Template(SceneObject* value);

    /// Nothing in a scene without a canvas.
    std::vector<SceneObject*> Generate() const;
    SceneObject* InstantiateGenerateTarget(TemplateSpawner* spawner = nullptr) const;
    /// How likely each spot is; the noise lies in the canvas's own X and Y.
    std::vector<float> Weigh(std::span<const EdaPoint> points, const Transform& canvas) const;
    /// The noise around a place, for one frame.
    void DrawPerlinNoisePreviewGizmos(const Transform& waypoint) const;

    DESCRIBE(EdaGenerator, void,
        (merchanidse, template_, instanceParent, amount, onlyGroundedEdaPoints, distanceFromHim, keepApart,
            perlinNoiseStrength, perlinNoiseFrequncy, preferBoundsDirStrength, preferBoundsDir,
            preferBoundsPointStrength, preferBoundsPoint, placeableWeightScale, notPlaceableWeightScale,
            rebuildEdaCanvas, edaCanvasUnitSize, cameraFocusBoundsCenterOffset,
            cameraFocusBoundsExtentsOffset, cameraFocusBoundsRaycastMethod),
        (HasGenerateTarget, (void(class Merchandise*))Merchandise, (void(SceneObject*))Template))

private:
    void ApplyNoise(
        std::span<const EdaPoint> points, const Transform& canvas, std::span<float> weights) const;
    void ApplyPreferences(std::span<const EdaPoint> points, std::span<float> weights) const;
};

}
