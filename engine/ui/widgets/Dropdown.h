#pragma once
#include "engine/ui/graphics/UiText.h"
#include "engine/ui/widgets/Selectable.h"

namespace engine {

/// Lets the player choose one of several texts from a list that opens.
class Dropdown : public Selectable, public ClickHandler, public SubmitHandler, public CancelHandler
{
public:
    std::vector<std::string> options;
    int index = 0;
    Ref<UiText> caption;   ///< Shows the chosen option.
    Ref<SceneObject> list; ///< Shown while it is open, then over everything else on the canvas.
    Ref<SceneObject> item; ///< In the list: what is copied for each option, a button with a text.
    BoundEvent<int> onChanged;

    const std::vector<std::string>& Options() const { return options; }
    void Options(std::vector<std::string> value);
    void AddOption(std::string_view text);
    void ClearOptions() { Options({}); }
    int Index() const { return index; }
    void Index(int value);

    bool IsOpen() const { return isOpen; }
    void Open();
    void Close();

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnPointerClick(const Pointer&) override;
    void OnSubmit() override;
    void OnCancel() override;

private:
    void ShowCaption();
    void MakeItem(int number);
    void LiftList(SceneObject& canvas);
    void PutListBack();

    /// Where the list is held while it is closed.
    struct Hold
    {
        Vec2 anchorMin, anchorMax, position, sizeDelta;
    };
    Hold hold;
    std::vector<Ref<SceneObject>> items;
    std::vector<EventToken> clicks;
    bool isOpen = false;

    DESCRIBE(Dropdown, Selectable, (options, index, caption, list, item, onChanged),
        ((void(std::string_view))AddOption, ClearOptions, (void(int))Index, Open, Close))
};

}
