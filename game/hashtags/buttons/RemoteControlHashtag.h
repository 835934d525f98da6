#pragma once
#include "game/hashtags/ComplexHashtag.h"

namespace game {

/// Makes a prop without a button of its own obey the nearest switch.
class RemoteControlHashtag : public ComplexHashtag
{
public:
    bool inverted = false; ///< It is on when the switch is off.

    DESCRIBE(RemoteControlHashtag, ComplexHashtag, (inverted))
};

}
