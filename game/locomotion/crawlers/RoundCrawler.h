#pragma once
#include "game/locomotion/crawlers/RayCrawler.h"

namespace game {

/// Leads something thick. Its middle keeps one distance from all ground about it, along the level of a smooth
/// distance field: so it swings round edges and through corners, and goes over any gap that it doesn't fit
/// into.
class RoundCrawler : public RayCrawler
{
public:
    float radius = 0.3f;    ///< From its middle to the ground.
    float blending = 0.04f; ///< Ground that is so much farther than the nearest still has a say.
    float grip = 0.25f;     ///< Farther off the ground than this it has lost it.
    std::vector<Ref<Rigidbody>> passable; ///< For now it goes right through these.

    /// Where it can be: its middle, and the way off the ground there.
    struct Hold
    {
        Vec3 middle, up;
    };
    Hold CurrentHold() const { return {GroundPoint() + GroundNormal() * radius, GroundNormal()}; }
    /// Where a straight stride from there leads: toward a place, and in seven directions besides, as far as
    /// there is ground and room. The crawler itself stays where it is.
    std::vector<Hold> StridesFrom(const Hold& start, float length, Vec3 place) const;

    void Move(Vec3 motion) override;
    using RayCrawler::CanClimbOn;
    bool CanClimbOn(Collider* collider, Vec3 point, Vec3 normal, const Tags& tags) const override;

private:
    class Field;
    struct Roll;
    bool IsPassable(const Collider& collider) const;

    DESCRIBE(RoundCrawler, RayCrawler, (radius, blending, grip))
};

}
