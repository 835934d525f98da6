#pragma once
#include "game/hashtags/ComplexHashtag.h"
#include "game/props/EmFxDesign.h"

namespace game {

/// An effect around a prop: stars, hearts, steam. One that ends takes its hashtag with it.
class FxHashtag : public ComplexHashtag
{
public:
    EmFxDesign fxDesign;

    DESCRIBE(FxHashtag, ComplexHashtag, (fxDesign))
};

}
