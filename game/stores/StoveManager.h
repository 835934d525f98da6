#pragma once
#include "game/stores/PlatformService.h"

namespace game {

/// Toolbox: What the Stove store is started with, in a build that has it.
class StoveManager : public Component
{
public:
    std::string appKey, gameId;
    int logLevel = 2; ///< 1 nothing, 2 errors, 3 news, 4 all.

    static bool HasInitialized() { return false; }
    static std::string AppSecret() { return SecretFromEnvironment("QUILLMOOR_STOVE_APP_SECRET"); }

    DESCRIBE(StoveManager, Component, (appKey, gameId, logLevel))
};

}
