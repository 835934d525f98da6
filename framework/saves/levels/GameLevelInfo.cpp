#include "framework/saves/levels/GameLevelInfo.h"

namespace framework {

SavablesRoot& GameLevelInfoBase::Saver()
{
    savablesRoot.Data(LevelSaveData());
    return savablesRoot;
}

std::shared_ptr<SaveData> GameLevelInfoBase::LevelSaveData()
{
    if (!saveDataSaver)
        saveDataSaver.emplace("lv_" + Name());
    return saveDataSaver->ValueNotNull();
}

}
