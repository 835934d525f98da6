#include "game/camera/sight/ScreenSpace.h"
#include "engine/core/Census.h"
#include "engine/core/RectTransform.h"
#include "engine/core/SceneData.h"
#include "engine/system/Reset.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/GameEntity.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"

namespace game::ScreenSpace {

namespace {

constexpr int words = MustSee::KindCount, kindCount = words + 1;
/// In the order of the kinds: his face, other faces, limbs, what the card asks for, sights, words.
constexpr auto worth = std::to_array<float>({4, 2, 1, 1, 1, 4});
static_assert(worth.size() == kindCount);

struct Place
{
    Rect box;
    float area; ///< That can be seen.
    const SceneObject* label;
};
struct Known
{
    std::vector<Place> places;
    int frame = -1; ///< When they were looked for.
};
std::array<Known, kindCount> known;

int lastLookAtControls = -1;

const ResetAtStart lookAnew{[] {
    lastLookAtControls = -1;
    for (Known& kind : known)
        kind.frame = -1;
}};

/// Of what reaches far out of the picture, an edge tells little.
float AreaSeen(Rect place)
{
    return std::max(ScreenRects::SharedArea(place, Screen::SafeArea()), ScreenRects::Area(place) / 4);
}

void Find(int kind, std::vector<Place>& found)
{
    if (kind == words) {
        for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
            if (label && label->IsVisible() && label->coreUiRectTransform) {
                const Rect text = label->Place();
                const float gap = text.height / 8;
                const Rect box{text.x - gap, text.y - gap, text.width + 2 * gap, text.height + 2 * gap};
                found.push_back({box, ScreenRects::Area(box), label->object});
            }
        return;
    }
    for (const MustSee& sight : MustSee::Of(static_cast<MustSee::Kind>(kind)))
        if (const std::optional<Rect> seen = ScreenRects::Of(sight.box))
            found.push_back({*seen, AreaSeen(*seen), nullptr});
}

const std::vector<Place>& PlacesOf(int kind)
{
    Known& asked = known[kind];
    if (std::exchange(asked.frame, Time::FrameCount()) != Time::FrameCount()) {
        asked.places.clear();
        Find(kind, asked.places);
    }
    return asked.places;
}

float ShareHidden(Rect place, float areaSeen, Rect box)
{
    const float whole = std::min(areaSeen, ScreenRects::Area(box));
    return whole > 0 ? ScreenRects::SharedArea(box, place) / whole : 0;
}

Rect WithGap(Rect box)
{
    const float gap = static_cast<float>(Screen::Height()) / 150;
    return {box.x - gap, box.y - gap, box.width + 2 * gap, box.height + 2 * gap};
}

}

float HiddenBy(Rect box, unsigned kinds, const SceneObject* label)
{
    float hidden = 0;
    for (int kind = 0; kind < kindCount; ++kind)
        if (kinds >> kind & 1)
            for (const Place& place : PlacesOf(kind))
                if (!label || place.label != label)
                    hidden += worth[kind] * ShareHidden(place.box, place.area, box);
    return hidden;
}

float ShareHidden(Rect place, Rect box) { return ShareHidden(place, AreaSeen(place), box); }

void WordsMove() { known[words].frame = -1; }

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

bool IsFree(Rect box, const SceneObject* asking)
{
    return std::ranges::none_of(Controls(), [asking, place = WithGap(box)](const Control& control) {
        return control.object != asking && control.place.Overlaps(place);
    });
}

std::optional<float> WayOff(Rect box)
{
    static std::vector<Rect> taken;
    static std::vector<float> shifts;
    box = WithGap(box);
    taken.clear();
    for (const Control& control : Controls())
        taken.push_back(control.place);
    for (const Place& face : PlacesOf(MustSee::HisFace))
        taken.push_back(face.box);
    constexpr float hair = 0.1f; // So that they don't touch.
    // Clear of one it may lie behind another.
    shifts.assign(1, 0);
    for (const Rect& other : taken)
        if (other.x < box.Max().x && other.Max().x > box.x) {
            shifts.push_back(other.y - box.Max().y - hair);
            shifts.push_back(other.Max().y - box.y + hair);
        }
    std::ranges::sort(shifts, {}, [](float shift) { return std::abs(shift); });
    for (const float shift : shifts) {
        const Rect place{box.x, box.y + shift, box.width, box.height};
        const bool isOnScreen = place.y >= 0 && place.Max().y <= static_cast<float>(Screen::Height());
        if ((shift == 0 || isOnScreen) &&
            std::ranges::none_of(taken, [&](const Rect& other) { return other.Overlaps(place); }))
            return shift;
    }
    return std::nullopt;
}

}
