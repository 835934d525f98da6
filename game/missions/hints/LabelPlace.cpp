#include "engine/core/RectTransform.h"
#include "engine/physics/Rigidbody.h"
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
#include "game/entities/sensing/GameEntityWaypoint.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"
#include "game/stories/play/CardNeeds.h"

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

/// How far apart they are.
float Gap(Rect a, Rect b) { return Max(Max(a.Min() - b.Max(), b.Min() - a.Max()), Vec2()).Length(); }

Rect Grown(Rect box, Vec2 by) { return Around(box.Center(), box.Size() + by * 2); }

Vec2 Within(Rect box, Vec2 point)
{
    return {Clamp(point.x, box.x, box.Max().x), Clamp(point.y, box.y, box.Max().y)};
}

/// Visits points along the edge of a box.
void GoAround(Rect box, float step, const auto& visit)
{
    for (float x = box.x; x < box.Max().x; x += step)
        visit(Vec2{x, box.y}), visit(Vec2{x, box.Max().y});
    for (float y = box.y; y < box.Max().y; y += step)
        visit(Vec2{box.x, y}), visit(Vec2{box.Max().x, y});
    visit(box.Max());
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

/// Finds a place for a label, after the component that puts it over its thing: where it hides nothing that
/// must be seen (see `ScreenSpace`) and seems to name nothing else. That is close to the thing, to which it
/// is tied by a thread, or on it if that is large. While the thing is hidden, an arrow leads there instead;
/// while it is off the screen, the label waits at the edge nearest to it, with the arrow at its outer side.
/// Once it has been read and the card no longer needs him there, or he has the thing in his hand, it fades
/// where he is near.
class LabelPlace : public Component
{
public:
    using Requires = Classes<RectTransform>;

    Ref<GameEntityHintDisplayer> label;
    Ref<RectTransform> area; ///< What can be read of it.
    Ref<RectTransform> arrow;
    Ref<RectTransform> thread; ///< From the hole at its left end to the thing.
    Ref<Transform> text;       ///< Stays as it is when the tag turns round, to have its hole at the thing.
    Ref<CanvasGroup> fading;   ///< What shows the label.
    bool fadesNearHim = true;  ///< Or else only while a control hides its thing.

    void OnAfterFrame() override
    {
        const Camera* camera = Camera::Main();
        const Rect box = area ? ScreenRectOf(*area) : Rect();
        GameEntity* thing = label && label->IsVisible() ? label->TargetGameEntity() : nullptr;
        if (!camera || box.width <= 0 || !thing || !label->gameEntityWaypoint) {
            Show(arrow, false);
            Show(thread, false);
            shownFor = 0;
            hiddenSince.reset();
            return;
        }
        // What is in another room has its waypoint at the way there.
        const GameEntityWaypoint& at = *label->gameEntityWaypoint;
        const bool isHere = at.Enabled();
        const Bounds bounds =
            isHere ? thing->GetCachedBoundsSafely() : Bounds{at.transform->Position(), Vec3::One * 0.3f};
        target = SeenFrom(*camera, bounds.center);
        if (!isHere && Screen::SafeArea().Contains(target))
            target = Outward(target);
        FadeNearHim(*thing, bounds, isHere);
        pixelsPerUnit = box.width / area->Size().x;
        const bool wasBeyond = std::exchange(isBeyond, !isHere || IsBeyond(bounds));
        if (!isBeyond)
            own = PartOnScreen(*ScreenRects::Of(bounds));
        FindOwnFaces(*thing);
        size = box.Size();
        place = FindPlace(*thing, wasBeyond != isBeyond);
        shownFor += Time::UnscaledDelta();
        const Vec2 way = place - box.Center();
        transform->Position(transform->Position() + Vec3{way.x, way.y, 0});
        PlaceArrow();
        PlaceThread();
    }

private:
    /// Another thing, which the label might seem to name.
    struct Other
    {
        Rect box;
        bool isBefore; ///< The thing.
    };

    static void Show(RectTransform* sign, bool isShown)
    {
        if (sign)
            sign->object->Active(isShown);
    }

    /// What he still has to do something with or at keeps its name, which can also be clicked.
    static bool IsStillSought(GameEntity& thing)
    {
        return IsStillNamedByCard(&thing) && !thing.PlayerInteractions().HasPicked();
    }
    void FadeNearHim(GameEntity& thing, const Bounds& box, bool isHere)
    {
        const Player* man = Player::Instance();
        if (!fading)
            return;
        float gap = Unlimited;
        if (!fadesNearHim)
            gap = IsBehindControl() ? 0 : Unlimited;
        else if (man && man->Body() && isHere && shownFor >= readingTime && !IsStillSought(thing) &&
            Scenery::IsSeen(thing, Camera::Main()->transform->Position()))
            for (const Rigidbody* part : {man->Body()->headRigidbody.Get(),
                     man->Body()->handRightRigidbody.Get(), man->Body()->handLeftRigidbody.Get()})
                if (part)
                    gap = std::min(gap, Distance(box.ClosestPoint(part->Position()), part->Position()));
        const float readable = StaysHidden() && isBehindHim ? 0 : Clamp01((gap - near) / (far - near));
        isReadable = readable > 0.5f;
        fading->Alpha(MoveToward(
            fading->Alpha(), isLeaving ? 0 : readable, Time::UnscaledDelta() * (isLeaving ? 8.0f : 4.0f)));
    }

    /// But for a corner of it.
    bool IsBeyond(const Bounds& bounds) const
    {
        const Rect screen = Screen::SafeArea();
        const std::optional<Rect> seen = ScreenRects::Of(bounds);
        if (!seen || screen.Contains(target))
            return !seen;
        return SharedArea(*seen, screen) < (isBeyond ? 0.25f : 0.15f) * std::min(Area(*seen), Area(screen));
    }
    static Rect PartOnScreen(Rect box)
    {
        const Rect screen = Screen::SafeArea();
        return Rect::FromMinMax(Max(box.Min(), screen.Min()), Min(box.Max(), screen.Max()));
    }

    /// Where its middle may be, with so much room around it.
    Rect Room(Vec2 space) const
    {
        const Rect room = Screen::SafeArea();
        return {room.x + space.x / 2, room.y + space.y / 2, room.width - space.x, room.height - space.y};
    }

    bool IsBehindControl() const { return !ScreenSpace::IsFree({target.x, target.y, 1, 1}); }
    /// For longer than it takes to crawl past.
    bool StaysHidden() const { return hiddenSince && Time::UnscaledNow() - *hiddenSince > 0.6f; }
    /// Where he hides the thing, it would seem to name him.
    bool HasArrow() const
    {
        return arrow && (isBeyond || IsBehindControl() || (StaysHidden() && !isBehindHim));
    }
    float ArrowSize() const { return arrow ? arrow->Size().y * pixelsPerUnit : 0; }

    /// On the side of the label where the thing is.
    Vec2 ArrowBeside(Vec2 middle) const
    {
        const Vec2 way = (target - middle).Normalized();
        return middle + ToEdge(size * 0.95f, way) + way * (ArrowSize() * 0.45f);
    }

    /// It stays where it is as long as it can, glides to what is near, and else fades and comes back there.
    Vec2 FindPlace(GameEntity& thing, bool isOtherEdge)
    {
        const Rect room = Room(size + Vec2::One * (isBeyond ? 2 * ArrowSize() : 24 * pixelsPerUnit));
        const Vec2 nearest = Within(room, target);
        const auto wanted = [&] { return Within(room, nearest + wantedAside); };
        const auto covers = [&] { return hasRoom && !ScreenSpace::IsFree(Around(wanted() + lag, size)); };
        const auto hidden = [&] {
            return ScreenSpace::HiddenBy(
                WithMargin(Around(wanted(), size)), MustSee::AnyFace | ScreenSpace::Words, label->object);
        };
        // With a new view, or through a door.
        const bool hasJumped = Distance(std::exchange(nearestBefore, nearest), nearest) > 2 * size.y;
        bool isAnew = shownFor == 0 || hasJumped;
        const float now = Time::UnscaledNow();
        const bool isUrgent = isAnew || isOtherEdge || covers() || hidden() > hiddenBefore + 0.2f ||
            (isThreadCut && now >= nextLook);
        if (isUrgent || now >= nextLook) {
            nextLook = now + 0.25f;
            const Vec2 from = isOtherEdge ? place : wanted() + lag;
            const Vec2 best = FindSpot(nearest, room, thing);
            const bool waits = !isUrgent && Distance(best, wanted()) > 1 && now - contentUntil < patience;
            if (!waits) {
                contentUntil = now;
                wantedAside = best - nearest;
            }
            lag = isAnew ? Vec2() : from - wanted();
            isLeaving = fading && IsFar(wanted());
            hasRoom = ScreenSpace::IsFree(Around(wanted(), size));
            hiddenBefore = waits ? std::min(hiddenBefore, hidden()) : hidden();
            isAnew = true;
        }
        const bool isUnder = lag.Length() > size.y && covers();
        if (hasJumped || isUnder || (isLeaving && fading->Alpha() == 0)) {
            if (fading)
                fading->Alpha(0);
            lag = {};
            isAnew = true;
            isLeaving = false;
        }
        if (isAnew && !isLeaving && !isBeyond) {
            if (TieTo(thing, TurnToThing(wanted())))
                hiddenSince.reset();
            else if (!hiddenSince)
                hiddenSince = Time::UnscaledNow();
        }
        if (!isLeaving)
            lag *= std::exp(-10 * Time::UnscaledDelta());
        knotLag *= shownFor == 0 ? 0 : std::exp(-20 * Time::UnscaledDelta());
        if (isReadable)
            ScreenSpace::PutWords(*label->object, WithArrow(wanted()));
        return wanted() + lag;
    }

    /// Or it would fly across the picture, or a face.
    bool IsFar(Vec2 spot) const
    {
        const Vec2 from = spot + lag;
        const Rect swept = Rect::FromMinMax(Min(from, spot) - size / 2, Max(from, spot) + size / 2);
        return lag.Length() > size.y ||
            (lag.Length() > size.y / 8 && ScreenSpace::HiddenBy(swept, MustSee::AnyFace) > 0);
    }

    /// It leaves before he is under it.
    Rect WithMargin(Rect box) const { return Grown(box, Vec2::One * (size.y / 2)); }

    Rect WithArrow(Vec2 spot) const
    {
        const Rect box = Around(spot, size);
        if (!HasArrow())
            return box;
        const Rect sign = Around(ArrowBeside(spot), Vec2::One * (ArrowSize() * 0.8f));
        return Rect::FromMinMax(Min(box.Min(), sign.Min()), Max(box.Max(), sign.Max()));
    }

    Vec2 FindSpot(Vec2 nearest, Rect room, GameEntity& thing)
    {
        FindOthers(thing);
        FindCompanion();
        Vec2 best = nearest;
        float least = Unlimited;
        const float leastCost = !isBeyond && IsLarge() ? lyingOnOwn : 0;
        const auto look = [&](Vec2 spot) {
            if (!Grown(room, Vec2::One).Contains(spot))
                return;
            // It rather stays, or glides a little, than goes far.
            const float change = std::min(Distance(spot, nearest + wantedAside) / size.y, 4.0f);
            const float reluctance =
                isBeyond ? (change > 1 ? 0.2f : 0) : (change > 0.02f ? 0.3f + 0.25f * change : 0);
            const float length =
                isBeyond ? Distance(spot, nearest) : std::min(ToOwn(spot, 1), ToOwn(spot, -1));
            const float apart = companion ? Gap(Around(spot, size), *companion) / size.y : 0;
            // Whatever stands or crawls before a large thing hides its lower part.
            const float low = !isBeyond && IsLarge() ? Clamp01((own.Max().y - spot.y) / own.height) : 0;
            const float cost =
                length / room.height * lengthCost + apart + low * 0.2f + (shownFor > 0 ? reluctance : 0);
            if (cost + leastCost >= least)
                return;
            if (const float all = cost + CostOf(spot, thing, least - cost); all < least) {
                least = all;
                best = spot;
            }
        };
        if (isBeyond) {
            look(nearest);
            GoAround(room, size.y / 4, look);
            // Where controls fill that edge, rather before them than at another one.
            for (int row = 1; row <= 4; ++row)
                if (const Rect ring = Grown(room, Vec2::One * (static_cast<float>(-row) * size.y));
                    ring.width > 0 && ring.height > 0)
                    GoAround(ring, size.y / 2, look);
            return best;
        }
        look(nearest + wantedAside);
        const float gap = size.y * 0.25f;
        for (int row = IsLarge() ? -8 : 0; row <= 8; ++row)
            if (const Rect ring =
                    Grown(own, size / 2 + Vec2::One * (gap + static_cast<float>(row) * size.y / 2));
                ring.width > 0 && ring.height > 0)
                GoAround(ring, size.y / 2, look);
        return best;
    }

    /// So that the label may lie on it.
    bool IsLarge() const { return own.width > size.x * 1.3f && own.height > size.y * 2.5f; }

    /// If it is less than a limit, else something above that.
    float CostOf(Vec2 spot, const GameEntity& thing, float limit) const
    {
        const Rect box = Around(spot, size);
        const Rect all = WithArrow(spot);
        Rect ahead = box;
        if (HasArrow() && isBeyond) {
            const Vec2 tip = ArrowBeside(spot);
            ahead = Around(
                tip + (target - tip).Normalized() * (ArrowSize() * 1.5f), Vec2::One * (ArrowSize() * 0.8f));
        }
        const float thread = isBeyond
            ? 0
            : HiddenOfFaces(HoleOf(spot, ToOwn(spot, 1) < ToOwn(spot, -1) ? 1 : -1), Within(own, spot));
        constexpr unsigned kinds =
            MustSee::AnyFace | MustSee::Cap | MustSee::Limb | MustSee::Sight | ScreenSpace::Words;
        const float cost =
            hidingCost * (ScreenSpace::HiddenBy(all, kinds, label->object) + std::max(thread - rim, 0.0f)) +
            CostOfNames(spot, all, ahead) +
            (!ScreenSpace::IsFree(all)                      ? behindControl
                    : !ScreenSpace::IsFree(ahead)           ? 3
                    : !ScreenSpace::IsFree(WithMargin(box)) ? 0.3f
                                                            : 0);
        if (cost >= limit)
            return cost;
        constexpr float corner = 0.08f; // That much doesn't matter.
        return cost + CostOfLyingOn() * std::max(ScreenSpace::ShareOverLarger(all, thing) - corner, 0.0f);
    }

    float CostOfLyingOn() const { return isBeyond ? 2 : 12; }

    /// By how much it would seem to name something else: what it covers or is nearer to, what its thread
    /// crosses, or what its arrow points at.
    float CostOfNames(Vec2 spot, Rect all, Rect ahead) const
    {
        const Rect box = Around(spot, size);
        const float toOwn = isBeyond ? 0 : Gap(box, own);
        float cost = isBeyond ? 0 : (IsLarge() ? lyingOnOwn : 6.0f) * ScreenSpace::ShareHidden(own, all);
        for (const Other& other : others) {
            if (Area(other.box) <= Area(all))
                cost += CostOfLyingOn() * ScreenSpace::ShareHidden(other.box, all);
            if (isBeyond && other.box.Overlaps(ahead))
                cost += 0.7f;
            if (other.isBefore && toOwn > 0 && other.box.Contains(Lerp(spot, own.Center(), 0.5f)))
                cost += 0.4f;
            if (toOwn > 0 && Gap(box, Around(other.box.Center(), {})) < toOwn)
                cost += 1.2f;
        }
        return cost;
    }

    /// One that was there first and shows the same way out stays beside it, or there would seem to be two.
    void FindCompanion()
    {
        companion.reset();
        const std::optional<Vec3> way = label->WayThere();
        for (GameEntityHintDisplayer* other : GameEntityHintDisplayer::AllHintDisplayers()) {
            if (!way || other == label)
                return;
            if (other && other->IsVisible() && other->coreUiRectTransform && other->WayThere() == way) {
                companion = ScreenSpace::PlaceOfWords(*other->object);
                return;
            }
        }
    }

    void FindOthers(GameEntity& thing)
    {
        others.clear();
        const float depth = Camera::Main()->transform->PointToLocal(thing.GetCachedBoundsSafely().center).z;
        for (const ScreenSpace::Thing& other : ScreenSpace::Things())
            if (other.whose != &thing)
                others.push_back({other.place, other.depth < depth});
    }

    /// The side is -1 when the tag is turned round.
    Vec2 HoleOf(Vec2 middle, float side) const
    {
        return middle - Vec2{side * (size.x / 2 - holeFromEnd * pixelsPerUnit), 0};
    }
    float ToOwn(Vec2 middle, float side) const { return Gap(Around(HoleOf(middle, side), {}), own); }
    /// Says where its hole is then.
    Vec2 TurnToThing(Vec2 middle)
    {
        float side = area->LocalScale().x;
        if (ToOwn(middle, -side) + size.y / 4 < ToOwn(middle, side))
            side = -side;
        for (Transform* part : {static_cast<Transform*>(area.Get()), text.Get()})
            if (part)
                part->LocalScale({side, 1, 1});
        return HoleOf(middle, side);
    }

    /// The thing may be all face, as the sun is: then the thread ends at its cheek, rather than beside it.
    void FindOwnFaces(const GameEntity& thing)
    {
        constexpr float most = 0.4f;
        ownFaces.clear();
        for (const MustSee& face : MustSee::Of(MustSee::Face))
            if (const auto seen = face.whose == &thing ? ScreenRects::Of(face.box) : std::nullopt)
                if (Area(*seen) > most * Area(own))
                    ownFaces.push_back(*seen);
    }
    float CheeksHidden(Rect bead) const
    {
        constexpr float features = 0.6f;
        float hidden = 0;
        for (const Rect& face : ownFaces)
            hidden += ScreenSpace::ShareHidden(face, bead) -
                ScreenSpace::ShareHidden(Around(face.Center(), face.Size() * features), bead);
        return std::max(hidden, 0.0f);
    }

    /// By where it or its knot hides most of one.
    float HiddenOfFaces(Vec2 hole, Vec2 end, unsigned whose = MustSee::AnyFace) const
    {
        constexpr float ofCheeks = 0.98f;                               // Its belly is still a little better.
        const Vec2 bead = Vec2::One * (3 * knotRadius * pixelsPerUnit); // And not right beside an eye.
        const int beads = 1 + static_cast<int>(Distance(hole, end) / bead.x);
        float hidden = 0;
        for (int i = 0; i < beads; ++i) {
            const Vec2 at = Lerp(end, hole, static_cast<float>(i) / static_cast<float>(beads));
            const Rect place = Around(at, bead);
            hidden = std::max(hidden,
                ScreenSpace::HiddenBy(place, whose) -
                    ofCheeks * MustSee::WorthOf(MustSee::Face) * CheeksHidden(place));
        }
        return hidden;
    }
    /// What a thread hides of faces costs as much as what the label hides; told as so much more thread.
    float CostOfThread(Vec2 hole, Vec2 end) const
    {
        return std::max(HiddenOfFaces(hole, end) - rim, 0.0f) * hidingCost / lengthCost *
            Screen::SafeArea().height;
    }

    /// Fastens the thread where the thing is seen, near to the hole, off faces and rather not at its rim;
    /// false while something else hides all of it.
    bool TieTo(GameEntity& thing, Vec2 hole)
    {
        constexpr int most = 12; // Looks along its longer side.
        const Camera& camera = *Camera::Main();
        const Bounds box = thing.GetCachedBoundsSafely();
        const float far = Distance(camera.transform->Position(), box.center) + box.extents.Length();
        const auto look = [&](Vec2 point) {
            if (!ScreenSpace::IsFree({point.x, point.y, 0, 0}))
                return Scenery::Sight{};
            const Scenery::Sight sight = Scenery::FirstAlong(camera.ScreenRay(point), far);
            return GameEntity::GetFrom(sight.renderer) == &thing ? sight : Scenery::Sight{};
        };
        // Mostly it is enough that the thing is still seen where the thread ends, and around it.
        const float rim = knotRadius * pixelsPerUnit;
        const auto sidesOff = [&](Vec2 point) {
            int off = 0;
            for (const Vec2 side : {Vec2{rim, 0}, {-rim, 0}, {0, rim}, {0, -rim}})
                off += !look(point + side).renderer + !look(point + side / 2).renderer;
            return off;
        };
        const Vec2 before = KnotOnScreen();
        if (knot.part && ++looksAtKnot % 4 != 0 && own.Contains(before) &&
            sidesOff(before) <= knot.sidesOff && CostOfThread(hole, before) <= knot.cost)
            if (const Scenery::Sight sight = look(before);
                sight.renderer && !Scenery::IsBehindHim(camera.ScreenRay(before), sight.distance))
                return true;
        struct Candidate
        {
            Vec2 at;
            Scenery::Sight sight;
            float way;
            int sidesOff = 0;
            float costOfThread = 0;
        };
        static std::vector<Candidate> candidates;
        candidates.clear();
        const auto consider = [&](Vec2 at, float advantage) {
            if (const Scenery::Sight sight = look(at); sight.renderer)
                candidates.push_back({at, sight, Distance(at, hole) - advantage});
        };
        const float step = std::max({own.width, own.height, 1.0f}) / most;
        // Each row begins elsewhere, lest something thin lie between them all.
        float start = 0;
        for (float y = own.y + step / 2; y < own.Max().y; y += step, start = std::fmod(start + 0.618f, 1))
            for (float x = own.x + step * start; x < own.Max().x; x += step)
                consider({x, y}, 0);
        if (knot.part && own.Contains(before - knotLag))
            consider(before - knotLag, size.y * 0.75f);
        std::ranges::sort(candidates, {}, &Candidate::way);
        const Candidate* best = nullptr;
        float least = Unlimited;
        for (Candidate& candidate : candidates) {
            if (candidate.way >= least)
                break;
            candidate.costOfThread = CostOfThread(hole, candidate.at);
            float cost = candidate.way + candidate.costOfThread;
            if (cost >= least)
                continue;
            candidate.sidesOff = sidesOff(candidate.at);
            cost += static_cast<float>(candidate.sidesOff) * size.y / 2;
            if (cost < least &&
                !Scenery::IsBehindHim(camera.ScreenRay(candidate.at), candidate.sight.distance)) {
                least = cost;
                best = &candidate;
            }
        }
        const Ray ray = camera.ScreenRay(own.Center());
        isBehindHim = !best && Scenery::IsBehindHim(ray, Distance(ray.origin, box.center));
        if (!best)
            return false;
        knotLag = knot.part ? before - best->at : Vec2();
        knot = {best->sight.renderer->transform,
            best->sight.renderer->transform->PointToLocal(best->sight.point), best->sidesOff,
            best->costOfThread};
        return true;
    }
    /// It goes with the thing.
    Vec2 KnotOnScreen() const
    {
        return knot.part ? SeenFrom(*Camera::Main(), knot.part->PointToWorld(knot.place)) + knotLag : target;
    }

    void PlaceArrow()
    {
        Show(arrow, HasArrow());
        if (!HasArrow())
            return;
        const Vec2 at = ArrowBeside(place);
        arrow->Position({at.x, at.y, arrow->Position().z});
        arrow->Eulers({0, 0, SignedAngle(Vec2::Up, target - at)});
        FadeWithLabel(*arrow);
    }

    void PlaceThread()
    {
        if (!thread)
            return;
        const std::array<Vec3, 4> corners = area->WorldCorners();
        const Vec3 left = (corners[0] + corners[1]) / 2, right = (corners[2] + corners[3]) / 2;
        const Vec3 hole = left + (right - left).Normalized() * (holeFromEnd * pixelsPerUnit);
        const Vec2 way = KnotOnScreen() - hole.XY();
        constexpr float crossed = 1; // Rather none than one before his eyes.
        const bool isTied = !HasArrow() && knot.part && way.Length() > size.y / 3 &&
            HiddenOfFaces(hole.XY(), KnotOnScreen(), MustSee::HisFace) < crossed;
        isThreadCut = !HasArrow() && !isTied && way.Length() > size.y / 2;
        Show(thread, isTied);
        if (!isTied)
            return;
        thread->Position(hole);
        thread->Eulers({0, 0, SignedAngle(Vec2::Right, way)});
        thread->SizeDelta({way.Length() / pixelsPerUnit, thread->SizeDelta().y});
        FadeWithLabel(*thread);
    }
    void FadeWithLabel(const RectTransform& sign) const
    {
        if (CanvasGroup* group = fading ? sign.object->Get<CanvasGroup>().Get() : nullptr)
            group->Alpha(fading->Alpha());
    }

    static constexpr float near = 0.3f, far = 0.9f; ///< From him to the thing.
    static constexpr float readingTime = 6;
    static constexpr float patience = 1; ///< What moves past will soon be gone.
    static constexpr float hidingCost = 5, behindControl = 1000;
    static constexpr float lyingOnOwn = -0.3f; ///< If that is large.
    static constexpr float lengthCost = 2.2f;  ///< Of a thread as long as the screen is high.
    static constexpr float rim = 0.3f;         ///< Of a face: rather that than the tip of a claw.
    static constexpr float holeFromEnd = 34, knotRadius = 11; ///< In units of the canvas.

    std::vector<Other> others;
    std::vector<Rect> ownFaces;
    std::optional<Rect> companion;
    Vec2 target, size, place;
    Rect own; ///< What the screen shows of the thing.
    float pixelsPerUnit = 1;
    Vec2 nearestBefore; ///< The place that is nearest to the thing, in the last frame.
    Vec2 wantedAside;   ///< From there.
    Vec2 lag;           ///< From the place that it wants to where it still is.
    struct
    {
        Ref<Transform> part;
        Vec3 place;       ///< In its space.
        int sidesOff = 0; ///< Of the knot, which hang over the rim of the thing.
        float cost = 0;   ///< Of faces that the thread hides.
    } knot;               ///< Where the thread ends.
    Vec2 knotLag;         ///< It glides there.
    int looksAtKnot = 0;
    float nextLook = 0;
    float contentUntil = 0; ///< Since then there has been a better place.
    float shownFor = 0;
    std::optional<float> hiddenSince;
    float hiddenBefore = 0; ///< Of faces and words when it last looked: it gives way at once to what comes.
    bool isBeyond = false;
    bool isLeaving = false;
    bool isThreadCut = false; ///< By his face.
    bool isReadable = true;   ///< Once it is where it wants to be.
    bool hasRoom = true;      ///< Off the controls.
    bool isBehindHim = false; ///< An arrow would seem to name him.

    DESCRIBE(LabelPlace, Component, (label, area, arrow, thread, text, fading, fadesNearHim))
};

}
