/*
 * Keeps lists of components by exact class and of objects by tag, so that searches needn't walk
 * the scene. The lists are in rising order of `Id()`, on which `Insert` and `Erase` rely for their
 * binary search. `byTag` is indexed by the numbers that `Tags` gives out, and a class finds its
 * group by the number that `Add` writes into its type. Searches by class go through `EachKin`,
 * which keeps what it learns in the caller's `known`.
 */
#include "engine/core/SceneData.h"

namespace engine {

namespace {

std::vector<std::vector<SceneObject*>> byTag;
// Addresses of the names must last, as objects hand them out.
std::deque<std::string> tagNames{"Untagged"};

template<class T>
void Insert(std::vector<T*>& list, T& thing)
{
    // A thing with the highest id goes straight to the end; an older one, such as an object tagged
    // late, pays for the search. With ids 3, 7 and 9 in the list, 12 is appended and 5 lands
    // before 7.
    if (list.empty() || list.back()->Id() < thing.Id())
        list.push_back(&thing);
    else
        list.insert(std::lower_bound(list.begin(), list.end(), &thing,
                        [](const T* a, const T* b) { return a->Id() < b->Id(); }),
            &thing);
}

template<class T>
void Erase(std::vector<T*>& list, T& thing)
{
    auto place = std::lower_bound(
        list.begin(), list.end(), &thing, [](const T* a, const T* b) { return a->Id() < b->Id(); });
    if (place != list.end() && *place == &thing)
        list.erase(place);
}

}

int Tags::Find(std::string_view name)
{
    for (size_t i = 0; i < tagNames.size(); ++i)
        if (tagNames[i] == name)
            return static_cast<int>(i);
    return -1;
}

int Tags::NumberOf(std::string_view name)
{
    const int known = Find(name);
    if (known >= 0)
        return known;
    tagNames.emplace_back(name);
    return static_cast<int>(tagNames.size()) - 1;
}

const std::string& Tags::NameOf(int number) { return tagNames[number]; }

void Census::AddTag(SceneObject& object, int tag)
{
    if (tag == 0)
        return; // Nobody looks for the untagged.
    if (byTag.size() <= size_t(tag))
        byTag.resize(tag + 1);
    Insert(byTag[tag], object);
}

void Census::RemoveTag(SceneObject& object, int tag)
{
    if (tag != 0 && size_t(tag) < byTag.size())
        Erase(byTag[tag], object);
}

const std::vector<SceneObject*>& Census::WithTag(int tag)
{
    static const std::vector<SceneObject*> none;
    // The -1 that `Find` gives for an unknown name turns into a huge `size_t` here, so it too
    // yields the empty list.
    return size_t(tag) < byTag.size() ? byTag[tag] : none;
}

void Census::Add(Component& component)
{
    const TypeInfo& type = component.Type();
    // Group numbers start at 1, as 0 means that the type has no group yet; the index is therefore
    // one less.
    if (!type.group) {
        groups.push_back(std::make_unique<Group>(Group{&type, {}}));
        type.group = static_cast<uint32_t>(groups.size());
    }
    Insert(groups[type.group - 1]->components, component);
}

void Census::Remove(Component& component)
{
    if (const uint32_t group = component.Type().group)
        Erase(groups[group - 1]->components, component);
}

Component* Census::Oldest(KinTest isKin, std::vector<Kin>& known)
{
    Component* oldest = nullptr;
    EachKin(isKin, known, [&](const std::vector<Component*>& components) {
        for (Component* component : components)
            if (component->object->ActiveInHierarchy()) {
                if (!oldest || component->Id() < oldest->Id())
                    oldest = component;
                // The rest of this list is younger, so one candidate per group is enough.
                break;
            }
    });
    return oldest;
}

void Census::All(KinTest isKin, std::vector<Kin>& known, std::vector<Component*>& found)
{
    int lists = 0;
    EachKin(isKin, known, [&](const std::vector<Component*>& components) {
        const size_t before = found.size();
        for (Component* component : components)
            if (component->object->ActiveInHierarchy())
                found.push_back(component);
        lists += found.size() > before;
    });
    // One list is in order by itself, so only a mix needs sorting: groups with ids 2, 8 and 5 come
    // in as 2, 8, 5.
    if (lists > 1)
        std::sort(found.begin(), found.end(),
            [](const Component* a, const Component* b) { return a->Id() < b->Id(); });
}

// Whether a class is of an interface only one of its objects can tell, so that waits for the first one.
template<class Visit>
void Census::EachKin(KinTest isKin, std::vector<Kin>& known, const Visit& visit)
{
    // New groups are added at the end, so earlier answers keep their index and the new ones start
    // as `Unknown`.
    known.resize(groups.size(), Kin::Unknown);
    for (size_t i = 0; i < groups.size(); ++i) {
        const std::vector<Component*>& components = groups[i]->components;
        if (known[i] == Kin::No || components.empty())
            continue;
        if (known[i] == Kin::Unknown)
            known[i] = isKin(components.front()) ? Kin::Yes : Kin::No;
        if (known[i] == Kin::Yes)
            visit(components);
    }
}

}
