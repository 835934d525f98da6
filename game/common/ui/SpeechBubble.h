#pragma once
#include "engine/core/RectTransform.h"
#include "engine/maths/Rect.h"

/// Made of `ui/widgets/bubble`: its tail, which is its last child, stays at what speaks wherever its words
/// go.
namespace game::SpeechBubble {

/// Visits the places that its words may have: to a side of their usual one, as far as the tail reaches, or
/// higher. The farther off, the greater the reluctance, by 1 for each row.
void EachPlace(engine::Rect usual, const auto& visit)
{
    constexpr int rows = 6;
    for (int row = 0; row < rows; ++row)
        for (const float side : {0.0f, -0.2f, 0.2f, -0.38f, 0.38f}) {
            const engine::Vec2 way{side * usual.width, static_cast<float>(row) * 0.9f * usual.height};
            visit(engine::Rect{usual.x + way.x, usual.y + way.y, usual.width, usual.height},
                static_cast<float>(row) + std::abs(side));
        }
}

/// The words have gone so far to the right, in units of the canvas; or they are below what speaks.
inline void PointTail(const engine::SceneObject& bubble, float right, bool isBelow = false)
{
    auto* tail = bubble.Child(bubble.ChildCount() - 1)->Get<engine::RectTransform>().Get();
    if (!tail)
        return;
    const float side = isBelow ? 1 : 0, height = std::abs(tail->AnchoredPosition().y);
    tail->AnchorMin({0.5f, side});
    tail->AnchorMax({0.5f, side});
    tail->AnchoredPosition({-right, isBelow ? -height : height});
    tail->LocalScale({1, isBelow ? -1.0f : 1.0f, 1});
}

}
