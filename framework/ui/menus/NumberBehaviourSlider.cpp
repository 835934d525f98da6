#include "engine/ui/widgets/Slider.h"
#include "framework/values/NumberBehaviour.h"
#include "framework/wiring/agents/Agent.h"

namespace framework {

/// The slider beside it shows a number and changes it.
class NumberBehaviourSlider : public AgentBehaviour<NumberBehaviour>
{
public:
    Slider* MySlider() const { return Get<Slider>(); }

    void OnEnable() override
    {
        UpdateSlider();
        if (Slider* slider = MySlider())
            slider->onValueChanged.Add(this, &NumberBehaviourSlider::OnSliderChanged);
        Listen(Actor(), true);
    }
    void OnDisable() override
    {
        hasUpdatedSliderByNumber = false;
        if (Slider* slider = MySlider())
            slider->onValueChanged.Remove(this, &NumberBehaviourSlider::OnSliderChanged);
        Listen(Actor(), false);
    }

protected:
    void OnActorChanged(Held<NumberBehaviour> previous) override
    {
        Listen(previous, false);
        if (EnabledAndActive())
            Listen(Actor(), true);
        AgentBehaviour::OnActorChanged(previous);
        UpdateSlider();
    }

private:
    void Listen(const Ref<NumberBehaviour>& number, bool value)
    {
        if (number && value)
            number->ValueAsFloatChanged.Add(this, &NumberBehaviourSlider::OnNumberChanged);
        else if (number)
            number->ValueAsFloatChanged.Remove(this, &NumberBehaviourSlider::OnNumberChanged);
    }
    void UpdateSlider()
    {
        hasUpdatedSliderByNumber = false;
        const Ref<NumberBehaviour> number = Actor();
        Slider* slider = MySlider();
        if (number && slider) {
            slider->Minimum(number->MinValueAsFloat());
            slider->Maximum(number->MaxValueAsFloat());
            slider->Value(number->ValueAsFloat());
        }
        hasUpdatedSliderByNumber = true;
    }
    void OnSliderChanged(float value)
    {
        const Ref<NumberBehaviour> number = Actor();
        if (!hasUpdatedSliderByNumber || !number)
            return;
        isSettingNumberBySlider = true;
        number->ValueAsFloat(value);
        isSettingNumberBySlider = false;
    }
    // A number that takes only a part of what the slider says must not pull it back while it is dragged.
    void OnNumberChanged(NumberBehaviour*, float)
    {
        if (!isSettingNumberBySlider)
            UpdateSlider();
    }

    bool hasUpdatedSliderByNumber = false; ///< Changes of the slider from now on come from the player.
    bool isSettingNumberBySlider = false;

    DESCRIBE(NumberBehaviourSlider, AgentBehaviour<NumberBehaviour>, ())
};

}
