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

Vec3 CameraFocusBoundsStorage::GetRandomPositionInBounds(
    Vec3 boundsSizeOffset, float minNormalizedY, float maxNormalizedY)
{
    const std::vector<Bounds>& boxes = AllBounds();
    if (boxes.empty())
        return {};
    WeightedRandomizer<int> choice;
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
