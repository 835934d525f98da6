/*
 * Reads the placer, the input method and the tool in hand in every frame and decides which hints
 * are shown. Each ControlHint passes that decision with its action and text to its element, which
 * then chooses between picture and name. While nothing is held, the elements are left as they
 * were, so hiding the whole panel is up to the scene.
 */
#include "engine/ui/graphics/UiText.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/input/VinputAction.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/decoration/tools/DecoToolForGameEntity.h"
#include "game/flow/GameDirector.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/preparer/GameMissionPreparer.h"

namespace game {

/// One line of hints: a button, as its picture or its name, and what it does.
class PropPlacerControlHintElement : public Component
{
public:
    Ref<VinputActionAssetSync> glyphDisplayer;
    Ref<UiText> inputText;
    LocalizedText inputTextFormat{"{0}"};
    Ref<UiText> hintText;

    void SetVinputAction(VinputActionAsset* action)
    {
        // Without an action there is no element either, which leads to the written form with an
        // empty name.
        const VinputElementAsset* element = action ? action->elementMapper.CurrentElement() : nullptr;
        const bool hasGlyph = element && element->glyphSprite;
        if (glyphDisplayer) {
            glyphDisplayer->object->Active(hasGlyph);
            glyphDisplayer->Actor(action);
        }
        if (!inputText)
            return;
        // The opposite of the picture, so that a button isn't shown twice.
        inputText->object->Active(!hasGlyph);
        if (!hasGlyph)
            inputText->Text(
                Strings::Format(inputTextFormat.ToString(), element ? element->title.ToString() : ""));
    }

    void SetHintText(const std::string& text)
    {
        if (hintText)
            hintText->Text(text);
    }

    DESCRIBE(PropPlacerControlHintElement, Component, (glyphDisplayer, inputText, inputTextFormat, hintText),
        (SetVinputAction, SetHintText))
};

/// Shows the hints for what can be done with the thing that the placer holds.
class PropPlacerControlHint : public Component
{
public:
    struct ControlHint
    {
        Ref<VinputActionAsset> action;
        LocalizedText actionText;
        Ref<PropPlacerControlHintElement> hintElement;

        // The action and text are set even on a hidden element, so it is right as soon as it
        // appears. A valid override wins over the hint's own text.
        void Update(bool active, const LocalizedText& overrideText = {}) const
        {
            if (!hintElement)
                return;
            hintElement->object->Active(active);
            hintElement->SetVinputAction(action);
            hintElement->SetHintText((overrideText.IsValid() ? overrideText : actionText).ToString());
        }

        DESCRIBE(ControlHint, void, (action, actionText, hintElement))
    };

    ControlHint rotateHint, tipHint, placeHint, cancelHint, interactHint;
    ControlHint cancelToolHint;       ///< In place of the other, if it has an element.
    ControlHint prepareChoiceNavHint; ///< Leads any tool from thing to thing.

    void OnEnable() override { OnFrame(); } // Or it would still speak of the last thing for a frame.
    void OnFrame() override
    {
        const PropPlacer* placer = PropPlacer::Instance();
        if (!placer || !placer->IsPreviewing())
            return;
        interactHint.Update(placer->CanInteract());
        const InputMethod method = InputMethodDetector::CurrentInput();
        // Fingers have a button to turn it, and can't tip it.
        const bool hasKeys = method != InputMethod::Touch;
        rotateHint.Update(placer->CanRotate() && hasKeys);
        tipHint.Update(placer->CanRotate() && hasKeys);
        const Merchandise* merchandise = placer->Target().MerchandiseIncludingEntityOwned();
        // The wording comes from the merchandise, so each kind of thing can name its own way of
        // being placed. Without a merchandise the hint is hidden.
        placeHint.Update(
            merchandise, merchandise ? merchandise->propPlacerInfo.PlaceText() : LocalizedText());
        const bool canCancel = !placer->DisableCancelForCurrentTarget();
        // False when the tool hint has no element, so the general cancel hint then serves for
        // tools too. If cancelling is allowed, one of the two is active, never both.
        const bool isTool = cancelToolHint.hintElement && DecoToolForGameEntity::InHand();
        cancelHint.Update(canCancel && !isTool);
        cancelToolHint.Update(canCancel && isTool);

        // A missing director counts as no preparation, and the general rule below applies.
        const GameDirector* director = GameDirector::Instance();
        const GameMissionPreparer* preparer = director ? director->Preparer() : nullptr;
        const bool usesButtons =
            method == InputMethod::Keyboard || HasFeature(method, InputMethodFeature::IsJoystick);
        // While something is being prepared, the preparer alone decides, whatever the input method
        // and the tool. Otherwise the hint needs a tool in hand and a keyboard or joystick.
        prepareChoiceNavHint.Update(preparer && preparer->PreparingInfo()
                ? preparer->CandidatesNavEnabled() && preparer->CurrentRoomHasCandidates()
                : usesButtons && DecoToolForGameEntity::InHand());
    }

    DESCRIBE(PropPlacerControlHint, Component,
        (rotateHint, tipHint, placeHint, cancelHint, cancelToolHint, interactHint, prepareChoiceNavHint))
};

}
