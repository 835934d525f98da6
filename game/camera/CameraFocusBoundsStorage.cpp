#include "game/camera/CameraFocusBoundsStorage.h"
#include "engine/core/Census.h"
#include "engine/core/SceneData.h"
#include "engine/rendering/Renderer.h"
#include "engine/system/Reset.h"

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

}
