/*
 * Covers the screen through a single lasting object that draws nothing itself. Instance makes it
 * on first use and gives it a child, either one offered by a scene or a plain colour. Each
 * transition asked of the parent raises a trigger, whose handler copies the parent's timing to the
 * child and starts the same transition there. Callers may change the timing on the parent
 * beforehand, and it stays changed until RestoreDefaultTransitionProperties is called.
 */
#include "framework/scene/GlobalScreenTransition.h"
#include "engine/system/Reset.h"
#include "engine/system/Screen.h"
#include "engine/ui/Gui.h"
#include "framework/wiring/commands/TransitionCommandBase.h"

namespace framework {

Ref<GlobalScreenTransition> GlobalScreenTransition::instance;

static const char* const name = "GlobalScreenTransition";

void ColorScreenTransition::OnGui()
{
    // Fully uncovered, there is nothing to draw.
    if (ProgressValue() == 0)
        return;
    // Progress scales the alpha of the colour: at progress 0.25, an alpha of 0.8 is drawn as 0.2.
    Gui::Color({color.r, color.g, color.b, color.a * ProgressValue()});
    Gui::Depth(-1);
    Gui::DrawTexture({0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())});
}

GlobalScreenTransition& GlobalScreenTransition::Instance()
{
    static const ResetAtStart reset{[] { instance = nullptr; }};
    if (instance)
        return *instance;
    SceneObject* host = SceneObject::Make(name);
    GlobalScreenTransition* made = host->Add<GlobalScreenTransition>();
    // Has to be set before the defaults are restored, since RestoreDefaultTransitionProperties
    // works on instance and does nothing while it is empty. FindChild comes in between, because it
    // may replace those defaults.
    instance = made;
    made->FindChild();
    RestoreDefaultTransitionProperties();
    KeepAcrossLoads(host);
    return *made;
}

void GlobalScreenTransition::FindChild()
{
    if (SceneObject* offered = Scenes::FirstWithTag(name))
        childTransition = offered->Get<ValueTransitionManager>();
    // An offered child brings its own delays, durations and easing, which become the defaults. The
    // plain colour takes those of TransitionProperties instead.
    if (childTransition)
        defaultTransitionProperties = TransitionProperties::Of(*childTransition);
    else
        childTransition = SceneObject::Make(name)->Add<ColorScreenTransition>();
    // Under the lasting object the child isn't lost with the scene that offered it.
    childTransition->object->SetParent(object);
}

void GlobalScreenTransition::RestoreDefaultTransitionProperties()
{
    if (!instance)
        return;
    instance->defaultTransitionProperties.SetTo(*instance);
    // Set on parent and child alike, so that a time scale of zero stops neither of them and the
    // two stay together.
    instance->ignoreTimeScale = true;
    if (instance->childTransition)
        instance->childTransition->ignoreTimeScale = true;
}

void GlobalScreenTransition::SetChildColorScreenTransitionColor(engine::Color color)
{
    // Only the plain colour can be tinted; a child of another type stays as it is, and a warning
    // is logged.
    if (auto* screen = childTransition ? childTransition->As<ColorScreenTransition>() : nullptr)
        screen->color = color;
    else
        Log::Warning(childTransition, "{0} failed: {1} ({2}) is not {3}.",
            "SetChildColorScreenTransitionColor", "childTransition", childTransition,
            "ColorScreenTransition");
}

void GlobalScreenTransition::OnCreate()
{
    // A second one, for instance placed in a scene, removes itself and returns before it
    // subscribes, so it never drives a child. While Instance is still adding the first, instance
    // is empty and this test lets it through.
    if (instance && instance != this) {
        Destroy(this);
        return;
    }
    ValueTransitionManager::OnCreate();
    TransitionInTriggered.Add(this, &GlobalScreenTransition::HandleTransitionInTriggered);
    TransitionOutTriggered.Add(this, &GlobalScreenTransition::HandleTransitionOutTriggered);
}

// With the same delay and time, the child is always where this one is.
void GlobalScreenTransition::HandleTransitionInTriggered(TransitionManager*, bool instant, StateTypes)
{
    if (!childTransition)
        return;
    // Copied at every trigger and not just once, because callers such as LoadSceneCommand set
    // durations on the parent shortly before they start it.
    TransitionProperties::Of(*this).SetTo(*childTransition);
    childTransition->TransitionIn(instant);
}

void GlobalScreenTransition::HandleTransitionOutTriggered(TransitionManager*, bool instant, StateTypes)
{
    if (!childTransition)
        return;
    TransitionProperties::Of(*this).SetTo(*childTransition);
    childTransition->TransitionOut(instant);
}

GlobalScreenTransition::TransitionProperties GlobalScreenTransition::TransitionProperties::Of(
    const ValueTransitionManager& transition)
{
    // The order has to match the fields of TransitionProperties, as they are filled by position;
    // swapped durations would still compile.
    return {transition.delayIn, transition.DurationIn(), transition.delayOut, transition.DurationOut(),
        transition.EaseIn(), transition.EaseOut()};
}

void GlobalScreenTransition::TransitionProperties::SetTo(ValueTransitionManager& transition) const
{
    transition.delayIn = delayIn;
    transition.delayOut = delayOut;
    transition.DurationIn(durationIn);
    transition.DurationOut(durationOut);
    transition.EaseIn(easeIn);
    transition.EaseOut(easeOut);
}

/// Lets scenes bind the cover of the screen.
class GlobalScreenTransitionFunctions : public Component
{
public:
    void TintBlack() { Screen().SetChildColorScreenTransitionColor({0, 0, 0, 1}); }
    void TintWhite() { Screen().SetChildColorScreenTransitionColor({1, 1, 1, 1}); }
    void TransitionIn() { Screen().TransitionIn(); }
    void TransitionIn(bool instant) { Screen().TransitionIn(instant); }
    void TransitionOut() { Screen().TransitionOut(); }
    void TransitionOut(bool instant) { Screen().TransitionOut(instant); }

private:
    static GlobalScreenTransition& Screen() { return GlobalScreenTransition::Instance(); }

    DESCRIBE(GlobalScreenTransitionFunctions, Component, (),
        (TintBlack, TintWhite, (void())TransitionIn, (void(bool))TransitionIn, (void())TransitionOut,
            (void(bool))TransitionOut))
};

/// Toolbox: Covers and uncovers the screen.
class GlobalScreenTraisitionCommand : public TransitionCommandBase
{
    // Asking for the transition creates the screen cover if there is none yet.
    TransitionManager* Transition() const override { return &GlobalScreenTransition::Instance(); }

    DESCRIBE(GlobalScreenTraisitionCommand, TransitionCommandBase, ())
};

}
