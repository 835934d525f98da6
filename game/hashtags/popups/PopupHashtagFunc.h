/*
 * Declares the states of a speaking prop and the function that chooses its line. The state
 * controller and the bubble's transition are wired in from outside, and the text leaves through
 * onTextChanged, so the function needn't know who shows it. The index and the list belong
 * together: whatever replaces the list must set the index anew.
 */
#pragma once
#include "framework/wiring/TransitionManager.h"
#include "framework/wiring/states/EnumGoFsmController.h"
#include "game/hashtags/HashtagFunction.h"
#include "game/hashtags/popups/PopupHashtag.h"

namespace game {

class SensePlayer;

enum class PopupHashtagStateType
{
    SensePlayer = 0,
    Display = 1,
    CoolDown = 2,
    PopupAddedAfterEntitySpawn = 3,
    DisplayInMissionComplete = 10
};
DESCRIBE_ENUM(PopupHashtagStateType, SensePlayer, Display, CoolDown, PopupAddedAfterEntitySpawn,
    DisplayInMissionComplete)

/// When a prop speaks and when it keeps quiet; what each state does is said in the template.
class PopupHashtagFsmController : public EnumGoFsmController<PopupHashtagStateType>
{
public:
    // Goes to Display from whichever state is current, without waiting for the player or the
    // cool-down.
    void Popup() { GotoState(PopupHashtagStateType::Display); }

    DESCRIBE(PopupHashtagFsmController, EnumGoFsmController<PopupHashtagStateType>, (), (Popup))
};

/// Chooses which of a prop's lines its speech bubble shows: the newest first.
class PopupHashtagFunc : public HashtagFuncForType<PopupHashtag>
{
public:
    Ref<SensePlayer> sensePlayer;
    Ref<PopupHashtagFsmController> fsmController;
    Ref<TransitionManager> uiTransition; ///< Shows and hides the bubble.
    float senseDistance = 0.5f;          ///< Beyond the prop.
    // Raised with an empty text when there is no line to show.
    BoundEvent<std::string> onTextChanged;
    BoundEvent<> onPopupAddedAfterEntitySpawn; ///< Not for the lines that it comes with.

    PopupHashtagFsmController* FsmController() const { return fsmController; }
    int DisplayingIndex() const { return displayingIndex; }
    /// Goes round.
    void DisplayingIndex(int value);
    // The newest line stands last, so -1 leads to the one before it; from index 0 it leads round
    // to the newest.
    void ChangeDisplayingIndexBy(int changeAmount) { DisplayingIndex(displayingIndex + changeAmount); }
    PopupHashtag* GetDisplayingPopupHashtag() const;
    // Without a transition it counts as hidden, so a changed list updates the text at once.
    bool UiIsVisible() const { return uiTransition && !uiTransition->IsOutOrUnkown(); }
    void UpdateText();
    void UpdateTextTo(const std::string& text) { onTextChanged.Raise(text); }
    void SetStateIsPoppingUp(bool isPoppingUp);

    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void OnFunctionInfoChanged() override;
    void OnGiven() override { onPopupAddedAfterEntitySpawn.Raise(); }
    void HandleLanguageChanged(LocalizationLanguageTypes, LocalizationLanguageTypes) { UpdateText(); }
    void HandleUiComesIn(TransitionManager*, bool, TransitionManager::StateTypes) { UpdateText(); }

    // Replaced as a whole in OnFunctionInfoChanged, so a position in it means nothing after a
    // change.
    std::vector<Ref<PopupHashtag>> popupHashtags;
    // Is 0 when there are no lines, which is why the getter checks for an empty list before it
    // divides.
    int displayingIndex = 0;

    DESCRIBE(PopupHashtagFunc, HashtagFuncForType<PopupHashtag>,
        (sensePlayer, fsmController, uiTransition, senseDistance, onTextChanged,
            onPopupAddedAfterEntitySpawn),
        ((void(int))DisplayingIndex, ChangeDisplayingIndexBy, UiIsVisible, UpdateText, UpdateTextTo,
            SetStateIsPoppingUp, GetDisplayingPopupHashtag))
};

}
