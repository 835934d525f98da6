/*
 * Answers from the plain devices by default, for subclasses to override either call.
 */
#include "engine/ui/events/InputSource.h"
#include "engine/input/Input.h"

namespace engine {

float InputSource::GetAxisRaw(std::string_view name) const { return Input::AxisRaw(name); }
bool InputSource::GetButtonDown(std::string_view name) const { return Input::ButtonDown(name); }

}
