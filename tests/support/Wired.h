// For components that only scenes name: a test wires their events, calls them by name and reads what they
// say.
#pragma once
#include "engine/core/Send.h"
#include "framework/values/NumberBehaviour.h"
#include "framework/wiring/switches/SwitchCondition.h"
#include "tests/support/Eavesdropper.h"
#include "tests/support/TestGame.h"

/// The objects of a scene, in which `onOpen: @open` says "open" and `onChange: @value` what the event
/// carries.
inline std::string Wired(std::string objects)
{
    Eavesdropper::heard.clear();
    for (size_t at; (at = objects.find('@')) != std::string::npos;) {
        const size_t end = objects.find_first_of(",}\n", at);
        const std::string word = objects.substr(at + 1, end - at - 1);
        objects.replace(at, end - at,
            "[{target: $eavesdropper/Eavesdropper, call: Hear, " +
                (word == "value" ? "pass: true" : "value: '" + word + "'") + "}]");
    }
    return "- {name: Eavesdropper, id: eavesdropper, components: [Eavesdropper]}\n" + objects;
}

/// Since it was last asked.
inline std::string Overheard() { return std::exchange(Eavesdropper::heard, {}); }

/// Calls an operation on the object of that name, as a scene would.
template<class... Argument>
void Order(std::string_view name, std::string_view operation, const Argument&... argument)
{
    engine::Send(TestGame::Find(name), operation, argument..., engine::Reach::Object, true);
}

inline float NumberOn(std::string_view name)
{
    return TestGame::Get<framework::NumberBehaviour>(name)->ValueAsFloat();
}

inline bool IsMetOn(std::string_view name)
{
    return TestGame::Get<framework::SwitchCondition>(name)->HasMetCondition();
}
