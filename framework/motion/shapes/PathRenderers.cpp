/*
 * Draws a path as a line or as a tube. The line is simply sampled anew. The tube places its rings
 * after each frame and compares them with what its mesh holds: a changed layout rebuilds the mesh,
 * moved vertices are only swapped in, and otherwise nothing is touched. A Frame of forward and up
 * is carried from ring to ring, which keeps the tube from twisting. The capsule variant reuses all
 * this and overrides the outline, the way around it and the choice of up.
 */
#include "framework/motion/shapes/PathRenderers.h"

namespace framework {

void BezierPathLineRenderer::UpdateLineRenderer()
{
    const Ref<BezierPath> path = Get<BezierPath>();
    const Ref<LineRenderer> line = Get<LineRenderer>();
    // Refreshes the points first, or objects moved since the last update would be drawn at their
    // old places.
    path->UpdatePoints();
    constexpr float mostPieces = 10'000;
    // Length 10 with segments of 3 makes 1 + 4 = 5 pieces and so 6 points. The limit is applied
    // before rounding, so a tiny segment length can't overflow the int; zero or less gives one
    // straight piece.
    const int pieces = 1 +
        (segementLength > 0 ? CeilToInt(std::min(mostPieces, path->EstimatedLength() / segementLength)) : 0);
    line->PointCount(pieces + 1);
    for (int i = 0; i <= pieces; ++i)
        line->Point(i, path->GetPositionOnPath(static_cast<float>(i) / static_cast<float>(pieces)));
}

void BezierPathLineRenderer::OnStart()
{
    const Ref<LineRenderer> line = Get<LineRenderer>();
    // The path answers in world positions, which are handed to the line unchanged.
    line->inWorldSpace = true;
    if (enableRendererOnAwake)
        line->Enabled(true);
    UpdateLineRenderer();
}

void BezierPathLineRenderer::OnAfterFrame()
{
    if (updateEachFrame)
        UpdateLineRenderer();
}

void BezierPathTubeRenderer::OnAfterFrame()
{
    if (!bezierPath)
        return;
    if (!mesh) {
        mesh = Create<Mesh>("dynamic");
        // Forgetting the last layout sends the new, empty mesh through Rebuild.
        made = {};
        Get<MeshHolder>()->SharedMesh(mesh);
    }
    PlaceVertices();
    Make make{Segments(), OutlineCount(), vertexColor, unwrapUv, {}, {}};
    // Tiling and offset count only while uvs are made, so changing them otherwise doesn't force a
    // rebuild.
    if (unwrapUv) {
        make.tiling = uvTiling;
        make.offset = uvOffset;
    }
    const auto isSame = [](Vec3 a, Vec3 b) { return a.x == b.x && a.y == b.y && a.z == b.z; };
    // An equal layout means equal counts of rings and outline vertices, which the comparison of
    // vertices below relies on, as it is given no end for the second list.
    if (!(make == made))
        Rebuild(make);
    else if (!std::equal(vertices.begin(), vertices.end(), mesh->Vertices().begin(), isSame))
        mesh->SwapVertices(vertices);
    else
        return;
    mesh->RecomputeNormals();
    if (autoRecalculateTangents)
        mesh->RecomputeTangents();
}

void BezierPathTubeRenderer::OnDestroy()
{
    // The mesh was created by this component, so it has to be destroyed here too.
    if (mesh)
        DestroyNow(mesh);
}

void BezierPathTubeRenderer::PlaceVertices()
{
    bezierPath->UpdatePoints();
    const int rings = Segments(), outline = OutlineCount();
    const Affine toLocal = transform->ToLocal();
    const Quat worldToLocal = transform->Rotation().Inverse();
    // Stored ring by ring: vertex k of a ring lies at ring * outline + k, the order Rebuild counts
    // on.
    vertices.resize(static_cast<size_t>(rings) * outline);
    Frame frame = FirstFrame();
    Vec3 before = bezierPath->GetPositionOnPath(0);
    for (int ring = 0, i = 0; ring < rings; ++ring) {
        // Five rings stand at 0, 0.25, 0.5, 0.75 and 1. There must be at least two, or this
        // divides by zero.
        const float progress = static_cast<float>(ring) / static_cast<float>(rings - 1);
        const Vec3 centre = bezierPath->GetPositionOnPath(progress);
        const Vec3 way = centre - std::exchange(before, centre);
        // The first ring hasn't moved from the start and keeps the frame of FirstFrame; a later
        // ring on the same spot as the last keeps the frame before it.
        if (!(way == Vec3::Zero)) {
            // Forward has to be turned before AdjustUp, which squares its up against it.
            frame.TurnTo(way.Normalized());
            AdjustUp(frame, progress);
        }
        const Quat rotation = worldToLocal * Quat::Look(frame.forward, frame.up);
        const Vec3 place = toLocal.Point(centre);
        for (int vertex = 0; vertex < outline; ++vertex)
            vertices[i++] = place + rotation * OutlinePoint(vertex, progress);
    }
}

BezierPathTubeRenderer::Frame BezierPathTubeRenderer::FirstFrame() const
{
    const Quat look = bezierPath->GetLookRotationOnPath(0);
    Frame frame{look * Vec3::Forward, look * Vec3::Up};
    if (initialUpwardsSource == InitialUpwardsSource::None)
        return frame;
    // If a transform is asked for but none is set, the object's own up is used.
    const bool isOther =
        initialUpwardsSource == InitialUpwardsSource::SpecifiedTransform && initialUpwardsTransform;
    const Vec3 up = ProjectOnPlane((isOther ? *initialUpwardsTransform : *transform).Up(), frame.forward);
    // An up that runs along the path leaves nothing after projection, so the one from the look
    // rotation stays.
    if (!(up == Vec3::Zero))
        frame.up = up;
    return frame;
}

void BezierPathTubeRenderer::Frame::TurnTo(Vec3 direction)
{
    // Bends the old up just enough to stand square to the new direction, so no turn about the path
    // creeps in.
    const Vec3 newUp = ProjectOnPlane(up, direction);
    if (!(newUp == Vec3::Zero))
        up = newUp.Normalized();
    else
        up = Dot(up, direction) > 0 ? -forward : forward; // It bends right up or down.
    // Replaced last, because the sharp bend above still needs the old forward: going along z with
    // up y and bending to y, the new up is -z.
    forward = direction;
}

// Two triangles between each two neighbours of a ring and those of the next.
void BezierPathTubeRenderer::Rebuild(const Make& make)
{
    std::vector<int> triangles;
    triangles.reserve(static_cast<size_t>(make.rings - 1) * make.outline * 6);
    for (int ring = 0; ring < make.rings - 1; ++ring)
        for (int k = 0; k < make.outline; ++k) {
            // The last vertex of a ring joins up with the first: with an outline of 8, k = 7 has
            // next = 0.
            const int here = ring * make.outline, there = here + make.outline, next = (k + 1) % make.outline;
            // With an outline of 8 the first pair is 0, 1, 8 and 1, 9, 8; both go round the same
            // way, so they face the same side.
            for (int vertex : {here + k, here + next, there + k, here + next, there + next, there + k})
                triangles.push_back(vertex);
        }
    std::vector<Vec2> uvs;
    for (int ring = 0; make.hasUvs && ring < make.rings; ++ring)
        for (int k = 0; k < make.outline; ++k) {
            const Vec2 place{Around(k) / 2, static_cast<float>(ring) / static_cast<float>(make.rings - 1)};
            // The offset is added before tiling and is therefore scaled by it.
            uvs.push_back(Scale(place + make.offset, make.tiling));
        }
    // Cleared first, since old triangles could point past the end of a shorter vertex list.
    mesh->Clear();
    mesh->Vertices(vertices);
    mesh->Triangles(std::move(triangles));
    mesh->Uvs(std::move(uvs));
    mesh->Colors(std::vector<Color32>(vertices.size(), make.color));
    made = make;
}

Vec3 BezierPathTubeRenderer::OnCircle(int vertex) const
{
    const float angle = static_cast<float>(vertex) / static_cast<float>(RingVerticesCount()) * 2 * Pi;
    // Vertex 0 is at the top and the count goes toward negative x: a quarter of the way round is
    // (-1, 0, 0).
    return {-std::sin(angle), std::cos(angle), 0};
}

Vec3 BezierPathTubeRenderer::OutlinePoint(int vertex, float progress) const
{
    return OnCircle(vertex) * (ringRadius * ringScaleByPathProgress.Evaluate(progress));
}

float BezierPathTubeRenderer::Around(int vertex) const
{
    // Runs up one side and back down the other, so there is no jump where the ring closes: 8
    // vertices give 0, 0.25, 0.5, 0.75, 1, 0.75, 0.5, 0.25.
    return PingPong(2 * static_cast<float>(vertex) / static_cast<float>(RingVerticesCount()), 1);
}

Vec3 BezierPathCapsuleTubeRenderer::OutlinePoint(int vertex, float progress) const
{
    const bool isFirst = IsFirstHalf(vertex);
    const float side = extent * extentScaleByPathProgress.Evaluate(progress);
    // Second-half vertices use the circle position one index lower, so the point where the halves
    // meet occurs twice. Moving the halves apart opens a flat side of twice the extent there.
    return BezierPathTubeRenderer::OutlinePoint(isFirst ? vertex : vertex - 1, progress) +
        (isFirst ? Vec3::Left : Vec3::Right) * side;
}

// A straight side lies before the first half.
float BezierPathCapsuleTubeRenderer::Around(int vertex) const
{
    const bool isFirst = IsFirstHalf(vertex);
    const float round = 2 * Pi * ringRadius, straight = 2 * extent;
    const float way = (isFirst ? straight : 0) +
        round * static_cast<float>(isFirst ? vertex : vertex - 1) / static_cast<float>(RingVerticesCount());
    const float whole = round + 2 * straight;
    // An outline with neither radius nor extent has no length to divide by.
    return whole > 0 ? PingPong(2 * way / whole, 1) : 0;
}

void BezierPathCapsuleTubeRenderer::AdjustUp(Frame& frame, float progress) const
{
    const auto* path = upByPathOfTransformPoints ? bezierPath->As<BezierPathOfTransformPoints>() : nullptr;
    // Other kinds of path have no rotations to offer, so the up carried along from the ring before
    // stays.
    if (!path || path->PointRotations().empty())
        return;
    const std::vector<Quat>& rotations = path->PointRotations();
    const size_t last = rotations.size() - 1;
    const float place = progress * static_cast<float>(last);
    // Rotations are spread evenly over the progress: with five, 0.6 gives 2.4, which is 0.4 of the
    // way from rotation 2 to 3. At progress 1 both ends of the blend are the last one.
    const size_t point = std::min(static_cast<size_t>(place), last);
    const Quat rotation =
        Slerp(rotations[point], rotations[std::min(point + 1, last)], place - static_cast<float>(point));
    // Only the up of the points counts, squared to the tube's own forward; if it runs along the
    // path, the earlier up is kept.
    const Vec3 up = ProjectOnPlane(rotation * Vec3::Up, frame.forward);
    if (!(up == Vec3::Zero))
        frame.up = up;
}

}
