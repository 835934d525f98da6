#pragma once
#include "framework/Framework.h"

namespace framework {

class NumberBehaviour;

/// Makes copies of a template where it stands, and announces each.
class TemplateSpawner : public Component
{
public:
    Ref<SceneObject> template_;
    bool worldRotationStays = false;   ///< Copies are turned like the template, not like the spawner.
    Ref<Transform> instanceBaseParent; ///< None: the spawner itself.
    int detachDepthFromBaseParent = 0; ///< Copies go under the base parent's so-manieth ancestor.
    bool spawnOnAwake = false;         ///< One copy whenever it is enabled.
    bool activateInstance = false;
    BoundEvent<Transform*> onInstantiate;

    Event<TemplateSpawner*, SceneObject*> Spawned;

    SceneObject* Template() const { return template_; }
    void Template(SceneObject* value) { template_ = value; }
    /// A component stands for its object.
    EngineObject* TemplateAsObject() const { return template_; }
    void TemplateAsObject(EngineObject* value);
    void SetTemplateFromResources(const std::string& path);

    Transform* InstanceBaseParent() const
    {
        return instanceBaseParent ? instanceBaseParent.Get() : transform;
    }
    void InstanceBaseParent(Transform* value) { instanceBaseParent = value; }
    void SetInstanceBaseParent(EngineObject* value);

    /// The copy, or none without a template.
    SceneObject* Spawn();
    void Spawn(int count);
    /// Halves go to the even number.
    void Spawn(float count);
    void Spawn(NumberBehaviour* count);
    void Spawn(int count, std::vector<SceneObject*>& instances);
    /// A copy's component, or none.
    template<class T>
    Ref<T> Spawn()
    {
        SceneObject* instance = Spawn();
        return instance ? instance->Get<T>() : Ref<T>();
    }
    /// The template becomes the spawner's own.
    SceneObject* SpawnTemplate(SceneObject* value);
    SceneObject* SpawnTemplateFromResources(const std::string& path);
    // Former names of `Spawn`.
    void Instantiate() { Spawn(); }
    void Instantiate(int count) { Spawn(count); }

    void OnEnable() override;

private:
    SceneObject* Parent() const;

    DESCRIBE(TemplateSpawner, Component,
        (template_, worldRotationStays, instanceBaseParent, detachDepthFromBaseParent, spawnOnAwake,
            activateInstance, onInstantiate),
        ((void(SceneObject*))Template, (void(EngineObject*))TemplateAsObject, SetTemplateFromResources,
            (void(Transform*))InstanceBaseParent, SetInstanceBaseParent, (SceneObject * ()) Spawn,
            (void(int))Spawn, (void(float))Spawn, (void(NumberBehaviour*))Spawn, SpawnTemplate,
            SpawnTemplateFromResources, (void())Instantiate, (void(int))Instantiate))
};

}
