#pragma once
#include "engine/rendering/Camera.h"
#include "game/stories/actings/StoryMissionActingsController.h"

namespace game {

class GameEntity;

/// Looks on while the result of a card is shown: at its photo, and at each close-up of what came of it.
class ResultCritic
{
public:
    ResultCritic();

    /// Once in each frame; true in the one in which a close-up has come to rest.
    bool Watch();
    /// Once a page is being read: its free part is to show what was changed last, or else his face or what
    /// the card is about.
    void JudgeSubject();
    /// What a player would not see, or not understand.
    const std::string& Complaints() const { return complaints; }

private:
    void JudgePhoto();
    /// Rather than hide what the close-up is about.
    bool ShowsProp() const;
    std::string CloseUpFault() const;

    EventToken listening;
    std::optional<Ref<GameEntity>> deed;  ///< What the latest close-up is about.
    std::vector<Ref<GameEntity>> changed; ///< By this result, such as what has grown.
    int frames = 0, framesSinceDeed = 0;
    Vec3 lens; ///< Where the camera was in the last frame.
    std::string complaints;
};

}
