#pragma once
#include "game/locomotion/walker/StickyWalker.h"

namespace game {

/// Pushes a walker along for a while, on top of where it wants to go.
class StickyWalkerBonusVelocity : public Component
{
public:
    Ref<StickyWalker> stickyWalker; ///< Unless the file names it, the one beside or above.
    // Both are added up.
    Vec3 localVelocity = Vec3::Forward;
    Vec3 worldVelocity;
    float fadeInTime = 0.3f;
    bool looping = false; ///< It lasts until it is stopped.
    float duration = 1;
    float fadeOutTime = 1;
    bool playOnAwake = false;

    Vec3 LocalVelocity() const { return localVelocity; }
    void LocalVelocity(Vec3 value) { localVelocity = value; }
    Vec3 WorldVelocity() const { return worldVelocity; }
    void WorldVelocity(Vec3 value) { worldVelocity = value; }
    float FadeInTime() const { return fadeInTime; }
    void FadeInTime(float value) { fadeInTime = value; }
    float Duration() const { return duration; }
    void Duration(float value) { duration = value; }
    float FadeOutTime() const { return fadeOutTime; }
    void FadeOutTime(float value) { fadeOutTime = value; }

    void Play() { RestartRoutine("ApplyBonusVelocity", ApplyBonusVelocity()); }
    void Stop() { StopRoutine("ApplyBonusVelocity"); }

    void OnAuthored() override { stickyWalker = GetAbove<StickyWalker>(); }
    void OnEnable() override;

private:
    Routine ApplyBonusVelocity();
    void Push(float strength) const;

    DESCRIBE(StickyWalkerBonusVelocity, Component,
        (stickyWalker, localVelocity, worldVelocity, fadeInTime, looping, duration, fadeOutTime, playOnAwake),
        ((void(Vec3))LocalVelocity, (void(Vec3))WorldVelocity, (void(float))FadeInTime, (void(float))Duration,
            (void(float))FadeOutTime, Play, Stop))
};

}
