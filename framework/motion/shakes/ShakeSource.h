#pragma once
#include "framework/Framework.h"
#include "framework/RunOrder.h"

namespace framework {

class ShakeSource;

/// Joins sources with the sensors that feel them. Only its identity matters.
class ShakeChannel : public DataAsset
{
    DESCRIBE(ShakeChannel, DataAsset, ())
};

/// A short course of intensity, which sources play.
class ShakeClip : public DataAsset
{
public:
    virtual float Length() const = 0;
    virtual void Length(float value) = 0;
    virtual void OnPlayBy(ShakeSource&) {}
    virtual void OnStopBy(ShakeSource&) {}
    virtual Vec3 Sample(float time, const ShakeSource& source) const = 0;

    DESCRIBE(ShakeClip, DataAsset, (), ((void(float))Length))
};

/// Something that shakes its surroundings: a step, a hit, an engine.
class ShakeSource : public Component
{
public:
    static constexpr int runOrder = RunOrder::beforeWalkers;

    enum class SpacialBlendType
    {
        None,
        Stereo ///< The strength goes left and right (x and y), for the two motors of a gamepad.
    };
    struct Settings3D
    {
        float minDistance = 5;  ///< Up to here it is felt in full.
        float maxDistance = 20; ///< And from here not at all.

        DESCRIBE(Settings3D, void, (minDistance, maxDistance))
    };

    Ref<framework::ShakeClip> shakeClip;
    bool playOnAwake = true; ///< Whenever it is enabled.
    bool loop = false;
    float intensityScale = 1;
    float lengthScale = 1;
    bool ignoreTimeScale = false;
    bool isGlobal = true; ///< Felt by all sensors of its channel.
    Ref<ShakeChannel> channel;
    bool is3D = true; ///< Weaker with distance.
    SpacialBlendType spacialBlendType = SpacialBlendType::None;
    Settings3D settings3D;

    framework::ShakeClip* ShakeClip() const { return shakeClip; }
    void ShakeClip(framework::ShakeClip* value) { shakeClip = value; }
    float IntensityScale() const { return intensityScale; }
    void IntensityScale(float value) { intensityScale = value; }
    float LengthScale() const { return lengthScale; }
    void LengthScale(float value) { lengthScale = value; }
    float SpeedScale() const { return lengthScale == 0 ? Unlimited : 1 / lengthScale; }
    void SpeedScale(float value) { lengthScale = value == 0 ? Unlimited : 1 / value; }

    /// Goes on where it is.
    void Play();
    void Stop();
    void StopAndPlay();
    /// Once more beside whatever plays, by a source that then goes away.
    void PlayInstance() { PlayInstance(shakeClip); }
    void PlayInstance(framework::ShakeClip* clip) { PlayInstance(clip, intensityScale, SpeedScale()); }
    void PlayInstance(framework::ShakeClip* clip, float intensityScale, float speedScale);

    bool IsPlaying() const { return isPlaying; }
    float PlayTime() const { return playTime; }
    Vec3 ShakeIntensity() const { return shakeIntensity; }
    Vec3 GetShakeIntensityAtPosition(const Transform& target) const;
    /// From 1 near by to 0 far away.
    float GetShakeDistanceScaleAtPosition(Vec3 position) const;

    /// All that are enabled and global, in the order in which they were enabled.
    static const std::vector<ShakeSource*>& GlobalInstances() { return globalInstances; }

    /// Drawn anew by clips that are different each time.
    std::array<float, 4> seed{};

    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnDrawGuides(bool isPicked) override;

private:
    /// How much of the strength is felt on the left.
    float LeftShare(const Transform& target) const;

    static inline std::vector<ShakeSource*> globalInstances;
    float playTime = 0;
    Vec3 shakeIntensity;
    bool isPlaying = false;

    DESCRIBE(ShakeSource, Component,
        (shakeClip, playOnAwake, loop, intensityScale, lengthScale, ignoreTimeScale, isGlobal, channel, is3D,
            spacialBlendType, settings3D),
        ((void(framework::ShakeClip*))ShakeClip, (void(float))IntensityScale, (void(float))LengthScale,
            (void(float))SpeedScale, Play, Stop, StopAndPlay, (void())PlayInstance,
            (void(framework::ShakeClip*))PlayInstance, (bool() const)IsPlaying, (Vec3() const)ShakeIntensity,
            PlayTime))
};
DESCRIBE_ENUM(ShakeSource::SpacialBlendType, None, Stereo)

}
