// The strip that tells where the day stands: the act, the hour and the phase.
#include "framework/languages/LocalizedText.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/motion/following/CopyTransformValues.h"
#include "framework/ui/displays/ProgressBar.h"
#include "framework/wiring/SerializableDictionary.h"
#include "framework/wiring/TransitionManager.h"
#include "game/flow/GameDirector.h"
#include "game/flow/GameSceneController.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"
#include "game/stories/records/StoryPlayRecordStorage.h"

namespace game {

// Base of the strip's parts, which StagesPanel refreshes together. The empty language handler lets
// a part without translated words ignore the change; one with words overrides it.
class StagesUiComponent : public LanguageChangeAwareBehavior
{
public:
    virtual void UpdateDisplay() = 0;
    virtual void UpdateDisplayInstantly() = 0;

    void ResponseToLanguage(LocalizationLanguageTypes) override {}

    DESCRIBE(StagesUiComponent, LanguageChangeAwareBehavior, (), (UpdateDisplay, UpdateDisplayInstantly))
};

/// Refreshes the parts of the strip together.
class StagesPanel : public Component
{
public:
    std::vector<Ref<StagesUiComponent>> uiComponents;

    void UpdateAllDisplay() { Each(&StagesUiComponent::UpdateDisplay); }
    void UpdateAllDisplayInstantly() { Each(&StagesUiComponent::UpdateDisplayInstantly); }

private:
    // Takes a pointer to a virtual method, so each part runs its own override, and both public
    // refreshes share the null check.
    void Each(void (StagesUiComponent::*update)())
    {
        for (StagesUiComponent* part : uiComponents)
            if (part)
                (part->*update)();
    }

    DESCRIBE(StagesPanel, Component, (uiComponents), (UpdateAllDisplay, UpdateAllDisplayInstantly))
};

/// Tells which act is played, or that it is the ending or free play.
class StagesActUi : public StagesUiComponent
{
public:
    LocalizedText actNumberTextFormat, endingText, freeModeText;
    Ref<GenericTextDisplayer> textDisplayer;
    Ref<TransitionManager> textTransition;

    std::string DisplayingText() const { return textDisplayer ? textDisplayer->Text() : std::string(); }
    std::string GetHeaderText() const { return HeaderNow().ToString(); }

    // Compares what is on display with what the story now calls for, so repeated calls with
    // nothing new don't replay the transition. A call while the old text is still going out starts
    // the routine anew.
    void UpdateDisplay() override
    {
        if (DisplayingText() != GetHeaderText())
            RestartRoutine("ChangeHeader", ChangeHeader());
    }
    void UpdateDisplayInstantly() override
    {
        // Stopped before the comparison, or a change still waiting on its transition would go on
        // and animate the text after it was to be settled at once.
        StopRoutine("ChangeHeader");
        if (DisplayingText() == GetHeaderText())
            return;
        ShowHeader();
        if (textTransition)
            textTransition->TransitionIn(true);
    }

    void OnStart() override { UpdateDisplayInstantly(); }
    /// While a result is told, its act is still the one that is shown.
    void ResponseToLanguage(LocalizationLanguageTypes) override
    {
        // Rewords the remembered header instead of asking HeaderNow(), which may already have
        // moved on to the next act. The text pointer is null until ShowHeader() has run once, and
        // ToString() would dereference it.
        if (textDisplayer && shown.text)
            textDisplayer->Text(shown.ToString());
    }

private:
    // Keeps the choice of text and the act number rather than the finished string, so that they
    // can be formatted again in another language. The pointer refers to a member of this
    // component.
    struct Header
    {
        const LocalizedText* text = nullptr;
        size_t act = 0;

        std::string ToString() const { return Strings::Format(text->ToString(), act); }
    };
    // Completion is asked first, so free play wins over a pending ending. The act is the number of
    // recorded plays plus one: two records give act 3. Needs a current story.
    Header HeaderNow() const
    {
        Story& story = *TempGameData::CurrentStory();
        return {story.IsCompleted()        ? &freeModeText
                : story.NeedToPlayEnding() ? &endingText
                                           : &actNumberTextFormat,
            story.PlayRecordStorage().Records().size() + 1};
    }
    void ShowHeader()
    {
        shown = HeaderNow();
        if (textDisplayer)
            textDisplayer->Text(shown.ToString());
    }
    // Swaps the words between going out and coming in. The header is worked out only after the
    // first wait, so it tells the state at that moment and not the one at the call.
    Routine ChangeHeader()
    {
        if (textTransition)
            co_await textTransition->TransitionOutRoutine();
        ShowHeader();
        if (textTransition)
            co_await textTransition->TransitionInRoutine();
    }

    Header shown;

    DESCRIBE(StagesActUi, StagesUiComponent,
        (actNumberTextFormat, endingText, freeModeText, textDisplayer, textTransition),
        (DisplayingText, GetHeaderText))
};

/// Tells the hour of the story's clock.
class StagesTimeUi : public StagesUiComponent
{
public:
    Ref<GenericTextDisplayer> timeTextDisplayer;
    std::string freeModeTimeText = "--:--";

    // A completed story has no hour to tell and gets the fixed text; otherwise the story's own
    // clock turns its time points into a string.
    std::string GetTimeText() const
    {
        Story& story = *TempGameData::CurrentStory();
        return story.IsCompleted() ? freeModeTimeText
                                   : story.Clock().TimePointsToTimeString(story.Points().Time());
    }
    void UpdateDisplay() override
    {
        if (timeTextDisplayer)
            timeTextDisplayer->Text(GetTimeText());
    }
    void UpdateDisplayInstantly() override { UpdateDisplay(); }

    void OnStart() override { UpdateDisplay(); }

    DESCRIBE(StagesTimeUi, StagesUiComponent, (timeTextDisplayer, freeModeTimeText), (GetTimeText))
};

/// Writes a number of time points as the hour that they come to in the current story.
class TimePointsDisplayer : public Component
{
public:
    Ref<GenericTextDisplayer> textDisplayer;

    void Display(int timePoints)
    {
        if (textDisplayer)
            textDisplayer->Text(
                TempGameData::CurrentStory()->Clock().TimePointsToTimeString(static_cast<float>(timePoints)));
    }

    DESCRIBE(TimePointsDisplayer, Component, (textDisplayer), (Display))
};

/// Slides a marker over the phases of the day, and lights decorating and the show in their colours.
class StagesSliderUi : public StagesUiComponent
{
public:
    using Phase = GameDirectorStateType;
    struct MarkerWaypointByGameDirectorStates : SerializableDictionary<Phase, Ref<Transform>>
    {
        DESCRIBE(MarkerWaypointByGameDirectorStates, SerializableDictionary, ())
    };
    struct FloatByGameDirectorStates : SerializableDictionary<Phase, float>
    {
        DESCRIBE(FloatByGameDirectorStates, SerializableDictionary, ())
    };

    Ref<CopyTransformValues> markerCopyTransform;
    MarkerWaypointByGameDirectorStates markerWaypointByStates;
    Ref<TransitionManager> decoStageTransition, showStageTransition;
    Ref<GradientProgressBar> showStageGradientBar;
    FloatByGameDirectorStates showStageGradientProgressByStates;
    BoundEvent<> onTweenSlider, onTweenLight; ///< Never for what is shown at once.

    void UpdateDisplay() override { DoUpdateDisplay(GameDirector::InstanceCurrentStateType(), false); }
    void UpdateDisplayInstantly() override
    {
        DoUpdateDisplay(GameDirector::InstanceCurrentStateType(), true);
    }
    // Shows the phase that After() gives while the director is still in the current one. An
    // UpdateDisplay() before the director moves on slides the marker back.
    void UpdateDisplayToNextStage()
    {
        DoUpdateDisplay(After(GameDirector::InstanceCurrentStateType()), false);
    }

    // GameStart is lit like Deco; each other phase lights the show. onTweenLight is raised at most
    // once a call, however many lights change.
    void DoUpdateDisplay(Phase phase, bool instant)
    {
        MoveMarker(markerWaypointByStates.Get(phase), instant);

        const bool isDeco = phase == Phase::GameStart || phase == Phase::Deco;
        // Read before Transit() below, which changes the state that is asked here. Only leaving
        // decoration is caught by this; on the way back the event depends on the bar's progress
        // changing.
        bool hasLightChanged = !isDeco && decoStageTransition && decoStageTransition->IsInOrTransitionIn();
        if (decoStageTransition)
            decoStageTransition->Transit(isDeco, instant);
        const float progress = showStageGradientProgressByStates.Get(phase);
        // A bar already at its value is left alone, so a repeated refresh starts no new tween and
        // raises no event for it.
        if (showStageGradientBar && showStageGradientBar->CurrentProgress() != progress) {
            instant ? showStageGradientBar->CurrentProgress(progress)
                    : showStageGradientBar->TweenProgressTo(progress);
            hasLightChanged = true;
        }
        if (showStageTransition)
            showStageTransition->Transit(!isDeco, instant);
        if (hasLightChanged && !instant)
            onTweenLight.Raise();
    }

    void OnStart() override { StartRoutine("ShowFirstPhase", ShowFirstPhase()); }

private:
    // MissionComplete leads round to Deco through the default case, and so does GameStart.
    static Phase After(Phase phase)
    {
        switch (phase) {
        case Phase::Deco:
            return Phase::MissionSelect;
        case Phase::MissionSelect:
            return Phase::PrepareMission;
        case Phase::PrepareMission:
            return Phase::DoMission;
        case Phase::DoMission:
            return Phase::MissionComplete;
        default:
            return Phase::Deco;
        }
    }
    void MoveMarker(Transform* waypoint, bool instant)
    {
        // The same target again is no move, so onTweenSlider isn't raised a second time for one
        // waypoint.
        if (!markerCopyTransform || markerCopyTransform->Target() == waypoint)
            return;
        markerCopyTransform->Target(waypoint);
        instant ? markerCopyTransform->CopyInstantly() : onTweenSlider.Raise();
    }
    Routine ShowFirstPhase()
    {
        co_await While([] {
            return !GameSceneController::Instance() ||
                GameSceneController::InstanceCurrentStateType() == GameSceneController::StateTypes::Opening;
        });
        // GameStart is waited out too, after the opening, so the first phase shown is the one that
        // follows it, set at once and without events.
        co_await While([] { return GameDirector::InstanceCurrentStateType() == Phase::GameStart; });
        UpdateDisplayInstantly();
    }

    DESCRIBE(StagesSliderUi, StagesUiComponent,
        (markerCopyTransform, markerWaypointByStates, decoStageTransition, showStageTransition,
            showStageGradientBar, showStageGradientProgressByStates, onTweenSlider, onTweenLight),
        (UpdateDisplayToNextStage))
};

}
