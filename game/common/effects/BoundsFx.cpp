/*
 * Finds the box an effect has to cover and hands it to the parts that reshape themselves to it. A
 * source is a pointer paired with an owner, and the pointer is read only while that owner is
 * there. SyncFxs has to be called again whenever the source has moved or changed size.
 */
#include "game/common/effects/BoundsFx.h"

namespace game {

void BoundsFx::SetRenderBoundsSource(SceneObject* source)
{
    SetRenderBoundsSource(source ? &ownRendererBoundsInfo.emplace(source->transform) : nullptr, this);
}

void BoundsFx::SetPhysicsBoundsSource(SceneObject* source)
{
    SetPhysicsBoundsSource(source ? &ownPhysicsInfo.emplace(source->transform) : nullptr, this);
}

void BoundsFx::SetRenderBoundsSource(const RendererBoundsInfo* source, Component* owner)
{
    rendererBoundsInfo = source;
    rendererOwner = source ? owner : nullptr;
}

void BoundsFx::SetPhysicsBoundsSource(ObjectPhysicsInfo* source, Component* owner)
{
    physicsInfo = source;
    physicsOwner = source ? owner : nullptr;
}

// The pointers may stay behind, since GetTargetBounds asks for the owner before it touches them.
void BoundsFx::ClearBoundsSources() { physicsOwner = rendererOwner = nullptr; }

Bounds BoundsFx::GetTargetBounds()
{
    const Bounds solid = physicsOwner ? physicsInfo->GetCachedColliderBounds(true) : Bounds();
    // Colliders that span nothing count as none, so the renderers get their turn.
    return solid.Size() == Vec3::Zero && rendererOwner ? rendererBoundsInfo->GetBounds() : solid;
}

void BoundsFx::SyncFxs(bool keepFxsLocalPosition)
{
    const Bounds bounds = GetTargetBounds();
    if (bounds.Size() == Vec3::Zero)
        return;
    for (BoundsFxComponent* fx : fxs) {
        if (!fx)
            continue;
        // Read before Sync, which may move the part to the centre of the box.
        const Vec3 localPosition = fx->transform->LocalPosition();
        fx->TargetBounds(bounds);
        fx->Sync();
        if (keepFxsLocalPosition)
            fx->transform->LocalPosition(localPosition);
    }
}

void BoundsFx::SetColor(Color color)
{
    for (ParticleSystem* particles : ChildParticles())
        if (particles)
            particles->StartColor(color);
}

void BoundsFx::StopAndDestroy()
{
    // Comes before the check below, so that an inactive former parent no longer counts.
    object->SetParent(nullptr);
    // Nobody sees an inactive one die out, and no routine would end it.
    if (object->ActiveInHierarchy())
        RestartRoutine("Stop", StopAndWait());
    else
        Destroy(object);
}

void BoundsFx::OnAuthored()
{
    if (fxs.empty())
        object->EachBelow<BoundsFxComponent>([this](BoundsFxComponent& fx) { fxs.push_back(&fx); }, true);
}

Routine BoundsFx::StopAndWait()
{
    for (ParticleSystem* particles : ChildParticles())
        if (particles)
            particles->Stop(false);
    const auto isFlying = [](ParticleSystem* particles) { return particles && !particles->IsStopped(); };
    float elapsed = 0;
    do {
        // Waits a frame before the first look at the particles. Those that fly on for more than
        // StopAndDestroyTimeOut seconds are cut off.
        co_await NextFrame();
        elapsed += Time::Delta();
    } while (elapsed < StopAndDestroyTimeOut && std::ranges::any_of(ChildParticles(), isFlying));
    Destroy(object);
}

}
