/*
 * Keeps up to 18 render targets and finds them again by number, size and HDR. A returned reference
 * lasts until Release or until newer targets have pushed it out.
 */
#include "engine/rendering/draw/RenderTargetPool.h"

namespace engine {

namespace {

struct Spare
{
    int number = 0;
    RenderTarget picture;
};
std::array<std::unique_ptr<Spare>, 18> spares; ///< Six for each of three sizes; the latest made comes first.

}

RenderTarget& RenderTargetPool::Of(int width, int height, int number, RenderTarget::Kind kind, bool isHdr)
{
    for (const auto& one : spares)
        if (one && one->number == number && one->picture.Width() == width &&
            one->picture.Height() == height && one->picture.IsHdr() == isHdr && one->picture.IsThere())
            return one->picture;
    // The oldest made comes to the front and is replaced there; only pointers move, so the other
    // targets keep their addresses.
    std::rotate(spares.begin(), spares.end() - 1, spares.end());
    spares.front() = std::make_unique<Spare>();
    spares.front()->number = number;
    spares.front()->picture.Resize(width, height, kind, 1, isHdr);
    return spares.front()->picture;
}

void RenderTargetPool::Release()
{
    for (auto& one : spares)
        one.reset();
}

}
