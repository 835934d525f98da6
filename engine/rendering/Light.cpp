/*
 * Keeps the enabled lights in a list sorted by Id and guards the setters, which leave the old
 * value in place when IsGood refuses the new one.
 */
#include "engine/rendering/Light.h"
#include "engine/rendering/Renderers.h"

namespace engine {

static std::vector<Light*> lights;

void Light::OnEnable()
{
    // The order doesn't depend on when lights are enabled: with 3 and 8 in the list, 5 goes
    // between them.
    lights.insert(std::upper_bound(lights.begin(), lights.end(), this,
                      [](const Light* a, const Light* b) { return a->Id() < b->Id(); }),
        this);
}
void Light::OnDisable() { std::erase(lights, this); }
const std::vector<Light*>& Light::All() { return lights; }

void Light::Color(engine::Color value)
{
    // One check on the sum is enough to notice a NaN in any of the three; alpha isn't looked at.
    if (IsGood(value.r + value.g + value.b, this, "the colour"))
        color = value;
}

void Light::Intensity(float value)
{
    if (IsGood(value, this, "the intensity"))
        intensity = value;
}

void Light::Range(float value)
{
    if (IsGood(value, this, "the range"))
        range = value;
}

void Light::InnerAngle(float value)
{
    if (IsGood(value, this, "the inner angle"))
        innerAngle = value;
}

void Light::OuterAngle(float value)
{
    if (IsGood(value, this, "the outer angle"))
        outerAngle = value;
}

void Light::ShadowStrength(float value)
{
    // Checked before clamping; 1.5 is accepted and kept as 1.
    if (IsGood(value, this, "the strength of shadows"))
        shadowStrength = Clamp01(value);
}

void Light::ShadowNearPlane(float value)
{
    if (IsGood(value, this, "the near plane of shadows"))
        shadowNearPlane = value;
}

}
