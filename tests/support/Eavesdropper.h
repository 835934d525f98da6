/*
 * Gathers the values of events in one static string, separated by spaces, which outlives the
 * component until a test clears it.
 */
#pragma once
#include "engine/core/Component.h"
#include "engine/text/Format.h"

/// Writes down what bound events tell it; numbers to two places.
class Eavesdropper : public engine::Component
{
public:
    static inline std::string heard;

    void Hear(const std::string& word) { heard += (heard.empty() ? "" : " ") + word; }
    void Hear(float value) { Hear(engine::Strings::Format("{0}", engine::Round(value * 100) / 100 + 0.0f)); }
    void Hear(int value) { Hear(std::to_string(value)); }
    // Without std::string the literal would convert to bool and call this overload again.
    void Hear(bool value) { Hear(std::string(value ? "yes" : "no")); }

    DESCRIBE(Eavesdropper, engine::Component, (),
        ((void(const std::string&))Hear, (void(float))Hear, (void(int))Hear, (void(bool))Hear))
};
