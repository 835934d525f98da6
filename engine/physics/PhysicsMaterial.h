#pragma once
#include "engine/data/Asset.h"

namespace engine {

/// How a surface rubs and bounces. Many colliders share one; a change acts on all of them from the next step.
class PhysicsMaterial : public DataAsset
{
public:
    /// How the values of two touching surfaces make one; when they disagree the later of these wins.
    enum class Combine
    {
        Average,
        Minimum,
        Multiply,
        Maximum
    };

    float staticFriction = 0.6f;
    float dynamicFriction = 0.6f;
    float bounciness = 0;
    Combine frictionCombine = Combine::Average;
    Combine bounceCombine = Combine::Average;

    DESCRIBE(PhysicsMaterial, DataAsset,
        (staticFriction, dynamicFriction, bounciness, frictionCombine, bounceCombine))
};
DESCRIBE_ENUM(PhysicsMaterial::Combine, Average, Minimum, Multiply, Maximum)

/// What two touching materials give together; none stands for the defaults.
struct Surface
{
    float staticFriction, dynamicFriction, bounciness;

    Surface(const PhysicsMaterial* a, const PhysicsMaterial* b);
};

}
