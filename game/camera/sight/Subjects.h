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
    Rect open;                           ///< Of the screen, in which a close-up shows the room.

    bool IsHeMeant() const;
    /// By a close-up, be it only as he has hung it in a frame or on another fixture that is.
    bool IsShown(GameEntity& one) const;
    bool IsPlayersOwnView() const { return shown.empty(); }
    static bool IsResult();
    /// By the card in play, or by the words of a result.
    static bool IsWanted(const GameEntity& thing);

private:
    /// Says whether a close-up leaves him out.
    bool FindShown();
    void FindFaces(bool isWithoutHim);
    void FindThings();
};

}
