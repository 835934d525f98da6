/*
 * Ties a component to its object and hands the rest on: names go to the object, switching to
 * `Activation`, routines and delayed calls to `Routines`. The object is taken from
 * `SceneObject::attaching`, which must be set before the constructor runs, as the transform is
 * read through it.
 */
#include "engine/core/Component.h"
#include "engine/core/Transform.h"
#include "engine/frame/Activation.h"
#include "engine/frame/Routines.h"

namespace engine {

// The object doesn't know its transform yet while that is being made, nor is it one yet, so its address must
// do.
Component::Component()
    : object(SceneObject::attaching),
      transform(Type().Is(TypeOf<Transform>()) ? reinterpret_cast<Transform*>(this) : object->transform)
{}
Component::~Component() = default;

const std::string& Component::Name() const { return object->Name(); }
void Component::Name(std::string value) { object->Name(std::move(value)); }

void Component::Enabled(bool value)
{
    if (enabled == value)
        return;
    enabled = value;
    // Told after the flag has changed, and only on a real change, so setting the same value twice
    // brings no second notice.
    Activation::EnabledChanged(*this);
}

RoutineHandle Component::StartRoutine(const char* name, Routine routine)
{
    return Routines::Start(*this, name, std::move(routine));
}

RoutineHandle Component::RestartRoutine(const char* name, Routine routine)
{
    Routines::Stop(*this, name);
    return Routines::Start(*this, name, std::move(routine));
}

void Component::StopRoutine(std::string_view name) { Routines::Stop(*this, name); }
void Component::StopRoutines() { Routines::StopAll(*this); }
bool Component::IsRunning(std::string_view name) const { return Routines::IsRunning(*this, name); }

void Component::CallLater(std::string_view operation, float seconds)
{
    // The last argument tells a single call from one that repeats.
    Routines::CallLater(*this, operation, seconds, false);
}

void Component::CallEvery(std::string_view operation, float interval)
{
    Routines::CancelCalls(*this, operation);
    Routines::CallLater(*this, operation, interval, true);
}

void Component::CancelCalls(std::string_view operation) { Routines::CancelCalls(*this, operation); }

}
