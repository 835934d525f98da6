/*
 * Keeps the ConsoleSaveData in use for the whole program, and makes one that stands for no console
 * when none is set.
 */
#include "framework/platforms/ConsoleSaveData.h"
#include "engine/system/Reset.h"

namespace framework {

static std::shared_ptr<ConsoleSaveData> current;
static const ResetAtStart forget{[] { current.reset(); }};

ConsoleSaveData& ConsoleSaveData::Instance()
{
    if (!current)
        current = std::make_shared<ConsoleSaveData>();
    return *current;
}

void ConsoleSaveData::Instance(std::shared_ptr<ConsoleSaveData> console) { current = std::move(console); }

}
