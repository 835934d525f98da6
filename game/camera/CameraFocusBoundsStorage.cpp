#include "game/camera/CameraFocusBoundsStorage.h"
#include "engine/rendering/Renderer.h"
#include "engine/system/Reset.h"

namespace game {

static const ResetAtStart forget{&CameraFocusBoundsStorage::ForceRefresh};

const std::vector<Bounds>& CameraFocusBoundsStorage::AllBounds()
{
    if (std::exchange(lastFindFrame, Time::FrameCount()) == Time::FrameCount())
        return allBounds;
    allBounds.clear();
    for (const SceneObject* object : Scenes::WithTag("CameraFocusBounds"))
        if (const Ref<Renderer> renderer = object->Get<Renderer>())
            allBounds.push_back(renderer->Bounds());
    return allBounds;
}

}
