/*
 * Keeps the name tag of a previewed prop near it on the screen. OnAfterFrame measures tag and
 * prop, has FindPlace choose the cheapest of eleven places by what the tag would cover there, and
 * glides toward it. Places are kept as offsets in screen units from where the tag would be without
 * any shift, so that a choice stays good while the prop moves. The chosen place is also given to
 * ScreenSpace, of which CostOf asks what else is in the way.
 */
#include "engine/core/RectTransform.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/ui/ScreenRects.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/entities/GameEntity.h"

namespace game {

/// Has the name of what is being placed above it, or beside it where it would lie on a face, on other words
/// or on something else that it would seem to name.
class PlacingName : public Component
{
public:
    using Requires = Classes<RectTransform>;

    void OnAfterFrame() override
    {
        RectTransform& tag = *Get<RectTransform>();
        PropPlacer* placer = PropPlacer::Instance();
        const Rect box = ScreenRectOf(tag);
        const std::optional<Rect> thing = placer && placer->IsPreviewing()
            ? ScreenRects::Of(placer->ActivePropPlacerObject()->Bounds())
            : std::nullopt;
        // Forgetting that it was shown makes the next tag look for a place at once and appear
        // there, instead of gliding over from the last prop. A width of zero would also make the
        // unit below zero, by which the position is divided.
        if (!thing || box.width <= 0) {
            isShown = false;
            return;
        }
        // Screen units for one unit of the tag: 300 on the screen for a size of 150 make 2, so
        // that an anchored position of 10 is a shift of 20.
        const float unit = box.width / tag.Size().x;
        const Vec2 home = box.Min() - tag.AnchoredPosition() * unit;
        const auto at = [&](Vec2 aside) {
            return Rect{home.x + aside.x, home.y + aside.y, box.width, box.height};
        };
        // Looks four times a second, but at once where the chosen place is no longer free.
        if (!isShown || Time::UnscaledNow() >= nextLook || !ScreenSpace::IsFree(at(way), object)) {
            nextLook = Time::UnscaledNow() + 0.25f;
            way = FindPlace(at({}), *thing, placer->ActivePropPlacerObject()->PlacingEntity()) - home;
        }
        // Covers the same share of the rest in the same time at whatever frame rate: at 60 frames
        // a second about 15% per frame.
        shown = isShown ? shown + (way - shown) * (1 - std::exp(-10 * Time::UnscaledDelta())) : way;
        isShown = true;
        tag.AnchoredPosition(shown / unit);
        // The place that it is heading for, not the one that it is gliding through.
        ScreenSpace::PutWords(*object, at(way));
    }

private:
    struct Side
    {
        Vec2 way; ///< From the middle of the thing, by the size of both.
        float reluctance;
    };
    static constexpr std::array<Side, 10> sides{{{{1, 0.5f}, 0.2f}, {{-1, 0.5f}, 0.25f}, {{1, 0}, 0.25f},
        {{-1, 0}, 0.3f}, {{0.5f, 1}, 0.2f}, {{-0.5f, 1}, 0.25f}, {{1, -0.5f}, 0.3f}, {{-1, -0.5f}, 0.35f},
        {{0, -1}, 0.4f}, {{0, 1.7f}, 0.4f}}};

    /// Of its corner.
    Vec2 FindPlace(Rect usual, Rect thing, const GameEntity* placing) const
    {
        const Rect screen = Screen::SafeArea();
        const float gap = usual.height * 0.3f;
        Vec2 best = usual.Min();
        float least = Unlimited;
        const auto look = [&](Vec2 corner, float reluctance) {
            // Pushed back into the safe area, it may come to lie over the thing itself, which is
            // why the cost includes the share of that which it hides.
            const Rect box{Clamp(corner.x, screen.x + gap, screen.Max().x - gap - usual.width),
                Clamp(corner.y, screen.y + gap, screen.Max().y - gap - usual.height), usual.width,
                usual.height};
            // A move by more than its own height has to be worth 0.3, or the tag would hop between
            // places that are nearly as good.
            const bool isAnother = isShown && Distance(box.Min() - usual.Min(), way) > usual.height;
            const float cost = reluctance + CostOf(box, placing) + ScreenSpace::ShareHidden(thing, box) +
                (isAnother ? 0.3f : 0);
            if (cost < least) {
                least = cost;
                best = box.Min();
            }
        };
        look(usual.Min(), 0);
        // With a thing of 200 by 100 and a tag of 100 by 20 the gap is 6 and this is 156 by 66: a
        // side of 1 leaves just the gap between their edges.
        const Vec2 away = (thing.Size() + usual.Size()) / 2 + Vec2{gap, gap};
        for (const Side& side : sides)
            look(thing.Center() + Scale(side.way, away) - usual.Size() / 2, side.reluctance);
        return best;
    }
    float CostOf(Rect box, const GameEntity* placing) const
    {
        constexpr float behindControl = 100;
        // Added rather than forbidden, so that there is still a best place where none is free.
        float cost = ScreenSpace::HiddenBy(box, MustSee::AnyFace | ScreenSpace::Words, object) +
            (ScreenSpace::IsFree(box, object) ? 0 : behindControl);
        for (const ScreenSpace::Thing& other : ScreenSpace::Things())
            if (!placing || !other.whose->object->IsBelow(placing->object))
                cost += ScreenSpace::ShareHidden(other.place, box);
        return cost;
    }

    Vec2 way, shown; ///< From right above the thing.
    float nextLook = 0;
    bool isShown = false;

    DESCRIBE(PlacingName, Component, ())
};

}
