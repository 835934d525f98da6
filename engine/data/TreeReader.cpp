/*
 * Turns a parsed scene or template into an object tree in two passes. Build makes objects and
 * components and lists each component with its YAML fields in parts; Fill then reads those fields,
 * when every id can already be found. Between the passes, ids leads from the file's ids to
 * objects, and copies from the root of a copied template to the objects it came with.
 * Template::Read runs both passes and keeps the ids as positions in its tree, by which objects in
 * later copies are found. The YAML nodes must outlive Fill, as parts points into them.
 */
#include "engine/data/TreeReader.h"
#include "engine/core/RectTransform.h"
#include "engine/core/SceneData.h"
#include "engine/data/Asset.h"
#include "engine/data/Origins.h"
#include "engine/data/ProjectSettings.h"
#include "engine/data/StandIn.h"
#include "engine/system/App.h"

namespace engine {

namespace {

bool IsKeyOfObject(std::string_view key)
{
    static constexpr std::string_view keys[] = {"name", "id", "active", "static", "tag", "layer",
        "components", "children", "template", "position", "rotation", "scale"};
    return std::ranges::find(keys, key) != std::end(keys);
}

// Parents before children, siblings in order.
void List(SceneObject& root, std::vector<SceneObject*>& objects)
{
    // Template ids are stored as positions in this order, so a template and its copies must be
    // listed by this same walk.
    objects.push_back(&root);
    for (int i = 0; i < root.ChildCount(); ++i)
        List(*root.Child(i), objects);
}

}

// An id such as "car.door" is split at its first point: "car" is sought among the file's ids,
// "door" in the template copied there. If the first half is unknown and the file has a single
// root, the whole id is tried in the template which that root copies.
SceneObject* TreeReader::Find(std::string_view id) const
{
    const size_t point = id.find('.');
    auto found = ids.find(id.substr(0, point));
    if (found == ids.end())
        return roots.size() == 1 ? FindInCopy(roots.front(), id) : nullptr;
    return point == std::string_view::npos ? found->second : FindInCopy(found->second, id.substr(point + 1));
}

SceneObject* TreeReader::FindInCopy(SceneObject* copy, std::string_view id) const
{
    const auto copied = copies.find(copy);
    // Uses the list saved when the copy was made, so objects that the file added since don't shift
    // the positions.
    return copied == copies.end() ? nullptr : copied->second.source->Find(*copied->second.objects, id);
}

// Gives the file's own ids, those of a template copied at "car" as "car.door", and those of the
// template behind the root without a prefix. The root's come last and try_emplace keeps the first,
// so an id of the file wins over the same one inherited from there.
std::map<std::string, int, std::less<>> TreeReader::Places(SceneObject& root) const
{
    std::map<std::string, int, std::less<>> places;
    std::vector<SceneObject*> all;
    List(root, all);
    const auto add = [&](const std::string& id, const SceneObject* object) {
        places.try_emplace(id, static_cast<int>(std::ranges::find(all, object) - all.begin()));
    };
    const auto inherit = [&](const std::string& prefix, SceneObject* copy) {
        if (const auto copied = copies.find(copy); copied != copies.end())
            for (const auto& [id, place] : copied->second.source->Places())
                add(prefix + id, (*copied->second.objects)[place]);
    };
    for (const auto& [id, object] : ids) {
        add(id, object);
        inherit(id + ".", object);
    }
    inherit("", &root);
    return places;
}

const std::vector<SceneObject*>& TreeReader::Build(const YamlNode& file)
{
    for (const YamlNode& entry : file.children) {
        if (entry.key == "objects") {
            for (const YamlNode& node : ObjectsIn(entry))
                if (SceneObject* root = ReadObject(node, nullptr, nullptr))
                    roots.push_back(root);
        } else if (entry.key == "environment") {
            ReadEnvironment(entry);
        } else if (entry.key != "$type" && entry.key != "$assets") {
            errors.Add(entry, "expected objects or an environment, not " + entry.key);
        }
    }

    holdsStandIn |= !errors.IsEmpty(); // What was refused may be what others refer to.
    return roots;
}

// Fields are read once before the OnAuthored hooks, so that these see them, and again after, so
// that what the file says wins over what a hook has set. Reading a field can load a template,
// whose own Fill ends by setting IsPlaying to true; therefore it is lowered again before the
// hooks.
void TreeReader::Fill()
{
    App::IsPlaying(false);
    for (const Part& part : parts)
        Fill(part);
    bool wasAuthored = false;
    App::IsPlaying(false); // Again, as assets may have been read meanwhile.
    // Components that came with a copied template are left out, as their hook ran when that
    // template was read.
    for (const Part& part : parts)
        if (part.isNew && part.component->Type().Has(Hook::Authored)) {
            part.component->OnAuthored();
            wasAuthored = true;
        }
    // All parts are read again, not just those with the hook, since a hook can change other
    // components too.
    if (wasAuthored)
        for (const Part& part : parts)
            Fill(part);
    App::IsPlaying(true);
}

// What holds for the whole scene is a component like others, on an object of its own.
void TreeReader::ReadEnvironment(const YamlNode& node)
{
    const TypeInfo* type = Types::Find("Environment");
    if (!type) {
        errors.Add(node, "nothing here knows what an environment is");
        return;
    }
    // The entry's children serve as the fields of the component, so the node goes into parts as it
    // is.
    SceneObject* object = SceneObject::MakeQuietly(nullptr, nullptr);
    object->name = "Environment";
    roots.push_back(object);
    // First, as other components may take values from it when they are authored.
    parts.insert(parts.begin(), {object->Add(*type), &node, true});
}

void TreeReader::Fill(const Part& part)
{
    const TypeInfo& type = part.component->Type();
    // A component listed by its bare name, or added because another requires it, has no fields. It
    // still passes through ReadFields and the two callbacks, with an empty node.
    static const YamlNode nothing;
    FieldReader(errors, this).ReadFields(type, part.component, part.fields ? *part.fields : nothing);
    if (type.afterDeserialize)
        type.afterDeserialize(part.component);
    if (type.beforeSerialize)
        type.beforeSerialize(part.component);
}

// Gets the object for a node in one of three ways: a fresh copy of a template, an object that
// already lies in the copy around it, or a new empty one. Only the first two fill copied, by which
// ReadObject knows that the ids of children may mean objects of the template.
SceneObject* TreeReader::Begin(
    const YamlNode& node, SceneObject* parent, const Copied* around, Copied& copied)
{
    if (const YamlNode* named = node.Find("template")) {
        auto* found = static_cast<Template*>(Assets::Find(named->text, TypeOf<Template>()));
        // An empty object takes the place of the damaged template without another error, and the
        // mark makes later checks lenient.
        if ((!found || !found->Root()) && IsDamaged(named->text)) {
            holdsStandIn = true;
            return SceneObject::MakeQuietly(parent, nullptr);
        }
        if (!found) {
            errors.Add(*named, "there is no template \"" + named->text + "\"");
            return nullptr;
        }
        // A template has no root while it is being built and isn't complete while its fields are
        // read. A copy made then, as when a file contains itself, would be of a half-finished
        // tree.
        if (!found->IsComplete()) {
            errors.Add(*named,
                "the template \"" + named->text + "\" contains itself, or refers to one that contains it");
            return nullptr;
        }
        holdsStandIn |= found->holdsStandIn;
        copied = {found, TreeCopy::Build(*found->Root(), parent, TreeCopy::Where::Template),
            std::make_shared<std::vector<SceneObject*>>()};
        // Must come before the node's children are read, as those can add objects. The list is
        // shared by the entry in copies and by what is passed to the children.
        List(*copied.root, *copied.objects);
        copies[copied.root] = copied;
        return copied.root;
    }
    if (const YamlNode* id = node.Find("id"); id && around)
        for (const std::string& path : {around->id + "." + id->text, id->text})
            if (SceneObject* inside = around->source->Find(*around->objects, path)) {
                copied = *around;
                copied.id = path;
                // The object stays where the template put it; parent is not used here.
                return inside;
            }
    return SceneObject::MakeQuietly(parent, nullptr);
}

SceneObject* TreeReader::ReadObject(const YamlNode& node, SceneObject* parent, const Copied* around)
{
    if (!node.IsMap()) {
        errors.Add(node, "expected an object: name, components, children and so on");
        return nullptr;
    }
    Copied copied{};
    SceneObject* object = Begin(node, parent, around, copied);
    if (!object)
        return nullptr;

    Origins::Note(*object, errors.path, node.line);
    FieldReader reader(errors, this);
    // Taken before any entry is read, so that ReadComponents can match entries only to components
    // that were there already, not to ones it adds.
    const size_t templateComponents = object->components.size();
    for (const YamlNode& entry : node.children) {
        const std::string& key = entry.key;
        if (key == "name") {
            object->name = Word(entry);
        } else if (key == "id") {
            if (!copied.source || copied.root == object)
                if (!ids.try_emplace(Word(entry), object).second && !holdsStandIn)
                    AddOnce(errors, entry, "the id " + entry.text + " is given twice");
        } else if (key == "active") {
            reader.ReadValue(valueType<bool>, &object->active, entry);
        } else if (key == "static") {
            reader.ReadValue(valueType<bool>, &object->isStatic, entry);
        } else if (key == "tag") {
            object->Tag(Word(entry));
        } else if (key == "layer") {
            const int layer = ProjectSettings::Current().Layer(entry.text);
            if (layer < 0)
                errors.Add(entry, "there is no layer \"" + entry.text + "\"");
            else
                object->layer = layer;
        } else if (key == "components") {
            ReadComponents(*object, entry, templateComponents);
        }
    }
    std::string unknown;
    if (const YamlNode* first = FindUnknown(node, unknown, IsKeyOfObject))
        errors.Add(*first,
            "an object has no " + unknown + (first->IsMap() ? ": does this belong below $assets?" : ""));
    // Follows the components so that it works on the transform they leave behind, even if the list
    // names a kind of Transform.
    ReadTransform(*object, node);
    // Below an object that the file itself added the children get no copy, so their ids no longer
    // reach into a template further out.
    if (const YamlNode* children = node.Find("children"))
        for (const YamlNode& child : ObjectsIn(*children))
            ReadObject(child, object, copied.source ? &copied : nullptr);
    return object;
}

const std::vector<YamlNode>& TreeReader::ObjectsIn(const YamlNode& list)
{
    // The result is a reference, so a refused list needs an empty one that lives on.
    static const std::vector<YamlNode> none;
    if (list.IsList() || list.IsEmpty())
        return list.children;
    errors.Add(list, "expected a list of objects");
    return none;
}

std::string TreeReader::Word(const YamlNode& node)
{
    if (!node.IsScalar())
        errors.Add(node, "expected a word for " + node.key);
    // Returned even after an error, so that reading goes on and finds further errors in the same
    // run.
    return node.text;
}

void TreeReader::ReadTransform(SceneObject& object, const YamlNode& node)
{
    FieldReader reader(errors, this);
    Transform& transform = *object.transform;
    Vec3 value;
    // A key that is absent leaves its value alone, so a copy keeps the template's. Where ReadValue
    // leaves the value as it was, position stays, but rotation becomes zero and scale one.
    for (const YamlNode& entry : node.children) {
        if (entry.key == "position") {
            value = transform.LocalPosition();
            reader.ReadValue(valueType<Vec3>, &value, entry);
            transform.LocalPosition(value);
        } else if (entry.key == "rotation") {
            value = {};
            reader.ReadValue(valueType<Vec3>, &value, entry);
            transform.LocalEulers(value);
        } else if (entry.key == "scale") {
            value = {1, 1, 1};
            reader.ReadValue(valueType<Vec3>, &value, entry);
            transform.LocalScale(value);
        }
    }
}

// In a copied template the n-th entry of a class sets the fields of its n-th component of that class, or adds
// one.
void TreeReader::ReadComponents(SceneObject& object, const YamlNode& node, size_t templateComponents)
{
    if (!node.IsList()) {
        errors.Add(node, "expected a list of components");
        return;
    }
    // Gathered ahead so that Add can tell whether a required component comes later in the list.
    // Unknown names are passed over here and reported below.
    std::vector<const TypeInfo*> listed;
    for (const YamlNode& entry : node.children)
        if (const TypeInfo* type =
                Types::Find(entry.IsMap() && !entry.children.empty() ? entry.children[0].key : entry.text))
            listed.push_back(type);
    std::vector<Component*> taken;
    bool isMisplaced = false;
    for (const YamlNode& entry : node.children) {
        // An entry is a bare word or a map with one key. If "range: 4" stands at the depth of
        // "Light:" instead of below it, the map has two keys and is refused.
        const bool hasFields = entry.IsMap() && entry.children.size() == 1;
        if (!hasFields && !entry.IsScalar()) {
            if (!std::exchange(isMisplaced, true)) // Children that stand in the wrong list are one error.
                errors.Add(entry, "expected a component: - Light: {range: 4}");
            continue;
        }
        const std::string& name = hasFields ? entry.children[0].key : entry.text;
        const TypeInfo* type = Types::Find(name);
        // Kinds of Transform pass without a create function, as Add gives them to SceneObject::Add
        // and not to Attach.
        if (!type || !type->Is(TypeOf<Component>()) || (!type->create && !type->Is(TypeOf<Transform>()))) {
            errors.Add(entry,
                "there is no component " + name +
                    (type && type->isAbstract ? ", only kinds of it"
                                              : ": is it misspelt, or does its class lack DESCRIBE?"));
            continue;
        }
        Component* component = nullptr;
        // The type must be the very same, not a derived one. If the template has two Lights and
        // the file lists three, the first two entries change those, while the third finds both in
        // taken and adds a new one.
        for (size_t i = 0; i < templateComponents && !component; ++i)
            if (&object.components[i]->Type() == type &&
                std::find(taken.begin(), taken.end(), object.components[i]) == taken.end())
                component = object.components[i];
        const bool isNew = !component;
        if (isNew)
            component = Add(object, *type, entry, listed);
        taken.push_back(component);
        Origins::Note(*component, errors.path, entry.line);
        parts.push_back({component, hasFields ? &entry.children[0] : nullptr, isNew});
    }
}

Component* TreeReader::Add(SceneObject& object, const TypeInfo& type, const YamlNode& entry,
    const std::vector<const TypeInfo*>& listed)
{
    if (type.Is(TypeOf<Transform>()))
        return object.Add(type);
    // Required components are made first, with their own requirements before them, and so also
    // stand earlier in parts: their fields are read and their hooks run before those of the
    // component that needs them.
    for (auto required : type.required) {
        const TypeInfo& wanted = required();
        const bool isThere = std::any_of(object.components.begin(), object.components.end(),
            [&](const Component* component) { return component->Type().Is(wanted); });
        // A required kind of Transform isn't waited for but added at once, even if the list names
        // it.
        const bool isToCome = !wanted.Is(TypeOf<Transform>()) &&
            std::any_of(
                listed.begin(), listed.end(), [&](const TypeInfo* other) { return other->Is(wanted); });
        if (isThere || isToCome)
            continue;
        if (wanted.isAbstract)
            errors.Add(entry, type.name + " needs some kind of " + wanted.name + " beside it");
        else
            parts.push_back({Add(object, wanted, entry, listed), nullptr, true});
    }
    return object.Attach(type);
}

Template::~Template()
{
    if (root)
        SceneObject::DeleteTree(root);
}

SceneObject* Template::Find(SceneObject& copy, std::string_view id) const
{
    // The positions fit only while the copy still has the template's shape, since objects added or
    // removed shift them. The overload that takes a saved list has no such limit.
    std::vector<SceneObject*> objects;
    List(copy, objects);
    return Find(objects, id);
}

SceneObject* Template::Find(const std::vector<SceneObject*>& copy, std::string_view id) const
{
    const auto place = places.find(id);
    // The list must hold the whole copied tree in the order of List, or the position leads to a
    // wrong object or past the end.
    return place == places.end() ? nullptr : copy[place->second];
}

bool Template::Read(const YamlNode& file, FileErrors& errors)
{
    const YamlNode* objects = file.Find("objects");
    if (!objects || !objects->IsList() || objects->children.size() != 1) {
        errors.Add(file, "a template has one object at its root, under \"objects\"");
        return false;
    }
    TreeReader reader(errors);
    // Set before Fill, so that fields can refer to the template's root while it is still closed to
    // copying.
    if (const auto& roots = reader.Build(file); !roots.empty())
        root = roots.front();
    isComplete = false;
    reader.Fill();
    isComplete = true;
    holdsStandIn = reader.HoldsStandIn() || !errors.IsEmpty();
    if (!root)
        return false;
    // Taken after Fill, so that the positions count the tree as the hooks left it. Root and places
    // are kept even if there were errors; only the result tells of those.
    places = reader.Places(*root);
    return errors.IsEmpty();
}

}
