#pragma once
#include "game/Game.h"

namespace game {

class GameEntity;
class Merchandise;

/// How a save names one prop.
class GameEntityIdentifier
{
public:
    static constexpr int InvalidPropId = 0;

    int pid = InvalidPropId;
    std::string merch;

    GameEntityIdentifier() = default;
    explicit GameEntityIdentifier(const GameEntity* entity) { SetBy(entity); }
    bool operator==(const GameEntityIdentifier&) const = default;

    int PropId() const { return pid; }
    void PropId(int value) { pid = value; }
    const std::string& MerchandiseName() const { return merch; }
    void MerchandiseName(std::string value) { merch = std::move(value); }
    bool PropIdIsValid() const { return pid != InvalidPropId; }

    void SetBy(const GameEntity* entity);
    Merchandise* FindMerchandise() const;
    std::string ToString() const;

    DESCRIBE(GameEntityIdentifier, void, (pid, merch),
        ((int() const)PropId, (void(std::string))MerchandiseName, PropIdIsValid))
};

/// Hands out the ids of props, from a counter that is saved with the current story.
class GameEntityIdentifierManager
{
public:
    /// Gives an id to a prop that can be saved and has none yet.
    static void ValidatePropId(GameEntity* entity);
    static void SetNewPropId(GameEntity* entity);
    static void ResetIdCounterToMaxEntityPropId();
};

}
