#pragma once

namespace engine {

/// A component that is told when the size of its rectangle on a canvas has changed: in the same frame, before
/// anything is drawn with it, and once when the canvas first sees it.
struct RectListener
{
    virtual void OnRectChanged() = 0;

protected:
    ~RectListener() = default;
};

}
