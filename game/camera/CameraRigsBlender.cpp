/*
 * Keeps a list of rigs and, after each frame, boils them down to one view for its own transform
 * and the camera. BlendRigs sorts them and hands runs of equal priority to BlendLayer, from the
 * lowest up, and each layer is mixed over the values that the ones before it left. As the blender
 * is a rig itself, CameraPosition and CameraRotation read these blended values, so BlendRigs must
 * come first. TweenRig changes a weight over time and adds or removes the rig.
 */
#include "game/camera/CameraRigsBlender.h"
#include "framework/wiring/time/Tweener.h"

namespace game {

bool CameraRigsBlender::ContainsRig(const CameraRig* rig) const
{
    return rig && std::find(cameraRigs.begin(), cameraRigs.end(), rig) != cameraRigs.end();
}

void CameraRigsBlender::AddRig(CameraRig* rig)
{
    if (rig && !ContainsRig(rig))
        cameraRigs.emplace_back(rig);
}

void CameraRigsBlender::RemoveRig(CameraRig* rig)
{
    if (rig)
        std::erase(cameraRigs, rig);
}

Routine CameraRigsBlender::TweenRig(Ref<CameraRig> rig, float targetWeight, float time, EaseType easeType)
{
    if (!rig)
        co_return;
    const Ref<CameraRigsBlender> self(this); // The host may live longer.
    Tweener tweener(rig->Weight(), std::max(targetWeight, 0.0f), time, easeType);
    // A fade to 0 doesn't bring in a rig that isn't in play.
    if (tweener.to > 0)
        AddRig(rig);
    while (!tweener.IsCompleted()) {
        co_await NextFrame();
        if (!rig)
            co_return;
        tweener.TimeElapsed(tweener.TimeElapsed() + Time::Delta());
        rig->Weight(tweener.Value());
    }
    if (self && tweener.to == 0)
        RemoveRig(rig);
}

void CameraRigsBlender::OnAfterFrame()
{
    BlendRigs();
    transform->PositionAndRotation(CameraPosition(), CameraRotation());
    if (targetCamera)
        targetCamera->FieldOfView(fieldOfView);
    if (focusWaypoint)
        focusWaypoint->Position(focusPosition);
}

void CameraRigsBlender::BlendRigs()
{
    // Empty references have to go before the sort, which calls CompareTo on the rigs.
    std::erase_if(cameraRigs, [](const Ref<CameraRig>& rig) { return !rig; });
    std::sort(cameraRigs.begin(), cameraRigs.end(),
        [](const Ref<CameraRig>& a, const Ref<CameraRig>& b) { return a->CompareTo(b) < 0; });
    blendedRigsCount = 0;
    for (Layer rest = cameraRigs; !rest.empty();) {
        const auto isAbove = [first = rest[0].Get()](const auto& rig) { return rig->CompareTo(first) > 0; };
        // Priorities 0, 0 and 5 give a layer of two and then a layer of one.
        const size_t count = std::find_if(rest.begin(), rest.end(), isAbove) - rest.begin();
        BlendLayer(rest.first(count));
        rest = rest.subspan(count);
    }
}

void CameraRigsBlender::BlendLayer(Layer layer)
{
    float totalWeight = 0;
    for (const Ref<CameraRig>& rig : layer)
        if (rig->Weight() > 0) {
            totalWeight += rig->Weight();
            ++blendedRigsCount;
        }
    if (totalWeight <= 0)
        return;
    BlendValue(yaw, &CameraRig::Yaw, layer, totalWeight);
    BlendValue(pitch, &CameraRig::Pitch, layer, totalWeight);
    BlendValue(distance, &CameraRig::Distance, layer, totalWeight);
    BlendValue(focusPosition, &CameraRig::FocusPosition, layer, totalWeight);
    BlendValue(fieldOfView, &CameraRig::FieldOfView, layer, totalWeight);
    BlendValue(viewportFocusPoint, &CameraRig::ViewportFocusPoint, layer, totalWeight);
}

template<class T>
void CameraRigsBlender::BlendValue(T& value, T (CameraRig::*wanted)() const, Layer layer, float totalWeight)
{
    T mean{};
    for (const Ref<CameraRig>& rig : layer)
        if (rig->Weight() > 0)
            mean += (rig.Get()->*wanted)() * (rig->Weight() / totalWeight);
    // With a distance of 10 so far and two rigs of weight 0.25 that want 20 and 30, the mean is 25
    // and the total 0.5, which gives 17.5. A total of 1 or more replaces the value.
    value = totalWeight >= 1 ? mean : value + (mean - value) * totalWeight;
}

}
