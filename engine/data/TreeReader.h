#pragma once
#include "engine/core/Copy.h"
#include "engine/data/Asset.h"
#include "engine/data/FieldReader.h"

namespace engine {

/// Makes the objects that a scene or template file describes: first all objects and components, then their
/// fields, as they refer to each other. No hook runs but `OnAuthored`.
class TreeReader : FileObjects
{
public:
    explicit TreeReader(FileErrors& errors) : errors(errors) {}

    /// The roots of the file's objects, in no scene yet.
    std::vector<SceneObject*> Read(const YamlNode& file)
    {
        Build(file);
        Fill();
        return roots;
    }
    // The same in two steps: all objects and components, and then their fields.
    const std::vector<SceneObject*>& Build(const YamlNode& file);
    void Fill();
    /// Ids of the file and of the templates that it copies, and where in its tree, parents first, each object
    /// stands.
    std::map<std::string, int, std::less<>> Places(SceneObject& root) const;
    bool HoldsStandIn() const override { return holdsStandIn; }

private:
    struct Part
    {
        Component* component;
        const YamlNode* fields;
        bool isNew; ///< It didn't come with a copied template, so nobody has filled it yet.
    };
    /// A copied template, inside which objects are found by the template's own ids.
    struct Copied
    {
        const class Template* source;
        SceneObject* root;
        /// As they were before the file added any, parents first.
        std::shared_ptr<std::vector<SceneObject*>> objects;
        std::string id{}; ///< Of the object in it that the file is changing now.
    };

    SceneObject* Find(std::string_view id) const override;
    SceneObject* FindInCopy(SceneObject* copy, std::string_view id) const;
    SceneObject* ReadObject(const YamlNode& node, SceneObject* parent, const Copied* around);
    SceneObject* Begin(const YamlNode& node, SceneObject* parent, const Copied* around, Copied& copied);
    void ReadEnvironment(const YamlNode& node);
    void ReadTransform(SceneObject& object, const YamlNode& node);
    void ReadComponents(SceneObject& object, const YamlNode& node, size_t templateComponents);
    /// Adds what the class requires first, unless the file itself lists that.
    Component* Add(SceneObject& object, const TypeInfo& type, const YamlNode& entry,
        const std::vector<const TypeInfo*>& listed);
    const std::vector<YamlNode>& ObjectsIn(const YamlNode& list);
    std::string Word(const YamlNode& node);
    void Fill(const Part& part);

    FileErrors& errors;
    std::vector<SceneObject*> roots;
    std::map<std::string, SceneObject*, std::less<>> ids;
    std::map<SceneObject*, Copied> copies;
    std::vector<Part> parts;
    bool holdsStandIn = false;
};

/// An object tree outside any running scene, from which copies are made. No hook on it ever runs.
class Template : public Asset
{
public:
    bool holdsStandIn = false; ///< It stands in for a damaged model, or copies one that does.

    ~Template() override;
    SceneObject* Root() const { return root; }
    const std::map<std::string, int, std::less<>>& Places() const { return places; }
    /// The object in a copy of the tree that has this id in the template's file; none if there is no such id.
    SceneObject* Find(SceneObject& copy, std::string_view id) const;
    /// The same among the objects that the copy was made with, parents first.
    SceneObject* Find(const std::vector<SceneObject*>& copy, std::string_view id) const;

    /// While its fields are being read others may refer to it, but not copy it.
    bool IsComplete() const { return isComplete && root; }

    /// False, with the errors added, if the file isn't right.
    bool Read(const YamlNode& file, FileErrors& errors);
    /// Takes over a tree that was made by code, as readers of models do.
    void Root(SceneObject* value) { root = value; }

private:
    SceneObject* root = nullptr;
    std::map<std::string, int, std::less<>> places;
    bool isComplete = true;

    DESCRIBE(Template, Asset, ())
};

}
