#pragma once
#include "engine/ui/widgets/Selectable.h"

namespace engine {

/// Makes the widget beside it the default one of its screen: a key of its own presses it, whatever is
/// selected. What is selected has another key meanwhile.
class DefaultButton : public Component
{
public:
    using Requires = Classes<Selectable>;

    std::string button = "Finish", buttonOfSelected = "Take";

    /// The one of the screen on top, or none. It may be locked.
    static const DefaultButton* OnTop();
    bool IsUsable() const { return Get<Selectable>()->IsInteractable(); }

    void OnEnable() override { enabled.push_back(this); }
    void OnDisable() override { std::erase(enabled, this); }

private:
    static inline std::vector<const DefaultButton*> enabled;

    DESCRIBE(DefaultButton, Component, (button, buttonOfSelected))
};

}
