#pragma once
#include <cstdint>
#include <memory>
#include <vector>

namespace engine {

class Component;
class SceneObject;
struct TypeInfo;

/// Every object and component of the running scenes by class and by tag, oldest first, for searches.
class Census
{
public:
    static void Add(Component& component);
    static void Remove(Component& component);
    static void AddTag(SceneObject& object, int tag);
    static void RemoveTag(SceneObject& object, int tag);
    static const std::vector<SceneObject*>& WithTag(int tag);

    /// The components of one exact class.
    struct Group
    {
        const TypeInfo* type;
        std::vector<Component*> components;
    };
    static inline std::vector<std::unique_ptr<Group>> groups;

    /// What a search for a class or interface has learnt of each group.
    enum class Kin : uint8_t
    {
        Unknown,
        Yes,
        No
    };
    using KinTest = bool (*)(Component*);
    // On objects that are active in their hierarchy.
    static Component* Oldest(KinTest isKin, std::vector<Kin>& known);
    static void All(KinTest isKin, std::vector<Kin>& known, std::vector<Component*>& found);

private:
    template<class Visit>
    static void EachKin(KinTest isKin, std::vector<Kin>& known, const Visit& visit);
};

}
