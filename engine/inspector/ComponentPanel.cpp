/*
 * Draws an inspector for one scene object anew in each frame, where asking for a control also
 * answers whether it was used. Show goes through the components, and an unfolded one passes to
 * ShowAll for its fields, read-outs and operations. ShowValue draws one row and comes back to
 * itself through ShowParts for what lies deeper. The path, lengthened and cut back by Step, ties
 * this together: it tells what is unfolded and, with the component's key, which line is written in
 * and where an error belongs. Changes of values go out through Edit.
 */
#include "engine/inspector/ComponentPanel.h"
#include "engine/core/Watch.h"
#include "engine/data/Asset.h"
#include "engine/data/Origins.h"
#include "engine/frame/Activation.h"
#include "engine/inspector/Edit.h"
#include "engine/inspector/Rows.h"
#include "engine/inspector/ValueText.h"

namespace engine {

namespace {

using Kind = ValueType::Kind;

// Longer lists are cut off: of 500 elements, 0 to 199 get rows.
constexpr size_t mostParts = 200;

/// Goes one step further down the path of what is shown while it lives.
class Step
{
public:
    Step(std::string& path, float& inset, std::string_view name)
        : path(path), inset(inset), length(path.size())
    {
        // ShowComponent takes a first step with an empty name, so a field `speed` of a class
        // `Mover` lies at `Mover//speed`.
        path += "/";
        path += name;
        inset += width;
    }
    // Runs when an exception passes through, too. Show sets the path anew for each component but
    // not the inset, so without this later components would stand too far to the right.
    ~Step()
    {
        path.resize(length);
        inset -= width;
    }

private:
    std::string& path;
    float& inset;
    // Cutting back to a length is enough as long as steps end in the reverse order of their
    // beginning.
    size_t length;
    const float width = 10 * Controls::Scale();
};

// What every component has stands in its headline.
bool IsOfEveryComponent(std::string_view name)
{
    return TypeOf<Component>().FindField(name) || TypeOf<Component>().FindProperty(name);
}

// Getters that only read a stored field say nothing new.
bool IsOfField(const TypeInfo& type, std::string_view name)
{
    // A getter `Speed` is looked up as the field `speed`. The cast to unsigned char is needed
    // because tolower is undefined for negative characters.
    std::string field(name);
    field[0] = static_cast<char>(std::tolower(static_cast<unsigned char>(field[0])));
    return type.FindField(field);
}

// The right edge stays: a row 100 wide at 10, inset by 4, becomes 96 wide at 14.
Rect Inset(Rect row, float amount) { return {row.x + amount, row.y, row.width - amount, row.height}; }

// Names stand on the left, values on the right.
Rect ValueArea(Rect row)
{
    // Of a row 300 wide, 126 go to the name and 174 to the value. The pixel taken off the height
    // keeps the values of neighbouring rows apart.
    row = Inset(row, row.width * 0.42f);
    --row.height;
    return row;
}

// Not the setters of what is shown as a value, nor what takes a value that nobody can write.
bool IsCommand(const TypeInfo& type, const Operation& operation)
{
    // ShowOperations walks the base types as well, so a name can turn up twice without an
    // argument. Only the one that a lookup from the actual type finds gets a button. OnEdited gets
    // none, as Edit calls it after a change.
    const std::string_view name = operation.name;
    if (!operation.argument)
        return name != "OnEdited" && type.FindOperation(name, nullptr) == &operation;
    return ValueText::CanRead(*operation.argument) && !type.FindProperty(name) && !IsOfField(type, name);
}

// An empty list, a null shared record or an event without calls has nothing to unfold and is shown
// as a plain line. Enumerations are decided in ShowValue, since they depend on whether the value
// can be written.
bool HasParts(const ValueType& type, void* value)
{
    switch (type.kind) {
    case Kind::Record:
        return !type.Type().fields.empty();
    case Kind::SharedRecord:
        return type.at(value, 0);
    case Kind::List:
        return type.count(value) > 0;
    case Kind::Event:
        return !static_cast<const BoundEventBase*>(value)->calls.empty();
    default:
        return false;
    }
}

/// What has fields and commands of its own.
Asset* AssetBehind(const ValueType& type, const void* value)
{
    // Null for other kinds, for a reference that leads to nothing and for objects that aren't
    // assets. Callers use the result as their test.
    if (type.kind != ValueType::Kind::Reference)
        return nullptr;
    EngineObject* thing = ObjectOf(*static_cast<const RefBase*>(value), type.Type());
    return thing ? thing->As<Asset>() : nullptr;
}

// A reference to a component leads to the object that carries it, since the panel shows whole
// objects.
SceneObject* ObjectBehind(const ValueType& type, const void* value)
{
    EngineObject* thing = nullptr;
    if (type.kind == Kind::Reference)
        thing = ObjectOf(*static_cast<const RefBase*>(value), type.Type());
    else if (type.kind == Kind::AnyReference)
        thing = static_cast<const AnyRef*>(value)->Object();
    if (!thing)
        return nullptr;
    const Component* component = thing->As<Component>();
    return component ? component->object : thing->As<SceneObject>();
}

}

SceneObject* ComponentPanel::Show(Rect place, SceneObject& picked)
{
    // Another object starts from its first row again, while the same one keeps its place.
    if (std::exchange(object, picked.Key()) != picked.Key())
        firstRow = 0;
    clicked = nullptr;
    Rows rows(place, firstRow);
    ShowObject(rows, picked);
    const std::vector<Component*>& components = picked.Components();
    for (size_t i = 0; i < components.size(); ++i) { // A button may add others.
        component = components[i]->Key();
        // Paths begin with the class and not with the object, so what is unfolded stays unfolded
        // when another object with that class is picked. Two components of one class also fold
        // together.
        path = components[i]->Type().name;
        // Caught for each component, so that those after a failing one still get their rows.
        try {
            ShowComponent(rows, *components[i]);
        } catch (const std::exception& error) { // Not every value can be told at any time.
            if (auto place = rows.Next())
                Controls::Text(*place, error.what(), Controls::wrong);
        }
    }
    // The height is known only after the last row, so the ground is asked for last.
    const float gap = 4 * Controls::Scale();
    Controls::Ground({place.x - gap, place.y - gap, place.width + 2 * gap, rows.End() + 2 * gap});
    return clicked;
}

void ComponentPanel::ShowObject(Rows& rows, SceneObject& object)
{
    const float switchWidth = 34 * Controls::Scale();
    if (auto place = rows.Next()) {
        Controls::Text(*place, object.Name(), Controls::accent);
        if (Controls::Button(
                {place->x + place->width - switchWidth, place->y, switchWidth, place->height - 1},
                object.Active() ? "on" : "off", object.Active()))
            object.Active(!object.Active());
    }
    for (const std::string& line : Origins::Of(object))
        if (auto place = rows.Next())
            Controls::Text(*place, line, Controls::faint);
}

bool ComponentPanel::ShowFold(Rect place, std::string_view text)
{
    // Read before the click is handled, so the mark and the result tell the state before it.
    // ShowComponent follows the result and unfolds a frame later; ShowValue asks the set again and
    // shows the parts at once.
    const bool isUnfolded = unfolded.contains(path);
    if (Controls::IsOver(place))
        Controls::Fill(place, Controls::faint.WithAlpha(0.1f));
    const float mark = 12 * Controls::Scale();
    Controls::Text({place.x, place.y, mark, place.height}, isUnfolded ? "−" : "+", Controls::faint);
    Controls::Text({place.x + mark, place.y, place.width - mark, place.height}, text);
    // The casts give both branches one type, as erase and insert return different ones.
    if (Controls::IsClicked(place))
        isUnfolded ? (void)unfolded.erase(path) : (void)unfolded.insert(path);
    return isUnfolded;
}

void ComponentPanel::ShowComponent(Rows& rows, Component& component)
{
    const TypeInfo& type = component.Type();
    // Asked here already, because a headline may get no place while its contents still have to be
    // walked.
    bool isUnfolded = unfolded.contains(path);
    if (auto place = rows.Next()) {
        const float switchWidth = 34 * Controls::Scale();
        Controls::Fill(
            {place->x, place->y, place->width, place->height - 1}, Controls::faint.WithAlpha(0.08f));
        const Rect onOff{place->x + place->width - switchWidth, place->y, switchWidth, place->height - 1};
        if (type.isBehaviour &&
            Controls::Button(onOff, component.Enabled() ? "on" : "off", component.Enabled()))
            component.Enabled(!component.Enabled());
        // The fold leaves out the strip of the switch, so a click there can't unfold as well.
        isUnfolded = ShowFold({place->x, place->y, place->width - switchWidth, place->height}, type.name);
    }
    if (!isUnfolded)
        return;
    const Step step(path, inset, "");
    if (const std::vector<std::string> lines = Origins::Of(component); !lines.empty())
        if (auto place = rows.Next())
            Controls::Text(Inset(*place, inset), lines.front(), Controls::faint);
    ShowAll(rows, component);
}

// Also reached from ShowValue for an opened asset, whose fields then lie below the path of the
// reference. Assets that refer to each other don't loop, as each level deeper needs a longer path
// that has been unfolded itself.
void ComponentPanel::ShowAll(Rows& rows, EngineObject& thing)
{
    ShowFields(rows, thing);
    ShowReadOuts(rows, thing, thing.Type());
    ShowOperations(rows, thing);
}

void ComponentPanel::ShowFields(Rows& rows, EngineObject& thing)
{
    for (const Field& field : thing.Type().fields) {
        if (IsOfEveryComponent(field.name))
            continue;
        Edit edit(thing, field);
        ShowValue(rows, edit, field.name, edit.Type(), edit.Value());
    }
}

void ComponentPanel::ShowReadOuts(Rows& rows, EngineObject& thing, const TypeInfo& type, const void* record)
{
    for (const Property& property : type.properties) {
        if (&property != type.FindProperty(property.name) || IsOfEveryComponent(property.name) ||
            IsOfField(type, property.name))
            continue;
        Edit edit(thing, property, record);
        // A getter that threw leaves no value, and its row is left out for this frame.
        if (edit.Value())
            ShowValue(rows, edit, property.name, edit.Type(), edit.Value());
    }
}

void ComponentPanel::ShowValue(
    Rows& rows, Edit& edit, std::string_view name, const ValueType& type, void* value)
{
    // Lives until the end of the method, so the error, the fold and the parts below all go by this
    // value's path.
    const Step step(path, inset, name);
    const bool hasParts = HasParts(type, value) || (type.kind == Kind::Enumeration && edit.CanWrite(value));
    if (auto place = rows.Next()) {
        const Rect area = ValueArea(*place);
        // With a row 300 wide at 0 and an inset of 20, the label runs from 20 to 126. Deeper
        // levels leave less for the name.
        const Rect label{place->x + inset, place->y, area.x - place->x - inset, place->height};
        // A name that is too long is read whole where it is pointed at, in place of the value.
        const bool isWhole = Controls::IsOver(label) && Controls::WidthOf(name) > label.width;
        Controls::Text({label.x, label.y, isWhole ? place->width - inset : label.width, label.height}, name,
            edit.CanWrite(value) ? Controls::text : Controls::faint);
        // While the name covers the row, neither fold nor line is asked for, so the hidden value
        // takes no clicks.
        if (hasParts && !isWhole)
            ShowFold(area, ValueText::Short(type, value));
        else if (!isWhole)
            ShowLine(edit, type, value, area);
    }
    // Asked for even if the value's row got no place, and before the parts, so the message stands
    // right below its value.
    ShowWrong(rows);
    if (hasParts && unfolded.contains(path))
        ShowParts(rows, edit, type, value);
    else if (Asset* asset = AssetBehind(type, value); asset && unfolded.contains(path))
        ShowAll(rows, *asset);
}

void ComponentPanel::ShowLine(Edit& edit, const ValueType& type, void* value, Rect place)
{
    // Buttons are cut off the right end one after another. At scale 1 each takes 34 and a gap of
    // 2, so 174 leaves 138 for what follows.
    if (SceneObject* object = ObjectBehind(type, value)) {
        const float width = 34 * Controls::Scale();
        if (Controls::Button({place.x + place.width - width, place.y, width, place.height}, "go"))
            clicked = object;
        place.width -= width + 2;
    }
    // HasParts is false for references, so this button does the folding for assets.
    if (AssetBehind(type, value)) {
        const float width = 34 * Controls::Scale();
        const bool isOpen = unfolded.contains(path);
        if (Controls::Button({place.x + place.width - width, place.y, width, place.height}, "open", isOpen))
            isOpen ? (void)unfolded.erase(path) : (void)unfolded.insert(path);
        place.width -= width + 2;
    }
    if (!edit.CanWrite(value) || !ValueText::CanRead(type)) {
        // As far in as the lines that can be written in.
        Controls::Text(Inset(place, 4 * Controls::Scale()), ValueText::Short(type, value));
        return;
    }
    // Needs no text: a press writes the opposite at once.
    if (type.kind == Kind::Bool) {
        const bool isOn = *static_cast<const bool*>(value), isOther = !isOn;
        if (Controls::Button(
                {place.x, place.y, 46 * Controls::Scale(), place.height}, isOn ? "true" : "false", isOn))
            edit.Write(type, value, &isOther);
        return;
    }
    // The short text is what is shown; the exact one is fetched only when writing begins, so that
    // no digits are lost by opening a line.
    std::string text = ValueText::Short(type, value);
    if (!Controls::Line(place, Id(), text, [&] { return ValueText::Exact(type, value); }))
        return;
    // The text is read into an argument first. Only if that leaves no error does Write touch the
    // value.
    Argument written(type, value);
    wrong = ValueText::Read(type, written.Value(), text);
    wrongId = Id();
    if (wrong.empty())
        edit.Write(type, value, written.Value());
}

void ComponentPanel::ShowWrong(Rows& rows)
{
    // There is one message for the whole panel, so each row compares ids to find out whether it is
    // meant.
    if (wrong.empty() || wrongId != Id())
        return;
    if (auto place = rows.Next())
        Controls::Text(Inset(*place, inset), wrong, Controls::wrong);
}

void ComponentPanel::ShowParts(Rows& rows, Edit& edit, const ValueType& type, void* value)
{
    switch (type.kind) {
    case Kind::Enumeration:
        return ShowChoices(rows, edit, type, value);
    case Kind::Event:
        return ShowCalls(rows, *static_cast<const BoundEventBase*>(value));
    case Kind::Record:
        return ShowRecord(rows, edit, type.Type(), value);
    case Kind::SharedRecord:
        // The record may be of a derived type, so its exact type is asked for and not the declared
        // one.
        if (void* record = type.at(value, 0))
            ShowRecord(rows, edit, type.Type().Exact(record), record);
        return;
    default:
        // The count is asked again in each round, since a write in an earlier element may have
        // changed the list.
        for (size_t i = 0; i < std::min(type.count(value), mostParts); ++i)
            ShowValue(rows, edit, ToText(i), *type.element, type.at(value, i));
    }
}

void ComponentPanel::ShowRecord(Rows& rows, Edit& edit, const TypeInfo& type, void* record)
{
    // Between Enter and Leave the edit knows this record, so a write to one of its fields lets the
    // record correct itself before its owner does.
    edit.Enter(type, record);
    for (const Field& field : type.fields)
        ShowValue(rows, edit, field.name, *field.value, field.In(record));
    edit.Leave();
    ShowReadOuts(rows, edit.Owner(), type, record);
}

void ComponentPanel::ShowChoices(Rows& rows, Edit& edit, const ValueType& type, void* value)
{
    for (const EnumInfo::Value& choice : type.enumeration().values) {
        const auto place = rows.Next();
        if (!place)
            continue;
        if (Controls::Button(ValueArea(*place), choice.name, choice.value == *static_cast<const int*>(value)))
        {
            // The path is still that of the enumeration, so erasing it folds the choices up once
            // one is taken.
            edit.Write(type, value, &choice.value);
            unfolded.erase(path);
            return;
        }
    }
}

void ComponentPanel::ShowCalls(Rows& rows, const BoundEventBase& event)
{
    for (const BoundCall& call : event.calls) {
        const auto place = rows.Next();
        if (!place)
            continue;
        // A call may lack an operation, and a constant without a type means that there is none to
        // show.
        std::string text =
            ToText(call.target.Get()) + "  " + std::string(call.operation ? call.operation->name : "");
        if (call.constant.Type())
            text += " " + ValueText::Short(*call.constant.Type(), call.constant.Value());
        Controls::Text(Inset(*place, inset), text, Controls::faint);
    }
}

void ComponentPanel::ShowOperations(Rows& rows, EngineObject& thing)
{
    const TypeInfo& type = thing.Type();
    // Goes from the actual type towards its bases and stops at Component, whose own operations
    // would repeat for each component.
    for (const TypeInfo* owner = &type; owner && owner != &TypeOf<Component>(); owner = owner->base)
        for (const Operation& operation : owner->operations) {
            const std::string_view name = operation.name;
            if (!IsCommand(type, operation))
                continue;
            const Step step(path, inset, name);
            if (const auto place = rows.Next()) {
                // With an argument, the button and its line share the row: 180 usable pixels give
                // a button of 88, a gap of 2 and a line of 90.
                const float width = place->width - inset, half = operation.argument ? width * 0.5f : width;
                const Rect button{place->x + inset, place->y, half - 2, place->height - 1};
                // The result is ignored, so Return only ends the writing. The text is kept under
                // this id until the button is pressed, where Press finds it by the same path.
                if (operation.argument)
                    Controls::Line({button.x + half, button.y, half, button.height}, Id(), arguments[Id()]);
                if (Controls::Button(button, name))
                    Press(thing, operation);
            }
            ShowWrong(rows);
        }
}

void ComponentPanel::Press(EngineObject& thing, const Operation& operation)
{
    Argument argument;
    // An older error has to go first, or an operation without an argument would never pass the
    // test below.
    wrong.clear();
    if (operation.argument) {
        argument = Argument(*operation.argument);
        wrong = ValueText::Read(*operation.argument, argument.Value(), arguments[Id()]);
        wrongId = Id();
    }
    if (wrong.empty())
        Edit::Try(thing, [&] { operation.call(&thing, argument.Value()); });
}

}
