#include "game/missions/hints/LabelThread.h"
#include "engine/core/RectTransform.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Renderer.h"
#include "game/camera/sight/HisSkin.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"

namespace game {

namespace {

constexpr float knotRadius = 11; ///< In units of the canvas.

/// It lies before the end of the thread, so that of a small thing it hides nothing.
Vec2 KnotAt(const LabelView& view, Vec2 hole, Vec2 end)
{
    return end + (hole - end).Normalized() * (knotRadius * view.unit);
}

/// There the thread ends at the rim, and its knot beside it. The face of a long dog is small, too.
bool IsSmall(const LabelView& view)
{
    const float knot = 2 * knotRadius * view.unit;
    const auto hasSmallFace = [&](const MustSee& face) {
        const std::optional<Rect> seen = face.whose == view.thing ? ScreenRects::Of(face.box) : std::nullopt;
        return seen && ScreenRects::Area(*seen) < 4 * knot * knot;
    };
    return ScreenRects::Area(view.own) < 16 * knot * knot ||
        std::ranges::any_of(MustSee::Of(MustSee::Face), hasSmallFace);
}

/// What of the thing is drawn there, if that is seen but for him.
Scenery::Sight Look(const LabelView& view, Vec2 point)
{
    if (!ScreenSpace::IsFree({point.x, point.y, 0, 0}))
        return {};
    const Ray ray = Camera::Main()->ScreenRay(point);
    const Bounds box = view.thing->GetCachedBoundsSafely();
    const float far = Distance(ray.origin, box.center) + box.extents.Length();
    const Scenery::Sight sight = Scenery::FirstAlong(ray, far);
    return GameEntity::GetFrom(sight.renderer) == view.thing ? sight : Scenery::Sight{};
}

/// On the screen, wherever he is.
bool IsNearHim(Rect place)
{
    Bounds him = PlayerEntities::HisHead()->GetCachedBoundsSafely();
    for (const MustSee::Kind kind : {MustSee::Limb, MustSee::Cap})
        for (const MustSee& part : MustSee::Of(kind))
            him.Unite(part.box);
    const std::optional<Rect> his = ScreenRects::Of(him);
    return his && his->Overlaps(place);
}

/// Whether he hides so much of what would be seen of the thing without him.
bool HidesShare(const LabelView& view, float share)
{
    if (!IsNearHim(view.own))
        return false;
    constexpr int side = 7;
    const Vec3 lens = Camera::Main()->transform->Position();
    std::array<Vec3, side * side> spots;
    size_t count = 0;
    for (int i = 0; i < side * side; ++i)
        if (const Scenery::Sight sight = Look(view, ScreenRects::MiddleOfCell(view.own, i, side, side));
            sight.renderer)
            spots[count++] = sight.point;
    if (count == 0) // Furniture hides it, too.
        spots[count++] = view.thing->GetCachedBoundsSafely().center;
    const std::span seen(spots.data(), count);
    const auto most = static_cast<float>(seen.size()) * share;
    const auto hidden = [&](const auto& isBehind) {
        return static_cast<float>(std::ranges::count_if(seen, isBehind)) > most;
    };
    if (!hidden([lens](Vec3 point) { return Scenery::IsBehindHim(point, lens); }))
        return false;
    const HisSkin skin(*Player::Instance(), lens); // Right beside him it is still seen.
    return hidden([&skin](Vec3 point) { return skin.Hides(point); });
}

/// The thing may be all face, as the sun is: then the thread ends at its cheek, rather than beside it.
float CheeksHidden(const LabelView& view, Rect bead)
{
    constexpr float features = 0.6f;
    float hidden = 0;
    for (const Rect& face : view.ownFaces)
        hidden += ScreenSpace::ShareHidden(face, bead) -
            ScreenSpace::ShareHidden(ScreenRects::Around(face.Center(), face.Size() * features), bead);
    return std::max(hidden, 0.0f);
}

}

float LabelThread::FacesHidden(const LabelView& view, Vec2 hole, Vec2 end, unsigned whose)
{
    constexpr float rim = 0.3f;                                 // Rather that than the tip of a claw.
    constexpr float ofCheeks = 0.98f;                           // Its belly is still a little better.
    const Vec2 bead = Vec2::One * (3 * knotRadius * view.unit); // And not right beside an eye.
    const int beads = 1 + static_cast<int>(Distance(hole, end) / bead.x);
    float hidden = rim;
    for (int i = 0; i < beads; ++i) {
        const Vec2 at = Lerp(end, hole, static_cast<float>(i) / static_cast<float>(beads));
        const Rect place = ScreenRects::Around(at, bead);
        hidden = std::max(hidden,
            ScreenSpace::HiddenBy(place, whose) -
                ofCheeks * MustSee::WorthOf(MustSee::Face) * CheeksHidden(view, place));
    }
    return hidden - rim;
}

void LabelThread::LookPastHim(const LabelView& view)
{
    constexpr float interval = 0.03f, hiddenFor = 0.15f;
    constexpr float most = 0.7f, stillMost = 0.6f; // An edge of it looks like a patch on him.
    if (Time::UnscaledNow() < nextLook)
        return;
    isBehindHim = PlayerEntities::HisHead() && HidesShare(view, isBehindHim ? stillMost : most);
    nextLook = Time::UnscaledNow() + (isBehindHim ? hiddenFor : interval);
}

void LabelThread::Tie(const LabelView& view, Vec2 hole)
{
    constexpr int most = 12; // Looks along its longer side.
    // Told as so much more thread, by the height of the screen.
    constexpr float worthOfFace = 2.3f, atHisSleeve = 1;
    const Vec3 lens = Camera::Main()->transform->Position();
    const auto look = [&](Vec2 point) { return Look(view, point); };
    // Of a spot, which hang over the rim of the thing.
    const auto sidesOff = [&](Vec2 point, float radius) {
        int off = 0;
        for (const Vec2 side : {Vec2{radius, 0}, {-radius, 0}, {0, radius}, {0, -radius}})
            off += !look(point + side).renderer + !look(point + side / 2).renderer;
        return static_cast<float>(off);
    };
    Vec2 end;
    Scenery::Sight best;
    float least = Unlimited;
    const bool isSmall = IsSmall(view);
    const float inside = 5 * view.unit;
    const auto consider = [&](Vec2 at, float cost) {
        const Scenery::Sight sight = cost < least ? look(at) : Scenery::Sight{};
        if (!sight.renderer)
            return;
        const Vec2 knot = KnotAt(view, hole, at);
        cost += FacesHidden(view, hole, knot) * worthOfFace * Screen::SafeArea().height;
        if (cost < least) // A little inside the rim is enough for the end, and not at the tip of a claw.
            cost += isSmall ? sidesOff(at, inside) * inside
                            : sidesOff(knot, knotRadius * view.unit) * view.size.y / 2;
        if (cost < least && Scenery::IsBehindHim(sight.point, lens))
            cost += atHisSleeve * Screen::SafeArea().height;
        if (cost < least && !Scenery::IsBehindHim(Camera::Main()->ScreenRay(at), sight.distance)) {
            least = cost;
            best = sight;
            end = at;
        }
    };
    const Vec2 before = End(view), tied = before - lag;
    if (part && !isSmall && view.own.Contains(tied))
        consider(tied, Distance(tied, hole) - view.size.y * 0.75f);
    const float step = std::max({view.own.width, view.own.height, 1.0f}) / most;
    // Each row begins elsewhere, lest something thin lie between them all.
    float start = 0;
    for (float y = view.own.y + step / 2; y < view.own.Max().y;
         y += step, start = std::fmod(start + 0.618f, 1))
        for (float x = view.own.x + step * start; x < view.own.Max().x; x += step)
            consider({x, y}, Distance({x, y}, hole));
    if (best.renderer) {
        lag = part ? before - end : Vec2();
        part = best.renderer->transform;
        place = part->PointToLocal(best.point);
        hiddenSince.reset();
    } else {
        hiddenSince = hiddenSince.value_or(Time::UnscaledNow());
    }
}

void LabelThread::Draw(const LabelView& view, Vec3 hole, RectTransform& thread)
{
    constexpr float crossed = 0.7f; // Rather none than one before his eyes.
    lag *= std::exp(-20 * Time::UnscaledDelta());
    const Vec2 end = End(view), way = end - hole.XY();
    thread.object->Active(part && view.arrow == 0 && way.Length() > view.size.y / 3 &&
        FacesHidden(view, hole.XY(), KnotAt(view, hole.XY(), end), MustSee::HisFace) < crossed);
    thread.Position(hole);
    thread.Eulers({0, 0, SignedAngle(Vec2::Right, way)});
    thread.SizeDelta({way.Length() / view.unit, thread.SizeDelta().y});
}

Vec2 LabelThread::End(const LabelView& view) const
{
    return part ? LabelView::SeenAt(part->PointToWorld(place)) + lag : view.target;
}

}
