#pragma once
#include <vector>

namespace engine {

class SceneObject;

/// Lets one see a thing whole, though others stand before it: these are left out just where it would be seen
/// behind them, and their shadows stay whole. Whoever wants that says so while a camera is about to draw, and
/// closes all when it has drawn.
class Peepholes
{
public:
    /// With all its parts.
    static void Show(const SceneObject& thing) { shown.push_back(&thing); }
    /// Only what is cut makes way, with all its parts. With an `openness` of 1 nothing is left there.
    static void CutInto(const SceneObject& cover, float openness) { covers.push_back({&cover, openness}); }
    static void CloseAll();

    static bool IsShown(const SceneObject* part);
    static float OpennessIn(const SceneObject* part);

private:
    struct Cover
    {
        const SceneObject* thing;
        float openness;
    };
    static inline std::vector<const SceneObject*> shown;
    static inline std::vector<Cover> covers;
};

}
