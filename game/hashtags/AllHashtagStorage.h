#pragma once
#include "game/Game.h"

namespace game {

class Hashtag;
class IdHashtagResources;

/// Finds a hashtag by the name under which it is saved.
class AllHashtagStorage
{
public:
    /// None in a scene without resources.
    static IdHashtagResources* SharedIdHashtagResources();
    /// Among those of the whole game, then among the current story's own; else none, with a warning.
    static Hashtag* FindByName(const std::string& name);
};

}
