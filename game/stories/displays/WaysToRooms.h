#pragma once
#include "game/Game.h"

namespace game {

class ChangeRoomTrigger;
class Room;

/// Knows by which way out of the room he is in he gets to any other, through as few rooms as can be.
class WaysToRooms
{
public:
    /// None to where he is, or to where no door leads.
    const ChangeRoomTrigger* To(const Room* room);

private:
    struct Way
    {
        Ref<Room> room;
        Ref<const ChangeRoomTrigger> exit;
    };

    void Explore();

    Ref<Room> here;
    std::vector<Way> ways;
};

}
