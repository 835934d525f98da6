#pragma once
#include "framework/saves/SavablesRoot.h"
#include "game/Game.h"

namespace game {

/// A prop's own save document. Whoever saves the prop keeps the very document, and gives it back before the
/// prop initialises.
class GameEntityDataSaver
{
public:
    SavablesRoot& Root() { return root; }
    /// The same as `Root().Data()`.
    const std::shared_ptr<SaveData>& Data() const { return root.Data(); }
    /// None is ignored.
    void SetSaveData(std::shared_ptr<SaveData> saveData)
    {
        if (saveData)
            root.Data(std::move(saveData));
    }
    std::string ToString() const { return "GameEntityDataSaver: saveData = " + Data()->ToString(); }

private:
    SavablesRoot root{"", std::make_shared<SaveData>()};
};

}
