/*
 * Keeps, for each of two body properties, the setters that want the unusual value, and writes the
 * combined result to the body after each change. The static methods find or add the stacker beside
 * the body, the setters update their list, and a stacker whose two lists are empty destroys
 * itself. The body's earlier setting is not remembered: after the last release, rotation is free
 * and gravity is on.
 */
#include "game/common/physics/RigidbodyPropertyStacker.h"

namespace game {

void RigidbodyPropertyStacker::BoolStack::Set(bool value, Ref<EngineObject> setter)
{
    // Removed first, so a setter counts once however often it asks, and one release is enough.
    std::erase_if(setters, [&setter](const Ref<EngineObject>& other) { return Same(other, setter); });
    if (value != defaultValue)
        setters.push_back(setter);
}

void RigidbodyPropertyStacker::SetFreezeRotationFor(Rigidbody* body, bool value, EngineObject* setter)
{
    if (body)
        GetFrom(body)->SetFreezeRotation(value, setter);
}

void RigidbodyPropertyStacker::SetUseGravityFor(Rigidbody* body, bool value, EngineObject* setter)
{
    if (body)
        GetFrom(body)->SetUseGravity(value, setter);
}

RigidbodyPropertyStacker* RigidbodyPropertyStacker::GetFrom(Rigidbody* body)
{
    if (!body) {
        Log::Warning("Rigidbody is missing, cannot get its RigidbodyPropertyStacker.");
        return nullptr;
    }
    // One that goes at the end of the frame would take the wish with it.
    for (Component* component : body->object->Components())
        if (auto* stacker = component->As<RigidbodyPropertyStacker>(); stacker && !stacker->IsDying())
            return stacker;
    return body->object->Add<RigidbodyPropertyStacker>();
}

void RigidbodyPropertyStacker::SetFreezeRotation(bool value, EngineObject* setter)
{
    freezeRotationStack.Set(value, setter);
    // If two setters freeze the body, the first release leaves one in the list and the value stays
    // true. The second release makes it false.
    if (Rigidbody* body = MyRigidbody())
        body->FreezeRotation(freezeRotationStack.Value());
    DestroySelfIfNoPropertyStack();
}

void RigidbodyPropertyStacker::SetUseGravity(bool value, EngineObject* setter)
{
    useGravityStack.Set(value, setter);
    if (Rigidbody* body = MyRigidbody())
        body->UseGravity(useGravityStack.Value());
    DestroySelfIfNoPropertyStack();
}

void RigidbodyPropertyStacker::LogInfo() const
{
    const auto log = [this](const char* name, const BoolStack& stack) {
        Log::Info(this, "{0} = {1}", name, stack.Value());
        for (const Ref<EngineObject>& setter : stack.setters)
            Log::Info(this, "- (Setter) {0} = {1}", setter, stack.Value());
    };
    log("freezeRotationStack", freezeRotationStack);
    log("useGravityStack", useGravityStack);
}

void RigidbodyPropertyStacker::DestroySelfIfNoPropertyStack()
{
    // Both lists must be empty, or the end of one wish would drop those for the other property.
    if (freezeRotationStack.StackCount() == 0 && useGravityStack.StackCount() == 0)
        Destroy(this);
}

}
