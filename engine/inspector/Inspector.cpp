/*
 * Draws the developer's panels and marks over the game in each frame and answers the keys that
 * belong to them. Begin hooks up two entrances, Keeps for device events and ShowFrame for the late
 * part of the frame, and both work on the one `look` and on Standstill::isOn. Whatever picks an
 * object, be it the tree, the component panel, a click or a wanted path, goes through
 * Inspector::Pick, so that the tree unfolds to it.
 */
#include "engine/inspector/Inspector.h"
#include "engine/core/RectTransform.h"
#include "engine/core/Watch.h"
#include "engine/data/Origins.h"
#include "engine/frame/Activation.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Standstill.h"
#include "engine/inspector/ComponentPanel.h"
#include "engine/inspector/Controls.h"
#include "engine/inspector/ObjectTree.h"
#include "engine/inspector/Picking.h"
#include "engine/rendering/DebugLines.h"
#include "engine/rendering/Renderer.h"
#include "engine/system/Clock.h"
#include "engine/system/Reset.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"

namespace engine {

namespace {

constexpr KeyCode openKey = KeyCode::F12, panelsKey = KeyCode::F11, stillKey = KeyCode::F9,
                  stepKey = KeyCode::F10;

struct Look
{
    bool isOpen = false, showsPanels = true;
    int lastFrame = 0; ///< After which time stands still again, if it only takes a step.
    Ref<SceneObject> picked;
    std::string wantedPath;
    int framesWaited = 0;
    std::vector<Ref<SceneObject>> underClick; ///< The next click at the same place means the next one.
    Vec2 clickedAt;
    std::vector<DebugLines::Stroke> lines; ///< Drawn by the last frame that ran.
    bool hidesCursor = false;              ///< As the game wants it.
    ObjectTree tree;
    ComponentPanel components;
};
Look look;
ResetAtStart reset{[] { look = {}; }};

// The components are gathered as Refs first and told afterwards, since a guide could create or
// destroy components and so change the groups while they are walked. One that is gone by its turn
// is an empty Ref and is skipped.
void DrawGuides()
{
    static std::vector<Ref<Component>> all;
    all.clear();
    for (const auto& group : Census::groups)
        for (Component* component : group->components)
            if (component->object->ActiveInHierarchy())
                all.emplace_back(component);
    for (const Ref<Component>& component : all) {
        if (!component)
            continue;
        // What lies below the picked object draws even if its component is disabled; the others
        // must be enabled.
        const bool isPicked = look.picked && component->object->IsBelow(look.picked);
        if (isPicked || component->Enabled())
            Guarded(*component, [&](Component& each) { each.OnDrawGuides(isPicked); });
    }
}

// Who draws as the game runs is silent while it stands still.
void KeepLines()
{
    // Called before this frame's marks and guides are drawn, so that the copy doesn't take them
    // in.
    if (!Standstill::isOn) {
        look.lines = DebugLines::Strokes();
        return;
    }
    // A line whose end is still ahead stays by itself, and drawing it again would double it.
    for (const DebugLines::Stroke& line : look.lines)
        if (line.end <= Time::Now() && !line.isOnScreen)
            DebugLines::Line(line.from, line.to, line.color);
}

// Its own axes, the box around what is seen of it, or its place on the screen.
void MarkPicked(const SceneObject& object)
{
    constexpr float length = 0.25f;
    const Transform& transform = *object.transform;
    if (Canvas::Above(object)) {
        const Rect place = ScreenRectOf(static_cast<const RectTransform&>(transform));
        const DebugLines::OnScreen onScreen;
        DebugLines::Box(
            Bounds::FromMinMax({place.x, place.y, 0}, {place.Max().x, place.Max().y, 0}), Controls::accent);
        return;
    }
    DebugLines::Ray(transform.Position(), transform.Right() * length, Color::Red);
    DebugLines::Ray(transform.Position(), transform.Up() * length, Color::Green);
    DebugLines::Ray(transform.Position(), transform.Forward() * length, Color::Blue);
    if (const Ref<MeshRenderer> renderer = object.GetBelow<MeshRenderer>()) {
        Bounds box = renderer->Bounds();
        object.EachBelow<MeshRenderer>([&](const MeshRenderer& each) { box.Unite(each.Bounds()); });
        DebugLines::Box(box, Controls::accent.WithAlpha(0.5f));
    }
}

void PickByClick()
{
    const std::optional<Vec2> click = Controls::ClickInScene();
    if (!click)
        return;
    constexpr float samePlace = 4;
    // A click within 4 pixels of the last one goes on through the list of what lay there, if the
    // picked object is in it. With A, B and C under the click and B picked, the next click gives C
    // and the one after it A. Any other click asks Picking::At anew, and an empty list picks
    // nothing.
    auto next = std::ranges::find(look.underClick, look.picked.Get(), &Ref<SceneObject>::Get);
    const bool isAgain = Distance(*click, look.clickedAt) < samePlace && next != look.underClick.end();
    if (!isAgain) {
        look.underClick.clear();
        for (SceneObject* object : Picking::At(*click))
            look.underClick.emplace_back(object);
        next = look.underClick.begin();
    } else if (++next == look.underClick.end()) {
        next = look.underClick.begin();
    }
    look.clickedAt = *click;
    Inspector::Pick(next == look.underClick.end() ? nullptr : next->Get());
}

void StandStill(bool value)
{
    Standstill::isOn = value;
    // Ends a step that is still under way; else ShowFrame would stop time again later.
    look.lastFrame = 0;
}

void Step()
{
    Standstill::isOn = false;
    // Asked for in frame 100, it gives 101: ShowFrame of frame 100 lets time run, and that of 101
    // stops it again.
    look.lastFrame = Time::FrameCount() + 1;
}

void ShowPanels()
{
    const float scale = Controls::Scale(), margin = 8 * scale, row = Controls::RowHeight(), gap = 4 * scale;
    const float height = static_cast<float>(Screen::Height()) - 2 * margin;
    const float top = row + gap; // Of the tree, below two buttons.
    const Rect left{margin, margin, 250 * scale, height};
    Controls::Ground({left.x, left.y, left.width, top});
    const float half = (left.width - 3 * gap) / 2;
    if (Controls::Button({left.x + gap, left.y + gap, half, row},
            Standstill::isOn ? "F9  go on" : "F9  stand still", Standstill::isOn))
        StandStill(!Standstill::isOn);
    if (Controls::Button({left.x + 2 * gap + half, left.y + gap, half, row}, "F10  one step"))
        Step();
    SceneObject* clicked = look.tree.Show(
        {left.x + gap, left.y + top + gap, left.width - 2 * gap, height - top - 2 * gap}, look.picked);

    if (look.picked) {
        const float width = 350 * scale;
        const float right = static_cast<float>(Screen::Width()) - margin - width;
        if (SceneObject* other = look.components.Show(
                {right + gap, margin + gap, width - 2 * gap, height - 2 * gap}, *look.picked))
            clicked = other;
    }
    if (clicked)
        Inspector::Pick(clicked);
}

// It may come later than the view.
void PickWanted()
{
    if (look.wantedPath.empty())
        return;
    if (SceneObject* object = FindObject(look.wantedPath)) {
        look.wantedPath.clear();
        Inspector::Pick(object);
    } else if (constexpr int patience = 120; ++look.framesWaited == patience) {
        // The test is for equality, so the warning isn't repeated in the frames after it, while
        // the search goes on.
        Log::Warning(LogContext("Inspector"), "There is no {0} yet.", look.wantedPath);
    }
}

// Late in the frame, when everything is where it will be seen.
void ShowFrame()
{
    if (!look.isOpen)
        return;
    // Must come before time is stopped: at the end of a step the frame still counts as running,
    // and its lines replace the kept ones.
    KeepLines();
    if (look.lastFrame > 0 && Time::FrameCount() >= look.lastFrame)
        StandStill(true);
    PickWanted();
    // The game may hide the cursor again in any frame, so its wish is noted before the cursor is
    // shown. Once noted, it stays until Open(false) hands it back.
    look.hidesCursor |= !Input::CursorVisible();
    Input::CursorVisible(true);
    Controls::BeginFrame();
    if (look.showsPanels)
        ShowPanels();
    PickByClick();
    if (look.picked)
        MarkPicked(*look.picked);
    Controls::EndFrame();
    DrawGuides();
}

bool Keeps(const DeviceEvent& event)
{
    if (event.kind == DeviceEvent::Press && event.code == openKey)
        Inspector::Open(!look.isOpen);
    // Every event of this key is kept, not only the press, even when it has just closed the view.
    if (event.code == openKey)
        return true;
    if (!look.isOpen)
        return false;
    if (event.kind == DeviceEvent::Press && event.code == panelsKey)
        look.showsPanels = !look.showsPanels;
    else if (event.kind == DeviceEvent::Press && event.code == stillKey)
        StandStill(!Standstill::isOn);
    else if (event.kind == DeviceEvent::Press && event.code == stepKey)
        Step();
    if (event.code == panelsKey || event.code == stillKey || event.code == stepKey)
        return true;
    return Controls::Keeps(event);
}

}

void Inspector::Begin()
{
    static const FrameWork show{Moment::Draw, ShowFrame, -200};
    Devices::keeps = Keeps;
    Origins::areKept = true;
}

bool Inspector::IsOpen() { return look.isOpen; }

void Inspector::Open(bool value)
{
    look.isOpen = DebugLines::areShown = value;
    if (!value) {
        // Closing undoes what the view did to the game: the cursor is hidden again if the game
        // wanted that, and time goes on.
        Controls::Reset();
        if (std::exchange(look.hidesCursor, false))
            Input::CursorVisible(false);
        StandStill(false);
    }
}

SceneObject* Inspector::Picked() { return look.picked; }

void Inspector::Pick(SceneObject* object)
{
    look.picked = object;
    if (object)
        look.tree.Reveal(*object);
}

// Only stores the path. PickWanted looks for it in each frame while the view is open, as ShowFrame
// returns early when it is closed.
void Inspector::PickLater(std::string path) { look.wantedPath = std::move(path); }
void Inspector::ShowPanels(bool value) { look.showsPanels = value; }

}
