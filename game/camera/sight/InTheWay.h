#pragma once
#include "engine/rendering/Peepholes.h"
#include "game/camera/sight/Subjects.h"

namespace game {

class PlayerHeadYawToCamera;

/// Looks for what stands before the subjects of a view and makes way for them.
class InTheWay
{
public:
    struct Cover
    {
        Ref<SceneObject> thing;
        Ref<GameEntity> whose;      ///< The face, or all of what is shown, that it is before.
        bool goesWithOther = false; ///< On which it lies, such as a plate on a table.
        float lastFound = Time::Now();

        Peepholes::Cut MakesWayFor() const;
    };

    /// `known` make way already, with all that lies on them.
    void Search(const std::vector<Cover>& known);

    std::vector<Cover> found;
    std::vector<SceneObject*> beforeLimbs; ///< In play: a pole that he passes would jump from behind him
                                           ///< before him.
    bool isHidden = false;                 ///< All of him is behind something.
    Subjects subjects;
    Ref<PlayerHeadYawToCamera> gaze;

    /// It makes way for his face alone, and he looks away: from behind, his cap hangs before his face.
    bool IsInVain(const SceneObject& thing) const;
    static bool IsHeld(const SceneObject& thing);
    /// Of props; a toy of the room never is.
    static bool IsSmall(const SceneObject& thing);

private:
    void FindBefore(const MustSee& one, int many);
    void FindBeforeRestOfHim();
    void FindBeforeLimbs();
    void FindOn(const std::vector<Cover>& known);
    void FindHimself();
    void Add(SceneObject& thing, GameEntity* whose, bool goesWithOther = false);
    bool AreHidden(const MustSee& one, int many);
    void FindSpotsOf(const MustSee& one, const Transform& eye);
    bool IsBeforeFace(const GameEntity& held) const;
    bool StaysWhole(GameEntity& one) const;

    // For the moment, but they keep their memory.
    std::vector<Vec3> spots;
    std::vector<SceneObject*> before;
};

}
