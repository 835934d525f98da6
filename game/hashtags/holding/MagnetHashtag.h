#pragma once
#include "game/hashtags/ComplexHashtag.h"

namespace game {

/// Makes a prop draw others to itself, or push them away.
class MagnetHashtag : public ComplexHashtag
{
public:
    float attractStrength = 1; ///< Below 0 it repels.

    DESCRIBE(MagnetHashtag, ComplexHashtag, (attractStrength))
};

}
