// Small components that drive or watch a particle system.
#include "engine/rendering/particles/ParticleRenderer.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "game/common/effects/FrameSwapper.h"

namespace game {

/// Toolbox: Animates particles by swapping the mesh that they are drawn with.
class ParticleSystemMeshSwapper : public FrameSwapper
{
public:
    std::vector<Ref<Mesh>> meshes;
    Ref<ParticleSystem> targetParticleSystem; ///< None: the nearest one from its object upward.
    int targetMeshesIndexToReplace = 0;       ///< Among the meshes of the renderer.
    bool playOnStart = true;
    bool loopMode = true;       ///< Else it stops at the last mesh.
    bool useGlobalTime = false; ///< All such swappers are in step, also while the game is paused.
    bool isPlaying = true;
    float timeElapsed = 0;

    bool IsPlaying() const { return isPlaying; }
    void IsPlaying(bool value)
    {
        if (std::exchange(isPlaying, value) && !value)
            timeElapsed = 0;
    }
    void ChangeMeshTo(Mesh* mesh)
    {
        if (!renderer)
            return;
        if (renderer->meshes.empty())
            renderer->meshes.emplace_back();
        if (targetMeshesIndexToReplace >= 0 && targetMeshesIndexToReplace < std::ssize(renderer->meshes))
            renderer->meshes[targetMeshesIndexToReplace] = mesh;
    }

    void OnCreate() override
    {
        if (!targetParticleSystem)
            targetParticleSystem = GetAbove<ParticleSystem>();
        if (targetParticleSystem)
            renderer = targetParticleSystem->Get<ParticleRenderer>();
    }
    void OnStart() override { isPlaying |= playOnStart; }
    void OnFrame() override
    {
        const bool isAlive = targetParticleSystem && targetParticleSystem->IsAlive(false);
        if (!isPlaying || !isAlive || meshes.empty() || ScaledInterval() == 0)
            return;
        timeElapsed = useGlobalTime ? Time::UnscaledNow() : timeElapsed + Time::Delta();
        const int index = IndexAt(timeElapsed, static_cast<int>(meshes.size()));
        ChangeMeshTo(meshes[index]);
        if (!loopMode && index + 1 == std::ssize(meshes))
            IsPlaying(false);
    }
    void OnDisable() override
    {
        IsPlaying(false);
        if (!meshes.empty())
            ChangeMeshTo(meshes[0]);
    }

private:
    Ref<ParticleRenderer> renderer;

    DESCRIBE(ParticleSystemMeshSwapper, FrameSwapper,
        (meshes, targetParticleSystem, targetMeshesIndexToReplace, playOnStart, loopMode, useGlobalTime,
            isPlaying, timeElapsed),
        ((void(bool))IsPlaying, ChangeMeshTo))
};

/// Toolbox: Tells scenes when a particle system comes to life and when it has died out.
class ParticleSystemAliveEventTrigger : public Component
{
public:
    BoundEvent<> onAliveToTrue, onAliveToFlase;
    Ref<ParticleSystem> targetParticleSystem; ///< None: the nearest one from its object upward.
    bool isCheckChildSystem = false;

    bool TargetIsAlive() const { return targetIsAlive; }
    void TargetIsAlive(bool value)
    {
        if (std::exchange(targetIsAlive, value) != value)
            (value ? onAliveToTrue : onAliveToFlase).Raise();
    }

    void OnStart() override
    {
        if (!targetParticleSystem)
            targetParticleSystem = GetAbove<ParticleSystem>();
    }
    void OnFrame() override
    {
        if (targetParticleSystem)
            TargetIsAlive(targetParticleSystem->IsAlive(isCheckChildSystem));
    }

private:
    bool targetIsAlive = false;

    DESCRIBE(ParticleSystemAliveEventTrigger, Component,
        (onAliveToTrue, onAliveToFlase, targetParticleSystem, isCheckChildSystem),
        ((void(bool))TargetIsAlive))
};

/// Toolbox: Lets scenes change one burst of a particle system.
class ParticleSystemBurstModifier : public Component
{
public:
    Ref<ParticleSystem> targetParticle; ///< None: the nearest one from its object upward.
    int targetIndex = 0;

    void SetBurstEmssionCount(float value)
    {
        if (ParticleBurst* burst = Burst())
            burst->lowest = burst->highest = TruncateToInt(value);
    }
    void SetBurstInterval(float value)
    {
        if (ParticleBurst* burst = Burst())
            burst->interval = value;
    }

    void OnCreate() override
    {
        if (!targetParticle)
            targetParticle = GetAbove<ParticleSystem>();
    }

private:
    ParticleBurst* Burst() const
    {
        const bool exists =
            targetParticle && targetIndex >= 0 && targetIndex < std::ssize(targetParticle->emission.bursts);
        return exists ? &targetParticle->emission.bursts[targetIndex] : nullptr;
    }

    DESCRIBE(ParticleSystemBurstModifier, Component, (targetParticle, targetIndex),
        (SetBurstEmssionCount, SetBurstInterval))
};

/// Toolbox: Lets scenes scale how the particles beside it begin. `ParticleSystemPropertyExposure` does more.
class ParticleSystemProperties : public Component
{
public:
    using Requires = Classes<ParticleSystem>;

    float StartSpeed() const { return Get<ParticleSystem>()->speed.Multiplier(); }
    void StartSpeed(float value) { Get<ParticleSystem>()->speed.Multiplier(value); }
    float StartLifeTime() const { return Get<ParticleSystem>()->lifetime.Multiplier(); }
    void StartLifeTime(float value) { Get<ParticleSystem>()->lifetime.Multiplier(value); }
    float StartDelay() const { return Get<ParticleSystem>()->startDelay.Multiplier(); }
    void StartDelay(float value) { Get<ParticleSystem>()->startDelay.Multiplier(value); }

    DESCRIBE(ParticleSystemProperties, Component, (),
        ((void(float))StartSpeed, (void(float))StartLifeTime, (void(float))StartDelay))
};

}
