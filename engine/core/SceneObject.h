#pragma once
#include "engine/core/Component.h"
#include "engine/core/Scene.h"

namespace engine {

enum class Keep
{
    WorldPose,
    LocalValues
};

/// A node of the scene tree: a name, a transform, components and children.
class SceneObject : public EngineObject
{
public:
    /// A new active object: a root of the active scene, or a child.
    static SceneObject* Make(std::string name, SceneObject* parent = nullptr);
    ~SceneObject() override;

    class Transform* const transform;
    /// Makes the transform a rectangle of the user interface, in place.
    class RectTransform* BecomeRect();

    const std::string& Name() const override { return name; }
    void Name(std::string value) override { name = std::move(value); }
    const std::string& Tag() const;
    void Tag(std::string_view value);
    bool HasTag(std::string_view value) const { return Tag() == value; }
    int Layer() const { return layer; }
    void Layer(int value);
    bool IsStatic() const { return isStatic; }

    /// Its own switch. Whether it is really active also depends on its ancestors.
    bool Active() const { return active; }
    void Active(bool value);
    bool ActiveInHierarchy() const { return isActiveInHierarchy; }
    /// Its own destruction was asked for, though it still works until the end of the frame.
    bool IsDying() const { return isDying; }
    /// None for a template's object, and only for it.
    class Scene Scene() const;

    SceneObject* Parent() const { return parent; }
    SceneObject* Root();
    /// None makes it a root of the scene it is in.
    void SetParent(SceneObject* parent, Keep keep = Keep::WorldPose);
    void SetParent(Transform* parent, Keep keep = Keep::WorldPose);
    void SetParent(std::nullptr_t, Keep keep = Keep::WorldPose)
    {
        SetParent(static_cast<SceneObject*>(nullptr), keep);
    }
    bool IsBelow(const SceneObject* ancestor) const; ///< Also true for the object itself.
    int SiblingIndex() const;
    void SiblingIndex(int value);
    int ChildCount() const { return static_cast<int>(children.size()); }
    SceneObject* Child(int index) const { return children[index]; }
    /// A copy, so that children may be moved or destroyed during the walk.
    std::vector<SceneObject*> Children() const { return children; }
    /// The direct child of exactly that name, or none.
    SceneObject* Child(std::string_view name) const;

    /// Adds a component, and before it what its class requires. On an active object its `OnCreate` and
    /// `OnEnable` have run on return; `OnStart` sees what the caller sets next.
    template<class T>
    T* Add()
    {
        return static_cast<T*>(Add(TypeOf<T>()));
    }
    Component* Add(const TypeInfo& type);
    /// By class name; logs an error and gives none for an unknown one.
    Component* Add(std::string_view type);
    const std::vector<Component*>& Components() const { return components; }

    // T is a class, an abstract base or an interface. Whether the found component is enabled never matters.
    template<class T>
    Ref<T> Get() const;
    template<class T>
    std::vector<T*> GetAll() const;
    template<class T>
    Ref<T> GetOrAdd();
    /// The object itself, then depth first. Only the flags below this object count as inactive.
    template<class T>
    Ref<T> GetBelow(bool inactiveToo = false) const;
    template<class T>
    std::vector<T*> GetAllBelow(bool inactiveToo = false) const;
    /// The object itself, then the nearest ancestor.
    template<class T>
    Ref<T> GetAbove(bool inactiveToo = true) const;
    /// Calls `visit(T&)` for what `GetAllBelow` would list, without making a list.
    template<class T, class Visit>
    void EachBelow(const Visit& visit, bool inactiveToo = false) const;

private:
    friend class Activation;
    friend class Component;
    friend class ObjectMaker;
    friend void KeepAcrossLoads(SceneObject* object);
    friend class Scenes;
    friend class SceneFile;
    friend class Template;
    friend class Transform;
    friend class TreeCopy;
    friend class TreeReader;

    explicit SceneObject(SceneData* scene);
    static SceneObject* MakeIn(SceneData* scene);
    static SceneObject* MakeQuietly(SceneObject* parent, SceneData* scene);
    static void DeleteTree(SceneObject* root); ///< Of a template, whose things never heard a hook.
    class Transform* MakeTransform();
    std::vector<SceneObject*>& Siblings() const;
    Component* Attach(const TypeInfo& type);
    void SetScene(SceneData* newScene);
    static void Enlist(Component& component);

    /// Whose component is being constructed.
    static inline SceneObject* attaching = nullptr;

    std::string name;
    std::vector<Component*> components;
    std::vector<SceneObject*> children;
    SceneObject* parent = nullptr;
    SceneData* scene;
    int layer = 0;
    int tag = 0;
    bool active = true;
    bool isActiveInHierarchy = false;
    bool isStatic = false;
    bool isBeginning = false; ///< The `OnCreate` hooks of its components are running.
    bool isKept = false;
    bool isDying = false; ///< Its destruction was asked for.
    bool isGoing = false; ///< Its destruction is being carried out: nothing on it wakes any more.

    DESCRIBE(SceneObject, EngineObject, (),
        ((void(bool))Active, (void(int))Layer, (void(std::string_view))Tag, (bool() const)ActiveInHierarchy,
            (void(int))SiblingIndex))
};

template<class T>
Ref<T> SceneObject::Get() const
{
    for (Component* component : components)
        if (T* found = CastTo<T>(component))
            return {found, component};
    return {};
}

template<class T>
std::vector<T*> SceneObject::GetAll() const
{
    std::vector<T*> all;
    for (Component* component : components)
        if (T* found = CastTo<T>(component))
            all.push_back(found);
    return all;
}

template<class T>
Ref<T> SceneObject::GetOrAdd()
{
    Ref<T> found = Get<T>();
    return found ? found : Ref<T>(Add<T>());
}

template<class T>
Ref<T> SceneObject::GetBelow(bool inactiveToo) const
{
    if (Ref<T> found = Get<T>())
        return found;
    for (SceneObject* child : children)
        if (inactiveToo || child->active)
            if (Ref<T> found = child->GetBelow<T>(inactiveToo))
                return found;
    return {};
}

template<class T, class Visit>
void SceneObject::EachBelow(const Visit& visit, bool inactiveToo) const
{
    for (size_t i = 0; i < components.size(); ++i)
        if (T* found = CastTo<T>(components[i]))
            visit(*found);
    for (size_t i = 0; i < children.size(); ++i)
        if (inactiveToo || children[i]->active)
            children[i]->EachBelow<T>(visit, inactiveToo);
}

template<class T>
std::vector<T*> SceneObject::GetAllBelow(bool inactiveToo) const
{
    std::vector<T*> all;
    EachBelow<T>([&all](T& found) { all.push_back(&found); }, inactiveToo);
    return all;
}

template<class T>
Ref<T> SceneObject::GetAbove(bool inactiveToo) const
{
    for (const SceneObject* object = this; object; object = object->parent)
        if (inactiveToo || object->isActiveInHierarchy)
            if (Ref<T> found = object->Get<T>())
                return found;
    return {};
}

template<class T>
Ref<T> Scenes::Find()
{
    Component* found =
        Census::Oldest([](Component* component) { return CastTo<T>(component) != nullptr; }, known<T>);
    return found ? Ref<T>(CastTo<T>(found), found) : Ref<T>();
}

template<class T>
std::vector<T*> Scenes::FindAll()
{
    std::vector<Component*> found;
    Census::All([](Component* component) { return CastTo<T>(component) != nullptr; }, known<T>, found);
    std::vector<T*> all;
    all.reserve(found.size());
    for (Component* component : found)
        all.push_back(CastTo<T>(component));
    return all;
}

template<class T>
Ref<T> Component::Get() const
{
    return object->Get<T>();
}
template<class T>
std::vector<T*> Component::GetAll() const
{
    return object->GetAll<T>();
}
template<class T>
Ref<T> Component::GetBelow(bool inactiveToo) const
{
    return object->GetBelow<T>(inactiveToo);
}
template<class T>
std::vector<T*> Component::GetAllBelow(bool inactiveToo) const
{
    return object->GetAllBelow<T>(inactiveToo);
}
template<class T>
Ref<T> Component::GetAbove(bool inactiveToo) const
{
    return object->GetAbove<T>(inactiveToo);
}

}
