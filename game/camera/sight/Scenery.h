#pragma once
#include "engine/maths/Bounds.h"
#include "game/Game.h"

namespace engine {
class MeshRenderer;
}

namespace game {

class GameEntity;
class PlayerHeadYawToCamera;

/// What hides something in the room from a lens, wherever that stands. All solid things count that are drawn
/// in this frame, as leaves and lampshades reach past their colliders.
class Scenery
{
public:
    /// For views in which some things show through him, though only as ghosts. In photographs none does.
    bool isSeenThroughMan = false;
    int raysAcross = 3; ///< And as many up and down. More find the post before an umbrella.

    struct Sight
    {
        const MeshRenderer* renderer = nullptr; ///< None where nothing is.
        Vec3 point;
        float distance = 0;
    };
    /// What is drawn along a ray; he never is, as his skin bends.
    static Sight FirstAlong(const Ray& ray, float length);
    /// Whether he, or his cap, which no ray meets, is before a place on it.
    static bool IsBehindHim(const Ray& ray, float distance);
    /// Whether nothing solid is met on the way to a point, but perhaps the thing itself.
    static bool IsOpen(Vec3 point, Vec3 lens, const Component* thing);
    /// Whether something solid is met on the way to the middle of a thing and beside that, unless he holds
    /// it.
    static bool IsHidden(GameEntity& thing, Vec3 lens);
    /// Adds all that stands before a point of a prop and could be away: other things but for him, and small
    /// toys of the room. Says whether there is anything.
    static bool FindAllBefore(
        Vec3 point, const GameEntity& prop, Vec3 lens, std::vector<SceneObject*>& found);

    /// Something else that is drawn before a point of a prop, or none. He and what he wears hide each other.
    const MeshRenderer* FindBefore(
        Vec3 point, const GameEntity& prop, Vec3 lens, float largest = Unlimited) const;
    bool Hides(Vec3 point, const GameEntity& prop, Vec3 lens) const { return FindBefore(point, prop, lens); }
    /// Nor has anything else a collider there.
    bool IsFree(Vec3 point, const GameEntity& prop, Vec3 lens) const;

    /// How far he turns his face to the lens, from his profile on.
    static float ShareTurned(const PlayerHeadYawToCamera& gaze, Vec3 lens);
    /// How well he is known by his face once he looks into the lens: not by the back of his cap.
    float ShareOfFace(const GameEntity& head, const PlayerHeadYawToCamera& gaze, Vec3 lens,
        const std::function<bool(Vec3 way)>& isInPicture) const;
    /// Which share of the face of a thing, or of what is stuck on it, nothing hides, nor he; 1 without any.
    float ShareOfFeatures(GameEntity& thing, Vec3 lens) const;
    /// Which share of a prop is in the picture with nothing before it, by rays to points all over it.
    float ShareSeen(GameEntity& prop, Vec3 lens, const std::function<bool(Vec3 way)>& isInPicture) const;
};

}
