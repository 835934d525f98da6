#pragma once
#include "framework/wiring/time/Easing.h"
#include "game/Game.h"

namespace engine {
class HorizontalGroup;
class RectTransform;
}

namespace framework {
class BoolBehaviour;
class GenericButton;
class NumberBehaviour;
}

namespace game {

class MissionElement;
class PageNumber;
class StoryMissionDesign;

/// The hand of cards: deals what the story offers, a page at a time, and sets up the one that is chosen.
class MissionWishList : public Component
{
public:
    Ref<RectTransform> elementsParentTransform; ///< The row; it lays the placeholders out.
    Ref<SceneObject> MissionElementTemplate, MissionElementPlaceHolder;
    int maxElementsCount = 6; ///< On a page.
    float dealInterval = 0;   ///< Seconds from one card to the next.
    Ref<PageNumber> pageNumber;
    Ref<GenericButton> confirmButton;
    Ref<Transform> MissionSlot; ///< Where the chosen card flies.
    Ref<Transform> elementsGenerateTarget;
    Ref<Transform> elementsAimTarget; ///< The cards lean toward it.
    float elementSelectedRotationStrength = 1;
    // The bubble that tells a card of his energy.
    Ref<SceneObject> energyBuffPopupTemplate;
    Ref<Transform> buffPopupStartPoint;
    EaseType easeType = EaseType::easeInOutCubic;
    float popUpStayTime = 1, popUpMoveTime = 1;
    Ref<BoolBehaviour> hasCardModifiedByEnergy, hasActiveElement, hasSelectedElement;
    BoundEvent<> OnSelect;
    BoundEvent<> OnSetupPerformanceFinish; ///< The chosen card has reached its slot.

    /// The scene's, or none.
    static MissionWishList* Instance();

    PageNumber* Page() const { return pageNumber; }
    /// Of the current page.
    const std::vector<Ref<MissionElement>>& MissionElements() const { return missionElements; }
    /// The one that the player is looking at.
    MissionElement* ActiveMissionElement() const { return activeElement; }
    void ActiveMissionElement(MissionElement* value);
    /// The one that he has chosen.
    MissionElement* SelectedMissionElement() const { return selectedElement; }

    void GenerateElements();
    void GenerateCurrentPageElements();
    /// Also the card in the slot.
    void ClearMissionElement();
    void SelectElement(MissionElement* card);
    void SelectActiveElement();

    void PopEnergyBuff();
    void SetElementsInteractable(bool interactable);
    void DisplayCardsBuffPerformance();
    void SetElementSelectedRotation();

    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void SelectedMissionElement(MissionElement* value);
    void OnPageChanged(NumberBehaviour*, float);
    void Deal(StoryMissionDesign* design);
    void FitSpacing();
    void PopEnergyBuffAt(Vec3 target);
    Routine TiltAfterLayout();
    Routine FlyToSlot(Ref<MissionElement> card);
    Routine FlyBubble(Ref<Transform> bubble, Vec3 target);

    std::vector<Ref<StoryMissionDesign>> currentDesigns; ///< Of all pages.
    std::vector<Ref<MissionElement>> missionElements;
    Ref<MissionElement> activeElement, selectedElement;
    Ref<HorizontalGroup> cardsLayout;
    float defaultCardsLayoutSpacing = 0;

    DESCRIBE(MissionWishList, Component,
        (elementsParentTransform, MissionElementTemplate, MissionElementPlaceHolder, maxElementsCount,
            dealInterval, pageNumber, confirmButton, MissionSlot, elementsGenerateTarget, elementsAimTarget,
            elementSelectedRotationStrength, energyBuffPopupTemplate, buffPopupStartPoint, easeType,
            popUpStayTime, popUpMoveTime, hasCardModifiedByEnergy, hasActiveElement, hasSelectedElement,
            OnSelect, OnSetupPerformanceFinish),
        (GenerateElements, GenerateCurrentPageElements, ClearMissionElement, SelectElement,
            SelectActiveElement, PopEnergyBuff, SetElementsInteractable, DisplayCardsBuffPerformance,
            SetElementSelectedRotation, Page, MissionElements, (void(MissionElement*))ActiveMissionElement,
            (void(MissionElement*))SelectedMissionElement))
};

}
