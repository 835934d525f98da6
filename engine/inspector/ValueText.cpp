/*
 * Turns values into text and typed text back into values, by the kind of their type. Short and
 * Exact share one Writer and differ only in how it writes numbers. Read takes strings as they are,
 * looks for an object if a reference is wanted, and reads the rest as YAML, in which the Writer's
 * brackets are lists. It gives an empty text on success, and else what went wrong.
 */
#include "engine/inspector/ValueText.h"
#include "engine/core/Watch.h"
#include "engine/data/FieldReader.h"
#include "engine/data/ProjectSettings.h"
#include "engine/text/Format.h"
#include "engine/text/Strings.h"

namespace engine {

namespace {

using Kind = ValueType::Kind;

class Writer
{
public:
    explicit Writer(bool isExact) : isExact(isExact) {}

    std::string Write(const ValueType& type, const void* value) const
    {
        switch (type.kind) {
        case Kind::Bool:
            return *static_cast<const bool*>(value) ? "true" : "false";
        case Kind::Float:
            return Number(*static_cast<const float*>(value));
        case Kind::Vec2:
        case Kind::Vec3:
        case Kind::Vec4:
        case Kind::Rect:
            // The value is read as a row of floats, so these types must hold nothing but floats
            // side by side: a Vec3 of 12 bytes gives 3.
            return Numbers(static_cast<const float*>(value), type.size / sizeof(float));
        case Kind::Vec2Int: {
            const auto& pair = *static_cast<const Vec2Int*>(value);
            return "[" + ToText(pair.x) + ", " + ToText(pair.y) + "]";
        }
        case Kind::Rotation: {
            const Vec3 degrees = static_cast<const Quat*>(value)->Eulers();
            return Numbers(&degrees.x, 3);
        }
        case Kind::Color:
            return WriteColor(*static_cast<const Color*>(value));
        case Kind::Color32:
            return WriteColor(*static_cast<const Color32*>(value));
        case Kind::LayerMask:
            return Layers(*static_cast<const LayerMask*>(value));
        case Kind::Curve:
            return Keys(*static_cast<const Curve*>(value));
        case Kind::Gradient:
            return Keys(*static_cast<const Gradient*>(value));
        case Kind::OptionalString:
            return static_cast<const std::optional<std::string>*>(value)->value_or("none");
        case Kind::Reference:
        case Kind::AnyReference: {
            const std::string text = TextOf(type, value);
            return text.empty() ? "none" : text;
        }
        case Kind::List:
            return ToText(type.count(value)) + (type.count(value) == 1 ? " entry" : " entries");
        default:
            return TextOf(type, value);
        }
    }

private:
    std::string Number(float value) const
    {
        if (std::isinf(value))
            return value > 0 ? "infinity" : "-infinity";
        // Short rounds to three decimals, so 0.12345 becomes 0.123, but from a million on it
        // writes a number as Exact does.
        return isExact || std::abs(value) >= 1e6f ? ToText(value) : Strings::Format("{0:0.###}", value);
    }
    std::string Numbers(const float* values, size_t count) const
    {
        std::string text;
        for (size_t i = 0; i < count; ++i)
            text += (i ? ", " : "[") + Number(values[i]);
        return text + "]";
    }
    // A colour brighter than white has no other form than its numbers.
    std::string WriteColor(Color color) const
    {
        if (std::max({color.r, color.g, color.b}) > 1)
            return Numbers(&color.r, 4);
        std::string text = "#" + WebColor(color);
        // A full alpha is left out: "#FF8000FF" is cut to its first 7 letters, "#FF8000".
        if (text.ends_with("FF"))
            text.resize(7);
        return text;
    }
    std::string Layers(LayerMask mask) const
    {
        if (mask.bits == ~0u || mask.bits == 0)
            return mask.bits ? "all" : "none";
        std::vector<std::string> names;
        const std::vector<std::string>& known = ProjectSettings::Current().layers;
        for (int layer = 0; layer < 32; ++layer)
            if (mask.Has(layer)) {
                // One layer without a name makes the whole mask a number, since a list of names
                // would lose that layer.
                if (layer >= std::ssize(known) || known[layer].empty())
                    return ToText(mask.bits);
                names.push_back(known[layer]);
            }
        return "[" + Strings::Join(names, ", ") + "]";
    }
    std::string Keys(const Curve& curve) const
    {
        std::string text;
        // The floats are read in a row from `time` on, so the order of the fields in Key matters.
        // A key whose `in` and `out` are both 0 is written with two numbers, any other with four.
        for (const Curve::Key& key : curve.Keys())
            text += (text.empty() ? "" : ", ") + Numbers(&key.time, key.in == 0 && key.out == 0 ? 2 : 4);
        return "[" + text + "]";
    }
    std::string Keys(const Gradient& gradient) const
    {
        std::string colors, alphas;
        // The quotes keep the # of a colour from beginning a remark when the text is read as YAML.
        for (const Gradient::ColorKey& key : gradient.ColorKeys())
            colors +=
                (colors.empty() ? "[" : ", [") + Number(key.time) + ", \"" + WriteColor(key.color) + "\"]";
        for (const Gradient::AlphaKey& key : gradient.AlphaKeys())
            alphas += (alphas.empty() ? "[" : ", [") + Number(key.time) + ", " + Number(key.alpha) + "]";
        return "{colors: [" + colors + "], alphas: [" + alphas + "]}";
    }

    bool isExact;
};

/// The object, or the first component on it that is of the wanted class.
std::string Refer(const TypeInfo& wanted, RefBase& reference, SceneObject& object)
{
    // The object comes before its components, and the first that can be cast is taken: of two
    // components of the wanted class, the earlier one.
    std::vector<EngineObject*> candidates{&object};
    candidates.insert(candidates.end(), object.Components().begin(), object.Components().end());
    for (EngineObject* candidate : candidates)
        if (void* cast = wanted.cast ? wanted.cast(candidate) : nullptr) {
            reference = {cast, candidate->Place(), candidate->Key()};
            return {};
        }
    return object.Name() + " has no " + wanted.name;
}

}

std::string ValueText::Short(const ValueType& type, const void* value)
{
    return Writer(false).Write(type, value);
}

std::string ValueText::Exact(const ValueType& type, const void* value)
{
    return Writer(true).Write(type, value);
}

// Read doesn't ask this itself, so the caller has to ask first.
bool ValueText::CanRead(const ValueType& type)
{
    switch (type.kind) {
    case Kind::Record:
    case Kind::SharedRecord:
    case Kind::List:
    case Kind::Event:
    case Kind::AnyReference:
        return false;
    default:
        return true;
    }
}

std::string ValueText::Read(const ValueType& type, void* place, const std::string& text)
{
    // Taken before YAML is tried, which would give marks such as # or : in the text a meaning of
    // their own.
    if (type.kind == Kind::String) {
        *static_cast<std::string*>(place) = text;
        return {};
    }
    // If there is no object of that name, the text goes on to be read below like any other value.
    if (type.kind == Kind::Reference)
        if (SceneObject* object = FindObject(text))
            return Refer(type.Type(), *static_cast<RefBase*>(place), *object);
    FileErrors errors("");
    const bool isColor = text.starts_with('#'); // Else it would be a remark.
    const YamlNode node = ReadYaml(isColor ? "\"" + text + "\"" : text, errors);
    // The value is read aside and assigned only after the errors were looked at, so that a typing
    // mistake doesn't reach the place.
    Argument read(type, place);
    if (errors.IsEmpty())
        FieldReader(errors).ReadValue(type, read.Value(), node);
    if (!errors.IsEmpty()) {
        const std::string& message = errors.Messages().front(); // Begins with ":1: ", as there is no file.
        // Without a space, find gives npos, and npos + 1 is 0, so the whole message stays.
        return message.substr(message.find(' ') + 1);
    }
    type.assign(place, read.Value());
    return {};
}

}
