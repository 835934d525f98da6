#include "engine/core/Census.h"
#include "engine/core/RectTransform.h"
#include "engine/core/SceneData.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/graphics/UiImage.h"
#include "game/Game.h"

namespace game {

/// Moves a mark off what is tagged "Control", away from the nearer of the upper and lower edges of the
/// screen. It follows the component that places the mark in each frame. An arrow leads from there to what the
/// control hides.
class KeepClearOfControls : public Component
{
public:
    using Requires = Classes<RectTransform>;

    Ref<RectTransform> area;  ///< What has to stay clear.
    Ref<RectTransform> arrow; ///< Placed and switched in each frame too, and moved along.

    void OnAfterFrame() override
    {
        if (!area)
            return;
        const Rect box = ScreenRectOf(*area);
        if (box.width <= 0 || box.height <= 0)
            return;
        std::optional<float> shift = FindShift(box);
        UiImage* sign = arrow ? arrow->object->Get<UiImage>().Get() : nullptr;
        if (sign && shift && std::abs(*shift) > box.height && !sign->Enabled()) {
            sign->Enabled(true);
            arrow->Eulers({0, 0, *shift > 0 ? 180.0f : 0.0f});
        }
        if (sign && sign->EnabledAndActive()) {
            const Rect below = ScreenRectOf(*arrow);
            // Between two controls there may be no room for the arrow.
            if (const auto roomier =
                    FindShift(Rect::FromMinMax(Min(box.Min(), below.Min()), Max(box.Max(), below.Max()))))
                shift = roomier;
        }
        const Vec3 way{0, shift.value_or(0), 0};
        transform->Position(transform->Position() + way);
        if (arrow && arrow->object->ActiveInHierarchy())
            arrow->Position(arrow->Position() + way);
    }

private:
    static std::optional<float> FindShift(Rect box)
    {
        static const int tag = Tags::NumberOf("Control");
        const float gap = Screen::Height() / 150.0f;
        box = {box.x - gap, box.y - gap, box.width + 2 * gap, box.height + 2 * gap};
        const float start = box.y;
        // Clear of one it may lie behind another.
        for (int attempts = 0; attempts < 6; ++attempts) {
            const std::optional<Rect> taken = FindControlAt(box, tag);
            if (!taken)
                return box.y - start;
            box.y = taken->Center().y > Screen::Height() / 2.0f ? taken->y - box.height : taken->Max().y;
        }
        return std::nullopt;
    }
    static std::optional<Rect> FindControlAt(Rect box, int tag)
    {
        for (const SceneObject* control : Census::WithTag(tag))
            if (const RectTransform* place = control->Get<RectTransform>();
                place && control->ActiveInHierarchy())
                if (const Rect taken = ScreenRectOf(*place); taken.Overlaps(box))
                    return taken;
        return std::nullopt;
    }

    DESCRIBE(KeepClearOfControls, Component, (area, arrow))
};

}
