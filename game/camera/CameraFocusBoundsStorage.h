#pragma once
#include "game/Game.h"

namespace game {

/// The boxes that outline what the camera should look at: the renderers of objects with the tag
/// "CameraFocusBounds".
class CameraFocusBoundsStorage
{
public:
    /// Gathered at the first question of a frame.
    static const std::vector<Bounds>& AllBounds();
    /// Around them all; none where there is none.
    static std::optional<Bounds> WholeBounds();
    /// Whether a lens may stand there: well inside that, or before it, as rooms are open toward the usual
    /// view.
    static bool HasRoomForLens(Vec3 lens);
    /// Whether it looks in there through the open side, and not past walls or over the roof, nor out again.
    static bool IsSeenAlong(Vec3 way, Vec3 lens, const Bounds& whole);
    static void ForceRefresh() { lastFindFrame = -1; }
    /// In one of them, grown by the offset, between two shares of its height; the origin where there is none.
    static Vec3 GetRandomPositionInBounds(
        Vec3 boundsSizeOffset = {}, float minNormalizedY = 0, float maxNormalizedY = 1);

private:
    static inline int lastFindFrame = -1;
    static inline std::vector<Bounds> allBounds;
};

}
