#pragma once
#include "game/Game.h"

namespace game {

class GameEntity;
class GameEntityIdentifier;
class Merchandise;

/// The registry of all props of the house, so that nobody else has to search the scene.
class GameEntityStorage
{
public:
    // Both scan at the first question of a frame, and again after a change of room. What was destroyed since
    // is still listed, as none.
    /// The active ones, then those in rooms that are not shown.
    static const std::vector<Ref<GameEntity>>& All();
    /// Active objects with the tag "Prop", then the players' own entities.
    static const std::vector<Ref<GameEntity>>& ActiveAll();
    /// Has the next question scan, the rooms that are not shown included.
    static void MarkInactiveRoomsDirty();

    // These answer from the last scan, and never scan themselves.
    /// Without a prop id, the first prop of that merchandise.
    static GameEntity* FindByIdentifier(const GameEntityIdentifier& identifier, bool includeInactive);
    static GameEntity* FindByPropId(int propId, bool includeInactive);
    static GameEntity* FindByMerchandiseName(std::string_view name, bool includeInactive);
    static GameEntity* FindByMerchandise(const Merchandise* merchandise, bool includeInactive);
};

}
