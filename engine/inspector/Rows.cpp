/*
 * Places rows by counting them: Next numbers each row asked for, and End, when the count is known,
 * draws the bar and moves `first`, which the next frame's rows then follow.
 */
#include "engine/inspector/Rows.h"

namespace engine {

std::optional<Rect> Rows::Next()
{
    // With `first` at 3, rows 0 to 2 get no place and row 3 gets the top one.
    const int row = count++ - first;
    if (row < 0 || row >= Fitting())
        return {};
    const float height = Controls::RowHeight();
    return Rect{place.x, place.y + static_cast<float>(row) * height, place.width, height};
}

float Rows::End()
{
    constexpr float perNotch = 3;
    const int fitting = Fitting(), last = std::max(count - fitting, 0);
    // Puts the row a third of the way down: row 50 with 12 fitting gives 46, before the clamp.
    if (revealed >= 0 && (revealed < first || revealed >= first + fitting))
        first = revealed - fitting / 3;
    first = Clamp(first - static_cast<int>(Controls::Scrolled(place) * perNotch), 0, last);
    if (last == 0)
        return static_cast<float>(count) * Controls::RowHeight();
    const float width = 3 * Controls::Scale(), perRow = place.height / static_cast<float>(count);
    Controls::Fill({place.x + place.width - width, place.y + static_cast<float>(first) * perRow, width,
                       static_cast<float>(fitting) * perRow},
        Controls::faint);
    return place.height;
}

}
