#include "engine/core/RectTransform.h"
#include "engine/rendering/Camera.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "framework/wiring/TransitionManager.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/ui/ScreenRects.h"
#include "game/stories/preparer/GameMissionPreparer.h"

namespace game {

namespace {

constexpr unsigned whatCounts = MustSee::AnyFace | MustSee::Wanted;

/// How far a panel can go to the right before it meets another, or the edge.
float RoomToTheRight(Rect place, const SceneObject* panel, float gap)
{
    float end = Screen::SafeArea().Max().x;
    for (const auto& [control, object] : ScreenSpace::Controls())
        if (object != panel && control.x >= place.Max().x && control.y < place.Max().y &&
            control.Max().y > place.y)
            end = std::min(end, control.x);
    return std::max(end - gap - place.Max().x, 0.0f);
}

/// Half of what is written on a wall looks worse than none.
float CutOfSights(Rect panel)
{
    constexpr float worth = 2; // For half of one, a quarter of that.
    float cut = 0;
    for (const MustSee& sight : MustSee::Of(MustSee::Sight))
        if (const std::optional<Rect> place = ScreenRects::Of(sight.box)) {
            const float hidden = ScreenRects::SharedArea(*place, panel) / ScreenRects::Area(*place);
            cut += worth * hidden * (1 - hidden);
        }
    return cut;
}

/// Where a panel is next that goes far: it would fly past his face, so only the last bit of the way is seen.
Vec2 Hop(Vec2 now, Vec2 end)
{
    constexpr float lastBit = 60;
    return Distance(now, end) < lastBit ? now : end + (now - end).Normalized() * lastBit;
}

}

/// Takes a sheet in the upper left corner to the right one, or else down, while it hides less there of faces,
/// of him and of what its mission still asks for. Aside it hops, as it would fly past his face. Where there
/// is no room, as on a phone beside a tip, it is drawn up off his face like a blind.
class StepsAside : public Component
{
public:
    using Requires = Classes<RectTransform>;

    Ref<TransitionManager> shown; ///< While this is in.
    float lowest = 165;           ///< Left free below it.
    float patience = 1;           ///< None while it hides a face.
    float moveTime = 0.2f;

    /// It leaves from where it is, and comes back to its corner.
    void OnEnable() override
    {
        RectTransform& sheet = *Get<RectTransform>();
        if (!home)
            home = sheet.AnchoredPosition();
        sheet.AnchoredPosition(*home);
        from = gone = {};
        moved = 1;
        place = 0;
    }
    void OnAfterFrame() override
    {
        RectTransform& sheet = *Get<RectTransform>();
        if (!shown || !shown->IsStateIn())
            return;
        const Rect here = ScreenRectOf(sheet);
        const float scale = sheet.Size().x > 0 ? here.width / sheet.Size().x : 1;
        const Rect atHome{here.x - gone.x * scale, here.y - gone.y * scale, here.width, here.height};
        const float toRight = RoomToTheRight(atHome, object, 20 * scale) / scale;
        const float down = std::min(lowest - (here.y / scale - gone.y), 0.0f);
        constexpr float shareDrawnUp = 0.75f; // One still sees that it is there.
        constexpr int drawnUp = 3;
        const std::array<Vec2, 4> ways{Vec2{}, {toRight, 0}, {0, down}, {0, sheet.Size().y * shareDrawnUp}};
        const auto boxAt = [&](int i) {
            const Vec2 way = (ways[i] - gone) * scale;
            return Rect{here.x + way.x, here.y + way.y, here.width, here.height};
        };
        // It takes more to go than to stay. What the card asks for has a tag, so half of it may be hidden.
        constexpr std::array<float, drawnUp> reluctance{0, 0.175f, 0.2f};
        constexpr float worthOfWanted = 0.5f, worthOfLimb = 0.1f;
        constexpr unsigned faces = MustSee::HisFace | MustSee::Face; // The cuckoo's comes and goes.
        int best = 0;
        float least = Unlimited;
        for (int i = 0; i < drawnUp; ++i) {
            const Rect there = boxAt(i);
            const float cost = ScreenSpace::HiddenBy(there, faces) +
                ScreenSpace::HiddenBy(there, MustSee::Wanted) * worthOfWanted +
                ScreenSpace::HiddenBy(there, MustSee::Limb) * worthOfLimb + reluctance[i] -
                (i == place ? 0.075f : 0);
            if (cost < least && (i == 0 || ScreenSpace::IsFree(there, object))) {
                least = cost;
                best = i;
            }
        }
        const float bearable = place == drawnUp ? 0.5f : 1; // Of his face, a quarter.
        if (ScreenSpace::HiddenBy(boxAt(best), MustSee::HisFace) > bearable)
            best = drawnUp; // Not for a toy, which may stay there: nobody could read what there is to do.
        if (best == place)
            since = Time::Now();
        else if (Time::Now() - since > patience || ScreenSpace::HiddenBy(boxAt(place), faces) > 0) {
            place = best;
            from = gone;
            moved = 0;
        }
        moved = MoveToward(moved, 1, Time::Delta() / moveTime);
        const Vec2 end = ways[place];
        const Vec2 start = from.x == end.x ? from : Hop(from, end);
        gone = Lerp(start, end, moved * moved * (3 - 2 * moved));
        sheet.AnchoredPosition(*home + gone);
    }

private:
    std::optional<Vec2> home;
    Vec2 from, gone; ///< From there.
    float moved = 1, since = 0;
    int place = 0;

    DESCRIBE(StepsAside, Component, (shown, lowest, patience, moveTime))
};

/// Moves what is below it down, up or to the top of the screen while a panel there would hide him, another
/// face, who could play the role that is being cast or something that the mission still asks for.
class StepsUp : public Component
{
public:
    using Requires = Classes<RectTransform>;

    Ref<RectTransform> panel;
    float lower = 0; ///< The way down that is tried first, and then ever less of it.
    float highest = 300;
    Vec2 above;            ///< The first step up: over the button that it stands beside.
    bool usesTop = false;  ///< Between what lies there, rather than go up by less.
    float patience = 0.4f; ///< None while it hides much.
    float speed = 700;

    void OnEnable() override
    {
        if (!home)
            home = Get<RectTransform>()->AnchoredPosition();
    }
    void OnAfterFrame() override
    {
        if (!panel || !panel->object->ActiveInHierarchy())
            return;
        RectTransform& place = *Get<RectTransform>();
        const float seen = ScreenRectOf(*panel).height;
        const bool popsIn =
            usesTop && seen < panel->Size().y * ScaleOnScreen() / 2; // Its words may have just come.
        if (popsIn && seen < 1)
            way = {};
        const Vec2 wanted = FindWay(popsIn);
        const bool isThere = Distance(place.AnchoredPosition(), *home + way) < 1;
        if (Distance(wanted, way) < 1 || IsOnTheWayToCast())
            since = Time::Now();
        else if (popsIn || (isThere && HidesMuch()) ||
            (Time::Now() - since > patience && Time::Now() - lastStep > (usesTop ? 0 : calm)))
        {
            way = wanted;
            lastStep = Time::Now();
        }
        const Vec2 now = place.AnchoredPosition(), end = *home + way;
        place.AnchoredPosition(popsIn ? end : MoveToward(Hop(now, end), end, speed * Time::Delta()));
    }

private:
    /// The view still goes to where it will stay meanwhile.
    bool IsOnTheWayToCast()
    {
        const GameMissionPreparer* preparer = GameMissionPreparer::InScene();
        const Camera* camera = Camera::Main();
        if (!preparer || !preparer->PreparingInfo() || !camera)
            return false;
        const Vec3 last = std::exchange(lens, camera->transform->Position());
        return Distance(last, lens) > Time::Delta() * 0.2f;
    }
    bool HidesMuch() const { return ScreenSpace::HiddenBy(ScreenRectOf(*panel), whatCounts) > 0.4f; }
    float ScaleOnScreen() const
    {
        const RectTransform& place = *Get<RectTransform>();
        return place.Size().y > 0 ? ScreenRectOf(place).height / place.Size().y : 1;
    }
    /// Where it hides least; of equal ones the first. Nothing hops away from a toy that passes.
    Vec2 FindWay(bool popsIn) const
    {
        const RectTransform& place = *Get<RectTransform>();
        const float scale = ScaleOnScreen();
        const Vec2 size = panel->Size() * scale; // Also while it pops in.
        const Rect now = ScreenRectOf(*panel);
        const Vec2 pivot = panel->Pivot(),
                   middle = now.Min() + Scale(now.Size(), pivot) + Scale(size, Vec2{0.5f, 0.5f} - pivot) -
            (place.AnchoredPosition() - *home) * scale;
        const float gap = 20 * scale;
        const Vec2 margin{gap, gap}; // Or what walks would be under it by the time that it goes.
        const Vec2 low = middle - size / 2;
        const bool isTaken = usesTop && !ScreenSpace::IsFree({low.x, low.y, size.x, size.y}, panel->object);
        const std::optional<Vec2> beside = isTaken ? MiddleOfRow(low.y, size, gap) : std::nullopt;
        Vec2 best;
        float least = Unlimited;
        const auto look = [&](Vec2 there, float reluctance) {
            const Vec2 at = middle + there * scale;
            const Rect box = Rect::FromMinMax(at - size / 2, at + size / 2),
                       around = Rect::FromMinMax(box.Min() - margin, box.Max() + margin);
            const float cost = ScreenSpace::HiddenBy(around, whatCounts | MustSee::Limb) +
                (popsIn ? CutOfSights(box) : 0) + (usesTop && Distance(there, way) > 1 ? reluctance : 0);
            if (cost < least && ((there == Vec2::Zero && !beside) || ScreenSpace::IsFree(box, panel->object)))
            {
                least = cost;
                best = there;
            }
        };
        if (usesTop)
            look(way, 0);
        look(beside ? (*beside - middle) / scale : Vec2(), way == Vec2::Zero ? 0 : 0.15f);
        if (!usesTop) // It rather comes home.
            look(way, 0);
        const float height = panel->Size().y;
        for (float down = lower; down > 0; down -= height / 2)
            look({0, -down}, 0.1f);
        if (usesTop)
            if (const std::optional<Vec2> top =
                    MiddleOfRow(Screen::SafeArea().Max().y - 3 * gap - size.y, size, gap))
                look((*top - middle) / scale, 0.15f);
        const float first = std::max(above.y, height / 2);
        for (float step = first; step <= highest; step += height / 2) {
            // High on the wall there is less to see.
            const float up = usesTop ? highest + first - step : step;
            const std::optional<Vec2> row =
                usesTop ? MiddleOfRow(low.y + up * scale, size, gap) : std::nullopt;
            look(row ? (*row - middle) / scale : Vec2{above.x, up}, 0.3f);
        }
        return best;
    }
    /// Between the controls that reach into it; none if there is no room.
    std::optional<Vec2> MiddleOfRow(float low, Vec2 size, float gap) const
    {
        const Rect screen = Screen::SafeArea();
        const float middle = screen.Center().x;
        float left = screen.x, right = screen.Max().x;
        for (const auto& [control, object] : ScreenSpace::Controls())
            if (object != panel->object && control.Max().y > low - gap && control.y < low + size.y + gap)
                (control.Center().x < middle ? left : right) = control.Center().x < middle
                    ? std::max(left, control.Max().x)
                    : std::min(right, control.x);
        const float space = size.x / 2 + 3 * gap; // A tick looks out beside it.
        const float first = left + space, last = right - space;
        if (first > last)
            return std::nullopt;
        return Vec2{Clamp(middle, first, last), low + size.y / 2};
    }

    static constexpr float calm = 2.5f; ///< Or it would hop up and down while he moves near it.

    std::optional<Vec2> home;
    Vec2 way;
    float since = 0, lastStep = -calm;
    Vec3 lens; ///< In the last frame of a casting.

    DESCRIBE(StepsUp, Component, (panel, lower, highest, above, usesTop, patience, speed))
};

}
