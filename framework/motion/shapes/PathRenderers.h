#pragma once
#include "engine/meshes/MeshHolder.h"
#include "engine/rendering/LineRenderer.h"
#include "framework/motion/shapes/BezierPath.h"

namespace framework {

/// Draws the path beside it with the line beside it.
class BezierPathLineRenderer : public Component
{
public:
    using Requires = Classes<LineRenderer>;

    float segementLength = 0.5f; ///< About as long is each piece of the line.
    bool enableRendererOnAwake = true;
    bool updateEachFrame = false;

    void UpdateLineRenderer();

    void OnStart() override;
    void OnAfterFrame() override;

    DESCRIBE(BezierPathLineRenderer, Component, (segementLength, enableRendererOnAwake, updateEachFrame),
        (UpdateLineRenderer))
};

/// Draws a path as a tube, in the mesh beside it.
class BezierPathTubeRenderer : public Component
{
public:
    using Requires = Classes<MeshHolder>;

    /// Where the top of the first ring points to.
    enum class InitialUpwardsSource
    {
        None,
        SelfTransform,
        SpecifiedTransform
    };

    Ref<BezierPath> bezierPath;
    int segments = 10; ///< Rings along the path.
    int ringVerticesCount = 8;
    float ringRadius = 0.2f;
    Curve ringScaleByPathProgress{{0, 1}, {1, 1}};
    Color32 vertexColor;
    bool unwrapUv = false;
    Vec2 uvTiling{1, 1}, uvOffset;
    bool autoRecalculateTangents = false; ///< For materials with normal maps.
    InitialUpwardsSource initialUpwardsSource = InitialUpwardsSource::None;
    Ref<Transform> initialUpwardsTransform;

    float RingRadius() const { return ringRadius; }
    void RingRadius(float value) { ringRadius = value; }
    int Segments() const { return Clamp(segments, 2, mostSegments); }
    void Segments(int value) { segments = std::max(value, 2); }
    int RingVerticesCount() const { return Clamp(ringVerticesCount, 3, mostRingVertices); }
    void RingVerticesCount(int value) { ringVerticesCount = std::max(value, 3); }

    void OnAuthored() override { bezierPath = Get<BezierPath>(); }
    void OnAfterFrame() override;
    void OnDestroy() override;

protected:
    /// The top and the direction of a ring. It is carried along the path, so that the tube never twists.
    struct Frame
    {
        Vec3 forward, up;
        void TurnTo(Vec3 direction);
    };

    /// How many vertices a ring has, and where each of them is, looking along the path.
    virtual int OutlineCount() const { return RingVerticesCount(); }
    virtual Vec3 OutlinePoint(int vertex, float progress) const;
    /// How far round a vertex is: from 0 to 1 and, on the other side, back to 0.
    virtual float Around(int vertex) const;
    virtual void AdjustUp(Frame&, float) const {}

    Vec3 OnCircle(int vertex) const;

private:
    static constexpr int mostSegments = 2048, mostRingVertices = 128;

    /// What the mesh is made of besides the places of its vertices.
    struct Make
    {
        int rings = 0, outline = 0;
        Color32 color;
        bool hasUvs = false;
        Vec2 tiling, offset;
        bool operator==(const Make&) const = default;
    };

    Frame FirstFrame() const;
    void PlaceVertices();
    void Rebuild(const Make& make);

    Ref<Mesh> mesh;
    Make made;
    std::vector<Vec3> vertices;

    DESCRIBE(BezierPathTubeRenderer, Component,
        (bezierPath, segments, ringVerticesCount, ringRadius, ringScaleByPathProgress, vertexColor, unwrapUv,
            uvTiling, uvOffset, autoRecalculateTangents, initialUpwardsSource, initialUpwardsTransform),
        ((void(float))RingRadius, (void(int))Segments, (void(int))RingVerticesCount))
};
DESCRIBE_ENUM(BezierPathTubeRenderer::InitialUpwardsSource, None, SelfTransform, SpecifiedTransform)

/// Toolbox: A tube that is wider than high: two half circles with straight sides between them.
class BezierPathCapsuleTubeRenderer : public BezierPathTubeRenderer
{
public:
    float extent = 0.2f; ///< Half the straight side.
    Curve extentScaleByPathProgress{{0, 1}, {1, 1}};
    bool upByPathOfTransformPoints = false; ///< Turns along with the objects that the path follows.

    float Extent() const { return extent; }
    void Extent(float value) { extent = value; }

protected:
    int OutlineCount() const override { return RingVerticesCount() + 2; }
    Vec3 OutlinePoint(int vertex, float progress) const override;
    float Around(int vertex) const override;
    void AdjustUp(Frame& frame, float progress) const override;

private:
    bool IsFirstHalf(int vertex) const { return vertex < OutlineCount() / 2; }

    DESCRIBE(BezierPathCapsuleTubeRenderer, BezierPathTubeRenderer,
        (extent, extentScaleByPathProgress, upByPathOfTransformPoints), ((void(float))Extent))
};

}
