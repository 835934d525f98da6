/*
 * Copies a template item for each option when opened, lifts the list onto the root canvas and
 * selects the current choice. A click on an item sets the index and closes the list. Close undoes
 * what Open did: it discards the copies, drops their click tokens and puts the list back where
 * hold says. While open, OnFrame watches the selection and closes the list once it goes elsewhere.
 */
#include "engine/ui/widgets/Dropdown.h"
#include "engine/core/Copy.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/events/NotificationEvents.h"
#include "engine/ui/widgets/Button.h"

namespace engine {

void Dropdown::Options(std::vector<std::string> value)
{
    options = std::move(value);
    Close();
    // Index 4 with three new options becomes 2. onChanged is not raised for this, unlike in Index.
    index = options.empty() ? 0 : std::clamp(index, 0, static_cast<int>(options.size()) - 1);
    ShowCaption();
}

void Dropdown::AddOption(std::string_view text)
{
    options.emplace_back(text);
    ShowCaption();
}

void Dropdown::Index(int value)
{
    value = options.empty() ? 0 : std::clamp(value, 0, static_cast<int>(options.size()) - 1);
    if (index == value)
        return;
    index = value;
    ShowCaption();
    onChanged.Raise(index);
}

void Dropdown::ShowCaption()
{
    // The cast turns a negative index into a huge number, so one comparison covers both ends.
    if (caption)
        caption->Text(size_t(index) < options.size() ? options[index] : std::string());
}

void Dropdown::OnEnable()
{
    Selectable::OnEnable();
    if (list)
        list->Active(false);
    ShowCaption();
}

void Dropdown::OnDisable()
{
    Close();
    Selectable::OnDisable();
}

// On the canvas itself, and last there, the list lies over all neighbours and no mask cuts it.
void Dropdown::LiftList(SceneObject& canvas)
{
    RectTransform& rect = *list->BecomeRect();
    hold = {rect.AnchorMin(), rect.AnchorMax(), rect.AnchoredPosition(), rect.SizeDelta()};
    // Read under the old parent, since stretched anchors would measure against the canvas after
    // the move. The place is likewise taken before the anchors change and set again afterwards.
    const Vec2 size = rect.Size();
    list->SetParent(&canvas);
    const Vec3 place = rect.Position();
    rect.AnchorMin({0.5f, 0.5f});
    rect.AnchorMax({0.5f, 0.5f});
    rect.SizeDelta(size);
    rect.Position(place);
}

void Dropdown::PutListBack()
{
    RectTransform& rect = *list->BecomeRect();
    // The parent comes first because the held anchors and offsets only make sense relative to it.
    // They fit a list that was a direct child of this object when it was lifted.
    list->SetParent(object);
    rect.AnchorMin(hold.anchorMin);
    rect.AnchorMax(hold.anchorMax);
    rect.AnchoredPosition(hold.position);
    rect.SizeDelta(hold.sizeDelta);
}

void Dropdown::Open()
{
    Canvas* canvas = Canvas::Above(*object);
    if (isOpen || options.empty() || !list || !item || !canvas || !EnabledAndActive() || !IsInteractable())
        return;
    isOpen = true;
    // The template is hidden before it is copied; MakeItem switches each copy on once it is filled
    // and wired.
    item->Active(false);
    for (int i = 0; i < static_cast<int>(options.size()); ++i)
        MakeItem(i);
    LiftList(*canvas->Root().object);
    list->Active(true);
    if (EventSystem* events = EventSystem::Current())
        events->Selected(items[index]);
}

void Dropdown::MakeItem(int number)
{
    SceneObject* copy = Instantiate(item.Get(), item->Parent());
    copy->Name(options[number]);
    if (UiText* text = copy->GetBelow<UiText>(true))
        text->Text(options[number]);
    if (Button* button = copy->Get<Button>())
        clicks.push_back(button->onClick.Add([this, number] {
            // Close comes last, as it discards the clicked item and drops the token of this very
            // handler.
            Index(number);
            Close();
        }));
    // While the list is open the selection is normally on an item, so cancelling there has to
    // reach the dropdown.
    copy->GetOrAdd<NotificationEvents>()->onCancel.Add(this, &Dropdown::Close);
    copy->Active(true);
    items.push_back(copy);
}

void Dropdown::Close()
{
    // Does nothing when already closed, so Options and OnDisable can call it at any time.
    if (!std::exchange(isOpen, false))
        return;
    EventSystem* events = EventSystem::Current();
    // Found out before the items are discarded. Only a selection inside the list goes back to the
    // dropdown; one that has moved elsewhere is left alone.
    const bool isInList = events && events->Selected() && list && events->Selected()->IsBelow(list);
    for (SceneObject* made : items)
        if (made)
            Discard(made);
    items.clear();
    clicks.clear();
    if (list) {
        list->Active(false);
        PutListBack();
    }
    if (isInList)
        events->Selected(object);
}

void Dropdown::OnFrame()
{
    if (!isOpen)
        return;
    const EventSystem* events = EventSystem::Current();
    const SceneObject* selected = events ? events->Selected() : nullptr;
    if (!selected || !(selected->IsBelow(list) || selected == object))
        Close();
}

void Dropdown::OnPointerClick(const Pointer&)
{
    if (isOpen)
        Close();
    else
        Open();
}

void Dropdown::OnSubmit() { Open(); }
void Dropdown::OnCancel() { Close(); }

}
