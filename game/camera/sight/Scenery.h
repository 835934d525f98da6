#pragma once
#include "game/camera/sight/Eye.h"

namespace engine {
class MeshRenderer;
}

namespace game {

class GameEntity;
class PlayerHeadYawToCamera;

/// What hides something in the room from a lens, wherever that stands. All solid things count that are drawn
/// in this frame, as leaves and lampshades reach past their colliders.
///
/// Three questions may be asked of a point: whether it is seen, what is seen there instead, and what all
/// would have to go for it to be seen.
class Scenery
{
public:
    using InPicture = std::function<bool(Vec3 way)>;

    /// Whether nothing stands before a point of a thing, but perhaps the thing itself. He is never in his own
    /// way.
    static bool IsSeen(Vec3 point, const GameEntity* thing, Vec3 lens);
    /// Whether its middle is seen, or what is beside that, or he holds it. Only colliders count, as this is
    /// asked of all things.
    static bool IsSeen(GameEntity& thing, Vec3 lens);

    struct Sight
    {
        const MeshRenderer* renderer = nullptr; ///< None where nothing is.
        Vec3 point;
        float distance = 0;
    };
    /// What is drawn along a ray, and isn't too large; he never is, as his skin bends.
    static Sight FirstAlong(const Ray& ray, float length, float largest = Unlimited);
    /// How much of a picture something fills that stands before a depth, but for him, the floor, and what is
    /// meant to.
    static float Clutter(
        const Eye& eye, float depth, const std::function<bool(const MeshRenderer& before)>& isMeant);
    /// Whether he, or his cap, which no ray meets, is before a place on it.
    static bool IsBehindHim(const Ray& ray, float distance);

    /// Where a line from one point to another first comes to the outside of what is drawn of a thing, if at
    /// all.
    static std::optional<Vec3> SurfaceOf(const GameEntity& thing, Vec3 from, Vec3 to);

    /// Adds all that stands before a point of a prop and could be away: other things but for him, and small
    /// toys of the room. Says whether there is anything.
    static bool FindAllBefore(
        Vec3 point, const GameEntity& prop, Vec3 lens, std::vector<SceneObject*>& found);

    /// How far he turns his face to the lens, from his profile on, or from so many degrees aside.
    static float ShareTurned(const PlayerHeadYawToCamera& gaze, Vec3 lens, float from = 78);
    /// Of his face once he looks into the lens: 0 where it stands on its head, and 1 where it is upright.
    /// `up` is that of the picture.
    static float Uprightness(const PlayerHeadYawToCamera& gaze, Vec3 lens, Vec3 up);
    /// How well he is known by his face once he looks into the lens: not by the back of his cap.
    static float ShareOfHisFace(
        const GameEntity& head, const PlayerHeadYawToCamera& gaze, Vec3 lens, const InPicture& isInPicture);
    /// What a face is worth for how much of it is seen: with a pole before it, it isn't even half a face.
    static float ClearnessOfFace(
        const GameEntity& whose, Vec3 lens, const InPicture& isInPicture = IsAnywhere);
    /// How much of a face something stands before, be it as thin as a tap, or a sleeve, or is cut off.
    static float ShareOfFaceCovered(
        const GameEntity& whose, Vec3 lens, const InPicture& isInPicture = IsAnywhere);
    /// That of a thing, once it looks into the lens if it can; none where it has none.
    static std::optional<Bounds> FaceOf(const GameEntity& thing, Vec3 lens);
    /// All over his face, or that of a thing, once it looks into the lens; none where there is no face.
    static std::vector<Vec3> SpotsOfFace(const GameEntity& whose, Vec3 lens);
    static bool IsAnywhere(Vec3) { return true; }
    /// Which share of a prop is in the picture with nothing before it, by rays to points all over it: so many
    /// across, and as many up and down. More find the post before an umbrella. What has a face counts for
    /// less without it. By the time that it is shown, he looks into the lens, cap and all.
    static float ShareSeen(GameEntity& prop, Vec3 lens, const InPicture& isInPicture, int raysAcross = 3);
};

}
