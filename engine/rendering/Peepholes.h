#pragma once
#include "engine/maths/Color.h"
#include "engine/maths/Vector.h"
#include <optional>
#include <vector>

namespace engine {

class SceneObject;

/// Lets one see a thing whole, though others stand before it: these are left out just where it would be seen
/// behind them, and their shadows stay whole. Whoever wants that says so while a camera is about to draw, and
/// closes all when it has drawn.
class Peepholes
{
public:
    /// What counts most of something shown.
    enum class Core : uint8_t
    {
        All,
        Face, ///< What lies in a ball around that or the crown, such as a head.
        None,
        NotEvenTheRest ///< Nothing makes way for it, nor does it shine through what hides it.
    };
    /// With all its parts.
    static void Show(const SceneObject& thing, Core core = Core::All) { shown.push_back({&thing, core}); }
    static void PlaceFace(Vec3 middle, float radius) { face = {middle.x, middle.y, middle.z, radius}; }
    static void PlaceCrown(Vec3 middle, float radius) { crown = {middle.x, middle.y, middle.z, radius}; }
    /// Around what is shown, on covers that make way for all of it, so wide in heights of the picture: one
    /// sees that it is behind them.
    static void DrawOutline(Color color, float width) { outline = {color.r, color.g, color.b, width}; }

    /// What a cover makes way for.
    enum class Cut : uint8_t
    {
        None,
        ForAll,
        ForCore,
        ForOwnCore ///< His pompom makes way for the middle of that ball, but his cap stays on his brow.
    };
    /// With all its parts.
    static void CutInto(const SceneObject& cover, Cut cut) { covers.push_back({&cover, cut}); }
    static void CloseAll();

    // For the drawing code.
    /// Whether any cover makes way for the core alone of what is shown, or for all of it.
    static bool IsAny(bool isForCore);
    static std::optional<Core> ShownOf(const SceneObject* part);
    static Cut CutOf(const SceneObject* part);
    static Vec4 Face() { return face; } ///< With its radius, which is 0 where there is none.
    static Vec4 Crown() { return crown; }
    static Vec4 Outline() { return outline; }

private:
    template<class T>
    using Things = std::vector<std::pair<const SceneObject*, T>>;
    template<class T>
    static const T* Find(const Things<T>& things, const SceneObject* part);

    static inline Things<Core> shown;
    static inline Things<Cut> covers;
    static inline Vec4 face, crown, outline;
};

}
