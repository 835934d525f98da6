/*
 * Gathers the components within reach of an object and calls the named operation on each that has
 * one, logging what they throw.
 */
#include "engine/core/Send.h"

namespace engine {

void SendValue(SceneObject* object, std::string_view operation, const ValueType* type, const void* value,
    Reach reach, bool isRequired)
{
    if (!object)
        return;
    // Listed first, as what is called may change the tree.
    std::vector<Component*> reached;
    if (reach == Reach::Below)
        reached = object->GetAllBelow<Component>();
    else
        for (SceneObject* place = object; place; place = reach == Reach::Above ? place->Parent() : nullptr)
            reached.insert(reached.end(), place->Components().begin(), place->Components().end());

    bool isAnswered = false;
    for (Component* component : reached) {
        // A component called earlier may have destroyed this one.
        if (!component->IsAlive())
            continue;
        // An operation that takes the argument is preferred. Failing that, one found without an
        // argument type will do, and the value is dropped if it takes none.
        const Operation* found = component->Type().FindOperation(operation, type, value);
        if (!found && type)
            found = component->Type().FindOperation(operation, nullptr);
        if (!found)
            continue;
        // Counts even if the call then throws.
        isAnswered = true;
        try {
            Call(*component, *found, found->argument ? type : nullptr, value);
        } catch (...) {
            Log::CaughtException(component);
        }
    }
    if (!isAnswered && isRequired)
        Log::Error(object, "nobody answers to {0}", operation);
}

}
