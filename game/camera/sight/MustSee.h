#pragma once
#include "engine/maths/Bounds.h"
#include "game/Game.h"

namespace game {

class GameEntity;

/// What the player must see in this frame. Whoever shows, hides or covers something asks here what has to
/// stay free.
struct MustSee
{
    /// May be combined where somebody asks for several.
    enum Kind : unsigned
    {
        HisFace = 1,
        Face = 2,   ///< Of a thing: its eyes, or the part that it is known by.
        Limb = 4,   ///< Trunk, hands and feet, which the player steers.
        Wanted = 8, ///< What the card in play still asks for, and the ring into which it is to be put; while
                    ///< a role is cast, whoever could play it; and what a result names.
        Sight = 16, ///< Toys of the room, and the writing on its walls.
        FaceOfHouse = 32, ///< Of a toy that is built in, such as the cuckoo: no view is chosen for it.
        AnyFace = HisFace | Face | FaceOfHouse,
    };
    static constexpr int kindCount = 6;
    Ref<GameEntity> whose; ///< None: it belongs to the room.
    Bounds box;

    /// All of one kind, good until the next frame.
    static const std::vector<MustSee>& Of(Kind kind);
    /// That of a thing as it is now, be it only stuck on; none where it has none.
    static std::optional<Bounds> FaceOf(const GameEntity& thing);
    /// How bad it is to hide one: 1 for what the card asks for, and more for a face.
    static float WorthOf(Kind kind);
};

}
