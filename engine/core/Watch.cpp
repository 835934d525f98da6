#include "engine/core/Watch.h"
#include "engine/core/Transform.h"
#include "engine/text/Strings.h"

namespace engine {

using Kind = ValueType::Kind;

std::string TextOf(const ValueType& type, const void* value)
{
    switch (type.kind) {
    case Kind::Bool: return ToText(*static_cast<const bool*>(value));
    case Kind::Int: return ToText(*static_cast<const int*>(value));
    case Kind::Unsigned: return ToText(*static_cast<const unsigned*>(value));
    case Kind::Byte: return ToText(*static_cast<const uint8_t*>(value));
    case Kind::Float: return ToText(*static_cast<const float*>(value));
    case Kind::String: return *static_cast<const std::string*>(value);
    case Kind::OptionalString: return ToText(*static_cast<const std::optional<std::string>*>(value));
    case Kind::Enumeration: {
        const int number = *static_cast<const int*>(value);
        const std::string_view name = type.enumeration().NameOf(number);
        return name.empty() ? ToText(number) : std::string(name);
    }
    case Kind::Vec2: return ToText(*static_cast<const Vec2*>(value));
    case Kind::Vec3: return ToText(*static_cast<const Vec3*>(value));
    case Kind::Vec4: return ToText(*static_cast<const Vec4*>(value));
    case Kind::Vec2Int: return ToText(*static_cast<const Vec2Int*>(value));
    case Kind::Rect: return ToText(*static_cast<const Rect*>(value));
    case Kind::Rotation: return ToText(*static_cast<const Quat*>(value));
    case Kind::Color: return ToText(*static_cast<const Color*>(value));
    case Kind::Color32: return ToText(*static_cast<const Color32*>(value));
    case Kind::LayerMask: return ToText(static_cast<const LayerMask*>(value)->bits);
    case Kind::Reference: return ToText(ObjectOf(*static_cast<const RefBase*>(value), type.Type()));
    case Kind::AnyReference: return static_cast<const AnyRef*>(value)->ToString();
    case Kind::AnyValue: return static_cast<const AnyValue*>(value)->ToString();
    case Kind::Record: return type.Type().text ? type.Type().text(value) : type.Type().name;
    case Kind::Event: return ToText(static_cast<const BoundEventBase*>(value)->calls.size()) + " calls";
    case Kind::SharedRecord: {
        const void* record = type.at(const_cast<void*>(value), 0);
        if (!record)
            return {};
        const TypeInfo& exact = type.Type().Exact(record);
        return exact.text ? exact.text(record) : exact.name;
    }
    case Kind::List: {
        std::string text;
        for (size_t i = 0; i < type.count(value); ++i)
            text += (i ? ", " : "") + TextOf(*type.element, type.at(const_cast<void*>(value), i));
        return text;
    }
    default: return "...";
    }
}

namespace {

std::string Missing(std::string_view what) { return "(no " + std::string(what) + ")"; }

SceneObject* FindRoot(std::string_view name)
{
    for (Transform* transform : Scenes::FindAll<Transform>())
        if (!transform->object->Parent() && transform->object->Name() == name)
            return transform->object;
    return nullptr;
}

// "Position.x": each part is a field or a property of what stands before it.
std::string ReadParts(const TypeInfo& type, const void* thing, std::string_view parts)
{
    const size_t point = parts.find('.');
    const std::string_view name = parts.substr(0, point);
    const Field* field = type.FindField(name);
    const Property* property = field ? nullptr : type.FindProperty(name);
    if (!field && !property)
        return Missing(name);
    const ValueType& value = field ? *field->value : *property->value;
    Argument read(value);
    if (property)
        property->read(thing, read.Value());
    const void* place = field ? field->In(thing) : read.Value();
    if (point == std::string_view::npos)
        return TextOf(value, place);
    const std::string_view rest = parts.substr(point + 1);
    if (value.kind == Kind::Vec3 || value.kind == Kind::Vec2 || value.kind == Kind::Vec4) {
        const size_t part = std::string_view("xyzw").find(rest);
        return part * sizeof(float) < value.size ? ToText(static_cast<const float*>(place)[part]) : Missing(rest);
    }
    if (value.kind == Kind::Record)
        return ReadParts(value.Type(), place, rest);
    if (value.kind == Kind::Reference)
        if (EngineObject* object = ObjectOf(*static_cast<const RefBase*>(place), value.Type()))
            return ReadParts(object->Type(), object, rest);
    return Missing(rest);
}

}

std::string ReadPath(std::string_view path)
{
    const std::vector<std::string> names = Strings::Split(path, "/");
    SceneObject* object = nullptr;
    for (size_t i = 0; i < names.size(); ++i) {
        const std::string& name = names[i];
        SceneObject* next = i == 0 ? FindRoot(name) : object->Child(name);
        if (next) {
            object = next;
            continue;
        }
        if (!object || i + 1 < names.size())
            return Missing(name);
        const size_t point = name.find('.');
        const TypeInfo* type = Types::Find(name.substr(0, point));
        for (Component* component : object->Components())
            if (type && component->Type().Is(*type))
                return point == std::string::npos ? component->ToString()
                                                  : ReadParts(component->Type(), component, std::string_view(name).substr(point + 1));
        return Missing(name.substr(0, point));
    }
    return object ? object->ToString() : Missing(path);
}

}
