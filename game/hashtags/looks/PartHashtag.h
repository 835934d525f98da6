#pragma once
#include "game/entities/looks/ToyMaterialSettings.h"
#include "game/hashtags/ComplexHashtag.h"

namespace game {

class PartHashtagPart;

/// Something that grows on a prop: eyes, a bow, legs.
class PartHashtag : public ComplexHashtag
{
public:
    Ref<PartHashtagPart> partTemplate;
    ToyMaterialSettings materialSettings; ///< None: the template's own materials.

    bool CanBeCustomizedForStory() const override { return true; }

    DESCRIBE(PartHashtag, ComplexHashtag, (partTemplate, materialSettings))
};

}
