/*
 * Measures in screen pixels what a box would cover, and finds it a place that covers less. Sights,
 * things and controls are gathered when first asked for and kept until a new frame; but for the
 * controls, a moved or turned camera also ends them. Words come from outside instead: callers put
 * them in each frame, and they count until the frame after. `HiddenBy` and `HiddenOfThings` turn
 * all this into a cost to compare places by, while `NearestFree` and `WayOff` try the few places
 * that just clear an obstacle.
 */
#include "game/camera/sight/ScreenSpace.h"
#include "engine/core/Census.h"
#include "engine/core/RectTransform.h"
#include "engine/core/SceneData.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Camera.h"
#include "engine/system/Reset.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "game/camera/sight/Scenery.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"

namespace game::ScreenSpace {

namespace {

// The least touch of other words costs 4 * 0.25 = 1, however small the overlap is.
constexpr float worthOfWords = 4, touched = 0.25f; ///< Even then they can't be read.
constexpr float hair = 0.1f;                       ///< So that places don't touch.

/// What was found is good for a frame, as long as the camera stays.
struct Moment
{
    // A new `Moment` holds -1, which the reset below relies on: it differs from the present one,
    // so that the next question finds the old answer over.
    int frame = -1;
    Vec3 lens, ahead;

    static Moment Now()
    {
        // Without a camera the frame alone counts, so that what is kept is still renewed once in
        // each.
        const Camera* camera = Camera::Main();
        return camera
            ? Moment{Time::FrameCount(), camera->transform->Position(), camera->transform->ToWorld().z}
            : Moment{Time::FrameCount(), {}, {}};
    }
    /// And begins anew.
    bool IsOver()
    {
        // Asking also stores the present moment, so that a second call in the same frame says no.
        // Whoever gets a yes must gather anew at once, and each store needs a `Moment` of its own.
        const Moment now = Now();
        return std::exchange(*this, now) != now;
    }
    friend bool operator==(const Moment&, const Moment&) = default;
};

struct Place
{
    Rect box;
    float area; ///< That can be seen.
};
struct Known
{
    std::vector<Place> places;
    Moment moment;
};
// One for each kind of `MustSee`, at the number of its bit.
std::array<Known, MustSee::kindCount> known;

struct Written
{
    Ref<const SceneObject> words;
    Rect place;
    int frame;

    /// What was written in the last frame is still there, unless it says otherwise.
    bool IsThere() const { return words && frame >= Time::FrameCount() - 1; }
};
// Old entries are dropped only when somebody puts words, so readers have to ask `IsThere()`
// themselves.
std::vector<Written> written;

/// What is seen at one place; the screen is covered with these.
struct Spot
{
    // The value of `lookAtSpots` when this was filled; with another one it is out of date. 0 means
    // never, as counting starts at 1 with the first look.
    int look = 0; ///< By which it is known.
    Ref<GameEntity> thing;
    float area; ///< Of its box.
};
std::vector<Spot> spots;
int lookAtSpots = 0;
Moment lastLookAtSpots;

Moment lastLookAtThings;
int lastLookAtControls = -1;

// `lookAtSpots` isn't set back: it goes on counting, so that spots from before can't pass for new
// ones.
const ResetAtStart lookAnew{[] {
    lastLookAtControls = -1;
    lastLookAtThings = lastLookAtSpots = {};
    written.clear();
    for (Known& kind : known)
        kind.moment = {};
}};

/// Of what reaches far out of the picture, an edge tells little.
float AreaSeen(Rect place)
{
    // Of a box of 1000 by 100 pixels with only 100 by 100 in the safe area, the quarter of 25000
    // counts rather than 10000. Covering that edge then hides 0.4 of it, not all.
    return std::max(ScreenRects::SharedArea(place, Screen::SafeArea()), ScreenRects::Area(place) / 4);
}

// Takes a single kind, not a mix, as the lowest bit set picks the store. The list is good until
// the next call that finds its moment over.
const std::vector<Place>& PlacesOf(MustSee::Kind kind)
{
    auto& [places, moment] = known[std::countr_zero<unsigned>(kind)];
    if (moment.IsOver()) {
        places.clear();
        for (const MustSee& sight : MustSee::Of(kind))
            if (const std::optional<Rect> seen = ScreenRects::Of(sight.box))
                places.push_back({*seen, AreaSeen(*seen)});
    }
    return places;
}

// Measured by the smaller of the two, so that a small box in the midst of a large face isn't
// cheap: one of 5000 pixels wholly within a place of 20000 hides 5000 / 5000 = 1, not a quarter.
// Where either area is 0 nothing is hidden.
float ShareHidden(Rect place, float areaSeen, Rect box)
{
    const float whole = std::min(areaSeen, ScreenRects::Area(box));
    return whole > 0 ? ScreenRects::SharedArea(box, place) / whole : 0;
}

/// Nobody takes a tag for the name of the wall.
bool IsNameable(Rect seen) { return seen.width < Screen::SafeArea().width * 0.4f; }

// Casts at most one ray per cell and look, through the middle of the cell, and only for cells that
// are asked for. On a screen of 1920 by 1080 a cell is 24 pixels wide, in 81 columns; the one
// beyond 80 takes in a remainder at the right. Points off the screen get the cell nearest to them.
const Spot& LookAtSpot(Vec2 point)
{
    constexpr int rows = 45; // Several of them lie behind a tag.
    const float size = static_cast<float>(Screen::Height()) / rows;
    const int columns = static_cast<int>(static_cast<float>(Screen::Width()) / size) + 1;
    // A new number makes all cells out of date at once, without clearing them.
    if (lastLookAtSpots.IsOver())
        ++lookAtSpots;
    spots.resize(static_cast<size_t>(rows * columns));
    const int column = Clamp(static_cast<int>(point.x / size), 0, columns - 1);
    const int row = Clamp(static_cast<int>(point.y / size), 0, rows - 1);
    Spot& spot = spots[static_cast<size_t>(row * columns + column)];
    // Marks the cell as looked at before the ray is cast, so that a cell where nothing is found
    // isn't tried again either.
    if (std::exchange(spot.look, lookAtSpots) == lookAtSpots)
        return spot;
    const Vec2 middle{(static_cast<float>(column) + 0.5f) * size, (static_cast<float>(row) + 0.5f) * size};
    const Ray ray = Camera::Main()->ScreenRay(middle);
    const Hit hit = Physics::Raycast(ray.origin, ray.direction, 30);
    GameEntity* thing = hit.collider ? GameEntity::GetFrom(hit.collider.Get()) : nullptr;
    const std::optional<Rect> seen = thing ? ScreenRects::Of(thing->GetCachedBoundsSafely()) : std::nullopt;
    // What is too wide to be named counts as nothing, just as if the ray had met none.
    spot.thing = seen && IsNameable(*seen) ? thing : nullptr;
    spot.area = seen ? ScreenRects::Area(*seen) : 0;
    return spot;
}

// On a screen 1080 pixels high the gap is 7.2.
Rect WithGap(Rect box) { return ScreenRects::Grown(box, static_cast<float>(Screen::Height()) / 150); }

}

// A sum, not a share: it grows with each place that the box covers, and may well pass 1. Callers
// compare it with thresholds or with the cost of other boxes.
float HiddenBy(Rect box, unsigned kinds, const SceneObject* words)
{
    float hidden = 0;
    // `Words` is the bit right above the kinds of `MustSee`, so the loop ends before it, and words
    // are added below.
    for (unsigned bit = 1; bit < Words; bit <<= 1)
        if (const auto kind = static_cast<MustSee::Kind>(bit); kinds & bit)
            for (const Place& place : PlacesOf(kind))
                hidden += MustSee::WorthOf(kind) * ShareHidden(place.box, place.area, box);
    if (kinds & Words)
        for (const Written& other : written)
            if (other.words != words && other.IsThere() && other.place.Overlaps(box))
                hidden += worthOfWords *
                    std::max(ShareHidden(other.place, ScreenRects::Area(other.place), box), touched);
    return hidden;
}

// Drops the older entry of the same words along with those that are over, so that each has one at
// most and `PlaceOfWords` may take the first it finds. The place is kept with a margin: words 40
// pixels high are grown by 5.
void PutWords(const SceneObject& words, Rect place)
{
    std::erase_if(written, [&](const Written& one) { return one.words == &words || !one.IsThere(); });
    written.push_back({&words, ScreenRects::Grown(place, place.height / 8), Time::FrameCount()});
}

std::optional<Rect> PlaceOfWords(const SceneObject& words)
{
    const auto one = std::ranges::find(written, &words, [](const Written& one) { return one.words.Get(); });
    return one != written.end() && one->IsThere() ? std::optional(one->place) : std::nullopt;
}

std::vector<Rect> PlacesOfWords()
{
    std::vector<Rect> places;
    for (const Written& one : written)
        if (one.IsThere())
            places.push_back(one.place);
    return places;
}

// The same list is handed out until the moment is over, then refilled in place, so don't hold on
// to it across frames. It is empty without a camera. The tests by box come first, as `IsSeen` is
// the one that has to look into the room.
const std::vector<Thing>& Things()
{
    static std::vector<Thing> things;
    const Camera* camera = Camera::Main();
    if (!lastLookAtThings.IsOver())
        return things;
    things.clear();
    const Rect screen = Screen::SafeArea();
    for (GameEntity* thing : GameEntityStorage::ActiveAll())
        if (thing && camera)
            if (const std::optional<Rect> seen = ScreenRects::Of(thing->GetCachedBoundsSafely()))
                if (IsNameable(*seen) && ScreenRects::SharedArea(*seen, screen) > 0 &&
                    Scenery::IsSeen(*thing, camera->transform->Position()))
                    things.push_back({thing, *seen});
    return things;
}

// Samples 32 points of the box. Where it is larger than the thing, each hit weighs more: a box of
// 8000 pixels over a whole thing of 2000 hits it with about 8 points, each worth 4, which makes 32
// / 32 = 1, as for a small box wholly on a large thing. Points outside the safe area add nothing,
// but still count in the division.
float HiddenOfThings(Rect box)
{
    constexpr int columns = 8, rows = 4;
    float hidden = 0;
    for (int i = 0; i < columns * rows; ++i) {
        const Vec2 point = ScreenRects::MiddleOfCell(box, i, columns, rows);
        if (!Screen::SafeArea().Contains(point))
            continue;
        if (const Spot& spot = LookAtSpot(point); spot.thing)
            hidden += std::max(1.0f, ScreenRects::Area(box) / spot.area);
    }
    return hidden / (columns * rows);
}

// Kept by frame alone, as a moving camera doesn't renew it. Controls that are inactive or have no
// width are left out.
const std::vector<Control>& Controls()
{
    static const int tag = Tags::NumberOf("Control");
    static std::vector<Control> controls;
    if (std::exchange(lastLookAtControls, Time::FrameCount()) == Time::FrameCount())
        return controls;
    controls.clear();
    for (const SceneObject* control : Census::WithTag(tag))
        if (const RectTransform* rect = control->Get<RectTransform>(); rect && control->ActiveInHierarchy())
            if (const Rect box = ScreenRectOf(*rect); box.width > 0)
                controls.push_back({box, control});
    return controls;
}

bool IsFree(Rect box)
{
    return std::ranges::none_of(
        Controls(), [place = WithGap(box)](const Control& control) { return control.place.Overlaps(place); });
}

// Tries each mix of an x and a y from `sides`: the wanted middle, and those just clear of each
// control before and after it. With n controls these are (2n + 1) squared places, so this is for a
// handful of them.
Rect NearestFree(Rect box, Rect room)
{
    if (IsFree(box))
        return box;
    // It lies beside a control, or in the corner between two.
    static std::vector<Vec2> sides;
    // Half the box with its gap, and a hair more, as `IsFree` adds the same gap again. If that
    // half is 27 wide, a control from x = 100 to 200 gives middles at 72.9 and 227.1.
    const Vec2 wanted = box.Center(), reach = WithGap(box).Size() / 2 + Vec2::One * hair;
    sides.assign(1, wanted);
    for (const Control& control : Controls()) {
        sides.push_back(control.place.Min() - reach);
        sides.push_back(control.place.Max() + reach);
    }
    float least = Unlimited;
    for (const Vec2 across : sides)
        for (const Vec2 up : sides) {
            const Vec2 middle{across.x, up.y};
            const float way = Distance(middle, wanted);
            const Rect place = ScreenRects::Around(middle, box.Size());
            // Only the middle has to lie in the room; the edges may reach out of it. `IsFree`
            // comes last, as it goes through all controls.
            if (way < least && ScreenRects::Within(room, middle) == middle && IsFree(place)) {
                least = way;
                box = place;
            }
        }
    return box;
}

// Moves the box only up or down. `taken` is a copy, to which the controls are added.
std::optional<float> WayOff(Rect box, std::vector<Rect> taken)
{
    static std::vector<float> shifts;
    box = WithGap(box);
    for (const Control& control : Controls())
        taken.push_back(control.place);
    // Clear of one it may lie behind another.
    shifts.assign(1, 0);
    // What shares no column with the box can't be met on the way up or down.
    for (const Rect& other : taken)
        if (other.x < box.Max().x && other.Max().x > box.x) {
            // With the box from y = 100 to 140 and another from 120 to 160, the ways are 20.1 down
            // and 60.1 up.
            shifts.push_back(other.y - box.Max().y - hair);
            shifts.push_back(other.Max().y - box.y + hair);
        }
    // Staying comes first, then the ways up from the shortest on, and only then those down. In the
    // example above 60.1 is tried before -20.1, though it is farther.
    std::ranges::sort(shifts, {}, [](float shift) { return std::pair(shift < 0, std::abs(shift)); });
    for (const float shift : shifts) {
        const Rect place{box.x, box.y + shift, box.width, box.height};
        const bool isOnScreen = place.y >= 0 && place.Max().y <= static_cast<float>(Screen::Height());
        // A box that is clear where it is may stay, even if it reaches off the screen; only a move
        // has to end within it.
        if ((shift == 0 || isOnScreen) &&
            std::ranges::none_of(taken, [&](const Rect& other) { return other.Overlaps(place); }))
            return shift;
    }
    return std::nullopt;
}

}
