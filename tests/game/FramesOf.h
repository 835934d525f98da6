#pragma once
#include "engine/system/StartUp.h"

/// A headless start with frames of that length.
inline engine::StartUp FramesOf(double seconds)
{
    engine::StartUp startUp = engine::StartUp::Headless();
    startUp.frameDelta = seconds;
    return startUp;
}
