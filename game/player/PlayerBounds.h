#pragma once
#include "engine/rendering/DebugLines.h"
#include "game/Game.h"

namespace game {

/// How much room the player takes when he lies stretched out behind the top of his head.
class PlayerBounds : public Component
{
public:
    float characterHeight = 2;
    float characterWidth = 0.6f;
    float characterDepth = 0.3f;
    bool drawGizmos = false;

    /// In the player's own space.
    Bounds StandardPoseLocalBounds() const
    {
        const Vec3 size{characterWidth, characterDepth, characterHeight};
        return {{0, size.y / 2, -size.z / 2}, size / 2};
    }

    void OnDrawGuides(bool isPicked) override
    {
        const DebugLines::In own(transform->ToWorld());
        if (isPicked && drawGizmos)
            DebugLines::Box(StandardPoseLocalBounds());
    }

private:
    DESCRIBE(PlayerBounds, Component, (characterHeight, characterWidth, characterDepth, drawGizmos))
};

}
