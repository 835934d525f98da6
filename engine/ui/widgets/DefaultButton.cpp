#include "engine/ui/widgets/DefaultButton.h"
#include "engine/core/SceneObject.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/events/EventSystem.h"

namespace engine {

const DefaultButton* DefaultButton::OnTop()
{
    for (const DefaultButton* button : enabled) {
        // Not below a menu that has been opened over it.
        const SceneObject* top =
            EventSystem::At(ScreenRectOf(*button->object->Get<RectTransform>()).Center());
        if (top && top->IsBelow(button->object))
            return button;
    }
    return nullptr;
}

}
