#pragma once
#include "engine/data/Yaml.h"
#include "engine/types/BoundEvent.h"

namespace engine {

/// The objects of the file being read, by their ids.
class FileObjects
{
public:
    virtual ~FileObjects() = default;
    /// "door" or "lamp.shade"; none if there is no such id.
    virtual class SceneObject* Find(std::string_view id) const = 0;
    /// A template that the file copies is damaged, so that what should be in it may be missing.
    virtual bool HoldsStandIn() const = 0;
};

/// Sets stored fields to what an authored file says. What doesn't fit is added to the errors, all of it.
class FieldReader
{
public:
    explicit FieldReader(FileErrors& errors, const FileObjects* objects = nullptr)
        : errors(errors), objects(objects)
    {}

    /// All keys of the mapping but those that begin with "$". Records that it doesn't name are told that they
    /// were read too.
    void ReadFields(const TypeInfo& type, void* object, const YamlNode& node);
    void ReadValue(const ValueType& type, void* value, const YamlNode& node);

private:
    void ReadScalar(const ValueType& type, void* value, const YamlNode& node);
    void ReadNumbers(float* values, size_t count, const YamlNode& node);
    void ReadColor(Color& color, const YamlNode& node);
    void ReadCurve(Curve& curve, const YamlNode& node);
    void ReadGradient(Gradient& gradient, const YamlNode& node);
    void ReadLayers(LayerMask& mask, const YamlNode& node);
    void ReadEnumeration(const EnumInfo& info, int& value, const YamlNode& node);
    void ReadRecord(const TypeInfo& type, void* record, const YamlNode& node);
    void ReadShared(const ValueType& type, void* value, const YamlNode& node);
    void ReadList(const ValueType& type, void* value, const YamlNode& node);
    void ReadEvent(const ValueType& type, BoundEventBase& event, const YamlNode& node);
    void ReadCall(const ValueType* taken, BoundCall& call, const YamlNode& node);
    void ReadConstant(BoundCall& call, std::string_view operation, const YamlNode& value, const YamlNode* as);
    /// None, with an error, if it can't be found or is no such thing.
    EngineObject* FindReference(const TypeInfo& type, const YamlNode& node);
    EngineObject* FindInFile(const TypeInfo& type, const YamlNode& node);
    void SetReference(const TypeInfo& type, RefBase& reference, const YamlNode& node);
    bool Expect(bool fits, const YamlNode& node, std::string_view what);

    FileErrors& errors;
    const FileObjects* objects;
    bool isTrial = false; ///< Of a value that may be meant for another overload.
};

/// The authored file's name for a thing that is meant to be none.
bool IsNone(const YamlNode& node);

/// An error that would be the same in many places is told at the first of them.
void AddOnce(FileErrors& errors, const YamlNode& where, const std::string& message);

/// The first key of a mapping that isn't known, and the names of all of them, which are one error: when
/// "$assets:" is lost, all that stood below it looks like keys of what stands before.
template<class IsKnown>
const YamlNode* FindUnknown(const YamlNode& node, std::string& names, const IsKnown& isKnown)
{
    const YamlNode* first = nullptr;
    for (const YamlNode& entry : node.children)
        if (!isKnown(entry.key)) {
            names.append(first ? ", " : "").append(entry.key);
            first = first ? first : &entry;
        }
    return first;
}

}
