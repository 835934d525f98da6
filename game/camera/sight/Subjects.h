#pragma once
#include "game/camera/sight/MustSee.h"

namespace game {

/// What a view is about: one sees it whole, though something stands before it.
class Subjects
{
public:
    void Find();

    std::vector<MustSee> faces; ///< His is the first. While a role is cast, it is what is pointed at.
    std::vector<Ref<GameEntity>> things; ///< He holds them, or in play the card is about them.
    std::vector<GameEntity*> shown;      ///< By a close-up; none in the player's own view.

    bool IsHeMeant() const;
    /// By a close-up.
    bool IsShown(const GameEntity& one) const;
    bool IsPlayersOwnView() const { return shown.empty(); }
    /// By the card in play, or by the words of a result.
    static bool IsWanted(const GameEntity& thing);

private:
    /// Says whether a close-up leaves him out.
    bool FindShown();
    void FindFaces(bool isWithoutHim);
    void FindThings();
};

}
