#pragma once
#include "engine/core/SceneObject.h"

namespace engine {

/// The developer's view over the running game. While it is open, components draw what shows how they work,
/// and the picked object can be read and changed. Nothing of it runs in a game that was started without it.
class Inspector
{
public:
    /// From now on F12 opens and closes it. Told before the first scene is read, it also knows where in the
    /// content things stand.
    static void Begin();

    static bool IsOpen();
    static void Open(bool value);
    static SceneObject* Picked();
    static void Pick(SceneObject* object);
    /// As soon as there is an object at that path, such as "Man/Crawling".
    static void PickLater(std::string path);
    /// Off: only the drawings are seen.
    static void ShowPanels(bool value);
};

}
