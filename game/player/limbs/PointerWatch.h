#pragma once
#include "engine/input/Input.h"
#include "engine/system/Screen.h"
#include "game/Game.h"

namespace game {

/// How the player moves the mouse while a limb follows it. What a still pointer lies on is meant; on its way
/// it only passes over things.
class PointerWatch
{
public:
    void Forget()
    {
        start.reset();
        lastSweep = {};
        hasDragged = false;
        turns = 0;
    }
    void Watch(bool isDrag)
    {
        constexpr float tremor = 0.015f, drag = 0.04f, sweep = 0.1f; // Of the screen's height.
        const Vec2 mouse = Input::MousePosition();
        const auto height = static_cast<float>(Screen::Height());
        if (Distance(mouse, place) > tremor * height) {
            place = mouse;
            restsSince = Time::Now();
        }
        if (!start)
            start = sweepStart = mouse;
        hasDragged = isDrag && (hasDragged || Distance(mouse, *start) > drag * height);
        const Vec2 way = mouse - sweepStart;
        const bool goesOn = Dot(way, lastSweep) > 0;
        if (!goesOn && way.Length() <= sweep * height)
            return;
        if (!goesOn) {
            turns += lastSweep != Vec2();
            lastSweep = way;
        }
        sweepStart = mouse;
    }
    /// Far enough to mean something.
    bool HasDragged() const { return hasDragged; }
    /// Back and forth, or in circles: where that ends means nothing. Who has only overshot comes back once.
    bool HasWaved() const { return turns > 1; }
    bool HasRested(float seconds = 0.15f) const { return Time::Now() - restsSince >= seconds; }

private:
    Vec2 place; ///< Where it last came to rest, or was on its way.
    float restsSince = 0;
    std::optional<Vec2> start;
    Vec2 sweepStart, lastSweep;
    bool hasDragged = false;
    int turns = 0;
};

}
