// What widgets do to their looks over time. Inside the user interface only.
#pragma once
#include "engine/ui/widgets/Selectable.h"

namespace engine {

class SelectableLooks
{
public:
    static void Fade(const Selectable& owner, Graphic& graphic, Color tint, float seconds);
    /// Looks again at its state once its moment of being pressed is over.
    static void Watch(Selectable& selectable) { pressed.push_back(&selectable); }
    static void StopFades(const Selectable& owner);
    /// The work of a frame.
    static void Advance();

private:
    struct Fading
    {
        const Selectable* owner;
        Ref<Graphic> graphic;
        Color from, to;
        float elapsed, seconds;
    };
    static inline std::vector<Fading> fades;
    static inline std::vector<Ref<Selectable>> pressed;
    static inline uint32_t seenUseVersion = 0;
};

}
