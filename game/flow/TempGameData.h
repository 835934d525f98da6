#pragma once
#include "game/Game.h"

namespace game {

class Story;

/// Holds the story that is being played, from one scene to the next.
class TempGameData
{
public:
    /// Never none: while none was chosen it is that of the scene's resources, or else an empty one.
    static Story* CurrentStory();
    static void CurrentStory(Story* value);
};

}
