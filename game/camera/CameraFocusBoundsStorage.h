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
    static void ForceRefresh() { lastFindFrame = -1; }
    /// In one of them, grown by the offset, between two shares of its height; the origin where there is none.
    static Vec3 GetRandomPositionInBounds(
        Vec3 boundsSizeOffset = {}, float minNormalizedY = 0, float maxNormalizedY = 1);

private:
    static inline int lastFindFrame = -1;
    static inline std::vector<Bounds> allBounds;
};

}
