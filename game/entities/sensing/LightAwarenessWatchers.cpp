// What scenes make of a light sensor: events, a number, and a display for developers.
#include "engine/rendering/Camera.h"
#include "engine/rendering/DebugLines.h"
#include "engine/rendering/Light.h"
#include "engine/system/Screen.h"
#include "engine/ui/Gui.h"
#include "framework/values/NumberSync.h"
#include "framework/wiring/Getters.h"
#include "game/entities/sensing/LightAwareness.h"

namespace game {

/// Toolbox: Tells when the sensor beside it comes into the light, and when it leaves it.
class LightAwarenessEventTrigger : public Component
{
public:
    BoundEvent<> onAware, onNotAware;
    float awareMinIntensity = 0.1f;
    bool onAwareTriggerOnce = false;

    bool IsAwared() const { return isAwared; }
    // Raises an event only when the state changes. As isAwared starts out false, a sensor that is
    // in the dark from the beginning raises nothing. The new state is stored before the event goes
    // out, so a listener that asks IsAwared gets the new answer.
    void IsAwared(bool value)
    {
        if (std::exchange(isAwared, value) == value)
            return;
        (value ? onAware : onNotAware).Raise();
        // This comes after onAware was raised and leaves isAwared true, so if the component is
        // enabled again while still in the light, it raises nothing.
        if (value && onAwareTriggerOnce)
            Enabled(false);
    }

    void OnFrame() override
    {
        // Without a sensor the last state stays. An intensity of exactly awareMinIntensity counts
        // as lit.
        if (const LightAwareness* sensor = sensorGetter.GetComponent(this))
            IsAwared(sensor->TotalAwareIntensity() >= awareMinIntensity);
    }

private:
    ComponentGetter<LightAwareness> sensorGetter;
    bool isAwared = false;

    DESCRIBE(LightAwarenessEventTrigger, Component,
        (onAware, onNotAware, awareMinIntensity, onAwareTriggerOnce), ((void(bool))IsAwared))
};

/// Toolbox: How much light a sensor gets, as a number.
class LightAwarenessIntensitySync : public NumberBehaviourSyncBase
{
public:
    Ref<LightAwareness> lightAwareness;
    float capIntensity = 1;

    float MaxValueAsFloat() const override { return capIntensity; }
    // A negative cap becomes 0.
    void MaxValueAsFloat(float value) override { capIntensity = std::max(value, 0.0f); }
    // The lower end can't be set from outside; trying to only logs a warning.
    void MinValueAsFloat(float) override { Log::Warning(this, "Cannot set min value for {0}", *this); }

    void OnAuthored() override { lightAwareness = GetAbove<LightAwareness>(); }

private:
    // Gives the plain total, which can be above capIntensity since the intensities of several
    // lights add up. Without a sensor it is 0.
    float SyncValue() const override { return lightAwareness ? lightAwareness->TotalAwareIntensity() : 0; }

    DESCRIBE(LightAwarenessIntensitySync, NumberBehaviourSyncBase, (lightAwareness, capIntensity))
};

/// Toolbox: Shows developers which lights a sensor gets, and how much in all.
class LightAwarenessDebugger : public Component
{
public:
    Ref<LightAwareness> lightAwareness;

    void OnFrame() override
    {
        if (!lightAwareness)
            return;
        // The infos stay from one measurement to the next, so a light may have been destroyed
        // since and must be checked. Its intensity serves as the alpha of the line, which makes
        // weak lights faint.
        for (const auto& [light, awareness, intensity] : lightAwareness->AwarenessInfos())
            if (light)
                DebugLines::Line(lightAwareness->SensorPosition(), light->transform->Position(),
                    {light->color.r, light->color.g, light->color.b, intensity});
    }
    void OnGui() override
    {
        constexpr float width = 200, height = 30;
        const Camera* camera = Camera::Main();
        if (!lightAwareness || !camera)
            return;
        const Vec3 point = camera->WorldToScreen(lightAwareness->transform->Position());
        // Screen points count upwards and the box downwards, so y is turned over: on a screen 1080
        // high, a point at (500, 300) puts the box's corner at (400, 780), centred across the
        // point.
        Gui::Box({point.x - width / 2, static_cast<float>(Screen::Height()) - point.y, width, height},
            Strings::Format("Intensity: {0:0.00}", lightAwareness->TotalAwareIntensity()));
    }

    DESCRIBE(LightAwarenessDebugger, Component, (lightAwareness))
};

}
