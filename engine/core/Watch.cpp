/*
 * Turns values into text and reads them by a path such as "House/Door/Transform.Position.x".
 * ReadPath first follows the names that lead to objects, then takes what is left as a component or
 * an object with a chain of members. ReadParts finds one field or property by name and passes its
 * value to ReadPart, which goes into it and calls back for nested records and references. The
 * chain ends in TextOf or a single number. What can't be found comes back as a text in brackets
 * rather than as an error.
 */
#include "engine/core/Watch.h"
#include "engine/core/Transform.h"
#include "engine/text/Strings.h"

namespace engine {

using Kind = ValueType::Kind;

// The value must really be of the given type, as the casts go by its kind unchecked.
std::string TextOf(const ValueType& type, const void* value)
{
    switch (type.kind) {
    case Kind::Bool:
        return ToText(*static_cast<const bool*>(value));
    case Kind::Int:
        return ToText(*static_cast<const int*>(value));
    case Kind::Unsigned:
        return ToText(*static_cast<const unsigned*>(value));
    case Kind::Byte:
        return ToText(*static_cast<const uint8_t*>(value));
    case Kind::Float:
        return ToText(*static_cast<const float*>(value));
    case Kind::String:
        return *static_cast<const std::string*>(value);
    case Kind::OptionalString:
        return ToText(*static_cast<const std::optional<std::string>*>(value));
    case Kind::Enumeration: {
        const int number = *static_cast<const int*>(value);
        const std::string_view name = type.enumeration().NameOf(number);
        // A number without a name is shown as the number.
        return name.empty() ? ToText(number) : std::string(name);
    }
    case Kind::Vec2:
        return ToText(*static_cast<const Vec2*>(value));
    case Kind::Vec3:
        return ToText(*static_cast<const Vec3*>(value));
    case Kind::Vec4:
        return ToText(*static_cast<const Vec4*>(value));
    case Kind::Vec2Int:
        return ToText(*static_cast<const Vec2Int*>(value));
    case Kind::Rect:
        return ToText(*static_cast<const Rect*>(value));
    case Kind::Rotation:
        return ToText(*static_cast<const Quat*>(value));
    case Kind::Color:
        return ToText(*static_cast<const Color*>(value));
    case Kind::Color32:
        return ToText(*static_cast<const Color32*>(value));
    case Kind::LayerMask:
        return ToText(static_cast<const LayerMask*>(value)->bits);
    case Kind::Reference:
        return ToText(ObjectOf(*static_cast<const RefBase*>(value), type.Type()));
    case Kind::AnyReference:
        return static_cast<const AnyRef*>(value)->ToString();
    case Kind::AnyValue:
        return static_cast<const AnyValue*>(value)->ToString();
    case Kind::Record:
        // A record without a text function of its own is shown by its type's name.
        return type.Type().text ? type.Type().text(value) : type.Type().name;
    case Kind::Event:
        return ToText(static_cast<const BoundEventBase*>(value)->calls.size()) + " calls";
    case Kind::SharedRecord: {
        // Gives the record that the value points to. The const is cast away only to suit the
        // signature; nothing is written here.
        const void* record = type.at(const_cast<void*>(value), 0);
        if (!record)
            return {};
        // The record may be of a type derived from the declared one, and that one's text is
        // wanted.
        const TypeInfo& exact = type.Type().Exact(record);
        return exact.text ? exact.text(record) : exact.name;
    }
    case Kind::List: {
        std::string text;
        // Elements are joined without brackets, so a list of the lists 1, 2 and 3 reads "1, 2, 3".
        for (size_t i = 0; i < type.count(value); ++i)
            text += (i ? ", " : "") + TextOf(*type.element, type.at(const_cast<void*>(value), i));
        return text;
    }
    case Kind::Curve: {
        std::string text;
        for (const Curve::Key& key : static_cast<const Curve*>(value)->Keys())
            text += (text.empty() ? "" : ", ") + ToText(Vec2(key.time, key.value));
        return text;
    }
    case Kind::Gradient: {
        std::string text;
        for (const Gradient::ColorKey& key : static_cast<const Gradient*>(value)->ColorKeys())
            text += (text.empty() ? "" : ", ") + ToText(key.time) + " " + ToText(key.color);
        return text;
    }
    }
    return {};
}

namespace {

std::string Missing(std::string_view what) { return "(no " + std::string(what) + ")"; }

// Sleeping ones too. A root comes before what lies deeper, then one that is awake.
SceneObject* FindFirst(std::string_view name)
{
    SceneObject* found = nullptr;
    const auto rank = [](const SceneObject* object) {
        // A sleeping child ranks 1, one awake 2, a sleeping root 3 and one awake 4; null ranks 0.
        // Among equals the first one found stays, as only a higher rank replaces it.
        return object ? 1 + 2 * !object->Parent() + object->ActiveInHierarchy() : 0;
    };
    for (const auto& group : Census::groups)
        if (group->type->Is(TypeOf<Transform>()))
            for (const Component* transform : group->components)
                if (transform->object->Name() == name && rank(transform->object) > rank(found))
                    found = transform->object;
    return found;
}

// Declared ahead, because it and ReadPart call each other.
std::string ReadParts(const TypeInfo& type, const void* thing, std::string_view parts);

std::string OneOf(std::string_view names, const float* numbers, std::string_view parts)
{
    // Exactly one letter is accepted. Without the test of the size an empty part would be found at
    // 0 and read as x.
    const size_t part = parts.size() == 1 ? names.find(parts) : std::string_view::npos;
    return part == std::string_view::npos ? Missing(parts) : ToText(numbers[part]);
}

std::string ReadParts(EngineObject* thing, std::string_view parts)
{
    return thing ? ReadParts(thing->Type(), thing, parts) : Missing(parts);
}

// "y" of a vector, "0" of a list, or a field or property of what the value is.
std::string ReadPart(const ValueType& type, const void* value, std::string_view parts)
{
    switch (type.kind) {
    case Kind::Vec2:
    case Kind::Vec3:
    case Kind::Vec4:
        // The size cuts the letters down: two floats leave "xy", so "z" of a Vec2 is missing.
        return OneOf(std::string_view("xyzw").substr(0, type.size / sizeof(float)),
            static_cast<const float*>(value), parts);
    case Kind::Rotation: {
        // A rotation is read as Euler angles in degrees, so it has no "w".
        const Vec3 degrees = static_cast<const Quat*>(value)->Eulers();
        return OneOf("xyz", &degrees.x, parts);
    }
    case Kind::Color:
        return OneOf("rgba", static_cast<const float*>(value), parts);
    case Kind::Record:
        return ReadParts(type.Type(), value, parts);
    case Kind::SharedRecord:
        if (const void* record = type.at(const_cast<void*>(value), 0))
            return ReadParts(type.Type().Exact(record), record, parts);
        return Missing(parts);
    case Kind::Reference:
        return ReadParts(ObjectOf(*static_cast<const RefBase*>(value), type.Type()), parts);
    case Kind::AnyReference:
        return ReadParts(static_cast<const AnyRef*>(value)->Object(), parts);
    case Kind::List: {
        // In "2.x" the index is 2 and "x" is read from that element; a plain "2" gives the whole
        // element as text. Indices that are no number, negative or past the end are missing.
        const size_t point = parts.find('.');
        const auto index = Strings::ParseInt(parts.substr(0, point));
        if (!index || *index < 0 || static_cast<size_t>(*index) >= type.count(value))
            return Missing(parts);
        const void* element = type.at(const_cast<void*>(value), *index);
        return point == std::string_view::npos ? TextOf(*type.element, element)
                                               : ReadPart(*type.element, element, parts.substr(point + 1));
    }
    default:
        return Missing(parts);
    }
}

// "Position.x": each part is a field or a property of what stands before it.
std::string ReadParts(const TypeInfo& type, const void* thing, std::string_view parts)
{
    const size_t point = parts.find('.');
    const std::string_view name = parts.substr(0, point);
    const Field* field = type.FindField(name);
    // A field hides a property of the same name.
    const Property* property = field ? nullptr : type.FindProperty(name);
    if (!field && !property) {
        std::string other(name); // Fields begin with a small letter, what the code calls with a large one.
        // Flips the case of the first letter, so asking for "position" can answer "(no position,
        // but Position)". It is only a hint; the other member is not read.
        if (!other.empty())
            other[0] ^= 'a' ^ 'A';
        if (type.FindField(other) || type.FindProperty(other))
            return Missing(std::string(name) + ", but " + other);
        return Missing(name);
    }
    const ValueType& value = field ? *field->value : *property->value;
    // Room for what a property returns. It has to live until the end, as place may point into it.
    Argument read(value);
    if (property)
        property->read(thing, read.Value());
    const void* place = field ? field->In(thing) : read.Value();
    return point == std::string_view::npos ? TextOf(value, place)
                                           : ReadPart(value, place, parts.substr(point + 1));
}

// Looks among the direct children first and then into each child in turn, all the way down. So a
// deep match under the first child comes before a shallow one under the second.
SceneObject* FindBelow(const SceneObject& above, std::string_view name)
{
    if (SceneObject* child = above.Child(name))
        return child;
    for (int i = 0; i < above.ChildCount(); ++i)
        if (SceneObject* found = FindBelow(*above.Child(i), name))
            return found;
    return nullptr;
}

// Below another one, a child before what lies deeper; or without one anywhere. Props of a house are copies.
SceneObject* FindNext(const SceneObject* above, std::string_view name)
{
    // The plain name is tried everywhere before the one with the ending, so a distant "Lamp" wins
    // over a near "Lamp (copy)".
    for (const char* end : {"", " (copy)"})
        if (const std::string called = std::string(name) + end;
            SceneObject* found = above ? FindBelow(*above, called) : FindFirst(called))
            return found;
    return nullptr;
}

// On the object before what lies deeper.
Component* FindComponent(const SceneObject& object, const TypeInfo& type, int& left)
{
    for (Component* component : object.Components())
        if (type.cast(component) && left-- == 0)
            return component;
    for (int i = 0; i < object.ChildCount(); ++i)
        if (Component* found = FindComponent(*object.Child(i), type, left))
            return found;
    return nullptr;
}

// "Rigidbody", or "BoxCollider/1" for the second one. Bases and interfaces will do as well.
Component* FindComponent(const SceneObject& object, std::string_view name)
{
    const size_t slash = name.find('/');
    // Without a slash the first match is meant; text after it that is no number finds nothing.
    auto number =
        slash == std::string_view::npos ? std::optional(0) : Strings::ParseInt(name.substr(slash + 1));
    const TypeInfo* type = Types::Find(name.substr(0, slash));
    return type && type->cast && number ? FindComponent(object, *type, *number) : nullptr;
}

// Follows a path as far as it names objects, and leaves the rest of it.
SceneObject* FollowObjects(std::string_view& path)
{
    SceneObject* object = nullptr;
    while (!path.empty()) {
        const size_t slash = path.find('/');
        // The first name is looked for anywhere, as object is still null, and later ones below the
        // object just found.
        SceneObject* next = FindNext(object, path.substr(0, slash));
        if (!next)
            break;
        object = next;
        // Cut off only after a match, so the path still begins with the first name that led to no
        // object, including a "/1" that belongs to a component.
        path.remove_prefix(slash == std::string_view::npos ? path.size() : slash + 1);
    }
    return object;
}

}

SceneObject* FindObject(std::string_view path)
{
    SceneObject* object = FollowObjects(path);
    // Any rest means that some name was not found, and the object reached so far is not given out
    // in its stead.
    return path.empty() ? object : nullptr;
}

std::string ReadPath(std::string_view path)
try {
    SceneObject* object = FollowObjects(path);
    // Nothing left and no object means that the path was empty from the start.
    if (path.empty())
        return object ? object->ToString() : Missing(path);
    const size_t point = path.find('.');
    const std::string_view name = path.substr(0, point);
    const std::string_view parts = point == std::string_view::npos ? "" : path.substr(point + 1);
    // A component goes before an object below of the same name, and needs an object to be looked
    // for on.
    if (Component* component = object ? FindComponent(*object, name) : nullptr)
        return parts.empty() ? component->ToString() : ReadParts(component, parts);
    // In "House/Door.x" the last name still had its member attached when the objects were
    // followed, so it is looked for again without it.
    if (SceneObject* last = parts.empty() ? nullptr : FindNext(object, name))
        return ReadParts(last, parts);
    // Leaves out the number, so "BoxCollider/1" is reported as "(no BoxCollider in Door)".
    const std::string missing(name.substr(0, name.find('/')));
    return Missing(object ? missing + " in " + object->Name() : missing);
} catch (const std::exception& error) {
    return "(" + std::string(error.what()) + ")"; // Not every value can be told at any time.
}

}
