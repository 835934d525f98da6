// How the lines of a mission sound, and show that they are being held.
#include "engine/audio/AudioSource.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/TransitionManager.h"
#include "game/missions/Mission.h"
#include "game/stories/displays/MissionDisplayer.h"

namespace game {

/// Keeps the lines of a mission silent until their sheet is fully shown.
class MissionCompositeDisplayerChildrenAudioMuter : public Component
{
    using Self = MissionCompositeDisplayerChildrenAudioMuter;

public:
    // Without one the lines are never muted.
    Ref<TransitionManager> rootTransition;

    // Reads the state of the sheet afresh at each call, so it may be called at any time and as
    // often as wanted.
    void UpdateChildrenAudioMute()
    {
        const MissionCompositeDisplayer* displayer = Get<MissionCompositeDisplayer>();
        if (!displayer)
            return;
        const bool isMute = rootTransition && !rootTransition->IsStateIn();
        for (const MissionDisplayer* child : displayer->ChildMissionDisplayers())
            if (child)
                child->object->EachBelow<AudioSource>(
                    [isMute](AudioSource& source) { source.Mute(isMute); }, true);
    }

    void OnEnable() override
    {
        // A rebuild replaces the lines with new objects, whose sources know nothing of the mute
        // set on the old ones.
        if (MissionCompositeDisplayer* displayer = Get<MissionCompositeDisplayer>())
            displayer->ChildDisplayersRebuilt.Add(this, &Self::OnRebuilt);
        if (rootTransition) {
            // Sound comes back when the sheet has fully arrived and stops as soon as it starts to
            // leave, so both movements are silent.
            rootTransition->TransitionInCompleted.Add(this, &Self::OnTransition);
            rootTransition->TransitionOutStarted.Add(this, &Self::OnTransition);
        }
        // The lines may have been built and the sheet moved before this was listening, so the
        // present state is applied at once.
        UpdateChildrenAudioMute();
    }
    // Takes back each subscription of OnEnable. rootTransition must therefore stay the same while
    // this is enabled, or the handlers would remain on the old one.
    void OnDisable() override
    {
        if (MissionCompositeDisplayer* displayer = Get<MissionCompositeDisplayer>())
            displayer->ChildDisplayersRebuilt.Remove(this, &Self::OnRebuilt);
        if (rootTransition) {
            rootTransition->TransitionInCompleted.Remove(this, &Self::OnTransition);
            rootTransition->TransitionOutStarted.Remove(this, &Self::OnTransition);
        }
    }

private:
    void OnRebuilt(MissionCompositeDisplayer*) { UpdateChildrenAudioMute(); }
    void OnTransition(TransitionManager*, bool, TransitionManager::StateTypes) { UpdateChildrenAudioMute(); }

    DESCRIBE(
        MissionCompositeDisplayerChildrenAudioMuter, Component, (rootTransition), (UpdateChildrenAudioMute))
};

/// Shows how much longer the displayed mission must be held to stay done.
class MissionOverrideCompleteUiController : public LanguageChangeAwareBehavior
{
public:
    Ref<TransitionManager> overrideCompleteUiTransition;
    Ref<NumberBehaviour> overrideCompleteProgress;
    Ref<BoolBehaviour> syncIsCountingDown;
    LocalizedText countDownTextFormat; ///< {0} the seconds needed, {1} those held.

    MissionDisplayer* MyMissionDisplayer() const { return Get<MissionDisplayer>(); }
    Mission* DisplayingMission() const
    {
        return MyMissionDisplayer() ? MyMissionDisplayer()->Mission() : nullptr;
    }

    // The format is kept as a plain string, so it has to be fetched again for each language. The
    // frame step follows at once, so that the words don't stay in the old language until the next
    // frame.
    void ResponseToLanguage(LocalizationLanguageTypes) override
    {
        format = countDownTextFormat.ToString();
        OnFrame();
    }

    void OnFrame() override
    {
        const Mission* mission = DisplayingMission();
        // Without a mission a default count-down stands in, so that the transition and the
        // progress below need no case of their own.
        const MissionCompleteCountDown countDown =
            mission ? mission->overrideCompleteCountDown : MissionCompleteCountDown();
        if (overrideCompleteUiTransition)
            overrideCompleteUiTransition->IsStateIn(countDown.enabled);
        if (overrideCompleteProgress)
            overrideCompleteProgress->Progress(countDown.Progress());
        // The mission is read only if the count-down runs. A default count-down must therefore
        // never be counting, as mission is null then.
        BoolBehaviour::Set(syncIsCountingDown.Get(), countDown.IsCountingDown() && mission->Enabled());

        MissionDisplayer* displayer = MyMissionDisplayer();
        if (!displayer)
            return;
        // Takes back only the text added under this source; what others have added to the
        // description stays.
        if (!countDown.enabled)
            return displayer->RemoveAppendedDescription(this);
        // The buffer is kept between frames and must be emptied before it is filled again.
        text.clear();
        Strings::FormatTo(text, format, countDown.CountDownTime(), countDown.TimeElapsed());
        // Called in every frame while the count-down is enabled. It replaces this source's earlier
        // text rather than adding another, and the displayer writes the description anew only if
        // the words differ.
        displayer->SetAppendedDescription(this, text);
    }

private:
    std::string format, text;

    DESCRIBE(MissionOverrideCompleteUiController, LanguageChangeAwareBehavior,
        (overrideCompleteUiTransition, overrideCompleteProgress, syncIsCountingDown, countDownTextFormat))
};

}
