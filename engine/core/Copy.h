#pragma once
#include "engine/core/Transform.h"

namespace engine {

/// Copies the stored fields of one thing into another of the same class, records by value; run-time state
/// stays fresh.
void CopyFields(const TypeInfo& type, void* to, const void* from);

/// Copies of scene objects: a template's object or any live one. References into the copied tree point into
/// the copy. An active copy has had its `OnCreate` and `OnEnable` on return; fields that the caller sets next
/// are seen by `OnStart`. None gives none.
SceneObject* Instantiate(const SceneObject* source); ///< At the source's world pose, in the active scene.
SceneObject* Instantiate(const SceneObject* source, SceneObject* parent); ///< With the source's local values.
SceneObject* Instantiate(
    const SceneObject* source, Vec3 position, Quat rotation, SceneObject* parent = nullptr);

/// Copies the component's whole object, and gives the same component of the copy.
template<class T, class... Place>
requires std::is_base_of_v<Component, T> T* Instantiate(T* source, Place... place)
{
    if (!source)
        return nullptr;
    const auto& components = source->object->Components();
    const size_t index = std::find(components.begin(), components.end(), source) - components.begin();
    return static_cast<T*>(Instantiate(source->object, place...)->Components()[index]);
}
template<class T, class... Place>
auto Instantiate(const Ref<T>& source, Place... place)
{
    return Instantiate(source.Get(), place...);
}

/// Builds a copy without waking it, for those who go on building.
class TreeCopy
{
public:
    enum class Where
    {
        Scene,
        Template
    };
    /// Under the parent, or without one as a root of the active scene or of a template.
    static SceneObject* Build(const SceneObject& source, SceneObject* parent, Where where = Where::Scene);

private:
    static SceneObject* BuildObjects(const SceneObject& source, SceneObject* parent, class SceneData* scene);
    static void CopyTransform(const class RectTransform& from, RectTransform& to);
};

}
