// Shows movement in steps, while underneath it stays smooth.
#include "engine/rendering/Camera.h"
#include "engine/rendering/Renderer.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "framework/values/Ranges.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Lets the camera beside it see the renderers of a target where they were at the last of a few
/// samples a second.
class StopMotionEffect : public Component
{
public:
    RandomRangeFloat renderIntervalRange{{0.08f, 0.1f}};
    Ref<Transform> target;

    void OnStart() override
    {
        if (target)
            target->object->EachBelow<Renderer>(
                [this](Renderer& renderer) { children.push_back({&renderer}); }, true);
        Sample();
    }
    void OnEnable() override
    {
        Camera::BeforeDrawing.Add(this, &StopMotionEffect::ShowStoppedPoses);
        Camera::AfterDrawing.Add(this, &StopMotionEffect::ShowLivePoses);
        RestartRoutine("Sample", KeepSampling());
    }
    void OnDisable() override
    {
        Camera::BeforeDrawing.Remove(this, &StopMotionEffect::ShowStoppedPoses);
        Camera::AfterDrawing.Remove(this, &StopMotionEffect::ShowLivePoses);
        StopRoutine("Sample");
    }

private:
    struct RendererRecord
    {
        Vec3 position;
        Quat rotation;
        Vec3 scale;
    };
    struct Child
    {
        Ref<Renderer> renderer;
        RendererRecord stopped = {}; ///< In the world.
        RendererRecord live = {};    ///< Local, so that it comes back to the bit.
    };

    Routine KeepSampling()
    {
        for (;;) {
            Sample();
            co_await Seconds(renderIntervalRange.RandomValue());
        }
    }
    template<class Visit>
    void EachChild(const Visit& visit)
    {
        for (Child& child : children)
            if (child.renderer)
                visit(child, *child.renderer->transform);
    }
    void Sample()
    {
        EachChild([](Child& child, Transform& pose) {
            child.stopped = {pose.Position(), pose.Rotation(), pose.LocalScale()};
        });
    }
    void ShowStoppedPoses(Camera* camera)
    {
        if (camera->object != object)
            return;
        EachChild([](Child& child, Transform& pose) {
            child.live = {pose.LocalPosition(), pose.LocalRotation(), pose.LocalScale()};
        });
        // Not before all are read, as several renderers may stand on one object.
        EachChild([](Child& child, Transform& pose) {
            pose.PositionAndRotation(child.stopped.position, child.stopped.rotation);
            pose.LocalScale(child.stopped.scale);
        });
    }
    void ShowLivePoses(Camera* camera)
    {
        if (camera->object != object)
            return;
        EachChild([](Child& child, Transform& pose) {
            pose.LocalPositionAndRotation(child.live.position, child.live.rotation);
            pose.LocalScale(child.live.scale);
        });
    }

    std::vector<Child> children;

    DESCRIBE(StopMotionEffect, Component, (renderIntervalRange, target))
};

/// Toolbox: Lets the particle system beside it advance in steps, and stand still between them.
class StopMotionParticleSystem : public Component
{
public:
    static constexpr float FreezeSimulationSpeed = 0.00001f;

    int fps = 8;
    float simulationSpeed = 1; ///< In place of the system's own, which does the stepping.

    int Fps() const { return std::max(fps, 1); }
    void Fps(int value) { fps = std::max(value, 1); }
    float SimulationSpeed() const { return simulationSpeed; }
    void SimulationSpeed(float value) { simulationSpeed = std::max(value, 0.0f); }
    ParticleSystem* MyParticleSystem() const { return Get<ParticleSystem>(); }

    void OnEnable() override { lastSimulateTime = Time::Now(); }
    void OnFrame() override
    {
        ParticleSystem* particles = MyParticleSystem();
        if (!particles)
            return;
        const float step = 1 / static_cast<float>(Fps());
        if (particles->IsPlaying() && (Time::Now() - lastSimulateTime < step || Time::Delta() <= 0)) {
            particles->SimulationSpeed(FreezeSimulationSpeed);
            return;
        }
        particles->SimulationSpeed(particles->IsPlaying() ? step * simulationSpeed / Time::Delta() : 1);
        lastSimulateTime = Time::Now();
    }
    void OnDisable() override
    {
        if (ParticleSystem* particles = MyParticleSystem())
            particles->SimulationSpeed(1);
    }

private:
    float lastSimulateTime = -10;

    DESCRIBE(StopMotionParticleSystem, Component, (fps, simulationSpeed),
        ((void(int))Fps, (void(float))SimulationSpeed))
};

}
