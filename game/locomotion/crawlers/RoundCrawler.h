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

    void Move(Vec3 motion) override;

private:
    class Field;

    DESCRIBE(RoundCrawler, RayCrawler, (radius, blending, grip))
};

}
