/*
 * Blends from one colour of a list to the next and hands the result to a colour displayer each
 * frame. OnFrame moves progress from 0 to 1 and then advances the start index, from which both
 * ends of the blend are read. Disabling shows the first colour again.
 */
#include "framework/values/ColorDisplayer.h"
#include "framework/wiring/GetOrAdd.h"
#include "framework/wiring/maths/HsbColor.h"

namespace framework {

/// Toolbox: Goes through some colours, again and again.
class ColorTweenEffect : public Component
{
public:
    std::vector<Color> colors{{1, 1, 1, 1}, {1, 1, 1, 0}};
    float speed = 1; ///< Colours per second.
    bool usHsbColorLerp = false;
    bool ignoreTimeScale = false;

    Color StartColor() const { return colors[startColorIndex]; }
    Color TargetColor() const { return colors[(startColorIndex + 1) % colors.size()]; }
    framework::ColorDisplayer& ColorDisplayer() { return GetOrAdd<GenericColorDisplayer>(displayer, *this); }
    void TintColorAt(int index)
    {
        if (index >= 0 && index < static_cast<int>(colors.size()))
            ColorDisplayer().Display(colors[index]);
    }

    void OnEnable() override
    {
        // The start index is kept, so a new enabling begins with the pair of colours it had
        // reached.
        progress = 0;
        if (!colors.empty())
            return;
        Log::Warning(this, "ColorTweenEffects with 0 colors to tween! Auto remove the component.");
        Destroy(this);
    }
    void OnFrame() override
    {
        // Keeps the remainder below from dividing by zero.
        if (colors.empty())
            return;
        // Wraps round after the last colour, and also brings the index back into a list that has
        // become shorter.
        startColorIndex %= colors.size();
        progress += (ignoreTimeScale ? Time::UnscaledDelta() : Time::Delta()) * speed;
        ColorDisplayer().Display(usHsbColorLerp
                ? HsbColor::LerpColorByHsb(StartColor(), TargetColor(), progress)
                : Lerp(StartColor(), TargetColor(), progress));
        if (progress > 1) {
            // What goes beyond 1 is dropped: 1.05 becomes 0, not 0.05.
            progress = 0;
            ++startColorIndex;
        }
    }
    void OnDisable() override
    {
        // Asks the field and not the method, so that no displayer is added just to be reset.
        if (displayer && !colors.empty())
            displayer->Display(colors[0]);
    }

private:
    size_t startColorIndex = 0;
    float progress = 0; ///< From there to the next one.
    Ref<framework::ColorDisplayer> displayer;

    DESCRIBE(ColorTweenEffect, Component, (colors, speed, usHsbColorLerp, ignoreTimeScale),
        (TintColorAt, StartColor, TargetColor))
};

}
