#pragma once
#include "game/flow/GameDirector.h"
#include <set>

namespace game {

class GameEntity;
class StoryMissionDesign;

/// Keeps the books of a house: what stands where, and what the player owns. Whatever comes, goes, moves or is
/// paid without a reason is a complaint, and so is whatever a save has lost, lies in the floor or hangs in
/// mid-air.
class Housekeeper
{
public:
    /// After every frame, in whatever scene.
    void Look();
    /// Those since the last question, a line for each.
    std::string Complaints() { return std::exchange(complaints, {}); }

private:
    using Phase = GameDirectorStateType;
    struct Thing
    {
        std::string name, room;
        Vec3 place;
        float scale = 1;
        bool isRestless = false, mayGo = false;
        Vec3 rest;             ///< Where it lay when the room had come to rest.
        bool isHeld = false;   ///< By the one who furnishes, or it stands on what is.
        bool isAstray = false; ///< In the floor or in mid-air, at the last look.
    };
    using Things = std::map<Ref<GameEntity>, Thing, Ref<GameEntity>::Order>;

    /// What he has bought counts with its price, so that buying changes nothing.
    struct Purse
    {
        int time = 0, goal = 0, energy = 0, creativity = 0;
        int props = 0; ///< In dream coins.

        static Purse Now();
        static Purse OfNewGame();
        Purse After(const StoryMissionDesign& card) const;
        bool operator==(const Purse&) const = default;
        std::string ToString() const;
    };
    /// As it was saved. The props go by their ids.
    struct Standing
    {
        Purse purse;
        std::map<int, Thing> things;
    };

    void Enter();
    void Save();
    void CompareWithSave(const Standing& saved);
    void CheckThings();
    void CheckThatAllStand();
    static bool IsAt(const Thing& thing, const Thing& before, float within);
    bool IsPlaying() const;
    bool MayVanish(const Thing& thing) const;
    Purse Due(const Purse& now) const;
    void CheckPurse(Phase next);
    void Complain(const std::string& what);
    static Things Find();

    std::map<std::string, Standing> saves; ///< By scene.
    std::string complaints;

    // Of this visit.
    bool isVisiting = false;
    EventToken savings, placings;
    Phase phase{};
    Things things;
    std::string shownRoom;
    Things pickedFrom; ///< The house as it was then, while a prop is held.
    float calmAt = 0;  ///< Until then things may still fall and roll.
    std::set<Ref<GameEntity>, Ref<GameEntity>::Order> hung; ///< As he found the room.
    std::string lookedRoom;
    float nextLook = 0;
    bool isPutDown = false, isBinning = false;
    Purse purse;
    int bought = 0, delivered = 0;
};

}
