#pragma once
#include "engine/types/BoundEvent.h"

namespace engine {

class Component;

/// A described value of a component, and how a new one reaches it. A class that has an operation `OnEdited`
/// is told after a change by hand, and corrects what doesn't fit together; records are told before what holds
/// them.
class Edit
{
public:
    Edit(EngineObject& owner, const Field& field);
    /// A read-out. It can be written if there is an operation of its name that takes it, but not that of a
    /// record in the component.
    Edit(EngineObject& owner, const Property& property, const void* record = nullptr);

    EngineObject& Owner() const { return owner; }
    const ValueType& Type() const { return *type; }
    /// None if reading it failed.
    void* Value() const { return value; }
    /// Of a read-out only the whole value can be written, and not its parts.
    bool CanWrite(const void* place) const { return !isReadOut || (setter && place == value); }

    /// While the parts of a record are shown.
    void Enter(const TypeInfo& type, void* record) { records.push_back({&type, record}); }
    void Leave() { records.pop_back(); }

    /// What goes wrong is logged, and the game goes on.
    static void Try(EngineObject& owner, const std::function<void()>& change);
    /// Writes the value at that place, which is the whole one or a part of it.
    void Write(const ValueType& part, void* place, const void* newValue);

private:
    struct Record
    {
        const TypeInfo* type;
        void* place;
    };
    static const Operation* SetterOf(const TypeInfo& type, std::string_view name, const ValueType& value);
    static void Correct(const TypeInfo& type, void* thing);

    EngineObject& owner;
    const ValueType* type;
    const Operation* setter;
    Argument read;
    void* value = nullptr;
    bool isReadOut = false;
    std::vector<Record> records;
};

}
