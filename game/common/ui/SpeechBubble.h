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

/// Where the words are, from what speaks.
enum class Side
{
    Above,
    Below,
    Left,
    Right
};

/// To what speaks, from the middle of the edge that is toward it. Above and below it, the words may have gone
/// so far to the right, in units of the canvas.
inline void PointTail(const engine::SceneObject& bubble, float right, Side side = Side::Above)
{
    struct Edge
    {
        engine::Vec2 middle; ///< A share of the bubble.
        float turn;
    };
    static constexpr std::array<Edge, 4> edges{
        {{{0.5f, 0}, 0}, {{0.5f, 1}, 180}, {{1, 0.5f}, 90}, {{0, 0.5f}, -90}}};
    constexpr float sunk = 1.5f; // So that no line is between them.
    auto* tail = bubble.Child(bubble.ChildCount() - 1)->Get<engine::RectTransform>().Get();
    if (!tail)
        return;
    const auto& [middle, turn] = edges[static_cast<size_t>(side)];
    const bool isBeside = side == Side::Left || side == Side::Right;
    tail->AnchorMin(middle);
    tail->AnchorMax(middle);
    tail->AnchoredPosition(
        (engine::Vec2{0.5f, 0.5f} - middle) * (2 * sunk) - engine::Vec2{isBeside ? 0 : right, 0});
    tail->LocalRotation(engine::Quat::Euler(0, 0, turn));
}

}
