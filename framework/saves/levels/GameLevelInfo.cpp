/*
 * Ties a level to its own document in the save: the accessor is made at first use and kept, while
 * the document is asked for again on each call.
 */
#include "framework/saves/levels/GameLevelInfo.h"

namespace framework {

SavablesRoot& GameLevelInfoBase::Saver()
{
    savablesRoot.Data(LevelSaveData());
    return savablesRoot;
}

SavablesRoot GameLevelInfoBase::SaverIn(const std::shared_ptr<SaveData>& save) const
{
    return SavablesRoot(rootKey, SavableJsonObject<SaveData>(SaveKey(), save).ValueNotNull());
}

std::shared_ptr<SaveData> GameLevelInfoBase::LevelSaveData()
{
    if (!saveDataSaver)
        saveDataSaver.emplace(SaveKey());
    return saveDataSaver->ValueNotNull();
}

}
