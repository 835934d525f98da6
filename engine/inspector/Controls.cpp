/*
 * Holds the input and drawing state behind the panels' controls, all of it in one `hand`. Keeps
 * takes device events as they come and says which the game must not get; between BeginFrame and
 * EndFrame the panels draw and ask for clicks, wheel and text. Whoever asks first takes the click,
 * and EndFrame drops what is left. Whether the mouse is on a panel is told by the grounds of the
 * last finished frame, as those of the current one are still being gathered.
 */
#include "engine/inspector/Controls.h"
#include "engine/core/Component.h"
#include "engine/frame/Standstill.h"
#include "engine/system/App.h"
#include "engine/system/Reset.h"
#include "engine/system/Screen.h"
#include "engine/ui/Gui.h"

namespace engine {

namespace {

constexpr Color ground{0.12f, 0.13f, 0.16f, 0.96f}, control{1, 1, 1, 0.08f}, pointed{1, 1, 1, 0.18f};
constexpr int groundDepth = -1000, controlDepth = -1001, textDepth = -1002;
constexpr int fontSize = 13;

// The one line being written in. It is known by its id, as controls have no life of their own
// between frames.
struct Writing
{
    std::string id;
    LineEditor line;
    bool isDone = false;
};

struct Hand
{
    Vec2 place{-1, -1};
    std::optional<Vec2> click;
    // A click elsewhere ends the line first and counts only in the next frame, so a button sees
    // the finished text.
    bool clickWaits = false; ///< Until the line that it ends is done.
    float wheel = 0;
    bool holdsAlt = false, holdsControl = false;
    std::bitset<codePlaces> kept; ///< Pressed here, so their release isn't the game's either.
    std::vector<Rect> grounds, groundsBefore;
    std::optional<Writing> writing;
    std::vector<Controls::Said> said, saidBefore;
};
Hand hand;
ResetAtStart reset{[] { hand = {}; }};

// Turns the vertical direction around and is its own inverse: at a height of 900, 100 becomes 800
// and 800 becomes 100.
Vec2 FromTop(Vec2 place) { return {place.x, static_cast<float>(Screen::Height()) - place.y}; }

}

// A screen 1800 high gives 2; one 720 high stays at 1 instead of shrinking to 0.8.
float Controls::Scale() { return std::max(1.0f, static_cast<float>(Screen::Height()) / 900); }

void Controls::Ground(Rect place)
{
    hand.grounds.push_back(place);
    Gui::Depth(groundDepth);
    Gui::Color(ground);
    Gui::DrawTexture(place);
}

void Controls::Fill(Rect place, Color color)
{
    Gui::Depth(controlDepth);
    Gui::Color(color);
    Gui::DrawTexture(place);
}

void Controls::Text(Rect place, std::string_view text, Color color)
{
    Gui::Depth(textDepth);
    Gui::Color(color);
    Gui::Label(place, text, TextAnchor::MiddleLeft);
    // Noted for LastFrame, which gives the texts after the frame has ended.
    hand.said.push_back({std::string(text), place});
}

const std::vector<Controls::Said>& Controls::LastFrame() { return hand.saidBefore; }

float Controls::WidthOf(std::string_view text) { return Gui::SizeOf(text).x; }

bool Controls::IsOver(Rect place) { return place.Contains(hand.place); }

bool Controls::IsClicked(Rect place)
{
    if (!hand.click || hand.clickWaits || !place.Contains(*hand.click))
        return false;
    // Taken by the first that asks, so overlapping places don't react to the same press.
    hand.click.reset();
    return true;
}

float Controls::Scrolled(Rect place) { return IsOver(place) ? std::exchange(hand.wheel, 0) : 0; }

std::optional<Vec2> Controls::ClickInScene()
{
    // A click on a panel is left alone here, so the order of asking between scene and panels
    // doesn't matter for it.
    if (!hand.click || hand.clickWaits || IsOnGround(*hand.click))
        return {};
    return FromTop(*std::exchange(hand.click, std::nullopt));
}

bool Controls::Button(Rect place, std::string_view text, bool isOn)
{
    Fill(place, isOn ? accent.WithAlpha(0.4f) : IsOver(place) ? pointed : control);
    // Centres the text: 14 pixels in a button of 34 begin at 10.
    const float inset = (place.width - WidthOf(text)) / 2;
    Text({place.x + inset, place.y, place.width - inset, place.height}, text);
    return IsClicked(place);
}

bool Controls::Line(
    Rect place, const std::string& id, std::string& text, const std::function<std::string()>& whole)
{
    const float inset = 4 * Scale();
    const Rect inside{place.x + inset, place.y, place.width - inset, place.height};
    // While this line is written in, the caller's text is overwritten with the editor's in each
    // frame. A finished line reports true until EndFrame lets go of it.
    if (hand.writing && hand.writing->id == id) {
        const LineEditor& line = hand.writing->line;
        text = line.Text();
        Fill(place, accent.WithAlpha(line.IsChosen() ? 0.45f : 0.2f));
        Text(inside, line.Shown());
        return hand.writing->isDone;
    }
    Fill(place, IsOver(place) ? pointed : control);
    Text(inside, text);
    if (IsClicked(place)) {
        hand.writing = Writing{id, LineEditor(whole ? whole() : text)};
        // The field is given from the lower left, so its lower edge is turned: at a height of 900,
        // a line at 100 that is 18 high gets y 782.
        Input::BeginEditingText({place.x, FromTop(place.Max()).y, place.width, place.height});
    }
    return false;
}

bool Controls::Keeps(const DeviceEvent& event)
{
    // Codes without a place come out negative and are put at 0, as they index the bitset.
    const size_t code = std::max(Devices::PlaceOf(event.code), 0);
    switch (event.kind) {
    case DeviceEvent::Press:
        // Remembered by key, so that the release goes where the press went even if a line or a
        // panel has gone in between.
        hand.kept[code] = Press(event);
        return hand.kept[code];
    case DeviceEvent::Release: {
        hand.holdsAlt &= event.code != KeyCode::LeftAlt;
        hand.holdsControl &= event.code != KeyCode::LeftControl;
        const bool wasKept = hand.kept[code];
        hand.kept[code] = false;
        return wasKept;
    }
    case DeviceEvent::Repeat:
        if (hand.writing)
            hand.writing->line.Press(event.code);
        return hand.kept[code];
    case DeviceEvent::Text:
        if (hand.writing)
            hand.writing->line.Write(event.text);
        return hand.writing.has_value();
    case DeviceEvent::MouseMove:
        hand.place = FromTop(event.place);
        // A drag that began with a kept press stays kept when it leaves the panel.
        return IsOnGround(hand.place) || hand.kept[Devices::PlaceOf(KeyCode::Mouse0)];
    case DeviceEvent::MouseWheel:
        // Added up, as several events can come within one frame.
        if (IsOnGround(hand.place))
            hand.wheel += event.amount.y;
        return IsOnGround(hand.place);
    default:
        return false;
    }
}

bool Controls::Press(const DeviceEvent& event)
{
    // The comparisons rely on the order of the codes: keys first, then mouse buttons, then
    // joysticks.
    if (event.code >= KeyCode::Joystick0)
        return Standstill::isOn;
    if (event.code >= KeyCode::Mouse0) {
        // With Alt held, the left button is no click for the controls and is treated like the
        // other buttons.
        if (event.code != KeyCode::Mouse0 || hand.holdsAlt)
            return IsOnGround(hand.place) || Standstill::isOn;
        hand.click = hand.place;
        hand.clickWaits = hand.writing.has_value();
        if (hand.writing)
            hand.writing->isDone = true;
        return true;
    }
    hand.holdsAlt |= event.code == KeyCode::LeftAlt;
    hand.holdsControl |= event.code == KeyCode::LeftControl;
    // Without a line, keys are kept only at a standstill. With one, every key is, so typing
    // doesn't steer the game.
    if (!hand.writing)
        return Standstill::isOn;
    if (event.code == KeyCode::Return || event.code == KeyCode::KeypadEnter)
        hand.writing->isDone = true;
    else if (event.code == KeyCode::Escape)
        EndLine();
    else if (hand.holdsControl && event.code == KeyCode::V)
        hand.writing->line.Write(App::ClipboardText());
    else if (hand.holdsControl && event.code == KeyCode::C)
        App::ClipboardText(hand.writing->line.Text());
    else
        hand.writing->line.Press(event.code);
    return true;
}

bool Controls::IsOnGround(Vec2 place)
{
    return std::ranges::any_of(
        hand.groundsBefore, [&](const Rect& ground) { return ground.Contains(place); });
}

void Controls::EndLine()
{
    // Input hears of the end only if a line was really open, so this can be called at any time.
    if (std::exchange(hand.writing, std::nullopt))
        Input::EndEditingText();
}

void Controls::BeginFrame()
{
    Component::beforeGui();
    // The size is cut to whole pixels: a scale of 1.5 gives 19, not 19.5.
    Gui::Skin().fontSize = static_cast<int>(fontSize * Scale());
    Gui::Skin().isPlain = true;
    Gui::Skin().text = Color::White;
}

void Controls::EndFrame()
{
    if (hand.writing && hand.writing->isDone)
        EndLine();
    // A waiting click survives exactly this one time. With the flag now cleared, the next EndFrame
    // drops it if nobody took it.
    if (!std::exchange(hand.clickWaits, false))
        hand.click.reset();
    hand.wheel = 0;
    // Swapped and then cleared, so the finished frame can be asked while the next is gathered.
    hand.groundsBefore.swap(hand.grounds);
    hand.grounds.clear();
    hand.saidBefore.swap(hand.said);
    hand.said.clear();
    Component::beforeGui();
}

void Controls::Reset()
{
    EndLine();
    // Keys may still be down as the view closes. Their releases must be kept too, or the game
    // would get a release without a press.
    const auto kept = hand.kept;
    hand = {};
    hand.kept = kept;
}

}
