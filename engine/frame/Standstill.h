#pragma once

namespace engine {

/// While it is on, frames only show the picture anew: no time goes by, and no component runs.
struct Standstill
{
    static inline bool isOn = false;
};

}
