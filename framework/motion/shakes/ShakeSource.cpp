#include "framework/motion/shakes/ShakeSource.h"
#include "engine/rendering/DebugLines.h"

namespace framework {

void ShakeSource::Play()
{
    if (!shakeClip)
        return;
    isPlaying = true;
    shakeClip->OnPlayBy(*this);
}

void ShakeSource::Stop()
{
    playTime = 0;
    isPlaying = false;
    shakeIntensity = {};
    if (shakeClip)
        shakeClip->OnStopBy(*this);
}

void ShakeSource::StopAndPlay()
{
    Stop();
    Play();
}

void ShakeSource::PlayInstance(framework::ShakeClip* clip, float intensityScale, float speedScale)
{
    if (!clip)
        return;
    auto* instance = object->Add<ShakeSource>();
    instance->playOnAwake = false;
    instance->shakeClip = clip;
    instance->channel = channel;
    instance->intensityScale = intensityScale;
    instance->SpeedScale(speedScale);
    instance->is3D = is3D;
    instance->settings3D = settings3D;
    instance->Play();
    Destroy(instance, clip->Length() * instance->lengthScale);
}

void ShakeSource::OnEnable()
{
    if (isGlobal)
        globalInstances.push_back(this);
    if (playOnAwake)
        Play();
}

void ShakeSource::OnDisable() { std::erase(globalInstances, this); }

void ShakeSource::OnFrame()
{
    if (!shakeClip)
        Stop();
    if (!isPlaying)
        return;
    const float length = shakeClip->Length();
    // A clip without length, and one squeezed to nothing, have no time to pass.
    if (lengthScale != 0)
        playTime += (ignoreTimeScale ? Time::UnscaledDelta() : Time::Delta()) / lengthScale;
    playTime = loop && length > 0 ? std::fmod(playTime, length) : Clamp(playTime, 0, length);
    shakeIntensity = shakeClip->Sample(playTime, *this) * intensityScale;
    if (!loop && playTime == length)
        Stop();
}

void ShakeSource::OnDrawGuides(bool isPicked)
{
    if (isPicked && is3D)
        for (const float radius : {settings3D.minDistance, settings3D.maxDistance})
            DebugLines::Sphere(transform->Position(), radius, {1, 0.5f, 0.5f});
}

Vec3 ShakeSource::GetShakeIntensityAtPosition(const Transform& target) const
{
    const Vec3 felt = shakeIntensity * GetShakeDistanceScaleAtPosition(target.Position());
    if (spacialBlendType == SpacialBlendType::None)
        return felt;
    const float strength = felt.Length();
    const float left = LeftShare(target);
    return {strength * left, strength * (1 - left), 0};
}

float ShakeSource::GetShakeDistanceScaleAtPosition(Vec3 position) const
{
    if (!is3D)
        return 1;
    const float distance = Distance(transform->Position(), position);
    if (distance > settings3D.maxDistance)
        return 0;
    return distance <= settings3D.minDistance
        ? 1
        : InverseLerp(settings3D.maxDistance, settings3D.minDistance, distance);
}

float ShakeSource::LeftShare(const Transform& target) const
{
    const Vec3 place = target.PointToLocal(transform->Position());
    if (!is3D || place == Vec3::Zero)
        return 0.5f;
    const float side = -Vec3{place.x, 0, place.z}.Normalized().x / 2;
    const float width = settings3D.maxDistance > 0 ? Clamp01(std::abs(place.x) / settings3D.maxDistance) : 0;
    return 0.5f + side * width;
}

}
