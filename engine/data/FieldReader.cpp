/*
 * Turns parsed YAML into the fields of described objects. ReadFields matches keys to fields and
 * hands the values to ReadValue, which picks a reader by the field's kind; records and lists lead
 * back into it for what they hold. A value that doesn't fit adds an error with its place and
 * reading goes on, so one pass can tell several mistakes. References are resolved on the way:
 * `$id` among the objects of the same file, other paths through Assets::Find, which may read
 * further files. `isTrial` marks a reader that just tests whether a value fits.
 */
#include "engine/data/FieldReader.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Asset.h"
#include "engine/data/ProjectSettings.h"
#include "engine/data/StandIn.h"
#include "engine/text/Strings.h"

namespace engine {

using Kind = ValueType::Kind;

// In quotes, `"none"` and `""` are ordinary texts.
bool IsNone(const YamlNode& node)
{
    return node.IsScalar() && !node.isQuoted && (node.text.empty() || node.text == "none");
}

// Compares messages without their place, so an object that is looked for in ten spots is told at
// the first alone.
void AddOnce(FileErrors& errors, const YamlNode& where, const std::string& message)
{
    if (std::ranges::none_of(
            errors.Messages(), [&](const std::string& told) { return told.ends_with(": " + message); }))
        errors.Add(where, message);
}

namespace {

std::string Quote(std::string_view text) { return "\"" + std::string(text) + "\""; }

std::optional<bool> ParseBool(std::string_view text)
{
    if (text == "true" || text == "yes")
        return true;
    if (text == "false" || text == "no")
        return false;
    return std::nullopt;
}

std::optional<float> ParseNumber(std::string_view text)
{
    // The largest finite float, as distinct from `infinity`.
    if (text == "max")
        return std::numeric_limits<float>::max();
    if (text == "infinity" || text == "-infinity")
        return (text[0] == '-' ? -1 : 1) * std::numeric_limits<float>::infinity();
    return Strings::ParseFloat(text);
}

/// For whoever guessed or misspelt one.
std::string FieldsOf(const TypeInfo& type)
{
    // Begins with a semicolon because it is appended to a message, as in `; it has speed, color`.
    // A class without fields gives an empty text.
    std::string names;
    for (const Field& field : type.fields)
        names.append(names.empty() ? "; it has " : ", ").append(field.name);
    return names;
}

/// "$lamp/Light" or "Sprite:ui/star". In quotes it is a text.
bool IsReference(const YamlNode& node)
{
    const std::string& text = node.text;
    if (!node.IsScalar() || node.isQuoted || text.size() < 2)
        return false;
    // What stands before the colon has to be a known class, so `12:30` stays a text unless a class
    // has that name. After `$` a letter must follow, which leaves `$5` a text.
    const size_t colon = text.find(':');
    return text[0] == '$' ? std::isalpha(static_cast<unsigned char>(text[1]))
                          : colon != text.npos && Types::Find(text.substr(0, colon));
}

/// Not a field: what kind of thing this is, its name, and what else the file holds.
bool IsAboutFile(std::string_view key) { return key == "$type" || key == "$name" || key == "$assets"; }

// Tells a record that its fields are set. The second hook works on the state that the first has
// left, so their order counts.
void TellRead(const TypeInfo& type, void* record)
{
    if (type.afterDeserialize)
        type.afterDeserialize(record);
    if (type.beforeSerialize)
        type.beforeSerialize(record);
}

// Records without a key in the file still derive their run-time state from what they store.
void TellUnnamed(const ValueType& type, void* value)
{
    // For a shared record, `at` gives what it points to, and null if it holds nothing.
    if (type.kind == Kind::Record || type.kind == Kind::SharedRecord) {
        void* record = type.kind == Kind::Record ? value : type.at(value, 0);
        if (!record)
            return;
        // A shared record may be of a derived class, and then that class's fields and hooks count.
        const TypeInfo& exact = type.Type().Exact(record);
        // Inner records come first, so the hooks of the outer one find them done.
        for (const Field& field : exact.fields)
            TellUnnamed(*field.value, field.In(record));
        TellRead(exact, record);
    } else if (type.kind == Kind::List) {
        for (size_t i = 0; i < type.count(value); ++i)
            TellUnnamed(*type.element, type.at(value, i));
    }
}

}

// Adds an error if `fits` is false and gives `fits` back, so callers can guard their next step
// with it. A single value is quoted, as in: expected a number instead of "abc".
bool FieldReader::Expect(bool fits, const YamlNode& node, std::string_view what)
{
    if (!fits)
        errors.Add(node,
            "expected " + std::string(what) + (node.IsScalar() ? " instead of " + Quote(node.text) : ""));
    return fits;
}

// An empty node counts as a map without keys: the fields keep their values, and the records in
// them are still told. Another node that isn't a map changes nothing. The hooks of `object` itself
// are left to the caller; see Fill and ReadRecord.
void FieldReader::ReadFields(const TypeInfo& type, void* object, const YamlNode& node)
{
    if (!node.IsEmpty() && !Expect(node.IsMap(), node, "the fields of " + type.name))
        return;
    for (const Field& field : type.fields)
        if (!node.Find(field.name))
            TellUnnamed(*field.value, field.In(object));
    std::string unknown;
    // Unknown keys are told together with the names that would have been right, and don't stop the
    // known ones from being read.
    if (const YamlNode* first = FindUnknown(
            node, unknown, [&](std::string_view key) { return IsAboutFile(key) || type.FindField(key); }))
        errors.Add(*first, type.name + " has no field " + unknown + FieldsOf(type));
    for (const YamlNode& entry : node.children)
        if (const Field* field = type.FindField(entry.key))
            ReadValue(*field->value, field->In(object), entry);
}

// Reads one value by its kind. The kinds not listed here are written as a single text and go to
// ReadScalar.
void FieldReader::ReadValue(const ValueType& type, void* value, const YamlNode& node)
{
    switch (type.kind) {
    case Kind::Vec2:
        // ReadNumbers writes on from `x`, so the members of these types have to be consecutive
        // floats in the order used by the file.
        ReadNumbers(&static_cast<Vec2*>(value)->x, 2, node);
        break;
    case Kind::Vec3:
        ReadNumbers(&static_cast<Vec3*>(value)->x, 3, node);
        break;
    case Kind::Vec4:
        ReadNumbers(&static_cast<Vec4*>(value)->x, 4, node);
        break;
    case Kind::Rect:
        ReadNumbers(&static_cast<Rect*>(value)->x, 4, node);
        break;
    case Kind::Vec2Int: {
        // Read as floats and cut towards zero: `[2.9, -2.9]` gives 2 and -2.
        Vec2 numbers;
        ReadNumbers(&numbers.x, 2, node);
        *static_cast<Vec2Int*>(value) = {static_cast<int>(numbers.x), static_cast<int>(numbers.y)};
        break;
    }
    case Kind::Rotation: {
        // The file gives three Euler angles, and the value keeps the quaternion made from them.
        Vec3 eulers;
        ReadNumbers(&eulers.x, 3, node);
        *static_cast<Quat*>(value) = Quat::Euler(eulers);
        break;
    }
    case Kind::Color:
        ReadColor(*static_cast<Color*>(value), node);
        break;
    case Kind::Color32: {
        // Read as a Color and then converted, so both types take the same spellings.
        Color color;
        ReadColor(color, node);
        *static_cast<Color32*>(value) = Color32(color);
        break;
    }
    case Kind::Curve:
        ReadCurve(*static_cast<Curve*>(value), node);
        break;
    case Kind::Gradient:
        ReadGradient(*static_cast<Gradient*>(value), node);
        break;
    case Kind::LayerMask:
        ReadLayers(*static_cast<LayerMask*>(value), node);
        break;
    case Kind::Reference:
        SetReference(type.Type(), *static_cast<RefBase*>(value), node);
        break;
    case Kind::AnyReference:
        if (!IsNone(node))
            *static_cast<AnyRef*>(value) = FindReference(TypeOf<EngineObject>(), node);
        break;
    case Kind::Record:
        ReadRecord(type.Type(), value, node);
        break;
    case Kind::SharedRecord:
        ReadShared(type, value, node);
        break;
    case Kind::List:
        ReadList(type, value, node);
        break;
    case Kind::Event:
        ReadEvent(type, *static_cast<BoundEventBase*>(value), node);
        break;
    default:
        // Lists and maps are refused here, so ReadScalar can rely on `node.text`.
        if (Expect(node.IsScalar(), node, "one value"))
            ReadScalar(type, value, node);
    }
}

void FieldReader::ReadScalar(const ValueType& type, void* value, const YamlNode& node)
{
    const std::string& text = node.text;
    switch (type.kind) {
    case Kind::Bool:
        // Expect comes before the assignment, so `*read` is reached with a value in it, and a
        // wrong text leaves the old value in place. The number kinds below work likewise.
        if (auto read = ParseBool(text); Expect(read.has_value(), node, "true or false"))
            *static_cast<bool*>(value) = *read;
        break;
    case Kind::Int:
        if (auto read = Strings::ParseInt(text); Expect(read.has_value(), node, "a whole number"))
            *static_cast<int*>(value) = *read;
        break;
    case Kind::Unsigned:
        if (auto read = Strings::ParseInt<unsigned>(text);
            Expect(read.has_value(), node, "a whole number from 0"))
            *static_cast<unsigned*>(value) = *read;
        break;
    case Kind::Byte:
        if (auto read = Strings::ParseInt<uint8_t>(text);
            Expect(read.has_value(), node, "a whole number from 0 to 255"))
            *static_cast<uint8_t*>(value) = *read;
        break;
    case Kind::Float:
        if (auto read = ParseNumber(text); Expect(read.has_value(), node, "a number"))
            *static_cast<float*>(value) = *read;
        break;
    case Kind::String:
        *static_cast<std::string*>(value) = text;
        break;
    case Kind::OptionalString:
        // `none` or an empty value clears it, while `""` in quotes sets an empty text.
        if (IsNone(node))
            static_cast<std::optional<std::string>*>(value)->reset();
        else
            *static_cast<std::optional<std::string>*>(value) = text;
        break;
    case Kind::Enumeration:
        ReadEnumeration(type.enumeration(), *static_cast<int*>(value), node);
        break;
    case Kind::AnyValue: {
        // The text decides the type: `$lamp` is a reference, `yes` a bool, `3` an int, `3.5` a
        // float, and the rest is text. Whole numbers have to be tried before floats, which would
        // take `3` as well. Quotes make a text of it, as in `"3"`.
        auto& any = *static_cast<AnyValue*>(value);
        if (IsReference(node))
            any = FindReference(TypeOf<EngineObject>(), node);
        else if (auto boolean = ParseBool(text); boolean && !node.isQuoted)
            any = *boolean;
        else if (auto whole = Strings::ParseInt(text); whole && !node.isQuoted)
            any = *whole;
        else if (auto number = ParseNumber(text); number && !node.isQuoted)
            any = *number;
        else
            any = text;
        break;
    }
    default:
        // Reached by a kind that is handled neither here nor in ReadValue, as when a new one is
        // added to ValueType.
        throw std::logic_error("a kind of value that files can't hold");
    }
}

void FieldReader::ReadNumbers(float* values, size_t count, const YamlNode& node)
{
    // With a wrong count nothing is written. A single wrong number is told and skipped below, and
    // its neighbours are still set.
    if (!Expect(node.IsList() && node.children.size() == count, node,
            "a list of " + std::to_string(count) + " numbers"))
        return;
    for (size_t i = 0; i < count; ++i)
        if (auto number = ParseNumber(node.children[i].text);
            Expect(number.has_value(), node.children[i], "a number"))
            values[i] = *number;
}

void FieldReader::ReadColor(Color& color, const YamlNode& node)
{
    // A list of three numbers leaves the alpha as it was. Other lengths go to the last branch, so
    // the error for a wrong one asks for 4 numbers.
    if (node.IsScalar())
        Expect(ParseWebColor(node.text, color), node, "a colour such as \"#D8543F\"");
    else if (node.children.size() == 3)
        ReadNumbers(&color.r, 3, node);
    else
        ReadNumbers(&color.r, 4, node);
}

void FieldReader::ReadCurve(Curve& curve, const YamlNode& node)
{
    if (!Expect(node.IsList(), node, "a list of keys [time, value]"))
        return;
    // Collected apart and handed over at once, so the new keys replace the old ones.
    std::vector<Curve::Key> keys;
    for (const YamlNode& entry : node.children) {
        Curve::Key& key = keys.emplace_back();
        // A key has two numbers, or four, which also fill the two floats that follow in
        // Curve::Key. For other lengths ReadNumbers asks for two, and the key stays in the list as
        // it was constructed.
        ReadNumbers(&key.time, entry.children.size() == 4 ? 4 : 2, entry);
    }
    curve.Keys(std::move(keys));
}

void FieldReader::ReadGradient(Gradient& gradient, const YamlNode& node)
{
    // Both start empty, so a list that the file leaves out isn't taken over from the old gradient.
    std::vector<Gradient::ColorKey> colors;
    std::vector<Gradient::AlphaKey> alphas;
    if (const YamlNode* list = node.Find("colors"))
        for (const YamlNode& entry : list->children)
            if (Expect(entry.IsList() && entry.children.size() == 2, entry, "a key [time, colour]")) {
                auto& key = colors.emplace_back();
                ReadScalar(valueType<float>, &key.time, entry.children[0]);
                ReadColor(key.color, entry.children[1]);
            }
    if (const YamlNode* list = node.Find("alphas"))
        for (const YamlNode& entry : list->children) {
            auto& key = alphas.emplace_back();
            // What can't be read keeps these: `[0.5, x]` adds an error and gives alpha 1 at time
            // 0.5.
            float numbers[2] = {0, 1};
            ReadNumbers(numbers, 2, entry);
            key.time = numbers[0];
            key.alpha = numbers[1];
        }
    for (const YamlNode& entry : node.children)
        if (entry.key != "colors" && entry.key != "alphas")
            errors.Add(entry, "a gradient has colors and alphas, not " + Quote(entry.key));
    gradient = Gradient(std::move(colors), std::move(alphas));
}

void FieldReader::ReadLayers(LayerMask& mask, const YamlNode& node)
{
    // Names are added bit by bit below, so the mask has to start at 0 for the file to replace it.
    mask.bits = 0;
    if (node.IsScalar() && (node.text == "all" || node.text == "none")) {
        mask.bits = node.text == "all" ? ~0u : 0;
        return;
    }
    // Read with 64 bits so that signed and unsigned spellings both fit: -1 and 4294967295 each set
    // all 32 bits, and 5 means the layers 0 and 2.
    if (node.IsScalar())
        if (auto bits = Strings::ParseInt<int64_t>(node.text)) {
            mask.bits = static_cast<uint32_t>(*bits);
            return;
        }
    auto add = [&](const YamlNode& name) {
        // A negative number means that there is no such layer, and it must not reach the shift.
        const int layer = ProjectSettings::Current().Layer(name.text);
        if (Expect(layer >= 0, name, "the name of a layer"))
            mask.bits |= 1u << layer;
    };
    if (node.IsScalar())
        add(node);
    for (const YamlNode& name : node.children)
        add(name);
}

void FieldReader::ReadEnumeration(const EnumInfo& info, int& value, const YamlNode& node)
{
    if (const EnumInfo::Value* named = info.Find(node.text)) {
        value = named->value;
        return;
    }
    auto number = Strings::ParseInt(node.text);
    // A number is taken as it stands, whether or not the enumeration has a name for it.
    if (number) {
        value = *number;
        return;
    }
    std::string names;
    for (const EnumInfo::Value& known : info.values)
        names += (names.empty() ? "" : ", ") + std::string(known.name);
    errors.Add(node, Quote(node.text) + " is none of " + names);
}

// A record of numbers may be written as a list in the order of its fields.
void FieldReader::ReadRecord(const TypeInfo& type, void* record, const YamlNode& node)
{
    // In a record with the fields x, y and z, `[1, 2]` sets x and y; z keeps its value, and
    // records inside it are still told. Reordering the fields of a class therefore changes what
    // such lists mean.
    if (node.IsList()) {
        if (!Expect(node.children.size() <= type.fields.size(), node,
                "at most " + std::to_string(type.fields.size()) + " values"))
            return;
        for (size_t i = 0; i < node.children.size(); ++i)
            ReadValue(*type.fields[i].value, type.fields[i].In(record), node.children[i]);
        for (size_t i = node.children.size(); i < type.fields.size(); ++i)
            TellUnnamed(*type.fields[i].value, type.fields[i].In(record));
    } else {
        ReadFields(type, record, node);
    }
    // Comes after the fields, so the hooks work on what was read.
    TellRead(type, record);
}

void FieldReader::ReadShared(const ValueType& type, void* value, const YamlNode& node)
{
    // Has to come first, or an empty value would be read as a record without keys.
    if (IsNone(node)) {
        type.share(value, nullptr);
        return;
    }
    // `$type` may name the declared class or one derived from it. The check tests `kind` for null
    // first, so it can be used freely after it.
    const TypeInfo* kind = &type.Type();
    if (const YamlNode* named = node.Find("$type")) {
        kind = Types::Find(named->text);
        if (!Expect(kind && kind->Is(type.Type()), *named, "a kind of " + type.Type().name))
            return;
    }
    // A declared class that can't be made by itself needs `$type` to name one that can.
    if (!kind->createShared) {
        errors.Add(node, "which kind of " + kind->name + " this is must be said by $type");
        return;
    }
    // A record of the right class is kept and read into, so fields that the file leaves out stay
    // as they are; in Fill's second reading this preserves what OnAuthored put there. With another
    // class, or no record, a new one is made.
    void* record = type.at(value, 0);
    if (!record || &type.Type().Exact(record) != kind) {
        std::shared_ptr<void> made = kind->createShared();
        // Taken before `made` is moved away; from then on `value` keeps the record alive.
        record = made.get();
        type.share(value, std::move(made));
    }
    ReadRecord(*kind, record, node);
}

void FieldReader::ReadList(const ValueType& type, void* value, const YamlNode& node)
{
    if (node.IsEmpty()) {
        type.resize(value, 0);
        return;
    }
    if (!Expect(node.IsList(), node, "a list"))
        return;
    type.resize(value, 0); // What stood there is replaced, not mixed with.
    type.resize(value, node.children.size());
    // Some lists can't take the size asked for. With room for 4 and 5 values in the file, the
    // count stays at 4, and nothing is read rather than writing past the end.
    if (type.count(value) < node.children.size()) {
        errors.Add(node, "at most " + std::to_string(type.count(value)) + " values fit here");
        return;
    }
    for (size_t i = 0; i < node.children.size(); ++i)
        ReadValue(*type.element, type.at(value, i), node.children[i]);
}

void FieldReader::ReadEvent(const ValueType& type, BoundEventBase& event, const YamlNode& node)
{
    // Without this, Fill's second reading would add the same calls again.
    event.calls.clear();
    if (node.IsEmpty() || !Expect(node.IsList(), node, "a list of calls"))
        return;
    // ReadCall fills the new entry in place, and one with a mistake stays in the list as far as it
    // was filled.
    for (const YamlNode& entry : node.children)
        if (Expect(entry.IsMap(), entry, "a call {target: ..., call: ...}"))
            ReadCall(type.element, event.calls.emplace_back(), entry);
}

// `taken` is the kind of value that the event passes, or null if it passes none.
void FieldReader::ReadCall(const ValueType* taken, BoundCall& call, const YamlNode& node)
{
    static const YamlNode nothing;
    // The keys may come in any order, so they are noted first and evaluated after the loop.
    // `nothing` keeps `target` from being null when its key is left out.
    const YamlNode *target = &nothing, *name = nullptr, *value = nullptr, *as = nullptr;
    for (const YamlNode& entry : node.children) {
        if (entry.key == "target")
            target = &entry;
        else if (entry.key == "call")
            name = &entry;
        else if (entry.key == "value")
            value = &entry;
        else if (entry.key == "as")
            as = &entry;
        else if (entry.key == "pass")
            ReadValue(valueType<bool>, &call.passesArgument, entry);
        else
            errors.Add(entry, "a call has no " + entry.key);
    }
    if (!name) {
        errors.Add(node, "which operation to call is missing");
        return;
    }
    // A call on `none` is accepted without an error, but it still has to name its operation.
    if (IsNone(*target))
        return;
    EngineObject* thing = FindReference(TypeOf<EngineObject>(), *target);
    if (!thing)
        return;

    // "$lamp" alone means whatever on it has the operation, the object first.
    auto choose = [&](EngineObject& candidate) {
        // Set before the search, because ReadConstant starts from the class of `call.target`.
        call.target = &candidate;
        // A written `value` wins over `pass`. With `pass` in an event that passes nothing, there
        // is no operation to find.
        if (value) {
            ReadConstant(call, name->text, *value, as);
        } else if (call.passesArgument) {
            call.operation = taken ? candidate.Type().FindOperation(name->text, taken) : nullptr;
        } else {
            call.operation = candidate.Type().FindOperation(name->text, nullptr);
        }
        return call.operation != nullptr;
    };
    if (choose(*thing))
        return;
    // `$lamp/Light` names one component, so no other is tried if that one lacks the operation.
    // `$lamp` goes on to the components in their order.
    if (auto* object = thing->As<SceneObject>(); object && target->text.find('/') == std::string::npos)
        for (Component* component : object->Components())
            if (choose(*component))
                return;
    // The candidate tried last is still in it.
    call.target = nullptr;
    errors.Add(*name,
        thing->ToString() + " has no operation " + name->text +
            (value                        ? " that takes this value"
                    : call.passesArgument ? " that takes what the event passes"
                                          : " without a value"));
}

void FieldReader::ReadConstant(
    BoundCall& call, std::string_view operation, const YamlNode& value, const YamlNode* as)
{
    static const std::pair<std::string_view, const ValueType*> names[] = {{"bool", &valueType<bool>},
        {"int", &valueType<int>}, {"float", &valueType<float>}, {"string", &valueType<std::string>}};
    const Operation* best = nullptr;
    // Goes from the object's own class to its bases, so of two equally good overloads the derived
    // one comes first and is kept.
    for (const TypeInfo* type = &call.target->Type(); type; type = type->base)
        for (const Operation& candidate : type->operations) {
            if (candidate.name != operation || !candidate.argument)
                continue;
            // `as` narrows the choice when a value fits several overloads: with `as: float`, `3`
            // goes to the float one even if there is one for int.
            if (as) {
                const auto named = std::find_if(
                    std::begin(names), std::end(names), [&](const auto& n) { return n.first == as->text; });
                if (!Expect(named != std::end(names), *as, "bool, int, float or string"))
                    return;
                if (named->second->kind != candidate.argument->kind)
                    continue;
            }
            // A string overload would accept `$lamp` as plain text, so it takes a reference just
            // when `as` asks for that.
            if (!as && candidate.argument->kind == Kind::String && IsReference(value))
                continue;
            // The first overload that can read the value wins, so that `3` fits an int before a float.
            FileErrors trial(errors.path);
            // The value is read into a constant of its own, with errors of its own, so an overload
            // that doesn't fit leaves nothing behind in `call` or in the errors of the file.
            Argument constant(*candidate.argument);
            FieldReader reader(trial, objects);
            reader.isTrial = true;
            reader.ReadValue(*candidate.argument, constant.Value(), value);
            if (!trial.IsEmpty())
                continue;
            // A string gives way to another kind, and a float to an int. With overloads for
            // string, float and int in this order, `3` moves on from one to the next and ends at
            // int, while `3.5` stays at float because it isn't a whole number.
            const bool isBetter = !best ||
                (best->argument->kind == Kind::String && candidate.argument->kind != Kind::String) ||
                (best->argument->kind == Kind::Float && candidate.argument->kind == Kind::Int);
            if (isBetter) {
                best = &candidate;
                // Moves along with `best`, as the constant has to be of the kind that the
                // operation takes.
                call.constant = std::move(constant);
            }
        }
    call.operation = best;
}

void FieldReader::SetReference(const TypeInfo& type, RefBase& reference, const YamlNode& node)
{
    // Emptied first, so a reference that can't be resolved doesn't keep its old target.
    reference = {};
    if (IsNone(node))
        return;
    EngineObject* thing = FindReference(type, node);
    if (!thing)
        return;
    // The class before a colon may differ from that of the field, so what was found is checked
    // against the field's own. A cast to a base can shift the pointer, which is why its result is
    // stored and not `thing`.
    void* cast = type.cast ? type.cast(thing) : nullptr;
    if (Expect(cast, node, "a " + type.name))
        reference = {cast, thing->Place(), thing->Key()};
}

EngineObject* FieldReader::FindReference(const TypeInfo& type, const YamlNode& node)
{
    if (!Expect(node.IsScalar(), node, "a reference"))
        return nullptr;
    if (node.text.starts_with('$'))
        return FindInFile(type, node);

    std::string_view path = node.text;
    // `Sprite:ui/star` looks for a Sprite at `ui/star`, while `ui/star` alone looks for the class
    // of the field.
    const TypeInfo* wanted = &type;
    if (size_t colon = path.find(':'); colon != std::string_view::npos) {
        wanted = Types::Find(path.substr(0, colon));
        path.remove_prefix(colon + 1);
        if (!Expect(wanted, node, "a known class before the colon"))
            return nullptr;
    }
    EngineObject* asset = Assets::Find(path, *wanted);
    if (asset)
        return asset;
    const std::string message = "there is no " + wanted->name + " " + Quote(path);
    // A trial must not call AddMissing, which may store the message with the file that was
    // searched, where it would outlive the trial. Neither way complains about a damaged file.
    if (!isTrial)
        AddMissing(errors, node, path, message);
    else if (!IsDamaged(path))
        errors.Add(node, message);
    return nullptr;
}

EngineObject* FieldReader::FindInFile(const TypeInfo& type, const YamlNode& node)
{
    std::string_view path = std::string_view(node.text).substr(1);
    const size_t slash = path.find('/');
    // `$lamp.bulb/Light/1` has the id `lamp.bulb`, the outer id `lamp`, the class Light and the
    // number 1.
    const std::string_view id = path.substr(0, slash), outer = id.substr(0, id.find('.'));
    SceneObject* object = objects ? objects->Find(id) : nullptr;
    const bool mayBeMissing = objects && objects->HoldsStandIn();
    if (!object) {
        // If even the outer object is unknown, it is named alone, so AddOnce tells it once for
        // `$lamp.bulb` and `$lamp.cord` together.
        const bool isOuterThere = objects && objects->Find(outer);
        if (!mayBeMissing)
            AddOnce(errors, node, "no object of this file has the id " + Quote(isOuterThere ? id : outer));
        return nullptr;
    }
    const TypeInfo* wanted = &type;
    int number = 0;
    if (slash != std::string_view::npos) {
        std::string_view name = path.substr(slash + 1);
        if (size_t second = name.find('/'); second != std::string_view::npos) {
            // Counts from 0. A text that isn't a number becomes -1, which the countdown below
            // moves further from 0, so no component is found.
            number = Strings::ParseInt(name.substr(second + 1)).value_or(-1);
            name = name.substr(0, second);
        }
        wanted = Types::Find(name);
        if (!wanted) {
            errors.Add(node, "there is no class " + Quote(name));
            return nullptr;
        }
    }
    // Without a class the object itself is taken if it fits, or else its first component that
    // does: `$lamp` in a field for a Light gives the first Light on it.
    if (slash == std::string_view::npos && wanted->cast(object))
        return object;
    // `number` goes down at fitting components alone, because it stands after the casts: with 1,
    // the first is passed over and the second returned.
    for (Component* component : object->Components())
        if (wanted->cast && wanted->cast(component) && number-- == 0)
            return component;
    if (!mayBeMissing)
        AddOnce(errors, node, object->ToString() + " has no " + wanted->name);
    return nullptr;
}

}
