#include "framework/saves/SaveFile.h"
#include "framework/saves/engines/HybridSaveEngine.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"

namespace game {

/// Something in the house that stays done when its story is continued, also if the day on which it was
/// reached is left half done, and so is never saved.
class StoryMilestone : public Component
{
public:
    std::string saveKey;
    BoundEvent<> onReached;  ///< Once in a story.
    BoundEvent<> onRecalled; ///< At its start, if it was reached before.

    void Reach()
    {
        if (Flag()->Value())
            return;
        Flag()->Value(true);
        if (HybridSaveEngine::Instance().State() == SaveEngine::StateTypes::Installed)
            SaveFileStorage::Active().Amend([this](const std::shared_ptr<SaveData>& saved) {
                TempGameData::CurrentStory()->SaverIn(saved).GetChildBool(Key())->Value(true);
            });
        onReached.Raise();
    }

    void OnStart() override
    {
        if (Flag()->Value())
            onRecalled.Raise();
    }

private:
    std::string Key() const { return "milestone_" + saveKey; }
    std::shared_ptr<SavableBool> Flag() const
    {
        return TempGameData::CurrentStory()->Saver().GetChildBool(Key());
    }

    DESCRIBE(StoryMilestone, Component, (saveKey, onReached, onRecalled), (Reach))
};

}
