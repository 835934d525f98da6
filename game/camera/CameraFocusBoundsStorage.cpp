/*
 * Collects the boxes of tagged, active renderers at the first call in a frame and answers
 * questions about the space they span. AllBounds keeps them in a static list, which WholeBounds
 * unites for HasRoomForLens, while random positions are drawn from a single box. Callers get a
 * reference to that shared list, and a later frame's first call refills it.
 */
#include "game/camera/CameraFocusBoundsStorage.h"
#include "engine/core/Census.h"
#include "engine/core/SceneData.h"
#include "engine/rendering/Renderer.h"
#include "engine/system/Reset.h"
#include "framework/saves/random/WeightedRandomizer.h"

namespace game {

static const ResetAtStart forget{&CameraFocusBoundsStorage::ForceRefresh};

const std::vector<Bounds>& CameraFocusBoundsStorage::AllBounds()
{
    // The exchange stores this frame's number and hands back the old one, so a second call in the
    // same frame gets the list as it is, even if a renderer has moved since.
    if (std::exchange(lastFindFrame, Time::FrameCount()) == Time::FrameCount())
        return allBounds;
    allBounds.clear();
    if (const int tag = Tags::Find("CameraFocusBounds"); tag >= 0)
        for (const SceneObject* object : Census::WithTag(tag))
            if (const Ref<Renderer> renderer = object->Get<Renderer>();
                renderer && object->ActiveInHierarchy())
                allBounds.push_back(renderer->Bounds());
    return allBounds;
}

std::optional<Bounds> CameraFocusBoundsStorage::WholeBounds()
{
    const std::vector<Bounds>& boxes = AllBounds();
    if (boxes.empty())
        return std::nullopt;
    Bounds whole = boxes.front();
    for (const Bounds& box : boxes)
        whole.Unite(box);
    return whole;
}

bool CameraFocusBoundsStorage::HasRoomForLens(Vec3 lens)
{
    constexpr float toWalls = 0.4f;
    const std::optional<Bounds> whole = WholeBounds();
    if (!whole)
        return true;
    const Vec3 min = whole->Min() + Vec3::One * toWalls, max = whole->Max() - Vec3::One * toWalls;
    return lens.x > min.x && lens.x < max.x && lens.y > min.y && lens.y < max.y && lens.z < max.z;
}

bool CameraFocusBoundsStorage::IsSeenAlong(Vec3 way, Vec3 lens, const Bounds& whole)
{
    const Vec3 min = whole.Min(), max = whole.Max();
    const bool isInside = lens.z >= min.z;
    // Where the line of sight crosses the plane of the open side: from z -10 toward a side at 0
    // with a way.z of 0.5, the factor is 20. A way.z of 0 gives no finite crossing, and the range
    // checks then fail.
    const Vec3 at = lens + way * ((min.z - lens.z) / way.z);
    const bool isThroughOpenSide =
        isInside == (way.z < 0) && at.x > min.x && at.x < max.x && at.y > min.y && at.y < max.y;
    // From outside, the line must pass through the opening; from inside, it must not.
    return isThroughOpenSide != isInside;
}

Vec3 CameraFocusBoundsStorage::GetRandomPositionInBounds(
    Vec3 boundsSizeOffset, float minNormalizedY, float maxNormalizedY)
{
    const std::vector<Bounds>& boxes = AllBounds();
    if (boxes.empty())
        return {};
    WeightedRandomizer<int> choice;
    // A box of size 1, 1, 1 weighs 3 and one of 2, 2, 2 weighs 12.
    for (int i = 0; i < std::ssize(boxes); ++i)
        choice.Add(i, boxes[i].Size().LengthSquared());
    Bounds box = boxes[boxes.size() > 1 ? choice.GetRandomElement() : 0];
    box.Grow(boundsSizeOffset);
    const Vec3 min = box.Min(), max = box.Max();
    return {Random::Range(min.x, max.x),
        Random::Range(Lerp(min.y, max.y, minNormalizedY), Lerp(min.y, max.y, maxNormalizedY)),
        Random::Range(min.z, max.z)};
}

}
