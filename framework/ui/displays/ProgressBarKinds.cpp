#include "engine/ui/graphics/UiImage.h"
#include "engine/ui/widgets/Slider.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/ui/displays/ProgressBar.h"
#include "framework/values/derived/LoopGuard.h"

namespace framework {

/// Shows progress as a colour between two.
class ColorTweenProgressBar : public ProgressBar
{
public:
    Color colorFrom = Color::Black;
    Color colorTo = Color::White;
    Curve colorLerpByProgress{{0, 0}, {1, 1}};

protected:
    void UpdateProgressDisplay(float progress) override
    {
        Get<ColorDisplayer>()->Color(Lerp(colorFrom, colorTo, colorLerpByProgress.Evaluate(progress)));
    }

    DESCRIBE(ColorTweenProgressBar, ProgressBar, (colorFrom, colorTo, colorLerpByProgress))
};

/// Toolbox: Hands its progress on to other bars.
class CompositeProgressBar : public ProgressBar
{
public:
    std::vector<Ref<ProgressBar>> childProgressBars;

    void OnAuthored() override
    {
        if (childProgressBars.empty())
            for (ProgressBar* bar : GetAllBelow<ProgressBar>(true))
                if (bar != this)
                    childProgressBars.push_back(bar);
    }

protected:
    void UpdateProgressDisplay(float progress) override
    {
        loopGuard.Run(*this, [&] {
            for (size_t i = 0; i < childProgressBars.size(); ++i)
                if (childProgressBars[i])
                    childProgressBars[i]->CurrentProgress(progress);
                else
                    Log::Warning(this, "{0} has no progress bar at place {1}.", *object, i);
        });
    }

private:
    LoopGuard loopGuard;

    DESCRIBE(CompositeProgressBar, ProgressBar, (childProgressBars))
};

/// Toolbox: Tells scenes of its progress.
class FloatProgressBar : public ProgressBar
{
public:
    BoundEvent<float> onProgressUpdate;

protected:
    void UpdateProgressDisplay(float progress) override { onProgressUpdate.Raise(progress); }

    DESCRIBE(FloatProgressBar, ProgressBar, (onProgressUpdate))
};

/// Toolbox: Fills the image of its object.
class ImageFillProgressBar : public ProgressBar
{
protected:
    void UpdateProgressDisplay(float progress) override { Get<UiImage>()->FillAmount(progress); }

    DESCRIBE(ImageFillProgressBar, ProgressBar, ())
};

/// Toolbox: Shows progress by a number that its renderer's material knows.
class MaterialFloatPropertyProgressBar : public ProgressBar
{
public:
    std::string propertyName = "_RotateProgress";
    float emptyValue = 0;
    float fullValue = 1;

protected:
    void UpdateProgressDisplay(float progress) override
    {
        Get<Renderer>()->OwnMaterial()->Float(propertyName, Lerp(emptyValue, fullValue, progress));
    }

    DESCRIBE(MaterialFloatPropertyProgressBar, ProgressBar, (propertyName, emptyValue, fullValue))
};

/// Toolbox: Shows progress by where its object is.
class MoveProgressBar : public ProgressBar
{
public:
    Vec3 posEmpty;
    Vec3 posFull;

    // Where its object is now.
    void SetPositionEmpty() { posEmpty = transform->LocalPosition(); }
    void SetPositionFull() { posFull = transform->LocalPosition(); }

    void OnAuthored() override
    {
        SetPositionEmpty();
        SetPositionFull();
    }

protected:
    void UpdateProgressDisplay(float progress) override
    {
        transform->LocalPosition(Lerp(posEmpty, posFull, progress));
    }

    DESCRIBE(MoveProgressBar, ProgressBar, (posEmpty, posFull), (SetPositionEmpty, SetPositionFull))
};

/// Shows progress by how its object is turned, as the hand of a clock does.
class RotationProgressBar : public ProgressBar
{
public:
    Vec3 emptyEulerAngles;
    Vec3 fullEulerAngles{0, 0, -360};

protected:
    void UpdateProgressDisplay(float progress) override
    {
        transform->LocalEulers(Lerp(emptyEulerAngles, fullEulerAngles, progress));
    }

    DESCRIBE(RotationProgressBar, ProgressBar, (emptyEulerAngles, fullEulerAngles))
};

/// Moves the slider of its object.
class SliderProgressBar : public ProgressBar
{
public:
    /// So that one sees whether there is anything yet, and whether something is still missing.
    bool remapProgress = false;
    float minValueForNotEmptyProgress = 0;
    float maxValueForNotFullProgress = 1;

protected:
    void UpdateProgressDisplay(float progress) override
    {
        const Ref<Slider> slider = Get<Slider>();
        if (!slider)
            return;
        if (remapProgress && progress > 0 && progress < 1)
            progress = Lerp(minValueForNotEmptyProgress, maxValueForNotFullProgress, progress);
        slider->NormalizedValue(Clamp01(progress));
    }

    DESCRIBE(SliderProgressBar, ProgressBar,
        (remapProgress, minValueForNotEmptyProgress, maxValueForNotFullProgress))
};

/// Toolbox: Writes its progress in percent on the text displayer of its object.
class TextProgressBar : public ProgressBar
{
public:
    std::string textFormat = "{0:0}%";

protected:
    void UpdateProgressDisplay(float progress) override
    {
        Get<TextDisplayer>()->Text(Strings::Format(textFormat, progress * 100));
    }

    DESCRIBE(TextProgressBar, ProgressBar, (textFormat))
};

/// Toolbox: Tells scenes when a bar begins and ends to move.
class ProgressBarEventTrigger : public Component
{
public:
    Ref<ProgressBar> progressBar;
    BoundEvent<> tweenStarted;
    BoundEvent<> tweenCompleted;

    void OnCreate() override
    {
        if (!progressBar)
            return;
        progressBar->TweenStarted.Add(this, &ProgressBarEventTrigger::OnTweenStarted);
        progressBar->TweenCompleted.Add(this, &ProgressBarEventTrigger::OnTweenCompleted);
    }

private:
    void OnTweenStarted(ProgressBar*, float, float) { tweenStarted.Raise(); }
    void OnTweenCompleted(ProgressBar*) { tweenCompleted.Raise(); }

    DESCRIBE(ProgressBarEventTrigger, Component, (progressBar, tweenStarted, tweenCompleted))
};

}
