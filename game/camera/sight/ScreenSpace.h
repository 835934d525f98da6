#pragma once
#include "engine/maths/Rect.h"
#include "game/camera/sight/MustSee.h"

/// Where on the screen there is room: what lies there in this frame, in pixels, and how bad it is to cover
/// it.
namespace game::ScreenSpace {

/// What one may keep off.
enum Kind : unsigned
{
    HisFace = 1 << MustSee::HisFace,
    Faces = HisFace | 1 << MustSee::Face,
    Limbs = 1 << MustSee::Limb,
    Wanted = 1 << MustSee::Wanted,
    Sights = 1 << MustSee::Sight,
    Words = 1 << MustSee::KindCount ///< Tags on things, and what they say.
};

/// How much a box hides there: 1 for the whole of a thing that the card asks for, more for a face. A label
/// doesn't hide itself.
float HiddenBy(Rect box, unsigned kinds, const SceneObject* label = nullptr);
/// The share of a place that a box hides, or of the box if that is smaller.
float ShareHidden(Rect place, Rect box);
/// Some words are going to be elsewhere.
void WordsMove();

/// A panel or button. They are tagged "Control", and lie in front.
struct Control
{
    Rect place;
    const SceneObject* object;
};
const std::vector<Control>& Controls();
/// Whether none is there, but for the one that asks.
bool IsFree(Rect box, const SceneObject* asking = nullptr);
/// How far up or down a box has to go to be clear of them and of his face, by the shortest way that stays on
/// the screen; none if there is no room.
std::optional<float> WayOff(Rect box);

}
