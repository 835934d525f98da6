/*
 * Makes copies of the template at the spawner's position and announces each one. The other ways to
 * spawn, by count, by number or with a new template, all end in the plain Spawn(), so its checks
 * and events hold for them too.
 */
#include "framework/motion/spawning/TemplateSpawner.h"
#include "engine/types/RingGuard.h"
#include "framework/values/NumberBehaviour.h"
#include "framework/wiring/TransformOf.h"

namespace framework {

void TemplateSpawner::TemplateAsObject(EngineObject* value)
{
    const Transform* found = TransformOf(value);
    template_ = found ? found->object : nullptr;
}

void TemplateSpawner::SetTemplateFromResources(const std::string& path)
{
    template_ = Resources::Load<SceneObject>(path);
    if (!template_)
        Log::Warning(this, "No template in the resources at {0}", path);
}

void TemplateSpawner::SetInstanceBaseParent(EngineObject* value) { instanceBaseParent = TransformOf(value); }

SceneObject* TemplateSpawner::Parent() const
{
    SceneObject* parent = InstanceBaseParent()->object;
    // Depth 0 is the base parent itself, and 1 makes the copy its sibling. Climbing past the
    // topmost object ends with null.
    for (int i = 0; i < detachDepthFromBaseParent && parent; ++i)
        parent = parent->Parent();
    return parent;
}

SceneObject* TemplateSpawner::Spawn()
{
    const RingGuard ring(this);
    if (!template_ || ring.IsCut())
        return nullptr;
    const Quat rotation = (worldRotationStays ? template_->transform : transform)->Rotation();
    const Ref<SceneObject> instance =
        engine::Instantiate(template_, transform->Position(), rotation, Parent());
    if (activateInstance)
        instance->Active(true);
    // Companions act here, after any activation and before onInstantiate, whose listeners
    // therefore find a copy already pushed; the ring placer alone waits for the end of the frame.
    Spawned.Raise(this, instance);
    if (instance)
        onInstantiate.Raise(instance->transform);
    return instance;
}

void TemplateSpawner::Spawn(int count)
{
    for (int i = 0; i < count; ++i)
        Spawn();
}

void TemplateSpawner::Spawn(float count) { Spawn(RoundToInt(count)); }

void TemplateSpawner::Spawn(NumberBehaviour* count)
{
    if (count)
        Spawn(count->ValueAsFloat());
}

void TemplateSpawner::Spawn(int count, std::vector<SceneObject*>& instances)
{
    instances.clear();
    // Failed copies are entered as null, so the list has as many entries as were asked for.
    for (int i = 0; i < count; ++i)
        instances.push_back(Spawn());
}

SceneObject* TemplateSpawner::SpawnTemplate(SceneObject* value)
{
    template_ = value;
    return Spawn();
}

SceneObject* TemplateSpawner::SpawnTemplateFromResources(const std::string& path)
{
    SetTemplateFromResources(path);
    return Spawn();
}

void TemplateSpawner::OnEnable()
{
    if (!spawnOnAwake)
        return;
    // A spawner that sits inside its own template would be copied along and spawn again on being
    // enabled.
    if (template_ && object->IsBelow(template_))
        RingGuard::Tell(this); // Each copy would make copies of itself.
    else
        Spawn();
}

}
