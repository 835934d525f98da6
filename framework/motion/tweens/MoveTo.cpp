/*
 * Keeps a list of moves under way and carries each on once a frame until it arrives or its object
 * is gone. MoveTo only adds to the list; the frame work does the moving and removes what is done.
 */
#include "framework/motion/tweens/MoveTo.h"
#include "engine/frame/Frame.h"
#include "engine/system/Reset.h"

namespace framework {

namespace {

struct Move
{
    Ref<Transform> transform;
    Vec3 from, to;
    float seconds, elapsed;
    EaseType ease;
    int firstFrame;
    bool hasBegun = false;

    /// Whether there is more to do.
    bool Advance()
    {
        if (!transform)
            return false;
        if (Time::FrameCount() < firstFrame)
            return true;
        // Begins at minus the delay, so a delay of 0.5 is over when this reaches 0.
        elapsed += Time::Delta();
        if (elapsed < 0)
            return true;
        if (!hasBegun)
            from = transform->Position();
        hasBegun = true;
        // Arrival is tested first, so a duration of 0 goes straight to the end and is never
        // divided by.
        const bool isThere = elapsed >= seconds;
        transform->Position(isThere ? to : LerpUnclamped(from, to, Ease(ease, 0, 1, elapsed / seconds)));
        return !isThere;
    }
};

std::vector<Move> moves;
const ResetAtStart reset{[] { moves.clear(); }};
// Before animators and all that follows things.
const FrameWork advance{
    Moment::Animation, [] { std::erase_if(moves, [](Move& move) { return !move.Advance(); }); }, -100};

}

void MoveTo(Transform* transform, Vec3 position, float seconds, float delay, EaseType ease)
{
    if (transform)
        moves.push_back({transform, {}, position, seconds, -delay, ease, Time::FrameCount() + 1});
}

}
