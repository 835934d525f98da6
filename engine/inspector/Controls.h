#pragma once
#include "engine/input/Devices.h"
#include "engine/inspector/LineEditor.h"
#include "engine/maths/Color.h"
#include "engine/maths/Rect.h"

namespace engine {

/// The buttons and lines of text of the developer's view. They are asked for anew in each frame, in pixels
/// from the top left, and keep from the game what is pressed and written on them.
class Controls
{
public:
    static constexpr Color text{0.94f, 0.92f, 0.87f}, faint{0.94f, 0.92f, 0.87f, 0.55f};
    static constexpr Color accent{0.96f, 0.74f, 0.38f}, wrong{0.96f, 0.52f, 0.42f};

    /// How many pixels a unit of all sizes here is: 1 on a small screen.
    static float Scale();
    static float RowHeight() { return 18 * Scale(); }

    /// The ground of a panel: the mouse over it is not the game's.
    static void Ground(Rect place);
    static void Fill(Rect place, Color color);
    static void Text(Rect place, std::string_view text, Color color = Controls::text);
    static float WidthOf(std::string_view text);

    static bool IsOver(Rect place);
    /// True once for a press of the left button there.
    static bool IsClicked(Rect place);
    /// Notches of the wheel in this frame, if it was turned there.
    static float Scrolled(Rect place);
    /// A press that met no panel, in pixels from the lower left as cameras want it.
    static std::optional<Vec2> ClickInScene();

    static bool Button(Rect place, std::string_view text, bool isOn = false);
    /// A line that can be written in. While it is, the text follows; true once it is done. What is written at
    /// may be longer than what is shown else.
    static bool Line(
        Rect place, const std::string& id, std::string& text, const std::function<std::string()>& whole = {});

    /// What the panels said in the last frame, and where, from the top left.
    struct Said
    {
        std::string text;
        Rect place;
    };
    static const std::vector<Said>& LastFrame();

    static bool Keeps(const DeviceEvent& event);
    static void BeginFrame();
    static void EndFrame();
    /// Lets go of everything, as the view closes.
    static void Reset();

private:
    static bool Press(const DeviceEvent& event);
    static bool IsOnGround(Vec2 place);
    static void EndLine();
};

}
