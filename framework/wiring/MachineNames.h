// Lets assets and logs name what the game runs on.
#pragma once
#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "framework/Framework.h"

namespace engine {

// Described in the enums' own namespace, because a call such as DescribeEnum in MessageName gets a
// pointer to the enum and finds its function through the namespace of that type.
DESCRIBE_ENUM(DeviceKind, Unknown, Handheld, Console, Desktop)
DESCRIBE_ENUM(Platform, Linux, Windows, MacOS, Android, IOS, PS4, PS5, Switch, Xbox, Web)
DESCRIBE_ENUM(SpecialFolder, Documents, Desktop, Pictures, Music, Videos, ApplicationData, Home)
DESCRIBE_ENUM(SystemLanguage, English, Arabic, Chinese, ChineseSimplified, ChineseTraditional, Danish, Dutch,
    Finnish, French, German, Italian, Japanese, Korean, Norwegian, Polish, Portuguese, Russian, Spanish,
    Turkish)

}
