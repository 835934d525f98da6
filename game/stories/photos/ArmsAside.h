#pragma once
#include "game/player/face/PlayerHeadYawToCamera.h"

namespace engine {
class Camera;
}

namespace game {

class GameEntity;
class Player;

/// For the moment of a photograph he takes his arms off faces: off his own and off those of things. What he
/// holds goes along, and is before his hand if it has a face. In close-ups too his limbs are drawn beside
/// each other. His body, which is solid, stays where it is.
class ArmsAside
{
public:
    struct Arm;
    struct Bend;

    /// Once he and the things that the picture is about look into the lens. What is drawn beside him doesn't
    /// go along with his hand. Gives what still seems to hang in mid-air, as no hand is seen at it.
    std::vector<GameEntity*> Move(const Player& man, const Camera& camera,
        const std::vector<Ref<GameEntity>>& subjects, const std::vector<Ref<GameEntity>>& laidDown = {});
    /// No hand, foot or sleeve goes through another part of him, or one of these things, as far as there is
    /// room. What he wears or holds goes along.
    void Untangle(const Player& man, Vec3 lens, std::span<GameEntity* const> things = {});
    /// A foot that hangs before his hips isn't seen from its edge, as it would look rude, but turns its sole.
    void ShowSoles(const Player& man, Vec3 lens);
    /// How much speaks against his head being there, as his limbs are in it or before his face.
    static float AgainstHead(const Player& man, const PlayerHeadYawToCamera::Face& face, Vec3 lens);
    /// A hand is there only with the end of its sleeve: alone it would seem to grow out of his head, his
    /// trunk or his other sleeve.
    void HideLooseHands(const Player& man, Vec3 lens);
    /// The hand that holds a thing, however either has been turned. Gives how far that still has to come to
    /// be in it.
    Vec3 TurnPalmTo(const Player& man, GameEntity& held);
    /// For a view that lasts: nothing gets there at once, but as he would move; and by less than 1 it only
    /// begins to.
    void Ease(float share);
    /// Anything else that is drawn, until all is put back.
    void MoveTo(Transform& part, Vec3 position, Quat rotation);
    void PutBack();

    /// Where he holds it, if he does.
    static std::optional<Vec3> PalmOn(const Player& man, const GameEntity& thing);
    static Transform* HandOn(const Player& man, const GameEntity& thing);

private:
    struct Place
    {
        Ref<Transform> part;
        Vec3 position;
        Quat rotation;
        Vec3 scale;
    };

    static std::vector<Arm> ArmsOf(const Player& man, bool andLegs = false);
    void Shrink(Transform& part);
    void Apply(const Bend& bend, const Arm& arm);

    std::vector<Place> usual; ///< The last that was moved is put back first.
    std::vector<Place> drawn; ///< How far off that each was when it was last eased.
};

}
