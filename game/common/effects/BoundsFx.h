#pragma once
#include "engine/rendering/particles/ParticleSystem.h"
#include "framework/wiring/Getters.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/common/graphics/RendererBoundsInfo.h"

namespace game {

/// Reshapes one part of an effect so that it covers a box.
class BoundsFxComponent : public Component
{
public:
    const Bounds& TargetBounds() const { return targetBounds; }
    void TargetBounds(const Bounds& value)
    {
        targetBounds = value;
        hasSetTargetBounds = true;
    }
    /// Does nothing before there is a box.
    void Sync()
    {
        if (hasSetTargetBounds)
            DoSync();
    }

protected:
    virtual void DoSync() = 0;

private:
    bool hasSetTargetBounds = false;
    Bounds targetBounds;

    DESCRIBE(BoundsFxComponent, Component, (), (Sync))
};

/// An effect that fits a pencil as well as a sofa: it covers the colliders of its source, or else the
/// renderers.
class BoundsFx : public Component
{
public:
    static constexpr float StopAndDestroyTimeOut = 3;

    std::vector<Ref<BoundsFxComponent>> fxs; ///< Unless the file names them, all on the object and below.

    const std::vector<Ref<ParticleSystem>>& ChildParticles()
    {
        return childParticlesGetter.GetComponentsInChildren(this);
    }
    void SetRenderBoundsSource(SceneObject* source);
    void SetPhysicsBoundsSource(SceneObject* source);
    // What somebody else keeps is shared for as long as that owner lives.
    void SetRenderBoundsSource(const RendererBoundsInfo* source, Component* owner);
    void SetPhysicsBoundsSource(ObjectPhysicsInfo* source, Component* owner);
    virtual void ClearBoundsSources();

    Bounds GetTargetBounds();
    /// Leaves all as it is while the source has no size.
    void SyncFxs(bool keepFxsLocalPosition = false);
    void SetColor(Color color);
    /// Stays where it is until its particles have died out.
    void StopAndDestroy();

    void OnAuthored() override;

private:
    Routine StopAndWait();

    std::optional<ObjectPhysicsInfo> ownPhysicsInfo;
    std::optional<RendererBoundsInfo> ownRendererBoundsInfo;
    ObjectPhysicsInfo* physicsInfo = nullptr;
    const RendererBoundsInfo* rendererBoundsInfo = nullptr;
    Ref<Component> physicsOwner, rendererOwner;
    ComponentsGetter<ParticleSystem> childParticlesGetter;

    DESCRIBE(BoundsFx, Component, (fxs),
        ((void(SceneObject*))SetRenderBoundsSource, (void(SceneObject*))SetPhysicsBoundsSource,
            ClearBoundsSources, SyncFxs, SetColor, StopAndDestroy))
};

}
