/*
 * Finds the picture and text that stand for an action under an input method, and hands them to
 * scenes. The mapper follows copySourceAction to the action that holds the elements, then tries
 * its overrides, its defaults and its fallback, in this order. VinputActionAssetSync raises the
 * results as events when it is enabled, when its actor changes and when the input method changes.
 * The animation player shows the frames of a single element in a routine that OnEnable starts and
 * OnDisable stops.
 */
#include "framework/input/VinputAction.h"
#include "framework/values/SpriteDisplayer.h"

namespace framework {

const VinputActionElementMapper& VinputActionElementMapper::Source() const
{
    constexpr int longestChain = 16; // Copies that go round in a circle end too.
    const VinputActionElementMapper* source = this;
    for (int i = 0; i < longestChain && source->copySourceAction; ++i)
        source = &source->copySourceAction->elementMapper;
    // If A copies B and B copies C, this is the mapper of C. After the longest chain it is the one
    // reached by then, even if that one copies too.
    return *source;
}

VinputElementAsset* VinputActionElementMapper::GetElementByInputMethod(InputMethod inputMethod) const
{
    // All three steps below read the source's tables. While an action copies another, its own ones
    // aren't asked, overrides included.
    const VinputActionElementMapper& source = Source();
    if (VinputElementAsset* element = source.overrideElementByInputMethodDict.Get(inputMethod))
        return element;
    if (VinputElementAsset* element = source.defaultElementByInputMethodDict.Get(inputMethod))
        return element;
    return source.fallbackElement;
}

void VinputActionElementMapper::OverrideElementForInputMethod(
    InputMethod inputMethod, VinputElementAsset* element)
{
    if (element)
        overrideElementByInputMethodDict.Set(inputMethod, element);
    else
        Log::Warning({}, "Override element for {0} cannot be null.", inputMethod);
}

// Drops the elements that Source() would pass over, so that they aren't saved along with a copy.
// Overrides aren't among the described fields and stay as they are.
void VinputActionElementMapper::OnBeforeSerialize()
{
    if (!copySourceAction)
        return;
    if (defaultElementByInputMethodDict.Count() > 0) {
        defaultElementByInputMethodDict = {};
        Log::Info(copySourceAction, "copySourceAction is not null. defaultElementByInputMethodDict cleared.");
    }
    if (fallbackElement) {
        fallbackElement = nullptr;
        Log::Info(copySourceAction, "copySourceAction is not null. fallbackElement cleared.");
    }
}

VinputElementAsset* VinputActionAssetSync::ActorCurrentElement() const
{
    const Ref<VinputActionAsset> action = Actor();
    return action ? action->elementMapper.CurrentElement() : nullptr;
}

Ref<VinputActionAsset> VinputActionAssetSync::DefaultActor() const
{
    // The field takes any component, so the cast finds out whether it has an action. One of
    // another kind counts as no source.
    const auto* source =
        actionAssetSource ? dynamic_cast<const IVinputActionAssetSource*>(actionAssetSource.Get()) : nullptr;
    return source ? source->ActionAsset() : nullptr;
}

void VinputActionAssetSync::Sync()
{
    static const LocalizedText none;
    const Ref<VinputActionAsset> action = Actor();
    const Ref<VinputElementAsset> element = ActorCurrentElement();
    // All five events are raised even without an action or element. The empty texts and null tell
    // listeners to drop what they got before.
    title.Raise(action ? action->title : none);
    elementTitle.Raise(element ? element->title : none);
    elementGlyphSprite.Raise(element ? element->glyphSprite : nullptr);
    elementGlyphLabel.Raise(element ? element->glyphLabel : none);
    elementAsset.Raise(element);
}

void VinputActionAssetSync::OnEnable()
{
    // Changes of method while this was disabled weren't heard, so the state is sent anew before
    // listening again.
    Sync();
    InputMethodDetector::InputMethodChanged.Add(this, &VinputActionAssetSync::OnInputMethodChanged);
}

void VinputActionAssetSync::OnDisable()
{
    InputMethodDetector::InputMethodChanged.Remove(this, &VinputActionAssetSync::OnInputMethodChanged);
}

void VinputActionAssetSync::OnActorChanged(Ref<VinputActionAsset> previous)
{
    AgentBehaviour::OnActorChanged(previous);
    Sync();
}

/// Toolbox: Plays the moving picture of an element, round and round.
class VinputElementGlyphAnimationPlayer : public Component
{
public:
    Ref<VinputElementAsset> vinputElement;
    bool ignoreTimeScale = true;
    bool setImageOverrideSprite = true; ///< Leaves the image's own sprite as it is.

    VinputElementAsset* VinputElement() const { return vinputElement; }
    void VinputElement(VinputElementAsset* value)
    {
        // Setting the same element again leaves a running animation where it is instead of
        // restarting it.
        if (vinputElement == value)
            return;
        vinputElement = value;
        // While disabled, only the field changes; OnEnable then starts the new animation.
        if (EnabledAndActive())
            HasAnimationToPlay() ? Play() : Stop();
    }
    bool HasAnimationToPlay() const { return vinputElement && !vinputElement->glyphAnimationFrames.empty(); }
    void Play() { RestartRoutine("AnimationLoop", AnimationLoop()); }
    void Stop() { StopRoutine("AnimationLoop"); }

    void OnEnable() override
    {
        if (HasAnimationToPlay())
            Play();
    }
    void OnDisable() override { Stop(); }

private:
    Routine AnimationLoop()
    {
        while (vinputElement) {
            Show(vinputElement->glyphSprite);
            // The element is tested again at each frame, as it may have become null or got fewer
            // frames during a pause.
            for (size_t i = 0; vinputElement && i < vinputElement->glyphAnimationFrames.size(); ++i) {
                // A copy, because the list may change during the pauses and a reference into it
                // could then dangle.
                const VinputElementAsset::GlyphAnimationFrame frame = vinputElement->glyphAnimationFrames[i];
                co_await Pause(frame.timeBefore);
                Show(frame.sprite);
                co_await Pause(frame.timeAfter);
            }
            // Gives at least one wait per round. Without it, an element with no frames would keep
            // the loop going forever within one frame.
            co_await NextFrame();
        }
    }
    Wait Pause(float seconds) const { return ignoreTimeScale ? RealSeconds(seconds) : Seconds(seconds); }
    void Show(Sprite* sprite)
    {
        // Made once, so the value of setImageOverrideSprite at the first picture counts, and later
        // changes of it have no effect.
        if (!displayer)
            displayer.emplace(object, setImageOverrideSprite);
        displayer->Sprite(sprite);
    }

    std::optional<SpriteDisplayer> displayer;

    DESCRIBE(VinputElementGlyphAnimationPlayer, Component,
        (vinputElement, ignoreTimeScale, setImageOverrideSprite),
        ((void(VinputElementAsset*))VinputElement, Play, Stop, HasAnimationToPlay))
};

}
