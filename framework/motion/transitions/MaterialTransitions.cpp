// Things that come and go by a value of their material, by a colour gradient, or by whatever a scene binds to
// a number.
#include "engine/rendering/Renderer.h"
#include "engine/system/App.h"
#include "framework/motion/transitions/LookTransitions.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/Materials.h"

namespace framework {

/// Toolbox.
class MaterialFloatTransitionWidget : public TransitionWidget
{
public:
    std::string propertyName = "_Cutoff";
    bool useSharedMaterial = false;
    float outValue = 0, inValue = 1;

    /// Only while it is authored, as in the game the material is usually already on its way.
    void SaveStateProperties(bool isIn) override
    {
        // Play is tested first, so in the game MyMaterial isn't even called and both ends keep
        // their authored values.
        if (const Material* material = App::IsPlaying() ? nullptr : MyMaterial())
            (isIn ? inValue : outValue) = material->Float(propertyName);
    }

protected:
    void UpdateTransitionProgress(float progress) override
    {
        // The value isn't held between the ends: with 0 and 1, a progress of 1.1 writes 1.1.
        // Without a material nothing is written.
        if (Material* material = MyMaterial())
            material->Float(propertyName, LerpUnclamped(outValue, inValue, progress));
    }

private:
    Material* MyMaterial() const
    {
        // Outside play the shared material is asked for whatever the flag says. In play
        // useSharedMaterial decides.
        return MaterialOf(Get<Renderer>(), useSharedMaterial || !App::IsPlaying());
    }

    DESCRIBE(
        MaterialFloatTransitionWidget, TransitionWidget, (propertyName, useSharedMaterial, outValue, inValue))
};

/// Toolbox: Moves or scales a texture on its renderer's material.
class MaterialVector2TransitionWidget : public TransitionWidget
{
public:
    enum class OperationTypes
    {
        SetTextureScale,
        SetTextureOffset
    };

    std::string propertyName = "_MainTex";
    // Decides which texture property is both saved and written. The ends are plain vectors, so
    // after a change of operation they still hold values meant for the other property.
    OperationTypes operation = OperationTypes::SetTextureScale;
    Vec2 outValue, inValue{1, 1};

    void SaveStateProperties(bool isIn) override
    {
        // Unlike the float widget above, this also saves during play, from the material that
        // MyMaterial picks at that time.
        if (const Material* material = MyMaterial())
            (isIn ? inValue : outValue) = operation == OperationTypes::SetTextureScale
                ? material->TextureScale(propertyName)
                : material->TextureOffset(propertyName);
    }

protected:
    void UpdateTransitionProgress(float progress) override
    {
        Material* material = MyMaterial();
        if (!material)
            return;
        // Each axis is interpolated by itself: from (0, 0) to (1, 1), progress 0.5 gives (0.5,
        // 0.5).
        const Vec2 value = LerpUnclamped(outValue, inValue, progress);
        if (operation == OperationTypes::SetTextureScale)
            material->TextureScale(propertyName, value);
        else
            material->TextureOffset(propertyName, value);
    }

private:
    // There is no flag here: the shared material is used outside play and the renderer's own one
    // in play.
    Material* MyMaterial() const { return MaterialOf(Get<Renderer>(), !App::IsPlaying()); }

    DESCRIBE(MaterialVector2TransitionWidget, TransitionWidget, (propertyName, operation, outValue, inValue))
};
DESCRIBE_ENUM(MaterialVector2TransitionWidget::OperationTypes, SetTextureScale, SetTextureOffset)

/// Toolbox: Slides the main texture of the renderer's own material.
class UvTransitionManager : public ValueTransitionManager
{
public:
    // Offsets count in whole textures, so ends that differ by 1 on an axis look alike on a
    // repeating texture, and the slide between them passes one full tile.
    Vec2 inOffset, outOffset{1, 0};

protected:
    void OnProgressValueUpdated(float progress) override
    {
        // Passes false in every case, so the shared material isn't asked for here, even outside
        // play.
        if (Material* material = MaterialOf(Get<Renderer>(), false))
            material->MainTextureOffset(LerpUnclamped(outOffset, inOffset, progress));
    }

    DESCRIBE(UvTransitionManager, ValueTransitionManager, (inOffset, outOffset))
};

/// Toolbox: Runs through a gradient of colours, from out at its beginning to in at its end.
class ColorGradientTransitionWidget : public TransitionWidget
{
public:
    Gradient gradient;
    Ref<ColorDisplayer> colorDisplayer; ///< None: the one on the object.

    // Gradient time is the same as progress, so the in colour is the key at time 1 and the out
    // colour the key at time 0.
    void SetColorIn(Color color) { SetKey(1, color); }
    void SetColorOut(Color color) { SetKey(0, color); }

    // Replaces only the key at that end with the colour now displayed. Keys in between stay.
    void SaveStateProperties(bool isIn) override { SetKey(isIn ? 1 : 0, Displayer().Color()); }

protected:
    void UpdateTransitionProgress(float progress) override
    {
        Displayer().Display(gradient.Evaluate(progress));
    }

private:
    ColorDisplayer& Displayer() { return GetOrAdd<GenericColorDisplayer>(colorDisplayer, *this); }
    // Puts one colour key and one alpha key at the given time, in place of those already there.
    // The gradient keeps the two kinds in separate lists, so both have to be rebuilt.
    void SetKey(float time, Color color)
    {
        // Works on a copy and hands the whole list back through the setter. Keys at 0, 0.5 and 1
        // with a new key for time 0 become 0.5, 1, 0, as the new key goes to the end.
        const auto replace = [time](auto keys, auto key) {
            std::vector list(keys.begin(), keys.end());
            // Exact comparison is enough for the times 0 and 1 that the callers pass, as both are
            // exact floats. A key at 0.99 counts as another key and is kept.
            std::erase_if(list, [time](const auto& old) { return old.time == time; });
            list.push_back(key);
            return list;
        };
        gradient.ColorKeys(replace(gradient.ColorKeys(), Gradient::ColorKey{color, time}));
        // The alpha of the colour goes into its own key, so a fade given in the colour reaches the
        // alpha list too.
        gradient.AlphaKeys(replace(gradient.AlphaKeys(), Gradient::AlphaKey{color.a, time}));
    }

    DESCRIBE(ColorGradientTransitionWidget, TransitionWidget, (gradient, colorDisplayer),
        (SetColorIn, SetColorOut))
};

/// Toolbox: Tells a scene of a number between two ends.
template<class Base>
class FloatTransition : public Base
{
public:
    float inValue = 1, outValue = 0;
    FloatEvent onValueUpdate;

    float InValue() const { return inValue; }
    // The setters only store the number. Listeners hear of it with the next Tell.
    void InValue(float value) { inValue = value; }
    float OutValue() const { return outValue; }
    void OutValue(float value) { outValue = value; }

protected:
    // Listeners get the interpolated number, not the progress. With outValue 10 and inValue 20,
    // progress 0.25 raises 12.5, and progress beyond 1 raises more than 20.
    void Tell(float progress) { onValueUpdate.Raise(LerpUnclamped(outValue, inValue, progress)); }

    DESCRIBE(FloatTransition, Base, (inValue, outValue, onValueUpdate),
        ((void(float))InValue, (void(float))OutValue))
};

/// Toolbox.
class FloatTransitionWidget : public FloatTransition<TransitionWidget>
{
public:
    void SetInValue(NumberBehaviour* number) { inValue = NumberBehaviour::Get(number, inValue); }
    void SetOutValue(NumberBehaviour* number) { outValue = NumberBehaviour::Get(number, outValue); }

    // Does nothing, because the number only goes out through the event and there is no property to
    // read it back from.
    void SaveStateProperties(bool) override {}

protected:
    void UpdateTransitionProgress(float progress) override { Tell(progress); }

    DESCRIBE(FloatTransitionWidget, FloatTransition, (), (SetInValue, SetOutValue))
};

/// Toolbox.
class GenericValueTransitionManager : public FloatTransition<ValueTransitionManager>
{
protected:
    void OnProgressValueUpdated(float progress) override { Tell(progress); }

    DESCRIBE(GenericValueTransitionManager, FloatTransition, ())
};

}
