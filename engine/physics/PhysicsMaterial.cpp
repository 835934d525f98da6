/*
 * Makes one set of friction and bounce values for a contact out of the materials of both sides.
 */
#include "engine/physics/PhysicsMaterial.h"

namespace engine {

static float Mix(float a, float b, PhysicsMaterial::Combine how)
{
    switch (how) {
    case PhysicsMaterial::Combine::Minimum:
        return std::min(a, b);
    case PhysicsMaterial::Combine::Multiply:
        return a * b;
    case PhysicsMaterial::Combine::Maximum:
        return std::max(a, b);
    default:
        return (a + b) / 2;
    }
}

Surface::Surface(const PhysicsMaterial* a, const PhysicsMaterial* b)
{
    struct Values
    {
        float staticFriction = 0.6f, dynamicFriction = 0.6f, bounciness = 0;
        PhysicsMaterial::Combine friction{}, bounce{};
    };
    const auto read = [](const PhysicsMaterial* m) {
        return m ? Values{m->staticFriction, m->dynamicFriction, m->bounciness, m->frictionCombine,
                       m->bounceCombine}
                 : Values();
    };
    const Values one = read(a), other = read(b);
    // Relies on the order of `Combine`, since the larger value wins: if one side says Minimum and
    // the other Multiply, frictions of 0.5 and 0.6 give 0.3. A missing material brings `Average`,
    // the value zero, so it yields to any other choice.
    const auto friction = std::max(one.friction, other.friction);
    staticFriction = Mix(one.staticFriction, other.staticFriction, friction);
    dynamicFriction = Mix(one.dynamicFriction, other.dynamicFriction, friction);
    bounciness = Mix(one.bounciness, other.bounciness, std::max(one.bounce, other.bounce));
}

}
