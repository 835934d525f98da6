#pragma once
#include "engine/maths/Quat.h"
#include "game/Game.h"

namespace game {

class GameEntity;
class Player;

/// What goes through his trunk, his head or his limbs as he is drawn: sleeves and a teddy's paws reach past
/// their colliders. A hand may be in what it holds.
class ThroughHim
{
public:
    /// Once he looks into the lens.
    ThroughHim(const Player& man, Vec3 lens);

    /// Of what is drawn of a thing.
    struct Motion
    {
        Vec3 way{}, pivot{};
        Quat turn{};

        Vec3 After(Vec3 point) const { return pivot + turn * (point - pivot) + way; }
        Vec3 Before(Vec3 point) const { return pivot + turn.Inverse() * (point - way - pivot); }
    };
    bool Is(const GameEntity& thing) const { return Is(thing, Motion{}); }
    bool Is(const GameEntity& thing, const Motion& moved) const;
    /// What is in him of the house, or ends right behind his head, and could be away, such as a lever.
    std::vector<SceneObject*> Fittings() const;
    /// Of 16 spots all over his face, those before which it is drawn.
    int SpotsOfFaceHidden(const GameEntity& thing) const { return SpotsOfFaceHidden(thing, Motion{}); }
    int SpotsOfFaceHidden(const GameEntity& thing, const Motion& moved) const;
    /// The shortest that brings it out: about the hand that holds it, or on the ground where it stands; into
    /// nothing else, nor before his face or out of the picture.
    std::optional<Motion> WayOut(
        GameEntity& thing, std::optional<Vec3> hand, const std::function<bool(Vec3 way)>& isInPicture) const;

private:
    struct Exit;
    struct Line
    {
        Vec3 from, to;
        const GameEntity* held = nullptr; ///< By the hand that it is in.
    };
    std::vector<Line> lines; ///< Well below his skin.
    std::vector<Vec3> face;
    std::array<Vec3, 2> skull{}; ///< The middles of his head and his cap.
    Vec3 lens;
};

}
