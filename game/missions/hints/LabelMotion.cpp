/*
 * Carries a label along from frame to frame. Its spot is kept as an offset from the place nearest
 * to the thing, and what is left of a glide as a second offset that shrinks. Follow drives this:
 * through LookAround it asks LabelSpots how bad the spot is and where a better one lies, and GoTo
 * then chooses between gliding there and fading.
 */
#include "game/missions/hints/LabelMotion.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/missions/hints/LabelSpots.h"

namespace game {

namespace {

/// As near to the thing as there is room.
Vec2 Home(const LabelView& view) { return ScreenRects::Within(view.Room(), view.target); }

}

Vec2 LabelMotion::Spot(const LabelView& view) const
{
    return ScreenRects::Within(view.Room(), Home(view) + aside);
}

bool LabelMotion::Follow(const LabelView& view, bool isReadable)
{
    const float delta = Time::UnscaledDelta();
    const bool isLeaving = state == State::Leaving;
    shown = MoveToward(shown, isReadable && !isLeaving ? 1.0f : 0.0f, delta * 10);
    const Vec2 before = std::exchange(place, Spot(view) + lag);
    if (Distance(place, before) > 2 * view.size.y) // With a new view, or through a door.
        state = State::Away;
    else if (view.isBeyond != view.wasBeyond) // Where there is other room.
        place = before;
    // GoTo has already set `aside` for the new spot, so once the label has faded, or a control
    // covers it, AppearAt only needs to drop the lag.
    const bool hasLeft = state == State::Leaving && (shown == 0 || !ScreenSpace::IsFree(view.At(place)));
    if (hasLeft)
        AppearAt(Spot(view));
    const bool hasLooked = LookAround(view);
    // While it leaves, the lag stays, or it would glide as it fades. The exponent keeps the pace
    // alike at any frame rate: after 0.1 s some 37% is left.
    if (state == State::There)
        lag *= std::exp(-10 * delta);
    place = Spot(view) + lag;
    return hasLooked || hasLeft;
}

bool LabelMotion::LookAround(const LabelView& view)
{
    constexpr float patience = 1; // What moves past will soon be gone.
    const float now = Time::UnscaledNow();
    const Vec2 spot = Spot(view);
    const float trouble = LabelSpots::Trouble(view, spot);
    const bool isUrgent =
        state == State::Away || view.isBeyond != view.wasBeyond || trouble > bearable + 0.2f;
    if (!isUrgent && now < nextLook)
        return false;
    nextLook = now + 0.25f;
    const Vec2 best = LabelSpots::FindBest(view, state == State::Away ? std::nullopt : std::optional(spot));
    // A merely better spot has to last: if the label was last content at 10.0, it goes at the
    // first look from 11.0 on.
    if (isUrgent || Distance(best, spot) < 1 || now - contentUntil >= patience) {
        contentUntil = now;
        GoTo(view, best);
    } else {
        bearable = std::min(bearable, trouble);
    }
    return true;
}

void LabelMotion::AppearAt(Vec2 spot)
{
    state = State::There;
    place = spot;
    lag = {};
    shown = 0;
}

void LabelMotion::GoTo(const LabelView& view, Vec2 spot)
{
    if (state == State::Away)
        AppearAt(spot);
    aside = spot - Home(view);
    lag = place - spot;
    bearable = LabelSpots::Trouble(view, spot);
    const Rect swept = ScreenRects::United(view.At(place), view.At(spot));
    const bool isAlongEdge = view.isBeyond && ScreenSpace::IsFree(swept);
    // A label 40 high glides up to 40, or further along a free edge, but where a face lies in
    // between it fades from just over 5.
    const bool isFar = (lag.Length() > view.size.y && !isAlongEdge) ||
        (lag.Length() > view.size.y / 8 && ScreenSpace::HiddenBy(swept, MustSee::AnyFace) > 0);
    state = isFar ? State::Leaving : State::There;
}

}
