#pragma once
#include "engine/system/Device.h"

namespace framework {

/// The language of the device, for platforms that report it in a way of their own. None of ours does.
class CrossPlatformSystemLanguage
{
public:
    static engine::SystemLanguage Current() { return engine::Device::Language(); }
};

}
