/*
 * Measures the angle between two chosen axes every frame and passes on the difference when it has
 * changed; while a source is missing, the last angle stays.
 */
#include "framework/values/NumberBehaviour.h"
#include "framework/wiring/Vector3Axis.h"
#include "game/Game.h"

namespace game {

/// Toolbox: The degrees between an axis of one object and an axis of another.
class AngleBetweenVectors : public NumberBehaviour
{
public:
    Ref<Transform> fromAxisSource;
    Vector3Axis fromAxis{Vector3Axis::AxisTypes::Z};
    Ref<Transform> toAxisSource;
    Vector3Axis toAxis{Vector3Axis::AxisTypes::Y};

    Transform* FromAxisSource() const { return fromAxisSource; }
    void FromAxisSource(Transform* value) { fromAxisSource = value; }
    Transform* ToAxisSource() const { return toAxisSource; }
    void ToAxisSource(Transform* value) { toAxisSource = value; }

    float MaxValueAsFloat() const override { return Unlimited; }
    float ValueAsFloat() const override { return angle; }
    // The angle follows from the two objects, so a written value is dropped.
    void ValueAsFloat(float) override {}

    void OnFrame() override
    {
        if (!fromAxisSource || !toAxisSource)
            return;
        const float now =
            Angle(fromAxis.GetAxisVectorFrom(fromAxisSource), toAxis.GetAxisVectorFrom(toAxisSource));
        // The exchange stores the new angle and returns the old one: from 30 to 45 degrees, 15 is
        // passed on and ValueAsFloat already gives 45.
        if (now != angle)
            OnValueAsFloatChanged(now - std::exchange(angle, now));
    }

private:
    float angle = 0;

    DESCRIBE(AngleBetweenVectors, NumberBehaviour, (fromAxisSource, fromAxis, toAxisSource, toAxis),
        ((void(Transform*))FromAxisSource, (void(Transform*))ToAxisSource))
};

}
