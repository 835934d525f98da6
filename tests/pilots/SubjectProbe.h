#pragma once
#include "game/Game.h"

namespace game {

class GameEntity;

/// Says how much of his face and of the things that a result is about is really seen on the finished picture,
/// with all that is drawn and written over them; and how far from a thing the tail of its words ends.
class SubjectProbe
{
public:
    static std::string Tell();
};

}
