#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"

namespace game {

/// Something in the house that stays done when its story is continued. It is saved with the next phase.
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
        onReached.Raise();
    }

    void OnStart() override
    {
        if (Flag()->Value())
            onRecalled.Raise();
    }

private:
    std::shared_ptr<SavableBool> Flag() const
    {
        return TempGameData::CurrentStory()->Saver().GetChildBool("milestone_" + saveKey);
    }

    DESCRIBE(StoryMilestone, Component, (saveKey, onReached, onRecalled), (Reach))
};

}
