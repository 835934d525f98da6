/*
 * Gathers the screen rectangles of the tagged controls and tests boxes against them. Cover and
 * WayOff both read the list through All, which refills it at the first call in a frame, and both
 * widen the box by a gap first.
 */
#include "game/common/ui/ControlsOnScreen.h"
#include "engine/core/Census.h"
#include "engine/core/RectTransform.h"
#include "engine/core/SceneData.h"
#include "engine/system/Reset.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "game/Game.h"

namespace game::ControlsOnScreen {

namespace {

// No frame has the number -1, so the first call looks.
int lastLook = -1; ///< The frame.
const ResetAtStart lookAnew{[] { lastLook = -1; }};

Rect WithGap(Rect box)
{
    // On a screen 1080 pixels high the gap is 7.2 pixels.
    const float gap = static_cast<float>(Screen::Height()) / 150;
    return {box.x - gap, box.y - gap, box.width + 2 * gap, box.height + 2 * gap};
}

}

const std::vector<Rect>& All()
{
    static const int tag = Tags::NumberOf("Control");
    static std::vector<Rect> places;
    // Marks this frame as done while asking whether it was. The list is refilled in place, so
    // callers see it change in a later frame.
    if (std::exchange(lastLook, Time::FrameCount()) == Time::FrameCount())
        return places;
    places.clear();
    for (const SceneObject* control : Census::WithTag(tag))
        if (const RectTransform* place = control->Get<RectTransform>(); place && control->ActiveInHierarchy())
            if (const Rect box = ScreenRectOf(*place); box.width > 0)
                places.push_back(box);
    return places;
}

bool Cover(Rect place)
{
    return std::ranges::any_of(
        All(), [box = WithGap(place)](const Rect& control) { return control.Overlaps(box); });
}

std::optional<float> WayOff(Rect box, std::span<const Rect> others)
{
    static std::vector<Rect> taken;
    static std::vector<float> shifts;
    box = WithGap(box);
    taken = All();
    taken.insert(taken.end(), others.begin(), others.end());
    constexpr float hair = 0.1f; // So that they don't touch.
    // Clear of one it may lie behind another.
    shifts.assign(1, 0);
    // A move up or down can only hit what shares some of the box's width.
    for (const Rect& other : taken)
        if (other.x < box.Max().x && other.Max().x > box.x) {
            // The two shifts that just clear this one. A box from 100 to 140 and another from 120
            // to 160 give -20.1 and 60.1.
            shifts.push_back(other.y - box.Max().y - hair);
            shifts.push_back(other.Max().y - box.y + hair);
        }
    // Nearest first, so the first shift that fits is the shortest.
    std::ranges::sort(shifts, {}, [](float shift) { return std::abs(shift); });
    for (const float shift : shifts) {
        const Rect place{box.x, box.y + shift, box.width, box.height};
        const bool isOnScreen = place.y >= 0 && place.Max().y <= static_cast<float>(Screen::Height());
        // A box that is already clear stays, even if it reaches over the screen's edge.
        if ((shift == 0 || isOnScreen) &&
            std::ranges::none_of(taken, [&](const Rect& other) { return other.Overlaps(place); }))
            return shift;
    }
    return std::nullopt;
}

}
