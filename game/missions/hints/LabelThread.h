#pragma once
#include "game/camera/sight/MustSee.h"
#include "game/missions/hints/LabelView.h"

namespace game {

/// Where the thread of a label ends: on its thing where that is seen, near to the label, and off faces. Its
/// knot lies beside what is small.
class LabelThread
{
public:
    /// Where a thread or its knot hides most of one; a little doesn't count.
    static float FacesHidden(const LabelView& view, Vec2 hole, Vec2 end, unsigned whose = MustSee::AnyFace);

    /// Once a frame: finds out whether he hides most of the thing.
    void LookPastHim(const LabelView& view);
    /// Looks for the best end of one that begins there.
    void Tie(const LabelView& view, Vec2 hole);
    /// Once a frame: it goes with the thing, and glides to where it was tied anew.
    void Draw(const LabelView& view, Vec3 hole, RectTransform& thread);

    /// Something hides all of the thing, for longer than it takes to crawl past.
    bool IsThingHidden() const { return hiddenSince && Time::UnscaledNow() - *hiddenSince > 0.6f; }
    /// Or most of it, so that the label would seem to name him.
    bool IsHiddenByHim() const { return isBehindHim; }

private:
    Vec2 End(const LabelView& view) const;

    Ref<Transform> part; ///< Of the thing.
    Vec3 place;          ///< In its space.
    Vec2 lag;            ///< From there to where it still ends.
    std::optional<float> hiddenSince;
    bool isBehindHim = false;
    float nextLook = 0;
};

}
