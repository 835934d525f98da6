#include "engine/core/RectTransform.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "game/camera/sight/Scenery.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/sensing/GameEntityWaypoint.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/missions/hints/LabelMotion.h"
#include "game/missions/hints/LabelThread.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"
#include "game/stories/play/CardNeeds.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

using ScreenRects::Area;

/// Finds a place for a label, after the component that puts it over its thing. `LabelSpots` tells which is
/// best, `LabelMotion` how it comes there, and `LabelThread` where on the thing its thread ends. While the
/// thing is hidden, an arrow leads there instead; while it is off the screen, the label waits at the edge
/// nearest to it, with the arrow at its outer side. Once it has been read and the card no longer needs him
/// there, or he has the thing in his hand, it fades where he is near.
class LabelPlace : public Component
{
public:
    using Requires = Classes<RectTransform>;

    Ref<GameEntityHintDisplayer> label;
    Ref<RectTransform> area; ///< What can be read of it, and fades.
    Ref<RectTransform> arrow;
    Ref<RectTransform> thread; ///< From the hole at its left end to the thing.
    Ref<Transform> text;       ///< Stays as it is when the tag turns round, to have its hole at the thing.
    bool fadesNearHim = true;  ///< Or else only while a control hides its thing.

    void OnAfterFrame() override
    {
        if (!label || !label->gameEntityWaypoint || !area || !arrow || !thread || !text)
            return;
        GameEntity* thing = label->IsVisible() ? label->TargetGameEntity() : nullptr;
        const Rect box = ScreenRectOf(*area);
        if (!Camera::Main() || !thing || box.width <= 0) {
            arrow->object->Active(false);
            thread->object->Active(false);
            motion = {};
            tie = {};
            shownFor = 0;
            return;
        }
        Look(*thing, box);
        if (!view.isBeyond)
            tie.LookPastHim(view);
        const bool isReadable = IsReadable(*thing);
        const bool hasLooked = motion.Follow(view, isReadable);
        if (view.isBeyond)
            tie = {};
        else if (hasLooked && motion.Now() == LabelMotion::State::There)
            tie.Tie(view, TurnToThing(motion.Spot(view)));
        if (isReadable)
            ScreenSpace::PutWords(*label->object, view.WithArrow(motion.Spot(view)));
        const Vec2 way = motion.Place() - box.Center();
        transform->Position(transform->Position() + Vec3{way.x, way.y, 0});
        PlaceSigns();
        shownFor += Time::UnscaledDelta();
    }

private:
    void Look(GameEntity& thing, Rect box)
    {
        // What is in another room has its waypoint at the way there.
        const std::optional<Vec3> way = label->WayThere();
        const Bounds bounds = way ? Bounds{*way, Vec3::One * 0.3f} : thing.GetCachedBoundsSafely();
        view.label = label->object;
        view.thing = &thing;
        view.size = box.Size();
        view.unit = box.width / area->Size().x;
        view.target = LabelView::SeenAt(bounds.center);
        view.depth = Camera::Main()->transform->PointToLocal(bounds.center).z;
        if (way && Screen::SafeArea().Contains(view.target))
            view.target = Outward(view.target);
        view.wasBeyond = std::exchange(view.isBeyond, way || IsBeyond(bounds));
        if (!view.isBeyond)
            view.own = ScreenRects::Shared(*ScreenRects::Of(bounds), Screen::SafeArea());
        constexpr float most = 0.4f;
        view.ownFaces.clear();
        for (const MustSee& face : MustSee::Of(MustSee::Face))
            if (const auto seen = face.whose == &thing ? ScreenRects::Of(face.box) : std::nullopt)
                if (Area(*seen) > most * Area(view.own))
                    view.ownFaces.push_back(*seen);
        view.companion = way ? FindCompanion(*way) : std::nullopt;
        view.arrow = HasArrow() ? arrow->Size().y * view.unit : 0;
    }
    /// Past the edge of the screen, on the side where the point is.
    static Vec2 Outward(Vec2 point)
    {
        const Rect screen = Screen::SafeArea();
        const Vec2 way = point - screen.Center();
        const bool isBeside = std::abs(way.x) / screen.width > std::abs(way.y) / screen.height;
        const float length = std::max(screen.width, screen.height);
        return point + (isBeside ? Vec2{Sign(way.x) * length, 0} : Vec2{0, Sign(way.y) * length});
    }
    /// But for a corner of it.
    bool IsBeyond(const Bounds& bounds) const
    {
        const Rect screen = Screen::SafeArea();
        const std::optional<Rect> seen = ScreenRects::Of(bounds);
        if (!seen || screen.Contains(view.target))
            return !seen;
        return ScreenRects::SharedArea(*seen, screen) <
            (view.isBeyond ? 0.25f : 0.15f) * std::min(Area(*seen), Area(screen));
    }
    /// One that was there first and shows the same way out stays beside it, or there would seem to be two.
    std::optional<Rect> FindCompanion(Vec3 way) const
    {
        for (const GameEntityHintDisplayer* other : GameEntityHintDisplayer::AllHintDisplayers()) {
            if (other == label)
                break;
            if (other && other->IsVisible() && other->coreUiRectTransform && other->WayThere() == way)
                return ScreenSpace::PlaceOfWords(*other->object);
        }
        return std::nullopt;
    }

    bool IsBehindControl() const { return !ScreenSpace::IsFree({view.target.x, view.target.y, 1, 1}); }
    /// Where he hides the thing, it would seem to name him.
    bool HasArrow() const
    {
        return view.isBeyond || IsBehindControl() || (tie.IsThingHidden() && !tie.IsHiddenByHim());
    }

    /// What he still has to do something with or at keeps its name, which can also be clicked.
    static bool IsStillSought(GameEntity& thing)
    {
        return IsStillNamedByCard(&thing) && !thing.PlayerInteractions().HasPicked();
    }
    static bool IsAllDone()
    {
        const StoryMission* card = GameMissionController::MissionInScene();
        return card && card->Progress() >= 1;
    }
    bool IsReadable(GameEntity& thing)
    {
        constexpr float readingTime = 6;
        constexpr float near = 0.75f, far = 0.95f; // From him to the thing.
        const Player* man = Player::Instance();
        if (tie.IsHiddenByHim() || (!fadesNearHim && IsBehindControl()) || (fadesNearHim && IsAllDone()))
            return false;
        if (!fadesNearHim || !man || !man->Body() || label->WayThere() || shownFor < readingTime ||
            IsStillSought(thing) || !Scenery::IsSeen(thing, Camera::Main()->transform->Position()))
            return true;
        const Bounds box = thing.GetCachedBoundsSafely();
        const PlayerBody& body = *man->Body();
        float gap = far;
        for (const Rigidbody* part :
            {body.headRigidbody.Get(), body.handRightRigidbody.Get(), body.handLeftRigidbody.Get()})
            if (part)
                gap = std::min(gap, Distance(box.ClosestPoint(part->Position()), part->Position()));
        isHeNear = gap < (isHeNear ? far : near);
        return !isHeNear;
    }

    /// Says where its hole is then.
    Vec2 TurnToThing(Vec2 middle)
    {
        const auto away = [&](float side) { return view.ToThing(view.HoleAt(middle, side)); };
        float side = area->LocalScale().x;
        if (away(-side) + view.size.y / 4 < away(side))
            side = -side;
        area->LocalScale({side, 1, 1});
        text->LocalScale({side, 1, 1});
        return view.HoleAt(middle, side);
    }

    /// The arrow and the thread, of which no more than one is seen.
    void PlaceSigns()
    {
        const Vec2 tip = view.ArrowAt(motion.Place());
        arrow->object->Active(view.arrow > 0);
        arrow->Position({tip.x, tip.y, arrow->Position().z});
        arrow->Eulers({0, 0, SignedAngle(Vec2::Up, view.target - tip)});
        const Rect tag = area->Rect();
        tie.Draw(view, area->PointToWorld({tag.x + LabelView::holeFromEnd, tag.Center().y, 0}), *thread);
        // Half faded it would lie over the room like a pane of glass.
        for (const auto& part : {area, arrow, thread})
            part->Get<CanvasGroup>()->Alpha(motion.IsShown() && !tie.IsHiddenByHim() ? 1 : 0);
    }

    LabelView view;
    LabelMotion motion;
    LabelThread tie;
    float shownFor = 0;
    bool isHeNear = false;

    DESCRIBE(LabelPlace, Component, (label, area, arrow, thread, text, fadesNearHim))
};

}
