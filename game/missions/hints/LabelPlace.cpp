#include "engine/core/RectTransform.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Renderer.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "game/camera/sight/Scenery.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/stories/play/CardNeeds.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

/// Hangs a label above its thing, after the component that puts it there, where it hides the least. It keeps
/// that place, and only glides to a much better one; over his face it is see-through. A thread ties it to the
/// thing, or an arrow leads there while that is off the screen or behind a control. It fades once the thing
/// is in his hand or its line done.
class LabelPlace : public Component
{
public:
    using Requires = Classes<RectTransform>;

    Ref<GameEntityHintDisplayer> label;
    Ref<RectTransform> area; ///< What can be read of it, and fades.
    Ref<RectTransform> arrow;
    Ref<RectTransform> thread; ///< From the hole at its one end to the thing.
    Ref<Transform> text;       ///< Stays as it is when the tag turns round, to have its hole over the thing.
    bool fades = true;

    void OnAfterFrame() override
    {
        constexpr float settling = 1; // Until it has grown, and the view of a new card is at rest.
        if (!label || !area || !arrow || !thread || !text)
            return;
        GameEntity* thing = label->IsVisible() ? label->TargetGameEntity() : nullptr;
        const Rect drawn = ScreenRectOf(*area);
        const float before = age;
        age = Camera::Main() && thing && drawn.width > 0 ? age + Time::UnscaledDelta() : 0;
        if (age >= settling) {
            Hang(*thing, drawn, before < settling);
            return;
        }
        arrow->object->Active(false);
        thread->object->Active(false);
        if (age > 0)
            area->Get<CanvasGroup>()->Alpha(0);
    }

private:
    void Hang(GameEntity& thing, Rect drawn, bool isNew)
    {
        constexpr float leap = 150, farOff = 500, patience = 0.25f;
        size = drawn.Size();
        unit = size.x / area->Size().x;
        const std::optional<Vec3> door = label->WayThere();
        const Bounds bounds = door ? Bounds{*door, Vec3::One * 0.3f} : thing.GetCachedBoundsSafely();
        target = SeenAt(bounds.center);
        const Rect seen = ScreenRects::Of(bounds).value_or(Rect{target.x, target.y, 0, 0});
        isBeyond =
            door || !Screen::SafeArea().Contains(target) || !ScreenSpace::IsFree({target.x, target.y, 0, 0});

        const Rect reach = ScreenRects::Around(Room().Center(), Room().Size() + Vec2{size.x, 0});
        const Vec2 nearest = ScreenRects::Within(reach, {target.x, seen.Max().y});
        // Beside a door it stays, though that moves up and down in the picture as he crawls, and then glides.
        if (!door || isNew) {
            top = nearest;
        } else if (Distance(nearest, top) > farOff * unit) {
            aside += top - nearest;
            top = lastTop = nearest;
        }
        bool isElsewhere = isNew || Distance(top, std::exchange(lastTop, top)) > leap * unit;
        const bool looks = isElsewhere || Time::UnscaledNow() >= nextLook;
        if (looks) {
            const Camera& camera = *Camera::Main();
            const Vec2 turned = SeenAt(ahead) - camera.PixelRect().Center();
            isElsewhere |= turned.Length() > leap * unit;
            ahead = camera.transform->PointToWorld({0, 0, 5});
            nextLook = Time::UnscaledNow() + patience;
            Choose(thing, seen, isNew);
        }
        const Vec2 wanted = Above(side, row).Center() - top;
        aside = isElsewhere ? wanted : Toward(wanted);
        const Rect place = Place(top + aside);
        const Vec2 way = place.Center() - drawn.Center();
        transform->Position(transform->Position() + Vec3{way.x, way.y, 0});
        area->LocalScale({std::copysign(1.0f, side), 1, 1});
        text->LocalScale(area->LocalScale());

        Fade(thing, place, isNew);
        if (isWanted)
            ScreenSpace::PutWords(*label->object, Above(side, row));
        PlaceArrow(place);
        const Vec3 hole = area->PointToWorld({area->Rect().x + holeFromEnd, area->Rect().Center().y, 0});
        if (looks)
            Tie(thing, seen, hole.XY(), isElsewhere);
        PlaceThread(place, hole);
    }
    /// Or far beyond the edge, also if it lies behind the player.
    static Vec2 SeenAt(Vec3 point)
    {
        const Camera& camera = *Camera::Main();
        const Vec3 local = camera.transform->PointToLocal(point);
        const Rect screen = camera.PixelRect();
        return local.z > 0.1f ? camera.WorldToScreen(point).XY()
                              : screen.Center() + local.XY().Normalized() * (screen.width * 10);
    }
    /// For its middle, with the arrow around it.
    Rect Room() const
    {
        const Rect screen = Screen::SafeArea();
        return ScreenRects::Around(
            screen.Center(), screen.Size() - size - Vec2::One * (2 * arrow->Size().y * unit));
    }
    Rect Place(Vec2 middle) const { return ScreenRects::Around(ScreenRects::Within(Room(), middle), size); }
    /// Or beside the controls that are there, with room for an arrow at either end.
    Rect Above(float toSide, float rows) const
    {
        const Rect place = Place(top + Vec2{toSide * size.x / 2, size.y * (0.5f + rows)});
        const float ends = isBeyond ? arrow->Size().y * unit : 0;
        const Rect whole = ScreenRects::Around(place.Center(), size + Vec2{2 * ends, 0});
        return ScreenRects::Around(ScreenSpace::NearestFree(whole, Room()).Center(), size);
    }
    bool IsOnWords(Rect place) const
    {
        return ScreenSpace::HiddenBy(place, ScreenSpace::Words, label->object) > 0;
    }
    /// A step nearer, along the sides of controls. If there is no way but under one, or across other words,
    /// it hurries.
    Vec2 Toward(Vec2 goal) const
    {
        constexpr float speed = 120, hurry = 1200, nudge = 10;
        const float time = unit * Time::UnscaledDelta();
        const Rect now = Place(top + aside);
        const Vec2 start = ScreenSpace::NearestFree(now, Room()).Center() - top;
        if (!IsOnWords(now) && Distance(start, aside) < nudge * unit)
            for (const Vec2 corner : {goal, Vec2{start.x, goal.y}, Vec2{goal.x, start.y}})
                if (const Vec2 next = MoveToward(start, corner, speed * time);
                    next != start && ScreenSpace::IsFree(Place(top + next)))
                    return next;
        return MoveToward(aside, goal, hurry * time);
    }
    void Choose(const GameEntity& thing, Rect seen, bool isNew)
    {
        constexpr unsigned kinds =
            MustSee::AnyFace | MustSee::Limb | MustSee::Wanted | MustSee::Sight | ScreenSpace::Words;
        constexpr float most = 8, costOfGap = 0.1f, costOfNaming = 2.5f, costOfHiddenArrow = 8;
        const float costOfHiding = isBeyond ? 3 : 6;
        const float reluctance = label->WayThere() ? 5 : isBeyond ? 0.2f : 0.1f;
        std::optional<Rect> companion; // That names the same way out.
        for (const GameEntityHintDisplayer* other : GameEntityHintDisplayer::AllHintDisplayers())
            if (other && other != label && label->WayThere() && other->WayThere() == label->WayThere())
                companion = ScreenSpace::PlaceOfWords(*other->object);
        float least = Unlimited;
        const auto costOf = [&](float toSide, float rows) {
            const Rect place = Above(toSide, rows);
            const float gap = ScreenRects::Gap(place, seen);
            const Rect ahead = ScreenRects::Around(BeforeEdge(place, 1.45f), Vec2::One * size.y);
            const auto seemsToName = [&](const ScreenSpace::Thing& other) {
                const Vec2 middle = other.place.Center();
                return other.whose != &thing && ScreenRects::Gap(place, {middle.x, middle.y, 0, 0}) < gap;
            };
            float cost = costOfGap * gap / size.y +
                (companion ? 2 * ScreenRects::Gap(place, *companion) / size.y : 0) +
                (isBeyond && !ScreenSpace::IsFree(ArrowAt(place)) ? costOfHiddenArrow : 0);
            if (cost < least) // It takes time to see what it would hide.
                cost += costOfHiding * ScreenSpace::HiddenBy(place, kinds, label->object) +
                    (!isBeyond && std::ranges::any_of(ScreenSpace::Things(), seemsToName) ? costOfNaming : 0);
            if (cost < least)
                cost += costOfHiding *
                    (ScreenSpace::HiddenOfThings(place) +
                        (isBeyond ? 3 * ScreenSpace::HiddenOfThings(ahead) : 0));
            return cost;
        };
        if (!isNew)
            least = costOf(side, row) - (IsOnWords(Above(side, row)) ? 0 : reluctance);
        for (float rows = 0; rows <= most; ++rows)
            for (const float toSide : {1, -1, 2, -2, 4, -4})
                for (const float up : {1, -1})
                    if (const float cost = costOf(toSide, up * rows); cost < least)
                        least = cost, side = toSide, row = up * rows;
    }
    /// Not for a moment in which he only picks it up, or lets go of it.
    void Fade(GameEntity& thing, Rect place, bool isNew)
    {
        constexpr float patience = 0.7f, sheer = 0.55f, fadeTime = 0.3f;
        const StoryMission* card = GameMissionController::MissionInScene();
        const bool isDone =
            card && (card->Progress() >= 1 || (IsNamedByCard(&thing) && !IsStillNamedByCard(&thing)));
        const bool isNeeded = !fades || !(isDone || thing.PlayerInteractions().HasPicked());
        if (isNeeded == isWanted)
            since = Time::UnscaledNow();
        if (isNew || isDone || Time::UnscaledNow() - since > patience)
            isWanted = isNeeded;
        const float most = ScreenSpace::HiddenBy(place, MustSee::HisFace) > 0.1f ? sheer : 1;
        alpha = MoveToward(isNew ? 0 : alpha, isWanted ? most : 0, Time::UnscaledDelta() / fadeTime);
        for (const auto& part : {area, arrow, thread})
            part->Get<CanvasGroup>()->Alpha(alpha);
    }
    /// On the way to its thing, by so many lengths of the arrow.
    Vec2 BeforeEdge(Rect tag, float lengths) const
    {
        const Vec2 way = (target - tag.Center()).Normalized();
        const float toEdge = std::min(tag.width / std::max(std::abs(way.x), 1e-4f),
                                 tag.height / std::max(std::abs(way.y), 1e-4f)) /
            2;
        return tag.Center() + way * (toEdge * 0.95f + arrow->Size().y * unit * lengths);
    }
    Rect ArrowAt(Rect tag) const
    {
        constexpr float drawn = 0.7f; // The rest is its picture's margin.
        return ScreenRects::Around(BeforeEdge(tag, 0.45f), arrow->Size() * (unit * drawn));
    }
    void PlaceArrow(Rect tag)
    {
        const Vec2 middle = ArrowAt(tag).Center();
        arrow->object->Active(isBeyond);
        arrow->Position({middle.x, middle.y, arrow->Position().z});
        arrow->Eulers({0, 0, SignedAngle(Vec2::Up, target - middle)});
    }
    /// To the spot that is nearest to its hole, but on no face and not at the very rim.
    void Tie(const GameEntity& thing, Rect seen, Vec2 hole, bool isElsewhere)
    {
        constexpr int spots = 80;
        constexpr float features = 0.6f; // The sun is all face.
        constexpr float rim = 6, costOfRim = 40, costOfFace = 1000, offFace = 12;
        const auto lookAt = [&thing](Vec2 point) {
            const Scenery::Sight sight = Scenery::FirstAlong(Camera::Main()->ScreenRay(point), 30);
            return GameEntity::GetFrom(sight.renderer) == &thing ? sight : Scenery::Sight{};
        };
        const auto beside = [&](Vec2 point, float gap) { // On so many sides it ends there.
            return static_cast<float>(
                std::ranges::count_if(std::array<Vec2, 4>{{{1, 0}, {-1, 0}, {0, 1}, {0, -1}}},
                    [&](Vec2 way) { return !lookAt(point + way * (gap * unit)).renderer; }));
        };
        static std::vector<Rect> faces;
        faces.clear();
        for (const MustSee::Kind kind : {MustSee::HisFace, MustSee::Face})
            for (const MustSee& face : MustSee::Of(kind))
                if (const std::optional<Rect> place = ScreenRects::Of(
                        {face.box.center, face.box.extents * (face.whose == &thing ? features : 1)}))
                    faces.push_back(*place);
        const auto isOnFace = [](Vec2 point, float margin = 0) {
            return std::ranges::any_of(
                faces, [&](const Rect& face) { return ScreenRects::Grown(face, margin).Contains(point); });
        };
        if (tiedTo && !isElsewhere && !isOnFace(knot) && lookAt(knot).renderer && beside(knot, rim / 2) == 0)
            return;
        tiedTo = nullptr;
        float least = Unlimited;
        for (int i = 0; i < spots; ++i) { // So scattered, they find even a broom.
            const Vec2 share{std::fmod(static_cast<float>(i) * 0.7549f, 1.0f),
                std::fmod(static_cast<float>(i) * 0.5698f, 1.0f)};
            const Vec2 point = seen.Min() + Scale(share, seen.Size());
            float cost = Distance(point, hole) / unit +
                costOfFace * static_cast<float>(isOnFace(point) + isOnFace(point, offFace * unit));
            const Scenery::Sight sight = cost < least ? lookAt(point) : Scenery::Sight{};
            if (!sight.renderer)
                continue;
            cost += costOfRim * beside(point, rim);
            if (cost < least) {
                least = cost;
                tiedTo = sight.renderer->transform;
                spot = tiedTo->PointToLocal(sight.point);
            }
        }
    }
    void PlaceThread(Rect tag, Vec3 hole)
    {
        if (tiedTo)
            knot = SeenAt(tiedTo->PointToWorld(spot));
        const Vec2 way = knot - hole.XY();
        thread->object->Active(!isBeyond && tiedTo && !tag.Contains(knot));
        thread->Position(hole);
        thread->Eulers({0, 0, SignedAngle(Vec2::Right, way)});
        thread->SizeDelta({way.Length() / unit, thread->SizeDelta().y});
    }

    static constexpr float holeFromEnd = 34; ///< In units of the canvas.

    Vec2 size;               ///< On the screen.
    float unit = 1;          ///< Of the canvas, in pixels.
    Vec2 target;             ///< Where its thing is seen.
    float side = 1, row = 0; ///< Its hole is at its left end, or with -1 at the right one.
    Vec2 top, aside;         ///< Of its thing, as far as it may go there, and how far it hangs from that.
    Vec2 lastTop;
    Vec3 ahead; ///< Before the player, when it last looked.
    float age = 0, alpha = 0, since = 0, nextLook = 0;
    Ref<const Transform> tiedTo;
    Vec3 spot; ///< Where it is tied to that.
    Vec2 knot; ///< Where that is seen.
    bool isBeyond = false, isWanted = true;

    DESCRIBE(LabelPlace, Component, (label, area, arrow, thread, text, fades))
};

}
