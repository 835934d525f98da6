#include "engine/ui/canvas/Canvas.h"
#include "game/Game.h"

namespace game {

/// While it is enabled nothing is shown of the screens below its own, such as the cards that would cover him
/// at his dressing table.
class SoleScreen : public Component
{
public:
    void OnEnable() override
    {
        Canvas* own = Canvas::Above(*object);
        if (!own)
            return;
        const int order = own->Root().SortingOrder();
        for (Canvas* screen : std::vector<Canvas*>(Canvas::InOrder()))
            if (screen->DrawnMode() == CanvasMode::Overlay && screen->SortingOrder() < order) {
                screen->Enabled(false);
                hidden.push_back(screen);
            }
    }
    void OnDisable() override
    {
        for (Canvas* screen : std::exchange(hidden, {}))
            if (screen)
                screen->Enabled(true);
    }

private:
    std::vector<Ref<Canvas>> hidden;

    DESCRIBE(SoleScreen, Component, ())
};

}
