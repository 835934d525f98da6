/*
 * Sorts a component into one of four body parts by its object's name, then looks up in a symmetric
 * table how far apart two such parts may be.
 */
#include "game/player/body/PlayerAnatomyOfEntities.h"

namespace game {

using Type = PlayerAnatomyOfEntities::PlayerEntityType;

Type PlayerAnatomyOfEntities::GetPlayerEntityType(const Component* bodyPartEntity)
{
    if (!bodyPartEntity)
        return Type::None;
    const std::string name = Strings::LowerCase(bodyPartEntity->object->Name());
    constexpr std::string_view parts[] = {"head", "hip", "hand", "foot"};
    // The index serves as the enum value, so parts and the table keep the order Head to Foot. The
    // first hit wins: "HandFoot" gives Hand.
    for (int i = 0; i < 4; ++i)
        if (name.find(parts[i]) != std::string::npos)
            return static_cast<Type>(i);
    return Type::None;
}

float PlayerAnatomyOfEntities::GetMaxDistanceBetween(
    const Component* bodyPartEntityX, const Component* bodyPartEntityY)
{
    constexpr float unknown = 999999;
    constexpr float distances[4][4] = {
        // Head, hip, hand, foot
        {unknown, 0.8f, 0.9f, 1.6f},
        {0.8f, unknown, 1.1f, 0.9f},
        {0.9f, 1.1f, 1.5f, 2},
        {1.6f, 0.9f, 2, 1.6f},
    };
    // Only the very same component is 0 from itself; two different hands go on to the table and
    // get 1.5.
    if (bodyPartEntityX && bodyPartEntityX == bodyPartEntityY)
        return 0;
    const Type x = GetPlayerEntityType(bodyPartEntityX), y = GetPlayerEntityType(bodyPartEntityY);
    return x == Type::None || y == Type::None ? unknown : distances[int(x)][int(y)];
}

}
