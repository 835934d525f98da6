// Lets assets name platforms and the player's folders.
#pragma once
#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "framework/Framework.h"

namespace engine {

DESCRIBE_ENUM(Platform, Linux, Windows, MacOS, Android, IOS, PS4, PS5, Switch, Xbox, Web)
DESCRIBE_ENUM(SpecialFolder, Documents, Desktop, Pictures, Music, Videos, ApplicationData, Home)

}
