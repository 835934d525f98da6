#pragma once
#include "engine/input/InputScript.h"
#include <gtest/gtest.h>

/// From the next frame on, which is frame 1, these steps of an input script stand in for the devices.
inline void PlayInput(std::string_view steps)
{
    engine::FileErrors errors("script.yaml");
    engine::InputScript script = engine::InputScript::Read(steps, errors);
    ASSERT_EQ(errors.Messages(), std::vector<std::string>());
    engine::InputScript::Play(std::move(script));
}
