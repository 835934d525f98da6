// Effects on the finished letters of a text. Each letter has six vertices.
#include "engine/maths/Curve.h"
#include "engine/rendering/Canvases.h"
#include "engine/ui/graphics/MeshEffect.h"
#include "framework/Framework.h"

namespace framework {

static constexpr size_t verticesOfLetter = 6;

/// Toolbox: Bends a line of text. The curve reaches from the left to the right edge of its rectangle.
class CurvedText : public MeshEffect
{
public:
    Curve curveForText = Curve::Linear({{0, 0}, {1, 10}});
    float curveMultiplier = 1;

    void OnCreate() override { OnRectChanged(); }
    void OnEnable() override
    {
        OnRectChanged();
        MeshEffect::OnEnable();
    }
    void OnRectChanged() override
    {
        const auto& keys = curveForText.Keys();
        const int last = static_cast<int>(keys.size()) - 1;
        const float width = Rectangle().Size().x;
        // A rectangle may be narrow for a while, before its canvas has a size. The last key must stay the
        // last.
        if (last == 0 || (last > 0 && width > keys[last - 1].time))
            curveForText.Move(last, width);
    }
    void Change(std::vector<UiVertex>& vertices) override
    {
        const float left = Rectangle().Rect().x;
        for (UiVertex& vertex : vertices)
            vertex.position.y += curveForText.Evaluate(vertex.position.x - left) * curveMultiplier;
    }

private:
    RectTransform& Rectangle() const { return static_cast<RectTransform&>(*transform); }

    DESCRIBE(CurvedText, MeshEffect, (curveForText, curveMultiplier))
};

/// Toolbox: Turns each letter about its own centre, as for texts from top to bottom.
class RotateTextLetters : public MeshEffect
{
public:
    Vec3 rotation{0, 0, 90};

    void Change(std::vector<UiVertex>& vertices) override
    {
        const Quat turn = Quat::Euler(rotation);
        for (size_t first = 0; first + verticesOfLetter <= vertices.size(); first += verticesOfLetter) {
            const std::span letter(&vertices[first], verticesOfLetter);
            Bounds box(letter.front().position, {});
            for (const UiVertex& vertex : letter)
                box.Unite(vertex.position);
            for (UiVertex& vertex : letter)
                vertex.position = box.center + turn * (vertex.position - box.center);
        }
    }

private:
    DESCRIBE(RotateTextLetters, MeshEffect, (rotation))
};

/// Toolbox: Shows only the beginning of a text, whose place it leaves as it is.
class MaskTextByProgress : public MeshEffect
{
public:
    float progress = 1;

    float Progress() const { return progress; }
    void Progress(float value)
    {
        value = Clamp01(value);
        if (std::exchange(progress, value) != value)
            MarkVertices();
    }

    void Change(std::vector<UiVertex>& vertices) override
    {
        const auto letters = static_cast<float>(vertices.size() / verticesOfLetter);
        for (size_t i = FloorToInt(progress * letters) * verticesOfLetter; i < vertices.size(); ++i)
            vertices[i].color = {0, 0, 0, 0};
    }

private:
    DESCRIBE(MaskTextByProgress, MeshEffect, (progress), ((void(float))Progress))
};

}
