/*
 * Picks one of a prop's lines and raises its text for whoever draws the bubble. The list is
 * rebuilt when the hashtags change; a new index, a new language or the bubble coming in raises the
 * text again. Each frame the object follows the prop and fits the sensor to its size. The
 * displayer at the end holds a text of its own and gives it out as a hint.
 */
#include "game/hashtags/popups/PopupHashtagFunc.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/HashtagStates.h"
#include "game/missions/Wording.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/props/sensing/SensePlayer.h"

namespace game {

void PopupHashtagFunc::DisplayingIndex(int value)
{
    const int count = int(popupHashtags.size());
    // Adding count before the second % brings negative values into range: with 3 lines, -1 gives
    // (-1 + 3) % 3 = 2, and 3 gives 0.
    value = count < 1 ? 0 : (value % count + count) % count;
    if (std::exchange(displayingIndex, value) != value)
        UpdateText();
}

PopupHashtag* PopupHashtagFunc::GetDisplayingPopupHashtag() const
{
    return popupHashtags.empty() ? nullptr : popupHashtags[displayingIndex % popupHashtags.size()].Get();
}

void PopupHashtagFunc::UpdateText()
{
    const PopupHashtag* line = GetDisplayingPopupHashtag();
    UpdateTextTo(line ? line->text.ToString() : std::string());
}

void PopupHashtagFunc::SetStateIsPoppingUp(bool isPoppingUp)
{
    if (MyEntity())
        MyEntity()->HashtagStates().IsPoppingUp(isPoppingUp);
}

void PopupHashtagFunc::OnEnable()
{
    HashtagFunction::OnEnable();
    Localization::LanguageChanged.Add(this, &PopupHashtagFunc::HandleLanguageChanged);
    if (uiTransition)
        uiTransition->TransitionInStarted.Add(this, &PopupHashtagFunc::HandleUiComesIn);
}

void PopupHashtagFunc::OnFrame()
{
    if (!MyEntity())
        return;
    const Bounds bounds = MyEntity()->PhysicsInfo().GetCachedColliderBounds(true);
    transform->Position(bounds.center);
    // Measured from the middle of the prop: extents of length 0.5 and a senseDistance of 0.5 make
    // a radius of 1.
    if (sensePlayer)
        sensePlayer->Radius(bounds.extents.Length() + senseDistance);
}

void PopupHashtagFunc::OnDisable()
{
    HashtagFunction::OnDisable();
    Localization::LanguageChanged.Remove(this, &PopupHashtagFunc::HandleLanguageChanged);
    if (uiTransition)
        uiTransition->TransitionInStarted.Remove(this, &PopupHashtagFunc::HandleUiComesIn);
    // Otherwise the prop would stay marked as speaking, and a walking one would be held in Stand.
    SetStateIsPoppingUp(false);
}

void PopupHashtagFunc::OnFunctionInfoChanged()
{
    // Taken before the list is replaced, and afterwards only compared.
    PopupHashtag* previouslyShown = GetDisplayingPopupHashtag();
    popupHashtags = GetApplicableHashtags();
    displayingIndex = std::max(int(popupHashtags.size()) - 1, 0);
    // A visible bubble keeps its words while their line is still there, and is emptied if the line
    // has gone. The new choice appears when the bubble next comes in.
    if (!UiIsVisible())
        UpdateText();
    else if (!std::ranges::count(popupHashtags, previouslyShown, &Ref<PopupHashtag>::Get))
        UpdateTextTo("");
}

/// The speech bubble over a prop. It shows only while a state forces it to.
class PopupHashtagDisplayer : public GameEntityHintDisplayer
{
public:
    std::string text;

    const std::string& Text() const { return text; }
    void Text(std::string value) { text = std::move(value); }

    GameEntity* TargetGameEntity() const override { return gameEntityGetter.GetComponentInParent(this); }
    std::string GetHintText() const override { return text; }
    bool GetShouldDisplay() const override { return false; }

private:
    size_t DigestOfText() const override { return Digest(text); }

    mutable ComponentGetter<GameEntity> gameEntityGetter;

    DESCRIBE(PopupHashtagDisplayer, GameEntityHintDisplayer, (text), ((void(std::string))Text))
};

}
