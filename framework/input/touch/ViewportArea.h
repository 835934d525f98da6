#pragma once
#include "engine/system/Screen.h"
#include "framework/Framework.h"

namespace framework {

/// An input that has a part of the screen to itself, in shares of the screen from the bottom left.
class IViewportAreaInput
{
public:
    virtual Rect InputViewportArea() const = 0;

protected:
    ~IViewportAreaInput() = default;
};

inline bool IsInViewportArea(Rect area, Vec2 screenPoint)
{
    return area.Contains({screenPoint.x / float(Screen::Width()), screenPoint.y / float(Screen::Height())});
}

}
