#include "engine/core/RectTransform.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Camera.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "game/common/ui/ControlsOnScreen.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/entities/sensing/GameEntityWaypoint.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"

namespace game {

namespace {

using ScreenRects::Area;
using ScreenRects::SharedArea;

Rect Around(Vec2 middle, Vec2 size) { return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y}; }

/// From the middle of a box to its edge.
Vec2 ToEdge(Vec2 size, Vec2 way)
{
    const float x = std::abs(way.x) > 0 ? size.x / 2 / std::abs(way.x) : Unlimited;
    const float y = std::abs(way.y) > 0 ? size.y / 2 / std::abs(way.y) : Unlimited;
    return way * std::min(x, y);
}

/// The point may lie behind the player.
Vec2 SeenFrom(const Camera& camera, Vec3 point)
{
    const Vec3 local = camera.transform->PointToLocal(point);
    if (local.z > 0.1f)
        return camera.WorldToScreen(point).XY();
    const Rect screen = camera.PixelRect();
    return screen.Center() + local.XY().Normalized() * (screen.width * 10);
}

/// Past the edge of the screen, on the side where the point is.
Vec2 Outward(Vec2 point)
{
    const Rect screen = Screen::SafeArea();
    const Vec2 way = point - screen.Center();
    const int axis = std::abs(way.x) / screen.width > std::abs(way.y) / screen.height ? 0 : 1;
    const float length = std::max(screen.width, screen.height);
    Vec2 beyond = point;
    (axis == 0 ? beyond.x : beyond.y) += Sign(axis == 0 ? way.x : way.y) * length;
    return beyond;
}

}

/// Finds a place for a label, after the component that puts it over its thing. It stays off what is tagged
/// "Control", off his face and hands and off the thing; once it has been read it fades where he is near.
/// While the thing is off the screen, the label waits at the edge nearest to it, where it seems to name
/// nothing else. An arrow at its outer side points to what it isn't beside.
class LabelPlace : public Component
{
public:
    using Requires = Classes<RectTransform>;

    Ref<GameEntityHintDisplayer> label;
    Ref<RectTransform> area; ///< What can be read of it.
    Ref<RectTransform> arrow;
    Ref<CanvasGroup> fading; ///< What shows the label.
    float leftBar = 0;       ///< In units of the canvas; as wide is what lies in front there.

    void OnAfterFrame() override
    {
        const Camera* camera = Camera::Main();
        const Rect box = area ? ScreenRectOf(*area) : Rect();
        GameEntity* thing = label && label->IsVisible() ? label->TargetGameEntity() : nullptr;
        const bool isShown = camera && box.width > 0 && thing && label->gameEntityWaypoint;
        if (arrow)
            arrow->object->Active(isShown);
        if (!isShown) {
            shownFor = 0;
            return;
        }
        shownFor += Time::UnscaledDelta();
        // What is in another room has its waypoint at the way there.
        const GameEntityWaypoint& at = *label->gameEntityWaypoint;
        const bool isHere = at.Enabled();
        const Bounds bounds =
            isHere ? thing->GetCachedBoundsSafely() : Bounds{at.transform->Position(), Vec3::One * 0.3f};
        target = SeenFrom(*camera, bounds.center);
        if (!isHere && Screen::SafeArea().Contains(target))
            target = Outward(target);
        FindPeople(*thing, bounds, isHere);
        pixelsPerUnit = box.width / area->Size().x;
        const Vec2 usual = box.Center();
        const bool wasBeyond = std::exchange(isBeyond, !isHere || IsBeyond(bounds));
        const Vec2 wanted = isBeyond ? AtEdge(box.Size(), *thing) : BesideThing(box);
        // When it changes sides it glides there, but over no button; otherwise it stays with its thing.
        glide = wasBeyond != isBeyond && shownFor > Time::UnscaledDelta()
            ? place - wanted
            : glide * std::exp(-12 * Time::UnscaledDelta());
        if (ControlsOnScreen::Cover(Around(wanted + glide, box.Size())))
            glide = {};
        place = wanted + glide;
        const Vec2 way = place - usual;
        transform->Position(transform->Position() + Vec3{way.x, way.y, 0});
        PlaceArrow(box.Size());
    }

private:
    /// His face and hands, and the thing itself.
    void FindPeople(GameEntity& thing, const Bounds& box, bool isHere)
    {
        people.clear();
        const Player* man = Player::Instance();
        if (!man)
            return;
        float gap = Unlimited;
        const auto add = [&](const Bounds& part) {
            if (const std::optional<Rect> seen = ScreenRects::Of(part))
                people.push_back(*seen);
        };
        for (const Rigidbody* part : {man->Body()->headRigidbody.Get(), man->Body()->handRightRigidbody.Get(),
                 man->Body()->handLeftRigidbody.Get()})
            if (part) {
                gap = std::min(gap, Distance(box.ClosestPoint(part->Position()), part->Position()));
                add({part->Position(), Vec3::One * 0.14f});
            }
        add(box);
        if (!isHere || shownFor < readingTime || IsHidden(thing, box.center))
            gap = Unlimited;
        if (fading)
            fading->Alpha(
                MoveToward(fading->Alpha(), Clamp01((gap - near) / (far - near)), Time::UnscaledDelta() * 4));
    }

    static bool IsHidden(GameEntity& thing, Vec3 middle)
    {
        const Camera* camera = Camera::Main();
        if (thing.PlayerInteractions().HasPicked())
            return false;
        const Vec3 way = middle - camera->transform->Position();
        const Hit hit = Physics::Raycast(camera->transform->Position(), way, way.Length());
        return hit.collider && GameEntity::GetFrom(hit.collider.Get()) != &thing;
    }

    /// But for a corner of it, or for the lower end of what hangs from above: a label below that would seem
    /// to name what stands there.
    bool IsBeyond(const Bounds& bounds) const
    {
        const Rect screen = Screen::SafeArea();
        const std::optional<Rect> seen = ScreenRects::Of(bounds);
        if (seen && seen->Max().y > screen.Max().y && seen->Center().y > screen.y + screen.height * 0.75f)
            return true;
        if (!seen || screen.Contains(target))
            return !screen.Contains(target);
        return SharedArea(*seen, screen) < (isBeyond ? 0.25f : 0.15f) * std::min(Area(*seen), Area(screen));
    }

    /// Where its middle may be, with so much room around it.
    Rect Room(Vec2 size) const
    {
        Rect room = Screen::SafeArea();
        room.x += leftBar * pixelsPerUnit;
        room.width -= leftBar * pixelsPerUnit;
        return {room.x + size.x / 2, room.y + size.y / 2, room.width - size.x, room.height - size.y};
    }
    static Vec2 Within(Rect room, Vec2 point)
    {
        return {Clamp(point.x, room.x, room.Max().x), Clamp(point.y, room.y, room.Max().y)};
    }

    Vec2 BesideThing(Rect box)
    {
        constexpr float margin = 12;
        const Rect room = Room(box.Size() + Vec2::One * (2 * margin * pixelsPerUnit));
        box.x = Clamp(box.Center().x, room.x, room.Max().x) - box.width / 2;
        float shift = ControlsOnScreen::WayOff(box).value_or(0);
        if (IsBehindControl()) {
            const float gap = ArrowSize();
            // Between two controls there may be no room for the arrow.
            shift = ControlsOnScreen::WayOff({box.x, box.y - gap, box.width, box.height + 2 * gap})
                        .value_or(shift);
        }
        box.y += shift;
        polite = MoveToward(polite, WayOffPeople(box, room), box.height * 6 * Time::UnscaledDelta());
        return box.Center() + polite;
    }

    /// A step aside, over its thing, may spare it the longer way up.
    Vec2 WayOffPeople(Rect box, Rect room) const
    {
        Vec2 best;
        float least = Unlimited;
        for (const float step : {0.0f, -0.25f, 0.25f, -0.5f, 0.5f}) {
            const float aside = step * box.width;
            const std::optional<float> up =
                ControlsOnScreen::WayOff({box.x + aside, box.y, box.width, box.height}, people);
            const float x = box.Center().x + aside;
            if (!up || (step != 0 && (x < room.x || x > room.Max().x)))
                continue;
            const bool isNew = std::abs(aside - polite.x) > box.height / 2;
            const float length = std::abs(aside) * 0.7f + std::abs(*up) + (isNew ? box.height / 2 : 0);
            if (length < least) {
                least = length;
                best = {aside, *up};
            }
        }
        return best;
    }

    bool IsBehindControl() const { return ControlsOnScreen::Cover({target.x, target.y, 1, 1}); }
    float ArrowSize() const { return arrow ? arrow->Size().y * pixelsPerUnit : 0; }

    /// On the side of the label where the thing is.
    Vec2 ArrowBeside(Vec2 middle, Vec2 size) const
    {
        const Vec2 way = (target - middle).Normalized();
        return middle + ToEdge(size * 0.95f, way) + way * (ArrowSize() * 0.45f);
    }

    Vec2 AtEdge(Vec2 size, const GameEntity& thing)
    {
        const Rect room = Room(size + Vec2::One * (2 * ArrowSize()));
        const Vec2 nearest = Within(room, target);
        const auto at = [&] { return Within(room, nearest + aside); };
        const auto covers = [&] { return ControlsOnScreen::Cover(Around(at(), size)); };
        if (Time::UnscaledNow() >= nextLook || covers()) {
            nextLook = Time::UnscaledNow() + 0.25f;
            wantedAside = FindSpot(nearest, size, room, thing) - nearest;
        }
        aside = MoveToward(aside, wantedAside, room.height * 2 * Time::UnscaledDelta());
        if (covers())
            aside = wantedAside;
        return at();
    }

    /// On the edge of the room, near that point, where it seems to name nothing else.
    Vec2 FindSpot(Vec2 from, Vec2 size, Rect room, const GameEntity& thing)
    {
        FindOthers(thing);
        const Vec2 arrowSize = Vec2::One * (ArrowSize() * 0.8f);
        const float step = size.y / 4;
        const std::vector<Rect>& controls = ControlsOnScreen::All();
        Vec2 best = from;
        float least = Unlimited;
        const auto look = [&](Vec2 spot) {
            const Vec2 tip = ArrowBeside(spot, size);
            const Rect label = Around(spot, size), sign = Around(tip, arrowSize);
            const Rect ahead = Around(tip + (target - tip).Normalized() * (ArrowSize() * 1.5f), arrowSize);
            const Rect box = Rect::FromMinMax(Min(label.Min(), sign.Min()), Max(label.Max(), sign.Max()));
            const bool isNew = Distance(spot, from + wantedAside) > size.y;
            float cost = Distance(spot, from) / room.height * 2.2f + (isNew ? 0.2f : 0);
            for (const Rect& control : controls)
                cost += control.Overlaps(box) ? 1000 : control.Overlaps(ahead) ? 3 : 0;
            for (const auto& [other, weight] : others)
                cost += weight * SharedArea(box, other) / std::min(Area(box), Area(other));
            if (cost < least) {
                least = cost;
                best = spot;
            }
        };
        look(from);
        for (float x = room.x; x < room.Max().x; x += step)
            look({x, room.y}), look({x, room.Max().y});
        for (float y = room.y; y < room.Max().y; y += step)
            look({room.x, y}), look({room.Max().x, y});
        return best;
    }

    void FindOthers(const GameEntity& thing)
    {
        others.clear();
        for (size_t i = 0; i + 1 < people.size(); ++i)
            others.emplace_back(people[i], 4.0f);
        for (GameEntityHintDisplayer* other : GameEntityHintDisplayer::AllHintDisplayers())
            if (other && other != label && other->IsVisible() && other->coreUiRectTransform)
                others.emplace_back(ScreenRectOf(*other->coreUiRectTransform), 20.0f);
        const float wide = Screen::SafeArea().width * 0.4f; // Nobody takes a label for the name of the wall.
        for (GameEntity* other : GameEntityStorage::ActiveAll())
            if (other)
                if (const std::optional<Rect> seen = ScreenRects::Of(other->GetCachedBoundsSafely());
                    seen && seen->width < wide && Area(*seen) > 0)
                    others.emplace_back(*seen, other == &thing ? 6.0f : 1.5f);
    }

    void PlaceArrow(Vec2 size)
    {
        if (!arrow)
            return;
        const bool isNeeded = isBeyond || IsBehindControl();
        arrow->object->Active(isNeeded);
        if (!isNeeded)
            return;
        const Vec2 at = ArrowBeside(place, size);
        arrow->Position({at.x, at.y, arrow->Position().z});
        arrow->Eulers({0, 0, SignedAngle(Vec2::Up, target - at)});
    }

    static constexpr float near = 0.3f, far = 0.9f; ///< From him to the thing.
    static constexpr float readingTime = 6;

    std::vector<Rect> people;                   ///< The thing comes last.
    std::vector<std::pair<Rect, float>> others; ///< With how bad it is to cover them.
    Vec2 target, place, glide;
    float pixelsPerUnit = 1;
    Vec2 polite;             ///< How far it makes way for them.
    Vec2 aside, wantedAside; ///< How far from the nearest place at the edge.
    float nextLook = 0;
    float shownFor = 0;
    bool isBeyond = false;

    DESCRIBE(LabelPlace, Component, (label, area, arrow, fading, leftBar))
};

}
