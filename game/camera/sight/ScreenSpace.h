#pragma once
#include "engine/maths/Rect.h"
#include "game/camera/sight/MustSee.h"

/// Where on the screen there is room: what lies there in this frame, in pixels, and how bad it is to cover
/// it.
namespace game::ScreenSpace {

/// One may keep off these as well as off the kinds of `MustSee`: tags on things, and what they say.
constexpr unsigned Words = 1u << MustSee::kindCount;

/// How much a box hides of some kinds, by what each is worth. Words don't hide themselves.
float HiddenBy(Rect box, unsigned kinds, const SceneObject* words = nullptr);

/// Whoever puts words over the room says in each frame where they are going to be, so that others keep off.
void PutWords(const SceneObject& words, Rect place);
std::optional<Rect> PlaceOfWords(const SceneObject& words);
std::vector<Rect> PlacesOfWords();

/// A prop in full view, which a tag near it would seem to name.
struct Thing
{
    Ref<GameEntity> whose;
    Rect place;
};
const std::vector<Thing>& Things();
/// Of each thing the share that a box hides, or of the box if that is smaller. Their own boxes tell
/// little: that of a lamp is mostly air.
float HiddenOfThings(Rect box);

/// A panel or button. They are tagged "Control", and lie in front.
struct Control
{
    Rect place;
    Ref<const SceneObject> object;
};
const std::vector<Control>& Controls();
/// Whether none is there.
bool IsFree(Rect box);
/// The place nearest to a box that is clear of them, with its middle in some room; the box itself if there
/// is none.
Rect NearestFree(Rect box, Rect room);
/// How far up, or else down, a box has to go to be clear of them and of other places; none if there is no
/// room on the screen.
std::optional<float> WayOff(Rect box, std::vector<Rect> taken = {});

}
