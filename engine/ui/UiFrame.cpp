#include "engine/frame/Frame.h"
#include "engine/ui/canvas/CanvasTree.h"
#include "engine/ui/layout/Layout.h"

namespace engine {

namespace {

constexpr int mostRounds = 8;

void PlaceCanvases()
{
    for (Canvas* canvas : Canvas::InOrder())
        canvas->Place();
}

std::vector<Ref<Canvas>>& CanvasesToDraw()
{
    static std::vector<Ref<Canvas>> canvases;
    const std::vector<Canvas*>& ordered = Canvas::InOrder();
    canvases.assign(ordered.begin(), ordered.end());
    return canvases;
}

// Who hears that his rectangle has another size may change others, which are then laid out as well.
void LayOutAndDraw()
{
    PlaceCanvases();
    for (int round = 0; round < mostRounds; ++round) {
        Layout::Apply();
        bool wasTold = false;
        for (Canvas* canvas : CanvasesToDraw()) {
            if (!canvas)
                continue;
            canvas->Tree().Refresh();
            wasTold = canvas->Tree().TellListeners() || wasTold;
        }
        if (!wasTold)
            break;
    }
    for (Canvas* canvas : CanvasesToDraw()) {
        canvas->Tree().Refresh();
        canvas->Tree().Draw();
    }
}

// The screen may have another size since the last frame, and whoever reads a rectangle wants the new one.
const FrameWork place{Moment::UiEvents, PlaceCanvases, -100};
const FrameWork draw{Moment::Layout, LayOutAndDraw};

}

}
