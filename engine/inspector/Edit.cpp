/*
 * Carries a change from the inspector to a field or read-out and lets the changed things correct
 * themselves. An Edit is bound to one value of its owner and remembers the records entered on the
 * way to a part. Write assigns or calls a setter, then corrects the records and the owner, all
 * within Try, so that an exception doesn't reach the panel.
 */
#include "engine/inspector/Edit.h"
#include "engine/frame/Activation.h"

namespace engine {

// The setter's initialiser reads the type, so the type has to be declared before it in the class.
Edit::Edit(EngineObject& owner, const Field& field)
    : owner(owner),
      type(field.value),
      setter(SetterOf(owner.Type(), field.name, *type)),
      value(field.In(static_cast<void*>(&owner)))
{}

Edit::Edit(EngineObject& owner, const Property& property, const void* record)
    : owner(owner),
      type(property.value),
      setter(record ? nullptr : SetterOf(owner.Type(), property.name, *type)),
      read(*type),
      isReadOut(true)
{
    // Many can't be told before the component has begun, which is nothing to report in every frame.
    try {
        // The getter fills storage of this Edit, so the value points there and not into the owner.
        property.read(record ? record : &owner, read.Value());
        value = read.Value();
    } catch (const std::exception&) {
    }
}

// `fieldOfView` is written through `FieldOfView(float)`, so that the component hears of it.
const Operation* Edit::SetterOf(const TypeInfo& type, std::string_view name, const ValueType& value)
{
    std::string operation(name);
    operation[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(operation[0])));
    // The nearest type wins, and the argument's type must be the very same description, so other
    // overloads are passed over.
    for (const TypeInfo* owner = &type; owner; owner = owner->base)
        for (const Operation& candidate : owner->operations)
            if (candidate.name == operation && candidate.argument == &value)
                return &candidate;
    return nullptr;
}

void Edit::Write(const ValueType& part, void* place, const void* newValue)
{
    Try(owner, [&] {
        if (place == value && setter)
            setter->call(&owner, const_cast<void*>(newValue));
        else
            part.assign(place, newValue);
        // Goes from the innermost record outwards, with the owner last, so each corrects itself
        // over parts already corrected. Two records are visited as 1, then 0.
        for (size_t i = records.size(); i-- > 0;)
            Correct(*records[i].type, records[i].place);
        Correct(owner.Type(), &owner);
    });
}

void Edit::Try(EngineObject& owner, const std::function<void()>& change)
{
    if (auto* component = owner.As<Component>())
        return Guarded(*component, [&](Component&) { change(); });
    try {
        change();
    } catch (...) {
        Log::CaughtException(&owner);
    }
}

// Both steps are optional, and OnEdited comes after afterDeserialize, so it sees what that has
// rebuilt.
void Edit::Correct(const TypeInfo& type, void* thing)
{
    if (type.afterDeserialize)
        type.afterDeserialize(thing);
    if (const Operation* corrects = type.FindOperation("OnEdited", nullptr))
        corrects->call(thing, nullptr);
}

}
