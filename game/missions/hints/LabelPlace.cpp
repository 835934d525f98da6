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

/// Hangs a label above its thing, after the component that puts it there, on the side where it hides the
/// least. It keeps that place, and only glides off his face, controls and labels that were there first, or to
/// a much better place; before it is off his face it is see-through. While the thing is off the screen or
/// behind a control, an arrow leads there. Once the thing is in his hand or its line done, it fades.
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
        if (!label || !area || !arrow || !thread || !text)
            return;
        GameEntity* thing = label->IsVisible() ? label->TargetGameEntity() : nullptr;
        const Rect box = ScreenRectOf(*area);
        const float before = age;
        age = Camera::Main() && thing && box.width > 0 ? age + Time::UnscaledDelta() : 0;
        if (age >= settling) {
            Hang(*thing, box, before < settling);
            return;
        }
        arrow->object->Active(false);
        thread->object->Active(false);
        if (age > 0)
            area->Get<CanvasGroup>()->Alpha(0);
    }

private:
    void Hang(GameEntity& thing, Rect before, bool isNew)
    {
        constexpr float speed = 80, hurry = 5; // Off controls.
        const Vec2 size = before.Size();
        const float unit = size.x / area->Size().x;
        const Rect screen = Screen::SafeArea();
        const std::optional<Vec3> door = label->WayThere();
        const Bounds bounds = door ? Bounds{*door, Vec3::One * 0.3f} : thing.GetCachedBoundsSafely();
        const Vec2 middle = SeenAt(bounds.center);
        const Rect seen = ScreenRects::Of(bounds).value_or(Rect{middle.x, middle.y, 0, 0});
        const Vec2 top{middle.x, seen.Max().y};
        const bool isBeyond =
            door || !screen.Contains(middle) || !ScreenSpace::IsFree({middle.x, middle.y, 0, 0});
        const float margin = arrow->Size().y * unit;
        const Rect room =
            ScreenRects::Around(screen.Center(), screen.Size() - size - Vec2::One * (2 * margin));
        const auto above = [&](float toSide, float rows) {
            const Vec2 way{toSide * size.x / 2, size.y * (1 + rows)};
            return ScreenRects::Around(ScreenRects::Within(room, top + way), size);
        };
        const auto isNearer = [&](Rect place, Rect other) {
            return !isBeyond &&
                ScreenRects::Gap(place, {other.Center().x, other.Center().y, 0, 0}) <
                ScreenRects::Gap(place, seen);
        };
        Choose(thing, above, isNearer, isNew);
        const Rect wanted = above(side, row);
        const std::optional<float> free = ScreenSpace::WayOff(wanted, Taken());
        const float up = free ? *free : ScreenSpace::WayOff(wanted).value_or(0);
        const Vec2 anchor = ScreenRects::Within(room, top), far = wanted.Center() + Vec2{0, up} - anchor;
        const auto hang = [&] {
            return ScreenRects::Around(ScreenRects::Within(room, anchor + aside), size);
        };
        float step = speed * unit * Time::UnscaledDelta();
        const float moved = Distance(anchor, std::exchange(last, anchor));
        if (!ScreenSpace::IsFree(hang()))
            step = step * hurry + moved;
        aside = isNew ? far : MoveToward(aside, far, step);
        const Rect now = hang();
        const Vec2 way = now.Center() - before.Center();
        transform->Position(transform->Position() + Vec3{way.x, way.y, 0});
        area->LocalScale({side, 1, 1});
        text->LocalScale({side, 1, 1});

        Fade(thing, now, isNew);
        if (isWanted)
            ScreenSpace::PutWords(*label->object, now);
        PlaceArrow(now, middle, isBeyond, margin);
        if (isBeyond)
            thread->object->Active(false);
        else
            PlaceThread(thing, seen, now, unit, isNew);
    }
    /// Where it hides the least, and isn't nearer to anything else.
    void Choose(const GameEntity& thing, const auto& above, const auto& isNearer, bool isNew)
    {
        constexpr unsigned kinds = MustSee::Face | MustSee::FaceOfHouse | MustSee::Sight | ScreenSpace::Words;
        constexpr int most = 8;
        constexpr float costOfRow = 0.1f, costOfControl = 9, costOfHiding = 4, costOfNaming = 2,
                        reluctance = 2, patience = 3;
        if (!isNew && Time::UnscaledNow() < nextChoice)
            return;
        nextChoice = Time::UnscaledNow() + patience;
        const auto costOf = [&](float toSide, float rows) {
            const Rect place = above(toSide, rows);
            float cost = costOfRow * std::abs(rows) + (ScreenSpace::IsFree(place) ? 0 : costOfControl) +
                ScreenSpace::HiddenBy(place, kinds, label->object) +
                costOfHiding * ScreenSpace::ShareOverLarger(place, &thing);
            for (const auto& [whose, seen] : ScreenSpace::Things())
                if (whose != &thing)
                    cost += (isNearer(place, seen) ? costOfNaming : 0) +
                        (ScreenRects::Area(seen) < ScreenRects::Area(place)
                                ? costOfHiding * ScreenSpace::ShareHidden(seen, place)
                                : 0);
            for (const GameEntityHintDisplayer* other : GameEntityHintDisplayer::AllHintDisplayers())
                if (const auto there =
                        other && other != label ? ScreenSpace::PlaceOfWords(*other->object) : std::nullopt;
                    there && label->WayThere() && other->WayThere() == label->WayThere())
                    cost +=
                        ScreenRects::Gap(place, *there) / (2 * place.height); // Both name the same way out.
            return cost;
        };
        float least = isNew ? Unlimited : costOf(side, row) - reluctance;
        for (int i = 0; i < 4 * most; ++i) {
            const float toSide = i % 2 ? -1 : 1,
                        rows = static_cast<float>((i + 2) / 4 * (i % 4 < 2 ? 1 : -1));
            if (const float cost = costOf(toSide, rows); cost < least)
                least = cost, side = toSide, row = rows;
        }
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
    /// His face, and the labels that need not make way for this one.
    std::vector<Rect> Taken() const
    {
        std::vector<Rect> places;
        for (const MustSee& face : MustSee::Of(MustSee::HisFace))
            if (const std::optional<Rect> place = ScreenRects::Of(face.box))
                places.push_back(*place);
        for (const GameEntityHintDisplayer* other : GameEntityHintDisplayer::AllHintDisplayers()) {
            if (other == label)
                break;
            if (const auto place = other ? ScreenSpace::PlaceOfWords(*other->object) : std::nullopt)
                places.push_back(*place);
        }
        return places;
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

    /// It ends at the spot of the thing that is nearest to its hole, but on no face and not at the very rim.
    void Tie(const GameEntity& thing, Rect seen, Vec2 hole, float unit)
    {
        constexpr int spots = 80;
        constexpr float features = 0.6f; // The sun is all face.
        constexpr float rim = 6, costOfRim = 40, costOfFace = 1000;
        std::vector<Rect> faces;
        for (const MustSee::Kind kind : {MustSee::HisFace, MustSee::Face})
            for (const MustSee& face : MustSee::Of(kind))
                if (const std::optional<Rect> place = ScreenRects::Of(
                        {face.box.center, face.box.extents * (face.whose == &thing ? features : 1)}))
                    faces.push_back(*place);
        const auto isOn = [&thing](Vec2 point) {
            return GameEntity::GetFrom(Scenery::FirstAlong(Camera::Main()->ScreenRay(point), 30).renderer) ==
                &thing;
        };
        float least = Unlimited;
        for (int i = 0; i < spots; ++i) { // So scattered, they find even a broom.
            const Vec2 share{std::fmod(static_cast<float>(i) * 0.7549f, 1.0f),
                std::fmod(static_cast<float>(i) * 0.5698f, 1.0f)};
            const Vec2 point = seen.Min() + Scale(share, seen.Size());
            float cost = Distance(point, hole) / unit;
            for (const Rect& face : faces)
                cost += face.Contains(point) ? costOfFace : 0;
            if (cost >= least || !isOn(point))
                continue;
            for (const Vec2 way : {Vec2{1, 0}, {-1, 0}, {0, 1}, {0, -1}})
                cost += isOn(point + way * (rim * unit)) ? 0 : costOfRim;
            if (cost < least) {
                least = cost;
                nextEnd = share;
            }
        }
    }
    void PlaceArrow(Rect tag, Vec2 target, bool isShown, float size)
    {
        const Vec2 way = (target - tag.Center()).Normalized();
        const float toEdge = std::min(tag.width / std::max(std::abs(way.x), 1e-4f),
                                 tag.height / std::max(std::abs(way.y), 1e-4f)) /
            2;
        const Vec2 middle = tag.Center() + way * (toEdge * 0.95f + size * 0.45f);
        arrow->object->Active(isShown);
        arrow->Position({middle.x, middle.y, arrow->Position().z});
        arrow->Eulers({0, 0, SignedAngle(Vec2::Up, target - middle)});
    }
    void PlaceThread(const GameEntity& thing, Rect seen, Rect tag, float unit, bool isNew)
    {
        constexpr float apart = 0.2f, speed = 2; // It may walk.
        const Vec3 hole = area->PointToWorld({area->Rect().x + holeFromEnd, area->Rect().Center().y, 0});
        if (isNew || Time::UnscaledNow() >= nextLook) {
            nextLook = Time::UnscaledNow() + apart;
            Tie(thing, seen, hole.XY(), unit);
        }
        end = isNew ? nextEnd : MoveToward(end, nextEnd, speed * Time::UnscaledDelta());
        const Vec2 knot = seen.Min() + Scale(end, seen.Size()), way = knot - hole.XY();
        thread->object->Active(!tag.Contains(knot));
        thread->Position(hole);
        thread->Eulers({0, 0, SignedAngle(Vec2::Right, way)});
        thread->SizeDelta({way.Length() / unit, thread->SizeDelta().y});
    }

    static constexpr float holeFromEnd = 34; ///< In units of the canvas.
    static constexpr float settling = 1;     ///< Until it has grown, and the view of a new card is at rest.

    float side = 1, row = 0; ///< Its hole is at its left end, or with -1 at the right one.
    Vec2 last, aside;        ///< Where its thing was seen, and how far it hangs from there.
    float age = 0, alpha = 0, since = 0, nextLook = 0, nextChoice = 0;
    Vec2 end, nextEnd; ///< Of its thread, as a share of the box in which the thing is seen.
    bool isWanted = true;

    DESCRIBE(LabelPlace, Component, (label, area, arrow, thread, text, fades))
};

}
