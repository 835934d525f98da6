/*
 * Searches outward from the current room, nearest rooms first, and keeps for each room the door of
 * the current room that the way there begins with; the search is repeated only when he has changed
 * rooms.
 */
#include "game/stories/displays/WaysToRooms.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/props/ChangeRoomTrigger.h"

namespace game {

const ChangeRoomTrigger* WaysToRooms::To(const Room* room)
{
    if (Room* now = RoomStorage::CurrentRoomInScene(); here != now) {
        here = now;
        Explore();
    }
    const auto way = std::ranges::find_if(ways, [room](const Way& each) { return each.room == room; });
    return way == ways.end() ? nullptr : way->exit.Get();
}

void WaysToRooms::Explore()
{
    ways.clear();
    if (here)
        ways.push_back({here, nullptr});
    // The list is also the queue, and it grows while it is walked; hence the index and the copy of
    // the entry, which push_back() could otherwise move away.
    for (size_t i = 0; i < ways.size(); ++i) {
        const Way way = ways[i];
        for (const ChangeRoomTrigger* exit : way.room->GetAllBelow<ChangeRoomTrigger>(true)) {
            Room* next = RoomStorage::Instance()->FindRoom(exit->nextRoomBookmark.roomName);
            // A room found before is left out, which keeps the shortest way and ends the search
            // where doors lead in circles. Beyond the first room the first door is passed on.
            if (next && std::ranges::none_of(ways, [next](const Way& each) { return each.room == next; }))
                ways.push_back({next, way.exit ? way.exit.Get() : exit});
        }
    }
}

}
