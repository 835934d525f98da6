// Things that come and go by a colour or a light.
#pragma once
#include "engine/rendering/Light.h"
#include "framework/motion/transitions/TransitionWidget.h"
#include "framework/values/ColorDisplayer.h"
#include "framework/wiring/GetOrAdd.h"

namespace framework {

/// From one colour to another, on whatever the object has.
template<class Base>
class ColorTransition : public Base
{
public:
    // The initialiser belongs to colorOut alone, so by default an object goes out to transparent
    // white.
    Color colorIn, colorOut = Color::White.WithAlpha(0);
    Ref<ColorDisplayer> colorDisplayer; ///< None: the one on the object.

protected:
    // Returns a reference, so Show and SaveStateProperties use the displayer without a null test.
    ColorDisplayer& Displayer() { return GetOrAdd<GenericColorDisplayer>(colorDisplayer, *this); }
    // Progress 0 displays colorOut and progress 1 displays colorIn.
    void Show(float progress) { Displayer().Display(Lerp(colorOut, colorIn, progress)); }

private:
    DESCRIBE(ColorTransition, Base, (colorIn, colorOut, colorDisplayer))
};

/// Toolbox: Lights up and dims the light on its object.
template<class Base>
class LightTransition : public Base
{
public:
    float inIntensity = 1, outIntensity = 0;
    bool autoEnableLight = true; ///< A light without intensity is switched off.

    // Only the in end is taken from the light. A light authored at 2.5 keeps outIntensity at 0 and
    // so fades between 0 and 2.5.
    void OnAuthored() override { Save(true); }

protected:
    void Show(float progress)
    {
        // Base is a template parameter, so this-> and the template keyword are needed for the
        // compiler to find object and parse Get<Light>.
        Light* light = this->object->template Get<Light>();
        if (!light)
            return;
        light->Intensity(LerpUnclamped(outIntensity, inIntensity, progress));
        // Tests the intensity read back from the light after it was set. With ends 0 and 2,
        // progress 0.25 gives 0.5 and the light is on, while progress 0 gives 0 and switches it
        // off.
        if (autoEnableLight)
            light->Enabled(light->Intensity() > 0);
    }
    void Save(bool isIn)
    {
        // A negative intensity is stored as 0. Without a light both ends keep their values.
        if (const Light* light = this->object->template Get<Light>())
            (isIn ? inIntensity : outIntensity) = std::max(light->Intensity(), 0.0f);
    }

private:
    DESCRIBE(LightTransition, Base, (inIntensity, outIntensity, autoEnableLight))
};

class ColorTransitionWidget : public ColorTransition<TransitionWidget>
{
public:
    Color ColorIn() const { return colorIn; }
    void ColorIn(Color value) { Change(colorIn, value); }
    Color ColorOut() const { return colorOut; }
    void ColorOut(Color value) { Change(colorOut, value); }

    void SaveStateProperties(bool isIn) override { Change(isIn ? colorIn : colorOut, Displayer().Color()); }

protected:
    void UpdateTransitionProgress(float progress) override { Show(progress); }

    // ColorIn and ColorOut each name a getter and a setter, and the casts pick the setter.
    DESCRIBE(ColorTransitionWidget, ColorTransition, (), ((void(Color))ColorIn, (void(Color))ColorOut))
};

class ColorTransitionManager : public ColorTransition<ValueTransitionManager>
{
public:
    // Sets the easing for both directions when authored and leaves the two colours as they are.
    void OnAuthored() override { easeIn = easeOut = EaseType::linear; }

protected:
    void OnProgressValueUpdated(float progress) override { Show(progress); }

    DESCRIBE(ColorTransitionManager, ColorTransition, ())
};

/// Toolbox.
class LightTransitionWidget : public LightTransition<TransitionWidget>
{
public:
    float InIntensity() const { return inIntensity; }
    void InIntensity(float value) { Change(inIntensity, std::max(value, 0.0f)); }
    float OutIntensity() const { return outIntensity; }
    void OutIntensity(float value) { Change(outIntensity, std::max(value, 0.0f)); }

    void SaveStateProperties(bool isIn) override
    {
        // Save writes the field directly and not through Change, so the update is asked for here,
        // once the new end is stored.
        Save(isIn);
        UpdateTransitionByLastProgress();
    }

protected:
    void UpdateTransitionProgress(float progress) override { Show(progress); }

    DESCRIBE(
        LightTransitionWidget, LightTransition, (), ((void(float))InIntensity, (void(float))OutIntensity))
};

/// Toolbox.
class LightTransitionManager : public LightTransition<ValueTransitionManager>
{
public:
    // Both take the light's present intensity as the end for that state, floored at 0 by Save.
    void SetAsInState() override { Save(true); }
    void SetAsOutState() override { Save(false); }

protected:
    void OnProgressValueUpdated(float progress) override { Show(progress); }

    DESCRIBE(LightTransitionManager, LightTransition, ())
};

}
