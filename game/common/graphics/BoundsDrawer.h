/*
 * Draws the twelve edges of an axis-aligned box as debug lines that last for the given duration.
 */
#pragma once
#include "engine/rendering/DebugLines.h"
#include "game/Game.h"

namespace game {

/// Shows a box to developers, each edge in a colour that tells where it lies.
class BoundsDrawer : public Component
{
public:
    static void DrawBounds(const Bounds& bounds, float duration)
    {
        const Vec3 min = bounds.Min(), max = bounds.Max(), up{0, max.y - min.y, 0};
        // The bottom corners go round in a ring, so that each one and the next, with the last
        // leading back to the first, share an edge.
        const Vec3 corners[] = {min, {max.x, min.y, min.z}, {max.x, min.y, max.z}, {min.x, min.y, max.z}};
        const Color sides[] = {{0, 0, 1}, {1, 0, 0}, {1, 0.92156863f, 0.015686275f}, {1, 0, 1}};
        const Color uprights[] = {{1, 1, 1}, {0.5f, 0.5f, 0.5f}, {0, 1, 0}, {0, 1, 1}};
        // Each pass draws a bottom edge, the top edge above it in the same colour, and one
        // upright.
        for (int i = 0; i < 4; ++i) {
            DebugLines::Line(corners[i], corners[(i + 1) % 4], sides[i], duration);
            DebugLines::Line(corners[i] + up, corners[(i + 1) % 4] + up, sides[i], duration);
            DebugLines::Line(corners[i], corners[i] + up, uprights[i], duration);
        }
    }

    DESCRIBE(BoundsDrawer, Component, ())
};

}
