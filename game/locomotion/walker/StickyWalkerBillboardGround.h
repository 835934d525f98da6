#pragma once
#include "engine/rendering/DebugLines.h"
#include "game/Game.h"

namespace game {

/// Makes a flat thing climbable on one of its faces only.
class StickyWalkerBillboardGround : public Component
{
public:
    bool active = true;
    Vec3 validGroundNormal = Vec3::Up; ///< In the object's own space.

    bool Active() const { return active; }
    void Active(bool value) { active = value; }

    bool IsGroundNormalValid(Vec3 normal) const
    {
        return !active || Angle(normal, transform->DirectionToWorld(validGroundNormal)) < 3;
    }

    void OnDrawGuides(bool isPicked) override
    {
        const DebugLines::In own(transform->ToWorld());
        if (isPicked)
            DebugLines::Ray({}, validGroundNormal, Color::Blue.WithAlpha(active ? 1 : 0.2f));
    }

    DESCRIBE(StickyWalkerBillboardGround, Component, (active, validGroundNormal), ((void(bool))Active))
};

}
