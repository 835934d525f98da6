/*
 * Turns records into JSON text and back, guided by the TypeInfo that describes their fields.
 * ToJson lets a Writer append to one string: Record walks the fields, Value picks the form by kind
 * and comes back to Record for nested ones. FromJson checks the depth, parses the text into a tree
 * and lets a Reader walk it the same way into a record that exists already. Text that is unusable
 * as a whole throws, while a single value that doesn't fit is logged and skipped. The two switches
 * over the kinds mirror each other and have to change together.
 */
#include "engine/data/Json.h"
#include "engine/system/Log.h"
#include "engine/text/Strings.h"
#include "engine/types/BoundEvent.h"
#include <nlohmann/json.hpp>

namespace engine {

using Kind = ValueType::Kind;

namespace {

class Writer
{
public:
    explicit Writer(std::string& text) : text(text) {}

    // The hook comes first, as it may still change the fields that are about to be written; that
    // is why the record isn't const. Nested records get theirs when their field's turn comes.
    void Record(const TypeInfo& type, void* record)
    {
        if (type.beforeSerialize)
            type.beforeSerialize(record);
        text += '{';
        bool isFirst = true;
        for (const Field& field : type.fields) {
            if (!std::exchange(isFirst, false))
                text += ',';
            // Field names go in unescaped, unlike values, so they must hold no quote, backslash or
            // control letter.
            text += '"';
            text += field.name;
            text += "\":";
            Value(*field.value, field.In(record), field.name);
        }
        text += '}';
    }

private:
    // The name serves only messages. List elements and the parts of a vector carry the name of the
    // field they belong to.
    void Value(const ValueType& type, void* value, std::string_view name)
    {
        switch (type.kind) {
        case Kind::Bool:
            text += *static_cast<bool*>(value) ? "true" : "false";
            break;
        case Kind::Int:
        // Enumerations are saved by number, so renumbering the enumerators changes what text saved
        // earlier means.
        case Kind::Enumeration:
            Whole(*static_cast<int*>(value));
            break;
        case Kind::Unsigned:
        case Kind::LayerMask:
            Whole(*static_cast<unsigned*>(value));
            break;
        case Kind::Byte:
            Whole(*static_cast<uint8_t*>(value));
            break;
        case Kind::Float:
            Number(*static_cast<float*>(value), name);
            break;
        case Kind::String:
            Text(*static_cast<std::string*>(value));
            break;
        // An unset string is written as "" and therefore reads back as one that is set but empty.
        case Kind::OptionalString:
            Text(static_cast<std::optional<std::string>*>(value)->value_or(""));
            break;
        case Kind::Vec2:
            Numbers("xy", value, name);
            break;
        case Kind::Vec3:
            Numbers("xyz", value, name);
            break;
        case Kind::Vec4:
        case Kind::Rotation:
            Numbers("xyzw", value, name);
            break;
        case Kind::Color:
            Numbers("rgba", value, name);
            break;
        case Kind::Color32:
            Parts("rgba", static_cast<uint8_t*>(value));
            break;
        case Kind::Vec2Int:
            Parts("xy", static_cast<int*>(value));
            break;
        // Numbers takes one letter per part, so these longer names need their own loop. Like it,
        // this relies on the floats lying next to each other in the order of the names.
        case Kind::Rect: {
            static constexpr std::string_view names[] = {"x", "y", "width", "height"};
            const float* numbers = static_cast<float*>(value);
            for (int i = 0; i < 4; ++i) {
                BeginPart(i, names[i]);
                Number(numbers[i], name);
            }
            text += '}';
            break;
        }
        case Kind::Record:
            Record(type.Type(), value);
            break;
        case Kind::SharedRecord:
            Shared(type, value);
            break;
        case Kind::List: {
            const size_t count = type.count(value);
            text += '[';
            for (size_t i = 0; i < count; ++i) {
                if (i)
                    text += ',';
                Value(*type.element, type.at(value, i), name);
            }
            text += ']';
            break;
        }
        default:
            // Ends the whole save, and the text written so far is lost with it. The Reader only
            // warns about such a field.
            throw JsonError("the field " + std::string(name) + " is of a kind that can't be saved");
        }
    }

    // A missing record is written as an empty one, as readers expect every field.
    void Shared(const ValueType& type, void* value)
    {
        const TypeInfo& declared = type.Type();
        if (void* record = type.at(value, 0)) {
            // Exact may give another type than the declared one, but the text doesn't say which.
            // The Reader gets that type back only if the target already holds such a record.
            Record(declared.Exact(record), record);
        } else if (declared.createShared) {
            // Made only to be written and freed right after; the value itself stays missing. The
            // record that reading makes from it is a real one.
            std::shared_ptr<void> empty = declared.createShared();
            Record(declared, empty.get());
        } else {
            text += "{}";
        }
    }

    /// `{"x":` for the first part of a value, `,"y":` for those after it.
    void BeginPart(size_t index, std::string_view name)
    {
        text += index == 0 ? "{\"" : ",\"";
        text += name;
        text += "\":";
    }

    // 64 bits hold the full range of both int and unsigned, so a mask with all bits set comes out
    // as 4294967295 and not as -1.
    void Whole(int64_t number) { text += std::to_string(number); }

    void Number(float number, std::string_view name)
    {
        // JSON has no form for infinity or NaN. Reader::Number knows this null and turns it into
        // 0.
        if (!std::isfinite(number)) {
            Log::Warning({}, "the field {0} is no finite number and is saved as none", name);
            text += "null";
            return;
        }
        char digits[32];
        // Without a format, to_chars gives the shortest digits that read back as the same float,
        // which fit into the 32 letters with room to spare.
        char* end = std::to_chars(digits, std::end(digits), number).ptr;
        text.append(digits, end);
        // Readers tell numbers with a point from whole ones.
        const bool looksWhole =
            std::string_view(digits, end - digits).find_first_of(".e") == std::string_view::npos;
        // 1 becomes "1.0". 1e20 is written as "1e+20", which has an "e" already and would be
        // broken by more digits at its end.
        if (looksWhole)
            text += ".0";
    }

    // One letter of names for each float, which must lie in a row: "xy" with 1 and 2.5 gives
    // {"x":1.0,"y":2.5}.
    void Numbers(std::string_view names, const void* value, std::string_view field)
    {
        const float* numbers = static_cast<const float*>(value);
        for (size_t i = 0; i < names.size(); ++i) {
            BeginPart(i, names.substr(i, 1));
            Number(numbers[i], field);
        }
        text += '}';
    }

    // Whole widens each part to a number, so that bytes are written as digits and not as letters.
    template<class T>
    void Parts(std::string_view names, const T* numbers)
    {
        for (size_t i = 0; i < names.size(); ++i) {
            BeginPart(i, names.substr(i, 1));
            Whole(numbers[i]);
        }
        text += '}';
    }

    void Text(const std::string& value)
    {
        const std::string cleaned = Strings::IsValid(value) ? std::string() : Strings::Sanitize(value);
        const std::string& readable = cleaned.empty() ? value : cleaned;
        text += '"';
        // The start of the stretch not yet copied. For a"b the quote at 1 copies "a", moves this
        // to 2 and writes the escape; the "b" is copied after the loop.
        size_t plain = 0;
        for (size_t i = 0; i < readable.size(); ++i) {
            // Unsigned, as the bytes of letters beyond ASCII could otherwise be negative and be
            // taken for control letters.
            const auto letter = static_cast<unsigned char>(readable[i]);
            if (letter >= 0x20 && letter != '"' && letter != '\\')
                continue;
            text.append(readable, plain, i - plain);
            plain = i + 1;
            Escape(letter);
        }
        text.append(readable, plain);
        text += '"';
    }

    void Escape(unsigned char letter)
    {
        text += '\\';
        switch (letter) {
        case '"':
        case '\\':
            text += static_cast<char>(letter);
            break;
        case '\b':
            text += 'b';
            break;
        case '\f':
            text += 'f';
            break;
        case '\n':
            text += 'n';
            break;
        case '\r':
            text += 'r';
            break;
        case '\t':
            text += 't';
            break;
        default: {
            constexpr char hex[] = "0123456789abcdef";
            text += "u00";
            text += hex[letter >> 4];
            text += hex[letter & 15];
        }
        }
    }

    std::string& text;
};

// Floats as number type read back bit for bit. A map that kept the order of its keys would take quadratic
// time to fill.
using Json = nlohmann::basic_json<std::map, std::vector, std::string, bool, int64_t, uint64_t, float>;

// Fills records in place. A field that the text lacks, or whose value doesn't fit, keeps what it
// held before.
class Reader
{
public:
    void Record(const TypeInfo& type, void* record, const Json& json)
    {
        if (!Fits(json.is_object(), type.name))
            return;
        // Keys without a field are skipped in silence. The map yields the rest by alphabet;
        // sorting the pairs compares the Field addresses first, which gives the order of the
        // fields only while these lie in one block.
        std::vector<std::pair<const Field*, const Json*>> given;
        given.reserve(type.fields.size());
        for (const auto& [key, value] : json.get_ref<const Json::object_t&>())
            if (const Field* field = type.FindField(key))
                given.emplace_back(field, &value);
        // The hooks of nested records run in the order of the fields.
        std::ranges::sort(given);
        for (const auto& [field, value] : given)
            Value(*field->value, field->In(record), *value, field->name);
        // Runs last, when the fields are set and the hooks of nested records are done. It doesn't
        // run if the JSON was no object.
        if (type.afterDeserialize)
            type.afterDeserialize(record);
    }

private:
    bool Value(const ValueType& type, void* value, const Json& json, std::string_view name)
    {
        switch (type.kind) {
        case Kind::Bool:
            return json.is_boolean() ? Set(value, json.get<bool>()) : Fits(false, name);
        case Kind::Int:
        case Kind::Enumeration:
            return Whole<int>(value, json, name);
        case Kind::Unsigned:
        case Kind::LayerMask:
            return Whole<unsigned>(value, json, name);
        case Kind::Byte:
            return Whole<uint8_t>(value, json, name);
        case Kind::Float:
            return Number(value, json, name);
        case Kind::String:
            return json.is_string() ? Set(value, json.get_ref<const std::string&>()) : Fits(false, name);
        case Kind::OptionalString:
            return json.is_string() ? Set(value, std::optional(json.get_ref<const std::string&>()))
                                    : Fits(false, name);
        case Kind::Vec2:
            return Numbers({"x", "y"}, value, json, name);
        case Kind::Vec3:
            return Numbers({"x", "y", "z"}, value, json, name);
        case Kind::Vec4:
        case Kind::Rotation:
            return Numbers({"x", "y", "z", "w"}, value, json, name);
        case Kind::Color:
            return Numbers({"r", "g", "b", "a"}, value, json, name);
        case Kind::Rect:
            return Numbers({"x", "y", "width", "height"}, value, json, name);
        case Kind::Color32:
            return Parts<uint8_t>({"r", "g", "b", "a"}, value, json, name);
        case Kind::Vec2Int:
            return Parts<int>({"x", "y"}, value, json, name);
        case Kind::Record:
            // Checked here as well as in Record, so that the warning names the field and not its
            // type.
            if (!Fits(json.is_object(), name))
                return false;
            Record(type.Type(), value, json);
            return true;
        case Kind::SharedRecord:
            return Shared(type, value, json, name);
        case Kind::List:
            return List(type, value, json, name);
        default:
            return Fits(false, name);
        }
    }

    bool Shared(const ValueType& type, void* value, const Json& json, std::string_view name)
    {
        if (!Fits(json.is_object(), name))
            return false;
        const TypeInfo& declared = type.Type();
        // A record that is there already is filled in place and keeps its own type, so whoever
        // shares it sees the new values.
        void* record = type.at(value, 0);
        if (!record) {
            if (!declared.createShared)
                return false;
            std::shared_ptr<void> made = declared.createShared();
            // Taken before the pointer is moved away, as the record is filled only after share has
            // stored it.
            record = made.get();
            type.share(value, std::move(made));
        }
        Record(declared.Exact(record), record, json);
        return true;
    }

    // A bad element becomes its type's default, so that lists that belong together stay aligned.
    bool List(const ValueType& type, void* value, const Json& json, std::string_view name)
    {
        if (!Fits(json.is_array(), name))
            return false;
        // Emptied first so that no old element survives. Otherwise an element that doesn't fit, or
        // lacks some fields, would keep values from the old list.
        type.resize(value, 0);
        type.resize(value, json.size());
        // Counted again in case the list didn't take the size asked for; elements beyond it are
        // dropped.
        const size_t count = std::min(json.size(), type.count(value));
        for (size_t i = 0; i < count; ++i)
            Value(*type.element, type.at(value, i), json[i], name);
        return true;
    }

    // The argument's type decides what the place is taken for, so it must be exactly the stored
    // type. Hence the explicit std::optional above and 0.0f rather than 0 below.
    template<class T>
    static bool Set(void* place, T&& value)
    {
        *static_cast<std::remove_cvref_t<T>*>(place) = std::forward<T>(value);
        return true;
    }

    template<class T>
    bool Whole(void* place, const Json& json, std::string_view name)
    {
        // 1.0 is refused too, as the parser makes it a float.
        if (!json.is_number_integer())
            return Fits(false, name);
        // The parser keeps numbers without a minus as unsigned. Cast directly,
        // 18446744073709551615 would become -1 and pass as an int; capped, it is still too large
        // for the types used here.
        const auto number = json.is_number_unsigned()
            ? static_cast<int64_t>(std::min<uint64_t>(json.get<uint64_t>(), INT64_MAX))
            : json.get<int64_t>();
        // For a byte, 256 and -1 are refused instead of wrapping around to 0 and 255.
        if (!Fits(std::in_range<T>(number), name))
            return false;
        return Set(place, static_cast<T>(number));
    }

    bool Number(void* place, const Json& json, std::string_view name)
    {
        if (json.is_null()) {
            Log::Warning({}, "the field {0} was saved without a number and is 0", name);
            return Set(place, 0.0f);
        }
        // Whole numbers are welcome here, so a hand-written 1 is read as 1.0.
        return json.is_number() ? Set(place, json.get<float>()) : Fits(false, name);
    }

    bool Numbers(
        std::initializer_list<const char*> names, void* place, const Json& json, std::string_view field)
    {
        return Each(names, json, field,
            [&](size_t i, const Json& part) { Number(static_cast<float*>(place) + i, part, field); });
    }
    template<class T>
    bool Parts(
        std::initializer_list<const char*> names, void* place, const Json& json, std::string_view field)
    {
        return Each(names, json, field,
            [&](size_t i, const Json& part) { Whole<T>(static_cast<T*>(place) + i, part, field); });
    }
    // Calls take with the position of each name that is found. The order of the keys in the text
    // doesn't matter.
    template<class Take>
    bool Each(
        std::initializer_list<const char*> names, const Json& json, std::string_view field, const Take& take)
    {
        if (!Fits(json.is_object(), field))
            return false;
        size_t i = 0;
        for (const char* name : names) {
            if (auto part = json.find(name); part != json.end())
                take(i, *part);
            // Counts missing parts too, so the others keep their places: {"x":1,"z":3} sets the
            // floats 0 and 2 and leaves 1 as it was.
            ++i;
        }
        return true;
    }

    // Returns the condition it was given, so that callers can warn and leave in one step.
    static bool Fits(bool fits, std::string_view name)
    {
        if (!fits)
            Log::Warning({}, "the saved value of {0} is of another kind and is left out", name);
        return fits;
    }
};

// Reading goes as deep as the text, which may come from anywhere.
bool IsTooDeep(std::string_view text)
{
    // 500 levels pass, 501 are refused.
    constexpr int deepest = 500;
    int depth = 0;
    bool isQuoted = false;
    // Brackets within strings don't count, and a backslash there skips the letter after it, so
    // that \" doesn't end the string. Whether brackets match is left to the parser.
    for (size_t i = 0; i < text.size() && depth <= deepest; ++i)
        if (text[i] == '"')
            isQuoted = !isQuoted;
        else if (isQuoted)
            i += text[i] == '\\';
        else if (text[i] == '{' || text[i] == '[')
            ++depth;
        else if (text[i] == '}' || text[i] == ']')
            --depth;
    return depth > deepest;
}

}

std::string ToJson(const TypeInfo& type, void* record)
{
    std::string text;
    Writer(text).Record(type, record);
    return text;
}

// Empty text leaves the record alone and runs no hook. The checks that throw here come before the
// Reader starts, so text they refuse changes nothing either.
void FromJson(std::string_view text, const TypeInfo& type, void* record)
{
    if (text.empty())
        return;
    if (IsTooDeep(text))
        throw JsonError("too many things lie within each other");
    Json json;
    try {
        json = Json::parse(text);
    } catch (const Json::exception& error) {
        // Callers need to know only JsonError, not the library's exceptions.
        throw JsonError(error.what());
    }
    // Text such as [1] or 3 is valid JSON, and Reader::Record would only log it.
    if (!json.is_object())
        throw JsonError("the text is no JSON object");
    Reader().Record(type, record, json);
}

}
