#pragma once
#include "game/Game.h"

namespace game {

/// What a developer wants to try without playing his way there. Nothing in the content needs a change for it.
struct Trial
{
    std::string card;               ///< With it each story's scene begins.
    std::string room;               ///< He begins there.
    std::vector<std::string> goods; ///< Lie in front in the shops that sell them.

    bool IsEmpty() const { return card.empty() && room.empty() && goods.empty(); }
    /// Holds from the next scene on. Gives what is wrong, or nothing.
    std::string Begin() const;

    /// For the rooms' controller; empty without a trial.
    static inline std::string firstRoom;
};

}
